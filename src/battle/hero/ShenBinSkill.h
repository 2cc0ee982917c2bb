#pragma once
#include "config/Skills.h"

// What a divine weapon is let loose with. What a weapon doesn't say comes from its row.
struct ShenBinCast {
    const shenbing_skillInfo& row;
    int hate = 0;                        // damage of a hit
    int buttleNum = 0;                   // bullets
    int buttleSpeed = 0;                 // of circling swords: degrees a second; of the knives of 105: thousandths of a unit a second
    int buttleInterval = 0;              // ms
    int attrval = 0;                     // stacks of healing that weapon 111 gives
};

// The script on a divine weapon's skill object.
class IShenBinSkill {
public:
    virtual ~IShenBinSkill() = default;
    virtual void DeploySkill(const ShenBinCast& cast) = 0;
    virtual void endSkill(bool byHand) { (void)byHand; }  // byHand: before its time

    static inline float lastQuaternion = 0;  // degrees at which the last circling swords stopped: the next begin there
};
