#include "RoomSocket.h"
#include "Rooms.h"
#include <boost/beast/core.hpp>
#include <boost/beast/websocket.hpp>
#include <deque>

namespace beast = boost::beast;
namespace websocket = beast::websocket;

namespace {

constexpr size_t kLargestMessage = 4096, kLongestQueue = 4096;
constexpr int kMostSockets = 900;

class RoomSocket : public rooms::Peer, public std::enable_shared_from_this<RoomSocket> {
public:
    explicit RoomSocket(beast::tcp_stream stream) : socket(std::move(stream)) { ++open; }
    ~RoomSocket() override { --open; }
    static inline int open = 0;

    void accept(const beast::http::request<beast::http::string_body>& upgrade) {
        beast::error_code ignored;
        socket.next_layer().expires_never();
        socket.next_layer().socket().set_option(boost::asio::ip::tcp::no_delay(true), ignored);
        socket.set_option(websocket::stream_base::timeout::suggested(beast::role_type::server));
        socket.read_message_max(kLargestMessage);
        socket.async_accept(upgrade, [self = shared_from_this()](beast::error_code error) { if (!error) self->read(); });
    }

    void say(std::string message) override {
        if (waiting.size() >= kLongestQueue) return close();  // he does not listen
        waiting.push_back(std::move(message));
        if (waiting.size() == 1) write();
    }
    void close() override { socket.next_layer().close(); }

private:
    void read() {
        socket.async_read(buffer, [self = shared_from_this()](beast::error_code error, size_t) {
            if (error) return rooms::lost(*self);
            rooms::hear(*self, beast::buffers_to_string(self->buffer.data()));
            self->buffer.clear();
            self->read();
        });
    }
    void write() {
        socket.async_write(boost::asio::buffer(waiting.front()), [self = shared_from_this()](beast::error_code error, size_t) {
            if (error) return self->close();
            self->waiting.pop_front();
            if (!self->waiting.empty()) self->write();
        });
    }

    websocket::stream<beast::tcp_stream> socket;
    beast::flat_buffer buffer;
    std::deque<std::string> waiting;
};

}  // namespace

void openRoomSocket(beast::tcp_stream stream, const beast::http::request<beast::http::string_body>& upgrade) {
    if (RoomSocket::open < kMostSockets) std::make_shared<RoomSocket>(std::move(stream))->accept(upgrade);
}
