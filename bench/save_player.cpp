#include "state/GameRuning.h"
#include "state/Saves.h"
#include <benchmark/benchmark.h>
#include <filesystem>

// A piece that was merged up so many steps from grade 4 on, three to a grade. It holds its parts, and they theirs.
static Shared<zhuangbeiLV> merged(int steps) {
    Shared<zhuangbeiLV> piece = zhuangbeiLV{.onlyid = getOnlyId(game), .id = 1001 + steps, .lv = 80, .quality = 4 + steps / 3, .quality2 = steps % 3};
    for (int step = 1; step <= steps; ++step) piece->dicHeCheng[100 * (4 + step / 3) + step % 3] = {merged(step - 1), merged(step - 1)};
    return piece;
}

static int countPieces(const zhuangbeiLV& piece) {
    int count = 1;
    for (const auto& [step, parts] : piece.dicHeCheng)
        for (const auto& part : parts) count += countPieces(*part);
    return count;
}

static int richPlayer() {  // tells how many pieces the merged ones hold
    game.lv = 80;
    for (int i = 0; i < 300; ++i) {
        const int id = 1001 + i % 60, onlyid = getOnlyId(game);
        game.dicZhuangBei[id][onlyid] = zhuangbeiLV{.onlyid = onlyid, .id = id, .lv = i % 80, .quality = 1 + i % 7, .quality2 = i % 3};
    }
    int parts = 0;
    for (const int steps : {7, 6, 5, 4, 3, 1}) {
        const Shared<zhuangbeiLV> piece = merged(steps);
        game.dicZhuangBei[piece->id][piece->onlyid] = piece;
        parts += countPieces(*piece);
    }
    for (int i = 0; i < 200; ++i) game.dicShenBin[300 + i / 4].list.add(shengbinLV{.onlyid = getOnlyId(game), .itemid = 300 + i / 4, .lv = i % 50, .start = 3});
    for (int i = 0; i < 80; ++i)
        game.NPCData.listNpc.add(npcInfo{.id = i + 1, .name = "云中子", .npcPre = "npc_" + std::to_string(i), .lv = i % 71, .hp = 123456, .gas = 12345678,
                                         .listSkill = List<int>{1, 2, 3}, .dicShenTong = Dict<int, int>{{101, 1}, {205, 3}, {309, 2}, {401, 3}},
                                         .listJingLi = List<int>{11, 12, 13}, .listNitianGaiMing = List<int>{21, 22, 23, 24},
                                         .lastTalkTick = 1767600000123, .lastCalTime = LocalTime::now()});
    for (int i = 0; i < 500; ++i) game.dicCaiLiao[60000 + i] = i;
    return parts;
}

// What the main thread pays for one save after a change: of the coins alone, or also of the largest file.
static void save(benchmark::State& state) {
    const std::string folder = std::filesystem::temp_directory_path() / "bench_save_player";
    openSaves(folder);
    NewGameStart();
    state.counters["nested pieces"] = richPlayer();
    flushSaves();
    Shared<zhuangbeiLV> piece;
    for (const auto& [onlyid, one] : game.dicZhuangBei.at(1001)) piece = one;
    for (auto _ : state) {
        ++game.money;
        if (state.range(0)) ++piece->lv;               // equipment has the largest file
        saveData();
        saveFrame();
        state.PauseTiming();
        flushSaves();
        state.ResumeTiming();
    }
    closeSaves();
    std::filesystem::remove_all(folder);
}
BENCHMARK(save)->ArgName("equipment")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond)->Iterations(200);

BENCHMARK_MAIN();
