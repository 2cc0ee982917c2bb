/*
 * Plays the choice of perks inside a running battle, whether it comes from a level, a gift, a
 * chest or the panel before a fight. A test raises the experience or opens a window, taps the
 * cards' buttons and then reads hero, game and clock. A battle is held by two signs:
 * game.isFightStop is set at once, while the time scale drops to 0 only when the window has come
 * in, so pass() has to let time go by between steps. goOn() stands for closing and resuming the
 * game and carries only part of the state into the new battle.
 */
#include "support/BattleFixture.h"
#include "battle/hud/BaoxiangUI.h"
#include "battle/hud/FightTopUI.h"
#include "battle/hud/entrieRander.h"
#include "battle/hud/selectEntreisMuZhuangUI.h"
#include "battle/hud/selectEntreisUI.h"
#include "config/Perks.h"
#include "config/Skills.h"
#include "core/pure/Packed.h"
#include "core/widgets/Dialogs.h"
#include "engine/object/Time.h"
#include "state/service/CaiLiaoCtrl.h"

class Pickers : public BattleFixture {
protected:
    // kVoucher is an id in the bag of materials. kRedrawStar is a key of game.dicGongFa whose
    // value sets how often btnRestButton redraws one level's choice: with 2 the button is gone
    // after two taps.
    static constexpr int kVoucher = 7, kRedrawStar = 17;

    void SetUp() override {
        BattleFixture::SetUp();
        begin();
    }
    static selectEntreisUI& picker() { return *fight().selectUI; }
    static BaoxiangUI& chest() { return *fight().baoXiangUI; }
    // Inactive children are left out, so an index means the n-th card on offer and the count is
    // what the player sees. The list owns the cards, so fetch them again after a tap that may deal
    // new ones.
    static List<entrieRander*> cards(const Ref<Object>& list) {
        List<entrieRander*> all;
        list->eachChild([&](Object& card) {
            if (card.active()) all.add(&card.need<entrieRander>());
        });
        return all;
    }
    static List<int> idsOfCards(const Ref<Object>& list) {
        List<int> ids;
        for (const entrieRander* card : cards(list)) ids.add(card->getEntries()->id);
        return ids;
    }
    void goOn() {                                      // the game was closed, and the battle is taken up
        // Both values are copied before TearDown() and are all that lives on. Whatever else a test
        // needs afterwards, such as vouchers, has to be given after goOn().
        const recoveFightStage saved = game.recoveing;
        const Dict<int, int> stars = game.dicGongFa;
        TearDown();
        // The base version is named on purpose: Pickers::SetUp() would already begin a battle,
        // before the saved state is back in game.
        BattleFixture::SetUp();
        game.dicGongFa = stars;
        game.recoveing = saved;
        begin();
        pass(0.4);
    }
    static List<entrieRander*> cards() { return cards(picker().listContent); }
    static void reach(int levels) {                    // experience for so many more
        // The need depends on the level, so from level 5 two levels add the need of 5 and that of
        // 6. The sum is exact, which lets a test expect 0 experience once the last perk is chosen.
        for (int i = 0; i < levels; ++i) game.curFightExp += charStatus::getNeedExpToUpFightLv(hero().lv + i);
        fight().freshUI();
    }
    // Overwrites cards that are already dealt, from the first on, and leaves further cards as they
    // were. It has to follow reach(), which brings the cards. A failing ASSERT_GE returns from
    // this helper only, not from the test that called it.
    static void deal(std::initializer_list<int> perks) {
        List<entrieRander*> dealt = cards();
        ASSERT_GE(dealt.count(), int(perks.size()));
        int place = 0;
        for (const int id : perks) dealt[place++]->Init(SD::entries_Dic.at(id));
    }
    static int perksTaken() {
        int sum = 0;
        for (const auto& [id, count] : hero().getSelectEntriesDic()) sum += count;
        return sum;
    }
    static bool battleRuns() { return Time::scale() > 0 && !game.isFightStop; }
};

TEST_F(Pickers, HoldTheBattleUntilEveryLevelHasItsPerk) {
    const int level = hero().lv, taken = perksTaken();
    reach(2);
    EXPECT_TRUE(game.isFightStop);
    EXPECT_EQ(cards().count(), hero().getRefreshEntriesNumber());
    // The stop flag is there at once, but the clock stands still only after the window's entrance,
    // hence the wait before the scale is read.
    pass(0.6);
    EXPECT_EQ(Time::scale(), 0);

    cards()[0]->btnOk->tap();
    EXPECT_TRUE(picker().object().shown());
    EXPECT_EQ(Time::scale(), 0);
    // The second level still waits for its perk, so the window stayed open after the first tap.
    // The cards are fetched anew for this choice.
    cards()[0]->btnOk->tap();
    EXPECT_FALSE(picker().object().shown());
    EXPECT_TRUE(battleRuns());
    EXPECT_EQ(hero().lv, level + 2);
    EXPECT_EQ(game.curFightExp, 0);
    EXPECT_EQ(perksTaken(), taken + 2);
}

// The frame is still coming in: its end must not stop a battle that goes on.
TEST_F(Pickers, AQuickChoiceDoesNotFreezeTheBattle) {
    reach(1);
    cards()[0]->btnOk->tap();
    pass(1);
    EXPECT_TRUE(battleRuns());
}

TEST_F(Pickers, AGiftIsOnePerkOfFourWithoutALevel) {
    // In a level's choice this star would show btnRestButton. Setting it here proves that a gift
    // hides the button even from a player who has the star.
    game.dicGongFa[kRedrawStar] = 1;
    const int level = hero().lv;
    picker().object().activate(true);
    picker().show(true);
    EXPECT_EQ(cards().count(), 4);
    EXPECT_FALSE(picker().btnRestButton->object().active());
    cards()[1]->btnOk->tap();
    EXPECT_EQ(hero().lv, level);
    EXPECT_FALSE(picker().object().shown());
}

TEST_F(Pickers, ChooseByThemselvesAfterACountdown) {
    constexpr int kHeal = 15, kMoney = 14, kSword = 1, kLamp = 9;
    struct Case {
        float health;
        int level, speed;
        std::initializer_list<int> offer;
        int chosen;
    };
    // The same offer gives the sword at full health and the healing perk at 0.3. At level 65 money
    // wins over the sword, which it did not at level 3.
    for (const Case& c : {Case{1, 3, 0, {kSword, kHeal, kMoney}, kSword}, Case{0.3f, 3, 0, {kSword, kHeal, kMoney}, kHeal}, Case{1, 65, 0, {kSword, kLamp, kMoney}, kMoney},
                          Case{1, 65, 0, {kLamp, kSword, kHeal}, kLamp}, Case{1, 3, 1, {kLamp, kSword, kHeal}, kLamp}}) {
        SCOPED_TRACE(testing::Message() << c.chosen << " at " << c.health);
        // The level comes before reach(), which works out the need from it, and the experience
        // starts at 0 so that exactly one level is due.
        hero().lv = c.level;
        hero().HP = c.health * float(hero().getMaxHp());
        game.curFightExp = 0;
        game.speedSelectEntries = c.speed;
        game.bAutoSelectEntrie = true;
        reach(1);
        deal(c.offer);
        // Counted afresh for each case, because perks taken in earlier rounds stay with the hero
        // and the lamp is chosen twice.
        const int before = hero().GetEntrieGetCount(c.chosen);
        // Brackets the countdown from both sides. At speed 0 the window is open after 3.9 seconds
        // and closed after 4.1; at speed 1 it is open after 0.6 and closed after 0.8.
        pass(c.speed ? 0.6 : 3.9);
        EXPECT_TRUE(picker().object().shown());
        pass(0.2);
        EXPECT_FALSE(picker().object().shown());
        EXPECT_EQ(hero().GetEntrieGetCount(c.chosen), before + 1);
    }
}

// As in a guild's fight: its first choice opens before the last battle's option is switched off.
TEST_F(Pickers, TheButtonTellsWhetherTheyChooseByThemselves) {
    const AutoChoice& automatic = picker().automatic;
    game.bAutoSelectEntrie = true;
    reach(1);
    EXPECT_EQ(automatic.txtAuToTime->text, "3");
    game.bAutoSelectEntrie = false;
    // The option is only a flag in game, so the open window needs a moment of running time to take
    // it up and clear its countdown.
    pass(0.1);
    EXPECT_EQ(automatic.txtAuToTime->text, "");
    EXPECT_EQ(automatic.btnAuto->surface, "paper");
}

TEST_F(Pickers, AFallenHeroChoosesNothing) {
    hero().isDefeated = true;
    reach(1);
    EXPECT_FALSE(picker().object().shown());
    hero().ReLive(false);
    // The experience gained while he lay defeated is not lost: after the revival the same sum
    // opens the choice, without another reach().
    fight().freshUI();
    EXPECT_TRUE(picker().object().shown());
}

TEST_F(Pickers, NothingIsChosenWhileThePlayerReadsAboutAPerk) {
    game.bAutoSelectEntrie = true;
    reach(1);
    showFaBaoTips(1);
    // About twice the countdown, so the window could not still be open if time counted while the
    // tips are shown.
    pass(8);
    EXPECT_TRUE(picker().object().shown());
    Object::findInScene("Canvas/FaBaoTips")->activate(false);
    pass(4.2);
    EXPECT_FALSE(picker().object().shown());
}

TEST_F(Pickers, ChoosingByItselfGoesOnAfterAnAdvertThatFailsAndAfterAVoucher) {
    for (const bool hasVoucher : {false, true}) {
        SCOPED_TRACE(hasVoucher);
        // Both rounds play in one battle, and its free redraw went in the first. Here both taps
        // need an advert, so two vouchers are given.
        if (hasVoucher) CaiLiaoCtrl::addCaiLiao(kVoucher, 2);
        game.bAutoSelectEntrie = true;
        reach(1);
        pass(0.4);
        picker().btnADResetButton->tap();
        // A second tap within a short time is taken for a double tap and ignored, so 0.4 seconds
        // have to lie between two that should count.
        pass(0.4);
        picker().btnADResetButton->tap();              // the battle's first was free
        hideADLoading();
        onADSkip();
        pass(4.2);
        EXPECT_FALSE(picker().object().shown());
    }
}

TEST_F(Pickers, TheFirstOtherCardsAreFreeAndAnAdvertNeverBringsTheSameAgain) {
    CaiLiaoCtrl::addCaiLiao(kVoucher, 20);             // each stands for an advert
    reach(1);
    pass(0.4);
    picker().btnADResetButton->tap();
    picker().btnADResetButton->tap();                  // a double tap pays for nothing
    EXPECT_EQ(CaiLiaoCtrl::getCaiLiaoNum(kVoucher), 20);
    // Twenty paid redraws take the vouchers from 20 to 0, one each. The list of seen cards is
    // rebuilt every round, so only the cards just replaced are barred; an older perk may return.
    for (int left = 19; left >= 0; --left) {
        List<int> seen;
        for (const entrieRander* card : cards()) seen.add(card->id);
        pass(0.4);
        picker().btnADResetButton->tap();
        EXPECT_EQ(CaiLiaoCtrl::getCaiLiaoNum(kVoucher), left);
        EXPECT_EQ(cards().count(), hero().getRefreshEntriesNumber());
        for (const entrieRander* card : cards()) EXPECT_FALSE(seen.contains(card->id)) << card->id;
    }
}

TEST_F(Pickers, TheSameCardsAndRedrawsAreThereWhenTheGameEndsDuringTheChoice) {
    game.dicGongFa[kRedrawStar] = 2;
    const auto comeBack = [this] {
        const List<int> dealt = idsOfCards(picker().listContent);
        goOn();
        EXPECT_EQ(idsOfCards(picker().listContent), dealt);
    };
    // The free redraw is told by the button's label alone, as the button itself stays for adverts.
    // The star's redraws are told by whether their button is active.
    const auto freeLeft = [] { return picker().btnADResetButton->label.find("免费") != std::string::npos; };
    const auto resetLeft = [] { return picker().btnRestButton->object().active(); };
    reach(1);
    pass(0.4);
    EXPECT_TRUE(freeLeft());
    picker().btnADResetButton->tap();
    picker().btnRestButton->tap();
    const int level = hero().lv;

    comeBack();                                        // the battle goes on with the same choice, however short it was
    ASSERT_TRUE(picker().object().shown());
    // The level had been counted before the game closed, so taking up the choice again must not
    // raise it a second time.
    EXPECT_EQ(hero().lv, level);
    EXPECT_FALSE(freeLeft());
    EXPECT_TRUE(resetLeft());
    picker().btnRestButton->tap();
    EXPECT_FALSE(resetLeft());

    comeBack();
    EXPECT_FALSE(resetLeft());
    cards()[0]->btnOk->tap();
    reach(1);                                          // the next choice has its own, but the battle's free one is gone
    EXPECT_TRUE(resetLeft());
    EXPECT_FALSE(freeLeft());
}

TEST_F(Pickers, TheStrengthThatAStarGivesForLevelsStaysWhenTheBattleGoesOn) {
    constexpr int kAttackStar = 15;
    game.dicGongFa[kAttackStar] = 1;
    reach(1);
    cards()[0]->btnOk->tap();
    const int attack = hero().getAddAttr(AttrType::attack);
    // Without this the comparison after goOn() could pass as 0 equals 0.
    EXPECT_GT(attack, 0);
    goOn();
    EXPECT_EQ(hero().getAddAttr(AttrType::attack), attack);
}

TEST_F(Pickers, AChestIsOpenAgainWhenTheGameEndsOverIt) {
    fight().showBaoXiang();
    const List<int> one = idsOfCards(chest().listContent);
    goOn();
    ASSERT_TRUE(chest().object().shown());
    EXPECT_EQ(idsOfCards(chest().listContent), one);
    // Given after goOn(), which does not carry the bag over. The voucher lets btnB turn the one
    // card into three without an advert.
    CaiLiaoCtrl::addCaiLiao(kVoucher, 1);
    chest().btnB->tap();
    const List<int> all = idsOfCards(chest().listContent);
    EXPECT_EQ(all.count(), 3);
    goOn();                                            // what the advert paid for is still there
    EXPECT_EQ(idsOfCards(chest().listContent), all);
    chest().btnA->tap();
    fight().showBaoXiang();                            // the next chest offers one card again
    EXPECT_EQ(cards(chest().listContent).count(), 1);
}

TEST_F(Pickers, ARedrawOfTheGiftStaysUsedThoughThatBattleBeginsAnew) {
    game.recoveing = {.stageid = 1};                   // as the entry of a battle notes it
    picker().object().activate(true);
    picker().show(true);
    pass(0.4);
    picker().btnADResetButton->tap();
    // Level 0 in the saved state means that nothing of the battle itself was noted, so it starts
    // anew and the gift is opened again by hand. The dealt cards and the used redraw are kept all
    // the same.
    EXPECT_EQ(game.recoveing.lv, 0);
    const List<int> dealt = idsOfCards(picker().listContent);
    goOn();
    picker().object().activate(true);
    picker().show(true);
    EXPECT_EQ(idsOfCards(picker().listContent), dealt);
    EXPECT_EQ(picker().btnADResetButton->label, "看广告换一批");
}

TEST_F(Pickers, ACardTellsTheWholeGain) {
    struct Case {
        int perk, taken;
        const char *level, *words;
    };
    reach(1);
    entrieRander& card = *cards()[0];
    // The level shown is the one the card would bring: with two taken, perk 1 reads level 3 and
    // tells the whole 27. The angle brackets pin the complete number between markup, so 127 would
    // not match. Empty words match any text and leave only the level to be checked.
    for (const Case& c : {Case{1, 0, "全新", ">8<"}, Case{1, 2, "3级", ">27<"}, Case{14, 0, "", ">200<"}, Case{35, 0, "全新", "触敌即爆"}, Case{3502, 0, "3级", ""}, Case{51101, 0, "2级", ""}}) {
        SCOPED_TRACE(c.perk);
        // Written straight into the dictionary, so the count changes without the perk being added
        // to the hero.
        hero().getSelectEntriesDic()[c.perk] = c.taken;
        card.Init(SD::entries_Dic.at(c.perk));
        EXPECT_EQ(card.txtLv->text, c.level);
        EXPECT_NE(card.txtDesc->text.find(c.words), std::string::npos) << card.txtDesc->text;
        EXPECT_EQ(card.imgNew->object().active(), c.level == std::string("全新"));
    }
}

TEST_F(Pickers, TheCardOfEachFusionNamesItsOwnPartner) {
    reach(1);
    entrieRander& card = *cards()[0];
    int fusions = 0;
    for (const auto& [id, perk] : SD::entries_Dic) {
        // The type is tested first, so addSkill is looked up only for perks of type 5. The partner
        // is the second entry of need.
        if (perk.type != 5 || SD::skillInfo_Dic.at(perk.addSkill).ishecheng != 1) continue;
        const entries& partner = SD::entries_Dic.at(Helper::getSplitArray(perk.need)[1]);
        card.Init(perk);
        EXPECT_EQ(card.jiBanIcon->object().parent()->find("partner")->need<Text>().text, partner.name) << perk.name;
        ++fusions;
    }
    // Guards the loop: if the filter let nothing through, the test would otherwise pass without
    // checking a card.
    EXPECT_GE(fusions, 24);
}

TEST_F(Pickers, AChestGivesOnePerkOrThreeForAnAdvertAndOneLevel) {
    for (const int perks : {1, 3}) {
        SCOPED_TRACE(perks);
        const int level = hero().lv, taken = perksTaken();
        fight().showBaoXiang();
        EXPECT_EQ(cards(chest().listContent).count(), 1);
        if (perks == 3) {
            CaiLiaoCtrl::addCaiLiao(kVoucher, 1);
            chest().btnB->tap();                       // the frame is still coming in, and goes on
            EXPECT_EQ(cards(chest().listContent).count(), 3);
            pass(0.5);
            // Swapping the cards in the middle of the entrance must not leave the frame at a
            // partial size.
            EXPECT_FLOAT_EQ(chest().rootimage->object().localScale().x, 1);
        }
        chest().btnA->tap();
        EXPECT_EQ(perksTaken(), taken + perks);
        EXPECT_EQ(hero().lv, level + 1);
        EXPECT_FALSE(chest().object().shown());
        pass(0.6);
        EXPECT_TRUE(battleRuns());
    }
}

TEST_F(Pickers, TwoChestsSideBySideOpenOneAfterTheOther) {
    const int taken = perksTaken();
    fight().showBaoXiang();
    fight().showBaoXiang();
    chest().btnA->tap();
    // The second chest waits until the first is taken and opens by itself while this time passes.
    pass(0.6);
    ASSERT_TRUE(chest().object().shown());
    chest().btnA->tap();
    pass(0.6);
    EXPECT_FALSE(chest().object().shown());
    EXPECT_EQ(perksTaken(), taken + 2);
}

TEST_F(Pickers, NeitherALevelNorATalkThatComesWhileAChestIsOpenLetsTheBattleRun) {
    fight().showBaoXiang();
    game.curFightExp = hero().getNeedExpToUpFightLv();
    fight().freshUI();
    EXPECT_TRUE(chest().object().shown());
    EXPECT_FALSE(picker().object().shown());
    EXPECT_TRUE(game.isFightStop);
    pass(0.6);
    Time::setScale(1);                                 // so a talk leaves it
    game.isFightStop = false;
    // The open chest has to hold the battle again on its own within this moment, although both
    // signs were just reset from outside.
    pass(0.1);
    EXPECT_FALSE(battleRuns());
}

TEST_F(Pickers, FivePerksBeforeTheFightWithADisciple) {
    Object& panel = *fight().topUI->muzhuSelectEntriesPanel;
    panel.activate(true);
    panel.send("show", true);
    selectEntreisMuZhuangUI& dummy = panel.need<selectEntreisMuZhuangUI>();
    EXPECT_FALSE(dummy.btnClose->object().active());
    for (int i = 0; i < 5; ++i) {
        // Checked before each tap, so the panel must be open after zero to four choices and closed
        // only after the fifth.
        EXPECT_TRUE(panel.shown()) << i;
        cards(dummy.listContent)[0]->btnOk->tap();
    }
    EXPECT_FALSE(panel.shown());
    EXPECT_TRUE(battleRuns());
}
