#include "battle/flow/FightCtrl.h"
#include "battle/flow/ItemDrop.h"
#include "battle/flow/ParabolaCtrl.h"
#include "battle/flow/RoomBag.h"
#include "battle/hero/CharacteMotor.h"
#include "battle/hero/ModeBonuses.h"
#include "battle/hero/charStatus.h"
#include "battle/hud/FightTopUI.h"
#include "config/StageType.h"
#include "core/AudioManager.h"
#include "core/FactroyManager.h"
#include "core/pure/Global.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"

// How drops come to the hero: a hop away from him, then straight into his arms.

static List<Object*> dropsAbout() { return GameObjectPool::instance->FindActiveObject("itemDrop"); }

void CharacteMotor::CheckDropItemRay2DForCircle() {
    constexpr float kFormationOrbLives = 15, kSpoilsLie = 2;  // s
    const auto battle = float(game.fightCtrl->flyTimes);
    if (battle - lastPickDropTick < (game.fightCtrl->isSpeedMode() ? 0.5f : 0.2f)) return;  // about as often by the player's clock
    lastPickDropTick = battle;

    const Vec2 hero = object().position();
    const float range = chinfo->getPickRange();
    for (Object* thing : dropsAbout()) {
        ItemDrop* drop = thing->get<ItemDrop>();
        if (!drop || drop->flying) continue;
        if (drop->thistype == dropType::hzlh && float(Time::now()) - drop->dropTick > kFormationOrbLives) {
            FactroyManager::Despawn(thing);
            continue;
        }
        if (drop->thistype == dropType::item && drop->box2D && !drop->box2D->enabled()) continue;  // thrown, and not yet to be taken
        const bool comes = drop->thistype == dropType::exp || drop->thistype == dropType::hzlh || drop->thistype == dropType::item ||
                           (drop->thistype == dropType::zhuangbei && TowerBonus::current);
        // What a boss of the road leaves is the player's already. Once it has been seen it comes, wherever it fell.
        const bool isSpoils = drop->thistype == dropType::zhuangbei && game.fightCtrl->isWon && float(Time::now()) - drop->dropTick > kSpoilsLie;
        if (isSpoils || (comes && (thing->position() - hero).length() <= range)) fetch(drop, Pick::Near);
    }
}

void CharacteMotor::CheckDropItemFullScreen() {
    const Vec2 low = game.fightCtrl->getCamraVec(1), high = game.fightCtrl->getCamraVec(2);
    if (Rect{low.x, low.y, high.x - low.x, high.y - low.y}.contains(object().position()))  // not while the camera is elsewhere
        for (Object* thing : dropsAbout()) {
            ItemDrop* drop = thing->get<ItemDrop>();
            if (drop && !drop->flying && (drop->thistype == dropType::exp || drop->thistype == dropType::hzlh)) fetch(drop, Pick::All);
        }
    game.fightCtrl->freshUI();         // may offer a perk for what he has; what comes now counts as it arrives
}

namespace {
struct Flight {                        // ends also when the hero goes away meanwhile
    Ref<ItemDrop> drop;
    explicit Flight(const Ref<ItemDrop>& drop) : drop(drop) { drop->flying = true; }
    ~Flight() {
        if (drop.sameUse()) drop->flying = false;
    }
};
}  // namespace

Task CharacteMotor::fetch(Ref<ItemDrop> drop, Pick how) {
    const Flight flight(drop);
    const auto isThere = [&drop] { return drop.sameUse() && drop->object().active(); };
    Object& thing = drop->object();
    stopTweens(thing);
    const Vec2 from = thing.position(), away = (from - object().position()).unit();
    co_await ParabolaCtrl::Jump(thing, from, from + away, false, 3, 2, 0.5f);  // takes a third of a second
    if (!isThere()) co_return;
    co_await moveTo(drop->object(), object().position(), 0.3f).ease(Ease::Linear);
    if (isThere()) take(*drop, how);
}

// ---- What a drop brings ------------------------------------------------------------------------------------------

static void takeItem(const ItemDrop& drop) {
    const int type = game.fightCtrl->curStage().type;
    const ItemInfo item{drop.thiszbid, drop.itemCount};
    if (type == StageType::Herbs && HerbField::current) HerbField::current->OnGetItem(item);
    if (type == StageType::Rooms) findInRooms(item);
}

void CharacteMotor::take(ItemDrop& drop, Pick how) {
    constexpr int kMoreExperience = 6;     // talent of the equipment tower: more points from each drop when all are fetched at once
    FactroyManager::Despawn(drop.object());
    switch (drop.thistype) {
        case dropType::exp: {
            int points = 1;
            if (how == Pick::All) points += TowerBonus::current ? TowerBonus::current->getCopyGiftFunctionParam(kMoreExperience).first : 0;
            else if (const int luck = chinfo->getAddAttr(AttrType::ATTR_139); luck >= 1 && Global::byChance(luck)) ++points;
            AudioManager::playPickUp();
            game.curFightExp += points;
            game.fightCtrl->freshUI();
            break;
        }
        case dropType::zhuangbei:
            if (TowerBonus::current) TowerBonus::current->addGotEquips(drop.thiszbid, int(drop.thiszbQuality));
            else AudioManager::playPickUp();
            break;
        case dropType::hzlh:
            if (chinfo->skill6002) chinfo->skill6002->addBullet(drop.thiszbid);
            break;
        case dropType::item: takeItem(drop); break;
        default: break;                                // the others wait for a touch
    }
}
