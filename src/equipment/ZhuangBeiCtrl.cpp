/*
 * Keeps the player's equipment in game.dicZhuangBei, by row id and then by onlyid, and carries out
 * wearing, levelling, merging and dismantling on it. A merge moves a piece one step along kChain.
 * Materials are matched by serves(), both for a single merge in heCheng() and for the trial run in
 * oneKeyMerges(), whose plan oneKeyHeCheng() replays on the real pieces. From quality 4 on, a
 * merge files its two materials inside the base, where dismantling finds them again.
 */
#include "equipment/ZhuangBeiCtrl.h"
#include "config/Equipment.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "state/Counters.h"
#include "state/GameRuning.h"
#include "state/SaveRules.h"
#include "state/Saves.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/service/Rewards.h"

namespace ZhuangBeiCtrl {
namespace {

constexpr int kKeepsParts = 4;         // a base of this quality or higher takes materials of any row, and keeps them: it can be dismantled

struct State {                         // what merging raises
    int quality, stars;
    int key() const { return 100 * quality + stars; }  // in dicHeCheng
    bool operator==(const State&) const = default;
};
// Each merge leads to the next one.
constexpr State kChain[] = {{1, 0}, {2, 0}, {3, 0}, {4, 0}, {4, 1}, {4, 2}, {5, 1}, {5, 2}, {5, 3}, {6, 1}, {6, 2}, {6, 3}, {7, 1}};
constexpr int kSteps = int(std::size(kChain));

// Pieces of quality 5 and 6 are found without a star, which counts as one.
State stateOf(const zhuangbeiLV& piece) {
    // A piece of quality 5 with quality2 0 reads as {5, 1}; as {5, 0} it would be missing from
    // kChain and could not rise.
    const bool starred = piece.quality == 5 || piece.quality == 6;
    return {piece.quality, starred ? std::max(1, piece.quality2) : piece.quality2};
}
void setState(zhuangbeiLV& piece, State state) { piece.quality = state.quality, piece.quality2 = state.stars; }

int stepOf(const zhuangbeiLV& piece) { return int(std::ranges::find(kChain, stateOf(piece)) - kChain); }  // in kChain; kSteps: it isn't there
// The last state has step 12, and 12 + 1 < 13 fails; a state outside the chain has step 13 and
// fails too.
bool canRise(const zhuangbeiLV& piece) { return stepOf(piece) + 1 < kSteps; }
// A piece that can't rise gets the first state: that is only shown, as it is never merged.
State stateAfter(const zhuangbeiLV& piece) { return canRise(piece) ? kChain[stepOf(piece) + 1] : kChain[0]; }

// One step back: {4, 1} becomes {4, 0}, {5, 1} becomes {4, 2}. Below quality 4 the state stays, so
// {1, 0} never asks for an entry before the first.
State stateBefore(const zhuangbeiLV& piece) {
    if (piece.quality == kBestQuality) return kChain[kSteps - 2];  // whatever its stars
    return piece.quality < kKeepsParts || stepOf(piece) == kSteps ? stateOf(piece) : kChain[stepOf(piece) - 1];
}

struct LevelCost {
    int coins;
    ItemInfo material;
};
LevelCost costOfLevel(const zhuangbei& row, int lv) {
    // band() counts from 1, the split lists from 0. The level must lie in a band: beyond the last
    // one band() gives 0, which is no valid place here.
    const int band = row.band(lv) - 1;
    return {Helper::wholeOf(text::split(row.needMoney, ':')[band]), Helper::AnalyzeReward(row.needCaiLiao)[band]};
}

void merge(zhuangbeiLV& base, const Piece& first, const Piece& second) {
    deleteEquip(second, false);        // the second first: new pieces take the places that have become free
    deleteEquip(first, false);
    const State result = stateAfter(base);
    // Has to see the quality before setState() raises it: a merge from quality 3 to 4 files
    // nothing, one from {4, 0} files its materials under 401.
    if (base.quality >= kKeepsParts) base.dicHeCheng[result.key()] = {first, second};
    setState(base, result);
}

// Drops the two materials of a merge when the row of either is gone: dismantling would bring them back into the store.
void keepKnownParts(zhuangbeiLV& piece) {
    // Materials may be merged pieces themselves, so their own entries are checked first. One
    // unknown row drops both materials of that merge.
    keepIf(piece.dicHeCheng, [](int, List<Piece>& parts) {
        for (const Piece& part : parts) keepKnownParts(*part);
        return std::ranges::all_of(parts, [](const Piece& part) { return SD::zhuangbei_Dic.has(part->id); });
    });
}
const SaveRule<GameRuning> knownParts([](GameRuning& player) {
    for (const auto& [id, pieces] : player.dicZhuangBei)
        for (const auto& [onlyid, piece] : pieces)
            if (piece) keepKnownParts(*piece);
});

}  // namespace

const zhuangbei& rowOf(const zhuangbeiLV& piece) { return SD::zhuangbei_Dic.at(piece.id); }
int starsOf(const zhuangbeiLV& piece) { return stateOf(piece).stars; }
Piece displayCopy(int id, int lv, int quality, int quality2) {
    constexpr int kNobodys = 99999999;
    return zhuangbeiLV{.onlyid = kNobodys, .id = id, .lv = lv, .quality = quality, .quality2 = quality2};
}

// ---- The store ---------------------------------------------------------------------------------------------------

List<Piece> allPieces() {
    List<Piece> all;
    for (const auto& [id, pieces] : game.dicZhuangBei)
        for (const auto& [onlyid, piece] : pieces) all.add(piece);
    return all;
}

// A known onlyid is not enough, since getFenJieEnd() makes copies that carry the onlyid of a real
// piece: what the store holds under it must equal `piece`.
bool isOwned(const Piece& piece) {
    const auto* pieces = piece ? game.dicZhuangBei.find(piece->id) : nullptr;
    return pieces && pieces->get(piece->onlyid, {}) == piece;
}

Piece getZhuangBeiLv(int onlyId) {
    for (const auto& [id, pieces] : game.dicZhuangBei)
        if (const Piece* piece = pieces.find(onlyId)) return *piece;
    return {};
}

void addZhuangBei(const Piece& piece) {
    game.dicZhuangBei[piece->id].set(piece->onlyid, piece);
    SaveZhuangBei();
}

void deleteEquip(const Piece& piece, bool save) {
    // Goes by onlyid and quality, so a copy can name the piece to delete; a difference in stars
    // alone does not stop it.
    const Piece stored = getZhuangBeiLv(piece->onlyid);
    if (!stored || stored->quality != piece->quality) return;
    game.dicZhuangBei.at(stored->id).remove(stored->onlyid);
    if (save) SaveZhuangBei();
}

void clearAllZhuangBei() { game.dicZhuangBei.clear(); }

// ---- Wearing -----------------------------------------------------------------------------------------------------

List<Piece> wornPieces() {
    List<Piece> worn;
    for (const auto& [id, pieces] : game.dicZhuangBei)
        for (const auto& [onlyid, piece] : pieces)
            if (piece->equiped == 1 && SD::zhuangbei_Dic.has(piece->id)) worn.add(piece);
    return worn;
}

Piece wornInPlaceOf(const Piece& piece, const List<Piece>& worn) {
    const auto found = std::ranges::find_if(worn, [&piece](const Piece& one) { return rowOf(*one).Position == rowOf(*piece).Position; });
    return found != worn.end() ? *found : nullptr;
}

void equipZhuangBei(const Piece& piece) {
    // Copies made for display are refused here. A piece that is worn already would only be taken
    // off, put on again and saved.
    if (piece->equiped == 1 || !isOwned(piece)) return;
    for (const Piece& worn : wornPieces())             // all, should a save hold more than one
        if (rowOf(*worn).Position == rowOf(*piece).Position) worn->equiped = 0;
    piece->equiped = 1;
    SaveZhuangBei();
}

void takeOff(const Piece& piece) {
    piece->equiped = 0;
    SaveZhuangBei();
}

bool countsForSets(const Piece& piece) { return piece->quality >= 3; }

int GetEquipTaozhuangNum(int setId) {
    return int(std::ranges::count_if(wornPieces(), [setId](const Piece& piece) { return countsForSets(piece) && rowOf(*piece).taoZhuangId == setId; }));
}

bool HasEquipTaozhuang(int equipId) {
    return std::ranges::any_of(wornPieces(), [equipId](const Piece& piece) { return countsForSets(piece) && piece->id == equipId; });
}

// Expects `other` to be worn and `piece` not yet, as the current count is the starting point. Two
// pieces of one set cancel out to 0. If a set has its first step at 2 pieces and 2 are worn,
// losing one gives 0 - 1 = -1.
Dict<int, int> changesOfSets(const Piece& piece, const Piece& other) {
    Dict<int, int> changes;
    if (countsForSets(piece)) ++changes[rowOf(*piece).taoZhuangId];
    if (other && countsForSets(other)) --changes[rowOf(*other).taoZhuangId];
    for (auto [id, change] : changes) {                // from a number of pieces to steps
        const taozhuangConfig* set = SD::taozhuang_dic.find(id);
        const int worn = GetEquipTaozhuangNum(id);
        change = set ? set->steps(worn + change) - set->steps(worn) : 0;
    }
    return changes;
}

// ---- Levels ------------------------------------------------------------------------------------------------------

int getQuality(const Piece& piece, int lv) { return rowOf(*piece).band(lv); }
int getLvLimite(int id, int quality) { return Helper::getSplitArray(SD::zhuangbei_Dic.at(id).lvLimit)[quality - 1]; }
float getZhuangBeiMainAttr(const Piece& piece) { return float(rowOf(*piece).mainValue(piece->lv, piece->quality)); }

// The price of leaving level `lv`, not of reaching it: a piece at level 3 pays the price of 3 to
// become 4.
static Cost priceOfLevel(const Piece& piece, int lv) {
    const LevelCost cost = costOfLevel(rowOf(*piece), lv);
    return Cost(Currency::Copper, cost.coins).add(cost.material.itemId, cost.material.itemCount);
}
Cost upgradeCost(const Piece& piece) { return priceOfLevel(piece, piece->lv); }

// The cap is tested before the price is looked up, so a piece at its cap never asks for the price
// of a level that may have none.
bool canUpgrade(const Piece& piece) { return isOwned(piece) && piece->lv < getLvLimite(piece) && Wallet::canPay(upgradeCost(piece)); }

bool upgrade(const Piece& piece) {
    if (!canUpgrade(piece) || !Wallet::pay(upgradeCost(piece))) return false;
    ++piece->lv;
    return true;
}

Upgrades payableUpgrades(const Piece& piece) {
    Upgrades all;
    if (!isOwned(piece)) return all;
    // Nothing is paid here, so the whole sum is tested each time, not just the next price. At
    // level 3 with a cap of 5 it tries levels 3 and 4: two upgrades at most.
    for (int lv = piece->lv; lv < getLvLimite(piece); ++lv) {
        Cost more = all.cost + priceOfLevel(piece, lv);
        if (!Wallet::canPay(more)) break;
        all = {all.levels + 1, std::move(more)};
    }
    return all;
}

// On purpose a single upgrade counts for the day also when it is refused.
bool upgradeZhuangBei(const Piece& piece, bool oneKey) {
    // With oneKey, upgrades go on until one fails, at the cap or for lack of means, and count by
    // their number: three levels count 3, none counts 0.
    int gained = upgrade(piece) ? 1 : 0;
    while (oneKey && upgrade(piece)) ++gained;
    addPerDayDoData(game, DayCounter::EquipmentUpgrades, oneKey ? gained : 1);
    saveData();
    return gained > 0;
}

List<int> JiangjiCaiLiao(const Piece& piece) {
    int coins = 0, material = 0, count = 0;
    // Adds the prices of the levels already left: level 3 gives back those of levels 1 and 2,
    // level 1 gives three zeros.
    for (int lv = 1; lv < piece->lv; ++lv) {
        const LevelCost cost = costOfLevel(rowOf(*piece), lv);
        coins += cost.coins;
        material = cost.material.itemId;               // the same at every level
        count += cost.material.itemCount;
    }
    return {coins, material, count};
}

bool jiangjiZhuangbei(const Piece& piece) {
    if (piece->lv <= 1 || !isOwned(piece)) return false;
    // Must be worked out before lv is reset, or the loop would find no level to pay back.
    const List<int> refund = JiangjiCaiLiao(piece);
    piece->lv = 1;
    gain(game.money, refund[0]);
    CaiLiaoCtrl::addCaiLiao(refund[1], refund[2]);
    saveData();
    return true;
}

// ---- Merging -----------------------------------------------------------------------------------------------------

int getHechengEndQuality(const Piece& piece) { return stateAfter(*piece).quality; }
int getHechengEndQuality2(const Piece& piece) { return stateAfter(*piece).stars; }
float getNextZhuangBeiMainAttr(const Piece& piece) { return float(rowOf(*piece).mainValue(piece->lv, getHechengEndQuality(piece))); }

// The merge that leads from three stars to the next quality takes pieces of one star.
static State materialState(const zhuangbeiLV& base) {
    // So {5, 3} takes two of {5, 1}, while {5, 2} takes two of {5, 2}.
    const int stars = stateOf(base).stars;
    return {base.quality, stars == 3 ? 1 : stars};
}
int materialStars(const Piece& base) { return materialState(*base).stars; }

// Leaves the row to the callers. The onlyid keeps a base from being its own material, also among
// trial copies. A levelled piece must go back to level 1 first, so no paid levels vanish in a
// merge.
static bool serves(const zhuangbeiLV& piece, const zhuangbeiLV& base) {
    return stateOf(piece) == materialState(base) && piece.onlyid != base.onlyid && piece.equiped == 0 && piece.lv == 1;
}

// Seeking materials writes down a star that was only implied.
static void giveStar(zhuangbeiLV& piece) {
    if (piece.quality2 == stateOf(piece).stars) return;
    setState(piece, stateOf(piece));
    SaveZhuangBei();
}

// More than a search: it fills in implied stars, also on pieces that don't fit, and may save.
// markOf() gets here too, so even asking for red dots can write.
List<Piece> getZhuangBeiByQuality(const Piece& base, bool anyId) {
    giveStar(*base);
    List<Piece> found;
    for (const auto& [id, pieces] : game.dicZhuangBei) {
        if (!anyId && id != base->id) continue;
        for (const auto& [onlyid, piece] : pieces) {
            giveStar(*piece);
            if (serves(*piece, *base)) found.add(piece);
        }
    }
    return found;
}

List<Piece> GetHeChengCailiao(const Piece& base) {
    return canRise(*base) ? getZhuangBeiByQuality(base, base->quality >= kKeepsParts) : List<Piece>{};
}

bool heCheng(const Piece& base, const List<Piece>& materials) {
    if (!isOwned(base) || materials.count() != 2 || materials[0] == materials[1]) return false;
    // Looked up anew instead of relying on the caller's list: a material that has since been worn,
    // levelled or used up is refused before anything is deleted.
    const List<Piece> allowed = GetHeChengCailiao(base);
    if (!allowed.contains(materials[0]) || !allowed.contains(materials[1])) return false;
    merge(*base, materials[0], materials[1]);
    addPerDayDoData(game, DayCounter::Merges, 1);
    SaveZhuangBei();
    return true;
}

// ---- The one key

// Copies, on which merges are tried: no piece changes.
static List<zhuangbeiLV> trialStore() {
    List<zhuangbeiLV> all;
    for (const Piece& piece : allPieces())
        if (SD::zhuangbei_Dic.has(piece->id))
            all.add({.onlyid = piece->onlyid, .id = piece->id, .lv = piece->lv, .quality = piece->quality, .quality2 = piece->quality2, .equiped = piece->equiped});
    return all;
}

// Merges a piece with the first two that serve.
static std::optional<Merge> tryMerge(zhuangbeiLV& base, List<zhuangbeiLV>& all) {
    // Points into `all`, so the list must not grow or shrink meanwhile; used-up copies are marked,
    // not removed. If only one piece serves, nothing is changed.
    zhuangbeiLV* first = nullptr;
    for (zhuangbeiLV& piece : all) {
        if (!serves(piece, base) || (base.quality < kKeepsParts && piece.id != base.id)) continue;
        if (!first) {
            first = &piece;
            continue;
        }
        setState(*first, {}), setState(piece, {});     // used up: quality 0 serves nobody
        setState(base, stateAfter(base));
        return Merge{base.onlyid, first->onlyid, piece.onlyid};
    }
    return {};
}

List<Merge> oneKeyMerges() {
    // States of the bases; the last one rises to quality 4 with 2 stars, as zhuangBeiPanel tells the player.
    constexpr std::span kStates(kChain, 5);
    List<zhuangbeiLV> all = trialStore();
    List<Merge> merges;
    // Goes from low to high, so that what rises in one pass can be base or material in the next.
    // Nine unworn pieces of one row, at level 1 and quality 1, make three of quality 2 and then
    // one of quality 3: four merges. Worn or levelled pieces can be bases too.
    for (const State& state : kStates)
        for (zhuangbeiLV& base : all)
            if (const auto merge = stateOf(base) == state ? tryMerge(base, all) : std::nullopt) merges.add(*merge);
    return merges;
}

int oneKeyHeCheng() {
    const List<Merge> merges = oneKeyMerges();
    // The order counts, as a later merge may use pieces that an earlier one has raised. The checks
    // of heCheng() are not repeated, so the store must not change between the plan and this loop.
    for (const Merge& one : merges) merge(*getZhuangBeiLv(one.base), getZhuangBeiLv(one.first), getZhuangBeiLv(one.second));
    addPerDayDoData(game, DayCounter::Merges, merges.count());
    SaveZhuangBei();
    return merges.count();
}

// ---- Red dots ----------------------------------------------------------------------------------------------------

Mark markOf(const Piece& piece, const List<Piece>& worn) {
    // Compares quality alone: a piece with the quality of the worn one but more stars gets no
    // Mark::Wear.
    if (piece->equiped != 1) {
        const Piece old = wornInPlaceOf(piece, worn);
        if (!old || old->quality < piece->quality) return Mark::Wear;
        return piece->lv > 1 ? Mark::Lower : Mark::None;
    }
    // Asked before the level, so a worn piece that could do both shows Merge.
    if (piece->quality >= kKeepsParts && GetHeChengCailiao(piece).count() >= 2) return Mark::Merge;
    return canUpgrade(piece) ? Mark::Raise : Mark::None;
}

static List<Mark> marks() {
    const List<Piece> worn = wornPieces();
    List<Mark> all;
    for (const Piece& piece : allPieces())
        if (SD::zhuangbei_Dic.has(piece->id)) all.add(markOf(piece, worn));
    return all;
}
bool anyMarked() { return std::ranges::any_of(marks(), [](Mark mark) { return mark != Mark::None; }); }
bool anyToWear() { return marks().contains(Mark::Wear); }

// ---- Dismantling -------------------------------------------------------------------------------------------------

List<Piece> partsOf(const Piece& piece) { return piece->dicHeCheng.get(stateOf(*piece).key(), {}); }

Piece getFenJieEnd(const Piece& piece) {
    const State before = stateBefore(*piece);
    return zhuangbeiLV{.onlyid = piece->onlyid, .id = piece->id, .lv = piece->lv, .quality = before.quality, .quality2 = before.stars};
}

bool fenJieZhuangBei(const Piece& piece) {
    // A piece at {4, 0} is refused: its merge from quality 3 filed no materials.
    if (!isOwned(piece) || !canFenJie(piece)) return false;
    for (const Piece& part : partsOf(piece)) addZhuangBei(part);
    // The key comes from the current state, so the entry must go before setState(). For {4, 2}
    // this removes 402 and leads back to {4, 1}; an entry 401 stays, and allows dismantling once
    // more.
    piece->dicHeCheng.remove(stateOf(*piece).key());
    setState(*piece, stateBefore(*piece));
    saveData();
    return true;
}

}  // namespace ZhuangBeiCtrl
