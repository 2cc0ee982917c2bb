/*
 * Holds the rules for fragments and swords: what is loose, what each action costs or gives back,
 * and the changes themselves. They work on `game.benMingData`, which has the loose fragments
 * grouped by place, the finished swords by `onlyid`, the pool of experience and the worn sword.
 * compose(), strengthen() and smelt() pay before they change anything, so a refusal leaves
 * fragments and swords as they were. The last section turns table rows and a fragment's own
 * numbers into words for the screens and changes nothing.
 */
#include "crafts/swords/SwordRules.h"
#include "config/Amounts.h"
#include "core/pure/Global.h"
#include "core/pure/Packed.h"
#include "core/pure/Texts.h"
#include "crafts/Filled.h"
#include "engine/base/Text.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"
#include <algorithm>

namespace swords {
namespace {

constexpr int kComposeCopper = 50000, kComposeStones = 10000;  // the templates swords.txt and copyMap.txt tell them, too

// values: one for each level from 1, joined by ",".
int atLevel(const std::string& values, int lv) { return Helper::getSplitArray(values)[lv - 1]; }

std::string lackOfMoney(const Cost& cost) {
    const int item = Wallet::lacking(cost);
    // Any lacking item other than copper is called stones, so this suits only costs made of those
    // two.
    return item == 0 ? "" : item == Currency::Copper ? "铜钱不足" : "灵石不足";
}

// Doesn't save.
void useUp(const List<Fragment>& fragments) {
    for (const Fragment& fragment : fragments) BenMingCtrl::deleteSuiPian(*fragment, false);
}

// Experience comes as whole crystals, which turn back into it; what makes no whole one is lost.
void payOut(const Refund& refund) {
    // With `exp` at two and a half times kExpOfCrystal the division gives 2 crystals, and the half
    // is dropped.
    for (const auto& [item, count] : (Cost(Currency::Copper, refund.tongbi) + Cost(Currency::Stones, refund.lingshi) + Cost(kCrystal, refund.exp / kExpOfCrystal)).parts)
        addItem(item, narrow<int>(count), false);
    saveData();
}

std::string marked(const std::string& desc, const std::string& value) { return text::replaced(desc, "Y", Helper::getColorName(value, "#79462a")); }
// For numbers from 0 up: 125 becomes "12.5" and 7 becomes "0.7".
std::string tenths(int value) { return filled("{}.{}", value / 10, value % 10); }

}  // namespace

const benmingfabao& rowOf(const Fragment& fragment) { return SD::benmingfabao.at(fragment->initialId); }

// The result is a list of its own, so fragments can be deleted from the data while a caller walks
// through it. A place without a group gives an empty list.
List<Fragment> loose(int place) {
    List<Fragment> all;
    if (const auto* group = game.benMingData.dicAllSuiPian.find(place))
        for (const auto& [onlyid, fragment] : *group) all.add(fragment);
    return all;
}

// Goes by `onlyid` within the group of the fragment's place. A screen may still hold a fragment
// that has been built into a sword or used up, so ask this before acting on a held one.
bool isLoose(const Fragment& fragment) {
    const auto* group = game.benMingData.dicAllSuiPian.find(rowOf(fragment).type);
    return group && group->has(fragment->onlyid);
}

void toggleLock(const Fragment& fragment) {
    fragment->islock = !fragment->islock;
    saveBenMingData();
}

// ---- Composing and breaking up

void foldExpFragments() {
    const int count = loose(kExpOnly).count();
    if (count == 0) return;
    // The whole group goes, locked ones included, and each counts the same. A second call finds
    // none and returns early, so nothing is credited twice.
    game.benMingData.dicAllSuiPian.remove(kExpOnly);
    BenMingCtrl::addBenMingExp(count * kExpOfCrystal);
}

Cost composeCost() { return Cost(Currency::Copper, kComposeCopper) + Cost(Currency::Stones, kComposeStones); }

// Empty words mean that composing may go ahead. Level comes before money and money before
// fragments, and only the first hindrance is told.
std::string whyNotCompose(const Dict<int, Fragment>& chosen) {
    if (game.lv < kComposeLevel) return "需要达到化神期才可使用炼器阁";
    if (std::string lack = lackOfMoney(composeCost()); !lack.empty()) return lack;
    for (int place = 1; place <= kPlaces; ++place)
        if (!chosen.has(place) || !isLoose(chosen.at(place))) return "碎片不足";
    return {};
}

Sword compose(const Dict<int, Fragment>& chosen) {
    if (!whyNotCompose(chosen).empty() || !Wallet::pay(composeCost())) return {};
    const Sword sword = benMingFeiJian{.onlyid = getOnlyId(game), .dicSuiPian = chosen};
    // The fragments live on in the sword's `dicSuiPian`; here they only leave the loose ones, so
    // that they can't be used a second time.
    for (const auto& [place, fragment] : chosen) BenMingCtrl::deleteSuiPian(*fragment, false);
    game.benMingData.dicBenMingFeiJian.set(sword->onlyid, sword);
    saveData();
    return sword;
}

// The preview, the button's state and decompose() all ask this, so what is announced is also what
// is taken.
List<Fragment> unlockedOfQuality(int quality) {
    List<Fragment> found;
    for (int place = 1; place <= kPlaces; ++place)
        for (const Fragment& fragment : loose(place))
            if (!fragment->islock && rowOf(fragment).quality == quality) found.add(fragment);
    return found;
}

Refund yieldOfQuality(int quality) {
    constexpr int kStonesEach = 10;
    const List<Fragment> taken = unlockedOfQuality(quality);
    // Seven fragments give 70 stones, and the experience is the sum of what their rows hold.
    return {.exp = expOf(taken), .lingshi = kStonesEach * taken.count()};
}

bool decompose(int quality) {
    const List<Fragment> taken = unlockedOfQuality(quality);
    if (taken.empty()) return false;
    // Must be reckoned before useUp(): afterwards the same question would find no fragments and
    // yield nothing.
    const Refund gained = yieldOfQuality(quality);
    useUp(taken);
    BenMingCtrl::addBenMingExp(narrow<int>(gained.exp));
    payOut({.lingshi = gained.lingshi});               // not the experience, which crystals would round down
    return true;
}

// ---- Strengthening

int expNeeded(const Fragment& part) { return part->lv < kTopLevel ? atLevel(rowOf(part).lvupcost_1, part->lv) : 0; }

// Prices the step from the present level to the next: at level 2 it reads the second entry of each
// column. The top level has no next step, hence the early return.
Cost strengthenCost(const Fragment& part) {
    if (part->lv >= kTopLevel) return {};
    return Cost(Currency::Copper, atLevel(rowOf(part).lvupcost_2, part->lv)) + Cost(Currency::Stones, atLevel(rowOf(part).lvupcost_3, part->lv));
}

// Locked ones are included; stillFodder() leaves them out later. Sorting by quality and then by
// `onlyid` gives equals a fixed order, and the picker's one-tap choice relies on the worst coming
// first.
List<Fragment> fodderFor(int place) {
    List<Fragment> all = loose(kExpOnly);
    for (const Fragment& fragment : loose(place)) all.add(fragment);
    const auto rank = [](const Fragment& fragment) { return std::pair(rowOf(fragment).quality, fragment->onlyid); };
    std::sort(all.begin(), all.end(), [&](const Fragment& a, const Fragment& b) { return rank(a) < rank(b); });
    return all;
}

// Locks and looseness can change while a screen holds a selection, so it is filtered again at the
// moment of use. The order is kept and nothing is added.
List<Fragment> stillFodder(List<Fragment> chosen) {
    std::erase_if(chosen, [](const Fragment& fragment) { return fragment->islock || !isLoose(fragment); });
    return chosen;
}

int expOf(const List<Fragment>& fodder) {
    int sum = 0;
    for (const Fragment& fragment : fodder) sum += rowOf(fragment).exp;
    return sum;
}

std::string strengthen(const Fragment& part, const List<Fragment>& chosen) {
    if (part->lv >= kTopLevel) return "已达最高等级";
    const List<Fragment> fodder = stillFodder(chosen);
    // If 500 are needed and the fodder gives 300, the pool pays 200. If the fodder gives 600, the
    // pool pays nothing and the surplus of 100 is lost.
    const int fromPool = std::max(0, expNeeded(part) - expOf(fodder));
    if (game.benMingData.benmingExp < fromPool) return "升级所需要的碎片不足";
    if (!Wallet::pay(strengthenCost(part))) return lackOfMoney(strengthenCost(part));

    // From here on fodder, experience and money are spent whatever the draw brings; only the level
    // depends on it.
    useUp(fodder);
    game.benMingData.benmingExp -= fromPool;
    // The draw goes by the account and the part's own numbers: a restart of the game doesn't change it. It is from 1 to 99.
    const int roll = Global::RDInt2(1, 100, part->qianghuaTimes++ * 100 + rowOf(part).type * 1000 + part->onlyid * 10);
    // At a rate of 60 the rolls 1 to 60 succeed and 61 to 99 fail, so a rate of 99 is already
    // certain.
    const bool rose = roll <= BenMingCtrl::getStrengthRate(part->lv);
    part->lv += rose;
    saveData();
    return rose ? "强化成功" : "强化失败";
}

// ---- Smelting

Cost smeltCost(Locks locks) { return Cost(kHammer, 1) + Cost(kPliers, locks.first + locks.second); }

// A slot without an attribute has grade 0, so with the screen's thresholds, which start at 4, it
// never causes a question.
bool smeltRisks(const Fragment& part, Locks locks, int grade) {
    const List<Line> lines = smeltedLines(part);
    return (!locks.first && lines[0].grade >= grade) || (!locks.second && lines[1].grade >= grade);
}

std::string smelt(const Fragment& part, Locks locks) {
    if (!Wallet::pay(smeltCost(locks))) return Wallet::lacking(smeltCost(locks)) == kHammer ? "锤子数量不足" : "钳子数量不足";
    const auto draw = [&](int& attribute, bool locked) {
        // Each smelt draws twice and adds 2 to `ronglianTimes`, whichever slots are locked. With
        // the first locked, only `rongLianAttrId2` takes a new value.
        const int drawn = BenMingCtrl::ronglian(*part, rowOf(part).type);
        ++part->ronglianTimes;
        if (!locked) attribute = drawn;                // a locked one uses up its draw, too
    };
    draw(part->rongLianAttrId1, locks.first);
    draw(part->rongLianAttrId2, locks.second);
    saveBenMingData();
    return {};
}

// ---- Replacing, wearing, destroying

Refund refundOfPart(const Fragment& part) { return refundOf(rowOf(part).quality, part->lv); }

Refund refundOfSword(const Sword& sword) {
    constexpr int kOfSmelted[] = {0, 0, 0, 0, 500, 1000, 2000};        // experience, by the grade of a smelted attribute: 0 (none) to 6
    Refund sum{.tongbi = kComposeCopper, .lingshi = kComposeStones};
    for (const auto& [place, part] : sword->dicSuiPian) {
        const Refund levels = refundOfPart(part);
        sum.exp += levels.exp;
        sum.tongbi += levels.tongbi;
        sum.lingshi += levels.lingshi;
        // Added here and not in refundOfPart(), because a replaced part hands its smelted
        // attributes on while a destroyed sword loses them. A part with grades 4 and 6 adds 500 +
        // 2000 = 2500.
        for (const Line& line : smeltedLines(part)) sum.exp += kOfSmelted[line.grade];
    }
    return sum;
}

bool canBeReplaced(const Fragment& part) { return rowOf(part).quality <= 5; }  // not red ones, 6

bool replacePart(const Sword& sword, const Fragment& by) {
    // Held before the place is overwritten, since attributes and refund come from the old part.
    // The sword must have a part at this place, as at() is used.
    const Fragment old = sword->dicSuiPian.at(rowOf(by).type);
    if (!isLoose(by) || !canBeReplaced(old)) return false;
    by->rongLianAttrId1 = old->rongLianAttrId1;
    by->rongLianAttrId2 = old->rongLianAttrId2;
    by->lv = 1;                        // one left of a damaged sword may have kept a higher level
    sword->dicSuiPian.set(rowOf(by).type, by);
    useUp({by});                       // takes it from the loose ones
    // Comes last because payOut() also saves, and that save must hold the changed sword and the
    // shorter list of loose fragments; useUp() saves nothing.
    payOut(refundOfPart(old));
    return true;
}

void toggleWorn(const Sword& sword) {
    int& worn = game.benMingData.equipOnlyid;
    // One number holds the worn sword, so putting on another takes the first off. With 12 worn,
    // toggling 15 gives 15, and toggling 15 again gives 0, none.
    worn = worn == sword->onlyid ? 0 : sword->onlyid;
    saveBenMingData();
}

bool destroy(const Sword& sword) {
    // A sword that is no longer among the player's own is refused before any refund is paid.
    if (!game.benMingData.dicBenMingFeiJian.has(sword->onlyid)) return false;
    payOut(refundOfSword(sword));
    BenMingCtrl::destroyFeiJian(sword->onlyid);
    return true;
}

// ---- Words

Line mainLine(const Fragment& fragment, bool withNext) {
    constexpr int kShownInTenths = 752101;             // its words count in "成", ten percent each
    const benmingfabao& row = rowOf(fragment);
    const auto at = [&](int lv) {
        const double value = shownAmount(row.upgradeEffect, atLevel(row.effect, lv));
        return row.ispoint == 1 || row.upgradeEffect == kShownInTenths ? text::format(value / 10, "0.0") : Helper::figure(value);
    };
    // `next` falls back to `now` when no next level is wanted or there is none, which leaves a
    // single figure. The texts are compared, not the numbers, so a rise too small to be seen gets
    // no arrow either.
    const std::string now = at(fragment->lv), next = withNext && fragment->lv < kTopLevel ? at(fragment->lv + 1) : now;
    return {marked(row.desc, next == now ? now : now + " → " + next)};
}

List<Line> smeltedLines(const Fragment& part) {
    const auto lineOf = [&](int id) -> Line {
        const benmingfabao_fushuxing* row = SD::benmingfabao_fushuxing.find(id);
        if (!row) return {};
        // The figure is read at the part's level, so the same attribute shows another one after a
        // strengthening or when it has moved to a replacement of level 1.
        return {marked(row->desc, row->ispoint == 1 ? tenths(atLevel(row->effect, part->lv)) : std::to_string(atLevel(row->effect, part->lv))), row->value};
    };
    return {lineOf(part->rongLianAttrId1), lineOf(part->rongLianAttrId2)};
}

List<Line> destinyLines(const Fragment& fragment) {
    const auto lineOf = [](int id, int value) -> Line {
        const fushuxing* row = SD::fushuxing_dic.find(id);
        if (!row) return {};
        // Unlike smelted attributes, these take their figure from the fragment itself, and the
        // level has no part in it.
        return {text::replaced(row->desc, "Y", row->ispoint == 1 ? tenths(value) : std::to_string(value)), row->value};
    };
    return {lineOf(fragment->id1, fragment->val1), lineOf(fragment->id2, fragment->val2)};
}

// A name of the fragment's own comes first, then the shape's from its table or the colour's from
// the list; it takes the place of "Y". Without a name the text is returned as it stands. Colour 3
// gives 赤红色, the third in the list.
std::string lore(const Fragment& fragment) {
    const benmingfabao& row = rowOf(fragment);
    if (row.type == kDestinyPlace) return {};
    if (row.info.empty()) return row.name;
    std::string name = fragment->swordName;
    if (name.empty() && row.type == kShapePlace) name = SD::benmingfabao_appear.at(fragment->swordappear).name;
    // Colours are numbered from 1, too, but no table names them.
    if (name.empty() && row.type == kColourPlace) name = text::split("幽暗,净白,赤红色,青绿色,黄铜色", ',')[fragment->swordappear - 1];
    return name.empty() ? row.info : text::replaced(row.info, "Y", Helper::getColorName(" " + name + " ", "#c47432"));
}

std::string pictureOf(const Sword& sword) {
    // Shape 2 and colour 3 give "img_bmfb_pic_2_3". Both places must be filled, since at() is used
    // for each.
    return filled("img_bmfb_pic_{}_{}", sword->dicSuiPian.at(kShapePlace)->swordappear, sword->dicSuiPian.at(kColourPlace)->swordappear);
}

}  // namespace swords
