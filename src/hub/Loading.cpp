#include "hub/Loading.h"
#include "core/GameObjectPool.h"
#include "core/SceneController.h"
#include "engine/object/Scene.h"
#include "engine/object/Tween.h"

const Registered<Loading_controller> loadingEntry("Loading_controller");
const Registered<LoadingADTips> turningEntry("LoadingADTips");

constexpr float kReady = 0.9f;         // of Scene::progress(): all is loaded, only the switch is left

void Loading_controller::started() { enter(); }
void Loading_controller::frame() { screen->SetLodingSlider(Scene::progress() / kReady); }

Task Loading_controller::enter() {
    if (SceneController::sceneIndex < 0) co_return;    // nobody has asked for a scene
    const std::string_view name = SceneController::sceneNames[SceneController::sceneIndex];
    Scene::prepare(name, [name] {
        // What the last scene showed is gone by now. Home and the stories always begin without pooled cells.
        if (name == "Stage" || name == "story") GameObjectPool::instance->Clear(PoolTargetType::UI);
    });
    co_await until([] { return Scene::progress() >= kReady; });
    screen->SetLodingSlider(1);
    if (const auto after = std::exchange(SceneController::AfterGoToScene, nullptr)) after();
    Scene::open(name);
}

void LoadingADTips::shown() {
    constexpr float kHalfTurn = 11.5f;  // s
    imgLoading->object().setLocalAngle(0);
    turnBy(imgLoading->object(), 180, kHalfTurn).ease(Ease::Linear).realTime().loops(10, false);  // all the same way round; no loading takes as long
}
