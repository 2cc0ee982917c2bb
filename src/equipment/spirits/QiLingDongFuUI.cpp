#include "config/Items.h"
#include "core/pure/Packed.h"
#include "equipment/spirits/QLGameUI.h"
#include "equipment/spirits/qLingRander.h"
#include "state/GameRuning.h"
#include "state/service/CloudUpload.h"

using namespace spirits;

namespace {

// The spirit hall's panel. Its slot takes incense to recruit a spirit, or a spirit to refine or transform.
struct QiLingDongFuUI : Component {
    Ref<Object> panelPushWaPian;                       // the picker of what goes into the slot
    Ref<ListView> listContent;                         // its spirits
    Ref<Image> imgSlot, halo, imgQuality;
    Ref<Text> txtSlot, txtQuality, txt980Num, txtHeading, txtAbout;
    Ref<Price> price;
    Ref<Countdown> txtCD;
    Ref<itemRander> itemRand1;                         // the tiles, laid beside the slot
    Ref<Button> btnPutWaPian;                          // the slot
    Ref<Button> btn980, btnPush;                       // in the picker: incense (item 980), tiles
    Ref<Button> btnYuLing, btnStart, btnSwitch;        // recruit; begin the trial shown; show the other trial
    Ref<Button> btnQiLing;                             // opens the screen of spirits
    Ref<QLGameUI> panelGame;
    FIELDS(panelPushWaPian, listContent, imgSlot, halo, imgQuality, txtSlot, txtQuality, txt980Num, txtHeading, txtAbout, price, txtCD,
           itemRand1, btnPutWaPian, btnPush, btn980, btnYuLing, btnStart, btnSwitch, btnQiLing, panelGame)

    Spirit qlData;                                     // in the slot
    Trial trial = Trial::ShengLian;

    bool refining() const { return trial == Trial::ShengLian; }
    Trial otherTrial() const { return refining() ? Trial::HuaXing : Trial::ShengLian; }

    void made() override {
        btnPutWaPian->onTap([this] { showPicker(); });
        btn980->onTap([this] { select980(); });
        btnPush->onTap([this] { layTiles(); });
        btnYuLing->onTap([this] { recruitOne(); });
        btnStart->pressableIf([this] { return qlData && !mustWait(*qlData, trial); }).onTap([this] { start(); });
        btnSwitch->onTap([this] { showTrial(otherTrial()); });
        btnQiLing->onTap([] {
            if (all().empty()) return showTips("暂无器灵，请先育灵");
            if (Object* pets = openScreen("PetPanel_UI")) pets->send("showOnlyQiLingUI");
        });
        txt980Num->shows([] { return "持有 " + std::to_string(Wallet::owned(kIncense)); });
        imgQuality->visibleIf([this] { return bool(qlData); });
        txtCD->endsAt([this] { return qlData ? retryAt(*qlData, trial) : 0; });
        txtCD->visibleIf([this] { return qlData && mustWait(*qlData, trial); });
        price->shows([this] {
            if (!qlData) return Cost(SD::qiLingRandDic.at(1).item).add(Currency::EndlessTiles, kTilesToRecruit);
            return isOpen(*qlData, trial) ? costOf(*qlData, trial) : Cost{};
        });
    }
    void shown() override { emptySlot(), itemRand1->object().activate(false); }
    void frame() override { halo->object().setLocalAngle(float(std::fmod(Time::real() * 6, 360))); }

    void fillSlot(const std::string& picture, float scale, const std::string& name) {
        imgSlot->setPicture(picture);
        imgSlot->object().setLocalScale(scale);
        txtSlot->set(name);
        for (Object* part : {panelPushWaPian.get(), &btnYuLing->object(), &btnStart->object(), &btnSwitch->object()}) part->activate(false);
    }

    void emptySlot() {
        qlData.reset();
        fillSlot("disc_plus", 0.3f, "点击法阵，放入香炉或器灵");
        txtHeading->set("育 灵");
        txtAbout->set("唤醒一位器灵，与戒指共鸣。\n自初醒到满50级，至多添："
                      "\n人阶 " + worthOfQuality(REN) + "\n地阶 " + worthOfQuality(Di) + "\n天阶 " + worthOfQuality(Tian) +
                      "\n突破后另悟战技，50级可升炼化形。\n香炉行商有售，瓦片出自无尽塔。");
    }

    void showPicker() {
        List<Spirit> grown = all();
        std::erase_if(grown, [](const Spirit& one) { return one->lv < kTrialLevel; });
        panelPushWaPian->activate(true);
        listContent->fill<qLingRander>(grown, [this](qLingRander& cell, const Spirit& one) {
            cell.init(*one);
            cell.onTap([this, one] { selectQiLing(one); });
        });
    }

    void select980() {
        emptySlot();
        fillSlot(itemRow(kIncense).icon, 0.6f, itemRow(kIncense).name);
        btnYuLing->object().activate(true);
    }

    // Only shows the tiles: recruiting takes them in any case. A spirit leaves the slot for them, incense stays in it.
    void layTiles() {
        if (Wallet::owned(Currency::EndlessTiles) < kTilesToRecruit) return showTips("瓦片数量不足，需要100瓦片");
        qlData ? emptySlot() : panelPushWaPian->activate(false);
        itemRand1->object().activate(true);
        itemRand1->init(Currency::EndlessTiles, kTilesToRecruit);
    }

    void recruitOne() {
        const Spirit spirit = recruit();
        if (!spirit) return;
        shown();                                       // empty again
        reveal("器灵招募成功", *spirit);
        autoSaveClound();                              // only after a recruit
    }

    void selectQiLing(const Spirit& spirit) {          // puts it into the slot
        qlData = spirit;
        itemRand1->object().activate(false);
        showTrial(getRealQuality(*spirit) < Tian ? Trial::ShengLian : Trial::HuaXing);
    }

    void showTrial(Trial which) {
        trial = which;
        const bool open = isOpen(*qlData, trial);      // false only for one of the best quality that is transformed, too
        fillSlot(pictureOf(*qlData), 1, nameOf(*qlData));
        imgQuality->setPicture(badgeOf(*qlData));
        txtQuality->set(qualityName(*qlData));
        txtHeading->set(refining() ? "升 炼" : "启灵化形");
        txtAbout->set(!open ? "这位器灵已经化形。"
            : std::string(refining() ? "品阶提升一等，等级上限随之提高。" : "器灵将有一问，你的回答决定它的新模样。") + "\n50秒内点中灵光，积满50分即成。\n成功才消耗材料。");
        btnStart->label = refining() ? "升 炼" : "启 灵";
        btnStart->object().activate(open);
        btnSwitch->label = refining() ? "前往启灵" : "前往升炼";
        btnSwitch->object().activate(isOpen(*qlData, otherTrial()));
    }

    void start() {
        if (!affords(costOf(*qlData, trial))) return;
        panelGame->play(pictureOf(*qlData), [this](bool won) { !won ? lost() : refining() ? showShenLianSucess() : askItsQuestion(); });
    }

    void lost() {
        lose(*qlData, trial);
        showTips("启灵失败了");  // of the tap game, whichever trial it was for
        showTips(refining() ? "升炼失败，10分钟后可重试" : "启灵失败，10分钟后可重试");
        if (refining()) emptySlot();                   // after a lost transformation the spirit stays
    }

    void showShenLianSucess() {
        const int before = getMaxLv(*qlData);
        if (!refine(*qlData)) return;
        reveal("升炼成功", *qlData, {{"等级上限", before, getMaxLv(*qlData), "级"}});
        emptySlot();
    }

    // The dialogue writes its steps into a stand-in, so that one which breaks off leaves nothing in the spirit.
    void askItsQuestion() {
        const Spirit listener = QILingData{};
        game.curStroyQiLing = listener;
        showNpcEvent({}, Helper::wholeOf(rowOf(*qlData).hxstory), &object(), [self = Ref<QiLingDongFuUI>(*this), spirit = qlData, listener] {
            if (transform(*spirit, listener->lstQLStory) && self) self->showHuaXingSuccess();
        });
    }

    void showHuaXingSuccess() { reveal("化形成功", *qlData), emptySlot(); }

    static void reveal(const std::string& title, const QILingData& spirit, List<Reveal::Number> numbers = {}) {
        showReveal({.title = title, .quality = qLingRander::colourOf(spirit), .picture = pictureOf(spirit),
                    .caption = nameOf(spirit) + "　" + qualityName(spirit), .numbers = std::move(numbers)});
    }
};

const Registered<QiLingDongFuUI> entry("QiLingDongFuUI");

}  // namespace
