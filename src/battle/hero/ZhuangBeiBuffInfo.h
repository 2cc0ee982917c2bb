#pragma once
#include "battle/hero/FightState.h"

// What a fight's state keeps of damage (`hate`) and casts.
struct ZhuangBeiBuffInfo {
    static void reset();                      // at a fight's start
    static float getFuHuoCD(int number) { return float(number) * 300; }  // s until hero 18 may revive again, after so many revivals

    static inline bool isAllHate = true;                // the list shows totals, not damage a second

    static void addSkillHateRecode(int skillid, double hate);  // under the id that the skill's row names
    static void addBuffHateRecode(int buffid, double hate);
    static void addWeaponHateRecode(int weapon, double hate);
    static void addShengTongSkillCountRecodePerMins(int skillid);
    static int getShengTongSkillCountPerMins(int skillid);
};
