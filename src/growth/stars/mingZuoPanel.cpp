/*
 * Draws the constellation of the chosen hero as points joined by lines and lets the player open
 * the next one. Opening the panel sets the scene and begins the constellation, then fresh builds
 * points and lines from the level. A tap on a point leads to showPoint, which offers the button
 * only for the next point; openPoint leaves checks, payment and saving to openNextPoint and draws
 * all anew if that succeeds. The panel keeps no copy of the progress but asks constellationLevel
 * each time. For one hero it also has a switch, which is read when the panel opens and stored when
 * it closes.
 */
#include "config/Items.h"
#include "core/widgets/ScreenKit.h"
#include "growth/stars/StarLine.h"
#include "growth/stars/Stars.h"
#include "state/Counters.h"
#include "state/Saves.h"
#include "state/service/HeroChoice.h"

using std::to_string;

namespace {

// Also the length of each row in kLayouts. placeOf doesn't check its index, so fresh stops
// counting here.
constexpr int kPoints = 8;                             // the most that a hero has
constexpr int kTileHero = 15;                          // finds tiles; his perks wait for a button, unless the switch here is on
// The row is chosen by isAdvanced, the place in it by the point's index less one.
constexpr Vec2 kLayouts[2][kPoints] = {                // where the points stand
    {{51, 256}, {-85, 78}, {64, -135}, {271, -26}, {192, 170}, {413, 156}, {483, -52}, {483, -208}},
    {{-34, -153}, {-85, 78}, {66, 246}, {259, 118}, {157, -16}, {300, -176}, {518, -128}, {484, 93}}};  // of advanced forms

// Points open strictly in order, so the level alone tells the state of each: at level 3 the points
// 1 to 3 are open, 4 is next, and 5 is neither.
bool hasOpenPoint(int index) { return constellationLevel() >= index; }
bool isNextPoint(int index) { return index == constellationLevel() + 1; }

// What a point looks like: the first word that its description holds decides.
struct Emblem {
    const char *word, *colour, *sign;                  // "": any description; colour and sign: of a picture "badge:COLOUR:SIGN"
};
// Order matters, as words are sought anywhere in the description: "雷龙" must stand before "雷", and
// "剑气" and "御剑" before "剑", or the shorter word would win. The empty word has to stay last, since
// it fits everything and would hide the rows after it.
constexpr Emblem kEmblems[] = {
    {"暴击", "gold", "targeted"},         {"冰", "water", "snowflake-1"},       {"雷龙", "thunder", "dragon-head"},
    {"雷", "thunder", "lightning-trio"},  {"闪电", "thunder", "lightning-arc"}, {"火", "fire", "flame"},             {"灼烧", "fire", "flame"},
    {"毒", "poison", "poison-bottle"},    {"异常", "poison", "poison-bottle"}, {"流血", "blood", "bleeding-wound"}, {"复生", "blood", "heart-wings"},
    {"复活", "blood", "heart-wings"},     {"不死", "blood", "heart-wings"},    {"免于一死", "blood", "heart-wings"}, {"恢复", "blood", "heart-plus"},
    {"回复", "blood", "heart-plus"},      {"治疗", "blood", "heart-plus"},     {"减免", "ash", "checked-shield"},   {"受到的伤害", "ash", "checked-shield"},
    {"避开", "ash", "sprint"},            {"施展", "sword", "magic-swirl"},    {"加快", "gold", "hourglass"},       {"拾取", "gold", "magnet"},
    {"铜钱", "gold", "cash"},             {"灵石", "gold", "spirit-stone"},    {"瓦片", "gold", "cash"},            {"坊市", "gold", "cash"},
    {"侍", "wood", "minions"},            {"召", "wood", "minions"},           {"木", "wood", "oak-leaf"},          {"水", "water", "droplets"},
    {"剑气", "sword", "sword-array"},     {"剑阵", "sword", "sword-array"},    {"御剑", "sword", "winged-sword"},   {"剑", "sword", "spinning-sword"},
    {"神兵", "gold", "energy-sword"},     {"符", "gold", "charm"},             {"气血", "blood", "hearts"},         {"", "fire", "crossed-swords"}};

std::string pointPicture(int index) {
    const std::string& words = constellationPoint(index)->desc;
    // Can be dereferenced without a test, because the last row's empty word is found in any
    // string.
    const Emblem& emblem = *std::ranges::find_if(kEmblems, [&](const Emblem& one) { return words.find(one.word) != std::string::npos; });
    // A point not yet open keeps its sign and loses only its colour.
    return std::string("badge:") + (hasOpenPoint(index) ? emblem.colour : "ash") + ":" + emblem.sign;
}

// Why the point does nothing for the hero as he is equipped; empty: it works.
std::string whyIdle(const mingZuo& row) {
    const std::string lacked = lackedBy(row);
    if (lacked.empty()) return {};
    const std::string words = "它要靠" + lacked + "起作用，你还没有装备。";
    const std::string source = sourceOfLacked(row);
    // Without a source, as when the player owns a fitting item and has only to wear it, the
    // sentence stands alone.
    return source.empty() ? words : words + "\n" + source;
}

// The constellation of the chosen hero.
struct mingZuoPanel : Component {
    Ref<Image> backdrop;
    Ref<Object> curHeroPic, lines, listAllPoint, tipsPanel, imgXiuLian, imgXiuLianTips, imgYinXinTips;
    Ref<Text> txtHero, txtTodayWaPianNum;
    Ref<Balance> txtYeNum;                             // the material
    Ref<Toggle> togAutoLingLi;
    Ref<Button> btnYinXinTips, btnXiuLian;
    Ref<Price> pointPrice;
    Ref<Burst> burst;
    FIELDS(backdrop, curHeroPic, lines, listAllPoint, tipsPanel, imgXiuLian, imgXiuLianTips, imgYinXinTips, txtHero, txtTodayWaPianNum, txtYeNum,
           togAutoLingLi, btnYinXinTips, btnXiuLian, pointPrice, burst)

    static bool isAdvanced() { return game.curHero->under > 0; }
    // The bool serves as the index of the row: false is 0, true is 1. Points count from 1, the
    // array from 0.
    static Vec2 placeOf(int index) { return kLayouts[isAdvanced()][index - 1]; }

    void made() override {
        btnYinXinTips->onTap([this] { explainMaterial(); });
        btnXiuLian->onTap([this] { openPoint(); });
    }

    void shown() override {
        backdrop->setPicture(isAdvanced() ? "btn_hero_mingzuo_bg_2" : "btn_hero_mingzuo_bg");
        txtTodayWaPianNum->set("今日获得瓦片数：" + to_string(getTodayDoNum(game, DayCounter::TilesFound)) + "/5");  // the limit of WinBonuses.cpp
        // Read back from the settings each time, since hidden may have cleared the flag after a
        // look at another hero.
        game.bCloseShouDongUpgrade = myPlayerPrefs::GetInt("bCloseShouDongUpgrade") == 1;
        togAutoLingLi->set(game.bCloseShouDongUpgrade);  // on: choices of perks open by themselves
        togAutoLingLi->object().parent()->activate(game.curHero->id == kTileHero);
        txtYeNum->item = getMingZuoCailiaoId();
        imgYinXinTips->activate(false);
        constexpr float kFigureScale = 80;
        makeHeroFigure(game, game.curHero->id, *curHeroPic, {}, kFigureScale);
        // Comes before fresh, so that the free first point is already drawn as open. A hero
        // without any points is left at level 0.
        if (constellationPoint(1)) beginConstellation();
        fresh();
    }

    void hidden() override {
        // curHero may be null by the time the panel closes, hence the test.
        const bool his = game.curHero && game.curHero->id == kTileHero;
        // On purpose a look at another hero's points turns the opening of perks by themselves off, until the game starts anew or
        // the points of kTileHero are looked at.
        game.bCloseShouDongUpgrade = his && togAutoLingLi->on;
        // Stored only for this hero. A visit to another one clears the flag but not the setting,
        // from which shown can restore it.
        if (his) myPlayerPrefs::SetInt("bCloseShouDongUpgrade", togAutoLingLi->on);
    }

    void fresh() {
        // Asks for points from 1 upwards until the hero has no more, so a constellation may be
        // shorter than kPoints.
        List<int> points;
        while (points.count() < kPoints && constellationPoint(points.count() + 1)) points.add(points.count() + 1);
        txtHero->set(game.curHero->name + "  " + to_string(constellationLevel()) + "/" + to_string(points.count()));
        // addStarLine adds a new cell at each call, so without this every redraw would lay another
        // set of lines over the old.
        lines->eachChild([](Object& old) { old.destroy(); });
        fillList<Button>(*listAllPoint, "mingZuoPoint", points, [this](Button& point, int index) {
            point.object().setLocalPosition(placeOf(index));
            point.onTap([this, index] { showPoint(index); });
            Image& emblem = partOf<Image>(point.object(), "Image11");
            emblem.setPicture(pointPicture(index));
            // Only points beyond the next one are dimmed; the next is already at full brightness,
            // though its badge is still ash.
            emblem.tint = hasOpenPoint(index) || isNextPoint(index) ? kWhite : Colour{0.62f, 0.68f, 0.76f, 1};
            partOf<Text>(point.object(), "txtName").set(constellationPoint(index)->name);
            nodeBelow(point.object(), "glow").activate(hasOpenPoint(index));
            nodeBelow(point.object(), "next").activate(isNextPoint(index));
            nodeBelow(point.object(), "mark").activate(isNextPoint(index) && canOpenPoint());
            // Each point draws the line that leads to it from the one before, so the first has
            // none. The line turns bright with its far end: at level 3 the line from 2 to 3 is
            // bright, that from 3 to 4 isn't.
            if (index > 1) addStarLine(*lines, placeOf(index - 1), placeOf(index), [index] { return hasOpenPoint(index); });
        });
    }

    // index must be a point that the hero has, as the row isn't tested for null; the taps set up
    // in fresh pass only such ones.
    void showPoint(int index) {
        const mingZuo& row = *constellationPoint(index);
        tipsPanel->activate(true);
        partOf<Image>(*tipsPanel, "ImageIcon").setPicture(pointPicture(index));
        partOf<Text>(*tipsPanel, "TextName").set(row.name);
        partOf<Text>(*tipsPanel, "TextDesc").set(row.desc);
        partOf<Text>(*tipsPanel, "TextNeeds").set(whyIdle(row));
        nodeBelow(*tipsPanel, "opened").activate(hasOpenPoint(index));
        // Three cases that exclude each other: open shows a mark, next the button, anything
        // farther the hint.
        imgXiuLian->activate(isNextPoint(index));
        imgXiuLianTips->activate(!hasOpenPoint(index) && !isNextPoint(index));
        // nextPointPrice knows only the price of the next point, so it is asked for no other.
        if (isNextPoint(index)) pointPrice->shows([price = nextPointPrice()] { return price; });
    }

    void openPoint() {
        // After a refusal the tips stay open, and the points are left as they are.
        if (const std::string refusal = openNextPoint(); !refusal.empty()) return showTips(refusal);
        fresh();
        tipsPanel->activate(false);
        showSuccess("命座参悟成功");
        // The level has already risen, so it is the index of the point just opened. placeOf is
        // relative to the list of points, whose own position is therefore added.
        burst->object().setLocalPosition(listAllPoint->localPosition() + placeOf(constellationLevel()));
        constexpr int kGold = 5;                       // quality
        burst->play(kGold, 0, Burst::kAtOnce);
    }

    void explainMaterial() {
        // The first hero has a material of his own, and a line of text tells where it comes from.
        // For the others the details of the item open, which shown hides again.
        if (game.curHero->id == 1) return showTips(itemRow(getMingZuoCailiaoId()).name + " 可在关卡通关奖励中获得");
        imgYinXinTips->activate(true);
        partOf<DetailHead>(*imgYinXinTips, "head").showItem(getMingZuoCailiaoId());
    }
};

const Registered<mingZuoPanel> entry("mingZuoPanel");

}  // namespace
