/*
 * Checks the JSON form of what is saved. Each record type is written, read back and written again,
 * and the two texts are compared, so the records need no comparison of their own. The other tests
 * fix what such a round trip can't show: unset against empty members, defaults for absent ones,
 * dates with their zones. The last one reads a stored save into Save, writes it again and walks
 * both trees to find members that got lost.
 */
#include "state/Cloud.h"
#include "state/GameRuning.h"
#include "state/records/PlayerData.h"
#include "state/service/Owed.h"
#include "state/Filled.h"
#include <fstream>
#include <gtest/gtest.h>

template <class T> struct RecordFile : testing::Test {};
using Records = testing::Types<DanYaoSystem, smShopData, zongMenData, benMingData, npcData, huanjingData, petInfo, chapterData,
                               recoveFightStage, PlayerData, shengbin, zhuangbeiLV, PerDayDoData, GameRuning, cloudSaver>;
TYPED_TEST_SUITE(RecordFile, Records);

TYPED_TEST(RecordFile, ComesBackUnchangedFullEmptyAndNew) {
    for (const int entries : {2, 0}) {
        const std::string full = toJson(Filler{.entries = entries}.filled<TypeParam>());
        EXPECT_EQ(toJson(fromJson<TypeParam>(full, "record")), full);
    }
    const std::string made = toJson(TypeParam{});
    EXPECT_EQ(toJson(fromJson<TypeParam>(made, "record")), made);
}

TEST(RecordForms, KeepWhatIsAbsentApartFromWhatIsEmpty) {
    npcInfo npc{.listNitianGaiMing = List<int>{}};
    const npcInfo back = fromJson<npcInfo>(toJson(npc), "npc");
    EXPECT_FALSE(back.listJingLi.has_value());
    EXPECT_TRUE(back.listNitianGaiMing.has_value());
    EXPECT_EQ(toJson(zhuangbeiLV{.onlyid = 7, .id = 1001, .lv = 3, .quality = 4}),
              R"({"onlyid":7,"id":1001,"lv":3,"quality":4,"quality2":0,"equiped":0,"hechengTimes":0,"dicHeCheng":null})");
}

TEST(RecordForms, OldFilesLackMembersAndHoldUnknownOnes) {
    // tili is absent and takes the record's default, a null passTask stays unset, and the unknown
    // `later` is skipped with all that is nested in it.
    const auto events = fromJson<huanjingData>(R"({"jiFen2":5,"passTask":null,"later":{"x":[1]}})", "huanjingData");
    EXPECT_EQ(events.jiFen2, 5);
    EXPECT_EQ(events.tili, 130);
    EXPECT_FALSE(events.passTask);
}

TEST(RecordForms, DatesAreTextWithTheZoneOfTheirTime) {
    struct Case { const char* stored; double utc; };
    // 08:30:00.25 at +08:00 is 00:30:00.250 UTC, and 08:30 at -05:30 is 14:00 UTC. Year 1 without
    // a zone gives 0.
    for (const Case& c : {Case{"2026-01-05T08:30:00.25+08:00", 1767573000250}, {"2026-01-05T08:30:00-05:30", 1767621600000},
                          {"0001-01-01T00:00:00", 0}, {"2025-01-24T00:00:00+00:00", 1737676800000}}) {
        const LocalTime time(c.stored);
        EXPECT_EQ(time.utc(), c.utc) << c.stored;
        EXPECT_EQ(time.text(), c.stored);
    }
    // Seven digits behind the second are accepted and count as 123 ms.
    EXPECT_EQ(LocalTime("2026-01-05T00:30:00.1234567Z").utc(), 1767573000123);
    EXPECT_FALSE(LocalTime("0001-01-01T00:00:00+08:00").isSet());
    for (const char* wrong : {"", "2026", "2026-13-05T08:30:00", "2026-02-30T08:30:00", "2026-01-05T24:00:00", "2026-01-05T08:30:00+8"})
        EXPECT_THROW(LocalTime{wrong}, Failure) << wrong;
}

struct Save {
    cloudSaver player;
    PlayerData cave;
    recoveFightStage battle;
    Owed owed;
    FIELDS(player, cave, battle, owed)
};

// `now` has all that `then` had, by the same names; it may have more.
static void expectKept(JsonNode then, JsonNode now, const std::string& place) {
    // Kinds are compared, not values: a changed number passes, a list that became null doesn't.
    if (then.kind() != now.kind()) ADD_FAILURE() << "saves lose " << place;
    else if (then.kind() == JsonNode::Kind::Object) then.members([&](std::string_view name, JsonNode was) { expectKept(was, now.find(name), place + "." + std::string(name)); });
    else if (then.kind() == JsonNode::Kind::Array) for (int i = 0; i < then.count(); ++i) expectKept(then[i], now[i], place);
}

// Whoever renames a member that is saved keeps its old name in `fields`: else every player loses what it held.
TEST(RecordForms, ASaveOfTheFirstVersionLosesNothing) {
    std::ifstream file("tests/state/firstSave.json");
    const std::string stored{std::istreambuf_iterator(file), {}};
    // A member that the records no longer know is missing from `now`, and expectKept reports its
    // path, such as .player.money.
    const JsonText then = JsonText::parse(stored, "firstSave"), now = JsonText::parse(toJson(fromJson<Save>(stored, "firstSave")), "now");
    expectKept(then.root(), now.root(), "");
}
