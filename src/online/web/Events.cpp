/*
 * Turns the server's text replies about timed events into typed values, and counts the days that
 * these events run by. Fixed words such as "buyLimit" or "noData" are compared first, and only
 * other text is parsed. What can't be read comes back as none, a default value or a shorter list,
 * so callers need no handler for bad JSON in an event list.
 */
#include "online/web/Events.h"
#include "config/Daily.h"
#include "core/pure/DatetimeHelper.h"

constexpr int kDay = 24 * 3600 * 1000;                 // ms
int OpenEvent::dayOf(double utcMs) { return int(DatetimeHelper::GetDateTime(utcMs).ms / kDay); }
int OpenEvent::today() { return dayOf(DatetimeHelper::GetUtcMilliseconds()); }
// Uses the same clock as today(), so both turn over together; in the day's last second it is
// already 0.
int OpenEvent::secondsLeftToday() { return int(kDay - DatetimeHelper::GetDateTime(DatetimeHelper::GetUtcMilliseconds()).ms % kDay) / 1000; }

List<OpenEvent> readOpenEvents(std::string_view text) {
    List<OpenEvent> events;
    // The list lives outside the try, so entries read before a failure are kept.
    try {
        const JsonText json = JsonText::parse(text, "reply");
        for (int i = 0; i < json.root().count(); ++i) {
            OpenEvent event;
            reply::read(json.root()[i], reply::Names::Exact, event);
            events.add(event);
        }
    } catch (const Failure&) {
        reply::unreadable("a list of events");
    }
    return events;
}

// Refusals are known by the server's exact words, spelling included.
Purchase readPurchase(std::string_view text) {
    if (text == "jifenNoEngount") return {Purchase::Result::TooFewPoints};
    if (text == "buyLimit") return {Purchase::Result::LimitReached};
    // Stays Nothing, which isPurchaseAnswer denies: a deal then goes on asking.
    if (reply::part(text, 0) != "ok") return {};
    return {Purchase::Result::Bought, reply::date(reply::part(text, 1))};
}

// The server tells the one record that a player has as a list.
template <class T>
static std::optional<T> first(std::string_view text) {
    const auto list = reply::byKey<List<T>>(text);
    if (!list || list->empty()) return {};
    return list->front();
}

int PassCardState::takenOf(int level) const {
    // With "2,1,0", level 2 gives 1; level 4 lies past the end and counts as 0, so it waits once
    // reached.
    const auto taken = text::split(gotRewards, ',');
    return level <= taken.count() ? toInt(text::number(taken[level - 1]).value_or(0)) : 0;
}

int PassCardState::firstWaiting() const {
    for (int at = 1; at <= level; ++at)
        if (takenOf(at) < 1) return at;
    return 0;
}

bool PassCardState::isFull() const { return level >= SD::passCardDic.count(); }

std::optional<PassCardState> readPassCard(std::string_view text) { return first<PassCardState>(text); }

Answer readPassCardRewards(std::string_view text) {
    if (text == "no rewards") return {Answer::Kind::Refused, "暂无奖励可以领取"};
    const auto goods = reply::rewards(text);
    return goods ? Answer{Answer::Kind::Goods, *goods} : Answer{};
}

bool ShiJianRecord::firstAwardTaken(int position, int level) const {
    // Position 2 at level 3 is looked up as "23".
    return reply::has(FirstAwards, std::to_string(level + 10 * position));
}

std::optional<ShiJianRecord> readShiJian(std::string_view text) {
    return text == "noData" ? std::nullopt : first<ShiJianRecord>(text);
}
