#pragma once
#include "battle/skills/skillDo.h"
#include "engine/data/FieldList.h"
#include "engine/object/Object.h"

class MonsterFuHuoSkill;
class monsterStatus;
struct monsterSkill;

// Casts a monster's skills: once a second of its own clock it ends those whose time is up and starts those that are
// ready. The clock stands still while the monster is frozen or silenced.
class monsterSkillSystem : public Component {
public:
    static constexpr int rank = Rank::Schedulers;

    Ref<monsterStatus> thisMonsterStatus;
    Dict<int, skillDo> dicSkills;                // in the order they were added
    std::string strskills;                       // the last list given
    Ref<Object> leftSkillPosObj, rightSkillPosObj;  // where effects begin, by the side it faces
    bool blockOtherSkilling = false;             // unused
    Dict<int, int> listSkillJieDuanHPCompleted;  // by skill: thresholds of hit points used
    float CDTick = 1;                            // haste: 100 of it halves all times
    Dict<int, std::string> AITickList;           // timeline: by second, the skills that it brings, joined by "&"
    float flyTimes = 0, lastCheck = 0;           // s

    void addSkills(std::string_view skills);     // "1,2,5"
    void addSkills(const List<int>& skills);
    void addSkillAI(std::string_view skillAI);   // "10:1001&1002,30:2001"
    void resetTime();                            // a new life
    void clearSkill() { dicSkills.clear(); }
    bool getHasSkill(int skillId) const { return dicSkills.has(skillId); }
    Ref<Object> getRuningSkill(int skillId) const;  // the object of its cast; none when it is idle
    bool isKillRuning(int skillId) const;        // a cast of that skill is under way
    bool isEnterCD(int skillId) const;           // idle, and its cooldown is over
    void killRuningSkill(int) {}                 // only the scheduler ends a cast
    MonsterFuHuoSkill* getFuHuoSkill() const;    // the revive skill that runs; null when none does
    bool getHasFuHuoSkill() const;               // it has one, running or not
    bool hasCompletedJieDuanHp(const monsterSkill& sk, int index) const;
    bool canFitJieDuanHp(const monsterSkill& sk);
    void leaveJieDuanHpBehind();                 // in a battle that goes on: the thresholds that its hit points have passed are used
    void removeAllSkill();                       // ends every cast
    void silence();                              // ends every cast but spare lives: those would all be there again afterwards
    void StopCurSkill();                         // the first that runs
    bool cast(int skillId);                      // at once, whatever its cooldown; false: it can't now
    void sendNetWorkSkill(int skillId, std::string_view targetUID, Vec2 targetPos);  // the room's master casts it

    // ---- For scripts: see Hold
    int hold();                                  // returns the number for letGo
    void letGo(int number);
    FIELDS(leftSkillPosObj, rightSkillPosObj)
    void made() override;
    void step() override;
    void hidden() override;

private:
    bool standsStill() const;
    void takeDueSkills();
    void attend(skillDo& skill, const monsterSkill& row);
    bool strikesUnseen() const;
    float cooldown(const monsterSkill& row) const;
    float haste() const { return 1 - CDTick / (CDTick + 100); }  // factor of all times
    void start(skillDo& skill, const monsterSkill& row);
    void end(skillDo& skill);

    int holder = 0, holds = 0;                   // the hold that counts, 0: none; and how many there were
};
