#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"

class Beckon;

// The hand that leads a player: to what he should tap next, through the screens on the way, and back home. It leads a
// newcomer, and whoever has asked for the way in the guide's window.
class GuideHand : public Component {
public:
    static GuideHand* current();                       // none away from home
    void lead(std::string_view way);                   // takes the first step by itself
    int wantedStage() const;                           // the stage that the hand leads to; 0: any
    Control* pointsAt() const { return target ? &*target : nullptr; }

    FIELDS(hand, says)
    void shown() override;
    void frame() override;

private:
    void look();
    Control* nextStep();
    void stand();
    bool hidesWords() const;                           // the hand covers words of the screen in front, other than its target's
    bool wordsLieFree() const;
    Ref<Beckon> hand;
    Ref<Image> says;                                   // the plate with the words of `first`
    std::string first;                                 // what must come before the guide's task
    Vec2 turn{1, 1};                                   // -1: from the other side
    Vec2 wordsAt;                                      // of the plate, from the hand towards the screen's middle
    Ref<Control> target;
    std::string way;                                   // the player's way from home, and what he turned to on it
    double looksAt = 0;                                // real time of the next look
    bool asked = false;                                // he has asked in the guide's window for the way, since his last battle
};
