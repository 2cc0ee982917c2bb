#include "battle/flow/FightCtrl.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monsters/monsterStatus.h"
#include "core/pure/Helper.h"
#include "core/widgets/ScreenKit.h"
#include "engine/object/Time.h"
#include "modes/defence/benmingCopyManager.h"

// The screen of the treasure's defence. Of the usual one only joystick and pause menu stay.

namespace {

benmingCopyManager& mode() { return *game.fightCtrl->benmingCopyScene; }
bmGeZi* occupied() { return mode().curBMGeZi && mode().curBMGeZi->npcHero ? mode().curBMGeZi.get() : nullptr; }

// A unit at a level, with the cells that it reaches.
struct stRander : Component {
    Ref<Text> txtName, txtDesc;
    Ref<Image> icon;
    Ref<Object> imgFanWei;
    FIELDS(txtName, txtDesc, icon, imgFanWei)

    void init(UnitKind kind, int level) {
        constexpr int kCentre = 7;
        txtName->set(kind.name() + (level > 1 ? " " + std::to_string(level) + "级" : ""));
        txtDesc->set(kind.describe(level));
        icon->setPicture(kind.icon());
        const List<int> range = kind.range(level);
        List<int> squares;
        while (!range.empty() && squares.count() < 15) squares.add(squares.count());
        fillList<Image>(*imgFanWei, "rangeSquare", squares, [&](Image& square, int index) {
            if (index == kCentre) square.tint = {0.85f, 0.65f, 0.2f, 1};
            else if (std::ranges::any_of(range, [index](int position) { return kCentre + fweiCal[position] == index; })) square.tint = {0.2f, 0.62f, 0.5f, 1};
        });
    }
};

struct benmingTopUI : Component {
    Ref<Object> body, imgStudy, imgUpgrade, imgReward, helperPanel, listBMQContent, listCharBuffContent;
    Ref<Button> btnCreateOrUpgrade, btnDestroy, btnStartBoCi, btnExt, btnSpeed, btnhelper, upgradeOK, btnAuto;
    Ref<Text> txtBoCi, txtSun, txtShopSun, txtTask, txtBossHP;
    Ref<Slider> wallSlider, baoXiangSlider, BossHPSlider;
    Ref<Image> imgDamageFlash, imgTask;
    Ref<TabBar> studyType, studyMinType;
    Ref<ListView> listStudyContent;
    Ref<stRander> upgrade1, upgrade2;
    FIELDS(body, imgStudy, imgUpgrade, imgReward, helperPanel, listBMQContent, listCharBuffContent, btnCreateOrUpgrade, btnDestroy, btnStartBoCi, btnExt,
           btnSpeed, btnhelper, upgradeOK, btnAuto, txtBoCi, txtSun, txtShopSun, txtTask, txtBossHP, wallSlider, baoXiangSlider, BossHPSlider,
           imgDamageFlash, imgTask, studyType, studyMinType, listStudyContent, upgrade1, upgrade2)
    float gameSpeed = 1;
    double autoPickAt = 0;                             // UTC ms

    void made() override {
        showReadouts();
        btnCreateOrUpgrade->visibleIf([] { return bool(mode().curBMGeZi); }).onTap([this] { occupied() ? offerUpgrade(*occupied()) : openShop(); });
        btnDestroy->visibleIf([] { return occupied(); }).onTap([] {
            showConfimPanel("遣散这名修士吗？灵石不会退还。", [cell = Ref<bmGeZi>(occupied())] { if (cell && cell.get() == occupied()) mode().remove(); });
        });
        btnStartBoCi->visibleIf([] { return mode().countdown.has_value(); }).onTap([] { mode().StartBoCi(); });
        btnExt->onTap([] { pauseMenu().activate(true), pauseMenu().send("show"); });
        btnhelper->onTap([this] { helperPanel->activate(true); });
        btnSpeed->onTap([this] { toggleSpeed(); });
        btnAuto->onTap([this] { game.bAutoBMFapai = !game.bAutoBMFapai, armAutoPick(); });
        upgradeOK->onTap([this] { closeUnless(mode().upgrade(), *imgUpgrade); });
        studyType->onChosen([this](int) { studyMinType->choose(0); });
        studyMinType->onChosen([this](int) { showOffers(); });
    }

    void showReadouts() {
        txtBoCi->shows([] { return "波次 " + std::to_string(mode().curBoci) + " / " + std::to_string(mode().maxBoci); });
        for (const Ref<Text>& label : {txtSun, txtShopSun}) label->shows([] { return "灵石 " + std::to_string(mode().sun); });
        txtTask->shows([] { return mode().taskText(); });
        imgTask->visibleIf([] { return mode().curTaskid > 0; });
        imgDamageFlash->visibleIf([] { return mode().sinceHit < 0.5f; });
        wallSlider->shows([] { return mode().protectWall->getHPRate(); });
        baoXiangSlider->shows([] { return mode().protectBaoXiang->getHPRate(); });
        BossHPSlider->visibleIf([] { return bool(mode().bossStatus); }).shows([] { return mode().bossStatus ? float(mode().bossStatus->HP / mode().bossStatus->MAXHP) : 0; });
        txtBossHP->shows([] { return mode().bossStatus ? text::format(mode().bossStatus->HP, "0") + "/" + text::format(mode().bossStatus->MAXHP, "0") : ""; });
    }

    static Object& pauseMenu() { return *game.fightCtrl->topUI->pausePanel; }

    void frame() override {
        if (!game.fightCtrl || !game.fightCtrl->benmingCopyScene || mode().bGameOver) return object().activate(false);
        game.fightCtrl->topUI->object().eachChild([this](Object& part) {
            if (&part != &object() && &part != &pauseMenu() && part.name() != "joystick") part.activate(false);
        });
        body->activate(!pauseMenu().active());
        if (pauseMenu().active()) return;
        if (!mode().dealt.empty() && !imgReward->active()) fapai();
        const int untilPick = toInt(std::ceil((autoPickAt - DatetimeHelper::GetUtcMilliseconds()) / 1000));
        if (imgReward->active() && game.bAutoBMFapai && untilPick <= 0) onSelectFapai(mode().dealt.front());
        btnAuto->label = game.bAutoBMFapai ? "自动选择 " + std::to_string(std::max(0, untilPick - 1)) : "自动选择：关";
        btnCreateOrUpgrade->label = occupied() ? "升级" : "招募";
        btnStartBoCi->label = "迎敌 " + std::to_string(toInt(mode().countdown.value_or(0)));
        Time::setScale(imgStudy->active() || imgUpgrade->active() || imgReward->active() || helperPanel->active() ? 0 : gameSpeed);
    }

    void toggleSpeed() {
        if (game.curStageID < 3) return showTips("第三关开启加速功能");
        gameSpeed = gameSpeed >= 2 ? 1 : 2;
        btnSpeed->label = gameSpeed >= 2 ? "×2" : "×1";
        showTips(gameSpeed >= 2 ? "加速可能会造成卡顿" : "加速已取消");
    }

    static void closeUnless(const std::string& refusal, Object& dialog) { refusal.empty() ? dialog.activate(false) : showTips(refusal); }

    // ---- Units

    void openShop() {
        imgStudy->activate(true);
        studyType->choose(mode().curTaskid == 1 ? UnitKind::Worker : mode().curTaskid == 3 ? UnitKind::MindArt : UnitKind::Art);
    }

    void showOffers() {
        listStudyContent->rewind();
        listStudyContent->fill(mode().offers(UnitKind::Role(studyType->chosen()), XI(studyMinType->chosen())), [this](Object& card, UnitKind kind) {
            card.need<stRander>().init(kind, 1);
            partOf<Button>(card, "btnBuy").onTap([this, kind] { closeUnless(mode().build(kind), *imgStudy); }).label = "招募 " + std::to_string(kind.cost());
        });
    }

    void offerUpgrade(const bmGeZi& cell) {
        const UnitKind kind = cell.unit;
        const auto cost = kind.upgradeCost(cell.studyLV);
        if (kind.role == UnitKind::MindArt && !kind.isCommon()) return showTips("宗门心法" + kind.name() + "无法升级");
        if (!cost) return showTips(kind.name() + "已经升级到最高等级");
        imgUpgrade->activate(true);
        upgrade1->init(kind, cell.studyLV);
        upgrade2->init(kind, cell.studyLV + 1);
        upgradeOK->label = "升级 " + std::to_string(*cost);
    }

    // ---- Cards

    void armAutoPick() { autoPickAt = DatetimeHelper::GetUtcMilliseconds() + 4000; }

    void fapai() {
        imgReward->activate(true);
        armAutoPick();
        fillList(*listBMQContent, "bmRander", mode().dealt, [this](Object& cell, const DealtCard& card) {
            constexpr const char* kQualities[] = {"凡品", "上品", "极品"};
            const fbfapai& row = SD::fbfapai_dic.at(card.id);
            std::string words = row.des;
            if (const size_t at = words.find('Y'); at != words.npos) words.replace(at, 1, Helper::getColorName(text::format(card.amount, "0.#"), "#FF0000"));
            partOf<Text>(cell, "txtName").set(std::string(kQualities[std::min(card.quality, 3) - 1]) + "·" + row.name);
            partOf<Text>(cell, "txtDesc").set(words);
            partOf<Image>(cell, "icon").setPicture(row.icon);
            partOf<Button>(cell, "btnSelect").onTap([this, card] { onSelectFapai(card); });
        });
    }

    void onSelectFapai(DealtCard card) {
        mode().takeCard(card);
        imgReward->activate(false);
        addCell("cardTaken", *listCharBuffContent).need<Image>().setPicture(SD::fbfapai_dic.at(card.id).icon);
    }
};

const Registered<stRander> cardEntry("stRander");
const Registered<benmingTopUI> entry("benmingTopUI");

}  // namespace
