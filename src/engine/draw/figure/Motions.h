#pragma once
#include "engine/base/Containers.h"
#include <array>

namespace figures {

// How far a part is turned (degrees clockwise), moved (drawing units, y down) and stretched (factors) from where its
// drawing has it.
enum Axis : uint8_t { kTurn, kX, kY, kWide, kHigh, kAxes };  // kAxes: how many there are
using Bend = std::array<float, kAxes>;
inline constexpr Bend kStraight{0, 0, 0, 1, 1};        // as drawn

// How one value of one part changes over a pass, which is one run through a motion. It is added to the part's rest.
struct Track {
    struct Key { float at, value, slope; };            // at: share of the pass; slope: change of the value per pass
    std::string part;                                  // "tail" also moves tail1, tail2... one after the other; "*" the whole
    Axis axis = kTurn;
    std::vector<Key> keys;                             // or, without keys, a wave:
    float middle = 0, swing = 0;                       // it goes as far as `swing` to both sides of `middle`
    float late = 0, waves = 1;                         // late: share of a wave; waves: in a pass

    // `phase`: share of the pass, 0 to 1. `behind`: how late the part follows, as a share of the pass, or of the wave.
    float value(float phase, float behind) const;
};

struct Motion {
    std::string name;
    float seconds = 1;                                 // of a pass
    bool endless = false;
    bool holds = false;                                // ends in another pose than it began: played on after its pass, it stays there
    std::vector<Track> tracks;
};

// What an animation's name means for a figure.
struct Animation {
    struct Mark { float at; std::string event; };      // at: share of the pass, when the event is told
    const Motion* motion = nullptr;
    float seconds = 1;                                 // of a pass; may differ from the motion's own
    int times = 1;                                     // passes; 0 = endless
    std::vector<Mark> marks;
};

// The movements of all figures: the files of assets/art/motions, read once. common.txt there explains their lines.
// A family is a kind of body ("humanoid", "beast"), a figure one who has it ("hero19", "wolf").
class Motions {
public:
    static const Motions& all();
    void add(std::string_view text, const std::string& file);  // a file's text; its rules count after those already read

    const Motion& motion(std::string_view family, std::string_view name) const;  // "attack" when it has none of that name
    const std::vector<Track>& rest(std::string_view family) const;  // how its parts stand while nothing moves
    Animation animation(std::string_view family, std::string_view figure, std::string_view name) const;  // any name gives one
    bool has(std::string_view figure, std::string_view animation) const;
    std::vector<std::string> names(std::string_view family) const;  // of all its motions

private:
    struct Family {
        std::string name, like;                        // what it lacks it takes from `like`
        std::vector<Motion> motions;
        std::vector<Track> rest;
    };
    struct Rule {                                      // the first rule that fits a name counts
        std::string figures, names;                    // patterns; names: of animations
        std::vector<std::string> values;               // what follows the line's ":"
        bool fits(std::string_view figure, std::string_view name) const;
    };
    const Motion* find(std::string_view family, std::string_view name) const;
    const Rule* rule(const std::vector<Rule>& rules, std::string_view figure, std::string_view name) const;

    std::vector<Family> families;
    std::vector<Rule> meanings, endless, events, optional;  // the lines "name", "endless", "events" and "optional"
};

}  // namespace figures
