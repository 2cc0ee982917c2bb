#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Canvas.h"

// A late entrance, played at each showing, also while the game stands still. Only the look waits: its buttons work at once.
class PopIn : public Control {
public:
    float delay = 0, seconds = 0.25f;
    float scale = 0.4f;                // that it starts with; above 1 it comes down like a seal
    Vec2 from;                         // where it starts, from its place, in canvas units
    FIELDS(delay, seconds, scale, from)

    void shown() override;
    void bend(Affine& place, Paint& paint) const override;

private:
    double since = 0;
};

void growIn(Object& frame);            // a window's entrance, also while the game stands still
