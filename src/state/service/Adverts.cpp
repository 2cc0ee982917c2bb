#include "state/service/Adverts.h"
#include "core/Analytics.h"
#include "core/Host.h"
#include "core/Settings.h"
#include "core/widgets/Dialogs.h"
#include "engine/object/Guard.h"
#include "engine/object/Time.h"
#include "state/Counters.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/service/Rewards.h"

namespace {

constexpr double kPatience = 15;       // real seconds for a load
constexpr double kDoubleTap = 0.35;    // real seconds within which a second tap is part of the first
constexpr int kVouchersForAdvert[] = {1, 1, 1, 1, 1, 2, 1, 1, 1, 1, 2, 1, 1, 1, 2, 1, 1, 2, 1, 2};  // by advert of a day

std::optional<ADRequest> request;      // under way
bool loading = false;
double loadingSince = 0;

std::optional<ADRequest> bought;       // what the last voucher paid for
double boughtAt = 0;

// A desktop has no adverts: this one only takes as long as one, and covers the screen, so that no other is asked for
// meanwhile.
class StandIn : public RewardedAdverts {
    double ready = -1, over = -1;      // when the advert is loaded, and seen; below 0: none is on its way
    void load() override {
        errorCode = errorMoreInfoCode = 0;
        if (!loaded) ready = Time::real() + 0.5;
    }
    void show() override {
        loaded = false;
        over = Time::real() + settings.host.advertSeconds;
        showADLoading();
    }

public:
    void frame() {
        if (ready >= 0 && Time::real() >= ready) {
            ready = -1;
            if (settings.host.advertFails) errorCode = kLoadFailed, errorMoreInfoCode = 1;  // any but kNoAdvert
            else loaded = true;
        }
        if (over >= 0 && Time::real() >= over) {
            over = -1;
            earned = true;
            hideADLoading();
        }
    }
};
StandIn standIn;
std::unique_ptr<RewardedAdverts> given;

void startLoading() {
    RewardedAdverts& service = RewardedAdverts::get();
    service.earned = false;
    loadingSince = Time::real();
    loading = true;
    service.load();
}

void stopLoading() {
    loading = false;
    hideADLoading();
}

void loadFailed(int detail) {
    if (detail == RewardedAdverts::kNoAdvert && getTodayDoNum(game, DayCounter::AdvertsConsoled) < 10) {
        CaiLiaoCtrl::addCaiLiao(kVoucher, 1);
        addPerDayDoData(game, DayCounter::AdvertsConsoled, 1);
        return showTips("广告加载失败,赠送广告券(" + std::to_string(getTodayDoNum(game, DayCounter::AdvertsConsoled)) + "/10)");
    }
    showTips("广告加载失败" + std::to_string(detail));
}

// These adverts pay nothing once the screen that asked is closed. A reward that only an open screen can use belongs here.
bool paysOnlyWhileOpen(ADType type) {
    switch (type) {
        case ADType::baoxiang: case ADType::freshSelectEntries: case ADType::freshSelectEntriesZIJI: case ADType::getAllDanYaoCailiao:
        case ADType::reduceLianDan10Min: case ADType::freshShop: case ADType::freshDongFuShop: case ADType::resetShenBin: return true;
        default: return false;
    }
}

// Calls the screen's "onAdvert". Object::send would hide an error, and the screen has then given nothing. False: it has no such message.
bool tell(Object& screen, const AdvertPaid& paid) {
    bool heard = false;
    screen.eachComponent([&](Component& part) {
        for (const ClassInfo::Message& message : part.type().messages)
            if (message.name == "onAdvert") message.handle(part, paid), heard = true;
    });
    return heard;
}

// What the game itself gives; false for what only the screen that asked can give.
bool grant(const ADRequest& paid) {
    switch (paid.type) {
        case ADType::getTili: case ADType::getMoney:
            gain(paid.type == ADType::getTili ? game.tili : game.money, paid.val);
            // The free dig for coins and this share one wait.
            if (paid.type == ADType::getMoney) game.lastFreeChoukaMoneyTick = DatetimeHelper::GetUtcMilliseconds();
            break;
        case ADType::getGas:
            gain(game.gas, paid.val);
            addPerDayDoData(game, DayCounter::AdvertGas, 1);
            break;
        case ADType::addDanYaoCaiLiaoPackageNum:
        case ADType::addDanYaoCaiLiaoPackageNum2:
            game.danyaoSys.cailiaoPackNum += 20;       // as its button says
            SaveDanYaoSystem();
            return true;
        case ADType::getADJuan: {
            addPerDayDoData(game, DayCounter::AdvertVouchers, 1);
            const int nth = std::min<int>(getTodayDoNum(game, DayCounter::AdvertVouchers), std::size(kVouchersForAdvert));
            const int vouchers = kVouchersForAdvert[nth - 1];
            CaiLiaoCtrl::addCaiLiao(kVoucher, vouchers);
            showTips("获得广告卷 +" + std::to_string(vouchers));
            return true;
        }
        default: return false;
    }
    saveData();
    return true;
}

bool pay(const ADRequest& paid) {
    bool granted = grant(paid);
    if (!paid.asker || (paysOnlyWhileOpen(paid.type) && !paid.asker->shown())) return granted;
    guarded(*paid.asker, "onAdvert", [&] { granted |= tell(*paid.asker, {paid.type, paid.val}); });
    if (paid.type == ADType::chouka && granted) addPerDayDoData(game, DayCounter::AdvertDraws, 1);
    if ((paid.type == ADType::getTili || paid.type == ADType::getMoney) && paid.asker) paid.asker->activate(false);  // its window closes
    return granted;
}

// A voucher pays at once and leaves its button under the finger: a double tap would spend two.
bool tappedTwice(const ADRequest& wanted) {
    return bought && Time::real() - boughtAt < kDoubleTap && bought->type == wanted.type && bought->val == wanted.val && bought->asker == wanted.asker;
}

// Ends the request. False: nothing was given.
bool settle() {
    const ADRequest paid = *std::exchange(request, std::nullopt);
    hideADLoading();
    try {
        return pay(paid);
    } catch (...) {
        reportError("adverts", "onADSuccess", paid.asker.get());
        return false;
    }
}

void countAdvert() {
    constexpr int kPassTask = 9;       // of the season pass: to see adverts
    countPassTask(game, kPassTask);
    addADNum(game);
}

}  // namespace

RewardedAdverts& RewardedAdverts::get() { return given ? *given : standIn; }
void RewardedAdverts::set(std::unique_ptr<RewardedAdverts> service) { given = std::move(service); }

void ShowAD(const ADRequest& wanted) {
    if (tappedTwice(wanted)) return;
    request = wanted;                  // also while an advert loads: that one then pays for this
    const int vouchers = CaiLiaoCtrl::getCaiLiaoNum(kVoucher);
    if (wanted.type != ADType::getADJuan && vouchers > 0) {
        CaiLiaoCtrl::reduceCaiLiao(kVoucher, 1);
        if (!settle()) return CaiLiaoCtrl::addCaiLiao(kVoucher, 1);
        countAdvert();
        bought = wanted;
        boughtAt = Time::real();
        return showTips("消耗免广告卷,剩余" + std::to_string(vouchers - 1));
    }
    Analytics::get().event("请求广告", 3, {{"广告类型", std::to_string(int(wanted.type))}, {"角色等级", std::to_string(game.lv)}, {"闯关等级", std::to_string(game.curStageID)}});
    if (game.isIn233) return void(Host::get().call("showVideoJlAd233"));
    if (game.isIn4399) return void(Host::get().call("showVideoJlAd4399"));
    if (loading) return showTips("广告加载中");
    showADLoading();
    startLoading();
}

bool onADSuccess() {
    if (!request) return false;
    countAdvert();                     // it was seen, whatever it brings
    return settle();
}

List<int> vouchersToCome() {
    const int watched = clamp<int>(getTodayDoNum(game, DayCounter::AdvertVouchers), 0, std::size(kVouchersForAdvert));
    return {std::begin(kVouchersForAdvert) + watched, std::end(kVouchersForAdvert)};
}

void onADSkip() {
    request.reset();
    if (loading) stopLoading();
}

void pollAdverts() {
    standIn.frame();
    RewardedAdverts& service = RewardedAdverts::get();
    if (request && service.earned) {
        service.earned = false;
        onADSuccess();
        return;
    }
    if (!loading) return;
    if (Time::real() - loadingSince > kPatience) {
        stopLoading();
        showTips("广告加载超时，请重试" + std::to_string(service.loaded) + std::to_string(service.errorCode));
        if (service.loaded) service.show();            // it has come at the last moment
    } else if (service.errorCode == RewardedAdverts::kLoadFailed) {
        stopLoading();
        loadFailed(service.errorMoreInfoCode);
    } else if (service.loaded) {
        stopLoading();
        showTips("广告加载成功,开始展示广告");
        service.show();
    }
}
