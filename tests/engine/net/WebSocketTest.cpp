/*
 * Tests WebSocket against a real server in the same process. What the socket raises lands as
 * strings in Room::heard, in order, and the tests compare that list with what they expect, along
 * with the socket's state and the messages the server noted. Events are heard while frames run, so
 * a test goes through open(), closed(), until() or frame() before it looks at the results.
 */
#include "engine/net/Certificates.h"
#include "engine/net/NetTest.h"
#include "engine/object/Scene.h"
#include "engine/object/Templates.h"

using State = WebSocket::State;

// Writes down what a socket tells, one line each.
class Room : public Asker {
public:
    WebSocket socket{object()};
    std::vector<std::string> heard;

    void made() override {
        socket.opened.listen(*this, "heard", [this] { heard.push_back("open"); });
        socket.received.listen(*this, "heard", [this](const std::string& text) { heard.push_back(text); });
        socket.failed.listen(*this, "heard", [this](const std::string&) { heard.push_back("failed"); });
        socket.closed.listen(*this, "heard", [this](int code, const std::string& reason) {
            heard.push_back("closed " + std::to_string(code) + " " + reason);
        });
    }
};
using Heard = std::vector<std::string>;

class WebSocketTest : public NetTest {
protected:
    Server server;
    Room& room = Object::make("room").add<Room>();
    void open(const std::string& url) {
        room.socket.connect(url);
        EXPECT_EQ(room.socket.state(), State::Connecting);
        // Any other state ends the wait, so a refused attempt comes back from here too.
        ASSERT_TRUE(until([&] { return room.socket.state() != State::Connecting; }));
    }
    bool closed() { return until([&] { return room.socket.state() == State::Closed; }); }
};

TEST_F(WebSocketTest, ClosesAfterWhatWasSentAndDropsWhatItCannotSend) {
    // Sent before the line is open, this is dropped: server.messages() below must not contain it.
    room.socket.sendText("too early");
    open(server.web());
    const std::string large(200000, 'x');
    room.socket.sendText(large);
    room.socket.sendText("last");
    // Called right behind 200000 characters: what was sent before it must still arrive, what is
    // sent after it must not.
    room.socket.close(4000, "done");
    EXPECT_EQ(room.socket.state(), State::Closing);
    room.socket.sendText("too late");
    ASSERT_TRUE(closed());
    EXPECT_EQ(server.messages(), (Heard{large, "last"}));
    EXPECT_TRUE(room.heard.back().starts_with("closed 4000 ")) << room.heard.back();
}

TEST_F(WebSocketTest, MessagesGoAndComeInOrderAndKeepTheirKind) {
    open(server.web());
    room.socket.sendText("青云");
    // The length is given because the first byte is zero, where a C string would end.
    room.socket.sendBinary(std::string("\0\xff", 2));
    room.socket.sendText("burst 100");
    Heard expected{"open", "text 青云", "binary " + std::string("\0\xff", 2)};
    for (int i = 1; i <= 100; ++i) expected.push_back(std::to_string(i));
    EXPECT_TRUE(until([&] { return room.heard.size() >= expected.size(); }));
    EXPECT_EQ(room.heard, expected);
}

TEST_F(WebSocketTest, TellsHowItEnded) {
    struct Case { const char* said; Heard heard; };
    // "break" ends the line without a close frame, so "failed" comes before "closed", with code
    // 1006 and no reason.
    for (const Case& c : {Case{"leave 4001 房间已解散", {"open", "closed 4001 房间已解散"}},
                          Case{"break", {"open", "failed", "closed 1006 "}}}) {
        SCOPED_TRACE(c.said);
        room.heard.clear();
        open(server.web());  // the same socket connects anew
        room.socket.sendText(c.said);
        EXPECT_TRUE(closed());
        EXPECT_EQ(room.heard, c.heard);
    }
}

TEST_F(WebSocketTest, AnAttemptThatFailsTellsWhyOnce) {
    const Server secure(true);
    // The second address has a certificate that is not trusted yet, the third the scheme http, the
    // fourth no host.
    for (const std::string& url : {std::string("ws://127.0.0.1:1"), secure.web(), "http" + server.web().substr(2), std::string("ws://")}) {
        SCOPED_TRACE(url);
        room.heard.clear();
        open(url);
        // Further frames would bring to light a failure that is told twice.
        for (int i = 0; i < 5; ++i) frame();
        EXPECT_EQ(room.heard, Heard{"failed"});
        EXPECT_EQ(room.socket.state(), State::Closed);
    }
    Certificates::trustFile(secure.certificateFile());
    open(secure.web());
    EXPECT_EQ(room.socket.state(), State::Open);
    Certificates::trustFile("");
}

TEST_F(WebSocketTest, OutlivesAScene) {
    Templates::addText("next\n", "test");
    // Goes with the old scene, which proves that the scene did change while the room stayed.
    const Ref<Object> other = Object::make("other");
    room.object().surviveScenes();
    open(server.web());
    Scene::open("next");
    frame();
    EXPECT_FALSE(other);
    room.socket.sendText("here");
    EXPECT_TRUE(until([&] { return room.heard.size() == 2; }));
}

TEST_F(WebSocketTest, MayEndAtAnyMoment) {
    room.socket.connect(server.web());
    room.socket.close();  // an attempt just ends
    EXPECT_EQ(room.socket.state(), State::Closed);
    open(server.web());
    room.socket.sendText("burst 1000");
    // Up to 1000 answers may still be on their way; the frames after this must get by without the
    // room.
    room.object().destroy();
    for (int i = 0; i < 5; ++i) frame();
}

TEST_F(WebSocketTest, EndsWithItsOwnerThoughNothingIsHeard) {
    Object& owner = Object::make("owner");
    // Outlives its owner and has no listeners, so the state alone must show the end.
    WebSocket socket(owner);
    socket.connect(server.web());
    ASSERT_TRUE(until([&] { return socket.state() == State::Open; }));
    owner.destroy();
    frame();
    EXPECT_EQ(socket.state(), State::Closed);
}

TEST_F(WebSocketTest, ASteppedClockHearsEveryAnswerInTheNextFrame) {
    // One catchUp() and one frame take the place of until(), so even the last of 300 answers must
    // be heard after a single step.
    const auto step = [] { WebSocket::catchUp(10), frame(); };
    room.socket.connect(server.web());
    step();
    ASSERT_EQ(room.heard, Heard{"open"});
    room.socket.sendText("burst 300");
    step();
    EXPECT_EQ(room.heard.back(), "300");
    room.socket.sendText("leave 4001 bye");
    step();
    EXPECT_EQ(room.heard.back(), "closed 4001 bye");

    room.socket.connect("ws://127.0.0.1:1");
    step();
    EXPECT_EQ(room.heard.back(), "failed");
}
