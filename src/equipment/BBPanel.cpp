/*
 * Lists the materials that the player holds and shows the details of the one chosen. Each time the
 * panel is shown, the list is filled anew from game.dicCaiLiao; choosing a cell then fills the
 * head, the description and the sources.
 */
#include "config/Items.h"
#include "core/widgets/ItemTips.h"
#include "core/widgets/Remedies.h"
#include "core/widgets/ScreenKit.h"
#include "engine/draw/art/Palette.h"
#include "state/GameRuning.h"

namespace {

// The player's bag. It only shows.
struct BBPanel : Component {
    Ref<ListView> list;
    Ref<Image> detail;
    Ref<DetailHead> head;
    Ref<Text> txtDesc, txtFrom;
    FIELDS(list, detail, head, txtDesc, txtFrom)

    void made() override {
        detail->visibleIf([this] { return list->chosen() >= 0; });
    }
    void shown() override { fresh(); }

    // Ids without a row in Item_Dic are skipped, as are rows whose dontShowInQianKunDai is 1.
    // Sorting by id keeps the cells' order independent of that of the dictionary.
    static List<int> materials() {
        List<int> items;
        for (const auto& [item, count] : game.dicCaiLiao)
            if (const Item* row = SD::Item_Dic.find(item); row && row->dontShowInQianKunDai != 1) items.add(item);
        std::ranges::sort(items);
        return items;
    }

    void fresh() {
        list->fill(materials(), [](Object& cell, int item) {
            partOf<itemRander>(cell, "tile").init(item, game.dicCaiLiao.get(item, 0));
            partOf<Text>(cell, "txtName").set(itemRow(item).name);
        }, [this](int item) {
            const Item& row = itemRow(item);
            head->showItem(item);
            txtDesc->set(wordsOf(row, art::kJade7));
            const std::string sources = sourcesOf(row);
            txtFrom->set(sources.empty() ? "" : "来源：" + text::replaced(sources, ",", "、"));
        });
    }
};

const Registered<BBPanel> entry("BBPanel");

}  // namespace
