#pragma once
#include "battle/flow/FightCtrl.h"
#include "config/Bosses.h"

class BuffManager;
class CharacterArmatureAnimtion;
class Collider;
class NpcStatus;
class monsterStatus;
struct skillConfig;

// Whom the hero's side strikes, a monster or a hostile NPC: what the rules that hold for both see of it. It lasts for
// one call.
struct Foe {
    enum Kind { Ordinary = 1, Elite, Boss, Npc, NpcBoss };     // the first three are a monster's type

    Object& object;
    BuffManager& buffs;
    Kind kind;
    double &HP, &MAXHP, &fangHuZhaoHP, &huDunHP;
    double& lastDaJiZhengDangCD;
    const bool& isBinDong;
    float hate, liveFlytimes;
    const Ref<CharacterArmatureAnimtion>& characteAnimation;
    const Ref<Collider>& boxcollider2D;
    const Ref<Object>& playerUnit;

    Foe(monsterStatus& monster);
    Foe(NpcStatus& npc);
    bool isNpc() const { return kind >= Npc; }
    bool isBoss() const { return kind == Boss || kind == NpcBoss; }

    // ---- Hits that do more than their damage: monsterDamageCritical.cpp
    double calDoubleDamage(double damage, const skillConfig* skill) const;     // of a critical hit
    void HandleInstantKill(const skillConfig* skill) const;                    // may take all its hit points
    void DaJiZhengDang(int hate) const;                                        // counter-strike

    // ---- From damage to hit points: monsterDamageHP.cpp
    double lessByAffix(double damage) const;
    bool passShields(double& damage) const;                                    // false: nothing is left of it
    void detonate(const skillConfig& skill) const;                             // what earlier hits have planted
    void throwBack(const skillConfig* skill) const;
    void tellBossBar(double damage) const;

    // ---- Its death: monsterDeath.cpp
    void spoilsOfBlow(const skillConfig* skill) const;                         // what the hero's arts and equipment make of it
    static void spoilsOfKill();                                                // what arts and equipment make of the number of kills
    static void strengthenElement();                                           // at every 2000th kill

    // ---- Powers of bosses: monsterControl.cpp
    void devour(float seconds, std::function<void()> swallowed) const;         // draws small monsters in; `swallowed` is called for each
    void swallow(int& devoured) const;                                         // counts one more; enough of them make a shield
    void addHuDun() const;
    bool staysCold() const;                                                    // the hero's spirit turns this freeze into lasting cold

private:
    template <class Unit> Foe(Unit& unit, Kind kind, float alive);
};

// Starts the powers that tick, of a boss that has just come.
template <class Unit>
void startAffixes(Unit& boss) {
    boss.cancelAll();
    struct Affix { int kind; const char* name; void (Unit::*act)(); bool everySecond; };
    for (const Affix& affix : {Affix{9, "devouredSmallMonster", &Unit::devouredSmallMonster, false},
                               Affix{10, "addReduceHateBuff", &Unit::addReduceHateBuff, true},
                               Affix{11, "addHuDun", &Unit::addHuDun, false}})
        if (const bossBuff* row = game.fightCtrl->getBossBuff(affix.kind))
            boss.repeat(affix.name, 0.5f, affix.everySecond ? 1 : float(row->valueX), [&boss, act = affix.act] { (boss.*act)(); });
}
