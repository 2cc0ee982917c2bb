#include "battle/flow/ResultWindow.h"
#include "core/AudioManager.h"
#include "core/SceneController.h"
#include "core/pure/Global.h"
#include "core/pure/Packed.h"
#include "core/pure/Texts.h"
#include "core/widgets/txzItemRander.h"
#include "engine/base/Clock.h"
#include "modes/challenges/rankRander.h"
#include "modes/dungeon/Dungeon.h"
#include "modes/rooms/RoomRules.h"
#include "online/web/Asking.h"
#include "online/web/Events.h"
#include "online/web/MyWebRequest.h"
#include "online/web/Reply.h"
#include "online/web/Tower.h"
#include "state/service/CloudUpload.h"
#include "state/service/Rewards.h"

// The endless map: its entrance with ranking and pass, the map of points, and the two ends of a run.

using namespace dungeon;
using namespace rooms;

namespace {

constexpr float kLongestCall = 3.5f;   // s; then the player is told that the server doesn't answer
constexpr char kNotRecorded[] = "成绩未被记录", kAsking[] = "正在查询……";

// A reply that can't be read counts as a refusal.
template <class Answer>
Answer readReply(const std::string& text) {
    Answer unreadable;
    unreadable.message = "服务器的回复无法识别";
    return reply::byKey<Answer>(text).value_or(unreadable);
}

void holdBattle(bool held) {
    game.isFightStop = held;
    Time::setScale(held ? 0 : 1);
}

// What a text says until an answer takes its place. It ends with its first argument, the screen that asks.
Task awaitInto(Component&, Ref<Text> text) {
    text->set(kAsking);
    co_await realSeconds(kLongestCall);
    if (text->text == kAsking) text->set(kNoServer);
}

// ---- Entrance ------------------------------------------------------------------------------------------------------

class zlsPanel : public Component {
public:
    Ref<Button> btnMap1, btnMap2, btnEnter, btnTongXingZheng, btnHelper;
    Ref<Object> helper;
    Ref<ListView> content;
    Ref<Text> txtMyRank;
    FIELDS(btnMap1, btnMap2, btnEnter, btnTongXingZheng, btnHelper, helper, content, txtMyRank)

    void made() override {
        for (const auto& [button, map] : {std::pair(btnMap1, 1), {btnMap2, 2}}) {
            button->onTap([this, map] { selectMap = map; });
            partOf<Image>(*button->object().parent(), "select").visibleIf([this, map] { return selectMap == map; });
        }
        btnHelper->onTap([this] { helper->activate(true); });
        btnTongXingZheng->onTap([] { openScreen("zlsPassPanel"); });
        partOf<RedDot>(btnTongXingZheng->object(), "mark").visibleIf([] { return ZlsPass::rewardWaits; });
        btnEnter->onTap([this] { go(); });
    }
    void shown() override {
        selectMap = 1;
        showRanking({});
        awaitInto(*this, txtMyRank);
        askRanking(*this, *content, [this](WebAction heard) { MyWebRequest::zls_get_ranking(*this, std::move(heard)); }, [this](const std::string& text) {
            if (const auto ranking = reply::mapped<GameRanking>(text)) showRanking(*ranking);
        });
    }
    void frame() override { btnTongXingZheng->label = ZlsPass::full ? "积分已满" : "积分奖励"; }

private:
    void showRanking(const GameRanking& ranking) {     // the list ends at place 50; `MyRank` 51 is any place beyond, 0 none
        txtMyRank->set("我的排名：" + (ranking.MyRank == 51 ? "50+" : ranking.MyRank == 0 ? "暂无成绩" : std::to_string(ranking.MyRank)));
        content->fill<rankRander>(ranking.Rankings, [](rankRander& row, const RankingItem& one) {
            row.init(std::to_string(one.Rank), Helper::formatRankName(one.Name), std::to_string(one.Waves), 0);  // 0: no title
        });
    }

    void go() {
        if (const std::string why = realmGate(selectMap == 1 ? 11 : 41); !why.empty()) return showTips(why);
        game.zldkLevel = selectMap;
        object().activate(false);
        SceneController::enterBattle(kMapStage, *this);
    }

    int selectMap = 1;                 // map 1 or 2
};
const Registered<zlsPanel> entrance("zlsPanel");

const Deal<> passClaimed("mapPass", saysYesOrNo, [](const std::string& reply) {
    const auto claimed = readReply<ZlsClaim>(reply);
    showTips(claimed.message);
    const std::optional<std::string> goods = claimed.success() ? reply::rewards(claimed.reward) : std::nullopt;
    if (!goods) return;
    ZlsPass::rewardWaits = false;
    myPlayerPrefs::SetInt(ZlsPass::kLostFrom, 0);      // nothing waits that could be lost
    showGetItem(provideRewards(*goods));
    autoSaveClound();
    // A claim ends with a look at the season pass; the answer isn't needed.
    MyWebRequest::passCardOperator(MyWebRequest::instance(), int(PassCardOrder::Read), 0);
});

// The pass that the points of all runs fill. The server keeps it.
class zlsPassPanel : public Component {
public:
    Ref<Button> btnGetAward;
    Ref<ListView> list;
    Ref<Text> txtCurrentLevel, txtCurrentProgress;
    Ref<Slider> sliderProgress;
    FIELDS(btnGetAward, list, txtCurrentLevel, txtCurrentProgress, sliderProgress)

    void made() override {
        btnGetAward->onTap([this] { claim(); });
        partOf<RedDot>(btnGetAward->object(), "mark").visibleIf([] { return ZlsPass::rewardWaits; });
    }
    void shown() override {
        constexpr int kLevelPoints = 500;              // the server counts by the same number
        txtCurrentLevel->set(kUnknown);
        sliderProgress->set(reached = 0);
        known = false;
        showAllPoints(0);
        awaitInto(*this, txtCurrentProgress);
        askUntilHeard(*this, "pass", [this](WebAction heard) { MyWebRequest::get_zls_pass_level(*this, std::move(heard)); }, [this](const std::string& text) {
            const auto pass = readReply<ZlsPass>(text);
            if (!pass.success()) return;
            txtCurrentLevel->set(std::to_string(pass.level));
            txtCurrentProgress->set(std::to_string(pass.currentLevelPoints) + " / " + std::to_string(kLevelPoints));
            sliderProgress->set(float(pass.currentLevelPoints) / kLevelPoints);
            reached = pass.level, known = true;
            pass.note();
            partOf<Text>(object(), "grade").set(pass.isFull() ? "已满级" : "当前等级");
            showAllPoints(pass.claimedLevel);
            if (pass.waits()) list->scrollTo(pass.claimedLevel);
        }, [] {});                                     // no tips: the progress text says that nothing was heard
    }

private:
    void showAllPoints(int claimedLevel) {
        claimed = claimedLevel;
        list->fill(rowsOf(SD::zls_pass_reward), [claimedLevel, reached = reached](Object& cell, const zls_pass_reward* card) {
            const ItemInfo item = Helper::AnalyzeReward(card->item)[0];
            partOf<Text>(cell, "level").set(std::to_string(card->id) + " 级");
            partOf<txzItemRander>(cell, "item").init(item.itemId, item.itemCount);
            nodeBelow(cell, "mask").activate(claimedLevel < card->id);
            nodeBelow(cell, "ready").activate(claimedLevel < card->id && card->id <= reached);
            nodeBelow(cell, "ok").activate(claimedLevel >= card->id);
        });
    }

    void claim() {
        List<ItemInfo> goods;
        for (const auto& [id, card] : SD::zls_pass_reward)
            if (id > claimed && (id <= reached || !known)) goods.add(Helper::AnalyzeReward(card.item)[0]);
        if (!known && !hasRoomFor(goods)) return showTips(kAsking);       // what would be lost can't be told yet
        whenRoomFor(goods, [this] {
            passClaimed.ask(MyWebRequest::zls_claim_reward(), PendingCall().until(*this, [this](const std::string& text) {
                if (const auto answer = readReply<ZlsClaim>(text); answer.success()) showAllPoints(answer.toLevel);
            }));
        });
    }

    int claimed = 0, reached = 0;      // levels; rewards of those after the first, up to the second, can be claimed
    bool known = false;                // the server has told them
};
const Registered<zlsPassPanel> pass("zlsPassPanel");

// ---- The map of points ---------------------------------------------------------------------------------------------

// A point of the map, and the room that this battle has drawn for it.
class zlsmapPoint : public Component {
public:
    int id = 0;                        // zlsMap::pointID; 0: where the way begins, which has no room
    Ref<Image> pic;
    Ref<Object> select, here;
    FIELDS(id, pic, select, here)
    const zldg_stage* room = nullptr;

    void drawRoom() {
        const zlsMap* point = id == 0 ? nullptr : findPoint(game.zldkLevel, id);
        if (!point) return;
        room = &SD::zls_stage_dic.at(Global::RDOne(point->randroom));
        pic->setPicture(room->stagepic);
        partOf<Text>(object(), "txtName").set(room->stageName);
    }
};
const Registered<zlsmapPoint> point("zlsmapPoint");

// Between two rooms: the map, on which the player taps the next point. The battle stands still meanwhile.
class zlsMapSelectUI : public Component {
public:
    Ref<Object> points, paths, zlsEnterPanel;
    Ref<Button> btnClose;
    FIELDS(points, paths, zlsEnterPanel, btnClose)

    void made() override { btnClose->onTap([] { goBack(); }); }
    void shown() override {
        if (!game.fightCtrl) return;                   // only a running climb has places to go
        holdBattle(true);
        if (!std::exchange(isInit, true)) layOut();
        zlsEnterPanel->activate(false);
        points->eachBelow<zlsmapPoint>([](zlsmapPoint& one) {
            one.select->activate(one.room && fight().canSelectPoint(one.id));
            one.here->activate(one.id == fight().CurZLSStagePointId);
        });
    }

private:
    // To the place where he stands; home before he has entered any.
    static void goBack() {
        holdBattle(false);
        if (!fight().curZldgStage) return SceneController::leaveBattle();
        hud().hideSelectZLDG_ZLS();
    }

    void layOut() {
        Dict<int, Vec2> places;
        points->eachBelow<zlsmapPoint>([&](zlsmapPoint& one) {
            one.drawRoom();
            partOf<Button>(one.object(), "btnEnter").onTap([this, &one] { showEnter(one); });
            places.set(one.id, one.object().localPosition());
        });
        for (const auto& [id, row] : SD::zlsMap)
            for (const int next : row.mapID == game.zldkLevel ? Helper::getSplitArray(row.nextPoint) : List<int>{}) {
                const Vec2 way = places.at(next) - places.at(row.pointID);
                Object& path = addCell("zlsPath", *paths);
                path.setLocalPosition(places.at(row.pointID));
                path.setRight(way);
                path.setLocalScale({way.length() / 100, 1});   // the template is 100 long
            }
    }

    void showEnter(const zlsmapPoint& chosen) {
        if (!chosen.room) return;
        if (!fight().canSelectPoint(chosen.id)) return showTips("先完成上一个点的探索");
        zlsEnterPanel->activate(true);
        zlsEnterPanel->need<Window>().title = chosen.room->stageName;
        partOf<Text>(*zlsEnterPanel, "words").set(chosen.room->desc);
        partOf<Button>(*zlsEnterPanel, "btnEnter").onTap([&chosen] {
            // Only now: until he chose, he could go back for them.
            for (Object* drop : GameObjectPool::instance->FindActiveObject("itemDrop")) FactroyManager::Despawn(drop);
            hud().hideSelectZLDG_ZLS();
            holdBattle(false);
            fight().setCurZLSStagePointId(chosen.id);
            fight().enterZldg(*chosen.room, {}, 0, 0);
        });
    }

    bool isInit = false;               // the rooms are drawn
};
const Registered<zlsMapSelectUI> map("zlsMapSelectUI");

// ---- Ends ----------------------------------------------------------------------------------------------------------

// What a run has scored. Both deals carry the time of the run's end, which tells equal runs apart.
const auto recorded = [](const double&, const std::string& reply) {
    const auto answer = readReply<BaseResponse>(reply);
    showTips(answer.success() ? answer.message : kNotRecorded);
};
const Deal<double> pointsWon("mapPoints", saysYesOrNo, recorded), wavesWon("mapWaves", saysYesOrNo, recorded);

// A run's result window. The score is sent as it opens, and arrives also when the player leaves at once.
class MapResult : public ResultWindow {
public:
    void made() override { partOf<Button>(object(), "btnOk").onTap([] { leave(); }); }

protected:
    // `what` names the score for the player; `then` hears an answer that is no refusal.
    template <class Answer = BaseResponse>
    void send(const Deal<double>& score, GoodsRequest request, const std::string& what, std::function<void(const Answer&)> then = {}) {
        tell("正在上报……");
        awaitAnswer(what);
        const WebAction heard = [self = Ref(*this), then](const std::string& text) {
            if (!self) return;
            const auto answer = readReply<Answer>(text);
            self->stopTasks();                         // awaitAnswer()
            self->tell(answer.success() ? "" : kNotRecorded);
            if (answer.success() && then) then(answer);
        };
        score.ask(std::move(request), Clock::utcNow(), {.heard = heard, .asker = *this, .about = "登天路"});
    }

private:
    void tell(std::string words) { partOf<Text>(object(), "txtSent").set(std::move(words)); }
    Task awaitAnswer(std::string what) {
        co_await realSeconds(kLongestCall);
        tell(std::string(kNoServer) + "，" + what + "会在连上后补记");
    }
};

// After the boss, or a death on the way to it: the points. On the second map a living hero may go on to the endless waves.
class zlsLeavePanel : public MapResult {
public:
    Ref<Text> txtFightMapnum, txtBoss, txtDaobi, txtBeiLv, txtTotal;
    Ref<Button> btnContinue;
    Ref<Image> winImage;
    FIELDS(txtFightMapnum, txtBoss, txtDaobi, txtBeiLv, txtTotal, btnContinue, winImage)

    void open(const FightResult& result) override {
        const bool died = !result.isWin && hero().HP <= 0, hard = game.zldkLevel == 2;
        const int cleared = 100 * fight().dicZLSFightMapNum.count(), boss = result.isWin ? 1000 : 0, coins = fight().getZldgItemCount(kCoins);
        const int points = narrow<int>(int64_t(cleared + boss + coins) * (hard ? 12 : 10) * (died ? 7 : 10) / 100);
        holdBattle(true);
        AudioManager::PlayUISound(result.isWin ? "win" : "lose");
        winImage->setPicture(result.isWin ? "img_result_win" : "img_result_fail");
        txtFightMapnum->set(std::to_string(cleared));
        txtBoss->set(std::to_string(boss));
        txtDaobi->set(std::to_string(coins));
        txtBeiLv->set(hard ? "1.2" : "1");
        txtTotal->set(std::string(died ? "力竭七折，" : "") + "共得积分 " + std::to_string(points));
        const bool mayGoOn = hard && !died;
        btnContinue->onTap([this] { goOn(); }).object().activate(mayGoOn);
        nodeBelow(object(), "btnOk").area->position.x = mayGoOn ? -btnContinue->object().area->position.x : 0;
        if (points >= 1) send(pointsWon, MyWebRequest::add_zls_points(points), "积分");
    }

private:
    void goOn() {
        object().activate(false);
        holdBattle(false);
        fight().result.clear();        // the endless waves end in a result of their own
        fight().isZLSWuJingModel = true;
        fight().enterZldg(SD::zls_stage_dic.at(kEndlessRoom), {}, 0, 0);
    }
};
const Registered<zlsLeavePanel> ending("zlsLeavePanel");

// After the endless waves.
class zlsLeaveMaxPanel : public MapResult {
public:
    Ref<Text> txtMaxBoCi, txtLiShiMaxBoci, txtGongXi;  // waves of this run, the most ever, and the praise for a new record
    FIELDS(txtMaxBoCi, txtLiShiMaxBoci, txtGongXi)

    void open(const FightResult&) override {
        const int waves = fight().ZLSWujingModelLiveBoCi;
        holdBattle(true);
        AudioManager::PlayUISound("get_itemAwardB");
        txtMaxBoCi->set(std::to_string(waves));
        txtLiShiMaxBoci->set(std::to_string(waves));
        send<ZlsRecord>(wavesWon, MyWebRequest::zls_wujing_upload_record.later(waves), "成绩", [this](const ZlsRecord& record) {
            txtLiShiMaxBoci->set(std::to_string(record.highestWaves));
            txtGongXi->object().activate(record.isHighest);
        });
    }
};
const Registered<zlsLeaveMaxPanel> endlessEnding("zlsLeaveMaxPanel");

}  // namespace
