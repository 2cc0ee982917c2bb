/*
 * Turns records into JSON text and back and compares the outcome exactly. FIELDS gives the members
 * of Gear and Player to the reader and writer, and the defaulted == compares a whole record at
 * once. errorOf sends broken texts through the same reader and hands back the message. The last
 * tests go below records, to nesting depth, the limits of numbers and texts that break off.
 */
#include "engine/data/FieldList.h"
#include "engine/data/Record.h"
#include <gtest/gtest.h>

namespace {

enum class Grade { Low = 1, High = 2 };

struct Gear {
    int price = 3;
    float share = 0;
    std::optional<Dict<int, Gear>> parts;  // what it was merged from
    bool operator==(const Gear&) const = default;
    FIELDS(price, share, parts)
};

struct Player {
    std::string name;
    bool male = true;
    double damage = 0;
    int64_t seen = 0;
    Grade rank = Grade::Low;
    List<std::string> titles;
    Dict<std::string, int> counts;
    Dict<Grade, Gear> gear;
    std::optional<std::string> guild;
    bool operator==(const Player&) const = default;
    FIELDS(name, male, damage, seen, rank, titles, counts, gear, guild)
};

// Gives the message of the Failure that reading caused, or "none" when the text was accepted, so
// that one comparison covers both outcomes.
std::string errorOf(std::string_view text) {
    try {
        fromJson<Dict<int, Gear>>(text, "gear.txt");
    } catch (const Failure& failure) {
        return failure.what();
    }
    return "none";
}

}  // namespace

TEST(Record, ComesBackUnchanged) {
    Player player{.name = "李\"青\"\n\x01\\😀", .male = false, .damage = 1.0 / 3, .seen = std::numeric_limits<int64_t>::min(), .rank = Grade::High,
                  .titles = {"", "a"}, .counts = {{"z", 1}, {"a", 2}}, .guild = ""};
    player.gear[Grade::High].parts = Dict<int, Gear>{{-7, Gear{.price = 1, .share = 0.1f}}, {3, Gear{.parts = Dict<int, Gear>{}}}};
    EXPECT_EQ(fromJson<Player>(toJson(player), "player"), player);
    EXPECT_EQ(fromJson<Player>("{}", "player"), Player{});
}

TEST(Record, WritesCompactTextInDeclaredOrder) {
    EXPECT_EQ(toJson(Gear{.price = 5, .share = 2}), R"({"price":5,"share":2.0,"parts":null})");
    EXPECT_EQ(toJson(List<double>{0.1, 1e300, -3, 1.5e17, std::nan(""), 0}), "[0.1,1e+300,-3.0,1.5e+17,null,0.0]");
    // The byte FF cannot occur in UTF-8, so EF BF BD, the replacement character, is written for
    // it.
    EXPECT_EQ(toJson(List<std::string>{"a\xFF" "b", "\t\x1F/"}), "[\"a\xEF\xBF\xBD" "b\",\"\\t\\u001f/\"]");
}

TEST(Record, KeepsWhatATextLeavesOutAndReadsAnyOrder) {
    const Gear gear = fromJson<Gear>("\xEF\xBB\xBF {\"unknown\": [1, {}], \"parts\": {\"2\": {}}, \"share\": 1}", "gear");
    EXPECT_EQ(gear, (Gear{.price = 3, .share = 1, .parts = Dict<int, Gear>{{2, Gear{}}}}));
    EXPECT_EQ(fromJson<Gear>(toJson(Gear{.share = INFINITY}), "gear"), Gear{});  // no save is lost to a bad number
    // Numbers out of range stop at the nearest int, here 2147483647, and a fraction is cut towards
    // zero, so -2.9 gives -2.
    EXPECT_EQ(fromJson<List<int>>("[1e30, -2.9, 18446744073709551615]", "list"), (List<int>{2147483647, -2, 2147483647}));
}

TEST(Record, ErrorsNameTheirPlace) {
    EXPECT_EQ(errorOf(R"({"17": {"price": "x"}})"), "gear.txt: 17.price: a number expected");
    EXPECT_EQ(errorOf(R"({"17": {"parts": {"x": {}}}})"), "gear.txt: 17.parts.x: a whole number expected as key");
    EXPECT_EQ(errorOf(R"({"17": []})"), "gear.txt: 17: an object expected");
    EXPECT_EQ(errorOf("{\n\n\"1\": }").substr(0, 12), "gear.txt:3: ");
    EXPECT_EQ(errorOf("").substr(0, 12), "gear.txt:1: ");
    EXPECT_NE(errorOf("{\"\xFF\": 1}"), "none");
}

TEST(Record, ASalvageLeavesOutOnlyWhatIsOfAWrongKind) {
    constexpr const char* text = R"({"name":"a","male":"x","damage":"2.5","seen":"7","rank":"2","titles":["b",3,"c"],"counts":{"x":"5","y":[],"z":1},
                                     "gear":{"1":{"price":"x","share":2},"no":{},"2":"x"},"guild":{}})";
    EXPECT_THROW(fromJson<Player>(text, "player"), Failure);
    {
        // Leniency lasts as long as this object: the same text throws before the block and again
        // after it.
        const record::Salvage allThatFits;
        // Numbers in quotes are converted, so "2.5" gives 2.5. What cannot be converted leaves the
        // default (male stays true) or drops its entry, such as the 3 among the titles and the
        // gear key "no".
        Player left{.name = "a", .damage = 2.5, .seen = 7, .rank = Grade::High, .titles = {"b", "c"}, .counts = {{"x", 5}, {"z", 1}}};
        left.gear[Grade::Low].share = 2;
        EXPECT_EQ(fromJson<Player>(text, "player"), left);
        EXPECT_THROW(fromJson<Player>("[]", "player"), Failure);
    }
    EXPECT_THROW(fromJson<Player>(text, "player"), Failure);
}

TEST(Json, HostileDepthIsAnError) {
    std::string text;
    for (int i = 0; i < 1'000'000; ++i) text += "{\"1\":{\"parts\":";
    EXPECT_EQ(errorOf(text), "gear.txt:1: nested too deep");
    EXPECT_EQ(errorOf(std::string(1'000'000, '[')), "gear.txt:1: nested too deep");
}

TEST(Json, AnyNumberIsReadExactlyOrRefused) {
    const std::string zeros(400, '0');
    // The third text has 330 zeros after the point and stands for 1e-331, below the smallest
    // double of about 4.9e-324, so it rounds to 0.
    for (const std::string& tiny : {std::string("1.00000000000000000001e-340"), "0." + zeros + "1", "0." + zeros.substr(70) + "1", std::string("1e-99999999999")})
        EXPECT_EQ(fromJson<double>(tiny, "number"), 0) << tiny;
    for (const std::string& huge : {"1" + zeros, std::string("9e308"), std::string("-1e99999999999")})
        EXPECT_THROW(fromJson<double>(huge, "number"), Failure) << huge;
    uint64_t bits = 1;
    for (int i = 0; i < 20'000; ++i) {
        // The product wraps round in 64 bits and walks over widely spread bit patterns. Infinities
        // and NaN among them are skipped, as JSON has no number for them.
        const double number = std::bit_cast<double>(bits = bits * 6364136223846793005u + 1442695040888963407u);
        if (std::isfinite(number)) ASSERT_EQ(fromJson<double>(toJson(number), "number"), number);
    }
}

TEST(Json, ATextThatEndsBadlyIsRefused) {
    using namespace std::string_literals;
    // The s suffix keeps the zero byte inside the string. E9 and F0 announce two and three more
    // bytes, which the end of the text withholds.
    for (const std::string& text : {"123\0"s, "[]\0[]"s, "\"a long nickname \xE9"s, "\"a long nickname \xF0"s})
        EXPECT_THROW(JsonText::parse(text, "text"), Failure) << text;
}
