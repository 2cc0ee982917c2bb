#pragma once
#include "engine/object/Event.h"

// One connection to a server at a time. All its events are raised on the main thread, once a frame, in order.
class WebSocket {
public:
    enum class State { Connecting, Open, Closing, Closed };

    explicit WebSocket(Object& owner);
    ~WebSocket();
    void connect(std::string url);     // ws:// or wss://, certificates checked; takes the place of an older connection
    void sendText(std::string text);   // in order, never blocks; dropped when not open
    void sendBinary(std::string bytes);
    // After what was sent before. 1000: the web socket code of a normal end. While still connecting it gives up, and no event tells.
    void close(int code = 1000, std::string reason = {});
    State state() const;

    Event<> opened;
    Event<std::string> received;       // a message, text or binary
    Event<std::string> failed;         // reason; of an attempt to connect that fails the only event, else `closed` with 1006 follows
    Event<int, std::string> closed;    // code, reason; once for each opened connection, 1006 when it broke off

    static void frame();               // raises the events of all connections; called by the loop
    // For scripted runs, whose clock does not go on by itself: waits, so many real seconds at most, until every attempt to
    // connect has ended and every server has answered what was sent. The next frame() raises the events.
    static void catchUp(double seconds);

private:
    struct Link;                       // what the network's thread works on; may outlive its socket
    void leave();
    static void hear(Link& from);      // raises the events for what one connection has told

    Ref<Object> owner;                 // the connection ends with it
    std::shared_ptr<Link> link;
};
