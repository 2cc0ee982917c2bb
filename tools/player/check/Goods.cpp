#include "player/check/Goods.h"
#include "config/Heroes.h"
#include "config/Instead.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "config/Refusals.h"
#include "config/Sect.h"
#include "config/Stages.h"
#include "config/Table.h"
#include "core/pure/Packed.h"
#include "core/widgets/Remedies.h"
#include "engine/base/Text.h"
#include "online/web/Events.h"
#include "player/check/Ways.h"
#include "state/GameRuning.h"
#include "state/service/HeroChoice.h"
#include "state/service/StageRules.h"
#include "state/service/Wallet.h"
#include <map>
#include <set>

namespace {

using Lines = List<std::string>;

// Tables of which a player must be able to have every row.
const Lines kCollected = {"item", "hero", "zhuangbei", "shenbing_skillInfo", "zongmen_shentong", "zongmen_xinfa", "pet", "entries", "fabaoEntries",
                          "benmingfabao", "jiuxiu", "qiLing", "fufa_fuwen", "fufa_fushi", "fufa_fuzhi"};
// Items without a source: the prizes of two festivals that are not held, and a charm that a story only shows, as its hero joins.
const std::set<Thing> kNotToBeHad = {{"item", 902}, {"item", 905}, {"item", 8889082}};

// Whoever reads an item's text must learn what it is good for: when one of `takers` asks for the item, the text must hold one of
// `words`. Takers are tables and files, as Way::origin names them. `late` ones open only at the cave's realm or a higher one: what only
// they take, and can be had before, must say so on its card.
const struct { const char *takers, *words; bool late = false; } kUses[] = {
    // Growth
    {"Cultivation.cpp", "修为"},
    {"make Alchemy.cpp", "炼丹 丹方"},
    {"zhuangbei", "升级"},
    {"hero", "命座 解锁"},
    {"WeaponRules.cpp", "神兵"},
    {"Draws.cpp", "装备"},
    {"SwordRules.cpp", "熔炼 飞剑", true},
    {"TalismanRules.cpp fufa_fuwen", "符文", true},
    {"FrostArts.cpp HeroSwords.cpp", "持有"},
    {"qiLingRand", "器灵", true},
    {"jiuxiu", "遗宝", true},
    {"identifyGailv identifyShop", "鉴定 鉴宝 玉虚宫", true},
    {"chipTable", "神火", true},
    {"InnerView.cpp", "归真", true},
    {"benmingfabao_canpianbaoxiang libao", "匣里 打开"},
    {"Adverts.cpp", "广告"},
    // Sect
    {"SectRules.cpp", "宗门 拜入 购物"},
    {"zongmen_cangjingge", "藏经阁"},
    {"zongmen_assignment", "内务"},
    {"Gifts.cpp disciples/Life.cpp", "弟子 修士"},
    // Modes, events and shops
    {"stage", "体力"},
    {"equipCopy TowerRules.cpp", "造化塔"},            // opens late, but the treasure's defence takes the same essence early
    {"bossfuben_reward HuoDong_shop", "幻境"},
    {"PassCard", "仙途令"},
    {"shijian_shop wuyi_shop year2026_shop", "换取"},
    {"server/Tower.cpp Tower.cpp Guild.cpp", "换取 寻访"},
    {"zldg_shop zls_shop zldg_event modes/rooms", "地宫", true},
    {"EventScreen.cpp", "同行"},
    {"story/world/Journey.cpp", "故事"},
    // Cave
    {"jihuiFunc.cpp", "招募", true},
    {"JsonBuilt", "建造", true},
    {"techTree", "科技", true},
    {"merChant", "购物", true},
    {"Merchant.cpp", "行商", true},
    {"item", "煮 方子 食谱", true},
    {"plant", "种", true},
    {"cave/works", "长明灯", true},
    {"rods fishs fishingQuest catchPond", "鱼 垂钓", true},
};

bool saysUse(const std::string& text, const std::set<std::string>& takers) {
    const auto has = [&](const std::string& word) { return text.find(word) != text.npos; };
    return std::ranges::any_of(kUses, [&](const auto& use) {
        const auto takes = [&](const std::string& taker) { return takers.contains(taker); };
        return std::ranges::any_of(text::split(use.takers, ' '), takes) && std::ranges::any_of(text::split(use.words, ' '), has);
    });
}

bool isLate(const std::string& taker) {
    return std::ranges::any_of(kUses, [&](const auto& use) { return use.late && text::split(use.takers, ' ').contains(taker); });
}

// While this lives, the player has all of the road behind him, but has not reached the cave's realm, and no event is on.
struct Beginner {
    const std::tuple<int, int, Dict<int, int>> before{game.curStageID, game.lv, OpenEvent::lastDay};
    Beginner() {
        constexpr int kCaveRealm = 21;                 // the level that opens the cave: btnDongFu in HubFeatures.cpp
        game.curStageID = kLastStage + 1, game.lv = kCaveRealm - 1, OpenEvent::lastDay.clear();
    }
    ~Beginner() { std::tie(game.curStageID, game.lv, OpenEvent::lastDay) = before; }

    // A place that the item's tip names is open to him, if its event is on.
    static bool finds(const Item& item) {
        for (const auto& [id, place] : SD::placeDic) OpenEvent::lastDay[place.event] = OpenEvent::today();
        const bool found = !item.desc2.empty() && std::ranges::any_of(text::split(item.desc2, ','), isPlaceOpen);
        OpenEvent::lastDay.clear();
        return found;
    }
};

// An item that only hands something over is that thing.
Thing itself(const Thing& thing) {
    using namespace ItemKind;
    const Item* item = thing.kind == "item" ? SD::Item_Dic.find(thing.id) : nullptr;
    switch (item ? item->type : 0) {
        case Weapon: return {"shenbing_skillInfo", item->value};
        case Hero: return {"hero", item->value};
        case Pet: return {"pet", item->value};
        case DivineAbility: return {"zongmen_shentong", item->value};
        case MindArt: return {"zongmen_xinfa", item->value};
        case Rune: return {"fufa_fuwen", item->id - 600000};           // as config/Talisman.h numbers them
        case TalismanStone: return {"fufa_fushi", item->id - 62000};
        case TalismanPaper: return {"fufa_fuzhi", item->id - 63000};
        case SwordFragment: return item->value ? Thing{"benmingfabao", item->value} : thing;
        case PointsOfSect + 1 ... PointsOfSect + 6: return {"item", SectPoints};
        case ReputationOfSect + 1 ... ReputationOfSect + 6: return {"item", Reputation};
        default: return thing;
    }
}

// An item that is of use although no way takes it.
bool worksByItself(const Item& item) {
    constexpr int kDish = 3;           // funcType
    using namespace ItemKind;
    switch (item.type) {
        case DivineSense: case Disciple: case Title: return true;
        case Pill: return SD::make_Dic.has(item.id);
        case Present: return item.goodhaogan > 0;
        case CaveGoods: return item.funcType == kDish && item.funcNum > 0;
        case HeroSkin: return SD::hero_Dic.has(item.value);
        default: return itself({"item", item.id}) != Thing{"item", item.id};
    }
}

// Items that only an achievement gives, and so only once.
const std::set<int> kGivenOnce = {5101};

// An item of which a second one is of no use (as hasForGood tells), and that is given for nothing or for activity: it may come to
// somebody who has it.
bool isPresent(const Item& item, const List<Way>& ways) {
    const bool isOnce = item.JustOnlyGetOne == 1 || item.type == ItemKind::Pet;
    if (!isOnce || kGivenOnce.contains(item.id)) return false;
    const auto isFree = [](const Thing& need) { return need == Thing{"item", ItemKind::ActivityPoints}; };
    return std::ranges::any_of(ways, [&](const Way& way) { return way.gives.contains(Thing{"item", item.id}) && std::ranges::all_of(way.needs, isFree); });
}

// An item that stands for one thing, such as an art or a weapon, or can be held once: no other may have its name. Pets are left out:
// two may share a name, and shops ask whether he has the pet itself.
bool needsOwnName(const Item& item) { return item.type != ItemKind::Pet && (item.JustOnlyGetOne == 1 || itself({"item", item.id}) != Thing{"item", item.id}); }

const Item* otherOfItsName(const Item& item) {
    for (const auto& [id, other] : SD::Item_Dic)
        if (id != item.id && other.name == item.name) return &other;
    return nullptr;
}

std::string nameOf(const Thing& thing) {
    const Item* item = thing.kind == "item" ? SD::Item_Dic.find(thing.id) : nullptr;
    return thing.kind + " " + std::to_string(thing.id) + (item ? " " + item->name : "");
}

// What a new player can get at in the end.
struct Reach {
    std::map<Thing, std::set<std::string>> places;     // all that can be had, and where
    std::map<Thing, std::set<std::string>> takers;     // who asks for each thing, by the ways that are open

    explicit Reach(List<Way> closed) {                 // opens one way after the other, until none opens any more
        while (std::erase_if(closed, [this](const Way& way) { return take(way); }) > 0) {}
    }
    bool has(const Thing& thing) const { return places.contains(itself(thing)); }

private:
    bool take(const Way& way) {        // false: something that it needs can't be had yet
        if (!std::ranges::all_of(way.needs, [this](const Thing& thing) { return has(thing); })) return false;
        for (const Thing& thing : way.needs) takers[itself(thing)].insert(way.origin.substr(0, way.origin.find_first_of(" ,:")));
        for (const Thing& thing : way.gives) places[itself(thing)].insert(way.place);
        return true;
    }
};

std::set<Thing> allCollected() {
    std::set<Thing> things;
    for (const Table& table : allTables())
        if (kCollected.contains(table.name)) table.visit([&](int id, std::string_view, const std::string&) { things.insert(itself({table.name, id})); });
    for (const auto& [id, art] : SD::zongmen_shentong_dic) things.insert({"skillInfo", art.skillid});  // a perk must bring it
    return things;
}

// Why nothing gives a thing, and what suffers from that.
std::string lackOf(const Thing& thing, const List<Way>& ways, const Reach& reach) {
    std::string closed, asked;
    const auto isIt = [&](const Thing& other) { return itself(other) == itself(thing); };
    for (const Way& way : ways) {
        if (std::ranges::any_of(way.needs, isIt)) asked = "; " + way.origin + " asks for it";
        if (std::ranges::any_of(way.gives, isIt))
            closed = "; " + way.origin + " would give it, but needs " + nameOf(*std::ranges::find_if(way.needs, [&](const Thing& need) { return !reach.has(need); }));
    }
    return nameOf(thing) + " has no source" + closed + asked;
}

// Places where the player goes to hunt for goods: a tip must name all of them that give its item. Of other places it may leave some out.
const std::set<std::string> kHunts = {"历练", "长路", "百草谷", "真灵地宫", "妖兽挑战", "守剑台"};

void checkTip(const Item& item, std::set<std::string> places, Lines& faults) {  // places: where it can be had
    places.erase("");
    std::string truth;
    for (const std::string& place : places) truth += (truth.empty() ? "" : ",") + place;
    const Lines named = item.desc2.empty() ? Lines{} : text::split(item.desc2, ',');
    for (const std::string& place : places)
        if (kHunts.contains(place) && !named.empty() && !named.contains(place)) faults.add(nameOf({"item", item.id}) + ": its tip hides " + place + ", where it is found");
    for (const std::string& place : named)
        if (!places.contains(place)) faults.add(nameOf({"item", item.id}) + ": its tip names " + place + ", but it comes from " + (truth.empty() ? "nowhere" : truth));
}

// By item, how many more the presents of the road give than all constellations take, of what nothing else takes.
std::map<int, int64_t> leftOfRoad(const Reach& reach) {
    std::map<int, int64_t> left;
    for (const auto& [id, row] : SD::StageReward_Dic)
        for (const ItemInfo& one : Helper::AnalyzeReward(row.reward)) left[one.itemId] += one.itemCount;
    for (const auto& [id, hero] : SD::hero_Dic)
        for (const std::string& point : text::split(hero.upgrade, '|'))
            for (const Cost::Part& part : Cost(point).parts) left[part.item] -= part.count;
    std::erase_if(left, [&](const auto& one) {
        const auto takers = reach.takers.find({"item", one.first});
        return one.second <= 0 || takers == reach.takers.end() || takers->second != std::set<std::string>{"hero"};
    });
    return left;
}

}  // namespace

List<std::string> faultsOfGoods() {
    Lines faults;
    for (const std::string& column : columnsWithoutWay()) faults.add("column " + column + " names items: tell in tools/player/check/Ways.cpp whether it gives or takes them");

    const List<Way> ways = allWays();
    const Reach reach(ways);
    for (const Thing& thing : allCollected())
        if (!reach.has(thing) && !kNotToBeHad.contains(thing)) faults.add(lackOf(thing, ways, reach));
    for (const auto& [id, item] : SD::Item_Dic) {
        const Thing thing{"item", id};
        if (reach.has(thing) && !worksByItself(item)) {
            const auto takers = reach.takers.find(thing);
            if (takers == reach.takers.end()) faults.add(nameOf(thing) + " has no use");
            else if (Beginner player; Beginner::finds(item) && std::ranges::all_of(takers->second, isLate) && useWaitsFor(item).empty())
                faults.add(nameOf(thing) + " can be had long before " + *takers->second.begin() + " takes it, and its card doesn't say so: name the place in its text, or it in the table place");
            else if (!saysUse(item.desc, takers->second)) faults.add(nameOf(thing) + ": its text doesn't say what it is for; " + *takers->second.begin() + " takes it");
        }
        if (const Item* other = reach.has(thing) && needsOwnName(item) ? otherOfItsName(item) : nullptr)
            faults.add(nameOf(thing) + " is named as item " + std::to_string(other->id) + ": who has the one can still buy the other");
        if (!SD::insteadDic.has(id) && isPresent(item, ways))
            faults.add(nameOf(thing) + " is given for nothing, also to one who has it: the table instead must say what he gets in its place");
        checkTip(item, reach.has(thing) ? reach.places.at(itself(thing)) : std::set<std::string>{}, faults);
    }
    for (const auto* shop : {&SD::wuyishop_dic, &SD::shijianshop_dic, &SD::year2026shop_dic})
        for (const auto& [id, row] : *shop)
            if (const Item* item = SD::Item_Dic.find(row.itemid); item && !row.name.empty() && row.name != item->name)
                faults.add(nameOf({"item", item->id}) + " is called " + row.name + " by the shop that sells it");
    for (const auto& [id, count] : leftOfRoad(reach))
        faults.add(nameOf({"item", id}) + ": the table StageReward gives " + std::to_string(count) + " more than all constellations take");
    constexpr int kFirstHero = 1;                      // everybody's own
    for (const auto& [id, hero] : SD::hero_Dic)
        if (id != kFirstHero && priceOf(hero).amount <= 0 && whereToFind(hero).empty())
            faults.add("hero " + std::to_string(id) + " " + hero.name + " isn't sold, and no charm tells where he is found");
    return faults;
}
