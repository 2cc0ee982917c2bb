#pragma once
#include "battle/skills/Roster.h"
#include "config/Skills.h"
#include "engine/object/Task.h"
#include "engine/object/Tween.h"

class CharacterArmatureAnimtion;
class charStatus;
class monsterSkillSystem;
class monsterStatus;
class simpleButtleControll;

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

// Nothing hits a monster, and its touch hurts nobody, as long as this lives.
class Untouchable {
public:
    explicit Untouchable(monsterStatus& unit);
    Untouchable(const Untouchable&) = delete;
    Untouchable& operator=(const Untouchable&) = delete;
    ~Untouchable();

private:
    Ref<monsterStatus> unit;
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
// A cast lasts as long as its row says (ContinueTime), also when DeploySkill is through; giving back object() ends it at once.
// A freeze doesn't end it: animations wait for the thaw, seconds go on. A blow that a frozen one can't strike asks isBinDong first.
// A script with FIELDS is also Registered by its name, so that the template of a skill may carry it and set them.
class MonsterSkill : public Component, public IMonsterSkill {
public:
    static constexpr int rank = Rank::Skills;
    static constexpr int kNeverSpent = 9999;                   // `through` of a bullet that no hit ends

    void DeploySkill(const monsterSkill& skconfig, Object& owner) final;
    void endSkill() final;
    void hidden() override { endSkill(); }

    static void strike(const Ref<Object>& mark);               // shows the blow on a red ground, which then goes by itself; hurts nobody
    static void giveBack(const Ref<Object>& thing, float seconds = 0);  // to its pool, after so long
    static Ref<Object> makeLoose(std::string_view thing, Vec2 at);     // not taken back when the cast ends
    static Object& show(std::string_view effect, Vec2 at, float seconds, float scale = 1);  // gone after so long
    static Object& attach(Object& thing, Object& parent, Vec2 offset = {});  // `thing` moves with `parent` from now on
    static void shake(float seconds);                          // the screen
    // Raises the zone's collider, so that it meets the hero's body when his feet stand on the zone. `middle`: the collider's offset
    // without that.
    static Object& onGround(Object& zone, Vec2 middle = {});

protected:
    virtual Task DeploySkill() = 0;
    virtual void ended() {}            // as the cast ends, before its things are taken back. Some scripts call it earlier, too

    // ---- The cast
    const monsterSkill& row() const { return *ownRow; }
    monsterStatus& unit() const;       // the monster that casts
    Object& owner() const;             // its object; object() is the skill's own
    static charStatus& hero();         // throws outside a battle
    static Vec2 heroPlace();
    static Vec2 heroWay();             // in which he walks, of length 1; zero while he stands
    Vec2 targetPlace() const;          // of what the monster goes for: the hero, or what he guards
    Vec2 toHero() const;               // from the owner, of length 1
    // Of a blow: `hate` of the skill's row and the monster's row. Bullets add unit().hate instead; some blows go by the first alone.
    int damage() const;

    // ---- The owner
    Hold holdOwner() const;                                 // see Hold
    void walkOn() const;                                    // the owner may walk, though held: only its other skills wait
    Wait play(std::string_view animation) const;            // once; waiting for it gives false when it was cut short
    void animate(std::string_view animation) const;         // as often as the animation itself says
    float length(std::string_view animation) const;         // s
    void face(Vec2 place) const;
    Wait playFor(std::string_view animation, float least) const;  // once; waits for its end, but for so many seconds at least
    Task windUp(std::string animation, float untilBlow);    // gets ready, then plays the animation so that its middle comes with the blow
    Task dash(Vec2 to, float seconds, Ease ease = Ease::Linear);  // ends with the cast, as a tween would not
    Task turnToHero(Ref<Object> pointer);                   // turns the pointer and the owner, until the pointer is given back

    // ---- What it makes, given back when the cast ends. `thing`, `mark` and `bullet` are names of templates
    Ref<Object> make(std::string_view thing, Vec2 at, float degrees = 0);
    Ref<Object> make(std::string_view thing) { return make(thing, owner().position()); }
    Ref<Object> warn(std::string_view mark, Vec2 at, float radius, float seconds);  // a red ground that fills up; seconds: until the blow
    Ref<Object> warn(Vec2 at, float radius, float seconds) { return warn("monsterDanger", at, radius, seconds); }
    Ref<Object> warnLane(std::string_view mark, Vec2 from, Vec2 direction, Vec2 size, float seconds);  // size: length, width
    // Both put a thing at the owner's feet; it points in that direction and moves with the owner.
    Ref<Object> hang(std::string_view thing, Vec2 direction = {1, 0}) { return hangOn(make(thing), direction); }
    Ref<Object> hangOn(const Ref<Object>& thing, Vec2 direction) const;
    void wrap(Object& bubble) const;   // lays a bubble that hangs on the owner, one unit wide, about his whole body
    // Unseen bullets that stand for so long and hurt whoever they touch.
    simpleButtleControll& blow(Vec2 at, float radius, float seconds);
    simpleButtleControll& blowLane(Vec2 from, Vec2 direction, Vec2 size, float seconds);
    Object& shoot(std::string_view bullet, Vec2 from, Vec2 direction, int through = 1);  // through: hits until it is spent; 0 counts as 1
    Object& shoot(std::string_view bullet, Vec2 direction) { return shoot(bullet, object().position(), direction); }
    void keep(const Ref<Object>& thing) { things.add(thing); }         // made elsewhere

    void hitHeroWithin(float radius) const { hitHeroWithin(radius, owner().position()); }
    void hitHeroWithin(float radius, Vec2 centre) const;

private:
    const monsterSkill* ownRow = nullptr;
    Ref<monsterStatus> ownUnit;
    List<Ref<Object>> things;          // to be given back when the cast ends
    bool casting = false;              // false once the cast has ended: a second end does nothing
};

// How long a blow of that radius has to warn, in s: the hero takes 0.5 s to notice, then walks out of its middle, with half his body
// (0.45 units), at his plain speed of 3 units a second.
constexpr float timeToLeave(float radius) { return 0.5f + (radius + 0.45f) / 3; }

// From the hero's feet to his body. A red mark is for his feet, so what strikes his body there is raised by as much.
Vec2 heroBody();

// Hits the hero if he is there. `from`: the monster that counts as the attacker.
void hitHeroAround(Vec2 centre, float radius, int damage, const Ref<Object>& from);

bool isHeroWithin(float radius, Vec2 centre);                          // his body, over ground that hurts
bool isHeroInBox(Vec2 centre, Vec2 size, float degrees = 0);           // the same for a box, turned by so much
bool isHeroInSector(Vec2 from, Vec2 direction, float radius, float degrees);  // his feet; degrees: the whole angle
void hurtHero(int64_t damage, const Ref<Object>& from);                // unless nothing touches him now
void pushHero(Vec2 by, Ease ease);     // takes half a second, in which the player can't steer him

// Which script serves which skills, and how their casts begin. Every file of scripts ends with its lines.
enum class CastPlace : uint8_t { AtOwner, Above, AtHero, OnOwner };    // Above: 1.5 units over the owner; OnOwner: moves with him
enum class Aim : uint8_t { None, Hero };                               // where the skill's object points
struct MonsterRosterLine {
    List<int> ids;                     // of skills
    ClassInfo& (*script)() = nullptr;  // script<Class>; a template that carries a script of its own keeps that
    CastPlace place = CastPlace::AtOwner;
    Aim aim = Aim::None;
    float aimLift = 0;                 // units over the hero's feet
    bool whileHeld = false;            // starts also when another skill holds the monster
};
// Some skills start only in a certain state of their monster; else they are tried again each second: StartGates.cpp.
bool mayStart(int skillid, monsterStatus& unit);

class MonsterRoster {
public:
    MonsterRoster(std::initializer_list<MonsterRosterLine> lines);
    static const MonsterRosterLine* find(int skillid);     // null: it has no script
    static List<int> ids();
};
