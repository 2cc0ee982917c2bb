#pragma once
#include "core/widgets/Lists.h"

// A dialog that lets the player pick one of some items; those that he lacks are dark. Template: itemChooser.
class ItemChooser : public Component {
public:
    Ref<ListView> list;
    FIELDS(list)

    void choose(List<int> items, std::function<void(int item)> chosen);  // opens it; `chosen` runs after the pick
};
