/*
 * Settles what fishing does to the player's data: which fish bites, how the fight with it runs,
 * and what a catch, a loss, a net or a quest changes. A cast takes its wait from secondsToBite and
 * its fish from drawFish; a Struggle is then advanced step by step until its outcome is no longer
 * Open, and landFish or loseFish books the result. Nets skip the fight, but their haul goes
 * through the same storeCatch as a rod's fish.
 */
#include "cave/fishing/FishingRules.h"
#include "config/Daily.h"
#include "config/Items.h"
#include "core/pure/Global.h"
#include "core/pure/Packed.h"
#include "engine/base/Log.h"
#include "state/GameRuning.h"
#include "state/Progress.h"
#include "state/service/Rewards.h"

namespace cave {

namespace {

void storeCatch(PlayerData& cave, int item) {
    addToStore(cave, item, 1);
    ++cave.gotItemRecodeDic[item];
    // Only an item that belongs to a fish goes on to AddFishInfo, for the first such fish in the
    // table; other things from a net are just stored and counted.
    for (const auto& [id, fish] : SD::fisheDic)
        if (fish.item == item) return AddFishInfo(cave, id, 1);
}

void useBait(PlayerData& cave) {
    // The chosen id stays when the last bait is gone, so the stock is tested to keep it from going
    // below zero.
    if (stockOf(cave, cave.yuerItemId) > 0) addToStore(cave, cave.yuerItemId, -1);
}

}  // namespace

int catchesToUnlock(int place) { return place == 2 ? 15 : place == 3 ? 40 : 0; }
// Rod 1 counts as held without an item in the store.
bool holdsRod(const PlayerData& cave, const rods& rod) { return rod.id == 1 || stockOf(cave, rod.itemid) > 0; }

bool isBait(int item) {
    constexpr int kBait = 5;
    const Item* row = SD::Item_Dic.find(item);
    return row && row->funcType == kBait;
}

List<int> baitsIn(const PlayerData& cave) {
    List<int> baits;
    for (const auto& held : cave.ItemInStoreList)
        if (held->Num > 0 && isBait(held->Id)) baits.add(held->Id);
    return baits;
}

List<const fishs*> fishOf(const fishPool& place) {
    // at() refers to the same row of the table each time, so comparing pointers is enough to find
    // a fish that is in both lists.
    List<const fishs*> all;
    for (const std::string& entries : {place.dayFishs, place.nightFishs})
        for (const auto [id, weight] : Helper::getMaterialDic(entries))
            if (const fishs* fish = &SD::fisheDic.at(id); !all.contains(fish)) all.add(fish);
    return all;
}

// Each fish that takes the bait is drawn by its weight, times its liking for that bait.
const fishs* drawFish(const fishPool& place, bool night, int bait) {
    // Running sums: weights 10 and 5 with likings 2 and 1 give the bounds 20 and 25, so rolls up
    // to 20 bring the first fish and 21 to 25 the second.
    Dict<int, int> bounds;                             // the last roll that brings a fish
    int total = 0;
    for (const auto [id, weight] : Helper::getMaterialDic(night ? place.nightFishs : place.dayFishs))
        if (const int liking = Helper::getMaterialDic(SD::fisheDic.at(id).baits).get(bait, 0); liking >= 1) bounds.set(id, total += weight * liking);
    const int roll = Global::RDInt(0, total);          // from 0: the first fish has one roll more
    for (const auto [id, bound] : bounds)
        if (roll <= bound) return &SD::fisheDic.at(id);
    return nullptr;
}

// The wait for a bite: a second less than the bait's row tells, but with a bait of 3 to 5 s every other time a second more.
int secondsToBite(int bait) {
    const int usual = SD::Item_Dic.at(bait).funcNum;
    const bool longer = Global::RDInt(0, 1) == 1 && usual >= 3 && usual <= 5;
    // A row of 4 gives 3 or 5 seconds, a row of 6 gives 5.
    return longer ? usual + 1 : usual - 1;
}

Struggle::Struggle(const fishs& fish, const rods& held) : fs(fish), rod(held), distance(float(fish.startPosition) / 100000) {
    if (!fish.timeLine.empty())
        for (const double ms : Helper::getSplitDoubleArray(fish.timeLine)) timeline.add(float(ms / 1000));
}

Struggle::Outcome Struggle::advance(float seconds, bool pulling) {
    flytimes += seconds;
    float end = 0;
    // Finds the first stretch that ends after flytimes. With 3 s of calm and 2 s of frenzy, 2.5 s
    // lies in the calm with 0.5 s left, so warnings is 2.
    for (int i = 0; i < timeline.count(); ++i) {
        if ((end += timeline[i]) <= flytimes) continue;
        const float left = end - flytimes;
        kuangbao = i % 2 == 1;
        warnings = kuangbao ? 0 : (left <= 1.05f) + (left <= 0.55f) + (left <= 0.1f);
        break;
    }
    // Holds only if the loop found no stretch to stop at; mood and warnings then keep their last
    // values for this step. An empty timeline subtracts 0, and the fish stays calm.
    if (end <= flytimes) flytimes -= end;              // the timeline begins anew

    const int load = pulling ? (kuangbao ? fs.zhengEnduranceSpeed : fs.FangEnduranceSpeed) : -rod.enduranceSpeed;
    // A load of 20 against an endurance of 10000 adds 0.2 in 0.1 s. With the line let go the rod's
    // own value counts as a negative load, and the strain sinks towards 0.
    strain = std::clamp(strain + seconds * 1000 * float(load) / float(std::max(1, rod.endurance)), 0.f, 1.f);
    // Tested before the distance moves, so a line that breaks in the last step of a catch still
    // loses the fish.
    if (strain >= 1) return Outcome::LineBroke;
    distance += seconds * float((kuangbao ? fs.zhengZhaSpeed : fs.fangSongSpeed) - (pulling ? rod.pullSpeed : 0)) / 100;
    return distance >= 1 ? Outcome::Escaped : distance <= 0 ? Outcome::Caught : Outcome::Open;
}

void landFish(PlayerData& cave, const fishs& fish) {
    useBait(cave);
    storeCatch(cave, fish.item);
}

void loseFish(PlayerData& cave) {
    if (Global::byChance(50)) useBait(cave);
}

Goods castNet(PlayerData& cave, int net) {
    Goods haul;
    if (stockOf(cave, kNetItems + net) < 1) return haul;
    const catchPondConfig& pond = SD::catchPond_dic.at(net);
    for (int draw = 0; draw < pond.totalNum; ++draw) {
        const int roll = Global::RDInt2(0, pond.frequency, GetFallingNum(game, net));  // seeded by how many this net has drawn so far
        // Counts misses too, or the next draw would get the same seed.
        AddFallingNum(game, net, 1);
        const int item = pond.catchAt(roll);
        if (item == 0) continue;
        storeCatch(cave, item);
        ++haul[item];
        Log::debug("随机数：" + std::to_string(roll) + " | 结果：" + std::to_string(item));
    }
    if (!haul.empty()) addToStore(cave, kNetItems + net, -1);          // with today's table a net is never empty
    return haul;
}

bool canClaim(const PlayerData& cave, const fishQuest& quest) {
    return !HasCompleteFishQuest(cave, quest.id) && GetCompleteFishNumQuest(cave, quest.id) == quest.requirement_dic.count();
}

std::string claimQuest(PlayerData& cave, const fishQuest& quest) {
    if (GetCompleteFishNumQuest(cave, quest.id) < quest.requirement_dic.count()) return "还没有钓够";
    // The quest is completed before anything is handed out, so a refusal ends the claim without a
    // reward.
    if (std::string refusal = CompleteFishGuideQuest(cave, quest.id); !refusal.empty()) return refusal;
    const auto [pieces, items] = Helper::AnalyzeRewardToItemOrEquip(quest.reward);
    for (const getZhuangBeiInfo& piece : pieces) addZhuangBei(piece.id, piece.quality, 1, 1);  // of level 1, with one star
    for (const ItemInfo& item : items) addItem(item.itemId, item.itemCount, false);
    return {};
}

}  // namespace cave
