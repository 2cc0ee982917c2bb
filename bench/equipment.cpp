// How long the main thread takes, with 300 pieces of equipment, to open their screen and to merge them by one key.
#include "config/EquipmentPool.h"
#include "config/Heroes.h"
#include "config/SD.h"
#include "core/GameManager.h"
#include "core/widgets/ArtNames.h"
#include "engine/draw/Pictures.h"
#include "engine/object/Loop.h"
#include "engine/object/Templates.h"
#include "equipment/zhuangBeiPanel.h"
#include "state/GameRuning.h"
#include "state/service/HeroChoice.h"
#include "state/service/Rewards.h"
#include <chrono>
#include <cstdio>

// Milliseconds of the work and the frame after it, each time with new pieces.
static void report(const char* name, auto work) {
    constexpr int kRuns = 21, kPieces = 300;
    List<double> times;
    for (int run = 0; run < kRuns; ++run) {
        ZhuangBeiCtrl::clearAllZhuangBei();
        for (int i = 0; i < kPieces; ++i) addZhuangBei(anyCommonEquipment(), 1 + i % 4, 1, 0);
        const auto start = std::chrono::steady_clock::now();
        work();
        Loop::frame(1.0 / 60, false);
        times.add(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    }
    const double first = times[0];
    std::ranges::sort(times);
    std::printf("%s: first %.2f ms, median %.2f ms, worst %.2f ms\n", name, first, times[kRuns / 2], times.back());
}

int main() {
    Screen::open(1600, 720, false);
    Art::open("assets/art");
    openServices("assets", "");
    for (const char* folder : {"builtin/ui", "ui/prefad", "ui/selecthero"}) Templates::addFolder(std::string("assets/templates/") + folder);
    Templates::addText("Canvas like=commonCanvas", "bench");
    SD::load("assets/tables");
    describeArt();
    Templates::wake(*Templates::make("Canvas"), nullptr, {});
    game.curHero = SD::hero_Dic.at(1);

    Pictures::mayLag = true;                           // as in a window
    Object& home = *Object::findInScene("Canvas/HeroPanel");
    // A player has seen the hero and a window before: their pictures are at hand.
    makeHeroFigure(game, 1, home, {}, 95);
    addCell("dialogFrame", home).need<Window>().title = "设置";
    Loop::frame(1.0 / 60, false);
    Ref<Object> screen;
    report("open", [&] {
        if (screen) screen->destroy();
        screen = openScreen("zhuangBeiPanel");
    });
    report("merge all, show and encode them", [&] {
        ZhuangBeiCtrl::oneKeyHeCheng();
        screen->send("showAllZhuangBei");
        toJson(game.dicZhuangBei);
    });
    Pictures::stop();
    Loop::clear();
    Screen::close();
}
