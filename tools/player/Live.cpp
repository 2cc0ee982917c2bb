#include "player/Live.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "engine/draw/Batch.h"
#include "engine/draw/Pictures.h"
#include "engine/net/Http.h"
#include "engine/object/Loop.h"
#include "engine/object/Time.h"
#include "engine/ui/Ground.h"
#include "player/Player.h"
#include <chrono>
#include <ctime>
#include <thread>

namespace {

List<std::string> seen;                // flaws, each once
double longest = 0;                    // ms of work for one frame, since `print longest` last told it

double nowSeconds() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

double workDone() {                    // ms of this thread's own work so far, whatever else the machine does
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

void note(const std::string& flaw) {
    if (!seen.contains(flaw)) seen.add(flaw);
}

[[maybe_unused]] const bool known = (Player::value("longest", [] { return text::format(std::exchange(longest, 0), "F0"); }), true);

}  // namespace

void Live::frame() {
    static double last = nowSeconds();                 // when the last frame began
    std::this_thread::sleep_for(std::chrono::duration<double>(last + 1.0 / Time::frameRate() - nowSeconds()));
    const double start = nowSeconds(), seconds = start - std::exchange(last, start), workBefore = workDone();
    Http::frame();
    Clock::advance(seconds);
    if (Player::clockMoved) Player::clockMoved();
    List<std::string> unsuited;
    onUnsuitedWords = [&](const std::string& words) { unsuited.add(words); };
    Loop::frame(seconds);
    onUnsuitedWords = nullptr;
    longest = std::max(longest, workDone() - workBefore);
    Screen::show();
    if (Pictures::heldBack()) return;                  // nobody sees this frame
    for (const std::string& name : Pictures::missing()) note("the picture " + name + " was missing");
    for (const std::string& words : unsuited) note(words + " did not suit its ground");
}

List<std::string> Live::flaws() { return std::exchange(seen, {}); }
