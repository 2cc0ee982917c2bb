#include "core/AppStore.h"
#include "core/Music.h"
#include "core/widgets/ScreenKit.h"
#include "engine/base/Log.h"
#include "engine/object/Time.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"

namespace {

// The player's options. Sound and music change at the tap, vibration and power saving when the panel closes.
struct settingPanel : Component {
    Ref<Button> btnYinXiao, btnYingXiao2;              // sounds: there while they are on; while they are off
    Ref<Button> btnYingYue, btnYingYue2;               // music
    Ref<Toggle> togZhengDong, togJieNeng;              // vibration; power saving
    Ref<Button> btnClose, btnClose2;
    FIELDS(btnYinXiao, btnYingXiao2, btnYingYue, btnYingYue2, togZhengDong, togJieNeng, btnClose, btnClose2)

    void made() override {
        switches(*btnYinXiao, &GameRuning::yinxiaoSet, 0);
        switches(*btnYingXiao2, &GameRuning::yinxiaoSet, 1);
        switches(*btnYingYue, &GameRuning::shenyinSet, 0);
        switches(*btnYingYue2, &GameRuning::shenyinSet, 1);
        btnClose->onTap([this] { close(); });
        btnClose2->onTap([this] { close(); });
    }

    void shown() override {
        showButton();
        togZhengDong->set(game.zhengdong == 1);
        togJieNeng->set(game.jieneng == 1);
    }

    // value: 1 on, 0 off.
    void switches(Button& button, int GameRuning::*option, int value) {
        button.onTap([this, option, value] {
            game.*option = value;
            saveData();
            if (option == &GameRuning::shenyinSet) Object::findInScene("Canvas")->eachBelow<music>([](music& track) { track.closeOrPlayerMusic(); });
            showButton();
        });
    }

    void showButton() {
        btnYinXiao->object().activate(game.yinxiaoSet == 1);
        btnYingXiao2->object().activate(game.yinxiaoSet != 1);
        btnYingYue->object().activate(game.shenyinSet == 1);
        btnYingYue2->object().activate(game.shenyinSet != 1);
    }

    void close() {
        game.zhengdong = togZhengDong->on;
        game.jieneng = togJieNeng->on;
        Time::setScale(1);                             // in case something left the time stopped
        Time::setFrameRate(game.jieneng == 1 ? 30 : 60);  // as PauseUI and loginUI do
        saveData();
        object().activate(false);
    }
};

// Asks for a review on the distribution store's page, and pays each time that the page has opened.
struct sharePanel : Component {
    Ref<Button> btnShare;
    FIELDS(btnShare)

    void made() override { btnShare->onTap([this] { review(); }); }

    void review() {
        if (!game.isInTapTap) return object().activate(false);  // home then has no button for this panel
        btnShare->pressable = false;                   // until the store has answered
        AppStore::get().openReviewPage([panel = Ref<sharePanel>(this)](bool opened) {
            if (opened) thank();
            if (!panel) return;
            panel->btnShare->pressable = true;
            if (opened) panel->object().activate(false);
        });
    }

    static void thank() {
        Log::debug("打开游戏评论区成功");
        provideRewards("1:3000,7:5");                  // copper and advert vouchers, as the tip says
        showTips("感谢评论 +3000铜钱 +5广告卷");
    }
};

const Registered<settingPanel> settingsEntry("settingPanel");
const Registered<sharePanel> shareEntry("sharePanel");

}  // namespace
