/*
 * Runs namedAt() over small sources and compares the string literals that reach a watched call
 * with the expected ones. One test feeds a single source at a time and looks at the names alone;
 * the other feeds three related sources at once and checks the place as well.
 */
#include "tables/Named.h"
#include <gtest/gtest.h>

// Each case is some code, and the names in it that reach make().
TEST(NamesInCode, AreFollowedToWhereTheyAreUsedAndNoFurther) {
    // names lists the expected literals with a space between them, in the order in which namedAt()
    // yields them. Empty means that nothing may be found, as for a name that is put together at
    // run time.
    struct Case { const char *code, *names; };
    for (const Case& c : {
             Case{R"(void f() { make("a"); other("b"); /* make("c"); */ })", "a"},
             Case{R"(void f(bool one) { make(one ? "a" : "b", "c"); })", "a b"},
             Case{R"(constexpr const char* kLook = "a"; void f() { make(kLook); })", "a"},
             Case{R"(void f() { for (const char* name : {"a", "b"}) make(name); } void g() { const char* name = "c"; })", "a b"},
             Case{R"(void show(Dict<int, int> x, Text name) { make(name); } void f() { show("a", "b"); })", "b"},
             Case{R"(void f() { const auto has = [](Text name) { make(name); }; has("a"); list.has("b"); })", "a"},
             Case{R"(void lay(int n, Text name) { make(name); } void lay(int n, int rings) {} void f() { lay(1, 3); })", ""},
             Case{R"(struct Row { int id = 0; Text word, look; };
                     constexpr Row kRows[] = {{1, "a", "b"}, {.word = "c", .look = "d"}};
                     void f() { for (const Row& row : kRows) make(row.look); })", "b d"},
             Case{R"(constexpr Row kRows[] = {{1, "a"}}; void f() { for (const auto& [id, look] : kRows) make(look); })", "a"},
             Case{R"(void f(int id) { make("a_" + text(id)); })", ""},
         }) {
        std::string names;
        for (const auto& [name, place] : namedAt({Source("one.cpp", c.code)}, {"make("})) names += (names.empty() ? "" : " ") + name;
        EXPECT_EQ(names, c.names) << c.code;
    }
}

TEST(NamesInCode, CrossFilesOnlyThroughHeaders) {
    // addCell is declared in the header that Shop.cpp includes, so the call there counts. own is
    // static in Cells.cpp and stands in no header, so "other" must stay out although the names
    // match.
    const List<Source> sources{
        Source("a/Cells.h", "void addCell(Text name);"),
        Source("a/Cells.cpp", "#include \"a/Cells.h\"\nvoid addCell(Text name) { make(name); }\nstatic void own(Text name) { make(name); }"),
        Source("b/Shop.cpp", "#include \"a/Cells.h\"\nvoid f() {\n addCell(\"ware\");\n own(\"other\"); }")};
    // The place is file and line: addCell("ware") is the third line of Shop.cpp.
    EXPECT_EQ(namedAt(sources, {"make("}), (Named{{"ware", "b/Shop.cpp:3"}}));
    EXPECT_THROW(namedAt(sources, {"build("}), Failure) << "a function that was renamed must not leave its check content";
}
