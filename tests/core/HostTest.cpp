/*
 * Checks how the game talks with its host: the calls it makes, the answers that the settings
 * prescribe and the messages that come back. The fixture collects what the host reports in one
 * string, told, so that a test can see both what arrived and when. Settings are read from a file
 * in the test's own folder or changed directly, and time is moved on with pass().
 */
#include "support/CoreTest.h"
#include "config/C.h"
#include "core/Host.h"
#include "engine/ui/Canvas.h"
#include <fstream>

namespace {

struct HostTest : CoreTest {
    std::string told;
    void SetUp() override {
        CoreTest::SetUp();
        // Both callbacks write to a member of this fixture, so TearDown() has to take them away
        // before the fixture is destroyed.
        aarTest::showTips = [this](const std::string& text) { told += text; };
        aarTest::advertSeen = [this] { told += "seen"; };
    }
    void TearDown() override {
        aarTest::showTips = nullptr;
        aarTest::advertSeen = nullptr;
        CoreTest::TearDown();
    }
};

TEST_F(HostTest, AnAdvertTakesItsTimeAndMayFail) {
    Time::setScale(0);                 // the game stands still meanwhile
    for (const bool fails : {false, true}) {
        told.clear();
        settings.host.advertFails = fails;
        Host::get().call("showVideoJlAd233");
        // The answer comes three seconds after the call, between 2.9 and 3.1. That it comes at all
        // with a time scale of 0 shows that the wait doesn't run on game time.
        pass(2.9);
        EXPECT_EQ(told, "");
        pass(0.2);
        EXPECT_EQ(told, fails ? "广告加载失败" : "seen");
    }
}

TEST_F(HostTest, AnswersAsTheSettingsSay) {
    // The channel decides what the host says of itself: with "4399", is4399 answers 1 and
    // isInTapTap 0. A method that the host doesn't know throws instead of answering 0.
    std::ofstream(folder.path + "/settings.json") << R"({"server": "http://127.0.0.1:9", "host": {"version": 541, "channel": "4399", "joinsGroup": false}, "chatGroupKey": "players_of_the_test_000000000001"})";
    readSettings(folder.path);
    EXPECT_EQ(C::WEB_URL_ROOT, "http://127.0.0.1:9");
    EXPECT_EQ(Host::get().call("getVersionCode"), 541);
    EXPECT_EQ(Host::get().call("is4399"), 1);
    EXPECT_EQ(Host::get().call("isInTapTap"), 0);
    EXPECT_THROW(Host::get().call("noSuchMethod"), Failure);

    Object& hub = Object::make("hub");
    // The button must hang under the hub by this name, as the script is expected to react to its
    // tap. With joinsGroup false the tap ends in the logged message.
    Object::make("BtnQQ", &hub).add<Button>();
    hub.add<MyScript>();
    pass(0.02);
    hub.find("BtnQQ")->need<Button>().tap();
    EXPECT_EQ(logged("未安装手Q或者版本不支持！"), 1);
    settings.host.joinsGroup = true;
    EXPECT_TRUE(hub.need<MyScript>().JoinQQGroup());

    // Now even a method that was answered above throws.
    settings.host.answers = false;
    EXPECT_THROW(Host::get().call("getVersionCode"), Failure);
}

TEST_F(HostTest, SettingsThatCannotBeReadChangeNothing) {
    // The second text is valid JSON, and its version could be used, but channel is a number.
    // Nothing of such a file may be taken over, so the version stays 540, and each of the two
    // files is logged once.
    for (const char* broken : {"{", R"({"host": {"version": 1, "channel": 7}})"}) {
        std::ofstream(folder.path + "/settings.json") << broken;
        readSettings(folder.path);
        EXPECT_EQ(settings.host.version, 540) << broken;
    }
    EXPECT_EQ(logged("is left out"), 2);
}

TEST_F(HostTest, TheChatGroupIsOfferedWhereThereIsOneButNotInTheChannel4399) {
    Object& hub = Object::make("hub");
    Object& button = Object::make("BtnQQ", &hub);
    button.add<Button>();
    hub.add<MyScript>();
    pass(0.02);
    struct Case { const char* group; bool in4399, shown; };
    for (const Case& c : {Case{"", false, false}, Case{"players", false, true}, Case{"players", true, false}}) {
        settings.chatGroupKey = c.group;
        game.isIn4399 = c.in4399;
        // The button follows the settings at the next layout, without any time passing.
        Canvas::layout(hub);
        EXPECT_EQ(button.active(), c.shown) << c.group << c.in4399;
    }
    // game is shared with the other tests, so the flag is put back.
    game.isIn4399 = false;
}

// The channel's advert service is told its places two seconds after it says that it is ready.
TEST_F(HostTest, TheAdvertServiceOfAChannelIsSetUpOnceItIsReady) {
    struct Phone : Host {
        std::string& calls;
        explicit Phone(std::string& calls) : calls(calls) {}
        // Notes the name of the method and answers 0; the comma operator does both in one
        // expression. calls refers to the fixture's string, so this host has to be replaced before
        // the fixture goes.
        int call(std::string_view method, std::string_view) override { return calls += method, 0; }
    };
    Host::set(std::make_unique<Phone>(told));
    // The case without the channel comes first because told isn't cleared in between: it must
    // still be empty when the second round starts.
    for (const bool channel : {false, true}) {
        game.isIn4399 = channel;
        Host::tell("InitAD4399OK");
        pass(1.9);
        EXPECT_EQ(told, "");
        pass(0.2);
        EXPECT_EQ(told, channel ? "init4399ADPos" : "");
    }
    game.isIn4399 = false;
    Host::set(nullptr);
}

}  // namespace
