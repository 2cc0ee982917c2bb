/*
 * Shows the owned spirits and lets the chosen one be raised, given a power and joined to a ring.
 * Choosing a cell runs selectQiLing, which keeps the spirit and fills in the rest from it; the
 * buttons then act on that same spirit. Most changes end in refresh, which closes the two panels
 * of choices and fills the list anew. A breakthrough goes round by a story first, and refreshes
 * when the story is over.
 */
#include "engine/base/Text.h"
#include "equipment/ZhuangBeiCtrl.h"
#include "equipment/zhuangBeiRander.h"
#include "growth/spirits/qLingRander.h"
#include "state/GameRuning.h"

using namespace spirits;

namespace {

std::string level(int lv) { return std::to_string(lv) + "级"; }
// Rounds to two decimals by way of hundredths: 1.236 becomes 124 hundredths and then 1.24.
std::string rounded(float value) { return text::plain(std::round(double(value) * 100) / 100); }

// The pet screen's second tab: the spirits, the next step of the chosen one, its power and its ring.
struct qiLing_UI : Component {
    Ref<ListView> listContent, listPowers, listRings;
    Ref<Object> noSpirit, chosenSpirit, selectAttrPanel, selectEquipPanel;
    Ref<Image> imgPic;
    Ref<Text> txtName, txtAttrName, txtAttrDesc, txtPleaseUPQuality, txtRing;
    Ref<BeforeAfter> lv, attr1, attr2;
    Ref<zhuangBeiRander> zbRander;
    Ref<CostButton> btnTuPo;
    Ref<Button> btnSelectEquip, btnStudy, btnResonate;
    FIELDS(listContent, listPowers, listRings, noSpirit, chosenSpirit, selectAttrPanel, selectEquipPanel, imgPic, txtName, txtAttrName, txtAttrDesc,
           txtPleaseUPQuality, txtRing, lv, attr1, attr2, zbRander, btnTuPo, btnSelectEquip, btnStudy, btnResonate)
    static void messages(auto&& on) { on("showEquipTipsOnEquipPanel", &qiLing_UI::showEquipTipsOnEquipPanel); }

    // Null until a spirit is chosen. The methods below that read it count on selectQiLing having
    // run.
    Spirit spirit;
    // Ids of the power and the ring tapped last; 0 means none, and both are cleared when their
    // choices are offered anew.
    int pickedPower = 0, pickedRing = 0;

    void made() override {
        // The price may be asked before a spirit is chosen, so a null spirit gives an empty cost.
        btnTuPo->costs([this] { return spirit ? getNeedCost(*spirit) : Cost{}; }).onTap([this] { grow(); });
        btnSelectEquip->onTap([this] { offerRings(); });
        btnStudy->onTap([this] {
            // pickedPower may still be 0 here. A false answer brings the tip and leaves the panel
            // open for another tap; the ring below works the same way.
            if (!choosePower(*spirit, pickedPower)) return showTips("请先选择器灵能力");
            refresh();
        });
        btnResonate->onTap([this] {
            if (!resonate(*spirit, pickedRing)) return showTips("请选择一个戒指与器灵共鸣");
            refresh();
        });
    }
    void shown() override { listContent->rewind(), refresh(); }
    // Sways the picture by up to 2 either way, about once in four seconds, since a sine at 1.6 a
    // second needs 2π / 1.6 for a full turn.
    void frame() override { imgPic->object().setLocalAngle(2 * float(std::sin(Time::real() * 1.6))); }

    void refresh() {
        const List<Spirit> owned = all();
        noSpirit->activate(owned.empty());
        chosenSpirit->activate(!owned.empty());
        // Both panels are closed before the list is filled, because choosing a spirit may open the
        // powers again through offerPowers. Closed afterwards, that offer would vanish.
        selectAttrPanel->activate(false);
        selectEquipPanel->activate(false);
        listContent->fill<qLingRander>(owned, [](qLingRander& cell, const Spirit& one) { cell.init(*one); }, [this](const Spirit& one) { selectQiLing(one); });
    }

    void selectQiLing(const Spirit& one) {
        spirit = one;
        imgPic->setPicture(pictureOf(*spirit));
        txtName->set(rowOf(*spirit).name + " · " + qualityName(*spirit));
        showNextStep();
        showPower();
        // Null when no ring is found for the spirit; the ring's cell is then hidden, and init
        // isn't called for it.
        const auto ring = ZhuangBeiCtrl::getZhuangBeiLv(spirit->equipOnlyId);
        zbRander->object().activate(bool(ring));
        if (ring) zbRander->init(ring);
        txtRing->set(ring ? "佩戴此戒，器灵便随你出战" : "与戒指共鸣后方能助战");
        offerPowers();
    }

    void showNextStep() {
        const qiLing& row = rowOf(*spirit);
        // Three cases: at the highest level nothing follows, at a due breakthrough the cap rises
        // and not the level, otherwise the next level is shown. An empty text stands for a missing
        // next value.
        const bool highest = spirit->lv >= getMaxLv(*spirit), due = breakthroughDue(*spirit), rises = !highest && !due;
        // A breakthrough due at level 10 shows the cap going from 10 to 20. The step of 10 is
        // written here and in showPower, and has to agree with what breakThrough does.
        if (due) lv->show("等级上限", level(spirit->lv), level(spirit->lv + 10));
        else lv->show("等级", level(spirit->lv), rises ? level(spirit->lv + 1) : "");
        const auto showValue = [&](BeforeAfter& line, const char* name, int index) {
            line.show(name, rounded(row.value(index, spirit->lv)), rises ? rounded(row.value(index, spirit->lv + 1)) : "");
        };
        // The first value is health for basetype 2 and attack for the others. Basetype 3 has
        // health as its second value, so the second line is filled in any case but shown for that
        // type alone.
        showValue(*attr1, row.basetype == 2 ? "气血" : "攻击", 0);
        showValue(*attr2, "气血", 1);
        attr2->object().activate(row.basetype == 3);
        btnTuPo->object().activate(!highest);
        btnTuPo->label = due ? "突破" : "升级";
        // At the highest level the words tell why it stops: a quality below Tian can still be
        // refined, from Tian on the spirit is complete.
        txtPleaseUPQuality->set(!highest ? "" : getRealQuality(*spirit) < Tian ? "请先升炼" : "已臻圆满");
    }

    void showPower() {
        // Null while no power is chosen; the title and a hint then take its place.
        const qiLingAttr* power = SD::qiLingAttr_dic.find(spirit->selectSpecAttrId);
        txtAttrName->set(power ? power->name : "器灵能力");
        // A power is described by the level cap and not by the level, so it changes with a
        // breakthrough, not with an ordinary level. That is why the preview below adds 10 to
        // maxlv.
        std::string words = power ? describe(*power, spirit->maxlv) : "首次突破之后，可择一项能力。";
        if (power && breakthroughDue(*spirit)) words += "\n突破后：" + describe(*power, spirit->maxlv + 10);
        txtAttrDesc->set(words);
    }

    // The button's one handler chooses between a level and a breakthrough by the same test that
    // sets its label. If the step fails, nothing is redrawn here.
    void grow() {
        if (!breakthroughDue(*spirit)) {
            if (levelUp(*spirit)) showTips("器灵升级成功"), refresh();
        } else if (breakThrough(*spirit)) {
            showTips("器灵突破成功");
            // Shows the raised cap at once, as the full refresh waits for the end of the story.
            // Refreshing now could open the choice of powers over it.
            showNextStep();
            game.curStroyQiLing = spirit;
            // The screen may be gone when the story ends, so the reference is tested before use.
            showNpcEvent({}, getTuPoStory(*spirit), &object(), [self = Ref<qiLing_UI>(*this)] { if (self) self->refresh(); });
        }
    }

    void offerPowers() {
        const List<const qiLingAttr*> powers = powersToChoose(*spirit);
        if (powers.empty()) return;
        // Forgets an earlier tap, which may have been on a power that this spirit can't choose.
        pickedPower = 0;
        selectAttrPanel->activate(true);
        listPowers->fill<Button>(powers, [this](Button& cell, const qiLingAttr* power) {
            partOf<Text>(cell.object(), "name").set(power->name);
            partOf<Text>(cell.object(), "desc").set(describe(*power, spirit->maxlv));
            // Follows pickedPower when asked, so the mark moves without the list being filled
            // again.
            partOf<Image>(cell.object(), "select").visibleIf([this, power] { return pickedPower == power->id; });
            cell.onTap([this, power] { pickedPower = power->id; });
        });
    }

    void offerRings() {
        pickedRing = 0;
        selectEquipPanel->activate(true);
        listRings->fill<zhuangBeiRander>(freeRings(), [this](zhuangBeiRander& cell, const Shared<zhuangbeiLV>& ring) {
            cell.init(ring, &object());
            partOf<Image>(cell.object(), "picked").visibleIf([this, ring] { return pickedRing == ring->onlyid; });
        });
    }
    // Despite its name it shows no tips: it notes the ring of the message, and the mark in
    // offerRings and btnStudy's neighbour btnResonate read it from there.
    void showEquipTipsOnEquipPanel(Shared<zhuangbeiLV> ring) { pickedRing = ring->onlyid; }
};

const Registered<qiLing_UI> screen("qiLing_UI");
const Registered<qLingRander> cell("qLingRander");

}  // namespace
