#pragma once
#include "engine/data/Json.h"
#include "engine/net/WebSocket.h"
#include <map>

// Requests on named routes, and pushes, over one WebSocket. A request is {"id", "route", "body"}, its reply {"id", "body"},
// a push (a message that nobody asked for) {"route", "body"}; the handshake is the request "handshake". All handlers run on
// the main thread. The connection's own events, kDisconnect and kError, come like pushes, with a "reason" in the body.
class SocketRpc {
public:
    using Handler = std::function<void(JsonNode body)>;

    static constexpr const char *kDisconnect = "disconnect", *kError = "error";

    explicit SocketRpc(Object& owner);
    void init(const std::string& host, int port, std::function<void()> up);  // ends the former connection; `up` runs once this one is open
    void request(std::string_view route, std::string_view body, Handler reply = {});  // body: JSON. Dropped while nothing is open
    void on(std::string event, Handler handler) { handlers.emplace(std::move(event), std::move(handler)); }  // event: a push's route
    void disconnect();                                 // no event tells of it, and open requests get no reply
    const std::string& lastMessage() const { return heard; }  // its whole text
    WebSocket::State state() const { return socket ? socket->state() : WebSocket::State::Closed; }

private:
    void hear(std::string message);
    void raise(std::string_view event, JsonNode body);
    void tell(const char* event, const std::string& reason);  // raises one of the connection's own events

    Object& owner;
    std::unique_ptr<WebSocket> socket, former;         // former: kept, as disconnect() may be called from one of its events
    std::multimap<std::string, Handler, std::less<>> handlers;
    std::map<int64_t, Handler> replies;                // by their request's id
    int64_t requests = 0;                              // sent so far: the last one's id
    std::string heard;                                 // the last message
};
