#pragma once
#include "battle/flow/FightCtrl.h"
#include "config/Bosses.h"

class BuffManager;
class CharacterArmatureAnimtion;
class Collider;
class NpcStatus;
class monsterStatus;
struct skillConfig;

// Whom the hero's side strikes, a monster or a hostile NPC: what the rules that hold for both see of it. Its references are the
// unit's own fields, so a Foe is made for one call and never kept.
struct Foe {
    enum Kind { Ordinary = 1, Elite, Boss, Npc, NpcBoss };     // the first three: monsterInfo::monsterType

    Object& object;
    BuffManager& buffs;
    Kind kind;
    double &HP, &MAXHP;
    double &fangHuZhaoHP, &huDunHP;        // shields, which take hits before HP does: by a boss skill, by an affix
    double& lastDaJiZhengDangCD;           // engine time: a hit on it set off a counter-strike
    const bool& isBinDong;                 // frozen
    float hate;                            // damage of its touch or its skills
    float liveFlytimes;                    // s that a monster has lived; 0 for NPCs
    const Ref<CharacterArmatureAnimtion>& characteAnimation;
    const Ref<Collider>& boxcollider2D;    // where it is hit
    const Ref<Object>& playerUnit;         // whom it goes for, mostly the hero

    Foe(monsterStatus& monster);
    Foe(NpcStatus& npc);
    bool isNpc() const { return kind >= Npc; }
    bool isBoss() const { return kind == Boss || kind == NpcBoss; }

    // ---- Hits that do more than their damage: monsterDamageCritical.cpp
    double calDoubleDamage(double damage, const skillConfig* skill) const;     // what that damage is as a critical hit
    void HandleInstantKill(const skillConfig* skill) const;                    // may take all its hit points
    void DaJiZhengDang(int hate) const;                                        // counter-strike: a blast there, by half of that damage

    // ---- From damage to hit points: monsterDamageHP.cpp
    double lessByAffix(double damage) const;                                   // what affix 7 leaves of it
    bool passShields(double& damage) const;                                    // lessens it by the shields; false: they took all
    void detonate(const skillConfig& skill) const;                             // buffs on it that the skill's element sets off
    void throwBack(const skillConfig* skill) const;                            // away from playerUnit
    void tellBossBar(double damage) const;                                     // the bar at the top of the screen; and counts the damage

    // ---- Its death, and what the hero's arts and equipment gain by it: monsterDeath.cpp
    void spoilsOfBlow(const skillConfig* skill) const;                         // by its buffs and the skill that killed it
    static void spoilsOfKill();                                                // by each kill, and by the number of kills
    static void strengthenElement();                                           // at every 2000th kill

    // ---- Affixes of bosses, and freezing: monsterControl.cpp
    void devour(float seconds, std::function<void()> swallowed) const;         // draws small monsters in; then `swallowed` for each
    void swallow(int& devoured) const;                                         // counts one more; enough of them make a shield
    void addHuDun() const;                                                     // more huDunHP
    bool staysCold() const;                                                    // the hero's spirit turns this freeze into BINGLENGCIGU

private:
    template <class Unit> Foe(Unit& unit, Kind kind, float liveFlytimes);
};

// Starts the affixes that act again and again, for a boss that has just come: each second, or every valueX seconds.
template <class Unit>
void startAffixes(Unit& boss) {
    boss.cancelAll();                      // a second call begins anew
    struct Affix { int kind; const char* name; void (Unit::*act)(); bool everySecond; };
    for (const Affix& affix : {Affix{9, "devouredSmallMonster", &Unit::devouredSmallMonster, false},
                               Affix{10, "addReduceHateBuff", &Unit::addReduceHateBuff, true},
                               Affix{11, "addHuDun", &Unit::addHuDun, false}})
        if (const bossBuff* row = game.fightCtrl->getBossBuff(affix.kind))
            boss.repeat(affix.name, 0.5f, affix.everySecond ? 1 : float(row->valueX), [&boss, act = affix.act] { (boss.*act)(); });
}
