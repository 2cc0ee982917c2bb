/*
 * Small actions on the hero that several sources call: hanging effects on him, striking a target
 * and changing stacks of buffs. Effects come from hangOn, which may return null, so whoever goes
 * on to use the object checks it first. Stack changes go through addStacks, which ignores counts
 * below 1.
 */
#include "battle/hero/HeroSteps.h"
#include "battle/companions/NpcStatus.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/CharacteMotor.h"
#include "battle/hero/FightState.h"
#include "battle/hero/MingZuo.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Skills.h"
#include "core/FactroyManager.h"

Object* hangOn(charStatus& hero, std::string_view effect) {
    Object* made = FactroyManager::CreactSkillBullet(effect, {}, 0, true);
    if (!made) return nullptr;
    // Position and scale are relative to the parent, so they are set only after the move below the
    // hero.
    made->moveTo(&hero.object(), Object::Keep::Local);
    made->setLocalPosition({});
    made->setLocalScale(1);
    return made;
}

void showOn(charStatus& hero, std::string_view effect, float seconds) { FactroyManager::Despawn(hangOn(hero, effect), seconds); }

bool gainsDoubleSwordQi() { return gift(Gift::DoubleSwordQiLater) && fightState.costJianQiTotalNumber >= 5000; }

void pullAllDrops(charStatus& hero) {
    showOn(hero, "tx_fight_getexp", 1);
    game.fightCtrl->chMotor->CheckDropItemFullScreen();
}

void showScripture(charStatus& hero) {
    // The old scripture goes before the field is overwritten, or nothing would point to it any
    // more. A count of 2 then shows "skill_hero18_2".
    FactroyManager::Despawn(hero.hero18CangJingObj);
    hero.hero18CangJingObj = fightState.hero18CanJing < 1 ? nullptr : hangOn(hero, "skill_hero18_" + std::to_string(fightState.hero18CanJing));
    if (hero.hero18CangJingObj) hero.hero18CangJingObj->setLocalPosition({0, 0.8f});
}

void showSwordMarks(charStatus& hero) {
    // Marks that already hang on him are used again, so repeated calls only refresh the number.
    Object* marks = hero.object().findBelow("vfx_buff_232");
    if (!marks) marks = hangOn(hero, "vfx_buff_232");
    if (BuffPre* shown = marks ? marks->get<BuffPre>() : nullptr) shown->fresh(fightState.buff232Times);
}

void endCover(charStatus& hero) {
    // The cover's hit points and field are emptied before the burst, so whatever the burst sets
    // off finds no cover.
    hero.Hero7FangHuZhaoHp = 0;
    FactroyManager::Despawn(hero.Hero7FangHuZhaoGameObject);
    hero.Hero7FangHuZhaoGameObject = nullptr;
    hero.Hero7FangHuZhaoBaoZha();
}

void strike(const Ref<Object>& target, int64_t damage) {
    if (!target) return;
    if (monsterStatus* monster = target->get<monsterStatus>()) {
        // The list takes the damage as a whole number; the other ways convert it to double, which
        // is exact up to 2 to the 53rd.
        if (game.damageList == 1) monster->AddDamage({.damageValue = damage});
        else monster->OnDamage(double(damage));
    } else if (NpcStatus* npc = target->get<NpcStatus>()) {
        npc->OnDamage(double(damage));
    }
}

void gainForGood(charStatus& hero, AttrType attribute, int value) {
    hero.addAttr(attribute, value);
    // The same amount must be noted here as was added, since this sum stands for the gain later.
    fightState.gainsOfRevivals[attribute] += value;
}

// Such a room switches his skills off. The player's own switch, beside the list of damage, counts as much.
bool isAtRest(const charStatus& hero) { return game.fightCtrl->isZLDG() && hero.sksys && hero.sksys->bBeenSkill; }

// ---- Buffs -------------------------------------------------------------------------------------------------------

void addStacks(BuffManager& unit, int buff, int count) {
    // Lets callers pass a computed count unchecked, such as doubling when there are no stacks.
    if (count > 0) unit.addBuff(buff, 0, 0, {}, {}, count);
}
void doubleStacks(charStatus& hero, int buff) { addStacks(*hero.buffManager, buff, hero.buffs(buff)); }
void halveStacks(charStatus& hero, int buff) {
    // Of 5 stacks 2 go and 3 stay; a single stack is kept.
    if (const int stacks = hero.buffs(buff); stacks >= 2) hero.buffManager->removeBuff(buff, stacks / 2);
}
