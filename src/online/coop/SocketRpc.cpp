#include "online/coop/SocketRpc.h"

SocketRpc::SocketRpc(Object& owner) : owner(owner) {}

void SocketRpc::init(const std::string& host, int port, std::function<void()> up) {
    disconnect();
    socket = std::make_unique<WebSocket>(owner);
    socket->opened.listen(owner, "rpc", std::move(up));
    socket->received.listen(owner, "rpc", [this](std::string message) { hear(message); });
    socket->failed.listen(owner, "rpc", [](std::string reason) { Log::warn("Error, reason: " + reason); });
    socket->closed.listen(owner, "rpc", [](int, std::string reason) { Log::warn("Network error, reason: " + reason); });
    socket->connect("ws://" + host + ":" + std::to_string(port));
}

void SocketRpc::disconnect() {
    replies.clear();
    if (!socket) return;
    socket->received.dropAll();
    socket->closed.dropAll();
    socket->close();
    former = std::move(socket);
}

void SocketRpc::request(std::string_view route, std::string_view body, Handler reply) {
    if (state() != WebSocket::State::Open) return;
    ++requests;
    if (reply) replies[requests] = std::move(reply);
    socket->sendText("{\"id\":" + std::to_string(requests) + ",\"route\":\"" + std::string(route) + "\",\"body\":" + std::string(body) + "}");
}

void SocketRpc::hear(const std::string& message) {
    const JsonText text = JsonText::parse(message, "team boss");
    const JsonNode root = text.root(), body = root.find("body");
    if (const JsonNode id = root.find("id")) {
        if (const auto reply = replies.extract(id.whole())) reply.mapped()(body);
        return;
    }
    for (auto [each, end] = handlers.equal_range(root.find("route").text()); each != end; ++each) each->second(body);
}
