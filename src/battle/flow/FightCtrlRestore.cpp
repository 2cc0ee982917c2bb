#include "battle/flow/FightCtrl.h"
#include "battle/flow/Places.h"
#include "battle/flow/TileScene.h"
#include "battle/flow/Waves.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/FightState.h"
#include "battle/hero/HeroSteps.h"
#include "battle/hero/ModeBonuses.h"
#include "battle/hud/FightTopUI.h"
#include "battle/hud/selectEntreisUI.h"
#include "battle/monsters/monsterStatus.h"
#include "config/Perks.h"
#include "config/Skills.h"
#include "config/StageType.h"
#include "core/pure/DatetimeHelper.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "state/Saves.h"
#include "state/Snapshot.h"

// Keeps a fight, and goes on with one that was broken off. The load has checked its snapshot (state/Snapshot.cpp).

// ---- The snapshot --------------------------------------------------------------------------------------------------

// Counts and effects that the snapshot holds as they are. `pair` gets each with the battle's own.
static void eachCount(auto& saved, auto& game, auto pair) {
    pair(saved.curKillNumber, game.curKillNumber);
    pair(saved.curJingNumber, game.curJingNumber);
    pair(saved.curKillBossNumber, game.curKillBossNumber);
    pair(saved.getMoneyCount, game.getMoneyCount);
    pair(saved.getLinShiCount, game.getLinShiCount);
    pair(saved.AdReliveTime, game.ADReliveTime);
    pair(saved.curFightExp, game.curFightExp);
    pair(saved.curFightLv, game.curFightLv);
    pair(saved.InfiJifen, game.InfiJifen);
}
static void eachEffect(auto& saved, auto& state, auto pair) {
    pair(saved.buff50overLay, state.buff50overLay);
    pair(saved.buff53OverLay, state.buff53OverLay);
    pair(saved.buff65OverLay, state.buff65OverLay);
    pair(saved.dicSkillHateRecode, state.dicSkillHateRecode);
    pair(saved.dicBuffHateRecode, state.dicBuffHateRecode);
    pair(saved.dicWeaponHateRecode, state.dicWeaponHateRecode);
    pair(saved.hasUserHero20sKill, state.hasUserHero20sKill);
}
static constexpr auto keep = [](auto& saved, const auto& now) { saved = now; };
static constexpr auto bringBack = [](const auto& saved, auto& now) { now = saved; };

static recoveFightStage snapshotOf(const FightCtrl& fight) {
    constexpr int kMostDrops = 500;
    const charStatus& hero = *fight.chinfo;
    recoveFightStage now;
    now.stageid = game.selectStageID;
    now.lv = hero.lv;
    now.exp = hero.exp;
    now.HP = hero.HP;
    now.posX = hero.object().position().x;
    now.posY = hero.object().position().y;
    now.selectEntriesDic = hero.selectEntriesDic;
    now.PoSkillfabaoEntriesDic = hero.PoSkillfabaoEntriesDic;
    now.curBronMonsterNumber = game.curBronMonsterNumber;
    eachCount(now, game, keep);
    eachEffect(now, fightState, keep);
    now.flyTimes = fight.flyTimes;
    if (fight.topUI) now.curShenBinPower = fight.topUI->curShenBinPower;
    for (const Shared<Waveing>& running : fight.listWaveing)
        now.listWaveing.add({.waveid = running->waveid, .lastFreshTick = running->lastFreshTick, .freshCount = running->freshCount,
                             .HPAtton = running->HPAtton, .speedAtton = running->speedAtton, .hateAtton = running->hateAtton});
    // Of the waves that are due each pass begins one. The others are kept as running: a battle that goes on drops all whose time has come.
    for (const Shared<wave>& due : fight.listallWave) {
        if (float(due->freshSecond) > fight.flyTimes) continue;
        for (const std::string& id : due->listWave)
            now.listWaveing.add({.waveid = Helper::wholeOf(id), .lastFreshTick = fight.flyTimes, .HPAtton = due->HPAtton,
                                 .speedAtton = due->speedAtton, .hateAtton = due->hateAtton});
    }
    now.isInfiModel = game.isInfiModel;
    now.curcopymapid = game.curcopymapid;
    // Saves hold this number, though no drop comes back.
    now.itemDropCount = std::min(GameObjectPool::instance->FindActiveCount("itemDrop"), kMostDrops);
    fight.object().eachBelow<monsterStatus>([&](monsterStatus& monster) {
        const bool passes = !monster.getCanBack();     // one of a ring or group, which is moved and taken away as a whole
        if (monster.HP <= 0 || !monster.monsterConfig || passes) return;
        const Vec2 at = monster.object().position();
        now.listaAllMonster.add({.hate = toInt(monster.hate), .monsterId = monster.monsterConfig->id, .MAXHP = monster.MAXHP, .HP = monster.HP,
                                 .maxSpeed = monster.initialSpeed, .strMonsterPreName = monster.strMonsterPreName, .x = at.x, .y = at.y});
    }, false);                                         // none that is hidden
    // All sword qi that was ever gained comes back, also what was spent.
    now.buffJIANQILay = std::min(fightState.JIANQI_BUFF_GOT_TOTALNUM, kMostSavedStacks);
    now.buffLVXINGZHELay = std::min(hero.buffs(BUFF::LVXING), kMostSavedStacks);
    now.freeRedraws = fight.freeResetSelectEntriesTimes;
    if (fight.selectUI) now.redrawsOfChoice = fight.selectUI->resettimes;
    now.offered = fight.offered;
    now.once = fightState;
    now.allGotDamageHP = hero.allGotDamageHP;
    now.once.moveClock(-gameClock.flyTimes);
    hero.buffManager->getAllBuff().each([&](const Stacks& stacks) {
        constexpr int kWholeBattle = 600;              // s
        if (stacks.count() && !stacks.harms && SD::skillbuff_dic.at(stacks.id).effectTime >= kWholeBattle)
            now.marks[stacks.id] = std::min(stacks.count(), kMostSavedStacks);
    });
    return now;
}

// Should the game end now, its next start pays for this battle instead of going on with it. The modes that aren't named here pay as
// they end.
static bool isSettledAtNextStart(const FightCtrl& fight) {
    using namespace StageType;
    const int type = fight.curStage().type;
    const bool isWon = fight.isWon && (type == BossMap || type == Tower || type == Trial);
    const bool isOver = isWon || (fight.chinfo->isDefeated && countsWhenHeFalls(game.selectStageID, game.curcopymapid));
    return (isOver && !fight.isNetWorkCopyMap()) || isSettledWhenLeft(game.curcopymapid);
}

static BattleSoFar battleSoFar(const FightCtrl& fight) {
    const GuildFightData quest = game.guildData ? *game.guildData : GuildFightData();
    return {.stage = game.selectStageID, .copymapid = game.curcopymapid, .fightSceneId = game.fightSceneId, .seconds = toInt(fight.flyTimes),
            .isBossDie = fight.isWon, .damage = game.reduceBossHP, .bossMaxHP = fight.GetBossGoMaxHP(), .began = game.enterCopyMapTick,
            .at = DatetimeHelper::GetUtcMilliseconds(), .money = game.getMoneyCount, .lingshi = game.getLinShiCount,
            .pieces = TowerBonus::current ? TowerBonus::current->spoils() : List<getZhuangBeiInfo>(), .trialPos = game.curShiJianCopyPos,
            .trialLevel = game.curShiJianCopyLevel, .guildId = quest.guildId, .missionId = quest.missionId};
}

// Once a win was told it is paid for: going on with the battle would pay again. A loss is paid later: until then its snapshot leads
// back to the result.
void FightCtrl::saveRecoveing() {
    if (result.empty() && isSettledAtNextStart(*this)) keepBattle(battleSoFar(*this));
    if (result == "won" || whyNotGoneOnWith(game.selectStageID, game.curcopymapid, isWon)) return;
    game.recoveing = snapshotOf(*this);
    ::saveRecoveing();
}

// ---- Going on ------------------------------------------------------------------------------------------------------

// Lasting perks work again. What gave money or healed did so already. Perks that the hero has from the start are in the saved count.
static void takePerksAgain(charStatus& hero, const recoveFightStage& saved) {
    for (const auto& [id, count] : saved.selectEntriesDic) {
        if (SD::entries_Dic.at(id).type == PerkKind::Once) hero.selectEntriesDic.set(id, count);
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

// Each wave goes on where it was: what it has brought already is not brought again.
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
    eachEffect(saved, fightState, bringBack);
    hero.allGotDamageHP = saved.allGotDamageHP;
    showScripture(hero);
    // Each stack brings back 2 of cooldown or 3 of attack, whatever the two effects of equipment gave while they gathered
    // (charStatus::onKill200Monter).
    hero.addAttr(AttrType::cooldown, saved.buff65OverLay * 2);
    hero.addAttr(AttrType::attack, saved.buff53OverLay * 3);
    addStacks(*hero.buffManager, BUFF::JIANQI, saved.buffJIANQILay);
    addStacks(*hero.buffManager, BUFF::LVXING, saved.buffLVXINGZHELay);
    for (const auto& [buff, stacks] : saved.marks) addStacks(*hero.buffManager, buff, stacks - hero.buffs(buff));
    for (const auto& [attribute, gain] : saved.once.gainsOfRevivals) hero.addAttr(AttrType::Name(attribute), gain);
    hero.coreAttGraph.baseAttack += saved.once.gainsOfRevivals.get(AttrType::baseAttack, 0);  // formulas read it there
    for (const auto& [base, taken] : saved.PoSkillfabaoEntriesDic)
        for (const fabaoEnteriesSelect& one : taken)
            for (int i = 0; i < one.cnt; ++i) hero.addPoSkillFabaoEntries(one.id);
}

// A hero that was saved fallen has lost: the result is told.
static void endLost(FightCtrl& fight) {
    constexpr float kLyingDown = 1.2f;                 // s
    charStatus& hero = *fight.chinfo;
    hero.isDefeated = true;
    hero.closeDamgeBox();
    if (hero.characteAnimation) hero.characteAnimation->DieAnimation();
    fight.after(kLyingDown, [&fight] {
        if (fight.chinfo->characteAnimation) fight.chinfo->characteAnimation->PlayeAnimtion3("stand", -1);
        if (game.isInfiModel) fight.showInfiWin(false);
        else fight.showWin(false);                     // only the road's battles are gone on with
    });
}

// The last boss had fallen: what is left is the result.
static void endWon(FightCtrl& fight) {
    constexpr float kMoment = 1;                       // s
    fight.isWon = fight.bBossWaveHaveFresh = true;
    fight.after(kMoment, [&fight] { fight.showWin(true); });
}

void takeUpCounts() { eachCount(game.recoveing, game, bringBack); }

bool FightCtrl::goesOn() const { return game.recoveing.lv > 0 && game.recoveing.stageid == curStage().id; }

void FightCtrl::takeUpLimits() {
    if (!goesOn()) return;
    static_cast<OncePerFight&>(fightState) = game.recoveing.once;
    fightState.moveClock(gameClock.flyTimes);
}

bool FightCtrl::restoreFight() {
    const recoveFightStage saved = game.recoveing;
    if (saved.stageid < 1 || saved.stageid != curStage().id) return false;
    freeResetSelectEntriesTimes = saved.freeRedraws;   // some redraws may have gone into the gift before the first monster
    offered = saved.offered;
    if (!goesOn()) return false;
    selectUI->resettimes = saved.redrawsOfChoice;
    charStatus& hero = *chinfo;
    hero.lv = saved.lv;
    hero.exp = saved.exp;
    flyTimes = topUI->flytimes = saved.flyTimes;
    topUI->loadUIAssert();                             // shows the clock: a choice of perks may hold the battle before its first step
    takeUpCounts();
    topUI->curShenBinPower = saved.curShenBinPower;

    // The fight goes on where the hero starts, for the ground lies there, with all that was about him. He may have walked meanwhile.
    const Vec2 start = heroStart(curStage());
    player->setPosition(start);
    for (const Ref<Object>& companion : listAllFollowNpc)
        if (companion) companion->setPosition(start + Vec2{1.5f, 0});  // all on one side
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
