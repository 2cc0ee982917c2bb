#pragma once
#include "config/Perks.h"

// Which perks a level-up or a chest offers. Offers hold rows of the tables.
using Offer = List<const entries*>;

List<int> idsOf(const Offer& offer);
Offer perksOf(const List<int>& ids);

class EntriesCtrl {
public:
    // `without`: ids that are left out.
    static Offer getEntries(const List<int>& without = {});         // three
    static Offer getEntries5Number(const List<int>& without = {});  // five; the picker shows the first few
    static Offer getEntries2(const List<int>& without = {});        // up to five, at the training dummy
    static Offer getEntriesFromBaoXiang();                          // three out of a chest
    static bool hasOthers(const List<int>& than);                   // a redraw of these can bring another card
    static bool checkNeedIsComplete(std::string_view need);         // whether he has the perks that another one needs
    static const entries* gearFor(int fusion);                      // the perk for an attribute that a fusion needs; null: none
    static List<int> partnersOf(const entries& perk);               // skills that a perk helps to fuse, if cards give them by now
};

class faBaoEntriesCtrl {               // perks that break a treasure's limits
public:
    static Offer getFaBaoExpandEntries(bool fromChest);
};
