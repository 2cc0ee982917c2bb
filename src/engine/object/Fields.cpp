/*
 * Turns the texts a template gives for a component into typed values and references. Reading uses
 * a text up: take() removes it from the shared list, and node() goes through take() for the path
 * of a reference. The parseValue() overloads answer whether the text fits, and the narrower types
 * go through the wider ones, int through int64_t and float through double.
 */
#include "engine/object/Fields.h"
#include "engine/base/Text.h"
#include "engine/object/Object.h"

std::optional<std::string> FieldText::take(std::string_view name) {
    for (size_t i = 0; i < values.size(); ++i) {
        if (values[i].first != name) continue;
        std::string value = std::move(values[i].second);
        // Only the first pair of this name goes; a second text for the same field stays in
        // `values`.
        values.erase(values.begin() + std::ptrdiff_t(i));
        return value;
    }
    return std::nullopt;
}

Object* FieldText::node(std::string_view field) {
    const std::optional<std::string> path = take(field);
    if (path == ".") return &self;
    const std::string_view wanted = path ? std::string_view(*path) : field;
    if (Object* near = self.findBelow(wanted)) return near;
    // findBelow() looks at children only, so the top node itself has to be compared here.
    if (root.name() == wanted) return &root;
    return root.findBelow(wanted);
}

bool parseValue(std::string_view text, bool& value) {
    // Text that fits neither list, such as "maybe", still sets `value` to false before the answer
    // is false.
    value = text.empty() || text == "yes" || text == "true" || text == "1";  // `loop` alone says yes
    return value || text == "no" || text == "false" || text == "0";
}
bool parseValue(std::string_view text, int64_t& value) {
    const std::optional<int64_t> whole = text::whole(text);
    if (whole) value = *whole;
    return whole.has_value();
}
bool parseValue(std::string_view text, int& value) {
    int64_t whole = 0;
    // "3000000000" fits int64_t but not int: narrowing changes it, so it is refused and `value`
    // keeps what it had.
    if (!parseValue(text, whole) || narrow<int>(whole) != whole) return false;
    value = int(whole);
    return true;
}
bool parseValue(std::string_view text, double& value) {
    const std::optional<double> number = text::number(text);
    if (number) value = *number;
    return number.has_value();
}
bool parseValue(std::string_view text, float& value) {
    double number = 0;
    if (!parseValue(text, number)) return false;
    value = float(number);
    return true;
}
bool parseValue(std::string_view text, std::string& value) { return value = text, true; }
bool parseValue(std::string_view text, Vec2& value) {
    const size_t comma = text.find(',');
    if (comma == text.npos) return parseValue(text, value.x) && (value.y = value.x, true);
    // "3,x" answers false, but x is 3 by then.
    return parseValue(text.substr(0, comma), value.x) && parseValue(text.substr(comma + 1), value.y);
}
bool parseValue(std::string_view text, Colour& value) {
    value = Colour::parse(text);       // gives #00000000 also for what is no colour
    return !(value == Colour{0, 0, 0, 0}) || text == "none" || text == "#00000000";
}

std::vector<std::string> splitList(std::string_view text) {
    std::vector<std::string> parts;
    // Blank text is a list without parts, so a List read from it is empty and counts as fitting.
    if (text::trimmed(text).empty()) return parts;
    for (const std::string& part : text::split(text, ';')) parts.emplace_back(text::trimmed(part));
    return parts;
}
