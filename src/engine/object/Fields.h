#pragma once
#include "engine/base/Containers.h"
#include <optional>

class Object;

// What a template says about one component: its values as texts, and the tree in which its references are found.
struct FieldText {
    Object& root;                                     // the template's top node
    Object& self;                                     // the node that carries the component
    std::string place;                                // "file:line", for the log
    std::vector<std::pair<std::string, std::string>> values;  // field and text; what is left at the end fits no field
    std::vector<std::string> unbound;                 // fields without a node, for the content check

    std::optional<std::string> take(std::string_view name);  // removes a field's text and returns it; none when not given
    // The node for a reference field: the path given ("." = this node), or the node of the field's own name,
    // looked for below this node first, then in the whole template. Null when there is none.
    Object* node(std::string_view field);
};

// Texts of a template into values; false when the text does not fit.
bool parseValue(std::string_view text, bool& value);
bool parseValue(std::string_view text, int& value);
bool parseValue(std::string_view text, int64_t& value);
bool parseValue(std::string_view text, float& value);
bool parseValue(std::string_view text, double& value);
bool parseValue(std::string_view text, std::string& value);
bool parseValue(std::string_view text, Vec2& value);    // "3,4" or "3" for both
bool parseValue(std::string_view text, Colour& value);
template <class T>
    requires std::is_enum_v<T>
bool parseValue(std::string_view text, T& value) {       // by number, or by name where the enum has names
    if constexpr (requires { nameToValue(text, value); }) return nameToValue(text, value);
    else {
        int number = 0;
        return parseValue(text, number) && (value = T(number), true);
    }
}
std::vector<std::string> splitList(std::string_view text);  // at ";", blanks cut
template <class T>
bool parseValue(std::string_view text, List<T>& value) {
    value.clear();
    for (const std::string& part : splitList(text))
        if (!parseValue(part, value.emplace_back())) return false;
    return true;
}
