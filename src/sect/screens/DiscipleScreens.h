#pragma once
#include "engine/object/Object.h"
#include "state/records/npcData.h"

// The screens behind a disciple's card, which showNpcInfo opens. `card` hears "freshNpcInfo" when one has changed her.

void showDetails(const Shared<npcInfo>& npc, Object& card);
void showBreakthrough(const Shared<npcInfo>& npc, Object& card);
void showGifts(const Shared<npcInfo>& npc, Object& card);
void showFood(const Shared<npcInfo>& npc, Object& card);
void showTrait(const Shared<npcInfo>& npc, int id, std::string_view title);  // to be read
void showFateSlot(const Shared<npcInfo>& npc, int slot, Object& card);  // to be changed, if it may be

void showGrowth(const npcInfo& before, const npcInfo& now);  // a new realm, trait or art, as a great moment

// The disciple says one of three events that lie 10 apart; `then` runs at its end.
void sayOneOf(int firstEvent, const Shared<npcInfo>& npc, Object& over, std::function<void()> then = {});
std::function<void()> tellFavour(int needed);          // tells the favour that she wants; her own words before only hint at it
// Asks first where she would be gone for good; `card` hears "leftCave" after her farewell.
void sendFromCave(const Shared<npcInfo>& npc, int firstFarewell, Object& over, Object& card);

// A screen about one disciple.
struct DisciplePanel : Component {
    Shared<npcInfo> thisNpc;
    Ref<Object> root;

    void Init(const Shared<npcInfo>& npc, Object& opener) {
        thisNpc = npc;
        root = opener;
        fresh();
    }
    void hidden() override {
        if (root && root->shown()) root->send("freshNpcInfo");
    }
    virtual void fresh() = 0;
};
