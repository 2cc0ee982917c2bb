#include "battle/companions/NpcStatus.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/FightState.h"
#include "battle/hero/charStatus.h"
#include "battle/skills/fufaSkill.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Equipment.h"
#include "config/Heroes.h"
#include "config/Npc.h"
#include "config/Perks.h"
#include "config/Pets.h"
#include "config/Sect.h"
#include "config/Skills.h"
#include "config/Talisman.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "engine/object/Time.h"
#include "growth/stars/Pets.h"
#include "player/check/Walk.h"
#include "sect/techniques/Techniques.h"
#include "state/records/Battle.h"

// The walk over battles that are broken off: each hero goes on as strong as he was. All that heroes can wear and take is shared out
// among them. `place` is a hero's place among all, from 0.

namespace {

// The ids of a table that fall to one hero.
template <class Table>
List<int> shareOf(const Table& table, int place) {
    const int heroes = SD::hero_Dic.count();
    List<int> share;
    for (const int id : table.keys())
        if (place-- % heroes == 0) share.add(id);
    return share;
}

void wearWeapons(int place) {
    constexpr int kDrinks = 371;       // left out: it turns hit points into strength each second, so nothing stays as it was
    game.strShenBinEquip = "0,0,0,0,0,0";
    game.dicShenBin.clear();
    int slot = 0;
    for (const int id : shareOf(SD::shenbing_skillInfo_Dic, place))
        if (id != kDrinks) Player::run("weapon " + std::to_string(id) + " " + std::to_string(++slot));
}

void wearEquipment(int place) {
    for (const auto& [id, pieces] : game.dicZhuangBei)
        for (const auto& [onlyid, piece] : pieces) piece->equiped = 0;
    std::set<int> filled;
    for (const int id : shareOf(SD::zhuangbei_Dic, place))
        if (filled.insert(SD::zhuangbei_Dic.at(id).Position).second) (*game.dicZhuangBei[id].begin()).second->equiped = 1;
}

void wearNatalSword(int place) {
    const auto& [onlyid, sword] = *game.benMingData.dicBenMingFeiJian.begin();
    game.benMingData.equipOnlyid = onlyid;
    for (const int id : shareOf(SD::benmingfabao, place))
        if (const auto* fragment = sword->dicSuiPian.find(SD::benmingfabao.at(id).type)) (*fragment)->initialId = id;
}

void wearTalisman(int place) {
    constexpr int kCore = 1;           // type of rune
    List<int> cores = SD::fufa_fuwen_Dic.keys();
    std::erase_if(cores, [](int id) { return SD::fufa_fuwen_Dic.at(id).type != kCore; });
    std::string runes = std::to_string(cores[place % cores.count()]);
    for (const int id : shareOf(SD::fufa_fuwen_Dic, place))
        if (!cores.contains(id)) runes += " " + std::to_string(id);
    Player::run("talisman " + runes);
}

// One disciple fights along, with her share of the arts that disciples have.
void callDisciple(int place) {
    constexpr int kBest = 3;           // quality
    for (const Shared<npcInfo>& one : game.NPCData.listNpc) one->isFight = false;
    npcInfo& disciple = *game.NPCData.listNpc[0];
    disciple.isFight = true;
    disciple.dicShenTong.emplace();
    for (const int id : shareOf(SD::npcShenTong_Dic, place)) disciple.dicShenTong.set(id, kBest);
}

void wear(int place) {
    wearWeapons(place);
    wearEquipment(place);
    wearTalisman(place);
    callDisciple(place);
    game.zongMenData.dicEquipXinFa.clear();
    for (const int art : shareOf(SD::zongmen_xinfa_dic, place)) game.zongMenData.dicXinFa[art] = Technique::kTopLevel, game.zongMenData.dicEquipXinFa[art] = 1;
    const List<int> pets = SD::pet_Dic.keys();
    const int pet = pets[place % pets.count()];
    game.petData = {.yutuLv = kTopPetLevel, .longLv = kTopPetLevel, .index = pet, .dicPets = {{pet, kTopPetLevel}}};
}

void takePerks(int place) {
    charStatus& hero = *game.fightCtrl->chinfo;
    for (const int id : shareOf(SD::entries_Dic, place)) hero.addEntrie(id);
    for (const int id : shareOf(SD::fabaoEntries_Dic, place)) {
        const int fusion = Helper::wholeOf(SD::fabaoEntries_Dic.at(id).need);
        if (!hero.GetEntrieGetCount(fusion)) hero.addEntrie(fusion);
        hero.addPoSkillFabaoEntries(id);
    }
}

// ---- What lasts for the whole battle -------------------------------------------------------------------------------------

using Figures = std::map<std::string, double>;         // by name

Figures lastingFigures() {
    constexpr float kMinute = 60;      // s: buffs that last so long count
    const charStatus& hero = *game.fightCtrl->chinfo;
    Figures all{{"level", hero.lv}, {"experience", hero.exp}, {"hit points", hero.getMaxHp()}, {"attack", hero.getAttackAttonNew()},
                {"defence", hero.lastingDefense()}, {"critical hits", hero.getCritical(Chance::Lasting)}, {"cooldown", hero.getReduceCD()},
                {"reach", hero.getPickRange()}, {"companions", game.fightCtrl->listAllFollowNpc.count()}};
    const auto add = [&](const std::string& name, const AttrTable& table) {
        table.each([&](int attribute, int value) { all[name + " " + std::to_string(attribute)] = value; });
    };
    add("attribute", hero.attrAddDic);
    add("equipment's effect", hero.zhuangbeiBuff);
    add("star's attribute", hero.gongfaBuff);
    for (const auto& [skill, table] : hero.skillAttrAddDic) add("skill " + std::to_string(skill) + "'s attribute", table);
    if (const Ref<NpcStatus>& disciple = game.fightCtrl->curFightNpc) {
        all["disciple's hit points"] = disciple->MAXHP;
        add("disciple's attribute", disciple->attrAddDic);
    }
    for (const auto& [skill, talisman] : hero.sksys->fufaSkillDic) all["talisman " + std::to_string(skill)] = talisman->costFuNeng;
    for (const int skill : hero.sksys->getSkillList()) all["skill " + std::to_string(skill)] = 1;
    for (const auto& [perk, times] : hero.selectEntriesDic) all["perk " + std::to_string(perk)] = times;
    for (const auto& [skill, perk] : hero.PoSkillFabaoLv2EntriesDic) all["second step of " + std::to_string(skill)] = perk;
    hero.buffManager->getAllBuff().each([&](const Stacks& stacks) {
        if (!stacks.harms && SD::skillbuff_dic.at(stacks.id).effectTime >= kMinute) all["buff " + std::to_string(stacks.id)] = stacks.count();
    });
    return all;
}

// The battle is broken off and gone on with, as by a game that was ended and starts again.
void goOn() {
    constexpr double kLongest = 60;    // s
    game.fightCtrl->saveRecoveing();
    const recoveFightStage saved = game.recoveing;
    Player::run("fight 1");            // so that nothing is left of the battle before
    Player::run("home");
    game.recoveing = saved;
    Player::run("open RecovePanel");
    Player::run("tap Canvas/uiPre/RecovePanel/panel/btnOk");
    for (const double end = Time::real() + kLongest; !game.fightCtrl || !game.fightCtrl->inited; Player::frame())
        if (Time::real() > end) throw Failure("the battle does not go on");
}

// A choice that is open as the game ends is open again, with the same cards.
void keepsChoice(const char* opening, List<int> OpenChoice::* cards) {
    Player::run(opening);
    Player::run("real 1");
    const List<int> before = game.fightCtrl->offered.*cards;
    if (before.empty()) return;                        // one hero saves up his levels, and chooses later
    goOn();
    Player::run("real 1");
    if (game.fightCtrl->offered.*cards != before || !game.isFightStop) throw Failure(std::string("after ") + opening + ": the open choice is gone");
    while (game.isFightStop) Player::run("auto 0.1");
}

void tryToGoOn(const std::string& id) {
    constexpr double kLongest = 15;    // s: treasures take their forms as they are cast, and some then replace another
    const int place = SD::hero_Dic.keys().indexOf(number(id));
    wearNatalSword(place);             // first: the sword decides which treasures home offers the hero
    Player::run("hero " + id + " full");
    wear(place);
    Player::run("fight 30");
    takePerks(place);
    Player::run("levelup 3");
    Player::run("auto 20");
    while (game.isFightStop && game.fightCtrl->result.empty()) Player::run("auto 0.1");  // an open choice would hold the battle later
    int& swordQi = fightState.JIANQI_BUFF_GOT_TOTALNUM;
    swordQi = std::min(swordQi, game.fightCtrl->chinfo->buffs(BUFF::JIANQI));  // else what he has spent comes back as he goes on
    const Figures before = lastingFigures();
    goOn();

    Figures changed = lastingFigures();
    for (auto& [name, value] : changed) value = 0;     // what he didn't have before should be gone
    for (const auto& [name, value] : before) changed[name] = value;
    Figures now;
    for (const double end = Time::real() + kLongest; !changed.empty() && Time::real() < end; Player::frame()) {
        now = lastingFigures();
        std::erase_if(changed, [&](const auto& one) { return now[one.first] == one.second; });
    }
    std::string told;
    for (const auto& [name, value] : changed) told += ", " + name + " " + text::plain(float(now[name])) + " in place of " + text::plain(float(value));
    if (!told.empty()) throw Failure("goes on with" + told.substr(1));
    keepsChoice("levelup 1", &OpenChoice::cards);
    keepsChoice("chest", &OpenChoice::chest);
}

const Walks walks{{"resume", [] { return idsOf(SD::hero_Dic.keys()); }, tryToGoOn, {"rich"}}};

}  // namespace
