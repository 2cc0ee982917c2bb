/*
 * Holds the tables of the side modes, lists them by name for loading, and makes the choices that
 * go by them: shop goods, defence cards and points of the endless map. Three Init methods unpack
 * text columns into fields of the row; weights and card bonuses stay packed and are split again at
 * each use. The offers share one pattern: gather the rows that qualify, pick by weight or shuffle,
 * and stop at a limit or when the rows run out.
 */
#include "config/Modes.h"
#include "core/pure/Packed.h"
#include "core/pure/Picks.h"
#include "engine/base/Text.h"
#include "config/Table.h"

Dict<int, equipCopy> SD::equipCopy_Dic;
Dict<int, equipCopyGift> SD::equipCopyGift_Dic;
Dict<int, CollectCopyData> SD::collectCopyData_Dic;
Dict<int, zldg_stage> SD::zldg_stage_dic;
Dict<int, zldg_stage> SD::zls_stage_dic;
Dict<int, zldg_reward> SD::zldg_reward_dic;
Dict<int, zldg_reward> SD::zls_reward_dic;
Dict<int, zldg_shop> SD::zldg_shop_dic;
Dict<int, zldg_shop> SD::zls_shop_dic;
Dict<int, zldg_event> SD::zldg_event_dic;
Dict<int, zlsMap> SD::zlsMap;
Dict<int, zls_pass_reward> SD::zls_pass_reward;
Dict<int, bmCopy> SD::bmCopy_dic;
Dict<int, fbshentong> SD::fbshentong_dic;
Dict<int, fbxinfa> SD::fbxinfa_dic;
Dict<int, fbfapai> SD::fbfapai_dic;
Dict<int, fbqita> SD::fbqita_dic;

List<Table> modesTables() {
    return {
        table("equipCopy", SD::equipCopy_Dic),
        table("equipCopyGift", SD::equipCopyGift_Dic),
        table("collectCopyData", SD::collectCopyData_Dic, &CollectCopyData::Init),
        table("zldg_stage", SD::zldg_stage_dic),
        table("zls_stage", SD::zls_stage_dic),
        table("zldg_reward", SD::zldg_reward_dic),
        table("zls_reward", SD::zls_reward_dic),
        table("zldg_shop", SD::zldg_shop_dic),
        table("zls_shop", SD::zls_shop_dic),
        table("zldg_event", SD::zldg_event_dic, &zldg_event::initData),
        table("zlsMap", SD::zlsMap),
        table("zls_pass_reward", SD::zls_pass_reward),
        table("bmCopy", SD::bmCopy_dic),
        table("fbshentong", SD::fbshentong_dic),
        table("fbxinfa", SD::fbxinfa_dic),
        table("fbfapai", SD::fbfapai_dic),
        table("fbqita", SD::fbqita_dic, &fbqita::Init),
    };
}

void CollectCopyData::Init() { ItemInfos = text::split(ItemInfosText, ','); }
void fbqita::Init() { listUpgradeEffect = parsed("upgradeEffect", upgradeEffect, Helper::getSplitArray); }

// ---- Room dungeon and endless map ----

void zldg_event::initData() {
    // Takes the first two numbers as the lower and upper end, so the text must hold at least two.
    const auto range = [](std::string_view packed) {
        const List<int> ends = Helper::getSplitArray(packed);
        return std::pair(ends[0], ends[1]);
    };
    std::tie(haogan1, haogan2) = parsed("haogan", haogan, range);
    std::tie(playerhp1, playerhp2) = parsed("playerhp", playerhp, range);
}

int weightAt(const std::string& rate, int danger) {
    if (rate.empty()) return 0;
    // The reward parser is borrowed for another meaning: itemId carries the danger level and
    // itemCount its weight. With entries 1:10 and 2:30, danger 2 gives 30; the first match counts.
    for (const ItemInfo& entry : Helper::AnalyzeReward(rate))
        if (entry.itemId == danger) return entry.itemCount;
    return 0;
}

constexpr int kOffered = 5;

List<int> offerGoods(int danger) {
    // ids and weights run in parallel, so the place that is drawn serves for both.
    List<int> ids, weights, offered;
    for (const auto& [id, good] : SD::zldg_shop_dic)
        if (const int weight = weightAt(good.rate, danger); weight > 0) ids.add(id), weights.add(weight);
    while (offered.count() < kOffered) {
        const int drawn = Helper::pickByWeight(weights, [&](int i) { return !offered.contains(ids[i]); });
        // No good is left to draw: with three that qualify, the fourth try ends here and three are
        // offered.
        if (drawn < 0) break;
        offered.add(ids[drawn]);
    }
    return offered;
}

List<int> offerEndlessGoods() {
    List<int> ids = SD::zls_shop_dic.keys();
    Helper::Shuffle(ids);
    // Cutting a shuffled list gives each good the same chance. The check keeps resize() from
    // lengthening a shorter list with ids that are no goods.
    if (ids.count() > kOffered) ids.resize(kOffered);
    return ids;
}

const zlsMap* findPoint(int mapID, int pointID) {
    // Rows are keyed by their own id, not by map and point, hence the scan. The result points into
    // the table and is good only while that row stays there.
    for (const auto& [id, point] : SD::zlsMap)
        if (point.mapID == mapID && point.pointID == pointID) return &point;
    return nullptr;
}

// ---- Treasure defence ----

List<DealtCard> dealCards(int layer, const List<int>& taken) {
    constexpr int kDealt = 4;
    // Pointers into the table, so shuffling leaves the rows themselves in place.
    List<const fbfapai*> cards;
    for (const auto& [id, card] : SD::fbfapai_dic)
        if (card.stage == layer && !taken.contains(id)) cards.add(&card);
    Helper::Shuffle(cards);
    if (cards.count() > kDealt) cards.resize(kDealt);

    List<DealtCard> dealt;
    for (const fbfapai* card : cards) {
        const List<int> weights = Helper::getSplitArray(card->pinzhigailv);
        // The condition matters: without it a weight of 0 in the first place could be drawn, see pickByWeight().
        const int quality = Helper::pickByWeight(weights, [&](int place) { return weights[place] > 0; });
        const double base = card->ispoint == 1 ? card->effect / 10.0 : card->effect;
        // The place drawn for the quality also picks its bonus, so both lists must be equally long
        // and one weight at least above 0. An effect of 15 in tenths is 1.5; with a bonus of 20
        // percent it becomes 1.8.
        const double raised = base * (1 + Helper::getSplitArray(card->pinzhijiacheng)[quality] / 100.0);
        dealt.add({card->id, roundEven(raised * 10) / 10, quality + 1});
    }
    return dealt;
}
