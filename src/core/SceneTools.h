#pragma once
#include "engine/data/FieldList.h"
#include "engine/draw/Drawable.h"
#include "engine/object/Event.h"

// Parts for templates. The shipped ones use none of them so far.

// Shows one picture after the other on a sprite.
class FrameAnimator : public Component {
public:
    List<Picture> frames;
    float framerate = 20;              // pictures a second; below 0 it runs backwards
    bool ignoreTimeScale = true, loop = true;
    List<Vec2> curve;                  // x: share of the pictures shown so far, rising; y: factor of the rate there. Empty: 1
    Event<> FinishEvent;               // each time it runs past an end
    Ref<Sprite> spriteRenderer;        // none given: the one on the same object

    void Play() { enable(true); }
    void Pause() { enable(false); }
    void Stop();                       // the picture stays; when it plays again it begins anew
    void Reset();
    int currentFrame() const { return currentFrameIndex; }

    FIELDS(frames, framerate, ignoreTimeScale, loop, curve, spriteRenderer)
    void made() override;
    void frame() override;

private:
    float factor() const;              // that the curve gives now
    int currentFrameIndex = 0;
    double timer = 0;                  // s: time of the last change
};

// Lets its object be dragged, held where it was grabbed.
class DraggableMap : public Component {
public:
    void frame() override;

private:
    bool dragging = false;
    Vec2 offset;                       // from the pointer to the object
};

// Keeps its object in the middle of the view.
class FollowCamera : public Component {
public:
    void frame() override;
};

// Writes the frame rate on the screen.
class ShowFPS : public Component {
public:
    std::string label() const;
    void started() override;
    void frame() override;

private:
    float deltaTime = 0;               // s that a frame takes, smoothed
};
