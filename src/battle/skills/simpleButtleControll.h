#pragma once
#include "battle/hero/BUFF.h"
#include "battle/skills/HeroHit.h"
#include "engine/contact/Collider.h"
#include "engine/data/FieldList.h"
#include "state/records/npcData.h"

class BuffManager;
class TurningRing;
struct monsterSkill;

// Turns a bullet's touch into a hit. BulletSetting fills it when the bullet is taken from the pool, then its skill adds
// what is special. A bullet that was taken anew begins as its template made it.
class simpleButtleControll : public Component {
public:
    std::string skillBulletLayer = "Player";   // side: "Player" hits enemies, "Enemy" the hero's side
    int throughNumbber = 0;            // hits until it is spent; 0 counts as 1. Nines, from 99 on, are meant as endless
    int64_t hate = 0;                  // damage; of hero bullets 1: the target works it out from the row
    int critical = 0;                  // percent, handed on to bullets that split off; its own hits go by getHeroCritical
    Ref<monsterStatus> monsterSta;     // who shot it
    Ref<NpcStatus> npcSta;             // or who of the NPCs

    // ---- Buffs for whom it hits
    int buff = BUFF::NONE, buff1 = BUFF::NONE;
    int64_t buffHate = 0, buffHate1 = 0;       // kept with the buffs; used by no rule
    Shared<npcInfo> buffFromFightNpc;  // the disciple whose skill gives them
    int addbuffLay = 0, addbuffLay1 = 0;       // stacks a hit; below 1: one
    List<int> listBuffRand;            // buffs from which one is drawn randBuffTimes times at each hit
    int randBuffTimes = 0;
    List<int> listBuffToAdd;           // one stack of each; JIANQI goes to the hero

    // ---- Listeners
    float lastCallBackTick = 0;        // engine time
    float callBackInterval = 0;        // s between two calls of callback; 0: every hit
    std::function<void()> callback;            // it has hit somebody
    std::function<void(simpleButtleControll&)> callback2;      // the same, with itself, at every hit
    std::function<void()> throughEndAC;        // it is spent

    // ---- What shot it: one of the rows
    const skillConfig* skillCfg = nullptr;
    const monsterSkill* monsterSkillCfg = nullptr;
    const npcSkill* npcSkillCfg = nullptr;
    const shenbing_skillInfo* shenBinSkillInfo = nullptr;
    skillAtton skAtton;                // extra element damage

    // ---- Special bullets
    bool isHero7SKill = false;         // each kill makes hero 7's skills stronger
    Ref<TurningRing> hero8Skill;       // hears of its hits
    Ref<TurningRing> shenbin40202;     // hears of them, too; and they do more to the frozen
    std::string hitName;               // effect on a monster that is hit
    int haveThroughNumber = 0;         // hits so far
    bool isJustBinDong = false;        // only freezes monsters, and isn't spent by that; NPCs it hits as usual
    float attonJustBingDongTimes = 0;  // s that it freezes longer than usual
    bool isReflex = false;             // bounces off what it hits
    bool isWindowReflex = false;       // and off the edges of the view
    bool windowReflexNeedRand = true;  // a little askew
    float flyTimes = 0, lastCheckReflexTickl = 0;      // s in which it could bounce off edges: now, and when it last looked
    std::string buttlePreTempParam;    // unused

    void setSkAtton(XI xi, float atton) { skAtton = {xi, atton}; }
    void setJustBinDong(float _attonJustBingDongTimes);        // s longer than usual
    void setIsReflex() { isReflex = true; }
    void setIsWindowReflex(bool needRand);     // true: a little askew; false: straight back
    // Ready for a new shot. Side, damage, pierce, numbers of stacks, owners, listeners and all rows but the weapon's stay.
    void clear();

    void dealNpcBeenDamage(NpcStatus& npc);    // hits that one
    int getHeroCritical(const monsterStatus& monster) const;   // chance, percent
    int getHeroCritical(const NpcStatus& npc) const;
    static int getSpecCritical(const skillConfig& skcfg);      // percent that the treasure board adds
    void windowReflexUpdate();         // a step's look whether it is at an edge of the view
    FIELDS(skillBulletLayer, throughNumbber, hate, hitName)
    void made() override;
    void shown() override;
    void hidden() override;
    void touched(const Touch& touch) override;

private:
    void beginAnew();
    bool hitEnemy(Object& enemy);      // false: it was spent
    template <class Unit> bool strike(Unit& unit);     // false: it was spent
    template <class Unit> skillAtton onFrozen(Unit& unit);     // the extra damage against a frozen one
    template <class Unit> void burstFrost(Unit& unit);
    template <class Unit> void giveBuffs(Unit& unit);
    void giveListed(BuffManager& buffs);
    template <class Listener, class... Told> void tell(Listener& listener, Told&... told);
    bool tellListeners();              // false: one of them has ended this shot, and the bullet flies anew for somebody else
    bool counted();                    // a hit; false: it was the last one
    void bounce(Vec2 across);          // off a surface that lies across that direction
    void hitHero(Object& player);
    void hitSummon(Object& summon);
    void spendOnHeroSide();

    struct Made {                      // as its template made it
        std::string side, hitName;
        int through = 0;
        int64_t hate = 0;
    };
    Made asMade;
    uint32_t use = ~0u;                // the number of its object's use to which this state belongs
};
