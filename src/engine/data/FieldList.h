#pragma once

// The field list of a record or component whose fields bear their members' names. It stands in the public part.
//
//     struct petInfo { int index = 0, lv = 1; FIELDS(index, lv) };
//     class petCell : public Button { public: Ref<Text> txtName; FIELDS_AFTER(Button, txtName) };
#define FIELDS(...) \
    static void fields(auto& self, auto&& field) { FIELDS_ALL(FIELDS_EACH(__VA_ARGS__)) }
#define FIELDS_AFTER(Base, ...) \
    static void fields(auto& self, auto&& field) { Base::fields(self, field); FIELDS_ALL(FIELDS_EACH(__VA_ARGS__)) }

// Each rescan takes two more names; there are enough for 160.
#define FIELDS_EACH(name, ...) field(#name, self.name); __VA_OPT__(FIELDS_OTHER(__VA_ARGS__))
#define FIELDS_OTHER(name, ...) field(#name, self.name); __VA_OPT__(FIELDS_NEXT FIELDS_CALL(__VA_ARGS__))
#define FIELDS_NEXT() FIELDS_EACH
#define FIELDS_CALL ()                 // calls the name before it, once the next rescan has found both
#define FIELDS_ALL(...) FIELDS_16(FIELDS_16(FIELDS_16(FIELDS_16(__VA_ARGS__))))
#define FIELDS_16(...) FIELDS_4(FIELDS_4(FIELDS_4(FIELDS_4(__VA_ARGS__))))
#define FIELDS_4(...) FIELDS_1(FIELDS_1(FIELDS_1(FIELDS_1(__VA_ARGS__))))
#define FIELDS_1(...) __VA_ARGS__
