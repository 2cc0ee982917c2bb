/*
 * Runs the test server on threads of its own, so a test can drive its client by frames meanwhile.
 * Work's first thread accepts connections and starts a thread for each, where serve() reads
 * requests and answer() replies by path, or talk() takes over after a web socket upgrade. The
 * lists and flags shared between threads are guarded by lock. Destruction shuts the sockets down
 * before joining, since the threads sit in blocking calls.
 */
#include "engine/net/Server.h"
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <condition_variable>
#include <filesystem>
#include <mutex>
#include <openssl/pem.h>
#include <openssl/x509v3.h>
#include <thread>
#include <unistd.h>

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using asio::ip::tcp;

namespace {

// A key and a certificate that nobody has signed but itself, both in one file.
void writeCertificate(const std::string& path) {
    EVP_PKEY* key = EVP_EC_gen("P-256");
    X509* certificate = X509_new();
    X509_set_version(certificate, 2);
    ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
    X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
    X509_set_pubkey(certificate, key);
    X509_NAME* name = X509_get_subject_name(certificate);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("test server"), -1, -1, 0);
    X509_set_issuer_name(certificate, name);
    X509_EXTENSION* address = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "IP:127.0.0.1");
    X509_add_ext(certificate, address, -1);
    // Signing comes last because the signature covers the fields and the extension set above.
    X509_sign(certificate, key, EVP_sha256());

    FILE* file = std::fopen(path.c_str(), "w");
    PEM_write_PrivateKey(file, key, nullptr, nullptr, 0, nullptr, nullptr);
    PEM_write_X509(file, certificate);
    std::fclose(file);
    // X509_add_ext() stored a copy and X509_set_pubkey() took its own reference, so these are
    // still ours to free.
    X509_EXTENSION_free(address);
    X509_free(certificate);
    EVP_PKEY_free(key);
}

}  // namespace

struct Server::Work {
    bool secure;
    std::string certificate;
    asio::io_context context;
    asio::ssl::context tls{asio::ssl::context::tls_server};
    // Port 0 lets the system choose a free one; http() asks the acceptor which it was.
    tcp::acceptor acceptor{context, {asio::ip::address_v4::loopback(), 0}};
    std::mutex lock;                   // of what follows
    std::condition_variable changed;
    bool stopping = false, released = false;
    std::vector<std::string> messages;
    std::vector<int> lines;            // open sockets, to end them with the server
    std::vector<std::thread> threads;  // one for each connection
    std::atomic<int> vanished = 0;

    explicit Work(bool secure) : secure(secure) {
        if (secure) {
            static int count = 0;
            // Process id and counter keep the files of parallel runs and of several servers in one
            // run apart.
            certificate = std::filesystem::temp_directory_path() / ("server-" + std::to_string(getpid()) + "-" + std::to_string(++count) + ".pem");
            writeCertificate(certificate);
            tls.use_certificate_chain_file(certificate);
            tls.use_private_key_file(certificate, asio::ssl::context::pem);
        }
        threads.emplace_back([this] { accept(); });
    }
    ~Work() {
        {
            const std::lock_guard held(lock);
            // Set under the lock, so accept() has either listed its socket already, and it is shut
            // down here, or will see stopping and start no thread. released frees a handler that
            // still waits in /slow.
            stopping = released = true;
            for (const int line : lines) ::shutdown(line, SHUT_RDWR);
        }
        changed.notify_all();
        ::shutdown(acceptor.native_handle(), SHUT_RDWR);
        // After construction only the accepting thread adds to threads. Once it has ended, the
        // vector stays as it is and can be walked without the lock, which the handlers need in
        // order to finish.
        threads.front().join();
        for (size_t i = 1; i < threads.size(); ++i) threads[i].join();
        if (secure) std::filesystem::remove(certificate);
    }

    void accept() {
        for (;;) {
            beast::error_code error;
            tcp::socket socket = acceptor.accept(error);
            if (error) return;
            const std::lock_guard held(lock);
            if (stopping) return;
            lines.push_back(socket.native_handle());
            threads.emplace_back([this, socket = std::move(socket)]() mutable {
                const int line = socket.native_handle();
                try { welcome(socket); } catch (const std::exception&) {}  // the other side may leave at any time
                // Unlisted and closed under one hold of the lock, so the destructor cannot shut
                // down a number that the system has already given to another socket.
                const std::lock_guard held(lock);
                std::erase(lines, line);
                beast::error_code ignored;
                socket.close(ignored);
            });
        }
    }

    void welcome(tcp::socket& socket) {
        if (!secure) return serve(socket);
        asio::ssl::stream<tcp::socket&> stream(socket, tls);
        stream.handshake(asio::ssl::stream_base::server);
        serve(stream);
    }

    template <class Stream>
    void serve(Stream& stream) {
        // Kept across requests, since a read may already take in bytes of the next one.
        beast::flat_buffer buffer;
        for (;;) {
            http::request_parser<http::string_body> parser;
            parser.body_limit(64 << 20);
            http::read(stream, buffer, parser);
            if (websocket::is_upgrade(parser.get())) return talk(stream, parser.get());
            if (!answer(stream, parser.get())) return;
        }
    }

    template <class Stream>
    bool answer(Stream& stream, const http::request<http::string_body>& request) {
        const std::string path(request.target());
        http::response<http::string_body> reply(http::status::ok, 11);
        // The comma counts first and then yields false, on which serve() returns and the
        // connection closes without a reply.
        if (path == "/vanish") return ++vanished, false;
        if (path == "/cut") {
            asio::write(stream, asio::buffer(std::string("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nsuccess")));
            return false;
        }
        if (path == "/slow") {
            std::unique_lock held(lock);
            // released stays true, so after one release() later requests for /slow are answered at
            // once.
            changed.wait(held, [this] { return released; });
        }
        if (path.starts_with("/status/")) {
            reply.result(unsigned(std::stoi(path.substr(8))));
            reply.body() = "sorry";
        } else if (path.starts_with("/to/")) {
            reply.result(http::status::temporary_redirect);
            reply.set(http::field::location, path.substr(4));
        } else if (path == "/large") {
            reply.body() = std::string(17 << 20, 'x');
        } else {
            reply.body() = std::string(request.method_string()) + ' ' + request.body();
        }
        reply.prepare_payload();
        http::write(stream, reply);
        return true;
    }

    template <class Stream>
    void talk(Stream& stream, const http::request<http::string_body>& request) {
        websocket::stream<Stream&> line(stream);
        line.accept(request);
        for (;;) {
            // A new buffer for each message, since read() appends to what is there.
            beast::flat_buffer buffer;
            line.read(buffer);
            const std::string text = beast::buffers_to_string(buffer.data());
            {
                const std::lock_guard held(lock);
                messages.push_back(text);
            }
            // Returns without a close frame, so to the client the line just breaks off.
            if (text == "break") return;
            if (text.starts_with("leave ")) {
                // For "leave 4001 bye" end is 10: stoi() reads 4001 and stops at the space, and
                // the reason is what follows it, "bye".
                const size_t end = text.find(' ', 6);
                return line.close({websocket::close_code(std::stoi(text.substr(6, end))), text.substr(end + 1)});
            }
            if (text.starts_with("burst ")) {
                for (int i = 1; i <= std::stoi(text.substr(6)); ++i) line.write(asio::buffer(std::to_string(i)));
                continue;
            }
            line.text(line.got_text());
            line.write(asio::buffer((line.got_text() ? "text " : "binary ") + text));
        }
    }
};

Server::Server(bool secure) : work(std::make_unique<Work>(secure)) {}
Server::~Server() = default;

std::string Server::http(const std::string& path) const {
    return (work->secure ? "https://127.0.0.1:" : "http://127.0.0.1:") + std::to_string(work->acceptor.local_endpoint().port()) + path;
}
// Only the first four letters are cut, so the s of https stays and makes wss.
std::string Server::web() const { return "ws" + http("/room").substr(4); }
const std::string& Server::certificateFile() const { return work->certificate; }
void Server::release() {
    {
        const std::lock_guard held(work->lock);
        work->released = true;
    }
    work->changed.notify_all();
}
int Server::vanished() const { return work->vanished; }
std::vector<std::string> Server::messages() const {
    const std::lock_guard held(work->lock);
    return work->messages;
}
