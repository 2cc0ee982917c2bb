#include "battle/flow/EnemyPointer.h"
#include "battle/flow/FightCtrl.h"
#include "config/StageType.h"
#include "config/Stages.h"
#include "core/FactroyManager.h"
#include "core/Targets.h"
#include "engine/object/Strides.h"

EnemyPointer::EnemyPointer(Object& parent) : arrow(FactroyManager::CreactFightMapPrefab("pointToJY", {}, false)), head(FactroyManager::CreactFightMapPrefab("pointToJY_head", {}, false)) {
    arrow->moveTo(&parent);
    head->moveTo(&parent);
}

void EnemyPointer::pointAt(const Object* enemy) const {
    constexpr Vec2 kEdge{3.5f, 1.5f};
    constexpr float kAway = 4;
    if (!arrow || !head) return;
    const Object& hero = *game.fightCtrl->player;
    const Vec2 at = enemy ? enemy->position() : hero.position(), way = at - hero.position();
    const bool unseen = way.length() > kAway + 1 && !(Helper::isInScreen(at - kEdge) && Helper::isInScreen(at + kEdge));
    arrow->activate(unseen);
    head->activate(unseen);
    if (!unseen) return;
    arrow->setRight(way);
    for (const Ref<Object>& part : {arrow, head}) Strides::follow(*part, hero, way.unit() * kAway);
}

namespace {

// Shows where the nearest boss is. Dungeons lead to theirs in their own ways.
class BossPointer : public Component {
    void lateFrame() override {
        if (!game.fightCtrl || !game.fightCtrl->inited) return;
        if (const int type = game.fightCtrl->curStage().type; type >= StageType::Rooms && type <= StageType::Herbs) return;
        const auto boss = std::ranges::find_if(battleField.targets, [](const Ref<Object>& one) { return one.sameUse() && one->tag == "Enemy" && Helper::isBoss(*one); });
        const bool stands = boss != battleField.targets.end() && !game.fightCtrl->isDecided();
        if (stands && !pointer) pointer.emplace(object());
        if (pointer) pointer->pointAt(stands ? boss->get() : nullptr);
    }
    std::optional<EnemyPointer> pointer;
};
const Registered<BossPointer> entry("BossPointer");

}  // namespace
