/*
 * Decides what a disciple can be given or fed, and carries it out. Presents go through giftsFor()
 * and give(): they come from the bag, count against the day's limit and change her favour. Food
 * goes through foodFor() and feed(): it comes from the cave's store while a cave is open,
 * otherwise from the bag, and must suit her realm. Both ways apply pills with takePills(), and
 * isFor() keeps the special disciple's items apart from those of the others.
 */
#include "config/Heroes.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "sect/disciples/Life.h"
#include "sect/disciples/Rolls.h"
#include "sect/disciples/RunningCave.h"
#include "sect/disciples/npcCtrl.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"
#include "state/service/Wallet.h"

// What a disciple is given: presents for her favour, pills and the cave's fruit for her growth.

using namespace npcCtrl;

namespace {

constexpr int kAtOnce = 1, kNeverFed = 2;              // make::type; she takes the second only as a present
constexpr int kAncientPill = 55402;                    // for the special disciple alone

// The level to which a breakthrough item lifts; 0 for other items.
int liftOf(int item) {
    constexpr int kFirst = 55601, kLast = 55603;       // to the levels 51, 61 and 71
    // For example, 55602 is one past kFirst and gives 51 + 10 = 61.
    return item >= kFirst && item <= kLast ? 51 + 10 * (item - kFirst) : 0;
}

// The fruit would teach the special disciple nothing.
bool isFor(const npcInfo& npc, int item) { return isSpecial(npc) ? item != disciple::kSkillFruit : item != kAncientPill; }

// A list of its own, so that callers can filter and sort it without touching the bag.
List<needCaiLiao> bag() {
    List<needCaiLiao> held;
    for (const auto& [id, count] : game.dicCaiLiao) held.add({id, count});
    return held;
}

// An instant pill adds to her gas. A lasting one prolongs its own entry, effectTime being in
// hours: three pills of 2 hours, taken while 1 hour is left, end 7 hours from now. If the old
// effect has run out, max() counts from now instead.
void takePills(npcInfo& npc, const make& pill, int count) {
    if (pill.type == kAtOnce) return gain(npc.gas, int64_t(count) * pill.effect);
    if (pill.effectTime <= 0) return;
    DanYaoEating& eating = npc.eating[pill.id];
    eating = {pill.id, std::max(eating.endTime, DatetimeHelper::GetUtcMilliseconds()) + double(count) * pill.effectTime * 3600000};
}

// Has to agree with the cases that takePills() handles; otherwise a pill could be offered as food
// and do nothing.
bool worksOnHer(const make& pill) { return pill.type == kAtOnce || pill.effectTime > 0; }

// A pill with a recipe is food anywhere, if it works and isn't kNeverFed. Without a recipe, pills
// and cave goods are food only while a cave is open.
bool isFood(int id) {
    constexpr int kNoPrice = 100000;                   // a greater value is no price: it marks cave goods to be eaten
    const Item& item = SD::Item_Dic.at(id);
    const make* pill = SD::make_Dic.find(id);
    if (item.type != ItemKind::Pill && !(RunningCave::open && item.type == ItemKind::CaveGoods && item.value > kNoPrice)) return false;
    if (!pill) return RunningCave::open != nullptr;
    return pill->type != kNeverFed && worksOnHer(*pill);
}

}  // namespace

namespace disciple {

List<needCaiLiao> giftsFor(const npcInfo& npc, bool pills) {
    List<needCaiLiao> gifts = bag();
    std::erase_if(gifts, [&](const needCaiLiao& held) {
        return held.Count < 1 || SD::Item_Dic.at(held.ItemId).type != (pills ? ItemKind::Pill : ItemKind::Present) || !isFor(npc, held.ItemId);
    });
    // Sorted by fit, in the order of the enum's values, then by id, so that equal fits keep a
    // fixed order.
    std::ranges::sort(gifts, {}, [&npc](const needCaiLiao& held) { return std::pair(fitOf(npc, held.ItemId), held.ItemId); });
    return gifts;
}

Fit fitOf(const npcInfo& npc, int item) {
    if (SD::Item_Dic.at(item).type != ItemKind::Pill || item == kAncientPill) return Fit::Right;
    const make* pill = SD::make_Dic.find(item);
    if (!pill) return Fit::Useless;
    const int realm = realmOf(npc.lv);
    // A pill above her realm is useless to her, one below it only weak; just her own realm can
    // give Right or Idle.
    if (pill->lv != realm) return pill->lv > realm ? Fit::Useless : Fit::Weak;
    return worksOnHer(*pill) ? Fit::Right : Fit::Idle;
}

Gift give(npcInfo& npc, int id) {
    const Item& item = SD::Item_Dic.at(id);
    if (getLeftZengSongTimes() < 1) return {kNoGiftsLeft};
    // pay() stands last, so an item of the wrong type or not meant for her is refused before
    // anything is taken.
    if ((item.type != ItemKind::Pill && item.type != ItemKind::Present) || !isFor(npc, id) || !Wallet::pay({id, 1})) return {item.name + "不足"};

    Gift gift{.favour = item.goodhaogan, .story = isSpecial(npc) ? 200011004 : item.goodevent};
    if (id == kAncientPill) {
        gift = {.favour = 1000, .story = 200011006};
    } else if (item.type == ItemKind::Pill) {
        const make* pill = SD::make_Dic.find(id);
        const Fit fit = fitOf(npc, id);
        // A weak pill still takes effect, although the next line gives the lesser fit its bad
        // favour and story.
        if (pill && fit != Fit::Useless) takePills(npc, *pill, 1);
        if (fit > Fit::Idle) gift = {.favour = item.badhaogan, .story = item.badevent};
        // Comes after the choice by fit: the special disciple has one story for ordinary pills,
        // but the favour still depends on the fit.
        if (isSpecial(npc)) gift.story = 200011005;
    }
    gain(npc.haogan, gift.favour);
    // Counted after pill and favour are applied, because this also saves.
    addZengSongTimes();
    return gift;
}

List<needCaiLiao> foodFor(const npcInfo& npc) {
    List<needCaiLiao> food = RunningCave::open ? RunningCave::open->store() : bag();
    std::erase_if(food, [&](const needCaiLiao& held) { return held.Count < 1 || !isFood(held.ItemId) || !isFor(npc, held.ItemId); });
    std::ranges::sort(food, {}, &needCaiLiao::ItemId);
    return food;
}

// A pill suits her from its own realm upwards, below the top level. A breakthrough item suits only
// the realm just before the one it leads to; items that do neither suit everybody.
bool suits(const npcInfo& npc, int item) {
    if (const make* pill = SD::make_Dic.find(item)) return npc.lv < kTopLevel && realmOf(npc.lv) >= pill->lv;
    return !liftOf(item) || realmOf(npc.lv) + 1 == realmOf(liftOf(item));
}

// Only pills with a recipe: from the bag nothing else is ever fed.
bool leavesFoodInBag(const npcInfo& npc) {
    // Without an open cave foodFor() reads the bag itself, so nothing can be left behind there.
    return RunningCave::open && std::ranges::any_of(bag(), [&npc](const needCaiLiao& held) {
        return held.Count > 0 && SD::make_Dic.has(held.ItemId) && isFood(held.ItemId) && isFor(npc, held.ItemId) && suits(npc, held.ItemId);
    });
}

int mostAtOnce(const needCaiLiao& food) {
    constexpr int kSingle = 200000;                    // from this value on they are eaten one by one
    const Item& item = SD::Item_Dic.at(food.ItemId);
    return item.type == ItemKind::CaveGoods && item.value >= kSingle ? 1 : food.Count;
}

// Teaches only somebody without a divine ability. The root is drawn first if she has none, because
// the ability is chosen by it.
bool eatSkillGuo922(npcInfo& npc) {
    if (getShentongCount(npc.dicShenTong) > 0) return false;
    if (npc.rootId < 1) npc.rootId = rolls::drawRoot();
    randOneShentong(npc.rootId, npc);
    saveNpcData(true);
    return true;
}

std::string feed(npcInfo& npc, int item, int count) {
    // Asked anew, so an item that isn't food for her, or isn't held where she eats, is refused
    // like a missing one.
    const List<needCaiLiao> food = foodFor(npc);
    const auto held = std::ranges::find(food, item, &needCaiLiao::ItemId);
    if (held == food.end() || count < 1 || count > mostAtOnce(*held)) return "材料不足";
    const make* pill = SD::make_Dic.find(item);
    // Must precede suits(), which also turns down pills at the top level and would lead to the
    // wrong reason.
    if (pill && npc.lv >= kTopLevel) return "已达最高境界";
    if (!suits(npc, item)) return pill ? "丹药境界太高，无法服用" : "丹药境界不符，无法服用";

    // The effect comes before the removal below, so a fruit that eatSkillGuo922() refuses isn't
    // used up.
    if (pill) takePills(npc, *pill, count);
    else if (item == kSkillFruit && !eatSkillGuo922(npc)) return "修士技能果只能用于无技能修士";
    else if (liftOf(item)) TupoLevel(npc, liftOf(item));
    // The same choice between store and bag as in foodFor(), so the food leaves the place where it
    // was found.
    if (RunningCave::open) {
        RunningCave::open->takeFromStore(item, count);
        RunningCave::open->residentsChanged();
    } else {
        CaiLiaoCtrl::reduceCaiLiao(item, count);
    }
    saveData();
    return {};
}

}  // namespace disciple
