#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/charStatus.h"
#include "battle/monsters/Foe.h"
#include "battle/monsters/monsterStatus.h"
#include "config/Bosses.h"
#include "config/Skills.h"
#include "config/Stages.h"
#include "core/FactroyManager.h"
#include "core/pure/Global.h"
#include "engine/contact/Collider.h"

// What others do to a monster: ice, pulls, damage by buffs. And the affixes of bosses that act by themselves.

// ---- Ice -----------------------------------------------------------------------------------------------------------

bool Foe::staysCold() const {           // up to Z stacks of it; the roll must be below Y, which is one percent less
    constexpr int kColdToTheBone = 8;
    const auto& spirit = game.fightCtrl->chinfo->qiLingFightData;
    return spirit && spirit->attrId == kColdToTheBone &&
           spirit->Z > float(buffs.getBuffNum(BUFF::BINGLENGCIGU)) && spirit->Y > float(Global::RDInt(1, 100));
}

void monsterStatus::setBinDong(float attonTimes) {
    if (isBinDong || isDead || buffManager->getBuffNum(BUFF::MONSTER_BATI) > 0) return;
    charStatus& hero = *game.fightCtrl->chinfo;
    if (gift(Gift::FullMoon) && hero.buffManager->getBuffNum(BUFF::BAOSHANG) < 500) hero.buffManager->addBuff(BUFF::BAOSHANG, 0, 0, {}, {});
    if (Foe(*this).staysCold()) return buffManager->addBuff(BUFF::BINGLENGCIGU, 0, 0, {}, {});

    thawing.stop();
    isBinDong = true;
    maxSpeed = 0;
    if (characteAnimation) characteAnimation->setBinDoing();
    holdFigure(true);
    if (rigidbody2d) rigidbody2d->velocity = {};
    buffManager->addBuff(BUFF::BINGDONG, 0, 0, {}, {});
    thawing = resetBingDong(float(SD::skillbuff_dic.at(BUFF::BINGDONG).effectTime) + attonTimes);
}

void monsterStatus::holdFigure(bool still) {
    if (Figure* figure = figureOf()) figure->timeScale = still ? 0 : 1;
    else if (FrameAnimator* frames = characteAnimation ? characteAnimation->frameAnim.get() : nullptr) frames->enable(!still);
}

void monsterStatus::thaw() {
    isBinDong = false;
    maxSpeed = isDead ? 0 : initialSpeed;
    holdFigure(false);
    buffManager->clearBuff(BUFF::BINGDONG);
}

Task monsterStatus::resetBingDong(float delayTime) {
    co_await seconds(delayTime);
    thaw();
}

void monsterStatus::setunBinDong() {
    if (!isBinDong) return;
    thawing.stop();
    thaw();
    FactroyManager::Despawn(FactroyManager::CreactSkillBullet("buff_bingdong_2", object().position(), 0, true), 0.9f);
}

// ---- Pulls ---------------------------------------------------------------------------------------------------------

// A pull that takes the place of another also takes over whether the monster may move again afterwards; it may, too, once the
// skill that held it has let go meanwhile.
void monsterStatus::PullForceTween(Vec2 forceDir, Vec2 endVelocity, float duration) {
    if (!rigidbody2d) return;
    pullFrees = !bLimitMove || (pullTween.running() && pullFrees);
    pullTween.stop();
    bLimitMove = true;
    Vec2& velocity = rigidbody2d->velocity;
    velocity = (velocity + forceDir) / 2;
    pullTween = numberTo(object(), "pull", [] { return 0.f; }, 1, duration, [this, from = velocity, endVelocity](float way) {
        rigidbody2d->velocity = from + (endVelocity - from) * way;
    }).then([this] { if (pullFrees) bLimitMove = beenSkillControll && !isBack; });  // a skill may hold it by now, but not one on its way home
}

// ---- Damage by buffs -----------------------------------------------------------------------------------------------

// The damage waits for the monster's next frame.
void monsterStatus::addBuffHate(int bf, int overlayer) {
    if (HP < 0) return;                // at exactly 0 it still queues
    for (BuffHate& known : dicAllBuffHate)
        if (known.buff == bf) return void(known.stacks += overlayer);
    dicAllBuffHate.push_back({bf, overlayer});
}

// ---- Boss affixes --------------------------------------------------------------------------------------------------

// Numbers of affixes are bossBuff::type: these belong to the fight. What a unit carries itself is a BOSSBUFF.

void Foe::devour(float seconds, std::function<void()> swallowed) const {
    const float x = float(Global::RDInt(-10, 10)) / 10, y = float(Global::RDInt(-10, 10)) / 10;
    const Vec2 mouth = object.position() + Vec2{x, y};     // where they are drawn to
    for (const Ref<Object>& target : Helper::findTargetCircle(object, 5)) {
        const Ref<monsterStatus> prey = target->get<monsterStatus>();
        if (!prey || !prey->monsterConfig || prey->HP <= 0 || prey->monsterConfig->monsterType != Ordinary) continue;
        moveTo(*target, mouth, seconds).ease(Ease::OutSine).then([boss = Ref(object), prey, swallowed] {
            if (!prey.sameUse() || prey->HP <= 0) return;  // something else was faster
            prey->ReduceHP(nullptr, prey->HP * 2, false);  // more than it has, should armour take some
            if (boss.sameUse()) swallowed();
        });
    }
}

// Affix 9: every Y devoured make a shield of Z percent of its hit points.
void Foe::swallow(int& devoured) const {
    ++devoured;
    const bossBuff* row = game.fightCtrl->getBossBuff(9);
    if (!row || devoured < row->valueY) return;
    devoured -= row->valueY;
    huDunHP += MAXHP * row->valueZ / 100;
}

// Affix 11: a shield of Y percent of them.
void Foe::addHuDun() const {
    if (const bossBuff* row = game.fightCtrl->getBossBuff(11)) huDunHP += MAXHP * row->valueY / 100;
}

void monsterStatus::devouredSmallMonster() { Foe(*this).devour(0.5f, [this] { swallow(); }); }
void monsterStatus::swallow() { Foe(*this).swallow(devouredMonsterNumber); }
void monsterStatus::addReduceHateBuff() { buffManager->addBuff(BUFF::REDUCEHATE, 0, 0, {}, {}, 5); }  // five stacks
void monsterStatus::addHuDun() { Foe(*this).addHuDun(); }

Task monsterStatus::DelayToInvoke(std::function<void()> action, float delaySeconds) {
    co_await seconds(delaySeconds);
    action();
}
