/*
 * Feeds tables to SD::load, mostly as JSON texts written in the test, and looks at what arrives in
 * the shared SD dictionaries. The cases go from the plain reading of rows through the errors that
 * stop a load and the lists derived from string columns to the checks that run over loaded
 * content. Each load replaces what the tests look at, so a test loads first and checks afterwards.
 * One test reads the real tables by relative path and therefore needs the project's root as its
 * working directory.
 */
#include "config/Heroes.h"
#include "config/Items.h"
#include "config/Npc.h"
#include "config/SD.h"
#include "config/Sect.h"
#include "config/Skills.h"
#include "config/Stages.h"
#include "config/Story.h"
#include "config/Table.h"
#include "engine/base/Text.h"
#include "tables/Check.h"
#include "tables/Figures.h"
#include <ctime>
#include <gtest/gtest.h>

// Loads the given tables; the others are empty.
static void loadOnly(const Dict<std::string, std::string>& texts) {
    // A table that the test doesn't give is read as "[]", an array without rows, so a test has to
    // write down just the tables it is about.
    SD::load([&](const std::string& table) { return texts.get(table, "[]"); });
}

// Returns the message of the Failure that stopped the load, or an empty string if it went through.
// On both ways it also checks that SD::loadIsOk agrees with the outcome.
static std::string failureOf(const Dict<std::string, std::string>& texts) {
    try {
        loadOnly(texts);
    } catch (const Failure& failure) {
        EXPECT_FALSE(SD::loadIsOk);
        return failure.what();
    }
    EXPECT_TRUE(SD::loadIsOk);
    return "";
}

TEST(Tables, KeepTheOrderOfTheirFileAndDropRowsWithoutAKey) {
    // The ids 0 and -1 count as no key. The others are out of numeric order on purpose: 7, 3, 5
    // would come back as 3, 5, 7 from a dictionary that sorts.
    loadOnly({{"item", R"([{"id": 7}, {"id": 0}, {"id": 3, "name": "三"}, {"id": -1}, {"id": 5}])"}});
    EXPECT_EQ(SD::Item_Dic.keys(), (List<int>{7, 3, 5}));
    EXPECT_EQ(SD::Item_Dic.at(3).name, "三");
    EXPECT_EQ(SD::Item_Dic.at(7).name, "");
}

TEST(Tables, StopTheLoadAtABadRowAndNameIt) {
    const std::string item = R"([{"id": 1, "name": "x"}])";
    // Each case pairs the tables with the start of the expected message. A message names the table
    // and then the id, or the row counted from 1 where a cell can't be read: the bad bosstime
    // stands in the second row, hence "stage row 2".
    const std::pair<Dict<std::string, std::string>, const char*> cases[] = {
        {{{"stage", R"([{"id": 4}, {"id": 4}])"}}, "stage: id 4 stands there twice"},
        {{{"stage", R"([{"id": 4}, {"id": 5, "bosstime": "soon"}])"}}, "stage row 2: bosstime: "},
        {{{"stage", "nothing"}}, "stage"},
        {{{"break", R"([{"id": 2, "expStr": "12x"}])"}}, "break 2: expStr: \"12x\""},
        {{{"requst", R"([{"id": 8, "reward": "1"}])"}}, "requst 8: reward: "},
        {{{"zongmen_xinfa", R"([{"id": 8, "upgrade": "1.5,2"}])"}}, "zongmen_xinfa 8: upgrade: "},
        {{{"progressType", R"([{"id": 1, "rewardIndex": "6"}])"}}, "progressType 1: rewardIndex: "},
        {{{"JsonBuilt", R"([{"Id": 3, "allow": "5,5"}])"}}, "JsonBuilt 3: allow: "},
        {{{"story", R"([{"id": 1}])"}, {"QLstory", R"([{"id": 1}])"}}, "QLstory 1: "},
    };
    for (const auto& [texts, expected] : cases) {
        auto all = texts;
        // A good item table goes along with each bad one, to show further down that a failed load
        // keeps what it had read before the bad table.
        all.set("item", item);
        const std::string failure = failureOf(all);
        // Compares just as many characters as the case gives, since some cases leave the end of
        // the message open. The whole message is printed if they differ.
        EXPECT_EQ(failure.substr(0, std::string(expected).size()), expected) << failure;
        EXPECT_EQ(SD::Item_Dic.count(), 1) << "tables read before the bad one are filled";
    }
    // After all those failures a good load must succeed and set loadIsOk again.
    EXPECT_EQ(failureOf({{"item", item}}), "");
}

TEST(Tables, DeriveTheirListsAfterLoading) {
    // Packed string columns are the subject here. In effect "1,2|3" the bar separates groups,
    // numbered from 0, and the comma their values, which gives {0: [1, 2], 1: [3]}. In result
    // "5001:2,5002:1" each pair is a key and its value.
    loadOnly({
        {"break", R"([{"id": 1, "expStr": "12000000000"}])"},
        {"npcShenTong", R"([{"id": 1, "effect": "1,2|3"}])"},
        {"monsterSkill", R"([{"id": 1}, {"id": 2, "JieDuanHP": "70,30"}])"},
        {"item", R"([{"id": 1, "result": "5001:2,5002:1"}])"},
        {"identifyGailv", R"([{"id": 1, "gailv": "5:1:10,6,7:2:100"}])"},
        {"zongmen_xinfa", R"([{"id": 1, "upgrade": "1.5:2:3"}])"},
        {"story", R"([{"id": 1}])"},
        {"QLstory", R"([{"id": 9}])"},
    });
    // Twelve thousand million doesn't fit into 32 bits, so exp has to be read and kept in a wider
    // type.
    EXPECT_EQ(SD::break_Dic.at(1).exp, 12000000000);
    EXPECT_EQ(SD::npcShenTong_Dic.at(1).dicEffect, (Dict<int, List<double>>{{0, {1, 2}}, {1, {3}}}));
    EXPECT_FALSE(SD::monsterSkill_Dic.at(1).isJieDuanHp());
    EXPECT_EQ(SD::monsterSkill_Dic.at(2).JieDuanHPs, (List<std::string>{"70", "30"}));
    EXPECT_EQ(SD::Item_Dic.at(1).ResultDic, (Dict<int, int>{{5001, 2}, {5002, 1}}));
    EXPECT_EQ(SD::zongmen_xinfa_dic.at(1).upgrades, (List<float>{1.5f, 2, 3}));
    // Rows of QLstory are also entered in story_dic, while QLstory_dic holds its own rows alone.
    // That is why an id used in both tables stops the load in the test of bad rows.
    EXPECT_TRUE(SD::story_dic.has(1) && SD::story_dic.has(9));
    EXPECT_EQ(SD::QLstory_dic.keys(), List<int>{9});

    const auto& outcomes = SD::identifyGailv_dic.at(1).gailvList;  // the bad entry is skipped, its place is not
    // Of "5:1:10", "6" and "7:2:100" the middle one lacks its further parts, so two outcomes
    // remain and the second has quality 2. The assertion ends the test before outcomes[1] could
    // reach past a shorter list.
    ASSERT_EQ(outcomes.count(), 2);
    EXPECT_EQ(outcomes[1].quality, 2);
}

TEST(Tables, OfTheGameLoadQuicklyAndFollowTheirRules) {
    const std::clock_t start = std::clock();           // its own time: other programs may be busy
    SD::load("assets/tables");
    EXPECT_LT(std::clock() - start, CLOCKS_PER_SEC);   // a hang, not a measure
    // The checks below look at what the load above left in SD or read the files anew; an empty
    // list means that they found nothing to report.
    EXPECT_EQ(checkTables().broken, List<std::string>());
    EXPECT_EQ(checkTables().missing, List<std::string>());
    EXPECT_EQ(unknownColumns("assets/tables"), List<std::string>());
    EXPECT_EQ(writtenFigures("assets/tables"), List<std::string>());
    EXPECT_EQ(differingFigures("."), List<std::string>());
}

TEST(Tables, FillTheFiguresOfTheirTextsIn) {
    // Each pair is a text as written and as it must read after loading. A column can be divided
    // (500 / 1000 = 0.5), split at its colon (#2 of "7:3" is 3) or asked for the value of a key
    // (:7 gives 3). What can't be resolved, such as {0} or {item#9}, stays as it was written.
    const std::pair<const char*, const char*> cases[] = {
        {"得{effect}点", "得960点"},         {"{time/1000}秒", "0.5秒"},         {"{item#2}株", "3株"},          {"{item:7}株", "3株"},
        {"{item.name@type}", "灵"},          {"{item.name@lv}", "{item.name@lv}"},
        {"{item.desc}。", "妙。"},           {"{0}层", "{0}层"},                 {"{item.name}{nothing}{item#9}", "丹{nothing}{item#9}"},
    };
    for (const auto& [written, read] : cases) {
        // The row has id 5 but type 7, so the two ways into item give different answers:
        // {item.name} takes the row with the same id, 丹, and {item.name@type} the row that type
        // names, 灵.
        loadOnly({{"make", R"([{"id": 5, "desc": ")" + std::string(written) + R"(", "effect": 960, "time": 500, "item": "7:3", "type": 7}])"},
                  {"item", R"([{"id": 5, "name": "丹", "desc": "妙"}, {"id": 7, "name": "灵"}])"}});
        EXPECT_EQ(SD::make_Dic.at(5).desc, read);
    }
    // Relies on the last case of the loop, whose tables are still loaded and whose text holds
    // {nothing}.
    EXPECT_TRUE(checkTables().broken.contains("make 5, desc: there is no value {nothing}"));
}

TEST(ContentCheck, FindsWhatARowBreaksAndWhatItLacks) {
    // Most faults sit beside a row that passes. Entries 2 and 3 differ in the skill they add:
    // skill 1 is reported for piercing and for lasting too long, while skill 2, with canOver set
    // and a small buttleThroughNum, is not.
    loadOnly({
        {"monsterInfo", R"([{"id": 1, "monsterPre": "m"}])"},
        {"stage_wave", R"([{"id": 1, "enemy": "1:5"}, {"id": 2, "enemy": "77:5"}, {"id": 4, "enemy": "78:1", "spec": 4}])"},
        {"stage", R"([{"id": 1, "stageName": "a", "mapPre": "m", "wave": "100:1&2,200:3"},
                      {"id": 2, "mapPre": "m", "HeroXY": "5"}])"},
        {"monsterSkill", R"([{"id": 1, "attackRange": 6, "fhzhp": 100}, {"id": 2, "attackRange": 99}])"},
        {"qiLingRand", R"([{"id": 1, "item": "9:1", "gl": "60:1:1:1"}])"},
        {"entries", R"([{"id": 1, "name": "a", "type": 1, "maxGet": 3, "param1": "1,2"},
                        {"id": 2, "name": "b", "type": 5, "addSkill": 1, "upSkill": "9,14", "param1": "1,10"},
                        {"id": 3, "name": "c", "type": 5, "addSkill": 2, "upSkill": "9,14", "param1": "1,10"}])"},
        {"item", R"([{"id": 3, "name": "a", "type": 10, "value": 5}, {"id": 4, "name": "b", "type": 10, "value": 6}, {"id": 5, "name": "e", "type": 6, "value": 1}])"},
        {"yindao", R"([{"id": 1, "name": "a", "reward": "5:1"}])"},
        {"qiandao", R"([{"id": 1, "reward": "5:1"}])"},
        {"wuyi_shop", R"([{"id": 1, "itemid": 3, "type": 3}])"},
        {"pet", R"([{"id": 6, "name": "c", "desc": "d", "picture": "p", "icon": "i", "petPre": "t"}])"},
        {"skillInfo", R"([{"id": 1, "name": "a", "CD": 1000, "ContinueTime": 6000, "buttleThroughNum": 999},
                          {"id": 2, "name": "b", "CD": 1000, "ContinueTime": 6000, "canOver": 1, "buttleThroughNum": 2}])"},
    });
    const TableFaults faults = checkTables();
    // The list is compared whole and in order, so a fault too many fails the test just as a
    // lacking one does. A new rule that one of the rows above breaks needs its line here, at the
    // place where checkTables() reports it.
    EXPECT_EQ(faults.broken, (List<std::string>{
        "stage 2, stageName: is empty",
        "stage 2, HeroXY: \"5\" is too short",
        "entries 1: param1 needs a value for each of maxGet picks",
        "entries 2: its skill pierces everyone as it is",
        "entries 2: its skill lasts longer than the cooldown that is left",
        "monsterSkill 1: attackRange ends within the view: its owner is hurt before the shield stands, which heals it again",
        "wuyi_shop 1: no shelf shows this type",
        "qiLingRand 1: the shares of gl must add up to 100",
        "item 4: tells another name or effect than its pet",
        "qiandao 1: gives a weapon that everybody gets from the guide or the sign-in already",
    }));
    // The missing rows are looked up one by one, so others may be reported, too. Wave 4 has spec
    // 4, and its enemy 78 is sought in npc_monsterinfo instead of monsterInfo. The last one comes
    // from no table above but from an id in the code.
    for (const char* missing : {"stage_wave row 3, named in stage 1, wave", "item row 9, named in qiLingRand 1, item", "pet row 5, named in item 3",
                                "monsterInfo row 77, named in stage_wave 2", "npc_monsterinfo row 78, named in stage_wave 4",
                                "stage_wave row 88101, named in code"})
        EXPECT_TRUE(faults.missing.contains(missing)) << missing;
}
