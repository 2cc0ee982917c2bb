#pragma once
#include <sstream>
#include <string>

// The pattern with each "{}" replaced by the next value. Fractions get no needless zeros, and six digits at most.
template <class... Values>
std::string filled(std::string_view pattern, const Values&... values) {
    std::ostringstream out;
    const auto put = [&](const auto& value) {
        const size_t gap = pattern.find("{}");
        out << pattern.substr(0, gap) << value;
        pattern.remove_prefix(gap + 2);
    };
    (put(values), ...);
    out << pattern;
    return out.str();
}
