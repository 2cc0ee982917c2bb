#include "core/SceneController.h"
#include "core/pure/DatetimeHelper.h"
#include "core/pure/Packed.h"
#include "modes/herbs/CollectCopyManager.h"
#include "state/Player.h"
#include "state/Progress.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/service/Rewards.h"

using namespace dungeon;

namespace {

constexpr int kSweepCost = 20;         // essence

// Finished points of the better kinds. They make an area complete, and a sweep brings goods for each of them.
int completeNum(const CollectCopyData& row) { return GetCollectCount(game, recordOf(row), row.id); }

std::string progressOf(const CollectCopyData& row) {
    if (completeNum(row) >= row.CollectValue) return "全图已探明" + (herbsLeft(row) > 0 ? "，还有灵草 " + std::to_string(herbsLeft(row)) + " 株" : "");
    return "全图可扫荡采集点：<color=red>" + std::to_string(completeNum(row)) + "</color>/" + std::to_string(row.CollectValue);
}

std::string statusOf(const CollectCopyData& row) {
    if (!lockOf(row).empty() || herbsLeft(row) <= 0) return "";
    return completeNum(row) == 0 ? "尚未探索" : progressOf(row);
}

// How many of each item the next sweep brings: for each point 20 on the day's first, 10 on the second, 5 on all others.
int sweepYield(const CollectCopyData& row) { return completeNum(row) * (20 >> std::min(GetTodaySweepCount(game), 2)); }

// Sweeping: an area's goods without a visit. The map's button for it is switched off in the template.
class UI_CollectCopyDetailedInfo : public Component {
public:
    Ref<Text> status, txtWait;
    Ref<Object> root, tip;
    Ref<Button> btnSweep;
    FIELDS(status, txtWait, root, tip, btnSweep)

    void SetInfo(const CollectCopyData& row) {
        const bool first = GetTodaySweepCount(game) == 0;      // its double yield shows as two halves
        List<ItemInfo> slots;
        for (int half = 0; half <= first; ++half)
            for (const int item : Helper::getSplitArray(row.ItemInfosText)) slots.add({item, sweepYield(row) / (first ? 2 : 1)});
        Helper::RemoveAllChildren(*root);
        showGoods(*root, slots);
        status->set(progressOf(row) + (first ? "　今日首次，收获加倍" : ""));
        tip->activate(!CaiLiaoCtrl::getCaiLiaoGeZiIsEought(sweepYield(row)));
        txtWait->object().activate(!first);
        txtWait->object().need<Countdown>().endsAt(Countdown::nextDay).onOver([this, &row] { SetInfo(row); });
        btnSweep->onTap([this, &row] { OnClickSweep(row); });
    }

private:
    void OnClickSweep(const CollectCopyData& row) {
        if (essenceLeft() < kSweepCost) return showTips("体力不足");      // on purpose the word for stamina, though essence is short
        std::string goods;
        for (const std::string& item : row.ItemInfos) Helper::append(goods, item + ":" + std::to_string(sweepYield(row)));
        for (const auto& [id, count] : Helper::AnalyzeReward(goods)) Log::debug("道具id:" + SD::Item_Dic.at(id).name + ",道具数量:" + std::to_string(count));
        game.danyaoSys.curJiTuiDian -= kSweepCost;
        showGetItem(provideRewards(goods));
        SetTodaySweepCount(game, GetTodaySweepCount(game) + 1);
        SetInfo(row);
    }
};
const Registered<UI_CollectCopyDetailedInfo> sweep("UI_CollectCopyDetailedInfo");

// The map of the valley's areas.
class UI_CollectCopy : public Component {
public:
    Ref<Object> stageList, finds, note, ReleaseLimit_btn;
    Ref<Text> stageName, txtDesc, mayFind, status, Limit_btn, streethCountText;
    Ref<Button> sweep_btn, explore_btn;
    Ref<UI_CollectCopyDetailedInfo> detailedInfo;
    FIELDS(stageList, finds, note, ReleaseLimit_btn, stageName, txtDesc, mayFind, status, Limit_btn, streethCountText, sweep_btn, explore_btn, detailedInfo)

    void made() override {
        streethCountText->shows([] { return "持有源初精粹 " + std::to_string(essenceLeft()); });
        explore_btn->onTap([this] { OnClickExplore(); });
        sweep_btn->onTap([this] { OpenDetailedInfo(); });
    }
    void shown() override { Init(); }

    void Init() {
        const List<const CollectCopyData*> rows = rowsOf(SD::collectCopyData_Dic);
        const CollectCopyData* newest = rows[0];       // the last open one where herbs still grow; without any the first of all
        for (int i = 0; i < rows.count(); ++i) {
            const CollectCopyData& row = *rows[i];
            const Object& cell = *stageList->child(i);
            const int state = completeNum(row) == 0 ? 1 : completeNum(row) < row.CollectValue ? 2 : 3;  // new, begun, complete
            const int kind = 2 - row.CopyType;         // of picture: 1 fight, 2 gathering
            const bool open = lockOf(row).empty();
            if (open && row.id <= kLastOpen && herbsLeft(row) > 0) newest = &row;
            Image& picture = partOf<Image>(cell, "stageStatusImage");
            picture.setPicture("img_ui_ziyuanben_danyao_map_p_" + std::to_string(kind) + "_" + std::to_string(state));
            picture.tint = open ? kWhite : Colour{0.5f, 0.5f, 0.5f, 1};
            nodeBelow(cell, "lock").activate(!open);
            partOf<Text>(cell, "txtName").set(row.Name);
            partOf<Image>(cell, "selectTip").visibleIf([this, &row] { return data == &row; });
            partOf<Button>(cell, "button").onTap([this, &row] { OnClickStage(row); });
        }
        OnClickStage(*newest);
    }
    void frame() override {
        const float bob = 10 * std::abs(float(std::fmod(Time::real(), 2)) - 1);
        stageList->eachChild([bob](Object& cell) { nodeBelow(cell, "selectTip").setLocalPosition({0, 72 + bob}); });
    }

private:
    void OnClickStage(const CollectCopyData& row) {
        const std::string lock = lockOf(row);
        data = &row;
        if (row.id > kLastOpen) showTips("暂未开放");
        stageName->set(row.Name);
        txtDesc->set(row.Description);
        fillList<itemRander>(*finds, "itemRander", Helper::getSplitArray(row.ItemInfosText), [](itemRander& tile, int id) { tile.init(id, 1), tile.txtNum->set(""); });
        Limit_btn->set(lock);
        ReleaseLimit_btn->activate(lock.empty());
        note->activate(lock.empty() && herbsLeft(row) > 0);
        mayFind->set(herbsLeft(row) > 0 ? "— 此地灵草，采尽不再生 —" : "— 此地灵草已采尽，不再生 —");
        status->set(statusOf(row));
    }

    void OnClickExplore() const {
        constexpr int kFirstVisit = 1010001;           // the talk before it. It leads into any area
        if (getJuQingEventDoTimes(game, kFirstVisit) == 0) return showJuQing(kFirstVisit, object().parent(), [this, id = data->id] { EnterCollectCopy(id); });
        if (data->id > kLastOpen) return showTips("暂未开放");
        EnterCollectCopy(data->id);
    }

    void EnterCollectCopy(int id) const {
        SceneController::enterBattle(id, *this);
        game.curcopymapid = id;                        // it has no copy map: the area stands for one
    }

    void OpenDetailedInfo() const {
        if (completeNum(*data) == 0) return Log::debug("尚未探索采集点，无法扫荡");
        detailedInfo->object().activate(true);
        detailedInfo->SetInfo(*data);
    }

    const CollectCopyData* data = nullptr;             // the area chosen
};
const Registered<UI_CollectCopy> screen("UI_CollectCopy");

}  // namespace
