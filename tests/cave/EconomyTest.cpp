/*
 * Plays the guide through on paper to prove that a new cave can pay for what it is asked, and
 * compares the tables with one another. A ledger takes the opening stock and the map's resources
 * from the running scene, then builds, studies and collects rewards in the guide's order, noting
 * what it holds and what it can make without end. Its steps contain checks of their own, so a
 * shortage is reported where it arises. The table tests at the end need no ledger: they look for
 * goods without a use and for research texts that differ from the gifts.
 */
#include "cave/map/Things.h"
#include "cave/rules/GuideTask.h"
#include "cave/works/WorkRules.h"
#include "config/Items.h"
#include "config/SD.h"
#include "config/Heroes.h"
#include "core/pure/Packed.h"
#include "core/widgets/ItemTile.h"
#include "core/widgets/ScreenKit.h"
#include "engine/object/Scene.h"
#include "support/HubFixture.h"
#include <set>

// The cave's tables, read as a whole: what is asked for can be had by then, and what is made is good for something.

using cave::Goods;
using std::to_string;

namespace {

constexpr int kFormula = 1, kDish = 3, kMarket = 12, kStall = 14, kCultivatorToken = 11;

bool isRecipe(const Item& item) { return item.type == 88 && !item.result.empty(); }
// The caller picks which list of the level is searched, as with &npcwork::shipuDic for dishes; one
// level that knows the item is enough.
bool anyLevelKnows(Goods npcwork::*list, int item) {
    return std::ranges::any_of(rowsOf(SD::npcworkDic), [&](const npcwork* level) { return (level->*list).has(item); });
}

// What a new cave can come by without the merchant, the bounties or anything from outside: so much of some goods, and any
// amount of those that a standing building makes.
class Ledger {
public:
    // Reads the running scene's model, so the scene must be open before a ledger is made.
    Ledger() {
        for (const auto& held : model().data.ItemInStoreList) finite[held->Id] += held->Num;
        for (const auto& node : model().ResourceTempList)
            if (node->row().ResourceDef < 10) finite[node->row().Resource] += node->row().ResourceSum;  // a newcomer strikes for 10
    }

    bool has(int item, int count = 1) const { return endless.contains(item) || finite.get(item, 0) >= count; }
    // An empty list is met by this and by isEndless(), as there is nothing in it that could fail.
    bool has(const Goods& goods) const { return std::ranges::all_of(goods.keys(), [&](int item) { return has(item, goods.at(item)); }); }
    bool isEndless(const Goods& goods) const { return std::ranges::all_of(goods.keys(), [&](int item) { return endless.contains(item); }); }
    int standing(int row) const { return built.get(row, 0); }
    // Asks for a kind, which several rows can share, where standing() asks for one row. A row
    // enters the count when it is built and is never taken out, so its mere presence is enough.
    bool stands(int kind) const { return std::ranges::any_of(built.keys(), [kind](int row) { return SD::BuiltDic.at(row).Type2 == kind; }); }

    // Needs a place to work, someone who knows the recipe, the recipe itself and its materials for
    // one go. Dishes are made in a canteen; other recipes need a standing building that lists
    // them. Nothing is used up by asking.
    bool canMake(const Item& recipe) const {
        const auto allows = [&](int row) { return SD::BuiltDic.at(row).allowDic.has(recipe.id); };
        const bool place = recipe.funcType == kDish ? stands(works::Canteen) && anyLevelKnows(&npcwork::shipuDic, recipe.id)
                                                    : std::ranges::any_of(built.keys(), allows) && anyLevelKnows(&npcwork::danfangDic, recipe.id);
        return place && has(recipe.id) && has(recipe.MaterialsRequiredDic);
    }

    void receive(const Goods& goods) {
        // The goods are entered first, because a new seed or recipe may be just what grow() needs
        // to open further sources.
        for (const auto [item, count] : goods) finite[item] += count;
        grow();
    }

    void study(const techTree& node) {
        // Marked as studied before its forerunners are looked at, so a node that several others
        // need is paid for once, and a ring of nodes would still come to an end.
        if (!studied.insert(node.id).second) return;
        for (const int need : node.preTechid.empty() ? List<int>{} : Helper::getSplitArray(node.preTechid)) study(SD::techTreeDic.at(need));
        spend(pairsOf(node.needTechPoint));
        receive(pairsOf(node.giveitem));
    }

    // Studies the nodes that give a recipe for the item. When there are none, nothing happens, and
    // the check for the item decides whether it came from somewhere else.
    void learnToMake(int item) {
        for (const auto& [id, node] : SD::techTreeDic)
            for (const int formula : pairsOf(node.giveitem).keys())
                if (isRecipe(itemRow(formula)) && itemRow(formula).ResultDic.has(item)) study(node);
    }

    void build(const BuiltDongFu& row) {
        for (const int paper : {row.NeedTechRank, row.NeedItemToBuild})
            for (const auto& [id, node] : SD::techTreeDic)
                if (!has(paper) && pairsOf(node.giveitem).has(paper)) study(node);
        // The permit is only checked and serves further buildings, while the plan is used up as
        // one of the materials.
        EXPECT_TRUE(has(row.NeedTechRank)) << row.Name;
        spend(row.MaterialDic);
        ++built[row.Id];
        grow();
    }

    // The merchant's goods and the fish, for what the guide does not need.
    void trade() {
        for (const auto& [id, goods] : SD::merChantDic)
            if (goods.buyallow && goods.islock != 1) endless.insert(pairsOf(goods.item).keys()[0]);
        for (const int fish : SD::fisheDic.keys()) endless.insert(cave::kFishKey + fish);
        grow();
    }

private:
    // Adds up the Gain of the standing buildings of these two kinds: two with a Gain of 100 allow
    // 200.
    int stackLimit() const {
        int limit = 0;
        for (const auto [id, count] : built)
            if (const BuiltDongFu& row = SD::BuiltDic.at(id); row.Type2 == 1 || row.Type2 == 11) limit += count * toInt(row.Gain);
        return limit;
    }

    void spend(const Goods& cost) {
        for (const auto [item, count] : cost) {
            EXPECT_TRUE(has(item, count)) << count << " of " << itemRow(item).name << " have no source yet";
            // Holds for endless goods too: with a limit of 200 a cost of 300 could never be
            // gathered. Before the first building stands there is no limit to compare with.
            EXPECT_TRUE(built.empty() || count <= stackLimit()) << count << " of " << itemRow(item).name << " do not fit into the store";
            // Endless goods may fall below zero here, which does no harm, as has() looks into the
            // endless set first.
            finite[item] -= count;
        }
    }

    void open(const Goods& goods) {
        for (const int item : goods.keys()) endless.insert(item);
    }

    void grow() {
        // Runs until a whole round opens nothing new, since one source can lead to another: a crop
        // to a dish, the dish to a yard, the yard to a further recipe. It must end, because the
        // set only grows and the tables are finite. The starting value makes sure of a first
        // round.
        for (size_t before = SIZE_MAX; before != endless.size();) {
            before = endless.size();
            for (const auto& [seed, sown] : SD::plantDic) {
                if (!stands(works::Field) || !has(seed)) continue;
                // A seed that gives back more than one of itself multiplies, so one seed in hand
                // is enough for ever. With exactly one back it would merely replace itself, and
                // the ordinary harvest below needs a seed that is endless already.
                if (pairsOf(sown.result2).get(seed, 0) > 1) open(pairsOf(sown.result2)), open(pairsOf(sown.resultBianyi2));
                if (endless.contains(seed)) open(pairsOf(sown.result)), open(pairsOf(sown.resultBianyi));
            }
            if (stands(kStall)) open({{cave::kShells, 1}});  // for wood
            bool fed = false;
            for (const auto& [id, item] : SD::Item_Dic)
                if (isRecipe(item) && canMake(item) && isEndless(item.MaterialsRequiredDic)) fed |= item.funcType == kDish, open(item.ResultDic);
            // Found out afresh in each round. Without a dish that can be cooked for ever, the
            // yards open nothing.
            for (const int id : fed ? built.keys() : List<int>{}) {  // the yards run on satiety
                const BuiltDongFu& yard = SD::BuiltDic.at(id);
                if (!yard.speedDic.empty()) open(yard.speedDic), open(works::findsOf(yard, SD::npcworkDic.at(2)));
            }
        }
    }

    Goods finite, built;
    std::set<int> endless, studied;
};

class Economy : public HubFixture, public testing::WithParamInterface<int> {
protected:
    void SetUp() override {
        HubFixture::SetUp();
        // The map must be chosen before the scene opens, since the ledger later reads the
        // resources of the map that was loaded.
        game.NPCData.SelectedMapId = GetParam();
        Scene::open("0");
        pass(1);
    }

    static void follow(const guide& task, Ledger& ledger) {
        SCOPED_TRACE("task " + to_string(task.Id));
        for (const auto [row, count] : pairsOf(task.BuildTask))
            while (ledger.standing(row) < count) ledger.build(SD::BuiltDic.at(row));
        for (const int item : pairsOf(task.ItemTask).keys()) ledger.learnToMake(item);
        EXPECT_TRUE(ledger.has(pairsOf(task.ItemTask)));
        if (task.Id == cave::kCookingTask)
            EXPECT_TRUE(std::ranges::any_of(SD::npcworkDic.at(1).shipuDic.keys(), [&](int id) { return ledger.canMake(itemRow(id)); }));
        else if (task.Id == cave::kBountyTask) EXPECT_TRUE(ledger.standing(cave::kBoard) && ledger.stands(kMarket) && ledger.has(kCultivatorToken));
        else EXPECT_FALSE(task.BuildTask.empty() && task.ItemTask.empty()) << "nothing meets it";
        // Given last, so that a task can't be met with its own reward.
        ledger.receive(pairsOf(task.giveitem));
    }
};
INSTANTIATE_TEST_SUITE_P(Sites, Economy, testing::Values(1, 2));

TEST_P(Economy, WhatIsAskedForHasASourceByThen) {
    Ledger ledger;
    // Follows the ids from 1 without a gap; a missing one would make the lookup fail.
    for (int id = 1; id <= SD::guideDic.count(); ++id) follow(SD::guideDic.at(id), ledger);
    for (const auto& [id, rank] : SD::TechDic)
        for (const auto [row, count] : pairsOf(rank.BuildTask)) EXPECT_GE(ledger.standing(row), count) << "the guide does not lead to rank " << id;
    for (const auto& [id, row] : SD::BuiltDic) {
        EXPECT_GE(ledger.standing(id), 1) << "the guide leaves out " << row.Name;
        Goods materials = row.MaterialDic;
        // The plan comes from research in limited numbers, so it is left out and the remaining
        // materials must be endless.
        materials.remove(row.NeedItemToBuild);
        EXPECT_TRUE(ledger.isEndless(materials)) << "a bare valley could not build " << row.Name;
    }
    EXPECT_TRUE(ledger.isEndless({{cave::kTechPoints, 1}}));

    // Research beyond the guide and trade come after the checks above, which would otherwise pass
    // with their help.
    for (const auto& [id, node] : SD::techTreeDic) ledger.study(node);
    ledger.trade();
    for (const auto& [id, item] : SD::Item_Dic)
        if (isRecipe(item)) EXPECT_TRUE(ledger.canMake(item) && ledger.isEndless(item.MaterialsRequiredDic)) << item.name;
    for (const auto& [seed, sown] : SD::plantDic) {
        EXPECT_TRUE(ledger.isEndless({{seed, 1}}) && anyLevelKnows(&npcwork::zhongzhiDic, seed)) << sown.name;
        // Compared both ways: a level knows how to breed the seed exactly when the table gives a
        // breeding result.
        EXPECT_EQ(anyLevelKnows(&npcwork::yuzhongDic, seed), !sown.result2.empty()) << sown.name;
    }
    for (const auto& [id, errand] : SD::merchantAssignmentsDic) EXPECT_TRUE(ledger.isEndless(pairsOf(errand.requirement))) << errand.name;
}

class CaveTables : public HubFixture {};

TEST_F(CaveTables, WhatIsMadeIsUsedInTheCaveOrCanBeTakenOutAndUsedThere) {
    // The goods named here count as used without a table below having to say so.
    std::set<int> made, usedInside{cave::kTechPoints, 111038, 111039, 111040, 111041}, usedOutside;
    const auto add = [](std::set<int>& to, const Goods& goods) { for (const int item : goods.keys()) to.insert(item); };
    for (const auto& [id, row] : SD::BuiltDic) add(made, row.speedDic), add(usedInside, row.MaterialDic);
    for (const auto& [id, level] : SD::npcworkDic) add(made, level.linchangDic), add(made, level.shichangDic);
    for (const auto& [seed, sown] : SD::plantDic) {
        usedInside.insert(seed);
        for (const std::string& yield : {sown.result, sown.result2, sown.resultBianyi, sown.resultBianyi2}) add(made, pairsOf(yield));
    }
    for (const auto& [id, item] : SD::Item_Dic) {
        if (isRecipe(item)) add(usedInside, item.MaterialsRequiredDic);
        // Formulas count as making something and dishes don't, so a dish needs no further use
        // here.
        if (isRecipe(item) && item.funcType == kFormula) add(made, item.ResultDic);
    }
    for (const auto& [pill, row] : SD::make_Dic) usedOutside.insert(pill), add(usedOutside, pairsOf(row.item));

    int carriedOut = 0;
    for (const int id : made) {
        const Item& item = itemRow(id);
        EXPECT_TRUE(usedInside.contains(id) || usedOutside.contains(id)) << item.name << " is good for nothing";
        EXPECT_TRUE(item.isdongfuitem) << "the store does not list " << item.name;
        if (usedOutside.contains(id)) EXPECT_TRUE(item.canPortTo == 3 || item.canPortTo == 4) << item.name << " can't be taken out";
        carriedOut += usedOutside.contains(id);
    }
    // Were nothing made in the cave used outside, the check for taking out would never have run,
    // and the test would pass without having tested it.
    EXPECT_GT(carriedOut, 0);
    for (const auto& [id, array] : SD::dfjulingzhenDic) EXPECT_TRUE(usedOutside.contains(pairsOf(array.giveitem).keys()[0])) << array.name;
}

TEST_F(CaveTables, EveryOpenNodeStandsInATreeAndTellsWhatItGives) {
    const List<int> knownToTheMerchant{1, 3, 4, 7, 8, 9, 10, 11};
    Scene::open("0");
    pass(1);
    Object& canvas = *Object::findInScene("Canvas");
    // The trees are placed side by side under one canvas, so that a node is found whichever of
    // them holds it.
    for (const int tree : {1, 2, 3, 4, 6, 7, 8}) addCell("keji" + to_string(tree), canvas);
    for (const auto& [id, node] : SD::techTreeDic) {
        if (node.ZanBuKaiFang == 1) continue;
        SCOPED_TRACE(node.name);
        const Goods gifts = pairsOf(node.giveitem);
        const auto says = [&](const std::string& words) { return node.desc.find(words) != std::string::npos; };
        EXPECT_TRUE(canvas.findBelow("node" + to_string(id)));
        EXPECT_TRUE(!gifts.empty() || node.isUnlock == 1 || knownToTheMerchant.contains(id)) << "it does nothing";
        for (const auto& [kind, row] : SD::BuiltDic) {
            // Compared both ways, so the text may neither leave out a building that the node
            // unlocks nor promise one that it doesn't.
            EXPECT_EQ(says("解锁" + row.Name + "："), gifts.has(row.NeedTechRank)) << row.Name;
            // Two plans must read as 2张, the name and 图. For a node without the plan the count
            // falls back to 1, and that phrase must then be absent.
            EXPECT_EQ(says(to_string(gifts.get(row.NeedItemToBuild, 1)) + "张" + row.Name + "图"), gifts.has(row.NeedItemToBuild)) << row.Name;
        }
        for (const auto& [item, row] : SD::Item_Dic)
            if (isRecipe(row)) EXPECT_EQ(says(row.name), gifts.has(item)) << row.name;
        for (const auto& [lot, goods] : SD::merChantDic)
            if (goods.techToUnlock == id) EXPECT_TRUE(says(goods.name)) << goods.name;
    }
}

}  // namespace
