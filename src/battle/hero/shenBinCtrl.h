#pragma once
#include "engine/object/Ref.h"
#include "state/records/Battle.h"
#include "state/records/zhuangbeiLV.h"

struct shenbing_skillInfo;

// Divine weapons: what is worn, its values, and the skills they let loose. A weapon id (`sbid`) is the key of its skill row,
// the `value` of its item; an `onlyid` names one copy that the player owns. Slots count from 1; slot 1 holds the main weapon.
// Types: 1 main weapons attack, 2 "jue" weapons have a special effect that runs for some seconds each time the main weapon is
// let loose, 3 the others always work.
namespace shenBinCtrl {

constexpr float POWERNEED = 300000;           // energy that fills the button
constexpr float POWERGETPERMIAO = 3333.33f;   // gained each second
constexpr float SHENBINSKILL_CONTINUE = 5000; // unused
int jue(int id);                              // whole part of a special effect's value, by weapon id; 0 while it doesn't run

// ---- Worn in this fight, as it began; before a fight hasEquipShenBin, getEquipShenBinAtt and effect1 ask smallShenBin
bool hasEquipShenBin(int sbid);
const shenbinAttr* getEquipShenBinAtt(int sbid);  // null when it is not worn
float effect1(int sbid);                      // value of its first effect; 0 when it is not worn
Shared<shengbinLV> getEquipShenBinLv(int sbid);  // the copy; none when it is not worn
int getEquipJueNumber();                      // weapons with a special effect beside the main one
const shenbing_skillInfo& getEquipedMianSkillInfo();  // of the first one worn, which is the main weapon when there is one
float getMianContinueMiao();                  // s that the main weapon's skill lasts
float getMaxCD();                             // s from one use to the next
float getMaxPower();                          // energy that a use needs
bool countsBeside(int weapon, int jues);      // jues: jue weapons worn. 309 works with none, 310 with exactly one
float getShenBinHate(const shenbing_skillInfo& row, const Shared<shengbinLV>& lv = {});  // damage, a whole number; `lv` changes nothing

using Deployed = Dict<int, Ref<Object>>;      // skill objects by weapon
Deployed DeploySkills();                      // lets the main weapon and all special effects loose; it throws when nothing is worn
void unDeploySkills(std::optional<Deployed>& deployed, bool byHand);  // ends the main weapon's skill, if it is on; byHand: before its time
void DeployJueSkills();                       // starts the special effects alone
void checkJueEnd();                           // ends at most one special effect that is over; the HUD asks again every 0.6 s
void DeployJianMo();                          // the sword demon of weapon 109
inline void DeployShenTong110() {}            // unused

// ---- A weapon
Shared<shengbinLV> getShenBin(int onlyid);    // none when the player has no such copy
const shenbing_skillInfo& getShenBinInfo(const shengbinLV& lv);
shenbinAttr getShenBinAttr(const shenbing_skillInfo& row, int lv);  // the values of its effects at that level, from 1
std::string getShenBinAttrFormat(const shenbing_skillInfo& row, int place, int attr);  // an effect as text: place = level - 1, attr = 1 or 2
int getShenBinAttVal(const shengbinLV& lv, int attType);  // what it adds to that attribute, as it stands in the table; else 0

// ---- The slots, as they are saved now: game.strShenBinEquip. An empty text becomes six empty slots.
void getShenBingList(List<Shared<shengbinLV>>& list, Dict<int, shenbinAttr>& attrs);  // adds what is worn, and the values by weapon id
void getAttr(Dict<int, int>& buff, Dict<int, int>& fuzhu);  // adds the attributes that weapons of type 2 and of type 3 raise
Shared<shengbinLV> getEquipedShenBing(int index);  // by slot
int getOnlyIDEquiped(int index);              // by slot; 0 when it is empty
bool haveEquipShenBin(int sbid);
bool haveShenBinType(int type);
const shenbing_skillInfo* getFirstEquipShenBin();  // an attacking one, else one with a special effect
bool shenBinItem(int itemid);                 // unused: anything is worn, whatever the item
int costShenShi();                            // divine sense that the worn ones take
Shared<shengbinLV> getEquipSameShenBin(int itemid);  // the copy of this item that is worn; none without one
bool getHasEquipedInBeiBao(int sbid);         // worn beside the main weapon
void fitSlots();                              // some worn weapons bring slots of their own: adds or removes them
int getFreeSlot();                            // after fitSlots, from slot 2 on; -1 when all are taken
void equip(int onlyid, int index);            // these two write the slot alone: shengbinLV::index and saving are left to the caller
void unEquip(int onlyid, int index);

}  // namespace shenBinCtrl

// What is worn, for use outside a battle: as it was at the last initShenBingData.
namespace smallShenBin {
inline List<Shared<shengbinLV>> listShenBingLv;    // by slot, without the empty ones
inline Dict<int, shenbinAttr> dicShenBingAttr;     // by weapon id
void initShenBingData();
inline bool hasEquipShenBin(int sbid) { return dicShenBingAttr.has(sbid); }
inline const shenbinAttr* getEquipShenBinAtt(int sbid) { return dicShenBingAttr.find(sbid); }
}
