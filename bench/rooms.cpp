// How long a running server takes to pass a step on to the partner. Each player of each room sends as a game does whose
// joystick is held: 60 steps a second, and once a second his hit points and his damage. Nobody waits for an answer.
//     bench_rooms PORT [ROOMS]
#include "../tests/online/coop/Wire.h"
#include "online/coop/GameModels.h"
#include <boost/asio/steady_timer.hpp>
#include <deque>
#include <iostream>
#include <thread>

namespace asio = boost::asio;
using GameModels::messageOf;
using Watch = std::chrono::steady_clock;

constexpr int kThreads = 3, kPerSecond = 60, kSeconds = 5, kSteps = kPerSecond * kSeconds;
constexpr std::chrono::nanoseconds kFrame{1000000000 / kPerSecond};

class Player {
public:
    Player(asio::io_context& context, int port, std::string account)
        : account(std::move(account)), wire(port, &context), timer(context), step(sync({this->account, SYNC_WALK, "", 21.37f, 13.52f, 0, -0.71f})) {}

    const std::string account;
    Wire wire;
    std::vector<double> waits;         // ms, of the partner's steps

    void play(const Player& other, Watch::time_point first) {  // first: when he sends his first step
        partner = &other;
        start = first;
        send();
        listen();
    }
    Watch::duration mostLate{};        // by how much the bench itself sent a step too late

private:
    static std::string sync(const sync_data& data) { return messageOf("syncBattleData", "dataType", std::string(data.dataType()), "data", data); }

    void send() {
        timer.expires_at(start + kFrame * sent.size());
        timer.async_wait([this](auto) {
            sent.push_back(Watch::now());
            mostLate = std::max(mostLate, sent.back() - timer.expiry());
            wire.say(step);
            if (sent.size() % kPerSecond == beat) {
                wire.say(sync({account, SYNC_HERO_HP, "", 90, 130}));
                wire.say(messageOf("reportDamage", "damage", sent.size()));
            }
            if (sent.size() < kSteps) send();
        });
    }
    // Steps arrive in order, so the n-th that is heard of the partner is the n-th that he sent.
    void listen() {
        wire.socket.async_read(buffer, [this](boost::beast::error_code error, size_t size) {
            if (error) return;
            const std::string_view heard(static_cast<const char*>(buffer.data().data()), size);
            if (heard.find("SYNC_WALK") != heard.npos && heard.find(account) == heard.npos)
                waits.push_back(std::chrono::duration<double, std::milli>(Watch::now() - partner->sent.at(waits.size())).count());
            buffer.clear();
            if (waits.size() < kSteps) listen();
        });
    }

    asio::steady_timer timer;
    const std::string step;            // the message that is sent 60 times a second
    const size_t beat = std::hash<std::string>()(account) % kPerSecond;  // after which of a second's steps he sends the rest
    const Player* partner = nullptr;
    Watch::time_point start;
    std::vector<Watch::time_point> sent;  // when each step was
    boost::beast::flat_buffer buffer;
};

void meet(Player& owner, Player& guest) {
    owner.wire.say(messageOf("createRoom", "openid", owner.account));
    const std::string room(JsonText::parse(owner.wire.hear(), "room").root().find("data").find("id").text());
    guest.wire.say(messageOf("joinRoom", "roomId", room, "openid", guest.account));
    guest.wire.say(messageOf("setReady"));
    guest.wire.hear("playerReadyChanged");
    owner.wire.say(messageOf("setReady"));
    owner.wire.say(messageOf("enterBattle"));
    owner.wire.hear("battleStarted"), guest.wire.hear("battleStarted");
}

int main(int count, char** words) {
    if (count < 2) return std::cerr << "bench_rooms PORT [ROOMS]\n", 1;
    const int port = std::atoi(words[1]), rooms = count > 2 ? std::atoi(words[2]) : 200;
    asio::io_context contexts[kThreads];               // both players of a room are on one thread
    std::deque<Player> players;
    for (int i = 0; i < 2 * rooms; ++i) players.emplace_back(contexts[i / 2 % kThreads], port, "bench" + std::to_string(i));
    for (int i = 0; i < 2 * rooms; i += 2) meet(players[i], players[i + 1]);

    // The frames of the games are spread evenly, as those of strangers are. Partners are 0 and 1, 2 and 3, ...: i ^ 1.
    const auto start = Watch::now() + std::chrono::milliseconds(100);
    for (int i = 0; i < 2 * rooms; ++i) players[i].play(players[i ^ 1], start + kFrame * i / (2 * rooms));
    {
        std::vector<std::jthread> threads;
        for (asio::io_context& context : contexts) threads.emplace_back([&] { context.run_for(std::chrono::seconds(10 * kSeconds)); });
    }

    std::vector<double> all;
    Watch::duration mostLate{};
    for (const Player& player : players) {
        all.insert(all.end(), player.waits.begin(), player.waits.end());
        mostLate = std::max(mostLate, player.mostLate);
    }
    if (all.size() != players.size() * kSteps || all.empty()) return std::cerr << "only " << all.size() << " steps were passed on\n", 1;
    std::ranges::sort(all);
    std::cout << rooms << " rooms, " << all.size() / kSeconds << " steps a second: median " << all[all.size() / 2] << " ms, 99 of 100 within "
              << all[all.size() * 99 / 100] << " ms. The bench sent at most " << std::chrono::duration<double, std::milli>(mostLate).count()
              << " ms late.\n";
}
