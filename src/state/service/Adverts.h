#pragma once
#include "engine/object/Object.h"

// What an advert pays for.
enum class ADType {
    offline = 1, getTili, getMoney, baoxiang, nitianGaiMing, saveMony, getGas, chouka, reward1, reward2, reward3,
    freshSelectEntries, addDanYaoCaiLiaoPackageNum, getAllDanYaoCailiao, reduceLianDan10Min, freshShop, resetGuanXin,
    resetShenBin, getADJuan, ADZongMengJuanZeng, addDanYaoCaiLiaoPackageNum2, freshSelectEntriesZIJI, freshDongFuShop,
};

struct ADRequest {
    ADType type = ADType::offline;
    int val = 0;                       // amount or argument
    Ref<Object> asker;                 // the screen: it hears the message "onAdvert" with an AdvertPaid
};
struct AdvertPaid {
    ADType type;
    int val;
};

constexpr int kVoucher = 7;            // the item

void ShowAD(const ADRequest& request); // a voucher is spent in place of an advert when there is one
bool onADSuccess();                    // pays the request under way; false: nothing was given
void onADSkip();                       // forgets it: the player went on without
List<int> vouchersToCome();            // what each advert for vouchers that is left today brings
void pollAdverts();                    // once a frame, also while the game stands still

// The service that shows the game's own adverts. The stand-in answers by the settings: it takes its time, and can fail.
class RewardedAdverts {
public:
    virtual ~RewardedAdverts() = default;
    static constexpr int kLoadFailed = 1, kNoAdvert = 20005;  // error, and the detail that a voucher makes good
    virtual void start() {}            // once the player has agreed
    virtual void load() = 0;           // clears the errors of the last time
    virtual void show() = 0;
    bool loaded = false, earned = false;
    int errorCode = 0, errorMoreInfoCode = 0;

    static RewardedAdverts& get();
    static void set(std::unique_ptr<RewardedAdverts> service);
};
