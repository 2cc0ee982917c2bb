#pragma once
#include "engine/object/Object.h"
#include "state/records/npcData.h"

// The screens behind a disciple's card (npcAllInfo), which showNpcInfo opens.
// card: the screen that opens one of them. It hears "freshNpcInfo" when that closes or has changed her.

void showDetails(const Shared<npcInfo>& npc, Object& card);  // arts and attributes
void showBreakthrough(const Shared<npcInfo>& npc, Object& card);
void showGifts(const Shared<npcInfo>& npc, Object& card);
void showFood(const Shared<npcInfo>& npc, Object& card);  // pills and fruit that she can take
void showTrait(const Shared<npcInfo>& npc, int id, std::string_view title);  // tells what a trait does
void showFateSlot(const Shared<npcInfo>& npc, int slot, Object& card);  // the fate change in that slot, from 0, which may be replaced

void showGrowth(const npcInfo& before, const npcInfo& now);  // celebrates a new realm, trait or art; nothing when there is none

// A short talk: one of the three events firstEvent, + 10 and + 20, by chance. It opens below `over`; `then` runs at its end.
void sayOneOf(int firstEvent, const Shared<npcInfo>& npc, Object& over, std::function<void()> then = {});
std::function<void()> tellFavour(int needed);          // for the end of such a talk: a tip with the favour that she wants
// She says farewell with sayOneOf(firstFarewell) over the open screen, `over`, and leaves the cave. A personal disciple would be gone
// for good, so it asks before. Then `over` closes, if it isn't the card itself, and `card` hears "leftCave".
void sendFromCave(const Shared<npcInfo>& npc, int firstFarewell, Object& over, Object& card);

// A screen about one disciple.
struct DisciplePanel : Component {
    Shared<npcInfo> thisNpc;
    Ref<Object> root;                                  // the screen that opened this one

    void Init(const Shared<npcInfo>& npc, Object& opener) {
        thisNpc = npc;
        root = opener;
        fresh();
    }
    void hidden() override {
        if (root && root->shown()) root->send("freshNpcInfo");
    }
    virtual void fresh() = 0;                          // shows thisNpc as she is now
};
