#include "battle/flow/FightCtrl.h"
#include "battle/hero/FightState.h"
#include "battle/hero/HeroSteps.h"
#include "battle/hero/HeroTick.h"
#include "battle/hero/ShieldData.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/skills/simpleAreButtleControll.h"
#include "config/Skills.h"
#include "core/AudioManager.h"
#include "core/FactroyManager.h"
#include "core/Targets.h"
#include "engine/object/Guard.h"
#include "engine/object/Time.h"
#include "state/Player.h"

// The hero's own upkeep, in every step of a battle.

namespace {

// ---- Weapon 371 drinks a hundredth of the hit points each second. For every hundred points it gives strength, until it has
// drunk as many as the hero began the battle with.
Step feedWeapon371(charStatus& hero) {
    if (!shenBinCtrl::hasEquipShenBin(371) || isAtRest(hero) || flySince(fightState.lastShenBing371Tick) < 1) return Step::GoOn;
    if (hero.HP <= 0) return Step::End;    // the upkeep of a fallen hero waits, but only with this weapon
    const int drunk = hero.initHP / 100;
    hero.HP -= float(drunk);
    hero.freshHPSlider();
    if (hero.HP <= 0) return hero.onDie(), Step::End;
    fightState.lastShenBing371Tick = float(gameClock.flyTimes);
    fightState.shenBing371ReduceHP += drunk;
    fightState.shenBing371TotalReduceHP += drunk;
    const int hundreds = fightState.shenBing371ReduceHP / 100;
    if (fightState.shenBing371TotalReduceHP > hero.initHP || hundreds < 1) return Step::GoOn;
    fightState.shenBing371ReduceHP %= 100;
    gainForGood(hero, AttrType::MaxHP, hundreds * 10);
    gainForGood(hero, AttrType::baseAttack, 5);  // however many hundreds
    hero.coreAttGraph.baseAttack += 5;     // formulas read the graph, which was built as the fight began
    return Step::GoOn;
}

Step stayOnMap(charStatus& hero) {
    if (!reaches(hero.lastCheckHeroPosition, 5)) return Step::GoOn;
    hero.object().setPosition(Helper::MoveInObj(hero.object().position()));
    gainSwordQiForBolts(hero);             // has nothing to do with the place, but is due every 5 s, too
    return Step::GoOn;
}

Step giveSwordQi(charStatus& hero) {  // some pets
    if (isMiNaiPet(game) && passes(hero.lastMiNaiAddJianQiTick, 120)) doubleStacks(hero, BUFF::JIANQI);
    return Step::GoOn;
}

Step eachSecond(charStatus& hero) {
    const auto now = float(Time::now());
    if (now - hero.lastPerSecondTick < 1) return Step::GoOn;
    hero.lastPerSecondTick = now;
    if (hero.buffs(BUFF::HONGLIAN) >= 15) hero.buffManager->removeBuff(BUFF::HONGLIAN, 15);  // on purpose for nothing
    actEachSecond(hero);
    return Step::GoOn;
}

// ---- Trails that equipment leaves behind the hero
struct Trail {
    int effect;
    float charStatus::*since;
    const char* bullet;
    int skill;  // its hits count as those of this skill; 0: of none, and all but the fire then do no damage
};
constexpr Trail kTrails[] = {
    {AttrType::E_Move_AddHuoYan, &charStatus::lastMoveHuoYan, "fenghuangxue_move", 0},
    {AttrType::E_Move_AddShuiHen, &charStatus::lastMoveShuiHeng, "shuiheng_move", 0},
    {AttrType::E_Move_AddMuHen, &charStatus::lastMoveMuHeng, "muheng_move", 0},
    {AttrType::E_Move_AddLeiHen, &charStatus::lastMoveLeiHeng, "leiheng_move", 7001},
};

void setTrail(const charStatus& hero, const Trail& trail, simpleAreButtleControll& area) {
    const int strength = toInt(float(hero.getHate()) * (1 + float(hero.getAttackAtton()) / 100));
    area.skillCfg = trail.skill ? &SD::skillInfo_Dic.at(trail.skill) : nullptr;
    area.critical = hero.getCritical();
    area.hate = trail.skill ? strength : 0;
    area.reduceMoveSpeed = 0;
    if (trail.effect != AttrType::E_Move_AddHuoYan) {
        area.buff = BUFF::BINGSHUANG;      // all trails but the fire freeze
        return;
    }
    const bool hotter = hero.zhuangbeiBuff.has(AttrType::E_Move_HuoYan_addHate_addJianSu);
    area.hate = strength / 2 * (hotter ? 2 : 1);
    area.reduceMoveSpeed = hotter ? 20 : 0;
    if (hero.HP >= float(hero.getMaxHp())) area.critical += toInt(hero.getGongFaBuffAdd(AttrType::criticalOnFullofBlood));
}

Step leaveTrails(charStatus& hero) {
    for (const Trail& trail : kTrails) {
        if (!hero.zhuangbeiBuff.has(trail.effect) || !passes(hero.*trail.since, 0.5f)) continue;
        Object* mark = FactroyManager::CreactSkillBullet(trail.bullet, hero.object().position(), 0, true);
        if (!mark) continue;
        mark->setLocalScale(1);
        FactroyManager::Despawn(mark, 2);
        if (simpleAreButtleControll* area = mark->get<simpleAreButtleControll>()) {
            setTrail(hero, trail, *area);
            area->radiusLen = area->baseRadiusLen * 1.005f;  // a hair wider than the template says
        }
    }
    return Step::GoOn;
}

// ---- Other equipment
Step gatherSwordMarks(charStatus& hero) {
    if (!hero.zhuangbeiBuff.has(AttrType::E_Tick_AddSwordResistDamage) || !reaches(hero.lastResistDamageSword, 15)) return Step::GoOn;
    fightState.buff232Times = std::min(fightState.buff232Times + 1, 3);
    showSwordMarks(hero);
    return Step::GoOn;
}

Step renewFireShield(charStatus& hero) {
    if (!hero.zhuangbeiBuff.has(AttrType::E_Tick_AddShield) || !reaches(hero.lastFireShield, 5)) return Step::GoOn;
    // The shield is a share of MaxHP: what raised the maximum in this battle doesn't count.
    hero.SetShield(ShieldData(std::trunc(hero.MaxHP * 0.3f), 5, AttrType::E_Tick_AddShield));
    return Step::GoOn;
}

Step pullDrops(charStatus& hero) {
    const auto now = float(game.fightCtrl->flyTimes), last = float(fightState.buff81Times);
    if (!hero.zhuangbeiBuff.has(AttrType::E_Taozhuang_GetAllExp) || now - last < 30) return Step::GoOn;
    pullAllDrops(hero);
    fightState.buff81Times = toInt(roundEven(now));
    AudioManager::StopNormalAudioSource(2);  // 2: the channel of that sound
    AudioManager::playUISound("heroUpagrad", false, 2);
    return Step::GoOn;
}

Step dropSpentShields(charStatus& hero) { return hero.CheckShieldActive(), Step::GoOn; }

// The hero's jobs of each tick run in the order of kJobs. A job that throws ends only itself.
struct Job {
    const char* name;
    Step (*run)(charStatus& hero);
};
constexpr Job kJobs[] = {
    {"weapon 371", feedWeapon371},
    {"other forms", actInOtherForm},
    {"low hit points", watchHitPoints},
    {"place on the map", stayOnMap},
    {"time in battle", giveForTime},
    {"constellation", actByConstellation},
    {"pet", giveSwordQi},
    {"constellation, second part", actByConstellation2},
    {"each second", eachSecond},
    {"trails", leaveTrails},
    {"sword marks", gatherSwordMarks},
    {"fire shield", renewFireShield},
    {"drops", pullDrops},
    {"shields", dropSpentShields},
};

}  // namespace

void charStatus::step() {
    if (!game.fightCtrl || !game.skillAB || !game.bulletAB || waitsForRelive()) return;
    for (const Job& job : kJobs) {
        Step then = Step::GoOn;
        guarded(object(), job.name, [&] { then = job.run(*this); });
        if (then == Step::End) return;
    }
}
