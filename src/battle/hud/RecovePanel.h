#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"

// Offers to go on with the battle that was broken off, or to collect what it brought if it is won.
class RecovePanel : public Component {
public:
    Ref<Button> btnCanel, btnOk;                       // give it up; go on, or to its result
    Ref<Text> txtStageInfo;
    FIELDS(btnCanel, btnOk, txtStageInfo)
    void made() override;
    void shown() override;
};
