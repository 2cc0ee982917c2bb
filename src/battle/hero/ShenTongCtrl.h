#pragma once
#include "battle/hero/AttrTable.h"
#include "battle/hero/Attributes.h"

class BuffManager;
class BulletMove;
class charStatus;
class Object;
class simpleButtleControll;
struct buff;
struct skillConfig;

// Formulas of divine abilities, mind arts and sword cultivation. They read the fight's hero as it is now.
namespace ShenTongCtrl {

void reset();                                 // at a fight's start: what was counted while the hero was set up is dropped

XI GetShenTongXi(const skillConfig* skcfg);    // element; none for no row
bool casts(int element);                       // he wears a divine ability of it, or begins each battle with one

// ---- Mind arts worn; on the board of natal treasures, those standing there
bool hasEquipXinfa(int id);
float getEquipXinFaAtton(int id);             // its value; 0 when it is not worn
int getEquipXinfaLv(int id);                  // 1 when the player wears it, whatever its level; else 0
int getEquipXinFaNumber(XI xi);               // how many of that element
int getEquipShenTongLv(int id);               // of a divine ability learnt

// ---- Skills
int getSpecSkillBallisticNum(int skillid);    // bullets that the board adds
int getShenBinAttonBulletNum(const skillConfig& skcfg);  // bullets added by weapons, constellation, attributes and board
int getShenTongCritical(const skillConfig* skcfg, Chance which = Chance::Now);  // percent; may pass 100
float getJianXiuAtton(charStatus& hero, const skillConfig* skcfg);  // more damage by sword qi, in percent; may use it up
inline int64_t getJianXiuSkillHate(int64_t, charStatus&, const skillConfig*) { return 1; }  // unused
// Size, pierce and speed of a bullet, in place of what BulletSetting gave it, by fewer bonuses. The last two are its scripts; null:
// that value stays.
void setBullet(charStatus& hero, const skillConfig& skcfg, Object& bullet, simpleButtleControll* bc, BulletMove* mv);
float getShengTongContinueAtton(int id);      // of a divine ability: lasts longer, percent
float getShenTongCDReduceAtton(int id);       // of a divine ability: less cooldown, points
float getBuffContinueSecond(int id, const buff& bf, const BuffManager* carrier);  // how long the buff `id` lasts

}  // namespace ShenTongCtrl
