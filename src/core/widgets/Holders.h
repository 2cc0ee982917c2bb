#pragma once
#include "config/Skills.h"
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"

// Components that only hold what their templates and makers give them. The game itself uses none of them so far.

struct buffFlag : Component {                          // the buff that an effect belongs to
    int bf = 0;                                        // its id
    FIELDS(bf)
};

struct Buff_Fu : Component {                           // the skill of a talisman's buff
    skillConfig config;
    void Init(const skillConfig& cfg) { config = cfg; }
};

struct msgTips : Component {                           // a box that its screen fills and closes
    Ref<Button> btnClose;
    Ref<Text> txtMsg;
    FIELDS(btnClose, txtMsg)
};

struct KeyboardTest : Component {
    Ref<Input> input;
    FIELDS(input)
};

struct ClickableInputField : Component {
    std::string confirmType;
    int maxInputLength = 100;
    bool multiple = false;
    Ref<Input> _inputField;
    FIELDS(confirmType, maxInputLength, multiple, _inputField)
};

struct UpdateableComponent {                           // a part of something larger, which calls it
    virtual ~UpdateableComponent() = default;
    virtual void OnUpdate(float) {}
};
