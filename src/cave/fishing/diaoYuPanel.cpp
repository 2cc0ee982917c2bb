#include "cave/fishing/diaoYuPanel.h"
#include "config/Items.h"
#include "core/AudioManager.h"
#include "state/GameRuning.h"

using Outcome = cave::Struggle::Outcome;

static const Registered<diaoYuPanel> entry("diaoYuPanel");

void diaoYuPanel::made() {
    btnLaXian->onDown([] { AudioManager::playUISound("laxian", true, 1); });
    btnLaXian->onUp([this] { if (struggle) AudioManager::playUISound("fangxian", true, 1); });
}

void diaoYuPanel::hidden() {
    struggle.reset();
    AudioManager::StopNormalAudioSource(1);
    AudioManager::StopNormalAudioSource(2);
}

void diaoYuPanel::WaitTimeToFish(std::function<void()> endAc) {
    endAction = std::move(endAc);
    castAt = lastFrame = Time::real();
    biteAt = castAt + cave::secondsToBite(model().data.yuerItemId);
    object().activate(true);
    hookedPanel->activate(false);
    imgRod->setPicture("img_dongfu_diaoyu_gan_song");
    AudioManager::playUISound("gouLuoShui", false, 1);
}

void diaoYuPanel::frame() {
    constexpr double kLongestFrame = 0.1;              // a hitch breaks no line
    const double now = Time::real(), passed = now - std::exchange(lastFrame, now);
    if (struggle) fight(float(std::min(passed, kLongestFrame)));
    else if (now >= biteAt) HookedFish();
    else text_waitTip->set("等待鱼儿上钩" + std::string(size_t((now - castAt) * 2) % 7, '.'));
}

void diaoYuPanel::HookedFish() {
    const PlayerData& data = model().data;
    const fishs* fish = game.testFishId > 0 ? SD::fisheDic.find(game.testFishId)
                                            : cave::drawFish(SD::fishPoolDic.at(data.diaoyuPlaceId), model().isNight(), data.yuerItemId);
    if (!fish) return showTips("此时此地没有鱼肯吃这种饵"), end();
    struggle.emplace(*fish, SD::robDic.at(data.yuganRodId));
    img_target->setPicture(itemRow(fish->item).dropIcon);
    hookedPanel->activate(true);
    showStruggle();
}

void diaoYuPanel::fight(float seconds) {
    const bool wasFrenzied = struggle->kuangbao;
    const int warned = struggle->warnings;
    if (const Outcome outcome = struggle->advance(seconds, btnLaXian->held()); outcome != Outcome::Open) return finish(outcome);
    if (struggle->warnings > warned) warnedAt = Time::real(), AudioManager::playUISound("yujing", false, 1);
    if (struggle->kuangbao != wasFrenzied) AudioManager::playUISound(wasFrenzied ? "yufangsong" : "yukuangbao", true, 2);
    showStruggle();
}

void diaoYuPanel::showStruggle() {
    constexpr float realDistance = 897.82f;            // of the bar
    const bool frenzied = struggle->kuangbao, flashes = Time::real() - warnedAt < 0.1;
    const float shake = frenzied ? 5 * float(std::sin(Time::real() * 60)) : 0;
    yu->object().setLocalPosition({(struggle->distance - 0.5f) * realDistance, shake});
    yu->setPicture(flashes ? "img_dongfu_diaoyu_yu_3" : frenzied ? "img_dongfu_diaoyu_yu_2" : "img_dongfu_diaoyu_yu_1");
    imgRod->setPicture(btnLaXian->held() ? "img_dongfu_diaoyu_gan_la" : "img_dongfu_diaoyu_gan_song");
    sliderNaijiu->set(struggle->strain);
    sliderNaijiu->look = struggle->strain >= 0.8f ? "red" : "gold";
    text_waitTip->set(frenzied ? "鱼在挣扎，小心断线！" : struggle->warnings > 0 ? "鱼要发力了……" : "鱼儿上钩，按住拉线");
}

void diaoYuPanel::finish(Outcome outcome) {
    const fishs& fish = struggle->fs;
    outcome == Outcome::Caught ? cave::landFish(model().data, fish) : cave::loseFish(model().data);
    model().SavePlayerData();
    model().storeChanged.raise();
    end();
    if (outcome == Outcome::Escaped) return showTips("鱼已经跑走");
    if (outcome == Outcome::LineBroke) return showTips("鱼线断了"), AudioManager::playUISound("duanxian", false, 1);
    const Item& item = itemRow(fish.item);
    showReveal({.title = "捕鱼成功", .quality = item.colorlevel, .picture = item.icon, .caption = "获得物品" + item.name + " X 1"});
}

void diaoYuPanel::end() {
    object().activate(false);
    endAction();
}
