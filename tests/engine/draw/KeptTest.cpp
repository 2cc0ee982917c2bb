#include "engine/draw/Kept.h"
#include "support/TempFolder.h"
#include <gtest/gtest.h>

TEST(Kept, APictureWithADamagedHeadIsNotBelieved) {
    TempFolder folder;
    Kept::in(folder.path);
    Kept::write("stone", {.width = 8, .height = 8, .pixels = Pixels(4, 4)});
    EXPECT_TRUE(Kept::read("stone"));
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder.path))
        if (entry.is_regular_file()) std::fstream(entry.path(), std::ios::in | std::ios::out | std::ios::binary).seekp(4).put(0);  // width 0
    EXPECT_FALSE(Kept::read("stone"));
    Kept::in("");
}
