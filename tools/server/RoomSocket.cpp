#include "RoomSocket.h"
#include "Rooms.h"
#include <boost/asio/post.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/websocket.hpp>
#include <deque>
#include <thread>

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = beast::websocket;
using asio::ip::tcp;

namespace {

constexpr size_t kLargestRequest = 4096, kMostWaiting = 1 << 20;  // bytes: of a game's message, and of answers that it hasn't taken
constexpr int kMostSockets = 900, kThreads = 4;        // a process may usually open 1024 files, sockets among them
constexpr std::chrono::seconds kSilence{45};           // without a message, a ping or a pong

using Upgrade = beast::http::request<beast::http::string_body>;
using Executor = asio::io_context::executor_type;

// A thread with its share of the sockets. Web calls are answered on another: messages of a battle must not wait while that one
// writes to the disk.
struct Lane {
    asio::io_context context{1};
    asio::executor_work_guard<Executor> work{context.get_executor()};
    std::jthread thread{[this] { context.run(); }};
};
std::deque<Lane> lanes;

// All but say() and close() runs on its lane.
class RoomSocket : public rooms::Peer, public std::enable_shared_from_this<RoomSocket> {
public:
    RoomSocket(Executor lane, int handle) : lane(lane), socket(lane, tcp::v4(), handle), watch(lane) { ++open; }
    ~RoomSocket() override { --open; }
    static inline std::atomic<int> open = 0;

    void accept(const Upgrade& upgrade) {
        beast::error_code ignored;
        socket.next_layer().set_option(tcp::no_delay(true), ignored);
        socket.control_callback([this](auto, auto) { heard = true; });
        socket.read_message_max(kLargestRequest);
        socket.async_accept(upgrade, [self = shared_from_this()](beast::error_code error) { if (!error) self->read(); });
        watchSilence();
    }

    void say(std::string message) override {
        asio::post(lane, [self = shared_from_this(), message = std::move(message)]() mutable { self->send(std::move(message)); });
    }
    void close() override {
        asio::post(lane, [self = shared_from_this()] { self->cut(); });
    }

private:
    void read() {
        socket.async_read(buffer, [self = shared_from_this()](beast::error_code error, size_t size) {
            if (error) return rooms::lost(*self);
            self->heard = true;
            rooms::hear(*self, {static_cast<const char*>(self->buffer.data().data()), size});
            self->buffer.clear();
            self->read();
        });
    }
    void send(std::string message) {
        if (waitingBytes > kMostWaiting) return cut();  // the game at the other end does not listen
        waitingBytes += message.size();
        waiting.push_back(std::move(message));
        if (waiting.size() == 1) write();
    }
    void write() {
        socket.async_write(asio::buffer(waiting.front()), [self = shared_from_this()](beast::error_code error, size_t) {
            if (error) return self->cut();
            self->waitingBytes -= self->waiting.front().size();
            self->waiting.pop_front();
            if (!self->waiting.empty()) self->write();
        });
    }
    void watchSilence() {
        watch.expires_after(kSilence);
        watch.async_wait([weak = weak_from_this()](beast::error_code) {
            if (const auto self = weak.lock()) std::exchange(self->heard, false) ? self->watchSilence() : self->cut();
        });
    }
    void cut() {
        beast::error_code ignored;
        socket.next_layer().close(ignored);
    }

    const Executor lane;
    websocket::stream<asio::basic_stream_socket<tcp, Executor>, false> socket;  // false: never compressed
    asio::steady_timer watch;
    bool heard = false;                // since the watch last looked
    beast::flat_buffer buffer;
    std::deque<std::string> waiting;
    size_t waitingBytes = 0;
};

}  // namespace

RoomThreads::RoomThreads() { lanes.resize(kThreads); }

// Lanes write to each other's sockets, so all are stopped before any is destroyed.
RoomThreads::~RoomThreads() {
    for (Lane& lane : lanes) lane.context.stop();
    for (Lane& lane : lanes) lane.thread.join();
    lanes.clear();
}

void openRoomSocket(beast::tcp_stream stream, const Upgrade& upgrade) {
    static unsigned turn = 0;
    if (RoomSocket::open >= kMostSockets) return;
    const Executor lane = lanes[turn++ % kThreads].context.get_executor();
    asio::post(lane, [socket = std::make_shared<RoomSocket>(lane, stream.socket().release()), upgrade] { socket->accept(upgrade); });
}
