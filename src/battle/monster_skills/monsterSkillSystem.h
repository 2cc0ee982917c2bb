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
    Dict<int, skillDo> dicSkills;                // its skills by id, in the order they were added
    std::string strskills;                       // the last text given to addSkills; no rule reads it
    Ref<Object> leftSkillPosObj, rightSkillPosObj;  // anchors of effects: the one on the side that it faces counts
    bool blockOtherSkilling = false;             // unused
    Dict<int, int> listSkillJieDuanHPCompleted;  // by skill: how many of its row's JieDuanHPs are used
    float CDTick = 1;                            // haste: 100 of it halves cooldowns and casts; not 0 at first
    Dict<int, std::string> AITickList;           // timeline: by second of its clock, the ids of skills to add, joined by "&"
    float flyTimes = 0;                          // its clock, s
    float lastCheck = 0;                         // the clock when it last looked at its skills

    void addSkills(std::string_view skills);     // ids: "1,2,5"
    void addSkills(const List<int>& skills);
    void addSkillAI(std::string_view skillAI);   // adds to the timeline: "10:1001&1002,30:2001"
    void resetTime();                            // a new life: ends all casts, forgets skills and times
    void clearSkill() { dicSkills.clear(); }     // forgets all, without ending anything
    bool getHasSkill(int skillId) const { return dicSkills.has(skillId); }
    Ref<Object> getRuningSkill(int skillId) const;  // the object of its cast; none when it is idle
    bool isKillRuning(int skillId) const;        // a cast of that skill is under way
    bool isEnterCD(int skillId) const;           // idle, and its cooldown by the row alone is over
    void killRuningSkill(int) {}                 // does nothing: only the scheduler ends a cast
    MonsterFuHuoSkill* getFuHuoSkill() const;    // the revive skill that runs; null when none does
    bool getHasFuHuoSkill() const;               // it has one, running or not
    bool hasCompletedJieDuanHp(const monsterSkill& sk, int index) const;  // that entry of JieDuanHPs, from 0, is used
    bool canFitJieDuanHp(const monsterSkill& sk);  // no skill holds the monster and its hit points allow this one: uses an entry
    void leaveJieDuanHpBehind();                 // for a monster from a saved battle: uses all entries above its hit points
    void removeAllSkill();                       // ends every cast
    void silence();                              // the same but for revive skills: a new cast would give back spent lives
    void StopCurSkill();                         // ends the first cast that runs
    bool cast(int skillId);                      // at once, whatever its cooldown; false: it can't now
    void sendNetWorkSkill(int skillId, std::string_view targetUID, Vec2 targetPos);  // as the room's owner told; targetPos: unused

    // ---- For scripts: see Hold
    int hold();                                  // returns the number for letGo
    void letGo(int number);                      // an older number than the latest does nothing
    FIELDS(leftSkillPosObj, rightSkillPosObj)
    void made() override;
    void step() override;
    void hidden() override;

private:
    bool standsStill() const;                    // its clock does
    void takeDueSkills();                        // from the timeline
    void attend(skillDo& skill, const monsterSkill& row);  // ends or starts it, when it is time
    bool strikesUnseen() const;                  // a cast now would come from out of view
    float cooldown(const monsterSkill& row) const;  // s
    float timeFactor() const { return 1 - CDTick / (CDTick + 100); }  // of cooldowns and casts
    void start(skillDo& skill, const monsterSkill& row);
    void end(skillDo& skill);

    int holder = 0;                              // number of the latest hold while it lasts; 0: none
    int holds = 0;                               // holds so far
};
