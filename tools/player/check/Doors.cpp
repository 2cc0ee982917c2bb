#include "player/check/Doors.h"
#include "config/Modes.h"
#include "config/Perks.h"
#include "config/Refusals.h"
#include "player/Player.h"
#include "state/service/StageRules.h"
#include <cmath>
#include <map>

// doors: tells on which days a player finds something new to use. With "clean" too long a wait between two is a failure.

namespace {

constexpr int kFirstDay = 7, kLastDay = 70, kLongestWait = 7;  // days since the player began

// Doors whose conditions stand in the code: GuanXinPanel.cpp, RoomRules.cpp, breakUI.cpp and PetPanel.cpp.
const List<Door> kByCode = {
    {"青龙星图、真灵地宫内宫", 0, 41}, {"内观、器灵", 0, 51},
};

// How far a player is at the end of a day. Between two evenings he gets on evenly.
struct Evening {
    double day, stage, realm;
};
struct Pace {
    const char* who;
    List<Evening> evenings;
};
// The paces of one run of `tools/journey`. Day 70, and with two sittings all from day 50 on, is estimated.
const Pace kPaces[] = {
    {"one sitting a day", {{0, 0, 1}, {10, 39, 22}, {20, 49, 28}, {30, 52, 33}, {40, 59, 37}, {50, 64, 40}, {60, 69, 44}, {70, 75, 47}}},
    {"two sittings a day", {{0, 0, 1}, {10, 44, 27}, {20, 53, 35}, {30, 64, 40}, {40, 70, 44}, {45, 74, 46}, {50, 78, 47}, {60, 80, 50}, {70, 80, 53}}},
};

// The first day on whose evening a value (stage or realm) has reached `least`; beyond kLastDay: none.
int eveningOf(const Pace& pace, double Evening::*value, double least) {
    for (int i = 1; i < pace.evenings.count(); ++i) {
        const Evening &from = pace.evenings[i - 1], &to = pace.evenings[i];
        if (to.*value >= least) return int(std::ceil(std::lerp(from.day, to.day, (least - from.*value) / (to.*value - from.*value))));
    }
    return kLastDay + 1;
}

// By day, what is new on it. The first and the last day stand in it also with nothing new, so that waits are counted from and to them.
std::map<int, std::string> calendarOf(const Pace& pace) {
    std::map<int, std::string> calendar{{kFirstDay, ""}, {kLastDay, ""}};
    for (const Door& door : allDoors()) {
        const int day = std::max(eveningOf(pace, &Evening::stage, door.stage), eveningOf(pace, &Evening::realm, door.realm));
        if (day >= kFirstDay && day <= kLastDay) calendar[day] += " " + door.what;
    }
    return calendar;
}

std::string doors(const List<std::string>& words) {
    const bool clean = !words.empty();
    if (clean && words[0] != "clean") throw Failure("usage: doors [clean]");
    std::string told, faults;
    for (const Pace& pace : kPaces) {
        int last = kFirstDay;          // with something new
        for (const auto& [day, what] : calendarOf(pace)) {
            const std::string when = std::string(pace.who) + ", day " + std::to_string(day) + ":";
            if (!what.empty()) told += (told.empty() ? "" : "\n") + when + what;
            if (day - last > kLongestWait) faults += "\n" + when + " nothing new since day " + std::to_string(last);
            last = day;
        }
    }
    if (clean && !faults.empty()) throw Failure("he waits for too long:" + faults);
    return clean ? "" : told;
}

[[maybe_unused]] const bool known = (Player::add("doors [clean]", 0, 1, doors), true);

}  // namespace

List<Door> allDoors() {
    List<Door> doors = kByCode;
    for (const auto& [id, place] : SD::placeDic)       // those that wait for no realm open within the first days
        if (place.event == 0 && place.realm > 0) doors.add({place.name, place.stage, place.realm});
    for (const auto& [id, perk] : SD::entries_Dic)
        if (perk.stage > 1 && perk.stage <= kLastStage) doors.add({perk.name, perk.stage - 1, 0});
    for (const auto& [layer, row] : SD::bmCopy_dic) doors.add({"守剑台" + std::to_string(layer) + "层", 0, row.needLv});
    return doors;
}
