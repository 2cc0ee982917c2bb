/*
 * Plays the road from the first screen into the game through the real windows: a test taps
 * buttons, steps frames or lets seconds pass, then reads the global game, the visible panels and
 * the last tip. A restart closes and reopens the program on the same saves, so a value counts as
 * kept only if it survives one. The consent and the notice come before the entry, and agree and
 * enter must be called in that order. The later tests call the rules for time away, resumed fights
 * and sign-in more directly.
 */
#include "Fixture.h"
#include "config/Heroes.h"
#include "config/Daily.h"
#include "config/Items.h"
#include "config/Stages.h"
#include "core/Settings.h"
#include "core/pure/Packed.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"
#include "events/OfflineRewards.h"
#include "events/SignIn.h"
#include "state/service/CaiLiaoCtrl.h"
#include "core/widgets/Screens.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/Snapshot.h"
#include "state/records/PlayerData.h"
#include "state/service/Adverts.h"
#include "state/service/Daily.h"

// ---- The road in -----------------------------------------------------------------------------------------------------------

TEST_F(LoginFixture, ANewPlayerAgreesOnceAndEverythingIsKept) {
    // The account id exists before any consent, and the end of the test compares it with the one
    // after a restart.
    EXPECT_EQ(accountId().size(), 36u);
    EXPECT_TRUE(shows("panelYinSi"));
    EXPECT_FALSE(home().active());
    screen().need<loginUI>().enterGame();              // nothing is open before he agrees
    EXPECT_EQ(tip(), "版本过低，请尽快更新版本");
    // Level 0 means that no game has begun; the entry below makes it 1.
    EXPECT_EQ(game.lv, 0);

    agree();
    EXPECT_FALSE(shows("panelYinSi"));
    EXPECT_FALSE(shows("btnLogin"));
    enter();
    EXPECT_TRUE(home().shown());
    EXPECT_FALSE(screen().active());
    EXPECT_EQ(game.lv, 1);
    EXPECT_FALSE(panel("offlinePanel"));
    EXPECT_FALSE(panel("PanelQianDao"));

    // A sum that no new player has, so that only a loaded save can show it after the restart.
    game.money = 4321;
    saveData();
    const std::string account = accountId();
    restart(2);
    EXPECT_FALSE(shows("panelYinSi"));
    enter();
    EXPECT_TRUE(home().shown());
    EXPECT_EQ(game.money, 4321);
    EXPECT_EQ(accountId(), account);
}

// The gain is worked out at the entry but paid on the tap, so a window left alone must lose
// nothing. Level 1 earns speed per minute: two hours offer 120 * speed, and one more hour makes it
// 180 * speed.
TEST_F(LoginFixture, HoursAwayAreOfferedUntilTheyAreTaken) {
    agree();
    enter();
    const int speed = SD::break_Dic.at(1).CultivationSpeed;
    saveData();
    restart(2);
    enter();
    const int64_t before = game.gas;
    ASSERT_TRUE(panel("offlinePanel"));
    EXPECT_EQ(panel("offlinePanel")->need<offlineUI>().txtGas->text, std::to_string(120 * speed));

    restart(1);                                        // not taken: both come together
    enter();
    ASSERT_TRUE(panel("offlinePanel"));
    EXPECT_EQ(panel("offlinePanel")->need<offlineUI>().txtGas->text, std::to_string(180 * speed));
    // 180 of the 360 minutes that count without further arts fill half the slider.
    EXPECT_EQ(panel("offlinePanel")->need<offlineUI>().slider->value, 0.5f);
    tap(*panel("offlinePanel"), "btnA");
    tap(*Object::findInScene("Canvas/uiPre")->find("offlinePanel"), "btnA");  // a second tap pays nothing
    // The margin is one minute's gain; a second payment would be off by 180 * speed.
    EXPECT_NEAR(double(game.gas - before), 180.0 * speed, speed);
    EXPECT_TRUE(panel("PanelQianDao"));

    // With no time away nothing may be offered, which also shows that the gain just taken was not
    // kept for later.
    restart(0);
    enter();
    EXPECT_FALSE(panel("offlinePanel"));

    game.lv = SD::break_Dic.count();                   // at the top realm no advert is asked for what nobody can use
    saveData();
    restart(2);
    enter();
    ASSERT_TRUE(panel("offlinePanel"));
    EXPECT_FALSE(panel("offlinePanel")->need<offlineUI>().btnB->object().shown());
}

TEST_F(LoginFixture, WindowsOfTheStartOpenOneAfterAnother) {
    tap(screen(), "btnAgreeYinSi");
    // A whole second passes to show that the notice waits for the tap on the permissions, not for
    // time.
    pass(1);
    EXPECT_FALSE(shows("PanelCeshiNotice"));
    tap(screen(), "btnPermissionOk");
    pass(0.2);
    EXPECT_TRUE(shows("PanelCeshiNotice"));
    enter();
    // A stage id other than 0 stands for a fight that was broken off. Once saved, it makes the
    // next start ask about it before the sign-in window opens.
    game.recoveing.stageid = 1;
    saveRecoveing();
    restart(0);
    enter();
    ASSERT_TRUE(panel("RecovePanel"));
    EXPECT_FALSE(panel("PanelQianDao"));
    tap(*panel("RecovePanel"), "btnCanel");
    EXPECT_EQ(game.recoveing.stageid, 1);              // asked first
    tap(*Object::findInScene("Canvas/ConfimPanel"), "btnOK");
    EXPECT_EQ(game.recoveing.stageid, 0);
    step();
    EXPECT_TRUE(panel("PanelQianDao"));
}

// The advert's reply is sent to the panel as a message, with three times the 500 on offer. It
// comes twice and pays once, and the closing tap adds nothing.
TEST_F(LoginFixture, AnAdvertTriplesTheHoursAway) {
    game.lv = 1;
    Object& shown = *openScreen("offlinePanel");
    offlineUI& offline = shown.need<offlineUI>();
    offline.show(500, 90);
    EXPECT_EQ(offline.slider->value, 0.25f);
    shown.send("onAdvert", AdvertPaid{ADType::offline, 1500});
    shown.send("onAdvert", AdvertPaid{ADType::offline, 1500});
    EXPECT_FALSE(offline.btnA->object().active());
    EXPECT_EQ(game.gas, 1500);                         // paid, should the game end here
    tap(shown, "btnGetAll");
    EXPECT_EQ(game.gas, 1500);
    // With the stored sum at 0, the next start has no old gain to offer again.
    EXPECT_EQ(myPlayerPrefs::GetDouble("lastofflineGas"), 0);
}

TEST_F(LoginFixture, TheShareOfTheHoursAwayIsRoundedDownAndNeverFurther) {
    constexpr int kLongerTime = 18, kFourHoursMore = 4;
    game.lv = 1;
    game.dicGongFa.set(kLongerTime, kFourHoursMore);   // 600 minutes count
    offlineUI& offline = openScreen("offlinePanel")->need<offlineUI>();
    // 597 / 600 is 99.5 percent and 598 / 600 is 99.67, and both show 99. 318 and 354 are exactly
    // 53 and 59 percent, where an inexact division before the rounding could show one less. 900 is
    // over the limit and stays at 100.
    for (const auto& [minutes, share] : {std::pair{597, " 99%"}, {598, " 99%"}, {318, " 53%"}, {354, " 59%"}, {600, " 100%"}, {900, " 100%"}}) {
        offline.show(500, minutes);
        // Only the text after the first ')' is compared. Without one, npos + 1 wraps to 0 and the
        // whole text is.
        EXPECT_TRUE((" " + offline.txtNeed->text.substr(offline.txtNeed->text.find(')') + 1)) == share) << minutes << offline.txtNeed->text;
    }
}

TEST_F(LoginFixture, WhoMayNotEnterIsTold) {
    struct Case { const char* name; HostSettings host; List<int> answers; float after; const char* tip; };
    // The number after the answers is how many seconds pass before he tries to enter, and an empty
    // tip means that he gets in. Answer 500 lets him in; 1200 alone still holds him after 30
    // seconds, while 1200, 9002 and 500 in turn let him in within 10.
    for (const Case& c : {Case{"old", {.version = 539}, {500}, 1, "版本过低，请尽快更新版本"},
                          Case{"no host", {.answers = false}, {500}, 1, "版本过低，请尽快更新版本"},
                          Case{"store not asked yet", {.channel = "taptap"}, {500}, 0, "正在确认是否可以游戏，请稍候"},
                          Case{"minor, no network", {.minorProtection = true}, {1200}, 30, "正在确认是否可以游戏，请稍候"},
                          Case{"minor, at last", {.minorProtection = true}, {1200, 9002, 500}, 10, ""},
                          Case{"store", {.channel = "taptap"}, {500}, 3, ""}}) {
        SCOPED_TRACE(c.name);
        restart(0);
        // Host, answers and the withdrawn consent are set between two restarts, so that the second
        // start meets them all and asks for consent again.
        settings.host = c.host;
        settings.store.minorProtection = c.answers;
        myPlayerPrefs::SetInt("isAndrionYinSi", 0);
        restart(0);
        agree();
        pass(c.after);
        enter();
        EXPECT_EQ(screen().active(), *c.tip != 0);
        if (*c.tip) EXPECT_EQ(tip(), c.tip);
    }
    // The last row ran with a store's channel, so the account is now the store's.
    EXPECT_EQ(accountId(), settings.store.account);
}

// Answer 1050 opens the exit panel and stops time. The stop is renewed while frames run, so a
// scale set elsewhere doesn't bring the game back.
TEST_F(LoginFixture, TheStoreCanEndTheGameAtAnyTime) {
    settings.host.minorProtection = true;
    settings.store.minorProtection = {1050};
    agree();
    pass(2);
    EXPECT_TRUE(Object::findInScene("panelFangChengMiExit"));
    EXPECT_EQ(Time::scale(), 0);
    Time::setScale(1);                                 // as a new scene does
    step();
    EXPECT_EQ(Time::scale(), 0);
    Time::setScale(1);
}

TEST_F(LoginFixture, WhatCannotBeLoadedIsTriedAgain) {
    settings.host = {};
    Bundle::assets = "nowhere";
    Log::clear();
    // A bundle still in memory would need no file, and the loading could not fail.
    for (Bundle* open : {&game.selectHeroAB, &game.iconAB, &game.prefadUIAB}) open->unload();
    Bundle::open("assets/ui/home").unload();
    Object::findInScene("Canvas")->find("LoginPanel")->destroy();
    Object& again = *Templates::make("LoginPanel");
    Templates::wake(again, Object::findInScene("Canvas"), {});
    pass(1);
    EXPECT_FALSE(again.need<loginUI>().ready());
    Object* message = Object::findInScene("Canvas/MessagePanel");
    ASSERT_TRUE(message);
    // The folder must be right before the tap, because the tap starts the next attempt.
    Bundle::assets = "assets";
    tap(*message, "btnOK");
    pass(1);
    EXPECT_TRUE(again.need<loginUI>().ready());
}

// ---- Rules -------------------------------------------------------------------------------------------------------------------

TEST_F(LoginFixture, MinutesAwayAreCountedOnceAndUpToACap) {
    // Moments are in milliseconds. Doubles are exact to the millisecond at this size, so the time
    // left over can be compared for equality.
    constexpr double kStart = 1e12, kMinute = 60000;
    const int speed = SD::break_Dic.at(1).CultivationSpeed;
    const auto& [recipe, pill] = *SD::make_Dic.begin();
    struct Case { const char* name; double away, pillEnds; int minutes; double left; int pillMinutes; };  // left: not counted yet
    // lastCalTick moves on by whole minutes, including those over the limit of 360: ten hours pay
    // 360 minutes and leave 0, while 90 minutes and 7 ms leave 7 ms for the next time. If the
    // clock was set back, nothing is paid and lastCalTick goes back too, so no later time is lost.
    for (const Case& c : {Case{"almost a minute", 59999, 0, 0, 59999, 0}, Case{"90 minutes and a bit", 90 * kMinute + 7, 0, 90, 7, 0},
                          Case{"ten hours", 600 * kMinute, 0, 360, 0, 0}, Case{"a pill ends on the way", 10 * kMinute, 4 * kMinute, 10, 0, 3},
                          Case{"a pill outlasts what counts", 600 * kMinute, 601 * kMinute, 360, 0, 360},
                          Case{"the clock was set back", -5 * kMinute + 7, 0, 0, 7, 0}}) {
        SCOPED_TRACE(c.name);
        // An old stored gain would otherwise mix into the next row.
        myPlayerPrefs::SetDouble("lastofflineGas", 0);
        GameRuning player{.lv = 1, .lastCalTick = kStart};
        if (c.pillEnds > 0) player.danyaoSys.eating[1] = {.danYaoId = recipe, .endTime = kStart + c.pillEnds};
        const OfflineGain gain = creditOffline(player, kStart + c.away);
        EXPECT_EQ(gain.minutes, c.minutes);
        // A pill minute adds 60 times the effect to the speed. A pill that ends exactly 4 minutes
        // into the absence gives 3 such minutes.
        EXPECT_EQ(gain.gas, int64_t(c.minutes) * speed + int64_t(c.pillMinutes) * pill.effect * 60);
        EXPECT_EQ(kStart + c.away - player.lastCalTick, c.left);
    }
}

TEST_F(LoginFixture, OnlyFightsOfTheMainRoadAreGoneOnWith) {
    // whyNotGoneOnWith gives null if the fight may be resumed, otherwise a reason. A second
    // argument of 3 bars even types 1 and 5, which pass with 0.
    for (const auto& [type, goesOn] : {std::pair{1, true}, {2, false}, {3, false}, {5, true}, {7, false}, {8, false}, {9, false}, {11, false}}) {
        SCOPED_TRACE(type);
        SD::stage_Dic[777] = {.id = 777, .type = type};
        EXPECT_EQ(whyNotGoneOnWith(777, 0) == nullptr, goesOn);
        EXPECT_NE(whyNotGoneOnWith(777, 3), nullptr);
    }
    // The made-up row leaves the shared table, and its id then serves as an unknown stage, which
    // is refused as well.
    SD::stage_Dic.remove(777);
    EXPECT_NE(whyNotGoneOnWith(777, 0), nullptr);
}

// ---- Sign-in -----------------------------------------------------------------------------------------------------------------

TEST_F(LoginFixture, SigningInPaysOncePerDay) {
    NewGameStart();
    // One panel serves for all the days: it closes after each sign-in, but its button can still be
    // tapped here.
    Object& first = *openScreen("PanelQianDao");
    for (int day = 1; day <= 5; ++day) {
        SCOPED_TRACE(day);
        const ItemInfo reward = Helper::AnalyzeReward(SD::qiandao_Dic.at(day).reward)[0];
        const Item& item = SD::Item_Dic.at(reward.itemId);
        const auto owned = [&] {                       // copper, stones, heroes, things
            return item.type == 1 ? game.money : item.type == 2 ? game.lingshi : item.type == 8 ? int(isHerounLock(game, item.value)) : CaiLiaoCtrl::getCaiLiaoNum(item.id);
        };
        const int before = owned();
        tap(first, "btnQianDao");
        const int after = owned();
        EXPECT_EQ(game.qiandaoNum, day);
        EXPECT_FALSE(first.active());
        tap(first, "btnQianDao");
        EXPECT_EQ(tip(), "今日已经签到过");
        EXPECT_EQ(owned(), after);
        // For a hero this means 1 after 0, so he must not have been owned before.
        EXPECT_GT(after, before);
        Clock::advance(24 * 3600);
    }
    // A sixth day has no reward, so the count stays at 5 and the monthly board is open.
    tap(first, "btnQianDao");
    EXPECT_EQ(game.qiandaoNum, 5);
    EXPECT_TRUE(canQianDaoMonth());
}

TEST_F(LoginFixture, TheMonthsBoardBeginsAnewWhenAllItsDaysAreSigned) {
    NewGameStart();
    game.danyaoSys.cailiaoPackNum = 10000;             // for all the herbs
    // monthDay takes the number of the sign-in being made: the 1st, 15th and 30th pay their own
    // day, the 31st and 32nd both pay day 1, and the 33rd pays day 2.
    for (const auto& [count, pays] : {std::pair{0, 1}, {14, 15}, {29, 30}, {30, 1}, {31, 1}, {32, 2}}) {
        SCOPED_TRACE(count);
        game.qiandaoMonthNum = count;
        game.dicCaiLiao.clear();
        Clock::advance(24 * 3600);
        tap(*openScreen("PanelQianDaoMonth"), "btnQianDao");
        EXPECT_EQ(game.qiandaoMonthNum, count + 1);
        EXPECT_EQ(monthDay(count + 1), pays);
    }
}
