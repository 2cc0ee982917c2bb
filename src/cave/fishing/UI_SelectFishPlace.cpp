#include "cave/fishing/diaoYuPanel.h"
#include "config/Daily.h"
#include "config/Items.h"

using std::to_string;

namespace {

PlayerData& data() { return model().data; }
const rods* chosenRod() { return SD::robDic.find(data().yuganRodId); }
const Item* chosenBait() { return cave::isBait(data().yuerItemId) ? &itemRow(data().yuerItemId) : nullptr; }

// A row of the lists of rods, baits and nets.
void showTackle(Object& row, int item, const std::string& name, const std::string& desc, const char* action, std::function<void()> tap) {
    partOf<itemRander>(row, "tile").init(item, std::max(model().stock(item), 0));
    partOf<Text>(row, "text_name").set(name);
    partOf<Text>(row, "text_desc").set(desc);
    partOf<Button>(row, "btn_select").onTap(std::move(tap)).label = action;
}

Object& openTackle(const char* title) {
    Object& panel = openCavePanel("UI_SelectRod_Bait");
    panel.need<Window>().title = title;
    return panel;
}

void ShowAllRod() {
    Object& panel = openTackle("选择鱼竿");
    partOf<ListView>(panel, "list").fill(rowsOf(SD::robDic), [&panel](Object& row, const rods* rod) {
        const bool held = cave::holdsRod(data(), *rod);
        const std::string numbers = "\n收线 " + to_string(rod->pullSpeed) + "　耐久 " + to_string(rod->endurance) + "　恢复 " + to_string(rod->enduranceSpeed);
        showTackle(row, rod->itemid, rod->name, (held ? rod->desc : "完成垂钓任务可得。") + numbers, held ? "选择" : "未拥有", [&panel, rod] {
            data().yuganRodId = rod->id;
            model().SavePlayerData();
            closeCavePanel(panel);
        });
        partOf<Button>(row, "btn_select").pressable = held;
        nodeBelow(row, "txtNum").activate(false);
    });
}

void ShowAllBait() {
    Object& panel = openTackle("选择鱼饵");
    List<needCaiLiao> baits = model().store();
    std::erase_if(baits, [](const needCaiLiao& held) { return held.Count < 1 || !cave::isBait(held.ItemId); });
    partOf<ListView>(panel, "list").fill(baits, [&panel](Object& row, const needCaiLiao& held) {
        showTackle(row, held.ItemId, itemRow(held.ItemId).name, itemRow(held.ItemId).desc, "选择", [&panel, bait = held.ItemId] {
            data().yuerItemId = bait;
            model().SavePlayerData();
            closeCavePanel(panel);
        });
    });
}

void OnClickStartFallingNet(int net) {
    Reveal reveal{.title = "收网"};
    for (const auto [item, count] : cave::castNet(data(), net)) reveal.tiles.add(tileOfItem(item, count));
    if (reveal.tiles.empty()) return showTips("道具不足");
    model().SavePlayerData();
    model().storeChanged.raise();
    showReveal(std::move(reveal));
}

void OnClickFallingNet() {
    ListView& list = partOf<ListView>(openTackle("撒网"), "list");
    const auto listNets = [&list] {
        list.fill(rowsOf(SD::catchPond_dic), [](Object& row, const catchPondConfig* net) {
            const Item& item = itemRow(cave::kNetItems + net->id);
            showTackle(row, item.id, item.name, item.desc + "\n一网可得" + to_string(net->totalNum) + "条鱼", "撒网", [net] { OnClickStartFallingNet(net->id); });
        });
    };
    model().storeChanged.listen(list, "nets", listNets);
    listNets();
}

// The bank: place, rod and bait are chosen here between the casts.
struct UI_SelectFishPlace : Component {
    Ref<Object> setup, places;
    Ref<Image> backdrop, img_timing, img_selectRod, img_selectBait;
    Ref<Text> text_selectRod, text_selectBait;
    Ref<Button> btn_fishGuide, btn_quests, btn_fallingNet, btn_selectRod, btn_selectBait, btn_startFish;
    Ref<diaoYuPanel> fishPanel;
    FIELDS(setup, places, backdrop, img_timing, img_selectRod, img_selectBait, text_selectRod, text_selectBait, btn_fishGuide, btn_quests,
           btn_fallingNet, btn_selectRod, btn_selectBait, btn_startFish, fishPanel)

    void made() override {
        constexpr int kHomePond = 4;
        static constexpr const char* kEmptySlot = "img_ui_dongfu_diaoyu_item_1";
        if (!SD::fishPoolDic.has(data().diaoyuPlaceId)) data().diaoyuPlaceId = kHomePond;
        const auto timing = [] { return model().isNight() ? "2" : "1"; };
        backdrop->shows([timing] { return "img_ui_dongfu_diaoyu_bg_" + to_string(data().diaoyuPlaceId) + "_" + timing(); });
        img_timing->shows([timing] { return std::string("img_ui_dongfu_diaoyu_shiduan_") + timing(); });
        img_selectRod->shows([] { return chosenRod() ? itemRow(chosenRod()->itemid).dropIcon : kEmptySlot; });
        text_selectRod->shows([] { return chosenRod() ? chosenRod()->name : "选择鱼竿"; });
        img_selectBait->shows([] { return chosenBait() ? chosenBait()->dropIcon : kEmptySlot; });
        text_selectBait->shows([] { return chosenBait() ? chosenBait()->name + " " + to_string(model().stock(data().yuerItemId)) : "选择鱼饵"; });
        btn_selectRod->onTap(ShowAllRod);
        btn_selectBait->onTap(ShowAllBait);
        btn_fallingNet->onTap(OnClickFallingNet);
        btn_fishGuide->onTap([] { openCavePanel("UI_FishingGuide"); });
        btn_quests->onTap([] { openCavePanel("UI_FishingGuideQuestReward"); });
        partOf<Control>(btn_quests->object(), "mark").visibleIf([] {
            return std::ranges::any_of(rowsOf(SD::fishQuestDic), [](const fishQuest* quest) { return cave::canClaim(data(), *quest); });
        });
        btn_startFish->pressableIf([] { return chosenRod() && chosenBait() && model().stock(data().yuerItemId) > 0; }).onTap([this] {
            setup->activate(false);
            fishPanel->WaitTimeToFish([this] { setup->activate(true); });
        });
        fillList<Button>(*places, "UI_SelectPlaceItem", rowsOf(SD::fishPoolDic), showPlace);
    }

    void frame() override { object().need<Window>().title = (model().isNight() ? "黑夜 " : "白天 ") + SD::fishPoolDic.at(data().diaoyuPlaceId).name; }

    static void showPlace(Button& cell, const fishPool* place) {
        partOf<Image>(cell.object(), "picture").setPicture("img_ui_dongfu_diaoyu_didian_pic_" + to_string(place->id));
        partOf<Text>(cell.object(), "name").set(place->name);
        partOf<Image>(cell.object(), "select").visibleIf([place] { return data().diaoyuPlaceId == place->id; });
        const int needed = cave::catchesToUnlock(place->id);
        const auto lacking = [needed] { return needed - cave::GetAllFishNum(data()); };
        partOf<Image>(cell.object(), "go_lock").visibleIf([lacking] { return lacking() > 0; });
        cell.onTap([=] {
            if (lacking() > 0) return showTips("累计钓鱼次数" + to_string(needed) + "次即可解锁，还差" + to_string(lacking()) + "次解锁");
            data().diaoyuPlaceId = place->id;
            model().SavePlayerData();
        });
    }
};

const Registered<UI_SelectFishPlace> entry("UI_SelectFishPlace");

}  // namespace
