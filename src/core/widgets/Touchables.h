#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"

// Controls that are pressed or seen in a way of their own. Of them today's templates have only SweepImage.

// Held longer than 0.2 s it raises OnPress in each frame; let go, or switched off, OnPressEnd.
class ButtonPress : public Button {
public:
    Event<> OnPress, OnPressEnd;
    void made() override;
};

// Raises OnPress once, when it is pressed, and OnPressEnd when it is let go.
class ButtonPress2 : public Button {
public:
    std::function<void()> OnPress, OnPressEnd;
    bool isButtonDown() const { return held(); }
    void made() override;
    void hidden() override;                            // lets go without OnPressEnd

private:
    bool quiet = false;                                // it is being hidden
};

// An image that is hit only within the polygon of the collider beside it.
class myImage : public Image {
public:
    bool hit(Vec2 local) const override;
    bool covers() const override { return true; }      // within the polygon, whatever its picture
};

// A shine that runs over the image beside it every few seconds.
class SweepImage : public Control {
public:
    float sweepInterval = 4, sweepContinue = 0.5f;     // seconds from one shine to the next, and that one lasts
    float width = 0.2f, rotate = 0.57f;                // shares of the image's width: of the band, and by which its top leads its foot
    FIELDS(sweepInterval, sweepContinue, width, rotate)
    void shown() override;
    void frame() override;
    void drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) override;

private:
    float flytimes = 0, lastSweepTick = 0;             // seconds since it is shown: now, and when the last shine began
    float curPos = kOver;                              // where the shine is, in widths of the image: 0 enters on the left, at kOver it is over
    static constexpr float kOver = 1.5f;
};

// Plays the pictures of a folder of assets/art, in the order of their names, on the image beside it.
class XuLieZhen : public Component {
public:
    enum LoopModle { NoLoop, CommonLoop, PingPang };
    std::string Path;
    float time = 0.01f;                                // seconds that a picture stays
    int LoopIndex = 0;                                 // the picture at which a loop begins again, from 0
    LoopModle loopPattern = NoLoop;
    int index = 0;                                     // the next picture, from 0
    bool IsPlay = false;
    FIELDS(Path, time, LoopIndex, loopPattern)
    void made() override;
    void shown() override;
    void frame() override;
    void hidden() override;

    List<Picture> sprites;

private:
    void advance();
    float left = 0;                                    // seconds until the next picture
    bool forward = true;                               // PingPang turns it round at both ends
};
