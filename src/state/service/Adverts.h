#pragma once
#include "engine/object/Object.h"

// What an advert pays for.
enum class ADType {
    offline = 1, getTili, getMoney,                    // cultivation of the time away; stamina; coins
    baoxiang, nitianGaiMing, saveMony,                 // in battle: a chest, a revival, threefold coins
    getGas, chouka, reward1, reward2, reward3,         // cultivation; draws; a green and an orange forging, a dig for coins
    freshSelectEntries,                                // other perks to choose from
    addDanYaoCaiLiaoPackageNum, getAllDanYaoCailiao, reduceLianDan10Min,  // alchemy: room, missing herbs, less time
    freshShop, resetGuanXin, resetShenBin,             // new offers; stars or a divine weapon back to the start
    getADJuan, ADZongMengJuanZeng,                     // vouchers; a donation to the sect
    addDanYaoCaiLiaoPackageNum2, freshSelectEntriesZIJI, freshDongFuShop,  // as those above; the cave merchant's offers
};

struct ADRequest {
    ADType type = ADType::offline;
    int val = 0;                       // an amount, or an id that the screen gets back
    Ref<Object> asker;                 // the screen: it hears the message "onAdvert" with an AdvertPaid
};
struct AdvertPaid {                    // of the request
    ADType type;
    int val;
};

constexpr int kVoucher = 7;            // item: spent in place of an advert

void ShowAD(const ADRequest& request); // or spends a voucher, when there is one, and pays at once
bool onADSuccess();                    // pays the request under way; false: nothing was given
void onADSkip();                       // forgets the request: the player went on without the advert
List<int> vouchersToCome();            // how many each advert for vouchers brings that is left today
void pollAdverts();                    // once a frame, also while the game stands still

// The service that shows the game's own adverts. The stand-in answers by the settings: it takes its time, and can fail.
class RewardedAdverts {
public:
    virtual ~RewardedAdverts() = default;
    static constexpr int kLoadFailed = 1, kNoAdvert = 20005;  // an errorCode; the errorMoreInfoCode for which the player gets a voucher
    virtual void start() {}            // once the player has accepted the terms
    virtual void load() = 0;           // clears the errors of the last time
    virtual void show() = 0;
    bool loaded = false;               // an advert can be shown
    bool earned = false;               // it was seen to its end
    int errorCode = 0, errorMoreInfoCode = 0;  // 0: none

    static RewardedAdverts& get();
    static void set(std::unique_ptr<RewardedAdverts> service);  // null: the stand-in
};
