#pragma once
#include "engine/data/FieldList.h"
#include "engine/draw/Drawable.h"
#include "engine/object/Task.h"

enum class PoisonState { None, Warn, Life, Wait, Idle };
enum class PoisonType { Weak, Strong };

// The times of a set of poisons, in s. In a template: warn/life/wait/random wait/loops.
struct PoisonWorkInfo {
    float WarnTime = 0, LifeTime = 0, WaitTime = 0, RandomWaitValue = 0;
    int LoopNum = 0;                   // -1: without end
    PoisonState FirstState = PoisonState::Warn;
};
bool parseValue(std::string_view text, PoisonWorkInfo& info);

// A zone of poison. A strong one blows from its object along the x axis; a weak one lies around it.
class Poison : public Component {
public:
    PoisonType poisonType = PoisonType::Strong;
    float Width = 30, MaxLength = 30, OffsetY = 0, MoveSpeed = 12;  // a weak one is Width across
    float DamageBase = 35, DamageHpBase = 9;                        // a second: points of the shield, then percent of the hit points
    FIELDS(poisonType, Width, MaxLength, OffsetY, MoveSpeed, DamageBase, DamageHpBase)

    void StartWarnWind();
    void StopWarnWind();
    void CreatePoisonWind();
    void PoisonAddBox();
    void PoisonReduceBox(float reduceTime);
    void PoisonReduceBoxAll() { nearEnd = farEnd = 0, StopWarnWind(); }
    void StartWeakPoison();
    bool contains(Vec2 place) const;
    void step() override;
    void frame() override;
    void hidden() override { armed = false, holdHero(false); }

private:
    bool shelters(Vec2 place) const;
    void holdHero(bool inside);
    void cover(std::string_view sheet, float from, float to) const;

    float nearEnd = 0, farEnd = 0;     // of a strong one, from its origin
    float harm = 0;                    // percent of the hit points that is due
    bool armed = false, hasHero = false;
};

// The waves of poison: a warning, the cloud grows, a pause in which it recedes.
class PoisonCycle {
public:
    using Poisons = List<Ref<Poison>>;
    PoisonState state = PoisonState::None;
    int loopNum = 0;                   // waves left
    std::function<void(float lifeTime)> dims;          // called as a wave begins
    std::function<void()> brightens;                   // called as a wave ends
    std::function<const Poisons*()> bossPoisons;       // null: there is no boss

    void SetCurrentPoisons(const Poisons& poisons, const PoisonWorkInfo& info);
    void SetCurrentPoisonsFromBoss(const Poisons& poisons) { currentPoisons = poisons, isToIdle = true; }
    void StartPoisonFromBoss(const PoisonWorkInfo& info) { handOver = info, isToIdle = true; }
    void CancelCurrentPoison() { isCancel = true; }    // honoured in the next pause
    void UpdatePoisons(float step);

private:
    void enter(PoisonState next);      // with a cloud drawn anew
    void endWarning();
    void endLife();
    void pause(float step);

    Poisons currentPoisons;
    Ref<Poison> currentPoison;
    PoisonWorkInfo work;
    std::optional<PoisonWorkInfo> handOver;            // the boss's, once what runs has run down
    float warnTimer = 0, lifeTimer = 0, waitTimer = 0, randomValue = 0;
    bool isCancel = false, isToIdle = false;
};
