/*
 * Shows the player's spirits in a list and the chosen one in detail, and opens the dialogs that
 * change it. Showing the screen runs refresh(), which fills the list anew, and the list hands a
 * selected spirit to selectQiLing(). That stores it in `spirit`, which the buttons and dialogs
 * then work on. Each dialog gets refresh() as its callback, so a change made there comes back
 * through the same path.
 */
#include "equipment/ZhuangBeiCtrl.h"
#include "equipment/spirits/SpiritPanels.h"
#include "equipment/zhuangBeiRander.h"

using namespace spirits;

namespace {

// The pet screen's second tab: the spirits, and of the chosen one its values, its power and its ring.
struct qiLing_UI : Component {
    Ref<ListView> listContent;
    Ref<Object> noSpirit, chosenSpirit;                // shown while the player owns none; while he owns some
    Ref<Object> lvUpPanel, tupoPanel, selectAttrPanel, selectEquipPanel;  // dialogs: level, breakthrough, power, ring
    Ref<Image> imgPic, imgQuality, imgBuWei;           // imgBuWei: the kind of equipment that it lives in
    Ref<Text> txtName, txtQuality, txtAttrName, txtAttrDesc, txtPleaseUPQuality, txtRing;
    Ref<BeforeAfter> lv, attr1, attr2;
    Ref<zhuangBeiRander> zbRander;
    Ref<Button> btnTuPo, btnSelectEquip;               // btnTuPo: a level or, when it is due, a breakthrough
    FIELDS(listContent, noSpirit, chosenSpirit, lvUpPanel, tupoPanel, selectAttrPanel, selectEquipPanel, imgPic, imgQuality, imgBuWei, txtName,
           txtQuality, txtAttrName, txtAttrDesc, txtPleaseUPQuality, txtRing, lv, attr1, attr2, zbRander, btnTuPo, btnSelectEquip)

    Spirit spirit;

    void made() override {
        // Decided at the tap, from the spirit's state at that moment, by the same test that labels
        // the button in showGrowth().
        btnTuPo->onTap([this] { open(breakthroughDue(*spirit) ? *tupoPanel : *lvUpPanel); });
        btnSelectEquip->onTap([this] { open(*selectEquipPanel); });
    }
    void shown() override {
        // A dialog left open would still hold the spirit it was opened for.
        for (const auto& panel : {lvUpPanel, tupoPanel, selectAttrPanel, selectEquipPanel}) panel->activate(false);
        listContent->rewind(), refresh();
    }
    // A slow sway of at most 2 to either side, not a full turn.
    void frame() override { imgPic->object().setLocalAngle(2 * float(std::sin(Time::real() * 1.6))); }

    // Every panel passed in must carry a SpiritPanel, whichever of the four dialogs it is.
    void open(Object& panel) { panel.need<SpiritPanel>().Init(spirit, [this] { refresh(); }); }

    void refresh() {
        const List<Spirit> owned = all();
        noSpirit->activate(owned.empty());
        chosenSpirit->activate(!owned.empty());
        listContent->fill<qLingRander>(owned, [](qLingRander& cell, const Spirit& one) { cell.init(*one); }, [this](const Spirit& one) { selectQiLing(one); });
    }

    void selectQiLing(const Spirit& one) {
        spirit = one;
        imgPic->setPicture(pictureOf(*spirit));
        imgQuality->setPicture(badgeOf(*spirit));
        imgBuWei->setPicture(rowOf(*spirit).picname);
        txtName->set(nameOf(*spirit));
        txtQuality->set(qualityName(*spirit));
        showGrowth();
        showRing();
        const qiLingAttr* power = SD::qiLingAttr_dic.find(spirit->selectSpecAttrId);
        txtAttrName->set(power ? power->name : "器灵能力");
        txtAttrDesc->set(power ? describe(*power, spirit->maxlv) : "首次突破之后，可择一项能力。");
        // Comes up at each selection while a choice is due, that is, from the first breakthrough
        // until a power is picked. After that the list is empty, so the refresh that follows the
        // choice doesn't open it again.
        if (!powersToChoose(*spirit).empty()) open(*selectAttrPanel);
    }

    // The cap in brackets is that of the next breakthrough, so a new spirit shows 10 and not its
    // stored 0. At the highest level of its quality the button gives way to a text: refine first,
    // or, at the best quality, that nothing is left to gain.
    void showGrowth() {
        const bool highest = spirit->lv >= getMaxLv(*spirit);
        lv->show("等级（上限" + spiritLevel(getBreakMaxLv(*spirit)) + "）", spiritLevel(spirit->lv), "");
        showSpiritValues(*spirit, *attr1, *attr2, false);
        btnTuPo->object().activate(!highest);
        btnTuPo->label = breakthroughDue(*spirit) ? "突 破" : "升 级";
        txtPleaseUPQuality->set(!highest ? "" : getRealQuality(*spirit) < Tian ? "请先升炼" : "已臻圆满");
    }

    // Three cases: no ring is found for the stored id, the ring is worn, or it is owned but not
    // worn. The tile is hidden in the first.
    void showRing() {
        const auto ring = ZhuangBeiCtrl::getZhuangBeiLv(spirit->equipOnlyId);
        zbRander->object().activate(bool(ring));
        if (ring) zbRander->init(ring);
        txtRing->set(!ring ? "与戒指共鸣后方能助战" : ring->equiped == 1 ? "<color=#1F6F62>戒指已佩戴，正随你出战</color>" : "<color=#B0342A>戴上此戒，才会随你出战</color>");
    }
};

const Registered<qiLing_UI> screen("qiLing_UI");
const Registered<qLingRander> cell("qLingRander");

}  // namespace
