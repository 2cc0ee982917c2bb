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

// Casts what the hero has learned, again and again, by duration, stacking, cooldown and talisman energy.
class simpleSkillSystem : public Component {
public:
    static constexpr int rank = Rank::Schedulers;

    Dict<int, Shared<fufaSkill>> fufaSkillDic;  // talisman skills
    Ref<CharacteMotor> characteMotor;
    Ref<charStatus> chInfo;            // whose values count
    bool bBeenSkill = false;           // no cast starts; those that run still end
    Dict<int, List<skillDo>> dicSkills;  // skills learned: their casts, oldest first
    Dict<int, float> skillCD;          // by skill: its last cast
    float flyTimes = 0;                // s; stands still while a panel holds the battle
    const fufa_fushi* equipFuShi = nullptr;  // talisman stone, or none
    int equipFuShiLv = 0;
    float lastFuShiTick = 0;

    void made() override;
    void step() override;
    void setCharStatus();              // the fight's hero
    void setBeenSkill(bool been) { bBeenSkill = been; }
    bool getBeenSkill() const { return bBeenSkill; }

    // ---- What is learned
    void AddSkill(int skillId);
    void AddSkill(int skillId, float seconds);
    bool hasSkill(int skillId) const { return dicSkills.has(skillId); }
    bool getHasSkill(int skillId) const { return hasSkill(skillId); }
    bool isAddSkill(int skillId) const { return hasSkill(skillId); }
    List<skillDo>* getSkillDoing(int skillid) { return dicSkills.find(skillid); }  // its casts; null when it is not learned
    List<int> getSkillList() const { return dicSkills.keys(); }
    int getFaBaoCount() const;         // treasures
    int getShenTongCount() const;      // divine abilities
    int getAddSkillNumber() const;     // those learned in the fight
    void clearSkill();                 // forgets all, without ending anything
    void removeSkill(int id);          // ends and forgets it
    void removeAllSkills();            // ends all; they stay learned
    void killRuningSkill(int skillId); // stops its casts; the next step drops them

    // ---- Fusion: a skill becomes its fused form once the perk for it was taken
    bool CanSkillHeCheng(const skillConfig& skillconfig) const;  // by the first of two ways
    bool skillHeCheng(const skillConfig& skillconfig);
    int fusesInto(int skillId) const;          // the fused skill, once its casts are over; 0: no perk for it was taken
    static int otherFusion(int perk);          // the perk that fuses the same skill into another one; 0: there is none
    bool isFusedOtherwise(int perk) const;     // the perk for the other fusion was taken

    // ---- Talismans
    void AttonFuFaSkill();
    bool isFuFaSkill(int skillid) const { return fufaSkillDic.has(skillid); }
    Shared<fufaSkill> getFuFaSkill(int skillId) const { return fufaSkillDic.at(skillId); }
    const Dict<int, Shared<fufaSkill>>& getAllFuFaSkills() const { return fufaSkillDic; }
    bool isEquipFuShi(int id) const;
    int getNeedFuNeng(int skillid) const;      // energy that a cast costs
    static int getNeedFuNeng2(int skillid);    // the same for a talisman of the sect
    void addAllFuNeng(int atton);
    void addFuNeng(int funengRate);            // percent of what each has
    void checkFuShiOnDamage();                 // the hero was hit
    void checkFuShiOnKillMonster();

    // ---- Effects
    void ReliveSkill();                // the blast of a revival
    static void baoZha(std::string_view buttlePre, Vec2 position, int skillid, float delayDelete, float QiAtton, int bf, int bufflay);
    void showWolf();                   // the wolf of 40901 comes; once it is there, it strikes
    void onJumpRengShiTou();           // the wolf has struck

    float durationOf(const skillConfig& row) const;    // s that a cast lasts now
    float cooldownOf(const skillConfig& row) const;    // s from one cast to the next

protected:
    virtual const CastRule* ruleOf(int skillId) const;  // null: it casts nothing for that id
    virtual bool isHeros() const { return true; }       // his treasure perks, buffs and records bear on its casts

private:
    int treasurePerk(int skillId) const;
    bool learn(int skillId);           // false: it was learned already, or there is none
    void forget(int skillId);
    bool serve(const skillConfig& row, List<skillDo>& casts);
    bool isReady(const skillConfig& row) const;
    skillDo cast(const skillConfig& row);
    void end(skillDo& cast, int ending);
    void endAll(int skillId, int ending);
    bool strikeInstead();
    void tickStone();
    void gainFromStone(int stone);

    uint32_t changes = 0;              // of what is learned: a pass over it ends when it changes
};
