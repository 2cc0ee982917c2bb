#pragma once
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
    double lastEnterTick = 0;  // the next two: of the first copy map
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

    static void fields(auto& self, auto&& field) {
        field("lv", self.lv); field("gas", self.gas); field("tili", self.tili); field("lastCalTick", self.lastCalTick);
        field("openHero", self.openHero); field("openSkill", self.openSkill); field("money", self.money);
        field("infiWaPian", self.infiWaPian); field("stageId", self.stageId); field("addShenshi", self.addShenshi);
        field("lingshi", self.lingshi); field("totalKill", self.totalKill); field("totalJINGKill", self.totalJINGKill);
        field("totalBOSSKill", self.totalBOSSKill); field("strTaskachievement", self.strTaskachievement);
        field("totalAD", self.totalAD); field("totalChouKa", self.totalChouKa);
        field("totalShengBinShengJI", self.totalShengBinShengJI); field("totalTongGuan", self.totalTongGuan);
        field("qiandaoNum", self.qiandaoNum); field("qiandaoMonthNum", self.qiandaoMonthNum);
        field("bSharedOnStage3", self.bSharedOnStage3); field("lastQianDaoTick", self.lastQianDaoTick);
        field("lastQianDaoMonthTick", self.lastQianDaoMonthTick); field("onlyID", self.onlyID);
        field("lasttodayFu1Fu2Tick", self.lasttodayFu1Fu2Tick); field("choukaADFu1TodayNum", self.choukaADFu1TodayNum);
        field("choukaADFu2TodayNum", self.choukaADFu2TodayNum); field("lastEnterTick", self.lastEnterTick);
        field("todayFightTimes", self.todayFightTimes); field("dicHeroMingZuo", self.dicHeroMingZuo);
        field("dicShenBin", self.dicShenBin); field("dicHeroSelectSkin", self.dicHeroSelectSkin);
        field("dicGongFa", self.dicGongFa); field("dicHcTujian", self.dicHcTujian);
        field("dicZhuangBei", self.dicZhuangBei); field("dicCaiLiao", self.dicCaiLiao);
        field("dicGetStageAward", self.dicGetStageAward); field("strShenBinEquip", self.strShenBinEquip);
        field("danyaoSys", self.danyaoSys); field("SmShopData", self.SmShopData);
        field("zongMenData", self.zongMenData); field("benMingData", self.benMingData); field("NPCData", self.NPCData);
        field("huanjingdata", self.huanjingdata); field("dicPerDayDoData", self.dicPerDayDoData);
        field("dicJuQingEvent", self.dicJuQingEvent); field("yutuLv", self.yutuLv); field("petData", self.petData);
        field("lastTaskTick", self.lastTaskTick); field("strTodayTaskList", self.strTodayTaskList);
        field("todayGetWaPianOnWuJing", self.todayGetWaPianOnWuJing);
        field("lasttodayWuJingWaPianGetTick", self.lasttodayWuJingWaPianGetTick);
        field("nTodayCloundNum", self.nTodayCloundNum); field("lastSaveCloudTick", self.lastSaveCloudTick);
        field("lastFreeChoukaTick", self.lastFreeChoukaTick);
        field("lastFreeChoukaMoneyTick", self.lastFreeChoukaMoneyTick); field("dicChapterData", self.dicChapterData);
        field("totalTupo", self.totalTupo); field("mark", self.mark);
    }

    void preparData();               // takes everything from the player
    // The check of a load (state/SaveRules.h): takes out what does not fit, and names the records. Empty: all fits.
    std::string fitToTables();
    // Puts it into the player's place and saves. What the player had is kept: the newest in the files kBefore and kCaveBefore,
    // older ones behind it. When the newest is taken back, what it replaces goes behind them: so all come round again.
    void convertToGame(bool takesBack = false) const;
    static constexpr const char *kBefore = "beforeCloud", *kCaveBefore = "beforeCloudCave";
    // What the server pays is booked there once, to whichever save it reaches. Beside each replaced save lies what it has
    // missed since, and comes into kMissed with it; so does what the cloud's copy has missed.
    static constexpr const char *kMissedBefore = "beforeCloudMissed", *kMissed = "missedDeals", *kMissedByCloud = "dealsSinceUpload";
    static List<std::string> missing();  // those files
    static constexpr char kMark[] = "uploadMark";  // of the last upload, in the preferences

    static std::string convertToJson(const cloudSaver& saver);
    // Throws when the text is no complete snapshot; the reason is meant for the log, cloudRefused for the player.
    static cloudSaver convertToCloudSave(std::string_view strdata);
};
inline constexpr const char* cloudRefused = "云存档不完整或已损坏，无法恢复。当前进度没有改变。";
