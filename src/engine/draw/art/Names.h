#pragma once
#include "engine/base/Containers.h"

// What a picture's name says: "btn_equip_sj_2" has the words btn, equip and sj, and the number 2.
namespace art {

struct Name {
    std::string full;
    List<std::string> tokens;          // its words: split at '_' and before capitals, without numbers
    int number = 1;                    // the last that stands alone between '_', else the digits at the end; 1 when it has none
    std::string word;                  // Chinese label: by words.txt, else a table row's name; may be empty
    std::string icon;                  // for iconBody(): by a table row's name, else words.txt; may be empty
    int quality = 0;                   // 1..7 when a table row told it, else 0
    bool described = false;            // a table row names this picture
    uint32_t seed = 0;                 // the same for the same name, everywhere

    explicit Name(std::string_view name);
    bool has(std::string_view token) const { return tokens.contains(std::string(token)); }
    bool hasAny(std::initializer_list<std::string_view> any) const;
};

// Whether the whole name fits one of the patterns, which are parted by blanks: "btn_home_* btn_ui_home_*".
bool fits(std::string_view name, std::string_view patterns);

uint32_t seedOf(std::string_view text);  // for choices by chance that are the same each time
std::string folder();                  // assets/art, or the one that openWords() was given
std::string fileText(const std::string& file);  // throws with the file's name
void openWords(const std::string& artFolder);   // reads its words.txt; from now on folder() is this one
void describe(std::string_view name, std::string_view chineseName, int quality);  // see Picture::describe

}  // namespace art
