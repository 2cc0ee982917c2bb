/*
 * Walks UTF-8 text by characters, and turns numbers into text and back. length() and cut() step
 * with next() and count in UTF-16 units, so positions here are not bytes. format() deals with NaN
 * and the infinities first, because the helpers expect finite numbers, and then picks one of them
 * by the pattern's first letter; anything that isn't a known letter is read as a picture of
 * digits. The conversions use to_chars and from_chars, which ignore the locale, so the decimal
 * point is always a dot.
 */
#include "engine/base/Text.h"
#include <charconv>

namespace text {
namespace {

// Digits of a finite number, written into a buffer large enough for every double.
std::string digits(double value, std::chars_format form, int precision) {
    char buffer[400];
    const auto end = std::to_chars(buffer, buffer + sizeof buffer, value, form, precision).ptr;
    return {buffer, end};
}

bool isZero(std::string_view digits) { return digits.find_first_of("123456789") == std::string_view::npos; }

void group(std::string& number) {  // 1234567.5 -> 1,234,567.5
    const size_t first = number.starts_with('-') ? 1 : 0;
    // Goes left from the point, so an insertion doesn't shift the places still to come. The bound
    // keeps a comma from landing before the first digit: -123456 becomes -123,456 and stops.
    size_t at = std::min(number.find('.'), number.size());
    while (at > first + 3) number.insert(at -= 3, 1, ',');
}

std::string fixed(double value, int decimals) {
    std::string number = digits(value, std::chars_format::fixed, decimals);
    // Tested on the rounded digits, since -0.004 turns into "-0.00" only through rounding to two
    // decimals.
    if (number.starts_with('-') && isZero(number)) number.erase(0, 1);  // never "-0"
    return number;
}

std::string general(double value, int significant) {  // 1.5E+16: a shorter exponent than scientific()'s
    // Also catches negative zero, which would come out as "-0".
    if (value == 0) return "0";
    std::string number = digits(value, std::chars_format::general, significant);
    if (const size_t at = number.find('e'); at != std::string::npos) number[at] = 'E';
    return number;
}

std::string scientific(double value, int decimals) {  // 1.23E+008
    std::string number = digits(value, std::chars_format::scientific, decimals);
    const size_t at = number.find('e');
    number[at] = 'E';
    // to_chars writes at least two digits of exponent, this format at least three: 1.23e+08 gets
    // one 0 behind its sign.
    if (const size_t length = number.size() - at - 2; length < 3) number.insert(at + 2, 3 - length, '0');
    return number;
}

// "#,##0.0#": digits that must show (0), may show (#), and groups of three.
std::string picture(double value, std::string_view pattern) {
    const size_t point = std::min(pattern.find('.'), pattern.size());
    const std::string_view before = pattern.substr(0, point), after = pattern.substr(point);
    const size_t must = size_t(std::count(after.begin(), after.end(), '0'));
    const size_t may = size_t(std::count(after.begin(), after.end(), '#'));

    std::string number = fixed(value, int(must + may));
    // Rounds to the most decimals first, then drops zeros, but no more than there are optional
    // places: with "0.0#", 2 goes from 2.00 to 2.0. Zeros before the point are out of reach.
    for (size_t i = 0; i < may && number.ends_with('0'); ++i) number.pop_back();
    // When no decimal is left: 3 with "0.#" has become "3." by now.
    if (number.ends_with('.')) number.pop_back();

    const size_t sign = number.starts_with('-') ? 1 : 0;
    const size_t whole = std::min(number.find('.'), number.size()) - sign;
    const size_t least = size_t(std::count(before.begin(), before.end(), '0'));
    // Zeros go behind the sign and before the grouping, so that they are grouped too: 5 with
    // "0,000" becomes 0005, then 0,005.
    if (whole < least) number.insert(sign, least - whole, '0');
    if (before.find(',') != std::string_view::npos) group(number);
    return number;
}

}  // namespace

char32_t next(std::string_view text, size_t& at) {
    // Past the end this gives 0, which is no continuation byte, so a character cut off by the end
    // of the text counts as broken and nothing beyond is read.
    const auto byte = [&](size_t i) { return i < text.size() ? uint8_t(text[i]) : uint8_t(0); };
    const uint8_t lead = byte(at++);
    if (lead < 0x80) return lead;

    const int more = lead >= 0xF0 ? 3 : lead >= 0xE0 ? 2 : 1;
    // Keeps the payload bits of the lead byte: five, four or three for 1, 2 or 3 more bytes. E4 B8
    // AD starts with 4, grows to 0x138 and ends as U+4E2D.
    char32_t c = lead & (0x3F >> more);
    for (int i = 0; i < more; ++i) {
        const uint8_t tail = byte(at + size_t(i));
        // `at` has moved by the lead byte alone, so the next call starts at the byte that didn't
        // fit.
        if ((tail & 0xC0) != 0x80) return 0xFFFD;
        c = c << 6 | (tail & 0x3F);
    }
    constexpr char32_t kSmallest[] = {0, 0x80, 0x800, 0x10000};
    // Refuses stray continuation bytes, forms longer than needed, surrogates and values beyond
    // Unicode.
    if (lead < 0xC2 || lead > 0xF4 || c < kSmallest[more] || c > 0x10FFFF || (c >= 0xD800 && c < 0xE000)) return 0xFFFD;
    at += size_t(more);
    return c;
}

// UTF-16 units, as the limits of names count them.
int length(std::string_view text) {
    int units = 0;
    for (size_t at = 0; at < text.size();) units += next(text, at) >= 0x10000 ? 2 : 1;
    return units;
}

// `from` and `count` are UTF-16 units; a negative count means up to the end. Characters stay
// whole: one of two units that straddles either border is left out, so "a" and an emoji cut to 2
// units give "a".
std::string cut(std::string_view text, int from, int count) {
    size_t first = text.size(), last = text.size();
    int unit = 0;
    for (size_t at = 0; at < text.size();) {
        const size_t start = at;
        const int after = unit + (next(text, at) >= 0x10000 ? 2 : 1);
        if (unit >= from) first = std::min(first, start);
        // In 64 bits, so that a huge count can't overflow the sum.
        if (count >= 0 && after > std::max(from, 0) + int64_t(count)) {
            last = start;
            break;
        }
        unit = after;
    }
    // `first` can lie behind `last` when a wide character straddles `from` and count is 0; the
    // smaller one then makes the result empty.
    return std::string(text.substr(std::min(first, last), last - std::min(first, last)));
}

// Gives one part more than there are separators, empty ones included: "a,,b" has three, and an
// empty text has one.
List<std::string> split(std::string_view text, char at) {
    List<std::string> parts;
    for (size_t from = 0;;) {
        const size_t to = text.find(at, from);
        parts.emplace_back(text.substr(from, to - from));
        if (to == std::string_view::npos) return parts;
        from = to + 1;
    }
}

std::string_view trimmed(std::string_view text) {
    constexpr std::string_view kBlanks = " \t\r\n\v\f";
    const size_t from = text.find_first_not_of(kBlanks);
    if (from == std::string_view::npos) return {};
    return text.substr(from, text.find_last_not_of(kBlanks) - from + 1);
}

std::string replaced(std::string text, std::string_view what, std::string_view by) {
    // An empty `what` would be found at every place, without end.
    if (what.empty()) return text;
    // Skips what was just put in, so replacing "a" by "aa" ends.
    for (size_t at = 0; (at = text.find(what, at)) != std::string::npos; at += by.size()) text.replace(at, what.size(), by);
    return text;
}

template <class Number>
static std::optional<Number> parsed(std::string_view text) {
    text = trimmed(text);
    // from_chars takes no plus sign, so one is dropped here; "+-5" keeps it and is refused.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    Number value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // The whole text must be used up: "12px" gives none, as do an empty text and a number too
    // large for the type.
    if (error != std::errc{} || end != text.data() + text.size() || !std::isfinite(double(value))) return {};  // no "inf", no "nan"
    return value;
}

std::optional<int64_t> whole(std::string_view text) { return parsed<int64_t>(text); }
std::optional<double> number(std::string_view text) { return parsed<double>(text); }

std::string plain(double value) { return format(value, "G"); }
// Seven digits hide what the step from float to double brings to light: 0.1f would read
// 0.100000001490116 with fifteen.
std::string plain(float value) { return std::isfinite(value) ? general(value, 7) : format(value, "G"); }

std::string format(double value, std::string_view pattern) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";

    const char kind = pattern.empty() ? 'G' : char(pattern[0] & ~32);  // upper case
    const int decimals = pattern.size() > 1 && pattern[1] >= '0' && pattern[1] <= '9' ? pattern[1] - '0' : -1;
    if (kind == 'G') return general(value, 15);
    if (kind == 'E') return scientific(value, decimals < 0 ? 6 : decimals);
    if (kind == 'F' || kind == 'N') {
        std::string number = fixed(value, decimals < 0 ? 2 : decimals);
        if (kind == 'N') group(number);
        return number;
    }
    return picture(value, pattern);
}

}  // namespace text
