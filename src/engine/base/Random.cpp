/*
 * Draws numbers from four words of state and hashes texts. Each draw takes one step of next(), so
 * the order and number of calls decide what a seed yields; changing either shifts all later draws.
 * There is no lock around the state.
 */
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include <bit>
#include <random>

// xoshiro256**, its state filled by splitmix64, so that neighbouring seeds share nothing.
void Random::reseed(uint64_t seed) {
    for (uint64_t& part : state) {
        uint64_t z = seed += 0x9E3779B97F4A7C15u;
        z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9u;
        z = (z ^ z >> 27) * 0x94D049BB133111EBu;
        part = z ^ z >> 31;
    }
}

uint64_t Random::next() {
    const uint64_t result = std::rotl(state[1] * 5, 7) * 9;
    // Must be taken before state[1] changes below.
    const uint64_t shifted = state[1] << 17;
    state[2] ^= state[0];
    state[3] ^= state[1];
    state[1] ^= state[2];
    state[0] ^= state[3];
    state[2] ^= shifted;
    state[3] = std::rotl(state[3], 45);
    return result;
}

int Random::whole(int low, int high) {
    // Takes no draw, so the sequence stays where it was.
    if (low >= high) return high;
    // In 64 bits, since the full range of int has 2^32 values. For 1 to 6 the span is 6, and the
    // remainder 0 to 5 is added to 1.
    const uint64_t span = uint64_t(int64_t(high) - low) + 1;
    return int(low + int64_t(next() % span));
}

float Random::real(float low, float high) {
    // Dividing by 2^53 - 1 lets k reach 1, and so `high`; unit() divides by 2^53 and stays below
    // 1.
    const double k = double(next() >> 11) / double((uint64_t(1) << 53) - 1);
    return float(low + (double(high) - low) * k);
}

double Random::unit() { return double(next() >> 11) * 0x1p-53; }

Random& Random::shared() {
    static Random source{uint64_t(std::random_device{}()) << 32 | std::random_device{}()};
    return source;
}

// FNV-1a over the text's UTF-16 units. Over its bytes, Chinese texts would give other numbers than they always did.
int32_t Random::hash(std::string_view text) {
    uint32_t hash = 2166136261u;
    const auto add = [&](uint32_t unit) { hash = (hash ^ unit) * 16777619u; };
    for (size_t at = 0; at < text.size();) {
        const char32_t c = text::next(text, at);
        if (c < 0x10000) {
            add(c);
        } else {                       // two units
            // U+1F600 gives 0xD83D and 0xDE00.
            add(0xD800 + ((c - 0x10000) >> 10));
            add(0xDC00 + (c & 0x3FF));
        }
    }
    return int32_t(hash);
}
