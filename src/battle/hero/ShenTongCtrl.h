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

inline AttrTable dicBuffContiueTime;          // by buff: seconds, fixed by the first that asks in a fight
inline double lastXinFa41101Tick = 0, lastXinFa41104Tick = 0;  // serverTime (ms) of their last sword qi
inline int LIUXUE_BUFF_TOTALNUM = 0;          // bleeding stacks on all units
inline int JIANQI_BUFF_GOT_TOTALNUM = 0;      // sword qi gained in this fight
inline int ZHUOSHAO_BUFF_TOTALNUM_ADD = 0;    // burns counted towards the next explosion
void reset();                                 // the five above, at a fight's start

XI GetShenTongXi(const skillConfig* skcfg);   // element; none for no row

// ---- Mind arts worn; on the board of natal treasures, those standing there
bool hasEquipXinfa(int id);
float getEquipXinFaAtton(int id);             // its value; 0 when it is not worn
int getEquipXinfaLv(int id);
int getEquipXinFaNumber(XI xi);
int getEquipShenTongLv(int id);               // of a divine ability learnt

// ---- Skills
int getSpecSkillBallisticNum(int skillid);    // bullets that the board adds
int getShenBinAttonBulletNum(const skillConfig& skcfg);
int getShenTongCritical(const skillConfig* skcfg);  // chance, percent; may pass 100
float getJianXiuAtton(charStatus& hero, const skillConfig* skcfg);  // damage by sword qi, which it may use up
inline int64_t getJianXiuSkillHate(int64_t, charStatus&, const skillConfig*) { return 1; }
void setBullet(charStatus& hero, const skillConfig& skcfg, Object& bullet, simpleButtleControll* bc, BulletMove* mv);
float getShengTongContinueAtton(int id);      // longer, percent
float getShenTongCDReduceAtton(int id);       // less cooldown, points
int getBuffContinueSecond(int id, const buff& bf, const BuffManager* carrier);

}  // namespace ShenTongCtrl
