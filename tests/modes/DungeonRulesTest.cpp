/*
 * Plays the dungeon modes (rooms, tower and herb valley) and checks their stamina, goods, deaths,
 * healing, signs and music. Most tests begin a stage, put the hero or a foe into a chosen state,
 * let game time run with pass and read the result. Rules that need no battle, such as stamina,
 * tower gifts and poison cycles, are called directly. Where a test sets isFightStop to false and
 * the time scale to 1, it does so after begin and before time is to pass.
 */
#include "battle/companions/NpcStatus.h"
#include "battle/flow/TileScene.h"
#include "battle/hero/HeroSteps.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Heroes.h"
#include "config/Items.h"
#include "core/Music.h"
#include "core/widgets/Remedies.h"
#include "engine/base/Clock.h"
#include "engine/object/Time.h"
#include "modes/herbs/CollectCopyManager.h"
#include "modes/rooms/RoomRules.h"
#include "modes/tower/TowerRules.h"
#include "state/GameRuning.h"
#include "state/service/CaiLiaoCtrl.h"
#include "support/BattleFixture.h"

class Dungeons : public BattleFixture {};

TEST_F(Dungeons, RoomStaminaComesBackInWholePeriodsAndNeverByAClockSetBack) {
    struct Case { int stamina; double hoursAgo; int after, secondsLeft; };
    // A point takes five hours. Eleven hours are two periods and one hour: 1 becomes 3, and the
    // next is due in four. Thirty hours would give six points, but the store ends at 4 and the
    // wait starts afresh. A stamp 20 hours ahead gives nothing and is brought back to now,
    // otherwise the player would wait 25 hours.
    for (const Case& c : {Case{1, 11, 3, 4 * 3600}, {2, 30, 4, 5 * 3600}, {2, -20, 2, 5 * 3600}}) {
        SCOPED_TRACE(c.hoursAgo);
        game.NPCData.ZLDGTili = c.stamina;
        game.NPCData.lastZLDGTiliTick = Clock::utcNow() - c.hoursAgo * 3600000;
        rooms::creditStamina();
        EXPECT_EQ(game.NPCData.ZLDGTili, c.after);
        EXPECT_NEAR((rooms::nextStaminaAt() - Clock::utcNow()) / 1000, c.secondsLeft, 1);
        // Moving the stamp back has the same effect as waiting; the extra second carries it over
        // the end of the period.
        game.NPCData.lastZLDGTiliTick -= c.secondsLeft * 1000 + 1000;  // so long the player waits
        rooms::creditStamina();
        EXPECT_EQ(game.NPCData.ZLDGTili, std::min(c.after + 1, rooms::kMostStamina));
    }
}

TEST_F(Dungeons, ASparedHeroKeepsTheLargerHalfOfHisBag) {
    // 5 leaves 3 and 4 leaves 2, but a single piece is lost, and its key goes with it instead of
    // staying with a count of zero.
    Dict<int, int> bag{{1, 5}, {2, 1}, {3, 4}};
    rooms::halveBag(bag);
    EXPECT_EQ(bag.get(1, 0), 3);
    EXPECT_FALSE(bag.has(2));
    EXPECT_EQ(bag.get(3, 0), 2);
}

TEST_F(Dungeons, AWinnerCarriesOutTheCopperOfAChest) {
    begin(rooms::kStage);
    hero().addEntrie(14);
    const List<ItemInfo> goods = rooms::carriedOut(fight());
    ASSERT_EQ(goods.count(), 1);
    EXPECT_EQ(goods[0].itemId, Currency::Copper);
    EXPECT_EQ(goods[0].itemCount, 200);
}

// One hero's constellation takes half of his hit points each minute, and one weapon drinks its bearer's.
TEST_F(Dungeons, NobodyBleedsToDeathInAQuietRoom) {
    constexpr int kPaysInBlood = 8995, kDrinks = 371;
    for (const int who : {kPaysInBlood, kDrinks}) {
        SCOPED_TRACE(who);
        // The second case needs a fresh game, without the hero and constellation that the first
        // has set.
        TearDown();
        SetUp();
        begin(rooms::kStage);
        game.isFightStop = false;
        Time::setScale(1);
        if (who == kDrinks) {
            fight().dicShenBingAttr.set(who, {});
        } else {
            game.curHero = SD::hero_Dic.at(who);
            game.dicHeroMingZuo = {{who, 6}};
            game.strOpenHero = std::to_string(who);
        }
        hero().HP = float(hero().getMaxHp());
        fight().chSkillSys->setBeenSkill(true);
        // More than two minutes, so a loss that comes once a minute would have shown twice.
        pass(130);
        EXPECT_EQ(hero().HP, hero().getMaxHp());
        fight().chSkillSys->setBeenSkill(false);
        // The counterpart proves that the loss is really at work in this setup; without it the
        // check above could pass for want of any drain.
        pass(61);
        EXPECT_LT(hero().HP, hero().getMaxHp());
    }
}

// Whom a burn fells, she flies back for a moment before her fall is told.
TEST_F(Dungeons, WhoLiesThereAsHisOpponentBurnsToDeathHasWonTheDuel) {
    begin(rooms::kStage);
    game.isFightStop = false;
    Time::setScale(1);
    fight().curNpc = npcInfo{.lv = 5, .hp = 800};
    // The handle is kept because the foe's hit points are still read after the blow that fells
    // her.
    const Ref<NpcStatus> foe = fight().fightNpcStatus = fight().freshNpc(fight().curNpc, 5, 0, 0, true, false);
    hero().HP = 0;
    hero().onDie();
    pass(1.1);
    EXPECT_TRUE(hero().isDefeated);
    // One hit point against a burn of one: she falls by the burn and not by a direct hit, which is
    // the path under test.
    foe->HP = 1;
    foe->OnDamageBuff(BUFF::ZHUOSHAO, 1);
    EXPECT_LE(foe->HP, 0);
    // Short enough to fall before her defeat is announced. In this gap the hero must already be
    // up, or his own defeat could still decide the duel.
    pass(0.15);
    EXPECT_EQ(fight().result, "");
    EXPECT_FALSE(hero().isDefeated);
    EXPECT_GE(hero().HP, 1);
}

TEST_F(Dungeons, TheMerchantAsksForNothingButCoins) {
    begin(rooms::kStage);
    const zldg_shop& good = SD::zldg_shop_dic.at(rooms::kQuickRing);
    // The purse holds exactly one price. Four pieces already owned do not prevent the purchase,
    // and after it the coins are gone.
    fight().dicZldgItems = {{rooms::kCoins, good.price}, {good.id, 4}};
    EXPECT_EQ(rooms::buyGood(fight(), good), "");
    EXPECT_EQ(fight().getZldgItemCount(good.id), 5);
    EXPECT_NE(rooms::buyGood(fight(), good), "");
}

TEST_F(Dungeons, TheTowerPaysAFirstPassOnceAndRefundsItsGifts) {
    EXPECT_FALSE(tower::credit(1, {}).empty());
    EXPECT_TRUE(tower::credit(1, {}).empty());
    ASSERT_EQ(CaiLiaoCtrl::getCaiLiaoNum(tower::kGiftPoint), 1);
    // The point is there, so this refusal is due to the order of the gifts alone; the one after
    // gift 1 comes from the spent point.
    EXPECT_EQ(tower::unlockGift(2), "请先解锁前置天赋");
    EXPECT_EQ(tower::unlockGift(1), "");
    EXPECT_NE(tower::unlockGift(2), "");
    CaiLiaoCtrl::addCaiLiao(tower::kGiftPoint, 1);
    EXPECT_EQ(tower::unlockGift(2), "");
    EXPECT_TRUE(tower::resetGifts());
    // A second reset finds nothing to give back, so the two points are not paid twice.
    EXPECT_FALSE(tower::resetGifts());
    EXPECT_EQ(CaiLiaoCtrl::getCaiLiaoNum(tower::kGiftPoint), 2);
}

TEST_F(Dungeons, TheValleyTellsWhenNoHerbIsLeftAndWhereMoreWait) {
    struct Case { int lv, areas; const char* told; };      // the first so many areas are empty
    // At level 11 two areas are open: with one empty there is still something to gather, with both
    // empty the text points to the next stage. At 21 the same two leave another area open. At 41
    // all six must be empty before the text says that nothing grows again.
    for (const Case& c : {Case{11, 0, ""}, {11, 1, ""}, {11, 2, "灵草已采尽，金丹期开新地"}, {21, 2, ""}, {41, 5, ""}, {41, 6, "灵草已全部采尽，不再生"}}) {
        SCOPED_TRACE(c.told);
        game.lv = c.lv;
        game.danyaoSys = {};
        int area = 0;
        for (const auto& [id, row] : SD::collectCopyData_Dic) {
            if (area++ >= c.areas) break;
            game.danyaoSys.collectCopyComplete_Dic[id] = true;
            auto& points = game.danyaoSys.collectPoint_Dic[dungeon::recordOf(row)];
            // A gathered point is stored under area id times 100 plus its number, which keeps the
            // points of different areas apart.
            for (int point = 0; point < row.Herbs; ++point) points[id * 100 + point].ownerStageId = id;
        }
        EXPECT_EQ(dungeon::whyNoHerbs(), c.told);
        constexpr int kInTheFirst = 987, kInTheFifth = 992;        // kInTheFifth grows in the third area as well
        EXPECT_EQ(sourcesOf(SD::Item_Dic.at(kInTheFirst)).starts_with("百草谷"), c.areas < 1);
        // A herb names the valley as its source as long as one area that grows it still has some:
        // this one until the fifth area is empty too.
        EXPECT_EQ(sourcesOf(SD::Item_Dic.at(kInTheFifth)).starts_with("百草谷"), c.areas < 5);
    }
}

TEST_F(Dungeons, PoisonComesAsOftenAsItsSetSaysAndACancelWaitsForAPause) {
    struct Case { int loops; bool cancels; int waves; PoisonState end; };
    // A set without loops still comes once. The endless one is cancelled right after its start,
    // yet its first wave is played to the end, and only then does the cycle stop in None instead
    // of Idle.
    for (const Case& c : {Case{0, false, 1, PoisonState::Idle}, {1, false, 1, PoisonState::Idle}, {3, false, 3, PoisonState::Idle}, {-1, true, 1, PoisonState::None}}) {
        SCOPED_TRACE(c.loops);
        int waves = 0;
        PoisonCycle cycle;
        cycle.dims = [&](float) { ++waves; };
        cycle.SetCurrentPoisons({Object::make("wind").add<Poison>()}, {.WarnTime = 1, .LifeTime = 1, .WaitTime = 1, .LoopNum = c.loops});
        if (c.cancels) cycle.CancelCurrentPoison();
        // Twenty seconds in all. Three rounds of warning, life and pause take nine, so a wave too
        // many would have time to show.
        for (int i = 0; i < 1000; ++i) cycle.UpdatePoisons(0.02f);
        EXPECT_EQ(waves, c.waves);
        EXPECT_EQ(cycle.state, c.end);
    }
}

TEST_F(Dungeons, AnArrowShowsARoomsLastEnemyWhileItIsOutOfSight) {
    constexpr int kRoot = 964;         // it never moves
    game.zldkLevel = 1;
    begin(rooms::kStage);
    fight().topUI->selectZldgArea->activate(false);
    game.isFightStop = false;
    Time::setScale(1);
    fight().enterZldg(SD::zldg_stage_dic.at(106), {}, 0, 0);
    monsterStatus& last = spawn(kRoot, {46, 29});
    pass(1);
    const Object& arrow = nodeBelow(fight().curtilescent->object(), "pointToJY");
    EXPECT_TRUE(arrow.shown());
    // The dot product of two unit vectors is the cosine of the angle between them; 0.99 allows
    // about eight degrees.
    EXPECT_GT(arrow.right().dot((last.object().position() - dungeon::heroPlace()).unit()), 0.99f);
    // Six units from the hero is within sight, so the arrow has to vanish although the enemy still
    // lives.
    last.object().setPosition(dungeon::heroPlace() + Vec2{6, 0});
    pass(1);
    EXPECT_FALSE(arrow.shown());
}

TEST_F(Dungeons, AHerbIsGatheredByTenHitsASecond) {
    begin(rooms::kStage);
    game.isFightStop = false;
    Time::setScale(1);
    const Vec2 here = dungeon::heroPlace();
    const Object& herb = *FactroyManager::CreactFightMapPrefab("gatherHerb", here);
    FactroyManager::CreactSkillBullet("zldg_getrange", here, 0, true);
    const auto isSpent = [&herb] { return herb.need<Sprite>().paint.tint != kWhite; };
    // The time comes from the table, at ten points a second. The checks lie 0.05 seconds before
    // and after it, half the gap between two hits on either side.
    const double seconds = SD::zldg_reward_dic.at(1).hp / 10.;
    pass(seconds - 0.05);
    EXPECT_FALSE(isSpent());
    pass(0.1);
    EXPECT_TRUE(isSpent());
}

TEST_F(Dungeons, TheGreatTreeHealsWhoStandsBelowIt) {
    begin(30421);
    charStatus& hero = *fight().chinfo;
    const auto shareAfter = [&](float seconds) {
        hero.HP = float(hero.getMaxHp()) / 2;
        pass(seconds);
        return hero.HP / float(hero.getMaxHp());
    };
    // Away from the tree half the hit points may grow by less than a tenth in three seconds, so
    // the gain below it cannot be ordinary recovery.
    EXPECT_LT(shareAfter(3), 0.6f);
    fight().player->setPosition(nodeBelow(fight().object(), "tree1").position());
    EXPECT_GT(shareAfter(3), 0.65f);
}

TEST_F(Dungeons, AHealingPlantNeverTakesHitPoints) {
    begin(30425);
    struct Case { const char* plant; float before, after; };           // shares of the hit points with which the fight began
    // The second hero has more than the hit points he began with. Healing that merely cut him down
    // to that maximum would cost him a fifth of it.
    for (const Case& c : {Case{"heal1", 0.5f, 0.85f}, {"heal2", 1.2f, 1.2f}}) {
        SCOPED_TRACE(c.plant);
        hero().HP = hero().MaxHP * c.before;
        nodeBelow(fight().object(), c.plant).get<Interactable>()->Interact(*fight().player);
        EXPECT_NEAR(hero().HP / hero().MaxHP, c.after, 0.01f);
    }
}

TEST_F(Dungeons, WhoBleedsToDeathInTheValleyComesBackAsAnybodyDoes) {
    begin(30421);
    hero().HP = 0;
    fall(hero(), ByDrain);
    pass(2);
    EXPECT_EQ(fight().result, "");
    EXPECT_EQ(hero().HP, hero().MaxHP);
}

TEST_F(Dungeons, TheBossDoorShutsNobodyOut) {
    begin(30423);
    ASSERT_LT(dungeon::heroPlace().x, 62);
    dungeon::valley().OnBossStart();
    EXPECT_GT(dungeon::heroPlace().x, 63);
    // The place of return has to move along, or whoever falls in the boss fight would come back
    // before the shut door.
    EXPECT_GT(dungeon::valley().savePos.x, 63);
}

TEST_F(Dungeons, TheValleysMusicFollowsThePlaceAndGivesWayToItsBoss) {
    begin(30423);
    CollectCopyAudio& music = *dungeon::valley().copyAudio;
    const auto heardSoon = [&] {
        // Three seconds let the fades run out; the volumes are compared exactly, so a fade that
        // stops just short of its end fails.
        pass(3);
        return List<float>{music.baseSource->volume, music.sources[0]->volume, music.sources[1]->volume};
    };
    EXPECT_EQ(heardSoon(), (List<float>{1, 1, 0}));
    music.SwitchInMusic(1);
    EXPECT_EQ(heardSoon(), (List<float>{1, 0, 1}));
    music.BossStart();
    fight().topUI->showBossSlider();
    EXPECT_EQ(heardSoon(), (List<float>{0, 0, 0}));
    EXPECT_EQ(fight().oggBGM->audioMy->clip, "");      // the road's boss music would never end
    music.BossEnd();
    // After the boss the first place's music returns, although the second was playing before the
    // fight.
    EXPECT_EQ(heardSoon(), (List<float>{1, 1, 0}));
}

TEST_F(Dungeons, NoneIsPlayedInSilence) {
    Audio::open("assets/sound", false);
    for (const int stage : {tower::kStage, 30326, 30421}) {
        SCOPED_TRACE(stage);
        // From the second stage on, the battle of the round before has to be cleared away first.
        if (game.fightCtrl) fight().clearOnFightEnd();
        begin(stage);
        pass(10);
        int heard = fight().oggBGM->audioMy->volume > 0.9f && fight().oggBGM->audioMy->playing();
        // A stage may play its music through the battle's own source or through a source of its
        // scene, and either is enough.
        fight().object().eachBelow<Sound>([&](const Sound& one) { heard += one.clip.starts_with("bgm_") && one.volume > 0.9f; });
        EXPECT_GE(heard, 1);
    }
    Audio::close();
}
