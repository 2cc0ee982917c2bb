/*
 * Holds the rules for relics, for identifying items, for the appraiser's shop and for forging
 * fragments, with the texts that explain them. A rule that costs something tests first, then pays
 * through Wallet::pay, and only then changes the player, so a refusal leaves everything as it was.
 * What identification and the shop bring goes through grant(), which tells relics from ordinary
 * items. Two functions are added to the items' cards at program start, and a SaveRule at the end
 * checks stored relics and offers against the tables that the rules index.
 */
#include "growth/jiuxiu/Jiuxiu.h"
#include "battle/hero/Growth.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "config/Skills.h"
#include "core/pure/Global.h"
#include "core/pure/Packed.h"
#include "core/pure/Texts.h"
#include "core/widgets/ItemTips.h"
#include "engine/base/Text.h"
#include "growth/cultivation/Cultivation.h"
#include "state/Player.h"
#include "state/Progress.h"
#include "state/Saves.h"
#include "state/Sect.h"
#include "state/service/Rewards.h"

// ---- A relic

std::string GetCurEffectXiName(int xi) {
    static const List<std::string> kNames{"剑系伤害加成", "水系伤害加成", "火系伤害加成", "木系伤害加成", "雷系伤害加成", "全伤害加成"};
    // Elements count from 1 and the names from 0, so element 3 takes kNames[2], fire. A number
    // past the end gives an empty text, as 0 does.
    return xi >= 1 && xi <= kNames.count() ? kNames[xi - 1] : "";
}

// "2.5% /5%" of 25 and 50, when the divisor is 10.
static std::string percents(const List<int>& numbers, double divisor) {
    std::string joined;
    for (const int number : numbers) joined += (joined.empty() ? "" : " /") + text::plain(number / divisor) + "%";
    return "<color=#50ab24><b>" + joined + "</b></color>";
}

std::string GetLevelEffectDetailedInfoDes(const jiuxiuData& relic, int level, int xi) {
    // Levels count from 1 and the values from 0. The bonus to every element has values of its own.
    const List<int>& values = (xi == kEveryElement ? relic.effectAllXiRange_Dic : relic.effectXiRange_Dic).at(level - 1);
    // Thresholds are whole percents and the values tenths of one: 15 shows as 15% here but as 1.5%
    // in the next line.
    const std::string words = text::replaced(relic.config.des1, "Y%", percents(relic.effectThreshold, 1));
    return text::replaced(text::replaced(words, "X%", percents(values, 10)), "伤害加成", GetCurEffectXiName(xi));
}

std::string asItStands(const jiuxiuData& relic) {
    HeroAttributes hero;
    initCharInfo(hero);
    const int attribute = relic.config.effectBaseType;  // one of the three that `measured` in monsterDamage.cpp knows
    // Whatever is neither defense nor critical is read as ballistic range, so another attribute in
    // the table would need a case of its own here.
    const float value = attribute == AttrType::defense ? hero.getDefense() : float(attribute == AttrType::critical ? hero.getCritical() : hero.getBallisticRange());
    return "战前" + SD::shenbing_type_dic.at(attribute).name + "为" + Helper::figure(value) + "%。";
}

std::string GetCurrentlevelEffectSimpleInfoDes(const jiuxiuData& relic) {
    // A relic whose element isn't chosen yet has type 0, so the phrase is replaced by nothing.
    return text::replaced(relic.config.des2, "伤害加成", GetCurEffectXiName(relic.curEffectType));
}

std::string chooseElement(jiuxiuData& relic, int xi) {
    if (relic.curEffectType != 0) return "属性已经确认";
    if (xi < 1 || xi > kEveryElement) return "请先选择一种属性";
    relic.curEffectType = xi;
    SaveDanYaoSystem();
    return {};
}

// The copper list has an entry for level 1 itself, which nobody pays; the list of materials has none.
RelicPrice nextLevelPrice(const jiuxiuData& relic) {
    // At level 1 this takes the first material, index 0, and the second copper entry, index 1:
    // together the price of level 2. A step without a material gets an empty ItemInfo.
    // raiseRelic() tests maxLv before it asks.
    return {relic.lvupCostItemList[relic.curLv - 1].value_or(ItemInfo{}), relic.lvupCostGoldList[relic.curLv]};
}

std::string raiseRelic(jiuxiuData& relic) {
    if (relic.curLv >= relic.maxLv) return "已经满级";
    const auto [material, copper] = nextLevelPrice(relic);
    // Material and copper are one Cost, so a lack of either refuses both.
    if (!Wallet::pay(Cost(material.itemId, material.itemCount).add(Currency::Copper, copper))) return "材料不足";
    ++relic.curLv;
    saveData();
    return {};
}

// An item that stands for a relic becomes relics of level 1; all else goes into the bag. Returns what came.
static List<ItemInfo> grant(int item, int count) {
    // The rows are searched by itemid, which isn't the dictionary's key. A match ends the
    // function, so a relic's item never reaches the bag.
    for (const auto& [id, row] : SD::jiuxiu_dic) {
        if (row.itemid != item) continue;
        for (int i = 0; i < count; ++i) AddJiuxiuData(game, newJiuxiu(row));
        return {{item, count}};
    }
    // addFound() answers with what was really taken in, which may be less than `count`; identify()
    // passes that on to the screen.
    const List<ItemInfo> came = addFound({{item, count}});
    saveData();
    return came;
}

// Relics lie outside the bag, so an item's card tells how many of them the player owns.
static std::string ownRelics(const Item& item) {
    const auto count = std::ranges::count_if(game.danyaoSys.equipJiuxiu_Inventory, [&item](const Shared<jiuxiuData>& relic) { return relic->config.itemid == item.id; });
    return count > 0 ? "遗宝中已有" + std::to_string(count) + "件，只能佩戴一件" : "";
}
// The comma runs emplace() at program start and then yields true; the constant exists only to
// carry that call. fragmentsNeeded is entered below under the same kind, so effectsOfItems has to
// accept several entries for one key.
[[maybe_unused]] static const bool relicsTold = (effectsOfItems.emplace(ItemKind::Material, ownRelics), true);

// ---- Identification

std::string identifyLock() {
    // The level is tested first, so a player who lacks both conditions is told about the level.
    return game.lv < kSoaringRealm ? "飞升方可进入" : game.zongMenData.zmid != kImmortals ? "玉虚宫弟子方可进入" : "";
}

const identifyGailv& identifyRowOf(int item) {
    for (const auto& [id, row] : SD::identifyGailv_dic)
        if (row.itemid == item) return row;
    throw Failure("item " + std::to_string(item) + " can't be identified");
}

// Of the row's cost only the first entry's amount counts; the currency is fixed as
// kImmortalPoints.
Cost identifyFee(int item) { return {kImmortalPoints, Helper::AnalyzeReward(identifyRowOf(item).cost)[0].itemCount}; }

// The roll depends on the account and the number of tries, so loading an older save changes no outcome.
Identified identify(int item) {
    const identifyGailv::gailvInfo* outcome = identifyRowOf(item).outcome(Global::RDInt2(0, 100, game.danyaoSys.identifyNum));
    // Fee and item are paid as one Cost, so neither is lost alone.
    if (!outcome || !Wallet::pay(identifyFee(item).add(item, 1))) return {};
    // Counted only after the payment: a refused try keeps its roll, and a paid one moves on to the
    // next.
    AddIdentifyNum(game);
    return {outcome, grant(outcome->itemid, outcome->quality == 0 ? 1 : outcome->itemCount)};  // quality 0: the relic, always one
}

// ---- The shop

const ItemInfo& unitPriceOf(const identifyShopData& offer) { return offer.coins[offer.buyCount]; }

int mostUnitsOf(const identifyShopData& offer) {
    const ItemInfo& price = unitPriceOf(offer);
    // The second argument is a cap: 1 for endless tiles, elsewhere the largest int, so that only
    // the player's means set the limit.
    return Wallet::timesPayable({price.itemId, price.itemCount}, price.itemId == Currency::EndlessTiles ? 1 : std::numeric_limits<int>::max());
}

std::string buyOffer(identifyShopData& offer, int units) {
    // A copy, taken before buyCount rises and moves unitPriceOf() to the next step.
    const ItemInfo price = unitPriceOf(offer);
    if (units < 1 || units > mostUnitsOf(offer) || !Wallet::pay(Cost(price.itemId, price.itemCount) * units)) return "货币不足";
    // Multiplied in 64 bits, since a product of two ints could overflow before narrow() sees it.
    grant(offer._config.item, narrow<int>(int64_t(units) * offer._config.giveitem));
    // Stops at the last price: with three prices buyCount goes 0, 1, 2 and stays at 2, so
    // unitPriceOf() keeps within the list.
    offer.buyCount = std::min(offer.buyCount + 1, offer.coins.count() - 1);
    saveData();
    return {};
}

// ---- Forging

bool isForgedAlready(const chipConfig& row) {
    enum Target { Ability = 2, MindArt = 3, Hero = 5 };
    switch (row.targetType) {
        case Ability: return game.zongMenData.dicShentong.has(row.targetID);
        case MindArt: return game.zongMenData.dicXinFa.has(row.targetID);
        // For a hero targetID names an item, and the hero's own number is that item's `value`.
        case Hero: return isHerounLock(game, SD::Item_Dic.at(row.targetID).value);
        // Other targets can be owned many times over, so they may be forged again.
        default: return false;
    }
}

// Fragments are found long before the forge opens, so their card tells how many it will take.
static std::string fragmentsNeeded(const Item& item) {
    // Entered for the whole kind Material, so materials that are no fragments come here too and
    // get an empty text.
    for (const auto& [id, row] : SD::chip_dic)
        if (row.chipid == item.id) return "集齐" + std::to_string(row.chipnum) + "片方可重铸";
    return {};
}
[[maybe_unused]] static const bool fragmentsTold = (effectsOfItems.emplace(ItemKind::Material, fragmentsNeeded), true);

std::string forgeFragments(const chipConfig& row) {
    if (isForgedAlready(row)) return "已经拥有";
    if (!Wallet::pay({row.chipid, row.chipnum})) return "材料不足";
    addItem(row.targetID, row.targetNum, true);
    return {};
}

int convertFragments(const chipConfig& row) {
    const int64_t held = Wallet::owned(row.chipid);
    if (held < row.chipnum2 || !Wallet::pay({row.chipid, held})) return 0;
    // With chipnum2 10, targetNum2 2 and 25 fragments held, all 25 are paid and 50 items come.
    const int count = narrow<int>(held * row.targetNum2);  // chipnum2 is only the least number of fragments
    addItem(row.targetID2, count, true);
    return count;
}

static const SaveRule<GameRuning> relics([](GameRuning& player) {
    keepIf(player.danyaoSys.equipJiuxiu_Inventory, [](const Shared<jiuxiuData>& relic) {
        // Derived anew from the table before curLv is held against it in the next line, so the
        // order matters.
        relic->maxLv = relic->effectAllXiRange_Dic.count();
        return SD::Item_Dic.has(relic->config.itemid) && bound(relic->curLv, 1, relic->maxLv) && bound(relic->curEffectType, 0, kEveryElement) &&
               relic->effectXiRange_Dic.has(relic->curLv - 1);
    });
    keepIf(player.danyaoSys.identifyShops, [](identifyShopData& offer) {
        // The price is read last, because unitPriceOf() needs a buyCount that lies within `coins`.
        return SD::Item_Dic.has(offer._config.item) && bound(offer.buyCount, 0, offer.coins.count() - 1) && unitPriceOf(offer).itemCount > 0;
    });
});
