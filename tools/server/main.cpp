// The game's server for this machine: answers the web calls of the game that runs beside it.
//     server --port N --state FILE
#include "Call.h"
#include "engine/base/Text.h"
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/signal_set.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <iostream>

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using asio::ip::tcp;

namespace {

constexpr uint64_t kLargestBody = 25 << 20;  // a save of 8 MB grows up to threefold by its url-encoding
constexpr int kMostConnections = 64;
constexpr std::chrono::seconds kPatience{30};

struct State {
    std::string file;
    Saved saved;
    int connections = 0;
};

// One connection: a request, its answer, the next request.
class Connection : public std::enable_shared_from_this<Connection> {
public:
    Connection(tcp::socket socket, State& state) : stream(std::move(socket)), state(state) { ++state.connections; }
    ~Connection() { --state.connections; }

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
        if (!error) return say(answered());
        if (error == http::error::end_of_stream) return;  // no more requests
        if (error == http::error::body_limit) return say({413, "too large"}, true);
        if (error.category() == http::make_error_code(http::error::body_limit).category()) say({400, "no HTTP"}, true);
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
            if (message.method() != http::verb::post && message.method() != http::verb::get) throw Refusal{405, "POST or GET"};
            const auto kind = message[http::field::content_type];
            if (!message.body().empty() && !kind.starts_with("application/x-www-form-urlencoded")) throw Refusal{415, "no form"};
            const Form form = readForm(message.body());
            Call call(form, state.saved);
            std::string body = answer(path, form, call);
            if (call.anyChange) save();
            return {200, std::move(body)};
        } catch (const Refusal& refusal) {
            return {refusal.status, refusal.reason};
        } catch (const std::exception& error) {
            std::cerr << error.what() << std::endl;
            return {500, "failed"};
        }
    }

    // What can't be kept has not happened: the game hears of a failure and may ask again.
    void save() {
        try {
            writeSaved(state.file, state.saved);
        } catch (const Failure&) {
            state.saved = readSaved(state.file);
            throw;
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
    State& state;
};

void accept(tcp::acceptor& acceptor, State& state) {
    acceptor.async_accept([&](beast::error_code error, tcp::socket socket) {
        if (error == asio::error::operation_aborted) return;
        if (!error && state.connections < kMostConnections) std::make_shared<Connection>(std::move(socket), state)->read();
        accept(acceptor, state);
    });
}

}  // namespace

int main(int count, char** words) {
    try {
        int port = 18080;              // 0: any free one
        State state{.file = "server.json"};
        for (int i = 1; i < count; i += 2) {
            const std::string_view option = words[i], value = i + 1 < count ? words[i + 1] : "";
            const auto number = text::whole(value);
            if (option == "--port" && number && *number >= 0 && *number < 65536) port = int(*number);
            else if (option == "--state" && !value.empty()) state.file = value;
            else throw Failure("server --port N --state FILE");
        }
        asio::io_context context(1);
        tcp::acceptor acceptor(context, {asio::ip::address_v4::loopback(), uint16_t(port)});
        state.saved = readSaved(state.file);
        asio::signal_set ending(context, SIGINT, SIGTERM);
        ending.async_wait([&](auto, int) { context.stop(); });
        accept(acceptor, state);
        std::cout << "Ready: http://127.0.0.1:" << acceptor.local_endpoint().port() << std::endl;
        context.run();
        return 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << std::endl;
        return 1;
    }
}
