#include "battle/flow/FightCtrl.h"
#include "config/Items.h"
#include "core/SceneController.h"
#include "core/effects/Dissolve.h"
#include "core/widgets/Screens.h"
#include "core/widgets/Window.h"
#include "engine/object/Scene.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"
#include "hub/heroUI.h"
#include "online/web/Deal.h"
#include "player/Player.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/Snapshot.h"
#include "state/service/Rewards.h"

// The home screen, played by a script.

namespace {

void goHome() {
    constexpr double kLongest = 20;    // s
    game.bLogined = true;                              // this and the next line are what a login does
    AnyDeal::askAgain();
    if (game.fightCtrl) game.fightCtrl->clearOnFightEnd(), forgetSnapshot();
    SceneController::door.clear();
    dropTurns();
    SceneController::GoToSceneByName("Stage");
    const double end = Time::real() + kLongest;
    do {                                               // at least one frame: also from home the scene opens anew
        if (Time::real() > end) throw Failure("the home screen does not open; `log` tells why");
        Player::frame();
    } while (Scene::name() != "Stage");
    LoodingDissolve::dismiss();
    Player::waitReal(0.3);                             // the screen's entrance
}

std::string newPlayer(const List<std::string>&) {
    changeAccountId("00000000-0000-4000-8000-00000000000" + std::to_string(Player::seat));  // the same each time: some chances go by it
    NewGameStart();
    goHome();
    return {};
}

std::string give(const List<std::string>& words) {
    const int item = Player::whole(words[0]), count = Player::whole(words[1]);
    if (!SD::Item_Dic.has(item)) throw Failure("there is no item " + words[0]);
    addItem(item, count, true);
    Player::frame();
    return {};
}

// Screens whose names hold the word, in small or large letters.
std::string screensLike(const std::string& word) {
    const auto same = [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); };
    std::string like;
    for (const std::string& name : Templates::names("ui/prefad"))
        if (!std::ranges::search(name, word, same).empty()) like += (like.empty() ? "; there is " : ", ") + name;
    return like;
}

std::string openByName(const List<std::string>& words) {
    if (!hasScreen(words[0])) throw Failure("there is no screen " + words[0] + screensLike(words[0]));
    const Ref<Object> screen = openScreen(words[0], heroUI::current());
    if (!screen) throw Failure(words[0] + " does not open; `log` tells why");
    Player::waitReal(0.5);                             // its entrance
    return screen && screen->shown() ? "" : words[0] + " has closed by itself";
}

[[maybe_unused]] const bool known = [] {
    Player::add("new", 0, 0, newPlayer);
    Player::add("home", 0, 0, [](const auto&) { return goHome(), std::string(); });
    Player::add("give ITEM COUNT", 2, 2, give);
    Player::add("open SCREEN", 1, 1, openByName);
    return true;
}();

}  // namespace
