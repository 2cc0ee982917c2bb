#include "state/Moments.h"
#include "core/pure/DatetimeHelper.h"
#include "state/GameRuning.h"
#include "state/records/Checksum.h"
#include "state/records/PlayerData.h"

namespace {

// How far ahead of now a moment may lie, in ms. Of the player, honest play saves the next midnight (nextFreshTime); of the cave, nothing
// that is to come.
constexpr double kPlayerAhead = 2 * 24 * 3'600'000.0, kCaveAhead = 0;

// Of all doubles those with such a name are moments that have passed. A LocalTime always is a moment.
bool isPast(std::string_view name) {
    return (name.starts_with("last") || name.starts_with("start")) && (name.ends_with("Tick") || name.ends_with("Time"));
}

// Ends of what is running; and up to when a resident's practice and the cave's time are counted: moved back, that time would
// count again. The same goes for the inner view, which bringBack() leaves out as a whole.
bool stays(std::string_view name) { return name.ends_with("EndTime") || name == "lastCalTime" || name == "SavedTime"; }

template <class T>
void bringBack(std::string_view name, T& value, double farthest) {
    const auto isAhead = [farthest](double moment) { return moment > DatetimeHelper::GetUtcMilliseconds() + farthest; };
    if constexpr (std::is_same_v<T, double>) {
        if (isPast(name) && isAhead(value)) value = DatetimeHelper::GetUtcMilliseconds();
    } else if constexpr (std::is_same_v<T, LocalTime>) {
        if (!stays(name) && isAhead(value.utc())) value = LocalTime::now();
    } else if constexpr (Record<T> && !std::is_same_v<T, neiGuanData>) {
        T::fields(value, [farthest](const char* field, auto& member) { bringBack(field, member, farthest); });
    } else if constexpr (record::IsOptional<T>::value) {
        if (value) bringBack(name, *value, farthest);
    } else if constexpr (record::IsList<T>::value) {
        for (auto& entry : value) bringBack(name, entry, farthest);
    } else if constexpr (record::IsDict<T>::value) {
        for (const auto& key : value.keys()) bringBack(name, value.at(key), farthest);
    }
}

}  // namespace

void bringBackMoments(GameRuning& game) { bringBack("", game, kPlayerAhead); }

bool bringBackMoments(PlayerData& cave) {
    const uint64_t before = checksumOf(cave);
    bringBack("", cave, kCaveAhead);
    return checksumOf(cave) != before;
}
