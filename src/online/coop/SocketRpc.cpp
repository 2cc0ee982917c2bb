/*
 * Sends numbered JSON requests over a WebSocket and hands each answer to the handler that waits
 * for its number. A message without an id is a push and goes to the handlers of its route. init()
 * has to come first and can be called again: it ends the former connection and drops the waiting
 * replies, while handlers added with on() stay.
 */
#include "online/coop/SocketRpc.h"
#include "online/coop/GameModels.h"

SocketRpc::SocketRpc(Object& owner) : owner(owner) {}

void SocketRpc::init(const std::string& host, int port, std::function<void()> up) {
    disconnect();
    socket = std::make_unique<WebSocket>(owner);
    socket->opened.listen(owner, "rpc", std::move(up));
    socket->received.listen(owner, "rpc", [this](std::string message) { hear(std::move(message)); });
    socket->failed.listen(owner, "rpc", [this](std::string reason) { tell(kError, reason); });
    socket->closed.listen(owner, "rpc", [this](int, std::string reason) { tell(kDisconnect, reason); });
    socket->connect("ws://" + host + ":" + std::to_string(port));
}

void SocketRpc::disconnect() {
    replies.clear();
    if (!socket) return;
    socket->received.dropAll();        // an open connection may still raise these three while it closes
    socket->failed.dropAll();
    socket->closed.dropAll();
    socket->close();
    former = std::move(socket);
}

void SocketRpc::request(std::string_view route, std::string_view body, Handler reply) {
    if (state() != WebSocket::State::Open) return;
    ++requests;
    if (reply) replies[requests] = std::move(reply);
    // The route is put in unescaped, so it must hold no quotes or backslashes, and the body must
    // be complete JSON.
    socket->sendText("{\"id\":" + std::to_string(requests) + ",\"route\":\"" + std::string(route) + "\",\"body\":" + std::string(body) + "}");
}

void SocketRpc::hear(std::string message) {
    if (message.size() > GameModels::kLargestMessage) throw Failure("team boss: too long");
    heard = std::move(message);
    const JsonText text = JsonText::parse(heard, "team boss");
    const JsonNode root = text.root(), body = root.find("body"), id = root.find("id");
    if (!id) return raise(root.find("route").text(), body);
    // The handler is taken out before it runs, so it may call init() or disconnect(), which clear
    // the map, and a second reply with the same id finds nothing.
    if (const auto reply = replies.extract(id.whole())) reply.mapped()(body);
}

void SocketRpc::raise(std::string_view event, JsonNode body) {
    // Handlers of one event run in the order in which they were added.
    for (auto [each, end] = handlers.equal_range(event); each != end; ++each) guarded(owner, each->first, [&] { each->second(body); });
}

void SocketRpc::tell(const char* event, const std::string& reason) {
    raise(event, JsonText::parse(GameModels::objectOf("reason", reason), event).root());
}
