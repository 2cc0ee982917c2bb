#include "engine/object/Scene.h"
#include "hub/HubFeatures.h"
#include "player/Player.h"
#include "player/journey/Chores.h"
#include "player/journey/Hands.h"
#include "sect/Guide.h"

// dots: the player as he is follows each red dot of the home screen from button to button and does what stands at its end,
// until it has gone out or has led him elsewhere: into a battle, a story, the cave. It tells the ways.

namespace {

using namespace journey;

constexpr std::string_view kPaid = "btnJuanXian/Armature";  // the sect's dot for donations: home shows none for them

bool isAtHome(const Control& control) {                // but not in the menu of the lesser buttons
    const std::string path = control.object().path();
    return path.find("Canvas/HeroPanel/") != path.npos && path.find("/hleperPanel/") == path.npos;
}

// A red dot lies on the button, or beside it on a card: that of a stage's chest isn't the stage's.
Control* buttonOf(const RedDot& dot) {
    Object* holder = dot.object().parent();
    if (Button* on = holder->get<Button>()) return on;
    Control* beside = frontmost(canBePressed, holder);
    return beside ? beside : holder->getAbove<Button>();
}

class DotTrail {
public:
    explicit DotTrail(std::string_view button) : button(button) {}

    // Follows the dots from home as far as something leads on; true: into another scene.
    bool leadsAway() {
        constexpr int kMostTaps = 12;
        const std::string home(Scene::name());
        way = button;
        hasActed = false;
        opened.clear();
        visit(button);
        for (int taps = 0; taps < kMostTaps; ++taps) {
            Player::waitReal(1);
            if (Scene::name() != home) return true;
            readReceipts();
            Control* next = nextStep();
            if (!next) break;
            ++taken[next->object().path()];
            if (next->object().name().starts_with("tab")) opened.add(next->object().path());
            way += " > " + next->object().name();
            tap(next);
        }
        return false;
    }
    std::string way;                   // the names of all that was tapped on this walk, joined by " > "

private:
    int timesTaken(const Control& control) const { return taken.get(control.object().path(), 0); }

    // First what may open on the way and has no mark: questions, talks, and choices of which any will do.
    Control* nextStep() {
        for (const std::string_view answer : {"listSelectBtns_1", "TalkPanel btnCloseAll", "btnCloseEnding", "ConfimPanel btnOK", "ButtonOk",
                                              "btnHechengOk/ready", "alllistHeChengCaiLiaoContent cell1", "joinZMPanel btnJoin", "joinZMPanel listContent/cell1"})
            if (Control* control = inReach(answer)) return control;
        if (Control* opens = inReach("ZMPanel opens")) return opens;           // a building of the sect
        if (Control* guided = sect::guide::nextTap()) return guided;
        if (hasActed) return nullptr;
        if (Control* marked = leastTaken()) return marked;
        hasActed = true;               // no mark leads on: presses the golden button of the screen that they led to
        return frontmost([](Control& control) {
            const Button* button = dynamic_cast<Button*>(&control);
            return button && button->surface == "gold" && !isAtHome(control) && canBePressed(control);
        });
    }

    // The marked button that was taken least, so that two never send him to and fro, and of equal ones the frontmost; a tab once, as then
    // something can be done there.
    Control* leastTaken() const {
        Control* least = nullptr;
        frontmost([&](Control& control) {
            const RedDot* dot = dynamic_cast<RedDot*>(&control);
            Control* on = dot && !dot->object().path().ends_with(kPaid) ? buttonOf(*dot) : nullptr;
            const bool leadsOn = on && canBePressed(*on) && !isOpenTab(*on) && !opened.contains(on->object().path()) && !isAtHome(*on);
            if (leadsOn && (!least || timesTaken(*on) <= timesTaken(*least))) least = on;
            return false;
        });
        return least;
    }

    std::string_view button;           // of the home screen
    Dict<std::string, int> taken;      // how often each control was tapped, by its path, on all walks
    List<std::string> opened;          // tabs, on this walk
    bool hasActed = false;             // a golden button was looked for: the walk ends after it
};

std::string followDots(const List<std::string>&) {
    std::string told;
    for (const Feature& feature : hubFeatures()) told += followDot(feature.button);
    return told;
}

[[maybe_unused]] const bool known = [] {
    Player::add("dots", 0, 0, followDots);
    return true;
}();

}  // namespace

static bool isLit(std::string_view button) {
    bool lit = false;
    if (Control* control = inReach("HeroPanel " + std::string(button))) control->object().eachBelow<RedDot>([&lit](RedDot&) { lit = true; }, false);
    return lit;
}

std::string journey::followDot(std::string_view button) {
    constexpr double kMarksLook = 2.5; // s, until home has looked anew
    constexpr int kMostWalks = 200;    // a rich player has a hundred pieces to lower
    std::string told;
    DotTrail trail(button);
    goHome();
    for (int walks = 0; isLit(button); ++walks) {
        if (walks == kMostWalks) throw Failure("its red dot stays: " + trail.way);
        makeTalisman();                // the marks can't show how a rune is dragged
        const bool away = trail.leadsAway();
        told += trail.way + (away ? " > " + std::string(Scene::name()) : "") + "\n";
        if (away) return Player::run("home"), told;
        goHome();
        Player::waitReal(kMarksLook);
    }
    return told;
}
