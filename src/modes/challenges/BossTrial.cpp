/*
 * Shows the trial's bosses, scores, rankings and token shop, starts its fights and reports their
 * results. The hub draws itself empty, then asks the server for the record, the tokens and the
 * purchase counts, which may arrive in any order; a tapped boss gets the record as known at that
 * moment. Starting a fight leaves position, level and buffs in `game`, from where the result
 * window takes position and level to compute the score. A finished fight and one that broke off
 * send their score through the same deal. Purchases are booked by a deal of their own, apart from
 * the screen, and the balance is then asked for again.
 */
#include "battle/flow/FightCtrl.h"
#include "battle/flow/MonsterMaking.h"
#include "battle/flow/ResultWindow.h"
#include "battle/hud/FightTopUI.h"
#include "config/Bosses.h"
#include "config/StageType.h"
#include "config/Stages.h"
#include "core/AudioManager.h"
#include "core/SceneController.h"
#include "core/pure/Packed.h"
#include "core/pure/Texts.h"
#include "core/widgets/ShopRows.h"
#include "engine/base/Log.h"
#include "engine/object/Time.h"
#include "modes/challenges/Affixes.h"
#include "modes/challenges/BossStand.h"
#include "modes/challenges/BuyBox.h"
#include "modes/challenges/RankedScreen.h"
#include "modes/challenges/TrialScore.h"
#include "online/web/Events.h"
#include "online/web/Ranks.h"
#include "state/Saves.h"
#include "state/Snapshot.h"
#include "state/service/CloudUpload.h"
#include "state/service/HeldForGood.h"
#include "state/service/Rewards.h"

// The boss trial: three bosses on four levels, scored by speed. The server keeps scores, purchases and the shop's
// tokens, which its calls and the saves name points (`jifen`).

namespace {

// Throws rather than returning nothing, so callers use the row without a check. They must pass a
// pair that the table holds: positions start at 1, and so do levels.
const eventStage& getEventStage(int pos, int level) {
    if (const eventStage* row = findEventStage(pos, level)) return *row;
    throw Failure("the trial has no boss " + std::to_string(pos) + " of level " + std::to_string(level));
}

// pos, level and band (trialBand) only where the question needs them.
void ask(Component& asker, ShiJian what, WebAction action, int pos = 0, int level = 0, int band = 0) {
    MyWebRequest::shiJianOperator(asker, int(what), pos, level, 0, 0, band, std::move(action));  // scores go by shiJianFought
}

// pos counts from 1 and is not checked here, so it must be 1 to 3: pos 2 reads index 1, which is
// posScore2. The same holds for levelAt.
int scoreAt(const ShiJianRecord& record, int pos) { return std::array{record.posScore1, record.posScore2, record.posScore3}[pos - 1]; }
int levelAt(const ShiJianRecord& record, int pos) { return std::array{record.posLevel1, record.posLevel2, record.posLevel3}[pos - 1]; }

// One boss with its levels as tabs. Init stores the position and record, and choosing a tab
// redraws the rest from row(), so whatever depends on the level belongs in freshInfo.
struct shiJianEnter_ui : Component {
    Ref<TabBar> listButtonLevel;
    Ref<BossStand> boss;
    Ref<Text> txtBossDesc, txtFen, txtBossHp;
    Ref<Object> listBossBuffContent, imgFirstGotMask;
    Ref<itemRander> firstAward;
    Ref<Button> btnAttack;
    FIELDS(listButtonLevel, boss, txtBossDesc, txtFen, txtBossHp, listBossBuffContent, imgFirstGotMask, firstAward, btnAttack)
    bool scoresKnown = false;                          // the server has told `posInfo`
    ShiJianRecord posInfo;                             // his scores and levels
    int curPos = 1;                                    // the boss, 1 to 3

    void made() override {
        listButtonLevel->onChosen([this](int) { freshInfo(); });
        btnAttack->onTap([this] { fight(); });
    }
    // An empty `record` means that the server has not answered; a blank one then stands in, and
    // scoresKnown keeps its score from being shown as real. Position and record must be set before
    // the loop and choose(0), since canEnter and freshInfo read them.
    void Init(int pos, const std::optional<ShiJianRecord>& record) {
        curPos = pos;
        scoresKnown = record.has_value();
        posInfo = record.value_or(ShiJianRecord());
        object().activate(true);
        // Level 1 has no mark to switch. Tabs count from 0, so level 2 is tab 1.
        for (int level = 2; level <= 4; ++level) nodeBelow(listButtonLevel->tab(level - 1).object(), "ImageMask").activate(!canEnter(level));
        listButtonLevel->choose(0);
    }
    // With a recorded level of 2, level 2 is open while 3 and 4 carry the mark. It decides on the
    // mark alone: fight() does not ask it.
    bool canEnter(int level) const { return levelAt(posInfo, curPos) >= level; }
    const eventStage& row() const { return getEventStage(curPos, listButtonLevel->chosen() + 1); }

    // A level that is not reached yet is marked, but may be tried.
    void freshInfo() {
        boss->show(row().stage);
        txtBossDesc->set(row().desc);
        txtFen->set("最高 " + (scoresKnown ? std::to_string(scoreAt(posInfo, curPos)) + "分" : kUnknown));
        txtBossHp->set("气血 " + text::format(MonsterMaking::hitPoints(bossOfStage(row().stage)), "0"));
        showBuffs(row().buffs, *listBossBuffContent);
        // The first item alone is shown, so each row's firstAward must name at least one.
        const ItemInfo award = Helper::AnalyzeReward(row().firstAward).front();
        firstAward->init(award.itemId, award.itemCount);
        firstAward->showShouTong();                    // the mark of a first win
        imgFirstGotMask->activate(posInfo.firstAwardTaken(curPos, row().level));
    }

    // Level, position and buffs are set before the battle is entered. shiJianWinUI::open reads
    // level and position back from `game`, as this panel hands it nothing directly.
    void fight() {                                     // also with a hero or treasure that is not his own
        game.curShiJianCopyLevel = row().level;
        game.curShiJianCopyPos = curPos;
        game.bossBuffs = row().buffs;
        SceneController::enterBattle(row().stage, *this);
    }
};

// What the deal needs to book a purchase when the reply comes. `row` is the shop row's id, looked
// up again then, and `count` is purchases, not pieces.
struct Bought {
    int row = 0, count = 0;
    FIELDS(row, count)
};
// Books a purchase without touching any screen. A row that is gone or a refusal changes nothing.
// With price 30, num 5 and count 2 he loses 60 tokens, gains 10 pieces, and 2 is added to the
// row's purchases; the save comes after all three changes.
const Deal<Bought> trialPurchase("trialPurchase", isPurchaseAnswer, [](const Bought& bought, const std::string& reply) {
    const wuyi_shop* row = SD::shijianshop_dic.find(bought.row);
    if (!row || !wasBought(readPurchase(reply), *row)) return;
    game.bossShiJianHuoDong.jifen -= row->price * bought.count;
    game.bossShiJianHuoDong.addBuyTimes_ShiJianBOSS(row->id, bought.count);
    addItem(row->itemid, row->num * bought.count, false);
    saveData();
    autoSaveClound();
});
bool tokensKnown = false;                              // the server has told how many he has

// Both senders of a score convert here, so the server gets one unit: 83.5 seconds become 83500.
int inMs(float seconds) { return toInt(seconds * 1000); }

// Shared by the result window and by brokenOff, so a refused score is explained to the player in
// either case.
const Deal<> trialFought("trialFought", isScoreAnswer, [](const std::string& reply) {
    if (!isScoreAccepted(reply)) showTips(whyScoreRefused(reply));
});
// Scores a trial fight from its stored state instead of from the live battle. Once the event is
// over for the time of that fight, it returns the notice and sends nothing.
const LateWin brokenOff(StageType::Trial, [](const BattleSoFar& won) {
    if (OpenEvent::isTooLateFor(OpenEvent::BossTrial, won.at)) return std::string("本期已结束，此战不计分");
    const int pos = std::clamp(won.trialPos, 1, 3), level = std::clamp(won.trialLevel, 1, 4);
    const auto seconds = float(won.seconds);
    // A dead boss counts as the whole share, 1, whatever damage was noted. Without maximum hit
    // points the share is 0, which avoids a division by zero.
    const int score = trialScore(level, seconds, won.isBossDie ? 1 : won.bossMaxHP > 0 ? won.damage / won.bossMaxHP : 0);
    trialFought.ask(MyWebRequest::shiJianFought(pos, level, score, won.isBossDie, inMs(seconds)));
    // The server was sent `score`; countedScore serves only for the text the player reads. open()
    // makes the same distinction.
    return "得分" + std::to_string(countedScore(level, score, seconds, won.isBossDie));
});

// The hub. `known` and `tokensKnown` tell an answer from a leftover of the last opening: the first
// holds back the shop button, the second the balance. A purchase goes from onBuy through the box
// to buy(), and its reply leads back to askAccount().
struct shiJian_UI : Component {
    Ref<Object> listEnters, panel3, panel4, panel5;    // the three bosses; help, rankings, shop
    Ref<shiJianEnter_ui> panel2;                       // the boss that was tapped
    Ref<Text> pingPaiMing, pingScore, pingDingRate;    // his rank, the sum of his scores, his rating
    Ref<Image> imgLevel;
    Ref<Button> btnRank, btnShop, btnHelp;
    Ref<TabBar> listRankType;
    Ref<ListView> listContent, listShopContent3;
    Ref<BuyBox> buy_ui;
    FIELDS(listEnters, panel2, panel3, panel4, panel5, pingPaiMing, pingScore, pingDingRate, imgLevel, btnRank, btnShop, btnHelp,
           listRankType, listContent, listShopContent3, buy_ui)
    static void messages(auto&& on) { on("onBuy", &shiJian_UI::onBuy); }
    PendingCall pending;
    bool known = false;                                // the server has told what is bought

    void made() override {
        btnHelp->onTap([this] { panel3->activate(true); });
        // Bands count from 1 and tabs from 0, hence the -1 here and the +1 where the chosen tab is
        // turned into a band. Choosing the tab is what asks for the ranking.
        btnRank->onTap([this] { panel4->activate(true), listRankType->choose(trialBand(game.lv) - 1); });
        // The button waits for the purchase counts because onBuy works out from them how many are
        // left.
        btnShop->visibleIf([this] { return known; }).onTap([this] { panel5->activate(true), freshShop(); });
        listRankType->onChosen([this](int tab) { getRank(tab + 1); });
        constexpr int kToken = 90104;
        // -1 is the sign for addBalance to show the amount as unknown instead of an old or zero
        // balance.
        addBalance(panel5->need<Window>(), kToken, [] { return tokensKnown ? game.bossShiJianHuoDong.jifen : -1; });
    }
    void shown() override {
        // Each opening starts anew: the earlier call is dropped and both flags fall before
        // anything is asked, so old limits and tokens do not pass for current ones.
        pending.forget();
        known = false;
        tokensKnown = false;
        for (Object* part : {&panel2->object(), panel3.get(), panel4.get(), panel5.get(), &buy_ui->object()}) part->activate(false);
        imgLevel->setPicture("img_ui_huodong_xuhuangshijian_rank_" + std::to_string(trialBand(game.lv)));
        show({});
        askUntilHeard(*this, "record", [this](WebAction heard) { ask(*this, ShiJian::Read, std::move(heard)); }, [this](const std::string& text) {
            Log::debug("试剑成绩:" + text);
            const auto record = readShiJian(text);
            // "noData" is a proper answer: he has no record yet. It goes on as a blank record, so
            // the screen says he is unranked instead of still asking. Other unreadable text only
            // gives a tip and leaves the screen as it was.
            if (record || reply::has(text, "noData")) show(record.value_or(ShiJianRecord()));
            else showTips(kBadReply);
        }, [this] { pingPaiMing->set(kNoServer); });
        askAccount();
    }
    // Two independent questions, asked on opening and again after a purchase was answered or
    // failed. What they tell replaces the local figures, including those that trialPurchase
    // changed itself.
    void askAccount() {
        askUntilHeard(*this, "points", [this](WebAction heard) { ask(*this, ShiJian::Points, std::move(heard)); }, [](const std::string& text) {
            if (const auto told = reply::whole(text)) game.bossShiJianHuoDong.jifen = *told, tokensKnown = true;
        });
        askUntilHeard(*this, "limits", [this](WebAction heard) { ask(*this, ShiJian::BuyCounts, std::move(heard)); }, [this](const std::string& text) {
            const auto buys = readBuyCounts(text);
            // An unreadable reply leaves both the counts and `known` as they were.
            if (!buys) return;
            // Cleared first, so that a row the server no longer lists does not keep its old count.
            game.bossShiJianHuoDong.dicBuy.clear();
            for (const BuyCount& one : *buys) game.bossShiJianHuoDong.dicBuy[one.id] = one.count;
            known = true;
        });
    }

    // Three cases: nothing heard yet (`told` is empty), heard but without a rank, and ranked.
    // `none` picks the words for the first two. It runs once at opening and again with the reply.
    void show(const std::optional<ShiJianRecord>& told) {
        const ShiJianRecord record = told.value_or(ShiJianRecord());
        const bool ranked = record.myRank > 0;
        const auto none = [&](const char* words, const char* unheard) { return std::string(told ? words : unheard); };
        pingPaiMing->set(ranked ? "第" + std::to_string(record.myRank) + "名" : none("暂无排名", "正在查询……"));
        pingScore->set(ranked ? "总分 " + std::to_string(record.posScore1 + record.posScore2 + record.posScore3) : none("暂无积分", kUnknown));
        pingDingRate->set(ranked ? "评定 前" + std::to_string(trialRating(record.myRank, game.lv)) + "%" : none("尚未评定", kUnknown));
        fillList(*listEnters, "trialCard", List<int>{1, 2, 3}, [&](Object& cell, int pos) {
            partOf<BossStand>(cell, "boss").show(getEventStage(pos, 1).stage);
            partOf<Text>(cell, "txtScore").set(scoreAt(record, pos) > 0 ? std::to_string(scoreAt(record, pos)) + "分" : none("尚未评定", ""));
            // `told` is captured by value, as the tap comes long after show() has ended. It also
            // lets the panel know whether the scores were heard.
            partOf<Button>(cell, "btnEnter").onTap([this, pos, told] { panel2->Init(pos, told); });
        });
    }

    void getRank(int band) {
        const auto fill = [this](List<rankData3> lines) {
            listContent->fill<rankRander>(std::move(lines), [](rankRander& row, const rankData3& line) {
                row.init(std::to_string(line.rownum), Helper::formatRankName(line.name), line.score + "分", toInt(text::number(line.chenghao).value_or(0)));
            });
        };
        // Emptied before asking, so that the lines of another band do not stand under the new tab.
        fill({});
        const auto asks = [this, band](WebAction heard) { ask(*this, ShiJian::Ranking, std::move(heard), 0, 0, band); };
        askRanking(*this, *listContent, asks, [this, fill, band](const std::string& text) {
            Log::debug("rank 排行榜返回：" + text);
            const auto lines = reply::record<List<rankData3>>(text);
            // A reply for a band he has left is dropped: if he taps 2 and then 3, the late answer
            // for 2 fails this test.
            if (!lines) showTips(kBadReply);
            else if (band == listRankType->chosen() + 1) fill(*lines);
        });
    }

    void freshShop() {
        constexpr int kFirstItemType = 4;              // below: titles and skins on other events' shelves
        List<const wuyi_shop*> rows = rowsOf(SD::shijianshop_dic);
        // Unknown items must go, because BuyBox::offer looks up the item's entry by its id.
        std::erase_if(rows, [](const wuyi_shop* row) { return row->type < kFirstItemType || !SD::Item_Dic.has(row->itemid); });
        listShopContent3->fill<itemBuyRander2>(rows, [this](itemBuyRander2& cell, const wuyi_shop* row) { cell.init(*row, object()); });
    }

    void onBuy(Ref<itemBuyRander2> tile) {
        const wuyi_shop& row = tile->randerData;
        if (hasForGood(row.itemid)) return showTips("已经拥有");
        const int left = row.limit - game.bossShiJianHuoDong.getBuyTimes_ShiJianBOSS(row.id);  // above 0: the tile refuses before
        // `row` is captured as a copy, so the purchase stays the one offered even if the tiles are
        // filled anew while the box is open.
        buy_ui->offer({row.itemid, row.num, row.needitem, row.price, game.bossShiJianHuoDong.jifen, left, "库存 " + std::to_string(left),
                       [this, row](int count) { buy(row, count); }});
    }

    void buy(const wuyi_shop& row, int count) {
        if (pending.refuses()) return;
        // Checked again for the chosen count, since the balance may have changed after the box was
        // opened.
        if (game.bossShiJianHuoDong.jifen < row.price * count) return showTips(SD::Item_Dic.at(row.needitem).name + "不足");
        // If the call fails, it is unknown here whether the server made the purchase, so the
        // account is asked for instead of being guessed.
        trialPurchase.ask(MyWebRequest::shiJianBuy(row.id, count), {row.id, count}, pending.until(*this, [this](const std::string&) {
            if (object().shown()) freshShop(), askAccount();  // a late reply may have been counted already
        }, [this] { askAccount(); }));
    }
};

// The player may leave at once: the score is on its way whatever he does.
class shiJianWinUI : public ResultWindow {
public:
    Ref<Image> bossPic;
    Ref<Text> strlevel, strReduceBossHp, strTimeMintues, strScore, txtCounted, txtBossName, txtEnd, txtTokens;
    Ref<Button> btnReturn;
    FIELDS(bossPic, strlevel, strReduceBossHp, strTimeMintues, strScore, txtCounted, txtBossName, txtEnd, txtTokens, btnReturn)

    void made() override {
        btnReturn->onTap([] { SceneController::leaveBattle(); });
    }

    void open(const FightResult& result) override {
        const int pos = std::clamp(game.curShiJianCopyPos, 1, 3), level = std::clamp(game.curShiJianCopyLevel, 1, 4);
        // A win counts all his hit points. In a defeat the damage is capped at them, so the share
        // below stays at most 1: 300 of 1200 gives 0.25.
        const double damage = result.isWin ? result.bossMaxHP : std::min<double>(game.reduceBossHP, result.bossMaxHP);
        const float seconds = game.fightCtrl->topUI->flytimes;
        const int score = trialScore(level, seconds, result.bossMaxHP > 0 ? damage / result.bossMaxHP : 0);
        // Game time stands still while the result is shown.
        Time::setScale(0);
        forgetSnapshot();
        bossPic->setPicture(getEventStage(pos, level).icon);
        txtBossName->set(getEventStage(pos, level).name);
        strlevel->set(kTrialLevels[level - 1].name);
        strTimeMintues->set(game.fightCtrl->topUI->GetFlyTimes());
        strReduceBossHp->set(text::format(damage, "0"));
        strScore->set(std::to_string(score));
        txtCounted->set(std::to_string(countedScore(level, score, seconds, result.isWin)));
        txtEnd->set(result.isWin ? "得胜" : "落败，只计削血");
        txtTokens->set("清点中");
        AudioManager::PlayUISound(result.isWin ? "win" : "lose");
        // Tokens are asked for only once the score is accepted, as before that the balance could
        // not contain what it earned. A refusal or a lost connection replaces the waiting text
        // with its own words.
        trialFought.ask(MyWebRequest::shiJianFought(pos, level, score, result.isWin, inMs(seconds)),
                        PendingCall().until(*this, [this](const std::string& reply) { isScoreAccepted(reply) ? tellTokens() : txtTokens->set("未计入"); }, [this] { txtTokens->set("连上后入账"); }));
    }

private:
    void tellTokens() {                                // only a better score, or a first win, earns any
        ask(*this, ShiJian::Points, [this](const std::string& text) {
            const auto told = reply::whole(text);
            // Without an earlier balance from the server there is nothing to subtract from, so no
            // amount is named.
            if (!told || !tokensKnown) return txtTokens->set("已入账");
            // Stores the new balance and yields the old one in a single step: from 120 to 150,
            // `earned` is 30.
            const int earned = *told - std::exchange(game.bossShiJianHuoDong.jifen, *told);
            txtTokens->set(earned > 0 ? "+" + std::to_string(earned) : "未破纪录");
        });
    }
};

const Registered<shiJianEnter_ui> enterScreen("shiJianEnter_ui");
const Registered<shiJian_UI> hub("shiJian_UI");
const Registered<shiJianWinUI> resultScreen("shiJianWinUI");

}  // namespace
