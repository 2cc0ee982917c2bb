#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "growth/cultivation/Cultivation.h"
#include "hub/HubFeatures.h"
#include "player/Player.h"
#include "player/check/Doors.h"
#include "player/journey/Chores.h"
#include "player/journey/Hands.h"
#include "state/Saves.h"
#include "state/service/StageRules.h"

// sitting BATTLES: what a player does when he takes up the phone. diary: how far he has come, at the end of a day.
// sitting BATTLES KIND: the same by such a newcomer (Newcomer.cpp), who does only what he is shown and forgets half of the modes.
// return: goes home by taps.
// The player's notes lie among the preferences, so that they outlast the end of the game between two sittings. Among them:
// "day"; "stage", where he is on the road; "cleared", the day on which he got there; and by mode the sitting in which he last played it.

namespace {

using namespace journey;
using std::to_string;

constexpr int kPatience = 1, kLongestStuck = 3;        // whole days without a new stage

int noted(const std::string& what) { return myPlayerPrefs::GetInt("journey." + what); }
void note(const std::string& what, int value) { myPlayerPrefs::SetInt("journey." + what, value); }
int daysStuck() { return game.curStageID > noted("stage") ? 0 : noted("day") - noted("cleared"); }
void addNews(const std::string& words) { myPlayerPrefs::SetString("journey.news", myPlayerPrefs::GetString("journey.news") + " " + words); }

bool knows(const Mode& mode) { return !noted("forgets") || (&mode - modes().data()) % 2 == 0; }

// Each mode as soon as it lets him in; and of the others the one that he has not played for longest.
void tryModes() {
    note("sittings", noted("sittings") + 1);
    List<const Mode*> turn;
    for (const Mode& mode : modes())
        if (knows(mode)) turn.add(&mode);
    std::ranges::sort(turn, {}, [](const Mode* mode) { return std::pair(noted(mode->name), mode); });
    for (const Mode* mode : turn) {
        const bool isNew = noted(mode->name) == 0;
        const std::string outcome = tryMode(*mode);
        if (outcome.empty()) continue;
        note(mode->name, noted("sittings"));
        if (!isNew) return;
        addNews(std::string(mode->name) + "(" + outcome + ")");
    }
}

void lookAtRankings() {
    constexpr int kRecent = 3;         // sittings: in the morning this one and both of yesterday, whose awards wait
    for (const Mode& mode : modes())
        if (noted(mode.name) > 0 && noted("sittings") - noted(mode.name) < kRecent) lookAtRanking(mode);
}

void noteNewButtons() {
    for (const Feature& feature : hubFeatures()) {
        const std::string button(feature.button);
        // Without a rule when it is there, it is there from the start, or comes with an event.
        const Control* medal = feature.there && !noted(button) ? inReach("HeroPanel " + button) : nullptr;
        if (!medal) continue;
        note(button, 1);
        addNews(partOf<Text>(medal->object(), "name").text);
    }
}

void noteDoors() {
    for (const Door& door : allDoors())
        if (!noted(door.what) && isCleared(game, door.stage) && game.lv >= door.realm) note(door.what, 1), addNews(door.what);
}

void grow() {
    claimPresents();
    cultivate();
    brew();
    goShopping();
    arm();
    serveSect();
    gazeAtStars();
    meditate();
}

void play(int battles) {
    constexpr int kBetweenRests = 3;   // battles
    cultivate();
    for (int left = battles; left > 0; left -= kBetweenRests) {
        if (left <= kBetweenRests) foundGuild(), tryModes(), lookAtRankings();  // some modes want stamina, too
        walkTheRoad(std::min(left, kBetweenRests), daysStuck() >= kPatience);
        grow();
    }
}

void playAs(const std::string& newcomer, int battles) {
    note("forgets", 1);
    stumbleOn(newcomer, battles, daysStuck() >= kPatience);
    foundGuild(), tryModes();
}

std::string sitting(const List<std::string>& words) {
    Random::shared().reseed(uint64_t(Clock::utcNow() / 60000));  // by the minute: the same journey again goes the same way
    const Purse before = countEarnings();
    comeBack();
    const int battles = Player::whole(words[0]);
    words.count() > 1 ? playAs(words[1], battles) : play(battles);
    tendCave();
    goHome();
    noteNewButtons();
    noteDoors();
    const Purse earned = countEarnings();
    note("copper", noted("copper") + earned.copper - before.copper), note("stones", noted("stones") + earned.stones - before.stones);
    return Player::run("log clean");
}

std::string diary(const List<std::string>&) {
    const int day = noted("day") + 1;
    note("day", day);
    if (game.curStageID > noted("stage")) note("stage", game.curStageID), note("cleared", day);
    const std::string news = myPlayerPrefs::GetString("journey.news");
    myPlayerPrefs::SetString("journey.news", "");
    if (!isCleared(game, kLastStage) && daysStuck() > kLongestStuck)
        throw Failure("stuck at stage " + to_string(game.curStageID) + " since day " + to_string(noted("cleared")));
    for (const Mode& mode : modes())
        if (isCleared(game, kLastStage) && knows(mode) && !noted(mode.name)) throw Failure(std::string("he never got into ") + mode.name);
    const std::string earned = to_string(noted("copper")) + " copper, " + to_string(noted("stones")) + " stones";
    note("copper", 0), note("stones", 0);
    return "day " + to_string(day) + "  stage " + to_string(game.curStageID - 1) + "  " + curRealm().name + " (" + to_string(game.lv) + ")  earned " + earned
        + ", has " + to_string(game.money) + ", " + to_string(game.lingshi) + " " + news;
}

[[maybe_unused]] const bool known = [] {
    Player::add("sitting BATTLES [KIND]", 1, 2, sitting);
    Player::add("diary", 0, 0, diary);
    Player::add("return", 0, 0, [](const auto&) { return goHome(), std::string(); });
    return true;
}();

}  // namespace
