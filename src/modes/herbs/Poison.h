#pragma once
#include "engine/data/FieldList.h"
#include "engine/draw/Drawable.h"
#include "engine/object/Task.h"

// None: no waves are set. Warn: one is announced. Life: it blows. Wait: it recedes. Idle: all are over, or a boss has yet to call them.
enum class PoisonState { None, Warn, Life, Wait, Idle };
enum class PoisonType { Weak, Strong };

// The waves of a set of poisons. In a template: warn/life/wait/random wait/loops.
struct PoisonWorkInfo {
    float WarnTime = 0, LifeTime = 0;  // s
    float WaitTime = 0, RandomWaitValue = 0;  // s between two waves; up to so much more
    int LoopNum = 0;                   // waves; -1: without end
    PoisonState FirstState = PoisonState::Warn;        // in which the set begins. No template sets another
};
bool parseValue(std::string_view text, PoisonWorkInfo& info);

// A zone of poison. A strong one blows from its object along the x axis; a weak one lies around it.
class Poison : public Component {
public:
    PoisonType poisonType = PoisonType::Strong;
    float Width = 30, MaxLength = 30, OffsetY = 0;  // units; a weak one is a circle, Width across
    float MoveSpeed = 12;                           // units a second
    float DamageBase = 35, DamageHpBase = 9;        // a second: points of the shield, then percent of the hit points
    FIELDS(poisonType, Width, MaxLength, OffsetY, MoveSpeed, DamageBase, DamageHpBase)

    // ---- A strong one
    void StartWarnWind();              // marks the ground, and tells the player
    void StopWarnWind();
    void CreatePoisonWind();           // begins to blow, from nothing
    void PoisonAddBox();               // blows on for a step
    void PoisonReduceBox(float reduceTime);  // recedes for a step, so fast that it is gone after that many s at the latest
    void PoisonReduceBoxAll() { nearEnd = farEnd = 0, StopWarnWind(); }

    void StartWeakPoison();            // harmful 3 s from now
    bool contains(Vec2 place) const;
    void step() override;
    void frame() override;
    void hidden() override { armed = false, countHero(false); }

private:
    bool isSheltered(Vec2 place) const;
    void countHero(bool inside);       // he knows how many poisons he stands in
    void cover(std::string_view sheet, float from, float to) const;

    float nearEnd = 0, farEnd = 0;     // a strong one lies between them: units from its object
    float harm = 0;                    // percent of the hit points, not dealt yet
    bool armed = false;                // a weak one is harmful
    bool hasHero = false;
};

// The waves of poison: a warning, the cloud grows, a pause in which it recedes.
class PoisonCycle {
public:
    using Poisons = List<Ref<Poison>>;
    PoisonState state = PoisonState::None;
    int loopNum = 0;                   // waves left; -1: without end
    std::function<void(float lifeTime)> dims;          // called as a wave begins to blow, for so many s
    std::function<void()> brightens;                   // called as a wave ends
    std::function<const Poisons*()> bossPoisons;       // null: there is no boss

    // At once, in place of those before. The time that a warning has run already counts for the new one.
    void SetCurrentPoisons(const Poisons& poisons, const PoisonWorkInfo& info);
    // On the way to a boss: the running wave ends, and no other blows before he calls. Only one more warning, of one of `poisons`,
    // may come.
    void SetCurrentPoisonsFromBoss(const Poisons& poisons) { currentPoisons = poisons, isToIdle = true; }
    void StartPoisonFromBoss(const PoisonWorkInfo& info) { handOver = info, isToIdle = true; }  // his call: waves of `bossPoisons`
    void CancelCurrentPoison() { isCancel = true; }    // in the next pause: what blows blows on till then
    void UpdatePoisons(float step);    // s

private:
    void enter(PoisonState next);      // with any of the poisons
    void endWarning();
    void endLife();
    void pause(float step);

    Poisons currentPoisons;
    Ref<Poison> currentPoison;
    PoisonWorkInfo work;
    std::optional<PoisonWorkInfo> handOver;            // the boss's call, until it is answered
    float warnTimer = 0, lifeTimer = 0, waitTimer = 0; // s
    float randomValue = 0;             // s by which this pause is longer
    bool isCancel = false;
    bool isToIdle = false;             // a boss takes over: what blows runs down to `Idle`, where his call begins new waves
};
