#pragma once
#include "engine/base/Containers.h"
#include <optional>

// Texts are UTF-8. Lengths and places in them count UTF-16 units: 2 for a character from U+10000 on, else 1.
namespace text {

int length(std::string_view text);
std::string cut(std::string_view text, int from, int count = -1);      // -1 = to the end; never splits a character
List<std::string> split(std::string_view text, char at);               // "" gives one empty part
std::string_view trimmed(std::string_view text);
std::string replaced(std::string text, std::string_view what, std::string_view by);
std::optional<int64_t> whole(std::string_view text);                   // none when it is no whole number; blanks around it are allowed
std::optional<double> number(std::string_view text);                   // the same for any finite number
char32_t next(std::string_view text, size_t& at);                      // the character at byte `at`, which moves on; U+FFFD for a bad byte

// A number by the game's patterns: "G" (15 digits; floats 7), "F0".."F9", "E2", "N1", "0", "0.00", "#0.0", "#,##0".
std::string format(double value, std::string_view pattern);
std::string plain(double value);                                       // "G"
std::string plain(float value);

}  // namespace text
