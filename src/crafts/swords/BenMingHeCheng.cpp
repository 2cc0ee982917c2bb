/*
 * Lets the player pick one loose fragment for each place of a sword and forges them together, or
 * breaks up the unlocked fragments of one quality. The choice lives in `dicSelect` and lasts for
 * one showing of the screen. compose() and decompose() apply the rules and change the saved data;
 * the methods here ask them and tell the result. Both are followed by fresh(), which drops chosen
 * fragments that are no longer loose and then redraws tiles, lines and the quality text from those
 * that remain.
 */
#include "crafts/Filled.h"
#include "crafts/swords/SwordViews.h"
#include "engine/draw/art/Palette.h"
#include "equipment/zhuangBeiPanel.h"
#include "state/GameRuning.h"

using namespace swords;

namespace {

// The sword pool: five fragments become a sword, and those of one quality are broken up.
struct BenMingHeCheng : Component {
    List<Ref<benMingSuiPianRander>> listButtons;       // by place
    Ref<CostButton> btnHeCheng, imgNo;                 // one button: in gold when all five are chosen, in grey until then
    Ref<Button> btnAllSuiPian, btnFenJie, btnFenJieOK, btnHelper;
    Ref<Text> txtMingQiExp, txtYield, txtTaken, txtQuality, txtLocked;
    Ref<Object> chosenLines, imgFenJie, btnHelperTips;
    Ref<TabBar> toggleGroupFenJie;                     // qualities from 1
    FIELDS(listButtons, btnHeCheng, imgNo, btnAllSuiPian, btnFenJie, btnFenJieOK, btnHelper, txtMingQiExp, txtYield, txtTaken, txtQuality, txtLocked, chosenLines, imgFenJie,
           btnHelperTips, toggleGroupFenJie)
    Dict<int, Fragment> dicSelect;                     // the chosen fragments, by place

    // The tabs count from 0 and the qualities from 1: the third tab, chosen() == 2, stands for
    // quality 3.
    int curQuality() const { return toggleGroupFenJie->chosen() + 1; }

    void made() override {
        for (int place = 1; place <= kPlaces; ++place) listButtons[place - 1]->onTap([this, place] { choose(place); });
        btnHeCheng->costs(composeCost).onTap([this] { composeChosen(); }).visibleIf([this] { return game.lv >= kComposeLevel && dicSelect.count() == kPlaces; });
        imgNo->costs(composeCost).onTap([this] { composeChosen(); }).visibleIf([this] { return game.lv >= kComposeLevel && dicSelect.count() < kPlaces; });
        txtLocked->visibleIf([] { return game.lv < kComposeLevel; });
        txtMingQiExp->shows([] { return filled("命器经验 {}", game.benMingData.benmingExp); });
        btnAllSuiPian->onTap([] { openScreen("suiPianPanel"); });
        btnHelper->onTap([this] { btnHelperTips->activate(true); });
        btnFenJie->onTap([this] { imgFenJie->activate(true), toggleGroupFenJie->choose(0); });
        toggleGroupFenJie->onChosen([this](int) { calFenJie(); });
        btnFenJieOK->pressableIf([this] { return !unlockedOfQuality(curQuality()).empty(); }).onTap([this] { breakUp(); });
    }

    void shown() override {
        foldExpFragments();
        dicSelect.clear();
        fresh();
    }

    void choose(int place) {
        chooseFragment(place, [this](const Fragment& bm) { selectSuiPianDo(bm); });
    }
    // Filed under the place that the fragment's own row names, so a second pick for a place takes
    // over from the first.
    void selectSuiPianDo(const Fragment& bm) {
        dicSelect.set(rowOf(bm).type, bm);
        fresh();
    }

    void fresh() {
        List<Fragment> parts;
        for (int place = 1; place <= kPlaces; ++place) {
            // A fragment that was forged or broken up since it was chosen is let go here. That
            // lowers the count, which also turns the gold button back into the grey one.
            if (dicSelect.has(place) && !isLoose(dicSelect.at(place))) dicSelect.remove(place);
            // Empty places get an empty Fragment, so the list keeps one entry for each place and
            // its order matches the lines below.
            parts.add(dicSelect.has(place) ? dicSelect.at(place) : Fragment());
            listButtons[place - 1]->Init(parts.back());
        }
        txtQuality->set(wordsOfQuality());
        int place = 0;
        fillList(*chosenLines, "chosenFragmentLine", parts, [&](Object& line, const Fragment& part) {
            partOf<Text>(line, "txtPlace").set(BenMingCtrl::getPostionName(++place));
            // `place` was raised by the line above and is copied into the handler now, so the
            // first line opens the choice for place 1. Capturing before the increment would shift
            // them all by one.
            line.getOrAdd<Button>().onTap([this, place] { choose(place); });
            partOf<Text>(line, "txtLine").set(part ? mainLine(part).words : filled("<color=#857B66>尚未放入 · 现有{}枚</color>", loose(place).count()));
        });
    }

    std::string wordsOfQuality() const {
        if (dicSelect.count() < kPlaces) return "飞剑的品质取五部中最低者";
        benMingFeiJian composed;
        composed.dicSuiPian = dicSelect;
        return filled("五部取其最低，可成{}品飞剑", art::qualityOf(BenMingCtrl::getQuality(composed)).sign);
    }

    void composeChosen() {
        const Sword sword = compose(dicSelect);
        // An empty Sword means that nothing was forged; the rules are asked a second time only for
        // the words.
        if (!sword) return showTips(whyNotCompose(dicSelect));
        zhuangBeiPanel::swordForged = true;            // the equipment screen opens at the swords next time
        // The fragments are part of the sword now and no longer loose, so this empties the whole
        // choice.
        fresh();
        const std::string whatNext = BenMingCtrl::nextToWear() == sword ? "，可到“装备”中佩上" : "";
        showReveal({.title = "飞剑合成成功", .quality = BenMingCtrl::getQuality(*sword), .picture = pictureOf(sword), .caption = BenMingCtrl::getFeiJianName(*sword) + whatNext});
    }

    void calFenJie() {
        const Refund gained = yieldOfQuality(curQuality());
        txtYield->set(filled("分解将获得命器经验 +{}\n分解将获得灵石 +{}", gained.exp, gained.lingshi));
        Dict<std::string, int> taken;
        for (const Fragment& fragment : unlockedOfQuality(curQuality())) ++taken[rowOf(fragment).name];
        std::string names;
        constexpr int kNamed = 4;                      // as many as a line holds
        int kinds = 0;
        for (const auto& [name, count] : taken)
            if (++kinds <= kNamed) names += (names.empty() ? "" : "、") + name + "×" + std::to_string(count);
        // With six kinds, the first four are listed with their counts and "等6种" follows; with four
        // or fewer nothing is added.
        const std::string more = kinds > kNamed ? "等" + std::to_string(kinds) + "种" : "";
        txtTaken->set(names.empty() ? "没有未加锁的碎片" : "未加锁的将全部分解：\n" + names + more);
    }

    void breakUp() {
        decompose(curQuality());
        // Some of the fragments just broken up may have been chosen for a sword.
        fresh();
        showTips("分解成功");
        imgFenJie->activate(false);
    }
};
const Registered<BenMingHeCheng> entry("BenMingHeCheng");

}  // namespace
