#pragma once
#include "battle/hero/HeroScripts.h"
#include "battle/skills/HeroHit.h"
#include "core/Layers.h"
#include "engine/data/FieldList.h"

class BuffManager;

// An effect that stands about a point for a time, then goes back to the pool. What its maker doesn't set stands in its
// template.
//
//     SkillObject_Base::make("SkillObject_EyeWind", at).SetLifeTime(4).castBy(row).StartSkillEffect();
class SkillObject_Base : public Component, public StandingEffect {
public:
    float attackRadius = 0;            // units
    float attackScale = 0;             // percent by which that radius and its picture are larger
    float intervalTime = 0;            // s between two of its acts
    float lifeTime = 0;                // s
    std::string vfx_name;              // template of a second effect that some of them make
    int skill = 0;                     // skillInfo row of its damage, unless its maker gives one
    Ref<Object> animator;              // its picture

    static SkillObject_Base& make(std::string_view name, Vec2 at);
    SkillObject_Base& SetRadius(float radius) { return attackRadius = radius, *this; }
    SkillObject_Base& SetSkillRangeScale(float scale) { return attackScale = scale, *this; }
    SkillObject_Base& SetIntervalTime(float seconds) { return intervalTime = seconds, *this; }
    SkillObject_Base& SetLifeTime(float seconds) { return lifeTime = seconds, *this; }
    SkillObject_Base& SetVfxName(std::string_view name) { return vfx_name = name, *this; }
    SkillObject_Base& SetConfig(const skillConfig& row) { return skconfig = &row, *this; }
    SkillObject_Base& castBy(const skillConfig& row);  // takes that row, and the size that the hero gives its bullets
    float GetAttackRange() const { return attackRadius * wider(); }

    void StartSkillEffect() final;
    void FinishSkillEffect();

    FIELDS(attackRadius, intervalTime, lifeTime, vfx_name, skill, animator)
    void step() override;
    void hidden() override;

protected:
    virtual void begin() {}
    virtual void finish() {}           // its time is over
    virtual void undo(charStatus&) {}  // takes back what it lent the hero; called however it ends

    charStatus& hero() const { return *status; }
    const skillConfig& row() const;    // throws without one
    float wider() const { return 1 + attackScale / 100; }
    void ShowAnimator() { if (animator) animator->activate(true); }
    void HideAnimator() { if (animator) animator->activate(false); }
    void followHero();
    Object* makeVfx() const;           // the effect vfx_name, where this one stands

    template <class Visit> void FindEnemiesInRadius(Visit&& visit) const { eachWithin(object().position(), GetAttackRange(), On::Monster, visit); }
    void strike(Object& enemy, double damage = 0);     // a monster or a hostile NPC; few rules look at `damage`
    // Ordinary monsters within the radius. They come at that speed, units a second, when it is called in each step.
    void PullEnemies(float speed) const;
    static BuffManager* buffsOf(const Object& enemy);  // null: it is no unit

    Ref<charStatus> status;            // the hero, from its start to its end

private:
    const skillConfig* skconfig = nullptr;
    double StartTime = 0;              // engine time
};
