/*
 * Feeds literal replies to the functions that turn a server's text into values, with no server
 * running. The reply:: helpers handle single forms such as goods, dates and JSON records, while
 * the read functions take the whole reply of one call and partly rest on them. A text that doesn't
 * fit comes back as an empty optional or a default-made value, so a caller can tell "nothing
 * usable" from a real answer. Lists of events and guild log entries are more lenient: a bad entry
 * is dropped and the others stay. Goods are checked against SD::Item_Dic, so the fixture has to
 * fill that table before a test reads rewards.
 */
#include "config/Items.h"
#include "online/web/Account.h"
#include "online/web/Events.h"
#include "online/web/Mail.h"
#include "online/web/Ranks.h"
#include "online/web/Tower.h"
#include <gtest/gtest.h>

struct RepliesTest : testing::Test {
    RepliesTest() {
        // Goods are accepted by item id, so "3:1" passes and "999:1" is refused because of these
        // three entries.
        for (const int id : {1, 2, 3}) SD::Item_Dic[id] = {.id = id};
    }
    using enum Answer::Kind;
};

TEST_F(RepliesTest, GoodsAreGrantedWholeOrNotAtAll) {
    // Accepted goods come back as the very text that was given, not in a parsed form.
    for (const char* good : {"1:100,2:5", "3:1"}) EXPECT_EQ(reply::rewards(good), good);
    // Besides broken syntax this covers counts of zero and below, an id that isn't in the table,
    // and 99999999999, which is more than an int holds. One bad entry refuses the whole list:
    // "1:100,2" doesn't yield the 100.
    for (const char* bad : {"", "1", "1:", "1:100,", "1:100,2", "1:-5", "1:0", "999:1", "1:99999999999", "1:2:3", "1:5|", "x:y", "<html>"})
        EXPECT_FALSE(reply::rewards(bad)) << bad;
    SD::Item_Dic[77001] = {.id = 77001, .type = 77};   // chests are opened one by one
    // The limit on the count depends on the type: two thousand million of plain item 1 pass, while
    // the same number of type 77 is refused and 20 are fine.
    EXPECT_TRUE(reply::rewards("77001:20,1:2000000000"));
    EXPECT_FALSE(reply::rewards("77001:2000000000"));
}

TEST_F(RepliesTest, MarkedAnswersSayWhatHappened) {
    struct Case { Answer (*read)(std::string_view); const char* reply; Answer answer; };
    // Three outcomes are told apart: Goods with the rewards, Refused with a text for the player,
    // and a default Answer for a reply that can't be understood. Marks are compared whole, so
    // "unsuccessful|1:5" isn't taken for "success", though spaces and line breaks around a mark
    // are ignored. A claimed mail may carry a further part behind the second bar, which is left
    // out.
    for (const Case& c : std::initializer_list<Case>{
             {readDuiHuanMa, "unsuccessful|1:5", {}},
             {readDuiHuanMa, "success|1:10,2:3", {Goods, "1:10,2:3"}},
             {readDuiHuanMa, "success|1:10,2", {}},
             {readDuiHuanMa, "success", {}},
             {readDuiHuanMa, " no_duihuanma_data\n", {Refused, "兑换码不存在或者已经过期"}},
             {readDuiHuanMa, "have_got_duihuanma_data", {Refused, "兑换码已经领取过"}},
             {readDuiHuanMa, "", {}},
             {readMailClaim, "suc|1:100,2:5|more", {Goods, "1:100,2:5"}},
             {readMailClaim, "suc|1:100,2", {}},
             {readMailClaim, "失败:邮件资源不能重复领取", {Refused, "邮件资源不能重复领取"}},
             {readMailClaim, "no|x", {}},
             {readMailLottery, "suc|3:1", {Goods, "3:1"}},
             {readMailLottery, "no|下次一定", {Refused, "下次一定"}},
             {readMailLottery, "<html>", {}},
             {readPassCardRewards, "no rewards", {Refused, "暂无奖励可以领取"}},
             {readPassCardRewards, "1:5", {Goods, "1:5"}},
             {readPassCardRewards, "{}", {}}}) {
        EXPECT_EQ(c.read(c.reply), c.answer) << c.reply;
    }
}

TEST_F(RepliesTest, PlainTextsAreReadWholeOrNotAtAll) {
    // White space around the number is dropped, but "7x" is refused, not read as 7.
    EXPECT_EQ(readYesterdayPlace(" 7\n"), 7);
    for (const char* none : {"no_data", "", "7x", "99999999999"}) EXPECT_FALSE(readYesterdayPlace(none)) << none;
    EXPECT_EQ(readYesterdayPlaces("7_120"), std::pair(7, 120));
    for (const char* none : {"no_data", "", "7", "7_", "7_1_2"}) EXPECT_FALSE(readYesterdayPlaces(none)) << none;
    EXPECT_EQ(readPoints("60|4"), std::pair(60, 4));
    EXPECT_FALSE(readPoints("60"));

    using State = CloudInfo::State;
    // The text is the time of the save, a dash and the level, here 1767600000 and 31.
    EXPECT_EQ(readCloudVersion("1767600000-31"), (CloudInfo{State::There, 1767600000, 31}));
    EXPECT_EQ(readCloudVersion("no_info_data"), (CloudInfo{State::None}));
    // A failed or garbled reply gives the default state, not None: None is kept for the server's
    // own word that there is no save, and mixing them up would make a lost reply look like an
    // empty account.
    for (const char* lost : {"error", "", "1767600000", "1-2-3", "-5-3"}) EXPECT_EQ(readCloudVersion(lost), CloudInfo{}) << lost;

    using Result = Purchase::Result;
    EXPECT_EQ(readPurchase("ok"), (Purchase{Result::Bought}));
    // A date may follow the mark and is then part of the result; a bare "ok" leaves it unset.
    EXPECT_EQ(readPurchase("ok|2026-02-03 04:05:06"), (Purchase{Result::Bought, DateTime::of(2026, 2, 3, 4, 5, 6)}));
    EXPECT_EQ(readPurchase("jifenNoEngount"), (Purchase{Result::TooFewPoints}));
    for (const char* nothing : {"okay", "buyLimit!", "", "broken"}) EXPECT_EQ(readPurchase(nothing), Purchase{}) << nothing;
}

TEST_F(RepliesTest, DatesComeInSeveralForms) {
    // Seconds that aren't in the text count as 0, so all four forms below give the same moment.
    const DateTime morning = DateTime::of(2026, 1, 5, 8, 30);
    for (const char* text : {"2026-01-05 08:30:00", "2026/1/5 8:30:00", "2026-01-05T08:30:00", " 2026/1/5 8:30 "})
        EXPECT_EQ(reply::date(text), morning) << text;
    EXPECT_EQ(reply::date("2026-01-05"), DateTime::of(2026, 1, 5));
    // Each part is checked against the calendar: month 13, 30 February and hour 24 are refused,
    // and so are an hour without minutes and a letter after the seconds.
    for (const char* text : {"", "soon", "2026", "2026-13-01", "2026-02-30 08:00:00", "2026-01-05 24:00:00", "2026-01-05 08:30:00x",
                             "2026-01-05 08", "-1-01-05"})
        EXPECT_FALSE(reply::date(text)) << text;
}

TEST_F(RepliesTest, RecordsTakeNamesAndKindsExactly) {
    // A null and the unknown member "new" don't spoil the record. Names are matched by case, so
    // "Role" doesn't fill role, which keeps its 0.
    const auto guild = reply::record<GuildInfoResponse>(R"({"status":"success","xianmengID":4,"xianmengName":null,"Role":1,"new":{}})");
    ASSERT_TRUE(guild);
    EXPECT_TRUE(guild->success());
    EXPECT_EQ(GuildData(*guild).GuildID, 4);
    EXPECT_EQ(guild->role, 0) << "another name";
    EXPECT_EQ(guild->message, "");
    for (const char* bad : {R"({"status":"success","xianmengID":"4"})", R"({"status":1})", R"({"status":"success","xianmengID":4)", "[]", "", "<html>"})
        EXPECT_FALSE(reply::record<GuildInfoResponse>(bad)) << bad;
    // A hundred thousand open brackets must end in a refusal; a parser that went one call deeper
    // for each would run out of stack.
    EXPECT_FALSE(reply::record<GuildShopInfoResponse>(std::string(100'000, '[')));
    // PHP writes an empty array as [] even where a filled one would be an object, so [] has to be
    // read as a currency table without entries.
    const auto empty = reply::record<GuildShopInfoResponse>(R"({"status":"success","currency":[]})");
    ASSERT_TRUE(empty);
    EXPECT_EQ(balance(empty->currency, 1), 0);
    EXPECT_EQ(reply::record<List<rankData>>(R"([{"rownum":1,"name":"云"}])")->front().name, "云");
    EXPECT_FALSE(reply::record<List<rankData>>(R"([{"rownum":"1","name":"云"}])"));
}

TEST_F(RepliesTest, ValuesReadByKeyMayComeAsTextsButMustBeThere) {
    // Unlike in a record, a number may come in quotes here: "3" becomes 3. A missing key still
    // refuses the whole reply, as {"level":3} below shows.
    const auto pass = readPassCard(R"([{"level":"3","leftExp":40,"todayExp":0,"buyType":"1","gotRewards":"2,1","x":0}])");
    ASSERT_TRUE(pass);
    EXPECT_EQ(pass->level, 3);
    EXPECT_EQ(pass->gotRewards, "2,1");
    for (const char* bad : {"[]", "null", R"([{"level":3}])", R"([{"level":"x","leftExp":0,"todayExp":0,"buyType":0,"gotRewards":""}])", "{"})
        EXPECT_FALSE(readPassCard(bad)) << bad;

    const auto claim = reply::byKey<ZlsClaim>(R"({"status":"success","message":"好","toLevel":"5","reward":"1:2"})");
    ASSERT_TRUE(claim);
    EXPECT_EQ(claim->toLevel, 5);
    EXPECT_FALSE(reply::byKey<ZlsClaim>(R"({"status":"success","message":"好"})")) << "a success that brings nothing";
    // A refusal needs no toLevel or reward; its message is enough.
    EXPECT_EQ(reply::byKey<ZlsClaim>(R"({"status":"error","message":"无"})")->message, "无");
    EXPECT_TRUE(reply::byKey<ZlsRecord>(R"({"status":"success","message":"","currentWaves":1,"highestWaves":2,"isHighest":true})")->isHighest);
    EXPECT_EQ(reply::mapped<GameRanking>(R"({"status":"success","rankings":[{"rank":1,"NAME":"云"}],"myRank":51})")->Rankings[0].Name, "云");

    // Four entries come in and two are kept, so an entry that can't be used costs itself and not
    // the list.
    EXPECT_EQ(readOpenEvents(R"([{"id":3,"leftDays":"12"},{"id":"5","leftDays":1},{"id":"x"},{"id":7,"leftDays":1}])").count(), 2);
    EXPECT_EQ(readOpenEvents("nothing").count(), 0);
    const auto trial = readShiJian(R"([{"myRank":"4","posScore1":10,"posScore2":0,"posScore3":0,"posLevel1":2,"posLevel2":1,"posLevel3":1,"FirstAwards":"11,22"}])");
    ASSERT_TRUE(trial);
    // The two numbers are looked up as one: (2, 2) matches 22 in "11,22", while (1, 2) finds no
    // match.
    EXPECT_TRUE(trial->firstAwardTaken(2, 2));
    EXPECT_FALSE(trial->firstAwardTaken(1, 2));
    EXPECT_FALSE(readShiJian("noData"));
}

TEST_F(RepliesTest, MailListsComeWithTheirEscapesResolvedOnce) {
    struct Case { const char *reply, *body; };
    for (const Case& c : {Case{R"([{"ID":7,"emailbody":"plain"}])", "plain"},
                          Case{R"([{"id":"7","emailBody":"\u4e91\x41\101\-b"}])", "云AA-b"},
                          Case{R"([{"id":"7","emailBody":"\\u4e91 \\\"x\\\" \\n"}])", "云 \"x\" \n"},  // escaped twice
                          Case{R"([{"id":"7","emailBody":"one\ntwo \uD83D\uDE00"}])", "one\ntwo 😀"},
                          Case{R"([{"id":"7","emailBody":"says \"no\""}])", "says \"no\""}}) {
        const auto mails = readMails(c.reply);
        ASSERT_TRUE(mails) << c.reply;
        EXPECT_EQ(mails->front().id, "7");
        EXPECT_EQ(mails->front().emailBody, c.body);
    }
    for (const char* bad : {R"([{"id":"7","emailBody":"\q"}])", R"([{"id":)", "\\", "\\u12", "\\x", "no mails", R"({"id":"7"})"})
        EXPECT_FALSE(readMails(bad)) << bad;
}

TEST_F(RepliesTest, TheGuildLogIsMergedByDay) {
    // Four entries make two days, the latest day first. Within 5 January the entry of 08:00 comes
    // before that of 09:00 though it was given later, and the one with the broken date is gone.
    const auto days = mergedByDay({{.UploadTime = "2026-01-05 09:00:00"}, {.UploadTime = "2026-01-06 07:00:00"},
                                   {.UploadTime = "broken"}, {.UploadTime = "2026-01-05 08:00:00"}});
    ASSERT_EQ(days.count(), 2);
    EXPECT_EQ(days[0].DateTime, DateTime::of(2026, 1, 6));
    EXPECT_EQ(days[1].datas[0].UploadTime, "2026-01-05 08:00:00");
    EXPECT_EQ(days[1].count(), 2);
}
