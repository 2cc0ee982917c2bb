#pragma once
#include "battle/hero/ShenBinSkill.h"
#include "battle/skills/IPlayerSkill.h"

// Bullets in a circle about the caster's middle, which goes with him and turns.
class CirclingBullets : public IPlayerSkill {
protected:
    void lay(int number, float distance, std::string_view bullet = {});  // units from the middle
    void turn(float degreesASecond);   // each step
    float quicker() const;             // factor, by the hero's bonuses on bullet speed
};

// Skill 8, a ring of talismans.
class SkillBaGua : public CirclingBullets {
public:
    // Degrees at which the last ring stopped, also one of a divine weapon: the next goes on there.
    static inline float& lastQuaternion = IShenBinSkill::lastQuaternion;

    void step() override { turn(160 * quicker()); }
    void hidden() override { lastQuaternion = object().angle(); }

protected:
    Task DeploySkill() override;
    void begin(int number, int energy);            // energy: what charStatus::maxFuNeng rises to; nothing fills that store yet
};
