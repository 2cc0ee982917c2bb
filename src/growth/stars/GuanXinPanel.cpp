/*
 * Draws the star charts and the details of one chosen star, and lets it be learnt or the whole be
 * reset. A tap on a star and a change of tab meet in onSelectPoint, which sets curId; texts, marks
 * and buttons then read the star through that id. Learning goes through learnStar and selects the
 * same star again to show its new level. A reset asks first, is then free or paid by an advert,
 * and in both cases ends in ADEnd.
 */
#include "battle/hero/Attributes.h"
#include "config/Amounts.h"
#include "config/C.h"
#include "config/Skills.h"
#include "core/AudioManager.h"
#include "core/pure/Texts.h"
#include "core/widgets/Cells.h"
#include "core/widgets/InReach.h"
#include "core/widgets/ScreenKit.h"
#include "engine/base/Text.h"
#include "engine/object/Task.h"
#include "engine/object/Tween.h"
#include "growth/stars/StarLine.h"
#include "growth/stars/Stars.h"
#include "state/Player.h"
#include "state/service/Adverts.h"

using std::to_string;

namespace {

constexpr int kFirstStars[] = {1, 6, 18, kFirstOfDragon};  // ids, of the four charts
constexpr int kDragonChart = 3;                        // from 0

using Line = std::pair<std::string, std::string>;      // a name and its value

// The value of a star at a level, without sign or unit. One star has a fixed text; for stars 18 to
// 20 the amount is divided by 60, so 120 seconds read as 2.
std::string valueText(const gongfa& star, int level) {
    constexpr int kShield = 14;                        // its levels don't change how long it lasts: see waitsForCover
    const bool minutes = star.id >= 18 && star.id <= 20;  // their values are seconds, shown as minutes
    return star.id == kShield ? "持续15秒" : Helper::figure(shownAmount(star.type, starValueAt(star, level)) / (minutes ? 60 : 1));
}

Line lineAt(const gongfa& star, int level) {
    // Attack and health take name and unit from shenbing_type_dic. Other types take the name from
    // a comma-separated list whose first entry is type 1, so type 3 reads entry 2, and the unit
    // from the star.
    if (star.type != AttrType::baseHP && star.type != AttrType::baseAttack)
        return {text::split(C::attName, ',')[star.type - 1], " + " + valueText(star, level) + star.unit};
    const shenbing_type& kind = SD::shenbing_type_dic.at(star.type);
    return {kind.name, " + " + valueText(star, level) + kind.danwei};
}

List<Line> linesOf(const gongfa& star) {
    if (growsWithConstellations(star)) {               // half a percent for each open point of all heroes; told also unlearnt
        const int points = getUnlockAllHeroMingZuoNumber(game);
        // Whole numbers are divided, so an odd point adds nothing until the next one: 7 points
        // give 3%, 8 give 4%.
        return {{"当前已解锁命座", to_string(points) + "   "}, {star.type == AttrType::gongfa30 ? "气血" : "伤害", "+" + to_string(points / 2) + "%   "}};
    }
    const int level = starLevel(star.id);
    // A star not learnt yet shows what its first level would give, marked as locked below. The
    // next level gets a line of its own only if its text differs, which leaves out a star whose
    // value stays the same.
    List<Line> lines{lineAt(star, std::max(level, 1))};
    if (level == 0) lines[0].second += "（未解锁）";
    else if (!isCompleteActive(star.id))
        if (const std::string next = lineAt(star, level + 1).second; next != lines[0].second) lines.add({"下一级", Helper::getColorName(next, "#7FD3BC")});
    return lines;
}

// Some percentages count on the realm's own value alone. For these: what the next level adds, or at the top level what the star
// gives in all. Else empty.
std::string realGain(const gongfa& star) {
    // A realm value of 0 means that this note doesn't apply to the star's type.
    const double value = realmValue(star.type);
    if (value == 0) return {};
    // The percentage at a level, 0 when unlearnt, so that the first level's gain is its whole
    // value. For stars that grow with constellations the level makes no difference above 0.
    const auto percentAt = [&star](int level) {
        if (level < 1) return 0.0;
        return growsWithConstellations(star) ? getUnlockAllHeroMingZuoNumber(game) / 2 : starValueAt(star, level);
    };
    const int level = starLevel(star.id);
    // With a realm value of 2000 and 5 percent, a complete star tells 100.
    if (isCompleteActive(star.id)) return "按境界数值计，实加" + Helper::figure(value * percentAt(level) / 100);
    // The difference between two levels: with a realm value of 2000, going from 5 to 8 percent
    // tells 60.
    return "按境界数值计，下一级实加" + Helper::figure(value * (percentAt(level + 1) - percentAt(level)) / 100);
}

// A star on its chart. A tap sends "onSelectPoint" upwards.
struct guanxinPointRander : Button {
    int id = 0;                                        // the star
    bool isSmall = false;                              // drawn with the small pictures
    Ref<Image> imgBk, imgSelect;
    Ref<Text> txtStar;
    FIELDS_AFTER(Button, id, isSmall, imgBk, imgSelect, txtStar)

    void made() override {
        // Complete is tested first, since a complete star has a level above 0 too and would
        // otherwise get the picture of one just begun.
        imgBk->shows([this] { return std::string(isSmall ? "img_guanxing_small_" : "img_guanxing_big_") + (isCompleteActive(id) ? "2" : starLevel(id) > 0 ? "3" : "1"); });
        imgSelect->setPicture(isSmall ? "img_guanxing_select_small" : "img_guanxing_select");
        txtStar->shows([this] { return SD::gongfa_Dic.at(id).name; });
        onTap([this] { object().sendUp("onSelectPoint", id); });
    }
};

// Star gazing.
struct GuanXinPanel : Component {
    Ref<TabBar> tabs;
    Ref<Text> txtName, txtLevel, txtDesc, byRealm, txtNeed, txtNeedMoney, txtComplete;
    Ref<Object> listContent;
    Ref<Button> btnGuanXin, btnADResetGuanXin;
    FIELDS(tabs, txtName, txtLevel, txtDesc, byRealm, txtNeed, txtNeedMoney, txtComplete, listContent, btnGuanXin, btnADResetGuanXin)
    static void messages(auto&& on) {
        on("onSelectPoint", &GuanXinPanel::onSelectPoint);
        on("onAdvert", &GuanXinPanel::onAdvert);
    }

    Dict<int, Ref<guanxinPointRander>> cells;          // by star
    int curId = 1;                                     // the chosen star

    const gongfa& star() const { return SD::gongfa_Dic.at(curId); }

    void made() override {
        // Collects the stars before anything is drawn: the loop below looks up the star that
        // another one needs, which may come later in the layout.
        object().eachBelow<guanxinPointRander>([this](guanxinPointRander& cell) { cells[cell.id] = &cell; });
        for (const auto& [id, cell] : cells) {
            cell->imgSelect->visibleIf([this, id = id] { return id == curId; });
            // Draws a line from the needed star to this one, lit by this star's own completion.
            // Local positions are joined, so both stars have to lie under the same parent.
            if (const int need = SD::gongfa_Dic.at(id).need; need > 0)
                addStarLine(nodeBelow(*cell->object().parent(), "lines"), cells.at(need)->object().localPosition(), cell->object().localPosition(),
                            [id = id] { return isCompleteActive(id); });
        }
        // A chart opens with its first star chosen, so the details belong to the chart in view.
        tabs->onChosen([this](int chart) { onSelectPoint(kFirstStars[chart]); });
        // Gives the reason for the lock, or an empty text once the realm is reached.
        tabs->lockedBy(kDragonChart, [] { return game.lv < kDragonRealm ? SD::break_Dic.at(kDragonRealm).name + "方可观测" : ""; });
        txtNeedMoney->shows([this] { return priceText(); });
        txtComplete->visibleIf([this] { return isCompleteActive(curId); });
        btnGuanXin->visibleIf([this] { return !isCompleteActive(curId); }).onTap([this] { learn(); });
        btnADResetGuanXin->onTap([this] { reset(); });
    }

    void shown() override {
        // learn turns the button off for a moment. If the screen was closed during that wait, the
        // button is made usable again here.
        btnGuanXin->pressable = true;
        tabs->choose(0);
    }

    void frame() override {
        const char* price = getIsFreeReset() ? "免费重置" : "广告重置";
        // Without any learnt star there is nothing to pay for, so the label names no price.
        btnADResetGuanXin->label = game.dicGongFa.empty() ? "重置" : price;
    }

    std::string priceText() const {
        // A complete star has no next level to buy, so its price isn't asked for.
        if (isCompleteActive(curId)) return {};
        const std::string words = shortNumber(game.money) + "/" + to_string(starPrice(star()));
        return game.money < starPrice(star()) ? Helper::getColorName(words, "#F58A6C") : words;
    }

    void onSelectPoint(int id) {
        // Set before anything else, because star() reads curId and the lines below describe that
        // star.
        curId = id;
        setAbout(*btnGuanXin, id);                     // a step of the guide may want the button of one star
        const int level = starLevel(id), need = star().need;
        txtName->set(star().name);
        txtLevel->set(level > 0 ? to_string(level) + "/" + to_string(topLevelOf(star())) : "未观星");
        txtDesc->set(star().desc);
        byRealm->set(realGain(star()));
        // The demand disappears once the needed star is complete; a need of 0 means there is none.
        txtNeed->set(need > 0 && !isCompleteActive(need) ? "需先将" + SD::gongfa_Dic.at(need).name + "观至圆满" : "");
        txtNeedMoney->object().parent()->activate(!isCompleteActive(id));
        fillList<attrAddRander>(*listContent, "starAttribute", linesOf(star()), [](attrAddRander& cell, const Line& line) { cell.Init(line.first, line.second); });
    }

    Task learn() {
        shakeScale(cells.at(curId)->object(), 0.2f, 0.1f);
        // learnStar checks and learns in one call. An empty answer means the star has its new
        // level, other words say why not.
        if (const std::string refusal = learnStar(star()); !refusal.empty()) {
            // By learnStar's very words: only the price makes the button shake.
            if (refusal == "铜钱不足") shakeScale(btnGuanXin->object(), 0.2f, 0.2f);
            showTips(refusal);
            co_return;
        }
        // Selecting the same star again rewrites the texts that aren't functions, such as level,
        // lines and gain.
        onSelectPoint(curId);
        btnGuanXin->pressable = false;                 // against double taps
        co_await seconds(0.4f);
        btnGuanXin->pressable = true;
    }

    void reset() {
        if (game.dicGongFa.empty()) return showTips("当前观星未启动无需重置");
        // The answer may come after the panel is gone, so the reference is tested before
        // startOver.
        showConfimPanel("重置后，所有观星从头开始，所花铜钱全数返还。确定重置吗？", [self = Ref<GuanXinPanel>(this)] { if (self) self->startOver(); });
    }

    void startOver() {
        // Without a free reset the stars stay as they are for now. The advert reports back as
        // "onAdvert", and that handler does the reset.
        if (!getIsFreeReset()) return ShowAD({ADType::resetGuanXin, 0, object()});
        ADEnd();
        AddFreeReset();                                // counts it as used
    }

    void onAdvert(AdvertPaid) { ADEnd(); }

    // The reset itself, free or paid by an advert.
    void ADEnd() {
        // resetStars runs inside this line and returns the copper given back, so the tip can't be
        // dropped without dropping the reset.
        showTips("重置完成，返回铜钱 " + to_string(resetStars()));
        AudioManager::PlayUISound("OpenUI");
        // Back to the first chart, whose details are then written anew from the reset levels.
        tabs->choose(0);
    }
};

const Registered<guanxinPointRander> starEntry("guanxinPointRander");
const Registered<GuanXinPanel> entry("GuanXinPanel");

}  // namespace
