/*
 * Draws the illusion realm's map, with an island for each lesser boss, and the views opened from
 * it. huanJingPanel owns these views and closes them whenever it is shown. Both fight views build
 * on IllusionFight, which checks the stamina, calls the view's own prepareFight and then enters
 * the map held in `copy`. Escorts and the hero's buff reach the battle through two fields of
 * `game`. Today's wins, the stock and the lord's weakening come from IllusionRules, so beating a
 * lesser boss changes the islands, the lord's view and his escorts alike.
 */
#include "config/Heroes.h"
#include "config/Items.h"
#include "config/PieceWords.h"
#include "config/Stages.h"
#include "core/SceneController.h"
#include "core/pure/Packed.h"
#include "core/pure/Texts.h"
#include "core/widgets/Prices.h"
#include "core/widgets/Remedies.h"
#include "equipment/zhuangBeiRander.h"
#include "modes/challenges/BossStand.h"
#include "modes/challenges/BuyBox.h"
#include "modes/challenges/IllusionRules.h"
#include "modes/challenges/RankedScreen.h"
#include "state/EventRecord.h"
#include "state/GameRuning.h"
#include "state/Player.h"

// The illusion realm's map, the view of each of its bosses, and its shop.

namespace {

// 130: what each day gives (getTiLi).
std::string staminaText() { return "幻境体力 " + std::to_string(getTiLi(game.huanjingdata)) + "/130"; }
// What is left, then the limit: with 2 of 5 bought it gives "3/5".
std::string stockOf(const HuoDong_shop& row) { return std::to_string(leftOf(row)) + "/" + std::to_string(row.limit); }

// A cell of the shop. Its price and stock texts are functions that keep a reference to the row, so
// the row must outlive the cell; the panel passes rows of the static table.
struct huanjingRander : Component {
    Ref<Text> txtName, price, limit;
    Ref<Button> btnBuy;
    Ref<itemRander> itemIcon;
    Ref<zhuangBeiRander> zhuangbeiIcon;
    FIELDS(txtName, price, limit, btnBuy, itemIcon, zhuangbeiIcon)

    void Init(const HuoDong_shop& row) {
        constexpr int kOnlyShown = 88888;              // id of a piece that nobody owns yet
        const bool piece = row.type == kEquipmentRow;
        itemIcon->object().activate(!piece);
        zhuangbeiIcon->object().activate(piece);
        if (!piece) itemIcon->init(row.itemid, row.num);
        else zhuangbeiIcon->init(zhuangbeiLV{.onlyid = kOnlyShown, .id = row.itemid, .lv = 1, .quality = row.zhuangbeiQuality});
        txtName->set(row.name);
        price->shows([&row] { return redIfLacking(std::to_string(row.price), Wallet::owned(kIllusionCoin), row.price); });
        limit->shows([&row] { return "限购 " + stockOf(row); });
    }
};

// What the views of a lesser boss and of the lord share. Template: illusionFight.
struct IllusionFight : Component {
    Ref<BossStand> boss;
    Ref<Text> txtTiLi, txtEffect;
    Ref<Object> rewards, imgRule;
    Ref<Button> btnEnter, btnRule;
    FIELDS(boss, txtTiLi, txtEffect, rewards, imgRule, btnEnter, btnRule)
    int copy = 0;

    // Called after the stamina check and right before the map is entered. It must leave in `game`
    // what the battle needs, and may still change `copy`.
    virtual void prepareFight() = 0;

    void made() override {
        txtTiLi->shows([this] { return staminaText() + "    获胜消耗 " + std::to_string(staminaOfIllusion(copy)); });
        btnRule->onTap([this] { imgRule->activate(true); });
        btnEnter->onTap([this] {
            // Only a check; nothing is taken here. It holds even if prepareFight then swaps the
            // lord's map for the weakened one, as 3021 and 30211 both cost 20.
            if (getTiLi(game.huanjingdata) < staminaOfIllusion(copy)) return showTips("体力不足");
            prepareFight();
            SceneController::enterCopyMap(copy, *this);
        });
    }
    void showStageAward(const bossfuben_reward& row) {
        // Goods of a first win go to the front of the list, because the marking below counts from
        // its start.
        List<ItemInfo> goods = isShouTong(game.huanjingdata, copy) ? Helper::AnalyzeReward(row.firstPassReward) : List<ItemInfo>();
        int firsts = goods.count();                    // these are marked as a first win's
        for (const ItemInfo& one : Helper::AnalyzeReward(row.passreward)) goods.add(one);
        fillList<itemRander>(*rewards, "itemRander", goods, [&](itemRander& tile, const ItemInfo& one) {
            tile.init(one.itemId, one.itemCount);
            // Relies on the tiles being filled in the order of the goods: with 2 first-win goods,
            // tiles one and two are marked and the rest are not.
            if (firsts-- > 0) tile.showShouTong();
        });
    }
};

// What a win over a lesser boss (0 to 4) does to the lord, or to his escort, in this range of difficulties. "Halved" is
// what the rows of the weakened escorts (lordEscorts) hold.
std::string weakens(int lesser, int easiest, int hardest) {
    // The entry for boss 0 is empty because he weakens the lord himself, which is told below. The
    // others must keep the order of lordEscorts: 1 and 2 for the wolves, 3 and 4 for the ghosts.
    constexpr const char* kEscort[kLesserBosses] = {"", "影狼护卫的气血减半", "影狼护卫的攻击减半", "影鬼护卫的气血减半", "影鬼护卫的攻击减半"};
    if (lesser > 0) return kEscort[lesser];
    const Weakening least = weakeningOfLord(easiest), most = weakeningOfLord(hardest);
    // Equal ends give one number, such as "30%"; different ones a range, such as "20至30%". Only
    // the two ends are looked up, not the difficulties between them.
    const auto told = [](int from, int to) { return (from == to ? "" : std::to_string(from) + "至") + std::to_string(to) + "%"; };
    return "镜花夫人气血减" + told(least.hitPoints, most.hitPoints) + "，攻击减" + told(least.damage, most.damage);
}

struct LesserIllusion : IllusionFight {
    Ref<Toggle> btnUserHuanJingBuff;
    Ref<Text> txtBuff;
    FIELDS_AFTER(IllusionFight, btnUserHuanJingBuff, txtBuff)

    void Init(int copyOfLesser) {
        const huanjingBuff& buff = getCurJingJieHuanJingBuff();
        // Set before anything else is filled in, since the boss, the effect and the awards below
        // are all looked up by it.
        copy = copyOfLesser;
        object().activate(true);
        boss->show(stageOfCopy(copy));
        txtEffect->set((beatenToday(copy) ? "今日已击败：\n" : "今日击败后：\n") + weakens(copy - kFirstLesser, 0, kDifficulties - 1));
        // A negative number brings its own sign, so the plus is added only to the others: 20
        // becomes "+20", -20 stays "-20". Of the two hints, the one for a multiplier below 1 goes
        // first.
        txtBuff->set("借幻身出战\n气血" + std::string(buff.addHp < 0 ? "" : "+") + std::to_string(buff.addHp) + "，伤害×" + text::plain(buff.hate_multiply) +
                     (buff.hate_multiply < 1 ? "\n境界已高，反受压制" : game.lv < kIllusionRealm ? "\n修到" + SD::break_Dic.at(kIllusionRealm).name + "，方有胜算" : ""));
        showStageAward(SD::bossfuben_reward_Dic.at(copy));
    }
    void prepareFight() override {
        // Both views write the same two fields of `game`, and nothing here resets them after a
        // fight. So each view sets both: this one drops the lord's escorts, the lord's view drops
        // the borrowed body's buff.
        game.copymapAttonMonsters.clear();
        game.copymapAttonHeroBuff = btnUserHuanJingBuff->on ? getCurJingJieHuanJingBuffId() : 0;
    }
};

struct IllusionLord : IllusionFight {
    Ref<TabBar> selectButtons;
    FIELDS_AFTER(IllusionFight, selectButtons)

    void made() override {
        IllusionFight::made();
        selectButtons->onChosen([this](int curNanDu) { show(curNanDu); });
    }
    // Choosing a tab is what fills this view, by way of show.
    void shown() override { selectButtons->choose(0); }
    void show(int difficulty) {
        std::string lines;
        for (int i = 0; i < kLesserBosses; ++i) {
            const bool beaten = beatenToday(kFirstLesser + i);
            // Both ends of the range are the chosen difficulty, so the lord's line gives single
            // percentages.
            const std::string line = (beaten ? "已破 " : "未破 ") + bossNameOfCopy(kFirstLesser + i) + "：" + weakens(i, difficulty, difficulty);
            lines += (i ? "\n" : "") + Helper::getColorName(line, beaten ? "#7FD3BC" : "#9AA4A4");
        }
        // Difficulty 2 gives 3023, or 30231 once the first lesser boss is beaten today.
        copy = lordCopy(difficulty);
        boss->show(stageOfCopy(copy));
        txtEffect->set(lines);
        // The awards are read under the usual map's id, also when `copy` is the weakened map.
        showStageAward(SD::bossfuben_reward_Dic.at(kFirstLord + difficulty));
    }
    void prepareFight() override {
        copy = lordCopy(selectButtons->chosen());      // the day may have changed
        game.copymapAttonMonsters = lordEscorts();
        game.copymapAttonHeroBuff = 0;
    }
};

struct huanJingPanel : Component {
    List<Ref<Button>> listButton;                      // the lesser bosses' islands
    Ref<Button> btnBoss, btnShop;
    Ref<LesserIllusion> imgXiaoGuai;
    Ref<Object> imgBoss, imgShop;
    Ref<ListView> listShopContent;
    Ref<Text> txtTiLi;
    Ref<BuyBox> imgBuy;
    FIELDS(listButton, btnBoss, btnShop, imgXiaoGuai, imgBoss, imgShop, listShopContent, txtTiLi, imgBuy)

    void made() override {
        txtTiLi->shows(staminaText);
        btnBoss->onTap([this] { imgBoss->activate(true); });
        btnShop->onTap([this] { imgShop->activate(true), showShop(); });
        // An island's place in the list decides its boss: the first gets 3011, the fifth 3015.
        // Reordering the buttons would swap the fights.
        for (int copy = kFirstLesser; const Ref<Button>& island : listButton) makeIsland(*island, copy++);
    }
    void makeIsland(Button& island, int copy) {
        island.onTap([this, copy] { imgXiaoGuai->Init(copy); });
        // Asked through a function, as the answer changes with a win and with the day.
        partOf<Image>(island.object(), "dais").shows([copy] { return beatenToday(copy) ? "img_huodong_huanjing_map_boss_2" : "img_huodong_huanjing_map_boss_1"; });
        partOf<Image>(island.object(), "beaten").visibleIf([copy] { return beatenToday(copy); });
    }

    void shown() override {
        constexpr int kFirstVisit = 400011001;         // story
        for (Object* view : {imgBoss.get(), imgShop.get(), &imgXiaoGuai->object(), &imgBuy->object()}) view->activate(false);
        for (int copy = kFirstLesser; const Ref<Button>& island : listButton) island->object().getBelow<BossStand>()->show(stageOfCopy(copy++));
        // The lord's island shows his boss of the lowest difficulty, whatever is chosen in his
        // view.
        btnBoss->object().getBelow<BossStand>()->show(stageOfCopy(kFirstLord));
        if (getJuQingEventDoTimes(game, kFirstVisit) < 1) showJuQing(kFirstVisit, &object());
    }

    void showShop() {
        listShopContent->fill<huanjingRander>(rowsOf(SD::HuoDong_shop_Dic), [this](huanjingRander& cell, const HuoDong_shop* row) {
            cell.Init(*row);
            // The tap is wired here and not in the cell, because the buy box belongs to the panel.
            cell.btnBuy->onTap([this, row] { selectBuyRander(*row); });
        });
    }

    void selectBuyRander(const HuoDong_shop& row) {
        if (leftOf(row) < 1) return showTips("改售卖物品已经达到购买上限");
        // The box can only offer items: for a piece the coin stands in, and the piece's own picture and words then cover it.
        const bool piece = row.type == kEquipmentRow;
        // The stock left is passed along with the price and the coins owned; buyIllusionGoods
        // checks the count against it again.
        imgBuy->offer({piece ? kIllusionCoin : row.itemid, row.num, kIllusionCoin, row.price, Wallet::owned(kIllusionCoin), leftOf(row),
                       "限购 " + stockOf(row), [&row](int count) {
            // The price is for one purchase: at 30 coins, a count of 4 needs 120. This only asks
            // whether they are there; the payment comes after the confirmation.
            if (!Wallet::canPay(Cost(kIllusionCoin, row.price) * count)) return lacks(kIllusionCoin), showTips("幻境币不足");
            // Runs after this method has returned, so the count is copied, while the row may be
            // held by reference as it lies in the static table.
            showConfimPanel("确定购买此商品吗？", [&row, count] {
                // Stock and coins are checked once more inside, and only a purchase that went
                // through is reported.
                if (buyIllusionGoods(row, count)) showTips("购买成功");
            });
        }});
        if (!piece) return;
        imgBuy->head->show(tileOfEquipment(row.itemid, row.zhuangbeiQuality).icon, row.zhuangbeiQuality, row.name, "装备");
        imgBuy->txtDesc->set(row.desc + "\n" + setText(SD::zhuangbei_Dic.at(row.itemid)));
    }
};

const Registered<huanjingRander> shopCell("huanjingRander");
const Registered<LesserIllusion> lesserView("LesserIllusion");
const Registered<IllusionLord> lordView("IllusionLord");
const Registered<huanJingPanel> entry("huanJingPanel");

}  // namespace
