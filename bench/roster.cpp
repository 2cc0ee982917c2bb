// How long the main thread takes, with 80 disciples in the sect, to open the mountain and the sheet that lists them all.
#include "config/SD.h"
#include "core/GameManager.h"
#include "core/widgets/ArtNames.h"
#include "core/widgets/ScreenKit.h"
#include "engine/draw/Pictures.h"
#include "engine/object/Loop.h"
#include "engine/object/Templates.h"
#include "sect/disciples/npcCtrl.h"
#include "state/GameRuning.h"
#include <chrono>
#include <cstdio>

// Milliseconds of opening and the frame after it. Before each time `close` undoes the last, which doesn't count.
static void report(const char* name, auto close, auto open) {
    using Stopwatch = std::chrono::steady_clock;
    List<double> times(21);
    for (double& time : times) {
        close();
        const auto start = Stopwatch::now();
        open();
        Loop::frame(1.0 / 60, false);
        time = std::chrono::duration<double, std::milli>(Stopwatch::now() - start).count();
    }
    std::printf("%s: first %.2f ms, ", name, times[0]);
    std::ranges::sort(times);
    std::printf("median %.2f ms\n", times[times.count() / 2]);
}

int main() {
    Screen::open(1600, 720, false);
    Art::open("assets/art");
    openServices("assets", "");
    for (const char* folder : {"builtin/ui", "ui/prefad"}) Templates::addFolder(std::string("assets/templates/") + folder);
    Templates::addText("Canvas like=commonCanvas", "bench");
    SD::load("assets/tables");
    describeArt();
    Templates::wake(*Templates::make("Canvas"), nullptr, {});
    game.lv = 40;
    game.zongMenData.zmid = 1;
    for (int i = 0; i < 80; ++i) npcCtrl::createNpc(game.lv, 0)->zongmen = 1;

    Pictures::mayLag = true;                           // as in a window
    addCell("dialogFrame", *Object::findInScene("Canvas/HeroPanel")).need<Window>().title = "设置";  // a player has seen a window before
    Loop::frame(1.0 / 60, false);
    Ref<Object> mountain;
    report("the mountain", [&] { if (mountain) mountain->destroy(); }, [&] { mountain = openScreen("ZMPanel"); });
    report("its roster", [&] { mountain->find("roster")->activate(false); }, [&] { partOf<Button>(*mountain, "btnAllNpc").tap(); });
    Pictures::stop();
    Loop::clear();
    Screen::close();
}
