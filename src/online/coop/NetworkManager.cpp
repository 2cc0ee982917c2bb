#include "online/coop/NetworkManager.h"
#include "config/C.h"
#include "core/GameManager.h"
#include "core/Settings.h"
#include "engine/base/Clock.h"
#include "online/coop/GameModels.h"

namespace GameNetwork {

static std::string logLine(const std::string& text) { return "[WebSocketManager] " + text; }

// Without a setting of its own the rooms are on the game's server: http becomes ws, https wss.
static std::string roomServer() { return settings.roomServer.empty() && C::WEB_URL_ROOT.starts_with("http") ? "ws" + C::WEB_URL_ROOT.substr(4) : settings.roomServer; }

NetworkManager& NetworkManager::Instance() { return GameManager::instance->object().getOrAdd<NetworkManager>(); }

void NetworkManager::made() {
    serverUrl = roomServer();
    ws.emplace(object());
    ws->opened.listen(*this, "opened", [this] {
        Log::debug(logLine("已连接到服务器"));
        lastHeartbeatTime = Time::real();
        OnStateChanged.raise(WebSocket::State::Open);
        OnConnected.raise();
    });
    // Messages are never logged: they carry the account id and passwords.
    ws->received.listen(*this, "received", [this](std::string text) { OnMessageReceived.raise(std::move(text)); });
    ws->failed.listen(*this, "failed", [this](std::string reason) {
        Log::warn(logLine("连接失败: " + reason));
        ended();
        OnError.raise(reason);
    });
    ws->closed.listen(*this, "closed", [this](int code, std::string) {
        Log::debug(logLine("连接已关闭: " + std::to_string(code)));
        ended();
        OnDisconnected.raise();
    });
}

void NetworkManager::ended() {
    if (shouldReconnect) reconnectAt = Time::real() + reconnectInterval;
    OnStateChanged.raise(WebSocket::State::Closed);
}

void NetworkManager::Connect() {
    if (IsConnected() || IsConnecting()) return Log::warn(logLine("WebSocket 已连接或正在连接中"));
    reconnectAt.reset();
    OnStateChanged.raise(WebSocket::State::Connecting);
    ws->connect(serverUrl);
}

void NetworkManager::Disconnect() {
    shouldReconnect = false;
    reconnectAt.reset();
    ws->close();
}

void NetworkManager::frame() {
    if (reconnectAt && Time::real() >= *reconnectAt) Connect();
    if (!IsConnected() || Time::real() - lastHeartbeatTime < heartbeatInterval) return;
    lastHeartbeatTime = Time::real();
    SendText(GameModels::messageOf("ping", "timestamp", int64_t(Clock::utcNow() / 1000)));
}

bool NetworkManager::maySend() const {
    if (!IsConnected()) Log::once(Log::Level::Warning, logLine("无法发送消息: 未连接到服务器"));
    return IsConnected();
}
void NetworkManager::SendText(std::string message) {
    if (maySend()) ws->sendText(std::move(message));
}
void NetworkManager::SendBytes(std::string data) {
    if (maySend()) ws->sendBinary(std::move(data));
}

void NetworkManager::SetServerUrl(std::string url) {
    if (IsConnected()) return Log::warn(logLine("无法修改URL: 已连接到服务器，请先断开连接"));
    serverUrl = std::move(url);
}

static const Registered<NetworkManager> entry("NetworkManager");

}  // namespace GameNetwork
