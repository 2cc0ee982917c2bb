#pragma once
#include "config/Daily.h"
#include "core/widgets/ShopRows.h"
#include "modes/challenges/BossStand.h"
#include "modes/challenges/BuyBox.h"
#include "modes/challenges/RankedScreen.h"

// The May-Day and the New-Year event: a boss ranked by damage, and a shop for points that the server keeps.
// Template: eventFrame.
class EventScreen : public RankedScreen {
public:
    Ref<Object> shopUI;
    Ref<BuyBox> buy_ui;
    Ref<Button> btnShop;
    Ref<BossStand> boss;
    Ref<Image> backdrop, hasRank;                      // hasRank: he is in the list
    FIELDS_AFTER(RankedScreen, shopUI, buy_ui, btnShop, boss, backdrop, hasRank)

    void onBuy(const myRander& cell);                  // a row of the shop was tapped
    void made() override;
    void shown() override;

protected:
    struct Kind {
        ShopRow::Shop shop;
        const Dict<int, boss51RankAward>& awards;
        std::string record;                            // preference with the best damage of a day; the one with "_TICK" behind tells which
        List<int> currencies;                          // items
        const GoodsCall<int, int>& buy;                // shop row, count
    };
    explicit EventScreen(Kind kind) : kind(std::move(kind)) {}
    virtual void fresh() = 0;                          // asks for points and purchases
    void showRanking();                                // with his best of today and his place of yesterday
    double getTodayMaxHp() const;                      // in hundreds of millions
    bool known = false;                                // the server has told what is bought
    bool pointsKnown = false;                          // the server has told once what the player owns

private:
    void buy(const myRander& cell, int count);
    std::string whyNoUpload() const override { return getTodayMaxHp() > 0 ? "" : "今日无挑战记录"; }
    bool beats(double listed) const override { return getTodayMaxHp() > listed; }
    std::string scoreText(const std::string& score) const override;
    std::string yesterdayText(Places places) const override { return "昨日排行  " + placeText(places.all, 100); }
    void listed(bool found) override { hasRank->object().activate(found); }
    std::string awardOf(Places places) const override { return rankAwards(kind.awards, places.all); }
    bool awardIsPoints() const override { return true; }
    void awarded() override { fresh(), freshRank(); }
    const Kind kind;
};
