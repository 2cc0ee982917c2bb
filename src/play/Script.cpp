#include "play/Script.h"
#include "engine/base/Clock.h"
#include "engine/base/ClockFile.h"
#include "engine/base/Text.h"
#include "engine/net/Http.h"
#include "play/Player.h"
#include "state/Saves.h"
#include <iostream>

// Commands come on standard input; answers go to descriptor 3, so that stray output can't mix with them:
//
//     = TEXT       a line of what the command says
//     ~ SECONDS    in company: a frame of this length begins. The driver lets the other players follow, then sends a line.
//     ok, ! WHY    the command is over

namespace {

FILE* answers = nullptr;
bool inCompany = false, following = false;

void say(const std::string& line) {
    std::fprintf(answers, "%s\n", line.c_str());
    std::fflush(answers);
}

void letOthersFollow() {
    say("~ " + text::plain(Player::frameSeconds));
    std::string goOn;
    std::getline(std::cin, goOn);
}

// The frame that another player has begun: the clock is there already.
std::string follow(const List<std::string>& words) {
    Player::frameSeconds = Player::number(words[0]);
    Clock::set(Clock::utcNow() - Player::frameSeconds * 1000);
    following = true;
    Player::frame();
    following = false;
    return {};
}

void obey(const std::string& line, ClockFile& clock) {
    try {
        Clock::set(clock.read());
        const std::string said = Player::run(line);
        clock.write(Clock::utcNow());
        if (!said.empty())
            for (const std::string& part : text::split(said, '\n')) say("= " + part);
        say("ok");
    } catch (const std::exception& error) {
        say("! " + text::replaced(error.what(), "\n", " "));
    }
}

}  // namespace

void obeyDriver(const std::string& clockFile) {
    ClockFile clock(clockFile);
    answers = fdopen(3, "w");
    if (!answers) throw Failure("--script is for tools/drive");
    Player::add("company", 0, 0, [](const auto&) { return inCompany = true, std::string(); });
    Player::add("follow SECONDS", 1, 1, follow);
    Player::add("flush", 0, 0, [](const auto&) { return flushSaves(), std::string(); });
    Player::clockMoved = [&clock] {
        clock.write(Clock::utcNow());
        if (inCompany && !following) letOthersFollow();
    };
    Http::inLoop = false;
    Player::run("begin");
    for (std::string line; std::getline(std::cin, line);) obey(line, clock);
    Player::clockMoved = nullptr;
}
