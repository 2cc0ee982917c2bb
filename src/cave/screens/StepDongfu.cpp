#include "cave/helper2.h"
#include "cave/map/MapBuilder.h"
#include "cave/map/Things.h"
#include "cave/screens/CavePanel.h"
#include "config/C.h"
#include "core/Bundle.h"
#include "core/SceneController.h"
#include "core/pure/Packed.h"
#include "engine/draw/Pictures.h"
#include "engine/object/Time.h"
#include "state/GameRuning.h"
#include "state/Saves.h"

namespace {

// The loading page. Its bar creeps while pictures are being drawn and rushes once all is there; then the page fades.
struct loadingBarScript : Component {
    Ref<Slider> loadingBar;
    float expectTime = 10;                             // s in which the creeping bar would fill
    FIELDS(loadingBar, expectTime)
    bool successLoading = false;                       // the site is laid out; only pictures may lack

    void cover() {
        successLoading = false;
        loadingBar->set(0);
        object().need<Group>().blocksTouches = true;
        helper2::FadingSet(object(), true, 0.5f);
    }
    float pace() const {
        constexpr float kHaste = 30;
        if (successLoading && !Pictures::lagging()) return kHaste;
        return loadingBar->value < 0.9f ? 1 : 1 - loadingBar->value;  // ever slower, so that it never fills by creeping
    }
    void frame() override {
        if (loadingBar->value >= 1) return;
        loadingBar->set(loadingBar->value + Time::delta() / expectTime * pace());
        if (loadingBar->value < 1) return;
        Pictures::inBackground(false);
        object().need<Group>().blocksTouches = false;
        helper2::FadingSet(object(), false, 1);
    }
};

// The way in: behind the loading page it opens the cave's bundle, reads the save and lays out the site.
struct StepDongfu : Component {
    static inline Ref<StepDongfu> instance;
    Ref<loadingBarScript> loadingPage;
    Ref<Object> HeroPanel, uiPre;                      // the canvas' layers: the HUD with what floats over the map, and panels
    FIELDS(loadingPage, HeroPanel, uiPre)
    Bundle ab_dongFu;
    Task turning;                                      // enters, or changes the site

    void started() override { instance = this, turning = enter(); }
    void destroyed() override {
        Pictures::inBackground(false);
        if (ab_dongFu) ab_dongFu.unload();
    }

    Task enter() {
        Pictures::inBackground(true);
        ab_dongFu = Bundle::open(C::AB_DONGFU);
        if (co_await ab_dongFu.loading()) openSite(std::max(game.NPCData.SelectedMapId, 1));
        else giveUp();
    }

    void TurnTo_stage(int site) {
        if (!turning.running()) turning = travel(site);
    }
    Task travel(int site) {
        loadingPage->cover();
        co_await seconds(0.5f);                        // until the page hides the map: from now on pictures come late
        Pictures::inBackground(true);
        for (const Ref<Object>& layer : {uiPre, HeroPanel}) layer->eachChild([](Object& page) { page.destroy(); });
        if (model().placing) model().placing->destroyBuilder();
        const List<Shared<NpcAttribute>> travellers = model().residents();
        model().leaveSite();
        openSite(site, travellers);
    }

    void openSite(int site, const List<Shared<NpcAttribute>>& travellers = {}) try {
        if (!model().data.Player) model().LoadData();  // at the first site of a visit; the next ones share the record
        model().SelectedMapId = game.NPCData.SelectedMapId = site;
        controllerInsideMap(travellers);               // lays out the site
        saveNpcData(true);
        addCell("insideMapUiPrefab", *HeroPanel);
        loadingPage->successLoading = true;
    } catch (const Failure& failure) {
        Log::error(failure.what());
        giveUp();
    }

    void giveUp() {
        Pictures::inBackground(false);                 // else the loading screen, which waits for the pictures, would cover the tip
        showTips("资源加载失败，请重试");
        after(2, [] { SceneController::GoToSceneByName("Stage"); });
    }
};

// The map of the sites. Each child of AreaButtons is named by its site's number.
struct MainMapScript : Component {
    Ref<Object> AreaButtons;
    FIELDS(AreaButtons)

    void shown() override {
        AreaButtons->eachChild([this](Object& area) {
            const int site = Helper::wholeOf(area.name());
            const bool here = site == model().SelectedMapId;
            nodeBelow(area, "here").activate(here);
            partOf<Text>(area, "state").set(stateOf(site));
            area.need<Button>().onTap([this, site, here] { here ? closeCavePanel(object()) : StepDongfu::instance->TurnTo_stage(site); });
        });
    }

    static std::string stateOf(int site) {
        for (const Shared<MapData>& known : model().data.MapDatas)
            if (known->Id == site && !known->BuildDataList.empty()) return "已有" + std::to_string(known->BuildDataList.count()) + "座建筑";
        return "尚待开辟";
    }
};

const Registered<loadingBarScript> loadingEntry("loadingBarScript");
const Registered<StepDongfu> entry("StepDongfu");
const Registered<MainMapScript> sitesEntry("MainMapScript");

}  // namespace
