/*
 * Works out which things a player can come by and which are put to use, and words a fault for each
 * gap. Reach opens the ways one after another until no more will open; faultsOfGoods() then asks
 * it about collected things, items and their tips. Things are compared by what itself() makes of
 * them, so that an item and what it hands over count as one.
 */
#include "play/check/Goods.h"
#include "config/Heroes.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "config/Sect.h"
#include "config/Table.h"
#include "engine/base/Text.h"
#include "play/check/Ways.h"
#include <map>
#include <set>

namespace {

using Lines = List<std::string>;

// Every row of these can be had.
const Lines kCollected = {"item", "hero", "zhuangbei", "shenbing_skillInfo", "zongmen_shentong", "zongmen_xinfa", "pet", "entries", "fabaoEntries",
                          "benmingfabao", "jiuxiu", "qiLing", "fufa_fuwen", "fufa_fushi", "fufa_fuzhi"};
// Items without a source: the prizes of two festivals that are not held, and a hero's picture in a story.
const std::set<Thing> kNotToBeHad = {{"item", 902}, {"item", 905}, {"item", 8889082}};

// An item that only hands something over is that thing.
Thing itself(const Thing& thing) {
    using namespace ItemKind;
    const Item* item = thing.kind == "item" ? SD::Item_Dic.find(thing.id) : nullptr;
    // Type 0 is for a thing that is no item or has no row. The cases read item without a test, so
    // none of them may have the value 0.
    switch (item ? item->type : 0) {
        case Weapon: return {"shenbing_skillInfo", item->value};
        case Hero: return {"hero", item->value};
        case Pet: return {"pet", item->value};
        case DivineAbility: return {"zongmen_shentong", item->value};
        case MindArt: return {"zongmen_xinfa", item->value};
        // The remainder strips the leading part of the item's id: 601304 % 60000 leaves 1304, and
        // 63101 % 63000 below leaves 101.
        case Rune: return {"fufa_fuwen", item->id % 60000};
        case TalismanStone: return {"fufa_fushi", item->id % 62000};
        case TalismanPaper: return {"fufa_fuzhi", item->id % 63000};
        // A fragment without a value belongs to no treasure and stays an item of its own.
        case SwordFragment: return item->value ? Thing{"benmingfabao", item->value} : thing;
        case PointsOfSect + 1 ... PointsOfSect + 6: return {"item", SectPoints};
        case ReputationOfSect + 1 ... ReputationOfSect + 6: return {"item", Reputation};
        default: return thing;
    }
}

// It is of use without being paid or asked for.
bool worksByItself(const Item& item) {
    constexpr int kDish = 3;
    using namespace ItemKind;
    switch (item.type) {
        case DivineSense: case Disciple: case Title: return true;
        case Pill: return SD::make_Dic.has(item.id);
        case Present: return item.goodhaogan > 0;
        case CaveGoods: return item.funcType == kDish && item.funcNum > 0;
        case DiscipleSkin: return SD::hero_Dic.has(item.value);
        // What stands for another thing has its use there, and needs none as an item.
        default: return itself({"item", item.id}) != Thing{"item", item.id};
    }
}

std::string nameOf(const Thing& thing) {
    const Item* item = thing.kind == "item" ? SD::Item_Dic.find(thing.id) : nullptr;
    return thing.kind + " " + std::to_string(thing.id) + (item ? " " + item->name : "");
}

struct Reach {
    std::map<Thing, std::set<std::string>> places;     // all that can be had, and where
    std::set<Thing> used;                              // by the ways that are open

    // Takes a copy, since ways that open are struck from it. The passes go on until one opens
    // nothing: a way that needs what a later one gives fails in the first pass and opens in the
    // second. Ways that need only each other's gifts stay closed.
    explicit Reach(List<Way> closed) {
        while (std::erase_if(closed, [this](const Way& way) { return take(way); }) > 0) {}
    }
    bool has(const Thing& thing) const { return places.contains(itself(thing)); }

private:
    // True once the way is open, which also removes it from the closed ones. A way without needs
    // opens at once; one that lacks something leaves no trace in places or used.
    bool take(const Way& way) {
        if (!std::ranges::all_of(way.needs, [this](const Thing& thing) { return has(thing); })) return false;
        for (const Thing& thing : way.needs) used.insert(itself(thing));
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

// Why nothing gives it, and what suffers from that.
std::string lackOf(const Thing& thing, const List<Way>& ways, const Reach& reach) {
    // Each holds one example: a later way that fits overwrites an earlier one.
    std::string closed, asked;
    const auto isIt = [&](const Thing& other) { return itself(other) == itself(thing); };
    for (const Way& way : ways) {
        if (std::ranges::any_of(way.needs, isIt)) asked = "; " + way.origin + " asks for it";
        // The search always finds a need, as long as the thing is out of reach: had all needs been
        // met, the way would have opened and given it. So call this only for things that reach
        // doesn't have.
        if (std::ranges::any_of(way.gives, isIt))
            closed = "; " + way.origin + " would give it, but needs " + nameOf(*std::ranges::find_if(way.needs, [&](const Thing& need) { return !reach.has(need); }));
    }
    return nameOf(thing) + " has no source" + closed + asked;
}

// Faults only names that are wrong, not places the tip leaves out. With sources A and B, the tip
// "A,C" brings one fault, for C, which tells "A,B" as the truth.
void checkTip(const Item& item, std::set<std::string> places, Lines& faults) {
    places.erase("");
    std::string truth;
    for (const std::string& place : places) truth += (truth.empty() ? "" : ",") + place;
    for (const std::string& place : item.desc2.empty() ? Lines{} : text::split(item.desc2, ','))
        if (!places.contains(place)) faults.add(nameOf({"item", item.id}) + ": its tip names " + place + ", but it comes from " + (truth.empty() ? "nowhere" : truth));
}

}  // namespace

List<std::string> faultsOfGoods() {
    Lines faults;
    for (const std::string& column : columnsWithoutWay()) faults.add("column " + column + " names items: tell in play/check/Ways.cpp whether it gives or takes them");

    const List<Way> ways = allWays();
    // Reach works on its own copy, so lackOf() below still sees the closed ways and the open ones.
    const Reach reach(ways);
    for (const Thing& thing : allCollected())
        if (!reach.has(thing) && !kNotToBeHad.contains(thing)) faults.add(lackOf(thing, ways, reach));
    for (const auto& [id, item] : SD::Item_Dic) {
        const Thing thing{"item", id};
        // used is keyed by what itself() returns, so an item that stands for something else isn't
        // found there; worksByItself() lets it pass.
        if (reach.has(thing) && !reach.used.contains(thing) && !worksByItself(item)) faults.add(nameOf(thing) + " has no use");
        // An item out of reach has no places, so whatever its tip names is a fault.
        checkTip(item, reach.has(thing) ? reach.places.at(itself(thing)) : std::set<std::string>{}, faults);
    }
    return faults;
}
