#include "engine/object/Loop.h"
#include "engine/object/Guard.h"
#include "engine/object/Scene.h"
#include "engine/object/Strides.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"
#include "engine/object/World.h"
#include <array>

namespace {

struct Joined {                        // by Loop::on()
    const char* name;
    std::function<void()> action;
};
std::array<std::vector<Joined>, size_t(Phase::Draw) + 1> joined;  // by phase
bool ending = false, repeated = false; // asked for by quit() and again()

ScaledClocks& clocks = Time::clocks;
double real = 0, frameStart = 0;       // frameStart: on the scaled clock
float scaleNow = 1, realDeltaNow = 0;
uint64_t frameCount = 0;

void run(Phase phase) {
    for (const Joined& one : joined[size_t(phase)]) {
        try { one.action(); } catch (...) { reportError("loop", one.name, nullptr); }
    }
    Tasks::resumeEnded();
}

void runSteps(double scaledSeconds) {
    clocks.rest += scaledSeconds;
    int count = 0;
    while (clocks.rest + 1e-9 >= Time::kStep && scaleNow > 0) {  // 1e-9: sums of seconds are rounded
        if (count++ == Time::kMostSteps) break;
        clocks.rest = std::max(0.0, clocks.rest - Time::kStep);
        clocks.inStep = true;
        clocks.stepped += Time::kStep;
        Strides::begin();
        World::startNew();
        World::runSteps();
        run(Phase::Contacts);
        Tasks::look(Tasks::When::AfterStep);
        World::advanceTimers();
        Strides::end();
        clocks.inStep = false;
    }
    // More steps were due, or one of them stopped the game's time: what is left of the frame's time is dropped.
    if (count > Time::kMostSteps || (count && scaleNow <= 0)) clocks.rest = 0;
    Strides::since(clocks.rest);
}

}  // namespace

double Time::real() { return ::real; }
float Time::realDelta() { return realDeltaNow; }
float Time::scale() { return scaleNow; }
void Time::setScale(float scale) { scaleNow = std::max(0.f, scale); }
uint64_t Time::frames() { return frameCount; }
uint64_t Time::steps() { return World::stepNumber(); }

static int wantedRate = 60;
int Time::frameRate() { return wantedRate; }
void Time::setFrameRate(int perSecond) { wantedRate = clamp(perSecond, 10, 240); }

void Loop::frame(double seconds, bool draw) {
    ++frameCount;
    if (std::exchange(repeated, false)) seconds = 0;
    real += seconds;
    realDeltaNow = float(seconds);
    run(Phase::Input);
    run(Phase::Loads);

    runSteps(seconds * scaleNow);
    clocks.delta = float(Time::now() - frameStart);
    frameStart = Time::now();

    World::startNew();
    World::runFrames();
    Tasks::resumeEnded();
    Tasks::look(Tasks::When::InFrame);
    // Unlike waits, timers tick between steps too, though no more often; and an after(0) comes even while time stands still.
    World::advanceTimers();
    Tweens::advance();
    Tasks::resumeEnded();
    run(Phase::Animations);
    World::runLateFrames();
    Tasks::resumeEnded();
    run(Phase::Camera);
    run(Phase::Layout);
    Tasks::look(Tasks::When::EndOfFrame);
    run(Phase::End);
    if (draw && !Scene::leaving()) run(Phase::Draw);   // whoever leaves has cleared parts of the old scene already

    Scenes::switchNow();
    Tasks::resumeEnded();
    World::free();
}

void Loop::on(Phase phase, const char* name, std::function<void()> action) {
    joined[size_t(phase)].push_back({name, std::move(action)});
}
void Loop::again() { repeated = true; }
void Loop::quit() { ending = true; }
bool Loop::quitting() { return ending; }

void Loop::clear() {
    World::clear(false);               // the scene first: it may still use what survives it
    World::clear(true);
    Tasks::clear();
    World::free();
    scaleNow = 1;
    clocks.rest = 0;
    frameStart = Time::now();
    ending = repeated = false;
}
