/*
 * Finds the titles that the player holds, wears one, shows their art, and fills the panel of
 * titles and the row of a title on sale. Held titles are items in game.dicCaiLiao, while the worn
 * one is just an id in game.huanjingdata. A tap in the panel stores the new id and sends
 * `freshChengHao` to the panel, which fills its cells anew and passes `showChengHao` up.
 */
#include "equipment/Titles.h"
#include "config/ItemKind.h"
#include "core/SceneHelper.h"
#include "core/widgets/Lists.h"
#include "core/widgets/WearButton.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/service/HeldForGood.h"

List<int> heldTitles() {
    List<int> titles;
    for (const auto& [item, count] : game.dicCaiLiao)
        if (const Item* row = SD::Item_Dic.find(item); row && row->type == ItemKind::Title) titles.add(item);
    return titles;
}

void wearTitle(int item) {
    game.huanjingdata.chenghaoId = item;
    saveHuanJingData();
}

// `cangkuname` is the template of its art.
void showTitle(int item, Object& holder) {
    // The holder is emptied first and whatever the id, so an item without a row or a template
    // leaves it empty.
    Helper::RemoveAllChildren(holder);
    if (const Item* row = SD::Item_Dic.find(item); row && !row->cangkuname.empty()) addCell(row->cangkuname, holder);
}

// ---- The panel ---------------------------------------------------------------------------------------------------

namespace {

struct chenghaoRander : Component {
    Ref<Object> chenghaoParent;
    Ref<Button> Btn;
    Ref<Text> desc;
    FIELDS(chenghaoParent, Btn, desc)

    void Init(int chengHaoId, Object& root) {
        const bool worn = getCurChengHaoId(game) == chengHaoId;
        showTitle(chengHaoId, *chenghaoParent);
        desc->set(itemRow(chengHaoId).desc);
        showWorn(*Btn, worn, "佩戴");
        // The handler keeps the id decided here: 0 if this title is worn, so that a second tap
        // takes it off. It stays right because each tap has the panel initialise its cells anew.
        // `root` is kept by reference and has to outlive the cell.
        Btn->onTap([title = worn ? 0 : chengHaoId, &root] {
            wearTitle(title);                          // 0 takes off the one worn
            root.send("freshChengHao");
        });
    }
};

struct chenghaoPanel : Component {
    Ref<ListView> listContent;
    FIELDS(listContent)
    static void messages(auto&& on) { on("freshChengHao", &chenghaoPanel::freshChengHao); }

    void shown() override { freshChengHao(); }

    void freshChengHao() {
        listContent->fill<chenghaoRander>(heldTitles(), [this](chenghaoRander& cell, int title) { cell.Init(title, object()); });
        object().sendUp("showChengHao");               // the equipment screen, in which it lies
    }
};

const Registered<chenghaoRander> cellEntry("chenghaoRander");
const Registered<chenghaoPanel> panelEntry("chenghaoPanel");
const Registered<chenghaoBuyRander> shopEntry("chenghaoBuyRander");

}  // namespace

// ---- In a shop ---------------------------------------------------------------------------------------------------

void chenghaoBuyRander::made() {
    showPrice(*txtPrice);
    btnBuy->onTap([this] { askToBuy(); });
}

void chenghaoBuyRander::Init(const wuyi_shop& data, Object& root, int shop_type) {
    shopType = shop_type;
    this->root = root;
    // The row's data has to be stored before fresh(), which reads the title's id from it.
    randerData = data;
    txtName->set(data.name);
    priceIcon->setPicture(itemRow(data.needitem).dropIcon);
    showTitle(data.itemid, *chenghaoParent);
    fresh();
}

void chenghaoBuyRander::fresh() {
    // The stamp shows if the title was bought here or is held for good by some other way. No value
    // from bought() counts as 0 purchases.
    showStamp(*hasBuy, *btnBuy, bought().value_or(0) > 0 || hasForGood(randerData.itemid));
}
