/*
 * Holds the tables of skills, divine weapons and buffs and works out the damage and effects that
 * their rows give. Packed lists are split beforehand by the init methods; the getters then pick an
 * entry by the level or realm that playerFacts reports or the caller passes. For skillConfig and
 * skillbuff the damage also depends on whether a battle is on.
 */
#include "config/Skills.h"
#include "config/Heroes.h"
#include "config/PlayerFacts.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "config/Table.h"

Dict<int, skillConfig> SD::skillInfo_Dic;
Dict<int, monsterSkill> SD::monsterSkill_Dic;
Dict<int, npcSkill> SD::npcSkill_Dic;
Dict<int, zongmen_fufa> SD::zongmen_fufa;
Dict<int, shenbing_skillInfo> SD::shenbing_skillInfo_Dic;
Dict<int, shenbing_type> SD::shenbing_type_dic;
Dict<int, skillbuff> SD::skillbuff_dic;
Dict<int, skillbuff> SD::skillbuff_monster_dic;

List<Table> skillsTables() {
    return {
        table("skillInfo", SD::skillInfo_Dic, &skillConfig::init),
        table("monsterSkill", SD::monsterSkill_Dic, &monsterSkill::initHates),
        table("npcSkill", SD::npcSkill_Dic, &npcSkill::initHates),
        table("zongmen_fufa", SD::zongmen_fufa, &zongmen_fufa::initHates),
        table("shenbing_skillInfo", SD::shenbing_skillInfo_Dic),
        table("shenbing_type", SD::shenbing_type_dic),
        table("skillbuff", SD::skillbuff_dic),
        table("skillbuff_monster", SD::skillbuff_monster_dic),
    };
}

// ---- skillConfig ----

void skillConfig::init() {
    hate_effect_arr = parsed("hate_effect", hate_effect, Helper::getSplitArray);
    function_effect_arr = parsed("function_effect", function_effect, Helper::getSplitArray);
}

int skillConfig::element() const {  // every hit asks, several times
    if (xi.empty()) return 0;
    // A single digit such as "7" is read directly; longer text such as "12" goes through the
    // parser.
    return xi.size() == 1 && xi[0] >= '0' && xi[0] <= '9' ? xi[0] - '0' : Helper::wholeOf(xi);
}

// In battle a factor, else percent. What a level adds counts for divine abilities only, and from level 1 on.
float skillConfig::hateAtLevel(int lv) const {
    auto damage = float(hate);
    if (playerFacts.inBattle()) damage /= 100;
    // Level n reads entry n - 1. With hate 200, an entry of 150 and a bonus of 20, battle gives 2
    // * 1.5 * 1.2 = 3.6, while outside it the result is 300.
    if (lv > 0 && element() != 0 && !hate_effect_arr.empty()) damage = damage * float(hate_effect_arr[lv - 1]) / 100;
    if (playerFacts.inBattle()) damage *= 1 + playerFacts.skillBonus(id) / 100;
    return damage;
}
float skillConfig::getHate() const { return hateAtLevel(playerFacts.shenTongLv(id)); }
int skillConfig::getHate(int lv) const { return toInt(hateAtLevel(lv)); }
int skillConfig::getHateNextLv() const { return toInt(hateAtLevel(playerFacts.shenTongLv(id) + 1)); }

int skillConfig::getFunction_effect() const { return getFunction_effect(playerFacts.shenTongLv(id)); }
// Level 0 counts as 1 here, so an ability not yet learnt takes the first entry, where
// getFunction_effect gives 0.
int skillConfig::getCastEffect() const { return getFunction_effect(std::max(1, playerFacts.shenTongLv(id))); }
int skillConfig::getFunction_effect(int lv) const {
    return lv > 0 && element() != 0 && !function_effect_arr.empty() ? function_effect_arr[lv - 1] : 0;
}
int skillConfig::getFunction_effectNextLv() const { return getFunction_effect(playerFacts.shenTongLv(id) + 1); }

int skillConfig::getHateByJingjie(int jingjie) const {
    // Realm 0 reads row 1 and realm 3 row 31.
    return toInt(roundEven(SD::break_Dic.at(jingjie * 10 + 1).damage * hate / 100));
}

skillConfig Helper::GetNewConfig(const skillConfig& config, int xi) {
    skillConfig copy = config;
    // The copy brings its split lists along, so init isn't needed again; an element of 0 switches
    // the level's percentage off.
    copy.xi = std::to_string(xi);
    return copy;
}

// ---- Other skills ----

void monsterSkill::initHates() {  // named as those below, though `hate` is a plain number here
    JieDuanHPs.clear();
    // An empty text is kept from split, so the list stays empty and isJieDuanHp answers false.
    if (!JieDuanHP.empty()) JieDuanHPs = text::split(JieDuanHP, ',');
}

void npcSkill::initHates() { hates = text::split(hate, ','); }
int npcSkill::getHate() const { return Helper::wholeOf(hates[realmBand(playerFacts.lv())]); }
int npcSkill::getHate(int jingjie) const { return Helper::wholeOf(hates[std::min(jingjie, hates.count() - 1)]); }

void zongmen_fufa::initHates() { hates = text::split(hate, ','); }
int zongmen_fufa::getHate() const { return Helper::wholeOf(hates[realmBand(playerFacts.lv())]); }

int shenbing_skillInfo::getHate() const {
    // Takes the row of the player's own level, not the first of a realm as getHateByJingjie does.
    return toInt(roundEven(SD::break_Dic.at(playerFacts.lv()).damage * hate / 100));
}

// ---- Buffs ----

int skillbuff::getHate() const {
    constexpr int kBurn = 2, kFireMark = 5006;  // n marks on the hero: burns hurt 10 n times as much
    if (!playerFacts.inBattle()) return hate;
    float damage = float(hate) / 100;
    // Hate 50 and attack 200 give 100; with three marks a burn gives 0.5 * 30 * 200 = 3000.
    // Without marks the factor is skipped, as it would make the damage 0.
    if (id == kBurn)
        if (const int stacks = playerFacts.buffs(kFireMark); stacks > 0) damage *= float(stacks * 10);
    return toInt(damage * playerFacts.attack());
}
