/*
 * Checks how a stage's waves become monsters on the field: when a wave is due, how many start,
 * where their monsters stand and how strong they are. Scheduled waves wait in listallWave and move
 * to listWaveing once they start; spawnAt() runs a pass at a given second, and a finished wave
 * leaves the list. Monsters queued in listGenerateList are made in portions over several frames,
 * so some tests also have to let frames go by.
 */
#include "support/Battlefield.h"

namespace {

using Spawn = Battlefield;

// The text is a delay in milliseconds, a colon and the wave ids joined by &. Whole seconds count:
// 999 ms give 0. A start of 2 minutes gives 2 x 60 + 61 = 181, a start of -1 stops at 0, and a
// text without a colon adds no delay.
TEST(Wave, IsDueByItsTextAndWhatItCountsFrom) {
    struct Case { const char* text; int minute, second; };
    for (const Case& c : {Case{"61000:301&302", 0, 61}, {"61000:301&302", 2, 181}, {"999:5", 0, 0}, {"999:5", -1, 0}, {"7", 3, 180}})
        EXPECT_EQ(wave(c.text, c.minute, 0, 0, 0).freshSecond, c.second) << c.text;
    // Here the start counts as seconds: 12.7 and 3 give 15 after the fraction is cut. Taken as
    // minutes it would be 765.
    EXPECT_EQ(wave("3000:7", 12.7f, 0, 0, 0).freshSecond, 15);
    EXPECT_EQ(wave("61000:301&302", 0, 0, 0, 0).listWave, (List<std::string>{"301", "302"}));
}

TEST_F(Spawn, OfTheWavesThatAreDueOneStartsAPass) {
    SD::stage_wave_Dic[1] = {.id = 1, .enemy = "101:5", .interval = 600, .enemyArr = {"101", "5"}};
    // At 2 s the first isn't due, so the second starts and brings two waves, as it names wave 1
    // twice. The third, due since 0 s, has to wait for the next pass, which makes three; then
    // nothing more is due.
    for (const char* text : {"9000:1", "1000:1&1", "0:1"}) fight().listallWave.add(wave(text, 0, 30, 0, 0));
    for (const int running : {2, 3, 3}) {
        spawnAt(2);
        EXPECT_EQ(fight().listWaveing.count(), running);
    }
    EXPECT_EQ(fight().listWaveing[0]->HPAtton, 30);
}

TEST_F(Spawn, TheStagesBossComesOnceAndNotInTheEndlessMode) {
    SD::stage_Dic[1] = {.id = 1, .bosstime = 5000, .bossid = 301, .bosswave = 9, .type = 1};
    SD::stage_wave_Dic[9] = {.id = 9, .enemy = "301:1", .interval = 100000, .enemyArr = {"301", "1"}};
    // The endless mode skips the boss at 6 s without using it up, so the same second in the
    // ordinary mode still brings it. At 7 s no second one comes.
    for (const auto& [second, endless, waves] : {std::tuple{4.9f, false, 0}, {6.0f, true, 0}, {6.0f, false, 1}, {7.0f, false, 1}}) {
        game.isInfiModel = endless;
        spawnAt(second);
        EXPECT_EQ(fight().listWaveing.count(), waves) << second;
    }
}

// Four are made inside the pass, five at the end of that frame and of each that follows.
TEST_F(Spawn, OrdinaryMonstersComeAFewAFrame) {
    for (int i = 0; i < 14; ++i) fight().listGenerateList.add(generateInfo{{}, 101, {20, 0}, &hero().object()});
    fight().GenerateMonster();
    EXPECT_TRUE(fight().bruning);
    // The number is checked before each frame: 4 from the pass itself, then 4 + 5 and 9 + 5. The
    // flag falls when the queue is done.
    for (const int made : {4, 9, 14}) {
        EXPECT_EQ(monsters(), made);
        Loop::frame(Time::kStep, false);
    }
    EXPECT_FALSE(fight().bruning);
    EXPECT_EQ(game.curBronMonsterNumber, 14);
}

// Of nine queued monsters, five are still to come when the task is stopped, and the flag must fall
// all the same.
TEST_F(Spawn, AStoppedTaskLetsTheNextOneBegin) {
    for (int i = 0; i < 9; ++i) fight().listGenerateList.add(generateInfo{{}, 101, {20, 0}, &hero().object()});
    fight().GenerateMonster();
    fight().stopTasks();
    Loop::frame(Time::kStep, false);
    EXPECT_FALSE(fight().bruning);
}

TEST_F(Spawn, OverTheCapOrdinaryMonstersAreDroppedAndOthersStillCome) {
    // Puts the count of ordinary monsters at the limit without making any. Those dropped still use
    // up the wave's number, so the wave of three ends instead of waiting for room.
    game.curBronMonsterNumber = 1000;
    begin({.id = 1, .enemy = "101:3", .interval = 200});
    for (int i = 1; i <= 4; ++i) spawnAt(float(i));
    EXPECT_EQ(monsters(), 0);
    EXPECT_TRUE(fight().listWaveing.empty());
    begin({.id = 2, .enemy = "201:1", .interval = 200});
    spawnAt(5);
    EXPECT_EQ(monsters(), 1);
}

TEST_F(Spawn, MonstersComeFromBesideTheView) {
    begin({.id = 1, .enemy = "201:40", .interval = 0});
    // With an interval of 0, each pass at the same second makes one monster. Forty of them give a
    // stray position a fair chance to show.
    for (int i = 0; i < 40; ++i) spawnAt(1);
    ASSERT_EQ(monsters(), 40);
    const Vec2 middle = hero().object().position();
    fight().object().eachChild([&](Object& monster) {
        const float away = (monster.position() - middle).length();
        EXPECT_GE(away, 17.9f);
        EXPECT_LE(away, 19.1f);
    });
}

TEST_F(Spawn, ABossComesAtTheEdgeOfTheView) {
    // Sets vec and vec1, the corners of the view, which the checks below compare with. The boss
    // stands exactly on the left or right edge, at most 3 from the hero's height.
    fight().fixCamra();
    begin({.id = 1, .enemy = "301:1", .interval = 0});
    spawnAt(1);
    const Object& boss = *fight().findScreenRangMonter(0)[0];
    EXPECT_TRUE(boss.position().x == fight().vec.x || boss.position().x == fight().vec1.x) << boss.position().x;
    EXPECT_NEAR(boss.position().y, hero().object().position().y, 3);
}

// With this row the ring appears at 2 s and is gone by 7 s, taking its monsters along.
TEST_F(Spawn, ARingStandsItsTimeAndForgetsTheFallen) {
    const Shared<Waveing> ring = begin({.id = 1, .enemy = "101:55:5:2:1", .spec = 1});
    spawnAt(1.9f);
    EXPECT_EQ(monsters(), 0);
    spawnAt(2);
    ASSERT_EQ(monsters(), 40);
    Object& fallen = *ring->listMonster[0];
    FactroyManager::Despawn(fallen);
    Object* anew = fight().freshMonsterOnPostion({}, 101, {3, 0}, &hero().object());
    // The rest means something only if the pool hands out the same object again. The ring had it
    // in its list, but since it fell and came back it is no longer the ring's, so it alone is left
    // at 7 s.
    ASSERT_EQ(anew, &fallen);
    EXPECT_EQ(anew->localScale(), (Vec2{1, 1}));       // the ring's scale is forgotten
    spawnAt(7);
    EXPECT_EQ(monsters(), 1);
    spawnAt(9);
    EXPECT_TRUE(fight().listWaveing.empty());
}

// The corners are set by hand, so the number along the edges is known. Unlike a ring, the square's
// wave ends while its monsters stay.
TEST_F(Spawn, ASquareStandsAlongTheEdgesOfTheView) {
    fight().vec = {0, 0};
    fight().vec1 = {20, 12};
    begin({.id = 1, .enemy = "101", .spec = 3});
    spawnAt(1);
    EXPECT_EQ(monsters(), 30);
    spawnAt(2);
    EXPECT_EQ(monsters(), 30);
    EXPECT_TRUE(fight().listWaveing.empty());
}

// The bats travel with the carrier object temp, which starts left of the view. After 2.2 s they
// are destroyed with it, so the reference to one turns empty, while a monster made by itself
// remains.
TEST_F(Spawn, AFlockCrossesTheViewAndTakesOnlyItsOwnAlong) {
    Object* other = fight().freshMonsterOnPostion({}, 101, {3, 0}, &hero().object());
    const Shared<Waveing> flock = begin({.id = 1, .enemy = "101:flock_bats:2:3", .spec = 2});
    spawnAt(1);
    ASSERT_TRUE(flock->temp);
    const Ref<Object> bat = flock->listMonster[0];
    EXPECT_LT(bat->position().x, -15);
    pass(1);
    EXPECT_GT(flock->temp->position().x, -10);
    pass(1.2);
    EXPECT_FALSE(bat);
    EXPECT_TRUE(other->shown());
    spawnAt(4);
    EXPECT_TRUE(fight().listWaveing.empty());
}

TEST_F(Spawn, ABadRowHoldsUpNoOtherWave) {
    // The enemy text has no number where the monster's id belongs. The pass must get past it and
    // still serve the second wave.
    begin({.id = 1, .enemy = "no:3", .interval = 0});
    begin({.id = 2, .enemy = "201:1", .interval = 0});
    spawnAt(1);
    EXPECT_EQ(monsters(), 1);
}

TEST_F(Spawn, BoostsOfWaveModeAndDangerRaiseAMonster) {
    struct Case { double hp; int hate, stage, danger; bool endless; double points; int damage; };
    SD::stage_Dic[6] = {.id = 6, .type = 6};
    SD::stage_Dic[92000] = {.id = 92000, .type = 6};
    // The base is 100 points and 10 damage. Bonuses are percentages with the fraction cut, so 15
    // percent give 11 damage, and negative ones change nothing. Danger counts only in the type 6
    // stages here. At the far end the points grow by 1.15 to the power of 3950, near 1e244, which
    // needs a double, and damage stops at the largest int.
    for (const Case& c : {Case{0, 0, 1, 1, false, 100, 10}, {30, 15, 1, 1, false, 130, 11}, {-50, -5, 1, 1, false, 100, 10},
                          {0, 0, 6, 3, false, 850, 21}, {0, 0, 92000, 0, false, 100, 10}, {0, 0, 92000, 50, false, 17600, 1760},
                          {0, 0, 92000, 100000, false, 17600 * std::pow(1.15, 3950), 2147483647}, {0, 0, 1, 1, true, 100, 10}}) {
        game.selectStageID = c.stage;
        game.isInfiModel = c.endless;
        fight().curDamageVal = c.danger;
        const Object* made = fight().freshMonsterOnPostion(Waveing(1, 0, c.hp, 0, c.hate), 101, {3, 0}, &hero().object());
        const monsterStatus& monster = made->need<monsterStatus>();
        EXPECT_NEAR(monster.HP, c.points, c.points / 1e6) << c.stage << " " << c.danger;
        EXPECT_EQ(monster.hate, c.damage) << c.stage << " " << c.danger;
    }
}

// Health comes back as saved, 30 of 90, not filled up. The monster will count as a kill, yet it
// isn't added to the number of ordinary monsters made.
TEST_F(Spawn, ASavedMonsterIsAsItWasAndItsDeathCounts) {
    const Object* made = fight().freshMonsterOnPostion(recoveMonster{.hate = 7, .monsterId = 101, .MAXHP = 90, .HP = 30, .maxSpeed = 1.25f,
                                                                     .strMonsterPreName = "monster_101", .x = 4, .y = -2});
    const monsterStatus& monster = made->need<monsterStatus>();
    EXPECT_EQ(monster.HP, 30);
    EXPECT_EQ(monster.MAXHP, 90);
    EXPECT_EQ(monster.maxSpeed, 1.25f);
    EXPECT_EQ(made->position(), (Vec2{4, -2}));
    EXPECT_TRUE(monster.isNeedCalKillNumber);
    EXPECT_EQ(game.curBronMonsterNumber, 0);
}

}  // namespace
