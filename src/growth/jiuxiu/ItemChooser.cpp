/*
 * Fills the dialog with a cell for each item and passes a tap on a held one to the caller's
 * function; a tap on a missing one leaves the dialog open.
 */
#include "growth/jiuxiu/ItemChooser.h"
#include "config/Items.h"
#include "core/widgets/Remedies.h"
#include "core/widgets/ScreenKit.h"

void ItemChooser::choose(List<int> items, std::function<void(int item)> chosen) {
    object().activate(true);
    list->fill(std::move(items), [this, chosen](Object& cell, int item) {
        const int held = narrow<int>(Wallet::owned(item));
        itemRander& tile = partOf<itemRander>(cell, "btn_icon");
        tile.init(item, held);
        tile.txtNum->set(held > 0 ? std::to_string(held) : "");
        if (held < 1) tile.imgIcon->tint = {0.2f, 0.2f, 0.2f, 1}, tile.quality = 0;
        partOf<Text>(cell, "txtName").set(itemRow(item).name);
        tile.onTap([this, chosen, item, held] {
            if (held < 1) return lacks(item), showTips("缺少该道具");
            // Closes before `chosen` runs, so that function may open the dialog again.
            object().activate(false);
            chosen(item);
        });
    });
}

static const Registered<ItemChooser> entry("ItemChooser");
