#pragma once
#include "cave/map/BuildingFunc.h"

// A dwelling: the guest room, where one cultivator sleeps and cultivates, or the house, where four of any kind sleep.
class hotelFunc : public BuildingFunc {
public:
    int OwnerNumLimit = 1;                             // beds: 1 in the guest room, 4 in the house, as texts of its panel say
    FIELDS_AFTER(BuildingFunc, OwnerNumLimit)

    bool isGuestRoom() const { return OwnerNumLimit == 1; }
    List<Ref<script_npc>> owners() const;              // who lives here
    bool hasBedFor(const script_npc& npc) const;       // one is free, and she may have it
    std::string house(script_npc& npc);                // moves her in, in a guest room in place of its guest; the refusal, or empty

    void InitAction() override;
    void FuncOpenEvent(Object& panel) override;
    void ShowEmoji(script_npc& npc) override;
    void EventAfter(script_npc& npc) override;
    std::string StateInfoText() const override;

private:
    void cultivate();                                  // the guest, each second, wherever she is
};
