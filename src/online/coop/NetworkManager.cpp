/*
 * Keeps one WebSocket to the room server and passes on what happens to it as events. Connect()
 * starts an attempt, the socket's callbacks report how it went, and frame() does what depends on
 * time: a planned reconnect and the heartbeat. Failed attempts and closed connections both pass
 * through ended(), which plans the next try if reconnecting is on. Nothing is queued for sending,
 * so callers wait for OnConnected.
 */
#include "online/coop/NetworkManager.h"
#include "config/C.h"
#include "core/GameManager.h"
#include "core/Settings.h"
#include "engine/base/Clock.h"
#include "online/coop/GameModels.h"

namespace GameNetwork {

// Without a setting of its own the rooms are on the game's server: http becomes ws, https wss.
static std::string roomServer() {
    return settings.roomServer.empty() && C::WEB_URL_ROOT.starts_with("http") ? "ws" + C::WEB_URL_ROOT.substr(4) : settings.roomServer;
}

NetworkManager& NetworkManager::Instance() {
    Object& home = GameManager::instance->object();
    // A live manager is returned as it is, so a URL set later by SetServerUrl() isn't overwritten
    // by the settings.
    if (NetworkManager* live = home.get<NetworkManager>()) return *live;
    NetworkManager& manager = home.add<NetworkManager>();
    manager.serverUrl = roomServer();
    manager.enableDebugLogs = settings.roomLog;
    return manager;
}

void NetworkManager::made() {
    // State() reads through ws, so the connection can't be asked about before this has run.
    ws.emplace(object());
    ws->opened.listen(*this, "opened", [this] { opened(); });
    ws->failed.listen(*this, "failed", [this](std::string reason) { failed(reason); });
    ws->closed.listen(*this, "closed", [this](int code, std::string) { closed(code); });
    ws->received.listen(*this, "received", [this](std::string text) {
        logTraffic("收到消息: ", text.size());
        OnMessageReceived.raise(std::move(text));
    });
}

void NetworkManager::started() {
    if (autoConnectOnStart) Connect();
}

void NetworkManager::frame() {
    if (reconnectAt && Time::real() >= *reconnectAt) Connect();
    // With an interval of 30, a connection opened at 100 s sends its first ping in the first frame
    // from 130 s on.
    if (!IsConnected() || Time::real() - lastHeartbeatTime < heartbeatInterval) return;
    lastHeartbeatTime = Time::real();
    SendText(GameModels::messageOf("ping", "timestamp", int64_t(Clock::utcNow() / 1000)));
}

// ---- Opening and closing

void NetworkManager::Connect() {
    // Cleared before the check, so a call by hand takes the place of a planned try instead of
    // being followed by it.
    reconnectAt.reset();
    if (IsConnected() || isConnecting) return log("WebSocket 已连接或正在连接中", Log::warn);
    isConnecting = true;
    OnStateChanged.raise(WebSocket::State::Connecting);
    log("正在连接到 " + serverUrl + "...");
    ws->connect(serverUrl);
}

void NetworkManager::Disconnect() {
    // Switched off first, as ended() would otherwise plan a new try, whether it runs below or
    // later from closed().
    shouldReconnect = false;
    reconnectAt.reset();
    ws->close();
    // Clears isConnecting when an attempt is given up; left true, it would turn away each later
    // Connect().
    if (State() == WebSocket::State::Closed) ended();  // an open connection tells its end once the server has answered
    log("已断开连接");
}

void NetworkManager::opened() {
    log("已连接到服务器");
    isConnecting = false;
    // Counts the first interval from now. The time of an earlier connection could make a ping due
    // at once.
    lastHeartbeatTime = Time::real();
    OnStateChanged.raise(WebSocket::State::Open);
    OnConnected.raise();
}

void NetworkManager::failed(const std::string& reason) {
    // Must come before ended(), which clears the flag that chooses the words.
    log((isConnecting ? "连接失败: " : "WebSocket错误: ") + reason, Log::error);
    if (isConnecting) ended();         // for a connection that was open, `closed` follows
    OnError.raise(reason);
}

void NetworkManager::closed(int code) {
    log("连接已关闭: " + std::to_string(code));
    ended();
    OnDisconnected.raise();
}

void NetworkManager::ended() {
    isConnecting = false;
    if (shouldReconnect) {
        log("将在 " + std::to_string(reconnectInterval) + " 秒后重连...");
        reconnectAt = Time::real() + reconnectInterval;
    }
    OnStateChanged.raise(WebSocket::State::Closed);
}

// ---- Sending

bool NetworkManager::maySend() const {
    if (!IsConnected()) log("无法发送消息: 未连接到服务器", Log::warn);
    return IsConnected();
}
void NetworkManager::SendText(std::string message) {
    if (!maySend()) return;
    logTraffic("发送消息: ", message.size());
    ws->sendText(std::move(message));
}
void NetworkManager::SendBytes(std::string data) {
    if (!maySend()) return;
    logTraffic("发送二进制数据: ", data.size());
    ws->sendBinary(std::move(data));
}
void NetworkManager::SendObject(std::string json) {
    // Doesn't use maySend(), whose warning is silent while enableDebugLogs is off; this error is
    // logged either way.
    if (!IsConnected()) return Log::error("Not connected to server");
    SendBytes(std::move(json));
}

// ---- Settings

void NetworkManager::SetServerUrl(std::string url) {
    if (IsConnected()) return log("无法修改URL: 已连接到服务器，请先断开连接", Log::warn);
    serverUrl = std::move(url);
    log("服务器URL已更新: " + serverUrl);
}
void NetworkManager::SetReconnectInterval(int seconds) {
    // A try that is already planned keeps its time.
    reconnectInterval = std::max(seconds, 1);
    log("重连间隔已更新: " + std::to_string(reconnectInterval) + " 秒");
}
void NetworkManager::SetHeartbeatInterval(int seconds) {
    heartbeatInterval = std::max(seconds, 5);
    log("心跳间隔已更新: " + std::to_string(heartbeatInterval) + " 秒");
}
void NetworkManager::SetAutoReconnect(bool enable) {
    // False doesn't cancel a try that is already planned; Disconnect() does.
    shouldReconnect = enable;
    log(std::string("自动重连已") + (enable ? "启用" : "禁用"));
}

// ---- The log

void NetworkManager::log(const std::string& text, void (*write)(std::string_view)) const {
    if (enableDebugLogs) write("[WebSocketManager] " + text);  // another class's name
}
// Tells only a message's length: it may carry the account id or a password.
void NetworkManager::logTraffic(const char* what, size_t bytes) const {
    log(std::string("[DEBUG] ") + what + std::to_string(bytes) + " 字节");
}

static const Registered<NetworkManager> entry("NetworkManager");

}  // namespace GameNetwork
