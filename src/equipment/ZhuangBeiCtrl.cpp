#include "equipment/ZhuangBeiCtrl.h"
#include "config/Equipment.h"
#include "core/pure/Packed.h"
#include "core/widgets/Features.h"
#include "engine/base/Text.h"
#include "state/Counters.h"
#include "state/GameRuning.h"
#include "state/SaveRules.h"
#include "state/Saves.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/service/Rewards.h"

namespace ZhuangBeiCtrl {
namespace {

constexpr int kKeepsParts = 4;         // merges from this quality on can be taken apart, and take pieces of any row

struct State {
    int quality, stars;
    int key() const { return 100 * quality + stars; }
    bool operator==(const State&) const = default;
};
constexpr State kChain[] = {{1, 0}, {2, 0}, {3, 0}, {4, 0}, {4, 1}, {4, 2}, {5, 1}, {5, 2}, {5, 3}, {6, 1}, {6, 2}, {6, 3}, {7, 1}};
constexpr int kSteps = int(std::size(kChain));

// Pieces of quality 5 and 6 are found without a star, which counts as one.
State stateOf(const zhuangbeiLV& piece) {
    const bool starred = piece.quality == 5 || piece.quality == 6;
    return {piece.quality, starred ? std::max(1, piece.quality2) : piece.quality2};
}
void setState(zhuangbeiLV& piece, State state) { piece.quality = state.quality, piece.quality2 = state.stars; }

int stepOf(const zhuangbeiLV& piece) { return int(std::ranges::find(kChain, stateOf(piece)) - kChain); }  // kSteps: in no state of the chain
bool canRise(const zhuangbeiLV& piece) { return stepOf(piece) + 1 < kSteps; }
State stateAfter(const zhuangbeiLV& piece) { return canRise(piece) ? kChain[stepOf(piece) + 1] : kChain[0]; }

State stateBefore(const zhuangbeiLV& piece) {
    if (piece.quality == kBestQuality) return kChain[kSteps - 2];
    return piece.quality < kKeepsParts || stepOf(piece) == kSteps ? stateOf(piece) : kChain[stepOf(piece) - 1];
}

struct LevelCost {
    int coins;
    ItemInfo material;
};
LevelCost costOfLevel(const zhuangbei& row, int lv) {
    const int band = row.band(lv) - 1;
    return {Helper::wholeOf(text::split(row.needMoney, ':')[band]), Helper::AnalyzeReward(row.needCaiLiao)[band]};
}

void merge(zhuangbeiLV& base, const Piece& first, const Piece& second) {
    deleteEquip(second, false);
    deleteEquip(first, false);
    const State result = stateAfter(base);
    if (base.quality >= kKeepsParts) base.dicHeCheng[result.key()] = {first, second};
    setState(base, result);
}

// What lies inside a piece must be fit to come back into the store.
void keepKnownParts(zhuangbeiLV& piece) {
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
    const Piece stored = getZhuangBeiLv(piece->onlyid);
    if (!stored || stored->quality != piece->quality) return;
    game.dicZhuangBei.at(stored->id).remove(stored->onlyid);
    if (save) SaveZhuangBei();
}

void clearAllZhuangBei() { game.dicZhuangBei.clear(); }

// ---- Wearing -----------------------------------------------------------------------------------------------------

List<Piece> wornPieces() {
    List<Piece> worn = allPieces();
    std::erase_if(worn, [](const Piece& piece) { return piece->equiped != 1 || !SD::zhuangbei_Dic.has(piece->id); });
    return worn;
}

static bool stronger(const Piece& piece, const Piece* other, bool levelled) {
    if (!other) return true;
    const int level = std::max(piece->lv, (*other)->lv);
    const auto value = [=](const Piece& one) { return rowOf(*one).mainValue(levelled ? level : one->lv, one->quality); };
    return value(piece) > value(*other);
}
static bool beats(const Piece& piece, const Piece* worn, bool levelled) {
    return !worn || (piece->quality > (*worn)->quality && stronger(piece, worn, levelled));
}

static int gainOfSets(const Piece& piece, const Piece* worn) {
    int gain = 0;
    for (const auto& [set, steps] : changesOfSets(piece, worn ? *worn : nullptr)) gain += steps;
    return gain;
}

static List<Piece> bestAboveWorn(bool levelled) {
    Dict<int, Piece> worn, best;                       // by their slots
    for (const Piece& piece : wornPieces()) worn[rowOf(*piece).Position] = piece;
    for (const Piece& piece : allPieces()) {
        if (!SD::zhuangbei_Dic.has(piece->id)) continue;
        const int slot = rowOf(*piece).Position;
        const Piece *old = worn.find(slot), *other = best.find(slot);
        const bool leads = stronger(piece, other, levelled) || (!stronger(*other, &piece, levelled) && gainOfSets(piece, old) > gainOfSets(*other, old));
        if (leads && beats(piece, old, levelled)) best[slot] = piece;
    }
    List<Piece> better;
    for (const auto& [slot, piece] : best) better.add(piece);
    return better;
}

List<Piece> strongerPieces() { return bestAboveWorn(false); }

// A downgrade refunds levels in full, and all pieces of a slot pay the same for them.
List<Piece> betterPieces() {
    const List<Piece> atOnce = strongerPieces();
    return atOnce.empty() && features.lostLast ? bestAboveWorn(true) : atOnce;
}

bool isBetter(const Piece& piece) { return betterPieces().contains(piece); }
bool outranks(const Piece& piece, const Piece& worn) { return beats(piece, &worn, true); }

bool forgingHelps(int quality) {
    constexpr int kSlots = 4;
    const List<Piece> worn = wornPieces();
    return worn.count() < kSlots || std::ranges::any_of(worn, [quality](const Piece& piece) { return piece->quality < quality; });
}

void equipZhuangBei(const Piece& piece) {
    if (piece->equiped == 1 || !isOwned(piece)) return;
    for (const Piece& worn : wornPieces())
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

Dict<int, int> changesOfSets(const Piece& piece, const Piece& other) {
    Dict<int, int> changes;
    if (countsForSets(piece)) ++changes[rowOf(*piece).taoZhuangId];
    if (other && countsForSets(other)) --changes[rowOf(*other).taoZhuangId];
    for (auto [id, change] : changes) {                // from pieces to steps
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

static Cost priceOfLevel(const Piece& piece, int lv) {
    const LevelCost cost = costOfLevel(rowOf(*piece), lv);
    return Cost(Currency::Copper, cost.coins).add(cost.material.itemId, cost.material.itemCount);
}
Cost upgradeCost(const Piece& piece) { return priceOfLevel(piece, piece->lv); }

bool canUpgrade(const Piece& piece) { return isOwned(piece) && piece->lv < getLvLimite(piece) && Wallet::canPay(upgradeCost(piece)); }

Piece nextToUpgrade() {
    Piece next;
    if (!betterPieces().empty() || nextToLower()) return next;
    for (const Piece& piece : wornPieces())
        if (canUpgrade(piece) && (!next || piece->lv < next->lv)) next = piece;
    return next;
}

bool upgrade(const Piece& piece) {
    if (!canUpgrade(piece) || !Wallet::pay(upgradeCost(piece))) return false;
    ++piece->lv;
    return true;
}

Upgrades payableUpgrades(const Piece& piece) {
    Upgrades all;
    if (!isOwned(piece)) return all;
    for (int lv = piece->lv; lv < getLvLimite(piece); ++lv) {
        Cost more = all.cost + priceOfLevel(piece, lv);
        if (!Wallet::canPay(more)) break;
        all = {all.levels + 1, std::move(more)};
    }
    return all;
}

// A single upgrade counts for the day also when it is refused.
bool upgradeZhuangBei(const Piece& piece, bool oneKey) {
    int gained = upgrade(piece) ? 1 : 0;
    while (oneKey && upgrade(piece)) ++gained;
    addPerDayDoData(game, DayCounter::EquipmentUpgrades, oneKey ? gained : 1);
    saveData();
    return gained > 0;
}

List<int> JiangjiCaiLiao(const Piece& piece, int down) {
    int coins = 0, material = 0, count = 0;
    for (int lv = down; lv < piece->lv; ++lv) {
        const LevelCost cost = costOfLevel(rowOf(*piece), lv);
        coins += cost.coins;
        material = cost.material.itemId;
        count += cost.material.itemCount;
    }
    return {coins, material, count};
}

static void lower(const Piece& piece, int down) {
    if (piece->lv <= down) return;
    const List<int> refund = JiangjiCaiLiao(piece, down);
    piece->lv = down;
    gain(game.money, refund[0]);
    CaiLiaoCtrl::addCaiLiao(refund[1], refund[2]);
}

// It holds levels that the piece worn in its place lacks, or more copper than he has.
static bool holdsMuch(const Piece& piece) {
    const auto lacksLevels = [&piece](const Piece& worn) {
        return rowOf(*worn).Position == rowOf(*piece).Position && worn->lv < std::min(piece->lv, getLvLimite(worn));
    };
    return std::ranges::any_of(wornPieces(), lacksLevels) || JiangjiCaiLiao(piece)[0] > game.money;
}

Piece nextToLower() {
    Piece next;
    if (!betterPieces().empty()) return next;
    for (const Piece& piece : allPieces()) {
        const bool spare = SD::zhuangbei_Dic.has(piece->id) && piece->equiped != 1 && piece->lv > 1;
        if (spare && (!next || piece->lv > next->lv) && holdsMuch(piece)) next = piece;
    }
    return next;
}

bool jiangjiZhuangbei(const Piece& piece) {
    if (piece->lv <= 1 || !isOwned(piece)) return false;
    lower(piece, 1);
    saveData();
    return true;
}

// ---- Merging -----------------------------------------------------------------------------------------------------

int getHechengEndQuality(const Piece& piece) { return stateAfter(*piece).quality; }
int getHechengEndQuality2(const Piece& piece) { return stateAfter(*piece).stars; }
float getNextZhuangBeiMainAttr(const Piece& piece) { return float(rowOf(*piece).mainValue(piece->lv, getHechengEndQuality(piece))); }

static State materialState(const zhuangbeiLV& base) {
    const int stars = stateOf(base).stars;
    return {base.quality, stars == 3 ? 1 : stars};
}
int materialStars(const Piece& base) { return materialState(*base).stars; }

static bool serves(const zhuangbeiLV& piece, const zhuangbeiLV& base) {
    return stateOf(piece) == materialState(base) && piece.onlyid != base.onlyid && piece.equiped == 0 && piece.lv == 1;
}

// A piece that was found without its star has it from then on.
static void giveStar(zhuangbeiLV& piece) {
    if (piece.quality2 == stateOf(piece).stars) return;
    setState(piece, stateOf(piece));
    SaveZhuangBei();
}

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
    const List<Piece> allowed = GetHeChengCailiao(base);
    if (!allowed.contains(materials[0]) || !allowed.contains(materials[1])) return false;
    merge(*base, materials[0], materials[1]);
    addPerDayDoData(game, DayCounter::Merges, 1);
    SaveZhuangBei();
    return true;
}

// ---- Merges tried on copies of the store: no piece changes

static zhuangbeiLV trialCopy(const zhuangbeiLV& piece) {
    return {.onlyid = piece.onlyid, .id = piece.id, .lv = piece.lv, .quality = piece.quality, .quality2 = piece.quality2, .equiped = piece.equiped};
}

static List<zhuangbeiLV> trialStore() {
    List<zhuangbeiLV> all;
    for (const Piece& piece : allPieces())
        if (SD::zhuangbei_Dic.has(piece->id)) all.add(trialCopy(*piece));
    return all;
}

// Only he himself may melt a rare piece, or one that outranks what he wears in its place.
static bool isSpared(const zhuangbeiLV& piece) {
    const auto outranked = [&piece](const Piece& worn) { return rowOf(*worn).Position == rowOf(piece).Position && worn->quality < piece.quality; };
    return rowOf(piece).quality > kKeepsParts || (piece.quality == kKeepsParts && std::ranges::any_of(wornPieces(), outranked));
}

static bool tryMerge(zhuangbeiLV& base, List<zhuangbeiLV>& all) {
    if (!canRise(base)) return false;
    zhuangbeiLV* first = nullptr;
    for (zhuangbeiLV& piece : all) {
        if (!serves(piece, base) || isSpared(piece) || (base.quality < kKeepsParts && piece.id != base.id)) continue;
        if (!first) {
            first = &piece;
            continue;
        }
        setState(*first, {}), setState(piece, {});     // used up
        setState(base, stateAfter(base));
        return true;
    }
    return false;
}

// Stars add nothing to what a piece gives; only a worn one is worth its merges, beyond what the one key does.
static bool risesByHand(const zhuangbeiLV& piece, const List<zhuangbeiLV>& all) {
    if (piece.equiped != 1 || piece.quality < kKeepsParts) return false;
    zhuangbeiLV base = piece;
    List<zhuangbeiLV> left = all;
    while (base.quality == piece.quality && tryMerge(base, left)) {}
    return base.quality > piece.quality;
}

bool canRiseByHand(const Piece& piece) { return piece->equiped == 1 && risesByHand(trialCopy(*piece), trialStore()); }

bool anyRisesByHand() { return std::ranges::any_of(wornPieces(), canRiseByHand); }

// Those in that state, in the order of their merges: what he wears, then what he has raised most. As stars alone add nothing,
// from quality 4 on just one worn piece goes ahead, and what can be its material follows.
static List<zhuangbeiLV*> basesIn(List<zhuangbeiLV>& all, const State& state) {
    const auto progress = [](const zhuangbeiLV& piece) { return std::tuple(piece.equiped == 1 && piece.quality == kKeepsParts, piece.quality2, piece.lv); };
    const auto ahead = std::ranges::max_element(all, {}, progress);
    const auto rank = [&](const zhuangbeiLV* piece) {
        const bool worn = piece->equiped == 1, first = state.quality < kKeepsParts ? worn : piece == &*ahead;
        return std::tuple(!first, state.quality >= kKeepsParts && (worn || piece->lv > 1), -piece->lv, piece);
    };
    List<zhuangbeiLV*> bases;
    for (zhuangbeiLV& piece : all)
        if (stateOf(piece) == state) bases.add(&piece);
    std::ranges::sort(bases, {}, rank);
    return bases;
}

bool autoHeCheng(int quality, int stars) {
    if (quality > kKeepsParts) return false;
    List<zhuangbeiLV> all = trialStore();
    for (const zhuangbeiLV* next : basesIn(all, {quality, stars})) {
        const Piece base = getZhuangBeiLv(next->onlyid);
        List<Piece> materials = GetHeChengCailiao(base);
        std::erase_if(materials, [](const Piece& piece) { return isSpared(*piece); });
        if (materials.count() < 2) continue;
        merge(*base, materials[0], materials[1]);
        return true;
    }
    return false;
}

static constexpr std::span kOneKeySteps(kChain, 5);    // up to quality 4 with 2 stars

int oneKeyHeCheng() {
    int merges = 0;
    for (const State& state : kOneKeySteps)
        while (autoHeCheng(state.quality, state.stars)) ++merges;
    addPerDayDoData(game, DayCounter::Merges, merges);
    SaveZhuangBei();
    return merges;
}

bool oneKeyMerges() {
    List<zhuangbeiLV> all = trialStore();
    return std::ranges::any_of(kOneKeySteps, [&all](const State& state) {
        return std::ranges::any_of(basesIn(all, state), [&all](zhuangbeiLV* base) { return tryMerge(*base, all); });
    });
}

bool oneKeyHelps() {
    const List<zhuangbeiLV> before = trialStore();
    List<zhuangbeiLV> after = before;
    for (const State& state : kOneKeySteps)
        for (zhuangbeiLV* base : basesIn(after, state))
            if (stateOf(*base) == state) tryMerge(*base, after);
    Dict<int, Piece> worn;
    for (const Piece& piece : wornPieces()) worn[rowOf(*piece).Position] = piece;
    for (int i = 0; i < after.count(); ++i) {
        const zhuangbeiLV& piece = after[i];
        if (piece.quality > before[i].quality && (piece.equiped == 1 || beats(displayCopy(piece.id, piece.lv, piece.quality, 0), worn.find(rowOf(piece).Position), features.lostLast))) return true;
        if (risesByHand(piece, after) && !risesByHand(before[i], before)) return true;
    }
    return false;
}

// ---- Dismantling -------------------------------------------------------------------------------------------------

List<Piece> partsOf(const Piece& piece) { return piece->dicHeCheng.get(stateOf(*piece).key(), {}); }

Piece getFenJieEnd(const Piece& piece) {
    const State before = stateBefore(*piece);
    return zhuangbeiLV{.onlyid = piece->onlyid, .id = piece->id, .lv = std::min(piece->lv, getLvLimite(piece->id, before.quality)),
                       .quality = before.quality, .quality2 = before.stars};
}

bool fenJieZhuangBei(const Piece& piece) {
    if (!isOwned(piece) || !canFenJie(piece)) return false;
    for (const Piece& part : partsOf(piece)) addZhuangBei(part);
    piece->dicHeCheng.remove(stateOf(*piece).key());
    lower(piece, getFenJieEnd(piece)->lv);
    setState(*piece, stateBefore(*piece));
    saveData();
    return true;
}

}  // namespace ZhuangBeiCtrl
