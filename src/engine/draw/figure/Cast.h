#pragma once
#include "engine/draw/figure/Motions.h"

namespace figures {

// What the names of figures stand for: the files of assets/art/cast, read once.
class Cast {
public:
    struct Drawing { std::string name, family, ink; float height = 2, shadow = 0; bool small = false; std::vector<Track> rest, shares; };
    struct Role { std::string drawing, skin; };
    // A skin chosen by hand: colours swapped one for one, or all turned round the colour circle.
    struct Coat {
        std::string drawing, name;
        std::vector<std::pair<std::string, std::string>> swaps;
        float turn = 0;                                // degrees
    };

    static const Cast& all();
    const Drawing& drawing(std::string_view name) const;
    const std::vector<Drawing>& allDrawings() const { return drawings; }
    Role role(std::string_view figure, std::string_view skin) const;
    bool lists(std::string_view figure) const;         // it is cast by hand: a drawing, or a line that names it in full
    const Coat* coat(std::string_view drawing, std::string_view skin) const;
    std::vector<std::string> group(std::string_view bone) const;  // parts that a bone's or slot's name stands for

private:
    struct Rule { std::string names; std::vector<std::string> values; };
    void read(const std::string& file);
    bool add(const std::string& line);                 // false: not understood

    std::vector<Drawing> drawings;
    std::vector<Coat> coats;
    std::vector<Rule> figures, groups;
};

}  // namespace figures
