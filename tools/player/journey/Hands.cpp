/*
 * Works the game's screens with simulated taps: a name is looked up among the controls in reach,
 * pressed through Player, and time then passes so that the screens can follow. Presses of controls
 * go through press(), which books the earnings first, so the purse is up to date before a tap
 * spends something. Above it, tap() waits, trade() compares belongings, and the list helpers
 * scroll to a cell before tapping in it. Receipts cover other buttons, so the longer sequences
 * clear them between steps. goHome() repeats the way back until the home screen is free, and
 * visit() and fightItOut() rely on it.
 */
#include "player/journey/Hands.h"
#include "battle/flow/FightCtrl.h"
#include "core/effects/Dissolve.h"
#include "engine/base/Text.h"
#include "engine/object/Scene.h"
#include "engine/object/Time.h"
#include "engine/object/World.h"
#include "engine/ui/Kinds.h"
#include "hub/GuideHand.h"
#include "player/OpenBattle.h"
#include "player/Player.h"
#include "state/GameRuning.h"

namespace journey {
namespace {

constexpr double kGlance = 0.45;       // s after a tap: a screen has come in by then

Control* firstInReach(std::initializer_list<std::string_view> names) {
    for (const std::string_view name : names)
        if (Control* control = inReach(name)) return control;
    return nullptr;
}

// A sum that any gain or payment changes: by the factors, what is paid and what is bought don't cancel each other out. onlyID rises
// with each weapon or piece of equipment that comes.
int64_t belongings() {
    int64_t sum = int64_t(game.money) * 3 + game.lingshi * 5 + game.infiWaPian * 7 + game.lv * 11 + game.onlyID * 13 + game.tili * 17;
    for (const auto& [item, count] : game.dicCaiLiao) sum += int64_t(item) * count;
    for (const auto& [sect, points] : game.zongMenData.bangPoint) sum += points * 19;
    for (const auto& [item, weapon] : game.dicShenBin) sum += int64_t(item) * weapon.orginnum;
    return sum;
}

// The first name in reach wins, so an answer in a talk is tapped before the buttons that close it
// or lead on.
Control* receipt() {
    return firstInReach({"GetItemPanel btnClose", "RevealPanel btnClose", "TalkPanel listSelectBtns_1", "TalkPanel btnCloseAll", "TalkPanel btnNext"});
}

Control* wayBack() {
    if (Control* open = receipt()) return open;
    // Buttons that accept come before those that close their windows: closing would decline, and lead back into a battle that the
    // player leaves.
    if (Control* taken = firstInReach({"offlinePanel btnA", "winUI btnA", "btnComfigOK", "btnDropFight", "ConfimPanel btnOK"})) return taken;
    const auto closes = [](Control& control) {         // "lose" finds "Close" and "close"
        const Button* button = dynamic_cast<Button*>(&control);
        return button && (button->sound == "closePanelA" || button->object().name().find("lose") != std::string::npos) && canBePressed(control);
    };
    if (Control* close = frontmost(closes)) return close;
    // Tried only when nothing above is in reach; btnPause stands late, so that a direct exit goes
    // first.
    return firstInReach({"btnExit", "btnExitFailPanel", "btnExitSucessPanel", "btnReturn", "btnBack", "btnOk", "btnOK", "btnSelect",
                         "btnCancel", "btnA", "btnPause", "btnExt"});
}

// An open receipt counts as not being home, which makes goHome() close it before anyone taps the
// home screen.
bool atHome() { return Scene::name() == "Stage" && !LoodingDissolve::isThere() && inReach("HeroPanel/fight/btnAttack") && !receipt(); }

}  // namespace

// Only rises add up, and a drop just lowers the base: copper going 100, 40, 70 from call to call
// earns 30. A gain and a payment between the same two calls would net out, hence the call before
// each press. The first call sets the base and returns zero.
Purse countEarnings() {
    static Purse earned, before{game.money, game.lingshi};
    earned.copper += std::max(0, game.money - before.copper);
    earned.stones += std::max(0, game.lingshi - before.stones);
    before = {game.money, game.lingshi};
    return earned;
}

static bool press(Control* control) {
    countEarnings();
    if (control) Player::press(Pointer::spotOf(control->object()));
    return control;
}

// A null control costs no time, so a loop that waits for one has to let time pass itself.
bool tap(Control* control) { return press(control) && (Player::waitReal(kGlance), true); }

bool tap(std::string_view name) { return tap(inReach(name)); }

// Receipts are read before each name, but not after the last one; a caller who needs the screen
// free then reads them himself. A name with a star has no limit of its own: its button must go out
// of reach for the loop to end.
bool follow(const List<std::string_view>& names) {
    return std::ranges::all_of(names, [](std::string_view name) {
        readReceipts();
        if (!name.ends_with('*')) return tap(name);
        while (tap(inReach(name.substr(0, name.size() - 1)))) {}
        return true;
    });
}

bool trade(std::string_view name) {
    const int64_t before = belongings();
    if (!tap(name)) return false;
    // Read before the comparison, so that whatever changes while the receipts are closed still
    // counts.
    readReceipts();
    return belongings() != before;
}

void tradeAll(std::string_view name, int most) {
    while (most-- > 0 && trade(name)) {}
}

void claimAll(std::string_view list, std::string_view button, int most) {
    const auto offers = [button](Object& cell) {
        return frontmost([button](Control& control) { return isNamed(control.object(), button) && canBePressed(control); }, &cell);
    };
    // The search starts again from the first cell after each claim, since a claim may change the
    // list. A button that stays pressable is stopped by the limit.
    for (int i = 0; i < most && tapIn(findCell(list, offers), button); ++i) readReceipts();
}

ListView* listAt(std::string_view name) {
    return static_cast<ListView*>(frontmost([name](Control& control) { return dynamic_cast<ListView*>(&control) && isNamed(control.object(), name); }));
}

Object* cellOf(std::string_view list, int index) {
    ListView* view = listAt(list);
    if (!view || index < 0 || index >= view->count()) return nullptr;
    view->scrollTo(index);
    Player::waitReal(0.04);            // until a new cell is laid out
    return view->cellAt(index);
}

// Ends at the first index without a cell, or at once when the list isn't in reach. Each cell
// looked at costs 0.04 s, so 50 cells take 2 s. The list stays scrolled to the cell found, ready
// for tapIn().
Object* findCell(std::string_view list, const std::function<bool(Object&)>& wanted) {
    for (int i = 0; Object* cell = cellOf(list, i); ++i)
        if (wanted(*cell)) return cell;
    return nullptr;
}

// Takes null, so that the result of cellOf() or findCell() can be passed on unchecked.
bool tapIn(Object* cell, std::string_view button) {
    if (!cell) return false;
    if (button.empty()) return tap(cell->get<Control>() ? cell->get<Control>() : frontmost(canBePressed, cell));
    return tap(frontmost([button](Control& control) { return isNamed(control.object(), button) && canBePressed(control); }, cell));
}

Control* handsTarget() {
    constexpr double kLook = 0.3, kPatience = 4;       // s
    readReceipts();
    Player::waitReal(kLook);
    const auto target = [] { return GuideHand::current() ? GuideHand::current()->pointsAt() : nullptr; };
    // A message that is in the way is tapped off; otherwise a single frame passes, so the hand is
    // noticed as soon as it points.
    for (const double end = Time::real() + kPatience; !target() && Time::real() < end;)
        if (!tap("MessagePanel btnOK")) Player::frame();
    return target();
}

void readReceipts() {
    constexpr int kMost = 200;
    for (int i = 0; i < kMost; ++i) {
        const auto waits = [](Control& control) { return control.object().name() == "GetItemPanel" || control.object().name() == "RevealPanel"; };
        if (tap(receipt())) continue;
        // The panel may be there before its button can be reached; returning now would leave it
        // open over the next tap.
        if (!frontmost(waits)) return;
        Player::waitReal(0.2);                         // the receipt still unfolds
    }
}

void goHome() {
    constexpr double kLongest = 240;   // s; the opening story takes long
    for (const double end = Time::real() + kLongest; !atHome();) {
        if (Time::real() > end) throw Failure("he finds no way home from the scene " + std::string(Scene::name()));
        // The order matters: a card or talk of the battle is tried only when no way back is in
        // reach. Nothing is tapped while the dissolve is there.
        const bool answers = !LoodingDissolve::isThere() && (tap(wayBack()) || (game.fightCtrl && (takeCard() || endTalk())));  // a battle may ask first
        if (!answers) Player::waitReal(0.3);
    }
}

bool visit(std::string_view button) {
    goHome();
    return tap("HeroPanel " + std::string(button));
}

bool battleBegins() {
    constexpr double kLongest = 6;
    for (const double end = Time::real() + kLongest; Time::real() < end; Player::frame())
        if (game.fightCtrl && game.fightCtrl->inited) return true;
    return false;
}

static void fightOn(double longest) {
    const auto runs = [] { return game.fightCtrl && game.fightCtrl->inited && game.fightCtrl->result.empty(); };
    for (const double end = Time::real() + longest; runs() && Time::real() < end;) {
        Player::run("auto 2");
        Player::frame();               // `auto` plays none when it leaves the herb valley
        tap(inReach("muzhuSelectEntriesPanel btnOk"));
        // Pressed without the wait of tap(), so that the fight isn't held up after each skill.
        for (const char* skill : {"topUI/btnHeroSkill1", "topUI/btnShenBing"}) press(inReach(skill));
    }
}

bool revive() {
    constexpr double kAdvert = 5;      // s
    Player::waitReal(3);               // until the result's window has come in
    if (!game.fightCtrl || game.fightCtrl->result != "lost" || !tap("winUI btnB")) return false;
    Player::waitReal(kAdvert);
    return true;
}

// Each revival starts a new round with the full time, so the whole can last longer than the limit
// given. A fight that runs out of time has no result and counts as not won.
bool fightItOut(bool revives, double longest) {
    do fightOn(longest);
    while (revives && revive());
    // Read before goHome(), which leaves the battle and with it the result.
    const bool won = game.fightCtrl && game.fightCtrl->result == "won";
    Player::waitReal(3);               // as in revive()
    goHome();
    return won;
}

}  // namespace journey
