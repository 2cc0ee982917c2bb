/*
 * Changes the global `game`, has it saved to the files in `folder`, starts again and checks what
 * LoadGameData brings back. Between the two starts a test may damage files, change the account id
 * or move the clock, and afterwards it reads saveWarnings() for what the player is told. Pending
 * writes are flushed or the saves closed before a file is changed by hand, since a write still
 * waiting would go over it. The cloud tests pass the player through the text of a cloudSaver
 * instead.
 */
#include "support/StateTest.h"
#include "engine/data/Cipher.h"
#include "state/Cloud.h"
#include "state/Counters.h"
#include "state/Moments.h"
#include "state/OnDisk.h"
#include "state/records/PlayerData.h"
#include "state/Filled.h"

using SavesTest = StateTest;

// What a save holds of the player.
static std::string saved() {
    // preparData fills the snapshot from `game`. The two texts are joined only to be compared, so
    // that a change in either is noticed.
    cloudSaver all;
    all.preparData();
    return toJson(all) + toJson(game.recoveing);
}

// All of the player that has to outlive the game, by field.
static std::map<std::string, std::string> lasting() {
    std::map<std::string, std::string> values;
    // Once false it stays false, so the order of the fields in GameRuning counts: a saved field
    // that is put behind bCloseShouDongUpgrade is no longer compared by the tests that use this
    // map.
    bool lasts = true;
    GameRuning::fields(game, [&](const std::string& name, const auto& value) {
        if (name == "bCloseShouDongUpgrade") lasts = false;  // its switch saves it; the fields behind it live as long as the game
        if (lasts) values[name] = toJson(value);
    });
    return values;
}

static GameRuning rich() {
    GameRuning player = Filler{.entries = 3}.filled<GameRuning>();
    player.lv = 44;
    // 2^53 - 1, the end of the range in which a double holds every integer. A gas that went
    // through a float on its way to disk would come back changed.
    player.gas = 9'007'199'254'740'991;
    player.strOpenHero = "1,4,9";
    player.zongMenData.dicFuFa.clear();
    // The ticks lie 1 ms before the time of the tests' clock. With ticks of an earlier day,
    // loading would set today's counts to 0, as ADayLaterTodaysCountsStartAnew shows, and the
    // filled counts would not come back.
    for (double GameRuning::*tick : {&GameRuning::lasttodayTick, &GameRuning::lasttodayFu1Fu2Tick, &GameRuning::lasttodayInfiTick,
                                     &GameRuning::lasttodayTupoTick, &GameRuning::lasttodayADTick, &GameRuning::lasttodayChouKaTick,
                                     &GameRuning::lasttodayTongGuanTick, &GameRuning::lasttodayWuJingWaPianGetTick,
                                     &GameRuning::lasttodayShengBinShengJI})
        player.*tick = 1'767'600'000'123 - 1;  // today
    return player;
}

TEST_F(SavesTest, AKilledGameComesBackToTheLastDigit) {
    play([] { game = rich(); });
    // Both run before `before` is taken, so that what they change is already in it and the values
    // after the restart can be compared text by text.
    migrate(game);
    bringBackMoments(game);
    saveRecoveing();
    saveData();
    flushSaves();
    const auto before = lasting();
    game.money = 5;  // not saved
    restart();
    ASSERT_TRUE(LoadGameData());
    // `before` was taken without this entry. Once it is removed the two dictionaries have to be
    // equal again, and a false result means that the login was not counted.
    EXPECT_TRUE(game.dicPerDayDoData.remove(10));  // counts this login
    for (const auto& [name, value] : lasting()) EXPECT_EQ(value, before.at(name)) << name;
    EXPECT_TRUE(saveWarnings().empty());
}

TEST_F(SavesTest, AFirstStartHasNoLevelAndANewGameAFreshPlayer) {
    ASSERT_TRUE(LoadGameData());
    EXPECT_EQ(game.lv, 0);
    EXPECT_EQ(game.curStageID, 1);
    EXPECT_EQ(game.strShenBinEquip, "0,0,0,0,0,0");
    // NewGameStart has to clear the first of these and leave the second as it is.
    game.dicCaiLiao[7] = 3;
    game.shenyinSet = 0;
    NewGameStart();
    flushSaves();
    restart();
    ASSERT_TRUE(LoadGameData());
    EXPECT_EQ(game.lv, 1);
    EXPECT_EQ(game.tili, 60);
    EXPECT_EQ(game.strOpenHero, "1");
    EXPECT_EQ(game.strOpenSkill, "3");
    EXPECT_EQ(game.lastCalTick, 1'767'600'000'123);
    EXPECT_EQ(game.shenyinSet, 0);
    EXPECT_TRUE(game.dicCaiLiao.empty());
    EXPECT_EQ(getTodayDoNum(game, DayCounter::Logins), 2);  // the first start and this one
}

TEST_F(SavesTest, NothingIsWrittenBeforeTheFilesWereRead) {
    play([] { game.money = 77; game.dicCaiLiao[7] = 3; });
    restart();
    SD::loadIsOk = false;
    EXPECT_FALSE(LoadGameData());
    // The option has to get through, but not the records: dicCaiLiao was not read in this start,
    // and writing it now would replace the 3 on disk.
    game.shenyinSet = 0;
    SaveCaiLiao();  // the login screen's options; any call will do
    flushSaves();
    SD::loadIsOk = true;
    ASSERT_TRUE(LoadGameData());
    EXPECT_EQ(game.money, 77);
    EXPECT_EQ(game.dicCaiLiao.get(7, 0), 3);
    EXPECT_EQ(game.shenyinSet, 0);
}

TEST_F(SavesTest, EveryAccountIdMakesAKey) {
    // Ids of 16, 24 and 32 characters have the lengths of AES keys. The others don't, and must
    // make a key all the same.
    for (const std::string id : {"0123456789abcdef", "0123456789abcdef01234567", "0123456789abcdef0123456789abcdef",
                                 kAccountId, "旅人", ""}) {
        const std::string sealed = AESUtils::Encrypt("{}", id);
        // Two characters are padded to one AES block of 16 bytes, which is 32 hex digits.
        EXPECT_EQ(sealed.size(), 32u) << id;
        EXPECT_EQ(AESUtils::Decrypt(sealed, id), "{}");
        // A wrong id gives an empty text and no exception.
        EXPECT_EQ(AESUtils::Decrypt(sealed, "another"), "");
    }
    // An id of 16 characters is itself the key. If that changed, files sealed with such an id
    // could no longer be read.
    EXPECT_EQ(AESUtils::Encrypt("{}", "0123456789abcdef"), cipher::hex(cipher::aesEcb("{}", "0123456789abcdef")));
}

TEST_F(SavesTest, AllFilesGoOverToANewAccountId) {
    play([] { game.dicCaiLiao[7] = 3; game.strOpenHero = "1,9"; });
    FileDataStorageHelper::SaveData("PlayerData", PlayerData{.PlayerTechRank = 4});
    const auto expectAll = [] {
        ASSERT_TRUE(LoadGameData());
        EXPECT_EQ(game.dicCaiLiao.get(7, 0), 3);
        EXPECT_EQ(game.strOpenHero, "1,9");
        EXPECT_EQ(FileDataStorageHelper::LoadData<PlayerData>("PlayerData")->PlayerTechRank, 4);
        EXPECT_TRUE(saveWarnings().empty());
    };
    flushSaves();
    folder->write("CaiLiaoData-copy.txt", "aes_12");   // a damaged copy costs nothing, and is made anew
    changeAccountId("63ac7f0e9b1d4a529a6e0c1d");
    EXPECT_TRUE(saveWarnings().empty());
    restart();
    expectAll();
    changeAccountId("another id");
    flushSaves();
    // Now the file itself is damaged, so the 3 can come only from a copy. That copy must therefore
    // have been made anew after its damage above, and sealed with the latest id.
    folder->write("CaiLiaoData.txt", "aes_12");
    restart();
    ASSERT_TRUE(LoadGameData());
    EXPECT_EQ(game.dicCaiLiao.get(7, 0), 3);
}

TEST_F(SavesTest, ANewAccountIdOutlivesTheLossOfThePreferences) {
    play([] { game.dicCaiLiao[7] = 3; });
    restart();
    ASSERT_TRUE(LoadGameData());
    changeAccountId("63ac7f0e9b1d4a529a6e0c1d");
    flushSaves();
    // The last start was before the change of id, yet the new id has to come back: with the former
    // one CaiLiaoData.txt could not be decrypted.
    for (const char* name : {"preferences.json", "preferences.copy.json"}) folder->write(name, "{");
    restart();
    ASSERT_TRUE(LoadGameData());
    EXPECT_EQ(accountId(), "63ac7f0e9b1d4a529a6e0c1d");
    EXPECT_EQ(game.dicCaiLiao.get(7, 0), 3);
}

TEST_F(SavesTest, AFileThatCantBeReadIsKeptAndTheRestGoesOn) {
    const std::string foreign = "aes_" + AESUtils::Encrypt(R"({"7":3})", "somebody else's account");
    // `deep` is nested 100,000 levels, which would exhaust the stack of a reader that calls itself
    // for each level without a limit. `hole` has null where a record belongs.
    const std::string deep = std::string(100'000, '['), hole = R"({"1001":{"5":null}})";
    // In order: too short for a block, nothing behind the prefix, an empty file, another account's
    // file, no hex digits, the two from above, a text in place of a dictionary, and bytes that are
    // not UTF-8. The last one needs its length given, since it contains a zero byte.
    for (const std::string& bad : {std::string("aes_12"), std::string("aes_"), std::string(), foreign, std::string("aes_xyz!"), deep, hole,
                                  std::string(R"({"1001":"text"})"), std::string("\xff\xfe\0\1", 4)}) {
        SCOPED_TRACE(bad.substr(0, 40));
        play([] { game.money = 77; game.dicZhuangBei[1001][5] = zhuangbeiLV{.onlyid = 5, .id = 1001}; });
        closeSaves();
        folder->write("zhuangbeiData.txt", bad);
        // The file that the round before set aside has to go, so that the one read below is from
        // this round.
        std::filesystem::remove(folder->path + "zhuangbeiData.txt.bad");
        openSaves(folder->path);
        ASSERT_TRUE(LoadGameData());
        EXPECT_EQ(game.money, 77);
        EXPECT_TRUE(game.dicZhuangBei.empty());
        ASSERT_EQ(saveWarnings().count(), 1);
        EXPECT_NE(saveWarnings()[0].find("装备"), std::string::npos);
        flushSaves();
        EXPECT_EQ(folder->read("zhuangbeiData.txt.bad"), bad);
        // Without this the next round would count two warnings.
        saveWarnings().clear();
    }
}

TEST_F(SavesTest, AValueOfAWrongKindCostsNoMoreThanItself) {
    play([] { game.money = 77; });
    closeSaves();
    // Without the copies, what comes back can come only from the files changed below.
    for (const char* name : {"CaiLiaoData-copy.txt", "PlayerData-copy.txt", "preferences.start.json"}) std::filesystem::remove(folder->path + name);
    // The text "4" can be read as a number and becomes 4, while the list under 9 can't and is
    // dropped alone: {"7":3,"8":4} remains.
    folder->write("CaiLiaoData.txt", R"({"7":3,"8":"4","9":[]})");
    folder->write("PlayerData.txt", R"({"PlayerTechRank":4,"nutritiveValue":"much"})");
    std::string preferences = folder->read("preferences.json");
    // The 9 is the length of "tili":60 with its quotes. Both preferences files get the same text,
    // so neither can make up for the other.
    preferences.replace(preferences.find("\"tili\":60"), 9, "\"tili\":[]");
    for (const char* name : {"preferences.json", "preferences.copy.json"}) folder->write(name, preferences);
    // The first opening repairs and tells. The second must find the repaired files and say
    // nothing.
    for (const bool told : {true, false}) {
        SCOPED_TRACE(told);
        game = {};
        openSaves(folder->path);
        ASSERT_TRUE(LoadGameData());
        EXPECT_EQ(accountId(), kAccountId);
        EXPECT_EQ(game.lv, 1);
        EXPECT_EQ(game.money, 77);
        EXPECT_EQ(toJson(game.dicCaiLiao), R"({"7":3,"8":4})");
        EXPECT_EQ(FileDataStorageHelper::LoadData<PlayerData>("PlayerData")->PlayerTechRank, 4);
        const List<std::string> warnings = std::exchange(saveWarnings(), {});
        ASSERT_EQ(warnings.count(), told ? 2 : 0);
        // `!told ||` also keeps the empty list of the second round from being indexed.
        EXPECT_TRUE(!told || warnings[1].starts_with("“材料”“洞府”的存档中有无效的内容，已修正"));
        closeSaves();
    }
    EXPECT_EQ(folder->read("PlayerData.txt.bad"), R"({"PlayerTechRank":4,"nutritiveValue":"much"})");
    // A second file set aside would mean that the repaired record was found faulty again.
    EXPECT_FALSE(folder->has("PlayerData.txt.bad2"));
}

TEST_F(SavesTest, ADamagedOrLostRecordComesBackAsTheLastStartFoundIt) {
    play([] { game.dicCaiLiao[7] = 3; });
    FileDataStorageHelper::SaveData("PlayerData", PlayerData{.PlayerTechRank = 4});
    for (const bool deleted : {false, true}) {
        SCOPED_TRACE(deleted);
        flushSaves();
        // This start finds both records whole, and its backup is what the next start falls back
        // on. In the second round it also shows that the records restored in the first were
        // written back, as no warning may come.
        restart();
        ASSERT_TRUE(LoadGameData());
        EXPECT_TRUE(saveWarnings().empty());
        flushSaves();
        for (const char* name : {"CaiLiaoData.txt", "PlayerData.txt"}) {
            if (deleted) std::filesystem::remove(folder->path + name);
            else folder->write(name, "aes_12");
        }
        restart();
        ASSERT_TRUE(LoadGameData());
        EXPECT_EQ(game.dicCaiLiao.get(7, 0), 3);
        EXPECT_EQ(FileDataStorageHelper::LoadData<PlayerData>("PlayerData")->PlayerTechRank, 4);
        ASSERT_EQ(saveWarnings().count(), 1);
        EXPECT_TRUE(std::exchange(saveWarnings(), {})[0].starts_with("“材料”“洞府”的存档已损坏或丢失，已用上次启动时的备份恢复"));
        EXPECT_TRUE(saveHasLoss());
    }
    // A new game must not leave the former backup in use: otherwise the damaged file would be
    // replaced with the 3 materials of the player before.
    NewGameStart();
    flushSaves();
    folder->write("CaiLiaoData.txt", "aes_12");
    restart();
    ASSERT_TRUE(LoadGameData());
    EXPECT_TRUE(game.dicCaiLiao.empty()) << "of the game before";
}

TEST_F(SavesTest, ThePlayerSurvivesAnyDamageToEitherPreferencesFile) {
    play([] { game.money = 77; game.dicCaiLiao[7] = 3; });
    // Each change hits the first place where the text is found. Some break the JSON; others, such
    // as 77 to 76, leave it well formed, so parsing alone can't tell which of the two files is
    // right.
    const std::pair<std::string, std::string> changes[]{{"\"lv\"", "\"lw\""}, {"5f0c2a1e", "5f0c2a1f"}, {"\"money\":77", "\"money\":76"},
                                                        {"\"sum\"", "\"sun\""}, {"\"text\"", "\"te"}, {"{", "{}\0"}};
    for (const std::string name : {"preferences.json", "preferences.copy.json"})
        for (const auto& [what, by] : changes) {
            SCOPED_TRACE(name + by);
            closeSaves();
            std::string text = folder->read(name);
            // replace() changes `text` itself, so from here on it is the damaged text, which is
            // expected in the .bad file below.
            folder->write(name, text.replace(text.find(what), what.size(), by));
            game = {};
            openSaves(folder->path);
            ASSERT_TRUE(LoadGameData());
            EXPECT_EQ(game.lv, 1);
            EXPECT_EQ(game.money, 77);
            EXPECT_EQ(game.dicCaiLiao.get(7, 0), 3);
            EXPECT_EQ(std::exchange(saveWarnings(), {}).count(), 1);
            flushSaves();
            EXPECT_EQ(folder->read(name + ".bad"), text);
            // The file that was still whole has replaced the damaged one, so the next round starts
            // with two equal files again.
            EXPECT_EQ(folder->read("preferences.json"), folder->read("preferences.copy.json"));
            std::filesystem::remove(folder->path + name + ".bad");
        }
}

TEST_F(SavesTest, WithoutBothPreferencesFilesThePlayerComesBackAsTheLastStartFoundHim) {
    play([] { game.money = 77; });
    for (const bool deleted : {false, true}) {
        SCOPED_TRACE(deleted);
        restart();
        // The money was saved before the last start, so the backup of that start has it. The
        // material is saved after it, but in a file of its own, which the damage below doesn't
        // touch.
        play([] { game.dicCaiLiao[7] = 3; });
        closeSaves();
        for (const char* name : {"preferences.json", "preferences.copy.json"}) {
            if (deleted) std::filesystem::remove(folder->path + name);
            else folder->write(name, "{");
        }
        game = {};
        openSaves(folder->path);
        ASSERT_TRUE(LoadGameData());
        EXPECT_EQ(accountId(), kAccountId);
        EXPECT_EQ(game.lv, 1);
        EXPECT_EQ(game.money, 77);
        EXPECT_EQ(game.dicCaiLiao.get(7, 0), 3);
        EXPECT_EQ(std::exchange(saveWarnings(), {}).count(), 1);
        EXPECT_TRUE(saveHasLoss());
    }
}

TEST_F(SavesTest, ARecordWhoseFileIsGoneIsToldOnce) {
    play([] { game.dicCaiLiao[7] = 3; });
    closeSaves();
    // No start came between saving and deleting, so there is no backup with the material, and the
    // warning speaks of a lost file and not of a restored one.
    std::filesystem::remove(folder->path + "CaiLiaoData.txt");
    for (const int told : {1, 0}) {
        restart();
        ASSERT_TRUE(LoadGameData());
        const List<std::string> warnings = std::exchange(saveWarnings(), {});
        ASSERT_EQ(warnings.count(), told);
        EXPECT_TRUE(told == 0 || warnings[0].starts_with("“材料”的存档文件已丢失"));
        // The loss stays on record in the second round, though the player is not told again.
        EXPECT_TRUE(saveHasLoss());
        flushSaves();
    }
}

TEST_F(SavesTest, AFailingDiskIsToldOnceAndSoIsItsRecovery) {
    play([] {});
    std::filesystem::create_directory(folder->path + "preferences.json~");  // nothing can be written there
    for (int i = 0; i < 3; ++i) {
        ++game.money;
        saveData();
        EXPECT_FALSE(flushSaves());
        saveFrame();
        // The bool counts as a number: one warning in the first round, none in the two after it.
        EXPECT_EQ(std::exchange(saveWarnings(), {}).count(), i == 0);
    }
    std::filesystem::remove(folder->path + "preferences.json~");
    // Nothing calls saveData again, so flushSaves itself has to repeat the write that failed. The
    // money of 3 after the restart proves that the latest state was written.
    EXPECT_TRUE(flushSaves());
    saveFrame();
    EXPECT_EQ(saveWarnings().count(), 1);
    restart();
    ASSERT_TRUE(LoadGameData());
    EXPECT_EQ(game.money, 3);
}

TEST_F(SavesTest, NumbersOfOldKindsAndPlainTextsAreRead) {
    play([] {});
    restart();
    myPlayerPrefs::SetInt("gas", 123'456'789);
    // A float can't hold 1.5e12 exactly: the nearest is 1,500,000,026,624. The check below
    // therefore compares with the float too.
    myPlayerPrefs::SetFloat("lastShareTick", 1.5e12f);
    myPlayerPrefs::SetString("openHero", "1,2");
    FileDataStorageHelper::DeleteSavedData("CaiLiaoData");
    // Flushed before the plain file is put in place, so that the deletion can't remove it later.
    flushSaves();
    folder->write("CaiLiaoData.txt", R"({"7":3})");
    ASSERT_TRUE(LoadGameData());
    EXPECT_EQ(game.gas, 123'456'789);
    EXPECT_EQ(game.lastShareTick, 1.5e12f);
    EXPECT_EQ(game.strOpenHero, "1,2");
    EXPECT_EQ(game.dicCaiLiao.get(7, 0), 3);
    flushSaves();
    EXPECT_TRUE(myPlayerPrefs::GetString("openHero").starts_with("aes_"));
    EXPECT_TRUE(folder->read("CaiLiaoData.txt").starts_with("aes_"));
}

TEST_F(SavesTest, AListOfHeroesThatCantBeReadIsKept) {
    play([] { game.strOpenHero = "1,9"; });
    restart();
    // Two bytes are no AES block, so this can't be decrypted. The list becomes empty, and the
    // stored text moves to openHero.bad instead of being overwritten.
    myPlayerPrefs::SetString("openHero", "aes_0011");
    ASSERT_TRUE(LoadGameData());
    EXPECT_EQ(game.strOpenHero, "");
    EXPECT_EQ(saveWarnings().count(), 1);
    flushSaves();
    EXPECT_EQ(myPlayerPrefs::GetString("openHero.bad"), "aes_0011");
}

TEST_F(SavesTest, OldRecordsAreBroughtUpToDate) {
    play([] {
        game.curStageID = 11;
        game.zongMenData.dicFuFa = {{5, 1}};
        game.zongMenData.dicEquipFuFa = {{0, 5}};
        game.zongMenData.dicEquipGongFa[1].dicEquipFuFa[0] = 5;
        game.zongMenData.dicEquipNewFuFa[0] = 31;
        // The ids 0 and -3 are replaced, counting on from onlyid 3: first listNpcDongFu gets 4,
        // then listNpc gets 5. The valid 3 is thus not given twice.
        game.NPCData = {.listNpc = {npcInfo{.id = 0}, npcInfo{.id = 3}}, .onlyid = 3};
        game.NPCData.listNpcDongFu.add(npcInfo{.id = -3});
        game.petData = {};
    });
    restart();
    ASSERT_TRUE(LoadGameData());
    EXPECT_EQ(game.dicCaiLiao.get(600012, 0), 1);
    EXPECT_TRUE(game.zongMenData.dicFuFa.empty());
    EXPECT_TRUE(game.zongMenData.dicEquipFuFa.empty());
    EXPECT_TRUE(game.zongMenData.dicEquipGongFa.at(1).dicEquipFuFa.empty());
    EXPECT_EQ(game.zongMenData.dicEquipNewFuFa.get(0, 0), 31);
    EXPECT_EQ(game.NPCData.listNpcDongFu[0]->id, 4);
    EXPECT_EQ(game.NPCData.listNpc[0]->id, 5);
    EXPECT_EQ(game.NPCData.SelectedMapId, 1);
    EXPECT_EQ(toJson(game.petData), R"({"yutuLv":1,"longLv":1,"index":1,"dicPets":{}})");
}

TEST_F(SavesTest, APetRecordThatIsMissingComesFromTheOldLevel) {
    play([] { game.curStageID = 10; });
    restart();
    // The old place of the level, in the preferences. It is used because the record is deleted
    // below; the other members get 1.
    myPlayerPrefs::SetInt("yutuLv", 3);
    FileDataStorageHelper::DeleteSavedData("petData");
    flushSaves();
    restart();
    ASSERT_TRUE(LoadGameData());
    EXPECT_EQ(toJson(game.petData), R"({"yutuLv":3,"longLv":1,"index":1,"dicPets":{}})");
}

TEST_F(SavesTest, ADayLaterTodaysCountsStartAnew) {
    play([] {
        game.todayKill = game.totalKill = 9;
        game.todayTupo = game.totalTupo = 2;
        // The counts belong to the day of these ticks, so the ticks have to be of the day on which
        // the counts were made.
        game.lasttodayTick = game.lasttodayTupoTick = Clock::utcNow();
    });
    addPerDayDoData(game, DayCounter::AdvertDraws, 3);
    flushSaves();
    // A full day changes the date at whatever hour the test's clock stands.
    Clock::advance(24 * 3600);
    restart();
    ASSERT_TRUE(LoadGameData());
    EXPECT_EQ(game.todayKill, 0);
    EXPECT_EQ(game.totalKill, 9);
    EXPECT_EQ(game.todayTupo, 0);
    EXPECT_EQ(game.totalTupo, 2);
    EXPECT_EQ(getTodayDoNum(game, DayCounter::AdvertDraws), 0);
    EXPECT_EQ(getTotalDoNum(game, DayCounter::AdvertDraws), 3);
}

TEST_F(SavesTest, DisciplesThatCanWaitAreWrittenWhenTheirPauseEnds) {
    play([] {});
    // Moves the game's clock on and lets the saves do their work of one frame.
    const auto frame = [](double seconds) { gameClock.flyTimes += seconds; saveFrame(); };
    const auto stored = [] { return FileDataStorageHelper::LoadData<npcData>("NPCData")->zengSongTimes; };
    frame(10);
    game.NPCData.zengSongTimes = 1;
    saveNpcData(false);
    frame(0.02);
    EXPECT_EQ(stored(), 1);
    game.NPCData.zengSongTimes = 2;
    saveNpcData(false);
    // One second after the first write is still within the pause, so the file keeps 1. With the
    // 2.1 seconds below 3.1 have passed, and 2 is written.
    frame(1);
    EXPECT_EQ(stored(), 1);
    frame(2.1);
    EXPECT_EQ(stored(), 2);
    game.NPCData.zengSongTimes = 3;
    // With true it doesn't wait: 0.02 seconds after the last write the 3 is stored.
    saveNpcData(true);
    frame(0.02);
    EXPECT_EQ(stored(), 3);
}

TEST_F(SavesTest, WhatChangedWithoutASaveIsTold) {
    play([] {});
    EXPECT_EQ(unsavedRecords(), List<std::string>{});
    ++game.NPCData.zengSongTimes;
    // This one is changed and no save is asked for, so it alone is listed after the frame.
    ++game.danyaoSys.curJiTuiDian;
    saveNpcData(false);                                // this record is saved later, but somebody has asked for it
    saveFrame();
    EXPECT_EQ(unsavedRecords(), List<std::string>{DanYaoSystem::saveString});
    SaveDanYaoSystem();
    saveFrame();
    EXPECT_EQ(unsavedRecords(), List<std::string>{});
}

TEST_F(SavesTest, AWornRelicIsOneOfThoseOwned) {
    play([] {
        const Shared<jiuxiuData> ring = jiuxiuData{.curLv = 2, .config = {.id = 5, .type = 1}, .isEquip = true};
        // The first relic equals the ring but for isEquip. In the files the worn one is stored
        // twice, in the inventory and in the dictionary, and loading has to join it to the second
        // entry here, not to the first.
        game.danyaoSys.equipJiuxiu_Inventory = List<Shared<jiuxiuData>>{jiuxiuData{.curLv = 2, .config = {.id = 5, .type = 1}}, ring};
        game.danyaoSys.equipJiuxiu_dic[1] = ring;
    });
    restart();
    ASSERT_TRUE(LoadGameData());
    EXPECT_EQ(game.danyaoSys.equipJiuxiu_dic.at(1), game.danyaoSys.equipJiuxiu_Inventory[1]);
}

// ---- Cloud ---------------------------------------------------------------------------------------------------------

TEST_F(SavesTest, ACloudSnapshotCarriesThePlayerToAnotherDevice) {
    play([] { game = rich(); game.onlyID = 500; });
    migrate(game);
    bringBackMoments(game);
    game.lastFreeChoukaTick = Clock::utcNow();
    const auto had = lasting();
    cloudSaver sent;
    sent.preparData();
    // Taken before the tick is moved ahead: after the download the tick has to be back at now,
    // which is the value in `text`.
    const std::string text = cloudSaver::convertToJson(sent);
    sent.lastFreeChoukaTick += 1e12;                   // set while its clock was years ahead: it becomes now

    folder = newFolder();
    game = {};
    openSaves(folder->path);
    myPlayerPrefs::SetString("UUID", kAccountId);
    play([] { game.onlyID = 800; game.money = 123; });
    cloudSaver::convertToCloudSave(toJson(sent)).convertToGame();
    EXPECT_EQ(game.onlyID, 800);
    // The device keeps its own onlyID, 800. It is set to the sender's only so that the comparisons
    // below can match.
    game.onlyID = 500;
    for (const auto& [field, value] : lasting())       // counts of the day and options stay behind: they are no records
        if (value.starts_with("{") && field != "recoveing") EXPECT_TRUE(value == had.at(field)) << field;
    // The battle is expected empty, because a download doesn't bring an unfinished one along.
    EXPECT_TRUE(saved() == text + toJson(recoveFightStage{}));
    flushSaves();
    restart();
    ASSERT_TRUE(LoadGameData());
    EXPECT_EQ(game.lv, 44);
    // The player who was replaced is kept, with his 123, and can be brought back.
    EXPECT_EQ(FileDataStorageHelper::LoadData<cloudSaver>("beforeCloud")->money, 123);
}

TEST_F(SavesTest, ADownloadedPlayerGetsNothingOfTheFormersAndGivesItBack) {
    const List<std::string> notes{"selectHeroid", "selectSkillid", "selectStageID", kUntold, kUntakenGas};
    play([] { game.gas = 5; });
    cloudSaver young;
    young.preparData();
    // The snapshot above holds 5 gas. From here on the device has 100 and notes of 40, which
    // belong to the player about to be replaced.
    play([] { game.gas = 100; });
    for (const std::string& note : notes) myPlayerPrefs::SetInt(note, 40);
    EXPECT_TRUE(staysDone(GuidedBy::Road, 9, true));
    young.convertToGame();
    for (const std::string& note : notes) EXPECT_EQ(myPlayerPrefs::GetInt(note), 0) << note;
    EXPECT_FALSE(staysDone(GuidedBy::Road, 9, false));
    // 100 from the record and 40 from kUntakenGas, so the download has to put that note into the
    // record before it clears it.
    FileDataStorageHelper::LoadData<cloudSaver>(cloudSaver::kBefore)->convertToGame(true);
    EXPECT_EQ(game.gas, 140);                          // with what he had not taken yet
}

TEST_F(SavesTest, ABadCloudTextChangesNothing) {
    play([] { game = rich(); });
    cloudSaver sent;
    sent.preparData();
    const std::string good = toJson(sent), before = saved();
    const auto with = [&](std::string_view what, std::string_view by) {
        std::string text = good;
        const size_t at = text.find(what);
        EXPECT_NE(at, text.npos) << what;
        return text.replace(at, what.size(), by);
    };
    // Besides broken JSON these are snapshots without a needed member, with a level out of range
    // or of the wrong kind, and with a key that is not a number.
    for (const std::string& text : {std::string(), std::string("null"), std::string("{}"), std::string("no_info_data"),
                                    good.substr(0, good.size() / 2), with("\"zongMenData\":", "\"old\":"), with("\"money\":", "\"old\":"),
                                    with("\"openHero\":", "\"old\":"), with("\"lv\":44", "\"lv\":4400"), with("\"lv\":44", "\"lv\":\"x\""),
                                    with("\"dicCaiLiao\":{", "\"dicCaiLiao\":{\"x\":1,")})
        EXPECT_THROW(cloudSaver::convertToCloudSave(text).convertToGame(), Failure) << text.substr(0, 50);
    // convertToGame has to check everything before it changes the first field: an exception
    // halfway would leave a mixture of two players.
    EXPECT_TRUE(saved() == before);
}

TEST_F(SavesTest, AnOldSnapshotLacksSomeRecords) {
    play([] { game.dicChapterData[1] = chapterData{.HP = 5}; });
    cloudSaver old;
    old.preparData();
    old.lv = 3;
    old.yutuLv = 3;
    // A missing petData is made from the old yutuLv, whereas missing chapters leave those on the
    // device as they are.
    old.petData.reset();
    old.dicChapterData.reset();
    cloudSaver::convertToCloudSave(toJson(old)).convertToGame();
    EXPECT_EQ(toJson(game.petData), R"({"yutuLv":3,"longLv":1,"index":1,"dicPets":{}})");
    EXPECT_EQ(game.dicChapterData.at(1)->HP, 5);
}
