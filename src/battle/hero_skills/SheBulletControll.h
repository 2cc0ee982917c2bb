#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Time.h"

// A sword that winds its way to a target, always heading a little beside it, with pauses. It vanishes there. How it flies
// stands in SkillZhuXianJian.cpp.
class SheBulletControll : public Component {
public:
    static constexpr int rank = Rank::Movers;

    void init(float angle, const Ref<Object>& _target);  // angle: degrees beside the straight way, give or take a few
    void hidden() override { target = nullptr; }
    void step() override;

private:
    Ref<Object> target;
    Vec2 destination;                  // where the target was lately
    float moveSpeed = 0;               // units a second
    float circleAngle = 0;             // degrees beside the way there
    float updateDestination = 0;       // s since the last look
};

// A formation that turns about its caster and sends out fans of such swords. The next cast turns on from where the last one ended.
template <class Skill>
class SwordFormation : public Skill {
public:
    Ref<Object> target;                // where the swords fly: a point ahead, from the template
    FIELDS(target)

private:
    static inline float lastQuaternion = 0;        // degrees

    virtual void sendFan() = 0;
    Task DeploySkill() override {
        this->object().setAngle(lastQuaternion);
        for (;;) {
            co_await seconds(0.1f);
            sendFan();
        }
    }
    void step() override {
        this->follow();
        const int faster = this->hero().getBallisticSpeed() + this->hero().getSkillBallisticSpeed(this->row().id);  // percent
        constexpr float kTurn = 40;    // degrees a second
        lastQuaternion = this->object().angle() + Time::kStep * kTurn * (1 + float(faster) / 100);
        this->object().setAngle(lastQuaternion);
    }
};
