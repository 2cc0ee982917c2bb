#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"

// On whatever wants the player's whole attention: while it is shown, windows that wait for their turn stay away.
class Modal : public Control {
public:
    void shown() override;
    void hidden() override;
};

// The root of every frame (sceneFrame, listFrame, shelfFrame, dialogFrame): title, balances, sound and closing.
// The screen's own class stands beside it; one that must do more on closing gives btnClose its own onTap, or has `hidden`.
class Window : public Modal {
public:
    std::string title;                                 // may change at any time
    std::string sound = "OpenUI";
    List<int> balances;                                // items whose capsules stand at the top
    Ref<Text> txtTitle;
    Ref<Button> btnClose, around;                      // around: a tap beside the panel; hidden unless the screen wants it
    Ref<Object> capsules;
    FIELDS(title, sound, balances, txtTitle, btnClose, around, capsules)

    void close() { object().activate(false); }

    void made() override;
    void shown() override;
    void poll() override;
    void bend(Affine& place, Paint& paint) const override;

private:
    std::string written;                               // the title on the plate
    double since = 0;
};

// For windows that open by themselves: `open` runs once no window or screen is shown and all that waited before it have
// had their turn, at once when that is so already. What still waits when the scene ends waits until it is open again.
void inTurn(std::function<void()> open);
void dropTurns();                                      // for a script

std::string spacedTitle(std::string_view title);       // short ones get a blank between their characters
