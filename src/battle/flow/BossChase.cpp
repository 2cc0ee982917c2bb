/*
 * Notes the hero's places in an indexed trail and runs a chase along it. A step of
 * recodePlayerTrace first notes a place if one is due, then shrinks the zone, sends a boss if one
 * is due, and last counts the fallen, which may start win(). npcTrace looks up that trail on the
 * current map's object and moves its own object along it.
 */
#include "battle/flow/BossChase.h"
#include "battle/companions/NpcSkillSystem.h"
#include "battle/companions/NpcStatus.h"
#include "battle/flow/FightCtrl.h"
#include "battle/flow/TileScene.h"
#include "battle/hero/BUFF.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/CharacterInput.h"
#include "battle/monster_skills/MonsterSkill.h"
#include "engine/object/Time.h"

static const Registered<recodePlayerTrace> chaseEntry("recodePlayerTrace");
static const Registered<npcTrace> chaserEntry("npcTrace");

void recodePlayerTrace::shown() {
    dicTraces.clear();
    listBoss.clear();
    maxIndex = 1;
    lastRecodeTick = lastCreateBossTick = 0;
    bossNum = killNum = 0;
    isWin = false;
}

void recodePlayerTrace::step() {
    constexpr float kBetweenPoints = 0.5f, kBetweenBosses = 5, kShrinks = 300;  // s; the last one: until the zone is at its smallest
    if (!game.fightCtrl || !game.fightCtrl->inited || game.isFightStop) return;
    if ((lastRecodeTick += Time::delta()) >= kBetweenPoints) {
        lastRecodeTick = 0;
        dicTraces.set(maxIndex++, game.fightCtrl->player->position());
    }
    // Scale 3 at the start, 2 after 150 s, and 1 from 300 s on.
    if (guard) guard->object().setLocalScale(3 - 2 * std::clamp(game.fightCtrl->flyTimes / kShrinks, 0.f, 1.f));
    if ((lastCreateBossTick += Time::delta()) >= kBetweenBosses && bossNum < kBosses) sendBoss();
    attendBosses();
}

void recodePlayerTrace::sendBoss() {
    constexpr int kChaser = 88804;     // an NPC enemy
    FightCtrl& fight = *game.fightCtrl;
    // Set back before the attempt: if nothing is made, bossNum stays and the same boss is due
    // again 5 s later.
    lastCreateBossTick = 0;
    Object* made = fight.freshNPCMonsterOnPostion({}, kChaser, fight.curtilescent->spawnPoint->position(), fight.player.get());
    if (!made) return;
    NpcStatus& boss = made->need<NpcStatus>();
    boss.HP = boss.MAXHP = boss.MAXHP * bossHpAdd[bossNum++] / 100;
    listBoss.add(boss);
}

// Every second kill teaches the bosses that stand one more skill.
void recodePlayerTrace::attendBosses() {
    constexpr int kSkills[] = {55, 56, 57, 58};
    std::erase_if(listBoss, [&](const Ref<NpcStatus>& boss) {
        if (!boss.sameUse() || boss->HP <= 0) {
            // A boss whose object is no longer in the same use counts as killed too. The count
            // equals ten just once, so win() starts once.
            if (++killNum == kBosses) win();
            return true;
        }
        NpcSkillSystem& skills = boss->object().need<NpcSkillSystem>();
        // After 5 kills 5 / 2 gives 2, so skills 55 and 56; from 8 kills on all four. As this runs
        // each step, bosses sent later learn them as well.
        for (int i = 0; i < std::min(killNum / 2, 4); ++i)
            if (!skills.hasSkill(kSkills[i])) skills.addSkill(kSkills[i]);
        return false;
    });
}

Task recodePlayerTrace::win() {
    const Ref<FightCtrl> fight = game.fightCtrl;
    const Ref<CharacterInput> stick = fight->player->need<CharacterInput>();
    fight->isWon = true;               // the hero can't dodge any more, so he can't fall either
    fight->saveRecoveing();
    stick->JoystickMoveEnd();          // else he would slide on
    stick->isAllowControl = false;
    co_await seconds(3);
    MonsterSkill::show("tx_feisheng_light_1", fight->player->position(), 5);
    co_await seconds(5);
    stick->isAllowControl = true;
    isWin = true;
    fight->showCopyMapWin(true, 1);    // any hit points will do: the result of a soaring trial tells of no damage
}

// ---- The chasers ---------------------------------------------------------------------------------------------------

float npcTrace::getCurSpeed2(const NpcStatus& npc) {
    // With an effectVal of 3, two stacks take off 6 percent; four would take 12 and are held at
    // 10.
    const int slower = std::min(SD::skillbuff_dic.at(BUFF::BINGSHUANG).effectVal * npc.buffStacks(BUFF::BINGSHUANG), 10);
    return std::max(npc.maxSpeed * (1 - float(slower) / 100), 0.f);
}

void npcTrace::step() {
    constexpr float kThere = 0.05f, kSpeedWithoutUnit = 8;     // units, units a second
    const NpcStatus* npc = object().get<NpcStatus>();
    const Ref<TileScene> map = game.fightCtrl ? game.fightCtrl->curtilescent : nullptr;
    const recodePlayerTrace* trail = map ? map->object().get<recodePlayerTrace>() : nullptr;
    // On an empty trail getTracePos() would answer 0, an index without a place.
    if ((npc && npc->HP <= 0) || !trail || trail->dicTraces.empty()) return;
    const Vec2 at = object().position();
    if (traceIndex == 0 || (tracePos - at).length() <= kThere) {
        // Index 0 is never noted, so it yields the newest place. At the trail's end the next index
        // is missing too, and the chaser waits there until another place is noted.
        traceIndex = trail->getTracePos(traceIndex == 0 ? 0 : traceIndex + 1);         // a new chaser begins with the newest place
        tracePos = trail->getTracePos2(traceIndex);
    }
    const Vec2 way = tracePos - at;
    // Capped by the way that is left, so it can't overshoot: 8 units a second for 0.02 s make
    // 0.16, but with 0.1 left it moves 0.1.
    object().setPosition(at + way.unit() * std::min((npc ? getCurSpeed2(*npc) : kSpeedWithoutUnit) * Time::delta(), way.length()));
    CharacterArmatureAnimtion* figure = object().get<CharacterArmatureAnimtion>();
    if (!figure) return;
    figure->RunAnimation();
    if (way.x > 0) figure->LoaclAtRight();
    else figure->LoaclAtLeft();
}
