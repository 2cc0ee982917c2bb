// A crowded cave: 60 residents and at least 150 buildings, nodes and piles. Entering it, a frame of it without drawing,
// a scan of its path grid, and catching up a month away.
#include "cave/map/Things.h"
#include "config/SD.h"
#include "core/GameManager.h"
#include "engine/base/Clock.h"
#include "engine/draw/Pictures.h"
#include "engine/object/Loop.h"
#include "engine/object/Scene.h"
#include "engine/object/Templates.h"
#include "sect/disciples/npcCtrl.h"
#include "state/GameRuning.h"
#include <chrono>
#include <cstdio>

// The average of so many runs.
static void report(const char* what, int times, auto work) {
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < times; ++i) work();
    std::printf("%s: %.3f ms\n", what, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count() / times);
}

int main() {
    Screen::open(1600, 720, false);
    Art::open("assets/art");
    openServices("assets", "");
    Templates::addFolder("assets/templates/builtin");
    SD::load("assets/tables");
    for (int i = 0; i < 60; ++i) game.NPCData.listNpcDongFu.add(npcCtrl::createFanRen());
    const auto frame = [] { Loop::frame(1.0 / 60, false); };

    report("entering", 1, [&] {
        Scene::open("0");              // the cave
        for (int i = 0; i < 100000 && !RunningCave::open; ++i) frame();
    });
    for (int i = 0; i < 40; ++i) {
        BuildAttribute store;
        store.Id = 4, store.SignatureCode = i + 1, store.BuildCompleted = true;
        store.Pos = MyVector3{float(i % 10 * 10 - 45), float(i / 10 * 6 - 18)};
        script_build::make(store);
    }
    report("a scan of the grid", 100, [] { model().mapChanged(); });
    for (int i = 0; i < 1200; ++i) frame();            // until all are at work
    report("a frame", 3600, frame);
    std::printf("with %d residents and %d things\n", model().NpcTempList.count(),
                model().BuildTempList.count() + model().ResourceTempList.count() + model().ItemDroppedTempList.count());
    // As the cave would be saved, then a month passes.
    model().data.MapDatas = {MapData{.Id = 1}};
    for (const auto& building : model().BuildTempList) model().data.MapDatas[0]->BuildDataList.add(building->buildAttribute);
    model().data.SavedTime = LocalTime::now();
    report("a month away", 1, [] { cave::catchUp(model().data, Clock::utcNow() + 30 * 86400e3); });  // ms
    Pictures::stop();
    Loop::clear();
    Screen::close();
}
