/*
 * A small HTTP server on this machine that notes what it is asked and gives the answers a test has
 * set. One thread takes the connections in turn, while the test calls the methods of Recorder from
 * its own; the two meet in Work under its lock. A request is noted before its reply goes out, so a
 * client that has its answer can count on take() to know of it.
 */
#include "support/Recorder.h"
#include "engine/base/Text.h"
#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <map>
#include <mutex>
#include <thread>

namespace asio = boost::asio;
namespace http = boost::beast::http;
using asio::ip::tcp;

// Makes a form readable for comparison: "a=1&b=%32" becomes "a=1 b=2". Expects two hex digits
// after a percent sign and leaves a plus as it is.
static std::string decoded(std::string_view form) {
    std::string text;
    for (size_t i = 0; i < form.size(); ++i) {
        if (form[i] == '%') text += char(std::stoi(std::string(form.substr(i + 1, 2)), nullptr, 16)), i += 2;
        else text += form[i] == '&' ? ' ' : form[i];
    }
    return text;
}

struct Recorder::Work {
    asio::io_context context;
    // Port 0 lets the system choose a free one, which root() then reads back.
    tcp::acceptor acceptor{context, {asio::ip::address_v4::loopback(), 0}};
    std::mutex lock;                   // of what follows
    std::string last;
    std::map<std::string, std::string> lastByPath;
    int status = 200;
    std::string body;
    std::chrono::duration<double> time{0};
    std::map<std::string, std::string> byPath;
    bool stopping = false;
    std::thread thread;

    void run() {
        for (;;) {
            tcp::socket socket(context);
            acceptor.accept(socket);
            // Looked at only after accept, which blocks; the destructor has to connect once to get
            // the thread here.
            if (std::lock_guard held(lock); stopping) return;
            boost::beast::error_code error;
            boost::beast::flat_buffer buffer;
            http::request_parser<http::string_body> request;
            http::read(socket, buffer, request, error);
            if (error) continue;
            http::response<http::string_body> reply{http::status::ok, 11};
            std::chrono::duration<double> taken{0};
            {
                const std::lock_guard held(lock);
                // The whole target, with its query if there is one, is the key for notes and
                // answers.
                const std::string path(request.get().target());
                taken = time;
                last = std::string(request.get().method_string()) + " " + path;
                if (!request.get().body().empty()) last += " " + decoded(request.get().body());
                lastByPath[path] = last;
                const auto own = byPath.find(path);
                // An answer set for a path comes with 200, whatever status is set for the rest.
                reply.result(own == byPath.end() ? unsigned(status) : 200);
                reply.body() = own == byPath.end() ? body : own->second;
            }
            // Waits without the lock, so the test can go on setting and taking while a slow reply
            // is under way.
            std::this_thread::sleep_for(taken);
            reply.keep_alive(false);
            reply.prepare_payload();
            http::write(socket, reply, error);
            socket.shutdown(tcp::socket::shutdown_both, error);
        }
    }
};

Recorder::Recorder() : work(std::make_unique<Work>()) {
    work->thread = std::thread([this] { work->run(); });
}
Recorder::~Recorder() {
    {
        // Released before the join: the thread needs the lock to see the flag, and would otherwise
        // wait for it without end.
        const std::lock_guard held(work->lock);
        work->stopping = true;
    }
    asio::io_context context;
    tcp::socket(context).connect(work->acceptor.local_endpoint());
    work->thread.join();
}
std::string Recorder::root() const { return "http://127.0.0.1:" + std::to_string(work->acceptor.local_endpoint().port()); }
// Gives the last request and forgets the notes of the paths too; empty if none came since.
std::string Recorder::take() {
    const std::lock_guard held(work->lock);
    work->lastByPath.clear();
    return std::exchange(work->last, "");
}
// Forgets only this path's note; the last request stays for the other take().
std::string Recorder::take(const std::string& path) {
    const std::lock_guard held(work->lock);
    return std::exchange(work->lastByPath[path], "");
}
void Recorder::needs(double seconds) {
    const std::lock_guard held(work->lock);
    work->time = std::chrono::duration<double>(seconds);
}
void Recorder::answers(int status, std::string body) {
    const std::lock_guard held(work->lock);
    work->status = status;
    work->body = std::move(body);
}
void Recorder::answers(const std::string& path, std::string body) {
    const std::lock_guard held(work->lock);
    work->byPath[path] = std::move(body);
}
