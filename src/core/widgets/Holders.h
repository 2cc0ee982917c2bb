#pragma once
#include "config/Skills.h"
#include "engine/ui/Controls.h"

// Components that only hold what their templates and makers give them.

struct buffFlag : Component {                          // the buff that an effect belongs to
    int bf = 0;
    static void fields(auto& self, auto&& field) { field("bf", self.bf); }
};

struct Buff_Fu : Component {                           // the skill of a talisman's buff
    skillConfig config;
    void Init(const skillConfig& cfg) { config = cfg; }
};

struct msgTips : Component {                           // a box that its screen fills and closes
    Ref<Button> btnClose;
    Ref<Text> txtMsg;
    static void fields(auto& self, auto&& field) { field("btnClose", self.btnClose); field("txtMsg", self.txtMsg); }
};

struct KeyboardTest : Component {
    Ref<Input> input;
    static void fields(auto& self, auto&& field) { field("input", self.input); }
};

struct ClickableInputField : Component {
    std::string confirmType;
    int maxInputLength = 100;
    bool multiple = false;
    Ref<Input> _inputField;
    static void fields(auto& self, auto&& field) {
        field("confirmType", self.confirmType);
        field("maxInputLength", self.maxInputLength);
        field("multiple", self.multiple);
        field("_inputField", self._inputField);
    }
};

struct UpdateableComponent {                           // a part of something larger, which calls it
    virtual ~UpdateableComponent() = default;
    virtual void OnUpdate(float) {}
};
