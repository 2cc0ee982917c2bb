/*
 * Checks how text is made from numbers, read back into numbers, and counted, cut and split as
 * UTF-8. Reading gives an empty result for bad input instead of throwing, and lengths and cuts are
 * in UTF-16 units although the strings hold UTF-8 bytes.
 */
#include "engine/base/Text.h"
#include <gtest/gtest.h>

TEST(Text, FormatsNumbersByPattern) {
    struct Case { double value; const char* pattern; const char* text; };
    // Exact halves go to the even digit: 2.5 gives 2, 3.5 gives 4 and 2.125 gives 2.12. A result
    // that rounds to zero loses its minus sign, as -0.2 does.
    for (const Case& c : {
             Case{0.1 + 0.2, "G", "0.3"}, {12345678, "G", "12345678"}, {1e16, "G", "1E+16"}, {1.5e-7, "G", "1.5E-07"},
             {0.0001, "G", "0.0001"}, {-0.0, "G", "0"}, {123456789012345, "G", "123456789012345"},
             {12345.6, "F0", "12346"}, {2.5, "F0", "2"}, {3.5, "f0", "4"}, {-0.2, "F0", "0"}, {1e20, "F1", "100000000000000000000.0"},
             {123456789, "E2", "1.23E+008"}, {0, "E2", "0.00E+000"}, {1e-120, "E2", "1.00E-120"},
             {1234567.25, "N1", "1,234,567.2"}, {-123, "N0", "-123"}, {-1234, "N0", "-1,234"},
             {2.125, "0.00", "2.12"}, {0.04, "#0.0", "0.0"}, {7, "00", "07"}, {-7, "00", "-07"}, {7, "0", "7"},
             {1234567.8, "#,##0", "1,234,568"}, {2.5, "0.##", "2.5"}, {2, "0.##", "2"},
             {std::nan(""), "F0", "NaN"}}) {
        EXPECT_EQ(text::format(c.value, c.pattern), c.text) << c.value << " as " << c.pattern;
    }
    EXPECT_EQ(text::plain(0.1f), "0.1");
    // A float keeps seven digits, so eight before the point call for an exponent.
    EXPECT_EQ(text::plain(12345678.f), "1.234568E+07");
    EXPECT_EQ(text::plain(9999999.f), "9999999");
}

TEST(Text, ReadsNumbersStrictly) {
    EXPECT_EQ(text::whole(" -42\n"), -42);
    EXPECT_EQ(text::whole("+7"), 7);
    EXPECT_EQ(text::number("1.5e3"), 1500);
    for (const char* bad : {"", " ", "4 2", "42x", "0x10", "--1", "+-1", "1.5", "99999999999999999999"}) EXPECT_FALSE(text::whole(bad)) << bad;
    for (const char* bad : {"", "nan", "inf", "1,000", "1.5.2", "1e999"}) EXPECT_FALSE(text::number(bad)) << bad;
}

TEST(Text, CountsAndCutsUtf16UnitsButNeverACharacter) {
    const std::string name = "修a😀仙";  // 1 + 1 + 2 + 1 units
    EXPECT_EQ(text::length(name), 5);
    struct Case { int from, count; const char* text; };
    // The emoji fills units 2 and 3. A cut that ends or starts between them leaves it out whole:
    // (0, 3) stops after "a", and (3, 2) gives only the last character.
    for (const Case& c : {Case{0, -1, "修a😀仙"}, {0, 3, "修a"}, {0, 4, "修a😀"}, {2, 2, "😀"}, {3, 2, "仙"}, {1, 1, "a"}, {5, 3, ""}, {9, -1, ""}, {0, 0, ""}})
        EXPECT_EQ(text::cut(name, c.from, c.count), c.text) << c.from << ", " << c.count;
}

TEST(Text, ABadByteIsOneUnknownCharacter) {
    for (const char* bad : {"\xFF", "\x80", "\xC0\x80", "\xE4\xBF", "\xED\xA0\x80", "\xF5\x80\x80\x80"}) {
        size_t at = 0;
        EXPECT_EQ(text::next(bad, at), char32_t(0xFFFD));
        // Only one byte is passed over, even in a longer bad sequence, so reading goes on at the
        // very next byte.
        EXPECT_EQ(at, 1u);
    }
}

TEST(Text, SplitsTrimsAndReplaces) {
    EXPECT_EQ(text::split("", ','), (List<std::string>{""}));
    EXPECT_EQ(text::split("1:2,,3,", ','), (List<std::string>{"1:2", "", "3", ""}));
    EXPECT_EQ(text::trimmed(" \t仙 \r\n"), "仙");
    // What has been put in isn't searched again, or replacing Y by YY would never end.
    EXPECT_EQ(text::replaced("伤害Y，Y次", "Y", "YY"), "伤害YY，YY次");
}
