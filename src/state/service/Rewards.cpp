#include "state/service/Rewards.h"
#include "state/service/BenMingCtrl.h"
#include "config/Equipment.h"
#include "config/Items.h"
#include "core/pure/Global.h"
#include "core/pure/Helper.h"
#include "core/widgets/Features.h"
#include "engine/base/Text.h"
#include "engine/base/Log.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/GameRuning.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/Sect.h"
#include "state/records/PlayerData.h"

namespace {

void openFragmentChests(const Item& item, int num) {
    const List<std::string> pool = text::split(SD::benmingfabao_canpianbaoxiang_dic.at(item.id).item, ',');
    for (int i = 0; i < num; ++i) BenMingCtrl::addSuiPian(toInt(text::number(pool[Global::RDInt(0, pool.count() - 1)]).value_or(0)), 1);
}

// A sect art is learned once; false when it is known already.
template <class Arts>
bool learn(Arts& arts, int id) {
    if (arts.has(id)) return false;
    arts[id] = 1;
    SaveZongMenData();
    return true;
}

}  // namespace

void addItem(int itemid, int num, bool bneedSave) {
    const Item* item = SD::Item_Dic.find(itemid);
    if (!item) return;
    const int64_t amount = int64_t(num) * item->value;
    const int value = item->value;
    switch (item->type) {
        case 1: gain(game.money, amount); break;
        case 2: gain(game.lingshi, amount); break;
        case 3: gain(game.tili, amount); break;
        case 4: gain(game.addShenshi, amount); break;
        case 5: gain(game.gas, amount); break;
        case 6: addShenBin(itemid, num); break;
        case 7: gain(game.infiWaPian, amount); break;
        case 8:
            addUnLockHero(game, value);
            features.heroUnlocked();
            break;
        case 10:
            if (!game.petData.dicPets.has(value)) game.petData.dicPets[value] = 1;
            savePetData();
            break;
        case 17:
            for (int sect = 1; sect <= 5; ++sect) addBangPoint(game, sect, num);
            break;
        case 18:
            gain(game.danyaoSys.curJiTuiDian, amount);
            SaveDanYaoSystem();
            break;
        case 34:
            for (int i = 0; i < num; ++i) features.newDisciple();
            break;
        case 36:
            gain(game.huanjingdata.jiFen2, num);
            saveHuanJingData();
            break;
        case 40: if (!learn(game.zongMenData.dicShentong, value)) return; break;
        case 41: if (!learn(game.zongMenData.dicXinFa, value)) return; break;
        case 42: learn(game.zongMenData.dicFuFa, value); break;
        case 61:
            gain(game.huanjingdata.tili, amount);
            saveHuanJingData();
            break;
        case 71:
            if (itemid == 760001) return BenMingCtrl::addBenMingExp(narrow<int>(int64_t(100) * num));
            BenMingCtrl::addSuiPian(itemid, num);
            break;
        case 77: openFragmentChests(*item, num); break;
        case 88: itemid == 100000 ? CaiLiaoCtrl::addCaiLiao(itemid, num) : addToDongfuData(itemid, num); break;
        case 98: Log::debug("活跃度：" + std::to_string(itemid) + " 数量：" + std::to_string(num)); break;
        case 99:
            for (const ItemInfo& found : SD::libao_dic.at(itemid).open(num)) CaiLiaoCtrl::addCaiLiao(found.itemId, found.itemCount);
            break;
        case 401: case 402: case 403: case 404: case 405: case 406: addBangPoint(game, item->type - 400, narrow<int>(amount)); break;
        case 411: case 412: case 413: case 414: case 415: case 416: addShenWang(game, item->type - 410, narrow<int>(amount)); break;
        case 555: break;
        case 65001: addBangPoint(game, 11, narrow<int>(amount)); break;
        default: CaiLiaoCtrl::addCaiLiao(itemid, num); break;
    }
    if (bneedSave) saveData();
}

void provideRewards(const std::string& rewards) {
    if (!rewards.empty())
        for (const ItemInfo& reward : Helper::AnalyzeReward(rewards)) addItem(reward.itemId, reward.itemCount, false);
    saveData();
}

void addShenBin(int id, int num) { gain(game.dicShenBin[id].orginnum, num); }

void addZhuangBei(int id, int quality, int lv, int quality2) {
    const int onlyid = getOnlyId(game);
    game.dicZhuangBei[id].set(onlyid, zhuangbeiLV{.onlyid = onlyid, .id = id, .lv = lv, .quality = quality, .quality2 = quality2});
}

void addToDongfuData(int itemid, int itemNum) {
    // An open cave has its own list, and its next save would drop what was only written to the file.
    if (features.addToCave(itemid, itemNum)) return;
    std::optional<PlayerData> cave = FileDataStorageHelper::LoadData<PlayerData>("PlayerData");
    if (!cave) return CaiLiaoCtrl::addCaiLiao(itemid, itemNum);
    for (auto& held : cave->ItemInStoreList)
        if (held->Id == itemid) {
            gain(held->Num, itemNum);
            FileDataStorageHelper::SaveData("PlayerData", *cave);
            return;
        }
    ItemAttribute fresh;
    fresh.Id = itemid;
    fresh.Num = itemNum;
    fresh.FreshPercent = 100;
    cave->ItemInStoreList.add(fresh);
    FileDataStorageHelper::SaveData("PlayerData", *cave);
}
