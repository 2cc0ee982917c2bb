#pragma once
#include "state/GameRuning.h"

// What is asked of the player everywhere.

// ---- Heroes and skills
bool isHerounLock(const GameRuning& game, int id);     // unlocked; hero 1 always is
void addUnLockHero(GameRuning& game, int id);          // neither of these two saves
void addUnLockSkill(GameRuning& game, int id);
bool isSkillunLock(const GameRuning& game, int id);    // unlocked, or a divine ability
bool getIsUnLockHeroMingZuo(const GameRuning& game, int heroid, int LV);  // has a constellation level of at least LV
int getMingZuoLv(const GameRuning& game, int heroid);  // constellation level of the hero played; 0 for all others
int getUnlockAllHeroMingZuoNumber(const GameRuning& game);  // sum of all heroes unlocked, at least 1 each

// ---- What makes the hero strong
int getGongFaValue(const GameRuning& game, int id);    // value of a star; 0 when it is not owned
int getShenShi(const GameRuning& game, int withoutXinFa = 0);  // divine sense; `withoutXinFa`: as if this mind art were taken off
bool hasEquipXinfa(const GameRuning& game, int id);    // the mind art is worn
float getEquipXinFaAtton(const GameRuning& game, int id);  // value of a mind art at its level; 0 when it is not worn
bool getHasEquipedInBeiBao(const GameRuning& game, int id);  // the divine weapon, by weapon id, is worn beside the main one
int GetNpcAttrValue(const npcInfo& npc, int attType);  // what a disciple's experiences and fate changes add to an attribute
double getShenTongEffect(const npcInfo& npc, int id, int index);  // value `index`, from 0, of an art; 0 if unknown to her

// Highest level ever reached: a pill can take the player back.
inline int farthestRealm(const GameRuning& game) { return std::max(game.lv, game.danyaoSys.dissolvedFrom); }

// ---- Pets
int getPetLv(const GameRuning& game);                  // of the pet that fights; 0 without one
// These tell whether the pet that fights is one of them.
inline bool isPet(const GameRuning& game, std::initializer_list<int> ids) {
    return std::find(ids.begin(), ids.end(), game.petData.index) != ids.end();
}
inline bool isYuTuPet(const GameRuning& game) { return isPet(game, {1}); }       // jade rabbit
inline bool isLongPet(const GameRuning& game) { return isPet(game, {2}); }       // dragon
inline bool isLiFuPet(const GameRuning& game) { return isPet(game, {4}); }
inline bool isMiNaiPet(const GameRuning& game) { return isPet(game, {6, 7, 15}); }  // 弥奈, 快乐宝宝, 幽澜
inline bool isXingQingPet(const GameRuning& game) { return isPet(game, {8}); }
inline bool isMoXiePet(const GameRuning& game) { return isPet(game, {9}); }
inline bool isRanZhiPet(const GameRuning& game) { return isPet(game, {10}); }
inline bool isBeiNiPet(const GameRuning& game) { return isPet(game, {11, 12, 13, 20}); }  // 贝妮, 绯炎, 赤霄, 金麟
inline bool isZhaoZhao(const GameRuning& game) { return isPet(game, {14, 16}); }  // either 昭昭
inline bool isZhaoZhao2(const GameRuning& game) { return isPet(game, {16}); }     // only the second
inline bool isDiaoYuShePet(const GameRuning& game) { return isPet(game, {17}); }
inline bool isBaiJi(const GameRuning& game) { return isPet(game, {19}); }

// ---- Cool-downs under any name (`type`): on the game clock, those with a 2 on wall time. They last for this run.
void setCoolDown(GameRuning& game, const std::string& type);
void setCoolDown2(GameRuning& game, const std::string& type);
bool getCanCoolDown(const GameRuning& game, const std::string& type, double seconds);  // have passed since it was set, or it never was
bool getCanCoolDown2(const GameRuning& game, const std::string& type, double seconds);

// ---- Titles, mergers and stories. These save themselves.
int getCurChengHaoId(const GameRuning& game);          // title worn; 0 none
void addHechengTujian(GameRuning& game, int id);       // a merger was discovered
void addJuQingEvent(GameRuning& game, int eventId);    // a story event was seen
int getJuQingEventDoTimes(const GameRuning& game, int eventId);
void saveChapterData(GameRuning& game, int chapterId, Shared<chapterData> data);
void resetChapterData(GameRuning& game, int chapterId);
Shared<chapterData> loadChapterData(const GameRuning& game, int chapterId);
