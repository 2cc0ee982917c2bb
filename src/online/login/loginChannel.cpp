#include "core/Analytics.h"
#include "core/AppStore.h"
#include "core/Host.h"
#include "core/widgets/Dialogs.h"
#include "engine/base/Log.h"
#include "engine/object/Guard.h"
#include "online/login/MinorProtection.h"
#include "online/login/loginUI.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/Adverts.h"

// The channel that this copy of the game came by, and what goes with it. Nothing of this runs before the player has accepted the
// privacy terms.

void loginUI::InitAndrion() {
    // For a host that does not know one of the methods: that ends this function.
    game.isInTapTap = game.isIn233 = game.isIn4399 = game.isNeedTapTapFangChengMi = false;
    Host& host = Host::get();
    game.curAndrionVersion = host.call("getVersionCode");
    object().findBelow("txtVersion")->need<Text>().set("Ver:" + std::to_string(game.curAndrionVersion));
    game.openLianJi = host.call("openLianJi");
    game.isInTapTap = host.call("isInTapTap");
    game.isIn233 = host.call("is233");
    game.isIn4399 = host.call("is4399");
    game.isNeedTapTapFangChengMi = host.call("isNeedTapTapFangChengMi");
    host.call("isOpenGroMoreADLog");                   // though the answer is of no use here
    if (game.isIn233) host.call("init233GuangGao");
    if (game.isIn4399) host.call("init4399GuangGao");
    const auto word = [](bool flag) { return std::string(flag ? "True" : "False"); };
    Log::debug("****isInTapTap =" + word(game.isInTapTap));
    Log::debug("****isIn233 =" + word(game.isIn233));
    Log::debug("****isIn4399 =" + word(game.isIn4399));
    if (!game.isIn233 && !game.isIn4399) guarded(object(), "adverts", [] { RewardedAdverts::get().start(); });
    guarded(object(), "analytics", [] { Analytics::get().start(); });

    if (game.isInTapTap) InitTapTapSDK();
    else if (game.isNeedTapTapFangChengMi) MinorProtection::instance().begin();
}

// The id of the store's account takes the place of the game's own; the saves go over to it.
void loginUI::take(const StoreAccount& account) {
    myPlayerPrefs::SetString("nickname", account.nickname);
    if (!account.id.empty()) changeAccountId(account.id);
    myPlayerPrefs::SetString("taptapOpenid", account.openid);
    myPlayerPrefs::SetString("taptapUnionid", account.unionid);
}

void loginUI::InitTapTapSDK() {
    Log::debug("开始登陆taptap");
    AppStore::get().start();
    AppStore::get().currentUser([self = Ref<loginUI>(this)](const AppStore::Answer& answer) {
        if (!self) return;
        if (!answer.account) {
            Log::debug("当前未登录");
            return self->showInTurn("panelTapLogin");
        }
        self->take(*answer.account);
        self->lookForCloudSave();
        MinorProtection::instance().begin();
    });
}

void loginUI::showTapTapLogin() {
    show("panelTapLogin", false);                      // no second sign-in while one is under way
    AppStore::get().signIn([self = Ref<loginUI>(this)](const AppStore::Answer& answer) {
        if (!self) return;
        if (!answer.account) {
            Log::debug("store sign-in: error " + std::to_string(answer.error));
            self->show("panelTapLogin");
            showTips("Tap登录异常:" + std::to_string(answer.error));
            if (answer.error == AppStore::kCancelled) showTips("登录取消");
            return;
        }
        self->take(*answer.account);
        showTips("登录成功" + answer.account->nickname);
        // A sign-in by hand reads the save and shows the notice anew, and the store's check waits a little. While the game is still
        // loading, load() will do the first.
        if (self->ready()) self->loaded();
        self->after(2, [] { MinorProtection::instance().begin(); });
    });
}
