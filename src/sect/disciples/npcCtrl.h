#pragma once
#include "config/Heroes.h"
#include "state/records/npcData.h"
#include <array>

struct NPCInspectCard;

// ---- What a disciple knows. What her arts and traits bring: getShenTongEffect and GetNpcAttrValue in state/Player.h.
// Her traits are of two kinds: experiences (listJingLi), which stay, and fate changes (listNitianGaiMing), which can be drawn anew.

inline bool hasXinFa(const npcInfo& npc, int id) { return npc.dicShenTong.has(id); }  // an art of either kind, despite its name
inline int getShenTongQuailty(const npcInfo& npc, int id) { return npc.dicShenTong.get(id, 0); }  // of an art, 1 to 3; 0: she lacks it
inline bool HasNpcBuff(const npcInfo& npc, int id) { return npc.listNitianGaiMing && npc.listNitianGaiMing->contains(id); }  // a fate change
int getShentongCount(const Dict<int, int>& arts);      // how many of these arts (by id, as in dicShenTong) are divine abilities
int getXinfaCount(const Dict<int, int>& arts);         // how many are mind arts
inline bool isMortal(const npcInfo& npc) { return npc.NpcType == 1; }

// The disciples' rules. What changes a disciple of the roster saves it, unless it says otherwise.
namespace npcCtrl {

constexpr int NPC_YUREN = 1;                           // specType of the special disciple, 渡倪; the others are ordinary ones
constexpr int MAXNPC_NUM = 12;                         // the room dungeon brings new disciples up to this number
constexpr int kTopLevel = 71;                          // of a disciple
inline bool isSpecial(const npcInfo& npc) { return npc.specType == NPC_YUREN; }

// ---- Fixed numbers
// Battle skills of which a new disciple draws up to three.
constexpr std::array allSkills{10101, 10102, 10103, 10201, 10202, 10203, 10301, 10302, 10303, 10401, 10402, 10403, 10501, 10502, 10503};
constexpr std::array npcExps{0, 10, 60, 820, 3020, 9420, 17420, 27020, 52610, 81420};  // work experience for the levels 1 to 10
int workLevel(int exp);                                // of a mortal who works in the cave, 1 to 10
constexpr std::array strWorkType{"img_dongfu_zhiwei_kongxian", "img_dongfu_zhiwei_caiji", "img_dongfu_zhiwei_banyun",
                                 "img_dongfu_zhiwei_jianzhu", "img_dongfu_zhiwei_shengchan"};  // icons by WORKTYPE
// Room dungeon, by danger level - 1: percent chance that a disciple is met in a room.
constexpr std::array npcFreshRank{0, 5, 10, 15, 20, 25, 30, 35, 40, 45};
// Talks after a duel in the room dungeon (rows of zldg_event), one for each of three characters and three ranges of favour: the
// hero spares, robs or kills her; or he lost, and begs for mercy or for death.
using Meetings = std::array<int, 9>;
constexpr Meetings fangGuoNpc{10015100, 20015100, 30015100, 10025100, 10035100, 20025100, 20035100, 30025100, 30035100};
constexpr Meetings suoyaoNpcItem{10015200, 20015200, 30015200, 10025200, 10035200, 20025200, 20035200, 30025200, 30035200};
constexpr Meetings killNpc{10015300, 20015300, 30015300, 10025300, 10035300, 20025300, 20035300, 30025300, 30035300};
constexpr Meetings playerQiuRaoToNpc{10016100, 10026100, 10036100, 20016100, 20026100, 20036100, 30016100, 30026100, 30036100};
constexpr Meetings playerQiuSiToNpc{10016200, 10026200, 10036200, 20016200, 20026200, 20036200, 30016200, 30026200, 30036200};

// ---- Roster (Roster.cpp). A look-up that finds nobody gives none.
int getOnlyId();                                       // a new disciple's id; the caller saves the roster
Shared<npcInfo> getNpc(int onlyId);                    // by npcInfo::id, outside the cave
Shared<npcInfo> getDongFuNpcInfo(int onlyid);          // in the cave
Shared<npcInfo> getSpecNpc(int specId);                // by specType, in or outside the cave
int getNormalNPCNum();                                 // ordinary ones outside the cave
// Lower than the friendly badge, which comes at 100.
inline bool isFriend(const npcInfo& npc) { return npc.haogan >= 50; }
int getisFriendCount();                                // friends outside the cave
List<Shared<npcInfo>> getRandNpcList(int maxNum);      // ordinary ones in random order, without the one who fights at the hero's side
Shared<npcInfo> getEnemyNpcFeiSheng();                 // of those on the top level, who hates the hero most; made when there is none
void removeNpc(const Shared<npcInfo>& npc);            // from the list of those outside the cave
List<Shared<npcInfo>> membersOf(int zmid);             // a sect's ordinary ones outside the cave
List<Shared<npcInfo>> roamers();                       // special ones without a sect

// ---- New ones (Generation.cpp). They join the roster, unless it says otherwise.
// attonRand: a candidate's seed. For one account the same seed brings the same name, level, sect, character, root and first arts; her
// look and battle skills vary.
// createNpc: up to 5 levels above or below lv; favour 0: from -50 to 50, by chance. Once there are more than five friends it is -100.
Shared<npcInfo> createNpc(int lv, int haogan);
Shared<npcInfo> createZhaoHuanNpc(int lv, int attonRand);  // a candidate for recruiting, in no list yet
// A rare candidate. She is on the roster at once, and must be taken off it before disciple::recruit().
Shared<npcInfo> createSSRNpc(const NPCInspectCard& card);
// From a card that was bought: she lives in the cave at once. endTime: she leaves then; without it she stays.
Shared<npcInfo> createNpcInspectCard(const NPCInspectCard& card, std::optional<LocalTime> endTime = {});
void createSpecNpc(int lv, int specType);
Shared<npcInfo> createFanRen();                        // a mortal, in no list yet
bool isSSRNpc(const npcInfo& npc);                     // her picture is that of a rare card
bool hasOwneSSRNpc(const NPCInspectCard& card);        // the card's disciple lives in the open cave

// ---- Arts (Rolls.cpp). None saves; with nothing left to draw, nothing is added. rootId: as in npcInfo.
// The forms ending in 2 draw the same again for one account, the others freely.
void randOneShentong(int rootId, npcInfo& npc);
void randOneXinFa(int rootId, npcInfo& npc);
void randOneShentong2(int rootId, npcInfo& npc);
void randOneXinFa2(int rootId, npcInfo& npc);

// ---- Experiences and fate changes (Rolls.cpp)
void createNiTianGaiMing(npcInfo& npc);                // draws experiences if she has none, and all fate changes anew
void createNiTianGaiMingForZhaoMu(npcInfo& npc, int attonRand, bool isGaoji);  // the same for a candidate; isGaoji: no experience of quality 1
void checkAutoBreak(npcInfo& npc);                     // if she is below the player: spends her cultivation on levels, also past his
inline bool haseJingLi(const npcInfo& npc, int id) { return npc.listJingLi && npc.listJingLi->contains(id); }
// index: place in listNitianGaiMing, from 0.
inline bool getCanSelectNiTianGaiMing(const npcInfo& npc, int index) { return npc.dicCanSelectNitianGaiMing.has(index); }  // may be drawn anew
int addRandTimesNiLiuYuYong(npcInfo& npc, int index);  // counts one more new draw there, and returns how many there were

// ---- Favour and fates (Favour.cpp)
constexpr int kGiftsADay = 4, kTalksADay = 3;
int getLeftZengSongTimes();                            // gifts left today, for all disciples together
void addZengSongTimes();                               // one more gift today
int getLeftTalkTimes(npcInfo& npc);                    // talks held today, despite its name
void addTalkTimes(npcInfo& npc);
std::string getLoveName(int haogan);                   // "合眼缘"
std::string getXingGeName(int xingge);                 // "慎行"
void createMingYun(npcInfo& npc);                      // draws her fate: a chain of up to four stories, which open as her favour grows
void createMingYunZhaoHuan(npcInfo& npc, int attonRand);  // a candidate's
bool haveMingYun(int eventId);                         // somebody outside the cave has that fate
bool isNpcEventStroy(const npcInfo& npc, int storyId);  // the story is part of her fate
struct FateStep {
    int done = 0, steps = 0;                           // stories played, and in all
    int story = 0, favour = 0;                         // the next story and the favour that it needs; 0 after the last
};
FateStep fateOf(const npcInfo& npc);
int getYinYaoStoryId(const npcInfo& npc);              // the next story of her fate if her favour suffices, else 0
bool canGoYinYao(npcInfo& npc);                        // whether there is one; forgets a last story that is not of her fate
int getEventinZLDG(const npcInfo& npc, const Meetings& listEvents);  // the first for her favour and character; 0: none

// ---- Places in the cave (Residency.cpp). The first three go by the cave's file, and there by the site of the last visit: they are
// for the time when the cave is closed (see RunningCave.h).
void pushInRealDongFu(npcInfo& npc);                   // lets her live there
void popInRealDongFu(const npcInfo& npc);              // takes her away
int getRealDongFuNpcMaxZhaoMu();                       // free places; below 1 it is full, or there is no cave yet
std::array<int, 2> getRealDongFuNpcMaxZhaoMu2();       // free places in the open cave: for mortals, and in all

}  // namespace npcCtrl
