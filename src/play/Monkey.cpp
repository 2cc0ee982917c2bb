/*
 * Plays at random to find errors. Each step collects the controls that are shown under the world's
 * roots, presses one, now and then moves a list, and then looks whether the log has gained errors.
 * Every choice is drawn from one generator seeded by the command, so adding or reordering a draw
 * changes what a known seed plays.
 */
#include "engine/base/Random.h"
#include "engine/object/Time.h"
#include "engine/object/World.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Kinds.h"
#include "play/LoggedErrors.h"
#include "play/Player.h"
#include <set>

// monkey STEPS SEED: taps whatever can be pressed. An error in the log ends it, and so does a screen without a way on.

namespace {

constexpr double kPatience = 30;       // s without anything to press; an advert or a load takes less
constexpr int kTapsTold = 8;

// Plain pointers, to be used before the next frame, which may remove the objects. They are
// gathered anew for each step.
struct Reach {
    List<Control*> pressable;
    List<Scroll*> lists;
};

// A hidden object ends its whole branch. Lists are collected even when they can't be pressed
// themselves.
void gather(Object& object, Reach& reach) {
    if (!object.shown()) return;
    eachControl(object, [&](Control& control) {
        if (control.acts() && Pointer::refusal(control).empty()) reach.pressable.add(&control);
        if (Scroll* list = dynamic_cast<Scroll*>(&control)) reach.lists.add(list);
    });
    object.eachChild([&](Object& child) { gather(child, reach); });
}

class Monkey {
public:
    explicit Monkey(uint64_t seed) : chance(seed) {}

    void step() {
        // Never without a pressable control: the wait fails otherwise, and anyOf() needs at least
        // one entry.
        const Reach reach = waitForSomething();
        // What a list holds further down can't be pressed until it is moved.
        const Ref<Scroll> list = !reach.lists.empty() && chance.whole(1, 8) == 1 ? anyOf(reach.lists) : nullptr;
        tap(*anyOf(reach.pressable));
        // The tap has run two frames and may have changed the screen, hence a Ref that is tested
        // here rather than the plain pointer from `reach`.
        if (list) list->setShare(chance.real(0, 1));
        Player::waitReal(chance.real(0, 0.4f));
        if (const List<std::string> errors = loggedErrors(); errors.count() > errorsBefore) fail("an error was logged: " + errors.back());
    }
    std::string report() const {
        // The set drops repeated paths: taps on A, B and A are told as 3 taps on 2 controls.
        return std::to_string(taps.count()) + " taps on " + std::to_string(std::set(taps.begin(), taps.end()).size()) + " controls";
    }

private:
    template <class T>
    T anyOf(const List<T>& all) { return all[chance.whole(0, all.count() - 1)]; }

    Reach waitForSomething() const {
        for (const double end = Time::real() + kPatience; Time::real() < end; Player::waitReal(0.1)) {
            Reach reach;
            for (int i = 0; i < World::roots().count(); ++i) gather(*World::roots().at(i), reach);
            if (!reach.pressable.empty()) return reach;
        }
        fail("nothing can be pressed");
    }

    void tap(Control& control) {
        static const List<std::string> kTyped{"青云", "0", "-1", "99999999999", " ", "<b>'\"\\", "一二三四五六七八九十一二三四五六七八九十"};
        // Noted before the press, because the control may be gone once the frames have run.
        taps.add(control.object().path());
        Pointer::press(0, Pointer::spotOf(control.object()));
        // The press and the release each get a frame of their own, so that the game meets them one
        // after the other.
        Player::frame();
        Pointer::release(0);
        Player::frame();
        if (Input::current()) Pointer::type(anyOf(kTyped));
    }

    [[noreturn]] void fail(const std::string& what) const {
        std::string told = what + "; after " + std::to_string(taps.count()) + " taps, at last on";
        // After 20 taps this names those from index 12 to 19; after 3 it starts at 0 and names
        // all.
        for (int i = std::max(0, taps.count() - kTapsTold); i < taps.count(); ++i) told += " " + taps[i];
        throw Failure(told);
    }

    Random chance;                     // its own: the game's stays as it would be
    List<std::string> taps;
    // Errors logged before the monkey began don't count against it.
    const int errorsBefore = loggedErrors().count();
};

std::string play(const List<std::string>& words) {
    Monkey monkey(uint64_t(toInt(Player::number(words[1]))));
    for (int left = toInt(Player::number(words[0])); left > 0; --left) monkey.step();
    return monkey.report();
}

[[maybe_unused]] const bool known = [] {
    Player::add("monkey STEPS SEED", 2, 2, play);
    return true;
}();

}  // namespace
