#pragma once
#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/HeroSteps.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/ZhuangBeiBuffInfo.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/monsters/Foe.h"
#include "battle/monsters/monsterStatus.h"
#include "config/Bosses.h"
#include "config/Skills.h"
#include "config/Stages.h"
#include "core/pure/Global.h"
#include "state/Player.h"
#include <bit>
#include <span>

// What a hit does to a monster or a hostile NPC is worked out rule by rule, in an order that is part of the game. A rule
// is a row: what it needs, and what it does. A rule that is only for monsters, or only for NPCs, says so by `against`.
//
//     {.effect = 24, .times = 1.15f},
//     {.gift = Gift::DeepFrostFivefold, .on = BUFF::BINGSHUANG, .stacks = 500, .times = 5},
//     {.xi = Of::Fire, .art = 41307, .then = [](Hit& hit) { hit.fire += hit.techv(41307); }},
//
// Rules that can't count, because the hero isn't played or the weapon isn't worn, are left out once for many hits. So a
// hit costs what its own rules cost, and nothing allocates.

class MeshText;
struct Hit;
struct Rule;
struct Striker;
using Rules = std::span<const Rule>;

// The rules of one kind of damage, in their order. For each skill it knows those that can count.
class Book {
public:
    explicit Book(std::span<const Rules> chapters) : chapters(chapters) {}
    const std::vector<const Rule*>& rulesFor(const Striker& by);

private:
    std::span<const Rules> chapters;
    std::vector<std::unique_ptr<std::vector<const Rule*>>> choices;
    AttrTable places;                      // by skill and element: its choice, from 1
    uint32_t made = 0;                     // version of the hero's equipment that the choices are for
    int used = 0;
};

// Sets of elements, and of kinds of monsters.
struct Of {
    enum : unsigned {
        None = 1u << XI::NONE, Sword = 1u << XI::JIAN, Water = 1u << XI::SHUI, Fire = 1u << XI::HUO, Wood = 1u << XI::MU,
        Thunder = 1u << XI::LEI, Breath = None | 1u << XI::QI, Any = ~0u, Element = Any & ~None
    };
};
struct Against {
    enum : unsigned {
        Ordinary = 1u << Foe::Ordinary | 1u << Foe::Npc, Elite = 1u << Foe::Elite, Boss = 1u << Foe::Boss | 1u << Foe::NpcBoss,
        Big = Elite | Boss, All = ~0u, Npcs = 1u << Foe::Npc | 1u << Foe::NpcBoss, Monsters = All & ~Npcs, BigMonsters = Big & Monsters
    };
};

// Hits may set off others. What the hero wears is only looked at again for one that stands alone.
struct Nest {
    static inline int depth = 0;
    Nest();
    ~Nest() { --depth; }
};

// The hero's side of a hit: what doesn't depend on whom it strikes. The short names are those of the rules.
struct Striker : Nest {
    FightCtrl& fight;
    charStatus& hero;
    BuffManager& mine;                     // the hero's buffs
    const skillConfig* skill;              // none: a buff hurts
    int id;                                // of the skill, or of the buff
    XI xi;

    Striker(const skillConfig* skill, int id, XI xi);
    int attr(int attribute) const { return hero.attrAddDic.get(attribute); }
    bool equip(int effect) const { return hero.zhuangbeiBuff.has(effect); }
    int equipv(int effect) const { return hero.zhuangbeiBuff.get(effect); }
    bool tech(int art) const { return ShenTongCtrl::hasEquipXinfa(art); }
    float techv(int art) const { return ShenTongCtrl::getEquipXinFaAtton(art); }
    bool sb(int weapon) const { return shenBinCtrl::hasEquipShenBin(weapon); }
    float sbv(int weapon) const { return shenBinCtrl::effect1(weapon); }
    float juev(int weaponEffect) const;    // 0 when it does not run
    int own(int buff) const { return mine.getBuffNum(buff); }
    float health() const { return hero.HP / float(hero.getMaxHp()); }
    int tens() const { return std::min(hero.lv / 10, 5); }  // battle levels, by ten
    int minutes() const { return toInt(fight.flyTimes) / 60; }
    float doubling(int most) const;        // a factor that doubles with each minute of the battle
    int shenShi() const;                   // divine sense
    const npcInfo* companion() const;      // the disciple at the hero's side; or none
};

// A hit on its way through the rules. Bonuses are percent; all is single precision until the damage is known.
struct Hit : Striker {
    Foe foe;
    BuffManager& its;                      // the foe's buffs
    double brought = 0;                    // damage that came with it, or of a buff its stacks: only few rules look at it
    bool critical = false;
    skillAtton extra;
    float sword, water, fire, wood, thunder, qi;
    float factor = 1;
    float share = 0;                       // what its element adds in the end: 0.2 is a fifth
    double damage = 0;                     // once all that is put together
    float more = 0;                        // percent that a critical hit adds
    bool over = false;                     // no rule follows
    const Rule* rule = nullptr;            // the one at work

    Hit(const Foe& foe, const skillConfig* skill, int id, XI xi);
    void follow(Book& book);
    float element() const;                 // bonus of its own element
    double worth() const;                  // so far, for the breakdown

    int mon(int buff) const { return its.getBuffTypeNum() ? its.getBuffNum(buff) : 0; }
    bool boss() const { return foe.isBoss(); }
    monsterStatus& monster() const { return *its.monsterSta; }     // for rules against monsters
    bool near(float radius) const;         // the hero, to the monster's box

    void become(double now);               // its damage; an NPC takes whole numbers
    void times(float k) { factor *= k; }
    void percent(float p) { factor *= 1 + p / 100; }
    void all(float p) { sword += p, water += p, fire += p, wood += p, thunder += p, qi += p; }
};

struct Rule {
    const char* name = nullptr;            // for the breakdown; without one it is called by what it needs

    // ---- What it needs of the hero's side. Only what stays as it is for many hits may stand here.
    Gift gift = Gift::None;                // of the hero's constellation
    unsigned xi = Of::Any;
    int ids[3] = {};                       // one of these skills, or of the buffs that hurt
    int weapon = 0, art = 0, effect = 0;   // worn: divine weapon, mind art, effect of equipment
    int jue = 0;                           // special effect of a weapon, under way
    int attribute = 0;                     // above 0
    bool (*when)(const Striker&) = nullptr;

    // ---- And at that moment
    unsigned against = Against::All;
    int on = 0, stacks = 1;                // buff on the monster, so many at least
    int own = 0;                           // buff on the hero
    float health = 0;                      // share of the hero's hit points, at least

    // ---- What it does
    float times = 1;
    void (*then)(Hit&) = nullptr;
};

extern Book skillFirst, skillSecond, skillEnd, talisman, talismanEnd, criticalHit, buffDamage, buffEnd;

constexpr float over(float share) { return std::bit_cast<float>(std::bit_cast<uint32_t>(share) + 1); }  // next larger number: "more than"

// ---- What several rules do -----------------------------------------------------------------------------------------

inline bool reaches(int value) { return value >= Global::RDInt(0, 100); }       // of equipment: 0 may do
inline float val(int buff) { return float(SD::skillbuff_dic.at(buff).effectVal); }

inline int given(const Hit& hit) { return gift(hit.rule->gift); }
inline void byGift(Hit& hit) { hit.times(float(given(hit))); }
inline void doublingToGift(Hit& hit) { hit.times(hit.doubling(given(hit))); }
inline void byAttribute(Hit& hit) { hit.percent(float(hit.attr(hit.rule->attribute))); }
inline void byWeapon(Hit& hit) { hit.percent(hit.sbv(hit.rule->weapon)); }
inline void byArt(Hit& hit) { hit.percent(hit.techv(hit.rule->art)); }
template <float Hit::* element, int buff>                                       // for each stack on the monster
void perStack(Hit& hit) {
    if (const int stacks = hit.mon(buff)) hit.*element += float(stacks) * val(buff);
}
template <float Hit::* element, int buff>                                       // on the hero
void perOwnStack(Hit& hit) {
    if (const int stacks = hit.own(buff)) hit.*element += float(stacks) * val(buff);
}
template <float Hit::* element>
void byJue(Hit& hit) { hit.*element += hit.juev(hit.rule->jue); }
inline void allByJue(Hit& hit) { hit.all(hit.juev(hit.rule->jue)); }

bool mayKillAtOnce(const Striker& by);
const npcInfo* giver(const BuffManager& buffs, int id);                         // the disciple whose art a buff is; or none
void showBar(monsterStatus& monster, double left);                              // of elites and great bosses; 0 to 1
void showBuffDamage(monsterStatus& monster, int buff, double damage);           // a number each second, and a spark
void dressNumber(MeshText& text, double value, bool critical);                  // numbers over whom the hero hurts:
void popNumber(Vec2 at, double damage, bool critical, float scale, float seconds);
bool popBuffNumber(Vec2 at, int buff, double damage, float scale, float seconds);  // with its sign; false: not shown
void setOff(const Foe& foe, std::string_view effect);                           // an effect that stands there for a while
float towerFactor();                                                            // of the equipment tower's talents
float guildShare(XI xi);                                                        // of the guild's formation
double whole(double damage);                                                    // without its fraction; nothing passes 2^63

// ---- All the rules at once: the damage. None when a skill finds the foe dead. `skill` may come back with an element.

std::optional<double> damageOfSkill(const Foe& foe, const skillConfig*& skill, double brought, bool critical, skillAtton extra);
double damageOfBuff(const Foe& foe, int buff, int stacks);
enum class IceMist { Nothing, Shatters, Freezes };
IceMist iceMistOn(const Foe& foe, const npcSkill& skill);                       // what a companion's hit does under it

// ---- What hits and buffs go through: monsterDamageHP.cpp -------------------------------------------------------------

bool isLocked(const monsterStatus& monster, double damage);                     // a running skill locks its hit points, and stores the damage
double moreBySeal(const monsterStatus& monster, double damage);                 // the damage, multiplied for a boss with affix 12
void tellBoss(monsterStatus& monster, double damage);                           // the bar of the stage's boss

// ---- The breakdown: who wants one listens while the hit is made ------------------------------------------------------

struct Breakdown {
    List<std::string> lines;               // of the rules that changed something: "x1.15 equipment 24"
    static inline Breakdown* listener = nullptr;

    static std::string nameOf(const Rule& rule);
    void note(const Rule& rule, double before, double after);
    void say(std::string_view what, double value);
};
