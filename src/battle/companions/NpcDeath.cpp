#include "battle/companions/NpcSkillSystem.h"
#include "battle/companions/NpcStatus.h"
#include "battle/flow/ParabolaCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/charStatus.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monster_skills/MonsterFuHuoSkill.h"
#include "battle/monsters/Foe.h"
#include "config/C.h"
#include "config/StageType.h"
#include "core/FactroyManager.h"
#include "core/effects/Voices.h"

// From an NPC's last hit point to the pool, or to the end of its stage.

static FightCtrl& fight() { return *game.fightCtrl; }

// The boss of a boss stage comes back at once while it has lives left. A blow far beyond its hit points costs several.
bool NpcStatus::spendLife() {
    MonsterFuHuoSkill* lives = isBoss() && !game.isInfiModel && fight().curStage().type == StageType::BossMap && sksys ? sksys->getFuHuoSkill() : nullptr;
    if (!lives || lives->leftFuHuoTimes <= 0) return false;
    lives->onDie(toInt(std::abs(HP) / MAXHP + 1));
    HP = MAXHP;
    freshBar(false);
    Foe(*this).tellBossBar(0);
    fight().chinfo->showDamgeBox();    // should something keep him from being hit, that is over
    FactroyManager::Despawn(FactroyManager::CreactSkillBullet("npc_revival", &object(), object().position(), 0, false), 1.2f);
    return true;
}

// An NPC dies once, whatever else hits it.
void NpcStatus::die(const skillConfig* skillcfg, Blow blow) {
    if (isDead || spendLife()) return;
    isDead = true;
    if (isBoss() && !game.isInfiModel && !fight().isZLDG()) {
        fight().isWon = true;
        if (blow == Blow::Buff) fight().chinfo->closeDamgeBox();       // after a hit isWon alone protects the winner
    }
    stopTasks();
    cancelAll();
    guarded(object(), "OnDie", [&] { OnDie(skillcfg); });
    closeDamgeBox();
    maxSpeed = 0;
    isBinDong = false;
    dropBar();
    dropWhatHangs();
    setFigureSpeed(0);                 // until dieEnd: for a victim of a buff as long as it flies back
    fallBack(blow);
    if (blow == Blow::Hit) dieEnd();
}

// Throws the fallen NPC back; at double speed the victim of a buff goes at once. After a hit dieEnd has already taken all but
// bosses off the field, and this task with them: only a boss lands. On purpose its kill counts once more, and in the endless
// tower it is gone then, before it has dissolved.
Task NpcStatus::fallBack(Blow blow) {
    if (blow == Blow::Hit || !isSpeedMode()) {
        const Vec2 from = object().position(), way = playerUnit ? (from - playerUnit->position()).unit() : Vec2{};
        co_await ParabolaCtrl::Jump(object(), from, from + way * C::MonsterRepelDistance, false, 5, 3, 0.3f);
    }
    if (blow == Blow::Buff) co_return dieEnd();
    fight().addKill();
    ++game.curKillNumber;
    if (game.isInfiModel) FactroyManager::Despawn(object());
}

void NpcStatus::OnDie(const skillConfig* skillcfg) {
    Voices::play("monsterDie", 0.8f, 0.07f);
    dropTotal();
    if (sksys) sksys->removeAllSkills();
    if (!isPet()) Foe(*this).spoilsOfBlow(skillcfg);
}

// curKillNumber stays as it is: what happens at every so many kills may happen again, or before the first.
void NpcStatus::dieEnd() {
    buffManager->clearAll();
    fight().addKill();
    guarded(object(), "dieEnd", [] {
        Foe::spoilsOfKill();
        if (game.curKillNumber % 2000 == 0) Foe::strengthenElement();
    });
    setFigureSpeed(1);
    if (!isBoss() || fight().isZLDG()) {
        if (fight().isZLDG()) fight().onNPCDieInZLDG(*this);
        FactroyManager::Despawn(FactroyManager::CreactSkillBullet("tx_monster_die_1", object().position() + Vec2{0, 1}, 0, false), 1);
        return FactroyManager::Despawn(object());
    }
    ++game.curKillBossNumber;
    if (!game.isInfiModel) return showWinEnd();
    dissolve();
    FactroyManager::Despawn(object(), 3.5f);
    fight().chinfo->onKillSmallBossMonter();
}

void NpcStatus::dissolve() {
    if (!characteAnimation) return;
    characteAnimation->DieAnimation();
    characteAnimation->startXiaoRong2();
}

// So far only stages of type BossMap end with the death of an NPC.
void NpcStatus::showWinEnd() {
    const int type = fight().curStage().type;
    const bool road = type == StageType::Road || type == StageType::Guided;
    fight().saveRecoveing();           // the result comes seconds later: should the game close before, the win isn't lost
    dissolve();
    if (fight().topUI) fight().topUI->showFangHuZhaoSlider(false);
    fight().setCameraDistance(type == StageType::Tower ? 8 : 4, 0.03f);
    fight().showFall(object());
    fight().showwinArmature();
    // Seconds until the result. In the tower there is loot to gather.
    fight().addDelayAction(road ? 5 : type == StageType::Tower ? 15 : 2.5f, [road, points = MAXHP, boss = Ref(object())] {
        if (road) fight().showWin(true);
        else fight().showCopyMapWin(true, points);
        FactroyManager::Despawn(boss);
    });
}
