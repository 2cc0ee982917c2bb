/*
 * Plays guild members against a server process over HTTP and checks what they may do, earn, buy
 * and keep. A helper turns a player's deed into a form, post() adds who he is and which guild he
 * names, and send() waits for the reply, which ok(), status() or ask() then reads. Tests move the
 * server's clock with server.pass() and kill the process to see what has been saved. The steps of
 * a test build on one another, and deeds joined with && or || are sent from left to right until
 * one settles the result.
 */
#include "WebTest.h"
#include "online/web/GuildHunt.h"
#include "online/web/Mail.h"
#include "online/web/Ranks.h"
#include "support/ServerProcess.h"
#include <csignal>

// Guild 1 is founded by "lord".
struct GuildServerTest : WebTest {
    // The callback holds body by reference, so settle() has to see the request through before the
    // function returns. If the callback doesn't run, body stays empty.
    std::string send(const std::string& path, WebForm form) {
        std::string body;
        Http::send(screen, {.url = C::WEB_URL_ROOT + path, .form = std::move(form)}, [&](const HttpReply& got) { body = got.body; });
        settle();
        return body;
    }
    // The guild is named by the caller: whoever asks names guild 1, member or not, which is how
    // outsiders come to be refused in the tests. Only "rival" can name another one, through
    // rivalsGuild.
    std::string post(const std::string& script, const std::string& type, const std::string& who, WebForm form = {}) {
        form.push_back({"type", type});
        form.push_back({"openid", who});
        form.push_back({"xianmengID", who == "rival" ? rivalsGuild : "1"});
        return send("/XianMeng/Api/api_xianmeng_" + script + ".php", std::move(form));
    }
    static bool ok(const std::string& body) { return reply::record<BaseResponse>(body).value().success(); }
    // With joinMethod "0" players get in at once, with "1" they wait to be admitted. The form sets
    // levelRequire to 10 and carries no userName, so the founder is nameless.
    bool found(const std::string& who, const std::string& name, const std::string& joinMethod = "0") {
        return ok(post("main", "create", who, {{"name", name}, {"flagID", "3"}, {"introduction", ""}, {"levelRequire", "10"},
                                               {"joinMethod", joinMethod}, {"level", "25"}}));
    }
    // The default level lies just above the levelRequire that found() sets: 11 gets in where 10 is
    // refused. The tag in the name lets a test look for it in what the server sends back.
    bool join(const std::string& who, const std::string& level = "11") {
        return ok(post("member", "join", who, {{"userName", "<b>云"}, {"level", level}}));
    }
    // The target goes out as its rankMark, since that is how lists show members. Handing over the
    // guild belongs to the main script, the other deeds to the member script.
    bool act(const std::string& who, const std::string& type, const std::string& target) {
        return ok(post(type == "transfer_leader" ? "main" : "member", type, who, {{"targetOpenID", rankMark(target)}}));
    }
    GuildInfoResponse status(const std::string& who) {
        return reply::record<GuildInfoResponse>(post("member", "check_user_status", who)).value();
    }

    // Data is wrapped in an optional so that a reply without it stops the test at the last value()
    // instead of passing for an empty answer.
    template <class Data>
    Data ask(const std::string& script, const std::string& type, const std::string& who, WebForm form = {}) {
        return reply::record<GuildDataResponse<std::optional<Data>>>(post(script, type, who, std::move(form))).value().data.value();
    }
    // A member's kill counts once a day and four kills finish the mission, so claim() needs four
    // members on one day, or two members on two days, before it can succeed.
    bool kill(const std::string& who) { return ok(post("mission", "complete_mission", who, {{"missionID", "1"}, {"isSuccess", "true"}})); }
    bool claim(const std::string& who) { return ok(post("mission", "get_mission_reward", who, {{"missionID", "1"}})); }
    GuildAllQuestData questBoard(const std::string& who) { return ask<GuildAllQuestData>("mission", "get_mission_info", who); }
    bool hunted(const char* who, const char* damage, const char* fate = "1") {
        return ok(post("arena", "challenge_fate", who, {{"fateID", fate}, {"damage", damage}}));
    }
    GuildActiveNetData hunt(const std::string& who) { return ask<GuildActiveNetData>("arena", "get_main_info", who); }
    // Steps by a quarter of an hour at most 100 times, which makes 25 hours and so covers a whole
    // day. No time passes if the status is already right. In the tests, 1 refuses fights, 2 takes
    // them, 3 still takes late ones but pays nothing yet, and 4 has the rewards waiting.
    void passUntilHuntIs(int status) {
        for (int i = 0; i < 100 && hunt("lord").status != status; ++i) server.pass(15 * 60);
        ASSERT_EQ(hunt("lord").status, status);
    }
    // Mails whose ids are shorter than four characters are dropped, so that counts and positions
    // in the tests refer to the player's own letters.
    List<MailData> letters(const std::string& who) {
        List<MailData> own = readMails(send("/wemtal/get_mail.php", {{"playerId", who}})).value();
        std::erase_if(own, [](const MailData& mail) { return mail.id.size() < 4; });
        return own;
    }

    // Has to become "2" once he has founded the second guild and is to act for it. Left at "1", it
    // makes him knock at the lord's guild from outside.
    std::string rivalsGuild = "1";     // the guild that "rival" names in his calls
    // Declared before the server, which is built from its path, and therefore destroyed after it.
    TempFolder files;
    ServerProcess server{files.path};
};

TEST_F(GuildServerTest, PostsDecideWhoMayDoWhat) {
    ASSERT_TRUE(found("lord", "青云盟", "1"));
    ASSERT_TRUE(found("rival", "赤霞盟"));
    ASSERT_TRUE(join("ann") && join("bob"));
    // The guild was founded with joinMethod "1", so both joins succeeded merely as applications.
    EXPECT_EQ(status("lord").pendingCount, 2);
    const auto admit = [&](const char* who, const char* whom) {
        return ok(post("member", "process_application", who, {{"applicantID", rankMark(whom)}, {"action", "agree"}}));
    };
    const auto hasApplied = [&](const char* who) {
        return reply::record<GuildInfosResponse>(post("main", "search", who, {{"keyword", "青云"}})).value().data.at(0).hasApplied;
    };
    EXPECT_TRUE(hasApplied("ann") && !hasApplied("rival"));
    // rival leads a guild of his own but names guild 1 here, and a post elsewhere gives him no say
    // in it.
    EXPECT_FALSE(admit("rival", "ann"));
    EXPECT_TRUE(admit("lord", "ann"));
    EXPECT_FALSE(admit("ann", "bob"));
    EXPECT_TRUE(act("lord", "appoint_elder", "ann") && admit("ann", "bob"));
    EXPECT_TRUE(act("lord", "appoint_elder", "bob") && !act("ann", "kick", "bob") && act("lord", "demote_elder", "bob")) << "her equal";
    EXPECT_FALSE(act("ann", "kick", "lord") || act("bob", "kick", "ann") || ok(post("main", "dissolve", "ann")));
    EXPECT_TRUE(act("ann", "kick", "bob") && act("lord", "demote_elder", "ann"));
    // The leader can't just walk out: he hands over first. ann was demoted a moment ago, so the
    // lead can also pass to an ordinary member.
    EXPECT_FALSE(ok(post("member", "exit", "lord")));
    EXPECT_TRUE(act("lord", "transfer_leader", "ann"));
    // SIGKILL can't be caught, so the server gets no chance to save on its way out. What is
    // checked next must have been saved when it happened.
    server.restart(SIGKILL);
    EXPECT_EQ(status("ann").role, 1);
    EXPECT_EQ(status("lord").role, 3);
    EXPECT_EQ(status("bob").xianmengID, 0);
    // Members must appear by their rankMark and not by their raw id, and the tag that join() put
    // into the names must not come back.
    for (const std::string& list : {post("member", "get_list", "bob"), post("log", "get_logs", "ann")}) {
        EXPECT_NE(list.find(rankMark("lord")), list.npos);
        EXPECT_EQ(list.find("lord"), list.npos);
        EXPECT_EQ(list.find("<b>"), list.npos);
    }
    // bob has been kicked, and lord fell to role 3 with the transfer, so neither has the right any
    // more.
    EXPECT_FALSE(ok(post("log", "get_logs", "bob")) || ok(post("member", "pending_list", "lord")));
    EXPECT_TRUE(ok(post("main", "dissolve", "ann")));
    EXPECT_EQ(status("lord").xianmengID, 0);
}

TEST_F(GuildServerTest, EntryHasItsConditions) {
    // After the empty name come one of six characters, a tag, a lone ideographic space and a line
    // break. Five characters pass below, so five is the limit.
    for (const char* name : {"", "一二三四五六", "<b>", "\u3000", "甲\n乙"}) EXPECT_FALSE(found("lord", name)) << name;
    ASSERT_TRUE(found("lord", "一二三四五"));
    EXPECT_FALSE(found("rival", "一二三四五"));
    EXPECT_EQ(reply::record<GuildInfosResponse>(post("main", "search", "a", {{"keyword", "二三"}})).value().data.count(), 1);
    EXPECT_FALSE(join("a", "10"));
    // The lord and these four make five members, which fills the guild.
    for (const char* who : {"a", "b", "c", "d"}) EXPECT_TRUE(join(who));
    EXPECT_FALSE(join("e")) << "full";
    EXPECT_TRUE(ok(post("member", "exit", "a")));
    // The place that a left is still free, as e was turned away. So the refusal after 23 hours
    // comes from the wait that follows an exit, and this ends at 24.
    server.pass(23 * 3600);
    EXPECT_FALSE(join("a"));
    server.pass(3600);
    EXPECT_TRUE(join("a"));
}

TEST_F(GuildServerTest, NamesFitOneLineAndTheNamelessDiffer) {
    ASSERT_TRUE(found("lord", "青云盟") && join("ann") && join("bob"));
    // Fifteen characters and a line break go in; the break is dropped and the first twelve
    // characters stay.
    post("member", "heartbeat", "ann", {{"userName", "一\n二三四五六七八九十一二三四五"}});
    // An ideographic space, a plain one and a zero-width one show nothing, so bob must count as
    // nameless. lord sent no name either, which is why the two can be compared below.
    post("member", "heartbeat", "bob", {{"userName", "\u3000 \u200B"}});
    const auto members = reply::record<GuildMemberInfoResponse>(post("member", "get_list", "lord")).value().data;
    EXPECT_EQ(members[1].userName, "一二三四五六七八九十一二");
    EXPECT_TRUE(members[2].userName.starts_with("道友"));
    EXPECT_NE(members[2].userName, members[0].userName);
}

TEST_F(GuildServerTest, RefusedSettingsChangeNothing) {
    ASSERT_TRUE(found("lord", "青云盟") && join("ann"));
    const auto set = [&](const char* who, const char* introduction) {
        return ok(post("main", "update_settings", who, {{"announcement", "今夜论道"}, {"introduction", introduction},
                                                        {"joinMethod", "1"}, {"levelRequire", "3"}, {"flagID", "12"}}));
    };
    // The announcement is the same valid one in both calls, so storing it before the whole form
    // has been checked would show in the next line.
    EXPECT_FALSE(set("ann", "") || set("lord", "<b>"));
    EXPECT_EQ(status("ann").xianmengAnnouncement, "");
    EXPECT_TRUE(set("lord", "同修"));
    EXPECT_EQ(status("ann").xianmengAnnouncement, "今夜论道");
    EXPECT_EQ(status("ann").xianmenglevelRequire, 3);
}

TEST_F(GuildServerTest, QuestionsSaveNothing) {
    ASSERT_TRUE(found("lord", "青云盟"));
    std::filesystem::create_directory(files.path + "server.json.new");  // so that nothing can be saved
    // The first element is written as a std::pair to fix the element type, which the bare braces
    // after it can't do.
    for (const auto& [script, question] : {std::pair{"arena", "get_main_info"}, {"arena", "get_fate_list_New"}, {"mission", "get_mission_info"},
                                           {"member", "pending_list"}, {"shop", "get_shop_items"}, {"log", "get_logs"}, {"dailyreward", "isDonate"}})
        EXPECT_NE(post(script, question, "lord").find("success"), std::string::npos) << question;
}

TEST_F(GuildServerTest, TheShopKeepsCoinsAndLimits) {
    ASSERT_TRUE(found("lord", "青云盟"));
    const auto buy = [&](const char* offer, const char* count = "1") {
        return ok(post("shop", "buy_item", "lord", {{"shopID", offer}, {"quantity", count}}));
    };
    const auto signIn = [&] { return ok(post("dailyreward", "claim", "lord")); };
    EXPECT_FALSE(buy("2")) << "no coins";
    EXPECT_TRUE(signIn());
    EXPECT_FALSE(signIn());
    server.pass(24 * 3600);
    // Two sign-ins pay for two of offer 2, as the purchase a day later shows. The refusal in
    // between is thus due to the daily limit and not to a lack of coins.
    EXPECT_TRUE(signIn() && buy("2"));
    EXPECT_FALSE(buy("2")) << "once a day";
    server.pass(24 * 3600);
    EXPECT_TRUE(buy("2"));
    EXPECT_FALSE(buy("15", "100")) << "too dear";       // he may have any number of these
    EXPECT_TRUE(buy("15"));
    EXPECT_FALSE(ok(post("shop", "get_shop_items", "stranger")));
}

TEST_F(GuildServerTest, WhoServesItEachDayRaisesItsLevel) {
    ASSERT_TRUE(found("lord", "青云盟"));
    const auto serve = [&](const char* how) { return ok(post("dailyreward", how, "lord")); };
    int most = 0;                                      // experience on the last day of the first level
    for (int day = 0; day < 100 && status("lord").xianmengLevel == 1; ++day) {
        // Read before the day's service, so after the loop it holds what he had before the day
        // that raised the level. Without a deduction for the level, the final experience couldn't
        // be lower.
        most = status("lord").xianmengExperience;
        EXPECT_TRUE(serve("claim") && serve("donation"));
        EXPECT_FALSE(serve("claim") || serve("donation")) << "once a day";
        server.pass(24 * 3600);
    }
    EXPECT_EQ(status("lord").xianmengLevel, 2);
    EXPECT_LT(status("lord").xianmengExperience, most) << "the level has taken it";
}

TEST_F(GuildServerTest, APurchaseThatMidnightOvertookLeavesTheNewDaysLimit) {
    constexpr int64_t kStart = 1767225600, kADay = 24 * 3600;  // 2026-01-01 08:00 in China
    ASSERT_TRUE(found("lord", "青云盟"));
    int deals = 0;
    const auto buy = [&](int day) {
        // A deal number is the time of the deal in seconds, a dash and a counter. The counter
        // makes each number new, so a refusal below comes from the limit and not from a repeated
        // number.
        const std::string number = std::to_string(kStart + day * kADay) + "-" + std::to_string(++deals);
        return ok(post("shop", "buy_item", "lord", {{"shopID", "2"}, {"quantity", "1"}, {"dealNumber", number}}));
    };
    for (int day = 0; day < 5; ++day) {
        EXPECT_TRUE(ok(post("dailyreward", "claim", "lord")));
        server.pass(kADay);
    }
    // Five days have passed, so today is day 5 and this purchase is dated yesterday. It uses up
    // day 4 and must leave day 5 whole.
    EXPECT_TRUE(buy(4));
    EXPECT_FALSE(buy(4));
    EXPECT_TRUE(buy(5));
    EXPECT_FALSE(buy(5) || buy(4)) << "the new day has had its own";
}

TEST_F(GuildServerTest, NothingWaitsForADateThatOnlyAWrongClockHasSeen) {
    constexpr double kYear = 366 * 24 * 3600.0;
    const auto map = [&](const char* type) { return ok(send("/ZLS/Api/api_zls.php", {{"type", type}, {"openid", "lord"}, {"points", "100000"}})); };
    const auto pays = [&] { return send("/copy/costJitui.php", {{"openid", "lord"}}) == "success"; };
    // The first turn of the loop runs a year ahead. The second finds its limits, claims and waits
    // dated in the future, and they must not hold him up.
    server.pass(kYear);
    ASSERT_TRUE(found("lord", "青云盟") && join("ann") && join("bob"));
    for (const char* clock : {"ahead", "right"}) {     // each time he uses up all there is
        SCOPED_TRACE(clock);
        // cid left in the first turn, and his day of waiting would bar him here if that future
        // date counted. He is also needed for the fourth kill, without which lord has nothing to
        // claim.
        EXPECT_TRUE(join("cid") && kill("lord") && kill("ann") && kill("bob") && kill("cid") && claim("lord"));
        EXPECT_TRUE(ok(post("member", "exit", "cid")) && ok(post("dailyreward", "claim", "lord")));
        EXPECT_TRUE(ok(post("shop", "buy_item", "lord", {{"shopID", "2"}, {"quantity", "1"}})));
        EXPECT_TRUE(map("add_points") && map("claim_reward") && pays() && pays() && !pays());
        server.pass(-kYear);
    }
}

TEST_F(GuildServerTest, AClockThatRanAheadForDaysTakesNothing) {
    constexpr int64_t kStart = 1767225600, kADay = 24 * 3600;  // 2026-01-01 08:00 in China
    const auto buy = [&] { return ok(post("shop", "buy_item", "lord", {{"shopID", "2"}, {"quantity", "1"}})); };
    const auto signIn = [&](WebForm form = {}) { return ok(post("dailyreward", "claim", "lord", std::move(form))); };
    ASSERT_TRUE(found("lord", "青云盟") && join("ann") && join("bob") && join("cid"));
    // Signs in on days 0 to 4 and leaves the clock on day 5. That day is skipped at first: day 6
    // is used up, then the clock goes back.
    for (int day = 0; day < 5; ++day, server.pass(kADay)) EXPECT_TRUE(signIn());
    server.pass(kADay);
    EXPECT_TRUE(buy() && signIn());
    server.pass(-kADay);
    // The number lies one second before the server's present time, still on day 5. That day has
    // seen neither purchase nor sign-in, so both must pass although day 6 is used up.
    EXPECT_TRUE(buy() && signIn({{"dealNumber", std::to_string(kStart + 5 * kADay - 1) + "-1"}})) << "the call took a second";
    server.pass(10 * kADay);
    EXPECT_TRUE(kill("lord") && kill("ann") && kill("bob") && kill("cid") && claim("lord"));
    passUntilHuntIs(2);
    EXPECT_TRUE(hunted("lord", "100"));
    // The quest was finished and the fight fought while the clock was ahead. Both must stay earned
    // when it goes back.
    server.pass(-10 * kADay);
    EXPECT_TRUE(claim("ann")) << "she hasn't had it yet";
    EXPECT_TRUE(kill("ann")) << "and it is posted anew";
    const GuildActiveNetData waiting = hunt("lord");
    EXPECT_TRUE(waiting.pendingReward && ok(post("arena", "claim_rewards", "lord", {{"roundID", waiting.pendingReward->roundID}})));
}

TEST_F(GuildServerTest, FourKillsFinishAQuestWhichPaysEachMemberOnce) {
    constexpr int64_t kStart = 1767225600, kADay = 24 * 3600;  // 2026-01-01 08:00 in China
    ASSERT_TRUE(found("lord", "青云盟") && join("ann") && join("bob"));
    const auto board = [&] { return questBoard("ann"); };
    // Two members with a kill each on two days make the four, so nothing can be claimed on the
    // first day.
    EXPECT_TRUE(kill("lord") && kill("ann"));
    EXPECT_FALSE(kill("ann") || kill("stranger") || claim("ann") || board().canChallenge);
    server.pass(24 * 3600);
    EXPECT_TRUE(kill("lord") && kill("ann") && claim("ann"));
    server.restart(SIGKILL);
    EXPECT_TRUE(board().missionList[0].isClaimed);
    EXPECT_FALSE(claim("ann") || claim("stranger"));
    EXPECT_TRUE(claim("lord"));
    server.pass(7 * 24 * 3600);
    EXPECT_EQ(board().missionList[0].progress, 0);
    EXPECT_FALSE(board().missionList[0].isClaimed || claim("ann") || claim("bob"));
    // Today is day 8 and this number is dated day 7, so bob's claim counts for the finished quest.
    // The new one must keep the progress of 1 that ann has just given it.
    const std::string lastEvening = std::to_string(kStart + 7 * kADay) + "-1";
    EXPECT_TRUE(kill("ann")) << "it begins anew";
    EXPECT_TRUE(ok(post("mission", "get_mission_reward", "bob", {{"missionID", "1"}, {"dealNumber", lastEvening}}))) << "midnight overtook him";
    EXPECT_EQ(board().missionList[0].progress, 1);
}

TEST_F(GuildServerTest, WhatIsEarnedFollowsByMailWhoeverGoes) {
    ASSERT_TRUE(found("lord", "青“云”\"") && join("ann") && join("bob") && join("cid"));
    for (const char* who : {"lord", "ann", "bob", "cid"}) EXPECT_TRUE(kill(who));
    // bob claims on the spot, so his letter must bring no gifts. late joins after the fourth kill
    // and is paid all the same.
    ASSERT_TRUE(claim("bob") && join("late"));
    const auto take = [&](const std::string& who, const std::string& mail) {
        return send("/wemtal/addAwardedMark.php", {{"id", who}, {"mailId", mail}}).starts_with("suc|1:");
    };
    // A kick brings no wait, so ann can return at once, unlike someone who left by himself.
    ASSERT_TRUE(act("lord", "kick", "ann") && ok(post("member", "exit", "cid")) && join("ann"));
    EXPECT_FALSE(claim("ann")) << "it came by mail";
    ASSERT_TRUE(ok(post("main", "dissolve", "lord")));
    server.restart(SIGKILL);
    // An empty told is found in any text and so checks nothing. ann gets two letters, one for the
    // kick and one when the guild she rejoined is dissolved.
    const struct { const char *who, *told; int letters; bool isPaid; } kCases[] = {
        {"lord", "", 1, true}, {"ann", "请离", 2, true}, {"bob", "解散", 1, false}, {"cid", "", 1, true}, {"late", "解散", 1, true}};
    for (const auto& [who, told, count, isPaid] : kCases) {
        const List<MailData> own = letters(who);
        ASSERT_EQ(own.count(), count) << who;
        // Letters come newest first, so the last is the earliest. For ann that is own[1], about
        // the kick, and it carries her reward.
        const MailData& first = own[count - 1];
        EXPECT_NE(first.emailBody.find(told), std::string::npos) << first.emailBody;
        EXPECT_EQ(first.emailBody.find("附上") != std::string::npos, isPaid) << first.emailBody;
        EXPECT_EQ(take(who, first.id), isPaid) << who;
        EXPECT_FALSE(take(who, first.id)) << who;
    }
}

TEST_F(GuildServerTest, SlotsAreBoughtInTurnAndHoldEachFormationOnce) {
    ASSERT_TRUE(found("lord", "青云盟") && join("ann"));
    const auto open = [&](const char* who, const char* slot) { return ok(post("arena", "open_buff_slot", who, {{"slotNumber", slot}})); };
    const auto arrange = [&](const char* who, const List<int>& ids) {
        List<GuildActiveFormationSlotData> slots;
        for (const int id : ids) slots.add({.BuffID = id, .status = 1});
        return ok(post("arena", "set_buff_slots_batch", who, {{"buffSummary", toJson(slots)}}));
    };
    EXPECT_FALSE(open("lord", "2")) << "no contribution";
    EXPECT_TRUE(ok(post("dailyreward", "donation", "lord")) && ok(post("dailyreward", "donation", "ann")));
    // ann doesn't lead the guild, slot 3 can't come before slot 2, and slot 1 is already open.
    EXPECT_FALSE(open("ann", "2") || open("lord", "3") || open("lord", "1"));
    EXPECT_TRUE(open("lord", "2") && arrange("lord", {3, 11, 0, 0, 0}));
    // Refused in turn: the same formation twice, three formations for two open slots, 12 where 11
    // has passed, and two entries instead of five.
    for (const List<int>& ids : {List<int>{1, 1, 0, 0, 0}, {1, 2, 3, 0, 0}, {12, 0, 0, 0, 0}, {1, 2}}) EXPECT_FALSE(arrange("lord", ids));
    EXPECT_FALSE(arrange("ann", {1, 2, 0, 0, 0}) || ok(post("arena", "set_buff_slots_batch", "lord", {{"buffSummary", "[{"}})));
    EXPECT_EQ(hunt("ann").buffSummary[1].BuffID, 11);
    EXPECT_EQ(hunt("ann").mengContribution, 10);
}

TEST_F(GuildServerTest, WhatWasFoughtWithoutALineCountsForItsOwnDay) {
    constexpr int64_t kStart = 1767225600, kHour = 3600;  // 2026-01-01 08:00 in China
    ASSERT_TRUE(found("lord", "青云盟") && join("ann"));
    // Turns a time of day in China into server seconds. The start is 8:00 of day 0, so at(0, 21)
    // is 13 hours after it and at(1, 8) is 24.
    const auto at = [](int day, int hour) { return std::to_string(kStart + (day * 24 + hour - 8) * kHour); };
    int fights = 0;
    const auto fight = [&](const char* who, const std::string& made) {
        return ok(post("arena", "challenge_fate", who, {{"fateID", "1"}, {"damage", "100"}, {"dealNumber", made + "-" + std::to_string(++fights)}}));
    };
    const auto kill = [&](const std::string& made) {
        return ok(post("mission", "complete_mission", "lord", {{"missionID", "1"}, {"isSuccess", "true"}, {"dealNumber", made + "-" + std::to_string(++fights)}}));
    };
    server.pass(15 * kHour);           // 23:00, and the hunt is over
    EXPECT_TRUE(fight("lord", at(0, 21)));
    EXPECT_FALSE(fight("lord", at(0, 9)) || fight("lord", at(0, 23)));
    server.pass(10 * kHour);           // 9:00 of the next day
    EXPECT_TRUE(fight("lord", at(0, 21)));
    EXPECT_FALSE(fight("lord", at(0, 21))) << "two fights a round";
    EXPECT_EQ(hunt("lord").pendingReward.value().rank, 1);
    EXPECT_TRUE(kill(at(0, 21)));
    server.pass(2 * kHour);
    // ann's fight counts for yesterday, so she keeps both of today's tickets. lord's is stamped
    // today and costs him one of his two.
    EXPECT_TRUE(fight("ann", at(0, 21)));
    EXPECT_TRUE(fight("lord", at(1, 8))) << "a clock that is slow by some hours";
    EXPECT_EQ(hunt("lord").currentTickets, 1);
    EXPECT_EQ(hunt("ann").currentTickets, 2);
    // The kill sent in at 9:00 was entered for the day before, so today's first still passes and
    // the second doesn't.
    EXPECT_TRUE(kill(at(1, 11)));
    EXPECT_FALSE(kill(at(1, 11)));
}

TEST_F(GuildServerTest, AHuntRanksTheSumOfBestFightsAndPaysOnce) {
    ASSERT_TRUE(found("lord", "青云盟") && join("ann") && join("idler") && found("rival", "赤霞盟"));
    rivalsGuild = "2";
    passUntilHuntIs(1);
    EXPECT_FALSE(hunted("lord", "100"));
    passUntilHuntIs(2);
    EXPECT_FALSE(hunted("lord", "-1") || hunted("lord", "1e99") || hunted("lord", "1", "0") || hunted("stranger", "1"));
    // The best fight of each member counts: lord's 300 and ann's later 200 make 500 and beat 450.
    // Adding lord's 100 as well would give 600.
    EXPECT_TRUE(hunted("rival", "450") && hunted("lord", "300") && hunted("lord", "100"));
    EXPECT_FALSE(hunted("lord", "900")) << "two fights a round";
    passUntilHuntIs(3);
    EXPECT_TRUE(hunted("ann", "200")) << "it was under way";

    const auto ranks = ask<GuildActiveStageRankData>("arena", "get_fate_damage_rank", "rival", {{"fateID", "1"}});
    EXPECT_EQ(ranks.topThreeGuilds[0].totalDamage, "500");
    EXPECT_EQ(ranks.myGuild->rank, 2);
    EXPECT_EQ(ranks.myGuild->members[0].openID, rankMark("rival"));
    // round is read once, when the lambda is made, so the claims after the restart still name this
    // round and not the one that has begun since.
    const auto claim = [&, round = hunt("lord").roundID](const char* who) { return ok(post("arena", "claim_rewards", who, {{"roundID", round}})); };
    EXPECT_FALSE(claim("lord")) << "not settled";

    server.pass(20 * 3600);            // the next round is on
    server.restart(SIGKILL);
    // idler hasn't fought; the place belongs to the guild, and its members share in it.
    EXPECT_EQ(hunt("idler").pendingReward.value().rank, 1);
    EXPECT_EQ(hunt("rival").pendingReward.value().rank, 2);
    EXPECT_TRUE(claim("idler"));
    EXPECT_FALSE(claim("idler") || claim("stranger"));
    EXPECT_EQ(hunt("idler").status, 2);
    EXPECT_EQ(balance(reply::record<GuildShopInfoResponse>(post("shop", "get_shop_items", "idler")).value().currency, 0), 160);
}

TEST_F(GuildServerTest, AVictoryInAnEasyHuntDoesNotLowerTheReward) {
    ASSERT_TRUE(found("lord", "青云盟") && found("rival", "赤霞盟"));
    rivalsGuild = "2";
    passUntilHuntIs(2);
    // At fate 1 the lord's guild is second with 300 to 450, at fate 4 it is alone and so first.
    // The second place at fate 1 must decide: 80, half of the 160 that a first place there brings.
    EXPECT_TRUE(hunted("rival", "450") && hunted("lord", "300") && hunted("lord", "300", "4"));
    passUntilHuntIs(4);
    EXPECT_EQ(hunt("lord").pendingReward.value().rewards, "10111:80,10112:2,10113:80,10114:6") << "second at the hardest";
}

TEST_F(GuildServerTest, WhoIsThrownOutKeepsThePlaceThatHeWonAndReadsWhereItWaits) {
    ASSERT_TRUE(found("lord", "青云盟") && join("rival"));
    passUntilHuntIs(2);
    EXPECT_TRUE(hunted("rival", "450") && act("lord", "kick", "rival"));
    EXPECT_NE(letters("rival").at(0).emailBody.find("围猎奖励"), std::string::npos);
    ASSERT_TRUE(found("rival", "赤霞盟"));
    rivalsGuild = "2";
    // This fight is for his new guild at the easier fate 4 and must not replace what he won with
    // the old one.
    EXPECT_TRUE(hunted("rival", "450", "4"));
    passUntilHuntIs(4);
    // Guild 1 is first at fate 1 through the 450 of a man who has left, so lord, who didn't fight,
    // is paid as much as rival.
    for (const char* who : {"lord", "rival"}) EXPECT_EQ(hunt(who).pendingReward.value().rewards, "10111:160,10112:4,10113:160,10114:12");
}
