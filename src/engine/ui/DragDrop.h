#pragma once
#include "engine/ui/Pointer.h"

// Marks a rectangle on which a Draggable may be let go.
class DropTarget : public Component {};

// A thing on a canvas that a finger carries, its middle under the finger. Let go, it stays if `accepts` agrees,
// and else returns to where it was first lifted. So does one whose screen was closed on the way. A tap lifts nothing,
// nor does a finger that runs along the list in which it lies: that scrolls.
class Draggable : public Component {
public:
    Ref<Object> layer;                                 // its parent while carried and after a drop; none = it keeps its own
    std::function<bool(DropTarget* under)> accepts;    // may also snap it; unset = any target will do
    Event<> lifted, moved;
    Event<bool> dropped;                               // whether it was accepted

    bool carried() const { return carrying; }
    void lift();                                       // into the layer, keeping its place on the screen
    void putBack();
    void made() override;
    void hidden() override { interrupted = carrying; }

private:
    void carryTo(Vec2 point);
    void letGo(Vec2 point);
    DropTarget* targetAt(Vec2 point) const;

    struct Home { Ref<Object> parent; int index = 0; Vec2 position, scale; } home;
    Vec2 pressedAt;
    bool carrying = false, interrupted = false;
};

// Selected by a press on it or below it; deselected by a press anywhere else, or when it is hidden.
class Selectable : public Component {
public:
    Event<bool> changed;
    bool selected() const { return chosen; }
    void select(bool on);
    void frame() override;
    void hidden() override { select(false); }

private:
    bool chosen = false;
};

// Square cells around a middle, y up.
struct SnapGrid {
    Vec2 middle;
    int columns = 1, rows = 1;
    float pitch = 1;

    // Where the middle of a piece of `cells` goes so that its top left corner lies on that of the nearest cell.
    // A tie goes to the left and to the top. The piece may hang over the right and the lower edge.
    Vec2 snap(Vec2 pieceMiddle, Vec2 cells) const;
};
