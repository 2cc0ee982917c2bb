/*
 * Holds the rules for divine weapons: wearing, selling, raising, resetting and storing whole sets
 * as plans. A weapon is owned either as a numbered copy with its own level and star, or as a loose
 * fragment that bind turns into a copy when it is first needed. What is worn is written down
 * twice, in the text strShenBinEquip and in the index of each copy, and the two have to agree.
 * Functions that return a text give the reason for a refusal, and an empty one means that it was
 * done or is allowed.
 */
#include "weapons/WeaponRules.h"
#include "battle/hero/shenBinCtrl.h"
#include "config/Items.h"
#include "config/Skills.h"
#include "core/pure/ArrayHelper.h"
#include "core/pure/Packed.h"
#include "state/Counters.h"
#include "state/GameRuning.h"
#include "state/Player.h"
#include "state/SaveRules.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"
#include "state/service/Wallet.h"
#include <numeric>

namespace weapons {

// Two lookups: the item's `value` is the key of the weapon's row. Both tables must have the entry,
// as neither lookup has a fallback.
const shenbing_skillInfo& rowOf(int itemid) { return SD::shenbing_skillInfo_Dic.at(SD::Item_Dic.at(itemid).value); }

// ---- Slots -------------------------------------------------------------------------------------------------------

List<Entry> slotsOf(const std::string& strequip) {
    // The position in the text is the slot, so a 0 or the number of a copy that is gone becomes an
    // empty Entry instead of being left out. Otherwise later weapons would move up.
    List<Entry> slots;
    for (const int onlyid : Helper::getSplitArray(strequip.empty() ? kNoSlots : strequip)) {
        const Shared<shengbinLV> copy = shenBinCtrl::getShenBin(onlyid);
        slots.add(copy ? Entry{.itemid = copy->itemid, .copy = copy, .num = 1} : Entry{});
    }
    return slots;
}

int countWorn() {
    return int(std::ranges::count_if(slotsOf(game.strShenBinEquip), [](const Entry& slot) { return bool(slot.copy); }));
}

// Exactly these are worn from now on.
static void wearOnly(const List<Entry>& slots) {
    // All marks are cleared first, else a copy that isn't in the new list would still count as
    // worn.
    for (auto [item, stack] : game.dicShenBin)
        for (const Shared<shengbinLV>& copy : stack.list) copy->index = 0;
    game.strShenBinEquip.clear();
    // Copies 12 and 45 in the first and third of three slots give "12,0,45", with index 1 and 3.
    // Index 0 is left for "not worn".
    for (int i = 0; i < slots.count(); ++i) {
        if (slots[i].copy) slots[i].copy->index = i + 1;
        game.strShenBinEquip += (i ? "," : "") + std::to_string(slots[i].copy ? slots[i].copy->onlyid : 0);
    }
    saveData();
}

static const char* faultOfSlots() {                    // null: none
    int slot = 0;
    for (const int onlyid : Helper::getSplitArray(game.strShenBinEquip)) {
        ++slot;
        if (onlyid == 0) continue;
        const Shared<shengbinLV> copy = shenBinCtrl::getShenBin(onlyid);
        if (!copy || copy->index < 1) return "神兵出错了";
        // The first slot is for a main weapon and the others are for the rest. A mismatch in
        // either direction is a fault.
        if ((rowOf(copy->itemid).type == MIAN) != (slot == 1)) return "神兵更新引起的神兵重新安装";
    }
    return nullptr;
}

// One fault empties all slots instead of mending the one concerned. The copies themselves stay in
// the bag.
void repairSlots() {
    shenBinCtrl::fitSlots();
    if (const char* fault = faultOfSlots()) Log::warn(fault), wearOnly(slotsOf(kNoSlots));
}

// Why the weapon can't be worn beside another one that is worn; null: it can.
static const char* clashOf(int itemid) {
    struct Pair { int item, wornWeapon; const char* tip; };  // an item, and a weapon id: that of item 99337 is 337
    constexpr const char *kBook = "财神赐福与财神图录无法同时装备", *kMyth = "财神赐福神话与财神赐福无法同时装备";
    // Each clash stands here twice, once for either weapon being the one already worn, so the
    // order of wearing makes no difference.
    for (const Pair& pair : {Pair{99337, 328, kBook}, Pair{99328, 337, kBook}, Pair{99337, 370, kMyth}, Pair{99370, 337, kMyth}})
        if (itemid == pair.item && shenBinCtrl::getHasEquipedInBeiBao(pair.wornWeapon)) return pair.tip;
    return nullptr;
}

// The weapon whose place this one takes: the main weapon that is worn, or a copy of the same one.
static Shared<shengbinLV> replacedBy(const Entry& entry) {
    return rowOf(entry.itemid).type == MIAN ? shenBinCtrl::getEquipedShenBing(1) : shenBinCtrl::getEquipSameShenBin(entry.itemid);
}

// The slot and the divine sense that are still free: worked out once for a whole bag.
struct Room {
    int slot = shenBinCtrl::getFreeSlot();             // -1: none
    // May be negative if the worn weapons cost more than he has. A Room is a snapshot, out of date
    // as soon as something is put on or taken off.
    int sense = getShenShi(game) - shenBinCtrl::costShenShi();
};

static int slotFor(const Entry& entry, const Room& room) {  // -1: none
    const Shared<shengbinLV> replaced = replacedBy(entry);
    // A replaced weapon hands over its own slot, so an exchange works even with no slot free.
    return replaced ? replaced->index : rowOf(entry.itemid).type == MIAN ? 1 : room.slot;
}

static std::string whyNotWear(const Entry& entry, const Room& room) {
    if (const char* clash = clashOf(entry.itemid)) return clash;
    const Shared<shengbinLV> replaced = replacedBy(entry);
    // The replaced weapon gives its cost back: with 3 free and 5 returned, a weapon for 8 still
    // fits and one for 9 is refused.
    if (room.sense + (replaced ? rowOf(replaced->itemid).shenshicost : 0) < rowOf(entry.itemid).shenshicost) return kLacksSense;
    return slotFor(entry, room) < 0 ? "已达到可装备上限" : "";
}
std::string whyNotWear(const Entry& entry) { return whyNotWear(entry, Room()); }

static bool isBetterThanWorn(const Entry& entry) {
    const Shared<shengbinLV> replaced = replacedBy(entry);
    // Equal quality isn't better. This also drops weapons that are worn already, as they are
    // compared with their own row.
    return !replaced || rowOf(entry.itemid).colorlevel > rowOf(replaced->itemid).colorlevel;
}

Entry nextToWear() {
    List<Entry> fitting = bag(ALL);
    // One Room serves the whole bag, since nothing is put on while filtering.
    std::erase_if(fitting, [room = Room()](const Entry& entry) { return !isBetterThanWorn(entry) || !whyNotWear(entry, room).empty(); });
    const auto best = std::ranges::max_element(fitting, {}, [](const Entry& entry) {
        const shenbing_skillInfo& row = rowOf(entry.itemid);
        // Any main weapon beats any other, and quality decides within the two groups. Among equals
        // the first in the bag's order wins.
        return std::pair(row.type == MIAN, row.colorlevel);  // many others need a main weapon
    });
    return best == fitting.end() ? Entry() : *best;
}

bool canRaise(const shengbinLV& copy) {
    const int cost = nextCost(copy);
    // A cost of 0 means that nothing is left to raise, so it must not pass as affordable.
    // Tempering is paid in fragments of the same weapon, levels in spirit stones.
    return cost > 0 && cost <= (needsTempering(copy) ? game.dicShenBin.at(copy.itemid).orginnum : game.lingshi);
}

Entry nextToRaise() {
    for (const Entry& entry : slotsOf(game.strShenBinEquip))
        if (entry.copy && canRaise(*entry.copy)) return entry;
    return {};
}

std::string wear(const Entry& entry) {
    if (const std::string refusal = whyNotWear(entry); !refusal.empty()) return refusal;
    const Shared<shengbinLV> replaced = replacedBy(entry);
    // Worked out before the replaced copy loses its index, because slotFor reads the slot from
    // there. Binding comes after all refusals, as it uses up a fragment.
    const int slot = slotFor(entry, Room());
    const Shared<shengbinLV> copy = bind(entry);
    if (replaced) replaced->index = 0;
    shenBinCtrl::equip(copy->onlyid, copy->index = slot);
    saveData();
    return {};
}

void takeOff(shengbinLV& copy) {
    // The exchange hands the old slot to unEquip and sets the index to 0 in one step.
    shenBinCtrl::unEquip(copy.onlyid, std::exchange(copy.index, 0));
    shenBinCtrl::fitSlots();                           // at once: a battle may follow. Slots that `wear` brings wait for getFreeSlot
    saveData();
}

// ---- The bag -----------------------------------------------------------------------------------------------------

static bool isPlanned(int onlyid) {
    for (const auto& [number, slots] : game.zongMenData.dicEquiShenBingPlan)
        if (Helper::getSplitArray(slots).contains(onlyid)) return true;
    return false;
}

// Turns copies without any progress back into fragments, which can then be sold or used for
// tempering. One call folds at most one copy of each weapon. Worn and planned copies are spared,
// since slots and plans refer to them by number.
void foldBack() {
    bool folded = false;
    for (auto [item, stack] : game.dicShenBin) {
        const auto idle = std::ranges::find_if(stack.list, [](const auto& copy) { return !isRaised(*copy) && copy->index < 1 && !isPlanned(copy->onlyid); });
        if (idle == stack.list.end()) continue;
        stack.list.erase(idle);
        gain(stack.orginnum, 1);
        folded = true;
    }
    if (folded) saveData();
}

List<Entry> bag(int type) {
    // Worn copies come first. A step of quality counts as much as five levels or stars, a main weapon as two.
    List<Entry> copies, fragments;
    for (const auto& [item, stack] : game.dicShenBin) {
        const shenbing_skillInfo& row = rowOf(item);
        if (type != ALL && row.type != type) continue;
        const int ofKind = row.type == MIAN ? 150000 : 130000;
        // For example, a main weapon of quality 3 that isn't worn, at level 4 and star 1, gets
        // 150000 + 150000 + 50000 = 350000.
        for (const Shared<shengbinLV>& copy : stack.list)
            copies.add({item, copy, 1, row.colorlevel * 50000 + (copy->index >= 1 ? 1000000 : 0) + ofKind + (copy->lv + copy->start) * 10000});
        if (stack.orginnum > 0) fragments.add({item, nullptr, stack.orginnum, ofKind});
    }
    // Sorted apart and then joined, so fragments follow all copies whatever their weight.
    for (List<Entry>* part : {&copies, &fragments}) ArrayHelper::OrderByDescending(*part, [](const Entry& entry) { return entry.sortVal; });
    copies.insert(copies.end(), fragments.begin(), fragments.end());
    return copies;
}

// Gives a numbered copy, made from a fragment if need be. It doesn't save, so the caller has to.
// Without a fragment it throws before anything has changed.
Shared<shengbinLV> bind(const Entry& entry) {
    if (entry.copy) return entry.copy;
    shengbin& stack = game.dicShenBin[entry.itemid];
    if (stack.orginnum < 1) throw Failure("no fragment of weapon " + std::to_string(entry.itemid));
    const Shared<shengbinLV> copy = shengbinLV{.onlyid = getOnlyId(game), .itemid = entry.itemid, .lv = 1, .start = 1};
    --stack.orginnum;
    stack.list.add(copy);
    return copy;
}

// Sells loose fragments and never touches bound copies.
std::string sell(int itemid, int count) {
    shengbin* stack = game.dicShenBin.find(itemid);
    if (!stack || count < 1 || count > stack->orginnum) return "该神兵碎片数量为0";
    stack->orginnum -= count;
    // Widened before multiplying, so that a large count can't overflow an int.
    gain(game.lingshi, int64_t(rowOf(itemid).sell) * count);
    saveData();
    return {};
}

// True if the sale would leave neither a copy nor a fragment of this weapon.
bool wouldSellOut(int itemid, int count) {
    const shengbin* stack = game.dicShenBin.find(itemid);
    return stack && stack->list.empty() && count >= stack->orginnum;
}

static bool lacksForStar(const shengbinLV& copy, int fragments) {
    // The test for the top star comes first and guards the index: entry 0 is the price of going
    // from star 1 to 2, and the top star has no next step.
    return copy.start < kTopStar && fragments < Helper::getSplitArray(rowOf(copy.itemid).lvupcost_2)[copy.start - 1];
}

// Asks whether some copy would lack fragments for its next star after `count` are gone. It is also
// true if there were too few before.
bool temperingWants(int itemid, int count) {
    const shengbin* stack = game.dicShenBin.find(itemid);
    return stack && std::ranges::any_of(stack->list, [&](const Shared<shengbinLV>& copy) { return lacksForStar(*copy, stack->orginnum - count); });
}

// ---- Raising -----------------------------------------------------------------------------------------------------

bool needsTempering(const shengbinLV& copy) { return copy.lv % kLevelsPerStar == 0 && copy.lv >= copy.start * kLevelsPerStar; }

// The star caps the level: a copy with star 2 stops at twice kLevelsPerStar and must be tempered
// before it can rise further. So this is a price in fragments at such a stop, in stones otherwise,
// and 0 at the end.
int nextCost(const shengbinLV& copy) {
    const shenbing_skillInfo& row = rowOf(copy.itemid);
    if (needsTempering(copy)) return copy.start < kTopStar ? Helper::getSplitArray(row.lvupcost_2)[copy.start - 1] : 0;
    return copy.lv < kTopLevel ? Helper::getSplitArray(row.lvupcost_1)[copy.lv - 1] : 0;
}

std::string raise(shengbinLV& copy) {
    const int cost = nextCost(copy);
    if (needsTempering(copy)) {
        int& fragments = game.dicShenBin[copy.itemid].orginnum;
        // Has to precede the payment: at the top star the cost is 0, which any number of fragments
        // would cover.
        if (copy.start >= kTopStar) return "已经淬炼到最高级";
        if (fragments < cost) return "需要消耗同类神兵";
        fragments -= cost;
        ++copy.start;
    } else {
        if (copy.lv >= kTopLevel) return "已经升到最高级";  // unreachable: the top level needs tempering
        if (!Wallet::pay(Cost(Currency::Stones, cost))) return "灵石不足";
        ++copy.lv;
    }
    addShengBinShengjiNum(game);
    saveData();
    return {};
}

// The next level at which the value differs, or 0 if it stays the same. With "5,5,7,7" level 1
// gives 3, and level 3 gives 0. `lv` counts from 1.
int nextRise(const std::string& values, int lv) {
    const List<int> all = Helper::getSplitArray(values);
    for (int next = lv + 1; next <= all.count(); ++next)
        if (all[next - 1] != all[lv - 1]) return next;
    return 0;
}
int nextRise(const shenbing_skillInfo& row, int lv) {
    const int first = nextRise(row.effect1, lv), second = nextRise(row.effect2, lv);
    // If one effect has no further rise, its 0 must not win as the minimum, so the sum picks the
    // other: 0 and 4 give 4, while 3 and 5 give 3.
    return first && second ? std::min(first, second) : first + second;
}

Refund refundOf(const shengbinLV& copy) {
    const auto paid = [](const std::string& steps, int reached) {
        const List<int> costs = Helper::getSplitArray(steps);
        // Reaching level 4 took three steps, so "10,20,30,40" pays back 10 + 20 + 30 = 60. The
        // clamp keeps the sum within the list.
        return std::accumulate(costs.begin(), costs.begin() + clamp(reached - 1, 0, costs.count()), 0);
    };
    const shenbing_skillInfo& row = rowOf(copy.itemid);
    return {paid(row.lvupcost_2, copy.start), paid(row.lvupcost_1, copy.lv)};
}

Refund reset(shengbinLV& copy) {
    // Must be taken before level and star go back to 1, as it is worked out from them. The index
    // isn't touched, so a worn copy stays worn.
    const Refund refund = refundOf(copy);
    gain(game.lingshi, refund.stones);
    gain(game.dicShenBin[copy.itemid].orginnum, refund.fragments);
    copy.lv = copy.start = 1;
    saveData();
    return refund;
}

// ---- Plans -------------------------------------------------------------------------------------------------------

std::string planOf(int plan) { return game.zongMenData.dicEquiShenBingPlan.get(plan, kNoSlots); }

// A plan keeps the numbers of the copies, not their levels, so loading it brings them back as they
// are by then.
void savePlan(int plan) {
    game.zongMenData.dicEquiShenBingPlan.set(plan, game.strShenBinEquip.empty() ? kNoSlots : game.strShenBinEquip);
    SaveZongMenData();
}

std::string loadPlan(int plan) {
    if (!game.zongMenData.dicEquiShenBingPlan.has(plan)) return "当前方案为空";
    // Copies that no longer exist leave their slots empty.
    wearOnly(slotsOf(planOf(plan)));
    return {};
}

// Brings loaded data into the ranges that the rules rely on: `start - 1` is used as an index into
// the star prices. A plan that is dropped here counts as empty afterwards, and loadPlan refuses
// it.
static const SaveRule<GameRuning> starsAndPlans([](GameRuning& saved) {
    for (auto [item, stack] : saved.dicShenBin)
        for (const Shared<shengbinLV>& copy : stack.list) bound(copy->start, 1, kTopStar);
    // A plan has at least the six slots of kNoSlots.
    keepIf(saved.zongMenData.dicEquiShenBingPlan, [](int, const std::string& slots) { return Helper::getSplitArray(slots).count() >= 6; });
});

}  // namespace weapons
