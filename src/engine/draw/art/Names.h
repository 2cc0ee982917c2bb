#pragma once
#include "engine/base/Containers.h"

// What a picture's name says: its words, its last number, its label and its icon.
namespace art {

struct Name {
    std::string full;
    List<std::string> tokens;          // split at '_', numbers left out
    int number = 1;                    // the last one in the name
    std::string word;                  // Chinese label; may be empty
    std::string icon;                  // may be empty
    int quality = 0;                   // 1..7 when a table row told it, else 0
    bool described = false;            // a table row names this picture
    uint32_t seed = 0;                 // the same for the same name, everywhere

    explicit Name(std::string_view name);
    bool has(std::string_view token) const { return tokens.contains(std::string(token)); }
    bool hasAny(std::initializer_list<std::string_view> any) const;
};

// Patterns with '*', several parted by blanks: "btn_home_* btn_ui_home_*".
bool fits(std::string_view name, std::string_view patterns);

uint32_t seedOf(std::string_view text);
std::string folder();                  // assets/art
std::string fileText(const std::string& file);  // throws with the file's name
void openWords(const std::string& artFolder);
void describe(std::string_view name, std::string_view chineseName, int quality);

}  // namespace art
