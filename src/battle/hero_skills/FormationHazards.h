#pragma once
#include "battle/skills/SkillObject_Base.h"
#include "engine/object/Event.h"

// Pieces of a hostile formation. No stage lays one yet.

// A turning sector that burns the hero, until its owner takes it back.
class SkillObject_Formation_Around : public SkillObject_Base {
public:
    float angle = 90;                  // degrees wide
    float rotateSpeed = 30;            // degrees a second
    float damage = 10;                 // percent of his hit points a second

    bool IsTargetInSector() const;
    FIELDS_AFTER(SkillObject_Base, angle, rotateSpeed, damage)
    void step() override;

private:
    float owed = 0;                    // less than a hit point
};

// A bobbing sign that tells when the hero touches it, and is gone.
class SkillObject_Formation_FireIce : public SkillObject_Base {
public:
    float amplitude = 0.5f;            // units
    float frequency = 2;               // s up and down
    Event<SkillObject_Formation_FireIce&> OnTouchPlayerEvent;

    FIELDS_AFTER(SkillObject_Base, amplitude, frequency)
    void touched(const Touch& touch) override;

private:
    void begin() override;
    void finish() override { OnTouchPlayerEvent.dropAll(); }
};

// A shard that wanders about. It tells its owner when it has hurt the hero or come near its target.
class SkillObject_Formation_Shard : public SkillObject_Base {
public:
    void SetupShard(int index, const Ref<Object>& target, std::function<void(int)> cb_destory);
    void step() override;
    void touched(const Touch& touch) override;

private:
    void begin() override;
    Task speedUp(float pause);
    static Vec2 GetNextPoint();
    void OnDeathHandle();

    float speed = 0;                   // units a second
    int index = 0;                     // in its formation
    Ref<Object> target;
    Vec2 nextMovePoint;
    std::function<void(int)> onDestory;
    Task moveTween;
};
