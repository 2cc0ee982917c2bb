#include "state/Moments.h"
#include "core/pure/DatetimeHelper.h"
#include "state/GameRuning.h"
#include "state/records/Checksum.h"
#include "state/records/PlayerData.h"

namespace {

constexpr double kFarthest = 2 * 24 * 3'600'000.0;     // ms: the next midnight is the farthest that honest play saves

bool isFarAhead(double tick) { return tick > DatetimeHelper::GetUtcMilliseconds() + kFarthest; }

template <class T>
void bringBack(std::string_view name, T& value) {
    if constexpr (std::is_same_v<T, double>) {
        if (name.starts_with("last") && name.ends_with("Tick") && isFarAhead(value)) value = DatetimeHelper::GetUtcMilliseconds();
    } else if constexpr (std::is_same_v<T, LocalTime>) {
        if (!name.ends_with("EndTime") && isFarAhead(value.utc())) value = LocalTime::now();
    } else if constexpr (Record<T>) {
        T::fields(value, [](const char* field, auto& member) { bringBack(field, member); });
    } else if constexpr (record::IsOptional<T>::value) {
        if (value) bringBack(name, *value);
    } else if constexpr (record::IsList<T>::value) {
        for (auto& entry : value) bringBack(name, entry);
    } else if constexpr (record::IsDict<T>::value) {
        for (const auto& key : value.keys()) bringBack(name, value.at(key));
    }
}

}  // namespace

void bringBackMoments(GameRuning& game) { bringBack("", game); }

bool bringBackMoments(PlayerData& cave) {
    const uint64_t before = checksumOf(cave);
    bringBack("", cave);
    return checksumOf(cave) != before;
}
