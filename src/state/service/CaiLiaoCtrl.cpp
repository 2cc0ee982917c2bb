/*
 * Keeps the bag, game.dicCaiLiao, which maps an item id to the count held. Gains go through
 * addCaiLiao, which cuts them to the room left, or straight to bringHome, which ignores room.
 * Costs in list or text form are first merged by wholeCost into one count per item; reduceCaiLiao
 * then checks the whole cost with isEnough before it takes anything. Changes to the bag are saved
 * with SaveCaiLiao.
 */
#include "state/service/CaiLiaoCtrl.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "core/pure/Packed.h"
#include "core/widgets/Dialogs.h"
#include "engine/base/Text.h"
#include "engine/object/Time.h"
#include "state/GameRuning.h"
#include "state/Saves.h"

namespace {

constexpr int kBaseMaterials[] = {55001, 55002, 55003, 55004};  // four herbs stand for all in the valley's sweep

Dict<int, int> wholeCost(const List<needCaiLiao>& parts) {
    Dict<int, int> cost;
    // Repeated items add up: 2 and 3 of the same herb become one demand for 5. Checked one by one,
    // a bag with 3 would pass both.
    for (const needCaiLiao& part : parts) cost[part.ItemId] += part.Count;
    return cost;
}

Dict<int, int> wholeCost(const std::string& text) {
    Dict<int, int> cost;
    // An empty text is a cost of nothing, which isEnough accepts.
    if (!text.empty())
        for (const ItemInfo& part : Helper::AnalyzeReward(text)) cost[part.itemId] += part.itemCount;
    return cost;
}

// One tip for all that a full bag has refused in this frame.
void tellRefused(int itemid, int num) {
    static uint64_t frame = 0;
    static Dict<int, int> refused;
    // The exchange stores the current frame and hands back the one of the last call. If they
    // differ, the tally starts anew; within one frame, refusals of 3 and then 2 of an item show as
    // 5.
    if (std::exchange(frame, Time::frames()) != Time::frames()) refused.clear();
    refused[itemid] += num;
    showTipsUntilRead(CaiLiaoCtrl::kFull + ("\n" + CaiLiaoCtrl::shortfallOf(refused)));
}

}  // namespace

needCaiLiao::needCaiLiao(std::string_view pair) {
    const List<std::string> parts = text::split(pair, ':');
    ItemId = Helper::wholeOf(parts[0]);
    Count = Helper::wholeOf(parts[1]);
}

int CaiLiaoCtrl::getCaiLiaoNum(int itemid) { return game.dicCaiLiao.get(itemid, 0); }

int CaiLiaoCtrl::getCaiLiaoNum(int type, int value) {
    // Stops at the first match and returns its count, not a sum over several items. Ids that the
    // item table doesn't know are passed over.
    for (const auto [id, count] : game.dicCaiLiao)
        if (const Item* item = SD::Item_Dic.find(id); item && item->type == type && item->value == value) return count;
    return 0;
}

int CaiLiaoCtrl::roomFor(int itemid) {
    // Other kinds have no limit; the largest int lets the comparisons in addCaiLiao work without a
    // special case.
    if (SD::Item_Dic.at(itemid).type != ItemKind::Ingredient) return std::numeric_limits<int>::max();
    // bringHome can fill the bag beyond its size: with 50 places and 53 held the room is 0, not
    // -3.
    return std::max(0, game.danyaoSys.cailiaoPackNum - getCaiLiaoNum(itemid));
}

void CaiLiaoCtrl::addCaiLiao(int itemid, int num) {
    const int room = roomFor(itemid);
    // With room for 4, a gain of 10 reports 6 as refused and brings home 4.
    if (num > room) tellRefused(itemid, num - room);
    bringHome(itemid, std::min(num, room));
}

std::string CaiLiaoCtrl::shortfallOf(const Dict<int, int>& refused) {
    std::string words;
    for (const auto& [id, count] : refused) words += (words.empty() ? "" : "、") + SD::Item_Dic.at(id).name + "少收" + std::to_string(count);
    return words;
}

void CaiLiaoCtrl::bringHome(int itemid, int num) {
    const int held = getCaiLiaoNum(itemid);
    // A unique item already held leaves the bag unchanged, without a save or a tip.
    if (SD::Item_Dic.at(itemid).JustOnlyGetOne == 1 && held >= 1) return;  // no reward brings two at once
    game.dicCaiLiao[itemid] = narrow<int>(int64_t(held) + num);
    SaveCaiLiao();
}

// For what is used up out of the bag. A price is paid through Wallet, which also knows what is no item of the bag, such as coins.
bool CaiLiaoCtrl::reduceCaiLiao(const Dict<int, int>& cost) {
    // Everything is checked before the first item is taken, so a cost that can't be met in full
    // leaves the bag untouched.
    if (!isEnough(cost)) return false;
    for (const auto [id, count] : cost) {
        if (!game.dicCaiLiao.has(id)) continue;        // asked for none of it
        // An item used up loses its entry. The lists of pills and skins go by entries and don't
        // look at the count, so a leftover 0 would still be listed.
        if ((game.dicCaiLiao[id] -= count) == 0) game.dicCaiLiao.remove(id);
    }
    SaveCaiLiao();
    return true;
}
// The form for a single item also refuses to take 0 of what isn't held.
bool CaiLiaoCtrl::reduceCaiLiao(int itemid, int num) { return game.dicCaiLiao.has(itemid) && reduceCaiLiao(Dict<int, int>{{itemid, num}}); }
bool CaiLiaoCtrl::reduceCaiLiao(const List<needCaiLiao>& cost) { return reduceCaiLiao(wholeCost(cost)); }
bool CaiLiaoCtrl::reduceCaiLiao(const std::string& cost) { return reduceCaiLiao(wholeCost(cost)); }

bool CaiLiaoCtrl::isEnough(int itemid, int count) { return getCaiLiaoNum(itemid) >= count; }
bool CaiLiaoCtrl::isEnough(const Dict<int, int>& cost) {
    for (const auto [id, count] : cost)
        if (!isEnough(id, count)) return false;
    return true;
}
bool CaiLiaoCtrl::isEnough(const std::string& cost) { return isEnough(wholeCost(cost)); }

int CaiLiaoCtrl::isEnoughNum(const std::string& cost) {
    int times = std::numeric_limits<int>::max();
    // The scarcest item decides: for a cost of 2 and 3 with 9 and 7 held, 9 / 2 = 4 and 7 / 3 = 2,
    // so the answer is 2. Parts with a count of 0 are skipped, which also avoids dividing by zero.
    for (const auto [id, count] : wholeCost(cost))
        if (count > 0) times = std::min(times, getCaiLiaoNum(id) / count);
    return times == std::numeric_limits<int>::max() ? 0 : times;
}

List<needCaiLiao> CaiLiaoCtrl::getAllDanYao() {
    List<needCaiLiao> pills;
    for (const auto [id, count] : game.dicCaiLiao)
        if (const Item* item = SD::Item_Dic.find(id); item && item->type == ItemKind::Pill) pills.add({id, count});
    return pills;
}

List<const Item*> CaiLiaoCtrl::getPiFuList(int heroId) {
    List<const Item*> skins;
    // For a skin, the item's value is the hero's id. The pointers lead into the item table and are
    // not the caller's to delete.
    for (const auto [id, count] : game.dicCaiLiao)
        if (const Item* item = SD::Item_Dic.find(id); item && item->type == ItemKind::HeroSkin && item->value == heroId) skins.add(item);
    return skins;
}

bool CaiLiaoCtrl::getCaiLiaoGeZiIsEought(int needleft) {
    // One full herb is enough to fail: with 50 places and 45 held of one, 5 more fit but 6 don't,
    // however few there are of the others.
    return std::ranges::all_of(kBaseMaterials, [needleft](int material) { return game.danyaoSys.cailiaoPackNum - getCaiLiaoNum(material) >= needleft; });
}

void CaiLiaoCtrl::clearCaiLiao() {
    game.dicCaiLiao.clear();
    SaveCaiLiao();
}
