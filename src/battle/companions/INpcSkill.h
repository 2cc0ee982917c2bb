#pragma once
#include "battle/companions/NpcStatus.h"
#include "battle/skills/Roster.h"
#include "battle/skills/StrikeWindow.h"
#include "config/Skills.h"

class simpleButtleControll;

// A script of an NPC, companion or enemy. It says what happens from the cast to its end; what it leaves behind is taken
// back for it: the bullets below its object, then the object.
//
//     // Darts: one at each enemy near.
//     class SkillDartsNpc : public INpcSkill {
//         Task DeploySkill() override {
//             for (const Ref<Object>& foe : foesWithin(6)) {
//                 shootTo(foe->position() - object().position());
//                 co_await interval();
//             }
//         }
//     };
//     static const NpcRoster roster{{.ids = {10101}, .script = script<SkillDartsNpc>}};
//
// One object serves many casts: set what a cast needs in DeploySkill, keep things as Ref across waits. The script is
// added to the row's `skillPre` when that has none, so skills with different scripts have templates of their own.
class INpcSkill : public Component {
public:
    static constexpr int rank = Rank::Skills;

    void DeploySkill(const npcSkill& skconfig, NpcStatus& npc);
    virtual void endSkill() {}         // the cast's time is up; not called when the unit dies or leaves

protected:
    virtual Task DeploySkill() = 0;

    // ---- The cast
    const npcSkill& row() const { return *ownRow; }
    NpcStatus& unit() const { return *npcstatus; }
    Object& owner() const { return npcstatus->object(); }
    bool hasUnit() const { return npcstatus.sameUse(); }       // false when the unit has left the field or the scene ends
    bool isPet() const { return npcstatus->isPet(); }          // on the hero's side
    static charStatus& hero();                                 // throws outside a battle
    int count() const;                                         // bullets: the row's and a disciple's own
    Wait interval() const;                                     // the row's pause between two bullets, at least a step

    // ---- Bullets; without a name those of the row. They hang below the skill's object. An enemy's turn red by themselves.
    Object& make(float degrees = 0, std::string_view bullet = {});     // by the object's heading; not ready yet
    Object& plain(Object& bullet) const;                               // readies it by the row alone
    Object& withTraits(Object& bullet) const;                          // readies it by the row, the hero's level and the disciple's traits
    Object& shoot(float degrees = 0, std::string_view bullet = {}) { return withTraits(make(degrees, bullet)); }
    Object& shootTo(Vec2 direction, std::string_view bullet = {});
    Object& place(Vec2 at, std::string_view bullet = {}) const;        // stands by itself, not ready; who makes it gives it back
    std::string_view bulletName(int place = 0) const;                  // some rows name two: a|b
    static simpleButtleControll& hits(Object& bullet);
    static void giveBack(const Ref<Object>& thing, float seconds = 0);
    static List<float> ring(int number);
    static List<float> fan(int number, float width);

    // ---- Aims
    Targets foesWithin(float radius) const;    // of a companion the enemies that near to the skill; of an enemy the hero, however far
    Vec2 aim(float radius) const;              // towards the first of them, else where the hero walks
    void follow(Vec2 lift = {}) { object().setPosition(owner().position() + lift); }  // each step

    // ---- The unit
    void face(Vec2 place) const;
    Wait play(std::string_view animation) const;               // once
    void animate(std::string_view animation) const;            // again and again

private:
    const npcSkill* ownRow = nullptr;
    Ref<NpcStatus> npcstatus;
};

// Which script serves which skills of NPCs, and how their casts begin. Every file of scripts ends with its lines.
enum class WhileHeld : uint8_t { Casts, Skips, Stops };        // when a skill holds the unit; Stops: later skills wait too
struct NpcRosterLine {
    List<int> ids;
    ClassInfo& (*script)() = nullptr;
    void (*act)(NpcStatus&) = nullptr; // in place of a script: the cast has no object
    WhileHeld held = WhileHeld::Casts;
    float lift = 0;                    // units over the unit's feet
};

class NpcRoster {
public:
    NpcRoster(std::initializer_list<NpcRosterLine> lines);
    static const NpcRosterLine* find(int skillid);             // null: it never casts
    static List<int> ids();
};
