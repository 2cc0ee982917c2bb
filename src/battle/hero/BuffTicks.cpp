#include "battle/companions/NpcStatus.h"
#include "battle/companions/npcSkill7005001.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/FightState.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ModeBonuses.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/simpleButtleControll.h"
#include "config/Skills.h"
#include "core/FactroyManager.h"
#include "core/Targets.h"
#include "core/pure/Global.h"
#include "state/GameClock.h"
#include "state/Player.h"

static double periodOf(int buff) { return buff == BUFF::SHENDULIUXUE ? 1000 : 2000; }  // ms between two ticks of damage

bool BuffManager::isBoss() const { return monsterSta ? monsterSta->isBoss() : npcStatus && npcStatus->isBoss(); }

// Works whenever the game's clock has moved on, so never while the game stands still; and only when something is due:
// a crowd has thousands of stacks.
void BuffManager::frame() {
    const double now = gameClock.serverTime;               // ms
    if (now - lastFixedUpdate < 1) return;
    lastFixedUpdate = now;
    if (effectsLate) onChangeBuff(false);
    if (!isDue && now < nextDue) return;

    isDue = false;
    nextDue = std::numeric_limits<double>::max();
    bool alive = true;
    dicAllBuff.each([&](Stacks& stacks) {
        if (alive && stacks.count() && stacks.id != BUFF::JIANQI) alive = passTime(stacks);
    });
    if (alive) turnTicksIntoYiShang();
    else isDue = true;
}

// The stacks of one buff hurt, and end when their time is up. False when the unit has no hit points left: then
// everything else waits.
bool BuffManager::passTime(Stacks& stacks) {
    const int id = stacks.id;
    const bool hurts = hasEffectHate(id);
    const double period = periodOf(id), now = gameClock.serverTime;
    bool alive = true;
    const int ended = stacks.dropIf([&](buff& stack, int count) {
        if (!alive) return false;
        const float lasts = (stack.attonContinueSeconds + ShenTongCtrl::getBuffContinueSecond(id, stack, this)) * 1000;
        const bool over = now - stack.addTick >= double(lasts);
        if (!over) nextDue = std::min(nextDue, stack.addTick + double(lasts));
        if (!hurts) return over;
        const bool hits = now - stack.lastHitHate >= period;
        if (hits) stack.lastHitHate += period;             // not `now`: late frames would cost the last tick, due as the stack ends
        nextDue = std::min(nextDue, stack.lastHitHate + period);
        if (hits) alive = tick(id, count);                 // the last thing: it may add stacks here
        return over && alive;
    });
    if (ended) {
        counted(stacks);
        if (id == BUFF::LIUXUE) fightState.LIUXUE_BUFF_TOTALNUM -= ended;
        if (id == BUFF::XUNLEI || id == BUFF::DINGHUN)
            for (int i = 0; i < ended; ++i) onBuffEnd(id);
    }
    return alive;
}

namespace {

bool petDoubles() { return isBaiJi(game) || isMoXiePet(game) || isXingQingPet(game) || isBeiNiPet(game) || isZhaoZhao(game); }

// The companion's sword formation makes some ticks count again.
int ticksByFormation(int count) {
    const FightCtrl& fight = *game.fightCtrl;
    if (!fight.curFightNpc || !fight.curFightNpc->thisNpc || fight.chinfo->buffs(BUFF::NPC_JIANZHENG) < 1) return 0;
    int more = 0;
    for (const int art : {7005001, 7105001})
        if (const int chance = toInt(getShenTongEffect(*fight.curFightNpc->thisNpc, art, 0)); chance > 0)
            for (int i = 0; i < count; ++i) more += Global::byChance(chance);
    for (int i = 0; i < more; ++i) npcSkill7005001::adderWaiHateTimes();
    return more;
}

int ticksByGuild(int count) {
    if (!GuildBonus::current) return 0;
    const float chance = GuildBonus::current->GetDotComboChance();
    int more = 0;
    for (int i = 0; chance > 0 && i < count; ++i) more += Global::RDFloat(0, 1) < chance;
    return more;
}

}  // namespace

// So many stacks hurt once; on the hero they do nothing. Formation and guild add ticks on monsters only. False when the unit is dead.
bool BuffManager::tick(int id, int count) {
    const bool petTriples = isRanZhiPet(game);
    const int each = petTriples ? 3 : petDoubles() ? 2 : 1;
    if (monsterSta) {
        if (petTriples) addYiShangNum(id, count);          // with the one below they count twice
        monsterSta->addBuffHate(id, count * each + ticksByFormation(count) + ticksByGuild(count));
        if (monsterSta->HP <= 0) return false;
    } else if (npcStatus) {
        for (int i = 0; i < count * each; ++i) {
            npcStatus->OnDamageBuff(id, 1);
            if (npcStatus->HP <= 0) return false;
        }
    }
    addYiShangNum(id, count);
    return true;
}

void BuffManager::addYiShangNum(int buffid, int ticks) {
    if (!isBoss()) return;
    addYiShangNumDic[buffid] += ticks;
    isDue = true;
}

// Mind arts turn every so many ticks on a boss into one YISHANG; one buff's ticks at a time. Two of them always need 80: their values
// tell what a YISHANG does.
void BuffManager::turnTicksIntoYiShang() {
    using ShenTongCtrl::hasEquipXinfa;
    if (addYiShangNumDic.empty() || !isBoss()) return;
    const bool eighty = hasEquipXinfa(41510) || hasEquipXinfa(41110);
    const int art = hasEquipXinfa(41303) ? 41303 : hasEquipXinfa(41306) ? 41306 : 0;
    if (!eighty && !art) return;
    int needed = eighty ? 80 : toInt(ShenTongCtrl::getEquipXinFaAtton(art));
    if (gift(Gift::EasilyHurt)) needed = toInt(float(needed) * 0.8f);
    if (needed < 1) return;
    for (auto [id, ticks] : addYiShangNumDic) {
        const int stacks = ticks / needed;
        if (stacks < 1) continue;
        ticks -= stacks * needed;
        isDue = true;                                      // the ticks of another buff may wait, too
        return addBuff(BUFF::YISHANG, 0, 0, {}, {}, stacks);
    }
}

void BuffManager::onBuffEnd(int buffid) {
    if (buffid == BUFF::DINGHUN) return burstInFire(object().position());
    const ::charStatus& hero = *game.fightCtrl->chinfo;
    if (buffid != BUFF::XUNLEI || !hero.zhuangbeiBuff.has(AttrType::E_OnRemoveBuffXunlei_AddBuff_Mabi)) return;
    for (const Ref<Object>& target : Helper::findTargetCircle(hero.object(), 4))
        if (BuffManager* buffs = target ? target->get<BuffManager>() : nullptr) buffs->addBuff(BUFF::MABI, 0, 0, {}, {});
}

void burstInFire(Vec2 at) {
    const charStatus& hero = *game.fightCtrl->chinfo;
    Object* burst = FactroyManager::CreactSkillBullet("buff_baozha", at, 0, true);
    if (!burst) return;
    if (simpleButtleControll* hits = burst->get<simpleButtleControll>()) {
        hits->skillCfg = &SD::skillInfo_Dic.at(40905);
        if (gift(Gift::FireSpreads)) hits->buff = BUFF::ZHUOSHAO;
        if (gift(Gift::FireFormation) && hero.skill6001) hero.skill6001->addBullet();
    }
    burst->setLocalScale(float(hero.getBallisticRange() + toInt(ShenTongCtrl::getEquipXinFaAtton(41309))) / 100 + 1);
    FactroyManager::Despawn(burst, 0.5f);
}
