#include "state/service/GameService.h"
#include "config/SD.h"
#include "core/Host.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/Features.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/Accrual.h"
#include "state/service/Adverts.h"
#include "state/service/Rewards.h"
#include "state/service/Wallet.h"

void GameService::open() {
    Object& host = Object::make("GameRuning");
    host.surviveScenes();
    host.add<GameService>();
    features.isEnough = [](const std::string& cost) { return Wallet::canPay(cost); };
    features.reduceCaiLiao = [](const std::string& cost) { return Wallet::pay(cost); };
    features.provideRewards = provideRewards;
    aarTest::showTips = showTips;
    aarTest::advertSeen = onADSuccess;
}

// Warnings about the saves come one at a time, each in a box. In a battle, which a box would cover, a tip tells of them first.
static void tellSaveWarnings() {
    static std::string tipped;
    List<std::string>& warnings = saveWarnings();
    if (warnings.empty()) return;
    if (game.fightCtrl) {
        if (std::exchange(tipped, warnings.back()) != warnings.back()) showTips(tipped);
        return;
    }
    const Object* canvas = Object::findInScene("Canvas");
    const Object* box = canvas ? canvas->find("MessagePanel") : nullptr;
    if (!features.inCave() && (!box || box->active())) return;  // one is still being read; in the cave each gets a box of its own
    showMessage(warnings[0]);
    warnings.removeAt(0);
    tipped.clear();
}

void GameService::frame() {
    tellSaveWarnings();
    if (!game.bLogined || !SD::loadIsOk) return;
    if (!game.fightCtrl) accrue(game);
    pollAdverts();
}
