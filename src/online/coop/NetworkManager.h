#pragma once
#include "engine/base/Log.h"
#include "engine/data/FieldList.h"
#include "engine/net/WebSocket.h"
#include <optional>

namespace GameNetwork {

// The one connection to the room server. It outlives scenes; its clocks are real time, so a paused game stays connected.
class NetworkManager : public Component {
public:
    static NetworkManager& Instance();                 // on the GameManager's object, made by the game's settings

    std::string serverUrl;
    bool autoConnectOnStart = false;
    int reconnectInterval = 5, heartbeatInterval = 30;  // s
    bool enableDebugLogs = true;
    FIELDS(serverUrl, autoConnectOnStart, reconnectInterval, heartbeatInterval, enableDebugLogs)

    Event<> OnConnected, OnDisconnected;
    Event<std::string> OnError, OnMessageReceived;
    Event<WebSocket::State> OnStateChanged;

    WebSocket::State State() const { return ws->state(); }
    bool IsConnected() const { return State() == WebSocket::State::Open; }
    bool IsConnecting() const { return isConnecting; }
    void Connect();
    void Disconnect();

    // What is sent while there is no connection is lost.
    void SendText(std::string message);
    void SendBytes(std::string data);
    void SendObject(std::string json);                 // a request: it goes as bytes, and to lose it is an error

    void SetServerUrl(std::string url);
    void SetReconnectInterval(int seconds);
    void SetHeartbeatInterval(int seconds);
    void SetAutoReconnect(bool enable);

    void made() override;
    void started() override;
    void frame() override;

private:
    void opened();
    void failed(const std::string& reason);
    void closed(int code);
    void ended();
    bool maySend() const;
    void log(const std::string& text, void (*write)(std::string_view) = Log::debug) const;
    void logTraffic(const char* what, size_t bytes) const;

    std::optional<WebSocket> ws;
    bool isConnecting = false, shouldReconnect = false;
    double lastHeartbeatTime = 0;
    std::optional<double> reconnectAt;
};

}  // namespace GameNetwork
