/*
 * Shows a card for each net with the number held, and casts the net whose button is tapped. The
 * haul comes from castNet, which changes the data; saving and telling other views that the store
 * changed are done here, and only after a catch.
 */
#include "cave/fishing/FishingRules.h"
#include "cave/screens/CavePanel.h"
#include "config/Daily.h"
#include "config/Items.h"
#include "core/widgets/Remedies.h"

namespace {

// The two nets, each on a card.
struct UI_FallingNet : Component {
    Ref<Object> nets;
    FIELDS(nets)

    void made() override {
        fillList(*nets, "netCard", rowsOf(SD::catchPond_dic), [](Object& card, const catchPondConfig* net) {
            // A reference into the item table, not a local copy, so the text's callback below can
            // go on using it after this function has returned.
            const Item& item = itemRow(cave::kNetItems + net->id);
            partOf<Text>(card, "txtName").set(item.name);
            partOf<Image>(card, "icon").setPicture(item.icon);
            partOf<Text>(card, "desc").set(item.desc);
            partOf<Text>(card, "text_netValue").shows([&item] { return "持有 " + std::to_string(model().stock(item.id)); });
            partOf<Button>(card, "btn_net").onTap([net] { OnClickStartFallingNet(net->id); });
        });
    }

    static void OnClickStartFallingNet(int netId) {
        Reveal reveal{.title = "收网"};
        // One tile for each kind of item: three of the same fish make a single tile with the count
        // 3.
        for (const auto [item, count] : cave::castNet(model().data, netId)) reveal.tiles.add(tileOfItem(item, count));
        // lacks() has the tip also tell where there are more nets.
        if (reveal.tiles.empty()) return lacks(cave::kNetItems + netId), showTips("道具不足");
        model().SavePlayerData();
        model().storeChanged.raise();
        showReveal(std::move(reveal));
    }
};

const Registered<UI_FallingNet> entry("UI_FallingNet");

}  // namespace
