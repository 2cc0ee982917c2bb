#pragma once
#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/http/message.hpp>
#include <boost/beast/http/string_body.hpp>

// Takes over a connection that asked to become a WebSocket, and joins it to the rooms.
void openRoomSocket(boost::beast::tcp_stream stream, const boost::beast::http::request<boost::beast::http::string_body>& upgrade);

// The threads of the room sockets run as long as this lives.
struct RoomThreads {
    RoomThreads();
    ~RoomThreads();
};
