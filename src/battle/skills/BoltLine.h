#pragma once
#include "battle/skills/mathhelper.h"
#include "engine/base/Random.h"
#include "engine/data/FieldList.h"
#include "engine/draw/Drawable.h"

enum class LightningBoltMode : uint8_t { None, Random, Loop, PingPong };  // how a bolt goes through its frames
bool nameToValue(std::string_view text, LightningBoltMode& mode);

// A jagged bolt between two points: a white core in a glow of its tint. Its frames are ever thinner.
class BoltLine : public Drawable {
public:
    int segment = 6;                   // times that each piece is halved; outside 1 to 8 the bolt is straight
    float chaosFactor = 0.16f;         // how far its middle strays, as a share of its length
    int matTextureRows = 1, matTextureColumns = 1;     // multiplied: the number of its frames
    LightningBoltMode animationMode = LightningBoltMode::None;
    float width = 0.3f;                // units

    List<Vec2> points;                 // in the world; none: nothing is seen
    int shownFrame = 0;                // from 0

    void GenerateLightning(Vec3 startPoint, Vec3 endPoint);    // a new shape and the next frame
    static Vec3 GetPerpendicularVector(Vec3 directionNormalized);  // any one of length 1

    static void fields(auto& self, auto&& field) {
        drawableFields(self, field);
        FIELDS_ALL(FIELDS_EACH(segment, chaosFactor, matTextureRows, matTextureColumns, animationMode, width))
    }
    BoltLine() { band = Band::Shots; }
    void draw(Batch& batch) override;
    Rect extent() const override;

private:
    void split(Vec3 start, Vec3 end, int passes, float offsetAmount);  // halves that piece so many times
    static Vec3 GetRandomVector(Vec3 start, Vec3 end, float offsetAmount);     // across that piece
    int frames() const { return std::max(1, matTextureRows) * std::max(1, matTextureColumns); }
    int SelectOffsetFromAnimationMode();

    static inline Random randomGenerator{7};           // what is only seen leaves the game's own draws alone
    int animationOffsetIndex = 0, animationPingPongDir = 1;    // the next frame, and the step to the one after it
};
