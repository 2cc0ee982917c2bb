// The whole game, played by commands and off the screen: player CLOCK_FILE SAVES ART SERVER SEAT [live]
// tools/drive.cpp starts it. CLOCK_FILE: the time that all players and the server share. SAVES, ART: folders, of saves and of
// kept pictures. SERVER: its address. SEAT: which player this is, from 1. live: as a player sees it (Live.h).
//
// Commands come on standard input until that is closed; answers go to descriptor 3, so that stray output can't mix with them:
//
//     = TEXT       a line of what the command says
//     ~ SECONDS    with other players: a frame of this length begins. The driver lets them follow, then sends a line.
//     ok           the command is done
//     ! WHY        it failed
#include "config/C.h"
#include "engine/Engine.h"
#include "engine/base/Assets.h"
#include "engine/base/Clock.h"
#include "engine/base/ClockFile.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/draw/Pictures.h"
#include "engine/net/Http.h"
#include "engine/object/Templates.h"
#include "player/Live.h"
#include "player/Player.h"
#include "player/check/ProjectFile.h"
#include "state/Saves.h"
#include "state/service/Program.h"
#include <cstdio>
#include <cstdlib>
#include <iostream>

namespace {

FILE* answers = nullptr;
bool inCompany = false;                // the script has other players, too
bool following = false;                // in a frame that another player has begun

void say(const std::string& line) {
    std::fprintf(answers, "%s\n", line.c_str());
    std::fflush(answers);
}

void letOthersFollow() {
    say("~ " + text::plain(Player::frameSeconds));
    std::string goOn;
    std::getline(std::cin, goOn);
}

// Plays the frame that another player has begun. He has moved the shared clock to its end, and frame() moves it, too: so
// it is set back first.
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

void open(const std::string& saves, const std::string& art) {
    // The graphics driver maps its shader cache into memory: a full disk, or another run that cuts it, is a bus error.
    // So scripts run without one, unless their environment says otherwise.
    setenv("MESA_SHADER_CACHE_DISABLE", "true", 0);
    const std::string assets = assetFolder();
    Engine::open({.assets = assets, .cache = art, .window = false, .sound = false});
    Pictures::mayLag = Live::on;
    openGame(assets, saves);
    Templates::addFolder(projectFile("tools/player/scenes"));
}

void obeyDriver(ClockFile& clock) {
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

}  // namespace

int main(int count, char** words) try {
    if (count < 6 || !(answers = fdopen(3, "w"))) throw Failure("only tools/drive starts it");
    ClockFile clock(words[1]);
    Clock::step(clock.read());
    C::WEB_URL_ROOT = words[4];
    Player::seat = Player::whole(words[5]);
    Random::shared().reseed(uint64_t(Player::seat));
    Live::on = count > 6;
    open(words[2], words[3]);
    obeyDriver(clock);
    closeGame();
} catch (const std::exception& error) {
    std::fprintf(stderr, "The game can't go on: %s\n", error.what());
    return 1;
}
