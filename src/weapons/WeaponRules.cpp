#include "weapons/WeaponRules.h"
#include "battle/hero/Attributes.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/shenBinCtrl.h"
#include "config/C.h"
#include "config/Heroes.h"
#include "config/Items.h"
#include "config/Skills.h"
#include "core/pure/ArrayHelper.h"
#include "core/pure/Packed.h"
#include "core/widgets/Features.h"
#include "engine/base/Text.h"
#include "state/Counters.h"
#include "state/GameRuning.h"
#include "state/Player.h"
#include "state/SaveRules.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"
#include "state/service/Wallet.h"
#include <map>
#include <numeric>

namespace weapons {

const shenbing_skillInfo& rowOf(int itemid) { return SD::shenbing_skillInfo_Dic.at(SD::Item_Dic.at(itemid).value); }

// ---- Slots -------------------------------------------------------------------------------------------------------

List<Entry> slotsOf(const std::string& strequip) {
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
    for (auto [item, stack] : game.dicShenBin)
        for (const Shared<shengbinLV>& copy : stack.list) copy->index = 0;
    game.strShenBinEquip.clear();
    for (int i = 0; i < slots.count(); ++i) {
        if (slots[i].copy) slots[i].copy->index = i + 1;
        game.strShenBinEquip += (i ? "," : "") + std::to_string(slots[i].copy ? slots[i].copy->onlyid : 0);
    }
    saveData();
}

static const char* faultOfSlots() {
    int slot = 0;
    for (const int onlyid : Helper::getSplitArray(game.strShenBinEquip)) {
        ++slot;
        if (onlyid == 0) continue;
        const Shared<shengbinLV> copy = shenBinCtrl::getShenBin(onlyid);
        if (!copy || copy->index < 1) return "神兵出错了";
        if ((rowOf(copy->itemid).type == MIAN) != (slot == 1)) return "神兵更新引起的神兵重新安装";
    }
    return nullptr;
}

void repairSlots() {
    shenBinCtrl::getFreeSlot();
    if (const char* fault = faultOfSlots()) Log::warn(fault), wearOnly(slotsOf(kNoSlots));
}

static const char* clashOf(int itemid) {
    struct Pair { int item, wornWeapon; const char* tip; };
    constexpr const char *kBook = "财神赐福与财神图录无法同时装备", *kMyth = "财神赐福神话与财神赐福无法同时装备";
    for (const Pair& pair : {Pair{99337, 328, kBook}, Pair{99328, 337, kBook}, Pair{99337, 370, kMyth}, Pair{99370, 337, kMyth}})
        if (itemid == pair.item && shenBinCtrl::getHasEquipedInBeiBao(pair.wornWeapon)) return pair.tip;
    return nullptr;
}

// Its levels raise what he earns, or how far he reaches for finds, and nothing that wins a battle.
static bool onlyEarns(int itemid) {
    constexpr int kCoinsOfBattle = 9008, kVouchers = 9011, kReachByMain = 9039;
    static const List<int> kEarnings = {AttrType::getrange, AttrType::moneyrate, kCoinsOfBattle, kVouchers, kReachByMain};
    return std::ranges::all_of(Helper::getSplitArray(rowOf(itemid).upgradeEffect), [](int attribute) { return kEarnings.contains(attribute); });
}

static bool owns(int itemid) {
    const shengbin* stack = game.dicShenBin.find(itemid);
    return stack && (!stack->list.empty() || stack->orginnum > 0);
}

// A left and a right ring only do so together.
static bool canWidenSense(const shenbing_skillInfo& row) {
    const int twin = 99000 + ((row.id - 1) ^ 1) + 1;   // the item
    return widensSense(row.id) && (row.elements.empty() || owns(twin));
}

// What raises an element's damage also raises that of the hero's own art, whose element his card tells.
static bool helpsHisOwnArt(const shenbing_skillInfo& row) {
    const std::string hisElement = "属" + C::elementName(Helper::getSplitArray(row.elements)[0]);
    return row.desc.find("系伤害提高") != row.desc.npos && game.curHero && game.curHero->desc.find(hisElement) != std::string::npos;
}

// What helps only some elements wants one of them.
static bool helpsHisArts(const shenbing_skillInfo& row) {
    return row.elements.empty() || std::ranges::any_of(Helper::getSplitArray(row.elements), ShenTongCtrl::casts) || helpsHisOwnArt(row) || canWidenSense(row);
}

// The main weapon no longer waits for what the one speeds up, thanks to the other.
static bool hastensInVain(const shenbing_skillInfo& row, const shenbing_skillInfo& other) {
    constexpr int kCooldown = 9005, kNeed = 9006, kAtFirst = 9021, kBySlain = 9022, kFaster = 9023, kSooner = 9024, kBack = 9025;
    static const List<int> kEnergy = {kNeed, kAtFirst, kBySlain, kFaster, kSooner, kBack};
    const int attribute = Helper::getSplitArray(row.upgradeEffect)[0];
    if (row.type == MIAN) return false;
    return other.id == 322 ? attribute == kCooldown || kEnergy.contains(attribute) : other.id == 341 && kEnergy.contains(attribute);
}

static std::string whyIdle(const shenbing_skillInfo& row, const List<Entry>& worn) {
    if (row.type == JUE && !shenBinCtrl::getEquipedShenBing(1)) return "还没有佩主神兵，它无从发动。";
    if (!helpsHisArts(row)) return "它所助的神通，你一门也没装备。";
    int arts = 0;
    for (const Entry& one : worn) {
        if (one.itemid == 0) continue;
        const shenbing_skillInfo& other = rowOf(one.itemid);
        if (hastensInVain(row, other)) return "佩着" + other.name + "，它不起作用。";
        arts += other.type == JUE;
    }
    if (shenBinCtrl::countsBeside(row.id, arts)) return "";
    return (arts == 0 ? "没有佩绝技神兵" : "佩着" + std::to_string(arts) + "件绝技神兵") + "，它不起作用。";
}

// As the battle has it: what his divine sense doesn't carry rests there, and silences nothing.
std::string whyIdle(const shenbing_skillInfo& row) {
    List<Shared<shengbinLV>> carried;
    Dict<int, shenbinAttr> values;
    shenBinCtrl::getShenBingList(carried, values);
    List<Entry> worn;
    for (const Shared<shengbinLV>& copy : carried) worn.add({.itemid = copy->itemid, .copy = copy, .num = 1});
    return whyIdle(row, worn);
}

static bool rests(const shenbing_skillInfo& row) { return !whyIdle(row).empty(); }

// In battle. What only earns has none, nor what rests; as it rises to the top, a weapon gains as much as by two steps of quality.
constexpr int kQualityStep = 12;       // levels
static int strengthOf(const Entry& entry) {
    const shenbing_skillInfo& row = rowOf(entry.itemid);
    return onlyEarns(entry.itemid) || rests(row) ? 0 : row.colorlevel * kQualityStep + (entry.copy ? entry.copy->lv : 1);
}

// It gives more of the same, without being raised any further.
static bool outdoesAlike(const Entry& entry, const Entry& other) {
    const shenbing_skillInfo &row = rowOf(entry.itemid), &its = rowOf(other.itemid);
    const auto lv = [](const Entry& one) { return one.copy ? one.copy->lv : 1; };
    const auto value = [&lv](const Entry& one) { return Helper::getSplitArray(rowOf(one.itemid).effect1)[lv(one) - 1]; };
    const bool alike = row.type != MIAN && std::tie(row.type, row.colorlevel, row.elements, row.upgradeEffect) == std::tie(its.type, its.colorlevel, its.elements, its.upgradeEffect);
    return alike && lv(entry) >= lv(other) && value(entry) > value(other);
}

// It does clearly more than those together: a step of quality doubles what a weapon does. A main weapon is soon raised as far
// as the one whose place it takes.
static bool outdoes(const Entry& entry, const List<Entry>& others) {
    const int margin = rowOf(entry.itemid).type == MIAN && others.count() == 1 ? kQualityStep / 2 : kQualityStep;
    if (others.count() == 1 && outdoesAlike(entry, others[0])) return true;
    const auto worth = [](int strength) { return strength > 0 ? std::exp2(strength / double(kQualityStep)) : 0; };
    const double given = std::accumulate(others.begin(), others.end(), 0.0, [&](double sum, const Entry& one) { return sum + worth(strengthOf(one)); });
    return strengthOf(entry) > 0 && worth(strengthOf(entry) - margin) >= given;
}

// That it adds, and that he could fill: another weapon takes sense, too.
static int usefulSlotsBy(const shenbing_skillInfo& row) {
    const bool hasSense = canWidenSense(row) || row.shenshicost <= getShenShi(game) - shenBinCtrl::costShenShi();
    return hasSense ? shenBinCtrl::slotsBy(row.id) : 0;
}

// A main weapon, which others need, before any other while he wears none.
static Entry strongest(auto&& fits) {
    List<Entry> all = bag(ALL);
    const bool bare = !shenBinCtrl::getEquipedShenBing(1);
    ArrayHelper::OrderByDescending(all, [bare](const Entry& entry) {
        const shenbing_skillInfo& row = rowOf(entry.itemid);
        return std::tuple(bare && row.type == MIAN, strengthOf(entry), usefulSlotsBy(row));
    });
    const auto found = std::ranges::find_if(all, fits);
    return found == all.end() ? Entry() : *found;
}

// It has a price that its wearer should know: it hurts him, weakens the main weapon or makes levels wait for a button.
static bool isForExperts(int weapon) {
    static const List<int> kPriced = {209, 308, 314, 343, 371};
    return kPriced.contains(weapon);
}

// What it outdoes alike, then of the weakest, as few as will do; none: no matter what comes off, it can't be worn. What widens the sense stays, and so
// does what brings more slots than the newcomer.
static std::optional<List<Entry>> inTheWayOf(const Entry& entry) {
    const shenbing_skillInfo& row = rowOf(entry.itemid);
    const bool isMain = row.type == MIAN;
    List<Entry> worn = slotsOf(game.strShenBinEquip), off;
    int lacks = row.shenshicost + shenBinCtrl::costShenShi() - getShenShi(game) - (isMain && worn[0].copy ? rowOf(worn[0].itemid).shenshicost : 0);
    bool full = !isMain && shenBinCtrl::getFreeSlot() < 0;
    worn.removeAt(0);
    std::erase_if(worn, [&row](const Entry& one) {
        return !one.copy || (canWidenSense(rowOf(one.itemid)) && !rests(rowOf(one.itemid))) || shenBinCtrl::slotsBy(rowOf(one.itemid).id) > shenBinCtrl::slotsBy(row.id);
    });
    for (const Entry& one : ArrayHelper::OrderBy(worn, [&entry](const Entry& one) { return outdoesAlike(entry, one) ? 0 : strengthOf(one); })) {
        if (lacks <= 0 && !full) break;
        off.add(one);
        lacks -= rowOf(one.itemid).shenshicost;
        full = false;
    }
    if (lacks > 0 || full) return {};
    for (int i = off.count() - 2; i >= 0; --i) {       // the last one alone may have been enough
        const int cost = rowOf(off[i].itemid).shenshicost;
        if (lacks + cost <= 0) lacks += cost, off.removeAt(i);
    }
    return off;
}

static List<Entry> wornWith(const Entry& entry, const List<Entry>& off) {
    List<Entry> worn = slotsOf(game.strShenBinEquip);
    if (rowOf(entry.itemid).type == MIAN) worn.removeAt(0);
    std::erase_if(worn, [&off](const Entry& one) { return std::ranges::any_of(off, [&one](const Entry& gone) { return gone.copy == one.copy; }); });
    worn.add(entry);
    return worn;
}

// What is in its way, and what would do nothing beside it.
static std::optional<List<Entry>> givenUpFor(const Entry& entry) {
    std::optional<List<Entry>> off = inTheWayOf(entry);
    if (!off) return {};
    const List<Entry> worn = wornWith(entry, *off);
    for (const Entry& one : worn)
        if (one.copy && one.copy != entry.copy && !rests(rowOf(one.itemid)) && !whyIdle(rowOf(one.itemid), worn).empty()) off->add(one);
    return off;
}

// It lengthens frost, which hardly anything but water brings.
static bool lacksFrost(const shenbing_skillInfo& row) {
    constexpr std::string_view kFrost = "9009";
    return row.upgradeEffect == kFrost && usefulSlotsBy(row) == 0 && !ShenTongCtrl::casts(XI::SHUI);
}

static bool shouldWear(const Entry& entry, bool swaps) {
    const shenbing_skillInfo& row = rowOf(entry.itemid);
    if (shenBinCtrl::getEquipSameShenBin(entry.itemid) || clashOf(entry.itemid) || isForExperts(row.id) || lacksFrost(row)) return false;
    if (swaps && onlyEarns(entry.itemid) && usefulSlotsBy(row) == 0) return false;
    std::optional<List<Entry>> replaced = givenUpFor(entry);
    if (!replaced || !whyIdle(row, wornWith(entry, *replaced)).empty()) return false;
    if (const Shared<shengbinLV> main = row.type == MIAN ? shenBinCtrl::getEquipedShenBing(1) : nullptr) {
        if (rowOf(main->itemid).thisMianNoHate != row.thisMianNoHate) return false;  // whether to strike or to shield is a matter of taste
        replaced->add({.itemid = main->itemid, .copy = main});
    }
    return replaced->empty() || (swaps && outdoes(entry, *replaced));
}

Entry nextToWear(bool swaps) {
    return strongest([swaps](const Entry& entry) { return shouldWear(entry, swaps); });
}

List<Entry> toTakeOff(const Entry& entry) {
    return entry.itemid > 0 ? givenUpFor(entry).value_or(List<Entry>()) : List<Entry>();
}

Entry nextToChange(bool swaps) {
    const Entry better = nextToWear(swaps);
    const List<Entry> off = toTakeOff(better);
    return off.empty() ? better : off[0];
}

std::string namesOf(const List<Entry>& entries) {
    std::string names;
    for (const Entry& one : entries) names += (names.empty() ? "" : "、") + rowOf(one.itemid).name;
    return names;
}

// A tip is one line: it has room for few.
static std::string firstNamesOf(List<Entry> entries) {
    constexpr int kNamed = 3;
    const int all = entries.count();
    if (all <= kNamed) return namesOf(entries);
    entries.resize(kNamed);
    return namesOf(entries) + "等" + std::to_string(all) + "件神兵";
}

List<Entry> atWork() {
    List<Entry> worn = slotsOf(game.strShenBinEquip);
    std::erase_if(worn, [](const Entry& one) { return !one.copy || rests(rowOf(one.itemid)); });
    return worn;
}

std::string whatStopped(const List<Entry>& before) {
    std::map<std::string, List<Entry>> stopped;        // by the reason
    for (const Entry& one : before)
        if (one.copy->index > 0 && rests(rowOf(one.itemid))) stopped[whyIdle(rowOf(one.itemid))].add(one);
    std::string words;
    for (const auto& [why, weapons] : stopped) {
        const std::string line = text::replaced(why, "它", firstNamesOf(weapons));
        words += (words.empty() ? "" : "\n") + text::replaced(line, "。", "");
    }
    return words;
}

static std::string refusal(const char* reason, const Entry& entry) {
    const std::string names = namesOf(inTheWayOf(entry).value_or(List<Entry>()));
    return reason + (names.empty() ? "" : "，先卸下" + names);
}

bool raisingHelps(const shengbinLV& copy) {
    const shenbing_skillInfo& row = rowOf(copy.itemid);
    const int cost = copy.index > 0 && !onlyEarns(copy.itemid) && !rests(row) && nextRise(row, copy.lv) == copy.lv + 1 ? nextCost(copy) : 0;
    return cost > 0 && cost <= (needsTempering(copy) ? game.dicShenBin.at(copy.itemid).orginnum : game.lingshi);
}

Entry nextToRaise() {
    return strongest([](const Entry& entry) { return entry.copy && raisingHelps(*entry.copy); });
}

static bool lacksForStar(const shengbinLV& copy, int fragments) {
    return copy.start < kTopStar && fragments < Helper::getSplitArray(rowOf(copy.itemid).lvupcost_2)[copy.start - 1];
}

bool needsAnother(int itemid) {
    if (onlyEarns(itemid) || rests(rowOf(itemid))) return false;
    if (!owns(itemid)) return shouldWear({.itemid = itemid}, features.lostLast) && nextToWear(features.lostLast).itemid == 0;
    const shengbin& stack = game.dicShenBin.at(itemid);
    return std::ranges::any_of(stack.list, [&](const Shared<shengbinLV>& copy) { return copy->index > 0 && lacksForStar(*copy, stack.orginnum); });
}

std::string wear(const Entry& entry) {
    if (const char* clash = clashOf(entry.itemid)) return clash;
    const shenbing_skillInfo& row = rowOf(entry.itemid);
    const Shared<shengbinLV> main = row.type == MIAN ? shenBinCtrl::getEquipedShenBing(1) : nullptr;
    const int free = getShenShi(game) - shenBinCtrl::costShenShi() + (main ? rowOf(main->itemid).shenshicost : 0);
    if (free < row.shenshicost) return refusal(kLacksSense, entry);

    const Shared<shengbinLV> replaced = main ? main : shenBinCtrl::getEquipSameShenBin(entry.itemid);
    const int slot = replaced ? replaced->index : row.type == MIAN ? 1 : shenBinCtrl::getFreeSlot();
    if (slot < 0) return refusal("已达到可装备上限", entry);
    const Shared<shengbinLV> copy = bind(entry);
    if (replaced) replaced->index = 0;
    shenBinCtrl::equip(copy->onlyid, copy->index = slot);
    saveData();
    return {};
}

// Some weapons widen the divine sense that others need.
std::string takeOff(shengbinLV& copy) {
    const auto lacking = [] {
        const int cost = shenBinCtrl::costShenShi();
        return cost > 0 ? std::max(0, cost - getShenShi(game)) : 0;
    };
    const int before = lacking(), slot = std::exchange(copy.index, 0);
    shenBinCtrl::unEquip(copy.onlyid, slot);
    if (lacking() > before) {
        shenBinCtrl::equip(copy.onlyid, copy.index = slot);
        return "神识不足，请先卸下其他神兵";
    }
    shenBinCtrl::getFreeSlot();                        // with it may go the slots that it brought
    saveData();
    return {};
}

// ---- The bag -----------------------------------------------------------------------------------------------------

static bool isPlanned(int onlyid) {
    for (const auto& [number, slots] : game.zongMenData.dicEquiShenBingPlan)
        if (Helper::getSplitArray(slots).contains(onlyid)) return true;
    return false;
}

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
    List<Entry> copies, fragments;
    for (const auto& [item, stack] : game.dicShenBin) {
        const shenbing_skillInfo& row = rowOf(item);
        if (type != ALL && row.type != type) continue;
        const int ofKind = row.type == MIAN ? 150000 : 130000;
        for (const Shared<shengbinLV>& copy : stack.list)
            copies.add({item, copy, 1, row.colorlevel * 50000 + (copy->index >= 1 ? 1000000 : 0) + ofKind + (copy->lv + copy->start) * 10000});
        if (stack.orginnum > 0) fragments.add({item, nullptr, stack.orginnum, ofKind});
    }
    for (List<Entry>* part : {&copies, &fragments}) ArrayHelper::OrderByDescending(*part, [](const Entry& entry) { return entry.sortVal; });
    copies.insert(copies.end(), fragments.begin(), fragments.end());
    return copies;
}

Shared<shengbinLV> bind(const Entry& entry) {
    if (entry.copy) return entry.copy;
    shengbin& stack = game.dicShenBin[entry.itemid];
    if (stack.orginnum < 1) throw Failure("no fragment of weapon " + std::to_string(entry.itemid));
    const Shared<shengbinLV> copy = shengbinLV{.onlyid = getOnlyId(game), .itemid = entry.itemid, .lv = 1, .start = 1};
    --stack.orginnum;
    stack.list.add(copy);
    return copy;
}

std::string sell(int itemid, int count) {
    shengbin* stack = game.dicShenBin.find(itemid);
    if (!stack || count < 1 || count > stack->orginnum) return "该神兵碎片数量为0";
    stack->orginnum -= count;
    gain(game.lingshi, int64_t(rowOf(itemid).sell) * count);
    saveData();
    return {};
}

bool wouldSellOut(int itemid, int count) {
    const shengbin* stack = game.dicShenBin.find(itemid);
    return stack && stack->list.empty() && count >= stack->orginnum;
}

bool temperingWants(int itemid, int count) {
    const shengbin* stack = game.dicShenBin.find(itemid);
    return stack && std::ranges::any_of(stack->list, [&](const Shared<shengbinLV>& copy) { return lacksForStar(*copy, stack->orginnum - count); });
}

// ---- Raising -----------------------------------------------------------------------------------------------------

bool needsTempering(const shengbinLV& copy) { return copy.lv % kLevelsPerStar == 0 && copy.lv >= copy.start * kLevelsPerStar; }

int nextCost(const shengbinLV& copy) {
    const shenbing_skillInfo& row = rowOf(copy.itemid);
    if (needsTempering(copy)) return copy.start < kTopStar ? Helper::getSplitArray(row.lvupcost_2)[copy.start - 1] : 0;
    return copy.lv < kTopLevel ? Helper::getSplitArray(row.lvupcost_1)[copy.lv - 1] : 0;
}

std::string raise(shengbinLV& copy) {
    const int cost = nextCost(copy);
    if (needsTempering(copy)) {
        int& fragments = game.dicShenBin[copy.itemid].orginnum;
        if (copy.start >= kTopStar) return "已经淬炼到最高级";
        if (fragments < cost) return "需要消耗同类神兵";
        fragments -= cost;
        ++copy.start;
    } else {
        if (copy.lv >= kTopLevel) return "已经升到最高级";
        if (!Wallet::pay(Cost(Currency::Stones, cost))) return "灵石不足";
        ++copy.lv;
    }
    addShengBinShengjiNum(game);
    saveData();
    return {};
}

int nextRise(const std::string& values, int lv) {
    const List<int> all = Helper::getSplitArray(values);
    for (int next = lv + 1; next <= all.count(); ++next)
        if (all[next - 1] != all[lv - 1]) return next;
    return 0;
}
int nextRise(const shenbing_skillInfo& row, int lv) {
    const int first = nextRise(row.effect1, lv), second = nextRise(row.effect2, lv);
    return first && second ? std::min(first, second) : first + second;
}

Refund refundOf(const shengbinLV& copy) {
    const auto paid = [](const std::string& steps, int reached) {
        const List<int> costs = Helper::getSplitArray(steps);
        return std::accumulate(costs.begin(), costs.begin() + clamp(reached - 1, 0, costs.count()), 0);
    };
    const shenbing_skillInfo& row = rowOf(copy.itemid);
    return {paid(row.lvupcost_2, copy.start), paid(row.lvupcost_1, copy.lv)};
}

Refund reset(shengbinLV& copy) {
    const Refund refund = refundOf(copy);
    gain(game.lingshi, refund.stones);
    gain(game.dicShenBin[copy.itemid].orginnum, refund.fragments);
    copy.lv = copy.start = 1;
    saveData();
    return refund;
}

// ---- Plans -------------------------------------------------------------------------------------------------------

std::string planOf(int plan) { return game.zongMenData.dicEquiShenBingPlan.get(plan, kNoSlots); }

void savePlan(int plan) {
    game.zongMenData.dicEquiShenBingPlan.set(plan, game.strShenBinEquip.empty() ? kNoSlots : game.strShenBinEquip);
    SaveZongMenData();
}

std::string loadPlan(int plan) {
    if (!game.zongMenData.dicEquiShenBingPlan.has(plan)) return "当前方案为空";
    wearOnly(slotsOf(planOf(plan)));
    return {};
}

static const SaveRule<GameRuning> starsAndPlans([](GameRuning& saved) {
    for (auto [item, stack] : saved.dicShenBin)
        for (const Shared<shengbinLV>& copy : stack.list) bound(copy->start, 1, kTopStar);
    keepIf(saved.zongMenData.dicEquiShenBingPlan, [](int, const std::string& slots) { return Helper::getSplitArray(slots).count() >= 6; });
});

}  // namespace weapons
