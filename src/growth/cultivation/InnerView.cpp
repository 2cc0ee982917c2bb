/*
 * Runs a progression whose state lies in game.danyaoSys.neiguanData. CalExp turns elapsed time
 * into experience, raiseInnerView spends it and puts candidate nodes into listTempNode, and
 * chooseNode moves one of them into dicSelected. The level is not stored: it is the number of
 * chosen nodes, so speed, costs and refunds all follow from dicSelected. While candidates wait,
 * both raising and resetting are refused. A rule at the end keeps loaded saves within the limits
 * that the lookups rely on.
 */
#include "growth/cultivation/InnerView.h"
#include "config/Heroes.h"
#include "config/Skills.h"
#include "core/pure/Global.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "state/Counters.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/Wallet.h"

static constexpr int kSpeedUpsADay = 4;

bool isInnerViewStarted() {
    const Shared<neiGuanData>& view = game.danyaoSys.neiguanData;
    // A record with even one branch id at zero counts as not started.
    return view && view->type1Id && view->type2Id && view->type3Id;
}

void startInnerView() {
    if (isInnerViewStarted()) return;
    // Replaces the whole record, so without the check above a second call would wipe nodes and
    // experience. CalExp counts from this startTime.
    game.danyaoSys.neiguanData = neiGuanData{.type1Id = 1000, .type2Id = 2000, .type3Id = 3000, .startTime = LocalTime::now()};
    SaveDanYaoSystem();
}

neiGuanData& innerView() { return *game.danyaoSys.neiguanData; }

// ---- Levels and experience

int getNodeCountByType(const neiGuanData& view, int type) {
    // A branch has no entry until its first node is chosen; that counts as zero.
    const List<nodeAttr>* nodes = view.dicSelected.find(type);
    return nodes ? nodes->count() : 0;
}

int getLevel(const neiGuanData& view) { return getNodeCountByType(view, 1) + getNodeCountByType(view, 2) + getNodeCountByType(view, 3); }
bool isMax(const neiGuanData& view) { return getLevel(view) >= kBranches * kBranchNodes; }
bool hasNextLevel(const neiGuanData& view) { return getLevel(view) < SD::upGradeExp_Dic.count(); }
// Level 4 reads row 5. Ask hasNextLevel first, as there is no row past the end of the table.
int nextLevelCost(const neiGuanData& view) { return SD::upGradeExp_Dic.at(getLevel(view) + 1).exp; }
// Not capped: 50 of 200 gives 25, but 300 of 200 gives 150.
int progressOf(const neiGuanData& view) { return hasNextLevel(view) ? toInt(float(view.exp) / float(nextLevelCost(view)) * 100) : 0; }

double branchFactor(const neiGuanData& view, int type) {
    const int base = type == 1 ? view.type1Id : type == 2 ? view.type2Id : view.type3Id;
    // Rows follow the branch's first one by node count: branch 2 with 7 nodes reads row 2007, and
    // an empty one reads row 2000.
    return SD::bigNode_Dic.at(base + getNodeCountByType(view, type)).num;
}

// Factors of 1.2, 1 and 1.5 give 180 an hour.
double getSpeedoneHour(const neiGuanData& view) { return branchFactor(view, 1) * branchFactor(view, 2) * branchFactor(view, 3) * 100; }

Dict<int, double> getAllAttr(const neiGuanData& view) {
    Dict<int, double> sums;
    for (const auto& [type, nodes] : view.dicSelected)
        for (const nodeAttr& node : nodes) sums[node.attrId] += node.num;
    return sums;
}

void CalExp(neiGuanData& view) {
    constexpr double kHour = 3'600'000;                // ms
    const LocalTime now = LocalTime::now();
    view.exp += (now.utc() - view.startTime.utc()) / kHour * getSpeedoneHour(view);
    // Moves the start along, so that the same stretch of time is not paid twice.
    view.startTime = now;
    SaveDanYaoSystem();
}

// ---- New nodes

nodeAttr nodeCtrl::createNode(int type, int index) {
    List<const buffPool*> pool;
    for (const auto& [id, row] : SD::buffpool_Dic)
        if (row.type == type) pool.add(&row);
    // Level-up 12 and slot 3 give 12003; the factor 1000 keeps the slots of different level-ups
    // apart. lvUpTime doesn't fall when nodes are taken back, so raising again draws with new
    // seeds.
    const int seed = innerView().lvUpTime * 1000 + index;
    const buffPool& row = *pool[Global::RDInt2(0, pool.count(), seed)];
    // `random` is a share: 0.2 allows factors from 0.8 to 1.2. The result is then rounded to
    // hundredths.
    const float factor = 1 + Global::RDFloat2(float(-row.random), float(row.random), seed);
    const double num = std::nearbyint(row.num * factor * 100) / 100;
    Log::debug("type=" + std::to_string(type) + "buff.id=" + std::to_string(row.id) + "=========attr.num" + text::plain(num));
    return {.type = row.type, .attrId = row.attrType, .num = num};
}

std::string raiseInnerView() {
    neiGuanData& view = innerView();
    if (isMax(view)) return "已经满级";
    if (!hasNextLevel(view)) return "已经升级到最高等级";
    if (!view.listTempNode.empty()) return "请先选择一项属性";
    if (view.exp < nextLevelCost(view)) return "归真经验不足";
    // The level rises only in chooseNode, so this is still the cost that was just checked.
    view.exp -= nextLevelCost(view);
    ++view.lvUpTime;
    // A candidate's place in the list decides its branch in chooseNode, so they must be added in
    // slot order.
    for (int slot = 0; slot < kNodeChoices; ++slot) view.listTempNode.add(nodeCtrl::createNode(branchOfChoice(slot), slot));
    SaveDanYaoSystem();
    return {};
}

std::string chooseNode(int slot) {
    neiGuanData& view = innerView();
    if (slot >= view.listTempNode.count()) return "请先突破";
    // The candidates stay after this refusal, so a slot of another branch can still be chosen.
    if (getNodeCountByType(view, branchOfChoice(slot)) >= kBranchNodes) return "该分支已经点满";
    view.dicSelected[branchOfChoice(slot)].add(view.listTempNode[slot]);
    view.listTempNode.clear();
    SaveDanYaoSystem();
    return {};
}

// ---- Speeding up and taking back

bool canSpeedUp() { return getTodayDoNum(game, DayCounter::SpeedUps) < kSpeedUpsADay; }
// 10, 20, 30, then 40 tiles.
int speedUpPrice() { return 10 * getTodayDoNum(game, DayCounter::SpeedUps) + 10; }

std::string speedUpInnerView() {
    constexpr int kHours = 12;                         // the question in neiGuanPanel names them, too
    if (!canSpeedUp()) return "每日只能4次用瓦片提升归真经验";
    if (!Wallet::pay(Cost(Currency::EndlessTiles, speedUpPrice()))) return "瓦片不足";
    // Counted after paying, because the count sets the price.
    addPerDayDoData(game, DayCounter::SpeedUps, 1);
    innerView().exp += getSpeedoneHour(innerView()) * kHours;
    saveData();
    return {};
}

// `count` must not exceed the branch's nodes. With zero the branch isn't looked up, so it may lack
// an entry.
static void takeBack(neiGuanData& view, int type, int count) {
    for (int i = 0; i < count; ++i) {
        // From level 5, two nodes bring back the costs of rows 5 and 4, whichever branch they
        // leave.
        view.exp += SD::upGradeExp_Dic.at(getLevel(view)).exp;  // before the node goes, as it counts as a level
        view.dicSelected.at(type).pop_back();
    }
}

std::string resetInnerView(Reset way, int type) {
    neiGuanData& view = innerView();
    // The node to come is paid for at this level. At a lower one it would later bring back less.
    if (!view.listTempNode.empty()) return "请先选择一项属性";
    const int nodes = way == Reset::All ? getLevel(view) : getNodeCountByType(view, type);
    if (nodes < 1) return way == Reset::Branch ? "当前没有进度，无需重置" : "当前没有进度，无需回退";
    // Paid after the other checks, so a refused reset uses up no item.
    if (!Wallet::pay(Cost(int(way), 1))) return "材料不足";
    if (way == Reset::All)
        for (int each = 1; each <= kBranches; ++each) takeBack(view, each, getNodeCountByType(view, each));
    else takeBack(view, type, way == Reset::Branch ? nodes : 1);
    saveData();
    return {};
}

static const SaveRule<GameRuning> nodes([](GameRuning& player) {
    if (!player.danyaoSys.neiguanData) return;
    neiGuanData& view = *player.danyaoSys.neiguanData;
    const auto known = [](const nodeAttr& node) { return SD::shenbing_type_dic.has(node.attrId); };
    // Once started, the branches begin at these rows of bigNode and no others.
    if (view.type1Id && view.type2Id && view.type3Id) view.type1Id = 1000, view.type2Id = 2000, view.type3Id = 3000;
    keepIf(view.dicSelected, [&](int type, List<nodeAttr>& branch) {
        // Unknown nodes go before the cut to size, so they don't push out valid ones: 36 nodes
        // with one unknown keep the other 35.
        keepIf(branch, known);
        if (branch.count() > kBranchNodes) branch.resize(kBranchNodes);
        return type >= 1 && type <= kBranches;
    });
    // The candidates are dropped together, as removing one would shift the rest into slots of
    // other branches: slot 2 would become slot 1, which belongs to branch 1.
    if (view.listTempNode.count() < kNodeChoices || !std::ranges::all_of(view.listTempNode, known)) view.listTempNode.clear();
});
