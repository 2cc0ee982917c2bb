/*
 * Holds one monster's state from the moment the pool hands it out until it goes back, and runs its
 * frames. shown() joins the crowd and starts a new life if needed; hidden() undoes what the battle
 * hung on it. In between, frame() works in a fixed order: the monster hurts what it touches, then
 * looks about and walks, then takes the damage that others queued. touched() and parted() keep the
 * contact flags and timers from which hurtTouched() repeats its blows.
 */
#include "battle/monsters/monsterStatus.h"
#include "battle/companions/NpcStatus.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/HeroScripts.h"
#include "battle/hero/charStatus.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monster_skills/monsterSkillSystem.h"
#include "battle/monsters/Crowd.h"
#include "battle/monsters/EnemyAI.h"
#include "battle/monsters/Foe.h"
#include "battle/skills/simpleSkillSystem.h"
#include "core/FactroyManager.h"
#include "engine/object/Time.h"

const Registered<monsterStatus> entry("monsterStatus");

// ---- Its life ------------------------------------------------------------------------------------------------------

void monsterStatus::made() {
    characteAnimation = object().get<CharacterArmatureAnimtion>();
    rigidbody2d = object().get<Body>();
    boxcollider2D = object().get<Collider>();
    enemyAI = object().getBelow<EnemyAI>();
    // Added when the object has none, so later code uses buffManager without a null check. The
    // other parts found here may be missing and are tested before use.
    buffManager = object().getOrAdd<BuffManager>();
    buffManager->monsterSta = this;
    if (!boxcollider2D) return;
    const Rect box = boxcollider2D->bounds();
    // Kept as an offset, so that it stays right while the monster moves.
    monsterCenter = box.centre() - object().position();
    // A box 2 wide and 3 high gives 1.
    boxWidth = std::min(box.width, box.height) / 2;
}

// One that a scene only hid for a while keeps what beginLife() clears.
void monsterStatus::shown() {
    // The number tells a new use of the pooled object from a mere return to view. In the second
    // case shields, affixes and Params survive, while the fields reset below start afresh either
    // way.
    if (life != object().useNumber()) beginLife();
    Crowd::join(*this);
    isBinDong = bLimitMove = mustCloseBox = false;
    canBack = true;
    liveFlytimes = flytimes = checkDistance = checkHideAramue = 0;
    // Zero stands for "not yet": tick(), for one, forces the end of a death only when
    // lastStartDieTick is above 0.
    lastDaJiZhengDangCD = lastHatePlayer = lastBehatePlayer = lastStartDieTick = 0;
    buffHateTongJi.clear();
    dieEndAction = nullptr;
}

// A unit that is taken from the pool is another monster: nothing of the last one stays.
void monsterStatus::beginLife() {
    life = object().useNumber();
    isDead = fallen = beenSkillControll = isBack = bTriggerHero = bTriggerProtect = false;
    fangHuZhaoHP = huDunHP = 0;
    dicBossBuff = 0;
    Params.clear();
    // Both queues must be empty here, or damage meant for the last monster would strike the new
    // one in its first frame.
    dicAllBuffHate.clear();
    damageInfos.clear();
    backPoint = TriggerProtectObject = nullptr;
    caughtUpWith.reset();
    DieAnimationName = "die";
    lastZaiShengTick = lastJiTuiTick = lastBlockByOtherMonster = lastFreshBossBuffIcon = 0;
    // CloseBox2D() may have switched it off during the last life.
    if (boxcollider2D) boxcollider2D->enable(true);
    if (animiArmatur) animiArmatur->activate(true);
    if (Figure* figure = figureOf()) {
        figure->timeScale = 1;
        figure->paint.tint = kWhite;
    }
}

void monsterStatus::hidden() {
    Crowd::leave(*this);
    isBack = isBinDong = false;
    maxSpeed = 0;
    devouredMonsterNumber = 0;
    // Tasks and timers go before the buffs and the picture are reset, so that none of them acts on
    // a monster that is back in the pool.
    stopTasks();
    cancelAll();
    buffManager->clearAll();
    if (characteAnimation) {
        characteAnimation->stopTasks();
        characteAnimation->justResetColor();
    }
    if (rigidbody2d) rigidbody2d->velocity = {};
    dropBar();
    dropTotal();
    object().eachChild([](Object& child) {  // what skills hung on it
        // Only pooled children are given back; those that belong to the monster itself stay for
        // its next life.
        if (child.pooled) FactroyManager::Despawn(child);
    });
}

void monsterStatus::InitializationComplete() {
    // The affixes depend on the row, which is why the row has to be set before this call.
    if (isBoss()) startAffixes(*this);
    standBack();
}

// ---- Asking --------------------------------------------------------------------------------------------------------

bool monsterStatus::isBoss() const { return monsterConfig && monsterConfig->monsterType == 3; }
bool monsterStatus::isJingYing() const { return monsterConfig && monsterConfig->monsterType == 2; }
bool monsterStatus::isSpeedMode() const { return game.fightCtrl && game.fightCtrl->isSpeedMode(); }
// With closeHp at 1 nobody shows them. Otherwise speed mode takes them from ordinary monsters
// only.
bool monsterStatus::canShowHP() const { return game.closeHp != 1 && (isBoss() || isJingYing() || !isSpeedMode()); }
int monsterStatus::buffStacks(int id) const { return buffManager->getBuffNum(id); }

Figure* monsterStatus::figureOf() const { return characteAnimation ? characteAnimation->armatureComponent.get() : nullptr; }

bool monsterStatus::hasSkill(int id) const { return skillSystem && skillSystem->getHasSkill(id); }

// ---- Box, bar, number ----------------------------------------------------------------------------------------------

void monsterStatus::OpenBox2D() {
    mustCloseBox = false;
    if (boxcollider2D) boxcollider2D->enable(true);
}

void monsterStatus::CloseBox2D() {
    mustCloseBox = true;
    if (boxcollider2D) boxcollider2D->enable(false);
}

void monsterStatus::dropBar() {
    // The slider is a part of a larger object, so the topmost one is given back.
    if (bloodSlider) FactroyManager::Despawn(bloodSlider->object().top());
    bloodSlider = nullptr;
}

void monsterStatus::dropTotal() {
    // The tween counts the label up, so it stops before the label goes.
    _tweener.stop();
    FactroyManager::Despawn(HDUText40207);
    HDUText40207 = nullptr;
}

// ---- A frame -------------------------------------------------------------------------------------------------------

void monsterStatus::frame() {
    if (!monsterConfig || !game.fightCtrl) return;
    // When the armour takes the blow, the frame ends here: the velocity stays as it was and queued
    // damage waits for a later frame.
    if (HP > 0 && !isBinDong && hurtTouched()) return;
    moving = false;
    tick();
    // Walking sets the velocity anew in each frame, so one without a step must stop. A running
    // pull is left alone, because it moves the body by that same velocity.
    if (!moving && rigidbody2d && !pullTween.running()) rigidbody2d->velocity = {};
    // Outside tick(), so damage is also taken during a pause or a freeze.
    takeQueued();
}

void monsterStatus::tick() {
    if (HDUText40207 && Time::now() - last40207HateTick > 1) dropTotal();
    if (isBinDong && !isDead) holdFigure(true);        // what a skill has it play meanwhile waits for the thaw
    if (game.isFightStop || isBinDong) return;
    const float step = Time::delta();
    // Counted after the check above, so pauses and freezes add nothing to these timers.
    liveFlytimes += step;
    flytimes += step;
    checkDistance += step;
    checkHideAramue += step;

    // A fallback for a death animation whose end never arrives: after more than 2 on the game
    // clock the death is finished anyway.
    if (HP <= 0 && lastStartDieTick > 0 && gameClock.flyTimes - lastStartDieTick > 2) forceDieEnd();
    // A new choice at most about every half second, and none while a skill does the animating.
    if (HP > 0 && flytimes > 0.5f && !beenSkillControll) freshAnimation();
    else if (isBack) face(direction());                        // on its way home it turns at once
    // When look() says no, nothing walks, moving stays false and frame() stops the body.
    if (!look()) return;
    if (monsterConfig->monsterType == Foe::Ordinary) return chase();
    stride();
    freshBossIcons(step);
}

void monsterStatus::freshBossIcons(float step) {
    const FightCtrl& fight = *game.fightCtrl;
    // Only the boss of the current stage feeds the icons at the top, not other bosses on the
    // field.
    if (!isBoss() || fight.curStage().bossid != monsterConfig->id) return;
    lastFreshBossBuffIcon += step;
    // With steps of 0.25 s the fourth one reaches 1 and refreshes; 0.75 is too early. Without a
    // topUI the time keeps adding up, so the refresh comes as soon as there is one.
    if (lastFreshBossBuffIcon <= 0.9f || game.isInfiModel || !fight.topUI) return;
    lastFreshBossBuffIcon = 0;
    fight.topUI->freshBossBuff(&*buffManager);
}

// Hits that this sets off are taken as well. A dead monster takes none.
void monsterStatus::takeQueued() {
    if (dicAllBuffHate.empty() && damageInfos.empty()) return;
    for (size_t i = 0; i < dicAllBuffHate.size() && HP > 0; ++i) {
        // Copied, and the loop goes by index, because handling an entry may append to the vector
        // and move its contents.
        const BuffHate next = dicAllBuffHate[i];
        guarded(object(), "OnDamageBuff", [&] { OnDamageBuff(next.buff, next.stacks); });
    }
    // Cleared before the hits are taken: buff damage that a hit queues below waits for the next
    // frame, while hits queued by the buffs above still count in this one.
    dicAllBuffHate.clear();
    for (size_t i = 0; i < damageInfos.size() && HP > 0; ++i) {
        const DamageInfo next = damageInfos[i];
        guarded(object(), "OnDamage", [&] {
            OnDamage(double(next.damageValue), next.isDoubleDamage, next.skillcfg, next.ssssbcfg, next.npcskillcfg, next.skAtton, next.isAreaDamge);
        });
    }
    damageInfos.clear();
}

// ---- Touching ------------------------------------------------------------------------------------------------------

static charStatus* heroOfFight() { return game.fightCtrl ? game.fightCtrl->chinfo.get() : nullptr; }

// The armour that breaks in place of a touch; null while its skill doesn't run.
static TouchArmour* armourOf(const charStatus& hero) {
    constexpr int kArmour = 140101;    // skill
    // Null without a skill system. Of several casts only the first is asked for its armour.
    const List<skillDo>* casts = hero.sksys ? hero.sksys->getSkillDoing(kArmour) : nullptr;
    if (!casts || casts->empty()) return nullptr;
    const Ref<Object>& cast = casts->front().skillPre;
    return cast ? cast->get<TouchArmour>() : nullptr;
}

// Sent by name, so the thing needs no type known here.
static void hurtObject(Object& thing, int hate) { thing.send("reduceHP", hate); }

// True when the hero's armour took it: then the rest of the frame waits as well. A paused battle doesn't hold this up.
bool monsterStatus::hurtTouched() {
    // The timer runs only while a boss is in contact. It restarts from 0, so with frames of 0.25 s
    // every fourth one strikes.
    if (bTriggerHero && isBoss() && (triggerHeroContineTime += Time::delta()) >= 1) {
        triggerHeroContineTime = 0;
        if (charStatus* hero = heroOfFight()) {
            if (TouchArmour* armour = armourOf(*hero)) {
                bTriggerHero = false;          // its last blow until they part, also when the armour is spent
                if (armour->checkKuiJia(*this)) return true;
            }
            hero->onDamage(dashHate.value_or(hate), &object());
        }
    }
    if (bTriggerProtect && TriggerProtectObject && (bTriggerProtectTime += Time::delta()) >= 1) {
        // What is guarded takes plain hate; dashHate is for the hero alone.
        bTriggerProtectTime = 0;
        hurtObject(*TriggerProtectObject, hate);
    }
    return false;
}

static bool isHero(const Object& thing) { return thing.name() == "Player"; }
static bool isProtected(const Object& thing) { return thing.tag == "ProtectObj"; }

void monsterStatus::touched(const Touch& touch) {
    if (!monsterConfig || isBinDong || HP < 0) return;         // at exactly 0 it still hurts
    Object& other = touch.object();
    charStatus* hero = heroOfFight();
    if (isHero(other) && !bTriggerHero) {
        if (!hero) return;
        // Of a boss it stops only later blows: see hurtTouched.
        TouchArmour* armour = isBoss() ? nullptr : armourOf(*hero);
        // Returning here leaves bTriggerHero false, so an elite's next touch counts as a first one
        // again.
        if (armour && armour->checkKuiJia(*this)) return;
        // Ordinary monsters never set it, so each new touch of theirs hurts. For an elite it
        // blocks further blows until they part.
        bTriggerHero = isBoss() || isJingYing();
        triggerHeroContineTime = 0;
        hero->onDamage(dashHate.value_or(hate), &object());
    } else if (other.tag == "zhaoHuanNpc") {
        constexpr int kSparesSummons = 4;              // symbol of hero 7: halves what summons take. The others: checkSiXiangType
        NpcStatus* summon = other.get<NpcStatus>();
        // Whole numbers: a hate of 7 becomes 3. Without a hero the full damage applies.
        if (summon && summon->isZhaoHuanWu) summon->onZhaoHuanDamage(hero && hero->curHero7SiXiangType == kSparesSummons ? hate / 2 : hate);
    } else if (isProtected(other)) {
        bTriggerProtect = true;
        // The first blow falls at once below; the next comes after a full second of contact.
        bTriggerProtectTime = 0;
        TriggerProtectObject = other;
        hurtObject(other, hate);
    }
}

void monsterStatus::parted(const Touch& touch) {
    if (isHero(touch.object())) {
        // Lets the next touch hurt at once again.
        bTriggerHero = false;
        triggerHeroContineTime = 0;
    } else if (isProtected(touch.object())) {
        bTriggerProtect = false;
        bTriggerProtectTime = 0;
        TriggerProtectObject = nullptr;
    }
}
