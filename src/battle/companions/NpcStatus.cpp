/*
 * Keeps the life of one NPC on the field, apart from damage and death: its start from the pool,
 * hit points and their bar, speed, freezing and the poses its skills ask for. The engine runs made
 * once the object exists, shown when it appears, step as time passes and hidden when it leaves.
 * shown wipes the last use, so a maker has to set its fields and call setNpcInfo after that, and
 * InitializationComplete at the end. maxSpeed, isBinDong and the figure's time scale move together
 * through hold, while initialSpeed stays as the value to go back to.
 */
#include "battle/companions/NpcStatus.h"
#include "battle/companions/NpcFollow.h"
#include "battle/companions/NpcSkillSystem.h"
#include "battle/flow/FightCtrl.h"
#include "battle/flow/FollowBlood.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/charStatus.h"
#include "battle/monsters/Foe.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Npc.h"
#include "config/Skills.h"
#include "config/Stages.h"
#include "core/FactroyManager.h"
#include "engine/base/Log.h"
#include "engine/object/Time.h"
#include "state/Saves.h"

const Registered<NpcStatus> npcStatus("NpcStatus");

void NpcStatus::made() {
    characteAnimation = object().get<CharacterArmatureAnimtion>();
    rigidbody2d = object().get<Body>();
    boxcollider2D = object().get<Collider>();
    // A unit may have no skill system, so hidden tests sksys; buffManager is added when it is
    // absent, so the code below uses it untested.
    sksys = object().get<NpcSkillSystem>();
    buffManager = object().getOrAdd<BuffManager>();
    buffManager->npcStatus = this;
}

// An NPC taken from the pool is a new one: nothing of its last use stays, and its maker then says what it is.
void NpcStatus::shown() {
    // Being shown again within one use must not wipe hit points, traits or shields, so only a new
    // use number gets past here. The field starts at ~0u so that the first use counts as new.
    if (use == object().useNumber()) return;
    use = object().useNumber();
    type = {};
    thisNpc = nullptr;
    monsterConfig = nullptr;
    attrAddDic.clear();
    isBinDong = beenSkillControll = isZhaoHuanWu = isDead = bshow8888401 = false;
    fangHuZhaoHP = huDunHP = 0;
    devouredMonsterNumber = 0;
    lastHPRecover = lastShowHpTick = lastShowHitTick = lastJiTuiTick = lastDaJiZhengDangCD = 0;
    buffHateTongJi.clear();
    if (boxcollider2D) boxcollider2D->enable(true);
    if (NpcFollow* follow = object().get<NpcFollow>()) follow->enable(true);
    setFigureSpeed(1);
    if (!characteAnimation || characteAnimation->lastAnimtionName != "die") return;
    characteAnimation->lastAnimtionName = "null";      // as long as this is "die" the figure plays nothing
    characteAnimation->resetXiaoRong();
    characteAnimation->StandAnimation();
}

void NpcStatus::hidden() {
    dropBar();
    dropTotal();
    maxSpeed = 0;
    isBinDong = false;
    buffManager->clearAll();
    if (sksys) sksys->removeAllSkills();
    dropWhatHangs();
}

void NpcStatus::dropWhatHangs() {
    // Children that aren't pooled belong to the unit itself and stay for its next use.
    object().eachChild([](Object& child) {
        if (child.pooled) FactroyManager::Despawn(child);
    });
}

bool NpcStatus::isBoss() const {
    if (isPet()) return false;
    // This test also guards the read of monsterConfig->id below.
    if (!monsterConfig) return true;                   // a disciple who is fought
    const stage* row = SD::stage_Dic.find(game.selectStageID);
    return row && row->bossid == monsterConfig->id;
}
bool NpcStatus::isSpeedMode() const { return game.fightCtrl && game.fightCtrl->isSpeedMode(); }
bool NpcStatus::canShowHP() const { return game.closeHp != 1 && (thisNpc || isBoss() || !isSpeedMode()); }
int NpcStatus::buffStacks(int id) const { return buffManager->getBuffNum(id); }

// ---- The companion -------------------------------------------------------------------------------------------------

void NpcStatus::setNpcInfo(const Shared<npcInfo>& npc) {
    // Call it once in a use and after initialSpeed is set: traits are added to what attrAddDic
    // holds, and the speed bonus multiplies initialSpeed in place, so a second call would count
    // both twice.
    thisNpc = npc;
    const auto takeTraits = [&](const List<int>& traits) {
        for (const int id : traits) {
            const npc_buff& trait = SD::npc_buff_dic.at(id);
            attrAddDic.add(trait.effect, trait.effectVal);
            // A second effect counts only when both its kind and its value are above zero; the
            // first is taken as it is.
            if (trait.effect2 > 0 && trait.effectVal2 > 0) attrAddDic.add(trait.effect2, trait.effectVal2);
        }
    };
    if (npc->listJingLi) takeTraits(*npc->listJingLi);
    if (npc->listNitianGaiMing) takeTraits(*npc->listNitianGaiMing);

    constexpr int kHighestLevel = 71;                  // the last row of `npc`, as kTopLevel in npcCtrl.h
    // The level is capped before it serves as the key of npc_dic below, and the capped level is
    // saved with the disciple.
    if (npc->lv > kHighestLevel) {
        npc->lv = kHighestLevel;
        saveNpcData(true);
    }
    // The traits must be in attrAddDic by now. With 20 percent more MaxHP and a friendhp of 500
    // this gives 600; fractions are cut off.
    MAXHP = HP = std::trunc((1 + double(getAddAttr(AttrType::MaxHP)) / 100) * SD::npc_dic.at(npc->lv).friendhp);
    if (const int faster = getAddAttr(AttrType::speed); faster > 0) maxSpeed = initialSpeed *= 1 + float(faster) / 100;
    freshBar(true);
}

void NpcStatus::step() {
    // Stands before the test for hit points, so that the label also goes from a unit that is
    // already dead.
    if (HDUText40207 && Time::now() - last40207HateTick > 1) dropTotal();
    if (HP <= 0 || !game.fightCtrl) return;
    GuideOnHalfHP();
    if (thisNpc) regenerate();
}

// Against the bewitched keeper of the market the hero is lent two fused treasures, once she has lost a fifth.
void NpcStatus::GuideOnHalfHP() {
    constexpr int kKeeper = 88801, kTalk = 8888401;
    // Exactly 80 percent already passes. The flag is set before the talk opens, or the following
    // steps would open it again.
    if (bshow8888401 || !monsterConfig || monsterConfig->id != kKeeper || HP / MAXHP * 100 > 80) return;
    bshow8888401 = true;
    game.fightCtrl->showGuideTalk1(kTalk, [skills = game.fightCtrl->chSkillSys] {
        if (!skills) return;
        skills->AddSkill(301, 1);
        skills->AddSkill(401, 1);
    });
}

void NpcStatus::regenerate() {
    // Measured on the battle's clock, so at most one helping a second; time beyond that second
    // isn't made up. With HPRecove 1 and 200 percent more healing it gives 3 points.
    if (game.fightCtrl->flyTimes - lastHPRecover < 1) return;
    lastHPRecover = game.fightCtrl->flyTimes;
    addHP(toInt(HPRecove * (1 + float(getAddAttr(AttrType::HPheals)) / 100)));
}

void NpcStatus::addHP(double add) {
    HP = std::min(HP + add, MAXHP);
    freshBar(false);
}

void NpcStatus::SetIsZhaoHuanWu() {
    isZhaoHuanWu = true;
    freshBar(true);
}

// ---- The bar at its feet -------------------------------------------------------------------------------------------

void NpcStatus::freshBar(bool make) {
    if (!bloodSlider && make) bloodSlider = FollowBlood::hangUnder(object(), isPet() ? "green" : "red");
    if (bloodSlider) bloodSlider->set(float(HP / MAXHP));
}

void NpcStatus::dropBar() {
    // The slider is only a part of the bar, so the topmost object above it is what goes back to
    // the pool.
    if (bloodSlider) FactroyManager::Despawn(bloodSlider->object().top());
    bloodSlider = nullptr;
}

// ---- Speed, ice ----------------------------------------------------------------------------------------------------

float NpcStatus::getCurSpeed() const {
    const auto stacks = [&](int buff) { return buffManager->getBuffNum(buff); };
    const auto strength = [](int buff) { return SD::skillbuff_dic.at(buff).effectVal; };
    if (stacks(BUFF::DINGHUN) || stacks(BUFF::JIYUN) || stacks(BUFF::XUANYUN2)) return 0;
    // Ice alone slows by 90 percent at most, but the two slowdowns below come on top and can pass
    // 100, hence the floor of 0 at the end. Ice of 3 stacks at 10 plus a ground slowdown of 20
    // makes 50, so a maxSpeed of 4 becomes 2. The ground counts once, whatever its stacks.
    int slower = std::min(strength(BUFF::BINGSHUANG) * stacks(BUFF::BINGSHUANG), 90);
    if (stacks(BUFF::RONGLIANDIMIAN)) slower += strength(BUFF::RONGLIANDIMIAN);
    if (const int more = stacks(BUFF::MONSTER_REDUCESPEED2)) slower += more * strength(BUFF::MONSTER_REDUCESPEED2);
    return std::max(maxSpeed * (1 - float(slower) / 100), 0.f);
}

void NpcStatus::hold(bool still) {
    isBinDong = still;
    // A thaw that comes after death must not set the body moving again, so isDead keeps the speed
    // at 0.
    maxSpeed = still || isDead ? 0 : initialSpeed;
    if (!characteAnimation) return;
    if (Figure* figure = characteAnimation->armatureComponent.get()) figure->timeScale = still ? 0 : 1;
    else if (FrameAnimator* frames = characteAnimation->frameAnim.get()) frames->enable(!still);
}

void NpcStatus::setBinDong() {
    // A unit that is already frozen is left alone: a further hit of ice doesn't lengthen the 3
    // seconds.
    if (isBinDong || isDead) return;
    if (Foe(*this).staysCold()) return buffManager->addBuff(BUFF::BINGLENGCIGU, 0, 0, {}, {});
    // A thaw still pending from before would otherwise end this new freeze too early.
    thawing.stop();
    if (characteAnimation) characteAnimation->setBinDoing();
    hold(true);
    buffManager->addBuff(BUFF::BINGDONG, 0, 0, {}, {});
    thawing = resetBingDong(3);
}

Task NpcStatus::resetBingDong(float delay) {
    co_await seconds(delay);
    hold(false);
    buffManager->clearBuff(BUFF::BINGDONG);
}

void NpcStatus::setunBinDong() {
    if (!isBinDong) return;
    // Without this the timer would still run out and could cut short a freeze that begins in the
    // meantime.
    thawing.stop();
    hold(false);
    buffManager->clearBuff(BUFF::BINGDONG);
    FactroyManager::Despawn(FactroyManager::CreactSkillBullet("buff_bingdong_2", object().position(), 0, true), 0.9f);
}

// ---- For its skills ------------------------------------------------------------------------------------------------

void NpcStatus::holdBySkill(bool held) {
    beenSkillControll = held;
    if (NpcFollow* follow = object().get<NpcFollow>()) follow->enable(!held);
    // A frozen figure isn't sent running when its skill lets go.
    if (!held && characteAnimation && !isBinDong) characteAnimation->RunAnimation();
}

float NpcStatus::play(std::string_view animation, int times) {
    // Returns 0 when the figure lacks the animation, so a caller that waits for the returned
    // seconds goes straight on.
    if (!characteAnimation || !characteAnimation->has(animation)) return 0;
    characteAnimation->PlayeAnimtion2(animation, times);
    // Starting an animation must not set a frozen figure in motion.
    setFigureSpeed(isBinDong ? 0 : 1);
    return characteAnimation->armatureComponent->length(animation);
}

void NpcStatus::gesture() {
    // Left out while a skill holds the unit, since that skill directs the figure then.
    if (characteAnimation && characteAnimation->armatureComponent && !beenSkillControll)
        characteAnimation->armatureComponent->playOver("fire", 1, "upperbody", 1);
}

void NpcStatus::face(Vec2 place) {
    if (!characteAnimation) return;
    if (place.x > object().position().x) characteAnimation->LoaclAtRight();
    else characteAnimation->LoaclAtLeft();
}

void NpcStatus::setFigureSpeed(float speed) {
    // Reaches skeletal figures only; those made of frames are stopped and started in hold.
    if (characteAnimation && characteAnimation->armatureComponent) characteAnimation->armatureComponent->timeScale = speed;
}

Task NpcStatus::setXuanYuan() {
    holdBySkill(true);
    const Ref<Object> objXuanYuan = FactroyManager::CreactSkillBullet("bullet_monster_8888001_3", &object(), object().position(), 0, false);
    co_await seconds(8);
    FactroyManager::Despawn(objXuanYuan);
    // The hold lasts until it has got up; without a "skill1d" animation the wait is 0 and it is
    // free at once.
    co_await seconds(play("skill1d", 1));              // it gets up
    Log::debug("眩晕起身");
    holdBySkill(false);
}

// ---- Powers of a boss ----------------------------------------------------------------------------------------------

void NpcStatus::InitializationComplete() {
    // isBoss reads type and monsterConfig, so both must be set before this call.
    if (isBoss()) startAffixes(*this);
}
void NpcStatus::devouredSmallMonster() { Foe(*this).devour(1, [this] { Foe(*this).swallow(devouredMonsterNumber); }); }
void NpcStatus::addReduceHateBuff() { buffManager->addBuff(BUFF::REDUCEHATE, 0, 0, {}, {}, 5); }
void NpcStatus::addHuDun() { Foe(*this).addHuDun(); }

// ---- Small ones ----------------------------------------------------------------------------------------------------

void NpcStatus::closeDamgeBox() {
    // Stays off until something enables the collider again, as shown does at the next use.
    if (boxcollider2D) boxcollider2D->enable(false);
}
void NpcStatus::showHeroModel(bool show) {
    if (characteAnimation) characteAnimation->hideAnimtion(show);      // false hides, whatever its name
}
void NpcStatus::leaveMap() { FactroyManager::Despawn(object()); }
