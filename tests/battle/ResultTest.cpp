/*
 * Plays the end of a battle, mostly on stage 3: what a win or a loss pays, what the window shows
 * and what is kept when the game stops in between. showWin() settles the result and notes what is
 * owed; a button or payOwed() then pays it, and whichever comes first leaves nothing for the
 * other. While the window is open a further showWin() changes nothing, so a test that wants a
 * fresh result hides winUI first. Bonuses can also be drawn without the window, through
 * grantWinBonuses(). Config tables are shared, so a test that edits a row puts it back.
 */
#include "battle/hud/WinBonuses.h"
#include "support/BattleFixture.h"
#include "battle/hud/BaoxiangUI.h"
#include "battle/hud/FightTopUI.h"
#include "battle/hud/PauseUI.h"
#include "battle/hud/RecovePanel.h"
#include "battle/hud/fuWenCtrl.h"
#include "battle/hud/selectEntreisUI.h"
#include "battle/hud/winUI.h"
#include "config/Heroes.h"
#include "config/Skills.h"
#include "config/Talisman.h"
#include "core/pure/Packed.h"
#include "engine/base/Clock.h"
#include "engine/contact/Collider.h"
#include "engine/object/Templates.h"
#include "equipment/ZhuangBeiCtrl.h"
#include "events/taskCtrl.h"
#include "engine/object/Time.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/Counters.h"
#include "state/Saves.h"
#include "state/service/Daily.h"
#include "state/service/Owed.h"
#include "state/service/StageRules.h"

class Result : public BattleFixture {
protected:
    static constexpr int kVoucher = 7;

    void SetUp() override {
        BattleFixture::SetUp();
        openSaves(folder.path);
        // Stage 3 is made the furthest one reached, so a win on it counts as a first clear and
        // moves curStageID to 4.
        game.curStageID = 3;
        begin(3);
        // Set after begin(), as the copper this battle has collected so far. It is not yet in
        // game.money.
        game.getMoneyCount = 100;
        game.recoveing.stageid = 3;
    }
    void TearDown() override {
        // Undoes SetUp() in reverse: the saves are closed before the base takes the battle down.
        closeSaves();
        BattleFixture::TearDown();
    }
    static winUI& window() { return *fight().winUI->get<winUI>(); }
    static void giveVouchers(int count) { CaiLiaoCtrl::addCaiLiao(kVoucher, count); }  // each stands for an advert
    // Reads a reward string and adds up the entries with id 1, which is copper; other ids count as
    // 0. Expected sums thus follow the stage table instead of a number written here.
    static int moneyOf(const std::string& items) {     // what the stage itself drops
        int sum = 0;
        for (const auto& [id, count] : Helper::AnalyzeReward(items)) sum += id == 1 ? count : 0;
        return sum;
    }
    static int dropped() { return moneyOf(SD::stage_Dic.at(3).dropItems); }
};

TEST_F(Result, AFirstClearOpensTheNextStageAndLeavesNothingToGoOnWith) {
    fight().showWin(true);
    EXPECT_EQ(game.curStageID, 4);
    EXPECT_EQ(game.selectStageID, 4);
    EXPECT_EQ(myPlayerPrefs::GetInt("selectStageID"), 4);
    EXPECT_EQ(game.recoveing.stageid, 0);
    fight().showWin(true);                             // the boss falls once more
    fight().showWin(false);                            // and the hero too
    // The first result stands: a second win does not open stage 5, and the later fall does not
    // turn the window into a loss.
    EXPECT_EQ(game.curStageID, 4);
    EXPECT_TRUE(window().isWin);
}

TEST_F(Result, AnEarlierStageOpensNothing) {
    // The furthest stage is already beyond the one being played, so neither it nor the selection
    // moves.
    game.curStageID = 9;
    fight().showWin(true);
    EXPECT_EQ(game.curStageID, 9);
    EXPECT_EQ(game.selectStageID, 3);
}

// What helps most comes first.
TEST_F(Result, ALossTellsWhatWouldHelp) {
    constexpr int kPill = 55101;
    game.gas = game.money = 0;
    // Each step adds to what the earlier ones left, so the last loss has money, beast and pill all
    // at hand and still has to name the third button. That is how the order of the hints is
    // tested.
    for (const auto& [button, get] : {std::pair<const char*, void (*)()>{"“任务”", [] {}}, {"“灵兽”", [] { game.money = 1000, game.petData.index = game.petData.yutuLv = 1; }},
                                      {"“突破”", [] { CaiLiaoCtrl::addCaiLiao(kPill, 1); }}}) {
        get();
        // Hides the last result; with the window still open the next showWin() would be ignored
        // and the old hint would remain.
        fight().winUI->activate(false);
        fight().showWin(false);
        EXPECT_NE(window().lostTips->need<Text>().text.find(button), std::string::npos) << window().lostTips->need<Text>().text;
    }
}

TEST_F(Result, ATrialShowsInLargeWhatCounts) {
    constexpr int kHalfOfTheBoss = 2800;               // of the first level, within a second
    game.reduceBossHP = 500;
    for (const bool won : {true, false}) {
        SCOPED_TRACE(won);
        fight().shiJianWinUI->activate(false);
        fight().showShiJianWin(won, 1000);
        // std::stoi takes the leading digits and throws if the text does not start with a number,
        // so an empty field fails the test too.
        const auto number = [](const char* name) { return std::stoi(fight().shiJianWinUI->findBelow(name)->need<Text>().text); };
        EXPECT_GT(number("strScore"), 0);
        // After a win the tolerance is 0 and the counted number has to equal the score. After a
        // loss it is the damage to the boss, with 5 allowed for rounding and time.
        EXPECT_NEAR(number("txtCounted"), won ? number("strScore") : kHalfOfTheBoss, won ? 0 : 5);
    }
}

TEST_F(Result, CopperIsPaidOnceAndThreefoldForAnAdvert) {
    for (const bool advert : {false, true}) {
        SCOPED_TRACE(advert);
        game.money = 0;
        // A first clear moves the selection on to stage 4, while dropped() reads the row of stage
        // 3, so it is set back for each round.
        game.selectStageID = 3;
        game.getMoneyCount = 100;
        // 125 seconds are two whole minutes; the rest is dropped, and the day's counter grows by
        // 2.
        fight().topUI->flytimes = 125;
        const int minutes = getTodayDoNum(game, DayCounter::BattleMinutes);
        fight().winUI->activate(false);
        fight().showWin(true);
        if (advert) giveVouchers(1);
        Button& pressed = advert ? *window().btnB : *window().btnA;
        // Only this first tap may pay. The second tap, the other button and the two exits that
        // follow must add neither copper nor minutes.
        pressed.tap();
        pressed.tap();
        window().btnA->tap();
        window().btnExit->tap();
        window().btnExit->tap();
        // The advert triples the 100 collected in battle but not the copper that the stage itself
        // drops.
        EXPECT_EQ(game.money, (advert ? 300 : 100) + dropped());
        EXPECT_EQ(getTodayDoNum(game, DayCounter::BattleMinutes), minutes + 2);
    }
}

// payOwed() is what the next start does.
TEST_F(Result, AWinIsPaidOnceWhereverTheGameEnds) {
    constexpr int kHerb = 55001, kOre = 55002;
    stage& row = SD::stage_Dic.at(3);
    // The row belongs to a table that outlives the test, so it is copied here and written back at
    // the end. Only EXPECT fits in between: an ASSERT would return before the row is restored.
    const stage shipped = row;
    row.dropItems = "55001:2";
    // Three pieces with a chance of 100, so the random find is certain and its number can be
    // expected exactly.
    row.randDropItems = "55002:3:100";
    struct Case { List<Ref<Button> winUI::*> taps; int money; };
    // The taps are pointers to the window's buttons, pressed in order before the game ends. With
    // no tap or btnA the win brings 100 copper, with btnB 300, whether or not the exit is pressed
    // as well.
    for (const Case& c : {Case{{}, 100}, Case{{&winUI::btnA}, 100}, Case{{&winUI::btnB}, 300}, Case{{&winUI::btnB, &winUI::btnExit}, 300}}) {
        SCOPED_TRACE(c.money + c.taps.count());
        game.money = game.lingshi = game.totalKill = 0;
        game.dicCaiLiao.clear();
        // Follows the clearing of dicCaiLiao, because vouchers lie in the same bag and would be
        // lost with it.
        giveVouchers(1);
        game.selectStageID = 3;
        game.getLinShiCount = 4;
        game.curKillNumber = 9;
        fight().winUI->activate(false);
        pass(0.4);                                     // else the next advert would be a double tap
        fight().showWin(true);
        fight().saveRecoveing();                       // the hero falls after the boss
        EXPECT_EQ(game.recoveing.stageid, 0);
        for (const auto button : c.taps) (window().*button)->tap();
        // The first call pays only what no button has paid yet, and the second has to find nothing
        // left. Together with the taps the sum is therefore the same wherever the game stopped.
        payOwed();
        payOwed();
        EXPECT_EQ((List<int>{game.money, game.lingshi, game.totalKill, game.dicCaiLiao.get(kHerb, 0), game.dicCaiLiao.get(kOre, 0)}),
                  (List<int>{c.money, 4, 9, 2, 3}));
    }
    row = shipped;
}

// Until he leaves, the player may not have read what the win brought.
TEST_F(Result, AWinIsToldAgainWhereverTheGameEnds) {
    stage& row = SD::stage_Dic.at(3);
    const stage shipped = row;
    row.dropItems = "55001:2";
    row.randDropItems = "55002:3:100";
    for (const List<Ref<Button> winUI::*>& taps : {List<Ref<Button> winUI::*>{}, {&winUI::btnA}}) {
        SCOPED_TRACE(taps.count());
        game.selectStageID = 3;
        fight().winUI->activate(false);
        fight().showWin(true);
        for (const auto button : taps) (window().*button)->tap();
        // A missing record becomes an empty one, so its sums are 0 and the comparison fails
        // instead of the read.
        const Owed owed = FileDataStorageHelper::LoadData<Owed>(Owed::saveString).value_or(Owed());
        Dict<int, int> told{{1, owed.money}};
        // What the stage gives and what was found by chance are kept in separate lists. They are
        // added up by id, with the copper entered under 1. The record still has to be complete
        // after btnA has paid it.
        for (const List<ItemInfo>* items : {&owed.items, &owed.found})
            for (const auto& [id, count] : *items) told[id] += count;
        EXPECT_EQ((List<int>{told.get(1, 0), told.get(55001, 0), told.get(55002, 0)}), (List<int>{100, 2, 3}));
    }
    row = shipped;
}

TEST_F(Result, OnlyWhatTheBagHadRoomForIsShownAsGained) {
    stage& row = SD::stage_Dic.at(3);
    const stage shipped = row;
    row.dropItems = "55001:2";
    row.randDropItems = "55002:3:100";
    // The limit of 5 holds for each material by itself. Holding 0 of both, 2 and 3 fit; holding 4,
    // one of each fits, so there are still two tiles; holding 5, nothing fits and no tile is
    // shown.
    game.danyaoSys.cailiaoPackNum = 5;
    for (const auto& [held, tiles] : {std::pair{0, 2}, {4, 2}, {5, 0}}) {
        SCOPED_TRACE(held);
        game.dicCaiLiao = {{55001, held}, {55002, held}};
        game.selectStageID = 3;
        fight().winUI->activate(false);
        fight().showWin(true);
        window().btnA->tap();
        EXPECT_EQ(window().dropItemContent->childCount(), tiles);
    }
    row = shipped;
}

// An advert takes its time: whoever goes on without it gets no second pay, and no second life.
TEST_F(Result, AnAdvertThatEndsTooLateChangesNothing) {
    for (const bool won : {true, false}) {
        SCOPED_TRACE(won);
        game.dicCaiLiao.clear();                       // a win may have found a voucher
        game.money = 0;
        game.selectStageID = 3;
        game.getMoneyCount = 100;
        fight().winUI->activate(false);
        fight().showWin(won);
        // The bag is empty, so this starts an advert instead of spending a voucher. btnA then
        // settles the result before onADSuccess() reports the end of the advert.
        window().btnB->tap();
        window().btnA->tap();
        onADSuccess();
        EXPECT_EQ(game.money, 100);
        EXPECT_EQ(game.ADReliveTime, 0);
        EXPECT_TRUE(window().object().shown());
    }
}

TEST_F(Result, TwoRevivalsInOneFight) {
    constexpr int kStrongerByEach = 8343;              // 20% of attack
    game.curHero = SD::hero_Dic.at(kStrongerByEach);
    game.strOpenHero = std::to_string(kStrongerByEach);
    game.dicHeroMingZuo = {{kStrongerByEach, 7}};
    // One more than a fight allows, so that the button later refuses because of the limit and not
    // for want of a voucher.
    giveVouchers(3);
    for (int revivals = 1; revivals <= 2; ++revivals) {
        pass(0.4);
        // showWin(false) only tells the defeat, so the health is emptied by hand; otherwise the
        // full health after the revival would prove nothing.
        hero().HP = 0;
        fight().showWin(false);
        // The text is read before the revival is used: 2 at the first fall and 1 at the second.
        EXPECT_EQ(window().reliveTime->text, "可复活次数：" + std::to_string(3 - revivals));
        window().btnB->tap();
        EXPECT_EQ(game.ADReliveTime, revivals);
        // The count is also kept in the saved battle, so closing and resuming the game does not
        // give the revivals back.
        EXPECT_EQ(game.recoveing.AdReliveTime, revivals);
        EXPECT_EQ(hero().HP, hero().getMaxHp());
        EXPECT_EQ(hero().getAddAttr(AttrType::attack), 20 * revivals);
        EXPECT_FALSE(fight().winUI->shown());
        EXPECT_FALSE(game.isFightStop);
        EXPECT_EQ(Time::scale(), 1);
        EXPECT_FALSE(hero().object().get<Collider>()->enabled());  // nothing touches him at first
    }
    fight().showWin(false);
    EXPECT_FALSE(window().btnB->mayPress());
    EXPECT_EQ(CaiLiaoCtrl::getCaiLiaoNum(kVoucher), 1);
    beginBattle(game, 1);
    EXPECT_EQ(game.ADReliveTime, 0) << "the next fight has its own two";
}

TEST_F(Result, PowersOfTheHeroAddToAWin) {
    // Only full thousands count, so 2500 kills pay twice: 2 times 10 copper and 2 times 7 stones.
    // Three elites at 5 copper add 15, which makes 135 with the 100 collected.
    game.curKillNumber = 2500;
    game.curJingNumber = 3;
    hero().addAttr(AttrType(146), 10);                 // copper for a thousand kills
    hero().addAttr(AttrType(123), 5);                  // and for an elite
    hero().addAttr(AttrType(148), 7);                  // spirit stones for a thousand kills
    hero().addAttr(AttrType(121), 2);                  // equipment
    const int stones = game.lingshi, found = fight().dropZhuangBeilist.count();
    fight().showWin(true);
    EXPECT_EQ(game.getMoneyCount, 100 + 20 + 15);
    EXPECT_EQ(game.lingshi, stones + 14);
    EXPECT_EQ(fight().dropZhuangBeilist.count(), found + 2);
    // Of these bonuses only the stones go into this list; the copper is in getMoneyCount and the
    // equipment in the fight's own list.
    ASSERT_EQ(window().listOtherItem.count(), 1);
    EXPECT_EQ(window().listOtherItem[0].count, 14);
}

TEST_F(Result, HerbsThatADiscipleFindsAreToldAsFarAsTheBagHasRoom) {
    hero().addAttr(AttrType(120), 3);
    game.danyaoSys.cailiaoPackNum = 5;
    game.dicCaiLiao = {{55001, 4}, {55002, 5}};
    List<int> told;
    for (const sortIteminfo& herb : grantWinBonuses(fight(), 3)) told.add(herb.count);
    // Three of each of four herbs are found, with room for 5 of a kind. Holding 4 leaves room for
    // 1 and holding 5 for none, while the two herbs not yet held come in full. A herb without room
    // is still listed, with 0.
    EXPECT_EQ(told, (List<int>{1, 0, 3, 3}));
}

TEST_F(Result, AChestThatAWinFindsIsOpened) {
    hero().addAttr(AttrType(151), 101);
    const List<sortIteminfo> found = grantWinBonuses(fight(), 3);
    ASSERT_EQ(found.count(), 1);
    // The chest is reported as found but does not stay in the bag: it is opened at once, and its
    // content is the one fragment counted below.
    EXPECT_EQ(CaiLiaoCtrl::getCaiLiaoNum(found[0].itemid), 0);
    int fragments = 0;
    for (const auto& [place, loose] : game.benMingData.dicAllSuiPian) fragments += loose.count();
    EXPECT_EQ(fragments, 1);
}

TEST_F(Result, LuckyWinsEndAtTheirDailyLimits) {
    game.curHero = SD::hero_Dic.at(15);
    game.strOpenHero = "15";
    game.dicHeroMingZuo[15] = 6;
    // Luck decides a single win, so only the sums after many are checked. Sixty are enough to
    // reach both limits, and exact equality shows that neither is passed.
    for (int i = 0; i < 60; ++i) grantWinBonuses(fight(), 3);
    EXPECT_EQ(game.lingshi, 2000);
    EXPECT_EQ(game.infiWaPian, 5);
}

TEST_F(Result, TwoWeaponsAddHalfOfTheCopperEachInPlaceOfWhatDisciplesFound) {
    // The day's vouchers of both weapons are marked as given, so that this win is about copper
    // alone.
    for (const int today : {int(DayCounter::VouchersOf315), int(DayCounter::VouchersOf319)}) addPerDayDoData(game, today, 1);
    fight().dicShenBingAttr[319] = fight().dicShenBingAttr[315] = {};
    hero().addAttr(AttrType(123), 80);                 // copper for an elite
    game.curJingNumber = 2;
    game.getMoneyCount = 101;
    fight().showWin(true);
    // Half of 101 is cut to 50, and both halves are taken from the original sum: 101 + 50 + 50 =
    // 201. The 160 that two elites would bring at 80 each are left out.
    EXPECT_EQ(window().money->text, "201");
    EXPECT_EQ(game.getMoneyCount, 201);
}

TEST_F(Result, AWeaponsVouchersOpenNothingOfTheBeasts) {
    fight().dicShenBingAttr[319] = {.effect1 = 2};
    // Two wins on one day must leave the weapon's counter at 1, and the total kept under GoatKills
    // must not move with it.
    for (int i = 0; i < 2; ++i) grantWinBonuses(fight(), 3);
    EXPECT_EQ(getTodayDoNum(game, DayCounter::VouchersOf319), 1);
    EXPECT_EQ(getTotalDoNum(game, DayCounter::GoatKills), 0);
}

TEST_F(Result, TwoWeaponsFindMoreStonesAndHerbsOnEveryStage) {
    static constexpr int kHerb = 55003;                // of the third stage
    const auto found = [](std::initializer_list<int> weapons) {
        // Weapons stay in the fight between calls, so the last call has both 347 and 349.
        for (const int weapon : weapons) fight().dicShenBingAttr[weapon] = {};
        game.selectStageID = 3;
        game.lingshi = 0;
        game.dicCaiLiao.clear();
        fight().winUI->activate(false);
        fight().showWin(true);
        window().btnA->tap();
        return std::pair(game.lingshi, game.dicCaiLiao.get(kHerb, 0));
    };
    const auto [stones, herbs] = found({});
    // The product is above 0 only if both are, without which the multiples below would hold for
    // nothing times four.
    EXPECT_GT(stones * herbs, 0);
    EXPECT_EQ(found({347}), std::pair(stones, herbs * 4));
    // Bonuses are added, not multiplied: each weapon brings three times the plain herbs, so 1 + 3
    // + 3 = 7 and not 16. Only 349 raises the stones.
    EXPECT_EQ(found({349}), std::pair(stones * 4, herbs * 7));
}

TEST_F(Result, RunesLeaveTheirPoolsOnceDrawnOrHeld) {
    EXPECT_EQ(fuWenCtrl::getDropFuWen(9), "");
    EXPECT_EQ(fuWenCtrl::getDropFuWen(60), "601304");
    const int held = SD::fufa_randreward_Dic.at(6021).item_dic.keys()[0];
    CaiLiaoCtrl::addCaiLiao(held, 1);
    List<std::string> drawn;
    // Drawing goes on until "0" says that the pools are empty. The runes are not put into the bag,
    // so it is the draw itself that removes them; the ASSERT ends the loop should they never run
    // out.
    for (std::string rune; (rune = fuWenCtrl::getDropFuWen(13)) != "0"; drawn.add(rune)) {
        EXPECT_NE(rune, std::to_string(held));
        EXPECT_FALSE(drawn.contains(rune));
        ASSERT_LT(drawn.count(), 100);
    }
    EXPECT_GT(drawn.count(), 20);                      // more than one pool holds
}

TEST_F(Result, ARuneThatHeHasIsNotFoundAgain) {        // the tenth stage always brings the same
    const auto runes = [] {
        // Counts just these two ids, since the same win may bring other things as well. The first
        // call puts both into the bag, which is why the second finds neither.
        return std::ranges::count_if(grantWinBonuses(fight(), fuWenCtrl::kFirstStage), [](const sortIteminfo& one) { return one.itemid == 601201 || one.itemid == 63101; });
    };
    game.dicCaiLiao.clear();
    EXPECT_EQ(runes(), 2);
    EXPECT_EQ(runes(), 0);
}

TEST_F(Result, ThePauseKeepsOptionsAndItsExitEndsTheFight) {
    Object& panel = *fight().topUI->pausePanel;
    PauseUI& pause = panel.need<PauseUI>();
    const auto open = [&] {
        panel.activate(true);
        panel.send("show");
    };
    open();
    pause.togClosePiaoXue->set(true);
    pause.btnClose->tap();                             // the window is still coming in
    pass(1);
    EXPECT_EQ(Time::scale(), 1);
    EXPECT_FALSE(game.isFightStop);
    EXPECT_EQ(game.closeHp, 1);

    open();
    pass(1);
    EXPECT_EQ(Time::scale(), 0);
    EXPECT_EQ(pause.listTuJianContent->childCount(), 18);
    // A level and a chest both come due while the menu is open. Neither may be lost: they wait
    // until the game goes on.
    game.curFightExp = hero().getNeedExpToUpFightLv();
    fight().freshUI();
    fight().showBaoXiang();
    pass(1);
    // The first digit stands for the level's window and the second for the chest's, each 1 while
    // active.
    const auto choices = [] { return std::to_string(fight().selectUI->object().active()) + std::to_string(fight().baoXiangUI->object().active()); };
    EXPECT_EQ(choices(), "00") << "no choice opens over the menu";
    pause.btnGoOn->tap();
    pass(1);
    // The level goes first and the chest goes on waiting behind it.
    EXPECT_EQ(choices(), "10");
    // Takes the level's choice away without a perk, so that the chest is the only one still due.
    game.curFightExp = 0;
    fight().selectUI->object().activate(false);
    hero().isDefeated = true;
    pass(1);
    EXPECT_EQ(choices(), "00") << "nor for a fallen hero";
    hero().isDefeated = false;
    pass(1);
    EXPECT_EQ(choices(), "01");
    fight().baoXiangUI->btnA->tap();
    for (bool* over : {&fight().isWon, &hero().isDefeated}) {  // nobody leaves a win behind, nor what his fall brings
        open();
        *over = true;
        // With either flag set the menu simply closes. Without them, as below, the button first
        // asks through comfigPanel, and only its OK gives up the saved battle.
        pause.btnDropFight->tap();
        EXPECT_FALSE(panel.shown());
        *over = false;
    }
    open();
    pause.btnDropFight->tap();
    EXPECT_TRUE(pause.comfigPanel->active());
    pause.btnComfigOK->tap();
    EXPECT_EQ(game.recoveing.stageid, 0);
    EXPECT_FALSE(panel.shown());
}

TEST_F(Result, ABrokenOffFightIsOfferedWithItsHero) {
    // 125.7 seconds are shown as 02:05, with the fraction cut off and not rounded.
    game.recoveing = {.stageid = 5, .getMoneyCount = 70, .AdReliveTime = 1, .flyTimes = 125.7f};
    // Hero and skill are not part of the saved battle set here; the offer takes them from the
    // stored preferences.
    myPlayerPrefs::SetInt("selectHeroid", 3);
    myPlayerPrefs::SetInt("selectSkillid", 8);
    Object* made = Templates::make("RecovePanel");
    made->activate(true);
    Templates::wake(*made, &fight().topUI->object(), {});
    RecovePanel& offer = made->need<RecovePanel>();
    EXPECT_EQ(offer.txtStageInfo->text, "关卡5   战斗时间 02:05");
    offer.btnOk->tap();
    EXPECT_EQ(game.selectStageID, 5);
    EXPECT_EQ(game.curHero->id, 3);
    EXPECT_EQ(game.curSkill->id, 8);
    EXPECT_EQ(game.getMoneyCount, 70);
    // Accepting does not use up the saved battle, so it can be offered again if the game closes
    // once more.
    EXPECT_EQ(game.recoveing.stageid, 5);
}

// Broken off in the middle of the boss's fight, and gone on with.
TEST_F(Result, ABossFightGoesOnAsItWas) {
    // Counts living monsters with the id of the stage's boss. A fallen one may still be among the
    // objects, so its health is checked too.
    const auto bosses = [] {
        List<monsterStatus*> all;
        fight().object().eachBelow<monsterStatus>([&](monsterStatus& one) {
            if (one.HP > 0 && one.monsterConfig->id == fight().curStage().bossid) all.add(&one);
        }, false);
        return all;
    };
    // bosstime is in milliseconds, the clocks in seconds. Both the fight and its top bar keep the
    // time and are set together, one second before the boss is due.
    fight().flyTimes = fight().topUI->flytimes = float(fight().curStage().bosstime) / 1000 - 1;
    hero().addEntrie(1);
    hero().addEntrie(1);
    pass(3);
    ASSERT_EQ(bosses().count(), 1);
    // Taken off by hand so that a boss restored with full health would be noticed.
    bosses()[0]->HP -= 100;
    hero().HP = 55;
    hero().lv = 7;
    game.curFightExp = 3;
    game.curKillNumber = 41;
    const double bossHP = bosses()[0]->HP;
    const int attack = hero().getAddAttr(AttrType::attack);
    fight().saveRecoveing();
    const float time = fight().flyTimes;

    // Cleared so that the values checked below can only come from the saved battle. game.money has
    // to stay 0, because the battle's copper is restored to its own count and not paid out.
    game.money = game.getMoneyCount = game.curKillNumber = 0;  // as after a start
    begin(3, true);
    ASSERT_EQ(bosses().count(), 1);
    EXPECT_EQ(bosses()[0]->HP, bossHP);
    EXPECT_NEAR(fight().flyTimes, time, 0.1);
    EXPECT_EQ(hero().lv, 7);
    EXPECT_NEAR(hero().HP, 55, 1);
    EXPECT_EQ(hero().GetEntrieGetCount(1), 2);
    EXPECT_EQ(hero().getAddAttr(AttrType::attack), attack);
    EXPECT_EQ(game.curKillNumber, 41);
    EXPECT_EQ(game.getMoneyCount, 100);
    EXPECT_EQ(game.money, 0);
    EXPECT_TRUE(fight().topUI->bossSlider->object().active());
    pass(3);
    // The time is already past the boss's hour, which must not bring him again on resuming.
    EXPECT_EQ(bosses().count(), 1);                    // no second one comes

    // He falls, and the game ends before the result is told.
    bosses()[0]->OnDamage(1e9);
    pass(1);
    // The boss is dead but the win is still to be told. Nothing is saved by hand here, so his fall
    // must have been noted by the fight itself.
    EXPECT_TRUE(fight().result.empty());
    game.getMoneyCount = game.curKillNumber = 0;
    begin(3, true);
    pass(2);
    EXPECT_EQ(fight().result, "won");
    EXPECT_EQ(bosses().count(), 0);
    EXPECT_EQ(game.curStageID, 4);
    // At least the 100 from before; what the boss brought may come on top.
    EXPECT_GE(game.getMoneyCount, 100);
    EXPECT_EQ(game.recoveing.stageid, 0);
}
