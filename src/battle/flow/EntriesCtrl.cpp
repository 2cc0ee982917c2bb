#include "battle/flow/EntriesCtrl.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/C.h"
#include "config/Skills.h"
#include "core/pure/Global.h"
#include "core/pure/Packed.h"
#include "state/service/StageRules.h"

using namespace PerkKind;

List<int> idsOf(const Offer& offer) {
    List<int> ids;
    for (const entries* perk : offer) ids.add(perk->id);
    return ids;
}

Offer perksOf(const List<int>& ids) {
    Offer offer;
    for (const int id : ids) {
        const entries* step = SD::fabaoEntries_Dic.find(id);
        offer.add(step ? step : &SD::entries_Dic.at(id));
    }
    return offer;
}

static bool raisesAttribute(const entries& perk) { return perk.type == RaisesDamage || perk.type == RaisesOther; }

static bool fusesWithoutGear() { return gift(Gift::FusesWithoutSpirits); }  // spirits: gear; the skill's own perk is enough then

// ---- Who may be offered ------------------------------------------------------------------------------------------

bool EntriesCtrl::checkNeedIsComplete(std::string_view need) {
    if (need.empty()) return true;
    const charStatus& hero = *game.fightCtrl->chinfo;
    const List<int> ids = Helper::getSplitArray(need);
    const auto typeOf = [](int id) {
        const entries* perk = SD::entries_Dic.find(id);
        return perk ? perk->type : 0;
    };
    if (fusesWithoutGear() && ids.count() > 1)
        for (const int id : ids)
            if (typeOf(id) == GivesSkill || typeOf(id) == ImprovesSkill) return hero.GetEntrieGetCount(id) > 0;
    return std::all_of(ids.begin(), ids.end(), [&](int id) {
        const int type = typeOf(id);
        const bool isHeld = hero.GetEntrieGetCount(id) > 0, canBeHeld = type >= 1 && type <= ImprovesSkill && type != Once;
        return isHeld || !canBeHeld;   // what the hero can't keep is never missing
    });
}

const entries* EntriesCtrl::gearFor(int fusion) {
    const entries* fused = fusesWithoutGear() ? nullptr : SD::entries_Dic.find(fusion);
    if (!fused) return nullptr;
    for (const int needed : Helper::getSplitArray(fused->need))
        if (const entries* gear = SD::entries_Dic.find(needed); gear && gear->type != ImprovesSkill) return gear;
    return nullptr;
}

List<int> EntriesCtrl::partnersOf(const entries& perk) {
    if (fusesWithoutGear()) return {};
    List<int> skills = Helper::getSplitArray(perk.hcinfo);
    for (const auto& [id, treasure] : SD::entries_Dic) {
        const bool isToCome = treasure.stage > game.curStageID && !(game.curSkill && game.curSkill->id == treasure.addSkill);
        const bool hasFused = game.fightCtrl && game.fightCtrl->chinfo->GetEntrieGetCount(id * 100 + 6) > 0;  // its fusion: its id and 06
        if (treasure.type == GivesSkill && (isToCome || hasFused)) std::erase(skills, treasure.addSkill);
    }
    return skills;
}

// Where copper isn't the player's at the end, a card that brings some would do nothing.
static bool paysCopper() { return keepsCoins(game) && !game.fightCtrl->isNetWorkCopyMap(); }
// Out of the room dungeon he carries the copper of cards, though not that of monsters.
static bool isCopperCarriedOut() { return game.fightCtrl->isZLDG() && !game.fightCtrl->isZLDG_ZLS(); }

static bool isAlwaysCritical(const charStatus& hero) {
    const List<int> learned = hero.sksys->getSkillList();
    return hero.getCritical(Chance::Lasting) >= 100 && std::ranges::all_of(learned, [](int id) {
        const skillConfig& skill = SD::skillInfo_Dic.at(id);
        return skill.element() == XI::NONE || ShenTongCtrl::getShenTongCritical(&skill, Chance::Lasting) >= 100;
    });
}

// One power of the spirit in the ring turns the defence beyond its limit into damage.
static bool spiritFeedsOnDefense(const charStatus& hero) {
    constexpr int kPower = 6;
    return hero.qiLingFightData && hero.qiLingFightData->attrId == kPower;
}

// Whether the hero has an attribute in full already. The first card for reach or for critical hits is offered all the same, as
// skills fuse with it. A guild's boss comes alone: nothing ever lies about there.
static bool hasNothingToGain(const charStatus& hero, int attribute, int taken) {
    constexpr float kEverywhere = 100;
    const bool bossAlone = game.fightData != nullptr;
    switch (attribute) {
        case AttrType::moneyrate: return !paysCopper() || chanceOfCopper() >= 100;
        case AttrType::exprate: return bossAlone || chanceOfExperience() >= 100;
        case AttrType::getrange: return taken > 0 && (bossAlone || hero.getPickRange() >= kEverywhere);
        case AttrType::critical: return taken > 0 && isAlwaysCritical(hero);
        case AttrType::defense: return hero.lastingDefense() >= HeroAttributes::kMostDefense && !spiritFeedsOnDefense(hero);
        default: return false;
    }
}

enum class From { Level, Chest };

static bool isOffered(const entries& perk, From from, const List<int>& without) {
    constexpr int kSkillPlaces = 6, kAttributePlaces = 6;
    constexpr int kNotInRooms = 36, kOnlyFromChests = 3801;  // the cards 化风诀 and 归藏香炉·六重
    const FightCtrl& fight = *game.fightCtrl;
    const charStatus& hero = *fight.chinfo;
    const int taken = hero.GetEntrieGetCount(perk.id);
    const bool ofSkill = perk.type == GivesSkill || perk.type == ImprovesSkill;
    if (without.contains(perk.id) || (ofSkill && !hasScript(perk.addSkill))) return false;
    // What improves the skill that the hero came with is always welcome: none of the reasons below counts. Their own order doesn't matter.
    if (game.curSkill && perk.addSkill == game.curSkill->id && taken == 0 && perk.type != GivesSkill) return EntriesCtrl::checkNeedIsComplete(perk.need);

    if (perk.type == Once || perk.stage > game.curStageID || taken >= perk.maxGet || hero.sksys->isFusedOtherwise(perk.id)) return false;
    if (perk.type == GivesSkill && (from == From::Chest || hero.isStudySkill(perk.addSkill) || hero.getStudySkillCount() >= kSkillPlaces)) return false;
    if (raisesAttribute(perk) && taken == 0 && (from == From::Chest || hero.getEquipCount() >= kAttributePlaces)) return false;
    if (raisesAttribute(perk) && hasNothingToGain(hero, perk.Herosubtype, taken)) return false;
    if ((perk.id == kOnlyFromChests && from == From::Level) || (perk.id == kNotInRooms && fight.isZLDG())) return false;

    const auto& arts = game.zongMenData;
    if (perk.deleteByXinFa > 0 && arts.dicEquipXinFa.has(perk.deleteByXinFa)) return false;
    if (perk.needXinFa > 0 && !arts.dicEquipXinFa.has(perk.needXinFa)) return false;
    // An art that he has learnt may be improved by level without being worn; a chest always asks for one that is.
    if (perk.isshentong == 1 && (from == From::Chest || perk.type == GivesSkill) && !arts.dicEquipShentong.has(perk.addSkill)) return false;
    return EntriesCtrl::checkNeedIsComplete(perk.need);
}

// Whether a first step does something for the form that the hero has chosen for its treasure, if he has.
static bool suits(const entries& step, const charStatus& hero) {
    const int* form = hero.PoSkillFabaoLv2EntriesDic.find(step.addSkill);
    return !form || !Helper::getSplitArray(step.notFor).contains(*form);
}

// Whether he has a weapon whose effect can be made to last longer. The main weapon sets off the others.
static bool hasWeaponThatLasts() {
    return shenBinCtrl::getEquipedShenBing(1) && std::ranges::any_of(game.fightCtrl->listShenBingLv, [](const Shared<shengbinLV>& copy) {
        const shenbing_skillInfo& weapon = shenBinCtrl::getShenBinInfo(*copy);
        return weapon.type != 3 && !weapon.atOnce;     // 3: it works all the time anyway
    });
}

// Some steps only strengthen another art, weapon or talisman. A hero without that one would waste his only second or third step.
static bool hasWhatItStrengthens(int step, const charStatus& hero) {
    const auto studies = [](std::initializer_list<int> arts) { return std::ranges::any_of(arts, ShenTongCtrl::hasEquipXinfa); };
    switch (step) {
        case 21065: case 23066:        // stacks of healing
            return studies({41201, 41205, 41403, 41406}) ||
                   game.zongMenData.dicEquipShentong.has(4020141) || hero.getAddAttr(AttrType::ATTR_752201) > 0;
        case 24067: return hasWeaponThatLasts();
        case 25067:                    // energy for talismans, which some have for nothing
            return std::ranges::any_of(hero.sksys->fufaSkillDic.keys(), [&](int id) { return hero.sksys->getNeedFuNeng(id) > 0; });
        case 28067:                    // stacks of lightning
            return hero.buffs(BUFF::SHANDIAN) > 0 || studies({41502, 41505});
        default: return true;
    }
}

// A treasure goes through three steps: five picks of the first, or all that serve its form, one of the second, one of the third.
Offer faBaoEntriesCtrl::getFaBaoExpandEntries(bool fromChest) {
    constexpr int kFirstSteps = 5, kEnoughForSecond = 3;
    const charStatus& hero = *game.fightCtrl->chinfo;
    Offer offer;
    for (const auto& [base, steps] : SD::fabaoEntriesIndex_dic) {
        if (steps.isOpen == 0 || hero.GetEntrieGetCount(base) < 1) continue;
        int taken[4] = {};             // by step
        if (const List<fabaoEnteriesSelect>* selected = hero.getPoSkillSelectFaBaoEntries(base))
            for (const fabaoEnteriesSelect& one : *selected)
                if (const int step = SD::fabaoEntries_Dic.at(one.id).type; step >= 1 && step <= 3) taken[step] += one.cnt;
        const auto add = [&](int id) {
            if (hasWhatItStrengthens(id, hero)) offer.add(&SD::fabaoEntries_Dic.at(id));
        };

        const int offered = offer.count();
        if (taken[1] < kFirstSteps)
            for (const auto& [id, one] : steps.dicLv1)
                if (const entries& step = SD::fabaoEntries_Dic.at(id); hero.getPoSkillFaBaoEntriesCount(id) < step.maxGet && suits(step, hero)) add(id);
        const bool firstDone = offer.count() == offered;
        if (taken[1] >= kEnoughForSecond && taken[2] == 0)
            for (const auto& [id, one] : steps.dicLv2) {
                add(id);
                if (fromChest) break;  // a chest has the first alone
            }
        if (firstDone && taken[2] == 1 && taken[3] == 0)
            for (const auto& [id, one] : steps.dicLv3) add(id);
    }
    return offer;
}

// ---- Offers ------------------------------------------------------------------------------------------------------

static Offer bagOf(From from, const List<int>& without) {
    Offer bag;
    for (const auto& [id, perk] : SD::entries_Dic)
        if (isOffered(perk, from, without)) bag.add(&perk);
    for (const entries* perk : faBaoEntriesCtrl::getFaBaoExpandEntries(from == From::Chest))
        if (!without.contains(perk->id)) bag.add(perk);
    return bag;
}

// When there are too few perks, cards that pay copper or heal join them: at most three.
static void fillUp(Offer& bag, int least) {
    constexpr int kCopper = 14, kHeal = 15, kMoreCopper = 18;
    List<int> fillers = paysCopper() || isCopperCarriedOut() ? List<int>{kCopper, kHeal, kMoreCopper} : List<int>{kHeal, kHeal, kHeal};
    Global::Outoforder(fillers);
    for (int i = 0; bag.count() < least; ++i) bag.add(&SD::entries_Dic.at(fillers[i]));
}

static Offer firstOf(const Offer& bag, int count) { return Offer(bag.begin(), bag.begin() + std::min(count, bag.count())); }

// Mostly gives an offer that improves no skill a card that does, if there is any.
static void improve(Offer& offer, const Offer& bag) {
    const auto forSkill = [](const entries* perk) { return perk->type == ImprovesSkill; };
    if (std::any_of(offer.begin(), offer.end(), forSkill) || !Global::byChance(C::FRESH_ENTRIE_PERFECT_RATE)) return;
    if (const auto found = std::find_if(bag.begin(), bag.end(), forSkill); found != bag.end()) offer[0] = *found;
}

Offer EntriesCtrl::getEntries(const List<int>& without) {
    Offer bag = bagOf(From::Level, without);
    fillUp(bag, 3);
    Global::Outoforder(bag);
    Offer offer = firstOf(bag, 3);
    std::ranges::partition(offer, [&](const entries* perk) { return !without.contains(perk->id); });  // those of `without`, which fillers may be, come last
    improve(offer, bag);
    return offer;
}

Offer EntriesCtrl::getEntries5Number(const List<int>& without) {
    Offer offer = getEntries(without);
    for (const entries* perk : firstOf(getEntries(idsOf(offer)), 2)) offer.add(perk);
    return offer;
}

Offer EntriesCtrl::getEntries2(const List<int>& without) {
    Offer bag = bagOf(From::Level, without);
    Global::Outoforder(bag);
    Offer offer = firstOf(bag, 5);
    if (!offer.empty()) improve(offer, bag);
    return offer;
}

bool EntriesCtrl::hasOthers(const List<int>& than) {
    Offer bag = bagOf(From::Level, than);
    fillUp(bag, 3);
    return std::ranges::any_of(bag, [&](const entries* perk) { return !than.contains(perk->id); });
}

// A skill fuses only once, and a step may do nothing for one of its treasure's forms.
static bool spoilEachOther(const entries& one, const entries& other) {
    const auto servesNot = [](const entries& step, int form) { return Helper::getSplitArray(step.notFor).contains(form); };
    return simpleSkillSystem::otherFusion(one.id) == other.id || servesNot(one, other.id) || servesNot(other, one.id);
}

Offer EntriesCtrl::getEntriesFromBaoXiang() {
    Offer bag = bagOf(From::Chest, {}), chest;
    fillUp(bag, 3);
    Global::Outoforder(bag);
    for (const entries* perk : bag)                    // all three may be taken
        if (std::ranges::none_of(chest, [&](const entries* other) { return spoilEachOther(*perk, *other); })) chest.add(perk);
    fillUp(chest, 3);
    return firstOf(chest, 3);
}
