#include "battle/flow/FightCtrl.h"
#include "battle/hud/FightTopUI.h"
#include "config/Heroes.h"
#include "config/Modes.h"
#include "core/SceneController.h"
#include "core/pure/Global.h"
#include "core/pure/Packed.h"
#include "core/widgets/ScreenKit.h"
#include "engine/base/Clock.h"
#include "engine/object/Time.h"
#include "modes/defence/benmingCopyManager.h"
#include "modes/dungeon/Dungeon.h"
#include "modes/dungeon/DungeonResult.h"
#include "online/web/Asking.h"
#include "online/web/Events.h"
#include "state/Progress.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"

// The way into the treasure's defence, and out of it.

namespace {

constexpr int kStage = 30326;                          // of every layer

const bmCopy& layerRow(int layer) { return SD::bmCopy_dic.at(layer); }
const std::string& realmOf(int layer) { return SD::break_Dic.at(layerRow(layer).needLv).name; }

// Why he can't go on from this layer; empty: he can. The way is open up to the one after that which he won last.
std::string whyNoFurther(int layer) {
    if (layer > getLstCompleteBmCopy(game)) return "战胜本层";
    return game.lv < layerRow(layer + 1).needLv ? realmOf(layer + 1) : "";
}
bool isLast(int layer) { return layer >= SD::bmCopy_dic.count(); }
bool leadsOn(int layer) { return !isLast(layer) && whyNoFurther(layer).empty(); }
// The layer won last opens the way, not the highest one won: after a win here it would end at the next layer, though now it leads on.
bool winningCloses(int layer) { return leadsOn(layer + 1); }

struct bmCopyUI : Component {
    Ref<Button> btnFight, btnLeft, btnRight, btnDianDeng;
    Ref<Object> listContent;
    Ref<Text> txtCurLayer, txtJingJie, txtHasJiTui, needJiTui, txtLimit, txtWaves, txtLamp;
    Ref<Image> imgLimit, imgBk;
    FIELDS(btnFight, btnLeft, btnRight, btnDianDeng, listContent, txtCurLayer, txtJingJie, txtHasJiTui, needJiTui, txtLimit, txtWaves, txtLamp, imgLimit, imgBk)
    int curLayer = 1;
    bool isDianDeng = false;                           // the lamp is lit: hard

    void made() override {
        btnLeft->onTap([this] { showLayer(curLayer - 1); });
        btnRight->onTap([this] { showLayer(curLayer + 1); });
        btnDianDeng->onTap([this] { isDianDeng = !isDianDeng, fresh(); });
        btnFight->onTap([this] { fight(); });
        txtHasJiTui->shows([] { return std::to_string(dungeon::essenceLeft()) + "/100"; });
    }
    void shown() override {
        const int last = std::clamp(getLstCompleteBmCopy(game), 1, SD::bmCopy_dic.count());
        showLayer(leadsOn(last) ? last + 1 : last);
    }
    void showLayer(int layer) { curLayer = layer, isDianDeng = false, fresh(); }

    void fresh() {
        const bmCopy& row = layerRow(curLayer);
        btnLeft->object().activate(curLayer > 1);
        btnRight->object().activate(leadsOn(curLayer));
        imgLimit->object().activate(!leadsOn(curLayer));
        imgLimit->setPicture(isLast(curLayer) ? "btn_ziyuanben_bmfb_nextlv_3" : "btn_ziyuanben_bmfb_nextlv_2");
        txtLimit->set(isLast(curLayer) ? "" : whyNoFurther(curLayer));
        btnDianDeng->object().activate(!row.GJHPATTON.empty());
        btnDianDeng->object().need<Image>().setPicture(isDianDeng ? "btn_ziyuanben_bmfb_nandu_2" : "btn_ziyuanben_bmfb_nandu_1");
        txtLamp->set(isDianDeng ? "困难" : "点灯");
        imgBk->setPicture(isDianDeng ? "img_ui_ziyuanben_bmfb_bg_2" : "img_ui_ziyuanben_bmfb_bg_1");
        txtCurLayer->set("密室" + std::to_string(curLayer) + "层");
        txtJingJie->set(realmOf(curLayer));
        txtWaves->set(std::to_string(text::split(row.monsterwave, '|').count()) + "波" + (isDianDeng ? "，气血大增" : ""));
        needJiTui->set(std::to_string(curLayer > 1 ? dungeon::kEssence : 0));
        Helper::showItems(isDianDeng ? row.GJdrop + "," + row.GJdrop2 : row.drop + "," + row.drop3, *listContent, true);
    }

    void fight() {
        if (curLayer > 1 && dungeon::essenceLeft() < dungeon::kEssence) return showTips("需要源初精粹 X50");
        if (game.lv < layerRow(curLayer).needLv) return showTips("需要境界：" + realmOf(curLayer));
        if (!winningCloses(curLayer)) return enter();
        showConfimPanel("本层早已战胜。再胜一次，第" + std::to_string(curLayer + 2) + "层起便重新上锁，须逐层再胜才能打开。仍要挑战吗？", [this] { enter(); });
    }
    void enter() {
        SceneController::enterBattle(kStage, *this);
        game.fightSceneId = curLayer;
        game.fightLevel = isDianDeng ? 2 : 1;
        myPlayerPrefs::SetInt("lastBenMingLayer", curLayer);  // nothing reads it so far
    }
};

struct Won {
    int layer = 0;
    List<ItemInfo> goods;
    int essence = dungeon::essenceLeft();              // before the win: when the server answers, home may already show what is left
    double at = Clock::utcNow();                       // tells two equal wins apart
    FIELDS(layer, goods, essence, at)
};

// On hard layers above the first the reward comes by chance, too; what names no chance is certain.
List<ItemInfo> drawGoods(int layer, bool hard, const FightResult& result) {
    List<ItemInfo> got;
    const auto roll = [&](const std::string& goods) {
        if (goods.empty()) return;
        for (const auto& [item, percent] : Helper::AnalyzeRewardAndChance(goods))
            if (Global::byChance(percent)) got.add(item);
    };
    if (hard && layer > 1) roll(result.rewards);
    else got = Helper::AnalyzeReward(result.rewards);
    roll(result.randRewards);
    return got;
}

void pay(const Won& won) {
    if (won.layer > 1) game.danyaoSys.curJiTuiDian = std::max(won.essence - dungeon::kEssence, 0);  // as the server has done
    for (const ItemInfo& item : won.goods) addItem(item.itemId, item.itemCount, false);
    addToPasseBenMingCopy(game, won.layer);
    saveData();
}

class benMingWinPanel : public DungeonResult {
public:
    Ref<Object> essence;                               // says what the layer has cost
    FIELDS_AFTER(DungeonResult, essence)

    void made() override { btnOk->onTap([this] { leaveCopy(); }); }

    // Above the first layer the server takes the essence first. Its reply pays also when the player has left.
    void open(const FightResult& result) override {
        const int layer = std::max(1, game.fightSceneId);
        const bool hard = game.fightLevel == 2;
        dungeon::forgetBattle();
        Time::setScale(0);
        showEnd(result.isWin, "密室" + std::to_string(layer) + "层" + (hard ? " · 困难" : "") + "    用时 " + game.fightCtrl->topUI->GetFlyTimes());
        txtLog->set(result.isWin ? "正在清点……" : reasonOfLoss());
        btnOk->label = "确定";
        essence->activate(false);
        if (!result.isWin) return;
        const Won won{layer, drawGoods(layer, hard, result)};
        if (layer == 1) return pay(won), show(won.goods);
        current = Ref(this), wonAt = won.at;
        layerWon.ask(MyWebRequest::costJiTui(), won, PendingCall().until(*this, {}, [this] { txtLog->set("未能连上服务器，宝箱会在连上后开启"); }));
    }

private:
    static std::string reasonOfLoss() {
        const std::string loss = "宝箱被毁，未消耗源初精粹";
        const bool fought = game.fightCtrl->benmingCopyScene->board->count(UnitKind::Art) > 0;
        return fought ? withAdvice(loss) : loss + "\n无人守墙：灵石工只采石，神通修士才会杀敌，下次先招募一名";
    }
    void show(const List<ItemInfo>& got) {
        txtLog->set("");
        btnOk->label = "收下";
        showWon(got);
    }
    static void charged(const Won& won, const std::string& reply) {
        const bool isOpen = current && current->wonAt == won.at;
        if (reply != "success") return isOpen ? current->txtLog->set("源初精粹不足，未能开启宝箱") : showTips("需要源初精粹 X50");
        pay(won);
        if (isOpen) current->show(won.goods), current->essence->activate(true);
        else showGetItem(Helper::packed(won.goods));
    }
    static inline Ref<benMingWinPanel> current;
    double wonAt = 0;                                  // Won::at of the win that it shows
    static inline const Deal<Won> layerWon{"defenceLayer", isEssenceAnswer, charged};

    void leaveCopy() {
        game.fightLevel = 1;                           // the way in sets it anew
        dungeon::leave();
    }
};

const Registered<bmCopyUI> entryScreen("bmCopyUI");
const Registered<benMingWinPanel> resultScreen("benMingWinPanel");

}  // namespace
