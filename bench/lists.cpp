// How long the main thread takes to open a screen with a list of 300 item tiles, and a frame while it is scrolled.
// Pictures are fetched as a frame does it, but pixels are not filled.
#include "config/Items.h"
#include "config/SD.h"
#include "core/GameManager.h"
#include "core/widgets/ArtNames.h"
#include "core/widgets/ScreenKit.h"
#include "engine/draw/Pictures.h"
#include "engine/object/Loop.h"
#include "engine/object/Templates.h"
#include <chrono>
#include <cstdio>

// Milliseconds of the work and the frame after it.
static void report(const char* name, int runs, auto work) {
    List<double> times;
    for (int run = 0; run < runs; ++run) {
        const auto start = std::chrono::steady_clock::now();
        work(run);
        Loop::frame(1.0 / 60, false);
        Object::findInScene("Canvas")->eachBelow<Image>([](Image& image) { if (Pictures::ready(image.picture)) image.picture.size(); }, false);
        times.add(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    }
    const double first = times[0];
    std::ranges::sort(times);
    std::printf("%s: first %.2f ms, median %.2f ms, worst %.2f ms\n", name, first, times[runs / 2], times.back());
}

int main() {
    Screen::open(1600, 720, false);
    Art::open("assets/art");
    openServices("assets", "");
    Templates::addFolder("assets/templates/builtin/ui");
    Templates::addText("Canvas like=commonCanvas\nbag like=listFrame : Window title=储物袋 balances=1;2", "bench");
    SD::load("assets/tables");
    describeArt();
    Templates::wake(*Templates::make("Canvas"), nullptr, {});
    List<const Item*> items = rowsOf(SD::Item_Dic);
    items.resize(300);

    Pictures::mayLag = true;                           // as in a window
    Ref<Object> bag;
    report("the frame alone, whose pictures all screens share", 1, [&](int) { bag = openScreen("bag"); });
    report("open with 300 tiles", 21, [&](int) {
        bag->destroy();
        bag = openScreen("bag");
        partOf<ListView>(*bag, "list").fill<itemRander>(items, [](itemRander& tile, const Item* item) { tile.init(item->id, 99); });
    });
    report("scroll to the end in 2 s", 120, [&](int run) { partOf<ListView>(*bag, "list").setShare(float(run) / 119); });
    Pictures::stop();
    Loop::clear();
    Screen::close();
}
