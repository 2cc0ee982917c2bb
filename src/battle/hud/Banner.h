#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Canvas.h"

// A strip of words across the battle. It opens when it is shown and closes by itself.
class Banner : public Control {
public:
    float seconds = 3;                 // from opening to gone
    FIELDS(seconds)
    void shown() override;
    void bend(Affine& place, Paint& paint) const override;

private:
    double since = 0;                  // engine time at which it opened, s
};
