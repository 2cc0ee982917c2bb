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
//     {.xi = Of::Fire, .art = 41307, .then = [](Hit& hit) { hit.fire += hit.artValue(41307); }},
//
// Rules that can't count, because the hero isn't played or the weapon isn't worn, are left out once for many hits. So a
// hit costs what its own rules cost, and nothing allocates.
//
// Numbers are ids of the tables: skills in skillInfo, arts in zongmen_xinfa, weapons and their special effects in
// shenbing_skillInfo, buffs in skillbuff (BUFF.h tells what each does). Effects of equipment and attributes stand in Attributes.h.

class MeshText;
struct Hit;
struct Rule;
struct Striker;
using Rules = std::span<const Rule>;

// The rules of one kind of damage, in their order: chapter by chapter. For each skill or buff it keeps a list of those that
// can count, until the hero's equipment changes.
class Book {
public:
    explicit Book(std::span<const Rules> chapters) : chapters(chapters) {}
    const std::vector<const Rule*>& rulesFor(const Striker& by);

private:
    std::span<const Rules> chapters;
    std::vector<std::unique_ptr<std::vector<const Rule*>>> choices;    // those lists; none moves when a hit inside another adds one
    AttrTable places;                      // by skill and element: the number of its list in `choices`, from 1
    uint32_t made = 0;                     // version of the hero's equipment that the lists are for
    int used = 0;                          // lists that hold for it; the others wait to be filled anew
};

// Sets of elements. Skills without an element go by the rules of breath, too.
struct Of {
    enum : unsigned {
        None = 1u << XI::NONE, Sword = 1u << XI::JIAN, Water = 1u << XI::SHUI, Fire = 1u << XI::HUO, Wood = 1u << XI::MU,
        Thunder = 1u << XI::LEI, Breath = None | 1u << XI::QI, Any = ~0u, Element = Any & ~None
    };
};
// Sets of kinds of foes.
struct Against {
    enum : unsigned {
        Ordinary = 1u << Foe::Ordinary | 1u << Foe::Npc, Elite = 1u << Foe::Elite, Boss = 1u << Foe::Boss | 1u << Foe::NpcBoss,
        Big = Elite | Boss, All = ~0u, Npcs = 1u << Foe::Npc | 1u << Foe::NpcBoss, Monsters = All & ~Npcs, BigMonsters = Big & Monsters
    };
};

// Counts hits that are worked out inside others, which set them off. Only the outermost looks whether the hero's equipment has
// changed.
struct Nest {
    static inline int depth = 0;           // 1: a hit that stands alone
    Nest();
    ~Nest() { --depth; }
};

// The hero's side of a hit: what doesn't depend on whom it strikes. Values of what he doesn't wear are 0; most are percent.
struct Striker : Nest {
    FightCtrl& fight;
    charStatus& hero;
    BuffManager& heroBuffs;
    const skillConfig* skill;              // null: a buff hurts, or a weapon
    int id;                                // of the skill, or of the buff
    XI xi;                                 // its element

    Striker(const skillConfig* skill, int id, XI xi);
    int attr(int attribute) const { return hero.attrAddDic.get(attribute); }
    bool hasEffect(int effect) const { return hero.zhuangbeiBuff.has(effect); }    // of equipment
    int effectValue(int effect) const { return hero.zhuangbeiBuff.get(effect); }
    bool hasArt(int art) const { return ShenTongCtrl::hasEquipXinfa(art); }
    float artValue(int art) const { return ShenTongCtrl::getEquipXinFaAtton(art); }
    bool hasWeapon(int weapon) const { return shenBinCtrl::hasEquipShenBin(weapon); }
    float weaponValue(int weapon) const { return shenBinCtrl::effect1(weapon); }
    float jueValue(int jue) const;         // of a weapon's special effect; 0 while it doesn't run
    int own(int buff) const { return heroBuffs.getBuffNum(buff); }         // stacks on the hero
    float health() const { return hero.HP / float(hero.getMaxHp()); }      // 0 to 1
    int levelTens() const { return std::min(hero.lv / 10, 5); }            // full tens of his battle level, at most 5
    int minutes() const { return toInt(fight.flyTimes) / 60; }             // of the battle
    float doubling(int most) const;        // a factor: 1 in the first minute, then it doubles with each, up to `most`
    int shenShi() const;                   // divine sense
    const npcInfo* companion() const;      // the disciple at the hero's side; or null
};

// A hit on its way through the rules. They gather a bonus for each element and one factor; only the bonus of the hit's own
// element counts in the end. All is single precision until the damage is known.
struct Hit : Striker {
    Foe foe;
    BuffManager& foeBuffs;
    double brought = 0;                    // of a skill: the damage its bullet brought, which few rules look at; of a buff: its stacks
    bool critical = false;
    skillAtton extra;                      // extra element damage of its bullet
    float sword, water, fire, wood, thunder, qi;       // bonuses in percent; qi: of breath
    float factor = 1;
    float share = 0;                       // what its element adds in the end: 0.2 is a fifth
    double damage = 0;                     // 0 until bonus and factor are put together
    float more = 0;                        // percent that a critical hit adds, beside the usual 50
    bool over = false;                     // the foe is dead already: no rule follows
    const Rule* rule = nullptr;            // the one at work

    Hit(const Foe& foe, const skillConfig* skill, int id, XI xi);
    void follow(Book& book);               // applies its rules, one after the other
    float element() const;                 // bonus of its own element, percent
    double worth() const;                  // so far, to compare: for the breakdown

    int on(int buff) const { return foeBuffs.getBuffTypeNum() ? foeBuffs.getBuffNum(buff) : 0; }   // stacks on the foe
    bool boss() const { return foe.isBoss(); }
    monsterStatus& monster() const { return *foeBuffs.monsterSta; }        // only for rules against monsters: NPCs have none
    bool near(float radius) const;         // the hero is within so many units of the foe's box

    void become(double now);               // sets its damage; an NPC takes whole numbers
    void times(float k) { factor *= k; }
    void percent(float p) { factor *= 1 + p / 100; }
    void all(float p) { sword += p, water += p, fire += p, wood += p, thunder += p, qi += p; }
};

struct Rule {
    const char* name = nullptr;            // for the breakdown; without one it is called by what it needs

    // ---- What it needs of the hero's side. It is asked once for many hits: `when` may only ask for what `Equipment` in
    // monsterDamage.cpp notices when it changes.
    Gift gift = Gift::None;                // of the hero's constellation
    unsigned xi = Of::Any;                 // the hit's element is one of these
    int ids[3] = {};                       // the hit is by one of these skills, or of the buffs that hurt
    int weapon = 0, art = 0, effect = 0;   // worn: divine weapon, mind art, effect of equipment
    int jue = 0;                           // special effect of a weapon, under way
    int attribute = 0;                     // the hero has more than 0 of it
    bool (*when)(const Striker&) = nullptr;

    // ---- What it needs at the moment of the hit
    unsigned against = Against::All;
    int on = 0, stacks = 1;                // buff on the foe, so many stacks at least
    int own = 0;                           // buff on the hero
    float health = 0;                      // the hero has at least this share of his hit points: 0 to 1

    // ---- What it does
    float times = 1;                       // multiplies the factor; before `then`
    void (*then)(Hit&) = nullptr;
};

// In the order of their use: for skills, for talismans, for what a critical hit adds, for buffs that hurt. Those named "End"
// follow when the damage is known.
extern Book skillFirst, skillSecond, skillEnd, talisman, talismanEnd, criticalHit, buffDamage, buffEnd;

// The next larger number: for `health`, which otherwise also takes the share itself.
constexpr float moreThan(float share) { return std::bit_cast<float>(std::bit_cast<uint32_t>(share) + 1); }

// ---- What several rules do -----------------------------------------------------------------------------------------

inline bool reaches(int percent) { return percent >= Global::RDInt(0, 100); }   // a chance by equipment; sometimes even 0 will do
inline float buffPercent(int buff) { return float(SD::skillbuff_dic.at(buff).effectVal); }

// For `then`: by the value of what the rule itself names.
inline int given(const Hit& hit) { return gift(hit.rule->gift); }
inline void byGift(Hit& hit) { hit.times(float(given(hit))); }
inline void doublingToGift(Hit& hit) { hit.times(hit.doubling(given(hit))); }
inline void byAttribute(Hit& hit) { hit.percent(float(hit.attr(hit.rule->attribute))); }
inline void byWeapon(Hit& hit) { hit.percent(hit.weaponValue(hit.rule->weapon)); }
inline void byArt(Hit& hit) { hit.percent(hit.artValue(hit.rule->art)); }
template <float Hit::* element, int buff>                                       // more of an element for each stack on the foe
void perStack(Hit& hit) {
    if (const int stacks = hit.on(buff)) hit.*element += float(stacks) * buffPercent(buff);
}
template <float Hit::* element, int buff>                                       // the same for stacks on the hero
void perOwnStack(Hit& hit) {
    if (const int stacks = hit.own(buff)) hit.*element += float(stacks) * buffPercent(buff);
}
template <float Hit::* element>
void byJue(Hit& hit) { hit.*element += hit.jueValue(hit.rule->jue); }
inline void allByJue(Hit& hit) { hit.all(hit.jueValue(hit.rule->jue)); }

bool mayKillAtOnce(const Striker& by);                                          // a chance: HandleInstantKill draws
const npcInfo* giver(const BuffManager& buffs, int id);                         // the disciple who laid that buff; or null
void setOff(const Foe& foe, std::string_view effect);                           // a template that stands at the foe and strikes around
float towerFactor();                                                            // of the equipment tower's talents; 1 elsewhere
float guildShare(XI xi);                                                        // added to Hit::share by the guild's formation
double whole(double damage);                                                    // without its fraction; nothing passes 2^63

// ---- Numbers and bars over whom the hero hurts: monsterDamageNumbers.cpp -----------------------------------------------

void showBar(monsterStatus& monster, double left);                              // left: share of its hit points, 0 to 1
void showBuffDamage(monsterStatus& monster, int buff, double damage);           // a number at most each second, and a spark
void dressNumber(MeshText& text, double value, bool critical);                  // its digits and colours
void popNumber(Vec2 at, double damage, bool critical, float scale, float seconds);
bool popBuffNumber(Vec2 at, int buff, double damage, float scale, float seconds);  // with the buff's icon; false: not shown

// ---- All the rules at once ---------------------------------------------------------------------------------------------

// The damage of a hit by a skill of the hero; none when it finds the foe dead. `skill` is changed where equipment gives an
// element to skills without one.
std::optional<double> damageOfSkill(const Foe& foe, const skillConfig*& skill, double brought, bool critical, skillAtton extra);
double damageOfBuff(const Foe& foe, int buff, int stacks);                      // what so many stacks do once
enum class IceMist { Nothing, Shatters, Freezes };
IceMist iceMistOn(const Foe& foe, const npcSkill& skill);                       // what a companion's hit does to a foe in his ice mist

// ---- What hits and buffs go through: monsterDamageHP.cpp -------------------------------------------------------------

bool isLocked(const monsterStatus& monster, double damage);                     // a running skill locks its hit points and stores the damage
double moreBySeal(const monsterStatus& monster, double damage);                 // the damage, multiplied for a boss with affix 12
void tellBoss(monsterStatus& monster, double damage);                           // the screen's bar, if that monster is the stage's boss

// ---- The breakdown: which rules made a hit. A tool that asks for it sets `listener` while the hit is made ----------------

struct Breakdown {
    List<std::string> lines;               // of the rules that changed something: "x1.15 equipment 24"
    static inline Breakdown* listener = nullptr;

    static std::string nameOf(const Rule& rule);
    void note(const Rule& rule, double before, double after);      // what Hit::worth was before and after it
    void say(std::string_view what, double value);                 // a line of its own
};
