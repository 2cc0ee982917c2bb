/*
 * Shows the way to a boss that is far off or hard to see. In each late frame BossPointer takes the
 * first living match that nearestBoss() finds in battleField.targets and hands it to pointAt(),
 * which asks leadsTo() whether arrow and head are needed and places them around the hero.
 */
#include "battle/flow/EnemyPointer.h"
#include "battle/flow/FightCtrl.h"
#include "config/StageType.h"
#include "config/Stages.h"
#include "core/FactroyManager.h"
#include "core/Targets.h"
#include "engine/object/Strides.h"

EnemyPointer::EnemyPointer(Object& parent)
    : arrow(FactroyManager::CreactFightMapPrefab("pointToJY", {}, false)), head(FactroyManager::CreactFightMapPrefab("pointToJY_head", {}, false)) {
    arrow->moveTo(&parent);
    head->moveTo(&parent);
}

static constexpr float kBeside = 4;                    // units from the hero

bool EnemyPointer::leadsTo(const Object& enemy) {
    constexpr Vec2 kEdge{3.5f, 1.5f};                  // units at the screen's edges that the controls cover
    constexpr float kReach = 8;                        // of the hero's treasures, units
    const Vec2 at = enemy.position();
    const float away = (at - game.fightCtrl->player->position()).length();
    const bool isBeyondArrow = away > kBeside + 1;
    // The arrow stands 4 units from the hero, so up to 5 it would sit on the enemy or beyond. At 9
    // units it leads in any case, at 6 only if the enemy, shifted by kEdge either way, leaves the
    // screen.
    return away > kReach || (isBeyondArrow && !(Helper::isInScreen(at - kEdge) && Helper::isInScreen(at + kEdge)));
}

void EnemyPointer::pointAt(const Object* enemy) const {
    if (!arrow || !head) return;
    const bool leads = enemy && leadsTo(*enemy);
    arrow->activate(leads);
    head->activate(leads);
    if (!leads) return;
    const Object& hero = *game.fightCtrl->player;
    const Vec2 way = enemy->position() - hero.position();
    arrow->setRight(way);
    // For an enemy 6 to the right and 8 up, the way is 10 long and the arrow stands at (2.4, 3.2)
    // from the hero.
    for (const Ref<Object>& part : {arrow, head}) Strides::follow(*part, hero, way.unit() * kBeside);
}

const Object* nearestBoss() {
    if (const int type = game.fightCtrl->curStage().type; type >= StageType::Rooms && type <= StageType::Herbs) return nullptr;
    const auto isBoss = [](const Ref<Object>& one) { return one.sameUse() && one->tag == "Enemy" && Helper::isBoss(*one); };
    const auto boss = std::ranges::find_if(battleField.targets, isBoss);
    return boss != battleField.targets.end() && !game.fightCtrl->isDecided() ? boss->get() : nullptr;
}

namespace {

class BossPointer : public Component {
    void lateFrame() override {
        if (!game.fightCtrl || !game.fightCtrl->inited) return;
        const Object* boss = nearestBoss();
        if (boss && !pointer) pointer.emplace(object());
        // Called with null as well, since that is what hides an arrow shown before.
        if (pointer) pointer->pointAt(boss);
    }
    std::optional<EnemyPointer> pointer;
};
const Registered<BossPointer> entry("BossPointer");

}  // namespace
