#pragma once
#include "core/Bundle.h"
#include "engine/data/FieldList.h"
#include "engine/object/Ref.h"
#include "state/records/DanYaoSystem.h"
#include "state/records/EventRecords.h"
#include "state/records/PerDayDoData.h"
#include "state/records/benMingData.h"
#include "state/records/chapterData.h"
#include "state/records/huanjingData.h"
#include "state/records/npcData.h"
#include "state/records/petInfo.h"
#include "state/records/recoveFightStage.h"
#include "state/records/smShopData.h"
#include "state/records/teamInfo.h"
#include "state/records/zhuangbeiLV.h"
#include "state/records/zongMenData.h"

class FightCtrl;
struct heroInfo;
struct skillConfig;
struct FightData;
struct GuildFightData;

// The player: what is saved, and what the battle under way goes by. Everything reads and writes it directly; whoever
// changes something saved then calls saveData() (state/Saves.h). Rules are functions that take it.
// A tick is in UTC milliseconds; below 100 it means never.
struct GameRuning {
    // ---- Profile, saved ----------------------------------------------------------------------------------------
    int lv = 0;                // realm level 1 to 81; 0: there is no save
    int64_t gas = 0;           // cultivation towards the next level
    int tili = 0;              // stamina
    int addShenshi = 0;        // divine sense on top of the level's
    int lingshi = 0;           // spirit stones
    int infiWaPian = 0;        // endless tiles
    int money = 0;             // copper coins
    int curStageID = 0;        // highest main stage opened
    int onlyID = 1;            // next onlyid of a thing owned, such as a weapon; disciples and talismans have a counter of their own
    double lastCalTick = 0;    // cultivation is credited up to here
    double lastCalTiliTick = 0;  // stamina is refilled up to here
    std::string strOpenHero;   // heroes unlocked, joined by ","
    std::string strOpenSkill;  // treasures unlocked, by skill id
    std::string strShenBinEquip = "0,0,0,0,0,0";  // divine weapons worn: onlyid or 0 by slot, the main one first

    // ---- Counters, saved: of all time, of today, and a tick of that day ----------------------------------------
    int totalKill = 0, todayKill = 0;                      // monsters
    int totalJINGKill = 0, todayJINGKill = 0;              // elites
    int totalBOSSKill = 0, todayBOSSKill = 0;              // bosses
    double lasttodayTick = 0;
    int choukaADFu1TodayNum = 0, choukaADFu2TodayNum = 0;  // equipment forged by advert: green, orange
    double lasttodayFu1Fu2Tick = 0;
    int todayActivePoint = 0, todayActiveIndex = 0;        // unused
    int todayMaxInfiTime = 0;                              // best endless run, s
    double lasttodayInfiTick = 0;
    int totalTupo = 0, todayTupo = 0;                      // breakthroughs
    double lasttodayTupoTick = 0;
    int totalAD = 0, todayAD = 0;                          // adverts
    double lasttodayADTick = 0;
    int totalChouKa = 0, todayChouKa = 0;                  // draws
    double lasttodayChouKaTick = 0;
    double lastFreeChoukaTick = 0, lastFreeChoukaMoneyTick = 0;  // last free draw, for items and for coins
    int totalTongGuan = 0, todayTongGuan = 0;              // stages cleared
    double lasttodayTongGuanTick = 0;
    int todayGetWaPianOnWuJing = 0;                        // endless tiles from stages
    double lasttodayWuJingWaPianGetTick = 0;
    int totalShengBinShengJI = 0, todayShengBinShengJI = 0;  // divine weapons raised
    double lasttodayShengBinShengJI = 0;
    int qiandaoNum = 0, qiandaoMonthNum = 0;               // sign-ins: newcomer's and monthly
    double lastQianDaoTick = 0, lastQianDaoMonthTick = 0;
    std::string strTodayTaskList, strTaskachievement;      // tasks done today, achievements, joined by ","
    double lastTaskTick = 0;
    double lastShareTick = 0;                              // last reward for sharing

    // ---- Records, saved ----------------------------------------------------------------------------------------
    Dict<int, int> dicHeroMingZuo;          // constellation level by hero
    Dict<int, shengbin> dicShenBin;         // divine weapons by item
    Dict<int, int> dicGongFa;               // level by star
    Dict<int, int> dicHcTujian;             // treasures fused in battles: 1 by skill
    Dict<int, int> dicHeroSelectSkin;       // look by hero
    Dict<int, Dict<int, Shared<zhuangbeiLV>>> dicZhuangBei;  // equipment by row, then onlyid
    Dict<int, int> dicCaiLiao;              // bag: count by item
    Dict<int, bool> dicGetStageAward;       // stages whose award was taken
    recoveFightStage recoveing;             // battle to go on with
    DanYaoSystem danyaoSys;
    smShopData SmShopData;
    ::zongMenData zongMenData;
    ::benMingData benMingData;
    npcData NPCData;
    huanjingData huanjingdata;
    Dict<int, PerDayDoData> dicPerDayDoData;  // daily counters by number; see DayCounter
    Dict<int, int> dicJuQingEvent;          // story events: times seen
    Dict<int, Shared<chapterData>> dicChapterData;  // story board, by chapter
    petInfo petData;

    // ---- Options, saved but for the last two -------------------------------------------------------------------
    int yinxiaoSet = 1, shenyinSet = 1;     // 1: sounds, music
    int zhengdong = 1;                      // 1: vibration
    int jieneng = 0;                        // 1: 30 frames a second
    int speedSelectEntries = 0;             // 1: the countdown to an automatic choice of perks goes by 1/6 s, not 1 s
    int skillBulletAlpha = 0;               // 1: skills are see-through
    int closeHp = 0;                        // 1: no numbers fly up
    bool bCloseShouDongUpgrade = false;     // hero 15: choices of perks open by themselves
    int damageList = 0;                     // 1: hits wait for the monster's next frame; no screen sets it
    float skillAlpha = 1;                   // opacity of skills, 0 to 1

    // ---- Battle under way --------------------------------------------------------------------------------------
    Ref<FightCtrl> fightCtrl;               // none outside a battle
    Shared<heroInfo> curHero;               // chosen hero and treasure
    Shared<skillConfig> curSkill;
    int selectStageID = 0;                  // stage of the next battle
    int curcopymapid = 0;                   // copy map; 0: a main stage
    int fightSceneId = 0;                   // variant of the mode, such as a floor or a difficulty
    int fightLevel = 0;                     // treasure's defence: 1, or 2 for the hard one
    int zldkLevel = 1;                      // room dungeon: difficulty 1 to 3; endless map: its number
    int curShiJianCopyLevel = 0, curShiJianCopyPos = 0;  // ranked boss trial: level 1 to 4, boss 1 to 3
    bool isInfiModel = false;               // endless mode
    int InfiJifen = 0;                      // its score
    bool isFightStop = false;               // the battle stands still, as under a panel
    double curStageStartTick = 0;           // unused
    double enterCopyMapTick = 0;            // when the battle was entered
    int curBronMonsterNumber = 0;           // monsters made
    int curKillNumber = 0, curJingNumber = 0, curKillBossNumber = 0;  // kills: all, elites, bosses
    int curFightExp = 0;                    // experience towards the next choice of perks
    int curFightLv = 0;                     // always 0; charStatus has the battle level
    int getLinShiCount = 0, getMoneyCount = 0, getYaoDanCount = 0;    // spirit stones, coins, pills found
    int ADReliveTime = 0;                   // revivals by advert
    double reduceBossHP = 0;                // damage done to bosses
    bool ifBossDie = false;                 // the last copy map's boss died
    List<int> copymapAttonMonsters;         // monsters that an event adds
    int copymapAttonHeroBuff = 0;           // buff that it gives the hero
    std::string bossBuffs;                  // boss affixes, joined by ","
    std::string battleDesc;                 // story board: the sentence that led to this battle; it tells how to go on
    bool bAutoSelectEntrie = false;         // perks are chosen automatically
    bool bAutoBMFapai = false;              // treasure's defence: cards are dealt automatically
    List<std::string> listLog;              // lines of the battle log
    teamInfo team;                          // empty outside co-op
    Shared<FightData> fightData;            // guild battles
    Shared<GuildFightData> guildData;

    // ---- Sets of templates, by who needs them; none until it is loaded ------------------------------------------
    Bundle selectHeroAB, iconAB, prefadUIAB;            // hero screen, icons, panels and cells
    Bundle fightUIAB, monsterAB, fightMapAB, skillAB, bulletAB;  // battle
    Bundle juqingAB, storyAB, mingZuoAB, fufaAB;        // dialogues, story board, constellations, talismans

    // ---- For this run only -------------------------------------------------------------------------------------
    bool bLogined = false;                  // the player has entered: time brings gains from now on
    bool isInTapTap = false, isIn233 = false, isIn4399 = false;  // store channels
    bool isNeedTapTapFangChengMi = false;   // the store checks whether minors may play
    int curAndrionVersion = 0;              // version of the host
    bool needGotoTapTapUpdate = false;                  // unused
    int openLianJi = 0;                     // 1: co-op is open
    int bSharedOnStage3 = 0;                // unused
    int passCardLeftDays = 0;               // season pass: days left
    int testFishId = 0;                     // above 0: the only fish that bites, to try it out
    int curSelectTalkId = 0, curSelectTalkIndex = 0;  // last talk: the step it ended at, and the option chosen from 0; -1 none
    int lastNpcTalkSelectIndex = -1;        // option chosen last in a talk with a disciple, from 0
    Dict<std::string, coolDownData> dicCoolDown;  // by name; see setCoolDown()
    Shared<QILingData> curStroyQiLing;      // spirit whose story plays
    BOSS51HuoDongData boss51HuoDong;
    BOSSShiJianHuoDongData bossShiJianHuoDong;
    NewYear2026Data year2026Data;

    // What a play script can read and set by name (docs/drive.md), and what bringBackMoments() looks through.
    FIELDS(lv, gas, tili, addShenshi, lingshi, infiWaPian, money, curStageID, onlyID, lastCalTick, lastCalTiliTick, strOpenHero,
           strOpenSkill, strShenBinEquip, totalKill, todayKill, totalJINGKill, todayJINGKill, totalBOSSKill, todayBOSSKill, lasttodayTick,
           choukaADFu1TodayNum, choukaADFu2TodayNum, lasttodayFu1Fu2Tick, todayActivePoint, todayActiveIndex, todayMaxInfiTime,
           lasttodayInfiTick, totalTupo, todayTupo, lasttodayTupoTick, totalAD, todayAD, lasttodayADTick, totalChouKa, todayChouKa,
           lasttodayChouKaTick, lastFreeChoukaTick, lastFreeChoukaMoneyTick, totalTongGuan, todayTongGuan, lasttodayTongGuanTick,
           todayGetWaPianOnWuJing, lasttodayWuJingWaPianGetTick, totalShengBinShengJI, todayShengBinShengJI, lasttodayShengBinShengJI,
           qiandaoNum, qiandaoMonthNum, lastQianDaoTick, lastQianDaoMonthTick, strTodayTaskList, strTaskachievement, lastTaskTick,
           lastShareTick, dicHeroMingZuo, dicShenBin, dicGongFa, dicHcTujian, dicHeroSelectSkin, dicZhuangBei, dicCaiLiao,
           dicGetStageAward, recoveing, danyaoSys, SmShopData, zongMenData, benMingData, NPCData, huanjingdata, dicPerDayDoData,
           dicJuQingEvent, dicChapterData, petData, yinxiaoSet, shenyinSet, zhengdong, jieneng, speedSelectEntries, skillBulletAlpha,
           closeHp, bCloseShouDongUpgrade, damageList, skillAlpha, selectStageID, curcopymapid, fightSceneId, fightLevel, zldkLevel,
           curShiJianCopyLevel, curShiJianCopyPos, isInfiModel, InfiJifen, isFightStop, curStageStartTick, enterCopyMapTick,
           curBronMonsterNumber, curKillNumber, curJingNumber, curKillBossNumber, curFightLv, curFightExp, getLinShiCount, getMoneyCount,
           getYaoDanCount, ADReliveTime, reduceBossHP, ifBossDie, copymapAttonMonsters, copymapAttonHeroBuff, bossBuffs, battleDesc,
           bAutoSelectEntrie, bAutoBMFapai, listLog, bLogined, isInTapTap, isIn233, isIn4399, isNeedTapTapFangChengMi, curAndrionVersion,
           needGotoTapTapUpdate, openLianJi, bSharedOnStage3, passCardLeftDays, testFishId, curSelectTalkId, curSelectTalkIndex,
           lastNpcTalkSelectIndex, dicCoolDown)
};

extern GameRuning game;
