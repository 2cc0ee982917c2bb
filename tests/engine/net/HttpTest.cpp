/*
 * Tests the HTTP client against small servers inside the test program. Replies come later, in a
 * frame of the game, never inside the call that asked; so the tests send, let frames pass with
 * until() or frame(), and then look at what the callbacks or a waiting task received. Beyond plain
 * requests they cover failures, timeouts, redirects, many requests at once, askers that leave
 * before the answer, and closing with requests open.
 */
#include "engine/base/Log.h"
#include "engine/net/Certificates.h"
#include "engine/net/NetTest.h"

class HttpTest : public NetTest {
protected:
    Server server;
    HttpReply get(HttpRequest request) {
        std::optional<HttpReply> reply;
        Http::send(asker(), std::move(request), [&](const HttpReply& r) { reply = r; });
        // Callers may rely on this: their code after send() runs before any reply.
        EXPECT_FALSE(reply) << "a reply inside the call that asked";
        EXPECT_TRUE(until([&] { return reply.has_value(); }));
        // If none came in time, the test fails with an empty reply instead of reading a missing
        // one.
        return reply.value_or(HttpReply{});
    }
};

TEST_F(HttpTest, SendsTheFormInOrderAndHandsOverTheReply) {
    // Space, &, = and + must be escaped or the form would fall apart on arrival: "%+" becomes
    // "%25%2B". The order stays as written and an empty value is sent as well.
    EXPECT_EQ(get({.url = server.http("/echo"), .form = {{"openid", "a b&c=1"}, {"name", "青云"}, {"data", ""}, {"a", "%+"}}}).body,
              "POST openid=a%20b%26c%3D1&name=%E9%9D%92%E4%BA%91&data=&a=%25%2B");
    EXPECT_EQ(get({.url = server.http("/echo"), .post = false}).body, "GET ");
    // 3 << 20 is 3,145,728 bytes, sent and returned without loss.
    const std::string cloudSave(3 << 20, 'x');
    EXPECT_EQ(get({.url = server.http("/echo"), .form = {{"data", cloudSave}}}).body, "POST data=" + cloudSave);
}

TEST_F(HttpTest, GoesStraightToItsServerWhateverProxyTheEnvironmentNames) {
    // Nobody listens on port 1, so a client that heeded these variables would fail.
    for (const char* name : {"http_proxy", "all_proxy"}) setenv(name, "http://127.0.0.1:1", 1);
    EXPECT_EQ(get({.url = server.http("/echo")}).body, "POST ");
    // The environment belongs to the whole process; later tests must not find the names there.
    for (const char* name : {"http_proxy", "all_proxy"}) unsetenv(name);
}

TEST_F(HttpTest, TellsEveryFailureAndNeverGivesPartOfAnAnswer) {
    const Server other(true);
    const std::string secret = "?openid=secret";
    struct Case { std::string url; int status; std::string body; };
    // A complete answer keeps its status and body even when it tells of an error. Where none
    // arrived whole, status and body stay empty, also if part of it had come. Addresses of files
    // are refused both when asked for directly and when a server redirects there.
    for (const Case& c : {Case{server.http("/status/500"), 500, "sorry"},
                          Case{server.http("/status/404"), 404, "sorry"},
                          Case{server.http("/cut"), 0, ""},
                          Case{server.http("/vanish"), 0, ""},
                          Case{server.http("/large"), 0, ""},
                          Case{other.http("/echo" + secret), 0, ""},       // a certificate nobody vouches for
                          Case{"http://127.0.0.1:1/" + secret, 0, ""},     // nobody listens
                          Case{"file:///etc/hostname", 0, ""},
                          Case{"no address" + secret, 0, ""},
                          Case{server.http("/to/file:///etc/hostname"), 0, ""}}) {
        SCOPED_TRACE(c.url);
        // The word stands in the form too, so the checks below would notice either way of leaking
        // it into the error.
        const HttpReply reply = get({.url = c.url, .form = {{"openid", "secret"}}, .timeout = 5});
        EXPECT_FALSE(reply.ok);
        EXPECT_EQ(reply.status, c.status);
        EXPECT_EQ(reply.body, c.body);
        EXPECT_FALSE(reply.error.empty());
        EXPECT_EQ(reply.error.find("secret"), std::string::npos);
    }
    // The log is searched as well, over all the cases together.
    Log::each([](const Log::Line& line) { EXPECT_EQ(line.text.find("secret"), std::string::npos) << line.text; });
}

TEST_F(HttpTest, TakesTooLongInRealTimeAlsoWhileTheGameStandsStill) {
    // "/slow" does not answer before the server is released, so only the limit can end this.
    const HttpReply reply = get({.url = server.http("/slow"), .timeout = 0.02});
    EXPECT_FALSE(reply.ok);
    EXPECT_EQ(reply.status, 0);
}

TEST_F(HttpTest, FollowsARedirectButNeverBackIntoTheClear) {
    const Server secure(true);
    Certificates::trustFile(secure.certificateFile());
    // With the certificate trusted a direct request works; this rules it out as the cause of the
    // refusal below.
    EXPECT_EQ(get({.url = secure.http("/echo"), .form = {{"a", "1"}}}).body, "POST a=1");
    // Method and form must outlast the redirect: a client that turned to GET would bring back "GET
    // ".
    EXPECT_EQ(get({.url = server.http("/to/") + secure.http("/echo"), .form = {{"a", "1"}}}).body, "POST a=1");
    EXPECT_FALSE(get({.url = secure.http("/to/") + server.http("/echo"), .form = {{"a", "1"}}}).ok);
    Certificates::trustFile("");
}

TEST_F(HttpTest, ManyAtOnceEachGetTheirOwnAnswer) {
    Asker& owner = asker();
    int right = 0;
    // Each callback compares with its own number, so swapped answers would lower the count.
    for (int i = 0; i < 50; ++i)
        Http::send(owner, {.url = server.http("/echo"), .form = {{"n", std::to_string(i)}}},
                   [&right, i](const HttpReply& reply) { right += reply.body == "POST n=" + std::to_string(i); });
    EXPECT_EQ(Http::open(), 50);
    EXPECT_TRUE(until([] { return Http::open() == 0; }));
    // Http::open() may reach zero before the last replies are handed over; a further frame
    // delivers them.
    frame();
    EXPECT_EQ(right, 50);
}

// On a connection that was used before, a closing without an answer could mean that the request never arrived.
TEST_F(HttpTest, AFormIsPostedOnceThoughTheLineClosesWithoutAnAnswer) {
    // Leaves used connections behind, on one of which the form may then travel.
    for (int i = 0; i < 4; ++i) Http::send(asker(), {.url = server.http("/echo")}, [](const HttpReply&) {});
    EXPECT_TRUE(until([] { return Http::open() == 0; }));
    EXPECT_FALSE(get({.url = server.http("/vanish"), .form = {{"buy", "1"}}}).ok);
    // The server counts what reached "/vanish": a silent second attempt would make it 2, and here
    // that would be a second purchase.
    EXPECT_EQ(server.vanished(), 1);
}

TEST_F(HttpTest, AnAskerThatWentOffMeanwhileHearsNothing) {
    struct Case { const char* name; void (*leave)(Object&); };
    // Coming back does not revive the request: whoever was off in between has lost the answer.
    for (const Case& c : {Case{"off", [](Object& o) { o.activate(false); }},
                          Case{"off and on again", [](Object& o) { o.activate(false); o.activate(true); }},
                          Case{"destroyed", [](Object& o) { o.destroy(); }}}) {
        SCOPED_TRACE(c.name);
        // A new server for each case, since release() lets the slow answers of the former one go.
        Server slow;
        Asker& owner = asker();
        int heard = 0, stayed = 0;
        Http::send(owner, {.url = slow.http("/slow")}, [&](const HttpReply&) { ++heard; });
        // Proves that answers were really delivered; without it, hearing nothing would mean
        // little.
        Http::send(asker(), {.url = slow.http("/slow")}, [&](const HttpReply&) { ++stayed; });
        c.leave(owner.object());
        slow.release();
        EXPECT_TRUE(until([&] { return stayed == 1 && Http::open() == 0; }));
        frame();
        EXPECT_EQ(heard, 0);
    }
}

class Shop : public Asker {
public:
    std::string got;
    // The address is taken by value: the task goes on after the caller's temporary is gone, and
    // the second request still needs it.
    Task buy(std::string url) {
        const HttpReply first = co_await Http::ask({.url = url, .form = {{"step", "1"}}});
        const HttpReply second = co_await Http::ask({.url = url, .form = {{"after", first.body}}});
        got = second.body;
    }
};

TEST_F(HttpTest, ATaskWaitsForOneReplyAfterAnother) {
    Shop& shop = Object::make("shop").add<Shop>();
    shop.buy(server.http("/echo"));
    EXPECT_TRUE(until([&] { return !shop.got.empty(); }));
    // The second form carries the first answer, "POST step=1", with its space and equals sign
    // escaped.
    EXPECT_EQ(shop.got, "POST after=POST%20step%3D1");
}

TEST_F(HttpTest, ClosingWithRequestsUnderWayEndsThemAtOnce) {
    int heard = 0;
    Http::send(asker(), {.url = server.http("/slow")}, [&](const HttpReply& reply) { heard += !reply.ok; });
    // The request counts as closed at once, but its callback still runs, with a failure, in the
    // next frame.
    Http::close();
    EXPECT_EQ(Http::open(), 0);
    frame();
    EXPECT_EQ(heard, 1);
}
