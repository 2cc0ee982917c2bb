#include "cave/map/script_npc.h"
#include "cave/works/JobFunc.h"
#include "core/widgets/Remedies.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"
#include "state/service/Wallet.h"

// The spirit arrays.

using std::to_string;

namespace {

// This storage array adds to what that gathering array can hold, also while it is still being built itself.
bool raises(const script_build& storage, const script_build& array) {
    return storage.row().Type2 == works::StorageArray && array.row().Type2 == works::GatheringArray && array.finished() &&
           (storage.object().position() - array.object().position()).length() <= float(model().EffectRadius);
}

// The storage array: each gathering array in its reach holds its own capacity once more. It has no panel.
class xulingFunc : public BuildingFunc {
    std::string StateInfoText() const override {
        if (!finished()) return "";
        return std::ranges::any_of(model().BuildTempList, [this](const auto& other) { return raises(build(), *other); }) ? "正在提供额外灵气容量" : "灵力闲置中";
    }
    void OpenPanelEvent() override { showTips(StateInfoText()); }
};

// The gathering array. Tiles start a run, which gives cultivation or, from a level on, pills. Its progress is the spirit
// that it holds for the fields; that fills while the player is away, and no worker adds to it. Of its record
// ForgingID is 1 while a run lasts, and ForgingNum counts the pills of the run that were collected.
class jvlingFunc : public BuildingFunc {
    const julingzhen& run() const { return SD::dfjulingzhenDic.at(row().Id == cave::kSmallArray ? 1 : 2); }
    bool fed() const { return record().ForgingID >= 1; }  // with tiles, for a run that still lasts or has pills to collect
    bool makesPills() const { return game.lv >= run().breakLv; }
    int pill() const { return pairsOf(run().giveitem).keys()[0]; }
    int price() const { return pairsOf(run().need).at(Currency::EndlessTiles); }
    int secondsLeft() const { return std::max(0, run().continueTime - secondsOfJob()); }
    bool runs() const { return fed() || (!makesPills() && secondsLeft() > 0); }  // a newly built one gives cultivation for one run unfed
    int pillsReady() const { return fed() && makesPills() ? works::pillsOf(run(), secondsOfJob()) - record().ForgingNum : 0; }

    void made() override { WorkId = Spirit; }
    void pulledDown() override { collect(); }
    std::string fateOfGoods() const override { return pillsReady() < 1 ? "" : "\n凝成的飞升丹会一并收取"; }
    void EventAfter(script_npc& npc) override { npc.startWork("work", Spirit); }
    void ShowEmoji(script_npc& npc) override { npc.NewEmoji("juling"); }
    Answer CooperRequire(const script_npc& npc) const override {
        if (npc.isPlayer()) return BuildingFunc::CooperRequire(npc);
        return admits(npc) && FillAmount() < 1 ? TakesWorker : Refuses;
    }
    std::string StateInfoText() const override {
        if (!finished()) return "";
        if (!PartnerList.empty()) return "聚灵中";
        return FillAmount() >= 1 ? "灵气充盈在建筑四周" : "可聚集灵气";
    }

    // The array's state tells only of the spirit for the fields. Without tiles that goes on, but cultivation gets nothing.
    std::string adviceText() const override {
        if (!finished()) return "";
        return pillsReady() > 0 ? itemRow(pill()).name + "已凝成，打开便可收取" : runs() ? "" : "没有瓦片驱动，此刻不助修炼";
    }

    void RefreshMaxProgressNum() {
        const auto storages = std::ranges::count_if(model().BuildTempList, [this](const auto& other) { return raises(*other, build()); });
        setMaxProgressNum(float(toInt(row().Gain) * (1 + storages)));
        setProgressNum(std::min(ProgressNum(), MaxProgressNum()));
    }

    void frame() override {
        if (!finished()) return;
        RefreshMaxProgressNum();
        if (fed() && secondsOfJob() > run().continueTime && pillsReady() < 1) record().ForgingID = 0, model().SavePlayerData();
        if (openPanel) show(*openPanel);
    }

    void FuncOpenEvent(Object& opened) override {
        opened.getBelow<WorkStage>()->building = this;
        partOf<Text>(opened, "buildDesc").set(row().FuncDesc + "。阵中的灵气在你离开时积蓄，近旁的灵田借它，农活便做得更快。瓦片驱动的时长按现实时间算，其间离线则不增修为。");
        partOf<Image>(opened, "centrepiece").setPicture(row().BuildPic);
        partOf<Button>(opened, "btnWaPian").onTap([this] { askForTiles(); });
        partOf<Button>(opened, "btnGetAllDanYao").onTap([this] { collect(); });
        show(opened);
    }

    static std::string spanOf(int seconds) { return to_string(seconds / 3600) + "小时" + to_string(seconds % 3600 / 60) + "分钟"; }

    std::string gift() const {                         // with "增加" twice on purpose
        return makesPills() ? "每" + to_string(run().giveitemtime) + "秒凝结一颗飞升丹" : "增加主角挂机时修为增加" + to_string(run().giveexp) + "/秒";
    }

    std::string promise() const {
        const std::string gain = makesPills() ? "每" + to_string(run().giveitemtime / 3600) + "小时凝结一颗飞升丹"
                                              : "挂机时修为每秒多得" + to_string(run().giveexp) + "点";
        return gain + "，可持续" + to_string(run().continueTime / 3600) + "小时";
    }

    void show(const Object& panel) const {
        partOf<Text>(panel, "spirit").set("灵气 " + to_string(toInt(ProgressNum())) + "/" + to_string(toInt(MaxProgressNum())));
        partOf<Text>(panel, "stageDesc").set(fed() ? "阵法运转中" : runs() ? "新阵余韵未散" : "阵法沉寂，需要瓦片驱动");
        partOf<Text>(panel, "timeInfo").set(runs() ? gift() + ",(剩余持续时间" + spanOf(secondsLeft()) + ")" : promise());
        partOf<Slider>(panel, "Spirit_Slider1").set(runs() ? float(secondsLeft()) / float(run().continueTime) : 0);
        partOf<GoodsRow>(panel, "pills").show(pillsReady() > 0 ? cave::Goods{{pill(), pillsReady()}} : cave::Goods{});
        nodeBelow(panel, "aura").activate(runs());
        nodeBelow(panel, "btnWaPian").activate(!fed());
        nodeBelow(panel, "btnGetAllDanYao").activate(pillsReady() > 0);
    }

    void askForTiles() {
        if (fed()) return;
        Object& dialog = openCavePanel("pushWapian");
        partOf<GoodsRow>(dialog, "tiles").show({{Currency::EndlessTiles, price()}});
        partOf<Text>(dialog, "need").set(to_string(price()) + "/" + to_string(game.infiWaPian));
        partOf<Text>(dialog, "words").set("需要" + to_string(price()) + "枚，现有" + to_string(game.infiWaPian) + "枚\n" + promise());
        partOf<Button>(dialog, "push").onTap([self = Ref(this), &dialog] { if (self && self->feed()) closeCavePanel(dialog); });
    }

    bool feed() {
        if (fed()) return true;
        if (!Wallet::pay({Currency::EndlessTiles, price()})) return showTips("瓦片资源不足"), false;
        record().startTime = LocalTime::now(), record().ForgingNum = 0, record().ForgingID = 1;
        model().SavePlayerData();
        return true;
    }

    void collect() {
        const int ready = pillsReady();
        if (ready < 1) return;
        record().ForgingNum += ready;
        if (record().ForgingNum >= works::pillsOf(run(), run().continueTime)) record().ForgingID = 0;
        addItem(pill(), ready, true);
        showTips("获得了" + itemRow(pill()).name + " * " + to_string(ready));
        model().SavePlayerData();
    }
};

const Registered<xulingFunc> storage("xulingFunc");
const Registered<jvlingFunc> gathering("jvlingFunc");

}  // namespace
