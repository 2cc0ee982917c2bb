/*
 * Holds the rules of talismans: what the player owns, where runes may lie and bond on a paper,
 * what is worn, what upgrades cost, and the words for it all. Placing works on plain rectangles
 * measured from the middle of the paper and changes no saved state. Finishing, wearing and
 * upgrading change the game's records. Levels and bonds feed fufaSkill, from which the energy use
 * and the attribute lists are read. At program start two functions are also entered in
 * effectsOfItems, so that tips for runes and stones can tell their effect.
 */
#include "crafts/talismans/TalismanRules.h"
#include "battle/skills/fufaSkill.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "config/Skills.h"
#include "core/pure/ArrayHelper.h"
#include "core/pure/Packed.h"
#include "core/widgets/ItemTips.h"
#include "crafts/Filled.h"
#include "engine/base/Text.h"
#include "sect/techniques/Techniques.h"
#include "state/GameRuning.h"
#include "state/Progress.h"
#include "state/Saves.h"

namespace talismans {
namespace {

// The row that an item stands for. Its id is that row's plus 62000 for a stone, 63000 for a paper and 600000 for a rune: a
// multiple of a thousand times its type.
int rowOf(const Item& item) { return item.id % (item.type * 1000); }

// Rows of a table whose items the bag holds: what is used up leaves it.
List<int> owned(int itemType, const auto& table) {
    List<int> rows;
    // The type is compared before rowOf is used, so the remainder is taken with the right type:
    // the stone 62003 gives row 3. Items whose row the table lacks are left out, which lets
    // callers use at() on the results.
    for (const int id : game.dicCaiLiao.keys())
        if (const Item* item = SD::Item_Dic.find(id); item && item->type == itemType && table.has(rowOf(*item))) rows.add(rowOf(*item));
    return rows;
}

List<int> needsOf(int rune) {
    // A rune without needs gives an empty list here, and that is also how bondsOf recognises runes
    // that don't grow.
    const std::string& needs = SD::fufa_fuwen_Dic.at(rune).AdjacentNeed;
    return needs.empty() ? List<int>() : Helper::getSplitArray(needs);
}

// Two rectangles overlap: how far their middles are apart, and the sum of their sizes.
bool meet(Vec2 apart, Vec2 sizes) { return std::abs(apart.x) * 2 <= sizes.x && std::abs(apart.y) * 2 <= sizes.y; }

// A rune's size on the paper: a little less than its cells, so that it can be let go between neighbours.
Vec2 bodyOf(const Paper& paper, const Piece& piece) { return (piece.cells - Vec2{0.15f, 0.15f}) * paper.grid.pitch; }

// "灭伤害" in an attribute's name is shown as "伤害". No name in the game's own table holds it.
Value valueOf(int attribute, double amount, double gain = 0) {
    const auto& kind = SD::shenbing_type_dic.at(attribute);
    // The unit goes with the amount only: 12.5 with "%" becomes "+12.5%", while the gain is a bare
    // number. A gain of zero or less becomes empty, and views then show none.
    return {text::replaced(kind.name, "灭伤害", "伤害"), filled("+{}{}", amount, kind.danwei), gain > 0 ? filled("+{}", gain) : ""};
}

}  // namespace

List<int> ownedPapers() { return owned(ItemKind::TalismanPaper, SD::fufa_fuzhi_Dic); }
List<int> ownedStones() { return owned(ItemKind::TalismanStone, SD::fufa_fushi_Dic); }
List<int> ownedRunes(int kind) {
    List<int> runes = owned(ItemKind::Rune, SD::fufa_fuwen_Dic);
    // Compares two yes-or-no answers, so a kind other than kCore gets all runes that aren't core
    // runes.
    std::erase_if(runes, [kind](int id) { return (SD::fufa_fuwen_Dic.at(id).type == kCore) != (kind == kCore); });
    if (kind == kCore) ArrayHelper::OrderByDescending(runes, [](int id) { return SD::fufa_fuwen_Dic.at(id).quality; });
    return runes;
}

// ---- The paper

Paper::Paper(int fuzhiId) {
    // Quality 1 is the plain paper. Its scale is 0.8 and its pitch 140 * 0.8 = 112, so 3 by 6
    // cells cover 336 by 672 of the sheet. Other papers have scale 0.6 and pitch 84, so 4 by 7
    // cells cover 336 by 588. runeScale must be set before grid, which is computed from it.
    const bool plain = SD::fufa_fuzhi_Dic.at(fuzhiId).quality == 1;
    runeScale = SIZE08 * (plain ? 1 : 0.75f);
    sheet = plain ? Vec2{510, 908} : Vec2{467, 765};
    grid = {.columns = plain ? 3 : 4, .rows = plain ? 6 : 7, .pitch = std::round(kCell * runeScale)};
}

// Tests both the spot where the piece is held and the one to which it would snap. On a plain paper
// a rune of one cell has a body of 0.85 * 112 = 95.2, so neighbours 112 apart stay clear of each
// other: 224 is more than 190.4. The piece recognises itself by its rune id, which relies on a
// rune lying on the paper only once.
bool touches(const Paper& paper, const Piece& piece, const List<Piece>& others) {
    const Vec2 laid = paper.grid.snap(piece.middle, piece.cells);
    return std::ranges::any_of(others, [&](const Piece& other) {
        const Vec2 sizes = bodyOf(paper, piece) + bodyOf(paper, other);
        return other.rune != piece.rune && (meet(piece.middle - other.middle, sizes) || meet(laid - other.middle, sizes));
    });
}

// The piece counts here as large as in its template, not as it is drawn.
bool mayDrop(const Paper& paper, const Piece& piece, const List<Piece>& others) {
    // The paper's middle is the origin, so the piece's middle is also its distance from it. A
    // one-cell piece counts as over the plain sheet, 510 wide, up to (510 + 140) / 2 = 325 to
    // either side.
    return !touches(paper, piece, others) && meet(piece.middle, paper.sheet + piece.cells * kCell);
}

// Looks only at the needs of this piece; whether the partner bonds in turn takes a call of its
// own. On a plain paper two one-cell runes side by side that both have needs grow to 114.24, and
// 228.48 reaches the doubled distance of 224. If only one of them grows, the sum is 209.44 and
// they don't meet.
List<int> bondsOf(const Paper& paper, const Piece& piece, const List<Piece>& all) {
    const auto grown = [&](const Piece& one) { return bodyOf(paper, one) * (needsOf(one.rune).empty() ? 1 : kBondGrowth); };
    List<int> partners;
    for (const Piece& other : all)
        if (needsOf(piece.rune).contains(other.rune) && meet(piece.middle - other.middle, grown(piece) + grown(other)))
            partners.add(other.rune);
    return partners;
}

// ---- Talismans

static void wearBestStone() {
    const auto energy = [](int stone) { return SD::fufa_fushi_Dic.at(stone).GetEnergys[stoneLevel(stone) - 1]; };
    // toggleStone would take off a stone that is worn already, so this may only be called while
    // none is. The test for an empty list is needed because max has no result for one.
    if (const List<int> stones = ownedStones(); !stones.empty()) toggleStone(std::ranges::max(stones, {}, energy));
}

bool lacksStone() { return game.danyaoSys.equipFushiId < 1 && !game.zongMenData.dicEquipNewFuFa.empty(); }
bool canWearStone() { return lacksStone() && !ownedStones().empty(); }

void finish(const Shared<oneFu>& talisman) {
    // A rune can serve in one talisman only, so it is taken out of its present holder before the
    // new one is added.
    for (const int rune : talisman->dicFuWen.keys())
        if (const Shared<oneFu> holder = getFuWenUsedIn(game, rune)) deleteFuWenFromOneFu(game, holder, rune);
    // Read before AddFu, since the loops below look for the old number and write the new one. It
    // is 0 for a new talisman, which no loadout can hold yet.
    const int former = talisman->onlyId;
    AddFu(game, talisman);
    for (auto [number, loadout] : game.zongMenData.dicEquipGongFa)
        for (auto [slot, onlyId] : loadout.dicEquipNewFuFa)
            if (former > 0 && onlyId == former) onlyId = talisman->onlyId;
    // Runes were taken from other talismans above, and a worn one may have lost its core rune by
    // that.
    dropUnusable();
}

void dropUnusable() {
    for (int i = 0; i < techniques::kMostTalismans; ++i) techniques::dropLostTalisman();  // one at most in each call
}

bool toggleWorn(const oneFu& talisman) {
    // Clears slots of talismans that can't be used any more, or they would count as taken and the
    // new one would be refused.
    dropUnusable();
    auto& slots = game.zongMenData.dicEquipNewFuFa;    // 0 and 1: techniques::kMostTalismans of them
    const auto holdsIt = [&](int slot) { return slots.has(slot) && slots.at(slot) == talisman.onlyId; };
    if (holdsIt(0) || holdsIt(1)) slots.remove(holdsIt(0) ? 0 : 1);
    else if (slots.has(0) && slots.has(1)) return false;
    else slots.set(slots.has(0) ? 1 : 0, talisman.onlyId);
    SaveZongMenData();
    // holdsIt looks at the slots anew, so this is true only if the talisman was just put on.
    // Taking one off never picks a stone.
    if (lacksStone() && (holdsIt(0) || holdsIt(1))) wearBestStone();
    return true;
}

// ---- Upgrades

Cost runeCost(int rune) { return Cost(SD::fufa_fuwen_Dic.at(rune).UpgradeCost) * getFuWenLv(game, rune); }

// The price grows with the present level: a table cost of 10 is 30 at level 3. The level is tested
// before pay, so a rune at the top costs nothing.
bool upgradeRune(int rune) {
    if (getFuWenLv(game, rune) >= SD::fufa_fuwen_Dic.at(rune).Maxlv || !Wallet::pay(runeCost(rune))) return false;
    addFuWenLv(game, rune);
    return true;
}

// The saved level is capped at the length of the table, which keeps level - 1 a valid index into
// GetEnergys.
int stoneLevel(int stone) { return std::min(getFuShiLv(game, stone), SD::fufa_fushi_Dic.at(stone).GetEnergys.count()); }

// The price is one ink for each level reached, plus one gold dust from level 11 on: level 10 costs
// 10 ink, level 11 costs 11 ink and 1 dust.
Cost stoneCost(int stone) {
    constexpr int kDustFrom = 11;                      // level from which on gold dust is needed, too
    const int lv = stoneLevel(stone);
    return Cost(kInk, lv) + Cost(kGoldDust, lv >= kDustFrom ? 1 : 0);
}

static double secondsBetweenCasts(const fufa_fuwen& core, double percentLonger) {
    const skillConfig& art = SD::skillInfo_Dic.at(core.isSkill);
    // The table has milliseconds. With CD 5000, ContinueTime 4000 and 50 percent longer, the art
    // lasts 6000, so casts are 6 seconds apart.
    return std::max(double(art.CD), art.ContinueTime * (1 + percentLonger / 100)) / 1000;
}

double energySpent() {
    double most = 0;
    for (const auto& [slot, onlyId] : game.zongMenData.dicEquipNewFuFa)
        if (const Shared<oneFu> worn = getFuFaByOnlyId(game, onlyId); worn && fufaSkill::coreRune(*worn) > 0) {
            const fufaSkill skill(*worn);
            // Takes the greatest rate, not the sum, because the stone's energy isn't shared out. A
            // cost of 30 every 6 seconds is 5 a second.
            most = std::max(most, skill.costFuNeng / secondsBetweenCasts(SD::fufa_fuwen_Dic.at(fufaSkill::coreRune(*worn)), skill.getAttr(AttrType::ammotime)));
        }
    return most;
}

static bool stoneRises(int stone) { return stoneLevel(stone) < SD::fufa_fushi_Dic.at(stone).GetEnergys.count(); }

bool canRaiseStone() {
    const int worn = game.danyaoSys.equipFushiId;
    // The row is checked first: with no stone worn the number is 0, and the later calls look the
    // row up with at().
    return SD::fufa_fushi_Dic.has(worn) && stoneRises(worn) && Wallet::canPay(stoneCost(worn));
}

bool upgradeStone(int stone) {
    if (!stoneRises(stone) || !Wallet::pay(stoneCost(stone))) return false;
    addFuShiLv(game, stone);
    return true;
}

void toggleStone(int stone) {
    int& worn = game.danyaoSys.equipFushiId;
    // There is a single field for the worn stone, so putting one on replaces the other without a
    // further step.
    worn = worn == stone ? 0 : stone;
    SaveDanYaoSystem();
}

// ---- Words

// The word for an attribute by which an art gains nothing; empty: it does gain.
static const char* fixedIn(const fufa_fuwen& core, int attribute) {
    constexpr int kEndless = 999;                      // targets
    const skillConfig& art = SD::skillInfo_Dic.at(core.isSkill);
    if (attribute == AttrType::ammopass && art.buttleThroughNum >= kEndless) return "不限";
    const bool hasNone = (attribute == AttrType::ammonumber && art.buttleNum == 0) || (attribute == AttrType::ammospeed && art.buttleSpeed == 0);
    // The condition of the choice is the whole "or": either reason gives the word for fixed.
    return hasNone || Helper::getSplitArray(core.fixed).contains(attribute) ? "固定" : "";
}

List<Value> valuesOf(const oneFu& talisman, bool zerosToo) {
    List<Value> values;
    const fufaSkill skill(talisman);
    const fufa_fuwen* core = SD::fufa_fuwen_Dic.find(fufaSkill::coreRune(talisman));
    for (const auto& [attribute, amount] : skill.fufaAttrDic) {
        if (!zerosToo && amount <= 0) continue;
        values.add(valueOf(attribute, amount));
        // The word replaces the amount after the value was added, so an attribute at zero that was
        // skipped above gets no word either.
        if (const std::string fixed = core ? fixedIn(*core, attribute) : ""; !fixed.empty()) values.back().amount = fixed;
    }
    return values;
}

// The lists are matched by index, so a rune's values must keep the order of the attributes in
// fufaAttrDic. With 15 now and 20 at the next level, the amount is 15 and the gain 5. The gain is
// computed at the top level too, and it is up to the caller to hide it there.
List<Value> valuesOf(const fufa_fuwen& rune, int lv) {
    const List<int> attributes = fufaSkill(oneFu{}).fufaAttrDic.keys();  // in the order of a rune's values, here without its bond's
    const List<double> first = rune.values(1, false), now = rune.values(lv, false), next = rune.values(lv + 1, false);
    List<Value> values;
    for (int i = 0; i < first.count(); ++i)            // what a rune lacks at level 1 is never told
        if (first[i] > 0) values.add(valueOf(attributes[i], now[i], next[i] - now[i]));
    return values;
}

std::string describe(const fufa_fuwen& rune) {
    return rune.type == kCore ? filled("{}，造成{}%攻击力的伤害", rune.desc, SD::skillInfo_Dic.at(rune.isSkill).hate) : rune.desc;
}

std::string cooldownOf(const fufa_fuwen& core, double percentLonger) {
    return filled("冷却时间{}秒", std::round(secondsBetweenCasts(core, percentLonger) * 10) / 10);
}

// The finest runes have a better bond from level 6 on: fufa_fuwen::values has the same rule for what it gives.
std::string bondWords(const fufa_fuwen& rune, int lv) {
    std::string names;
    for (const int partner : needsOf(rune.id)) names += SD::fufa_fuwen_Dic.at(partner).name + " ";
    // "Y" in the table's text is the place for the partners' names.
    return names.empty() ? "" : text::replaced(rune.quality == 4 && lv >= 6 ? rune.AdjacentEffectDesc2 : rune.AdjacentEffectDesc1, "Y", names);
}

std::string bondsInForce(const oneFu& talisman) {
    List<int> named;
    std::string names;
    // Names a rune once, however many bonds it is in: if A bonds with B and B with A, the result
    // lists A and B, not four names.
    const auto name = [&](int rune) {
        if (named.contains(rune)) return;
        named.add(rune);
        names += (names.empty() ? "" : "、") + SD::fufa_fuwen_Dic.at(rune).name;
    };
    for (const auto& [rune, placed] : talisman.dicFuWen)
        for (const int partner : placed->jibans) name(rune), name(partner);
    return names.empty() ? "" : "羁绊已生效：" + names;
}

std::string describe(const fufa_fushi& stone, int lv) { return text::replaced(stone.desc, "Y", std::to_string(stone.Effects[lv - 1]) + stone.houzhui); }

static std::string effectOfRune(const Item& item) {
    const fufa_fuwen* rune = SD::fufa_fuwen_Dic.find(rowOf(item));
    return rune ? describe(*rune) : "";
}
static std::string effectOfStone(const Item& item) {
    const fufa_fushi* stone = SD::fufa_fushi_Dic.find(rowOf(item));
    return stone ? describe(*stone, stoneLevel(stone->id)) : "";
}
// The comma expression exists for its side effect: it enters the function while the program
// starts, and the constant itself is never read.
[[maybe_unused]] static const bool runesTold = (effectsOfItems.emplace(ItemKind::Rune, effectOfRune), true);
[[maybe_unused]] static const bool stonesTold = (effectsOfItems.emplace(ItemKind::TalismanStone, effectOfStone), true);

}  // namespace talismans
