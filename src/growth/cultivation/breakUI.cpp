#include "core/AudioManager.h"
#include "core/SceneController.h"
#include "core/pure/Texts.h"
#include "core/widgets/ScreenKit.h"
#include "engine/base/Text.h"
#include "engine/object/Task.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"
#include "growth/alchemy/Pills.h"
#include "growth/alchemy/danYaoPanel.h"
#include "growth/cultivation/AttributeSheets.h"
#include "growth/cultivation/Cultivation.h"
#include "state/Player.h"
#include "state/service/Accrual.h"
#include "state/service/Adverts.h"
#include "state/service/CloudUpload.h"
#include "state/service/HeroChoice.h"

using std::to_string;

namespace {

void showLines(Object& list, const List<AttributeLine>& lines) {
    fillList(list, "attrGraphRander", lines, [](Object& row, const AttributeLine& line) {
        partOf<Text>(row, "attrName").set(line.name);
        partOf<Text>(row, "attrVal").set(line.value);
    });
}

// The figure that meditates before a halo. It breathes, glows while pills work, and bursts into light at a breakthrough.
struct Meditator : Component {
    Ref<Object> halo, body, fire;                      // fire: the glow
    Ref<Burst> burst;
    FIELDS(halo, body, fire, burst)

    void frame() override {
        constexpr double kBreath = 2, kHaloTurn = 4;   // radians and degrees a second
        const auto breath = float(std::sin(Time::real() * kBreath));
        halo->setLocalAngle(float(std::fmod(-Time::real() * kHaloTurn, 360)));
        body->setLocalScale({1, 1 + 0.008f * breath});
        fire->setLocalScale(1 + 0.05f * breath);
    }
};

// The cultivation screen.
struct breakUI : Component {
    Ref<Image> backdrop;
    Ref<Meditator> tuPoArmature;
    Ref<Slider> sliderGas;
    Ref<Text> txtNeed, txtGasSpeed, txtLVname, txtMaxOfflineMinute, txtDanYaoAdd, txtWait;
    Ref<Text> txtADGet, txtMoneyGet;                   // cultivation that an advert and a purchase bring
    Ref<Text> txtHP, txtAttack, txtDef, txtHPRecover, txtShenShi;
    Ref<Text> txtHP2, txtAttack2, txtDef2, txtHPRecover2, txtShenShi2;  // what the next level adds
    Ref<CostButton> btnA;                              // cultivation for copper
    Ref<Button> btnB;                                  // for an advert
    Ref<Button> btnBreak, btnSoar, btnNeiGuan, btnDanYaoBeiBao, btnShuXing, btnAttrGraph, btnClose;
    Ref<ListView> listContent;                         // pills that work
    Ref<Object> shuxingPanel, attrGraph;               // the hero's main values; the sheet of all
    Ref<danYaoPanel> danyaoPanel;
    FIELDS(backdrop, tuPoArmature, sliderGas, txtNeed, txtGasSpeed, txtLVname, txtMaxOfflineMinute, txtDanYaoAdd, txtWait, txtADGet,
           txtMoneyGet, txtHP, txtAttack, txtDef, txtHPRecover, txtShenShi, txtHP2, txtAttack2, txtDef2, txtHPRecover2, txtShenShi2,
           btnA, btnB, btnBreak, btnSoar, btnNeiGuan, btnDanYaoBeiBao, btnShuXing, btnAttrGraph, btnClose, listContent, shuxingPanel,
           attrGraph, danyaoPanel)
    static void messages(auto&& on) {
        on("openedBy", &breakUI::setRoot);
        on("freshInfo", &breakUI::freshInfo);
        on("onAdvert", &breakUI::onAdvert);
    }

    enum { HitPoints, Damage, DamageReduction, Recovery, DivineSense };  // places in Values and kLines
    using Values = std::array<double, 5>;              // the hero's final ones, but the damage is that of his realm alone
    struct Line {
        Ref<Text> breakUI::*text;
        const char* name;
        std::string (*tell)(double value);
    };
    // Small damage is shown with its tenths, as a beginner's gains are below one; below 500, as on the sheet (AttributeSheets.cpp).
    static constexpr Line kLines[] = {
        {&breakUI::txtHP, "气血值 ", [](double value) { return to_string(toLong(value)); }},
        {&breakUI::txtAttack, "伤害 ", [](double value) { return value < 500 ? text::format(value, "F1") : Helper::figure(value); }},
        {&breakUI::txtDef, "伤害减免 ", [](double value) { return Helper::figure(value) + "%"; }},
        {&breakUI::txtHPRecover, "气血回复 ", [](double value) { return Helper::figure(value); }},
        {&breakUI::txtShenShi, "神识 ", [](double value) { return to_string(toLong(value)); }},
    };

    HeroAttributes chinfo;
    Values values;
    int perSecond = 0;                                 // of cultivation
    Ref<Object> root;                                  // who opened the screen
    bool breaking = false;                             // the light of a breakthrough still plays

    void made() override {
        txtNeed->shows([] { return Helper::progress(game.gas, curRealm().exp); });
        txtWait->shows([] { return game.lv >= kTopRealm ? "大道已成" : "修为圆满即可突破"; }).visibleIf([] { return !canBreak(); });
        btnBreak->visibleIf([this] { return canBreak() && !breaking; }).onTap([this] { tryBreak(); });
        btnA->costs([] { return Cost(Currency::Copper, kCultivationPrice); }).onTap([this] { buy(); }).onHeld([this] { buy(); });
        for (Button* button : {(Button*)btnA.get(), btnB.get()}) button->pressableIf([] { return game.lv < kTopRealm; });
        partOf<Text>(object(), "hint").shows([] { return hintOfBuying(); });
        btnB->onTap([this] { watchAdvert(); });
        btnSoar->visibleIf(canSoar).onTap([] { soar(); });
        btnNeiGuan->visibleIf([] { return game.lv >= kInnerViewRealm; }).onTap([this] { openInnerView(); });
        btnDanYaoBeiBao->onTap([this] { danyaoPanel->root = object(), danyaoPanel->object().activate(true); });
        partOf<RedDot>(btnDanYaoBeiBao->object(), "mark").visibleIf(pillsWait);
        btnShuXing->onTap([this] { shuxingPanel->activate(!shuxingPanel->active()), freshMoreInfo(); });
        btnAttrGraph->onTap([this] { openSheet(); });
        btnClose->onTap([this] { close(); });
    }

    void shown() override {
        backdrop->setPicture(game.danyaoSys.curSoarStep == kTrials ? "img_xiulian_bg_1_feisheng" : "img_xiulian_bg_1");
        breaking = false;
        forgetSpentPill();
        freshInfo();
        repeat("second", 1, 1, [this] { everySecond(); });
    }

    void hidden() override {
        if (root) root->send("showGuide");
    }

    void setRoot(Ref<Object> opener) { root = opener; }
    void onAdvert(AdvertPaid) { freshInfo(); }

    // ---- What it shows

    // How many seconds of waiting a purchase saves: for a beginner it is hardly worth the copper.
    static std::string hintOfBuying() {
        if (canBreak()) return "多修的，带入下一境";
        if (game.lv >= kTopRealm) return {};
        return "约抵静修" + to_string(curRealm().money / std::max(1, cultivationPerSecond(game))) + "秒，可按住";
    }

    static float share() { return float(game.gas) / float(curRealm().exp); }

    void freshInfo() {
        const breakInfo& realm = curRealm();
        initCharInfo(chinfo);
        txtLVname->set(realm.name);
        txtMaxOfflineMinute->set(to_string(getMaxLiXianMinute(game)) + "分钟");
        perSecond = cultivationPerSecond(game);
        txtGasSpeed->set("修为+" + to_string(perSecond) + "/秒");
        values = {double(chinfo.getMaxHp()), realm.damage, chinfo.getDefense(), chinfo.getHPRecove(), double(getShenShi(game))};
        showNextLevel(realm);
        for (size_t i = 0; i < values.size(); ++i) showValue(i, values[i]);
        txtADGet->set(to_string(realm.AD));
        txtMoneyGet->set(to_string(realm.money));
        showDanYao();
        freshMoreInfo();
        moveSlider();
    }

    void showValue(size_t line, double value, bool bright = false) {
        const std::string words = kLines[line].tell(value);
        (this->*kLines[line].text)->set(kLines[line].name + (bright ? "<color=#FFD75E>" + words + "</color>" : words));
    }

    // Values that have risen count up from `before`, one after the other, in a bright colour.
    void countUp(const Values& before) {
        constexpr float kCounts = 0.25f;               // seconds for each
        float after = 0;
        for (size_t i = 0; i < values.size(); ++i) {
            if (values[i] <= before[i]) continue;
            Object& line = (this->*kLines[i].text)->object();
            showValue(i, before[i]);
            numberTo(line, "value", [] { return 0.f; }, 1, kCounts, [this, i, from = before[i], to = values[i]](float k) {
                showValue(i, k < 1 ? std::round((from + (to - from) * double(k)) * 10) / 10 : to, k < 1);
            }).delay(after).ease(Ease::Linear).realTime();
            punchScale(line, {0.15f, 0.15f}, 2 * kCounts, 1, 0).delay(after).realTime();
            after += kCounts;
        }
    }

    // Hit points and recovery tell how the hero's final values rise, as in the lines beside them; the rest is what the realm's own do.
    void showNextLevel(const breakInfo& realm) {
        const breakInfo* next = SD::break_Dic.find(game.lv + 1);
        for (const Ref<Text>& more : {txtHP2, txtAttack2, txtDef2, txtHPRecover2, txtShenShi2}) more->set("");
        if (!next) return;
        const RealmGain gain = gainOfNextRealm();
        const auto promise = [](const Ref<Text>& line, const std::string& more, std::string_view unit = "") {
            if (more != "0") line->set("+" + more + std::string(unit));
        };
        promise(txtHP2, to_string(gain.hp));
        promise(txtAttack2, Helper::figure(next->damage - realm.damage));
        promise(txtDef2, to_string(next->defense - realm.defense), "%");
        promise(txtHPRecover2, Helper::figure(gain.recovery));
        promise(txtShenShi2, to_string(next->shenshi - realm.shenshi));
    }

    void showDanYao() {
        const List<int> pills = workingPills();
        listContent->object().activate(!pills.empty());
        listContent->fill<danYaoTimeRander>(pills, [](danYaoTimeRander& cell, int pill) { cell.Init(pill); });
        showPillGain("丹药 修为+");
    }

    // words: stand before the number. On purpose they have a space in them when the screen opens, and none from the next second on.
    void showPillGain(const std::string& words) {
        const int64_t more = pillGainPerSecond();
        txtDanYaoAdd->set(more > 0 ? words + to_string(more) + "/秒" : "");
        tuPoArmature->fire->activate(more > 0);
    }

    void freshMoreInfo() {
        if (shuxingPanel->active()) showLines(nodeBelow(*shuxingPanel, "lines"), mainAttributes(chinfo));
    }

    void moveSlider() {
        numberTo(sliderGas->object(), "value", [this] { return sliderGas->value; }, std::min(share(), 1.f), 1, [this](float value) { sliderGas->set(value); });
    }

    void everySecond() {
        moveSlider();
        if (workingPills().count() != listContent->count()) showDanYao();
        showPillGain("丹药修为+");
    }

    // ---- What it does

    void tryBreak() {
        if (const std::string refusal = breakThrough(); !refusal.empty()) return showTips(refusal);
        constexpr int kCaveRealm = 21;                 // the level that opens the cave: btnDongFu in HubFeatures.cpp
        if (root) root->send(game.lv == kCaveRealm ? "openDongFu" : "tellRealm");
        celebrate();
        autoSaveClound();
    }

    Task celebrate() {
        breaking = true;
        AudioManager::PlayUISound("tupo3");
        tuPoArmature->burst->play(5, 0);
        shakePosition(tuPoArmature->object(), Burst::kGathers, 6, 24);
        shakeScale(txtLVname->object(), 1, 0.1f);
        if (beginsGreatRealm(game.lv)) revealRealm();
        co_await realSeconds(Burst::kGathers);
        breaking = false;
        const Values before = values;
        freshInfo();
        countUp(before);
    }

    // Shows a new great realm, with the values before and after. `values` are still those before.
    void revealRealm() {
        const breakInfo &before = SD::break_Dic.at(game.lv - 1), &now = curRealm();
        HeroAttributes hero;
        initCharInfo(hero);
        showReveal({.title = "突破成功", .quality = std::min(2 + game.lv / 15, 7), .picture = game.curHero->pic + skinSuffix(game, game.curHero->id), .caption = before.name + " → " + now.name,
                    .numbers = {{"气血值", values[HitPoints], hero.getMaxHp()}, {"伤害", before.damage, now.damage},
                                {"神识", values[DivineSense], getShenShi(game)}, {"每秒修为", perSecond, cultivationPerSecond(game)}}});
    }

    // Runs each frame while the button is held; the hero's values stay as they are.
    void buy() {
        AudioManager::PlayUISound("common_clickA");
        if (const std::string refusal = buyCultivation(); !refusal.empty()) return showTips(refusal);
        moveSlider();
    }

    void watchAdvert() {
        if (const std::string refusal = cultivationAdvertRefusal(); !refusal.empty()) return showTips(refusal);
        ShowAD({ADType::getGas, curRealm().AD, object()});
    }

    static void soar() {
        constexpr const char* kNames[] = {"第一重“问心台”", "第二重“雷海云梯”", "第三重“天门心劫”"};
        showConfimPanel("飞升须过三重试炼。三重尽过，仙界为你而开，可拜入玉虚宫，修习仙界道法。现在前往" + std::string(kNames[game.danyaoSys.curSoarStep]) + "吗？", [] {
            if (const std::string refusal = beginSoaringTrial(); !refusal.empty()) return showTips(refusal);
            SceneController::GoToSceneByName("Main");
        });
    }

    void openInnerView() {
        Object* view = openScreen("neiguan");
        if (!view) return;
        object().activate(false);
        view->need<Window>().btnClose->onTap([this, view = Ref<Object>(view)] { view->activate(false), object().activate(true); });
    }

    void openSheet() {
        attrGraph->activate(true);
        showLines(*attrGraph->find("panel/panel1/Content"), baseAttributes(chinfo));
        showLines(*attrGraph->find("panel/panel2/Content"), addedAttributes(chinfo));
        showLines(*attrGraph->find("panel/panel1/sums"), wholeAttributes(chinfo));
    }

    void close() {
        if (root) root->send("freshNpcInfo");          // though the home screen has no use for it
        shuxingPanel->activate(false);
        object().activate(false);
    }
};

const Registered<Meditator> meditatorEntry("Meditator");
const Registered<breakUI> entry("breakUI");

}  // namespace
