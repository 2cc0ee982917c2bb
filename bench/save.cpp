/*
 * Builds the same bag of 4,000 pieces for each of three benchmarks and times one step per
 * benchmark: writing the bag as JSON, reading that text back, and enciphering the text and turning
 * it into hex. The bag and the text are made before the timed loops, so their making isn't
 * counted. Each benchmark also reports its bytes per second.
 */
#include "engine/data/Cipher.h"
#include "engine/data/FieldList.h"
#include "engine/data/Record.h"
#include <benchmark/benchmark.h>

// How long a save takes to write, read and encipher: a rich player's 4,000 pieces of equipment, some merged from others.
struct Piece {
    int id = 0, onlyID = 0, lv = 0, star = 0;
    float attack = 0, share = 0;
    bool worn = false;
    std::string entries;
    std::optional<Dict<int, Piece>> parts;

    FIELDS(id, onlyID, lv, star, attack, share, worn, entries, parts)
};
using Bag = Dict<int, Dict<int, Piece>>;

static Bag richBag() {
    Bag bag;
    for (int i = 0; i < 4000; ++i) {
        Piece piece{.id = 1001 + i % 40, .onlyID = 100000 + i, .lv = i % 90, .star = i % 7, .attack = float(i), .share = float(i) / 7, .entries = "1:20,14:3"};
        if (i % 4) {
            bag[piece.id][piece.onlyID] = piece;
            continue;
        }
        // Pieces 16, 20, 24 and 28 all land in the parts of entry 16 under id 1000, which no
        // direct piece has, as theirs run from 1001 to 1040. So 1,000 pieces lie in 250 merged
        // ones.
        auto& parts = bag[1000][i - i % 16].parts;     // four pieces are merged into one
        if (!parts) parts.emplace();
        (*parts)[i] = piece;
    }
    return bag;
}

static void encode(benchmark::State& state) {
    const Bag bag = richBag();
    size_t bytes = 0;
    for (auto _ : state) bytes += toJson(bag).size();
    state.SetBytesProcessed(int64_t(bytes));
}
BENCHMARK(encode)->Unit(benchmark::kMicrosecond);

static void decode(benchmark::State& state) {
    const std::string text = toJson(richBag());
    for (auto _ : state) benchmark::DoNotOptimize(fromJson<Bag>(text, "bag"));
    state.SetBytesProcessed(int64_t(text.size()) * state.iterations());
}
BENCHMARK(decode)->Unit(benchmark::kMicrosecond);

static void encipher(benchmark::State& state) {
    const std::string text = toJson(richBag());
    for (auto _ : state) benchmark::DoNotOptimize(cipher::hex(cipher::aesEcb(text, "0123456789abcdef")));
    // The rate counts the plain text, not the longer hex.
    state.SetBytesProcessed(int64_t(text.size()) * state.iterations());
}
BENCHMARK(encipher)->Unit(benchmark::kMicrosecond);

BENCHMARK_MAIN();
