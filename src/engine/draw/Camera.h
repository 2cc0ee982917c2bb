#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Object.h"

// The one camera of a scene: follows a target, stays within its bounds, then shakes.
class Camera : public Component {
public:
    Ref<Object> target;
    float size = 7;                                    // half the height it shows, in world units
    float follow = 0;                                  // seconds it lags behind; 0 = not at all
    Colour background = Colour::hex(0x0D181D);

    void setBounds(List<Vec2> polygon);                // none = free
    void shake(float seconds, float strength);         // the strongest of those under way counts
    void stopShake();

    Rect view() const;                                 // what it shows, in the world
    Vec2 drawnMiddle() const;                          // where its object stands while all is drawn: see Strides.h
    Vec2 toWorld(Vec2 viewport) const;                 // 0,0 lower left .. 1,1
    Vec2 toViewport(Vec2 world) const;
    Vec2 fromScreen(Vec2 pixels) const;                // y down, as touches come
    Vec2 toScreen(Vec2 world) const;

    static Camera* main();                             // the shown one; null when the scene has none
    static void updateAll();                           // once a frame, after all ticks
    FIELDS(target, size, follow, background)
    void shown() override;
    void hidden() override;

private:
    void update();
    Vec2 within(Vec2 middle) const;
    List<Vec2> bounds;
    Vec2 offset;                                       // of the shake
    Vec2 behind;                                       // as its target is drawn behind its place
    struct Shake { float left, seconds, strength; };
    List<Shake> shakes;
};
