/*
 * Answers moments of the battle with stacks, attributes, a bullet or a floating number. The kill
 * hooks don't count kills themselves: each call gives its reward at once. They test every piece of
 * equipment on its own, so one call can give several rewards, and the counters and flags that
 * limit these are in fightState, not in the hero.
 */
#include "battle/flow/FightCtrl.h"
#include "battle/hero/FightState.h"
#include "battle/hero/HeroSteps.h"
#include "battle/skills/BulletSetting.h"
#include "battle/skills/simpleButtleControll.h"
#include "config/Skills.h"
#include "core/FactroyManager.h"
#include "core/Targets.h"
#include "core/pure/Global.h"
#include "core/widgets/MeshText.h"
#include "engine/object/Tween.h"
#include "state/Player.h"

// What others ask of the hero at certain moments: kills, hits, heals.

// ---- Kills -------------------------------------------------------------------------------------------------------

void charStatus::onKill50Monter() {
    addStacks(*buffManager, BUFF::HUNMO);
    // Calls 1 to 4 end here with HUNMO alone; the fifth starts the count again and adds YEJI on
    // top.
    if (++fightState.HunMoBuffAddTimes < 5) return;
    fightState.HunMoBuffAddTimes = 0;
    addStacks(*buffManager, BUFF::YEJI);
}

void charStatus::onKill200Monter() {
    if (zhuangbeiBuff.has(AttrType::E_kill200_AddHudun)) ++fightState.buff50overLay;
    // Counted in steps of 4 cooldown: 10 steps make 40, 21 make 84. The second effect only moves
    // this limit and gives nothing without the first.
    const int most = zhuangbeiBuff.has(AttrType::E_kill200_AddReduceCD2) ? 21 : 10;
    if (zhuangbeiBuff.has(AttrType::E_kill200_AddReduceCD) && fightState.buff65OverLay < most) {
        ++fightState.buff65OverLay;
        addAttr(AttrType::cooldown, 4);
    }
    if (zhuangbeiBuff.has(AttrType::E_kill200_AddHate) && fightState.buff53OverLay <= 165) {  // 166 times
        ++fightState.buff53OverLay;
        addAttr(AttrType::attack, getZhuangBeiAttr(AttrType::E_kill200_AddHate));
    }
}

void charStatus::onKillSmallBossMonter() {
    // The exchange sets the flag and returns its old value, so the reward comes once. Without the
    // equipment the && stops before it, and the flag stays free for a later call.
    if (zhuangbeiBuff.has(AttrType::E_killMinBoss_AddSpeed) && !std::exchange(fightState.isBuff67Got, true)) {
        addAttr(AttrType::speed, 30);
        // Tested only together with the one-time reward above: equipment gained after that moment
        // no longer adds its cooldown.
        if (zhuangbeiBuff.has(AttrType::E_KillMinBoss_addReduceCD)) addAttr(AttrType::cooldown, 85);
    }
    if (zhuangbeiBuff.has(AttrType::E_killMinBoss_AddHate_endHate) && !std::exchange(fightState.buff54IsGot, true)) {
        addAttr(AttrType::attack, 20);
        if (zhuangbeiBuff.has(AttrType::E_killMinBoss_AddHate_endHate2)) addAttr(AttrType::attack, 50);
    }
    if (zhuangbeiBuff.has(AttrType::E_KillMinBoss_addHudun)) ++fightState.buff59overLay;
}

// ---- Hits --------------------------------------------------------------------------------------------------------

void charStatus::sendLeiQiuSkill() {
    Object* ball = FactroyManager::CreactSkillBullet("mingzuo_14_5", object().position(), 0, true);
    if (!ball) return;
    const Targets near = Helper::findTargetCircle(object(), 5, 1);
    // Flies at the first target found within 5 units, or where the player is heading if there is
    // none.
    ball->setRight(near.empty() ? game.fightCtrl->getPlayerMoveDir() : near[0]->position() - object().position());
    BulletSetting::setBullet(*ball, SD::skillInfo_Dic.at(6003));
    // Set after setBullet, so that 5 holds whatever the skill's row says.
    if (simpleButtleControll* hits = ball->get<simpleButtleControll>()) hits->throughNumbber = 5;
    FactroyManager::Despawn(ball, 2);
}

int charStatus::getLianJIRate() const {
    if (isXingQingPet(game) || isBeiNiPet(game) || isZhaoZhao(game) || isBaiJi(game)) return 100;
    // Adds up without a cap: pet 5 with 10 and 20 from the two attributes gives 55.
    return (isPet(game, {5}) ? 25 : 0) + getAddAttr(AttrType::ATTR_759938) + getAddAttr(AttrType::ATTR_7399522);
}

// ---- Heals -------------------------------------------------------------------------------------------------------

void charStatus::Piaoxue(int value) {
    // Only the display depends on the pool: the hit points are changed elsewhere, so a skipped
    // number costs no healing.
    if (!GameObjectPool::instance->haveUsable("FightNum")) return;
    // Up to 1 unit off on both axes, so that numbers in quick succession don't lie exactly on each
    // other.
    const Vec2 from = object().position() + Vec2{0, 2} - Vec2{Global::RDFloat(-1, 1), Global::RDFloat(-1, 1)};
    Object* number = FactroyManager::CreactUIPrefab("FightNum", from);
    if (!number) return;
    // The number is equally large on the screen at any zoom: normalScale is meant for a view 20 units high.
    number->setLocalScale(normalScale * (game.fightCtrl->getCVOrthographicSize() / 10));
    MeshText& text = number->need<MeshText>();
    text.HAlignType = MeshText::Center;
    text.paint.tint = {0, 1, 0, 1};
    text.set(std::to_string(value));

    const float rest = normalDuration * 0.4f;  // s that the number stands still before it rises
    moveTo(*number, from + Vec2{0, 1}, normalDuration * 0.5f).ease(Ease::InQuad).delay(rest);
    // The fade lasts longer than the rise, so it is the one to end the number. With a
    // normalDuration of 1 s the number rests until 0.4, rises until 0.9 and is gone at 1.4.
    fadeTo(*number, 0, normalDuration).delay(rest).then([shown = Ref(*number)] { FactroyManager::Despawn(shown); });
}
