#include "core/widgets/Pickers.h"
#include "engine/base/Log.h"
#include "engine/object/Scene.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Pointer.h"
#include "play/check/AllBundles.h"
#include "play/check/Walk.h"

// The walk into screens: their tabs, dialogs and inner pages, by every button that a few taps lead to.

namespace {

using Taps = List<std::string>;

// By path. The cells of a list share theirs, and the first stands for all; tabs are told apart.
Dict<std::string, Button*> pressable() {
    Dict<std::string, Button*> found;
    Object::findInScene("Canvas")->eachBelow<Button>([&](Button& button) {
        if (!Pointer::refusal(button).empty()) return;
        std::string path = button.object().path();
        while (found.has(path) && button.object().parent()->get<TabBar>()) path += "+";
        if (!found.has(path)) found.set(path, &button);
    }, false);
    return found;
}

// False when the way ends: what was tapped before has used it up, or it leads out of the home screen.
bool follow(const std::string& screen, const Taps& taps) {
    Player::run("home");
    Player::run("open " + screen);
    for (const std::string& path : taps) {
        Button* button = pressable().get(path, nullptr);
        if (!button) return false;
        button->tap();
        Player::waitReal(0.5);
        if (Log::errors() > 0) Log::error("after a tap on " + path);
        if (Scene::name() != "Stage") return false;
    }
    return true;
}

void tryButtons(const std::string& screen) {
    constexpr int kDeepest = 3;
    const AllBundles bundles;
    Player::run("home");
    std::set<std::string> met;
    for (const std::string& path : pressable().keys()) met.insert(path);
    List<Taps> ways{Taps{}};
    for (int next = 0; next < ways.count() && Log::errors() == 0; ++next) {
        if (!follow(screen, ways[next]) || ways[next].count() == kDeepest) continue;
        for (const std::string& path : pressable().keys()) {
            if (!met.insert(path).second) continue;
            Taps longer = ways[next];
            longer.add(path);
            ways.add(longer);
        }
    }
}

// Screens that need an argument from their opener are left out; the walk reaches them through it.
Ids screensByThemselves() {
    Ids names = allScreens();
    for (const char* name : {"RecovePanel", "feijianInfoPanel", "fushiTips", "shenBinUpgradePanel"}) std::erase(names, name);
    return names;
}

const Walks walks{{"button", screensByThemselves, tryButtons, {"rich"}}};

}  // namespace
