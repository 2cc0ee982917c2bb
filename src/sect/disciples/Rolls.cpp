#include "sect/disciples/Rolls.h"
#include "battle/hero/Attributes.h"
#include "config/Npc.h"
#include "core/pure/Global.h"
#include "core/pure/Packed.h"
#include "engine/base/Log.h"
#include "sect/disciples/Life.h"
#include "sect/disciples/npcCtrl.h"
#include "state/Player.h"
#include "state/Saves.h"

using namespace rolls;

namespace {

constexpr int kDivine = 0, kMind = 1, kEither = -1;    // types of arts
constexpr int kDrawn = 1, kAtBreakthrough = 2;         // types of traits; checkAutoBreak() alone draws the second

// Entries whose weights lie end to end. A roll on the border of two of them picks the earlier one.
class Weights {
public:
    using Test = std::function<bool(int id)>;
    enum class OnBorder { RollAgain, TryLater };         // when that earlier one is refused. A new fate change tries the later

    void add(int id, int quality, int weight) {
        entries.add({.id = id, .quality = quality, .min = total, .max = total + weight});
        total += weight;
    }

    // Rolls until an entry is accepted. Its id is 0 when none could be. `refused` hears of each that was not.
    randNT draw(const Dice& dice, const Test& accepts, const std::function<void(int id)>& refused = {},
                OnBorder onBorder = OnBorder::RollAgain) const {
        constexpr int kAttempts = 1000;
        const auto left = std::ranges::find_if(entries, [&](const randNT& entry) { return entry.max > entry.min && accepts(entry.id); });
        if (left == entries.end()) return {};
        for (int attempt = 0; attempt < kAttempts; ++attempt) {
            const int value = dice(total, attempt);
            for (const randNT& entry : entries) {
                if (value < entry.min || value > entry.max) continue;
                if (accepts(entry.id)) return entry;
                if (refused) refused(entry.id);
                if (onBorder == OnBorder::RollAgain) break;
            }
        }
        return *left;                                  // so rarely rolled that it weighs next to nothing
    }

private:
    List<randNT> entries;
    int total = 0;
};

// The root's tier opens the qualities; its element adds weight to the arts that suit it. type: kDivine, kMind or kEither.
Weights artsFor(int root, int type) {
    constexpr int kSuits = 15;                         // that weight
    Weights arts;
    for (const auto& [id, art] : SD::npcShenTong_Dic) {
        if (art.dingzhi == 1 || (type != kEither && art.type != type)) continue;
        const List<int> rates = Helper::getSplitArray(art.rate);
        for (int quality = 1; quality <= std::clamp(root / 10, 1, 3); ++quality)
            arts.add(id, quality, rates[3 - quality] + (art.series == root % 10 ? kSuits : 0));
    }
    return arts;
}

// A divine ability by itself (kDivine) is drawn only for who has none, so only kEither can bring one too many.
void learnArt(npcInfo& npc, int root, int type, const Dice& dice) {
    const bool full = type == kEither && getShentongCount(npc.dicShenTong) >= disciple::kAbilitySlots;
    const auto oneTooMany = [full](int id) { return full && SD::npcShenTong_Dic.at(id).type == kDivine; };
    const randNT art = artsFor(root, type).draw(
        dice, [&](int id) { return !hasXinFa(npc, id) && !oneTooMany(id); },
        [&](int id) { if (oneTooMany(id)) Log::debug("神通数量大于4个咯，不能再创建神通了"); });
    if (art.id) npc.dicShenTong[art.id] = art.quality;
}

Weights traitsFrom(int leastQuality) {
    Weights traits;
    for (const auto& [id, trait] : SD::npc_buff_dic)
        if (trait.type == kDrawn && trait.value >= leastQuality) traits.add(id, 0, trait.rate);
    return traits;
}

// Draws `count` different traits, or all there are; diceFor(n) draws the one after the first n.
List<int> drawTraits(const Weights& traits, int count, const std::function<Dice(int)>& diceFor) {
    List<int> drawn;
    while (drawn.count() < count) {
        const int id = traits.draw(diceFor(drawn.count()), [&](int id) { return !drawn.contains(id); }).id;
        if (!id) break;
        drawn.add(id);
    }
    return drawn;
}

// Her experiences, of that quality at least, unless she has some; and all her fate changes.
void drawPast(npcInfo& npc, int leastQuality, const std::function<Dice(int)>& forExperience, const std::function<Dice(int)>& forFate) {
    constexpr int kExperiences = 3;
    if (!npc.listJingLi || npc.listJingLi->empty()) npc.listJingLi = drawTraits(traitsFrom(leastQuality), kExperiences, forExperience);
    // One for each realm from the third on. Who rises from the first realm gets one in the second, too.
    const int count = realmOf(npc.lv) - 2;
    List<int>& fates = npc.listNitianGaiMing.emplace();
    if (!npcCtrl::isSpecial(npc)) fates = drawTraits(traitsFrom(0), count, forFate);
    else while (fates.count() < count) fates.add(specialTrait());
    saveNpcData(true);
}

int breakthroughTrait() {
    List<int> pool;
    for (const auto& [id, trait] : SD::npc_buff_dic)
        if (trait.type == kAtBreakthrough) pool.add(id);
    return pool.empty() ? 0 : pool[Global::RDInt(0, pool.count() - 1)];
}

}  // namespace

int rolls::freely(int total, int) { return Global::RDInt(0, total); }

Dice rolls::seeded(int seed, int stride) {
    return [=](int total, int attempt) { return Global::RDInt2(0, total, seed + stride * attempt); };
}

int rolls::seedFor(int attonRand, std::string_view what) { return attonRand + Random::hash(what); }

int rolls::rootTier(int roll) { return roll <= 60 ? 1 : roll <= 90 ? 2 : 3; }

int rolls::drawRoot() {
    const int element = Global::RDInt(1, 5);
    return element + 10 * rootTier(Global::RDInt(1, 100));
}

void rolls::learnAnyArt(npcInfo& npc, int root, const Dice& dice) { learnArt(npc, root, kEither, dice); }

bool rolls::hasInsight(const npcInfo& npc) { return Global::RDInt(0, 100) <= 15 + GetNpcAttrValue(npc, AttrType::ATTR_136); }

void rolls::learnWhatIsDue(npcInfo& npc, int root, int lv, bool repeatable) {
    using namespace npcCtrl;
    if (lv > 40 && getShentongCount(npc.dicShenTong) == 0) (repeatable ? randOneShentong2 : randOneShentong)(root, npc);
    if (lv > 69 && getXinfaCount(npc.dicShenTong) <= 5) (repeatable ? randOneXinFa2 : randOneXinFa)(root, npc);
}

int rolls::drawTrait(const npcInfo& npc, const Dice& dice) {
    // One of her experiences may come again: some traits work only as a fate.
    const auto lacks = [&](int id) { return !HasNpcBuff(npc, id); };
    return traitsFrom(0).draw(dice, lacks, [](int) { Log::debug("有了，重复了"); }, Weights::OnBorder::TryLater).id;
}

int rolls::specialTrait() { return 200101 + Global::RDInt(0, 4); }

void rolls::addOpenSlot(npcInfo& npc, int trait) {
    if (!trait) return;
    List<int>& traits = npc.listNitianGaiMing ? *npc.listNitianGaiMing : npc.listNitianGaiMing.emplace();
    npc.dicCanSelectNitianGaiMing[traits.count()] = {};
    traits.add(trait);
}

void npcCtrl::randOneShentong(int rootId, npcInfo& npc) { learnArt(npc, rootId, kDivine, freely); }
void npcCtrl::randOneXinFa(int rootId, npcInfo& npc) { learnArt(npc, rootId, kMind, freely); }
void npcCtrl::randOneShentong2(int rootId, npcInfo& npc) { learnArt(npc, rootId, kDivine, seeded(npc.dicShenTong.count(), 10)); }
void npcCtrl::randOneXinFa2(int rootId, npcInfo& npc) { learnArt(npc, rootId, kMind, seeded(npc.dicShenTong.count(), 10)); }

void npcCtrl::createNiTianGaiMing(npcInfo& npc) {
    const auto dice = [](int) { return Dice(freely); };
    drawPast(npc, 0, dice, dice);
}

void npcCtrl::createNiTianGaiMingForZhaoMu(npcInfo& npc, int attonRand, bool isGaoji) {
    constexpr int kRetry = 7;                          // steps past the seeds of the offer's other candidates
    // On purpose all fate changes share one seed. Candidates so far come on levels without fate changes.
    drawPast(npc, isGaoji ? 2 : 0, [=](int held) { return seeded(attonRand + 1000 * held, kRetry); },
             [&](int) { return seeded(1000 * attonRand + 100 * npc.listJingLi->count(), kRetry); });
}

void npcCtrl::checkAutoBreak(npcInfo& npc) {
    if (isMortal(npc) || npc.lv >= game.lv) return;
    for (; npc.lv < kTopLevel && npc.gas >= SD::npc_dic.at(npc.lv).exp; ++npc.lv) {
        npc.gas -= SD::npc_dic.at(npc.lv).exp;
        if (npc.lv % 10 == 0) addOpenSlot(npc, isSpecial(npc) ? specialTrait() : breakthroughTrait());
    }
    saveNpcData(true);
}

int npcCtrl::addRandTimesNiLiuYuYong(npcInfo& npc, int index) {
    const int times = ++npc.dicRandTimesNiLiuYuYong[index];
    saveNpcData(true);
    return times;
}
