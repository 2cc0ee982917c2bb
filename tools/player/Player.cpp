#include "player/Player.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/draw/Pictures.h"
#include "engine/net/Http.h"
#include "engine/net/WebSocket.h"
#include "engine/object/Loop.h"
#include "engine/object/Time.h"
#include "engine/ui/Pointer.h"
#include "online/web/Deal.h"
#include "player/Live.h"
#include "state/OnDisk.h"
#include "state/Saves.h"
#include <chrono>
#include <thread>

namespace {
Dict<std::string, Player::Command>& commands() {
    static Dict<std::string, Player::Command> commands;
    return commands;
}

bool awaitsReplies = true;             // false while the driver holds the server still: frames go on without its replies
[[maybe_unused]] const bool known = (Player::add("awaitReplies yes|no", 1, 1, [](const List<std::string>& words) { return awaitsReplies = words[0] == "yes", ""; }), true);

// The stepped clock must not run away from the real network, nor from the disk when something waits for it.
void waitForNetwork() {
    constexpr std::chrono::seconds kLongest{20};       // for web replies, then for the sockets
    if (AnyDeal::waitsForDisk()) flushSaves();
    if (!awaitsReplies) return Http::frame();
    const auto start = std::chrono::steady_clock::now();
    while (Http::open() > 0 && std::chrono::steady_clock::now() - start < kLongest) {
        std::this_thread::sleep_for(std::chrono::microseconds(200));
        Http::frame();
    }
    WebSocket::catchUp(kLongest.count());
}

// Not in live frames, which have to be in time: it goes through all records.
void tellForgottenSaves() {
    for (const std::string& record : unsavedRecords()) Log::once(Log::Level::Error, "changed without a save: " + record);
}
}  // namespace

double Player::frameSeconds = Time::kStep;

void Player::add(std::string usage, int least, int most, Action act) {
    const std::string name = usage.substr(0, usage.find(' '));
    if (commands().has(name)) Log::error("the command " + name + " is registered twice");
    commands().set(name, {std::move(usage), least, most, std::move(act)});
}

std::string Player::run(std::string_view line) {
    List<std::string> words;
    for (const std::string& word : text::split(text::trimmed(line), ' '))
        if (!word.empty()) words.add(word);
    if (words.empty() || words[0].starts_with('#')) return {};
    const Command* command = commands().find(words[0]);
    if (!command) throw Failure("there is no command " + words[0]);
    words.removeAt(0);
    // The last word may hold blanks.
    while (words.count() > command->most && command->most > 0) {
        const std::string tail = words.back();
        words.pop_back();
        words.back() += " " + tail;
    }
    if (words.count() < command->least || words.count() > command->most) throw Failure("usage: " + command->usage);
    return command->act(words);
}

double Player::number(const std::string& word) {
    const std::optional<double> number = text::number(word);
    if (!number) throw Failure(word + " is no number");
    return *number;
}

int Player::whole(const std::string& word) { return toInt(number(word)); }

void Player::frame(bool draw) {
    if (Live::on) return Live::frame();
    if (Pictures::lagging()) std::this_thread::sleep_for(std::chrono::duration<float>(Time::kStep));  // as long as a real frame; for benches
    waitForNetwork();
    Clock::advance(frameSeconds);
    if (clockMoved) clockMoved();
    Loop::frame(frameSeconds, draw);
    tellForgottenSaves();
}

void Player::wait(double seconds) {
    constexpr double kPatience = 10;   // s without a step of the game's time, as while a choice is open
    if (Time::scale() == 0) throw Failure("the game's time stands still; `real` waits all the same");
    const double end = Time::now() + seconds - kRounding;
    for (double still = 0; Time::now() < end;) {
        const double before = Time::now();
        frame();
        still = Time::now() > before ? 0 : still + frameSeconds;
        if (still > kPatience) throw Failure("the game's time stopped while waiting");
    }
}

void Player::waitReal(double seconds) {
    for (const double end = Time::real() + seconds - kRounding; Time::real() < end;) frame();
}

void Player::press(Vec2 spot, double seconds) {
    Pointer::settle();                 // else a tap so soon after another, or on a window just opened, counts as a mistake
    Pointer::press(0, spot);
    frame();
    waitReal(seconds);
    Pointer::release(0);
    frame();
}

void Player::drag(Vec2 from, Vec2 to, double seconds) {
    Pointer::settle();
    Pointer::press(0, from);
    frame();
    for (double left = seconds; left > 0; left -= frameSeconds) Pointer::move(0, to), frame();
    Pointer::move(0, to);
    frame();
    Pointer::release(0);
    frame();
}
