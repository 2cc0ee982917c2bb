#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"
#include <functional>

// Tells something; OK leads on. The box is gone before the action runs, so that it may ask the next question.
class messagePanel : public Component {
public:
    using Action = std::function<void()>;
    Ref<Button> btnOK;
    Ref<Text> txtTips;

    void Init(std::string tips, Action ac);
    FIELDS(btnOK, txtTips)
    void made() override;

private:
    Action acFunction;
};

// Asks; only OK runs the action.
class confimPanel : public messagePanel {
public:
    Ref<Button> btnCancel;
    FIELDS_AFTER(messagePanel, btnCancel)
    void made() override;
};

// Comes before its siblings whenever it is shown: for what any screen may call up.
class InFront : public Component {
public:
    void shown() override { object().toFront(); }
};
