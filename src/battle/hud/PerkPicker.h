#pragma once
#include "battle/flow/EntriesCtrl.h"
#include "engine/data/FieldList.h"
#include "engine/object/Task.h"
#include "engine/object/Tween.h"
#include "engine/ui/Controls.h"
#include "state/service/Adverts.h"

// Chooses by itself after a countdown from 3, in real time: the battle stands still meanwhile. Its option is
// game.bAutoSelectEntrie.
struct AutoChoice {
    Ref<Button> btnAuto;
    Ref<Text> txtAuToTime;
    double lastAutoTime = 0;               // real time of the last tick

    void open();                           // the panel was made
    void restart();
    bool isDue(double period);             // asked each frame; true: choose now. period: s from one figure to the next
    FIELDS(btnAuto, txtAuToTime)

private:
    void show() const;
    int left = 0;                          // what the countdown shows
};

// A panel with perks to choose from. The battle is held at once, and stands still when the panel has come in.
class PerkPicker : public Component {
public:
    Ref<Object> listContent;               // cards
    Ref<Object> listFaBao, listEquip;      // what was chosen: skills, attributes
    Ref<Image> rootimage;                  // the panel's frame
    Ref<Object> txtTextTips;               // hint before the fight with a disciple
    Ref<Button> btnRestButton;             // deals new cards
    int resettimes = 0;                    // uses of btnRestButton since the last choice
    int curSelectTimes = 0;                // choices since the panel was made
    Tween doT;                             // of the frame's size, when it comes in

    void InitGet();                        // shows what was chosen
    void killdoT();                        // ends the panel's coming in at once
    FIELDS(listContent, listFaBao, listEquip, rootimage, txtTextTips, btnRestButton)
    void hidden() override;

protected:
    void open(std::string_view sound);     // holds the battle, and lets the panel come in
    void deal(const Offer& offer);         // shows these cards
    void offer(const Offer& cards);        // deals them, and saves them: they come back when the game ends before the choice
    bool goOn();                           // deals the saved cards that still wait for a choice; false: there are none
    void apply(const entries& perk, bool gift = false);  // the hero gets it; a gift costs no experience
    void stay();                           // the battle stands still
    void leave();                          // the battle goes on

    // ---- btnRestButton: star 17 allows so many new deals for each choice
    void showReset(bool allowed);
    void reset();                          // deals new cards

    // ---- The refresh button: some are free in each battle, then an advert pays
    static void showRefreshPrice(const Ref<Button>& button);
    void refresh(const Ref<Button>& button, ADType advert);

private:
    double dealtAt = 0;                    // real time of the last cards

    Task enter();
    static void gainAttack();              // by star 15, with each choice
    void part(const entries& chosen) const;  // its card goes to the hero, the others step back
};

bool canLevelUp();                         // the hero's experience covers its next battle level
Offer newOffer(const List<int>& without = {});  // as many perks as the hero may see; `without`: ids left out
void showChosenPerks(Object& skills, Object& attributes);  // fills two lists with icons
