#include "UiTest.h"
#include "engine/base/Text.h"
#include "engine/ui/Ground.h"

namespace {

struct TextTest : UiTest {
    // Widths count in Chinese letters of 20 units.
    Text& write(const std::string& text, float width) {
        Object& object = Object::make("text", canvas);
        areaOf(object).size = {width * 20, 0};
        Text& shown = object.add<Text>();
        shown.style.size = 20;
        shown.text = text;
        return shown;
    }
    static std::string lines(const Text& text) {
        std::string all;
        for (int i = 0; i < text.lines(); ++i) all += (i ? "|" : "") + text.line(i);
        return all;
    }
};

TEST_F(TextTest, BreaksLinesAsChineseIsWritten) {
    struct Case { float width; const char* text; const char* lines; };
    for (const Case& c : {
             Case{5, "师弟且慢此门之后", "师弟且慢此|门之后"},
             Case{5, "师弟且慢啊。此门", "师弟且慢|啊。此门"},               // no stop at a line's start
             Case{5, "师弟且慢“此门”", "师弟且慢|“此门”"},                 // no opening quote at its end
             Case{5, "他说道啊（小声）", "他说道啊|（小声）"},
             Case{5, "造成了420%攻击", "造成了|420%攻击"},                   // numbers stay whole
             Case{5, "攻击力1,284", "攻击力|1,284"},
             Case{6, "法宝的持续时间长", "法宝的持续|时间长"},               // nor are terms parted
             Case{5, "每剑持续30秒后散", "每剑持续|30秒后散"},               // nor numbers and their units
             Case{1, "时间", "时|间"},                                       // unless nothing else is left
             Case{5, "one two three", "one two |three"},
             Case{2, "abcdefghijk", nullptr},                                // longer than a line: cut somewhere
             Case{5, "甲\n\n乙", "甲||乙"},
             Case{5, "甲\n", "甲|"},
             Case{5, "<color=#FF0000>师弟<size=20>且</size></color>慢此门", "师弟且|慢此门"},  // no odd letter alone
             Case{5, "a<b且慢", "a<b且慢"},
             Case{0, "没有宽度便不换行没有宽度便不换行", "没有宽度便不换行没有宽度便不换行"},
         }) {
        SCOPED_TRACE(c.text);
        const Text& text = write(c.text, c.width);
        if (c.lines) EXPECT_EQ(lines(text), c.lines);
        else EXPECT_GT(text.lines(), 2);
        EXPECT_TRUE(c.width == 0 || text.measured().x <= c.width * 20 + 0.5f);
    }
}

TEST_F(TextTest, MeasuresFollowTextStyleAndWidth) {
    Text& text = write("师弟且慢", 0);
    EXPECT_NEAR(text.measured().x, 80, 1);
    EXPECT_NEAR(text.widthOf("师弟"), 40, 1);
    EXPECT_EQ(text.letters(), 4);
    text.style.size = 40;
    EXPECT_NEAR(text.measured().x, 160, 1);
    EXPECT_NEAR(sizeOf(text.object()).x, 160, 1);
    setSize(text.object(), {100, 0});
    EXPECT_EQ(text.lines(), 2);
    EXPECT_NEAR(text.measured().y, 2 * 40 * 1.3f, 0.1f);
    text.text = "";
    EXPECT_EQ(text.lines(), 0);
}

TEST_F(TextTest, ShrinksUntilItFitsButNotBelowHalf) {
    Text& text = write("师弟且慢此门之后", 5);
    text.wrap = false;
    text.shrink = true;
    EXPECT_LE(text.measured().x, 100.5f);
    text.text = "师弟且慢此门之后便是九劫秘境妖气已漫过山门";
    EXPECT_GT(text.measured().x, 100);
    EXPECT_NEAR(text.measured().y, 20 * 1.3f * 0.5f, 0.8f);
}

TEST(Legible, KeepsTheHueAndReachesContrast) {
    const auto light = [](const Colour& c) {
        const auto linear = [](float v) { return v <= 0.03928f ? v / 12.92f : std::pow((v + 0.055f) / 1.055f, 2.4f); };
        return 0.2126f * linear(c.r) + 0.7152f * linear(c.g) + 0.0722f * linear(c.b) + 0.05f;
    };
    const float paper = light(Colour::hex(0xEBDFC6)), ink = light(Colour::hex(0x1F353E));
    for (const uint32_t rgb : {0xFF0000u, 0x00FF00u, 0xFFFF00u, 0x0000FFu, 0xFFFFFFu, 0x000000u, 0xE5C426u}) {
        SCOPED_TRACE(rgb);
        const Colour onPaper = legible(Colour::hex(rgb), Ground::Paper), onInk = legible(Colour::hex(rgb), Ground::Ink);
        EXPECT_GE(paper / light(onPaper), 4.45f);
        EXPECT_GE(light(onInk) / ink, 4.45f);
    }
    const Colour red = legible(Colour::hex(0xFF0000), Ground::Paper);
    EXPECT_GT(red.r, 0.6f);
    EXPECT_EQ(red.g, red.b);
    EXPECT_EQ(legible(Colour::hex(0x22303A), Ground::Paper), Colour::hex(0x22303A));
}

}  // namespace
