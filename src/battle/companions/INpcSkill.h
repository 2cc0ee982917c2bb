#pragma once
#include "battle/companions/NpcStatus.h"
#include "battle/skills/Roster.h"
#include "battle/skills/StrikeWindow.h"
#include "config/Skills.h"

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
// One object serves many casts: set what a cast needs in DeploySkill, keep things as Ref across waits. The object is made
// from the template `skillPre` of the row. It gets the script when it has none, and keeps it: skills with different
// scripts need different templates.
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

    // ---- Bullets. `bullet`: a template; empty: that of the row. They hang below the skill's object. An enemy's turn red by
    // themselves. A new one has neither speed nor damage until plain() or withTraits() gives it both.
    Object& make(float degrees = 0, std::string_view bullet = {});     // degrees from the heading of the skill's object
    Object& plain(Object& bullet) const;                               // speed and damage of the row
    Object& withTraits(Object& bullet) const;                          // the same, raised by the hero's level and the disciple's traits
    Object& shoot(float degrees = 0, std::string_view bullet = {}) { return withTraits(make(degrees, bullet)); }
    Object& shootTo(Vec2 direction, std::string_view bullet = {});
    Object& place(Vec2 at, std::string_view bullet = {}) const;        // hangs below nothing: its maker gives it back
    std::string_view bulletName(int place = 0) const;                  // 0, or 1 for the second of a row that names two: a|b
    static simpleButtleControll& hits(Object& bullet);                 // what it does to those it touches
    static void giveBack(const Ref<Object>& thing, float seconds = 0); // to its pool, after so many seconds
    static List<float> ring(int number);                               // degrees of so many bullets, all around
    static List<float> fan(int number, float width);                   // the same, spread over `width` degrees

    // ---- Aims
    // For a companion the enemies within so many units of the skill's object; for an enemy the hero, at any distance.
    Targets foesWithin(float radius) const;
    Vec2 aim(float radius) const;              // from the skill's object to the first of them; without one the way the hero walks
    void follow(Vec2 lift = {}) { object().setPosition(owner().position() + lift); }  // to be called each step

    // ---- The unit
    void face(Vec2 place) const;
    Wait play(std::string_view animation) const;               // once, and waits for its end
    void animate(std::string_view animation) const;            // again and again

private:
    const npcSkill* ownRow = nullptr;
    Ref<NpcStatus> npcstatus;
};

// What becomes of a companion's cast that is due while another skill holds it. Skips: it waits. Stops: so do all skills after it.
// An enemy that is held casts nothing.
enum class WhileHeld : uint8_t { Casts, Skips, Stops };

// Which script serves which skills of NPCs, and how their casts begin. Every file of scripts ends with its lines.
struct NpcRosterLine {
    List<int> ids;
    ClassInfo& (*script)() = nullptr;
    void (*act)(NpcStatus&) = nullptr; // in place of a script: all that the cast does; it has no object
    WhileHeld held = WhileHeld::Casts;
    float lift = 0;                    // of the skill's object, units over the unit's feet
};

class NpcRoster {
public:
    NpcRoster(std::initializer_list<NpcRosterLine> lines);
    static const NpcRosterLine* find(int skillid);             // null: no NPC can cast it
    static List<int> ids();                                    // of all skills that have a line
};
