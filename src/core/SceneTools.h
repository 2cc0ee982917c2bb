#pragma once
#include "engine/data/FieldList.h"
#include "engine/draw/Drawable.h"
#include "engine/object/Event.h"

// A flip-book on a sprite.
class FrameAnimator : public Component {
public:
    List<Picture> frames;
    float framerate = 20;              // a second; below 0 it runs backwards
    bool ignoreTimeScale = true, loop = true;
    List<Vec2> curve;                  // by the share of the book that is done: a factor of the rate; none = 1
    Event<> FinishEvent;               // each time it runs past an end
    Ref<Sprite> spriteRenderer;        // none given: the one beside it

    void Play() { enable(true); }
    void Pause() { enable(false); }
    void Stop();                       // back to where it begins; seen from the next step on
    void Reset();
    int currentFrame() const { return currentFrameIndex; }

    FIELDS(frames, framerate, ignoreTimeScale, loop, curve, spriteRenderer)
    void made() override;
    void frame() override;

private:
    float factor() const;
    int currentFrameIndex = 0;
    double timer = 0;                  // of the last change
};

// Lets its object be dragged, held where it was grabbed.
class DraggableMap : public Component {
public:
    void frame() override;

private:
    bool dragging = false;
    Vec2 offset;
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
    float deltaTime = 0;               // of a frame, smoothed
};
