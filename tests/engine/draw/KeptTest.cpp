/*
 * Tests the store of finished pictures on disk: that it keeps within its size by giving up what is
 * not used, and that it refuses a file whose head is spoilt. Both tests first point the store at a
 * temporary folder of their own and look at the files in it directly.
 */
#include "engine/draw/Kept.h"
#include "engine/base/Random.h"
#include "support/TempFolder.h"
#include <gtest/gtest.h>

TEST(Kept, TheFolderStaysBelowItsSizeAndKeepsWhatIsUsed) {
    constexpr uintmax_t kMost = 200'000;
    TempFolder folder;
    const std::filesystem::path former = std::filesystem::path(folder.path) / "made-formerly";
    std::filesystem::create_directory(former);
    // Alone as large as the whole allowance: if it stayed, the limit could not be kept.
    std::ofstream(former / "old.art") << std::string(kMost, 'x');
    Kept::in(folder.path, kMost);
    // Random bytes hardly compress, so each picture takes about 32 * 32 * 4 = 4096 bytes and 200
    // of them about four times the limit. The fixed seed makes every run alike.
    Ready noise{.width = 32, .height = 32, .pixels = Pixels(32, 32)};
    Random dice(1);
    for (uint8_t& byte : noise.pixels.rgba) byte = uint8_t(dice.whole(0, 255));
    for (int i = 0; i < 200; ++i) {
        Kept::write("noise" + std::to_string(i), noise);
        // Reading counts as use: the oldest picture survives, while "noise1", never read, has to
        // go.
        EXPECT_TRUE(Kept::read("noise0"));
    }
    uintmax_t sum = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder.path)) sum += entry.is_regular_file() ? entry.file_size() : 0;
    // Making room must not empty the folder.
    EXPECT_GT(sum, kMost / 2);
    EXPECT_LE(sum, kMost);
    EXPECT_FALSE(std::filesystem::exists(former));
    EXPECT_FALSE(Kept::has("noise1"));
    Kept::in("");
}

TEST(Kept, APictureWithADamagedHeadIsNotBelieved) {
    TempFolder folder;
    Kept::in(folder.path);
    Kept::write("stone", {.width = 8, .height = 8, .pixels = Pixels(4, 4)});
    EXPECT_TRUE(Kept::read("stone"));
    // The file keeps its length, so its size alone does not betray the damage.
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder.path))
        if (entry.is_regular_file()) std::fstream(entry.path(), std::ios::in | std::ios::out | std::ios::binary).seekp(4).put(0);  // its width: 0
    EXPECT_FALSE(Kept::read("stone"));
    Kept::in("");
}
