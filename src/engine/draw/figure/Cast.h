#pragma once
#include "engine/draw/figure/Motions.h"

namespace figures {

// What the names of figures stand for: the files of assets/art/cast, read once. common.txt there explains their lines.
// A figure is whom the game names ("hero19", "npc_7"), a drawing the file that shows it ("maid"), a skin the colours it wears.
class Cast {
public:
    struct Drawing {                                   // figures::Rig says what these are, and how they are counted
        std::string name, family, ink;
        float height = 2, shadow = 0;
        bool small = false;
        std::vector<Track> rest, shares;               // of parts; each has one value for good, in `middle`
    };
    struct Role { std::string drawing, skin; };
    // A skin whose colours were chosen by hand: swapped one for one ("#RRGGBB"), or all turned round the colour circle.
    struct Coat {
        std::string drawing, name;                     // pattern of the drawings it is for; the skin's name
        std::vector<std::pair<std::string, std::string>> swaps;
        float turn = 0;                                // degrees
    };

    static const Cast& all();
    const Drawing& drawing(std::string_view name) const;  // an unknown one moves like people
    const std::vector<Drawing>& allDrawings() const { return drawings; }
    Role role(std::string_view figure, std::string_view skin) const;  // any name gives one; without a skin, the figure's own
    bool lists(std::string_view figure) const;         // it is cast by hand: a drawing, or a line that names it in full
    const Coat* coat(std::string_view drawing, std::string_view skin) const;  // null: the skin is no coat
    std::vector<std::string> group(std::string_view bone) const;  // parts that a bone's or slot's name stands for

private:
    struct Rule { std::string names; std::vector<std::string> values; };  // patterns before a line's ":", and the words after it
    void read(const std::string& file);
    bool add(const std::string& line);                 // of a file; false: not understood

    std::vector<Drawing> drawings;
    std::vector<Coat> coats;
    std::vector<Rule> figures, groups;
};

}  // namespace figures
