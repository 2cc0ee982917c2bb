/*
 * Checks what callers may count on from Dict and List: the order of a walk, changes during a walk,
 * references that outlast growth, and errors that name what was asked for.
 */
#include "engine/base/Containers.h"
#include <gtest/gtest.h>

TEST(Dict, WalksInOrderAndANewKeyTakesThePlaceFreedLast) {
    Dict<int, int> bag{{5, 1}, {3, 1}, {9, 1}, {7, 1}};
    bag.remove(3);
    bag.remove(9);
    // Key 20 takes the place of 9, which was freed last, and 21 that of 3. No free place is left
    // for 22, so it goes to the end.
    bag[20] = 1;
    bag[21] = 1;
    bag[22] = 1;
    EXPECT_EQ(bag.keys(), (List<int>{5, 21, 20, 7, 22}));
    EXPECT_EQ((Dict<int, int>(bag).keys()), bag.keys());
}

TEST(Dict, MayChangeWhileItIsWalked) {
    Dict<int, std::string> units{{1, "a"}, {2, "b"}, {3, "c"}};
    std::string seen;
    for (auto [id, name] : units) {
        seen += name;
        if (id == 1) {
            units.remove(2);
            units[4] = "new";  // takes the place just freed, and still waits for the next walk
            // Ninety more entries make the dict grow in the middle of the walk, which must still
            // go on to 3 and show none of them.
            for (int more = 10; more < 100; ++more) units[more] = "new";
        }
    }
    EXPECT_EQ(seen, "ac");
    seen.clear();
    for (auto [id, name] : units) {
        seen += name;
        units.clear();
    }
    EXPECT_EQ(seen, "a");
}

TEST(Dict, KeepsReferencesWhileItGrows) {
    Dict<int, int> numbers{{1, 100}};
    int& first = numbers.at(1);
    for (int i = 2; i < 5000; ++i) numbers[i] = i;
    first = 7;
    EXPECT_EQ(numbers.at(1), 7);
}

TEST(Containers, AMissingEntryThrowsAndNamesIt) {
    const List<int> list{1, 2};
    const Dict<std::string, int> dict{{"a", 1}};
    const auto error = [](auto&& look) -> std::string {
        try { look(); } catch (const Failure& failure) { return failure.what(); }
        return "none";
    };
    EXPECT_EQ(error([&] { (void)list[2]; }), "index 2 of a list of 2");
    EXPECT_EQ(error([&] { (void)list[-1]; }), "index -1 of a list of 2");
    EXPECT_EQ(error([&] { dict.at("b"); }), "no entry b");
}
