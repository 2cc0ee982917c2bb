#pragma once
#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/websocket.hpp>

// One end of a WebSocket on this machine, which waits for each thing it does.
struct Wire {
    using tcp = boost::asio::ip::tcp;
    boost::asio::io_context context;
    boost::beast::websocket::stream<tcp::socket> socket{context};

    Wire() = default;
    explicit Wire(int port, boost::asio::io_context* shared = nullptr) : socket(shared ? *shared : context) {
        socket.next_layer().connect({boost::asio::ip::address_v4::loopback(), uint16_t(port)});
        socket.next_layer().set_option(tcp::no_delay(true));
        socket.handshake("127.0.0.1", "/");
    }
    void say(const std::string& message) { socket.write(boost::asio::buffer(message)); }
    std::string hear() {               // "closed" once the connection has ended
        boost::beast::flat_buffer buffer;
        boost::beast::error_code error;
        socket.read(buffer, error);
        return error ? "closed" : boost::beast::buffers_to_string(buffer.data());
    }
    std::string hear(const std::string& action) {      // skips all messages but that one
        for (;;)
            if (std::string heard = hear(); heard == "closed" || heard.starts_with("{\"action\":\"" + action + "\"")) return heard;
    }
};
