#pragma once
#include "battle/skills/fufaSkill.h"
#include "config/Skills.h"
#include "core/Targets.h"
#include "engine/object/Task.h"
#include "state/records/Shared.h"

class charStatus;
class simpleButtleControll;

// A script of the hero's side. It says what happens from the cast to its end, in that order; what it leaves behind is
// taken back for it: the bullets below its object, then the object.
//
//     // Bouncing darts: one at each enemy near, the rest anywhere.
//     class SkillFeiBiao : public IPlayerSkill {
//         Task DeploySkill() override {
//             const Targets near = enemiesWithin(6);
//             for (int i = 0; i < count(); ++i) {
//                 Object& dart = i < near.count() ? shootAt(*near[i]) : shoot(float(Global::RDInt(0, 360)));
//                 hits(dart).setIsReflex();
//                 hits(dart).setIsWindowReflex(true);
//             }
//             co_return;
//         }
//     };
//     static const Roster roster{{.ids = {16, 40907}, .script = script<SkillFeiBiao>}};
//
// One object serves many casts: set what a cast needs in DeploySkill, keep things as Ref across waits.
class IPlayerSkill : public Component {
public:
    static constexpr int rank = Rank::Skills;

    // Starts a cast. The hero casts, unless a unit of the treasure board does.
    void DeploySkill(const skillConfig& skconfig, const Shared<fufaSkill>& talisman = {}, const Ref<Object>& owner = {});
    virtual void endSkill() {}         // its time is up, or it is stopped: before its things are taken back

protected:
    virtual Task DeploySkill() = 0;

    // ---- The cast
    const skillConfig& row() const;
    charStatus& hero() const;          // whose values count; throws outside a battle
    Object& caster() const;            // the hero, or the unit of the treasure board
    // Bullets: the row's and the hero's. A script that adds up a number of its own leaves some bonuses out, and some shoot one even at 0.
    int count() const;
    Wait interval() const;             // the row's pause between two bullets, at least a step
    int level2() const;                // id of the second-stage perk that was chosen for this treasure; 0 without one
    fufaSkill& talisman() const { return *ownTalisman; }       // for skills of talismans alone

    // ---- Bullets of the row, ready to fly. Without a name they are those of the row's template. They hang below the
    // skill's object: what is set after that comes on top, such as hits(dart).buff.
    Object& shoot(float degrees = 0, std::string_view bullet = {});     // from the object's place, by its own heading
    Object& shootAt(const Object& target, std::string_view bullet = {});
    Object& shootTo(Vec2 direction, std::string_view bullet = {});
    Object& place(Vec2 at, std::string_view bullet = {});               // stands there by itself; who makes it gives it back
    static List<float> ring(int number);                                // angles all around: for (float angle : ring(8)) shoot(angle);
    // Angles about the heading, so many degrees wide in all. Of 360 the first and the last are the same way.
    static List<float> fan(int number, float width);
    std::string_view bulletName(int place = 0) const;                   // template of the row's bullet; some rows name several, a|b: 0 is a
    static simpleButtleControll& hits(Object& bullet);
    void burn(Object& bullet, int skillid) const;                       // its hits burn, if a perk gives that to the skill
    static void giveBack(const Ref<Object>& thing, float seconds = 0);  // to its pool, after so many seconds

    // ---- Aims
    Targets enemiesWithin(float radius) const;                          // of this object; nearest to the hero first, at most 15
    Object* nearest(float radius) const;                                // the enemy nearest to this object: its HitFxPos, if it has one
    Vec2 aim(float radius) const;                                       // the way to that one; without one, the way that the hero walks

    void follow(Vec2 lift = {}) { object().setPosition(caster().position() + lift); }  // call it in each step
    void replaces(int skillid) const;  // ends that skill for good: this one takes its place

private:
    Object& ready(Object* bullet) const;
    std::string_view nameOf(std::string_view bullet) const { return bullet.empty() ? bulletName() : bullet; }

    const skillConfig* ownRow = nullptr;
    Shared<fufaSkill> ownTalisman;
    Ref<Object> owner;
};

// A ring of bullets that turns the other way at each hit.
class TurningRing : public IPlayerSkill {
public:
    virtual void changeRot() = 0;      // one of them has hit somebody
};
