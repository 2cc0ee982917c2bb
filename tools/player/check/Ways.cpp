/*
 * Builds one flat list of ways, each saying what must be had first and what it then gives, and
 * names the item columns that this list leaves out. allWays() hands one list to a row of functions
 * that only append to it, so none depends on another having run before. Most ways come from the
 * data tables by the columns named in kRows; the rest come from shops, heroes, the cave, story
 * boards, the server's sources and the hand-kept kByCode. Ways join through shared things: a row
 * given by one way can be what another needs. columnsWithoutWay() goes through the same kRows, so
 * a change there alters both results.
 */
#include "player/check/Ways.h"
#include "config/Cave.h"
#include "config/Equipment.h"
#include "config/EquipmentPool.h"
#include "config/Heroes.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "config/Modes.h"
#include "config/Sect.h"
#include "config/Table.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "player/check/ProjectFile.h"
#include "state/service/HeroChoice.h"
#include "state/service/Wallet.h"
#include "story/board/Model.h"
#include "tables/Check.h"
#include "tables/Forms.h"
#include "tables/Named.h"
#include <fstream>
#include <map>
#include <regex>
#include <set>

namespace {

using Words = List<std::string>;
using Ways = List<Way>;

// An empty text must give no words, since kRows and kByCode leave many of their texts empty and
// the callers loop over the result or search it.
Words wordsOf(std::string_view line) { return line.empty() ? Words{} : text::split(line, ' '); }

// "1 7 55101-55107 hero 1": items, until a word names another kind.
List<Thing> thingsOf(std::string_view line) {
    List<Thing> things;
    // The kind starts anew with each call but holds within one: in "62101 fufa_randreward 62 631"
    // the first number is an item, the other two are rows of fufa_randreward.
    std::string kind = "item";
    for (const std::string& word : wordsOf(line)) {
        // A word without a dash has one part, which is then both first and last, so the loop below
        // runs once. "6021-6023" gives 6021, 6022 and 6023, both ends included.
        const Words ends = text::split(word, '-');
        // Whatever doesn't begin with a whole number becomes the kind, unchecked: a misspelt table
        // name makes things that no other way speaks of.
        if (!text::whole(ends[0])) kind = word;
        else for (int id = Helper::wholeOf(ends[0]); id <= Helper::wholeOf(ends.back()); ++id) things.add({kind, id});
    }
    return things;
}

// ---- Tables ------------------------------------------------------------------------------------------------------------

// Each row of these tables is a way. It needs the rows that some of its columns name, be they paid, held or done first,
// and gives those that others name, and itself. With the need "this" it counts only once another way has given it.
struct Rows {
    const char *tables, *place = "";   // place: as in Way
    // Names parted by spaces, matched whole. "this" has its meaning only among the needs.
    const char *gives = "", *needs = "";  // columns
    // Read by thingsOf(), so ranges and other kinds may stand here too. "240101 240102" means both
    // items, not a choice.
    const char* also = "";             // items that each needs besides
    // All the conditions must hold together. With "buyallow limit -islock" a row counts if
    // buyallow and limit are set and islock is not.
    const char* when = "";             // columns that are not 0 or empty in a row that counts; with a "-": that are
    // Both ends count. The default leaves out rows with an id below 1.
    int first = 1, last = INT_MAX;     // of the ids
};
// Entries without field names follow the order of the fields, so an unused one in between needs
// its "". A table may stand here more than once, and each entry makes its own way. Stage 5 costs
// item 3 in the first entry and gives its drops and the row "stage 5"; the second entry needs that
// row and gives the reward, so the chest waits for the stage.
constexpr Rows kRows[] = {
    {.tables = "stage", .place = "历练", .gives = "dropItems randDropItems", .also = "3", .last = 80},
    {.tables = "stage", .place = "关卡宝箱", .gives = "reward", .needs = "this", .last = 80},
    {.tables = "stage", .place = "剧情", .gives = "dropItems randDropItems successStory", .needs = "this", .first = 81},
    {"StageReward", "关卡通关奖励", "reward", "stage"},
    {"guildQuest", "仙盟事务", "awards"},
    {"fufa_randreward", "历练", "RandomDropItem", "this"},
    {.tables = "chouka", .place = "探索", .gives = "id", .when = "rate"},
    {"qiandao", "入山五日", "reward"},
    {"qiandao_month", "签到", "reward"},
    {"requst", "任务", "reward", "need"},
    {"activePointReward", "任务", "Reward", "", "98"},
    {"yindao", "任务", "reward"},
    {"PasscardRequest", "仙途令", "reward"},
    {"PassCard", "仙途令", "itemid1 itemid2", "", "98"},
    {"libao", "礼盒", "item", "id"},
    {"benmingfabao_canpianbaoxiang", "碎片匣", "item", "id"},
    // Growth
    {.tables = "make", .place = "炼丹", .gives = "id", .needs = "item", .when = "item"},
    {"chipTable", "神火炼器", "targetID targetID2", "chipid"},
    {"identifyGailv", "鉴宝", "gailv", "itemid cost"},
    {"identifyShop", "鉴宝", "item", "needitem"},
    {"jiuxiu", "", "", "itemid lvupcost"},
    {"hero", "", "", "this upgrade"},
    {"zhuangbei", "", "", "this needCaiLiao"},
    {"fufa_fuwen", "", "", "this UpgradeCost"},
    {"qiLingRand", "", "gl", "item"},
    {"qiLing", "", "", "this lvcost tpcost jlcost huaxing"},
    {"entries", "", "addSkill", "need needXinFa"},
    {.tables = "fabaoEntriesindex", .gives = "lv1 lv2 lv3", .needs = "id", .when = "isOpen"},
    {"zongmen_requst", "悬赏", "reward"},
    {"zongmen_assignment", "内务", "reward", "require"},
    // Modes and events
    {.tables = "bossfuben_reward", .place = "妖兽挑战", .gives = "reward_1 reward_2 reward_3 reward_4 reward_5 reward_6 passreward listreward",
     .first = 4, .last = 19},          // a player outgrows the first three
    {.tables = "bossfuben_reward", .place = "蜃楼幻境", .gives = "passreward firstPassReward", .also = "61", .when = "perTimesGiveAward"},
    {"progressType", "", "rewardIndex"},
    {"progressReward", "伏龙渊", "reward", "this"},
    {"paihangbang", "无尽塔", "reward"},
    {"equipCopy", "造化塔", "firstPassAward", "lvLimite", "18"},
    {"bmCopy", "守剑台", "drop GJdrop drop3 GJdrop2", "needLv"},
    {"collectCopyData", "百草谷", "ItemInfosText", "PreLevel LimitLevel"},
    {"zldg_reward", "真灵地宫", "item1 item2 item3", "this"},
    {"zldg_shop", "真灵地宫", "id", "", "91000", "rate"},
    {"zldg_event", "", "", "zldgitem"},
    {"zls_shop", "登天路", "id", "", "91000", "rate"},
    {"zls_pass_reward", "登天路", "item"},
    {"eventStage", "虚皇试剑", "firstAward"},
    {"shijian_shop", "虚皇试剑", "itemid", "needitem", "", "num limit"},
    {"boss51RankAward", "镇魔活动", "awards"},
    {"wuyi_shop", "镇魔活动", "itemid", "needitem", "", "num limit"},
    {"qiandao2026 year2026RankAward", "新岁活动", "awards"},
    {"year2026_shop", "新岁活动", "itemid", "needitem", "", "num limit"},
    // Stories
    {"eventTable", "", "startStoryid"},
    {"storyResource", "", "gotoStoryid"},
    {"story", "剧情", "giveitem nextid npcnextid insertStroyID fightStage", "this useitem"},
    {"story", "真灵地宫", "dggiveitem", "this dguseitem"},
    {"juqingreward", "剧情", "reward"},
    // The cave. That its goods come in time and in amounts that suffice is for tests/cave/EconomyTest.cpp.
    {"JsonResource", "洞府", "Resource"},
    {"JsonBuilt", "", "", "NeedTechRank NeedItemToBuild Material"},
    {.tables = "techTree", .place = "洞府", .gives = "giveitem", .needs = "needTechPoint preTechid", .when = "-ZanBuKaiFang"},
    {"guide", "洞府", "giveitem", "ItemTask BuildTask"},
    {"item", "洞府", "result", "this materialsRequired", "", "result"},
    {"plant", "洞府", "result resultBianyi result2 resultBianyi2", "id materialsRequired"},
    {"npcwork", "洞府", "tree stone"},
    {"dfjulingzhen", "洞府", "giveitem", "need"},
    {"JsonOffer", "洞府悬赏", "Award"},
    {"merChant", "洞府商人", "item", "price techToUnlock assignmentToUnlock", "", "buyallow limit -islock"},
    {"merchantAssignments", "洞府商人", "reward", "requirement preId"},
    {"fishPool", "", "dayFishs nightFishs"},
    {"fishs", "垂钓", "item", "this baits"},
    {"fishingQuest", "垂钓", "reward", "requirement"},
    {"rods", "", "", "itemid"},
    {.tables = "catchPond", .place = "垂钓", .gives = "outputProbability", .also = "240101 240102"},
};

// The other columns that name items: the functions below read them, nothing in the game does, or they neither give nor take.
const std::set<std::string> kOtherColumns = {
    "shop item", "HuoDong_shop itemid", "JsonBuilt allow", "JsonTech ItemTask", "npcwork shipu", "npcwork danfang",
    "zongmen_neiwu reward", "instead id", "instead goods", "zls_reward item1", "zls_reward item2", "zls_reward item3",
    "QLstory giveitem", "QLstory useitem", "QLstory dggiveitem", "QLstory dguseitem",  // its rows are also story's
};

// The ids of the rows that count.
std::set<int> idsOf(const Rows& rows, const std::string& name) {
    // The table is visited cell by cell, so a row may already be in when a later cell rules it
    // out. Such ids are gathered apart and taken away at the end.
    std::set<int> ids, barred;
    const Words when = wordsOf(rows.when);
    // The name must be that of a table in allTables(), because the result of the search is used at
    // once.
    std::ranges::find(allTables(), name, &Table::name)->visit([&](int id, std::string_view column, const std::string& value) {
        if (id >= rows.first && id <= rows.last) ids.insert(id);
        // A cell is turned into the word that would bar its row: an empty one or "0" into the
        // column's name, a filled one into the name with a "-". So limit = 0 gives "limit" and
        // islock = 1 gives "-islock", and both bar the row if `when` holds that word. Only the
        // exact text "0" is taken as zero.
        if (!when.empty() && when.contains((value.empty() || value == "0" ? "" : "-") + std::string(column))) barred.insert(id);
    });
    std::erase_if(ids, [&](int id) { return barred.contains(id); });
    return ids;
}

void addRows(Ways& ways) {
    // Sorted once by table and row, so that each entry of kRows finds the cells of a row without
    // going through all mentions again.
    std::map<Thing, List<Mention>> mentions;
    for (const Mention& one : allMentions()) mentions[{one.table, one.id}].add(one);
    for (const Rows& rows : kRows) {
        const Words gives = wordsOf(rows.gives), needs = wordsOf(rows.needs);
        for (const std::string& table : wordsOf(rows.tables))
            for (const int id : idsOf(rows, table)) {
                // The row itself goes to one side only: to the needs with "this", else to what is
                // given. That is how a row that gives no item, such as one of JsonBuilt, can still
                // be what another way asks for.
                Way way{rows.place, table + " " + std::to_string(id), thingsOf(rows.also), {}};
                (needs.contains("this") ? way.needs : way.gives).add({table, id});
                // A row that mentions nothing gets an empty list here and still becomes a way,
                // since it may give itself.
                for (const Mention& one : mentions[{table, id}]) {
                    if (needs.contains(one.column)) way.needs.add({one.named, one.namedId});
                    // A mention marked as nothing is dropped here but not among the needs above.
                    if (gives.contains(one.column) && !one.isNothing) way.gives.add({one.named, one.namedId});
                }
                ways.add(std::move(way));
            }
    }
}

// ---- Tables whose rows tell by a number of what kind their goods are -------------------------------------------------

List<int> numbersOf(const std::string& entry) { return Helper::getSplitArray(text::replaced(entry, ":", ",")); }

// Here a number in the row picks the kind, which kRows can't express. In shop_Dic "5:2:1:100:30"
// sells 2 of item 5 for 100 of item 1; a sixth number makes the goods a zhuangbei. Count and
// weight must both be above 0.
void addShops(Ways& ways) {
    // The first two are ids of the items paid with, kEquipment is a value of `type`, and
    // kForAllSects is the id of a row.
    constexpr int kScore = 36, kContribution = 17, kEquipment = 2, kForAllSects = 100;
    for (const auto& [id, row] : SD::shop_Dic)
        for (const std::string& entry : text::split(row.item, '|'))            // id:count:coin:price:weight:quality
            if (const List<int> n = numbersOf(entry); n[1] > 0 && n[4] > 0)
                ways.add({"坊市", "shop " + std::to_string(id), {{"item", n[2], n[3]}}, {{n.count() > 5 ? "zhuangbei" : "item", n[0], n[1]}}});
    for (const auto& [id, row] : SD::HuoDong_shop_Dic)
        if (row.num > 0 && row.limit > 0)
            ways.add({"蜃楼幻境", "HuoDong_shop " + std::to_string(id), {{"item", kScore, row.price}}, {{row.type == kEquipment ? "zhuangbei" : "item", row.itemid, row.num}}});
    for (const auto& [id, row] : SD::zongmen_cangjingge_dic)
        for (const std::string& entry : text::split(row.item, ',')) {          // kind:id:points:post
            // The entries have to be split at the commas first: numbersOf() turns colons into
            // commas, after which two entries could no longer be told apart.
            const List<int> n = numbersOf(entry);
            // The kind counts from 1 and must be 1 to 3. "3:17:50:2" offers one of item 17 for 50
            // of the contribution; the last number isn't used.
            const Thing offer{Words{"zongmen_shentong", "zongmen_xinfa", "item"}[n[0] - 1], n[1], 1};
            ways.add({id == kForAllSects ? "问道阁" : "藏经阁", "zongmen_cangjingge " + std::to_string(id), {{"item", kContribution, n[2]}}, {offer}});
        }
}

// The way tells which currency a hero costs, not how much of it.
void addHeroes(Ways& ways) {
    for (const auto& [id, hero] : SD::hero_Dic) {
        const HeroPrice price = priceOf(hero);
        Way way{"角色界面", "hero " + std::to_string(id), {{"item", price.kind == HeroPrice::Tiles ? Currency::EndlessTiles : Currency::Copper}}, {{"hero", id}}};
        // A hero that stands under another can be had only after that one.
        if (hero.under > 0) way.needs.add({"hero", hero.under});
        // A hero without a price can't be bought and gets no way here; kByCode names heroes that
        // rules give, such as hero 1 and hero 8.
        if (price.amount > 0) ways.add(std::move(way));
    }
}

void addCave(Ways& ways) {
    constexpr int kShells = 10000, kDearest = 99999;   // an item; the highest value of what the merchant buys, as in Merchant.cpp
    // What a building makes needs the building itself, which its row in kRows gives once its own
    // needs are met.
    for (const auto& [id, row] : SD::BuiltDic)
        for (const int item : row.speedDic.keys()) ways.add({"洞府", "JsonBuilt " + std::to_string(id), {{"JsonBuilt", id}}, {{"item", item}}});
    // Each item that passes is a way of its own to the same shells, so having any one of them is
    // enough. Values 1 and 99999 still count.
    for (const auto& [id, row] : SD::Item_Dic)
        if (row.type == ItemKind::CaveGoods && row.isdongfuitem && row.value >= 1 && row.value <= kDearest)
            ways.add({"洞府商人", "Merchant.cpp, who buys it", {{"item", id}}, {{"item", kShells}}});
}

// ---- Story boards ------------------------------------------------------------------------------------------------------

// That each line of the boards can be reached is for their own check.
void addBoards(Ways& ways) {
    for (const int board : Model::mapConfigDic.keys()) {
        const BoardScript script = BoardScript::loadFromAB_Dialog(board);
        // One way for the whole board, without needs, added even if the board gives nothing.
        Way way{"剧情", "story board " + std::to_string(board), {}, {}};
        // The script is read, not played: what any line hands out counts, whichever branch it is
        // on. Of each pair only the key is used, as the item's id.
        for (const auto& [id, line] : script.sentenceDic)
            for (const syntax::Command& command : syntax::commandsOf(line.desc))
                if (command.order == syntax::Order::getOutsideItem)
                    for (const syntax::Pair& item : syntax::pairsOf(command.argument)) way.gives.add({"item", syntax::whole(item.key)});
        ways.add(std::move(way));
    }
}

// ---- The server --------------------------------------------------------------------------------------------------------

// The server's shops and presents are read from its sources: the rows of `kOffers`, and all texts like "1:5000,2:200".
// `coins`: the item that each tab of the shop is paid with.
const struct { const char *file, *place, *coins = ""; } kServer[] = {
    {"Tower.cpp", "塔中商铺", "10111 10112"}, {"Guild.cpp", "仙盟商铺", "10113 10114"}, {"GuildHunt.cpp", "仙盟围猎"}, {"Mail.cpp", "邮件"}, {"Accounts.cpp", ""},
};

void addServer(Ways& ways) {
    // The whole text has to match, so one with a space or a word in it is not taken for goods.
    const std::regex goods(R"(\d+:\d+(,\d+:\d+)*)");
    for (const auto& [name, place, coins] : kServer) {
        const Source file = Source::read(projectFile("tools/server"), name);
        // "kOffers[] =" is four tokens, so at + 4 is the brace that opens the table. A file
        // without such a table just adds no offers.
        for (const int at : findTokens(file, Source({}, "kOffers[] =")))
            for (const Source::Range row : file.listIn(at + 4)) {              // {id, tab, item, count, price, ...}
                // The cells are read by their position, so a part that isn't a braced row must be
                // passed over first.
                if (!file.is(row.from, "{")) continue;
                // Takes only the first token of a cell, so the cells read here must be plain whole
                // numbers.
                const auto number = [&](int cell) { return Helper::wholeOf(file[file.listIn(row.from)[cell].from].text); };
                // Tabs count from 1, and `coins` needs an item for each tab in use. In Tower.cpp
                // the row {7, 2, 300, 5, 40} sells 5 of item 300 for 40 of 10112, the second coin.
                ways.add({place, file.place(row.from), {{"item", thingsOf(coins)[number(1) - 1].id, number(4)}}, {{"item", number(2), number(3)}}});
            }
        // Goes through the whole file, wherever such a text stands. The goods count as free, and
        // their amounts are left out.
        for (int at = 0; at < file.count(); ++at)
            if (file[at].kind == Source::Kind::Text && std::regex_match(file[at].text, goods))
                for (const ItemInfo& item : Helper::AnalyzeReward(file[at].text)) ways.add({place, file.place(at), {}, {{"item", item.itemId}}});
    }
}

// ---- The code ----------------------------------------------------------------------------------------------------------

// What the rules of a source file give, take or ask for by ids of their own. Kept by hand: whoever writes such a rule adds it here.
const struct { const char *origin, *place, *gives, *needs = ""; } kByCode[] = {
    {"a new player", "初始拥有", "hero 1"},
    {"Accrual.cpp", "随时间恢复", "3 5 18 61"},
    {"Cultivation.cpp", "", "break 1-81", "5"},
    {"StageRules.cpp", "关卡宝箱", "pet 1 2", "stage 4"},
    {"winUI.cpp", "逢十关首领", "55101-55107", "stage 10"},
    {"fuWenCtrl.cpp", "历练", "601201 602101 602102 62101 63101 601304 fufa_randreward 62 631 632 6011 6021-6023", "stage 80"},
    {"Adverts.cpp", "", "", "7"},
    {"Draws.cpp", "探索", "1"},
    {"Draws.cpp", "", "", "7700 7701"},
    {"WeaponRules.cpp", "", "", "2"},
    {"InnerView.cpp", "", "", "955-957"},
    {"Alchemy.cpp", "", "", "100104"},
    {"SwordRules.cpp", "", "", "76001 76002 760001"},
    {"TalismanRules.cpp", "", "", "64001 64002"},
    {"FrostArts.cpp, HeroSwords.cpp", "", "", "916 917"},
    {"sect/Guide.cpp", "入宗指引", "494011 494111 494021 494121 494031 494131 494041 494141 494051 494151 494061 494161"},
    {"SectRules.cpp", "捐献", "16 17", "1"},
    {"SectRules.cpp", "俸禄", "1 3", "16"},
    {"SectRules.cpp", "", "", "32001"},
    {"Gifts.cpp", "", "", "922 55601-55603"},
    {"disciples/Life.cpp", "", "", "958 33001"},
    {"EventScreen.cpp", "", "", "51301-51304"},
    {"Endless.cpp", "无尽塔", "1 6"},
    {"HubFeatures.cpp", "长路", "1"},
    {"CopyMapRules.cpp", "九界秘境", "6"},
    {"TowerRules.cpp", "", "", "55303"},
    {"modes/rooms", "地宫石像", "100101-100104"},
    {"modes/rooms", "", "", "100101-100103 91001-91007 91010-91016"},
    {"story/world/Journey.cpp", "剧情", "hero 8", "8889081"},
    {"cave.txt", "洞府", "110001 111001 1002 1012 230001 240101 210001"},
    {"cave/works", "", "", "100000 111038-111041"},
    {"jihuiFunc.cpp", "招募", "959", "10-12"},
    {"server/Events.cpp", "新岁活动", "90101"},
    {"server/Tower.cpp", "无尽塔", "10111"},
    {"server/Tower.cpp", "塔中机缘", "10112", "10111"},
    {"server/Guild.cpp", "仙盟签到", "10113"},
    {"server/Guild.cpp", "仙盟捐赠", "8 10114", "1"},
    {"server/GuildQuests.cpp", "仙盟事务", "10113"},
    {"server/GuildHunt.cpp", "仙盟围猎", "10111-10114"},
};

// What can be gathered in the rooms: a point that stands in none brings nothing.
void addGathering(Ways& ways) {
    // A definition starts its line and ends with the id; a placed one is indented and refers to it
    // by name. "gatherA x zldgCaiJiDian id=12" notes 12 for gatherA, and "  spot like=gatherA at
    // 3" then gives row 12 of zldg_reward. The definition must come first in the file, else
    // points.at() throws.
    static const std::regex kPoint("(gather\\w+) .*zldgCaiJiDian id=(\\d+)"), kPlaced(" +\\w+ like=(gather\\w+) .*");
    std::map<std::string, int> points;
    std::ifstream rooms(projectFile("assets/templates/fightmap/rooms.txt"));
    std::smatch found;
    for (std::string line; std::getline(rooms, line);)
        if (std::regex_match(line, found, kPoint)) points[found[1]] = Helper::wholeOf(found[2].str());
        else if (std::regex_match(line, found, kPlaced)) ways.add({"", "fightmap/rooms.txt", {}, {{"zldg_reward", points.at(found[1])}}});
}

void addCode(Ways& ways) {
    constexpr int kOfBoss = 2, kOfDisciple = 3;        // finds in the rooms
    // Empty needs make a way that is free, as with the four items of Accrual.cpp.
    for (const auto& [origin, place, gives, needs] : kByCode) ways.add({place, origin, thingsOf(needs), thingsOf(gives)});
    // This gives only the row. The entry of kRows for zldg_reward needs that row and leads on to
    // its items, so a row of another type counts only if some other way gives it.
    for (const auto& [id, row] : SD::zldg_reward_dic)
        if (row.type == kOfBoss || row.type == kOfDisciple) ways.add({"", "RoomRun.cpp", {}, {{"zldg_reward", id}}});
    addGathering(ways);
    for (const int id : commonEquipment()) ways.add({"历练", "EquipmentPool.cpp", {}, {{"zhuangbei", id}}});
    // Any equipment can come from here for item 10111, so common equipment has at least two ways.
    for (const int id : SD::zhuangbei_Dic.keys()) ways.add({"塔中机缘", "server/Tower.cpp", thingsOf("10111"), {{"zhuangbei", id}}});
}

}  // namespace

// The list is built anew at each call, with server sources and rooms read from their files again,
// so a caller that needs it twice should keep it.
List<Way> allWays() {
    Ways ways;
    for (const auto add : {addRows, addShops, addHeroes, addCave, addBoards, addServer, addCode}) add(ways);
    return ways;
}

// Gives "table column" for each column that the table forms say names items but that neither kRows
// nor kOtherColumns mentions. A new column thus shows up until someone decides what it does.
List<std::string> columnsWithoutWay() {
    // A column named only in `when` is not told by that: it must also be among what is given or
    // needed, or in kOtherColumns.
    std::set<std::string> told = kOtherColumns;
    for (const Rows& rows : kRows)
        for (const std::string& table : wordsOf(rows.tables))
            for (const char* columns : {rows.gives, rows.needs})
                for (const std::string& column : wordsOf(columns)) told.insert(table + " " + column);

    Words untold;
    // "item" must be a whole word within the first word after the column's name: "cost! list:item"
    // yields cost, while "cost items" and "cost int item" yield nothing.
    const std::regex namesItems(R"((\w+)!? \S*\bitem\b.*)");
    for (const TableForms& forms : tableForms())
        for (const std::string& form : text::split(text::replaced(forms.columns, "; ", ";"), ';'))
            if (std::smatch column; std::regex_match(form, column, namesItems))
                for (const std::string& table : wordsOf(forms.tables))
                    if (!told.contains(table + " " + column.str(1))) untold.add(table + " " + column.str(1));
    // Empty when all such columns are accounted for.
    return untold;
}
