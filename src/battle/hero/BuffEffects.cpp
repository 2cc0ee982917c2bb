#include "battle/companions/NpcStatus.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/charStatus.h"
#include "battle/monsters/monsterStatus.h"
#include "config/Skills.h"
#include "core/FactroyManager.h"
#include "state/GameClock.h"

// Which buffs are seen on whom, in the order in which they are made; the effect is the template that `pre` names in the buff's row.
constexpr int kOnMonster[] = {BUFF::MONSTER_LAOYING, BUFF::NPC_BINGWU, BUFF::NPC_ZHUOHUN, BUFF::BINGSHUANG, BUFF::XUANYUN2,
                              BUFF::JIYUN, BUFF::BINGDONG, BUFF::HUODU, BUFF::ZHUOSHAO, BUFF::XIE};
constexpr int kOnHero[] = {BUFF::YEHUOYINJI, BUFF::NPC_LEIGUANG, BUFF::NPC_JIANZHENG, BUFF::PILIZHINU, BUFF::BIAOJI,
                           BUFF::XUANYUN2, BUFF::TONGGUANG, BUFF::SHUIMUHUTI, BUFF::TianhePingzhang};
constexpr int kOnNpc[] = {BUFF::BIAOJI, BUFF::MONSTER_LAOYING, BUFF::NPC_BINGWU, BUFF::NPC_ZHUOHUN, BUFF::XUANYUN2, BUFF::BINGSHUANG,
                          BUFF::JIYUN, BUFF::BINGDONG, BUFF::HUODU, BUFF::ZHUOSHAO, BUFF::XIE};

void BuffManager::onChangeBuff(bool bmust) {
    if (!game.fightCtrl || !game.fightCtrl->topUI) return;
    const double now = gameClock.serverTime;
    // In s of the game; at double speed it looks less often.
    if (!bmust && (now - lastChangeBuffTick) / 1000 < (game.fightCtrl->isSpeedMode() ? 1.5 : 0.5)) return;
    lastChangeBuffTick = now;

    const bool dead = monsterSta ? monsterSta->HP <= 0 : charStatus ? charStatus->HP <= 0 : !npcStatus || npcStatus->HP <= 0;
    if (dead) return removeAllBuffPre();
    freshBuffPre(BUFF::TONGGUANG);  // the only one whose effect shows a number
    if (!std::exchange(effectsLate, false)) return;

    const auto inStep = [this](const auto& buffs, void (BuffManager::*add)(int)) {
        for (const int id : buffs) {
            const bool has = getBuffNum(id) >= 1;
            if (has && !hasBuffPre(id)) (this->*add)(id);
            else if (!has) removeBuffPre(id);
        }
    };
    if (monsterSta) inStep(kOnMonster, &BuffManager::addBuffPre);
    else if (charStatus) inStep(kOnHero, &BuffManager::addBuffPreChar);
    else inStep(kOnNpc, &BuffManager::addBuffPreNPC);
}

void BuffManager::show(int id, Object* under) {
    const std::string& pre = SD::skillbuff_dic.at(id).pre;
    Object* effect = under && !pre.empty() ? FactroyManager::CreactSkillBullet(pre, {}, 0, true) : nullptr;
    if (!effect) return;
    effect->moveTo(under, Object::Keep::Local);
    effect->setLocalPosition({});
    dicBuffPre.push_back({id, effect});
    freshBuffPre(id);
}
void BuffManager::addBuffPre(int id) { show(id, monsterSta ? monsterSta->HitFxPos.get() : nullptr); }
void BuffManager::addBuffPreNPC(int id) { show(id, npcStatus ? npcStatus->HitFxPos.get() : nullptr); }
// On the hero effects stand at his feet. Only the stars of the stunned, which enemies have too, are raised to his head.
void BuffManager::addBuffPreChar(int id) {
    show(id, charStatus ? &object() : nullptr);
    if (id == BUFF::XUANYUN2 && hasBuffPre(id)) dicBuffPre.back().shown->setLocalPosition({0, 1.2f});
}

bool BuffManager::hasBuffPre(int id) const {
    return std::any_of(dicBuffPre.begin(), dicBuffPre.end(), [&](const Effect& effect) { return effect.buff == id; });
}

void BuffManager::removeBuffPre(int id) {
    std::erase_if(dicBuffPre, [&](const Effect& effect) {
        if (effect.buff == id) FactroyManager::Despawn(effect.shown);
        return effect.buff == id;
    });
}

void BuffManager::freshBuffPre(int id) {
    for (const Effect& effect : dicBuffPre)
        if (BuffPre* counter = effect.buff == id && effect.shown ? effect.shown->get<BuffPre>() : nullptr) counter->fresh(getBuffNum(id));
}

void BuffManager::removeAllBuffPre() {
    for (const Effect& effect : dicBuffPre) FactroyManager::Despawn(effect.shown);
    dicBuffPre.clear();
    effectsLate = true;                // one who lives again shows his buffs anew
}
