#pragma once
#include <cstdint>
#include <string_view>

// The same numbers from the same seed on every compiler, for ever: saved draws rely on it.
class Random {
public:
    explicit Random(uint64_t seed = 0) { reseed(seed); }
    void reseed(uint64_t seed);
    uint64_t next();                                   // any 64 bits
    int whole(int low, int high);                      // low <= x <= high; `high` when low >= high
    float real(float low, float high);                 // low <= x <= high
    double unit();                                     // 0 <= x < 1

    static Random& shared();                           // the game's one source; a test may seed it
    static int32_t hash(std::string_view text);        // of UTF-16 units, the same for ever

private:
    uint64_t state[4];
};
