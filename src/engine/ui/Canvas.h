#pragma once
#include "engine/draw/Batch.h"
#include "engine/object/Event.h"
#include "engine/ui/Area.h"

// The root of controls. A screen canvas is 720 high and as wide as the screen asks for, its centre at 0,0;
// a world canvas stands in the world, by default a hundred units to one.
class Canvas : public Component {
public:
    static constexpr float kHeight = 720;
    bool world = false;
    int order = 0;                     // of canvases; higher in front
    Vec2 size() const;                 // canvas units
    Vec2 fromScreen(Vec2 pixels) const;

    static void fields(auto& self, auto&& field) { field("world", self.world); field("order", self.order); }
    void made() override;
    void shown() override;
    void hidden() override;

    static void layoutAll();           // texts measured, containers laid out
    static void drawAll(Batch& batch, bool world);
};

// What is drawn on a canvas: parents first, children over them, in their order.
class Control : public Component {
public:
    bool takesTouches = false;         // a press on it does not reach what lies behind
    virtual void drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) { (void)batch, (void)at, (void)size, (void)inherited; }
    virtual bool hit(Vec2 local) const;                // within its rectangle
    virtual Vec2 wanted() const { return {}; }         // its natural size, for containers; 0 = as it is

    // Shows its object as long as the test holds; looked at each frame while the parent is shown.
    Control& visibleIf(std::function<bool()> test);
};

// Fades and closes a whole subtree.
class Group : public Component {
public:
    float alpha = 1;
    bool takesTouches = true;          // controls below can be pressed
    bool blocksTouches = true;         // presses do not reach what lies behind the subtree
    static void fields(auto& self, auto&& field) {
        field("alpha", self.alpha);
        field("takesTouches", self.takesTouches);
        field("blocksTouches", self.blocksTouches);
    }
};
