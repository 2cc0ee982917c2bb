#pragma once
#include "engine/data/FieldList.h"
#include "state/records/DanYao.h"
#include "state/records/LocalTime.h"
#include "state/records/Shared.h"

// A disciple. Ticks are UTC milliseconds.
struct npcInfo {
    int id = 0;
    std::string name;
    int npchead = 0, npcpic = 0;                // head and picture
    std::string npcPre;                         // template of its figure in battle
    int zongmen = 0;                            // sect; 0 none
    int lv = 0;                                 // 1 to 71; mortals 0
    int64_t hp = 0;                             // hit points
    int64_t gas = 0;                            // cultivation towards the next level
    int xingbie = 0;                            // sex, always 2
    int xingge = 0;                             // character 1 to 3
    int pihao = 0;                              // always 1
    int haogan = 0;                             // favour
    OrNull<List<int>> listSkill;                // divine abilities of the special disciple
    OrNull<Dict<int, int>> dicShenTong;         // arts: quality 1 to 3
    int rootId = 0;                             // spiritual root: element + 10 x tier; 0 not drawn
    double lastCalGasTick = 0;                  // unused
    int killPlayerInZLDG = 0, fightTimesInZLDG = 0, togterMosterInZLDG = 0;  // room dungeon: killed, fought, helped the hero
    int savePlayerLiveInZLDG = 0;               // unused
    int fangguoTimes = 0, suoYaoTimes = 0, killTimes = 0;  // defeated: spared, made to pay, killed
    int fangGuoPlayerTimes = 0, killPlayerTimes = 0;       // the hero defeated by it: begged, asked to die
    std::optional<List<int>> listJingLi;        // experiences; none: not drawn yet
    std::optional<List<int>> listNitianGaiMing;  // fate changes, one for each slot; none: not drawn yet
    OrNull<Dict<int, List<int>>> dicCanSelectNitianGaiMing;  // by slot: what may replace it; an entry allows a new draw
    bool isFight = false;                       // fights beside the hero
    bool isInDongFu = false;                    // lives in the cave
    int npc_eventId = 0;                        // fate; below 1 not chosen
    int completedStroyId = 0;                   // last story of it that was played
    double lastTalkTick = 0;                    // first talk of the day
    int talkTimes = 0;                          // talks on that day
    OrNull<Dict<int, DanYaoEating>> eating;     // pills that work on it
    double lastCalTick = 0;                     // unused
    LocalTime lastCalTime;                      // cave: cultivation is credited up to here
    bool isQingChuanDiZi = false;               // personal disciple
    int specType = 0;                           // 1: the special disciple
    int NpcType = 0;                            // 1: a mortal
    int createLV = 0;                           // arts held when it was made; 0 for most disciples
    OrNull<Dict<int, int>> dicRandTimesNiLiuYuYong;  // new draws by slot
    bool isInspectCard = false;                 // here on trial
    LocalTime InspectCardEndTime;               // end of the trial
    FIELDS(id, name, npchead, npcpic, npcPre, zongmen, lv, hp, gas, xingbie, xingge, pihao, haogan, listSkill, dicShenTong, rootId,
           lastCalGasTick, killPlayerInZLDG, fightTimesInZLDG, togterMosterInZLDG, savePlayerLiveInZLDG, fangguoTimes, suoYaoTimes,
           killTimes, fangGuoPlayerTimes, killPlayerTimes, listJingLi, listNitianGaiMing, dicCanSelectNitianGaiMing, isFight, isInDongFu,
           npc_eventId, completedStroyId, lastTalkTick, talkTimes, eating, lastCalTick, lastCalTime, isQingChuanDiZi, specType, NpcType,
           createLV, dicRandTimesNiLiuYuYong, isInspectCard, InspectCardEndTime)
};

struct ddccInfo {  // what is kept of a disciple that left through the inheritance hall
    int id = 0;
    std::string name;
    int npchead = 0, npcpic = 0;
    Dict<int, int> dicShenTong;  // arts it passed on
    FIELDS(id, name, npchead, npcpic, dicShenTong)
};

// All disciples.
struct npcData {
    static constexpr const char* saveString = "NPCData";

    List<Shared<npcInfo>> listNpc;                // out in the world and the sect
    OrNull<List<Shared<npcInfo>>> listNpcDongFu;  // in the cave
    int ZLDGTili = 4;                             // stamina of the room dungeon, 0 to 4
    double lastZLDGTiliTick = 0;                  // its next point is counted from here; 0 not started
    double lastZengSongTick = 0;                  // first gift of the day
    int zengSongTimes = 0;                        // gifts on that day
    int onlyid = 0;                               // last id given
    int SelectedMapId = 0;                        // cave map last entered, from 1
    OrNull<List<ddccInfo>> listAllDdcc;           // legacies: what disciples left in the inheritance hall
    int zhaoMuTimes = 0, zhaoMuTimeGaoJis = 0;    // recruitments held, ordinary and high; they seed the candidates
    OrNull<Dict<int, List<Shared<npcInfo>>>> candidates;  // who wait for the choice, by the token that called them; 0: for copper
    FIELDS(listNpc, listNpcDongFu, ZLDGTili, lastZLDGTiliTick, lastZengSongTick, zengSongTimes, onlyid, SelectedMapId, listAllDdcc,
           zhaoMuTimes, zhaoMuTimeGaoJis, candidates)
};
