#include "equipment/spirits/SpiritPanels.h"
#include "core/pure/Texts.h"
#include "equipment/zhuangBeiRander.h"
#include "state/GameRuning.h"

using namespace spirits;

void SpiritPanel::Init(const Spirit& one, std::function<void()> tell) {
    spirit = one, changed = std::move(tell);
    object().activate(true);
    fill();
}

std::string spiritLevel(int lv) { return std::to_string(lv) + "级"; }

// basetype: 1 attack, 2 hit points, 3 both. Only a spirit with both shows attr2.
void showSpiritValues(const QILingData& spirit, BeforeAfter& attr1, BeforeAfter& attr2, bool rises) {
    const qiLing& row = rowOf(spirit);
    const auto getQiLingAttrValue = [&](int index, int lv) { return Helper::figure(row.value(index, lv)); };
    attr1.show(row.basetype == 2 ? "气血" : "攻击", getQiLingAttrValue(0, spirit.lv), rises ? getQiLingAttrValue(0, spirit.lv + 1) : "");
    attr2.show("气血", getQiLingAttrValue(1, spirit.lv), rises ? getQiLingAttrValue(1, spirit.lv + 1) : "");
    attr2.object().activate(row.basetype == 3);
}

namespace {

// What a level and a breakthrough share: the spirit's head, the step and its price.
struct SpiritStep : SpiritPanel {
    Ref<qLingRander> imgQiLing;
    Ref<Text> qiLinName;
    Ref<BeforeAfter> lv;
    Ref<Price> listNeedRander;
    FIELDS(imgQiLing, qiLinName, lv, listNeedRander)

    void showStep(const char* name, int levels) {      // levels: how many the step brings
        imgQiLing->init(*spirit);
        qiLinName->set(nameOf(*spirit));
        lv->show(name, spiritLevel(spirit->lv), spiritLevel(spirit->lv + levels));
        listNeedRander->shows([this] { return getNeedCost(*spirit); });
    }
};

// One level at a tap; it stays open until a breakthrough is due.
struct qiLingUpLv : SpiritStep {
    Ref<BeforeAfter> attr1, attr2;
    Ref<Button> btnUpLv;
    FIELDS_AFTER(SpiritStep, attr1, attr2, btnUpLv)

    void made() override {
        btnUpLv->onTap([this] {
            if (!levelUp(*spirit)) return;
            showSuccess("器灵升级成功");
            spirit->lv < getBreakMaxLv(*spirit) ? (fill(), changed()) : done();
        });
    }
    void fill() override { showStep("等级", 1), showSpiritValues(*spirit, *attr1, *attr2, true); }
};

// A breakthrough: ten more levels, a stronger power, and a few words from the spirit.
struct qiLingTuPo : SpiritStep {
    Ref<Text> specAttr;
    Ref<Button> btnTuPo;
    FIELDS_AFTER(SpiritStep, specAttr, btnTuPo)

    void made() override {
        btnTuPo->onTap([this] {
            if (!breakThrough(*spirit)) return;
            showSuccess("器灵突破成功");
            object().activate(false);
            game.curStroyQiLing = spirit;              // keeps the steps that the table marks (saveToQL): so far none of these
            showNpcEvent({}, getTuPoStory(*spirit), object().parent(), [self = Ref(this)] { if (self) self->changed(); });
        });
    }
    void fill() override {
        showStep("等级上限", kLevelsABreakthrough);
        const qiLingAttr* power = SD::qiLingAttr_dic.find(spirit->selectSpecAttrId);
        specAttr->set(!power ? "突破之后，可为器灵择一项能力。"
                             : "当前：" + describe(*power, spirit->maxlv) + "\n突破后：" + describe(*power, spirit->maxlv + kLevelsABreakthrough));
    }
};

// The choice of its special power, once and for good.
struct qiLingSelectAttr : SpiritPanel {
    Ref<ListView> listContent;
    Ref<Button> btnStudy;
    FIELDS(listContent, btnStudy)
    int picked = 0;                                    // id of a power; 0: none yet

    void made() override {
        btnStudy->onTap([this] { choosePower(*spirit, picked) ? done() : showTips("请先选择器灵能力"); });
    }
    void fill() override {
        picked = 0;
        listContent->fill<Button>(powersToChoose(*spirit), [this](Button& cell, const qiLingAttr* power) {
            partOf<Text>(cell.object(), "name").set(power->name);
            partOf<Text>(cell.object(), "desc").set(describe(*power, spirit->maxlv) + asItStands(*power));
            partOf<Image>(cell.object(), "select").visibleIf([this, power] { return picked == power->id; });
            cell.onTap([this, power] { picked = power->id; });
        });
    }
};

// The choice of the ring that it resonates with.
struct QiLingSelectEquip : SpiritPanel {
    Ref<ListView> listContent;
    Ref<qLingRander> qlDataRander;
    Ref<zhuangBeiRander> zbrander;
    Ref<Button> btnStudy;
    FIELDS(listContent, qlDataRander, zbrander, btnStudy)
    static void messages(auto&& on) { on("showEquipTipsOnEquipPanel", &QiLingSelectEquip::showEquipTipsOnEquipPanel); }
    int picked = 0;                                    // onlyid of a ring; 0: none yet

    void made() override {
        btnStudy->onTap([this] { resonate(*spirit, picked) ? done() : showTips("请选择一个戒指与器灵共鸣"); });
    }
    void fill() override {
        picked = 0;
        qlDataRander->init(*spirit);
        zbrander->object().activate(false);
        listContent->fill<zhuangBeiRander>(freeRings(), [this](zhuangBeiRander& cell, const Shared<zhuangbeiLV>& ring) {
            cell.init(ring, &object());
            partOf<Image>(cell.object(), "picked").visibleIf([this, ring] { return picked == ring->onlyid; });
        });
    }
    void showEquipTipsOnEquipPanel(Shared<zhuangbeiLV> ring) {
        picked = ring->onlyid;
        zbrander->object().activate(true);
        zbrander->init(ring);
    }
};

const Registered<qiLingUpLv> levelPanel("qiLingUpLv");
const Registered<qiLingTuPo> breakthroughPanel("qiLingTuPo");
const Registered<qiLingSelectAttr> powerPanel("qiLingSelectAttr");
const Registered<QiLingSelectEquip> ringPanel("QiLingSelectEquip");

}  // namespace
