#pragma once
#include "engine/data/FieldList.h"
#include "engine/draw/Drawable.h"

// The look of a piece of the main road, 60 x 40 units from its lower left corner: it lays itself out from a few words when
// it is first shown, always alike for one template. The words are names in fightmap/props.txt and weather.txt without their
// first part: "bamboo" among the props is `prop_bamboo`. Nobody bumps into any of it.
class Landscape : public Component {
public:
    static constexpr Vec2 kSize{60, 40};

    Picture ground;
    Colour light = kWhite;             // of the hour; figures and skills keep their own colours
    std::string way;                   // runs from left to right; none: no way
    float wayAt = 19.6f;               // height of its middle, units
    std::string middle;                // decal where the hero starts
    std::string landmark;              // prop in sight of the start
    float landmarkScale = 1;
    List<std::string> avenue;          // props in two rows along the middle
    List<std::string> decals, props;   // strewn about; name one twice to have more of it
    int patches = 7, groves = 36;      // how many decals, and places with one prop or two
    List<std::string> weather;         // all at once

    Vec2 landmarkFoot() const;         // its place in the landscape
    Picture landmarkPicture() const;   // none without a landmark
    void clearAround(const List<Vec2>& places, float radius);  // hides the props that stand so near to one of these places of the world
    FIELDS(ground, light, way, wayAt, middle, landmark, landmarkScale, avenue, decals, props, patches, groves, weather)
    void shown() override;
    void frame() override;

private:
    bool laid = false;                 // all is in its place
    List<Ref<Object>> standing;        // props
    List<Ref<Sprite>> scenery;         // still in its full colours
};

// Beside the sprite of a prop: a tall one turns pale while the hero or a monster is behind it.
class SeeThrough : public Component {
public:
    static constexpr int kFramesToLook = 4;            // between two looks; controls that lie over the hero look as often
    void made() override { sprite = object().need<Sprite>(); }
    void frame() override;

private:
    bool hidesSomeone() const;
    Ref<Sprite> sprite;
    bool hides = false;                // somebody, at the last look
};
