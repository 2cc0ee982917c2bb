#pragma once
#include "engine/object/Ref.h"
#include "state/records/Battle.h"
#include "state/records/zhuangbeiLV.h"

struct shenbing_skillInfo;

// Divine weapons: what is worn, its values, and the skills they let loose. A weapon id is the key of its skill row, the
// `value` of its item. Slots count from 1; slot 1 holds the main weapon.
namespace shenBinCtrl {

constexpr float POWERNEED = 300000;           // energy that fills the button
constexpr float POWERGETPERMIAO = 3333.33f;   // gained each second
constexpr float SHENBINSKILL_CONTINUE = 5000; // unused
int jue(int id);                              // whole value of a special effect; 0 while it doesn't run

// ---- In this fight
bool hasEquipShenBin(int sbid);
const shenbinAttr* getEquipShenBinAtt(int sbid);  // null when it is not worn
float effect1(int sbid);                      // 0 when it is not worn
Shared<shengbinLV> getEquipShenBinLv(int sbid);
int getEquipJueNumber();                      // weapons with a special effect beside the main one
const shenbing_skillInfo& getEquipedMianSkillInfo();
float getMianContinueMiao();                  // s that its skill lasts
float getMaxCD();                             // s
float getMaxPower();                          // energy
bool countsBeside(int weapon, int jues);      // 309 and 310 count only beside none and one weapon with a special effect
float getShenBinHate(const shenbing_skillInfo& row, const Shared<shengbinLV>& lv = {});  // damage, a whole number

using Deployed = Dict<int, Ref<Object>>;      // skill objects by weapon
std::optional<Deployed> DeploySkills();       // none: nothing is worn at all
void unDeploySkills(std::optional<Deployed>& deployed, bool byHand);
void DeployJueSkills();
void checkJueEnd();                           // ends at most one special effect that is over
void DeployJianMo();                          // the sword demon of weapon 109
inline void DeployShenTong110() {}

// ---- A weapon
Shared<shengbinLV> getShenBin(int onlyid);    // none when the player has no such copy
const shenbing_skillInfo& getShenBinInfo(const shengbinLV& lv);
shenbinAttr getShenBinAttr(const shenbing_skillInfo& row, int lv);
std::string getShenBinAttrFormat(const shenbing_skillInfo& row, int place, int attr);  // place from 0; attr 1 or 2
int getShenBinAttVal(const shengbinLV& lv, int attType);  // as it stands in the table

// ---- The slots. An empty text becomes six empty slots.
void getShenBingList(List<Shared<shengbinLV>>& list, Dict<int, shenbinAttr>& attrs);  // adds to both
void getAttr(Dict<int, int>& buff, Dict<int, int>& fuzhu);
Shared<shengbinLV> getEquipedShenBing(int index);
int getOnlyIDEquiped(int index);
bool haveEquipShenBin(int sbid);
bool haveShenBinType(int type);
const shenbing_skillInfo* getFirstEquipShenBin();  // an attacking one, else one with a special effect
bool shenBinItem(int itemid);                 // anything is worn
int costShenShi();                            // divine sense that the worn ones take
Shared<shengbinLV> getEquipSameShenBin(int itemid);
bool getHasEquipedInBeiBao(int sbid);         // from slot 2 on
void fitSlots();                              // some worn weapons bring slots of their own
int getFreeSlot();                            // fits them first; -1 when all are taken
void equip(int onlyid, int index);            // neither saves
void unEquip(int onlyid, int index);

}  // namespace shenBinCtrl

// What is worn, for use outside a battle: as it was at the last initShenBingData.
namespace smallShenBin {
inline List<Shared<shengbinLV>> listShenBingLv;
inline Dict<int, shenbinAttr> dicShenBingAttr;
void initShenBingData();
inline bool hasEquipShenBin(int sbid) { return dicShenBingAttr.has(sbid); }
inline const shenbinAttr* getEquipShenBinAtt(int sbid) { return dicShenBingAttr.find(sbid); }
}
