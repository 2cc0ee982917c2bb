#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "config/StageType.h"
#include "engine/base/Random.h"
#include "engine/object/Time.h"
#include "engine/object/World.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Kinds.h"
#include "player/Debts.h"
#include "player/LoggedErrors.h"
#include "player/Player.h"
#include <fstream>
#include <map>

// monkey STEPS SEED [TALLY]: taps whatever can be pressed, first what it has seldom pressed. An error in the log ends it,
// and so does a balance below zero, or a place without a way home. TALLY: a file in which it keeps count, see readTally.

namespace {

constexpr double kPatience = 30;       // s without anything to press; an advert or a load takes less
constexpr int kLongestStay = 200, kLongestBattle = 40;  // taps until it wants to go home
constexpr int kLongestWayHome = 1000;  // a trial begins with some thirty choices
constexpr int kTapsTold = 12;          // the last ones, when it fails

// What is in sight.
struct Reach {
    List<Control*> controls;           // covered ones too
    List<Scroll*> lists;
};

void gather(Object& object, Reach& reach) {
    if (!object.shown()) return;
    eachControl(object, [&](Control& control) {
        if (control.acts()) reach.controls.add(&control);
        if (Scroll* list = dynamic_cast<Scroll*>(&control)) reach.lists.add(list);
    });
    object.eachChild([&](Object& child) { gather(child, reach); });
}

bool pressable(Control* control) { return Pointer::refusal(*control).empty(); }

// The cells of a list are of one kind: a long list shall not take all taps.
std::string kindOfPath(std::string path) {
    std::erase_if(path, [](char c) { return c >= '0' && c <= '9'; });
    return path;
}

bool atHome() {
    Reach reach;
    if (Object* corner = Object::findInScene("Canvas/HeroPanel/fight")) gather(*corner, reach);
    return std::ranges::any_of(reach.controls, pressable);
}

// By its sound or name it looks like a way out of a screen, or like the answer to a question on that way.
bool mayLeadOut(const Control& control) {
    const Button* button = dynamic_cast<const Button*>(&control);
    if (!button) return false;
    // The words lack their first letter, which is large in some names and small in others.
    const auto has = [&](const char* word) { return control.object().name().find(word) != std::string::npos || button->label.find(word) != std::string::npos; };
    return button->sound == "closePanelA" ||
           std::ranges::any_of(std::array{"lose", "xit", "ack", "eturn", "eave", "ause", "Stop", "Skip", "Ok", "Login", "返回", "离开", "退出", "放弃", "前往", "确"}, has);
}

bool fighting() {
    const FightCtrl* fight = game.fightCtrl.get();
    return fight && fight->inited && fight->result.empty() && fight->chinfo->HP > 0 && !game.isFightStop && Time::scale() > 0;
}

class Monkey {
public:
    explicit Monkey(uint64_t seed) : chance(seed) {}

    void step() {
        planStay();
        if (fighting()) moveBattleOn();
        tap(choose());
        if (oneIn(8)) moveList();
        if (oneIn(8)) touchAnywhere();
        Player::waitReal(chance.real(0, 0.4f));
        if (oneIn(25)) Player::frame(true);  // drawing has faults of its own
        if (Log::errors() > errorsBefore) fail("an error was logged: " + loggedErrors().back());
        if (const List<std::string> owed = debts(); !owed.empty()) fail(owed[0]);
    }

    // A tally has a line "COUNT CONTROL" for each control pressed, so that a monkey can go on after a restart.
    void readTally(const std::string& path) {
        std::ifstream file(path);
        std::string name;
        for (int count; file >> count && std::getline(file >> std::ws, name);) note(name, count);
    }
    void writeTally(const std::string& path) const {
        std::ofstream file(path);
        for (const auto& [name, count] : presses) file << count << ' ' << name << '\n';
        if (!file.flush()) throw Failure("can't write " + path);
    }
    std::string report() const { return std::to_string(taps.count()) + " taps on " + std::to_string(presses.count()) + " controls"; }

private:
    bool oneIn(int count) { return chance.whole(1, count) == 1; }
    template <class T>
    T anyOf(const List<T>& all) { return all[chance.whole(0, all.count() - 1)]; }

    void note(const std::string& path, int count) { presses[path] += count, pressesOfKind[kindOfPath(path)] += count; }

    void planStay() {
        const bool fought = std::exchange(inBattle, bool(game.fightCtrl));
        if (fought && !inBattle) stay = std::max(stay, 0);  // the way home begins anew: a battle may have lain on it
        if (atHome()) stay = chance.whole(1, kLongestStay);
        if (game.fightCtrl && stay > kLongestBattle) stay = chance.whole(1, kLongestBattle);
        if (--stay < -kLongestWayHome) fail("there is no way home");
    }

    // Taps alone would take thousands to see a battle through.
    void moveBattleOn() {
        if (stay > 0) {
            if (oneIn(4)) Player::run(oneIn(2) ? "auto 3" : "slay");
        } else if (game.fightCtrl->curStage().type == StageType::Road && oneIn(2)) {
            Player::run("end won");    // opens the road's result: other modes have their own
        } else if (oneIn(8)) {
            Player::run("fall");
        }
    }

    static Reach inSight() {
        Reach reach;
        for (int i = 0; i < World::roots().count(); ++i) gather(*World::roots().at(i), reach);
        return reach;
    }

    // The lower, the sooner it is pressed. Mostly what was seldom pressed; on the way home, what may lead out.
    double dislike(const Control& control) {
        if (stay < 0) return chance.unit() * (mayLeadOut(control) ? 0.05 : 1);
        const std::string path = control.object().path();
        return (chance.unit() + 0.2) * (1 + presses.get(path, 0) + pressesOfKind.get(kindOfPath(path), 0) / 3.0);
    }

    Control& choose() {
        for (const double end = Time::real() + kPatience; Time::real() < end; Player::waitReal(0.1)) {
            std::multimap<double, Control*> ranked;
            for (Control* control : inSight().controls) ranked.emplace(dislike(*control), control);
            for (const auto& [rank, control] : ranked)
                if (pressable(control)) return *control;
        }
        fail("nothing can be pressed");
    }

    void tap(Control& control) {
        static const List<std::string> kTyped{"青云", "0", "-1", "99999999999", " ", "<b>'\"\\", "一二三四五六七八九十一二三四五六七八九十"};
        taps.add(control.object().path());
        note(taps.back(), 1);
        Player::press(Pointer::spotOf(control.object()), oneIn(20) ? 1 : 0);
        if (Input::current()) Pointer::type(anyOf(kTyped));
    }

    // What a list holds further down can't be pressed until it is moved.
    void moveList() {
        if (const List<Scroll*> lists = inSight().lists; !lists.empty()) anyOf(lists)->setShare(chance.real(0, 1));
    }

    // For what is no control: things in the world, the joystick, what can be dragged.
    void touchAnywhere() {
        const auto anywhere = [&] { return Vec2{chance.real(0, Canvas::screenSize().x), chance.real(0, Canvas::screenSize().y)}; };
        const Vec2 from = anywhere();
        if (oneIn(3)) Player::drag(from, anywhere(), 0.2);
        else Player::press(from);
    }

    [[noreturn]] void fail(const std::string& what) const {
        std::string told = what + "; after " + std::to_string(taps.count()) + " taps, at last on";
        for (int i = std::max(0, taps.count() - kTapsTold); i < taps.count(); ++i) told += " " + taps[i];
        throw Failure(told);
    }

    Random chance;                     // its own: the game's stays as it would be
    List<std::string> taps;
    Dict<std::string, int> presses, pressesOfKind;
    int stay = kLongestBattle;         // taps left until it wants to go home; below 0: so long it has wanted to
    bool inBattle = false;
    const int errorsBefore = Log::errors();
};

std::string play(const List<std::string>& words) {
    Monkey monkey(uint64_t(Player::whole(words[1])));
    if (words.count() > 2) monkey.readTally(words[2]);
    for (int left = Player::whole(words[0]); left > 0; --left) monkey.step();
    if (words.count() > 2) monkey.writeTally(words[2]);
    return monkey.report();
}

[[maybe_unused]] const bool known = [] {
    Player::add("monkey STEPS SEED [TALLY]", 2, 3, play);
    return true;
}();

}  // namespace
