#pragma once
#include "battle/hero/AttrGraph.h"
#include "battle/hero/AttrTable.h"
#include "state/GameRuning.h"

class BuffManager;
class FollowBlood;
struct skillConfig;

struct qiLingFightData {  // special power of the spirit in the ring
    int attrId = 0;       // its row
    float Y = 0, X = 0, Z = 0;  // the row's values, in this order
};

// What the hero is worth: the base values, the attribute tables with the builders that fill them from the player's
// growth, and every value worked out of them. charStatus is one. Outside a battle a plain one on the stack will do:
//
//     HeroAttributes hero;
//     const AttrGraph graph = initGraph(hero);
//     show(graph.getMaxHP(), hero.getDefense());
struct HeroAttributes {
    // ---- Base values. The fight's start stores its own.
    float PickRange = 2;      // units
    float hate = 5;           // the hero's own attack, by which his maids strike; his hits go by getAttackAttonNew
    float MaxHP = 100, HP = 100;  // MaxHP is as the fight began, and some rules go by it; getMaxHp() tells what it is now
    float HPRecove = 1;       // hit points regained a second
    float Defense = 1;        // percent
    float Critical = 10;      // percent
    float baseSpeed = 1.8f;   // units a second
    float common_cd = 0.2f;   // s between two casts

    // ---- Tables: attribute or effect to value
    AttrTable attrAddDic;     // from perks, natal sword, inner view, pets and whatever a battle brings
    AttrTable zhuangbeiBuff;  // equipment; of many effects only the key counts
    AttrTable gongfaBuff;     // stars, and points of the constellation
    AttrTable shenBinBuff;    // divine weapon, while its skill is on
    AttrTable shenBingFuzhu;  // unused
    Dict<int, AttrTable> skillAttrAddDic;  // by skill
    AttrTable xiXinfaNum;     // mind arts worn, by element
    std::optional<::qiLingFightData> qiLingFightData;
    AttrGraph coreAttGraph;

    // ---- What else the values depend on; outside a battle nearly all of it is unset
    bool deplayerShenBinSkilling = false;  // the divine weapon's skill is on
    float lastMoveTick = 0;                // engine time, s
    bool hero11StatusIsA = true;           // first stance of hero 11
    Ref<BuffManager> buffManager;
    Ref<FollowBlood> followBlood;          // holds the bar over the hero

    void addAttr(AttrType attrType, int attrVal) { attrAddDic.add(attrType, attrVal); }
    void reduceAttr(AttrType attrType, int attrVal);  // never below 0
    int getAddAttr(AttrType attrType) const { return attrAddDic.get(attrType); }
    void clearAddAttr() { attrAddDic.clear(); }
    void addZhuangbeiAttr(AttrType attrtype, int val) { zhuangbeiBuff.add(attrtype, val); }
    int getZhuangBeiAttr(AttrType attrtype) const { return zhuangbeiBuff.get(attrtype); }
    float getZhuangBeiAtton() const { return float(zhuangbeiBuff.get(AttrType::attack)); }
    void addGongFaBuff(AttrType attid, int attval) { gongfaBuff.add(attid, attval); }
    float getGongFaBuffAdd(AttrType atttype) const { return float(gongfaBuff.get(atttype)); }
    float getBuffAdd(AttrType atttype) const { return deplayerShenBinSkilling ? float(shenBinBuff.get(atttype)) : 0; }

    void addSkillAttr(int skillid, AttrType attrType, int attrVal) { skillAttrAddDic[skillid].add(attrType, attrVal); }
    int getSkillAddAttr(int skillid, AttrType attrType) const {
        const AttrTable* ofSkill = skillAttrAddDic.find(skillid);
        return ofSkill ? ofSkill->get(attrType) : 0;
    }
    void RemoveSkillAttrValue(int skillId, AttrType attrType);  // back to 0

    // ---- Builders. initGraph runs the first four, once it has emptied attrAddDic: what they add there would count again.
    void initZhuangBei();   // equipment, sets, spirit; adds to attrAddDic, too
    void initGongFaBuff();  // stars
    void initFeiJian();     // natal sword; adds to attrAddDic
    void initNeiGuan();     // inner view; adds to attrAddDic
    void initXinFaNum();    // mind arts by element
    void initAttrGraph() { coreAttGraph = initGraph(*this); }
    AttrGraph& getCoreAttr() { return coreAttGraph; }

    // ---- Values, worked out at each call. Percentages are whole: 10 = a tenth more.
    int getMaxHp() const;
    float getHPRecove() const;             // hit points a second
    float getPickRange() const;            // units
    int getCritical(Chance which = Chance::Now) const;  // percent
    // What the critical chance of a skill with an element begins with (ShenTongCtrl::getShenTongCritical).
    int getShenTongCritical() const { return toInt(Critical + float(getAddAttr(AttrType::critical))); }
    int getHate() const { return toInt(hate); }
    int getAttackAtton() const;            // percent
    float getBuffAttackAttr() const;       // the part of it that buffs and hit points give
    float getAttackAttonNew() const;       // the value that all damage is a multiple of
    float getCommonCD() const { return common_cd; }
    static constexpr float kMostDefense = 90;  // percent that a hit can lose by it
    float getDefense() const;              // percent
    float lastingDefense() const;          // the same without special effects of weapons, buffs, standing still and wounds
    float getSpeed() const;                // units a second
    int getMoneyRate() const { return sum(AttrType::moneyrate); }   // percent: chance that a monster leaves copper
    int getExpRate() const { return sum(AttrType::exprate); }       // percent: chance that it leaves an orb
    int getReduceCD() const { return getAddAttr(AttrType::cooldown); }  // points: 200 halve a cooldown
    int getRefreshEntriesNumber() const;   // perks in an offer
    // So often may the perks of a battle be drawn anew for nothing.
    int getCanRefressEntriesTimes() const { return toInt(getGongFaBuffAdd(AttrType::freeRefreshTimes)) + 1; }

    // Bullets: what is added for all skills, for one (Skill), and to one by the board of natal treasures alone (Spec).
    // Num is more bullets, Pass more targets that each goes through, ReduceCD points; everything else is percent.
    int getBallisticNum() const;
    int getSkillBallisticNum(int skillid) const { return ofSkill(skillid, AttrType::ammonumber); }
    static int getSpecSkillBallisticNum(int skillid) { return ofBoard(skillid, AttrType::ammonumber); }
    int getBalllisticPass() const { return sum(AttrType::ammopass); }
    int getSkillBalllisticPass(int skillid) const { return ofSkill(skillid, AttrType::ammopass); }
    static int getSpecSkillBalllisticPass(int skillid) { return ofBoard(skillid, AttrType::ammopass); }
    int getBallisticSpeed() const { return sum(AttrType::ammospeed); }
    int getSkillBallisticSpeed(int skillid) const { return getSkillAddAttr(skillid, AttrType::ammospeed); }
    int getBallisticRange() const;
    int getSkillBallisticRange(int skillid) const { return getSkillAddAttr(skillid, AttrType::ammorange); }
    int getBallisticTime() const;
    int getSkillBallisticTime(int skillid) const { return getSkillAddAttr(skillid, AttrType::ammotime); }
    int getBeatBack(const skillConfig* skcfg) const;      // percent that a hit pushes farther; in a battle alone
    static int getSpecBeatBack(const skillConfig* skcfg);
    int getSkillReduceCD(int skillid) const { return ofSkill(skillid, AttrType::cooldown); }
    static int getSpecSkillReduceCD(int skillid) { return ofBoard(skillid, AttrType::cooldown); }
    // Damage.
    int getSkillHateAtton(int skillid) const { return ofSkill(skillid, AttrType::attack); }
    static int getSpecSkillHateAtton(int skillid) { return ofBoard(skillid, AttrType::attack); }

    int buffs(int id) const;               // stacks on the hero

private:
    int sum(int id) const { return getAddAttr(id) + toInt(getBuffAdd(id)) + gongfaBuff.get(id); }
    int sumWithEquipment(int id) const { return getAddAttr(id) + getZhuangBeiAttr(id) + gongfaBuff.get(id); }
    int ofSkill(int skillid, int id) const { return getSkillAddAttr(skillid, id) + ofBoard(skillid, id); }
    static int ofBoard(int skillid, int id);
};
