#pragma once
#include "engine/base/Containers.h"
#include <array>

namespace figures {

// How a part stands beside its drawing, as the figure files count: y down, degrees clockwise.
enum Axis : uint8_t { kTurn, kX, kY, kWide, kHigh, kAxes };
using Bend = std::array<float, kAxes>;
inline constexpr Bend kStraight{0, 0, 0, 1, 1};

// One value of one part over a pass of a motion, added to how the part stands at rest.
struct Track {
    struct Key { float at, value, slope; };            // at: share of the pass
    std::string part;                                  // "tail" also moves tail1, tail2... one after the other
    Axis axis = kTurn;
    std::vector<Key> keys;                             // or, without keys, a wave
    float middle = 0, swing = 0, late = 0, waves = 1;

    float value(float phase, float behind) const;
};

struct Motion {
    std::string name;
    float seconds = 1;
    bool endless = false;
    bool holds = false;                                // ends in another pose than it began: a longer play stays there
    std::vector<Track> tracks;
};

// What an animation's name means for a figure.
struct Animation {
    struct Mark { float at; std::string event; };      // at: share of the pass
    const Motion* motion = nullptr;
    float seconds = 1;
    int times = 1;                                     // 0 = endless
    std::vector<Mark> marks;
};

// The movements of all figures: the files of assets/art/motions, read once.
class Motions {
public:
    static const Motions& all();
    void add(std::string_view text, const std::string& file);  // its rules count after those that are there

    const Motion& motion(std::string_view family, std::string_view name) const;
    const std::vector<Track>& rest(std::string_view family) const;
    Animation animation(std::string_view family, std::string_view figure, std::string_view name) const;
    bool has(std::string_view figure, std::string_view animation) const;
    std::vector<std::string> names(std::string_view family) const;  // of all its motions

private:
    struct Family {
        std::string name, like;                        // what it lacks it takes from `like`
        std::vector<Motion> motions;
        std::vector<Track> rest;
    };
    struct Rule {                                      // the first rule that fits a name counts
        std::string figures, names;                    // patterns
        std::vector<std::string> values;
        bool fits(std::string_view figure, std::string_view name) const;
    };
    const Motion* find(std::string_view family, std::string_view name) const;
    const Rule* rule(const std::vector<Rule>& rules, std::string_view figure, std::string_view name) const;

    std::vector<Family> families;
    std::vector<Rule> meanings, endless, events, optional;
};

}  // namespace figures
