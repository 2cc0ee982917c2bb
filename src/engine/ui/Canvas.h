#pragma once
#include "engine/data/FieldList.h"
#include "engine/draw/Batch.h"
#include "engine/object/Event.h"
#include "engine/ui/Area.h"

// The root of controls. A screen canvas has the screen's shape and at least 1280 x 720 units, its centre at 0,0;
// a world canvas stands in the world, by default a hundred units to one.
// The first one joins the loop: touches, layout and drawing then run by themselves.
class Canvas : public Component {
public:
    bool world = false;
    int order = 0;                     // of canvases; higher in front
    Vec2 size() const;                 // canvas units
    Vec2 fromScreen(Vec2 pixels) const;                // y down, as touches come
    Vec2 toScreen(Vec2 point) const;
    static Vec2 room();                // units of a screen canvas
    static float pixelsPerUnit();      // of a screen canvas
    static Vec2 screenSize();          // pixels; the design's while there is no screen
    FIELDS(world, order)
    void made() override;
    void shown() override;
    void hidden() override;

    static void layoutAll();           // sources asked, texts measured, containers laid out
    static void layout(Object& tree);  // the same for one tree, at once
    static void drawAll(Batch& batch, bool world);
    static const List<Ref<Canvas>>& all();             // the shown ones, back to front

private:
    void fit();
    bool scaled = false;               // to the world, once
};

// What is drawn on a canvas: parents first, children over them, in their order.
// By itself it is an invisible rectangle that may take touches.
class Control : public Component {
public:
    bool takesTouches = false;         // a press on it does not reach what lies behind

    // `at` places the middle of its rectangle.
    virtual void drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) { (void)batch, (void)at, (void)size, (void)inherited; }
    virtual bool hit(Vec2 local) const;                // within its rectangle; in its object's own units
    virtual Vec2 wanted() const { return {}; }         // its natural size, where its area leaves a side at 0

    // Shows its object as long as the test holds; looked at each frame while the parent is shown.
    Control& visibleIf(std::function<bool()> test);
    FIELDS(takesTouches)

    // ---- For the canvas
    virtual void poll() {}                             // each frame while shown: asks its sources
    virtual void lay() {}                              // after that, once all that it holds is laid out
    virtual void bend(Affine& place, Paint& paint) const { (void)place, (void)paint; }  // how the whole subtree is drawn
    virtual bool covers() const { return takesTouches; }
    virtual bool clips() const { return false; }       // what is below it shows only within its rectangle
    struct Fades { Vec2 low, high; };
    virtual Fades fades() const { return {}; }         // how far before its left and lower, right and upper edges that grows pale
    virtual bool holdsCells() const { return false; }  // children out of sight need no drawing

    // ---- For the pointer. A press goes to the frontmost control there, or to the nearest above it that acts.
    virtual bool acts() const { return false; }
    virtual bool keepsDrag() const { return false; }   // a scroll around it stays when it is dragged
    virtual void press(Vec2 local) { (void)local; }
    virtual void hold(Vec2 local) { (void)local; }     // each frame until it is lifted
    virtual void lift(Vec2 local, bool tapped) { (void)local, (void)tapped; }  // tapped: over it, and not dragged away

private:
    friend class Canvas;
    std::function<bool()> shownTest;
    Vec2 lastWanted;
};

// Fades and closes a whole subtree.
class Group : public Component {
public:
    float alpha = 1;
    bool takesTouches = true;          // controls below can be pressed
    bool blocksTouches = true;         // presses do not reach what lies behind the subtree
    FIELDS(alpha, takesTouches, blocksTouches)
};
