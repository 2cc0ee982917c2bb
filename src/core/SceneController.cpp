/*
 * Turns a request for a scene into a switch: the target's place is kept in sceneIndex, then the
 * loading scene is opened. Requests by name end in GoToSceneByIndex, some of them after a task has
 * loaded bundles. The battle functions prepare or clear the game's state around such a request. A
 * shared counter lets a newer request overtake one that is still loading.
 */
#include "core/SceneController.h"
#include "config/C.h"
#include "core/GameManager.h"
#include "core/pure/DatetimeHelper.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/Features.h"
#include "engine/base/Log.h"
#include "engine/object/Scene.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"
#include "state/GameRuning.h"
#include "state/Snapshot.h"
#include "state/service/StageRules.h"

namespace {

int requests = 0;                      // made so far: a switch that still loads gives up when a later one is asked for

int indexOf(std::string_view name) {
    const auto at = std::find(std::begin(SceneController::sceneNames), std::end(SceneController::sceneNames), name);
    return at == std::end(SceneController::sceneNames) ? -1 : int(at - std::begin(SceneController::sceneNames));
}

// The task belongs to the game's manager, which outlives the scenes.
Task loadThenGo(GameManager&, int index) {
    struct Part {
        const char* path;
        Bundle GameRuning::*kept;
    };
    static constexpr Part kParts[] = {{C::AB_UI_SELECTHERO, &GameRuning::selectHeroAB}, {C::AB_UI_ICON, &GameRuning::iconAB}, {C::AB_UI_PREFAD, &GameRuning::prefadUIAB}};
    // If this request is number 5 and another is made during the wait, the counter stands at 6 and
    // this one ends at the comparison below. That comes before the test for failure, so an
    // overtaken request shows the player no message.
    const int request = ++requests;
    for (const Part& part : kParts) {
        // Each bundle is kept as soon as it has loaded, so a new try after a failure opens only
        // those still lacking.
        if (game.*part.kept) continue;
        const Bundle bundle = Bundle::open(part.path);
        const bool loaded = co_await bundle.loading();
        if (request != requests) co_return;
        if (!loaded) {
            Log::error(std::string(part.path) + "/ERROR/there is no such bundle");
            showTips("资源加载失败，请重试");
            co_return;
        }
        game.*part.kept = bundle;
    }
    SceneController::GoToSceneByIndex(index);
}

// The screen that holds the part, after those that are open below; see `door`.
std::string screensUpTo(const Object& part) {
    // Climbs to the ancestor directly under "uiPre"; without one the result is empty. If "uiPre"
    // holds Home, a closed Shop and Bag in that order, a part of Bag gives "Home/Bag".
    const Object* screen = &part;
    while (screen->parent() && screen->parent()->name() != "uiPre") screen = screen->parent();
    if (!screen->parent()) return "";
    std::string names;
    for (int i = 0; screen->parent()->child(i) != screen; ++i)
        if (const Object& below = *screen->parent()->child(i); below.active()) names += std::string(below.name()) + "/";
    return names + std::string(screen->name());
}

}  // namespace

void SceneController::GoToSceneByName(std::string_view name) {
    const int index = indexOf(name);
    // Leaves before the counter is touched, so an unknown name does not stop a load under way.
    if (index < 0) return;
    // The scenes Stage and story show the hero's screens, whose bundle each battle lets go.
    if (name == "Stage" || name == "story") loadThenGo(*GameManager::instance, index);
    else GoToSceneByIndex(index);
}

void SceneController::visit(std::string_view name, const Component& from) {
    door = screensUpTo(from.object());
    GoToSceneByName(name);
}

void SceneController::enterBattle(int stage, const Component& from) {
    beginBattle(game, stage);
    game.team.clear();
    visit("Main", from);
}

void SceneController::enterCopyMap(int copy, const Component& from) {
    // The copy must be a key of copymap_Dic, as its entry names the stage to fight on.
    enterBattle(SD::copymap_Dic.at(copy).stage, from);
    game.curcopymapid = copy;          // only now: a new battle clears it
    game.enterCopyMapTick = DatetimeHelper::GetUtcMilliseconds();
}

void SceneController::leaveBattle(std::string_view name) {
    // These steps come before the name is looked up, so they take place even when it leads to no
    // scene.
    features.battleLeft();
    forgetSnapshot();
    GoToSceneByName(name);
    Time::setScale(1);
}

void SceneController::GoToSceneByIndex(int index) {
    Log::debug("GoToSceneByIndex =" + std::to_string(index));
    if (index < 0 || index >= kScenes) return;
    // A direct switch counts as a request too, and so overtakes a waiting loadThenGo.
    ++requests;
    if (!Templates::has(sceneNames[index])) return Log::error("there is no scene " + std::string(sceneNames[index]));
    // Set only after both checks, so a refused request leaves the last accepted place for
    // GoToNextScene and GoToPrevScene.
    sceneIndex = index;
    Scene::open(LoadingSceneName);
}

void SceneController::GoToNextScene() {
    // Before the first scene the index is -1, so this opens place 0; at the last place nothing
    // happens.
    if (sceneIndex < kScenes - 1) GoToSceneByIndex(sceneIndex + 1);
}
void SceneController::GoToPrevScene() {
    if (sceneIndex >= 1) GoToSceneByIndex(sceneIndex - 1);
}
