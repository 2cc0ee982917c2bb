/*
 * Drives the home screen as a player would: a test sets the shared game record or the stored
 * preferences, lets frames run with step or pass, taps buttons found by name, and then looks at
 * what is shown and what was paid. The first tests compare buttons and places with their tables;
 * later ones cover the buying and choosing of heroes, the guide's tasks and its pointing hand, the
 * news of what has opened, scene changes and receipts. Where a check reads the screen, frames
 * mostly have to pass first, since the screen takes up the new state as it runs.
 */
#include "config/Daily.h"
#include "config/Heroes.h"
#include "config/Refusals.h"
#include "config/Skills.h"
#include "config/Stages.h"
#include "core/SceneController.h"
#include "core/Settings.h"
#include "core/pure/DatetimeHelper.h"
#include "core/pure/Packed.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/Features.h"
#include "core/widgets/GetItemPanel.h"
#include "core/widgets/MessageBoxes.h"
#include "core/widgets/Screens.h"
#include "core/widgets/Window.h"
#include "engine/base/Assets.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/data/FieldList.h"
#include "engine/object/Scene.h"
#include "engine/object/Time.h"
#include "equipment/ZhuangBeiCtrl.h"
#include "growth/cultivation/Cultivation.h"
#include "hub/Advice.h"
#include "hub/GuideHand.h"
#include "hub/HubFeatures.h"
#include "hub/InnerDoors.h"
#include "hub/YinDao.h"
#include "online/web/Events.h"
#include "sect/SectRules.h"
#include "state/Counters.h"
#include "state/EventRecord.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/Snapshot.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/service/Daily.h"
#include "state/service/HeroChoice.h"
#include "state/service/Rewards.h"
#include "state/service/StageRules.h"
#include "support/HubFixture.h"
#include <fstream>
#include <set>

namespace {

// Gives a reference into the list of hubFeatures, which therefore has to outlive the call. An
// unknown name throws, so a misspelt button ends the test and is named.
const Feature& feature(std::string_view button) {
    for (const Feature& one : hubFeatures())
        if (one.button == button) return one;
    throw Failure("no feature " + std::string(button));
}

// FIELDS names the members that fromJson fills. A season covers the days from first up to, but not
// including, first + days: with first 3 and days 2 these are days 3 and 4.
struct Season { int id = 0, first = 0, days = 0; FIELDS(id, first, days) };
struct Calendar { int roundDays = 0; List<Season> seasons; FIELDS(roundDays, seasons) };  // of the server's events

}  // namespace

// ---- Buttons ---------------------------------------------------------------------------------------------------------------

TEST_F(HubFixture, ButtonsComeWithTheirStages) {
    struct Case { const char* button; int stage, lv; };  // the first at which it is there
    for (const Case& c : {Case{"btnLianDan", 2, 1}, Case{"btnHelper", 2, 1}, Case{"btnGuanXin", 2, 1}, Case{"btnZhuangBei", 2, 1}, Case{"btnShenBin", 3, 1},
                          Case{"btnNewCopy", 3, 1}, Case{"btnChouKa", 4, 1}, Case{"btnShop", 4, 1}, Case{"btnZongMeng", 6, 1}, Case{"btnOpenCopy", 6, 1},
                          Case{"btn_guild", 10, 1}, Case{"btnDongFu", 1, 21}, Case{"btnGongFa", 1, 1}}) {
        SCOPED_TRACE(c.button);
        game.curStageID = c.stage;
        game.lv = c.lv;
        step();
        EXPECT_TRUE(isThere(c.button));
        // One step below the threshold the button must be gone: btnShenBin is there at stage 3 and
        // not at 2, btnDongFu at level 21 and not at 20. A row with stage 1 and level 1 has
        // nothing below it and ends here.
        if (c.stage > 1) game.curStageID = c.stage - 1;
        else if (c.lv > 1) game.lv = c.lv - 1;
        else continue;
        step();
        EXPECT_FALSE(isThere(c.button));
    }
}

// Of the place that a label names: its button, or the card that it is written on.
static bool isOpenOn(const Text& label) {
    // Climbs to the nearest ancestor that is a button itself or holds a btnEnter, and looks for
    // the locks below that object, not below the label. The climb has no stop at the root, so the
    // label must lie under such an ancestor. A lock that doesn't exist counts as not shown.
    const Object* cell = &label.object();
    while (!cell->get<Button>() && !cell->find("btnEnter")) cell = cell->parent();
    const auto shows = [cell](const char* name) { const Object* lock = cell->findBelow(name); return lock && lock->shown(); };
    return cell->shown() && !shows("lock") && !shows("zongmenLock1") && !shows("zongmenLock2");
}

TEST_F(HubFixture, PlacesOpenWhenTheirTableSays) {
    std::set<std::string> met;
    // Compares each label that bears the place's name with the expected state. A place counts as
    // open only if the door to its screen is there as well, because an unlocked cell behind a
    // missing button can't be reached.
    const auto look = [&](Object& screen, const place& one, bool open, const char* door = "btnPackage") {
        screen.eachBelow<Text>([&](Text& label) {
            if (label.text != one.name) return;
            met.insert(one.name);
            EXPECT_EQ(isThere(door) && isOpenOn(label), open) << one.name << " before stage " << game.curStageID << " in realm " << game.lv;
        });
    };
    for (const auto& [id, one] : SD::placeDic) {
        if (one.event || one.stage + one.realm == 0) continue;
        for (const auto& [stage, realm] : {std::pair(1, 1), {1, 0}, {0, 1}}) {  // all that it waits for, or all but one
            // A place's stage has to be passed, so stage 5 opens at curStageID 6, whereas a realm
            // has only to be reached. For a place with stage 5 and no realm the three turns give
            // open at 6, open at 6 and closed at 5; the condition that it doesn't have counts as
            // met.
            const bool open = (stage || !one.stage) && (realm || !one.realm);
            game.curStageID = std::max(1, one.stage + stage);
            game.lv = std::max(1, one.realm - !realm);
            game.zongMenData.zmid = 1, game.zongMenData.guidNpcOnlyId = 1, game.zongMenData.guidTaskId = 6;
            step();
            look(node("features"), one, open);
            for (const auto& [name, door] : {std::pair("copyMap", "btnNewCopy"), {"ZMPanel", "btnZongMeng"}}) {
                Object& screen = *openScreen(name);
                look(screen, one, open, door);
                screen.activate(false);
            }
        }
    }
    // Labels are matched by their text, so a place whose name stands nowhere is passed over; the
    // count makes sure that the loop has met enough of them.
    EXPECT_GE(met.size(), 10u);
}

TEST_F(HubFixture, EveryButtonDoesSomething) {
    game.curStageID = 21;
    game.lv = 21;
    game.openLianJi = 1;
    game.isInTapTap = true;
    const auto seen = [] {                             // what is open, in words
        std::string state = tip() + Scene::name();
        // Writes each direct child with + or -, so a window that opens, closes, appears or is
        // destroyed changes the text. The hero's picture and skin are added at the end, so a
        // change of looks shows even if no window moves.
        const auto add = [&](Object* parent) {
            if (parent) parent->eachChild([&](Object& child) { state += child.name() + (child.active() ? "+" : "-"); });
        };
        add(Object::findInScene("Canvas"));            // its message boxes
        add(Object::findInScene("Canvas/uiPre"));
        if (heroUI::current()) add(&hub().object());
        if (game.curHero) state += getHeroUIArmature(game.curHero->id) + skinSuffix(game, game.curHero->id);
        return state;
    };
    for (const Feature& one : hubFeatures()) {
        SCOPED_TRACE(one.button);
        if (!heroUI::current()) {
            goHome();
            Log::clear();                              // what the battle has to say is for its own tests
        }
        if (one.button == "btnGongLv") continue;       // it leads out of the game: see below
        const bool closes = one.button.find("Close") != one.button.npos;
        // A closing button can only show an effect if its panel is open, so each of the two panels
        // is shown just for its own button and hidden for the others. The confirm box and the last
        // tip are put away too: the same tip told twice would leave the text unchanged.
        hub().showPart("hleperPanel", one.button == "btnCloseHelper");
        hub().showPart("selectSkillUI", one.button == "btnCloseSelectSkillUI");
        Object::findInScene("Canvas/ConfimPanel")->activate(false);
        hideTip();
        step();
        const std::string before = seen();
        node(one.button).need<Button>().tap();
        if (!closes) pass(one.screen.empty() ? 6 : 0.1);  // a server that does not answer is said too
        EXPECT_NE(seen(), before);
        if (Object* layer = Object::findInScene("Canvas/uiPre")) layer->eachChild([](Object& screen) { screen.destroy(); });
    }
}

TEST_F(HubFixture, NoMedalMovesWhenOneEventFollowsAnother) {
    std::ifstream file(assetFolder() + "/server/calendar.json");
    const auto calendar = fromJson<Calendar>(std::string(std::istreambuf_iterator<char>(file), {}), "calendar.json");
    const auto medalsOn = [&](int day) {
        std::vector<std::string> medals;
        node("side").eachChild([&](Object& medal) {
            const auto season = std::ranges::find(calendar.seasons, feature(medal.name()).event, &Season::id);
            if (season != calendar.seasons.end() && day >= season->first && day < season->first + season->days) medals.push_back(medal.name());
        });
        return medals;
    };
    for (int day = 0; day < calendar.roundDays; ++day) {
        SCOPED_TRACE(day);
        const std::vector<std::string> today = medalsOn(day), tomorrow = medalsOn((day + 1) % calendar.roundDays);
        // Places are counted among the medals shown, in the order of the side bar. If today shows
        // A and B and tomorrow only B, then B slides from place 1 to 0 and the test fails; a medal
        // that ends is not looked at. The modulo above lets the last day be followed by day 0.
        for (size_t place = 0; place < today.size(); ++place)
            if (const auto found = std::ranges::find(tomorrow, today[place]); found != tomorrow.end())
                EXPECT_EQ(size_t(found - tomorrow.begin()), place) << today[place];
    }
}

TEST_F(HubFixture, TheSeasonPassCountsNoTasksAfterItsLastDay) {
    constexpr double kDay = 86'400'000;                // ms
    myPlayerPrefs::SetString("openEvents", R"([{"id":3,"leftDays":5}])");
    for (const auto& [daysAgo, left] : {std::pair{0, 5}, {4, 1}, {5, 0}}) {
        myPlayerPrefs::SetDouble("openEventsToldAt", DatetimeHelper::GetUtcMilliseconds() - daysAgo * kDay);
        // The hub takes up the stored events when it is switched on, so it goes off and on for
        // each row. The days since they were told are taken off the 5 left then: after 4 days 1 is
        // left, after 5 none.
        hub().object().activate(false);
        hub().object().activate(true);
        EXPECT_EQ(game.passCardLeftDays, left);
    }
}

TEST_F(HubFixture, WhatLeadsOutOfTheGameHasAButtonOnlyWhereItLeadsSomewhere) {
    hub().showPart("hleperPanel");
    for (const bool there : {true, false}) {
        settings.guidePage = there ? "http://127.0.0.1/guide" : "";
        game.isInTapTap = there;                       // the store, on whose page reviews are written
        step();
        EXPECT_EQ(isThere("btnGongLv"), there);
        EXPECT_EQ(isThere("btnHaoPing"), there);
    }
}

TEST_F(HubFixture, WhatIsNotHisOwnStandsInTheWay) {
    constexpr int kHero = 2, kTreasure = 8;
    // A curStageID of 5 means that stage 5 isn't passed yet, 6 that it is. Only treasure 3 is
    // unlocked below, and hero 2 isn't his. With both missing, btnAttack names the treasure but
    // btnZongMeng the hero, so the order of the checks differs from button to button.
    struct Case { const char* button; int hero, treasure, stage; const char* refusal; };
    for (const Case& c : {Case{"btnAttack", 1, 3, 1, ""},
                          Case{"btnAttack", kHero, 3, 1, "请先解锁当前角色"},
                          Case{"btnAttack", kHero, kTreasure, 1, "请先解锁当前法宝"},
                          Case{"btnInfi", kHero, kTreasure, 1, ""},  // there both can be tried
                          Case{"btnShiJian", kHero, kTreasure, 1, ""},
                          Case{"btnLianJi", kHero, kTreasure, 1, ""},
                          Case{"btnZongMeng", kHero, kTreasure, 9, "请先解锁当前角色"},
                          Case{"btnZongMeng", 1, kTreasure, 9, "请先解锁当前法宝"},
                          Case{"btnOpenCopy", 1, 3, 5, "通关第5关解锁妖兽挑战"},
                          Case{"btnOpenCopy", 1, 3, 6, ""},
                          Case{"btnChouKa", kHero, kTreasure, 3, "通关第3关解锁探索"},
                          Case{"btnChouKa", kHero, kTreasure, 4, ""}}) {
        SCOPED_TRACE(std::string(c.button) + " " + std::to_string(c.hero) + " " + std::to_string(c.stage));
        game.strOpenSkill = "3";
        game.curHero = SD::hero_Dic.at(c.hero);
        game.curSkill = SD::skillInfo_Dic.at(c.treasure);
        game.curStageID = c.stage;
        EXPECT_EQ(refusalOf(feature(c.button), game), c.refusal);
    }
}

// Before a battle the button that buys what is missing shakes; elsewhere a word must do.
TEST_F(HubFixture, OnlyABattlePointsAtWhatIsMissing) {
    hub().selectSkill(8);
    const auto shakes = [](const char* button) {
        node(button).need<Button>().tap();
        bool moved = false;
        // A shaking button may pass through its resting size, so a single look could miss it:
        // twenty frames are watched, and one that differs is enough.
        for (int i = 0; i < 20; ++i) {
            step();
            moved |= node("btnbuySkill").localScale() != Vec2{1, 1};
        }
        return moved;
    };
    EXPECT_FALSE(shakes("btnZongMeng"));
    EXPECT_TRUE(shakes("btnAttack"));
}

TEST_F(HubFixture, TheSignInMedalLeadsToWhatCanBeClaimed) {
    struct Case { int signIns; bool signedIn, monthToo; const char *name, *screen; bool marked; };
    // Once the day's sign-in is done with 4 on the count, the medal goes on to the month's list if
    // that still waits, and back to the five days when nothing does. With 5 it stays with the
    // month's list. A tick of 0 lies on an earlier day, one of now counts as claimed today.
    for (const Case& c : {Case{4, false, false, "入山五日", "PanelQianDao", true},
                          Case{4, true, false, "签到", "PanelQianDaoMonth", true},
                          Case{4, true, true, "入山五日", "PanelQianDao", false},
                          Case{5, true, false, "签到", "PanelQianDaoMonth", true},
                          Case{5, true, true, "签到", "PanelQianDaoMonth", false}}) {
        SCOPED_TRACE(c.name);
        const double now = DatetimeHelper::GetUtcMilliseconds();
        game.qiandaoNum = c.signIns;
        game.lastQianDaoTick = c.signedIn ? now : 0;
        game.lastQianDaoMonthTick = c.monthToo ? now : 0;
        step();
        EXPECT_EQ(node("btnQianDao").find("name")->need<Text>().text, c.name);
        node("btnQianDao").need<Button>().tap();
        Object* screen = Object::findInScene("Canvas/uiPre/" + std::string(c.screen));
        ASSERT_TRUE(screen && screen->shown());
        screen->activate(false);
        EXPECT_EQ(signInWaits(), c.marked);
    }
}

// ---- Heroes ------------------------------------------------------------------------------------------------------------------

TEST_F(HubFixture, HeroesCostCopperOrTilesOrAreNotSold) {
    struct Case { int hero, money, tiles; const char* answer; int moneyLeft, tilesLeft; };
    const int copper = SD::hero_Dic.at(2).needMoney, tiles = SD::hero_Dic.at(7).needMoney2;
    // Exact prices leave 0, and one coin or tile short takes nothing. Heroes 6 and 10 are refused
    // even with 999999 copper and 999 tiles, in the words for missing copper, and hero 1 because
    // he is owned.
    for (const Case& c : {Case{2, copper, 0, "", 0, 0},
                          Case{2, copper - 1, 999, "铜钱不足", copper - 1, 999},
                          Case{7, 0, tiles, "", 0, 0},
                          Case{7, 999999, tiles - 1, "无尽瓦片不足", 999999, tiles - 1},
                          Case{6, 999999, 999, "铜钱不足", 999999, 999},
                          Case{10, 999999, 999, "铜钱不足", 999999, 999},
                          Case{1, 999999, 999, "已经拥有该角色", 999999, 999}}) {
        SCOPED_TRACE(c.hero);
        game.strOpenHero = "1";
        game.money = c.money;
        game.infiWaPian = c.tiles;
        EXPECT_EQ(buyHero(game, c.hero), c.answer);
        EXPECT_EQ(game.money, c.moneyLeft);
        EXPECT_EQ(game.infiWaPian, c.tilesLeft);
        // In spite of its name isHerounLock answers true for a hero who is owned: hero 1 from the
        // start, the others only if the purchase gave an empty answer.
        EXPECT_EQ(isHerounLock(game, c.hero), c.hero == 1 || !*c.answer);
    }
}

TEST_F(HubFixture, ABoughtHeroIsThereAtOnceAndAfterLoading) {
    game.money = 100000;
    hub().selectHero(2);
    step();
    EXPECT_TRUE(isThere("btnbuyHero"));
    node("btnbuyHero").need<Button>().tap();
    EXPECT_FALSE(isHerounLock(game, 2));               // he is asked first
    Object::findInScene("Canvas/ConfimPanel")->need<confimPanel>().btnOK->tap();
    pass(1.5);
    EXPECT_FALSE(isThere("btnbuyHero"));
    EXPECT_FALSE(cellOf<heroIconRander>(node("listHeroContent"), 2)->lockIcon->active());
    // Two more frames are all that the purchase gets to be stored. Loading then reads the saved
    // record back, so the hero and the money below are what a restart would find.
    step(2);
    ASSERT_TRUE(LoadGameData());
    EXPECT_TRUE(isHerounLock(game, 2));
    EXPECT_EQ(game.money, 100000 - SD::hero_Dic.at(2).needMoney);
}

TEST_F(HubFixture, AnAdvancedFormIsMarkedOnceHeCanHaveIt) {
    constexpr int kAdvanced = 8788;
    game.money = SD::hero_Dic.at(kAdvanced).needMoney - 1;
    EXPECT_EQ(heroToChoose(game), nullptr);
    ++game.money;
    ASSERT_NE(heroToChoose(game), nullptr);
    EXPECT_EQ(heroToChoose(game)->id, kAdvanced);
    // Writing selectHeroid sets the hero who is kept as chosen. The mark goes out only when the
    // form is both bought and chosen: tried without buying it stays, and bought while hero 1 is
    // still the chosen one it stays too.
    myPlayerPrefs::SetInt("selectHeroid", kAdvanced);
    EXPECT_NE(heroToChoose(game), nullptr) << "he was only tried";
    myPlayerPrefs::SetInt("selectHeroid", 1);
    ASSERT_EQ(buyHero(game, kAdvanced), "");
    EXPECT_NE(heroToChoose(game), nullptr) << "his own, but still at home";
    hub().selectHero(kAdvanced);
    EXPECT_EQ(heroToChoose(game), nullptr);
}

TEST_F(HubFixture, AHeroOnlyLookedAtIsNotKept) {
    Object& list = *openScreen("allHeroPanel", &hub());
    list.send("selectHero", 8);
    EXPECT_EQ(game.curHero->id, 8);
    list.activate(false);
    EXPECT_EQ(game.curHero->id, 1);
    step();
    EXPECT_FALSE(isThere("btnbuyHero"));               // the home screen sells nobody who is his already
}

TEST_F(HubFixture, OnlyTheButtonChoosesAmongHisHeroes) {
    constexpr int kChosen = 3, kLookedAt = 8;
    addUnLockHero(game, kChosen);
    addUnLockHero(game, kLookedAt);
    hub().selectHero(kChosen);
    for (const bool chooses : {false, true}) {
        hideTip();
        Object& list = *openScreen("allHeroPanel", &hub());
        list.send("selectHero", kLookedAt);
        list.findBelow(chooses ? "btnSelectHero" : "btnCloseAll")->need<Button>().tap();
        EXPECT_EQ(game.curHero->id, kLookedAt);
        // Who only looked at a hero is told of him: else he would fight with one whom he didn't mean.
        EXPECT_EQ(tip().find(SD::hero_Dic.at(kLookedAt).name) != std::string::npos, !chooses) << tip();
        // started() goes back to the hero who was kept, as on coming home. Without the button that
        // is 3, though curHero was 8 until here; after the button it is 8.
        hub().started();
        EXPECT_EQ(game.curHero->id, chooses ? kLookedAt : kChosen);
    }
}

TEST_F(HubFixture, TheThunderDragonGoesWithItsSword) {
    constexpr int kThunderDragon = 40501;
    // The treasure can come into his hand in two ways, by a direct choice and by the stored
    // selectSkillid, so both are tried: after showSkillList and after started() the first treasure
    // has to be back.
    hub().selectSkill(kThunderDragon);
    hub().showSkillList();
    EXPECT_EQ(game.curSkill->id, kFirstTreasure);
    myPlayerPrefs::SetInt("selectSkillid", kThunderDragon);  // his last battle still had it
    hub().started();
    EXPECT_EQ(game.curSkill->id, kFirstTreasure);
}

TEST_F(HubFixture, ABrokenOffBattleKeepsATreasureThatHeOnlyTries) {
    constexpr int kTried = 8;
    ASSERT_FALSE(isSkillunLock(game, kTried));
    myPlayerPrefs::SetInt("selectSkillid", kTried);    // noted by that battle, and read by the offer to go on
    hub().started();
    EXPECT_EQ(game.curSkill->id, kTried);
    EXPECT_EQ(myPlayerPrefs::GetInt("selectSkillid"), kTried);
}

TEST_F(HubFixture, LooksFollowEachOtherAndEndWithTheFirst) {
    const auto own = [](int hero, std::initializer_list<int> numbers) {
        // Ids run from 900001 in each call, so a second call would overwrite the looks of the
        // first. value names the hero, and the end of cangkuname gives the suffix: look 5 of hero
        // 3 is told as _5.
        int id = 900000;
        for (const int number : numbers) {
            SD::Item_Dic[++id] = {.id = id, .name = "衣", .type = 512, .value = hero, .cangkuname = "UI_Armature" + std::to_string(hero) + "_" + std::to_string(number)};
            game.dicCaiLiao[id] = 1;
        }
    };
    own(3, {3, 5});
    for (const char* look : {"_3", "_5", "", "_3"}) {
        EXPECT_EQ(changeSkin(game, 3), "");
        EXPECT_EQ(skinSuffix(game, 3), look);
    }
    // Look 4 is stored but not owned. The next change has to go on from there to _5 instead of
    // getting stuck or starting over at _3.
    game.dicHeroSelectSkin.set(3, 4);                  // one that he has no more
    changeSkin(game, 3);
    EXPECT_EQ(skinSuffix(game, 3), "_5");

    game.curStageID = 5;
    EXPECT_EQ(changeSkin(game, 1), "请通关第5关关卡");
    game.curStageID = 6;
    for (const char* look : {"_2", "", "_2"}) {
        changeSkin(game, 1);
        EXPECT_EQ(skinSuffix(game, 1), look);
    }
}

TEST_F(HubFixture, AdvancedFormsLeadToEachOther) {
    const heroInfo &first = SD::hero_Dic.at(13), &advanced = SD::hero_Dic.at(131);
    EXPECT_EQ(formsOf(game, first), 0);
    addUnLockHero(game, 131);
    EXPECT_EQ(formsOf(game, first), 2) << "he would lose sight of the form that he has bought";
    game.strOpenHero.clear();
    // One more than the number of parts in upgrade, so with three parts the level is 4. The list
    // of owned heroes was emptied before, which leaves the constellation as the only reason for
    // the 2 forms.
    game.dicHeroMingZuo[13] = text::split(first.upgrade, '|').count() + 1;
    EXPECT_EQ(formsOf(game, first), 2);
    EXPECT_EQ(formAt(first, 1), 131);
    EXPECT_EQ(formAt(first, 0), 13);
    EXPECT_EQ(formAt(advanced, 0), 13);
    EXPECT_EQ(formAt(advanced, 1), 131) << "from any form to any other";
    hub().selectHero(131);
    EXPECT_TRUE(cellOf<heroIconRander>(node("listHeroContent"), 13)->selectIcon->active());
}

// ---- Guide ---------------------------------------------------------------------------------------------------------------------

TEST_F(HubFixture, ATaskIsPaidOnce) {
    const int money = game.money;
    ASSERT_EQ(game.danyaoSys.curYinDaoId, 1);
    node("taskGuide").find("btn")->need<Button>().tap();
    Button& claim = node("task_ui").findBelow("btn")->need<Button>();
    claim.tap();                                       // not done yet
    EXPECT_EQ(game.money, money);
    myPlayerPrefs::SetInt("new9999", 1);               // the first battle was fought
    // The first tap pays and moves the guide on to task 2; the second falls on the same button,
    // kept by reference, and must neither pay again nor skip a task.
    claim.tap();
    claim.tap();
    EXPECT_EQ(game.money, money + 500);
    EXPECT_EQ(game.danyaoSys.curYinDaoId, 2);
    EXPECT_FALSE(isThere("task_ui"));
}

TEST_F(HubFixture, TheGuideCatchesUpWithWhoHasGoneAhead) {
    constexpr int kStar = 5, kCopper = 1;
    game.danyaoSys.curYinDaoId = 2;
    game.curStageID = 9, game.lv = 14;
    const int money = game.money;
    node("taskGuide").find("btn")->need<Button>().tap();
    int promised = 0;
    // Adds up the copper that the window shows before the claim, so that what is promised can be
    // held against what is paid. Stage 9 and level 14 already fulfil the tasks 2 to 4, so one
    // claim pays for them together and stops at task 5.
    node("task_ui").eachBelow<itemRander>([&promised](const itemRander& tile) { promised += tile.itemid == kCopper ? tile.num : 0; });
    node("task_ui").findBelow("btn")->need<Button>().tap();
    EXPECT_EQ(game.danyaoSys.curYinDaoId, kStar);
    EXPECT_EQ(game.money, money + 600 + 1000);
    EXPECT_EQ(promised, 600 + 1000);
}

TEST_F(HubFixture, ATaskThatIsDoneStaysDone) {
    // come fulfils a task, and go takes the reason away again. Between the two the home screen
    // gets 0.6 seconds to notice, and only what was noted then can keep the task done: back at
    // level 1, task 2 would otherwise count as open.
    struct Case { int task; void (*come)(), (*go)(); };
    for (const Case& c : {Case{2, [] { game.lv = 2; }, [] { game.lv = 1; }},
                          Case{8, [] { CaiLiaoCtrl::addCaiLiao(55101, 1); }, [] { CaiLiaoCtrl::reduceCaiLiao(55101, 1); }},
                          Case{11, [] { game.zongMenData.zmid = 1; }, [] { game.zongMenData.zmid = 0; }}}) {
        const yindao& task = SD::yindao_Dic.at(game.danyaoSys.curYinDaoId = c.task);
        EXPECT_FALSE(checkYinDaoTask(game, task)) << task.id;
        c.come();
        pass(0.6);                                     // home looks
        c.go();
        EXPECT_TRUE(checkYinDaoTask(game, task)) << task.id;
    }
}

TEST_F(HubFixture, OneHandPointsAtWhatComesNext) {
    struct Case { const char* button; void (*come)(); };
    constexpr int kSword = 1001;
    // The rows build on each other: each come changes only what differs from the row before, so
    // none can be moved, dropped or run alone. The gas of 1000 from the second row, for instance,
    // is still there when the third expects btnBreak.
    for (const Case& c : {Case{"btnAttack", [] {}}, Case{"taskGuide/btn", [] { myPlayerPrefs::SetInt("new9999", 1), game.gas = 1000; }},
                          Case{"btnBreak", [] { ++game.danyaoSys.curYinDaoId; }}, Case{"btnAttack", [] { game.gas = 0; }},
                          Case{"listHeroContent/1", [] { game.curHero = SD::hero_Dic.at(4); }},     // who isn't his
                          Case{"btnAllHero", [] { heroUI::current()->selectHero(9); }},             // the list has gone on to him
                          Case{"btnSelectSkill", [] { game.curHero = SD::hero_Dic.at(1), game.curSkill = SD::skillInfo_Dic.at(8); }},
                          Case{"btnAttack", [] { game.curSkill = SD::skillInfo_Dic.at(3); }},
                          Case{"btnBreak", [] { CaiLiaoCtrl::addCaiLiao(55101, 1); }},              // a task of realms: he holds a pill
                          Case{"btnAttack", [] { game.curStageID = 2, game.danyaoSys.curYinDaoId = 5, game.money = 0; }},
                          Case{"btnGuanXin", [] { game.money = 2000; }},
                          Case{"btnGuanXin", [] { ZhuangBeiCtrl::addZhuangBei(ZhuangBeiCtrl::displayCopy(kSword, 1, 1, 0)); }},  // as the guide says
                          Case{"btnZhuangBei", [] { game.danyaoSys.curYinDaoId = 7; }},             // before a battle
                          Case{"", [] { game.curStageID = 11; }},                                   // no newcomer any more
                          Case{"", [] { game.curStageID = 2, game.danyaoSys.curYinDaoId = 99; }}}) {
        SCOPED_TRACE(c.button);
        c.come();
        pass(0.5);
        const Control* target = GuideHand::current()->pointsAt();
        // An empty name means that nothing may be pointed at. It needs its own check, because
        // every path ends with an empty text and ends_with alone would accept any target.
        EXPECT_TRUE(target ? target->object().path().ends_with(c.button) && *c.button : !*c.button) << (target ? target->object().path() : "nothing");
    }
}

TEST_F(HubFixture, TheHandGoesWhileSomebodyTalks) {
    pass(0.5);
    // Without this a hand that points at nothing anyway would pass the check at the end.
    ASSERT_TRUE(GuideHand::current()->pointsAt());
    constexpr int kFirstVisit = 400011001;
    showJuQing(kFirstVisit, &hub().object());
    pass(0.5);
    ASSERT_TRUE(node("TalkPanel").shown());
    EXPECT_FALSE(GuideHand::current()->pointsAt());
}

TEST_F(HubFixture, WhoCanBreakThroughAgainIsNotLedOut) {
    const auto target = [] { return GuideHand::current()->pointsAt() ? GuideHand::current()->pointsAt()->object().name() : "nothing"; };
    game.danyaoSys.curYinDaoId = 2, game.lv = 2;       // the task is done
    game.gas = 12000;
    // Both steps of this way end in a button named btnBreak, so target() can't tell them apart.
    // That breakPanel is found below, without a tap on the first button here, shows that the first
    // step has been taken by itself.
    GuideHand::current()->lead("HeroPanel btnBreak,breakPanel btnBreak");
    pass(1);
    EXPECT_EQ(target(), "btnBreak");
    Object::findInScene("Canvas/uiPre/breakPanel")->findBelow("btnBreak")->need<Button>().tap();
    pass(0.5);
    EXPECT_EQ(target(), "nothing") << "the light of the first one still plays";
    pass(1);
    EXPECT_EQ(target(), "btnBreak");
    game.gas = 0;
    pass(1);
    EXPECT_EQ(target(), "btnClose");
}

TEST_F(HubFixture, WhoLacksHerbsIsLedToTheLastStageThatDropsThem) {
    constexpr int kLingzhi = 55001, kDewgrass = 55002;
    const auto lacking = [] { return leadOf(SD::yindao_Dic.at(8)).herbs; };
    game.curStageID = 16;
    game.money = 0;
    // The last stage that drops a lacking herb is named: 14 while dewgrass is short, 13 once only
    // lingzhi is, and 0 when no herb is needed. lacking() works the need out anew on each call, so
    // herbs added in between count at once.
    EXPECT_EQ(stageWith(lacking()), 14);
    EXPECT_EQ(herbsAt(14, lacking()), "此关有所缺的凝露草");
    EXPECT_EQ(herbsAt(13, lacking()), "此关有所缺的灵芝");
    EXPECT_EQ(herbsAt(15, lacking()), "所缺的凝露草在“裂石峡”");
    CaiLiaoCtrl::addCaiLiao(kDewgrass, 2);
    EXPECT_EQ(stageWith(lacking()), 13);
    CaiLiaoCtrl::addCaiLiao(kLingzhi, 3);
    EXPECT_EQ(stageWith(lacking()), 0);                // only copper is missing
    EXPECT_NE(leadOf(SD::yindao_Dic.at(8)).first.find("铜钱不足"), std::string_view::npos);
    game.dicCaiLiao.clear();
    game.danyaoSys.Making[1] = {.danfangid = 55101, .startMakeTime = Clock::utcNow(), .danyaoNum = 1};
    EXPECT_EQ(stageWith(lacking()), 0) << "the pill is in the furnace";
}

// Neither the better sword nor the sect's present comes between: he has asked for the way to his task.
TEST_F(HubFixture, WhoAsksTheGuideIsLedToItsTask) {
    constexpr int kSword = 1001, kRealm = 12;
    game.curStageID = 7, game.gas = 0;
    game.danyaoSys.curYinDaoId = kRealm;
    game.zongMenData.zmid = game.zongMenData.guidNpcOnlyId = game.zongMenData.guidTaskId = 1;
    ZhuangBeiCtrl::addZhuangBei(ZhuangBeiCtrl::displayCopy(kSword, 1, 1, 0));
    pass(0.6);
    node("taskGuide").find("btn")->need<Button>().tap();
    node("task_ui").findBelow("btnGo")->need<Button>().tap();
    pass(1);
    const Control* target = GuideHand::current()->pointsAt();
    ASSERT_TRUE(target);
    // The long end of the path is compared, because the home screen has a btnAttack too and the
    // name alone wouldn't tell them apart.
    EXPECT_TRUE(target->object().path().ends_with("selectStagePanel/rootimage/fight/btnAttack")) << target->object().path();
}

TEST_F(HubFixture, NobodyIsSentToABattleThatHeCannotPayWhileSomethingElseHelps) {
    constexpr int kRealm = 15, kStage = 16, kSword = 1001, kPill = 55101;
    game.curStageID = 11, game.lv = 12, game.gas = 1200;
    ZhuangBeiCtrl::addZhuangBei(ZhuangBeiCtrl::displayCopy(kSword, 1, 1, 0));
    // The sword offers a way to grow without a battle. With 20 stamina both tasks lead to the
    // fight, with 4 to the equipment instead. Only a part of the way is looked for, since it may
    // hold further steps.
    for (const int task : {kRealm, kStage})
        for (const auto& [stamina, way] : {std::pair(20, "selectStagePanel btnAttack"), {4, "zhuangBeiPanel"}}) {
            game.tili = stamina;
            EXPECT_NE(leadOf(SD::yindao_Dic.at(task)).way.find(way), std::string_view::npos) << task << " " << stamina;
        }
    game.dicCaiLiao[kPill] = 1;                        // a small part of the level, but for nothing
    EXPECT_NE(leadOf(SD::yindao_Dic.at(kRealm)).way.find("danyaoPanel"), std::string_view::npos);
    // Fills up the gas that this level's breakthrough asks for, so that even the task about a
    // stage now leads to the breakthrough first.
    game.gas = SD::break_Dic.at(game.lv).exp;
    EXPECT_EQ(leadOf(SD::yindao_Dic.at(kStage)).way, "HeroPanel btnBreak,breakPanel btnBreak");
}

TEST_F(HubFixture, ALossNamesThreeButtonsWithARedDotOrSendsHimBackToEarn) {
    constexpr int kSword = 1001;
    game.curStageID = 5;
    // Marks the free draw, both sign-ins and the tasks' day as used now, and the next line notes
    // down each task as claimed. With no red dot left from them, the advice can only send him back
    // to stages that he has passed.
    game.lastFreeChoukaTick = game.lastQianDaoTick = game.lastQianDaoMonthTick = game.lastTaskTick = DatetimeHelper::GetUtcMilliseconds();
    for (const auto& [id, task] : SD::requst_Dic) Helper::append(task.loop == 1 ? game.strTaskachievement : game.strTodayTaskList, std::to_string(id));
    EXPECT_NE(features.adviceAfterLoss().find("走过的关卡"), std::string::npos) << features.adviceAfterLoss();
    ZhuangBeiCtrl::addZhuangBei(ZhuangBeiCtrl::displayCopy(kSword, 1, 1, 0));
    game.money = 20'000, game.dicCaiLiao[8] = 50;      // for a constellation, but the hero was only tried
    game.curHero = SD::hero_Dic.at(2);
    EXPECT_EQ(features.adviceAfterLoss(), "回山点“装备”，红点处便能变强");
    game.gas = 1'000'000, game.money = 100'000, game.petData.index = game.petData.yutuLv = 1;
    EXPECT_EQ(features.adviceAfterLoss(), "回山点“突破”“装备”“灵兽”，红点处便能变强");
}

TEST_F(HubFixture, ABattleTellsWhatItHasOpened) {
    struct Case { int played, reached; const char *first, *second; };
    // What counts is whether the battle was the one that brought him this far: stage 4 played with
    // 4 reached tells of two buttons, but played again with 9 reached it tells of nothing. Stage
    // 11 opens no button, and an unknown number gives empty names instead of failing.
    for (const Case& c : {Case{3, 3, "btnShenBin", "btnNewCopy"}, Case{4, 4, "btnChouKa", "btnShop"}, Case{4, 9, "", ""}, Case{11, 11, "", ""}, Case{7, 7, "btnChapter1", "btnZhenLinDiGong"},
                          Case{21, 21, "btnStory", ""}, Case{9999, 1, "btnLianDan", ""}, Case{123456, 1, "", ""},
                          Case{9998, 2, "btnGuanXin", "btnZhuangBei"}}) {
        SCOPED_TRACE(c.played);
        game.curStageID = c.reached;
        EXPECT_EQ(openedBy(game, c.played).first, c.first);
        EXPECT_EQ(openedBy(game, c.played).second, c.second);
    }
    game.curStageID = 4;
    for (const Feature& feature : hubFeatures()) {     // whatever a stage opens is told as it opens
        if (!feature.there) continue;
        // Searches for the first stage at which the feature appears, trying 2 to 29. One that is
        // there at 2 or hasn't come before 30 is passed over, as there is no stage in between
        // whose news could name it.
        for (game.curStageID = 2; game.curStageID < 30 && !feature.there(game);) ++game.curStageID;
        if (game.curStageID == 2 || game.curStageID == 30) continue;
        const JustOpened told = openedBy(game, game.curStageID);
        EXPECT_TRUE(told.first == feature.button || told.second == feature.button) << feature.button << " opens by stage " << game.curStageID - 1;
        EXPECT_FALSE(feature.use.empty()) << feature.button << " doesn't tell what it is for";
    }
    for (const auto& [id, place] : SD::placeDic) {
        constexpr int kSoared = 71;                    // what waits for soaring is told on the way there
        if (place.realm > 0 && place.realm < kSoared && place.event == 0) {
            EXPECT_FALSE(doorsOf(place.realm).empty()) << place.name << " opens by realm " << place.realm;
        }
        if (place.stage < 2 || place.realm > 0 || place.event > 0) continue;
        game.curStageID = place.stage + 1;
        EXPECT_FALSE(openedBy(game, game.curStageID).first.empty()) << place.name << " opens by stage " << place.stage;
    }
}

TEST_F(HubFixture, WhatOpensIsToldOnce) {
    const auto clear = [] {
        for (int turn = 0; turn < 4; ++turn) {         // behind each window the next one may wait
            Object::findInScene("Canvas")->eachBelow<Modal>([](Modal& window) { window.object().activate(false); }, false);
            pass(0.5);
        }
    };
    const auto tells = [] {                            // as he comes home, from wherever
        hub().object().send("checkOpenFunction", 7);
        pass(0.5);
        const Object* news = Object::findInScene("Canvas/RevealPanel");
        return news && news->shown();
    };
    clear();
    game.curStageID = 7;
    // kUntold notes the stage whose news still waits. Telling it must use the note up, since the
    // second call sends the same message at the same stage and yet has to stay silent.
    myPlayerPrefs::SetInt(kUntold, 7);
    EXPECT_TRUE(tells());
    clear();
    EXPECT_FALSE(tells());
}

// ---- Scenes ----------------------------------------------------------------------------------------------------------------------

TEST_F(HubFixture, ANewPlayerGoesStraightIntoHisFirstBattle) {
    const double start = Time::real();
    node("btnAttack").need<Button>().tap();
    while (Scene::name() != "Main" && Time::real() < start + 2) step();
    EXPECT_EQ(Scene::name(), "Main");
    // The loop above gives up after 2 seconds, so that a scene that doesn't come can't hang the
    // test; the limit that counts is the half second here, in real time.
    EXPECT_LT(Time::real() - start, 0.5);
    EXPECT_EQ(game.selectStageID, 9999);
    forgetSnapshot();                                  // it is over
    goHome();
    Log::clear();                                      // what the battle has to say is for its own tests
    node("btnAttack").need<Button>().tap();
    step(10);
    EXPECT_EQ(Scene::name(), "Stage");                 // from now on he chooses
}

TEST_F(HubFixture, ScenesSwitchOnceAndUnknownOnesNot) {
    int told = 0;
    SceneController::AfterGoToScene = [&] { ++told; };
    // None of these may switch: a name that can't be gone to, an unknown one, an empty one, and
    // the indices just outside 0 to kScenes - 1. The callback counts the switches, and the scene
    // must still be Stage.
    for (const char* name : {"Loading", "Nowhere", ""}) SceneController::GoToSceneByName(name);
    SceneController::GoToSceneByIndex(-1);
    SceneController::GoToSceneByIndex(SceneController::kScenes);
    step(10);
    EXPECT_EQ(told, 0);
    EXPECT_EQ(Scene::name(), "Stage");

    game.selectStageID = 1;
    SceneController::GoToSceneByName("Stage");         // with everything loaded; of two requests the later counts
    SceneController::GoToSceneByName("Main");
    step(20);
    EXPECT_EQ(told, 1);
    EXPECT_EQ(Scene::name(), "Main");
    Log::clear();
}

// ---- Boxes -----------------------------------------------------------------------------------------------------------------

TEST_F(HubFixture, WhatWasInABoxIsShownOnceItsReceiptIsClosed) {
    constexpr int kBox = 99005, kVouchers = 7;
    Object& receipt = *Object::findInScene("Canvas/GetItemPanel");
    const int before = CaiLiaoCtrl::getCaiLiaoNum(kVouchers);
    const auto shows = [&](int item) {
        bool any = false;
        // A cell counts only if it is shown as well, since a hidden one may still bear the itemid
        // of something told earlier.
        receipt.eachBelow<getItemRander>([&](getItemRander& cell) { any |= cell.object().shown() && cell.itemid == item; });
        return any;
    };
    showGetItem(provideRewards(std::to_string(kBox) + ":1"));
    step();
    EXPECT_TRUE(shows(kBox));
    // Closing a receipt is what brings up the next one: first the box itself, then the vouchers
    // that were in it, then nothing. Each time a frame has to pass before the next one can be
    // seen.
    receipt.activate(false);
    step();
    EXPECT_TRUE(shows(kVouchers));
    EXPECT_GT(CaiLiaoCtrl::getCaiLiaoNum(kVouchers), before);
    receipt.activate(false);
    step();
    EXPECT_FALSE(receipt.shown());
}
