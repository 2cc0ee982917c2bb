/*
 * Shows one owned weapon and raises it when the button is tapped. openUpgrade opens the screen and
 * hands init the weapon's id; init fetches the shared record, and refresh draws the panel from it.
 * A tap runs upgrade, which raises the record and then draws it anew. Whether the record now needs
 * tempering decides the gains listed, the price and the button's label. init has to run before a
 * tap, since refresh and upgrade use copy without a test.
 */
#include "battle/hero/shenBinCtrl.h"
#include "config/Items.h"
#include "config/Skills.h"
#include "state/GameRuning.h"
#include "weapons/WeaponView.h"

using namespace weapons;
using std::to_string;

namespace {

// Raises one weapon: by a level for spirit stones, or after every fifth level by a star for its own fragments.
class shenBinUpgradePanel : public Component {
public:
    Ref<Button> btnDo;
    Ref<ItemTile> tile;
    Ref<Image> shenBinIcon, needIcon;
    Ref<Text> txtName, txtLv, shenBinStar, txtNeed, txtManJiTips;
    Ref<Object> listContent, need, vx;                 // what it gains; the price; the light of a success
    FIELDS(btnDo, tile, shenBinIcon, needIcon, txtName, txtLv, shenBinStar, txtNeed, txtManJiTips, listContent, need, vx)

    void made() override {
        btnDo->onTap([this] { upgrade(); });
        // The condition is kept and asked later, perhaps before init has set copy, hence the null
        // test.
        partOf<RedDot>(btnDo->object(), "helps").visibleIf([this] { return copy && copy->index > 0 && canRaise(*copy); });
    }
    void hidden() override {
        if (root) root->send("refreshFromUpgrade");
    }

    void init(int onlyid, Object& opener) {
        copy = shenBinCtrl::getShenBin(onlyid);
        root = opener;
        refresh();
    }

private:
    // A star gives no more than room for the next levels.
    static WeaponValue topLevelOf(int stars) {
        // With five levels to a star, two stars read 10 now and 15 next.
        return {"等级上限", to_string(stars * kLevelsPerStar) + "级", to_string((stars + 1) * kLevelsPerStar) + "级"};
    }

    static List<WeaponValue> gainsOf(const shenbing_skillInfo& row, int lv) {
        List<WeaponValue> lines = effectsOf(row, lv);
        if (const auto blow = blowOf(row, lv)) lines.add(*blow);
        return lines;
    }

    void refresh() {
        const shenbing_skillInfo& row = rowOf(copy->itemid);
        const bool isStar = needsTempering(*copy), atTop = copy->lv >= kTopLevel;
        vx->activate(false);                           // as `pressable` below: closing the panel ends upgrade() in its wait
        tile->quality = row.colorlevel;
        shenBinIcon->setPicture(row.icon_info);
        txtName->set(itemRow(copy->itemid).name);
        txtLv->set(to_string(copy->lv) + "级");
        shenBinStar->set(starsOf(copy->start));
        // At the top level no further star can be promised, so the plain gains are listed even if
        // tempering is reported.
        fillList<BeforeAfter>(*listContent, "beforeAfter", isStar && !atTop ? List<WeaponValue>{topLevelOf(copy->start)} : gainsOf(row, copy->lv),
                              [](BeforeAfter& cell, const WeaponValue& line) { cell.show(line.name, line.now, line.next); });

        // A star is paid in fragments counted on this weapon's own entry, a level in the common
        // stones.
        const int owned = isStar ? game.dicShenBin[copy->itemid].orginnum : game.lingshi, cost = nextCost(*copy);
        needIcon->setPicture(isStar ? row.icon_info : "img_item_icon_2");  // spirit stones
        txtNeed->set((owned < cost ? "<color=#C8362E>" + to_string(owned) + "</color>" : to_string(owned)) + "/" + to_string(cost));
        btnDo->label = isStar ? "淬炼" : "升级";
        btnDo->pressable = true;
        btnDo->object().activate(!atTop);
        need->activate(!atTop);
        txtManJiTips->object().activate(atTop);
        if (atTop) showTips("已经满星满级");
    }

    Task upgrade() {
        // Read before raise, which may change what comes next: the label that shakes must belong
        // to the step just taken.
        const bool isStar = needsTempering(*copy);
        if (const std::string refusal = raise(*copy); !refusal.empty()) {
            showTips(refusal);
            co_return;
        }
        // Has to precede the effect, because refresh puts out the light and makes the button
        // pressable again.
        refresh();
        for (Object* shaken : {&shenBinIcon->object(), &(isStar ? shenBinStar : txtLv)->object()}) {
            // A shake still under way may have left another scale, and the new one should start
            // from 1.
            shaken->setLocalScale(1);
            shakeScale(*shaken, 1, shaken == &shenBinIcon->object() ? 0.3f : 0.2f);
        }
        btnDo->pressable = false;
        vx->activate(true);
        co_await seconds(0.5f);
        vx->activate(false);
        btnDo->pressable = true;
    }

    Shared<shengbinLV> copy;
    Ref<Object> root;
};
const Registered<shenBinUpgradePanel> entry("shenBinUpgradePanel");

}  // namespace

void openUpgrade(const shengbinLV& copy, Component& root) {
    if (Object* panel = openScreen("shenBinUpgradePanel")) panel->need<shenBinUpgradePanel>().init(copy.onlyid, root.object());
}
