#pragma once
#include "engine/net/WebSocket.h"
#include <optional>

namespace GameNetwork {

// The one connection to the room server. It outlives scenes; its clocks are real time, so a paused game stays connected.
class NetworkManager : public Component {
public:
    static NetworkManager& Instance();

    Event<> OnConnected, OnDisconnected;
    Event<std::string> OnError, OnMessageReceived;
    Event<WebSocket::State> OnStateChanged;

    WebSocket::State State() const { return ws->state(); }
    bool IsConnected() const { return State() == WebSocket::State::Open; }
    bool IsConnecting() const { return State() == WebSocket::State::Connecting; }
    void Connect();
    void Disconnect();
    void SendText(std::string message);                // both are lost while there is no connection
    void SendBytes(std::string data);

    void SetServerUrl(std::string url);
    void SetReconnectInterval(int seconds) { reconnectInterval = std::max(seconds, 1); }
    void SetHeartbeatInterval(int seconds) { heartbeatInterval = std::max(seconds, 5); }
    void SetAutoReconnect(bool enable) { shouldReconnect = enable; }

    void made() override;
    void frame() override;

private:
    void ended();
    bool maySend() const;

    std::optional<WebSocket> ws;
    std::string serverUrl;
    int reconnectInterval = 5, heartbeatInterval = 30;  // s
    bool shouldReconnect = false;
    double lastHeartbeatTime = 0;
    std::optional<double> reconnectAt;
};

}  // namespace GameNetwork
