#pragma once
#include <cstdint>
#include <string_view>

// The same numbers from the same seed on every compiler, for ever: saved draws rely on it.
class Random {
public:
    explicit Random(uint64_t seed = 0) { reseed(seed); }
    void reseed(uint64_t seed);
    uint64_t next();
    int whole(int low, int high);                      // both ends; high when low >= high
    float real(float low, float high);                 // both ends
    double unit();                                     // 0 <= x < 1

    static Random& shared();                           // the game's one source; a test may seed it
    static int32_t hash(std::string_view text);        // of UTF-16 units, the same for ever

private:
    uint64_t state[4];
};
