/*
 * Runs one use of the equipped weapon from the HUD: showing the button sets up energy and waiting
 * time, a press deploys the skills and empties both, and the end takes the skills back. The end
 * comes from a delayed action or from the second button, and the hero's flag
 * deplayerShenBinSkilling lets only the first of them count. The strike of hero 20 stands apart
 * and shares only the fight and the hero with the rest.
 */
#include "battle/companions/NpcStatus.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/FightState.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monsters/monsterStatus.h"
#include "config/Skills.h"
#include "core/FactroyManager.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

// The divine weapon's button, and the one strike of hero 20.

static FightCtrl& fight() { return *game.fightCtrl; }

// Weapon 123 has a second button that ends it early, and takes the hero back to its middle.
static bool endsByHand() { return shenBinCtrl::getEquipedMianSkillInfo().id == 123; }

void FightTopUI::showShenBinSkill() {
    MaxShenBinPOWER = shenBinCtrl::getMaxPower();
    MaxShenBinCD = curShenBinCD = shenBinCtrl::getMaxCD();  // the first time there is nothing to wait for
    Log::debug("显示神兵按钮");
    btnShenBing->object().activate(true);
    keepsChoice(*togAutoShenBin, "autoShenBin");
    shengbinPowerProgressImage->fill = 0;
    shengbinPowerProgressImageCD->fill = 1;
    // This must follow the clearing of the bar above, which would otherwise wipe out the starting
    // energy.
    if (const shenbinAttr* weapon = shenBinCtrl::getEquipShenBinAtt(301)) {  // energy to begin with
        curShenBinPower = weapon->effect1;
        shengbinPowerProgressImage->fill = curShenBinPower / MaxShenBinPOWER;
    }
    if (const shenbing_skillInfo* first = shenBinCtrl::getFirstEquipShenBin()) shenbinIcon->setPicture(first->icon_info);
}

// The weapon itself, which floats beside the hero.
static void playAvatar(const char* animation) {
    if (Component* avatar = componentBelow(fight().chinfo->object(), "shenbinArmatureAnimtion")) avatar->object().send(animation);
}

// Begins a use of the weapon. The skills of an earlier use are taken back before shenbinSkill is
// overwritten, since that member is the only handle kept here for undoing them.
void FightTopUI::pressShenBin() {
    playAvatar("attackAnim");
    shengbinPowerProgressImage->fill = shengbinPowerProgressImageCD->fill = 0;
    shenBinCtrl::unDeploySkills(shenbinSkill, false);      // a quick weapon may still be at work
    shenbinSkill = shenBinCtrl::DeploySkills();
    // The start time also serves as the mark of this use: the delayed end below compares it with
    // its own copy.
    shenBinDeploySkillTick = flytimes;
    curShenBinCD = curShenBinPower = 0;
    shenbinOK->object().activate(false);
    shenbinIcon->object().getOrAdd<Group>().alpha = 0.5f;
    btnShenBing->pressable = false;
    if (endsByHand()) btnShenBing123->object().activate(true);
    fight().chinfo->deplayerShenBinSkilling = true;
    // This comes after the energy was set to 0, or the refund would be lost. With a maximum of 200
    // and an effect of 30, the next charge starts at 200 * 30 / 100 = 60.
    if (const shenbinAttr* weapon = shenBinCtrl::getEquipShenBinAtt(307)) {  // gives some of the energy back
        curShenBinPower = MaxShenBinPOWER * weapon->effect1 / 100;
        shengbinPowerProgressImage->fill = curShenBinPower / MaxShenBinPOWER;
    }
    const float duration = shenBinCtrl::getMianContinueMiao();
    fight().SkillShakeScreen(duration);
    Log::debug("神兵开始，持续时间:" + text::plain(duration));
    // Ends only the use that planned it. If a use starts at 40 s for 10 s and another at 45 s, the
    // mark is 45 when the first action runs at 50 s, so it leaves the newer use alone.
    fight().addDelayAction(duration, [self = Ref<FightTopUI>(this), cast = flytimes] {
        if (self && self->shenBinDeploySkillTick == cast) self->endShenBin(false);
    });
}

// The flag is read and cleared in one step, so a second call does nothing. After an end by hand
// the delayed action still arrives with a matching mark, and this stops it.
void FightTopUI::endShenBin(bool byHand) {
    if (!std::exchange(fight().chinfo->deplayerShenBinSkilling, false)) return;
    if (endsByHand()) btnShenBing123->object().activate(false);
    shenBinCtrl::unDeploySkills(shenbinSkill, byHand);
    playAvatar("endAnim");
}

void FightTopUI::fullKill() {
    constexpr int kBlasts = 10;            // all in one place
    constexpr float kReach = 30;
    btnHero20FullKill->object().activate(false);
    const charStatus& hero = *fight().chinfo;
    // The blasts are what the player sees, each removed after 3 s; the damage below is dealt
    // separately and doesn't depend on them.
    for (int i = 0; i < kBlasts; ++i)
        if (Object* blast = FactroyManager::CreactSkillBullet("skill_hero20", hero.object().position() + Vec2{0, 1}, 0, true)) {
            blast->setLocalScale(2.5f);
            FactroyManager::Despawn(blast, 3);
        }
    double damage = game.reduceBossHP > 0 ? game.reduceBossHP : 100000;  // as much as bosses have taken so far
    // Each ember counts as a full strike: 5000 with three embers becomes 15000. Without embers the
    // damage stays as it is, instead of falling to 0.
    if (const int embers = hero.buffManager->getBuffNum(BUFF::YEJI); embers > 0) damage *= embers;
    // A target can be a monster or an NPC, and each takes the damage through its own component; an
    // object with neither is passed over.
    for (const Ref<Object>& target : Helper::findTargetCircle(hero.object(), kReach)) {
        if (!target) continue;
        if (monsterStatus* monster = target->get<monsterStatus>()) monster->OnDamage(damage);
        else if (NpcStatus* npc = target->get<NpcStatus>()) npc->OnDamage(damage);
    }
    fightState.hasUserHero20sKill = true;
}
