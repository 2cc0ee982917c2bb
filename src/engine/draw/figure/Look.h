#pragma once
#include "engine/draw/figure/Rig.h"

namespace figures {

// A figure in its colours, and the pictures it is made of. Shared by all that look the same.
class Look {
public:
    static constexpr int kFrames = 8;                  // of a pass, where whole frames are drawn

    struct Piece { Picture picture; Rect box; };       // and what it covers, in drawing units
    struct Clip {
        Animation animation;
        Rig::Moves moves;
    };
    // The pictures for one size on the screen: `tall` canvas units.
    struct Sheet {
        int tall;
        std::vector<Piece> rims, bodies;               // by part
        std::unordered_map<const Motion*, std::vector<Piece>> frames;
    };

    static Look& of(std::string_view figure, std::string_view skin);

    const Clip& clip(std::string_view animation);
    const Sheet& parts(int tall);                      // with its rims and bodies
    const std::vector<Piece>& frames(int tall, const Clip& clip);
    const Piece& shadow() const;

    std::string figure, skin;
    const Rig* rig = nullptr;

private:
    Sheet& sheet(int tall);
    Piece piece(int tall, std::string_view what, std::string_view which, const Rect& box) const;
    std::unordered_map<std::string, Clip> clips;
    std::vector<std::unique_ptr<Sheet>> sheets;
};

// A posed figure as one picture; `tall` as above, `density` pixels a canvas unit.
struct Posed { Pixels pixels; Rect box; };
Posed drawPosed(const Rig& rig, std::string_view skin, const Rig::Stance& stance, float tall, float density);

}  // namespace figures
