/*
 * Lets the player pick one rod or one bait and hands the id to the caller. ShowRod and ShowBait
 * fill the list and then call offer, which marks the present choice and sets the button. Marking a
 * row runs the matching Update function, which fills the details and stores the id in
 * currentItemId for the button to pass on.
 */
#include "cave/fishing/UI_SelectRod_Bait.h"
#include "cave/fishing/FishingRules.h"
#include "cave/screens/CavePanel.h"
#include "config/Items.h"
#include "core/widgets/UI_CommonItem.h"

using std::to_string;

static const Registered<UI_SelectRod_Bait> entry("UI_SelectRod_Bait");

// The cells get no action of their own, {}: the list hears the taps.
void UI_SelectRod_Bait::ShowRod(int marked, Choose selectAc) {
    // All rods are listed, held or not, so that the player can read where to get the others.
    const List<int> ids = SD::robDic.keys();
    list->fill<UI_CommonItem>(ids, [](UI_CommonItem& cell, int rod) { cell.InitRod(rod, SD::robDic.at(rod).itemid, {}); },
                              [this](int rod) { UpdateRodDetailInfo(rod); });
    offer("选择鱼竿", ids, marked, std::move(selectAc));
}

void UI_SelectRod_Bait::ShowBait(int marked, Choose selectAc) {
    const List<int> ids = cave::baitsIn(model().data);
    list->fill<UI_CommonItem>(ids, [](UI_CommonItem& cell, int bait) { cell.InitBait(bait, model().stock(bait), {}); },
                              [this](int bait) { UpdateBaitDetailInfo(bait); });
    numbers->activate(false);
    offer("选择鱼饵", ids, marked, std::move(selectAc));
}

void UI_SelectRod_Bait::offer(const char* title, const List<int>& ids, int marked, Choose selectAc) {
    object().need<Window>().title = title;
    panel_detail->activate(!ids.empty());
    nodeBelow(object(), "none").activate(ids.empty());
    // The list wants a position, not an id: with ids 1, 2 and 5 a marked 5 is position 2. An id
    // that is not listed, such as a bait used up, is not looked for.
    if (ids.contains(marked)) list->choose(int(std::ranges::find(ids, marked) - ids.begin()));
    // The choice is passed on before the panel closes. The button keeps its own copy of selectAc.
    btn_select->onTap([this, selectAc] { selectAc(currentItemId), closeCavePanel(object()); });
}

void UI_SelectRod_Bait::UpdateRodDetailInfo(int rodsId) {
    const rods& rod = SD::robDic.at(currentItemId = rodsId);
    const Item& item = itemRow(rod.itemid);
    // A rod that is not held can be looked at but not chosen; the heading then tells its source.
    btn_select->pressable = cave::holdsRod(model().data, rod);
    head->show(item.icon, item.colorlevel, rod.name, btn_select->pressable ? "已拥有" : "未拥有　来源：" + item.desc2);
    text_desc->set(rod.desc);
    go_pull->show("收线", to_string(rod.pullSpeed), "");
    go_durability->show("耐久", to_string(rod.endurance), "");
    go_recover->show("恢复", to_string(rod.enduranceSpeed), "");
}

void UI_SelectRod_Bait::UpdateBaitDetailInfo(int baitId) {
    const Item& item = itemRow(currentItemId = baitId);
    head->show(item.icon, item.colorlevel, item.name, "库存" + to_string(model().stock(baitId)));
    text_desc->set(item.desc + "\n钓起一条鱼用去一份；鱼跑了，也有一半的机会丢饵。");
}
