/*
 * Runs a hero's skill scheduler through simulated time and checks which skills it casts, at what
 * spacing, when casts end, and how talismans and board units differ. The fixture empties the skill
 * and perk tables, so a test fills the rows it needs with add(), learns them with AddSkill() and
 * lets time go by with pass() or single frames. The test script writes its casts and ends into a
 * global log, which is read next to the system's own lists of running casts. Rows hold
 * milliseconds, while pass() and the computed cooldowns and durations are in seconds.
 */
#include "support/HeroInFight.h"
#include "battle/skills/BulletParts.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleSkillSystem2.h"
#include "config/Perks.h"
#include "config/Talisman.h"

// What the scheduler casts, how often and for how long.

namespace {
// Written by the test script and read by the tests. The ids keep the order of the casts, while
// bullets holds just the number from the latest one.
struct Log {
    int casts = 0, ends = 0, bullets = 0;
    List<int> ids;
};
Log told;

class TestSkill : public IPlayerSkill {
public:
    Task DeploySkill() override {
        ++told.casts;
        told.ids.add(row().id);
        told.bullets = count();
        // Changes what is learnt in the middle of a scheduler pass: 9004 is gone once this cast
        // has begun. APassEndsWhenWhatIsLearnedChanges depends on it.
        if (row().id == 9003) replaces(9004);
        shoot();
        co_return;
    }
    void endSkill() override { ++told.ends; }
};
const Registered<TestSkill> entry("TestSkill");
}  // namespace

class Skills : public HeroInFight {
protected:
    void SetUp() override {
        HeroInFight::SetUp();
        skills().setCharStatus();
        // The log outlives a single test, so it has to be emptied here or counts would carry over.
        told = {};
        SD::skillInfo_Dic.clear();
        SD::entries_Dic.clear();
        // testSkill gets the script above through its registered name. plainSkill has no script
        // and serves where a skill must run without one.
        Templates::addText("testSkill : TestSkill\nplainSkill\ntestBullet\n", "test");
        // Opening takes frames, and the loop gives them zero time, so the wait doesn't move the
        // clock forward.
        game.skillAB = game.bulletAB = Bundle::open("assets/skill");
        while (!game.skillAB) Loop::frame(0, false);
    }
    void TearDown() override {
        game.skillAB.unload();
        HeroInFight::TearDown();
    }
    // Stores the row under its id, replacing one that is there, and returns the stored row, not
    // the argument. A row without a skillPre gets the scripted object; buttlePre is overwritten
    // whatever the row says.
    skillConfig& add(skillConfig row) {
        if (row.skillPre.empty()) row.skillPre = "testSkill";
        row.buttlePre = "testBullet";
        return SD::skillInfo_Dic[row.id] = row;
    }
    simpleSkillSystem& skills() { return *hero().sksys; }
    // Counts the casts that haven't ended. Ask only for a skill the system keeps a list for, since
    // the pointer is dereferenced at once.
    int running(int id) { return skills().getSkillDoing(id)->count(); }
};

// The cooldown of 3 s is over before the cast of 5 s is, so the next cast waits for the longer of
// the two. At 4.94 s there is still one cast, at 5.04 s there are two.
TEST_F(Skills, ASkillIsCastAgainWhenItIsOverAndItsCooldownToo) {
    add({.id = 9001, .CD = 3000, .ContinueTime = 5000});
    add({.id = 9002, .CD = 5000, .ContinueTime = 1000});
    skills().AddSkill(9001);
    pass(0.04);
    EXPECT_EQ(told.casts, 1);
    pass(4.9);
    EXPECT_EQ(told.casts, 1);
    pass(0.1);                         // the new one begins as the old one ends
    EXPECT_EQ(told.casts, 2);
    EXPECT_EQ(told.ends, 1);
    // Removing a skill ends its running cast at once and returns the skill object and its bullets
    // to the pool; it doesn't wait for the 5 s to run out.
    skills().removeSkill(9001);
    EXPECT_EQ(told.ends, 2);
    EXPECT_EQ(GameObjectPool::instance->FindActiveCount("testSkill"), 0);
    EXPECT_EQ(GameObjectPool::instance->FindActiveCount("testBullet"), 0);

    // 9001 was last cast at about 5 s, so it is due again at 8 s, while 9002 has no last cast and
    // begins at once. At 9.98 s that makes four casts; 9002 follows with the fifth at about 10.04
    // s.
    skills().AddSkill(9001);           // learnt again, the skill remembers its last cast
    skills().AddSkill(9002);
    pass(0.04);
    EXPECT_EQ(told.ids, List<int>({9001, 9001, 9002}));
    pass(4.9);
    EXPECT_EQ(told.ids.count(), 4);    // 9001 after 3 s
    pass(0.1);
    EXPECT_EQ(told.ids.count(), 5);
}

// Casts may overlap here, up to three. With one each second, three run at 2.9 s; the fourth is let
// in first, and the step after it ends the oldest, so four run for a single step.
TEST_F(Skills, TheOldestOfTooManyCastsEndsWithTheNextStep) {
    add({.id = 9001, .canOver = 1, .canOverNum = 3, .CD = 1000, .ContinueTime = 60000});
    skills().AddSkill(9001);
    pass(2.9);
    EXPECT_EQ(running(9001), 3);
    // Held before the fourth cast, because the running list no longer leads to this object once
    // its cast has ended.
    const Ref<Object> oldest = (*skills().getSkillDoing(9001))[0].skillGameObject;
    while (told.casts < 4) pass(Time::kStep);
    EXPECT_EQ(running(9001), 4);
    pass(Time::kStep);
    EXPECT_EQ(running(9001), 3);
    EXPECT_FALSE(oldest->active());
}

// Three states hold back casting in different ways. A stopped fight freezes the system's clock
// too; setBeenSkill(true) and a dead hero block new casts while the clock goes on, which the last
// check shows: 0.04 + 2 + 1 s is more than 3.
TEST_F(Skills, NothingIsCastWhileThePlayerMayNot) {
    add({.id = 9001, .CD = 1000, .ContinueTime = 500});
    skills().AddSkill(9001);
    game.isFightStop = true;
    const float before = skills().flyTimes;
    pass(1);
    EXPECT_EQ(skills().flyTimes, before);
    game.isFightStop = false;
    pass(0.04);
    skills().setBeenSkill(true);
    pass(2);
    EXPECT_EQ(told.casts, 1);
    EXPECT_EQ(told.ends, 1);           // what runs still ends
    skills().setBeenSkill(false);
    hero().HP = 0;
    pass(1);
    EXPECT_EQ(told.casts, 1);
    EXPECT_GT(skills().flyTimes, 3);
}

// Each case sets up one influence and compares both times with the row's own. Bonuses to duration
// add up before they are applied: 30 and 20 make 50 percent, so 2 s become 3 s, where multiplying
// one after the other would give 3.12 s. Fixed cooldowns ignore the row: 20102 gets 6 s from a row
// of 60 s.
TEST_F(Skills, CooldownAndDuration) {
    struct Case {
        const char* what;
        skillConfig row;
        std::function<void()> given;
        float cooldown, duration;
    };
    const auto skillPoints = [&](int id, int points) { hero().addSkillAttr(id, AttrType::cooldown, points); };
    const auto level2 = [&](int id, int perk) { hero().PoSkillFabaoLv2EntriesDic.set(id, perk); };
    const Case cases[] = {
        {"as in its row", {.id = 9001, .CD = 8000, .ContinueTime = 4000}, [] {}, 8, 4},
        {"200 points halve it", {.id = 9001, .CD = 8000, .ContinueTime = 4000}, [&] { skillPoints(9001, 200); }, 4, 4},
        {"never below 0.2 s", {.id = 9001, .CD = 300, .ContinueTime = 100}, [&] { skillPoints(9001, 800); }, 0.2f, 0.1f},
        {"longer by both bonuses", {.id = 9001, .CD = 1000, .ContinueTime = 2000},
         [&] { hero().addAttr(AttrType::ammotime, 30), hero().addSkillAttr(9001, AttrType::ammotime, 20); }, 1, 3},
        {"embers cool", {.id = 9001, .CD = 3000, .ContinueTime = 100}, [&] { addBuff(221, 10); }, 2, 0.1f},
        {"hero 9", {.id = 9001, .CD = 4700, .ContinueTime = 100}, [&] { play(9, 2); }, 4, 0.1f},
        {"but not for divine abilities", {.id = 9001, .CD = 4700, .ContinueTime = 100, .isshentong = 1}, [&] { play(9, 2); }, 4.7f, 0.1f},
        {"a floor of its own", {.id = 40402, .CD = 3000, .ContinueTime = 1000}, [&] { skillPoints(40402, 800); }, 2.2f, 1},
        {"hero 8101 keeps it longer", {.id = 40402, .CD = 3000, .ContinueTime = 1000, .isshentong = 1}, [&] { play(8101, 2); }, 3, 31},
        {"fixed", {.id = 20102, .CD = 60000, .ContinueTime = 1000}, [] {}, 6, 1},
        {"fixed by a perk", {.id = 301, .CD = 8000, .ContinueTime = 4000}, [&] { level2(301, 22064); }, 0.5f, 4},
        {"short by another", {.id = 301, .CD = 8000, .ContinueTime = 4000}, [&] { level2(301, 22065); }, 8, 2},
        {"a share less", {.id = 1401, .CD = 8000, .ContinueTime = 100}, [&] { hero().addSkillAttr(1401, 3008, 25); }, 6, 0.1f},
    };
    SD::zongmen_shentong_dic[40402] = {.id = 40402};
    SD::zongmen_shentong_dic[9001] = {.id = 9001};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        const skillConfig& row = add(c.row);
        c.given();
        EXPECT_NEAR(skills().cooldownOf(row), c.cooldown, 0.001f);
        EXPECT_NEAR(skills().durationOf(row), c.duration, 0.001f);
        // What a case granted has to go before the next one, or points would pile up and the 200
        // of the second case would distort the third. The hero is set back as well, since cases
        // for heroes 9 and 8101 change who is played.
        hero().skillAttrAddDic.clear();
        hero().PoSkillFabaoLv2EntriesDic.clear();
        hero().clearAddAttr();
        hero().buffManager->clearAll();
        play(3, 0);
    }
}

TEST_F(Skills, APerkFusesASkillOnceItIsOver) {
    struct Case { int perk, fused; };
    for (const Case& c : {Case{2606, 901}, {556084, 40684}}) {
        add({.id = 9, .canOver = 1, .canOverNum = 5, .CD = 400, .ContinueTime = 500});  // casts that overlap would never end
        add({.id = c.fused, .CD = 1000, .ContinueTime = 500});
        add({.id = 9001, .CD = 1000, .ContinueTime = 500});
        skills().clearSkill();
        // The times of last casts survive clearSkill(), so they are cleared apart; otherwise the
        // second round would start with cooldowns from the first.
        skills().skillCD.clear();
        hero().selectEntriesDic.clear();
        skills().AddSkill(9);
        skills().AddSkill(9001);
        pass(0.04);
        hero().selectEntriesDic.set(c.perk, 1);
        // CanSkillHeCheng() answers yes for just one of the two perks, yet both exchange the skill
        // in the end.
        EXPECT_EQ(skills().CanSkillHeCheng(SD::skillInfo_Dic.at(9)), c.perk == 2606);
        pass(0.4);
        EXPECT_TRUE(skills().hasSkill(9));
        pass(0.2);
        EXPECT_EQ(skills().getSkillList(), List<int>({c.fused, 9001}));                // the fused skill takes the place of skill 9
    }
}

// The first frame casts 9003, whose script removes 9004 from the list being walked. The pass stops
// there, so 9001 has to wait for the next frame although it was due in this one.
TEST_F(Skills, APassEndsWhenWhatIsLearnedChanges) {
    for (const int id : {9003, 9004, 9001}) add({.id = id, .CD = 1000, .ContinueTime = 500});
    for (const int id : {9003, 9004, 9001}) skills().AddSkill(id);
    Loop::frame(Time::kStep, false);
    EXPECT_EQ(told.ids, List<int>({9003}));
    EXPECT_EQ(running(9003), 1);
    EXPECT_FALSE(skills().hasSkill(9004));
    Loop::frame(Time::kStep, false);
    EXPECT_EQ(told.ids, List<int>({9003, 9001}));
}

TEST_F(Skills, ACastBeginsInItsPlaceAndLeavesNoBullets) {
    struct Case { int id; Vec2 from; bool follows; int ends; };
    // Away from the origin, a skill placed without the hero's position would show; at the origin
    // the offset and the world position would be equal.
    hero().object().setPosition({10, 20});
    for (const Case& c : {Case{9001, {0, 0}, false, 1}, {1, {0, 1}, false, 1}, {21, {0, 0}, true, 1}, {301, {0, 0}, true, 1},
                          {1001, {0, 2.5f}, false, 1}, {40108, {0, 1}, false, 0}}) {
        SCOPED_TRACE(c.id);
        add({.id = c.id, .CD = 1000, .ContinueTime = 500, .buttleNum = 3, .ishecheng = c.id == 301 || c.id == 1001});
        hero().addAttr(AttrType::ammonumber, 2);
        told = {};
        skills().clearSkill();
        skills().AddSkill(c.id);
        pass(0.04);
        const Ref<Object> skill = (*skills().getSkillDoing(c.id))[0].skillGameObject;
        EXPECT_EQ(skill->position() - hero().object().position(), c.from);
        EXPECT_EQ(skill->parent() == &hero().object(), c.follows);
        // The row's 3 bullets and 2 from the hero's bonus make 5.
        EXPECT_EQ(told.bullets, 5);
        skills().setBeenSkill(true);
        pass(0.6);
        skills().setBeenSkill(false);
        EXPECT_FALSE(skill->active());
        // 40108 is put away like the others, but its script is not told of the end, hence the 0 in
        // its case.
        EXPECT_EQ(told.ends, c.ends);
        EXPECT_EQ(skill->childCount(), 0);
        // Without this the bonus would grow by 2 with each case, and the second would count 7
        // bullets.
        hero().clearAddAttr();
    }
    // Just the two rows marked ishecheng are entered in this collection, in the order they were
    // cast.
    EXPECT_EQ(game.dicHcTujian.keys(), List<int>({301, 1001}));
}

TEST_F(Skills, ASkillWithoutAScriptOnlyPasses) {
    // The missing script must not keep the cast from being counted as running or from ending after
    // its 0.5 s.
    add({.id = 9009, .CD = 1000, .ContinueTime = 500, .skillPre = "plainSkill"});
    EXPECT_FALSE(hasScript(9009));
    skills().AddSkill(9009);
    skills().AddSkill(12345);          // nor can one without a row be learned
    pass(0.04);
    EXPECT_EQ(running(9009), 1);
    skills().setBeenSkill(true);
    pass(0.6);
    EXPECT_EQ(running(9009), 0);
    EXPECT_EQ(skills().getSkillList(), List<int>({9009}));
}

// ---- Talismans ---------------------------------------------------------------------------------------------------

TEST_F(Skills, ATalismanFiresWhenItsEnergyIsThere) {
    add({.id = 601201, .CD = 100, .ContinueTime = 100, .xi = "7"});
    SD::fufa_fuwen_Dic[1201] = {.id = 1201, .type = 1, .isSkill = 601201, .EnergyCost = 20, .Effect = "9,9", .UpgradeEffect = "0,0"};
    SD::fufa_fuwen_Dic[2001] = {.id = 2001, .type = 2, .quality = 1, .EnergyCost = 10, .AdjacentEffect1 = "5,0", .Effect = "10,0,50", .UpgradeEffect = "2,0,0"};
    oneFu talisman{.onlyId = 7};
    talisman.dicFuWen[1201].emplace();
    talisman.dicFuWen[2001].emplace().jibans = {1201, 1202};
    // The twin differs in its onlyId alone, so both lead to skill 601201. Slot 3 names 99, which
    // no talisman here has, and must be passed over.
    game.danyaoSys.lstFuFa = {talisman, [&] { oneFu twin = talisman; return twin.onlyId = 8, twin; }()};
    game.danyaoSys.fuwenLv[2001] = 3;
    game.zongMenData.dicEquipNewFuFa = {{1, 7}, {2, 8}, {3, 99}};
    SD::fufa_fushi_Dic[106] = {.id = 106, .GetEnergys = {10, 20}, .Effects = {0, 50}};
    game.danyaoSys.equipFushiId = 106;
    // The table of stone 106 has two levels, so level 9 uses the last one, 20 energy.
    game.danyaoSys.fushiLv[106] = 9;   // beyond its table
    hero().lv = 20;

    skills().AttonFuFaSkill();
    EXPECT_EQ(skills().fufaSkillDic.count(), 1);           // two with one skill are one
    const Shared<fufaSkill> skill = skills().getFuFaSkill(601201);
    // The core rune costs 20 and the second one 10.
    EXPECT_EQ(skill->costFuNeng, 30);
    EXPECT_EQ(skill->getAttr(AttrType::attack), 19);       // 10 + 2 x 2 + 5; the core rune adds none
    EXPECT_FLOAT_EQ(skills().durationOf(SD::skillInfo_Dic.at(601201)), 0.15f);

    // Energy comes once a second. The first 24 don't cover the cost of 30; the next bring 48, the
    // cast takes 30, and 18 are left.
    pass(1.1);
    EXPECT_EQ(skill->curFuNeng, 24);                       // 20 and the hero's level in percent
    EXPECT_EQ(told.casts, 0);
    pass(1);
    EXPECT_EQ(told.casts, 1);
    EXPECT_EQ(skill->curFuNeng, 18);
    // Weapon 314 takes effect1 percent off the cost: 40 percent of 30 leave 18. At 150 percent the
    // result would be negative, so the cost stops at 1. Weapon 337 makes it free.
    for (const auto& [effect, cost] : {std::pair{40.f, 18}, {150.f, 1}}) {
        arm(314);
        game.fightCtrl->dicShenBingAttr[314].effect1 = effect;
        EXPECT_EQ(skills().getNeedFuNeng(601201), cost);
    }
    arm(337);
    EXPECT_EQ(skills().getNeedFuNeng(601201), 0);
}

TEST_F(Skills, EachStoneGivesItsEnergyInItsOwnWay) {
    const Shared<fufaSkill> talisman = skills().fufaSkillDic[601201] = fufaSkill();
    // Far more than is gained in this test, so no cast spends energy between two readings.
    talisman->costFuNeng = 1000;
    const auto gained = [&](auto&& happens) {
        const int before = talisman->curFuNeng;
        happens();
        return talisman->curFuNeng - before;
    };
    // Expected gains for five stones with a base of 10. 101 gives half as much again to a hero at
    // 40 percent health, 102 to one who has stood still for 2.1 s; 104 and 105 pay 50 at a hit and
    // at a kill; 103 has none of these extras.
    struct Stone { int id, asSecond, weak, still, onHit, onKill; };
    for (const Stone& stone : {Stone{101, 10, 15, 10, 0, 0}, {102, 10, 10, 15, 0, 0}, {103, 10, 10, 10, 0, 0}, {104, 10, 10, 10, 50, 0}, {105, 10, 10, 10, 0, 50}}) {
        SCOPED_TRACE(stone.id);
        const fufa_fushi row{.id = stone.id, .GetEnergys = {10}, .Effects = {50}};
        skills().equipFuShi = &row;
        skills().equipFuShiLv = 1;
        const auto second = [&](float health, double stoodFor) {
            hero().HP = health * float(hero().getMaxHp());
            // Moves the last payment back by one second, so the single step below brings exactly
            // one payment. The time stood still is measured on the other clock, Time::now().
            skills().lastFuShiTick = skills().flyTimes - 1;
            hero().lastMoveTick = float(Time::now() - stoodFor);
            return gained([] { pass(Time::kStep); });
        };
        EXPECT_EQ(second(1, 0), stone.asSecond);
        EXPECT_EQ(second(0.4f, 0), stone.weak);
        EXPECT_EQ(second(1, 2.1), stone.still);
        EXPECT_EQ(gained([&] { skills().checkFuShiOnDamage(); }), stone.onHit);
        EXPECT_EQ(gained([&] { skills().checkFuShiOnKillMonster(); }), stone.onKill);
        // The system keeps a plain pointer to the row, which lives for one turn of this loop, so
        // it must be dropped before the row goes.
        skills().equipFuShi = nullptr;
    }
}

// The board's system casts 101 but not 17, although both are learnt, and 17 still gets its
// cooldown entry. Casts begin where the unit stands. Neither the hero's buff nor the fixed 6 s of
// skill 20102 touches its cooldowns, which stay at the row's 10 s.
TEST_F(Skills, ABoardUnitCastsOnlyItsOwnTableAndKnowsNoneOfTheHerosSpecialCases) {
    Object& unit = *Templates::make("plainSkill");
    Templates::wake(unit, nullptr, {5, 7});
    simpleSkillSystem2& board = unit.add<simpleSkillSystem2>();
    board.setCharStatus();
    for (const int id : {17, 101}) add({.id = id, .CD = 10000, .ContinueTime = 1000}), board.AddSkill(id);
    pass(0.04);
    EXPECT_EQ(told.ids, List<int>{101});
    EXPECT_EQ(board.getSkillDoing(101)->at(0).skillPre->position(), unit.position());
    EXPECT_TRUE(board.skillCD.has(17)) << "its turn is used up all the same";

    addBuff(BUFF::YEJI, 1);
    EXPECT_LT(skills().cooldownOf(SD::skillInfo_Dic.at(101)), 10);
    EXPECT_EQ(board.cooldownOf(SD::skillInfo_Dic.at(101)), 10);
    const skillConfig& fixed = add({.id = 20102, .CD = 10000});
    EXPECT_EQ(skills().cooldownOf(fixed), 6);
    EXPECT_EQ(board.cooldownOf(fixed), 10);
    unit.destroy();
}
