/*
 * Checks how numbers and times become the texts on the screens, how lists are ordered and
 * searched, and how the tower score is encrypted. The game's day is counted eight hours ahead of
 * UTC, while the time to the next midnight follows the device's own zone, so the two can be on
 * different dates.
 */
#include "core/pure/ArrayHelper.h"
#include "core/pure/DatetimeHelper.h"
#include "core/pure/Global.h"
#include "core/pure/Texts.h"
#include "core/pure/TowerCryptoHelper.h"
#include "engine/base/Clock.h"
#include <gtest/gtest.h>

constexpr double kHour = 3600000;

TEST(Days, ChangeAtMidnightEightHoursEastOfGreenwich) {
    const double evening = DatetimeHelper::GetUtcMilliseconds(DateTime::of(2026, 1, 1, 16));
    EXPECT_EQ(DatetimeHelper::getUTCStringDay(evening), "2026/01/02");
    // 16:00 UTC is midnight in this zone, so one millisecond less is still the day before.
    EXPECT_EQ(DatetimeHelper::getUTCStringDay(evening - 1), "2026/01/01");
    EXPECT_EQ(DatetimeHelper::getUTCStringDay(0), "1970/01/01");
    EXPECT_EQ(DatetimeHelper::getUTCStringDayTime(evening + 1.5 * kHour), "2026/01/02 01:30:00");
    // Two hours apart across midnight: full days are counted, not dates.
    EXPECT_EQ(DatetimeHelper::DateDiff(DateTime::of(2026, 1, 1, 23), DateTime::of(2026, 1, 2, 1)), 0);
}

TEST(Days, TheNextMidnightIsTheDevices) {
    // The device is 60 minutes ahead, so it shows 23:00 and 3600 seconds remain. The game's day is
    // eight hours ahead, at 06:00 on the 2nd.
    Clock::step(DatetimeHelper::GetUtcMilliseconds(DateTime::of(2026, 3, 1, 22)), 60);
    EXPECT_EQ(Helper::GetTimeToNextZero(), 3600);
    EXPECT_EQ(DatetimeHelper::getUCTNowDay(), "2026/03/02");
}

TEST(Times, AreWrittenAsTheScreensShowThem) {
    for (const auto& [seconds, shown] :
         {std::pair(59, "00:00:59"), {61, "00:01:01"}, {3661, "01:01:01"}, {86400, "00:00:00"}, {90000, "01:00:00"}})
        EXPECT_EQ(DatetimeHelper::sec_to_hms(seconds), shown);
    // 183845 is 2 * 86400 + 11045, and 11045 seconds are 03:04:05.
    for (const auto& [seconds, shown] :
         {std::pair(-1, "00:00"), {3599, "59:59"}, {7200, "02:00:00"}, {39592, "10:59:52"}, {183845, "2天03:04:05"}})
        EXPECT_EQ(DatetimeHelper::timeLeft(seconds), shown);
    // Fractions are cut off, and a time beyond the hour stays at 59:59.
    for (const auto& [seconds, shown] :
         {std::pair(-1.f, "0:00"), {59.9f, "00:59"}, {600, "10:00"}, {3599, "59:59"}, {3650, "59:59"}})
        EXPECT_EQ(Global::GetMinuteTime(seconds), shown);
    EXPECT_EQ(Helper::getFromFenAndMiao(7507), "125:07");
    EXPECT_EQ(Helper::getFromShiAndFenAndMiao(90000), "25时00分00秒");
    EXPECT_EQ(DatetimeHelper::HumanizeTimeString(86400 + 5), "1天5秒");
    EXPECT_EQ(DatetimeHelper::HumanizeTimeString(0), "");
}

TEST(Progress, TellsNoMoreThanTenTimesTheNeed) {
    // Percentages are rounded down: 14999 / 1500 is 999.9% and shows 999%. From ten times the need
    // on it is 999%+.
    for (const auto& [have, shown] : {std::pair(0, "0/1500(0%)"), {1499, "1499/1500(99%)"}, {3000, "3000/1500(200%)"},
                                      {14999, "14999/1500(999%)"}, {15000, "15000/1500(999%+)"}})
        EXPECT_EQ(Helper::progress(have, 1500), shown);
    EXPECT_EQ(Helper::progress(99999999999999, 1), "99999999999999/1(999%+)");
    EXPECT_EQ(Helper::figure(9.450001f), "9.45");
}

TEST(Names, OfRankingsEndAtSixCharacters) {
    EXPECT_EQ(Helper::formatRankName("云中听雪逐月"), "云中听雪逐月");
    // Characters count, not bytes; each of these takes three in UTF-8.
    EXPECT_EQ(Helper::formatRankName("云中听雪逐月客"), "云中听雪逐月");
}

TEST(Lists, AreOrderedByAKeyAndSearched) {
    List<int> numbers = {1, 5, 5, 2};
    const auto itself = [](int n) { return n; };
    EXPECT_EQ(ArrayHelper::OrderByDescending(numbers, itself), (List<int>{5, 5, 2, 1}));
    // This sorts numbers itself, and the next two checks need that order. In 1, 2, 5, 5 FindIndex
    // gives the last match, at 3, and Max the first of the equal ones, at 2.
    EXPECT_EQ(ArrayHelper::OrderBy(numbers, itself), (List<int>{1, 2, 5, 5}));
    EXPECT_EQ(ArrayHelper::FindIndex(numbers, [](int n) { return n == 5; }), 3);
    EXPECT_EQ(&ArrayHelper::Max(numbers, itself), &numbers[2]);
    EXPECT_THROW(ArrayHelper::Min(List<int>(), itself), Failure);
}

TEST(TowerScore, IsReadBackUnderTheSameAccountOnly) {
    TowerCryptoHelper::KeyText = "a key for testing";
    const auto sent = TowerCryptoHelper::EncryptAmountWithOpenID(-1234, "account");
    const auto again = TowerCryptoHelper::EncryptAmountWithOpenID(-1234, "account");
    ASSERT_TRUE(sent && again);
    EXPECT_NE(*sent, *again);
    EXPECT_EQ(TowerCryptoHelper::DecryptAmountWithOpenID(*sent, "account"), -1234);
    // A failed reading of an amount gives 0, whereas the functions for texts give an empty result.
    EXPECT_EQ(TowerCryptoHelper::DecryptAmountWithOpenID(*sent, "another"), 0);
    EXPECT_FALSE(TowerCryptoHelper::EncryptWithOpenID("5", ""));
    EXPECT_FALSE(TowerCryptoHelper::DecryptWithOpenID("c2hvcnQ=", "account"));
    TowerCryptoHelper::KeyText.clear();
    EXPECT_FALSE(TowerCryptoHelper::EncryptAmountWithOpenID(1, "account"));
}
