#pragma once
#include "engine/data/FieldList.h"
#include "engine/draw/Batch.h"
#include "engine/object/Event.h"
#include "engine/ui/Area.h"

// The root of controls. A screen canvas has the screen's shape and at least 1280 x 720 units, its centre at 0,0;
// a world canvas stands in the world, where by default a hundred of its units are one of the world's.
// The first one joins the loop: touches, layout and drawing then run by themselves.
class Canvas : public Component {
public:
    bool world = false;
    int order = 0;                     // among canvases of its kind; higher in front
    Vec2 size() const;                 // canvas units
    Vec2 fromScreen(Vec2 pixels) const;                // pixels: y down, as touches come; gives canvas units
    Vec2 toScreen(Vec2 point) const;                   // the other way round
    static Vec2 room();                // size of every screen canvas, in its units
    static float pixelsPerUnit();      // of a screen canvas
    static Vec2 screenSize();          // pixels; the design's while there is no screen
    FIELDS(world, order)
    void made() override;
    void shown() override;
    void hidden() override;

    static void layoutAll();           // asks the functions given to shows() and visibleIf(), then lays out containers
    static void layout(Object& tree);  // the same for one tree, at once
    static void drawAll(Batch& batch, bool world);
    static const List<Ref<Canvas>>& all();             // the shown ones that lie in no other canvas, back to front

private:
    void fit();                        // gives a screen canvas the screen's size, a world canvas its scale
    bool scaled = false;               // a world canvas has got its scale: from then on its owner may change it
};

// What is drawn on a canvas: parents first, children over them, in their order.
// By itself it is an invisible rectangle that may take touches.
class Control : public Component {
public:
    bool takesTouches = false;         // a press on it does not reach what lies behind

    // `at` places the middle of its rectangle; `inherited` is what the objects around it do to its colours.
    virtual void drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) { (void)batch, (void)at, (void)size, (void)inherited; }
    virtual bool hit(Vec2 local) const;                // whether this point, in its object's own units, lies in its rectangle
    virtual Vec2 wanted() const { return {}; }         // its natural size, where its area leaves a side at 0

    // Shows its object as long as the test holds; looked at each frame while the parent is shown. One for each object.
    Control& visibleIf(std::function<bool()> test);
    FIELDS(takesTouches)

    // ---- For the canvas
    virtual void poll() {}                             // each frame while shown: asks the function given to shows()
    virtual void lay() {}                              // each frame while shown, once all that it holds is laid out
    virtual void bend(Affine& place, Paint& paint) const { (void)place, (void)paint; }  // changes how its object is drawn with all below it
    virtual bool covers() const { return takesTouches; }  // keeps presses from what lies behind
    virtual bool clips() const { return false; }       // its object's children show only within its rectangle
    struct Fades { Vec2 low, high; };                  // units; low: at the left and lower edge, high: at the right and upper one
    virtual Fades fades() const { return {}; }         // if it clips: how wide a strip inside each edge grows pale
    virtual bool holdsCells() const { return false; }  // children out of sight need no drawing

    // ---- For the pointer. A press goes to the frontmost control there if it acts, else to the nearest of its parents that does.
    virtual bool acts() const { return false; }
    virtual bool keepsDrag() const { return false; }   // a drag that begins on it is its own: no list around it scrolls
    virtual void press(Vec2 local) { (void)local; }
    virtual void hold(Vec2 local) { (void)local; }     // each frame until it is lifted
    virtual void lift(Vec2 local, bool tapped) { (void)local, (void)tapped; }  // tapped: over it, and no list has taken the drag

private:
    friend class Canvas;
    std::function<bool()> shownTest;                   // given to visibleIf()
    Vec2 lastWanted;                                   // at the last layout
};

// Fades its object with all below it, and can close all that to touches.
class Group : public Component {
public:
    float alpha = 1;
    bool takesTouches = true;          // false: controls below can't be pressed, but keep presses from what lies behind
    bool blocksTouches = true;         // false: presses go through all of it, whatever takesTouches says
    FIELDS(alpha, takesTouches, blocksTouches)
};
