#pragma once
#include "engine/data/FieldList.h"
#include "engine/draw/Cover.h"
#include "engine/object/Object.h"

// The one camera of a scene: follows a target, stays within its bounds, then shakes.
class Camera : public Component {
public:
    Ref<Object> target;                                // none: it stays where it is
    float size = 7;                                    // half the height it shows, in world units
    float follow = 0;                                  // seconds it lags behind; 0 = not at all
    Colour background = Colour::hex(kBackground);

    void setBounds(List<Vec2> polygon);                // shows nothing outside of it; an empty one = no bounds
    void shake(float seconds, float strength);         // world units, growing weaker; of several at once the strongest counts
    void stopShake();

    Rect view() const;                                 // what it shows, in the world
    Vec2 drawnMiddle() const;                          // where its object stands while all is drawn: see Strides.h
    Vec2 toWorld(Vec2 viewport) const;                 // viewport: 0,0 lower left .. 1,1 upper right
    Vec2 toViewport(Vec2 world) const;
    Vec2 fromScreen(Vec2 pixels) const;                // to the world; pixels: y down, as touches come
    Vec2 toScreen(Vec2 world) const;                   // to such pixels

    static Camera* main();                             // the shown one; null when the scene has none
    static void updateAll();                           // once a frame, after the components' lateFrame()
    FIELDS(target, size, follow, background)
    void shown() override;
    void hidden() override;

private:
    void update();
    Vec2 within(Vec2 middle) const;                    // the nearest middle that the bounds allow
    List<Vec2> bounds;
    Vec2 offset;                                       // of the shake
    Vec2 behind;                                       // from the target's place to where it is drawn, as late as `follow`
    struct Shake { float left, seconds, strength; };   // left: seconds of it
    List<Shake> shakes;
};
