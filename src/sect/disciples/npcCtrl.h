#pragma once
#include "config/Heroes.h"
#include "state/records/npcData.h"
#include <array>

struct NPCInspectCard;

// ---- What a disciple knows. None of these allocates; getShenTongEffect and GetNpcAttrValue stand in state/Player.h.

inline bool hasXinFa(const npcInfo& npc, int id) { return npc.dicShenTong.has(id); }  // an art of either kind
inline int getShenTongQuailty(const npcInfo& npc, int id) { return npc.dicShenTong.get(id, 0); }
inline bool HasNpcBuff(const npcInfo& npc, int id) { return npc.listNitianGaiMing && npc.listNitianGaiMing->contains(id); }
int getShentongCount(const Dict<int, int>& arts);      // divine abilities, of a disciple or of a dream
int getXinfaCount(const Dict<int, int>& arts);         // mind arts
inline bool isMortal(const npcInfo& npc) { return npc.NpcType == 1; }

// The disciples' rules. What changes a disciple of the roster saves it, unless it says otherwise.
namespace npcCtrl {

constexpr int NPC_YUREN = 1;                           // specType of the special disciple, 渡倪
constexpr int MAXNPC_NUM = 12;                         // the room dungeon brings new disciples up to this number
constexpr int kTopLevel = 71;
inline bool isSpecial(const npcInfo& npc) { return npc.specType == NPC_YUREN; }

// ---- Fixed numbers
constexpr std::array allSkills{10101, 10102, 10103, 10201, 10202, 10203, 10301, 10302, 10303, 10401, 10402, 10403, 10501, 10502, 10503};
constexpr std::array npcExps{0, 10, 60, 820, 3020, 9420, 17420, 27020, 52610, 81420};  // work experience in the cave
int workLevel(int exp);                                // 1 to 10
constexpr std::array strWorkType{"img_dongfu_zhiwei_kongxian", "img_dongfu_zhiwei_caiji", "img_dongfu_zhiwei_banyun",
                                 "img_dongfu_zhiwei_jianzhu", "img_dongfu_zhiwei_shengchan"};  // icons by WORKTYPE
// Room dungeon, by danger level - 1: percent chance that a disciple is met in a room.
constexpr std::array npcFreshRank{0, 5, 10, 15, 20, 25, 30, 35, 40, 45};
// The room dungeon's meetings after a duel: the hero spares, robs or kills; or begs for mercy, or for death.
using Meetings = std::array<int, 9>;
constexpr Meetings fangGuoNpc{10015100, 20015100, 30015100, 10025100, 10035100, 20025100, 20035100, 30025100, 30035100};
constexpr Meetings suoyaoNpcItem{10015200, 20015200, 30015200, 10025200, 10035200, 20025200, 20035200, 30025200, 30035200};
constexpr Meetings killNpc{10015300, 20015300, 30015300, 10025300, 10035300, 20025300, 20035300, 30025300, 30035300};
constexpr Meetings playerQiuRaoToNpc{10016100, 10026100, 10036100, 20016100, 20026100, 20036100, 30016100, 30026100, 30036100};
constexpr Meetings playerQiuSiToNpc{10016200, 10026200, 10036200, 20016200, 20026200, 20036200, 30016200, 30026200, 30036200};

// ---- Roster (Roster.cpp). A look-up that finds nobody gives none.
int getOnlyId();                                       // is saved with the next change
Shared<npcInfo> getNpc(int onlyId);                    // outside the cave
Shared<npcInfo> getDongFuNpcInfo(int onlyid);          // in the cave
Shared<npcInfo> getSpecNpc(int specId);                // in either
int getNormalNPCNum();
inline bool isFriend(const npcInfo& npc) { return npc.haogan >= 50; }
int getisFriendCount();
List<Shared<npcInfo>> getRandNpcList(int maxNum);      // ordinary ones whom he can meet: not who is at his side
Shared<npcInfo> getEnemyNpcFeiSheng();                 // the worst enemy who has ascended; made when there is none
void removeNpc(const Shared<npcInfo>& npc);
List<Shared<npcInfo>> membersOf(int zmid);             // ordinary ones outside the cave
List<Shared<npcInfo>> roamers();                       // special ones without a sect

// ---- New ones (Generation.cpp)
Shared<npcInfo> createNpc(int lv, int haogan);         // within 5 levels; favour 0 is drawn
Shared<npcInfo> createZhaoHuanNpc(int lv, int attonRand);  // a candidate, in no list; the same number brings the same one
Shared<npcInfo> createSSRNpc(const NPCInspectCard& card);  // a rare one; the caller places her in the cave
Shared<npcInfo> createNpcInspectCard(const NPCInspectCard& card, std::optional<LocalTime> endTime = {});  // on trial until then
void createSpecNpc(int lv, int specType);
Shared<npcInfo> createFanRen();                        // a mortal, in no list
bool isSSRNpc(const npcInfo& npc);
bool hasOwneSSRNpc(const NPCInspectCard& card);        // she lives in the open cave

// ---- Arts (Rolls.cpp). None saves; with nothing left to draw, nothing is added. The forms with 2 repeat for an account.
void randOneShentong(int rootId, npcInfo& npc);
void randOneXinFa(int rootId, npcInfo& npc);
void randOneShentong2(int rootId, npcInfo& npc);
void randOneXinFa2(int rootId, npcInfo& npc);

// ---- Experiences and fate changes (Rolls.cpp)
void createNiTianGaiMing(npcInfo& npc);                // experiences that she has stay; fate changes are drawn anew
void createNiTianGaiMingForZhaoMu(npcInfo& npc, int attonRand, bool isGaoji);  // isGaoji: no experience of quality 1
void checkAutoBreak(npcInfo& npc);                     // spends her cultivation on levels, if she is below the player
inline bool haseJingLi(const npcInfo& npc, int id) { return npc.listJingLi && npc.listJingLi->contains(id); }
inline bool getCanSelectNiTianGaiMing(const npcInfo& npc, int index) { return npc.dicCanSelectNitianGaiMing.has(index); }
int addRandTimesNiLiuYuYong(npcInfo& npc, int index);  // counts one more new draw for that slot, and returns the count

// ---- Favour and fates (Favour.cpp)
constexpr int kGiftsADay = 4, kTalksADay = 3;
int getLeftZengSongTimes();                            // gifts left today, for all disciples together
void addZengSongTimes();
int getLeftTalkTimes(npcInfo& npc);                    // talks held today, despite its name
void addTalkTimes(npcInfo& npc);
std::string getLoveName(int haogan);
std::string getXingGeName(int xingge);
void createMingYun(npcInfo& npc);                      // a fate: a chain of up to four stories
void createMingYunZhaoHuan(npcInfo& npc, int attonRand);
bool haveMingYun(int eventId);                         // somebody outside the cave has it
bool isNpcEventStroy(const npcInfo& npc, int storyId);
struct FateStep {
    int done = 0, steps = 0;
    int story = 0, favour = 0;                         // the next one and what it needs; 0 after the last
};
FateStep fateOf(const npcInfo& npc);
int getYinYaoStoryId(const npcInfo& npc);              // the next story of her fate if it is open, else 0
bool canGoYinYao(npcInfo& npc);                        // also forgets a story that is no part of her fate
int getEventinZLDG(const npcInfo& npc, const Meetings& listEvents);  // the first that fits her; 0 none

// ---- Places in the cave (Residency.cpp), on the site of the last visit
void pushInRealDongFu(npcInfo& npc);
void popInRealDongFu(const npcInfo& npc);
int getRealDongFuNpcMaxZhaoMu();                       // free places; below 1 it is full
std::array<int, 2> getRealDongFuNpcMaxZhaoMu2();       // of the open cave: for mortals, and in all

}  // namespace npcCtrl
