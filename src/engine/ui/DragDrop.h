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
    std::function<bool(DropTarget* under)> accepts;    // under: null beside all targets. May also snap it; unset = any target will do
    Event<> lifted, moved;
    Event<bool> dropped;                               // whether it was accepted

    bool carried() const { return carrying; }
    void lift();                                       // into the layer, keeping its place on the screen
    void putBack();                                    // to its parent and place before the first lift
    void made() override;
    void hidden() override { interrupted = carrying; }

private:
    // Points are in units of the outermost canvas.
    void carryTo(Vec2 point);
    void letGo(Vec2 point);
    DropTarget* targetAt(Vec2 point) const;

    struct Home { Ref<Object> parent; int index = 0; Vec2 position, scale; } home;  // before the first lift
    Vec2 pressedAt;
    bool carrying = false;
    bool interrupted = false;                          // hidden while carried: the finger's further way counts for nothing
};

// Square cells around a middle, y up.
struct SnapGrid {
    Vec2 middle;
    int columns = 1, rows = 1;
    float pitch = 1;                                   // side of a cell

    // Where the middle of a piece goes that is `cells` wide and high, so that its top left corner lies on that of the nearest cell.
    // A tie goes to the left and to the top. The piece may hang over the right and the lower edge.
    Vec2 snap(Vec2 pieceMiddle, Vec2 cells) const;
};
