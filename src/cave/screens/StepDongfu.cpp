#include "cave/map/MapBuilder.h"
#include "cave/screens/CavePanel.h"
#include "config/C.h"
#include "core/Bundle.h"
#include "engine/draw/Pictures.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"
#include "hub/SceneController.h"
#include "state/GameRuning.h"

namespace {

// The way in: behind the loading page it opens the cave's bundle, reads the save and lays out the site.
struct StepDongfu : Component {
    Ref<Object> loadingPage, HeroPanel;
    Ref<Slider> loadingBar;
    FIELDS(loadingPage, HeroPanel, loadingBar)
    Bundle bundle;

    void started() override { enter(); }
    void destroyed() override {
        Pictures::inBackground(false);
        if (bundle) bundle.unload();
    }

    Task enter() {
        constexpr float kExpected = 10, kHaste = 30;   // seconds; the bar's speed once all is there
        Pictures::inBackground(true);
        bundle = Bundle::open(C::AB_DONGFU);
        if (!co_await bundle.loading() || !openMap()) {
            showTips("资源加载失败，请重试");
            co_await seconds(2);
            co_return SceneController::GoToSceneByName("Stage");
        }
        while (loadingBar->value < 1) {
            const float slow = loadingBar->value < 0.9f ? 1 : 1 - loadingBar->value;
            loadingBar->set(loadingBar->value + Time::delta() / kExpected * (Pictures::lagging() ? slow : kHaste));
            co_await nextFrame();
        }
        Pictures::inBackground(false);
        loadingPage->need<Group>().blocksTouches = false;
        fadeTo(*loadingPage, 0, 1).then([this] { loadingPage->activate(false); });
    }

    bool openMap() try {
        model().SelectedMapId = std::max(game.NPCData.SelectedMapId, 1);
        model().LoadData();
        buildInsideMap();
        addCell("insideMapUiPrefab", *HeroPanel);
        return true;
    } catch (const Failure& failure) {
        return Log::error(failure.what()), false;
    }
};

const Registered<StepDongfu> entry("StepDongfu");

}  // namespace
