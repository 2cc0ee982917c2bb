/*
 * Drives two kinds of spirit array and a lamp for the time away. A gathering array works out its
 * capacity anew in each frame from the storage arrays in reach, and both kinds ask the same
 * raises(), so they agree on who helps whom. A run of the gathering array lives in its record:
 * ForgingID says that it is on, startTime when it began, ForgingNum how many pills were taken, and
 * the pills ready are computed from these. The lamp keeps its wicks in an ordered list in the
 * saved data, where the first place is the one that burns.
 */
#include "cave/works/JobFunc.h"
#include "cave/map/script_npc.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"

// The spirit arrays and the night lamp.

using std::to_string;

namespace {

constexpr int kGathering = 7, kStorage = 9;            // Type2

// The order of the arguments matters: the storage array comes first. The distance is measured
// between the two positions, and one equal to the radius still counts. A building paired with
// itself gives false, as its Type2 cannot be both.
bool raises(const script_build& storage, const script_build& array) {
    return storage.row().Type2 == kStorage && array.row().Type2 == kGathering && array.finished() &&
           (storage.object().position() - array.object().position()).length() <= float(model().EffectRadius);
}

// The storage array: each gathering array in its reach holds its own capacity once more.
class xulingFunc : public BuildingFunc {
    std::string StateInfoText() const override {
        if (!finished()) return "";
        return std::ranges::any_of(model().BuildTempList, [this](const auto& other) { return raises(build(), *other); }) ? "正在提供额外灵气容量" : "灵力闲置中";
    }
    // There is no panel; a tap only shows the state as a tip.
    void OpenPanelEvent() override { showTips(StateInfoText()); }
};

// The gathering array. Tiles start a run, which gives cultivation or, from a level on, pills. Its progress is the spirit
// that it holds for the fields; that fills while the player is away.
class jvlingFunc : public BuildingFunc {
    static constexpr int kTile = 6;
    // The small array uses row 1 of the table, any other gathering array row 2.
    const julingzhen& run() const { return SD::dfjulingzhenDic.at(row().Id == cave::kSmallArray ? 1 : 2); }
    bool fed() const { return record().ForgingID >= 1; }
    // The level is read at each call and not kept from the start of the run. Reaching breakLv
    // midway makes the run count for pills from its beginning.
    bool makesPills() const { return game.lv >= run().breakLv; }
    // Only the first item of the gift is used, so the row must name at least one.
    int pill() const { return pairsOf(run().giveitem).keys()[0]; }
    int price() const { return pairsOf(run().need).at(kTile); }

    int pillsReady() const {
        // The last test also keeps the division below from dividing by zero.
        if (!fed() || !makesPills() || run().giveitemtime < 1) return 0;
        // Only full intervals count. After 1500 seconds with one pill every 600, 1500 / 600 gives
        // 2; with one taken already, 1 is ready. The time is capped at the length of the run, so
        // waiting longer yields no more. ForgingNum counts pills, not intervals, and so comes off
        // after the multiplication.
        return std::min(secondsOfJob(), run().continueTime) / run().giveitemtime * pairsOf(run().giveitem).at(pill()) - record().ForgingNum;
    }

    void made() override { WorkId = Spirit; }
    void EventAfter(script_npc& npc) override { npc.startWork("work", Spirit); }
    void ShowEmoji(script_npc& npc) override { npc.NewEmoji("juling"); }
    Answer CooperRequire(const script_npc& npc) const override {
        // The player is judged by the common rule, while residents are taken only as long as there
        // is room for more spirit.
        if (npc.isPlayer()) return BuildingFunc::CooperRequire(npc);
        return admits(npc) && FillAmount() < 1 ? TakesWorker : Refuses;
    }
    std::string StateInfoText() const override {
        return !finished() ? "" : !PartnerList.empty() ? "聚灵中" : FillAmount() >= 1 ? "灵气充盈在建筑四周" : "可聚集灵气";
    }

    void frame() override {
        if (!finished()) return;
        const auto storages = std::ranges::count_if(model().BuildTempList, [this](const auto& other) { return raises(*other, build()); });
        // A Gain of 100 with two storage arrays in reach gives 100 * (1 + 2) = 300.
        setMaxProgressNum(float(toInt(row().Gain) * (1 + storages)));
        // Needed when a storage array drops out of reach: of 250 held, 200 remain once the
        // capacity falls from 300 to 200. The new maximum must be set first.
        setProgressNum(std::min(ProgressNum(), MaxProgressNum()));
        // A run ends only when its time is over and no pill is left to take, so finished pills
        // wait for the player and block a new run until then. Clearing ForgingID makes fed()
        // false, so this saves once per run, not in each frame.
        if (fed() && secondsOfJob() > run().continueTime && pillsReady() < 1) record().ForgingID = 0, model().SavePlayerData();
        if (openPanel) draw(*openPanel);
    }

    void FuncOpenEvent(Object& opened) override {
        partOf<Button>(opened, "btnWaPian").onTap([this] { feed(); });
        partOf<Button>(opened, "btnGetAllDanYao").onTap([this] { collect(); });
        draw(opened);
    }

    void draw(const Object& shown) const {
        // An idle array shows the full length that a run would have. The max keeps the time at 0
        // while finished pills are still waiting.
        const int left = fed() ? std::max(0, run().continueTime - secondsOfJob()) : run().continueTime;
        // Seconds are dropped: 5400 gives 1 hour and 30 minutes, and so does 5459.
        const std::string span = to_string(left / 3600) + "小时" + to_string(left % 3600 / 60) + "分钟";
        const std::string gift = makesPills() ? "每" + to_string(run().giveitemtime) + "秒凝结一颗" + itemRow(pill()).name
                                              : "增加主角挂机时修为增加" + to_string(run().giveexp) + "/秒";
        partOf<Text>(shown, "buildDesc").set(row().FuncDesc + "\n灵气 " + to_string(toInt(ProgressNum())) + "/" + to_string(toInt(MaxProgressNum())));
        partOf<Text>(shown, "stageDesc").set(fed() ? "阵法运转中" : itemRow(kTile).name + " " + to_string(price()) + "/" + to_string(game.infiWaPian));
        partOf<Text>(shown, "txtLeftTime").set(gift + (fed() ? ",(剩余持续时间" : ",(可持续") + span + ")");
        // The share of the run that has passed: 0 while idle, 1 when the time is over.
        // continueTime must be above 0.
        partOf<Slider>(shown, "Spirit_Slider1").set(1 - float(left) / float(run().continueTime));
        // The row shows the pills that can be taken, or else the tiles that a run costs.
        partOf<GoodsRow>(shown, "products").show(pillsReady() > 0 ? cave::Goods{{pill(), pillsReady()}} : cave::Goods{{kTile, price()}});
        nodeBelow(shown, "btnWaPian").activate(!fed());
        nodeBelow(shown, "btnGetAllDanYao").activate(pillsReady() > 0);
    }

    void feed() {
        // Feeding a running array would charge again and reset the start, and with it the pills
        // not yet taken.
        if (fed()) return;
        if (game.infiWaPian < price()) return showTips("瓦片资源不足");
        game.infiWaPian -= price();
        // ForgingNum must go back to 0 with the new start; a count left from the last run would be
        // taken off the new pills.
        record().startTime = LocalTime::now(), record().ForgingNum = 0, record().ForgingID = 1;
        saveData();
        model().SavePlayerData();
    }

    void collect() {
        const int ready = pillsReady();
        if (ready < 1) return;
        // Booked before the pills are handed over. From here on pillsReady() no longer includes
        // them, which is why the number is held in ready.
        record().ForgingNum += ready;
        addItem(pill(), ready, true);
        showTips("获得了" + itemRow(pill()).name + " * " + to_string(ready));
        model().SavePlayerData();
    }
};

// The night lamp holds the wicks that the time away burns.
class nightLightFunc : public BuildingFunc {
    // The tip in insert() names this number in words, so the two must be changed together.
    static constexpr int kMostWicks = 3;
    std::string StateInfoText() const override { return finished() ? "离线时汇聚天地灵气" : ""; }

    void FuncOpenEvent(Object& opened) override {
        partOf<Text>(opened, "buildDesc").set("离开洞府的时间只算一成；灯芯燃着时，可算两成或四成。");
        showLights();
    }

    static void showWick(Object& cell, int wick, const std::string& note) {
        partOf<Image>(cell, "icon").setPicture(itemRow(wick).icon);
        partOf<Text>(cell, "name").set(itemRow(wick).name + note);
        // The rate is a fraction: 0.2 shows as 20%. It is rounded before the conversion, so that a
        // product a hair under 40 still reads 40.
        partOf<Text>(cell, "gain").set(to_string(itemRow(wick).value) + "小时 " + to_string(toInt(roundEven(cave::getLightXiaoLV(wick) * 100))) + "%");
    }

    void showLights() {
        if (!openPanel) return;
        // Counts the cells as they are filled and goes up when a cell's handler is made. The place
        // is needed beside the id, because the same wick may be in the lamp more than once.
        int place = 0;
        fillList(nodeBelow(*openPanel, "panel1"), "wickCell", model().data.listLights, [&](Object& cell, int wick) {
            showWick(cell, wick, place == 0 && model().data.leftShiShaMinutes > 0 ? " 燃烧中" : "");
            cell.need<Button>().onTap([this, wick, at = place++] {
                showConfimPanel("确定移除此灯芯吗？", [self = Ref(this), wick, at] { if (self) self->remove(at, wick); });
            });
        });
        // The wicks that can be offered, as item ids; those out of stock are left out.
        List<int> held{111038, 111039, 111040, 111041};
        std::erase_if(held, [](int wick) { return model().stock(wick) < 1; });
        fillList(nodeBelow(*openPanel, "selectLight"), "wickCell", held, [this](Object& cell, int wick) {
            showWick(cell, wick, "×" + to_string(model().stock(wick)));
            cell.need<Button>().onTap([this, wick] { insert(wick); });
        });
    }

    void insert(int wick) {
        if (model().data.listLights.count() >= kMostWicks) return showTips("暂时只能添加3个灯芯");
        // The wick is taken from the stock first, and nothing is added to the lamp if that fails.
        if (!model().take({{wick, 1}})) return;
        model().data.listLights.add(wick);
        model().SavePlayerData();
        showLights();
    }

    void remove(int place, int wick) {
        List<int>& lights = model().data.listLights;
        // The list may have changed while the question was open. The place must still exist and
        // hold the same wick, or another one would be removed.
        if (place >= lights.count() || lights[place] != wick) return;
        // Asked here and not only when the list is drawn, because a wick may have started to burn
        // since. One that burns is partly used and cannot go back to the stock whole.
        if (place == 0 && model().data.leftShiShaMinutes > 0) return showTips("此灯芯已经开始燃烧，无法移除");
        lights.removeAt(place);
        model().ResourceChange({{wick, 1}}, true);
        model().SavePlayerData();
        showLights();
    }
};

const Registered<xulingFunc> storage("xulingFunc");
const Registered<jvlingFunc> gathering("jvlingFunc");
const Registered<nightLightFunc> lamp("nightLightFunc");

}  // namespace
