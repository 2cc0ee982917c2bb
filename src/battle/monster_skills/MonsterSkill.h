#pragma once
#include "battle/skills/Roster.h"
#include "config/Skills.h"
#include "engine/object/Task.h"

class CharacterArmatureAnimtion;
class charStatus;
class monsterSkillSystem;
class monsterStatus;

// What the scheduler starts and ends, on the skill's own object. The end may come twice.
class IMonsterSkill {
public:
    virtual ~IMonsterSkill() = default;
    virtual void DeploySkill(const monsterSkill& skconfig, Object& owner) = 0;
    virtual void endSkill() = 0;
};

// Holds a monster while a skill works: it stands, its other skills wait, nothing else animates it. Only the latest hold
// counts, so an older cast that ends lets go of nothing.
class Hold {
public:
    explicit Hold(monsterSkillSystem& skills);
    Hold(const Hold&) = delete;
    Hold& operator=(const Hold&) = delete;
    ~Hold();

private:
    Ref<monsterSkillSystem> skills;
    int number;
};

// A script of a monster. It says what happens from the cast to its end, in that order; what it leaves behind is taken
// back for it, however the cast ends.
//
//     // Demon's blast: a warning mark, a burst around the owner, eight shots outwards.
//     class monsterSkill_kuangmo_Boom : public MonsterSkill {
//         Task DeploySkill() override {
//             const Hold hold = holdOwner();
//             const Ref<Object> mark = warn("bullet_monster_1011", owner().position(), boomRadius, length("s1_1"));
//             co_await play("s1_1");
//             strike(mark);
//             hitHeroWithin(boomRadius);
//             for (Vec2 direction : eightDirections) shoot(row().buttlePre, direction);
//             co_await play("s1_2");
//         }
//     };
//     static const MonsterRoster roster{{.ids = {1036}, .script = script<monsterSkill_kuangmo_Boom>}};
//
// One object serves many casts: set what a cast needs in DeploySkill, keep things as Ref across waits.
class MonsterSkill : public Component, public IMonsterSkill {
public:
    static constexpr int rank = Rank::Skills;

    void DeploySkill(const monsterSkill& skconfig, Object& owner) final;
    void endSkill() final;
    void hidden() override { endSkill(); }

    static void strike(const Ref<Object>& mark);               // the blow of a red ground; it goes by itself
    static void giveBack(const Ref<Object>& thing, float seconds = 0);

protected:
    virtual Task DeploySkill() = 0;
    virtual void ended() {}            // once a cast, before its things are taken back

    // ---- The cast
    const monsterSkill& row() const { return *ownRow; }
    monsterStatus& unit() const;
    Object& owner() const;
    static charStatus& hero();         // throws outside a battle
    static Vec2 heroPlace();
    Vec2 targetPlace() const;          // of what the monster goes for: the hero, or what he guards
    int damage() const;                // of its blows: the row's and its kind's. Armed bullets have the unit's own instead

    // ---- The owner
    Hold holdOwner() const;
    Wait play(std::string_view animation) const;            // once; false: cut short
    void animate(std::string_view animation) const;         // as often as the animation itself says
    float length(std::string_view animation) const;         // s
    void face(Vec2 place) const;

    // ---- What it makes, given back when the cast ends
    Ref<Object> make(std::string_view thing, Vec2 at, float degrees = 0);
    Ref<Object> make(std::string_view thing) { return make(thing, owner().position()); }
    Ref<Object> warn(std::string_view mark, Vec2 at, float radius, float seconds);  // a red ground that fills up until the blow
    Object& shoot(std::string_view bullet, Vec2 from, Vec2 direction, int through = 1);
    Object& shoot(std::string_view bullet, Vec2 direction) { return shoot(bullet, object().position(), direction); }
    void keep(const Ref<Object>& thing) { things.add(thing); }         // made elsewhere

    void hitHeroWithin(float radius) const { hitHeroWithin(radius, owner().position()); }
    void hitHeroWithin(float radius, Vec2 centre) const;

private:
    const monsterSkill* ownRow = nullptr;
    Ref<monsterStatus> ownUnit;
    List<Ref<Object>> things;
    bool casting = false;
};

// Hits the hero once for each of his colliders there, on a monster's account.
void hitHeroAround(Vec2 centre, float radius, int damage, const Ref<Object>& from);

// Which script serves which skills, and how their casts begin. Every file of scripts ends with its lines.
enum class CastPlace : uint8_t { AtOwner, Above, AtHero, OnOwner };    // above: 1.5 units; on: it hangs on him
enum class Aim : uint8_t { None, Hero };                               // where the object's right side points
struct MonsterRosterLine {
    List<int> ids;
    ClassInfo& (*script)() = nullptr;
    CastPlace place = CastPlace::AtOwner;
    Aim aim = Aim::None;
    float aimLift = 0;                 // units over the hero's feet
    bool whileHeld = false;            // starts also when another skill holds the monster
};
class MonsterRoster {
public:
    MonsterRoster(std::initializer_list<MonsterRosterLine> lines);
    static const MonsterRosterLine* find(int skillid);     // null: not written yet
    static List<int> ids();
};
