/*
 * Carries an endless battle from its entry screen to its settlement. The screen takes the stamina,
 * resets the battle's state in the shared game object, saves and loads the Main scene. When the
 * battle ends, the result window reads the time stood, pays copper and tiles, and hands time and
 * points to the day's records. These records feed back into the screen, which uploads the time for
 * the ranking, and into the points panel, which claims the day's points from the server. That
 * claim runs through a Deal whose handler needs no panel, so the reply can be booked without one.
 */
#include "battle/flow/FightCtrl.h"
#include "battle/flow/ResultWindow.h"
#include "battle/hero/charStatus.h"
#include "battle/hud/BattleCells.h"
#include "battle/hud/FightTopUI.h"
#include "config/Daily.h"
#include "core/AudioManager.h"
#include "core/SceneController.h"
#include "core/SceneHelper.h"
#include "core/pure/Texts.h"
#include "core/pure/TowerCryptoHelper.h"
#include "modes/challenges/RankedScreen.h"
#include "online/web/Tower.h"
#include "state/Counters.h"
#include "state/Progress.h"
#include "state/Saves.h"
#include "state/Snapshot.h"
#include "state/service/Rewards.h"
#include "state/service/StageRules.h"

// The endless mode: a battle until the hero falls, ranked by how long he stood.

namespace {

const Deal<std::string> pointsClaimed("towerPoints", saysYesOrNo, [](const std::string& day, const std::string& reply) {
    const auto answer = reply::record<BaseResponse>(reply);
    showTips(answer ? answer->message : kBadReply);
    // The day was fixed when the claim was sent. If the UTC day has changed before the answer
    // comes, the server's message still shows, but nothing is booked, so that yesterday's claim
    // does not count for the new day.
    if (!answer || !answer->success() || day != DatetimeHelper::getUCTNowDay()) return;
    DoGetInfiJiFenFromServer(game);
    SaveDanYaoSystem();
});

// Today's best points: none yet, to be claimed, or claimed.
struct infiJifen_UI : Component {
    Ref<Object> nogetUI, getUI;                        // shown without points, and with some: then one of the next two
    Ref<Object> toGetUI, hasGetUI;                     // to be claimed; claimed
    Ref<Button> btnGet;
    Ref<Text> txtTodayMaxJifen;
    FIELDS(nogetUI, getUI, toGetUI, hasGetUI, btnGet, txtTodayMaxJifen)
    PendingCall pending;

    void made() override {
        // The question can outlast the panel, so the callback holds a Ref and tests it before it
        // claims.
        btnGet->onTap([this] { showConfimPanel("每日只能领取一次积分，确定领取吗？", [self = Ref<infiJifen_UI>(this)] { if (self) self->claim(); }); });
    }
    void shown() override { pending.forget(), frame(); }
    // Reads points and claim state afresh on each call, so neither a booked claim nor a change of
    // day has to notify the panel.
    void frame() override {
        const int points = getTodayInfiMaxJiFen(game);
        txtTodayMaxJifen->set(std::to_string(points));
        nogetUI->activate(points < 1);
        getUI->activate(points >= 1);
        hasGetUI->activate(hasGetInfiJiFenFromServer(game));
        // Set to the opposite of what hasGetUI now shows, so it must follow the line above.
        toGetUI->activate(!hasGetUI->active());
    }

    void claim() {
        // Read again and not taken from the screen: the day may have turned while the question
        // stood open, and then today's best is below 1 and there is nothing to claim.
        const int points = getTodayInfiMaxJiFen(game);
        if (points < 1) return showTips("已过零点，昨日的积分已过期");
        const auto amount = TowerCryptoHelper::EncryptAmountWithOpenID(points, MyWebRequest::GetOpenId());
        if (pending.refuses()) return;
        if (!amount) return showTips(kBadReply);
        pointsClaimed.ask(MyWebRequest::GetInfiJiFenFromServer(*amount), DatetimeHelper::getUCTNowDay(), pending.until(*this));
    }
};

class InifPanel : public RankedScreen {
public:
    Ref<Text> txtTili, txtError;
    Ref<Button> btnShop, btnJiYuan, btnLiLian;
    FIELDS_AFTER(RankedScreen, txtTili, txtError, btnShop, btnJiYuan, btnLiLian)

    void made() override {
        RankedScreen::made();
        txtTili->shows([] { return "体力 " + std::to_string(game.tili) + "/20"; });
        // The notice needs both: the server not reached, and an error text that says something
        // went wrong. Before the first request has failed, the text is empty and nothing shows.
        txtError->shows([] { return MyWebRequest::isReached || MyWebRequest::strError.empty() ? "" : "网络异常，未能连上服务器"; });
        btnShop->onTap([this] { openScreen("UI_InfiShop", this); });
        btnJiYuan->onTap([this] { openScreen("infiTache_ui", this); });
        btnLiLian->onTap([this] { object().activate(false), openScreen("selectStagePanel"); });
    }

    void shown() override {
        RankedScreen::shown();
        // An error left from before this opening would show at once in txtError. It is cleared
        // ahead of the requests for the rankings below, which can then report their own.
        MyWebRequest::strError.clear();
        tellToday("今日最久 " + Helper::getFromFenAndMiao(game.todayMaxInfiTime));
        freshRank();
        freshYesterday();
    }

private:
    void askRanks(WebAction action) override { MyWebRequest::GetRanks(*this, action); }
    void askMine(WebAction action) override { MyWebRequest::GetMyRank(*this, action); }
    void askYesterday(WebAction action) override { MyWebRequest::GetYesterDayMyRank(*this, action); }
    GoodsRequest askAward() override { return MyWebRequest::GetYesterDayRankAwards(); }
    GoodsRequest score(const std::string& name) const override { return MyWebRequest::PostRank.later(name, game.todayMaxInfiTime); }
    std::string whyNoUpload() const override { return game.todayMaxInfiTime < 1 ? "今日无尽挑战无记录" : ""; }
    // Strictly longer: with 300 seconds listed, another 300 do not beat it, but 301 do.
    bool beats(double listed) const override { return game.todayMaxInfiTime > listed; }
    std::string awardOf(Places places) const override {
        // A place that has no row in the table gives an empty text instead of an award.
        const paihangbang* row = SD::paihangbang_Dic.find(places.all);
        return row ? row->reward : "";
    }

    // Stamina comes first, so a refused entry leaves the running battle data untouched and just
    // opens the offer. After that, beginBattle() sets up an ordinary battle and the lines below it
    // turn it into an endless one. The save follows the counters, so the paid stamina and the
    // counted entry are written together, before the scene changes.
    void fight() override {
        constexpr int kPassTask = 7;                   // of the season pass: battles here
        if (!payStamina(game)) {
            if (Object* offer = openScreen("getTiLiPanel", this)) offer->send("ShowType", 1);  // stamina
            return;
        }
        game.listLog.clear();
        beginBattle(game, 1);                          // on the first stage, with waves and map of its own
        game.InfiJifen = 0;
        game.isInfiModel = true;
        noteEntry();
        game.team.clear();
        addPerDayDoData(game, DayCounter::EndlessEntries, 1);
        countPassTask(game, kPassTask);
        saveData();
        object().activate(false);
        SceneController::GoToSceneByName("Main");     // as a stage of the road is begun: home follows, not this screen
    }
};

// All is paid as it opens.
class InfiWinPanel : public ResultWindow {
public:
    Ref<Object> listFaBao;
    Ref<Button> btnOk;
    Ref<Text> txtTime, txtKills, txtMoneys, txtWaPian, txtJiFen;
    FIELDS(listFaBao, btnOk, txtTime, txtKills, txtMoneys, txtWaPian, txtJiFen)

    void made() override { btnOk->onTap([this] { leave(); }); }
    void hidden() override { game.isFightStop = false; }   // the next battle would clear it, too

    void open(const FightResult&) override {
        // exchange() sets the flag and returns its old value, so a second call leaves here, before
        // settle() could pay again.
        if (std::exchange(settled, true)) return;      // a battle may tell its end twice
        const FightCtrl& fight = *game.fightCtrl;
        // Must be set before settle(), which reckons tiles and records from it. leave() reads it
        // again later for the minutes played.
        stood = toInt(fight.topUI->flytimes);
        txtTime->set(Helper::getFromFenAndMiao(stood));
        txtJiFen->set(std::to_string(game.InfiJifen));
        Helper::IncreaseAnim(*txtMoneys, 2, 0, game.getMoneyCount);
        Helper::IncreaseAnim(*txtKills, 2, 0, game.curKillNumber);
        // This is where the pay is booked, not just shown. The text gets the number that the
        // booking returned.
        txtWaPian->set(std::to_string(settle()));
        game.isFightStop = true;
        AudioManager::PlayUISound("get_itemAwardB");
        for (const auto& perks : {fight.chinfo->getFaBaoList(), fight.chinfo->getEquipList()})
            for (const int id : perks) addCell("equipEntriesIcon", *listFaBao).need<equipIconRander>().init(id);
    }

private:
    int settle() const {                               // gives the tiles earned: one for each minute from the fifth on
        constexpr int kUnpaidMinutes = 4;
        addItem(Currency::Copper, game.getMoneyCount, false);
        // Whole minutes count: 299 seconds give 4 - 4 = 0 and book nothing, 300 give 5 - 4 = 1,
        // and 659 give 10 - 4 = 6. The number passed on is the booking's result, not the one
        // earned by time.
        const int earned = stood / 60 - kUnpaidMinutes, tiles = earned > 0 ? addTodayWuJingWaPianGetOnStage(game, earned) : 0;
        updateInfiTime(game, stood);
        SaveTodayInfiMaxJiFen(game, game.InfiJifen);
        forgetSnapshot();
        // One save after all the bookings keeps copper, tiles, time and points in step with each
        // other.
        saveData();
        return tiles;
    }
    void leave() {
        // Locked first, so that a second tap can't count the minutes twice or leave the battle
        // twice.
        btnOk->pressable = false;
        // Whole minutes again: 119 seconds count as 1.
        addPerDayDoData(game, DayCounter::BattleMinutes, stood / 60);
        SceneController::leaveBattle();
    }

    int stood = 0;                                     // seconds
    bool settled = false;
};

const Registered<infiJifen_UI> points("infiJifen_UI");
const Registered<InifPanel> screen("InifPanel");
const Registered<InfiWinPanel> result("InfiWinPanel");

}  // namespace
