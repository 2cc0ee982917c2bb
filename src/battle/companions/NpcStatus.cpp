#include "battle/companions/NpcStatus.h"
#include "battle/companions/NpcSkillSystem.h"
#include "battle/flow/FightCtrl.h"
#include "battle/flow/FollowBlood.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/charStatus.h"
#include "config/Npc.h"
#include "config/Skills.h"
#include "config/Stages.h"
#include "core/FactroyManager.h"
#include "core/pure/Global.h"
#include "engine/object/Time.h"
#include "state/Saves.h"

const Registered<NpcStatus> npcStatus("NpcStatus");

void NpcStatus::made() {
    characteAnimation = object().get<CharacterArmatureAnimtion>();
    rigidbody2d = object().get<Body>();
    boxcollider2D = object().get<Collider>();
    sksys = object().get<NpcSkillSystem>();
    buffManager = object().getOrAdd<BuffManager>();
    buffManager->npcStatus = this;
}

// Taken from the pool it is a new one; its maker then says what.
void NpcStatus::shown() {
    if (use == object().useNumber()) return;
    use = object().useNumber();
    type = {};
    thisNpc = nullptr;
    monsterConfig = nullptr;
    attrAddDic.clear();
    isBinDong = beenSkillControll = isZhaoHuanWu = isDead = false;
    fangHuZhaoHP = huDunHP = 0;
    lastHPRecover = lastShowHpTick = lastShowHitTick = lastJiTuiTick = 0;
    if (boxcollider2D) boxcollider2D->enable(true);
    if (characteAnimation && characteAnimation->armatureComponent) characteAnimation->armatureComponent->timeScale = 1;
}

void NpcStatus::hidden() {
    dropBar();
    maxSpeed = 0;
    isBinDong = false;
    buffManager->clearAll();
    if (sksys) sksys->removeAllSkills();
}

bool NpcStatus::isBoss() const {
    if (isPet()) return false;
    if (!monsterConfig) return true;
    const stage* row = SD::stage_Dic.find(game.selectStageID);
    return row && row->bossid == monsterConfig->id;
}
bool NpcStatus::isSpeedMode() const { return game.fightCtrl && game.fightCtrl->isSpeedMode(); }
bool NpcStatus::canShowHP() const { return game.closeHp != 1 && (thisNpc || isBoss() || !isSpeedMode()); }
int NpcStatus::buffStacks(int id) const { return buffManager->getBuffNum(id); }

// ---- The companion -------------------------------------------------------------------------------------------------

void NpcStatus::setNpcInfo(const Shared<npcInfo>& npc) {
    thisNpc = npc;
    const auto takeTraits = [&](const List<int>& traits) {
        for (const int id : traits) {
            const npc_buff& trait = SD::npc_buff_dic.at(id);
            attrAddDic.add(trait.effect, trait.effectVal);
            if (trait.effect2 > 0 && trait.effectVal2 > 0) attrAddDic.add(trait.effect2, trait.effectVal2);
        }
    };
    if (npc->listJingLi) takeTraits(*npc->listJingLi);
    if (npc->listNitianGaiMing) takeTraits(*npc->listNitianGaiMing);

    constexpr int kHighestLevel = 71;
    if (npc->lv > kHighestLevel) {
        npc->lv = kHighestLevel;
        saveNpcData(true);
    }
    MAXHP = HP = std::trunc((1 + double(getAddAttr(AttrType::MaxHP)) / 100) * SD::npc_dic.at(npc->lv).friendhp);
    if (const int faster = getAddAttr(AttrType::speed); faster > 0) maxSpeed *= 1 + float(faster) / 100;
    freshBar(true);
}

void NpcStatus::step() {
    if (HP <= 0 || !thisNpc || !game.fightCtrl || game.fightCtrl->flyTimes - lastHPRecover < 1) return;
    lastHPRecover = game.fightCtrl->flyTimes;
    addHP(toInt(HPRecove * (1 + float(getAddAttr(AttrType::HPheals)) / 100)));
}

void NpcStatus::addHP(int add) {
    HP = std::min(HP + add, MAXHP);
    freshBar(false);
}

void NpcStatus::SetIsZhaoHuanWu() {
    isZhaoHuanWu = true;
    freshBar(true);
    if (bloodSlider) bloodSlider->set(1);
}

// ---- The bar over it -----------------------------------------------------------------------------------------------

void NpcStatus::freshBar(bool make) {
    if (!bloodSlider && make && game.fightCtrl)
        if (Object* bar = FactroyManager::CreactUIPrefab("blood")) {
            bar->moveTo(&*game.fightCtrl->worldCanvas);
            bar->setLocalScale(1.5f);
            if (FollowBlood* follower = bar->get<FollowBlood>()) {
                follower->Target = object();
                follower->topPosY = topPos ? topPos->localPosition().y : 0;
            }
            bloodSlider = bar->getBelow<Slider>();
        }
    if (bloodSlider) bloodSlider->set(float(HP / MAXHP));
}

void NpcStatus::dropBar() {
    if (bloodSlider) FactroyManager::Despawn(bloodSlider->object().top());
    bloodSlider = nullptr;
}

// ---- Speed, ice ----------------------------------------------------------------------------------------------------

float NpcStatus::getCurSpeed() const {
    const auto stacks = [&](int buff) { return buffManager->getBuffNum(buff); };
    const auto strength = [](int buff) { return SD::skillbuff_dic.at(buff).effectVal; };
    if (stacks(BUFF::DINGHUN) || stacks(BUFF::JIYUN) || stacks(BUFF::XUANYUN2)) return 0;
    int slower = std::min(strength(BUFF::BINGSHUANG) * stacks(BUFF::BINGSHUANG), 90);
    if (stacks(BUFF::RONGLIANDIMIAN)) slower += strength(BUFF::RONGLIANDIMIAN);
    if (const int more = stacks(BUFF::MONSTER_REDUCESPEED2)) slower += more * strength(BUFF::MONSTER_REDUCESPEED2);
    return std::max(maxSpeed * (1 - float(slower) / 100), 0.f);
}

void NpcStatus::hold(bool still) {
    isBinDong = still;
    maxSpeed = still ? 0 : initialSpeed;
    if (!characteAnimation) return;
    if (Figure* figure = characteAnimation->armatureComponent.get()) figure->timeScale = still ? 0 : 1;
    else if (FrameAnimator* frames = characteAnimation->frameAnim.get()) frames->enable(!still);
}

void NpcStatus::setBinDong() {
    if (isBinDong) return;
    // The hero's spirit may turn the ice into cold that stays.
    if (const auto& spirit = game.fightCtrl->chinfo->qiLingFightData;
        spirit && spirit->attrId == 8 && spirit->Z > float(buffStacks(BUFF::BINGLENGCIGU)) && float(Global::RDInt(1, 100)) < spirit->Y)
        return buffManager->addBuff(BUFF::BINGLENGCIGU, 0, 0, {}, {});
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
    thawing.stop();
    hold(false);
    buffManager->clearBuff(BUFF::BINGDONG);
    FactroyManager::Despawn(FactroyManager::CreactSkillBullet("buff_bingdong_2", object().position(), 0, true), 0.9f);
}

// ---- Small ones ----------------------------------------------------------------------------------------------------

void NpcStatus::closeDamgeBox() {
    if (boxcollider2D) boxcollider2D->enable(false);
}
void NpcStatus::showHeroModel(bool show) {
    if (characteAnimation) characteAnimation->hideAnimtion(show);
}
void NpcStatus::leaveMap() { FactroyManager::Despawn(object()); }
