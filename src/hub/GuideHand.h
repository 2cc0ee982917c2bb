#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"

class Beckon;

// The hand that leads a player: to what he should tap next, through the screens on the way, and back home. It leads a
// newcomer, and whoever has asked for the way in the guide's window.
class GuideHand : public Component {
public:
    static GuideHand* current();                       // none away from home
    // The player has asked for the way: takes its first step for him, then points at the others. way: as in Lead (hub/YinDao.h).
    void lead(std::string_view way);
    int wantedStage() const;                           // the stage that the hand leads to; 0: any
    // The control that it points at; null: it is hidden.
    Control* pointsAt() const { return target ? &*target : nullptr; }

    FIELDS(hand, says)
    void shown() override;
    void frame() override;

private:
    void look();                                       // looks for the target anew, and for a place where hand and plate hide nothing
    Control* nextStep();                               // what to tap next; null: nothing
    void stand();                                      // beside the target
    bool hidesWords() const;                           // the hand covers words of the screen in front, other than its target's
    bool wordsLieFree() const;                         // the plate lies on the screen, and at most on the rim of other buttons

    Ref<Beckon> hand;
    Ref<Image> says;                                   // the plate with the words of `first`
    std::string first;                                 // what must come before the guide's task
    Vec2 turn{1, 1};                                   // across and up; -1: the hand comes from the other side than usual
    Vec2 wordsAt;                                      // from the hand to the plate's near end; above 0: away from the target
    Ref<Control> target;
    std::string way;                                   // the controls by which he has come from home: the hand leads back past them
    double looksAt = 0;                                // real time of the next look
    bool asked = false;                                // he has asked in the guide's window for the way, since his last battle
};
