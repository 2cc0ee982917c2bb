#include "equipment/spirits/SpiritRules.h"
#include "player/Riches.h"
#include "state/GameRuning.h"
#include "state/Saves.h"

namespace {

// One spirit of each kind: every second one grown enough for the hall's trials, the others a level short of their first breakthrough.
// None resonates with a ring.
const Riches weaponSpirits("spirits", [] {
    qiLingDB& store = game.danyaoSys.qiLingDBSV.emplace();
    for (const auto& [id, row] : SD::qiLingDic) {
        const spirits::Spirit spirit = QILingData{.onlyId = getOnlyId(game), .id = id, .lv = 9};
        if (id % 2 == 0) {
            spirit->lv = spirit->maxlv = spirits::kTrialLevel;
            spirit->selectSpecAttrId = spirits::powersToChoose(*spirit).front()->id;
        }
        store.dicQiLing.set(spirit->onlyId, spirit);
    }
});

}  // namespace
