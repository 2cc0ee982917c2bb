#pragma once
#include "engine/base/Containers.h"
#include <charconv>

// SVG text from its pieces: numbers keep two decimals.
namespace art {

inline void append(std::string& out, std::string_view text) { out += text; }
inline void append(std::string& out, char one) { out += one; }
inline void append(std::string& out, float number) {
    char digits[32];
    const auto end = std::to_chars(digits, digits + sizeof digits, std::round(number * 100) / 100);
    out.append(digits, end.ptr);
}
inline void append(std::string& out, int number) { out += std::to_string(number); }

template <class... Pieces>
std::string markup(const Pieces&... pieces) {
    std::string out;
    (append(out, pieces), ...);
    return out;
}

// The text of a path: letters and numbers with blanks between them.
template <class... Pieces>
std::string path(const Pieces&... pieces) {
    std::string out;
    ((append(out, pieces), out += ' '), ...);
    return out;
}

// The value of a tag's attribute; "" when it has none. A blank must stand before its name: "x" is not the end of "rx".
inline std::string_view attribute(std::string_view tag, std::string_view name) {
    const std::string key = std::string(name) + "=\"";
    for (size_t at = tag.find(key); at != std::string_view::npos; at = tag.find(key, at + 1)) {
        if (at && tag[at - 1] != ' ') continue;
        const size_t from = at + key.size();
        return tag.substr(from, tag.find('"', from) - from);
    }
    return {};
}

// All numbers from the start of the text on, up to the first thing that is none.
inline std::vector<float> numbers(std::string_view text) {
    std::vector<float> all;
    const std::string copy(text);
    const char* at = copy.c_str();
    for (char* end = nullptr;; at = end) {
        const float value = std::strtof(at, &end);
        if (end == at) return all;
        all.push_back(value);
    }
}

}  // namespace art
