#include "core/widgets/Remedies.h"
#include "config/Refusals.h"
#include "config/SD.h"
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sstream>

TEST(Remedies, EachRowAnswersWordsThatTheGameSays) {
    SD::load("assets/tables");
    std::stringstream code;
    for (const auto& file : std::filesystem::recursive_directory_iterator("src"))
        if (file.is_regular_file()) code << std::ifstream(file.path()).rdbuf();
    const std::string all = code.str();
    for (const auto& [id, row] : SD::refusalDic) {
        EXPECT_NE(all.find("\"" + row.words), std::string::npos) << row.words;
        EXPECT_EQ(remedyFor(row.words), row.next) << "an earlier row hides " << row.words;
    }
}

TEST(Remedies, WhatIsLackingNamesItsSources) {
    SD::load("assets/tables");
    EXPECT_TRUE(remedyFor("灵石不足").starts_with("来源：历练、"));
    EXPECT_EQ(remedyFor("购买成功"), "");
}
