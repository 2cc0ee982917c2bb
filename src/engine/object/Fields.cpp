#include "engine/object/Fields.h"
#include "engine/base/Text.h"

bool parseValue(std::string_view text, bool& value) {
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
    return parseValue(text.substr(0, comma), value.x) && parseValue(text.substr(comma + 1), value.y);
}
bool parseValue(std::string_view text, Colour& value) {
    value = Colour::parse(text);       // wholly clear when it is none
    return !(value == Colour{0, 0, 0, 0}) || text == "none" || text == "#00000000";
}

std::vector<std::string> splitList(std::string_view text) {
    std::vector<std::string> parts;
    if (text::trimmed(text).empty()) return parts;
    for (const std::string& part : text::split(text, ';')) parts.emplace_back(text::trimmed(part));
    return parts;
}
