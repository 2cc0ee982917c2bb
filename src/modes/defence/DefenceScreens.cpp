#include "battle/flow/FightCtrl.h"
#include "battle/flow/ResultWindow.h"
#include "battle/hud/FightTopUI.h"
#include "config/Heroes.h"
#include "config/Modes.h"
#include "core/pure/Global.h"
#include "core/pure/Helper.h"
#include "core/widgets/ScreenKit.h"
#include "engine/object/Time.h"
#include "hub/SceneController.h"
#include "hub/StageRules.h"
#include "modes/challenges/Asking.h"
#include "state/Progress.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"

// The way into the treasure's defence, and out of it.

namespace {

constexpr int kStage = 30326, kEssence = 50;

const bmCopy& layerRow(int layer) { return SD::bmCopy_dic.at(layer); }
const std::string& realmOf(int layer) { return SD::break_Dic.at(layerRow(layer).needLv).name; }

// Why he can't go on from this layer; empty: he can. Winning an earlier one again closes none.
std::string whyNoFurther(int layer) {
    if (layer >= SD::bmCopy_dic.count()) return "已至顶层";
    if (!hasCompleteBmCopy(game, layer)) return "战胜本层";
    return game.lv < layerRow(layer + 1).needLv ? realmOf(layer + 1) : "";
}

struct bmCopyUI : Component {
    Ref<Button> btnFight, btnLeft, btnRight, btnDianDeng;
    Ref<Object> listContent;
    Ref<Text> txtCurLayer, txtJingJie, txtHasJiTui, txtLimit;
    FIELDS(btnFight, btnLeft, btnRight, btnDianDeng, listContent, txtCurLayer, txtJingJie, txtHasJiTui, txtLimit)
    int curLayer = 1;
    bool isDianDeng = false;                           // the lamp is lit: hard

    void made() override {
        btnLeft->onTap([this] { showLayer(curLayer - 1); });
        btnRight->onTap([this] { showLayer(curLayer + 1); });
        btnDianDeng->onTap([this] { isDianDeng = !isDianDeng, fresh(); });
        btnFight->onTap([this] { fight(); });
    }
    void shown() override {
        const int last = std::clamp(getLstCompleteBmCopy(game), 1, SD::bmCopy_dic.count());
        showLayer(whyNoFurther(last).empty() ? last + 1 : last);
    }
    void showLayer(int layer) { curLayer = layer, isDianDeng = false, fresh(); }

    void fresh() {
        const bmCopy& row = layerRow(curLayer);
        txtLimit->set(whyNoFurther(curLayer));
        btnRight->object().activate(whyNoFurther(curLayer).empty());
        btnLeft->object().activate(curLayer > 1);
        btnDianDeng->object().activate(!row.GJHPATTON.empty());
        btnDianDeng->label = isDianDeng ? "已点灯：困难" : "点灯";
        txtCurLayer->set("密室" + std::to_string(curLayer) + "层");
        txtJingJie->set("需要境界 " + realmOf(curLayer));
        txtHasJiTui->set("源初精粹 " + std::to_string(game.danyaoSys.curJiTuiDian) + "/100    获胜消耗 " + std::to_string(curLayer > 1 ? kEssence : 0));
        Helper::showItems(isDianDeng ? row.GJdrop + "," + row.GJdrop2 : row.drop + "," + row.drop3, *listContent, true);
    }

    void fight() {
        if (curLayer > 1 && game.danyaoSys.curJiTuiDian < kEssence) return showTips("需要源初精粹 X50");
        if (game.lv < layerRow(curLayer).needLv) return showTips("需要境界：" + realmOf(curLayer));
        beginBattle(game, kStage);
        game.fightSceneId = curLayer;
        game.fightLevel = isDianDeng ? 2 : 1;
        game.team.clear();
        myPlayerPrefs::SetInt("lastBenMingLayer", curLayer);
        SceneController::GoToSceneByName("Main");
    }
};

// Grants and saves; gives what was granted.
List<ItemInfo> payLayer(int layer, const FightResult& result) {
    List<ItemInfo> got = Helper::AnalyzeReward(result.rewards);
    if (!result.randRewards.empty())
        for (const auto& [item, percent] : Helper::AnalyzeRewardAndChance(result.randRewards))
            if (Global::RDInt(1, 100) <= percent) got.add(item);
    for (const ItemInfo& item : got) addItem(item.itemId, item.itemCount, false);
    addToPasseBenMingCopy(game, layer);
    saveData();
    return got;
}

class benMingWinPanel : public ResultWindow {
public:
    Ref<Object> listContent;
    Ref<Image> winImage;
    Ref<Text> txtPlace, txtLog;
    Ref<Button> btnOk;
    FIELDS(listContent, winImage, txtPlace, txtLog, btnOk)

    void made() override { btnOk->onTap([this] { leaveCopy(); }); }

    // Above the first layer the server takes the essence first. Its reply pays also when the player has left.
    void open(const FightResult& result) override {
        const int layer = std::max(1, game.fightSceneId);
        Time::setScale(0);
        game.isFightStop = true;
        txtPlace->set("密室" + std::to_string(layer) + "层    用时 " + game.fightCtrl->topUI->GetFlyTimes());
        winImage->setPicture(result.isWin ? "img_result_win" : "img_result_fail");
        txtLog->set(result.isWin ? "正在清点……" : "宝箱被毁，未消耗源初精粹");
        if (!result.isWin) return;
        if (layer == 1) return show(payLayer(layer, result));
        MyWebRequest::costJiTui(patientAsker(), orTell(*this, [self = Ref<benMingWinPanel>(this), layer, result](const std::string& reply) {
            if (reply != "success") return showTips("需要源初精粹 X50");
            const List<ItemInfo> got = payLayer(layer, result);
            if (self) self->show(got);
        }));
    }

private:
    void show(const List<ItemInfo>& got) {
        txtLog->set("");
        fillList<itemRander>(*listContent, "itemRander", got, [](itemRander& tile, const ItemInfo& item) { tile.init(item.itemId, item.itemCount); });
    }
    void leaveCopy() {
        game.fightCtrl->clearOnFightEnd();
        game.fightLevel = 1;
        game.recoveing.stageid = game.recoveing.getMoneyCount = 0;
        saveRecoveing();
        SceneController::GoToSceneByName("Stage");
        Time::setScale(1);
    }
};

const Registered<bmCopyUI> entryScreen("bmCopyUI");
const Registered<benMingWinPanel> resultScreen("benMingWinPanel");

}  // namespace
