/*
 * Adds up a fight's damage and casts by id in the tables of fightState, which reset replaces with
 * fresh ones. The three damage methods share addHate, and the one for skills also moves damage
 * between ids when skills fuse. Since new records are stamped with the battle's clock,
 * game.fightCtrl must exist before damage is added.
 */
#include "battle/hero/ZhuangBeiBuffInfo.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/FightState.h"
#include "config/Skills.h"

void ZhuangBeiBuffInfo::reset() { fightState = {}; }

// ---- Damage done -------------------------------------------------------------------------------------------------

static void addHate(Dict<int, hateRecode>& records, int id, double hate) {
    if (hateRecode* record = records.find(id)) record->AddHate(hate);
    else records.set(id, {hate, game.fightCtrl->flyTimes});
}

void ZhuangBeiBuffInfo::addBuffHateRecode(int buffid, double hate) { addHate(fightState.dicBuffHateRecode, buffid, hate); }
void ZhuangBeiBuffInfo::addWeaponHateRecode(int weapon, double hate) { addHate(fightState.dicWeaponHateRecode, weapon, hate); }

void ZhuangBeiBuffInfo::addSkillHateRecode(int skillid, double hate) {
    const skillConfig* cast = SD::skillInfo_Dic.find(skillid);
    const int id = cast && cast->ownhateID >= 1 ? cast->ownhateID : skillid;
    // This comes before the search for a source: it makes sure that a record under id exists,
    // which at(id) below relies on.
    addHate(fightState.dicSkillHateRecode, id, hate);
    // A fused skill takes over what the skill it came from has done.
    const skillConfig* row = SD::skillInfo_Dic.find(id);
    const hateRecode* source = row && row->fromid > 0 ? fightState.dicSkillHateRecode.find(row->fromid) : nullptr;
    // A row that names itself as its source would otherwise have its damage doubled and then
    // removed.
    if (!source || row->fromid == id) return;
    fightState.dicSkillHateRecode.at(id).AddHate(source->hate);
    fightState.dicSkillHateRecode.remove(row->fromid);
}

// ---- Casts in a minute -------------------------------------------------------------------------------------------

// The minute begins with its first cast. The count stays until a cast begins the next.
void ZhuangBeiBuffInfo::addShengTongSkillCountRecodePerMins(int skillid) {
    const float now = game.fightCtrl->flyTimes;
    shengTongRecode& casts = fightState.dicShengTongSkillCountRecodePreMins[skillid];
    // lastTick stays at the first cast: casts at 10, 40 and 69 s count 3, and one at 70 s starts
    // again with 1.
    if (casts.count > 0 && now - casts.lastTick < 60) ++casts.count;
    else casts = {1, now};
}

int ZhuangBeiBuffInfo::getShengTongSkillCountPerMins(int skillid) {
    const shengTongRecode* casts = fightState.dicShengTongSkillCountRecodePreMins.find(skillid);
    return casts ? casts->count : 0;
}
