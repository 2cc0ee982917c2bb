#pragma once
#include "core/widgets/Lists.h"

// The pill bag: a hidden child of the screens that show it.
class danYaoPanel : public Component {
public:
    Ref<ListView> list;
    FIELDS(list)
    Ref<Object> root;                                  // hears "freshInfo" when the bag closes; may be none

    void shown() override;
    void hidden() override;
};

// A pill that works, and for how long still.
class danYaoTimeRander : public Component {
public:
    Ref<Image> ImageIcon;
    Ref<Text> TextDanFangName, TextDanFangNum;
    FIELDS(ImageIcon, TextDanFangName, TextDanFangNum)

    void Init(int pill);
};
