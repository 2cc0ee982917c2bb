// How long a pool takes to hand out ten thousand bullets and to take them back. Fails if it allocates once it is warm.
#include "Allocations.h"
#include "engine/object/Loop.h"
#include "engine/object/Pool.h"
#include <chrono>
#include <cstdio>

namespace {

constexpr int kBullets = 10000;

struct Flight : Component {
    int flown = 0;
    void shown() override { flown = 0; }
    void step() override { ++flown; }
};

Object* makeBullet() {
    Object& bullet = Object::make("bullet_monster_1011");
    bullet.add<Flight>();
    Object::make("glow", &bullet);
    return &bullet;
}

// The median of many rounds, a frame each. after: seconds until the pool takes them back by itself; 0: at once.
void measure(const char* name, float after) {
    Loop::clear();
    Pool pool(Object::make("Pools"));
    std::vector<Object*> flying(kBullets);
    const auto round = [&] {
        for (Object*& bullet : flying) bullet = pool.take("bullet_monster_1011", {1, 2}, 30, makeBullet);
        for (Object* bullet : flying) after > 0 ? pool.giveBack(bullet, after) : pool.giveBack(bullet);
        Loop::frame(after, false);
    };
    for (int i = 0; i < 3; ++i) round();

    std::vector<double> times(51);
    const size_t before = allocations;
    for (double& time : times) {
        const auto start = std::chrono::steady_clock::now();
        round();
        time = std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
    }
    const size_t made = allocations - before;
    std::nth_element(times.begin(), times.begin() + 25, times.end());
    std::printf("%-28s %6.2f ms for %d, %zu allocations\n", name, times[25], kBullets, made);
    if (made) std::exit(1);
}

}  // namespace

int main() {
    measure("taken, returned at once", 0);
    measure("taken, returned by a delay", 0.04f);
}
