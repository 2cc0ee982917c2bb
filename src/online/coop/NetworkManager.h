#pragma once
#include "engine/base/Log.h"
#include "engine/data/FieldList.h"
#include "engine/net/WebSocket.h"
#include <optional>

namespace GameNetwork {

// The one connection to the room server. It outlives scenes; its clocks are real time, so a paused game stays connected.
class NetworkManager : public Component {
public:
    static NetworkManager& Instance();                 // on the GameManager's object; made at the first call, as the settings say

    std::string serverUrl;             // ws:// or wss://
    bool autoConnectOnStart = false;
    int reconnectInterval = 5, heartbeatInterval = 30;  // s
    bool enableDebugLogs = true;       // without it nothing is logged but a lost request
    FIELDS(serverUrl, autoConnectOnStart, reconnectInterval, heartbeatInterval, enableDebugLogs)

    Event<> OnConnected, OnDisconnected;               // OnDisconnected: only for a connection that was open
    Event<std::string> OnError, OnMessageReceived;     // the reason; the message
    Event<WebSocket::State> OnStateChanged;

    WebSocket::State State() const { return ws->state(); }
    bool IsConnected() const { return State() == WebSocket::State::Open; }
    bool IsConnecting() const { return isConnecting; }
    void Connect();
    void Disconnect();

    // What is sent while there is no connection is lost, with a warning in the log.
    void SendText(std::string message);
    void SendBytes(std::string data);
    void SendObject(std::string json);                 // a request, sent as bytes; a lost one is logged as an error

    void SetServerUrl(std::string url);
    void SetReconnectInterval(int seconds);            // 1 at least
    void SetHeartbeatInterval(int seconds);            // 5 at least
    // Off until it is called, and again after Disconnect(). The game leaves it off: its lobby connects again by itself, and a
    // battle ends with its connection.
    void SetAutoReconnect(bool enable);

    void made() override;
    void started() override;
    void frame() override;

private:
    void opened();
    void failed(const std::string& reason);
    void closed(int code);
    void ended();                                      // a connection, or an attempt at one
    bool maySend() const;                              // logs a warning when it may not
    void log(const std::string& text, void (*write)(std::string_view) = Log::debug) const;
    void logTraffic(const char* what, size_t bytes) const;

    std::optional<WebSocket> ws;
    bool isConnecting = false, shouldReconnect = false;
    double lastHeartbeatTime = 0;                      // real time, as is the next
    std::optional<double> reconnectAt;
};

}  // namespace GameNetwork
