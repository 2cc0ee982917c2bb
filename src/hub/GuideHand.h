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
    int wantedStage() const;                           // the one that it leads to; 0: any
    Control* pointsAt() const { return target ? &*target : nullptr; }

    FIELDS(hand, says)
    void shown() override;
    void frame() override;

private:
    void look();
    Control* nextStep();
    void stand();
    bool hidesWords() const;                           // of the screen in front, but for its target's
    bool wordsLieFree() const;
    Ref<Beckon> hand;
    Ref<Image> says;                                   // what must come before the guide's task
    std::string first;
    Vec2 turn{1, 1};                                   // -1: from the other side
    Vec2 wordsAt;                                      // beside the hand, towards the screen's middle
    Ref<Control> target;
    std::string way;                                   // the player's way from home, and what he turned to on it
    double looksAt = 0;                                // real time
    bool asked = false;                                // the guide's window, since his last battle
};
