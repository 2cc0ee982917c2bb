#define BOOST_ASIO_HAS_CO_AWAIT 1  // this Boost does not know that clang has coroutines
#define BOOST_ASIO_HAS_STD_COROUTINE 1
#include "engine/net/WebSocket.h"
#include "engine/net/Certificates.h"
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = beast::websocket;
using asio::use_awaitable;
using boost::system::system_error;

namespace {

constexpr auto kHandshakeTime = std::chrono::seconds(10);  // for each of: connecting, greeting, closing
constexpr auto kSilentTime = std::chrono::seconds(30);     // without a sign of the server, pings included
constexpr char kOurPing[] = "all said?";                   // tells catchUp()'s pings from the library's own, which are empty

struct Address {
    bool secure;
    std::string name;              // host and port as the url has them
    std::string host, port, path;
};

Address parsed(std::string_view url) {
    Address to{.secure = url.starts_with("wss://")};
    if (!to.secure && !url.starts_with("ws://")) throw Failure("not a web socket's address");
    url.remove_prefix(to.secure ? 6 : 5);
    url = url.substr(0, url.find('#'));
    const size_t pathAt = std::min(url.find_first_of("/?"), url.size());
    to.path = url.substr(pathAt);
    if (!to.path.starts_with('/')) to.path.insert(0, "/");
    to.name = url.substr(0, pathAt);

    const size_t colon = to.name.rfind(':');
    const bool hasPort = colon != std::string::npos && to.name.find(']', colon) == std::string::npos;
    to.host = to.name.substr(0, hasPort ? colon : std::string::npos);
    to.port = hasPort ? to.name.substr(colon + 1) : to.secure ? "443" : "80";
    if (to.host.starts_with('[') && to.host.ends_with(']')) to.host = to.host.substr(1, to.host.size() - 2);
    if (to.host.empty()) throw Failure("not a web socket's address");
    return to;
}

struct Outgoing {
    enum Kind { Text, Binary, Close, Ping } kind;
    std::string bytes;  // of a Close: the reason
    int code = 0;       // of a Close
};

struct News {
    enum Kind { Opened, Received, Failed, Closed } kind;
    std::string text;   // what was received; of the last two the reason
    int code = 0;       // of Closed
};

// The connection itself, in the clear or enciphered. Used by the worker thread alone.
class Wire {
public:
    virtual ~Wire() = default;
    virtual asio::awaitable<void> open(asio::ip::tcp::resolver::results_type places) = 0;
    virtual asio::awaitable<std::string> read() = 0;
    virtual asio::awaitable<void> write(const Outgoing& message) = 0;
    virtual websocket::close_reason reason() = 0;  // the server's, once it has closed
    virtual void cut() = 0;
    std::function<void()> ponged;                  // called when the server answers one of our pings
};

template <class Layer>  // what the web socket speaks through: a plain or an enciphered stream
class WireOf final : public Wire {
public:
    template <class... Arguments>
    explicit WireOf(Address to, Arguments&&... arguments) : to(std::move(to)), stream(std::forward<Arguments>(arguments)...) {}

    asio::awaitable<void> open(asio::ip::tcp::resolver::results_type places) override {
        beast::tcp_stream& tcp = beast::get_lowest_layer(stream);
        tcp.expires_after(kHandshakeTime);
        co_await tcp.async_connect(places, use_awaitable);
        tcp.socket().set_option(asio::ip::tcp::no_delay(true));
        if constexpr (!std::is_same_v<Layer, beast::tcp_stream>) {
            auto& cipher = stream.next_layer();
            boost::system::error_code noAddress;  // then the host is a name
            asio::ip::make_address(to.host, noAddress);
            if (noAddress) SSL_set_tlsext_host_name(cipher.native_handle(), to.host.c_str());
            cipher.set_verify_callback(asio::ssl::host_name_verification(to.host));
            co_await cipher.async_handshake(asio::ssl::stream_base::client, use_awaitable);
        }
        tcp.expires_never();  // the web socket has clocks of its own
        stream.set_option(websocket::stream_base::timeout{kHandshakeTime, kSilentTime, true});  // true: pings a silent server
        stream.control_callback([this](websocket::frame_type kind, beast::string_view payload) {
            if (kind == websocket::frame_type::pong && payload == kOurPing) ponged();
        });
        co_await stream.async_handshake(to.name, to.path, use_awaitable);
    }
    asio::awaitable<std::string> read() override {
        beast::flat_buffer buffer;
        co_await stream.async_read(buffer, use_awaitable);
        co_return beast::buffers_to_string(buffer.data());
    }
    asio::awaitable<void> write(const Outgoing& message) override {
        if (message.kind == Outgoing::Close) {
            co_await stream.async_close({websocket::close_code(message.code), message.bytes}, use_awaitable);
            co_return;
        }
        if (message.kind == Outgoing::Ping) co_return co_await stream.async_ping(kOurPing, use_awaitable);
        stream.binary(message.kind == Outgoing::Binary);
        co_await stream.async_write(asio::buffer(message.bytes), use_awaitable);
    }
    websocket::close_reason reason() override { return stream.reason(); }
    void cut() override { beast::get_lowest_layer(stream).close(); }

private:
    Address to;
    websocket::stream<Layer> stream;
};

}  // namespace

// One connection, from the attempt to its end. The worker thread talks, the main thread hears of it in frame().
struct WebSocket::Link : std::enable_shared_from_this<Link> {
    // ---- The main thread's
    WebSocket* socket = nullptr;  // none: nobody listens any more
    State state = State::Connecting;
    static std::vector<std::shared_ptr<Link>> all;

    // ---- Both threads'
    std::mutex lock;              // of the news and the pongs
    std::condition_variable told; // that one of them has come
    std::vector<News> news;       // not raised as events yet
    int pongs = 0;                // answers to our pings so far
    void tell(News what) {
        const std::lock_guard held(lock);
        news.push_back(std::move(what));
        told.notify_one();
    }

    // ---- The worker's
    std::unique_ptr<Wire> wire;
    std::deque<Outgoing> queue;
    bool writing = false;         // writeAll() is running
    bool dropped = false;         // the game gave up while it was still connecting

    asio::awaitable<void> live(std::string url, std::string trustedFile);
    asio::awaitable<void> converse(Address to, const std::string& trustedFile, bool& opened);
    asio::awaitable<void> writeAll();

    // ---- Asked by the main thread, done by the worker
    void start(std::string url);
    void send(Outgoing message);
    void drop();
    void catchUp(std::chrono::steady_clock::time_point last);
};

namespace {

struct Network {
    asio::io_context context{1};
    asio::executor_work_guard<asio::io_context::executor_type> work{context.get_executor()};
    std::thread thread{[this] { context.run(); }};
};
Network& network() {
    static Network* network = new Network;  // outlives whatever still holds a connection at the end
    static const struct Stop {
        ~Stop() {
            network->context.stop();
            network->thread.join();
        }
    } stop;
    return *network;
}

}  // namespace

// ---- The worker's side

asio::awaitable<void> WebSocket::Link::converse(Address to, const std::string& trustedFile, bool& opened) {
    asio::io_context& context = network().context;
    asio::ip::tcp::resolver resolver(context);
    const auto places = co_await resolver.async_resolve(to.host, to.port, use_awaitable);
    if (dropped) co_return;

    std::optional<asio::ssl::context> trust;
    if (to.secure) {
        trust.emplace(asio::ssl::context::tls_client);
        trust->set_default_verify_paths();
        if (!trustedFile.empty()) trust->load_verify_file(trustedFile);
        trust->set_verify_mode(asio::ssl::verify_peer);
        wire = std::make_unique<WireOf<beast::ssl_stream<beast::tcp_stream>>>(to, context, *trust);
    } else {
        wire = std::make_unique<WireOf<beast::tcp_stream>>(to, context);
    }
    wire->ponged = [this] {
        const std::lock_guard held(lock);
        ++pongs;
        told.notify_one();
    };
    co_await wire->open(places);
    opened = true;
    tell({News::Opened});
    for (;;) tell({News::Received, co_await wire->read()});
}

asio::awaitable<void> WebSocket::Link::live(std::string url, std::string trustedFile) {
    const auto self = shared_from_this();
    bool opened = false;
    try {
        co_await converse(parsed(url), trustedFile, opened);
    } catch (const system_error& error) {
        // When the game closes the connection, the server's answer may not reach the reading: then only the reason tells.
        const websocket::close_reason reason = opened ? wire->reason() : websocket::close_reason{};
        if (reason.code || error.code() == websocket::error::closed) {
            const int code = reason.code ? reason.code : int(websocket::close_code::no_status);
            tell({News::Closed, std::string(reason.reason.data(), reason.reason.size()), code});
            co_return;
        }
        tell({News::Failed, error.code().message()});
    } catch (const std::exception& error) {
        tell({News::Failed, error.what()});
    }
    if (opened) tell({News::Closed, {}, int(websocket::close_code::abnormal)});
}

asio::awaitable<void> WebSocket::Link::writeAll() {
    const auto self = shared_from_this();
    try {
        while (!queue.empty()) {
            const Outgoing message = std::move(queue.front());
            queue.pop_front();
            co_await wire->write(message);
        }
    } catch (const std::exception&) {
        queue.clear();  // the reading side tells of the connection's end
    }
    writing = false;
}

// ---- The main thread's side

void WebSocket::Link::start(std::string url) {
    asio::co_spawn(network().context, [self = shared_from_this(), url = std::move(url), trusted = Certificates::trustedFile()] {
        return self->live(url, trusted);
    }, asio::detached);
}

void WebSocket::Link::send(Outgoing message) {
    asio::post(network().context, [self = shared_from_this(), message = std::move(message)]() mutable {
        self->queue.push_back(std::move(message));
        if (std::exchange(self->writing, true)) return;
        asio::co_spawn(network().context, [self] { return self->writeAll(); }, asio::detached);
    });
}

void WebSocket::Link::drop() {
    asio::post(network().context, [self = shared_from_this()] {
        self->dropped = true;
        if (self->wire) self->wire->cut();
    });
}

// A server answers a ping after it has read all before it. It may have more to write by then: so it is asked until a
// ping brings nothing new.
void WebSocket::Link::catchUp(std::chrono::steady_clock::time_point last) {
    std::unique_lock held(lock);
    const auto over = [this] { return !news.empty() && news.back().kind == News::Closed; };
    if (state == State::Connecting) told.wait_until(held, last, [this] { return !news.empty(); });
    if (state == State::Closing) told.wait_until(held, last, over);
    while (state == State::Open) {
        const size_t known = news.size();
        const int before = pongs;
        send({Outgoing::Ping});
        if (!told.wait_until(held, last, [&] { return pongs > before || over(); }) || over() || news.size() == known) return;
    }
}

std::vector<std::shared_ptr<WebSocket::Link>> WebSocket::Link::all;

WebSocket::WebSocket(Object& owner) : owner(owner) {}
WebSocket::~WebSocket() { leave(); }

// Ends the connection, if there is one, without an event. An open one still says goodbye to its server.
void WebSocket::leave() {
    if (!link) return;
    if (link->state == State::Open) link->send({Outgoing::Close, {}, int(websocket::close_code::going_away)});
    else if (link->state == State::Connecting) link->drop();
    link->socket = nullptr;
    link.reset();
}

void WebSocket::connect(std::string url) {
    leave();
    link = std::make_shared<Link>();
    link->socket = this;
    Link::all.push_back(link);
    link->start(std::move(url));
}

void WebSocket::sendText(std::string text) {
    if (state() == State::Open) link->send({Outgoing::Text, std::move(text)});
}
void WebSocket::sendBinary(std::string bytes) {
    if (state() == State::Open) link->send({Outgoing::Binary, std::move(bytes)});
}

void WebSocket::close(int code, std::string reason) {
    if (state() == State::Connecting) return leave();
    if (state() != State::Open) return;
    size_t length = std::min(reason.size(), websocket::reason_string{}.max_size());
    while (length < reason.size() && (reason[length] & 0xC0) == 0x80) --length;  // never half a character
    reason.resize(length);
    link->state = State::Closing;
    link->send({Outgoing::Close, std::move(reason), code});
}

WebSocket::State WebSocket::state() const { return link ? link->state : State::Closed; }

void WebSocket::hear(Link& from) {
    std::vector<News> news;
    {
        const std::lock_guard held(from.lock);
        news.swap(from.news);
    }
    for (News& what : news) {
        WebSocket* socket = from.socket;  // a listener may connect anew
        if (!socket || !socket->owner) return;
        switch (what.kind) {
            case News::Opened:
                from.state = State::Open;
                socket->opened.raise();
                break;
            case News::Received: socket->received.raise(std::move(what.text)); break;
            case News::Failed:
                if (from.state == State::Connecting) from.state = State::Closed;
                socket->failed.raise(std::move(what.text));
                break;
            case News::Closed:
                from.state = State::Closed;
                socket->closed.raise(what.code, std::move(what.text));
                break;
        }
    }
}

void WebSocket::catchUp(double seconds) {
    const auto last = std::chrono::steady_clock::now() + std::chrono::milliseconds(int64_t(seconds * 1000));
    for (const auto& link : Link::all)
        if (link->socket) link->catchUp(last);
}

void WebSocket::frame() {
    const auto all = Link::all;
    for (const auto& link : all) {
        hear(*link);
        if (link->socket && !link->socket->owner) link->socket->leave();
    }
    std::erase_if(Link::all, [](const auto& link) { return !link->socket || link->state == State::Closed; });
}
