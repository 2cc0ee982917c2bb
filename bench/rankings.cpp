// How long a running server takes to answer an upload, a list and the own place, once 10,000 accounts are ranked.
// They stay in its file: give it one of its own.
//     bench_rankings PORT
#include <algorithm>
#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <iostream>

namespace http = boost::beast::http;
using Watch = std::chrono::steady_clock;
using boost::asio::ip::tcp;

constexpr int kAccounts = 10'000, kTries = 500;

void post(tcp::socket& server, const char* path, std::string form) {
    http::request<http::string_body> request{http::verb::post, path, 11, std::move(form)};
    request.set(http::field::host, "127.0.0.1");
    request.set(http::field::content_type, "application/x-www-form-urlencoded");
    request.prepare_payload();
    http::write(server, request);
    boost::beast::flat_buffer buffer;
    http::response<http::string_body> reply;
    http::read(server, buffer, reply);
    if (reply.result_int() != 200 || reply.body() == "[]") throw std::runtime_error(path + (" answers " + reply.body()));
}

std::string account(int number) { return "openid=00000000-0000-0000-0000-0000000" + std::to_string(10'000 + number % kAccounts); }
// With a time between 1 s and an hour that is scattered over the ranks.
std::string upload(int number) { return account(number) + "&name=bench&infiseconds=" + std::to_string(1 + number * 7919LL % 3600); }

void measure(const char* what, int tries, const auto& call) {
    std::vector<double> waits;
    for (int i = 0; i < tries; ++i) {
        const auto sent = Watch::now();
        call(kAccounts + 19 * i);      // accounts in scattered order
        waits.push_back(std::chrono::duration<double, std::milli>(Watch::now() - sent).count());
    }
    std::ranges::sort(waits);
    std::cout << what << ": median " << waits[tries / 2] << " ms, 99 of 100 within " << waits[tries * 99 / 100] << " ms, longest " << waits.back() << " ms\n";
}

int main(int count, char** words) {
    if (count != 2) return std::cerr << "bench_rankings PORT\n", 1;
    boost::asio::io_context context;
    tcp::socket server(context);
    server.connect({boost::asio::ip::address_v4::loopback(), uint16_t(std::atoi(words[1]))});
    server.set_option(tcp::no_delay(true));
    for (int i = 0; i < kAccounts; ++i) post(server, "/PostInfo.php", upload(i));
    measure("upload", kAccounts, [&](int i) { post(server, "/PostInfo.php", upload(i)); });  // so many that the server writes its whole file anew once
    measure("list", kTries, [&](int) { post(server, "/rank.php", ""); });
    measure("own place", kTries, [&](int i) { post(server, "/myRank.php", account(i)); });
}
