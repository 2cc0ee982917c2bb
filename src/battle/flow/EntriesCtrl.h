#pragma once
#include "config/Perks.h"

// Which perks a level-up or a chest offers.
using Offer = List<const entries*>;                                 // rows of entries and fabaoEntries

List<int> idsOf(const Offer& offer);
Offer perksOf(const List<int>& ids);                                // the way back

class EntriesCtrl {
public:
    // `without`: ids that are left out, but for cards that fill up a small offer.
    static Offer getEntries(const List<int>& without = {});         // three
    static Offer getEntries5Number(const List<int>& without = {});  // five; the last two may be some of `without`
    static Offer getEntries2(const List<int>& without = {});        // up to five, at the training dummy
    static Offer getEntriesFromBaoXiang();                          // three out of a chest
    static bool hasOthers(const List<int>& than);                   // a redraw of these can bring another card
    static bool checkNeedIsComplete(std::string_view need);         // the hero has the perks that a column `need` names
    static const entries* gearFor(int fusion);                      // the perk for an attribute that a fusion needs; null: none
    static List<int> partnersOf(const entries& perk);               // skills that a perk can still help to fuse, as far as they are unlocked
};

class faBaoEntriesCtrl {               // perks that break a treasure's limits
public:
    static Offer getFaBaoExpandEntries(bool fromChest);                 // all that the hero may take now
};
