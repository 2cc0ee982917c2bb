#pragma once
#include "engine/draw/figure/Rig.h"

namespace figures {

// A figure in its colours, and the pictures it is made of. Shared by all that look the same. `tall`: height on the screen in
// canvas units.
class Look {
public:
    static constexpr int kFrames = 8;                  // pictures of a pass, for small figures: see Rig::small

    struct Piece { Picture picture; Rect box; };       // and what it covers, in drawing units
    struct Clip {                                      // an animation as this figure plays it
        Animation animation;
        Rig::Moves moves;
    };
    // The pictures for one size on the screen.
    struct Sheet {
        int tall;
        std::vector<Piece> rims, bodies;               // of each part: the ink around it, and the part itself
        std::unordered_map<const Motion*, std::vector<Piece>> frames;  // kFrames of the whole figure
    };

    static Look& of(std::string_view figure, std::string_view skin);  // any names: see Cast::role. Main thread alone

    const Clip& clip(std::string_view animation);
    const Sheet& parts(int tall);                      // with its rims and bodies; perhaps without frames
    const std::vector<Piece>& frames(int tall, const Clip& clip);
    const Piece& shadow() const;                       // 2 wide: to be scaled by Rig::shadow

    std::string figure, skin;                          // as asked for; the skin that Cast::role gave
    const Rig* rig = nullptr;

private:
    Sheet& sheet(int tall);
    Piece piece(int tall, std::string_view what, std::string_view which, const Rect& box) const;  // what, which: see kPrefix
    std::unordered_map<std::string, Clip> clips;
    std::vector<std::unique_ptr<Sheet>> sheets;
};

}  // namespace figures
