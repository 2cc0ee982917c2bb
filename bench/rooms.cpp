// How long a running server takes to pass a step on to the partner, with 200 rooms of two who each send 60 a second.
//     bench_rooms PORT
#include "../tests/online/coop/Wire.h"
#include "online/coop/GameModels.h"
#include <deque>
#include <iostream>
#include <thread>

using GameModels::messageOf;
using Watch = std::chrono::steady_clock;

constexpr int kRooms = 200, kThreads = 4, kPerSecond = 60, kSeconds = 5;

struct Pair {
    Wire owner, guest;
    std::string ownerStep, guestStep;

    Pair(int port, const std::string& name) : owner(port), guest(port) {
        const std::string first = name + "a", second = name + "b";
        owner.say(messageOf("createRoom", "openid", first));
        const std::string room(JsonText::parse(owner.hear(), "room").root().find("data").find("id").text());
        guest.say(messageOf("joinRoom", "roomId", room, "openid", second));
        guest.say(messageOf("setReady"));
        guest.hear("playerReadyChanged");
        owner.say(messageOf("setReady"));
        owner.say(messageOf("enterBattle"));
        owner.hear("battleStarted"), guest.hear("battleStarted");
        ownerStep = messageOf("syncBattleData", "data", sync_data{first, SYNC_WALK});
        guestStep = messageOf("syncBattleData", "data", sync_data{second, SYNC_WALK});
    }
};

// Each thread has two messages under way at a time; one that can't keep the rate makes the run longer.
void play(int port, int thread, std::vector<double>& waits) {
    std::deque<Pair> pairs;
    for (int i = thread; i < kRooms; i += kThreads) pairs.emplace_back(port, "bench" + std::to_string(i));
    const auto start = Watch::now();
    for (int round = 0; round < kPerSecond * kSeconds; ++round) {
        std::this_thread::sleep_until(start + std::chrono::microseconds(round * 1000000 / kPerSecond));
        for (Pair& pair : pairs) {
            const auto sent = Watch::now();
            pair.owner.say(pair.ownerStep), pair.guest.say(pair.guestStep);
            for (int i = 0; i < 2; ++i) pair.owner.hear(), pair.guest.hear();
            waits.push_back(std::chrono::duration<double, std::milli>(Watch::now() - sent).count());
        }
    }
}

int main(int count, char** words) {
    if (count != 2) return std::cerr << "bench_rooms PORT\n", 1;
    std::vector<double> waits[kThreads], all;
    const auto start = Watch::now();
    {
        std::vector<std::jthread> threads;
        for (int i = 0; i < kThreads; ++i) threads.emplace_back(play, std::atoi(words[1]), i, std::ref(waits[i]));
    }
    for (const auto& some : waits) all.insert(all.end(), some.begin(), some.end());
    std::ranges::sort(all);
    std::cout << 2 * all.size() << " messages in " << std::chrono::duration<double>(Watch::now() - start).count() << " s (" << kSeconds
              << " at the full rate); median " << all[all.size() / 2] << " ms, 99 of 100 within " << all[all.size() * 99 / 100] << " ms\n";
}
