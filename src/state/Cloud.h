#pragma once
#include "engine/data/FieldList.h"
#include "state/GameRuning.h"

// A copy of everything the player has, as JSON on the game server: to carry it to another device, or to get it back.
// Its members mean what those of the same names in GameRuning do, unless a comment says otherwise. Most of today's counts are not
// among them: a download leaves them as they are on the device.
struct cloudSaver {
    int lv = 0;
    int64_t gas = 0;
    int tili = 0;
    double lastCalTick = 0;
    std::string openHero, openSkill;  // strOpenHero, strOpenSkill
    int money = 0, infiWaPian = 0;
    int stageId = 0;          // curStageID
    int addShenshi = 0, lingshi = 0;
    int totalKill = 0, totalJINGKill = 0, totalBOSSKill = 0;
    std::string strTaskachievement;
    int totalAD = 0, totalChouKa = 0, totalShengBinShengJI = 0, totalTongGuan = 0, qiandaoNum = 0, qiandaoMonthNum = 0;
    int bSharedOnStage3 = 0;  // always 0
    double lastQianDaoTick = 0, lastQianDaoMonthTick = 0;
    int onlyID = 0;
    double lasttodayFu1Fu2Tick = 0;
    int choukaADFu1TodayNum = 0, choukaADFu2TodayNum = 0;
    double lastEnterTick = 0;  // first copy map: last entry, and the fights of that day
    int todayFightTimes = 0;
    Dict<int, int> dicHeroMingZuo;
    Dict<int, shengbin> dicShenBin;
    OrNull<Dict<int, int>> dicHeroSelectSkin;
    Dict<int, int> dicGongFa, dicHcTujian;
    Dict<int, Dict<int, Shared<zhuangbeiLV>>> dicZhuangBei;
    Dict<int, int> dicCaiLiao;
    Dict<int, bool> dicGetStageAward;
    std::string strShenBinEquip;
    DanYaoSystem danyaoSys;
    smShopData SmShopData;
    ::zongMenData zongMenData;
    ::benMingData benMingData;
    npcData NPCData;
    huanjingData huanjingdata;
    Dict<int, PerDayDoData> dicPerDayDoData;
    OrNull<Dict<int, int>> dicJuQingEvent;
    int yutuLv = 0;           // the jade rabbit's level, from before there were other pets
    std::optional<petInfo> petData;  // none in older copies: then yutuLv tells
    double lastTaskTick = 0;
    std::string strTodayTaskList;
    int todayGetWaPianOnWuJing = 0;
    double lasttodayWuJingWaPianGetTick = 0;
    int nTodayCloundNum = 0;  // uses of the cloud panel on the day of lastSaveCloudTick
    double lastSaveCloudTick = 0;
    double lastFreeChoukaTick = 0, lastFreeChoukaMoneyTick = 0;
    // Older copies lack the rest, and whatever is added: it must be optional.
    std::optional<Dict<int, Shared<chapterData>>> dicChapterData;
    std::optional<int> totalTupo;
    std::optional<std::string> mark;   // a random id that each upload gets
    std::optional<std::string> took;   // the mark of the copy that the sending device had downloaded last
    FIELDS(lv, gas, tili, lastCalTick, openHero, openSkill, money, infiWaPian, stageId, addShenshi, lingshi, totalKill, totalJINGKill,
           totalBOSSKill, strTaskachievement, totalAD, totalChouKa, totalShengBinShengJI, totalTongGuan, qiandaoNum, qiandaoMonthNum,
           bSharedOnStage3, lastQianDaoTick, lastQianDaoMonthTick, onlyID, lasttodayFu1Fu2Tick, choukaADFu1TodayNum, choukaADFu2TodayNum,
           lastEnterTick, todayFightTimes, dicHeroMingZuo, dicShenBin, dicHeroSelectSkin, dicGongFa, dicHcTujian, dicZhuangBei, dicCaiLiao,
           dicGetStageAward, strShenBinEquip, danyaoSys, SmShopData, zongMenData, benMingData, NPCData, huanjingdata, dicPerDayDoData,
           dicJuQingEvent, yutuLv, petData, lastTaskTick, strTodayTaskList, todayGetWaPianOnWuJing, lasttodayWuJingWaPianGetTick,
           nTodayCloundNum, lastSaveCloudTick, lastFreeChoukaTick, lastFreeChoukaMoneyTick, dicChapterData, totalTupo, mark, took)

    void preparData();               // copies everything from the player into this
    // Takes out what no longer fits the tables, as a load does (state/SaveRules.h). Returns the names of the records that had such
    // things; empty: all fits.
    std::string fitToTables();

    // Replaces the player's save with this one. The last three replaced saves are kept in files: the newest in kBefore, with its cave
    // in kCaveBefore, older ones in files with a 2 or 3 behind these names.
    // takesBack: this is the save of kBefore. Then the older ones move up, and the present one goes behind them, so that taking back
    // again and again brings each of them in turn.
    void convertToGame(bool takesBack = false) const;
    static constexpr const char *kBefore = "beforeCloud", *kCaveBefore = "beforeCloudCave";

    // Files with deals (online/web/Deal.h) that a save has missed: the server paid them once, to the save of that time. They are paid
    // again when another save takes its place.
    static constexpr const char* kMissed = "missedDeals";              // by the present save: to be paid
    static constexpr const char* kMissedBefore = "beforeCloudMissed";  // by the save in kBefore
    static constexpr const char* kMissedByCloud = "dealsSinceUpload";  // by the copy in the cloud
    static List<std::string> missing();  // the files for the cloud's copy and for each replaced save that there is

    static constexpr char kMark[] = "uploadMark", kTook[] = "downloadMark";  // preferences: `mark` of the last upload and download

    static std::string convertToJson(const cloudSaver& saver);
    // Throws Failure when the text is no complete copy. Its words are for the log; the player is told cloudRefused.
    static cloudSaver convertToCloudSave(std::string_view strdata);
};
inline constexpr const char* cloudRefused = "云存档不完整或已损坏，无法恢复。当前进度没有改变。";
