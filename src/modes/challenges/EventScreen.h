#pragma once
#include "config/Daily.h"
#include "core/widgets/ShopRows.h"
#include "modes/challenges/BuyBox.h"
#include "modes/challenges/RankedScreen.h"

// The May-Day and the New-Year event: a boss ranked by damage, and a shop for points that the server keeps.
// Template: eventFrame.
class EventScreen : public RankedScreen {
public:
    Ref<Object> shopUI, shopContent1, shopContent2, shopContent3;  // titles, skins, items
    Ref<BuyBox> buy_ui;
    Ref<Button> btnShop;
    Ref<Image> centrepiece;
    Ref<Text> txtBoss, txtJiFen, txtShopJiFen;
    FIELDS_AFTER(RankedScreen, shopUI, shopContent1, shopContent2, shopContent3, buy_ui, btnShop, centrepiece, txtBoss, txtJiFen, txtShopJiFen)

    static void messages(auto&& on) { on("onBuy", &EventScreen::onBuy); }

    void onBuy(const myRander& cell);
    void made() override;
    void shown() override;

protected:
    struct Kind {
        ShopRow::Shop shop;
        const Dict<int, wuyi_shop>& goods;
        const Dict<int, boss51RankAward>& awards;
        std::string record;                            // the preference that holds today's best damage
        List<int> currencies;
        const WebCall<int, int>& buy;
    };
    explicit EventScreen(Kind kind) : kind(std::move(kind)) {}
    virtual void fresh() = 0;                          // asks for points and purchases
    void showBoss(int copy);
    double getTodayMaxHp() const;                      // in hundreds of millions
    bool known = false;                                // the server has told what is bought

private:
    void freshrander();
    void buy(const myRander& cell, int count);
    std::string whyNoUpload() const override { return getTodayMaxHp() > 0 ? "" : "今日无挑战记录"; }
    std::string scoreText(const std::string& score) const override { return score + "亿"; }
    std::string yesterdayText(Places places) const override { return "昨日排行  " + placeText(places.all, 100); }
    std::string awardOf(Places places) const override;
    bool awardIsPoints() const override { return true; }
    void awarded() override { fresh(); }
    const Kind kind;
};
