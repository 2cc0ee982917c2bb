#include "state/service/GameService.h"
#include "config/SD.h"
#include "core/Host.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/Features.h"
#include "online/web/Mail.h"
#include "online/web/MyWebRequest.h"
#include "state/GameRuning.h"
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
    MyWebRequest::showTips = showTips;
    ServerMail::provideRewards = provideRewards;
    aarTest::showTips = showTips;
    aarTest::advertSeen = onADSuccess;
}

void GameService::step() {
    if (game.bLogined && !game.fightCtrl && SD::loadIsOk) accrue(game);
}
void GameService::frame() {
    if (game.bLogined && SD::loadIsOk) pollAdverts();
}
