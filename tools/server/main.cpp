// The game's server for this machine: answers the web calls of the game that runs beside it.
//     server --port N --state FILE --clock FILE --ahead HOURS --seed N --tower-key TEXT
// For tests of a bad line. SIGUSR1: the next call that gives or takes goods is done, but not answered. SIGUSR2: the same, and
// from then on all calls hear an error page such as a gateway's, until SIGCONT.
#include "Calendar.h"
#include "Call.h"
#include "RoomSocket.h"
#include "Seasons.h"
#include "config/C.h"
#include "config/SD.h"
#include "core/pure/TowerCryptoHelper.h"
#include "engine/base/Assets.h"
#include "engine/base/Text.h"
#include "online/web/Reply.h"
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/signal_set.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <iostream>
#include <thread>

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using asio::ip::tcp;

namespace {

constexpr uint64_t kLargestBody = 25 << 20;  // a save of 8 MB grows up to threefold by its url-encoding
constexpr int kMostConnections = 64;
constexpr std::chrono::seconds kPatience{30};

// Any web page may let its browser post a form to this machine: such a request has an Origin. And a page whose own domain name
// is made to lead to this machine may even read the answers: then the Host is that name.
bool fromTheGame(const http::fields& head) {
    const beast::string_view host = head[http::field::host], name = host.substr(0, host.find(':'));
    return head.count(http::field::origin) == 0 && (name == "127.0.0.1" || beast::iequals(name, "localhost"));
}

// One connection: a request, its answer, the next request.
class Connection : public std::enable_shared_from_this<Connection> {
public:
    explicit Connection(tcp::socket socket) : stream(std::move(socket)) { ++open; }
    ~Connection() { --open; }
    static inline int open = 0;
    static inline bool losesNext = false, isReplacedThen = false, isReplaced = false;  // by the error page, see the signals above

    void read() {
        request.emplace();
        request->body_limit(kLargestBody);
        stream.expires_after(kPatience);
        http::async_read(stream, buffer, *request, [self = shared_from_this()](beast::error_code error, size_t) {
            self->heard(error);
        });
    }

private:
    void heard(beast::error_code error) {
        if (!error && beast::iequals(request->get()[http::field::upgrade], "websocket") && fromTheGame(request->get()))
            return openRoomSocket(std::move(stream), request->get());
        if (!error && isReplaced) return say({404, "<h1>Not Found</h1>"});
        if (!error) {
            Said said = answered();
            if (!losesNext || request->get().body().find("dealNumber=") == std::string::npos) return say(std::move(said));
            losesNext = false, isReplaced = isReplacedThen;
            return;
        }
        if (error == http::error::end_of_stream) return;  // no more requests
        if (error == http::error::body_limit) return say({413, "too large"}, true);
        const bool isMalformed = error.category() == http::make_error_code(http::error::body_limit).category();
        if (isMalformed) say({400, "no HTTP"}, true);
    }

    struct Said {
        int status;
        std::string body;
    };
    Said answered() {
        const auto& message = request->get();
        const std::string_view target(message.target().data(), message.target().size());
        const std::string_view path = target.substr(0, target.find('?'));
        try {
            if (!fromTheGame(message)) throw Refusal{403, "not for web pages"};
            if (message.method() != http::verb::post && message.method() != http::verb::get) throw Refusal{405, "POST or GET"};
            const auto kind = message[http::field::content_type];
            if (!message.body().empty() && !kind.starts_with("application/x-www-form-urlencoded")) throw Refusal{415, "no form"};
            return {200, answer(path, readForm(message.body()))};
        } catch (const Refusal& refusal) {
            return {refusal.status, (refusal.status == 200 ? "" : kNeverTaken) + refusal.reason};
        } catch (const std::exception& error) {
            std::cerr << error.what() << std::endl;
            return {500, "failed"};
        }
    }

    void say(Said said, bool last = false) {
        reply = {http::status(said.status), 11};
        reply.set(http::field::content_type, "text/plain; charset=utf-8");
        reply.keep_alive(!last && request->get().keep_alive());
        reply.body() = std::move(said.body);
        reply.prepare_payload();
        stream.expires_after(kPatience);
        http::async_write(stream, reply, [self = shared_from_this()](beast::error_code error, size_t) {
            if (error) return;
            if (self->reply.keep_alive()) return self->read();
            self->stream.socket().shutdown(tcp::socket::shutdown_send, error);
        });
    }

    beast::tcp_stream stream;
    beast::flat_buffer buffer;
    std::optional<http::request_parser<http::string_body>> request;
    http::response<http::string_body> reply;
};

void accept(tcp::acceptor& acceptor) {
    acceptor.async_accept([&](beast::error_code error, tcp::socket socket) {
        if (error == asio::error::operation_aborted) return;
        if (!error && Connection::open < kMostConnections) std::make_shared<Connection>(std::move(socket))->read();
        accept(acceptor);
    });
}

// The server of a game that is just closing has the port until that one has ended.
tcp::acceptor listenOn(asio::io_context& context, int port) {
    constexpr int kTries = 30;         // 0.1 s apart
    for (int tries = 1;; ++tries) {
        try {
            return {context, {asio::ip::address_v4::loopback(), uint16_t(port)}};
        } catch (const boost::system::system_error& error) {
            if (error.code() != asio::error::address_in_use || tries == kTries)
                throw Failure("can't take port " + std::to_string(port) + ": " + error.code().message());
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
}

}  // namespace

int main(int count, char** words) {
    try {
        int port = int(text::whole(C::WEB_URL_ROOT.substr(C::WEB_URL_ROOT.rfind(':') + 1)).value());  // 0: any free one
        std::string state = "server.json";
        for (int i = 1; i < count; i += 2) {
            const std::string_view option = words[i], value = i + 1 < count ? words[i + 1] : "";
            const auto number = text::whole(value);
            if (option == "--port" && number && *number >= 0 && *number < 65536) port = int(*number);
            else if (option == "--state" && !value.empty()) state = value;
            else if (option == "--seed" && number) chance().seed(uint32_t(*number));
            else if (option == "--clock" && !value.empty()) followClock(std::string(value));
            else if (option == "--ahead" && number) hoursAhead = int(*number);
            else if (option == "--tower-key" && !value.empty()) TowerCryptoHelper::KeyText = value;  // as the game's setting
            else throw Failure("server --port N --state FILE --clock FILE --ahead HOURS --seed N --tower-key TEXT");
        }
        asio::io_context context(1);
        tcp::acceptor acceptor = listenOn(context, port);  // before openSaved: a server that still closes may yet write that file
        Endpoints::check();
        SD::load(assetFolder() + "/tables");
        loadSeasons(assetFolder() + "/server/calendar.json");
        openSaved(state);
        const RoomThreads roomThreads;
        asio::signal_set ending(context, SIGINT, SIGTERM);
        ending.async_wait([&](auto, int) { context.stop(); });
        asio::signal_set troubles(context, SIGUSR1, SIGUSR2, SIGCONT);
        std::function<void()> awaitTrouble = [&] {
            troubles.async_wait([&](auto error, int signal) {
                if (error) return;
                Connection::losesNext = signal != SIGCONT;
                Connection::isReplacedThen = signal == SIGUSR2;
                Connection::isReplaced = false;
                awaitTrouble();
            });
        };
        awaitTrouble();
        accept(acceptor);
        std::cout << "Ready: http://127.0.0.1:" << acceptor.local_endpoint().port() << std::endl;
        context.run();
        return 0;
    } catch (const std::exception& error) {
        std::cerr << "The server can't go on: " << error.what() << std::endl;
        return 1;
    }
}
