#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/CharacteMotor.h"
#include "battle/hero/FightState.h"
#include "battle/hero/HeroSteps.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/hud/FightTopUI.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/C.h"
#include "config/StageType.h"
#include "core/FactroyManager.h"
#include "core/Music.h"
#include "core/pure/Global.h"
#include "engine/object/Time.h"
#include "state/GameClock.h"
#include "state/Player.h"

// One step of the battle.

void FightCtrl::step() {
    runDelayed();
    if (!SD::stage_Dic.has(game.selectStageID)) return;  // said when the scene was opened
    if (!inited) {
        if (initHeroed && initMap && initAB) startFight();
        return;
    }
    if (game.isFightStop) return;      // also once the fight is over: no snapshot may bring back what was paid
    fixCamra();                        // the camera still glides after the hero has stopped
    constexpr float kSnapshots = 15, kSpawns = 0.2f;       // s between two
    if (flyTimes - lastRecoveingTick > kSnapshots) {
        lastRecoveingTick = flyTimes;
        saveRecoveing();
    }
    lastReduceBossHPPerSecondTick += Time::delta();
    flyTimes += Time::delta();
    if (flyTimes - lastFreshTick >= kSpawns) {
        FreshMonster();
        lastFreshTick = flyTimes;
        chMotor->CheckDropItemRay2DForCircle();        // he picks up what lies near
    }
    if (flyTimes - lastFindTargets >= (isSpeedMode() ? 1.0f : 0.5f)) {  // every half second of the player's time
        findScreenRangMonter(0);                       // renews listFindTargets, at any range
        lastFindTargets = flyTimes;
    }
    if (isZLDG()) checkRoom();
    if (flyTimes - lastHPRecover >= 1 && chinfo->HP > 0) {
        lastHPRecover = flyTimes;
        if (!isAtRest(*chinfo)) recoverHp();           // a quiet room heals nobody
    }
    gainSwordQi();
    checkTimeLimits();
}

// At most one action a step, so that many at once are spread over several steps.
void FightCtrl::runDelayed() {
    const auto due = std::find_if(lstDelayAction.begin(), lstDelayAction.end(), [](const DelayAction& one) { return one.due(); });
    if (due == lstDelayAction.end()) return;
    const std::function<void()> action = std::move(due->ac);
    lstDelayAction.erase(due);
    guarded(object(), "delayed action", action);
}

const List<Ref<Object>>& FightCtrl::findScreenRangMonter(float) {
    struct Found {
        float distance;
        int order;                                     // of making
        Object* thing;
        auto operator<=>(const Found&) const = default;
    };
    static std::vector<Found> found;                   // kept: a search allocates nothing
    found.clear();
    const Vec2 middle = player->position() + Vec2{0, 1};
    object().eachChild([&](Object& child) {
        if (child.tag == "Enemy") found.push_back({(child.position() - middle).length(), int(found.size()), &child});
    });
    std::sort(found.begin(), found.end());
    listFindTargets.clear();
    for (const Found& one : found) listFindTargets.push_back(one.thing);
    return listFindTargets;
}

// ---- Once a second -------------------------------------------------------------------------------------------------

// More healing by the hero's constellation, once he has stood still for a while.
static float constellationFactor(const charStatus& hero) {
    if (Time::now() - hero.lastMoveTick < gift(Gift::StillSeconds)) return 1;
    const int byBlades = hero.buffs(BUFF::DAO8995HERO) >= 300 ? gift(Gift::BladesRegenerate) : 0;
    return float(std::max({gift(Gift::Regeneration), byBlades, 1}));
}

// Hero 4 heals a hundredfold once nothing has hurt it for a while.
static void beginRest(charStatus& hero) {
    if (hero.isHero4HPRecove100ing || gameClock.serverTime - hero.lastDamageTick < C::hero4_100bei_cd * 1000) return;
    hero.isHero4HPRecove100ing = true;
    Object* effect = FactroyManager::CreactSkillBullet("skill_hero4", {}, 0, true);
    if (!effect) return;
    effect->moveTo(&hero.object());
    effect->setLocalPosition({});
    FactroyManager::Despawn(effect, 1);
}

void FightCtrl::recoverHp() {
    charStatus& hero = *chinfo;
    float more = hero.getHPRecove() * constellationFactor(hero);
    if (const int boost = hero.getAddAttr(732101); boost > 0) {  // natal sword: more percent for 10 s out of every 60
        if (getCanCoolDown(game, "ATTR_732101", 60)) {
            setCoolDown(game, "ATTR_732101");
            setCoolDown(game, "ATTR_732101_2");
        }
        if (!getCanCoolDown(game, "ATTR_732101_2", 10)) more += more * float(boost) / 100;
    }
    // The feather 鲲鹏翎, alone or with its pair.
    if (shenBinCtrl::hasEquipShenBin(327)) more *= shenBinCtrl::hasEquipShenBin(324) ? 4 : 2;
    const AttrTable& effects = hero.zhuangbeiBuff;
    if (effects.has(AttrType::E_PerSecond_RestorePercentHp))
        hero.RestorePercentHp(float(hero.getZhuangBeiAttr(AttrType::E_PerSecond_RestorePercentHp)));
    if (effects.has(AttrType::E_30LowHp_AddHpRecover_AddBuff_BuQv) && hero.HP / hero.MaxHP < 0.3f)
        more += float(hero.getZhuangBeiAttr(AttrType::E_30LowHp_AddHpRecover_AddBuff_BuQv));
    if (effects.has(AttrType::E_Taozhuang_WaterEffect)) more += 100;
    if (isHPRecove100ing()) beginRest(hero);
    if (hero.isHero4HPRecove100ing) more *= 100;
    if (effects.has(21)) more *= 1.5f;                 // the crown 太虚冠: one of its effects
    if (const int times = gift(Gift::WaterArtsRegenerate))
        if (const int water = ShenTongCtrl::getEquipXinFaNumber(XI::SHUI); water >= 1) more *= float(times * water);
    hero.HP = std::min(hero.HP + more, float(hero.getMaxHp()));
    hero.freshHPSlider();
}

// Mind arts give sword qi from time to time. Fragments of the natal sword add the rest.
void FightCtrl::gainSwordQi() {
    const auto gain = [this](int count) {
        if (count > 0) chinfo->buffManager->addBuff(BUFF::JIANQI, 0, 0, {}, {}, count);
    };
    const auto byChance = [&] {
        const int chance = chinfo->getAddAttr(74011);
        if (chance >= 1 && Global::byChance(chance)) gain(1);
    };
    const double now = gameClock.serverTime;
    if (now - fightState.lastXinFa41101Tick >= 1000 && ShenTongCtrl::hasEquipXinfa(41101)) {
        fightState.lastXinFa41101Tick = now;
        gain(1 + chinfo->getAddAttr(739952));
        byChance();                    // this art has two chances
        byChance();
        if (chinfo->getAddAttr(739933) >= 1) gain(2);
    } else if (now - fightState.lastXinFa41104Tick >= 5000 && ShenTongCtrl::hasEquipXinfa(41104)) {
        fightState.lastXinFa41104Tick = now;
        gain(1);
        byChance();
    }
}

void FightCtrl::checkTimeLimits() {
    constexpr float kLongestTrial = 1200, kBossMusic = 6;  // s; the music begins so long before the boss comes
    const stage& row = curStage();
    if (isWon) return;
    if (row.type == StageType::Trial && flyTimes >= kLongestTrial) return showShiJianWin(false, GetBossGoMaxHP());
    // The boss's music begins also in the endless tower, which is fought on stage 1.
    if (row.type == StageType::Road && flyTimes >= float(row.bosstime) / 1000 - kBossMusic) return oggBGM->startBefore5Seconds();
    if (!game.fightData || !onGuildQuest()) return;
    const float left = float(game.fightData->fightTime) - flyTimes;
    if (left <= 0) showCopyMapWin(false, GetBossGoMaxHP());
    else topUI->UpdateGameTime(left);
}
