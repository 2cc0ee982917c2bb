#pragma once
#include "engine/data/Json.h"
#include "engine/net/WebSocket.h"
#include <map>

// Requests on named routes, and pushes, over one WebSocket. A request is {"id", "route", "body"}, its reply {"id", "body"},
// a push {"route", "body"}; the handshake is the request "handshake". All handlers run on the main thread.
// The connection's own two events come like pushes, with a "reason".
class SocketRpc {
public:
    using Handler = std::function<void(JsonNode body)>;

    static constexpr const char *kDisconnect = "disconnect", *kError = "error";

    explicit SocketRpc(Object& owner);
    void init(const std::string& host, int port, std::function<void()> up);  // ends the former connection; `up` runs once this one is open
    void request(std::string_view route, std::string_view body, Handler reply = {});
    void on(std::string event, Handler handler) { handlers.emplace(std::move(event), std::move(handler)); }
    void disconnect();
    const std::string& lastMessage() const { return heard; }
    WebSocket::State state() const { return socket ? socket->state() : WebSocket::State::Closed; }

private:
    void hear(std::string message);
    void raise(std::string_view event, JsonNode body);
    void tell(const char* event, const std::string& reason);

    Object& owner;
    std::unique_ptr<WebSocket> socket, former;         // the former one may still be telling its last message
    std::multimap<std::string, Handler, std::less<>> handlers;
    std::map<int64_t, Handler> replies;
    int64_t requests = 0;
    std::string heard;
};
