/*
 * Works out from today's date which events are open and for how long. loadSeasons() must come
 * first: it fills the shared calendar, whose round length the day arithmetic divides by. Today's
 * place in the round then gives each event's days passed and left, on which the opening checks and
 * the ranking day rest.
 */
#include "Seasons.h"
#include "Calendar.h"
#include "Saved.h"
#include "core/pure/DatetimeHelper.h"
#include "engine/data/FieldList.h"

namespace {

struct Season {
    int id = 0;
    std::string name;                                  // for the reader of the file
    int first = 0, days = 0;                           // first: day of the round, from 0
    FIELDS(id, name, first, days)
};

struct Rounds {
    int year = 0, month = 0, day = 0;                  // on which the first round begins
    int roundDays = 0;                                 // length of a round
    List<Season> seasons;
    FIELDS(year, month, day, roundDays, seasons)
} rounds;

// Days as dayOf() counts them, but dayOfRound() from 0.
int firstRound() { return int(DateTime::of(rounds.year, rounds.month, rounds.day).ms / 1000 / kDay); }
// The second remainder is for days before the first round: with rounds of 28 days, three days
// before gives -3, then 25.
int dayOfRound() { return ((dayOf(now()) - firstRound()) % rounds.roundDays + rounds.roundDays) % rounds.roundDays; }
int daysPassed(const Season& season) { return std::clamp(dayOfRound() - season.first, 0, season.days); }
int daysLeft(const Season& season) { return dayOfRound() < season.first ? 0 : season.days - daysPassed(season); }

// An event that isn't listed gets a Season of 0 days, so it has none left and counts as closed.
Season seasonOf(Event event) {
    const auto found = std::ranges::find(rounds.seasons, int(event), &Season::id);
    return found == rounds.seasons.end() ? Season() : *found;
}

}  // namespace

void loadSeasons(const std::string& file) {
    rounds = fromJson<Rounds>(readFile(file), file);
    if (rounds.year < 1970 || rounds.month < 1 || rounds.month > 12 || rounds.day < 1 || rounds.roundDays < 1) throw Failure(file + ": the rounds need a date and a length");
    for (const Season& season : rounds.seasons)
        if (season.first < 0 || season.days < 1 || season.days > rounds.roundDays - season.first)
            throw Failure(file + ": event " + std::to_string(season.id) + " does not lie within a round");
}

List<OpenEvent> openEvents() {
    List<OpenEvent> open;
    for (const Season& season : rounds.seasons)
        if (daysLeft(season) > 0) open.add({season.id, daysLeft(season)});
    return open;
}

int daysLeft(Event event) { return daysLeft(seasonOf(event)); }
bool isOpen(Event event) { return daysLeft(event) > 0; }

void needOpen(Event event) {
    if (!isOpen(event)) refuse("closed");
}

int thisRound() { return dayOf(now()) - dayOfRound(); }
// With rounds of 28 days and an event of 7 from day 10, day 12 of the second round adds 1 * 7 + 2
// = 9. From day 17 it adds 14, and so does the next opening day.
int openDay(Event event) {             // with firstRound(), so that a newer calendar doesn't begin again at old days' numbers
    const Season season = seasonOf(event);
    return firstRound() + (thisRound() - firstRound()) / rounds.roundDays * season.days + daysPassed(season);
}
