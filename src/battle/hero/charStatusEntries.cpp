#include "battle/flow/FightCtrl.h"
#include "battle/flow/RoomBag.h"
#include "battle/hero/ModeBonuses.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/newFabaoSkill.h"
#include "battle/hud/FightTopUI.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Perks.h"
#include "config/Skills.h"
#include "core/FactroyManager.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "state/Player.h"
#include "state/service/Wallet.h"

// Perks that the hero takes in a battle.

// ---- Taking one --------------------------------------------------------------------------------------------------

static void learn(charStatus& hero, int skill) {
    hero.sksys->AddSkill(skill);
    // The wolf of 40901 comes as its skill is learnt. While skills aren't loaded yet, and in the treasure's defence, where it belongs
    // to the unit that casts, the first cast calls it.
    if (skill == 40901 && !hero.animi40901 && !NatalBoard::current && game.skillAB) hero.sksys->showWolf();
    const int faster = hero.getZhuangBeiAttr(AttrType::E_SwordSkill_ExtraSpeed);
    if (faster && SD::skillInfo_Dic.at(skill).element() == XI::JIAN) hero.addSkillAttr(skill, AttrType::ammospeed, faster);
}

static void improveSkill(charStatus& hero, const entries& perk, int skill) {
    const List<int> attributes = Helper::getSplitArray(perk.upSkill), values = Helper::getSplitArray(perk.param1);
    for (int i = 0; i < attributes.count(); ++i) hero.addSkillAttr(skill, attributes[i], values[i]);
}

// The n-th choice brings the n-th value. Equipment strengthens the first and the sixth of these perks.
static void raiseAttribute(charStatus& hero, const entries& perk) {
    const int value = Helper::getSplitArray(perk.param1)[hero.GetEntrieGetCount(perk.id) - 1];
    hero.addAttr(perk.Herosubtype, value);
    const List<int> taken = hero.getEquipList();
    const auto strengthen = [&](int place, int effect) {
        if (taken.count() >= place && taken[place - 1] == perk.id)
            hero.addAttr(perk.Herosubtype, toInt(roundEven(double(value) * hero.getZhuangBeiAttr(effect) / 100)));
    };
    strengthen(1, AttrType::E_firstEquip_addAttr);
    strengthen(6, AttrType::E_lastEquip_addAttr);
}

static void useAtOnce(charStatus& hero, const entries& perk) {
    switch (perk.id) {
        case 14:
        case 18:  // copper
            game.getMoneyCount += Helper::wholeOf(perk.param1);
            if (game.fightCtrl->isZLDG()) findInRooms({Currency::Copper, Helper::wholeOf(perk.param1)});
            if (game.fightCtrl->topUI) game.fightCtrl->topUI->freshUI();  // only the numbers: no new offer opens
            break;
        case 15: hero.onAddYao(); break;  // a rest
        case 16: game.getYaoDanCount += Helper::wholeOf(perk.param1); break;  // pills; no offer has this one
    }
}

void charStatus::addEntrie(int id) {
    ++selectEntriesDic[id];
    const entries& perk = SD::entries_Dic.at(id);
    switch (perk.type) {
        case PerkKind::RaisesDamage:
        case PerkKind::RaisesOther: return raiseAttribute(*this, perk);
        case PerkKind::Once: return useAtOnce(*this, perk);
        case PerkKind::GivesSkill: return learn(*this, perk.addSkill);
        case PerkKind::ImprovesSkill: return improveSkill(*this, perk, perk.addSkill);
    }
}

void charStatus::deleteEntrie(int id) { selectEntriesDic.remove(id); }

void charStatus::onAddYao() {
    heal(std::trunc(float(getAddAttr(AttrType::ATTR_137) + 25) * float(getMaxHp()) / 100));
    freshHPSlider();
}

// ---- What was taken ----------------------------------------------------------------------------------------------

template <class Test>
static List<int> chosen(const charStatus& hero, Test&& test) {
    List<int> ids;
    for (const auto& [id, count] : hero.selectEntriesDic)
        if (const entries* perk = SD::entries_Dic.find(id); perk && test(*perk)) ids.add(id);
    return ids;
}
List<int> charStatus::getEquipList() const {
    return chosen(*this, [](const entries& perk) { return perk.type == PerkKind::RaisesDamage || perk.type == PerkKind::RaisesOther; });
}
List<int> charStatus::getFaBaoList() const {
    return chosen(*this, [](const entries& perk) { return perk.type == PerkKind::GivesSkill; });
}

int charStatus::getFaBaoLv(int skillid) const {
    int lv = 1;
    for (const auto& [id, count] : selectEntriesDic)
        if (const entries* perk = SD::entries_Dic.find(id); perk && perk->type == PerkKind::ImprovesSkill && perk->addSkill == skillid)
            lv = std::max(lv, perk->levelname);
    return lv;
}

bool charStatus::isStudySkill(int skillid) const { return sksys->isAddSkill(skillid); }
int charStatus::getStudySkillCount() const { return sksys->getAddSkillNumber(); }

bool charStatus::isSkillMaxLv(int skillid) const {
    const List<int> needed = Helper::getSplitArray(SD::skillInfo_Dic.at(skillid).MaxLv);
    return std::all_of(needed.begin(), needed.end(), [this](int perk) { return GetEntrieGetCount(perk) >= 1; });
}

int charStatus::getNeedExpToUpFightLv(int lv) {
    if (!SD::fightlvup_Dic.has(lv)) return std::numeric_limits<int>::max();  // beyond the last level
    const int need = SD::fightlvup_Dic.at(lv).needexp;
    return isPet(game, {18}) ? std::max(need - 5, 1) : need;
}

// ---- Perks of treasures: their stages are the steps 1 to 3 that a treasure goes through, not those of the road ----

namespace {
// A perk that gives its treasure another form: a skill of its own. For other perks of this stage the treasure's script acts
// differently: it asks which one was taken.
struct SecondStage {
    int perk, skill;
    int attack = 0;   // percent more of it for that skill
};
constexpr SecondStage kSecondStages[] = {
    {20064, 20101}, {20065, 20102}, {24064, 70101, 150}, {25065, 80101}, {25066, 80102}, {26064, 90101}, {26065, 90102},
    {26066, 90103}, {28064, 110101}, {28065, 110102}, {28066, 110103}, {29064, 50101}, {29065, 50102}, {30064, 120101, 100},
    {30065, 120102}, {32064, 140101}, {32066, 140102}, {33065, 150102}, {33066, 150103}, {34066, 160102}, {35064, 10101},
    {35065, 10102}, {35066, 10103},
};

struct ExtraSkill {  // a third-stage perk, and the skill that its treasure then casts by itself
    int perk, skill;
    float cd = 0;     // s between two casts, where no row of skillInfo tells it
};
constexpr ExtraSkill kExtraSkills[] = {
    {20067, 20103}, {21067, 401001}, {22067, 30101}, {23067, 60101}, {24067, 70102}, {25067, 80103}, {26067, 90104}, {27067, 100101},
    {28067, 110104}, {29067, 50103}, {30067, 120103}, {31067, 31067, 60}, {32067, 140103}, {33067, 150104}, {34067, 160103}, {35067, 10104},
    {36067, 36067, 60}, {37067, 37067, 30},
};

// Some skills share what improves them: a treasure and the skills of its later forms.
void improveAllForms(charStatus& hero, int skill, int attribute, int value) {
    hero.addSkillAttr(skill, attribute, value);
    if (const newFabaoAttrSync* shared = SD::newFabaoAttrSync_dic.find(skill))
        for (const int other : shared->lstSkills) hero.addSkillAttr(other, attribute, value);
}

void reachSecondStage(charStatus& hero, const entries& fusion, int perk) {
    const int skill = fusion.addSkill;
    hero.PoSkillFabaoLv2EntriesDic.set(skill, perk);
    hero.sksys->killRuningSkill(skill);
    for (const SecondStage& stage : kSecondStages) {
        if (stage.perk != perk) continue;
        if (stage.attack) hero.addSkillAttr(stage.skill, AttrType::attack, stage.attack);
        improveSkill(hero, fusion, stage.skill);       // what the fusion raised counts for the new form, too
        hero.sksys->AddSkill(stage.skill);
    }
    switch (perk) {
        case 22064: hero.addSkillAttr(skill, AttrType::attack, 150); break;
        case 22066:  // swords that circle the hero take the place of skill 301, which stays 5 s more
            game.fightCtrl->addDelayAction(5, [] { game.fightCtrl->chinfo->sksys->removeSkill(301); });
            if (Object* swords = FactroyManager::CreactSkill("fabao_lianzhujian_hc2_2_3", hero.object().position(), 0, true)) swords->moveTo(&hero.object());
            break;
        case 30066: improveAllForms(hero, skill, AttrType::attack, 80); break;  // also the lightning that its third stage casts
    }
}

void addExtraSkill(charStatus& hero, int perk) {
    if (perk == 20067) hero.addSkillAttr(20103, AttrType::attack, 150);
    for (const ExtraSkill& extra : kExtraSkills) {
        if (extra.perk != perk) continue;
        const skillConfig* row = SD::skillInfo_Dic.find(extra.skill);
        hero.fabaoExSys->addSkill(fabaoExSkill(extra.skill, fabaoExSkill::ByTime, row ? float(row->CD) / 1000 : extra.cd, 0, 0));
    }
}
}  // namespace

void charStatus::addPoSkillFabaoEntries(int id) {
    const entries& perk = SD::fabaoEntries_Dic.at(id);
    const int base = Helper::wholeOf(perk.need);
    List<fabaoEnteriesSelect>& taken = PoSkillfabaoEntriesDic[base];
    const auto known = std::find_if(taken.begin(), taken.end(), [id](const fabaoEnteriesSelect& one) { return one.id == id; });
    if (known != taken.end()) ++known->cnt;
    else taken.add({id, 1});

    const entries& fusion = SD::entries_Dic.at(base);
    if (perk.type == 1) {                          // the type is the step, 1 to 3
        const auto fields = text::split(perk.param1, ':');
        improveAllForms(*this, fusion.addSkill, Helper::wholeOf(fields[0]), Helper::wholeOf(fields[1]));
    }
    if (perk.type == 2) reachSecondStage(*this, fusion, id);
    if (perk.type == 3) addExtraSkill(*this, id);
}

int charStatus::getPoSkillFaBaoEntriesCount(int id) const {
    if (const List<fabaoEnteriesSelect>* taken = getPoSkillSelectFaBaoEntries(Helper::wholeOf(SD::fabaoEntries_Dic.at(id).need)))
        for (const fabaoEnteriesSelect& one : *taken)
            if (one.id == id) return one.cnt;
    return 0;
}
