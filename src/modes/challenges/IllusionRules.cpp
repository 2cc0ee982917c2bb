#include "modes/challenges/IllusionRules.h"
#include "battle/flow/MonsterMaking.h"
#include "config/Items.h"
#include "config/Stages.h"
#include "state/EventRecord.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"
#include "state/service/Wallet.h"

bool beatenToday(int copy) { return !isFirstKillonToday(game.huanjingdata, copy); }

// A weakened lord has a copy map of his own: the usual one's id with a 1 behind.
static int weakened(int lord) { return lord * 10 + 1; }
int lordCopy(int difficulty) { return beatenToday(kFirstLesser) ? weakened(kFirstLord + difficulty) : kFirstLord + difficulty; }

Weakening weakeningOfLord(int difficulty) {
    using namespace MonsterMaking;
    const auto stageOf = [](int copy) -> const stage& { return SD::stage_Dic.at(SD::copymap_Dic.at(copy).stage); };
    const stage &whole = stageOf(kFirstLord + difficulty), &weak = stageOf(weakened(kFirstLord + difficulty));
    const auto less = [&](auto value) { return toInt(std::round(100 * (1 - double(value(weak)) / double(value(whole))))); };
    return {less([](const stage& row) { return raisedHP(hitPoints(SD::monster_Dic.at(row.bossid)), row.HPAtton); }),
            less([](const stage& row) { return raisedDamage(SD::monster_Dic.at(row.bossid).hate, row.hateAtton); })};
}

// An escort of the lord; `whole` is the usual monster. A win over the lesser boss `first` puts a 1 behind its id, one over the next
// boss a 2, both a 3.
static int escortOf(int first, int whole) {
    const int beaten = beatenToday(first) + 2 * beatenToday(first + 1);
    return beaten == 0 ? whole : whole * 10 + beaten;
}

List<int> lordEscorts() {
    const int wolf = escortOf(3012, 3100102), ghost = escortOf(3014, 3100105);
    return {wolf, wolf, ghost, ghost};
}

int leftOf(const HuoDong_shop& row) { return row.limit - getBuyTimes(game.huanjingdata, row.id); }

bool buyIllusionGoods(const HuoDong_shop& row, int count) {
    if (count > leftOf(row) || !Wallet::pay(Cost(kIllusionCoin, row.price) * count)) return false;
    addBuyTimes(game.huanjingdata, row.id, count);
    if (row.type != kEquipmentRow) addItem(row.itemid, row.num * count, false);
    else for (int i = 0; i < row.num * count; ++i) addZhuangBei(row.itemid, row.zhuangbeiQuality, 1, 0);
    saveData();
    return true;
}
