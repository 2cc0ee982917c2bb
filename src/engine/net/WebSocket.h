#pragma once
#include "engine/object/Event.h"

// One connection to a server. All events come on the main thread, once a frame, in order; it outlives scenes.
class WebSocket {
public:
    enum class State { Connecting, Open, Closing, Closed };

    explicit WebSocket(Object& owner);
    ~WebSocket();
    void connect(std::string url);     // ws:// or wss://, certificates checked
    void sendText(std::string text);   // in order, never blocks; dropped when not open
    void sendBinary(std::string bytes);
    void close(int code = 1000, std::string reason = {});  // after what was sent before; an attempt just ends
    State state() const;

    Event<> opened;
    Event<std::string> received;
    Event<std::string> failed;         // reason; an attempt that fails ends with this
    Event<int, std::string> closed;    // code, reason; once for each opened connection, 1006 when it broke off

    static void frame();
    // For a stepped clock: waits, so long at most, until every attempt has ended and every server has said what it has
    // to say to what was sent. The next frame tells it.
    static void catchUp(double seconds);

private:
    struct Link;
    void leave();
    static void hear(Link& from);

    Ref<Object> owner;                 // the connection ends with it
    std::shared_ptr<Link> link;
};
