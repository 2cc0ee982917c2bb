/*
 * Checks the advice that follows a refusal: where to get what is lacking, or what must be reached
 * before a place opens or an item can be used. The tests put the player at a moment, a pair of
 * stage and realm, because the same refusal gets other advice as more places open. Tables and
 * sources are read by relative paths, so the tests must run from the project's folder. Stage and
 * realm are global and set back after each test.
 */
#include "core/widgets/Remedies.h"
#include "config/Refusals.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "config/SD.h"
#include "engine/base/Text.h"
#include "online/web/Events.h"
#include "state/GameRuning.h"
#include "state/records/PlayerData.h"
#include "state/service/Accrual.h"
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <map>
#include <set>
#include <sstream>

namespace {

// A player's way through the game: the stage that he stands before, and his realm.
constexpr std::pair<int, int> kMoments[] = {{1, 1}, {3, 5}, {4, 7}, {6, 9}, {7, 10}, {10, 13}, {15, 18}, {21, 21}, {42, 31}, {54, 41}, {75, 61}, {81, 81}};

struct Remedies : testing::Test {
    void SetUp() override { SD::load("assets/tables"); }
    void TearDown() override { game.curStageID = game.lv = 1, OpenEvent::lastDay = {}; }
    static void standAt(std::pair<int, int> moment) { std::tie(game.curStageID, game.lv) = moment; }
    static const place& placeOf(std::string_view name) {
        for (const auto& [id, one] : SD::placeDic)
            if (one.name == name) return one;
        throw Failure("no place " + std::string(name));
    }
    // The stage must be passed, not just reached: a place with stage 5 opens at curStageID 6.
    // Places with an event don't count as open.
    static bool isOpen(const place& one) { return game.curStageID > one.stage && game.lv >= one.realm && !one.event; }
};

// What the game says from these folders is heard only where they are played.
constexpr std::pair<const char*, const char*> kHeardIn[] = {
    {"src/cave", "洞府"}, {"src/modes/rooms", "真灵地宫"}, {"src/story/world", "剧情"}, {"src/sect", "宗门"}, {"src/guild", "仙盟"},
    {"src/growth/cultivation/InnerView", "归真"},
};

// Before they are open he is told when they will be.
constexpr const char* kOnlyThere[] = {"祈符坛", "在洞府多建厢房"};

// For each moment, takes the rows whose words the game can say then and checks that the advice
// comes from a matching row. In the end each row must have given its advice at least once, so a
// row that is always outdone by others, or whose words are said nowhere, fails.
TEST_F(Remedies, EachRowAnswersWordsThatTheGameSaysAndNamesAWayThatIsOpenThen) {
    std::map<std::string, std::string> code;
    for (const auto& file : std::filesystem::recursive_directory_iterator("src")) {
        std::stringstream text;
        if (file.is_regular_file()) text << std::ifstream(file.path()).rdbuf();
        code[file.path().string()] = text.str();
    }
    // The quote in front makes sure that a string in the code starts with these words. A hit in a
    // folder of kHeardIn counts only while its place is open, which depends on the player's state,
    // so standAt has to come first. A hit elsewhere counts at once.
    const auto isHeard = [&](const std::string& words) {
        for (const auto& [path, text] : code) {
            if (text.find("\"" + words) == text.npos) continue;
            const auto where = std::ranges::find_if(kHeardIn, [&](const auto& one) { return path.starts_with(one.first); });
            if (where == std::end(kHeardIn) || isOpen(placeOf(where->second))) return true;
        }
        return false;
    };
    std::set<int> given;
    for (const auto& moment : kMoments) {
        standAt(moment);
        for (const auto& [id, row] : SD::refusalDic) {
            if (!isHeard(row.words)) continue;
            const std::string advice = remedyFor(row.words);
            // Such rows pass here without a matching row, but they still need one at some moment
            // to get into given.
            bool isWay = std::ranges::any_of(kOnlyThere, [&](const char* only) { return row.next.find(only) != row.next.npos; });
            // Finds the row that has answered. Its words may be just the beginning of the refusal,
            // so a general row can answer for a more special one.
            for (const auto& [other, one] : SD::refusalDic)
                if (one.next == advice && row.words.starts_with(one.words)) isWay = true, given.insert(other);
            EXPECT_TRUE(isWay) << "before stage " << moment.first << ", realm " << moment.second << ": " << row.words << " -> " << advice;
        }
    }
    for (const auto& [id, row] : SD::refusalDic) EXPECT_TRUE(given.contains(id)) << "nobody is told row " << id << " " << row.words;
}

TEST_F(Remedies, WhatIsLackingNamesItsSourcesThatAreOpen) {
    // The first three rows show the list of sources growing with the player. Where nothing is open
    // yet, the answer is the condition that opens it, and a text that is no refusal gets an empty
    // answer.
    const struct { std::pair<int, int> moment; const char *refusal, *remedy; } kCases[] = {
        {{2, 2}, "铜钱不足", "来源：历练、长路、无尽塔"},
        {{14, 14}, "铜钱不足", "来源：历练、长路、无尽塔、探索、妖兽挑战"},
        {{60, 31}, "铜钱不足", "来源：历练、长路、无尽塔、探索、妖兽挑战、真灵地宫"},
        {{14, 14}, "鉴宝玉简不足", "修到金丹一层，真灵地宫开放"},
        {{2, 2}, "鉴宝玉简不足", "修到金丹一层，真灵地宫开放"},  // it waits for a stage, too, which alone doesn't open it
        {{14, 14}, "购买成功", ""},
        {{2, 2}, "请前往宗门 祈符坛 装备", "通过第5关，宗门开放"},
        {{7, 14}, "请前往宗门 祈符坛 装备", "修到金丹一层，祈符坛开放"},
    };
    for (const auto& [moment, refusal, remedy] : kCases) {
        standAt(moment);
        EXPECT_EQ(remedyFor(refusal), remedy);
    }
    for (const auto& [id, item] : SD::Item_Dic)
        if (!item.desc2.empty())
            for (const std::string& name : text::split(item.desc2, ',')) EXPECT_NO_THROW(placeOf(name)) << item.name;
}

TEST_F(Remedies, AnArtNamesTheSectThatTeachesIt) {
    const struct { int item; const char* sources; } kCases[] = {
        {41305, "紫阳缘灭门的藏经阁"}, {41302, "紫阳缘灭门的藏经阁,神火炼器"}, {40102, "上官山庄的藏经阁"}, {4010140, "玉虚宫的藏经阁"}, {40903, "问道阁,神火炼器"},
    };
    for (const auto& [item, sources] : kCases) EXPECT_EQ(sourcesOf(SD::Item_Dic.at(item)), sources);
    // A bare 藏经阁 in front would mean that the art's sect is not named.
    for (const auto& [id, item] : SD::Item_Dic)
        if (item.type == ItemKind::DivineAbility || item.type == ItemKind::MindArt) EXPECT_FALSE(sourcesOf(item).starts_with("藏经阁")) << item.name;
}

TEST_F(Remedies, TheOpenCaveTellsOfGoodsThatLieInTheBagWhereItDoesNotTakeThem) {
    PlayerData cave;
    standAt({60, 31});
    game.dicCaiLiao[1002] = 7;
    const std::string source = remedyFor("青松木不足");
    openCave = &cave;
    EXPECT_EQ(remedyFor("青松木不足"), "乾坤袋中有青松木 7，可在仓库存入");
    game.dicCaiLiao[1002] = 0;
    EXPECT_EQ(remedyFor("青松木不足"), source);
    // cave lives on the stack and openCave is global, so it must be cleared before the test ends.
    // The checks above are EXPECTs, which don't leave the test early.
    openCave = nullptr;
    EXPECT_TRUE(source.starts_with("来源：")) << source;
}

TEST_F(Remedies, WhatHeCannotUseYetSaysWhen) {
    // Many rows stand in pairs around a border: realm 29 still waits for 金丹十层, realm 30 doesn't.
    // The levels of a name follow each other, so 21 is 金丹一层. An empty text means that the item can
    // be used now.
    const struct { std::pair<int, int> moment; int item; const char* wait; } kCases[] = {
        {{10, 18}, 55103, "修到筑基十层"}, {{10, 20}, 55103, ""}, {{81, 70}, 944, "修到飞升一层"},  // pills
        {{10, 29}, 100104, "修到金丹十层"}, {{10, 30}, 100104, ""},                               // the scroll with a recipe
        {{20, 19}, 992, "修到元婴十层"}, {{20, 40}, 992, ""}, {{20, 19}, 991, "修到元婴十层"}, {{4, 1}, 990, ""},  // herbs
        {{10, 18}, 64001, "修到金丹一层"}, {{10, 21}, 64001, ""},                                 // ink
        {{3, 18}, 76001, "修到化神一层"}, {{3, 18}, 91003, "修到金丹一层"}, {{3, 18}, 99004, ""},      // later than the stage; a box opens at once
        {{3, 18}, 760001, "修到化神一层"}, {{6, 41}, 760001, ""},                                 // experience of natal swords
        {{3, 18}, 31102, "通过第5关"}, {{6, 1}, 31102, ""},                                       // a disciple's present
        {{1, 1}, 6, ""}, {{1, 1}, 4401, ""}, {{1, 1}, 55101, ""},
    };
    for (const auto& [moment, item, wait] : kCases) {
        standAt(moment);
        EXPECT_EQ(useWaitsFor(SD::Item_Dic.at(item)), wait) << SD::Item_Dic.at(item).name;
    }
}

}  // namespace
