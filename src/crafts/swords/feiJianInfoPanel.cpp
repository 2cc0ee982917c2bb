/*
 * Shows one sword with its five parts and its destiny attributes, and carries out what the player
 * decides about it. The message "show" brings the sword and the screen it came from, and fresh
 * then draws everything from the sword itself. Wearing it, or the "fresh" sent by the improvement
 * screen, leads to changed, which redraws and tells the first screen to do the same. Destroying it
 * instead closes both screens.
 */
#include "core/widgets/WearButton.h"
#include "crafts/Filled.h"
#include "crafts/swords/SwordViews.h"
#include "equipment/zhuangBeiPanel.h"
#include "state/GameRuning.h"

using namespace swords;

namespace {

// One sword with all that it gives: to be worn, improved or destroyed.
struct feiJianInfoPanel : Component {
    Ref<Image> centrepiece;
    Ref<Rays> rays;
    Ref<Text> txtName, txtSwordLv;
    Ref<Object> parts;
    Ref<SwordLine> txtTianMingAttr1, txtTianMingAttr2;
    Ref<Button> btnEquip, btnStrength, btnXiaoHui;
    FIELDS(centrepiece, rays, txtName, txtSwordLv, parts, txtTianMingAttr1, txtTianMingAttr2, btnEquip, btnStrength, btnXiaoHui)
    Sword feijian;
    // The screen that sent the sword. It may be empty, so it is tested before each message or
    // closing.
    Ref<Object> root;

    static void messages(auto&& on) {
        on("show", &feiJianInfoPanel::show);
        on("fresh", &feiJianInfoPanel::changed);
    }

    void made() override {
        btnEquip->onTap([this] { toggleWorn(feijian), changed(); });
        // This panel passes itself as the receiver of "fresh", so that levels and attributes are
        // redrawn once the improvement screen closes.
        btnStrength->onTap([this] { improveSword(feijian, object()); });
        btnXiaoHui->onTap([this] {
            // Nothing is destroyed yet: destroySword runs only if the player agrees in the dialog.
            // The refund is worked out now, while the sword still has its parts.
            askWithRefund("销毁 " + BenMingCtrl::getFeiJianName(*feijian), refundOfSword(feijian), [this] { destroySword(); });
        });
    }

    void show(SwordOnScreen shown) {
        feijian = shown.sword;
        root = shown.root;
        fresh();
    }

    void changed() {
        if (!running()) return;                        // "fresh" also comes when both screens close together
        fresh();
        if (root) root->send("showAllZhuangBei");
    }

    void fresh() {
        txtName->set(BenMingCtrl::getFeiJianName(*feijian));
        txtSwordLv->set(filled("等级 {}", BenMingCtrl::getLv(*feijian)));
        centrepiece->setPicture(pictureOf(feijian));
        rays->quality = BenMingCtrl::getQuality(*feijian);
        // The numbers are the places of the parts, and a sword is expected to have a fragment in
        // each.
        fillList(*parts, "swordPartRow", List<int>{1, 2, 3, 4, 5}, [this](Object& row, int place) {
            const Fragment part = feijian->dicSuiPian.at(place);
            partOf<benMingSuiPianRander>(row, "tile").Init(part);
            partOf<Text>(row, "txtMain").set(mainLine(part).words);
            // Only the first of the two smelted lines has a placeholder, so a part without
            // attributes says once, not twice, that it hasn't been smelted.
            partOf<SwordLine>(row, "first").show(smeltedLines(part)[0], "尚未熔炼");
            partOf<SwordLine>(row, "second").show(smeltedLines(part)[1]);
        });
        const List<Line> destiny = destinyLines(feijian->dicSuiPian.at(kDestinyPlace));
        txtTianMingAttr1->show(destiny[0], "无");
        txtTianMingAttr2->show(destiny[1]);
        showWorn(*btnEquip, game.benMingData.equipOnlyid == feijian->onlyid);
        nodeBelow(btnEquip->object(), "helps").activate(BenMingCtrl::nextToWear() == feijian);
    }

    void destroySword() {
        // When the sword is gone already, destroy returns false and the tip is left out, but the
        // screens still close, as they would show a sword that no longer exists.
        if (swords::destroy(feijian)) showTips("本命法宝销毁成功");
        object().activate(false);
        if (root) root->activate(false);               // the equipment screen closes, too
    }
};
const Registered<feiJianInfoPanel> entry("feiJianInfoPanel");

}  // namespace
