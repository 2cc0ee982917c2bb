/*
 * Checks what happens when a copy map ends. Most tests set up reward rows and the player's state,
 * pass a result to settleCopyMap() through end(), and compare the rewards, the lines told to the
 * player and the counters kept in the saves. Several settle one fight after another, because daily
 * limits, first kills and best scores depend on the earlier ones. Others move the clock, take up a
 * battle that was broken off, or ask returnRoute() for the scene and talk that follow.
 */
#include "support/BattleFixture.h"
#include "config/StageType.h"
#include "engine/base/Clock.h"
#include "modes/copy/CopyMapRules.h"
#include "online/web/Events.h"
#include "state/Counters.h"
#include "state/EventRecord.h"
#include "state/SaveRules.h"
#include "state/Saves.h"
#include "state/Snapshot.h"
#include "state/service/Rankings.h"
#include "state/service/StageRules.h"
#include "state/service/Wallet.h"
#include "story/world/Journey.h"

// What the end of a copy map pays, and where it leads.

namespace {

class CopyMap : public BattleFixture {
protected:
    // Each test has saves in a folder of its own, so counters and records start empty.
    void SetUp() override { BattleFixture::SetUp(), openSaves(folder.path); }
    void TearDown() override { closeSaves(), BattleFixture::TearDown(); }

    // The default health of the boss is so high that no damage in these tests is cut down to it;
    // tests about that limit pass their own.
    static CopyMapReport end(int id, bool won, double damage = 0, int seconds = 60, double bossMaxHP = 1e18) {
        return settleCopyMap(game, {id, won, damage, bossMaxHP, seconds});
    }
    // Writes the rewards in the form of the config strings, as in "2:10,2:5", and gives an empty
    // string for none.
    static std::string paid(const CopyMapReport& report) {
        std::string all;
        for (const ItemInfo& item : report.rewards) all += (all.empty() ? "" : ",") + std::to_string(item.itemId) + ":" + std::to_string(item.itemCount);
        return all;
    }
};

TEST_F(CopyMap, ABossPaysTwiceADayAndTheFirstKillMore) {
    SD::bossfuben_reward_Dic[9] = {.id = 9, .reward_6 = "2:10", .passreward = "2:5"};
    const int64_t stones = game.lingshi, money = game.money;
    game.getMoneyCount = 7;
    game.getLinShiCount = 2;
    // The first kill adds passreward to the daily reward, the second brings reward_6 alone, and
    // the third is over the limit of two and brings nothing.
    EXPECT_EQ(paid(end(9, true, 0, 80)), "2:10,2:5");
    EXPECT_EQ(paid(end(9, true, 0, 50)), "2:10");
    EXPECT_EQ(paid(end(9, true, 0, 70)), "");
    EXPECT_EQ(game.lingshi, stones + 25 + 6);
    // Coins picked up in the fight are not under that limit: three fights at 7 make 21, the unpaid
    // third included.
    EXPECT_EQ(game.money, money + 21);
    // The counter is offset by the id of the boss. It keeps the least of 80, 50 and 70 seconds, so
    // a slower later kill doesn't replace it.
    EXPECT_EQ(getTodayDoNum(game, DayCounter::FastestKill + 9), 50);
    EXPECT_EQ(getTodayDoNum(game, DayCounter::TurtleKills), 3);
}

// keepsCoins() must agree with what settling really does, for the copy maps and stages in the
// config, so that no mode promises coins that it doesn't pay.
TEST_F(CopyMap, CoinsAreCountedWhereTheyArePaid) {
    const auto pays = [](int id, int stage) {
        const int64_t money = game.money;
        game.getMoneyCount = 1;
        game.curcopymapid = id;
        game.selectStageID = stage;
        const List<ItemInfo> rewards = end(id, true).rewards;
        int64_t paid = game.money - money;
        for (const ItemInfo& item : rewards)
            if (item.itemId == Currency::Copper) paid -= item.itemCount;
        EXPECT_EQ(keepsCoins(game), paid == 1) << id;
    };
    for (const auto& [id, row] : SD::copymap_Dic) pays(id, row.stage);
    for (const auto& [id, row] : SD::stage_Dic)
        if (row.type != StageType::Road && row.type != StageType::Guided) pays(id, id);
}

TEST_F(CopyMap, YesterdaysBossesDoNotCountToday) {
    SD::bossfuben_reward_Dic[9] = {.id = 9, .reward_6 = "2:10"};
    end(9, true), end(9, true);
    // Both paid fights of the day are used up, so a payment after this jump can only come from a
    // fresh count.
    Clock::advance(24 * 3600);
    EXPECT_EQ(paid(end(9, true)), "2:10");
    // The counter restarts at 1 for the new day and doesn't go on to 3.
    EXPECT_EQ(myPlayerPrefs::GetInt("todayFightTimes_copymap1"), 1);
}

TEST_F(CopyMap, AFightOverMidnightIsNotCountedWithThoseOfAnEarlierDay) {
    SD::bossfuben_reward_Dic[9] = {.id = 9, .reward_6 = "2:10"};
    end(9, true), end(9, true);
    Clock::advance(2 * 24 * 3600);
    // The fight began yesterday, while the two paid ones are from the day before that. The day of
    // its start has none yet, so it is paid. The tick is in milliseconds.
    game.enterCopyMapTick = Clock::utcNow() - 24 * 3600 * 1000.0;
    EXPECT_EQ(paid(end(9, true)), "2:10");
}

TEST_F(CopyMap, ALostBossPaysByTheBandOfItsDamage) {
    SD::bossfuben_reward_Dic[1] = {.id = 1, .stage_1 = "10,20", .reward_1 = "1:1", .stage_2 = "21,30", .reward_2 = "1:2"};
    // Both ends belong to a band: 20 is still in the first, and 21 opens the second.
    EXPECT_EQ(paid(end(1, false, 20)), "1:1");
    EXPECT_EQ(paid(end(1, false, 21)), "1:2");
}

TEST_F(CopyMap, AnIllusionBossCostsStaminaOnlyWhenItFalls) {
    SD::bossfuben_reward_Dic[3011] = {.id = 3011, .passreward = "2:1", .firstPassReward = "2:9", .perTimesGiveAward = 1};
    const int stamina = game.huanjingdata.tili;
    EXPECT_EQ(paid(end(3011, false)), "");
    // A defeat brings the advice to borrow a body, but whoever fought in one already isn't told to
    // do so again.
    EXPECT_NE(end(3011, false).note.find("借幻身"), std::string::npos);
    EXPECT_EQ(settleCopyMap(game, {.copymapid = 3011, .inBorrowedBody = true}).note.find("借幻身"), std::string::npos);
    EXPECT_EQ(paid(end(3011, true)), "2:1,2:9");
    EXPECT_EQ(paid(end(3011, true)), "2:1");
    // Two victories at 10 each. The three defeats before them took nothing.
    EXPECT_EQ(game.huanjingdata.tili, stamina - 20);
}

TEST_F(CopyMap, WhoLostToTheIllusionsLordHearsWhatWeakensHer) {
    // Both ids stand for the same lord and must go by the same list of lesser bosses.
    for (const int lord : {3025, 30251}) SD::bossfuben_reward_Dic[lord] = {.id = lord, .firstPassReward = "2:9", .perTimesGiveAward = 1};
    game.lv = kIllusionRealm;
    // The note counts those still standing: five at first, one after four kills, and no note at
    // all once the fifth is down.
    EXPECT_NE(end(3025, false).note.find("5处"), std::string::npos);
    for (const int lesser : {3011, 3012, 3013, 3014}) addKillOnToday(game.huanjingdata, lesser);
    EXPECT_NE(end(30251, false).note.find("1处"), std::string::npos);
    addKillOnToday(game.huanjingdata, 3015);
    EXPECT_EQ(end(30251, false).note, "");
}

TEST_F(CopyMap, NobodyIsSentToUploadAnEarlierDaysScore) {
    // The whole note is compared, so no advice to upload may stand beside this sentence, however
    // high the damage.
    for (const int id : {2000, 2001, 2002, 2606})
        EXPECT_EQ(settleCopyMap(game, {.copymapid = id, .damage = 1e12, .isOfEarlierDay = true}).note, "那一日已过，此战不再计入排行") << id;
}

TEST_F(CopyMap, AFightIsToBeUploadedUnlessABetterOneIsListed) {
    for (const auto& [id, ranking] : {std::pair{2000, "jiuJiePane"}, {2001, "wuyiBoss"}, {2606, "newYear2026Panel"}}) {
        const auto asks = [&](double damage) { return end(id, false, damage).note.find("上传成绩") != std::string::npos; };
        EXPECT_TRUE(asks(2e12)) << id;
        // A weaker fight still gets the advice while the better 2e12 has not been sent. After
        // noteRecord() that one counts as listed, so 1e12 no longer asks and 3e12 does.
        EXPECT_TRUE(asks(1e12)) << "the first still waits";
        noteRecord(ranking, false);
        EXPECT_FALSE(asks(1e12)) << id;
        EXPECT_TRUE(asks(3e12)) << id;
    }
}

TEST_F(CopyMap, AVariantLeftOverFromAnotherModeLosesNoFightThatWasBrokenOff) {
    for (const auto& [copy, kept] : {std::pair{970, false}, std::pair{2606, true}}) {  // only the dragon has variants
        // A variant of 50 fits no dragon fight, and the record is dropped by changing its
        // copymapid. For 2606 the value means nothing and must do no harm.
        BattleSoFar left{.copymapid = copy, .fightSceneId = 50, .damage = 1e9};
        fitToRules(left);
        EXPECT_EQ(left.copymapid == copy, kept) << copy;
    }
}

TEST_F(CopyMap, ABattleThatWasBrokenOffCountsItsMinutesOnlyWhereItsResultWould) {
    for (const auto& [copy, minutes] : {std::pair{403, 0}, std::pair{970, 2}}) {  // a soaring trial, the dragon
        // The counter is not reset between the two cases, so the difference is compared.
        const int before = getTodayDoNum(game, DayCounter::BattleMinutes);
        // 130 seconds count as two full minutes, the rest is dropped. The battle must be kept
        // first, since settleBrokenOff() works from what was saved.
        keepBattle({.stage = copy, .copymapid = copy, .fightSceneId = 1, .seconds = 130, .isBossDie = true, .damage = 10, .bossMaxHP = 10, .at = Clock::utcNow()});
        settleBrokenOff(game);
        EXPECT_EQ(getTodayDoNum(game, DayCounter::BattleMinutes) - before, minutes) << copy;
    }
}

TEST_F(CopyMap, NobodyIsSentToTheDragonAfterHisEvent) {
    for (const int difficulty : {1, 3})
        for (const bool over : {false, true}) {
            SCOPED_TRACE(difficulty);
            game.huanjingdata = {};
            game.fightSceneId = difficulty;
            // The flag is subtracted as 0 or 1: the event ends today and is still on, or it ended
            // yesterday and is over.
            OpenEvent::lastDay[OpenEvent::DragonBoss] = OpenEvent::today() - over;
            const std::string note = end(970, false, 250, 60, 1000).note;
            EXPECT_EQ(note.find("本期已结束") != note.npos, over) << note;
        }
    // These days are shared by the whole program, so they are put back for the tests that follow.
    OpenEvent::lastDay = {};
}

TEST_F(CopyMap, DamageIsToldAndRecordedByMode) {
    // 万 is ten thousand and 亿 a hundred million. The number is cut and not rounded, so 129999 is
    // told as 12万.
    EXPECT_EQ(end(3000, false, 129999).damageLine, "造成BOSS伤害：12万");
    EXPECT_EQ(end(3000, false, 2.2655e11).damageLine, "造成BOSS伤害：2265.5亿");
    EXPECT_EQ(end(3000, false, 9.82e13).damageLine, "造成BOSS伤害：982000亿");
    EXPECT_EQ(end(3000, false, 17064).damageLine, "造成BOSS伤害：17064") << "not 1万";
    EXPECT_EQ(end(3000, true, 590000, 60, 400000).damageLine, "造成BOSS伤害：40万") << "no more than it had";
    EXPECT_EQ(end(3000, false, 590000, 60, 400000).damageLine, "造成BOSS伤害：59万") << "it healed, or came back: he is paid by all of it";
    EXPECT_EQ(end(4000, false, 2e12).damageLine, "造成BOSS伤害：20000.0亿伤害");
    // A won hunt counts the whole health of the boss, here 1000, even though the damage passed in
    // is 0.
    EXPECT_EQ(end(501, true, 0, 60, 1000).guildLine, "造成了1000伤害（倍率：100%）");
    // 1e7 is 0.1亿, so this mode tells three times the damage.
    EXPECT_EQ(end(2001, false, 1e7).damageLine, "造成BOSS伤害：0.3亿");
    EXPECT_NE(end(2001, false, 1e7).note.find("明日按名次领取镇魔旗，至少10枚"), std::string::npos);
    end(2002, false, 1.5e8), end(2001, false, 1e8);
    // The record keeps 1.5 although a fight with 1e8 came later. It is in units of 亿 and not the
    // threefold figure told to the player.
    EXPECT_EQ(myPlayerPrefs::GetString("202551MAXHP"), "1.5");
    addPerDayDoData(game, DayCounter::NineRealmTiles, 8);
    // Eight tiles of at most ten were already given today, so two are left, and the next fight
    // pays none.
    EXPECT_EQ(paid(end(2000, false, 31e10)), "6:2");
    const CopyMapReport full = end(2000, false, 31e10);
    EXPECT_EQ(paid(full), "");
    EXPECT_NE(full.note.find("今日瓦片已得满10枚"), std::string::npos);
    EXPECT_EQ(end(2000, false, 3.8e16).damageLine, "造成BOSS伤害：3.8京");
    // Kept in units of 万: 3.8e16 / 1e4 = 3.8e12.
    EXPECT_EQ(nineRealmsBest(game), 3.8e12) << "the strongest are ranked by all of it";
    game.fightSceneId = 1;
    end(970, false, 250, 60, 1000);
    game.fightSceneId = 3;
    EXPECT_NE(end(970, false, 250, 60, 1000).note, "") << "nobody slays it: no advice as after a defeat";
    // At difficulty 1 the score is the share of the boss's health, 250 / 1000. At difficulty 3 it
    // is the damage itself.
    EXPECT_EQ(getFuLongHate(game.huanjingdata, 1), 0.25f);
    EXPECT_EQ(getFuLongHate(game.huanjingdata, 3), 250);
}

TEST_F(CopyMap, AHuntTellsWhetherItsGuildHasRefusedTheScoreOrNotHeardOfItYet) {
    struct : GuildSpoils { float GetAttackRatio() const override { return 1; } } spoils;
    // The lambda holds the spoils by reference, so each call settles with the state set just
    // before it.
    const auto note = [&] { return settleCopyMap(game, {501, true, 0, 1000, 60, &spoils}).note; };
    EXPECT_EQ(note(), "网络不畅，明天之内连上，战绩会自动送到仙盟");
    spoils.isHeard = true;
    // Having been heard changes the note from a promise to send the score later to a plain lack of
    // confirmation. A reason is added only when there is one.
    EXPECT_EQ(note(), "战绩未获仙盟确认");
    spoils.refusal = "你已不在该仙盟中";
    EXPECT_EQ(note(), "战绩未获仙盟确认：你已不在该仙盟中");
}

TEST_F(CopyMap, ALostHerbVisitTellsOfItsHerbsAndOfNoBoss) {
    game.selectStageID = 30423;
    // The type of the stage row makes this a herb visit. The row is changed before settling, which
    // has to see it.
    SD::stage_Dic[30423].type = 9;
    const CopyMapReport report = end(30423, false);
    EXPECT_EQ(report.damageLine, "");
    EXPECT_NE(report.note, "");
}

TEST_F(CopyMap, EventStagesPayByStageAndAStoryFightOnce) {
    game.selectStageID = 3031;
    // The reward hangs on the selected stage and not on the shared copy map id.
    EXPECT_EQ(paid(end(888888888, true)), "902:40");
    EXPECT_EQ(paid(end(888888889, true)), "");
    game.selectStageID = 1;
    // A defeat doesn't use up the drops: the first victory after it still has them, and the second
    // has none.
    EXPECT_FALSE(end(888888899, false).dropsDue);
    EXPECT_TRUE(end(888888899, true).dropsDue);
    EXPECT_FALSE(end(888888899, true).dropsDue);
}

TEST_F(CopyMap, TheTalkAfterAStoryFightIsDueUntilItIsTold) {
    SD::stage_Dic[1].successStory = 7;
    game.selectStageID = 1;
    end(888888899, false);
    EXPECT_EQ(storyAfterVictory(), 0);
    for (int fight = 0; fight < 2; ++fight) {          // the same fight once more, after the story was rewound
        end(888888899, true);
        EXPECT_EQ(storyAfterVictory(), 7);
        // Arriving is what marks the story as told. Settling the same fight again makes it due
        // once more, so the second round starts like the first.
        returnRoute(game, 888888899, true).arrive(game);
        EXPECT_EQ(storyAfterVictory(), 0);
    }
}

TEST_F(CopyMap, LeadsBackByStageAndResult) {
    struct Case { int stage, copy; bool won; const char* scene; int talk; };
    game.huanjingdata.lastStroyid = 409150212;
    // A lost fight need not lead to the same place as a won one: 88002 returns to "1" after a
    // victory and to "Stage" after a defeat, while 403 has a talk even when lost.
    for (const Case& c : {Case{88001, 88001, true, "Stage", 8888501}, {88001, 88001, false, "Stage", 0}, {88002, 88002, true, "1", 0},
                          {88002, 88002, false, "Stage", 0}, {88004, 88004, false, "1", 0}, {3030, 888888888, true, "Stage", 409150123},
                          {30322, 888888889, true, "Stage", 0}, {402, 402, true, "Stage", 4111001}, {403, 403, false, "Stage", 4122001},
                          {1, 888888899, true, "story", 0}, {2000, 2000, false, "Stage", 0}}) {
        SCOPED_TRACE(c.stage);
        game.selectStageID = c.stage;
        const ReturnRoute route = returnRoute(game, c.copy, c.won);
        EXPECT_EQ(route.scene, c.scene);
        // The talk may come as an event or as a story; the sum lets one column cover both, and 0
        // means neither.
        EXPECT_EQ(route.event + route.story, c.talk);
    }
}

TEST_F(CopyMap, ASoaringTrialCountsByItsOwnResultAndBeforeTheTalk) {
    game.selectStageID = 402;
    for (const bool won : {true, false}) {
        // Set to the opposite of the result, so that reading this flag instead of the report would
        // fail in both rounds.
        game.ifBossDie = !won;         // left over from an older fight, and not to count
        end(402, won);
        // Read straight after settling, with no route taken yet, because the talk that follows has
        // to find the new step.
        EXPECT_EQ(game.danyaoSys.curSoarStep, won ? 2 : 1);
        EXPECT_EQ(game.danyaoSys.lastIsFailed, !won);
    }
}

TEST_F(CopyMap, TheShopkeeperIsRescuedBeforeTheTalk) {
    constexpr int kRescued = 8888501;
    // The defeat comes first, while the entry is still missing, so its 0 is the default passed to
    // get(). The same number is the talk that a won 88001 leads to.
    for (const bool won : {false, true}) {
        end(88001, won);
        EXPECT_EQ(game.dicJuQingEvent.get(kRescued, 0), int(won));
    }
}

}  // namespace
