// How long one step of the contact system takes: moving bodies, finding pairs, telling. And how often that allocates.
#include "Allocations.h"
#include "engine/contact/Collider.h"
#include "engine/base/Random.h"
#include "engine/object/Loop.h"
#include <chrono>
#include <cstdio>

namespace {

constexpr Vec2 kScreen{48, 27};  // units, for 1,500 things
// Runs on through all the measurements and is not set back, so measure() takes differences from a
// value it noted.
int told = 0;                    // calls of listeners

struct Listener : Component {
    void touched(const Touch&) override { ++told; }
    void parted(const Touch&) override { ++told; }
};

// One group of equal things. measure() scatters count of them over the field and sends each off in
// a random direction at the same speed.
struct Kind {
    int count;
    Layer layer;                 // by its place in the names that main() gives
    float radius, speed;         // units; units a second
    Collider::Shape shape = Collider::Shape::Circle;
};

// Things fly about in the field and come back in on the other side. wanted: ms that a step may take.
void measure(const char* name, std::initializer_list<Kind> kinds, double wanted) {
    Loop::clear();
    // The fixed seed gives every run of the program the same places, directions and query centres,
    // so that times can be compared.
    Random dice(7);
    int count = 0;
    for (const Kind& kind : kinds) count += kind.count;
    // The area grows with the number of things, so the density stays the same: 1,500 things get 48
    // x 27 units, 6,000 get sqrt(4) = 2 times each side, 96 x 54.
    const Vec2 field = kScreen * std::sqrt(float(count) / 1500);
    Object& root = Object::make("root");
    std::vector<Object*> all;
    for (const Kind& kind : kinds)
        for (int i = 0; i < kind.count; ++i) {
            Object& thing = Object::make("thing", &root);
            thing.layer = kind.layer;
            thing.setPosition({dice.real(0, field.x), dice.real(0, field.y)});
            thing.add<Listener>();
            thing.add<Body>().velocity = Vec2::towards(dice.real(0, 360)) * kind.speed;
            Collider& collider = thing.add<Collider>();
            collider.shape = kind.shape;
            collider.setSize({kind.radius * 2, kind.radius * 2});
            if (kind.shape != Collider::Shape::Circle) thing.setAngle(dice.real(0, 360));
            all.push_back(&thing);
        }

    using Clock = std::chrono::steady_clock;
    std::vector<double> times;
    size_t allocated = 0;
    int warmTold = 0;
    constexpr int kWarm = 1000, kSteps = 3000;
    // Room for all times beforehand: a vector growing during the measured steps would be counted
    // among the allocations.
    times.reserve(kSteps);
    for (int step = 0; step < kWarm + kSteps; ++step) {
        for (Object* thing : all) {
            const Vec2 at = thing->position();
            // The shift for each axis by itself: at x = -0.1 in a field 48 wide it is +48, which
            // brings the thing to 47.9. Done before the clock starts, so it is not in the step's
            // time.
            const Vec2 back{at.x < 0 ? field.x : at.x > field.x ? -field.x : 0, at.y < 0 ? field.y : at.y > field.y ? -field.y : 0};
            if (back != Vec2{}) thing->setPosition(at + back);
        }
        // The warm-up ends here. From now on allocated holds the count at the start, until the
        // subtraction after the loop turns it into the number made.
        if (step == kWarm) allocated = allocations, warmTold = told;
        const auto start = Clock::now();
        Contacts::pass();
        const auto end = Clock::now();
        if (step >= kWarm) times.push_back(std::chrono::duration<double, std::milli>(end - start).count());
    }
    allocated = allocations - allocated;
    std::sort(times.begin(), times.end());
    // Of 3,000 sorted times, index 1500 is the median and index 2850 the bound for 95%.
    std::printf("%-44s median %.3f ms (wanted %.2f), 95%% under %.3f ms, told %.1f a step, %zu allocations\n", name,
                times[kSteps / 2], wanted, times[kSteps * 95 / 100], double(told - warmTold) / kSteps, allocated);

    const auto start = Clock::now();
    constexpr int kQueries = 2000;
    int found = 0;
    // Circles of radius 2 around random points, asking for layer 1 alone, which every call in
    // main() fills. The drawing of the random points is part of the time.
    for (int i = 0; i < kQueries; ++i) found += Contacts::inCircle({dice.real(0, field.x), dice.real(0, field.y)}, 2, Layers::of({1})).count();
    const double each = std::chrono::duration<double, std::micro>(Clock::now() - start).count() / kQueries;
    std::printf("%-44s %.2f us each, %.1f found\n", "    a circle query on one of its layers", each, double(found) / kQueries);
}

}  // namespace

int main() {
    // The pairs are places in the list of names: {1, 4} is Monster with Bullet, {2, 2} is
    // PlayerSkill with itself. The Kinds below choose their layers by the same numbers, so a new
    // order here changes what they measure.
    Contacts::setLayers({"Player", "Monster", "PlayerSkill", "EnemySkill", "Bullet"}, {{0, 1}, {0, 3}, {1, 2}, {2, 3}, {2, 2}, {1, 4}});
    using enum Collider::Shape;
    measure("1,000 bullets against 500 monsters", {{500, 1, 0.4f, 1}, {1000, 4, 0.15f, 8}}, 0.07);
    // Layer 2 instead of 4 is the only change to the bullets: it is paired with itself as well as
    // with the monsters' layer 1.
    measure("the same, bullets meet bullets too", {{500, 1, 0.4f, 1}, {1000, 2, 0.15f, 8}}, 0.2);
    measure("1,000 turned boxes, 500 capsules, likewise", {{500, 1, 0.4f, 1, Capsule}, {1000, 2, 0.15f, 8, Box}}, 0.2);
    measure("1,500 circles in four layers", {{375, 0, 0.3f, 3}, {375, 1, 0.3f, 3}, {375, 2, 0.3f, 3}, {375, 3, 0.3f, 3}}, 0.2);
    measure("6,000 circles in four layers, as dense", {{1500, 0, 0.3f, 3}, {1500, 1, 0.3f, 3}, {1500, 2, 0.3f, 3}, {1500, 3, 0.3f, 3}}, 1);
}
