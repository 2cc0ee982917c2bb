#pragma once
#include "engine/data/FieldList.h"
#include "state/GameRuning.h"

// Everything the player has, as the game server keeps it to carry it to another device.
struct cloudSaver {
    int lv = 0;
    int64_t gas = 0;
    int tili = 0;
    double lastCalTick = 0;
    std::string openHero, openSkill;
    int money = 0, infiWaPian = 0, stageId = 0, addShenshi = 0, lingshi = 0;
    int totalKill = 0, totalJINGKill = 0, totalBOSSKill = 0;
    std::string strTaskachievement;
    int totalAD = 0, totalChouKa = 0, totalShengBinShengJI = 0, totalTongGuan = 0, qiandaoNum = 0, qiandaoMonthNum = 0;
    int bSharedOnStage3 = 0;  // always 0
    double lastQianDaoTick = 0, lastQianDaoMonthTick = 0;
    int onlyID = 0;
    double lasttodayFu1Fu2Tick = 0;
    int choukaADFu1TodayNum = 0, choukaADFu2TodayNum = 0;
    double lastEnterTick = 0;  // this and the next: of the first copy map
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
    int yutuLv = 0;
    std::optional<petInfo> petData;
    double lastTaskTick = 0;
    std::string strTodayTaskList;
    int todayGetWaPianOnWuJing = 0;
    double lasttodayWuJingWaPianGetTick = 0;
    int nTodayCloundNum = 0;
    double lastSaveCloudTick = 0;
    double lastFreeChoukaTick = 0, lastFreeChoukaMoneyTick = 0;
    std::optional<Dict<int, Shared<chapterData>>> dicChapterData;  // older snapshots lack the last two
    std::optional<int> totalTupo;
    std::optional<std::string> mark;   // of the upload
    std::optional<std::string> took;   // the mark of the copy that its device had downloaded before
    FIELDS(lv, gas, tili, lastCalTick, openHero, openSkill, money, infiWaPian, stageId, addShenshi, lingshi, totalKill, totalJINGKill,
           totalBOSSKill, strTaskachievement, totalAD, totalChouKa, totalShengBinShengJI, totalTongGuan, qiandaoNum, qiandaoMonthNum,
           bSharedOnStage3, lastQianDaoTick, lastQianDaoMonthTick, onlyID, lasttodayFu1Fu2Tick, choukaADFu1TodayNum, choukaADFu2TodayNum,
           lastEnterTick, todayFightTimes, dicHeroMingZuo, dicShenBin, dicHeroSelectSkin, dicGongFa, dicHcTujian, dicZhuangBei, dicCaiLiao,
           dicGetStageAward, strShenBinEquip, danyaoSys, SmShopData, zongMenData, benMingData, NPCData, huanjingdata, dicPerDayDoData,
           dicJuQingEvent, yutuLv, petData, lastTaskTick, strTodayTaskList, todayGetWaPianOnWuJing, lasttodayWuJingWaPianGetTick,
           nTodayCloundNum, lastSaveCloudTick, lastFreeChoukaTick, lastFreeChoukaMoneyTick, dicChapterData, totalTupo, mark, took)

    void preparData();               // takes everything from the player
    // The check of a load (state/SaveRules.h): takes out what does not fit, and names the records. Empty: all fits.
    std::string fitToTables();
    // Puts it into the player's place and saves. What the player had is kept: the newest in the files kBefore and kCaveBefore,
    // older ones behind it. When the newest is taken back, what it replaces goes behind them: so all come round again.
    void convertToGame(bool takesBack = false) const;
    static constexpr const char *kBefore = "beforeCloud", *kCaveBefore = "beforeCloudCave";
    // What the server pays is booked once on its side, to whichever save it reaches. Beside each replaced save lies what it has
    // missed since, and comes into kMissed with it; so does what the cloud's copy has missed.
    static constexpr const char *kMissedBefore = "beforeCloudMissed", *kMissed = "missedDeals", *kMissedByCloud = "dealsSinceUpload";
    static List<std::string> missing();  // the files that list what each save has missed
    static constexpr char kMark[] = "uploadMark", kTook[] = "downloadMark";  // of the last upload and download, in the preferences

    static std::string convertToJson(const cloudSaver& saver);
    // Throws when the text is no complete snapshot; the reason is meant for the log, cloudRefused for the player.
    static cloudSaver convertToCloudSave(std::string_view strdata);
};
inline constexpr const char* cloudRefused = "云存档不完整或已损坏，无法恢复。当前进度没有改变。";
