#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"

// On whatever wants the player's whole attention: while one is shown, windows that wait for their turn (inTurn) stay away.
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
    std::string sound = "OpenUI";                      // as it opens; empty: none
    List<int> balances;                                // items of which the top shows how many the player has
    Ref<Text> txtTitle;
    Ref<Button> btnClose, around;                      // around: a tap beside the panel; hidden unless the screen wants it
    Ref<Object> capsules;                              // holds the balances
    FIELDS(title, sound, balances, txtTitle, btnClose, around, capsules)

    void close() { object().activate(false); }

    void made() override;
    void shown() override;
    void poll() override;
    void bend(Affine& place, Paint& paint) const override;

private:
    std::string written;                               // the title that the plate was last fitted to
    double since = 0;                                  // Time::real() when it was shown, for fading in
};

// For windows that open by themselves: `open` runs as soon as no window or screen is shown and none waits before it, which may
// be at once. One that still waits when its scene ends keeps waiting, until the player is in that scene again.
void inTurn(std::function<void()> open);
void dropTurns();                                      // forgets all that wait, for scripts that play the game

std::string spacedTitle(std::string_view title);       // up to four characters get blanks between them
