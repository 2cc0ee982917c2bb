#include "battle/flow/FightCtrl.h"
#include "battle/flow/Places.h"
#include "battle/flow/TileScene.h"
#include "battle/flow/Waves.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/HeroSteps.h"
#include "battle/hero/ZhuangBeiBuffInfo.h"
#include "battle/hud/FightTopUI.h"
#include "battle/hud/selectEntreisUI.h"
#include "battle/monsters/monsterStatus.h"
#include "config/Perks.h"
#include "config/StageType.h"
#include "engine/base/Text.h"
#include "state/Snapshot.h"

// Goes on with a fight that was broken off. The load has checked its snapshot (state/Snapshot.cpp).

// Lasting perks work again. What gave money or healed did so already. Those that the hero has from the start count.
static void takePerksAgain(charStatus& hero, const recoveFightStage& saved) {
    constexpr int kAtOnce = 3;
    for (const auto& [id, count] : saved.selectEntriesDic) {
        if (SD::entries_Dic.at(id).type == kAtOnce) hero.selectEntriesDic.set(id, count);
        else
            for (int i = hero.GetEntrieGetCount(id); i < count; ++i) hero.addEntrie(id);
    }
}

// A boss that is back has its bar again, and the map knows it.
static void announceAgain(FightCtrl& fight, monsterStatus& boss) {
    const stage& here = fight.curStage();
    fight.curtilescent->object().send("SetBoss", Ref<monsterStatus>(boss));
    if (game.isInfiModel || boss.monsterConfig->id != here.bossid || boss.monsterConfig->disableBossHP == 1) return;
    fight.topUI->showBossSlider();
    fight.freshBossHPSlider(float(boss.HP / boss.MAXHP), boss.HP, boss.MAXHP, boss.buffManager.get(), false);
}

static void bringBackMonsters(FightCtrl& fight, const recoveFightStage& saved, Vec2 moved) {
    constexpr int kBoss = 3;
    for (recoveMonster monster : saved.listaAllMonster) {
        if (monster.HP <= 0) continue;
        const monsterInfo& row = SD::monster_Dic.at(monster.monsterId);
        if (!text::split(row.monsterPre, ',').contains(monster.strMonsterPreName)) monster.strMonsterPreName = row.curMonsterPre;
        monster.x += moved.x;
        monster.y += moved.y;
        Object* made = fight.freshMonsterOnPostion(monster);
        if (!made || row.monsterType != kBoss) continue;
        announceAgain(fight, made->need<monsterStatus>());
        fight.bBossWaveHaveFresh = true;
    }
}

// Each goes on where it was: what it has brought already is not brought again.
static void bringBackWaves(FightCtrl& fight, const recoveFightStage& saved) {
    for (const RecoveWaving& one : saved.listWaveing) {
        const Shared<Waveing> running = Waveing(one.waveid, one.lastFreshTick, one.HPAtton, one.speedAtton, one.hateAtton);
        running->freshCount = one.freshCount;
        fight.listWaveing.add(running);
        if (one.waveid == fight.curStage().bosswave) fight.bBossWaveHaveFresh = true;
    }
    std::erase_if(fight.listallWave, [&](const Shared<wave>& one) { return float(one->freshSecond) <= fight.flyTimes; });
}

static void bringBackEffects(charStatus& hero, const recoveFightStage& saved) {
    fightState.buff53OverLay = saved.buff53OverLay;
    fightState.buff65OverLay = saved.buff65OverLay;
    fightState.buff50overLay = saved.buff50overLay;
    fightState.dicBuffHateRecode = saved.dicBuffHateRecode;
    fightState.dicSkillHateRecode = saved.dicSkillHateRecode;
    fightState.dicWeaponHateRecode = saved.dicWeaponHateRecode;
    fightState.hasUserHero20sKill = saved.hasUserHero20sKill;
    hero.addAttr(AttrType::cooldown, saved.buff65OverLay * 2);
    hero.addAttr(AttrType::attack, saved.buff53OverLay * 3);
    addTimedStacks(*hero.buffManager, BUFF::JIANQI, saved.buffJIANQILay);
    addTimedStacks(*hero.buffManager, BUFF::LVXING, saved.buffLVXINGZHELay);
    for (const auto& [buff, stacks] : saved.marks) addTimedStacks(*hero.buffManager, buff, stacks - hero.buffs(buff));
    for (const auto& [attribute, gain] : saved.once.gainsOfRevivals) hero.addAttr(AttrType::Name(attribute), gain);
    for (const auto& [base, taken] : saved.PoSkillfabaoEntriesDic)
        for (const fabaoEnteriesSelect& one : taken)
            for (int i = 0; i < one.cnt; ++i) hero.addPoSkillFabaoEntries(one.id);
}

// A hero that was saved fallen has lost: the result is told.
static void endLost(FightCtrl& fight) {
    constexpr float kLyingDown = 1.2f;
    charStatus& hero = *fight.chinfo;
    hero.isDefeated = true;
    hero.closeDamgeBox();
    if (hero.characteAnimation) hero.characteAnimation->DieAnimation();
    fight.after(kLyingDown, [&fight] {
        if (fight.chinfo->characteAnimation) fight.chinfo->characteAnimation->PlayeAnimtion3("stand", -1);
        if (game.isInfiModel) fight.showInfiWin(false);
        else if (fight.curStage().type == StageType::Road) fight.showWin(false);
        else fight.showCopyMapWin(false, fight.GetBossGoMaxHP());
    });
}

// The last boss had fallen: what is left is the result.
static void endWon(FightCtrl& fight) {
    constexpr float kMoment = 1;
    fight.isWon = fight.bBossWaveHaveFresh = true;
    fight.after(kMoment, [&fight] { fight.showWin(true); });
}

void takeUpCounts() {
    const recoveFightStage& saved = game.recoveing;
    game.curKillNumber = saved.curKillNumber;
    game.curJingNumber = saved.curJingNumber;
    game.curKillBossNumber = saved.curKillBossNumber;
    game.getMoneyCount = saved.getMoneyCount;
    game.getLinShiCount = saved.getLinShiCount;
    game.ADReliveTime = saved.AdReliveTime;
    game.curFightExp = saved.curFightExp;
    game.curFightLv = saved.curFightLv;
    game.InfiJifen = saved.InfiJifen;
}

bool FightCtrl::goesOn() const { return game.recoveing.lv > 0 && game.recoveing.stageid == curStage().id; }

void FightCtrl::takeUpLimits() {
    if (!goesOn()) return;
    static_cast<OncePerFight&>(fightState) = game.recoveing.once;
    fightState.moveClock(gameClock.flyTimes);
}

bool FightCtrl::restoreFight() {
    const recoveFightStage saved = game.recoveing;
    if (saved.stageid < 1 || saved.stageid != curStage().id) return false;
    freeResetSelectEntriesTimes = saved.freeRedraws;   // some may have gone into the gift before the first monster
    offered = saved.offered;
    if (!goesOn()) return false;
    selectUI->resettimes = saved.redrawsOfChoice;
    charStatus& hero = *chinfo;
    hero.lv = saved.lv;
    hero.exp = saved.exp;
    flyTimes = topUI->flytimes = saved.flyTimes;
    topUI->loadUIAssert();                             // a choice may hold the battle before its clock is seen
    takeUpCounts();
    topUI->curShenBinPower = saved.curShenBinPower;

    // The fight goes on where the hero starts, with all that was about it.
    const Vec2 start = heroStart(curStage());
    player->setPosition(start);
    for (const Ref<Object>& companion : listAllFollowNpc)
        if (companion) companion->setPosition(start + Vec2{1.5f, 0});
    takePerksAgain(hero, saved);
    bringBackWaves(*this, saved);
    bringBackMonsters(*this, saved, start - Vec2{saved.posX, saved.posY});
    game.curBronMonsterNumber = game.curKillNumber + saved.listaAllMonster.count();
    bringBackEffects(hero, saved);
    hero.HP = saved.HP;
    hero.freshHPSlider();
    if (hasLostItsBoss()) endWon(*this);
    else if (hero.HP <= 0) endLost(*this);
    if (isWon) topUI->freshUI();
    else freshUI();                                    // the choice that was open is open again
    if (!isWon && !hero.isDefeated && !offered.chest.empty()) showBaoXiang();
    return true;
}
