#pragma once
#include "battle/skills/skillDo.h"
#include "engine/object/Object.h"

class MonsterFuHuoSkill;
class NpcStatus;
struct npcSkill;

// The skills of an NPC, which fire by themselves. Five times a second a pass ends the casts whose time is up and casts what is
// ready. All rows are those of npcSkill.
class NpcSkillSystem : public Component {
public:
    static constexpr int rank = Rank::Schedulers;

    void addSkills(std::string_view skills);   // ids, joined by ","
    void addSkills(const List<int>& skills);
    void addSkill(int skillid);
    void addSkillAI(std::string_view timeline);  // unused; skills it gets later, by second of its clock: "second:id&id,second:id"
    void removeAllSkills();                    // takes back what they have made, without a call of endSkill

    bool hasSkill(int skillid) const { return dicSkills.has(skillid); }
    Ref<Object> getRuningSkill(int skillid) const;             // the object of its cast; none when it is idle
    bool isKillRuning(int skillid) const;      // a cast of that skill is under way
    bool isEnterCD(int skillid) const;         // idle, and its cooldown by the row alone is over
    void killRuningSkill(int) {}               // does nothing: a cast ends when its time is up
    MonsterFuHuoSkill* getFuHuoSkill() const;  // the revive skill that runs; null when none does

    float duration(const npcSkill& row) const; // of a cast, s, with traits and the hero's attributes
    float cooldown(const npcSkill& row) const; // s from one start to the next
    bool cast(int skillid);                    // at once, ready or not; false when it can't be cast

    void made() override;
    void step() override;

private:
    void takeTimeline();                       // adds skills whose second has come
    void endDue();
    void castReady();
    bool mayStart(const npcSkill& row) const;
    void end(skillDo& skill, bool inTime);     // inTime: its script's endSkill is called

    Ref<NpcStatus> thisNpcStatus;
    Dict<int, skillDo> dicSkills;              // by id; every pass takes them in this order
    Dict<int, std::string> AITickList;         // timeline that is still to come: ids joined by "&", by second
    List<int> justEnded;                       // ended in this pass; they start again in the next one at the earliest
    // Its clock, s: stands while the unit is frozen or the fight halted, and runs on from one use of the pooled unit to the next. So
    // a unit that is used again may cast at once.
    float flyTimes = 0;
    float lastCheck = 0;                       // its clock at the last pass
};
