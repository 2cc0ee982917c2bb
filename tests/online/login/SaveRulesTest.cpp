/*
 * Puts impossible values into saves, starts the program on them or calls fitToTables directly, and
 * checks what is left. fitToTables mends its argument in place and returns a text that is empty if
 * nothing was wrong. At a start, the damaged text is also kept in a .bad file and a message box
 * tells the player. Warnings are therefore dismissed before expectPlayable enters the game, starts
 * a fight and demands an empty error log.
 */
#include "Fixture.h"
#include "config/Equipment.h"
#include "config/Heroes.h"
#include "config/Pets.h"
#include "config/Sect.h"
#include "config/Spirits.h"
#include "core/pure/Packed.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "equipment/ZhuangBeiCtrl.h"
#include "player/FieldPath.h"
#include "player/LoggedErrors.h"
#include "growth/stars/Pets.h"
#include "growth/stars/Stars.h"
#include "player/Player.h"
#include "state/Filled.h"
#include "state/Saves.h"
#include "state/records/PlayerData.h"
#include "state/service/Rewards.h"
#include "weapons/WeaponRules.h"

// Saves that are well-formed but impossible, against the shipped tables.
struct SaveRulesTest : LoginFixture {
    void SetUp() override {
        LoginFixture::SetUp();
        agree();
        enter();
    }
    // Closes one warning and tells whether there was one. The frame after the tap lets the next
    // one appear, so a loop can go through them all.
    static bool dismissWarning() {
        Object& box = *Object::findInScene("Canvas/MessagePanel");
        if (!box.shown()) return false;
        tap(box, "btnOK");
        step();
        return true;
    }
    void expectPlayable() {
        // Errors logged while the save was being mended don't count, only those from the entry on.
        Log::clear();
        enter();
        EXPECT_TRUE(game.bLogined);
        pass(2);
        EXPECT_NO_THROW(Player::run("fight 1"));
        // The fight runs on for a while, as a bad value may do harm only in a later frame.
        pass(2);
        EXPECT_EQ(loggedErrors(), List<std::string>());
    }
};

TEST_F(SaveRulesTest, WhatDoesNotFitIsTakenOutKeptAndTold) {
    struct Case { const char *file, *json, *field, *becomes; };
    // Each row is a file, its text, a path into game and the value expected there; the path goes
    // through members, map keys and list places. In the first row the unknown 9999 is taken out, 1
    // stays, and 18 is lifted from -4 to 1. In the last, one impossible level drops the whole
    // fight, so its kill count reads 0.
    const Case cases[]{
        {"gongfaData", R"({"9999":1,"1":1,"18":-4})", "dicGongFa", R"({"1":1,"18":1})"},
        {"CaiLiaoData", R"({"7":3,"123456789":1})", "dicCaiLiao", R"({"7":3})"},
        {"benMingData", R"({"equipOnlyid":5,"dicBenMingFeiJian":{"5":{"onlyid":5,"dicSuiPian":{"1":{"onlyid":6,"initialId":70101,"lv":9},"2":{"initialId":1}}}}})",
         "benMingData.dicAllSuiPian.1.6.lv", "9"},
        {"shenbinData", R"({"99101":{"list":[{"onlyid":4,"itemid":99101,"lv":3,"start":1,"index":9}]}})", "dicShenBin.99101.list.0.index", "0"},
        {"zhuangbeiData", R"({"1001":{"5":{"onlyid":5,"id":1001,"lv":9999,"equiped":1}},"77":{}})", "dicZhuangBei.1001.5.equiped", "1"},
        {"zongMenData", R"({"dicXinFa":{"5":1},"dicEquipXinFa":{"5":1,"41901":1},"dicEquipShentong":{"77777":1}})", "zongMenData.dicEquipXinFa", "{}"},
        {"NPCData", R"({"listNpc":[{"id":1,"lv":-3,"isFight":true,"listJingLi":[99999]}]})", "NPCData.listNpc.0.lv", "1"},
        {"petData", R"({"yutuLv":0,"longLv":3,"index":1})", "petData.index", "0"},
        {"recoveData", R"({"stageid":1,"lv":99999,"curKillNumber":38})", "recoveing.curKillNumber", "0"},
    };
    game.money = 77;
    game.lv = -1;
    game.strOpenSkill = "x,,9999,3";
    saveData();
    // The program is closed before the files are written, or its own saving could replace them.
    close();
    for (const Case& c : cases) folder.write(c.file + std::string(".txt"), c.json);
    start();
    // The .bad files must be on disk before they are read below.
    flushSaves();
    for (const Case& c : cases) {
        EXPECT_EQ(fieldpath::read(game, c.field), c.becomes) << c.file;
        EXPECT_EQ(folder.read(c.file + std::string(".txt.bad")), c.json);
    }
    EXPECT_EQ(game.benMingData.equipOnlyid, 0);
    EXPECT_EQ(game.lv, 1);
    // A sound value survives beside the broken level and skills of the same save.
    EXPECT_EQ(game.money, 77);
    EXPECT_EQ(game.strOpenSkill, "3");
    EXPECT_TRUE(folder.has("preferences.json.bad"));
    EXPECT_TRUE(dismissWarning());
    restart(0);
    EXPECT_FALSE(dismissWarning());                    // what was mended stays so
    expectPlayable();
}

TEST_F(SaveRulesTest, WhatHasReachedItsLastLevelStaysThere) {
    const auto lastOf = [](const std::string& values) { return Helper::getSplitArray(values).back(); };
    Player::run("rich");
    // The rich player must pass first, so that a complaint at the end can only come from the top
    // levels.
    ASSERT_EQ(fitToTables(game), "");
    game.lv = SD::break_Dic.count();
    // Levels start at 1 and each part of the text leads one further, so three parts end at level
    // 4. A limit that is one too low would take the last level from a player who had earned it.
    for (const auto& [id, hero] : SD::hero_Dic) game.dicHeroMingZuo[id] = text::split(hero.upgrade, '|').count() + 1;
    for (const auto& [id, star] : SD::gongfa_Dic) game.dicGongFa[id] = topLevelOf(star);
    for (const auto& [id, art] : SD::zongmen_xinfa_dic) game.zongMenData.dicXinFa[id] = art.upgrades.count();
    for (const auto& [id, pet] : SD::pet_Dic) game.petData.dicPets[id] = kTopPetLevel;
    for (const auto& [item, owned] : game.dicShenBin)
        for (const Shared<shengbinLV>& copy : owned.list) copy->lv = weapons::kTopLevel, copy->start = weapons::kTopStar;
    for (const auto& [id, row] : SD::zhuangbei_Dic) addZhuangBei(id, ZhuangBeiCtrl::kBestQuality, lastOf(row.lvLimit), 0);
    for (const auto& [id, row] : SD::qiLingDic) {
        // The piece is stored under the same number that it carries, taken from the game's counter
        // so that it meets no other.
        const int number = getOnlyId(game);
        game.danyaoSys.qiLingDBSV->dicQiLing.set(number, QILingData{.onlyId = number, .id = id, .lv = lastOf(row.lvmax)});
    }
    EXPECT_EQ(fitToTables(game), "");
}

TEST_F(SaveRulesTest, APlayerMadeOfArbitraryNumbersCanBePlayed) {
    // A small start, one near the top of a 32-bit int, where a little arithmetic overflows, and a
    // negative one.
    for (const int first : {1, 2'000'000'000, -100'000}) {
        SCOPED_TRACE(first);
        Filler{.next = first}.fill(game);
        saveData();
        saveRecoveing();
        restart(0);
        EXPECT_TRUE(dismissWarning());
        // Several records are damaged at once, so there may be more boxes, and all must be gone
        // before he enters.
        while (dismissWarning()) {}
        expectPlayable();
    }
}

TEST_F(SaveRulesTest, ALostLevelBeginsNoNewGame) {
    game.dicCaiLiao[7] = 3;
    // The piece has number 316 while the counter is set back to 1. After the restart the counter
    // must stand above every number in use, at 317.
    game.dicZhuangBei[1001][316] = zhuangbeiLV{.onlyid = 316, .id = 1001, .lv = 1, .quality = 1};
    game.lv = 0;
    game.onlyID = 1;
    saveData();
    restart(0);
    EXPECT_TRUE(dismissWarning());
    EXPECT_EQ(game.onlyID, 317) << "no new piece takes an old one's place";
    enter();
    // Level 0 would otherwise begin a new game at the entry, and the bag would be empty.
    EXPECT_EQ(game.dicCaiLiao.get(7, 0), 3);
    // Spirits draw from the same counter, so 400 moves it to 401.
    game.danyaoSys.qiLingDBSV.emplace().dicQiLing.set(400, QILingData{.onlyId = 400, .id = SD::qiLingDic.keys()[0], .lv = 1});
    EXPECT_NE(fitToTables(game), "");
    EXPECT_EQ(game.onlyID, 401) << "nor a new spirit";
}

TEST_F(SaveRulesTest, AnArtThatWasNeverLearntIsNotWornAndAStoneHasALevel) {
    game.zongMenData.dicShentong = {{40102, 1}};
    // 40101 is worn without having been learnt, while 40102 is both, so only 40102 may stay.
    game.zongMenData.dicEquipShentong = {{40101, 1}, {40102, 1}};
    game.danyaoSys.fushiLv[101] = -3;
    EXPECT_NE(fitToTables(game), "");
    EXPECT_EQ(game.zongMenData.dicEquipShentong.keys(), List<int>{40102}) << "no list would show the other, to take it off";
    EXPECT_EQ(game.danyaoSys.fushiLv.get(101, 0), 1);
}

TEST_F(SaveRulesTest, NothingWaitsForYearsAfterAClockThatWasFarAhead) {
    constexpr double kDay = 24 * 3600;
    const int pill = SD::make_Dic.keys()[0];
    // Sets the times in player and cave to a moment ahead seconds from now, as if he had played
    // with a wrong clock. The cave is saved apart, since saveData is given the player alone.
    const auto playAt = [pill](double ahead) {         // s
        const double then = Clock::utcNow() + ahead * 1000;
        game.lastFreeChoukaTick = game.NPCData.lastZLDGTiliTick = game.zongMenData.lastStartTime = then;
        game.danyaoSys.Making[1] = {.danfangid = pill, .startMakeTime = then, .danyaoNum = 1};
        game.danyaoSys.eating[pill] = {.danYaoId = pill, .endTime = then};
        LocalTime moment = LocalTime::now();
        moment.date.ms += int64_t(ahead) * 1000;
        game.danyaoSys.nextFreshTime = moment;
        game.NPCData.listNpcDongFu = {npcInfo{.lastCalTime = moment}};
        game.danyaoSys.neiguanData = neiGuanData{.startTime = moment};
        PlayerData cave{.SavedTime = moment, .OfferCreateTime = moment};
        cave.merChantData.emplace().lastMerFreshTime = then;
        FileDataStorageHelper::SaveData(PlayerData::saveString, cave);
        saveData();
    };
    const auto latestInCave = [] {
        const PlayerData cave = *FileDataStorageHelper::LoadData<PlayerData>(PlayerData::saveString);
        return std::max(cave.OfferCreateTime.utc(), cave.merChantData->lastMerFreshTime);
    };
    playAt(kDay);
    restart(0);
    EXPECT_GT(game.danyaoSys.nextFreshTime.utc(), Clock::utcNow()) << "the next midnight is an honest moment";
    EXPECT_LE(latestInCave(), Clock::utcNow()) << "in the cave nothing begins later";
    // With 9000 days ahead, waiting for the clock to catch up would take over 24 years.
    playAt(9000 * kDay);
    const double end = game.danyaoSys.eating.at(pill).endTime, practised = game.NPCData.listNpcDongFu[0]->lastCalTime.utc();
    restart(0);
    EXPECT_FALSE(dismissWarning());                    // nothing is wrong with the save
    // Waits are counted from these moments, so they are drawn back to now at the latest.
    for (const double moment : {game.lastFreeChoukaTick, game.NPCData.lastZLDGTiliTick, game.zongMenData.lastStartTime,
                                game.danyaoSys.Making.at(1).startMakeTime, game.danyaoSys.nextFreshTime.utc(), latestInCave()})
        EXPECT_LE(moment, Clock::utcNow());
    // The pill's end keeps its value, as it is no start of a wait.
    EXPECT_EQ(game.danyaoSys.eating.at(pill).endTime, end);
    // Up to these moments time has already been paid. Drawing them back would pay the same stretch
    // again, so they stay ahead.
    for (const LocalTime& countedUpTo : {game.NPCData.listNpcDongFu[0]->lastCalTime, game.danyaoSys.neiguanData->startTime,
                                         FileDataStorageHelper::LoadData<PlayerData>(PlayerData::saveString)->SavedTime})
        EXPECT_EQ(countedUpTo.utc(), practised) << "that time doesn't count twice";
}

TEST_F(SaveRulesTest, ASnapshotWithNumbersBeyondAnyFightIsDropped) {
    const recoveFightStage sound{.stageid = 1, .lv = 2, .HP = 5, .listaAllMonster = {{.monsterId = 101, .MAXHP = 9, .HP = 9}}};
    game.recoveing = sound;
    // The unchanged fight passes, so each refusal below comes from the one field written there.
    EXPECT_EQ(fitToTables(game), "");
    for (const auto& [field, value] : {std::pair{"posX", "1e30"}, {"listaAllMonster.0.x", "1e10"}, {"buffLVXINGZHELay", "2147483647"},
                                       {"listaAllMonster.0.monsterId", "99999"}, {"listaAllMonster.0.maxSpeed", "-1"}, {"flyTimes", "-1"}}) {
        // The refused fight was emptied, so each row begins with the sound one again.
        game.recoveing = sound;
        fieldpath::write(game.recoveing, field, value);
        EXPECT_NE(fitToTables(game), "") << field;
        // One impossible number drops the whole fight, instead of being mended by itself.
        EXPECT_EQ(game.recoveing.stageid, 0);
    }
}
