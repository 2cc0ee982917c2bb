#include "config/Equipment.h"
#include "config/Heroes.h"
#include "core/pure/Packed.h"
#include "engine/base/Random.h"
#include "player/Player.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"

// expected STAGE: a new player with the realm of that stage and the least gear. docs/balance.md has the same figures.

namespace {

void wearFirstOfEachSlot(int quality, int level) {
    List<int> slots;
    for (const auto& [id, row] : SD::zhuangbei_Dic) {
        if (slots.contains(row.Position)) continue;
        slots.add(row.Position);
        addZhuangBei(id, quality, level, 0);
        (*game.dicZhuangBei[id].begin()).second->equiped = 1;
    }
}

std::string expected(const List<std::string>& words) {
    constexpr int kLastStage = 80;
    const int stage = Player::whole(words[0]);
    if (stage < 1 || stage > kLastStage) throw Failure("the road has stages 1 to " + std::to_string(kLastStage));
    Player::run("new");
    game.curStageID = stage;
    game.lv = 12 + (stage - 10) * 39 / 70;             // evenly: 12 at stage 10, 51 at stage 80
    myPlayerPrefs::SetInt("new9999", 1);               // the opening fight is behind him
    if (stage > 10) {
        wearFirstOfEachSlot(1 + stage / 25, stage / 2);
        int stars = SD::gongfa_Dic.count() * stage / (2 * kLastStage);  // to complete: half of all at the last stage
        for (const auto& [id, star] : SD::gongfa_Dic)
            if (stars-- > 0) game.dicGongFa[id] = Helper::getSplitArray(star.value).count();
    }
    saveData();
    if (words.count() > 1) Random::shared().reseed(uint64_t(Player::number(words[1])));
    return {};
}

[[maybe_unused]] const bool known = (Player::add("expected STAGE [SEED]", 1, 2, expected), true);

}  // namespace
