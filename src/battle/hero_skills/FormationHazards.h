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

    bool IsTargetInSector() const;     // the hero, no farther than 100 units
    FIELDS_AFTER(SkillObject_Base, angle, rotateSpeed, damage)
    void step() override;

private:
    float owed = 0;                    // damage not done yet, as it is less than a hit point
};

// A sign that bobs up and down. When the hero or a friend of his touches it, it raises its event and ends.
class SkillObject_Formation_FireIce : public SkillObject_Base {
public:
    float amplitude = 0.5f;            // units that it rises
    float frequency = 2;               // s for once up and down
    Event<SkillObject_Formation_FireIce&> OnTouchPlayerEvent;

    FIELDS_AFTER(SkillObject_Base, amplitude, frequency)
    void touched(const Touch& touch) override;

private:
    void begin() override;
    void finish() override { OnTouchPlayerEvent.dropAll(); }
};

// A shard that wanders about. Its owner is told when it has done its work, and decides what becomes of it.
class SkillObject_Formation_Shard : public SkillObject_Base {
public:
    // cb_destory is called with `index`, once the shard has hurt the hero or come within 4 units of the target.
    void SetupShard(int index, const Ref<Object>& target, std::function<void(int)> cb_destory);
    void step() override;
    void touched(const Touch& touch) override;

private:
    void begin() override;
    Task speedUp(float pause);         // so many real seconds at the speed it has, then from 0 to 5 units a second within 2 s
    static Vec2 GetNextPoint();        // anywhere on the field
    void OnDeathHandle();              // tells the owner

    float speed = 0;                   // units a second
    int index = 0;                     // what its owner knows it by
    Ref<Object> target;
    Vec2 nextMovePoint;
    std::function<void(int)> onDestory;
    Task moveTween;                    // speedUp
};
