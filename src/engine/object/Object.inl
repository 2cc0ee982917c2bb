// Templates of Object.h and Class.h.
#pragma once
#include "engine/object/Fields.h"

namespace classes {

template <class T> struct IsRef : std::false_type {};
template <class T> struct IsRef<Ref<T>> : std::true_type { using Thing = T; };

void badField(const FieldText& text, std::string_view field, std::string_view value);

template <class Thing>
void bind(FieldText& text, const char* name, Ref<Thing>& field) {
    Object* node = text.node(name);
    if constexpr (std::is_same_v<Thing, Object>) field = node;
    else field = node ? node->template get<Thing>() : nullptr;
    if (!field) text.unbound.emplace_back(name);
}

template <class Field>
void fill(FieldText& text, const char* name, Field& field) {
    if constexpr (IsRef<Field>::value) {
        bind(text, name, field);
    } else if constexpr (requires { typename IsRef<typename Field::value_type>::Thing; }) {
        // A list of references: the paths given, else every node named name_1, name_2, ...
        const std::optional<std::string> paths = text.take(name);
        const auto add = [&](const std::string& path) {
            FieldText one{text.root, text.self, text.place, {{name, path}}, {}};
            typename Field::value_type entry;
            bind(one, name, entry);
            if (entry) field.add(entry);
            return bool(entry);
        };
        if (paths) {
            for (const std::string& path : splitList(*paths))
                if (!add(path)) text.unbound.push_back(path);
        } else {
            for (int i = 1; add(name + ("_" + std::to_string(i))); ++i) {}
        }
    } else if constexpr (requires(std::string_view t) { parseValue(t, field); }) {
        if (const std::optional<std::string> value = text.take(name))
            if (!parseValue(*value, field)) badField(text, name, *value);
    }
}

template <class Handler> struct Handles;  // calls a member function with what a message carries
template <class T>
struct Handles<void (T::*)()> {
    static void call(T& self, void (T::*handler)(), const std::any&) { (self.*handler)(); }
};
template <class T, class Argument>
struct Handles<void (T::*)(Argument)> {
    static void call(T& self, void (T::*handler)(Argument), const std::any& argument) {
        using Value = std::remove_cvref_t<Argument>;
        if (const Value* value = std::any_cast<Value>(&argument)) return (self.*handler)(*value);
        if constexpr (std::is_same_v<Value, std::string>)
            if (const auto* text = std::any_cast<const char*>(&argument)) return (self.*handler)(*text);
        throw Failure(std::string("a message with another kind of argument: ") + argument.type().name());
    }
};

}  // namespace classes

// A hook that can't be reached from here (private) is an own one; an inherited one has Component's type.
#define ENGINE_HAS_OWN(hook, signature)                                       \
    [] {                                                                      \
        if constexpr (requires { &T::hook; }) return !std::is_same_v<decltype(&T::hook), signature>; \
        else return true;                                                     \
    }()

template <class T>
ClassInfo& classOf() {
    static ClassInfo& info = []() -> ClassInfo& {
        static ClassInfo made;
        made.type = &typeid(T);
        if constexpr (requires { T::rank; }) made.rank = T::rank;
        else made.rank = Rank::Others;
        made.steps = ENGINE_HAS_OWN(step, void (Component::*)());
        made.frames = ENGINE_HAS_OWN(frame, void (Component::*)());
        made.lateFrames = ENGINE_HAS_OWN(lateFrame, void (Component::*)());
        made.touches = ENGINE_HAS_OWN(touched, void (Component::*)(const Touch&)) ||
                       ENGINE_HAS_OWN(parted, void (Component::*)(const Touch&));
        if constexpr (std::is_default_constructible_v<T>) made.make = []() -> Component* { return new T; };
        if constexpr (requires { T::messages([](const char*, auto) {}); })
            T::messages([&](const char* name, auto handler) {
                made.messages.push_back({name, [handler](Component& self, const std::any& argument) {
                    classes::Handles<decltype(handler)>::call(static_cast<T&>(self), handler, argument);
                }});
            });
        if constexpr (requires(T& t) { T::fields(t, [](const char*, auto&) {}); })
            made.fill = [](Component& self, FieldText& text) {
                T::fields(static_cast<T&>(self), [&](const char* name, auto& field) { classes::fill(text, name, field); });
            };
        made.enlist();
        return made;
    }();
    return info;
}
#undef ENGINE_HAS_OWN

void registerClass(ClassInfo& info, const char* name);

// Makes a class known to templates by its name.
template <class T>
struct Registered {
    explicit Registered(const char* name) { registerClass(classOf<T>(), name); }
};

template <class T>
T& Object::add() {
    return static_cast<T&>(add(classOf<T>()));
}

template <class T>
T* Object::get() const {
    ClassInfo& wanted = classOf<T>();
    Component* found = parts.first([&](Component& part) {
        const auto& kinds = part.info->kinds;
        const int known = size_t(wanted.id) < kinds.size() ? kinds[size_t(wanted.id)] : 0;
        return known ? known > 0 : isKind(*part.info, part, wanted, [](Component& c) { return dynamic_cast<T*>(&c) != nullptr; });
    });
    if constexpr (std::is_base_of_v<Component, T>) return static_cast<T*>(found);
    else return dynamic_cast<T*>(found);
}

template <class T>
T& Object::need() const {
    if (T* found = get<T>()) return *found;
    throw Failure(path() + " has no " + typeid(T).name());
}

template <class T>
T* Object::getBelow(bool hiddenToo) const {
    if (!hiddenToo && !shown()) return nullptr;
    if (T* found = get<T>()) return found;
    T* found = nullptr;
    below.first([&](Object& child) { return (found = child.getBelow<T>(hiddenToo)) != nullptr; });
    return found;
}

template <class T>
T* Object::getAbove() const {
    for (const Object* at = this; at; at = at->above)
        if (T* found = at->get<T>()) return found;
    return nullptr;
}

template <class T>
T& Object::needAbove() const {
    if (T* found = getAbove<T>()) return *found;
    throw Failure(path() + " stands below no " + typeid(T).name());
}

template <class T, class Visit>
void Object::eachBelow(Visit&& visit, bool hiddenToo) {
    if (!hiddenToo && !shown()) return;
    parts.each([&](Component& part) {
        if (T* wanted = dynamic_cast<T*>(&part)) visit(*wanted);
    });
    below.each([&](Object& child) { child.eachBelow<T>(visit, hiddenToo); });
}
