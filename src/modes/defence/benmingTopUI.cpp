/*
 * Shows the state of the defence and turns taps into calls on it. made() binds readouts and
 * buttons once, as lambdas that ask the mode for its current values, so next to nothing is copied
 * here. frame() does what depends on the moment: it keeps the usual screen hidden, opens the
 * choice of cards and sets the speed of time. The mode answers a purchase or an upgrade with a
 * text; an empty one closes the dialog, another is shown as a tip and leaves it open.
 */
#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hud/BattleCells.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monsters/monsterStatus.h"
#include "core/widgets/ScreenKit.h"
#include "engine/draw/Camera.h"
#include "engine/object/Time.h"
#include "engine/ui/Pointer.h"
#include "modes/defence/DefenceCards.h"
#include "modes/defence/benmingCopyManager.h"

// The screen of the treasure's defence. The usual one is hidden but for joystick, pause menu and the words on a buff; it
// goes on keeping the clock and the speed, and fills this one's rows of buffs.

namespace {

benmingCopyManager& mode() { return *game.fightCtrl->benmingCopyScene; }
FightTopUI& usual() { return *game.fightCtrl->topUI; }
// Null both when the hero stands on no cell and when his cell holds no unit. Where the two cases
// differ, as for btnCreateOrUpgrade, curBMGeZi has to be asked as well.
bmGeZi* occupied() { return mode().curBMGeZi && mode().curBMGeZi->npcHero ? mode().curBMGeZi.get() : nullptr; }
void setPicture(const Button& button, std::string_view name) { button.object().need<Image>().setPicture(name); }

struct benmingTopUI : Component {
    Ref<Object> body, imgStudy, imgUpgrade, imgDelete, imgReward, helperPanel;
    Ref<Object> listBMQContent, listCharBuffContent, listCardsTaken, listContent;  // dealt cards; the hero's buffs and cards; the boss's buffs
    Ref<Button> btnCreateOrUpgrade, btnDestroy, btnDestroyOk, btnDestroyCanel, btnStartBoCi, btnExt, btnSpeed, btnhelper, upgradeOK, btnAuto;
    Ref<Text> txtBoCi, txtSun, txtShopSun, txtUpgradeSun, txtUpgreadeNeed, txtTask, txtTimeLeft, txtBossName, txtBossHP, txtAuToTime, txtAction, txtDelete, walkHint;
    Ref<Slider> wallSlider, baoXiangSlider, BossHPSlider;
    Ref<Image> imgDamageFlash, imgTask, imgHelper;
    Ref<TabBar> studyType, studyMinType, lstHelperButton;  // the shop's tabs, as UnitKind::Role and as XI; pages of the help
    Ref<ListView> listStudyContent;
    Ref<stUpgradeRander> upgrade1, upgrade2;
    FIELDS(body, imgStudy, imgUpgrade, imgDelete, imgReward, helperPanel, listBMQContent, listCharBuffContent, listCardsTaken, listContent,
           btnCreateOrUpgrade, btnDestroy, btnDestroyOk, btnDestroyCanel, btnStartBoCi, btnExt, btnSpeed, btnhelper, upgradeOK, btnAuto,
           txtBoCi, txtSun, txtShopSun, txtUpgradeSun, txtUpgreadeNeed, txtTask, txtTimeLeft, txtBossName, txtBossHP, txtAuToTime, txtAction, txtDelete,
           wallSlider, baoXiangSlider, BossHPSlider, imgDamageFlash, imgTask, imgHelper, studyType, studyMinType, lstHelperButton,
           listStudyContent, walkHint, upgrade1, upgrade2)
    double lastAutoTime = 0;                           // real seconds: when the count to the automatic pick began

    void made() override {
        showReadouts();
        btnCreateOrUpgrade->visibleIf([] { return bool(mode().curBMGeZi); }).onTap([this] { occupied() ? offerUpgrade(*occupied()) : openShop(); });
        // The tap asks occupied() anew before it dereferences the result, as the hero may have
        // left the cell since the button was shown.
        btnDestroy->visibleIf([] { return occupied(); }).onTap([this] { if (occupied()) offerRemoval(*occupied()); });
        btnDestroyCanel->onTap([this] { imgDelete->activate(false); });
        btnStartBoCi->visibleIf([] { return mode().countdown.has_value(); }).onTap([] { mode().StartBoCi(); });
        btnExt->onTap([] { usual().pausePanel->activate(true), usual().pausePanel->send("show"); });
        btnhelper->onTap([this] { helperPanel->activate(true), lstHelperButton->choose(0); });
        lstHelperButton->onChosen([this](int page) { imgHelper->setPicture("img_story_pic_zyb_benmingfabao_" + std::to_string(page + 1)); });
        // The tap is handed to the hidden button of the usual screen, so that there is one speed,
        // usual().gameSpeed, which frame() reads back.
        btnSpeed->onTap([] { usual().btnSpeed->tap(); });
        // The count starts afresh with the switch. Otherwise, with cards open for ten seconds
        // already, turning it on would take the first one at once.
        btnAuto->onTap([this] { game.bAutoBMFapai = !game.bAutoBMFapai, lastAutoTime = Time::real(); });
        upgradeOK->onTap([this] { closeUnless(mode().upgrade(), *imgUpgrade); });
        // The list of units is filled by the handler of studyMinType. So this one has to choose an
        // element even for workers, whose element tabs are hidden.
        studyType->onChosen([this](int role) { studyMinType->object().activate(role != UnitKind::Worker), studyMinType->choose(0); });
        studyMinType->onChosen([this](int element) { onSelectMinType(XI(element)); });
        usual().listContent = listCharBuffContent;
        usual().listBossBuff = listContent;
    }

    // The helper `boss` wraps a reader so that it gives its type's default value while bossStatus
    // is null: an empty text, or 0 for the slider. The readers themselves can then take a
    // reference without checking.
    void showReadouts() {
        // What `read` tells of the boss; nothing before it comes.
        const auto boss = [](auto read) { return [read] { return mode().bossStatus ? read(*mode().bossStatus) : decltype(read(*mode().bossStatus))(); }; };
        txtBoCi->shows([] { return std::to_string(mode().curBoci) + " / " + std::to_string(mode().maxBoci); });
        for (const Ref<Text>& label : {txtSun, txtShopSun, txtUpgradeSun}) label->shows([] { return std::to_string(mode().sun); });
        txtTask->shows([] { return mode().taskText(); });
        txtTimeLeft->shows([] { return std::to_string(toInt(mode().countdown.value_or(0))); });
        txtAction->shows([] { return occupied() ? "升级" : "招募"; });
        txtAuToTime->shows([this] { return game.bAutoBMFapai ? std::to_string(std::max(0, secondsToPick())) : ""; });
        imgTask->visibleIf([] { return mode().curTaskid != benmingCopyManager::NoTask; });
        // The guide wants a unit hired, but this cell already has one, so the hero must first walk
        // to an empty cell.
        walkHint->visibleIf([] { return mode().asksToHire() && occupied(); });
        // The flash lasts half a second after a hit. sinceHit starts at 1, so there is none when
        // the battle opens.
        imgDamageFlash->visibleIf([] { return mode().sinceHit < 0.5f; });
        wallSlider->shows([] { return mode().protectWall->getHPRate(); });
        baoXiangSlider->shows([] { return mode().protectBaoXiang->getHPRate(); });
        BossHPSlider->visibleIf([] { return bool(mode().bossStatus); }).shows(boss([](monsterStatus& one) { return float(one.HP / one.MAXHP); }));
        txtBossName->shows(boss([](monsterStatus& one) { return one.monsterConfig->name; }));
        // The last blow may take HP below zero; the text stops at 0.
        txtBossHP->shows(boss([](monsterStatus& one) { return hitPointsText(std::max(one.HP, 0.0), one.MAXHP); }));
    }

    void frame() override {
        // mode() dereferences both pointers, so they are tested before it is called.
        if (!game.fightCtrl || !game.fightCtrl->benmingCopyScene || mode().bGameOver) return object().activate(false);
        // Repeated each frame, because the usual screen may turn its parts on again. This object
        // is one of the children looked through and has to be spared too.
        usual().object().eachChild([this](Object& part) {
            const bool stays = &part == &object() || &part == usual().pausePanel.get() || &part == usual().buffInfoPanel.get() || part.name() == "joystick";
            if (!stays) part.activate(false);
        });
        // Under the pause panel the rest is skipped, and with it setScale() at the end, which
        // would otherwise set the battle's own speed while the game is paused.
        body->activate(!usual().pausePanel->active());
        if (!body->active()) return;
        // The test of imgReward makes fapai() run once per deal. Without it the cards would be
        // built anew and the count restarted in each frame.
        if (!mode().dealt.empty() && !imgReward->active()) fapai();
        // The count shows 3, 2, 1, 0 and the card is taken only below 0, that is once toInt() of
        // the time passed gives 4. fapai() has just set lastAutoTime for a new deal, so an old
        // count can't trigger this.
        if (imgReward->active() && game.bAutoBMFapai && secondsToPick() < 0) onSelectFapai(mode().dealt.front());
        explainCells();
        if (mode().bossStatus) usual().freshBossBuff(mode().bossStatus->object().get<BuffManager>());
        setPicture(*btnCreateOrUpgrade, occupied() ? "btn_ziyuanben_benming_lvup_1" : "btn_ziyuanben_benming_buy_1");
        setPicture(*btnSpeed, usual().gameSpeed >= 2 ? "btn_fight_speedup3_2" : "btn_fight_speedup3_1");
        setPicture(*btnAuto, game.bAutoBMFapai ? "btn_fight_autoselect_1" : "btn_fight_autoselect_2");
        // Set in each frame, so closing a dialog needs no step of its own to let time run on: at
        // speed 2 the scale is 0 while the shop is open and 2 again in the frame after.
        Time::setScale(imgStudy->active() || imgUpgrade->active() || imgReward->active() || helperPanel->active() ? 0 : usual().gameSpeed);
    }

    static void closeUnless(const std::string& refusal, Object& dialog) { refusal.empty() ? dialog.activate(false) : showTips(refusal); }

    // ---- Units

    // A tap on a cell opens nothing: it is the hero who has to stand there.
    static void explainCells() {
        for (const TouchPoint& finger : Pointer::touches()) {
            // Only the start of a touch counts, so a finger held down gives one tip and not one
            // per frame. Touches on a button or another control are left to it.
            if (finger.phase != TouchPoint::Phase::Began || finger.overControl) continue;
            const bmGeZi* cell = mode().board->cellAt(Camera::main()->fromScreen(finger.at));
            if (cell && cell != mode().curBMGeZi.get()) showTips("先走到这一格上");
        }
    }

    void openShop() {
        imgStudy->activate(true);
        // The role wanted by the guide comes first. The choice runs through both rows of tabs and
        // ends in onSelectMinType(), which fills the list.
        studyType->choose(mode().roleOfTask());
    }

    void onSelectMinType(XI element) {
        // The list goes back to its top, since another element may offer fewer units than the
        // place scrolled to.
        listStudyContent->rewind();
        listStudyContent->fill<stRander>(mode().offers(UnitKind::Role(studyType->chosen()), element), [this](stRander& card, UnitKind kind) {
            card.init(kind, mode().sun, [this, kind] { closeUnless(mode().build(kind), *imgStudy); });
        });
    }

    void offerUpgrade(const bmGeZi& cell) {
        // The cost is empty at the highest level, so it is dereferenced only after the refusals
        // below. Mind arts that aren't common are refused first, whatever their level.
        const auto cost = cell.unit.upgradeCost(cell.studyLV);
        if (cell.unit.role == UnitKind::MindArt && !cell.unit.isCommon()) return showTips("宗门心法" + cell.getName() + "无法升级");
        if (!cost) return showTips(cell.getName() + "已经升级到最高等级");
        imgUpgrade->activate(true);
        upgrade1->Init(cell, false);
        upgrade2->Init(cell, true);
        txtUpgreadeNeed->set(priceText(*cost, mode().sun));
    }

    // The question remembers its cell: unlike the other dialogs it doesn't stop time, and the hero may drift to another.
    void offerRemoval(bmGeZi& cell) {
        imgDelete->activate(true);
        txtDelete->set("遣散“" + cell.getName() + "”吗？\n花去的灵石不会退还。");
        btnDestroyOk->onTap([this, cell = Ref<bmGeZi>(cell)] { mode().remove(*cell), imgDelete->activate(false); });
    }

    // ---- Cards

    int secondsToPick() const { return 3 - toInt(Time::real() - lastAutoTime); }  // below 0: the first card is taken

    void fapai() {
        imgReward->activate(true);
        // The count uses real time, because the open choice itself stops the game's time.
        lastAutoTime = Time::real();
        fillList<bmrand>(*listBMQContent, "bmRander", mode().dealt, [this](bmrand& cell, const DealtCard& card) { cell.Init(card, [this, card] { onSelectFapai(card); }); });
    }

    // The card comes by value: frame() passes the front of mode().dealt, and a reference into that
    // list would not outlive a change made by takeCard().
    void onSelectFapai(DealtCard card) {
        mode().takeCard(card);
        // Closed after the card is taken. Should `dealt` still hold cards then, the next frame
        // opens the choice again with a new count.
        imgReward->activate(false);
        addCell("equipBuffRander", *listCardsTaken).need<equipBuffRander>().Init(SD::fbfapai_dic.at(card.id).icon, 0);
    }
};

const Registered<benmingTopUI> entry("benmingTopUI");

}  // namespace
