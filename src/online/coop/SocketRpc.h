#pragma once
#include "engine/data/Json.h"
#include "engine/net/WebSocket.h"
#include <map>

// Requests on named routes, and pushes, over one WebSocket. A request is {"id", "route", "body"}, its reply {"id", "body"},
// a push {"route", "body"}; the handshake is the request "handshake". All handlers run on the main thread.
class SocketRpc {
public:
    using Handler = std::function<void(JsonNode body)>;

    explicit SocketRpc(Object& owner);
    void init(const std::string& host, int port, std::function<void()> up);  // in place of the connection before
    void request(std::string_view route, std::string_view body, Handler reply = {});
    void on(std::string event, Handler handler) { handlers.emplace(std::move(event), std::move(handler)); }
    void disconnect();
    WebSocket::State state() const { return socket ? socket->state() : WebSocket::State::Closed; }

private:
    void hear(const std::string& message);

    Object& owner;
    std::unique_ptr<WebSocket> socket, former;         // the former one may still be telling its last message
    std::multimap<std::string, Handler, std::less<>> handlers;
    std::map<int64_t, Handler> replies;
    int64_t requests = 0;
};
