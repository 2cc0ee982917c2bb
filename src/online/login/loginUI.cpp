#include "online/login/loginUI.h"
#include "config/C.h"
#include "config/Items.h"
#include "config/SD.h"
#include "core/Analytics.h"
#include "core/AppStore.h"
#include "core/AssetLoading.h"
#include "core/AudioManager.h"
#include "core/SceneController.h"
#include "core/widgets/ArtNames.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/Screens.h"
#include "core/widgets/Window.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/data/Cipher.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/figure/Rig.h"
#include "engine/object/Guard.h"
#include "engine/object/Loop.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"
#include "events/OfflineRewards.h"
#include "events/SignIn.h"
#include "modes/copy/CopyMapRules.h"
#include "online/login/MinorProtection.h"
#include "online/web/Deal.h"
#include "online/web/MyWebRequest.h"
#include "online/web/Reply.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/Snapshot.h"
#include "state/service/CloudUpload.h"
#include "state/service/Owed.h"
#include "state/service/StageRules.h"
#include <SDL2/SDL.h>

const Registered<loginUI> loginScreen("loginUI");
constexpr int kPartsToLoad = 5;                        // the tables and four bundles

template <class T>
T& loginUI::part(std::string_view name) const {
    Object* node = object().findBelow(name);
    if (!node) throw Failure("the login screen lacks " + std::string(name));
    return node->need<T>();
}
void loginUI::show(std::string_view name, bool on) const {
    if (Object* node = object().findBelow(name)) node->activate(on);
}
void loginUI::showInTurn(const char* name) {
    inTurn([self = Ref<loginUI>(this), name] { if (self) self->show(name); });
}
void loginUI::onTap(std::string_view name, std::function<void()> action) const { part<Button>(name).onTap(std::move(action)); }
Object& loginUI::home() const {
    Object* home = object().parent() ? object().parent()->find("HeroPanel") : nullptr;
    if (!home) throw Failure("the login screen stands outside the home scene");
    return *home;
}

static void offerGain(const OfflineGain& gain) {
    inTurn([gain] {
        Object* panel = gain.gas >= 1 ? openScreen("offlinePanel") : nullptr;
        if (panel) panel->need<offlineUI>().show(gain.gas, gain.minutes, gain.away);
        else openSignIn();                             // offlinePanel opens it once the gain is taken
    });
}

// ---- Start -------------------------------------------------------------------------------------------------------------------

void loginUI::shown() {                                // only screens of just that size have a larger background
    if (Canvas::screenSize() == Vec2{2560, 1600}) object().findBelow("loginBk")->setLocalScale(1.2f);
}

void loginUI::started() {
    constexpr int kUnknownVersion = 308;               // until the host has told the real one; too old to enter with
    if (SceneController::sceneIndex >= 0) {            // back from another scene
        object().activate(false);
        home().activate(true);
        if (game.selectStageID > 0) home().send("checkOpenFunction", game.selectStageID);
        return;
    }
    object().moveToIndex(home().index() + 1);          // screens open over it
    if (accountId().empty()) changeAccountId(cipher::guid());
    bindButtons();
    load();
    game.curAndrionVersion = kUnknownVersion;
    if (myPlayerPrefs::GetInt("isAndrionYinSi") == 1) {
        Log::debug("隐私之前已经同意，直接进入");
        InitAndrion();
    } else {
        part<Text>("txtYINGSI").set(C::GAME_YINGSI);
        show("panelYinSi");
    }
}

void loginUI::bindButtons() {
    part<Text>("txtUUID").shows(accountId);
    part<Slider>("sliderLoading").shows([this] { return float(partsLoaded) / kPartsToLoad; });
    const auto closes = [this](const char* button, const char* panel) {
        onTap(button, [this, panel] { show(panel, false); });
    };
    closes("btnNoUpdate", "panelUpdate");
    closes("btnClose12Year", "Panel12Year");
    onTap("btn12Year", [this] { show("Panel12Year"), AudioManager::PlayUISound("OpenUI"); });
    onTap("btnGotoUpdate", [this] { show("panelUpdate", false), AppStore::get().openUpdatePage(); });
    onTap("btnDownCloudData", [this] {
        if (Object* panel = openScreen("panelCloud", this)) panel->send("Init", true);
    });
    onTap("btnDuiHuanMa", [this] { openScreen("PanelDuiHuanMa", this); });
    onTap("btnTapLogin", [this] { showTapTapLogin(); });
    onTap("btnExitGame", [] { Loop::quit(); });
    onTap("btnAgreeYinSi", [this] {
        Log::debug("同意隐私权限");
        show("panelYinSi", false);
        myPlayerPrefs::SetInt("isAndrionYinSi", 1);
        show("panelPermission");
    });
    onTap("btnPermissionOk", [this] {
        show("panelPermission", false);
        after(0.1f, [this] { InitAndrion(); });
    });
    onTap("btnCopy", [] {
        SDL_SetClipboardText(accountId().c_str());
        showTips("信息拷贝成功");
    });
    onTap("btnCloseNotice", [this] {
        show("PanelCeshiNotice", false);
        show("btnLogin");
        show("btnLoginText");
    });
    onTap("btnLoginText", [this] { part<Button>("btnLogin").tap(); });
    onTap("btnLogin", [this] { enterGame(); });
}

// ---- Loading -----------------------------------------------------------------------------------------------------------------

Task loginUI::load() {
    // words: what the loading bar says. kept: where the bundle stays for the whole game; null: only this screen needs it.
    struct Part { const char *path, *words; Bundle GameRuning::*kept; };
    static constexpr Part kParts[] = {{C::AB_UI_HOME, "加载主界面资源", nullptr},
                                      {C::AB_UI_SELECTHERO, "加载主界面资源", &GameRuning::selectHeroAB},
                                      {C::AB_UI_ICON, "加载图标资源", &GameRuning::iconAB},
                                      {C::AB_UI_PREFAD, "加载角色资源", &GameRuning::prefadUIAB}};
    static_assert(std::size(kParts) + 1 == kPartsToLoad);
    co_await nextFrame();                              // the screen is seen before the work begins
    while (!loadTables()) co_await askToRetry();
    ++partsLoaded;
    for (const Part& part : kParts) {
        for (opened = {}; !opened;) {
            co_await object().need<DownloadAssetBundle>().StartDownLoad(part.path, part.words, [this](Bundle bundle) { opened = bundle; });
            if (!opened) co_await askToRetry();
        }
        (part.kept ? game.*part.kept : homeAB) = opened;
        if (!part.kept) addLongTexts();
        ++partsLoaded;
    }
    loaded();
}

bool loginUI::loadTables() {
    if (SD::loadIsOk) return true;
    try {
        SD::load(Bundle::assets + "/tables");
    } catch (const std::exception& error) {
        return Log::error(error.what()), false;
    }
    describeArt();
    return true;
}

Task loginUI::askToRetry() {
    retry = false;
    showMessage("资源加载失败，请检查后重试", [this] { retry = true; });
    co_await until([this] { return retry; });
}

// The start-up notice and the advice on ages. They come with homeAB, and go with it as the player enters.
void loginUI::addLongTexts() {
    for (const char* words : {"noticeWords", "ageWords"})
        if (Object* made = Templates::make(words)) made->moveTo(object().findBelow(words), Object::Keep::Local);
}

void loginUI::loaded() {
    LoadGameData();
    if (Pictures::mayLag) figures::Rig::readAhead(), Pictures::drawAhead();  // while the player reads
    showTitle();
    showInTurn("PanelCeshiNotice");
    if (game.isInTapTap) askForUpdate();
    lookForCloudSave();
}

// Tells what the cloud keeps when this device's save was damaged, or when the player has signed in to an account that may have
// another save there. In both cases (saveHasLoss) autoSaveClound replaces no copy in the cloud, but tells of it.
void loginUI::lookForCloudSave() {
    const bool consented = myPlayerPrefs::GetInt("isAndrionYinSi") == 1;
    if (consented && ready() && saveHasLoss()) autoSaveClound();
}

void loginUI::showTitle() {
    // Maid and hero were there before, but transparent: so their pictures were ready before the first frame was shown.
    if (!std::exchange(isTitleShown, true)) fadeTo(*object().findBelow("loginArmute"), 1, 0.3f);
    show("loadingVX", false);
    AudioManager::PlayUISound("OpenUI");
}

void loginUI::askForUpdate() {
    MyWebRequest::checkVersion(*this, game.curAndrionVersion, [this](const std::string& reply) {
        if (reply::whole(reply).value_or(0) > game.curAndrionVersion) showInTurn("panelUpdate");
    });
}

// ---- Into the game ---------------------------------------------------------------------------------------------------------

void loginUI::enterGame() {
    if (game.curAndrionVersion < kLeastVersion) return showTips("版本过低，请尽快更新版本");
    if (!MinorProtection::mayPlay()) return showTips("正在确认是否可以游戏，请稍候");
    const int rate = game.jieneng == 1 ? 30 : 60;
    Time::setFrameRate(rate);
    Log::debug("设置帧率:" + std::to_string(rate));
    homeAB.unload();
    Log::debug("卸载homeAB");
    guarded(object(), "analytics", [this] { tellAnalytics(); });

    const bool isNew = game.lv == 0;
    if (isNew) NewGameStart();
    home().activate(true);
    if (!isNew) enterOldGame();
    game.bLogined = true;
    AnyDeal::askAgain();
    nameMasteredArts();
    object().activate(false);
}

void loginUI::enterOldGame() {
    const OfflineGain gain = creditOffline(game, Clock::utcNow());
    payOwed();
    saveData();
    offerFight();
    offerGain(gain);
    tellLastWin();
}

// The game ended before the player saw what his last win had brought: the opening scene, or new features.
void loginUI::tellLastWin() {
    const int stage = myPlayerPrefs::GetInt(kUntold);
    if (stage < 1) return;
    SceneController::tellAtHome = [self = Ref<loginUI>(this), stage] {
        if (stage != kBeforeOpening) return self->home().send("checkOpenFunction", stage);
        inTurn([] {
            beginBattle(game, C::START_OPENING_1);
            SceneController::GoToSceneByName("Main");
        });
    };
}

void loginUI::offerFight() {
    settleBrokenOff(game);
    if (game.recoveing.stageid < 1) return;
    const char* reason = whyNotGoneOnWith(game.recoveing.stageid, game.recoveing.curcopymapid, hasLostItsBoss());
    if (!reason) {
        openScreen("RecovePanel");
        return;
    }
    Log::debug(reason);
    forgetSnapshot();
}

// The profile's values are samples, and tell nothing of the player.
void loginUI::tellAnalytics() {
    Analytics& service = Analytics::get();
    const Analytics::Facts profile{{"name", service.deviceId()}, {"type", "20"}, {"gender", "male"}, {"age", "18"},
                                   {"property1", "property1"}, {"property2", "2"}, {"property3", "3.14"}, {"property4", "property4"},
                                   {"property5", "property5"}, {"property6", "0.618"}, {"property7", "property7"},
                                   {"property8", "property8"}, {"property9", "9.8"}, {"property10", "property10"}};
    if (game.lv == 0) service.account(true, profile);
    service.account(false, profile);
}

// Who holds the item of an art's higher form sees the art under that name.
void loginUI::nameMasteredArts() {
    for (const int item : game.dicCaiLiao.keys())
        if (const Item* row = SD::Item_Dic.find(item)) nameArtAfter(*row);
}
