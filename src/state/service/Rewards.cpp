/*
 * Books goods of all kinds into the player's state and reckons beforehand what the bag would
 * refuse. addItem() is the centre: it swaps an item held for good for its substitute, then chooses
 * by type which counter, list or save receives it. addFound(), provideRewards() and bringHome()
 * run lists through it. Some types write a save of their own at once; the others rely on
 * saveData(), which addItem() calls only on request, so that a list needs just one save at its
 * end.
 */
#include "state/service/Rewards.h"
#include "config/Equipment.h"
#include "config/Heroes.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "core/pure/Global.h"
#include "core/pure/Packed.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/Features.h"
#include "core/widgets/GetItemPanel.h"
#include "core/widgets/ItemTips.h"
#include "core/widgets/OpenedBoxes.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "state/GameRuning.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/Sect.h"
#include "state/records/PlayerData.h"
#include "state/service/BenMingCtrl.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/service/HeldForGood.h"

namespace {

void openFragmentChests(const Item& item, int num) {
    const List<std::string> pool = text::split(SD::benmingfabao_canpianbaoxiang_dic.at(item.id).item, ',');
    for (int i = 0; i < num; ++i) {
        // Each chest makes a draw of its own, so three chests may give three different fragments
        // or the same one three times.
        const int fragment = toInt(text::number(pool[Global::RDInt(0, pool.count() - 1)]).value_or(0));
        BenMingCtrl::addSuiPian(fragment, 1);
        showFromBox({fragment, 1});
    }
}

// All that a pack holds goes into the bag; goods for the cave get into its store from there.
void openPack(int itemid, int num) {
    for (const ItemInfo& found : SD::libao_dic.at(itemid).open(num)) {
        // The room is read before the goods go in, since adding them changes it. Of 5 found with
        // room for 3 the box shows 3, while addCaiLiao() is handed all 5.
        showFromBox({found.itemId, std::min(found.itemCount, CaiLiaoCtrl::roomFor(found.itemId))});
        CaiLiaoCtrl::addCaiLiao(found.itemId, found.itemCount);
    }
}

std::string contentsOf(const Item& pack) {
    List<ItemInfo> sure, lucky;
    // A chance of 100 or more means certain. refusedOf() draws the same line and must keep to it.
    for (const auto& [item, count, chance] : SD::libao_dic.at(pack.id).infos) (chance >= 100 ? sure : lucky).add({item, count});
    return "内有 " + inWords(sure) + (lucky.empty() ? "" : "，或许还有 " + inWords(lucky));
}
[[maybe_unused]] const bool packsTold = (effectsOfItems.emplace(ItemKind::Pack, contentsOf), true);

// A sect art that is known already keeps its level.
template <class Arts>
void learn(Arts& arts, int id) {
    if (arts.has(id)) return;
    arts[id] = 1;
    SaveZongMenData();
}

// What an item that the player has for good is changed into; empty: it stays.
List<ItemInfo> changed(const Item& item, int num) {
    List<ItemInfo> others = insteadOf(item.id);
    if (others.empty()) return others;
    // The substitute is given for a single item: two copies at 300 coins each bring 600.
    for (ItemInfo& other : others) other.itemCount *= num;
    // The charm of a hero is an item with its own name; the player is told the name of the hero.
    const std::string name = item.type == ItemKind::Hero ? SD::hero_Dic.at(item.value).name : item.name;
    showTipsUntilRead("已有" + name + "，换得" + inWords(others));
    return others;
}

}  // namespace

void addItem(int itemid, int num, bool bneedSave) {
    const Item* item = SD::Item_Dic.find(itemid);
    if (!item) return;
    if (const List<ItemInfo> others = changed(*item, num); !others.empty()) {
        // Each substitute is booked by its own type and may itself be changed again. The config
        // must therefore not let two items stand in for each other, or this would not end once
        // both are held.
        for (const ItemInfo& other : others) addItem(other.itemId, other.itemCount, bneedSave);
        return;
    }
    // What a late answer brings is noted, so that he is told of it even where no panel shows it.
    if (const int found = std::min(num, CaiLiaoCtrl::roomFor(itemid)); !lateNews.about.empty() && found > 0) lateNews.untold.add({itemid, found});
    // In 64 bits, because the product can exceed an int: 50000 items worth 100000 each make
    // 5000000000.
    const int64_t amount = int64_t(num) * item->value;
    const int value = item->value;
    constexpr int kTimeSand = 100000;      // it comes into the bag also where its row makes it an item of the cave
    using namespace ItemKind;
    switch (item->type) {
        case Copper: gain(game.money, amount); break;
        case Stones: gain(game.lingshi, amount); break;
        case Stamina: gain(game.tili, amount); break;
        case DivineSense: gain(game.addShenshi, amount); break;
        case Cultivation: gain(game.gas, amount); break;
        case Weapon: addShenBin(itemid, num); break;
        case EndlessTiles: gain(game.infiWaPian, amount); break;
        case Hero:
            // The number of items plays no part here: a hero is unlocked or he isn't.
            addUnLockHero(game, value);
            features.heroUnlocked(value);
            break;
        case Pet:
            // A pet that is there already keeps its entry; a new one starts at 1.
            if (!game.petData.dicPets.has(value)) game.petData.dicPets[value] = 1;
            savePetData();
            break;
        case SectPoints:                               // in sects 1 to 5 alike; what a sect itself pays doesn't come this way
            // The count is credited as it is, without the row's value.
            for (int sect = 1; sect <= 5; ++sect) addBangPoint(game, sect, num);
            break;
        case Essence:
            gain(game.danyaoSys.curJiTuiDian, amount);
            SaveDanYaoSystem();
            break;
        case Disciple:
            for (int i = 0; i < num; ++i) features.newDisciple();
            break;
        case IllusionScore:
            gain(game.huanjingdata.jiFen2, num);       // whatever its row's value
            saveHuanJingData();
            break;
        case DivineAbility: learn(game.zongMenData.dicShentong, value); break;
        case MindArt: learn(game.zongMenData.dicXinFa, value); break;
        case TalismanArt: learn(game.zongMenData.dicFuFa, value); break;
        case IllusionStamina:
            gain(game.huanjingdata.tili, amount);
            saveHuanJingData();
            break;
        case SwordFragment:
            // By type the crystal is a fragment, but it turns into experience instead of going
            // into the stock.
            if (itemid == BenMingCtrl::kCrystal) BenMingCtrl::addBenMingExp(narrow<int>(int64_t(BenMingCtrl::kExpOfCrystal) * num));
            else BenMingCtrl::addSuiPian(itemid, num);
            break;
        case FragmentChest: openFragmentChests(*item, num); break;
        case CaveGoods: itemid == kTimeSand ? CaiLiaoCtrl::addCaiLiao(itemid, num) : addToDongfuData(itemid, num); break;
        // The points of a task are counted as it is claimed (taskCtrl).
        case ActivityPoints: Log::debug("活跃度：" + std::to_string(itemid) + " 数量：" + std::to_string(num)); break;
        case Pack: openPack(itemid, num); break;
        // The distance from PointsOfSect is the number of the sect, 1 to 6, and the next case
        // works alike. Case ranges are an extension of GCC and Clang.
        case PointsOfSect + 1 ... PointsOfSect + 6: addBangPoint(game, item->type - PointsOfSect, narrow<int>(amount)); break;
        case ReputationOfSect + 1 ... ReputationOfSect + 6: addShenWang(game, item->type - ReputationOfSect, narrow<int>(amount)); break;
        case Nothing: break;
        case IdentificationPoints: addBangPoint(game, kImmortals, narrow<int>(amount)); break;
        // Whatever has no case above lies in the bag as an item, so a new type with an effect of
        // its own needs a case.
        default: CaiLiaoCtrl::addCaiLiao(itemid, num); break;
    }
    if (bneedSave) saveData();
}

List<ItemInfo> addFound(const List<ItemInfo>& goods) {
    List<ItemInfo> came;
    for (const auto& [id, count] : goods) {
        const Item* item = SD::Item_Dic.find(id);
        if (!item) continue;
        // Asked here already, because the list returned must name the substitutes. For an item
        // that stays, addItem() asks again and gets the same empty answer, so no second tip
        // appears.
        List<ItemInfo> parts = changed(*item, count);
        if (parts.empty()) parts = {{id, count}};
        for (const ItemInfo& part : parts) {
            // Measured before the adding, which uses up the room: 10 with room for 4 are reported
            // as 4, and with no room the item is left out.
            const int found = std::min(part.itemCount, CaiLiaoCtrl::roomFor(part.itemId));
            addItem(part.itemId, part.itemCount, false);
            if (found > 0) came.add({part.itemId, found});
        }
    }
    return came;
}

void bringHome(const List<ItemInfo>& finds) {
    // Room is asked for anew at each find, as those before it may have filled the bag. Only a find
    // that doesn't fit whole takes the other way.
    for (const auto& [item, count] : finds)
        CaiLiaoCtrl::roomFor(item) < count ? CaiLiaoCtrl::bringHome(item, count) : addItem(item, count, false);
    saveData();
}

std::string provideRewards(const std::string& rewards) {
    const List<ItemInfo> came = rewards.empty() ? List<ItemInfo>() : addFound(Helper::AnalyzeReward(rewards));
    saveData();
    return Helper::packed(came);
}

// Of a pack only what it surely holds is reckoned.
static Dict<int, int> refusedOf(const List<ItemInfo>& goods) {
    // Summed by item before the comparison: two lots of 6 would each fit into room for 10, but
    // together 2 are refused.
    Dict<int, int> counts, refused;
    for (const ItemInfo& one : goods) {
        // A pack counts by its contents, not as an item: three packs with 2 sure pieces each need
        // room for 6.
        const libaoConfig* pack = SD::libao_dic.find(one.itemId);
        if (!pack) counts[one.itemId] += one.itemCount;
        else for (const auto& [item, count, chance] : pack->infos) counts[item] += chance >= 100 ? count * one.itemCount : 0;
    }
    for (const auto& [id, count] : counts)
        if (SD::Item_Dic.has(id) && count > CaiLiaoCtrl::roomFor(id)) refused[id] = count - CaiLiaoCtrl::roomFor(id);
    return refused;
}

bool hasRoomFor(const List<ItemInfo>& goods) { return refusedOf(goods).empty(); }

// The claim runs at once when all fits. Otherwise the dialog takes it over and may call it after
// this function has returned, so it must not refer to locals of the caller.
void whenRoomFor(const List<ItemInfo>& goods, std::function<void()> claim) {
    const Dict<int, int> refused = refusedOf(goods);
    if (refused.empty()) return claim();
    showConfimPanel("材料袋装不下，现在领取，" + CaiLiaoCtrl::shortfallOf(refused) + "。可先炼丹用掉一些，或在“炼丹”的材料袋扩容，再来领取。仍要现在领取吗？", std::move(claim));
}

void addShenBin(int id, int num) { gain(game.dicShenBin[id].orginnum, num); }

void addZhuangBei(int id, int quality, int lv, int quality2) {
    const int onlyid = getOnlyId(game);
    // Each piece has a number of its own below its id, so equal pieces lie side by side and none
    // replaces another.
    game.dicZhuangBei[id].set(onlyid, zhuangbeiLV{.onlyid = onlyid, .id = id, .lv = lv, .quality = quality, .quality2 = quality2});
}

void addToDongfuData(int itemid, int itemNum) {
    // An open cave has its own list, and its next save would drop what was only written to the file.
    if (features.addToCave(itemid, itemNum)) return;
    std::optional<PlayerData> cave = FileDataStorageHelper::LoadData<PlayerData>("PlayerData");
    // Without a saved cave there is no store to add to, so the goods go into the bag.
    if (!cave) return CaiLiaoCtrl::addCaiLiao(itemid, itemNum);
    for (auto& held : cave->ItemInStoreList)
        if (held->Id == itemid) {
            gain(held->Num, itemNum);
            FileDataStorageHelper::SaveData("PlayerData", *cave);
            return;
        }
    // Reached only when the store has no entry for this item; otherwise the loop has raised that
    // entry, saved and returned.
    ItemAttribute fresh;
    fresh.Id = itemid;
    fresh.Num = itemNum;
    fresh.FreshPercent = 100;
    cave->ItemInStoreList.add(fresh);
    FileDataStorageHelper::SaveData("PlayerData", *cave);
}
