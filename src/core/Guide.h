#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"

// Darkens the screen but for a circle around one control after another; only that control can be pressed, and a press
// on it leads to the next. On a full-screen node, together with EventPermeate. The game itself leads by GuideHand, and has
// no such node.
class Guide : public Control {
public:
    List<Ref<Control>> targets;
    int index = 0;                                     // of the target shown now

    void startGuide();
    void nextGuide();                                  // past the last one nothing changes
    void MaskGuide(Control& target);                   // moves the hole to it
    float radius() const { return current; }           // of the hole now, canvas units
    FIELDS(targets)
    void started() override;
    void frame() override;
    void drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) override;

private:
    Vec2 center;
    float wanted = 0;                                  // radius that the hole shrinks to
    float current = 0, speed = 0;                      // radius now, and how it changes a second
};

// Takes every press on its node; those that hit the target it passes on to it, and broadcasts kPressed.
class EventPermeate : public Control {
public:
    static constexpr int kPressed = 1;                 // message of the MessageCenter
    Ref<Object> target;
    EventPermeate() { takesTouches = true; }
    bool acts() const override { return true; }
    void press(Vec2 local) override;
};
