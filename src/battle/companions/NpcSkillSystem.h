#pragma once
#include "battle/skills/skillDo.h"
#include "engine/object/Object.h"

class MonsterFuHuoSkill;
class NpcStatus;
struct npcSkill;

// The skills of an NPC. Five times a second of its own clock it ends those whose time is up and casts those that are ready.
class NpcSkillSystem : public Component {
public:
    static constexpr int rank = Rank::Schedulers;

    void addSkills(std::string_view skills);   // ids, joined by ","
    void addSkills(const List<int>& skills);
    void addSkill(int skillid);
    void addSkillAI(std::string_view timeline);                // "second:id&id,second:id": when each skill joins the table
    void removeAllSkills();                    // and takes back what they have made, without a call of endSkill

    bool hasSkill(int skillid) const { return dicSkills.has(skillid); }
    Ref<Object> getRuningSkill(int skillid) const;
    bool isKillRuning(int skillid) const;      // a cast of that skill is under way
    bool isEnterCD(int skillid) const;         // idle, and the row's own cooldown is over
    void killRuningSkill(int) {}               // a skill ends only by its time
    MonsterFuHuoSkill* getFuHuoSkill() const;  // the running skill that gives spare lives; or null

    float duration(const npcSkill& row) const; // s, with traits and the hero's attributes
    float cooldown(const npcSkill& row) const; // s from one start to the next
    bool cast(int skillid);                    // at once, ready or not; false when it has no script

    void made() override;
    void step() override;

private:
    void takeTimeline();
    void endDue();
    void castReady();
    bool mayStart(const npcSkill& row) const;
    void end(skillDo& skill, bool inTime);

    Ref<NpcStatus> thisNpcStatus;
    Dict<int, skillDo> dicSkills;              // in the order of every pass
    Dict<int, std::string> AITickList;         // by second
    List<int> justEnded;                       // skills that ended in this pass: none starts again before the next one
    float flyTimes = 0;                        // s; stands while the unit is frozen or the fight halted
    float lastCheck = 0;
};
