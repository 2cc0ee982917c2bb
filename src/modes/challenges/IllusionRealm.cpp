#include "config/Items.h"
#include "config/Stages.h"
#include "core/pure/Helper.h"
#include "modes/challenges/BuyBox.h"
#include "modes/challenges/RankedScreen.h"
#include "state/EventRecord.h"
#include "state/GameRuning.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"

// The illusion realm: five lesser bosses, each of which weakens the lord or his escort for the day.

namespace {

constexpr int kFirstLesser = 3011, kFirstLord = 3021, kCoin = 36, kEquipment = 2, kLord = 0;

bool beatenToday(int copy) { return !isFirstKillonToday(game.huanjingdata, copy); }
int lordCopy(int difficulty) { return beatenToday(kFirstLesser) ? (kFirstLord + difficulty) * 10 + 1 : kFirstLord + difficulty; }

// Of two lesser bosses, from `first` on.
int escortOf(int first, int whole) {
    const int beaten = beatenToday(first) + 2 * beatenToday(first + 1);
    return beaten == 0 ? whole : whole * 10 + beaten;
}

int leftOf(const HuoDong_shop& row) { return row.limit - getBuyTimes(game.huanjingdata, row.id); }
std::string stockOf(const HuoDong_shop& row) { return std::to_string(leftOf(row)) + "/" + std::to_string(row.limit); }

bool buy(const HuoDong_shop& row, int count) {
    if (count > leftOf(row) || !Wallet::pay(Cost(kCoin, row.price) * count)) return false;
    addBuyTimes(game.huanjingdata, row.id, count);
    if (row.type != kEquipment) addItem(row.itemid, row.num * count, false);
    else for (int i = 0; i < row.num * count; ++i) addZhuangBei(row.itemid, row.zhuangbeiQuality, 1, 0);
    saveData();
    return true;
}

Reveal::Tile tileOf(const HuoDong_shop& row) { return row.type == kEquipment ? tileOfEquipment(row.itemid, row.zhuangbeiQuality) : tileOfItem(row.itemid, row.num); }

struct huanJingPanel : Component {
    Ref<ListView> bosses, listShopContent;
    Ref<TabBar> selectButtons;
    Ref<Image> centrepiece;
    Ref<Text> txtBoss, txtTiLi, txtEffect;
    Ref<Object> rewards, imgShop, imgRule;
    Ref<Button> btnAttack, btnUserHuanJingBuff, btnShop, btnRule;
    Ref<BuyBox> imgBuy;
    FIELDS(bosses, listShopContent, selectButtons, centrepiece, txtBoss, txtTiLi, txtEffect, rewards, imgShop, imgRule, btnAttack, btnUserHuanJingBuff,
           btnShop, btnRule, imgBuy)
    int lesser = kLord;                                // the chosen boss's copy map
    bool useHuanJingBuff = false;

    void made() override {
        selectButtons->onChosen([this](int) { showBoss(); });
        btnAttack->onTap([this] { fight(); });
        btnRule->onTap([this] { imgRule->activate(true); });
        btnShop->onTap([this] { imgShop->activate(true), showShop(); });
        btnUserHuanJingBuff->visibleIf([this] { return lesser != kLord; }).onTap([this] { useHuanJingBuff = !useHuanJingBuff, showBoss(); });
    }

    void shown() override {
        constexpr int kFirstVisit = 400011001;
        imgShop->activate(false);
        txtTiLi->set("幻境体力 " + std::to_string(getTiLi(game.huanjingdata)) + "/130");
        bosses->fill(List<int>{3011, 3012, 3013, 3014, 3015, kLord}, [](Object& cell, int copy) {
            const int shown = copy == kLord ? kFirstLord : copy;
            showPortrait(partOf<Image>(cell, "face"), stageOfCopy(shown), "face");
            partOf<Text>(cell, "txtName").set(bossNameOfCopy(shown));
            nodeBelow(cell, "beaten").activate(copy != kLord && beatenToday(copy));
        }, [this](int copy) { lesser = copy, showBoss(); });
        if (getJuQingEventDoTimes(game, kFirstVisit) < 1) showJuQing(kFirstVisit, &object());
    }

    int copy() const { return lesser == kLord ? lordCopy(selectButtons->chosen()) : lesser; }
    int staminaNeeded() const { return lesser == kLord ? 20 : 10; }

    void showBoss() {
        constexpr const char* kEffects[] = {"今日击败后，幻境之主的生命与攻击大减。", "今日击败后，影狼护卫的生命减半。", "今日击败后，影狼护卫的攻击减半。",
                                            "今日击败后，影鬼护卫的生命减半。", "今日击败后，影鬼护卫的攻击减半。"};
        showPortrait(*centrepiece, stageOfCopy(copy()));
        txtBoss->set(bossNameOfCopy(copy()));
        txtEffect->set((lesser == kLord ? "携四名护卫而来。先破五处幻影，可削其势。" : kEffects[lesser - kFirstLesser]) + ("\n获胜消耗体力 " + std::to_string(staminaNeeded())));
        selectButtons->object().activate(lesser == kLord);
        btnUserHuanJingBuff->label = useHuanJingBuff ? "幻身：开" : "幻身：关";
        showStageAward(SD::bossfuben_reward_Dic.at(lesser == kLord ? kFirstLord + selectButtons->chosen() : lesser));
    }

    void showStageAward(const bossfuben_reward& row) {
        List<ItemInfo> goods = isShouTong(game.huanjingdata, copy()) ? Helper::AnalyzeReward(row.firstPassReward) : List<ItemInfo>();
        int firsts = goods.count();
        for (const ItemInfo& one : Helper::AnalyzeReward(row.passreward)) goods.add(one);
        fillList<itemRander>(*rewards, "itemRander", goods, [&](itemRander& tile, const ItemInfo& one) {
            tile.init(one.itemId, one.itemCount);
            if (firsts-- > 0) tile.showShouTong();
        });
    }

    void fight() {
        if (getTiLi(game.huanjingdata) < staminaNeeded()) return showTips("体力不足");
        const int wolf = escortOf(3012, 3100102), ghost = escortOf(3014, 3100105);
        game.copymapAttonMonsters = lesser == kLord ? List<int>{wolf, wolf, ghost, ghost} : List<int>();
        game.copymapAttonHeroBuff = lesser != kLord && useHuanJingBuff ? getCurJingJieHuanJingBuffId() : 0;
        enterCopyMap(copy());
    }

    void showShop() {
        listShopContent->fill(rowsOf(SD::HuoDong_shop_Dic), [this](Object& cell, const HuoDong_shop* row) {
            partOf<Text>(cell, "txtName").set(row->name + (row->num > 1 ? "×" + std::to_string(row->num) : ""));
            partOf<Image>(cell, "itemIcon").setPicture(tileOf(*row).icon);
            partOf<Text>(cell, "limit").set("限购 " + stockOf(*row));
            partOf<Text>(cell, "price").set(std::to_string(row->price));
            partOf<Button>(cell, "btnBuy").onTap([this, row] { selectBuyRander(*row); });
        });
    }

    void selectBuyRander(const HuoDong_shop& row) {
        if (leftOf(row) < 1) return showTips("改售卖物品已经达到购买上限");
        const bool piece = row.type == kEquipment;
        imgBuy->offer({piece ? kCoin : row.itemid, row.num, kCoin, row.price, leftOf(row), "限购 " + stockOf(row), [this, &row](int count) {
            if (!Wallet::canPay(Cost(kCoin, row.price) * count)) return showTips("幻境币不足");
            showConfimPanel("确定购买此商品吗？", [self = Ref<huanJingPanel>(this), &row, count] {
                if (buy(row, count)) showTips("购买成功");
                if (self) self->showShop();
            });
        }});
        if (piece) imgBuy->head->show(tileOf(row).icon, row.zhuangbeiQuality, row.name, "装备");
        imgBuy->txtDesc->set(row.desc);
    }
};

const Registered<huanJingPanel> entry("huanJingPanel");

}  // namespace
