#include "state/service/Rankings.h"
#include "core/pure/DatetimeHelper.h"
#include "state/Counters.h"
#include "state/Saves.h"

// Keys of the preferences. The first two hold moments in UTC ms, 0 for none.
static std::string recordKey(const std::string& ranking) { return "recordAt:" + ranking; }
static std::string placeKey(const std::string& ranking) { return "rankedAt:" + ranking; }
static std::string lastDayKey(const std::string& ranking) { return "rankedOnLastDay:" + ranking; }  // 0 or 1

// Today's place is paid tomorrow, so the place before it may still wait for its pay: it is kept under a name of its own.
static std::string before(const std::string& ranking) { return ranking + ":before"; }
static std::string toBePaid(const std::string& ranking) { return isToday(myPlayerPrefs::GetDouble(placeKey(ranking))) ? before(ranking) : ranking; }

void newRecord(const std::string& ranking) { myPlayerPrefs::SetDouble(recordKey(ranking), DatetimeHelper::GetUtcMilliseconds()); }
void noteRecord(const std::string& ranking, bool waits) {
    if (waits != recordWaits(ranking)) myPlayerPrefs::SetDouble(recordKey(ranking), waits ? DatetimeHelper::GetUtcMilliseconds() : 0);
}

bool recordWaits(const std::string& ranking) {
    const double at = myPlayerPrefs::GetDouble(recordKey(ranking));
    return at > 0 && isToday(at);
}

double recordSince(const std::string& ranking) { return myPlayerPrefs::GetDouble(recordKey(ranking)); }

void notePlace(const std::string& ranking, double at, bool onLastDay) {
    if (at < myPlayerPrefs::GetDouble(placeKey(ranking))) return;  // an upload that came late
    if (isToday(at) && toBePaid(ranking) == ranking) {
        myPlayerPrefs::SetDouble(placeKey(before(ranking)), myPlayerPrefs::GetDouble(placeKey(ranking)));
        myPlayerPrefs::SetInt(lastDayKey(before(ranking)), myPlayerPrefs::GetInt(lastDayKey(ranking)));
    }
    myPlayerPrefs::SetDouble(placeKey(ranking), at);
    myPlayerPrefs::SetInt(lastDayKey(ranking), onLastDay);
}

bool rankedOnLastDay(const std::string& ranking) {
    const std::string place = toBePaid(ranking);
    return myPlayerPrefs::GetDouble(placeKey(place)) > 0 && myPlayerPrefs::GetInt(lastDayKey(place)) == 1;
}

static Dict<std::string, double> lastDayPaidAt;        // by ranking: when the server last said so

void noteLastDayPays(const std::string& ranking, bool pays) { lastDayPaidAt[ranking] = pays ? DatetimeHelper::GetUtcMilliseconds() : 0; }

bool payWaits(const std::string& ranking) {
    constexpr double kDay = 24 * 3600 * 1000;
    if (rankedOnLastDay(ranking)) return isToday(lastDayPaidAt.get(ranking, 0));
    const double at = myPlayerPrefs::GetDouble(placeKey(toBePaid(ranking)));
    return at > 0 && isToday(at + kDay);
}

void forgetPay(const std::string& ranking) {
    myPlayerPrefs::SetDouble(placeKey(toBePaid(ranking)), 0);
}
