#pragma once
#include "battle/skills/fufaSkill.h"
#include "battle/skills/skillDo.h"
#include "engine/object/Object.h"
#include "state/records/Shared.h"

class CharacteMotor;
class charStatus;
struct CastRule;
struct fufa_fushi;
struct skillConfig;

// The hero's scheduler: casts each skill that he has learned again and again, as soon as its cooldown, its earlier casts and, for a
// talisman, its energy let it.
class simpleSkillSystem : public Component {
public:
    static constexpr int rank = Rank::Schedulers;

    Dict<int, Shared<fufaSkill>> fufaSkillDic;  // the talismans that he wears, by skill
    Ref<CharacteMotor> characteMotor;
    Ref<charStatus> chInfo;            // the hero whose values count
    bool bBeenSkill = false;           // no cast starts; those that run still end
    Dict<int, List<skillDo>> dicSkills;  // skills learned: the casts of each that run, oldest first
    float flyTimes = 0;                // s: its clock, which stands still while a panel holds the battle
    Dict<int, float> skillCD;          // by skill: when it was cast last, on that clock
    const fufa_fushi* equipFuShi = nullptr;  // the talisman stone worn, which gives energy; null: none
    int equipFuShiLv = 0;              // from 1
    float lastFuShiTick = 0;           // when it gave energy last, on that clock

    void made() override;
    void step() override;
    void setCharStatus();              // chInfo becomes the fight's hero
    void setBeenSkill(bool been) { bBeenSkill = been; }
    bool getBeenSkill() const { return bBeenSkill; }

    // ---- What is learned
    void AddSkill(int skillId);
    void AddSkill(int skillId, float seconds);         // that much later; 40904 is then not announced
    bool hasSkill(int skillId) const { return dicSkills.has(skillId); }        // the next two ask the same
    bool getHasSkill(int skillId) const { return hasSkill(skillId); }
    bool isAddSkill(int skillId) const { return hasSkill(skillId); }
    List<skillDo>* getSkillDoing(int skillid) { return dicSkills.find(skillid); }  // its casts; null when it is not learned
    List<int> getSkillList() const { return dicSkills.keys(); }
    int getFaBaoCount() const;         // treasures learned
    int getShenTongCount() const;      // all that have an element: divine abilities and talismans
    int getAddSkillNumber() const;     // those learned in the fight: no talismans
    void clearSkill();                 // forgets all, without ending anything
    void removeSkill(int id);          // ends and forgets it
    void removeAllSkills();            // ends all; they stay learned
    void killRuningSkill(int skillId); // ends its casts; it stays learned

    // ---- Fusion: a skill becomes its fused form once the perk for it was taken
    // Some skills can fuse in two ways, each with a perk of its own.
    bool CanSkillHeCheng(const skillConfig& skillconfig) const;  // the perk for the first way was taken; the second doesn't count
    bool skillHeCheng(const skillConfig& skillconfig);           // fuses it; false: no perk for it was taken
    int fusesInto(int skillId) const;          // the fused skill that it becomes once its casts are over; 0: no perk for it was taken
    static int otherFusion(int perk);          // the perk that fuses the same skill into another one; 0: there is none
    bool isFusedOtherwise(int perk) const;     // the perk for the other fusion was taken

    // ---- Talismans
    void AttonFuFaSkill();                     // learns those worn, with their stone
    bool isFuFaSkill(int skillid) const { return fufaSkillDic.has(skillid); }
    Shared<fufaSkill> getFuFaSkill(int skillId) const { return fufaSkillDic.at(skillId); }     // throws when it is none
    const Dict<int, Shared<fufaSkill>>& getAllFuFaSkills() const { return fufaSkillDic; }
    bool isEquipFuShi(int id) const;           // that stone is worn
    int getNeedFuNeng(int skillid) const;      // energy that a cast costs
    static int getNeedFuNeng2(int skillid);    // the same for a talisman of the sect
    void addAllFuNeng(int atton);              // so much energy to each
    void addFuNeng(int funengRate);            // to each so many percent of what it has
    void checkFuShiOnDamage();                 // the hero was hit
    void checkFuShiOnKillMonster();

    // ---- Effects
    void ReliveSkill();                // the blast of a revival
    // A burst from that template, for delayDelete seconds. It hits as the skill does, with QiAtton percent more damage if that is of qi,
    // and lays so many stacks of the buff bf.
    static void baoZha(std::string_view buttlePre, Vec2 position, int skillid, float delayDelete, float QiAtton, int bf, int bufflay);
    void showWolf();                   // the wolf of 40901 comes; once it is there, it strikes
    void onJumpRengShiTou();           // the wolf has struck

    float durationOf(const skillConfig& row) const;    // s that a cast lasts now
    float cooldownOf(const skillConfig& row) const;    // s from one cast to the next

protected:
    virtual const CastRule* ruleOf(int skillId) const;  // null: it casts nothing for that id
    // False: his treasure perks and buffs don't count for its casts, and of his records only the number of casts hears of them.
    virtual bool isHeros() const { return true; }

private:
    int treasurePerk(int skillId) const;       // the perk of the second step that was chosen for this treasure; 0: none
    bool learn(int skillId);                   // false: it was learned already, or there is none
    void forget(int skillId);
    bool serve(const skillConfig& row, List<skillDo>& casts);
    bool isReady(const skillConfig& row) const;
    skillDo cast(const skillConfig& row);
    void end(skillDo& cast, int ending);       // ending: a CastRule::Ending
    void endAll(int skillId, int ending);
    bool strikeInstead();                      // casts 401061 in place of 40106, if it may
    void tickStone();
    void gainFromStone(int stone);             // what that stone gives for a hit or a kill, if it is worn

    uint32_t changes = 0;                      // of what is learned, counted: a pass over it ends when it changes
};
