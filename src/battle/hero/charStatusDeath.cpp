#include "battle/flow/FightCtrl.h"
#include "battle/flow/FollowBlood.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/CoopRoom.h"
#include "battle/hero/HeroSteps.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ModeBonuses.h"
#include "battle/hero/ZhuangBeiBuffInfo.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/StageType.h"
#include "core/AudioManager.h"
#include "core/FactroyManager.h"
#include "core/Host.h"
#include "core/widgets/MeshText.h"
#include "engine/base/Log.h"
#include "engine/object/Time.h"
#include "state/Counters.h"
#include "state/Player.h"

// The hero is out of hit points: what may save it, and how the run is lost.

using Info = ZhuangBeiBuffInfo;
constexpr float kLyingDown = 1.2f;  // s

static void stand(charStatus& hero) {
    if (!hero.characteAnimation) return;
    hero.characteAnimation->PlayeAnimtion3("stand", -1);  // StandAnimation alone doesn't end "die"
    hero.characteAnimation->StandAnimation();             // as his form stands
}

// ---- Last chances ------------------------------------------------------------------------------------------------

namespace {

// What follows a fall. Stand: after a moment on the ground the hero stands up; Rise: the same as a full revival, with ReLive
// and its blast; Lost: nothing helped; Nothing: the hero is on its feet already.
enum class Then { Nothing, Stand, Rise, Lost };

struct LastChance {
    int helps;  // the kinds of Fall that it saves from, added up; some chances lack one
    bool (*ready)(const charStatus& hero);
    Then (*use)(charStatus& hero, Fall by, float hpBefore);
};

constexpr int kAny = ByHit | OverTime | ByDrain;

void fill(charStatus& hero, float share = 1) { hero.HP = float(hero.getMaxHp()) * share; }

void rise(charStatus& hero) {
    hero.ReLive(false);
    hero.sksys->ReliveSkill();
}

// ---- Constellations and the pet

Then rebirth(charStatus& hero, Fall, float) {  // hero 18
    fightState.hero18CanJing = 0;
    showScripture(hero);
    fill(hero);
    hero.freshHPSlider();
    rise(hero);
    addStacks(*hero.buffManager, BUFF::YEHUOYINJI);
    fightState.lastHero18FuHuoTick = fightState.lastStartNormalWudi = float(gameClock.flyTimes);
    fightState.bNormalWuDi = true;
    ++fightState.hero18FuHuoNumber;
    return Then::Nothing;
}

Then spendMarks(charStatus& hero, Fall, float) {  // of the blade spirits, with pet 10
    hero.buffManager->removeBuff(BUFF::DAO8995HERO, 15);  // takes 15 or none: with 11 to 14 the revival is free
    fill(hero);
    return Then::Stand;
}

Then shrugOff(charStatus& hero, Fall by, float hpBefore) {  // hero 8630
    ++fightState.hero8630MianShangTimes;
    hero.HP = by == ByDrain ? float(hero.getMaxHp() / 3) : hpBefore;  // hpBefore isn't known for a drain
    return Then::Stand;
}

Then standUp(charStatus& hero, Fall, float) {  // hero 8755
    ++fightState.hero8755FuHuoTimes;
    fill(hero);
    return Then::Stand;
}

Then riseFaster(charStatus& hero, Fall, float) {  // hero 8785
    ++fightState.mingzuo8785Times;
    fill(hero);
    hero.after(kLyingDown, [&hero] {
        hero.addAttr(AttrType::speed, 100);
        hero.after(2, [&hero] { hero.reduceAttr(AttrType::speed, 100); });
    });
    return Then::Rise;
}

Then riseByEmbers(charStatus& hero, Fall, float) {  // hero 20
    ++fightState.mingzuo20ReLiveTimes;
    fill(hero);
    addStacks(*hero.buffManager, BUFF::YEJI);
    return Then::Rise;
}

// ---- Divine weapons. The first two fill up to MaxHP: what raised the maximum in this battle doesn't count.

Then weapon345(charStatus& hero, Fall, float) {
    fightState.lastShenBingFuHuo345Tick = float(gameClock.flyTimes);
    hero.HP = hero.MaxHP;
    return Then::Rise;
}

Then weapon324(charStatus& hero, Fall, float) {
    ++fightState.shenBin324ReliveTimes;
    hero.HP = hero.MaxHP;
    gainForGood(hero, AttrType::attack, shenBinCtrl::hasEquipShenBin(327) ? 180 : 100);
    return Then::Rise;
}

// Equipment never revives who wears this weapon, not even when its own revivals are used up. They are counted under the
// number of weapon 326.
Then weapon331(charStatus& hero, Fall, float) {
    if (fightState.shenBin326ReliveTimes >= (shenBinCtrl::hasEquipShenBin(332) ? 27 : 3)) return Then::Lost;
    ++fightState.shenBin326ReliveTimes;
    fill(hero);
    return Then::Rise;
}

// ---- Equipment

struct Charm {
    int effect, helps;  // effect of equipment; helps: as in LastChance
    int* used;          // revivals so far in this battle
    int times;          // revivals that it gives in a battle
    float share;        // of the hit points, 0..1
};
const Charm kCharms[] = {
    {AttrType::E_halfHP_Relive, kAny, &fightState.buff61Times, 1, 0.5f},
    {AttrType::E_fullHP_Relive, kAny, &fightState.buff63Times, 1, 1},
    {AttrType::E_Taozhuang_OnDie_FuHuo, ByHit, &fightState.buff80Times, 2, 1},
    {AttrType::E_PlayerDie_Fuhuo, ByHit, &fightState.buff247Times, 1, 1},
    {AttrType::E_PlayerDie_Fuhuo_RestoreHp50, ByHit, &fightState.buff255Times, 1, 0.5f},
};

bool useCharm(charStatus& hero, Fall by) {
    const AttrTable& effects = hero.zhuangbeiBuff;
    for (const Charm& charm : kCharms) {
        if (!(charm.helps & by) || !effects.has(charm.effect) || *charm.used >= charm.times) continue;
        ++*charm.used;
        // One effect betters the first charm, another all that follow.
        const bool first = charm.effect == AttrType::E_halfHP_Relive;
        const bool better = effects.has(first ? AttrType::E_halfHP_Relive_end_add1 : AttrType::E_fullHP_Relive_end_addAttr);
        fill(hero, better ? 1 : charm.share);
        if (!better) return true;
        if (first) {
            gainForGood(hero, AttrType::attack, 10);
            gainForGood(hero, AttrType::speed, 10);
            return true;
        }
        hero.addAttr(AttrType::attack, 15);
        hero.addAttr(AttrType::speed, 15);
        hero.after(10, [&hero] {
            hero.reduceAttr(AttrType::attack, 15);
            hero.reduceAttr(AttrType::speed, 15);
        });
        return true;
    }
    return false;
}

// ---- The first that is ready acts

const LastChance kLastChances[] = {
    {ByHit | ByDrain, [](const charStatus&) {
         return gift(Gift::Rebirth) && flySince(fightState.lastHero18FuHuoTick) >= Info::getFuHuoCD(fightState.hero18FuHuoNumber);
     }, rebirth},
    {ByHit, [](const charStatus& hero) { return isRanZhiPet(game) && hero.buffs(BUFF::DAO8995HERO) >= 11; }, spendMarks},
    {kAny, [](const charStatus&) { return gift(Gift::ShrugsOffDeath) && fightState.hero8630MianShangTimes <= 8; }, shrugOff},
    {kAny, [](const charStatus&) { return gift(Gift::RisesNineTimes) && fightState.hero8755FuHuoTimes <= 8; }, standUp},
    {kAny, [](const charStatus&) { return gift(Gift::RisesFaster) && fightState.mingzuo8785Times <= 0; }, riseFaster},
    {ByHit, [](const charStatus& hero) {
         return gift(Gift::RisesByEmbers) && fightState.mingzuo20ReLiveTimes <= 1 && hero.buffs(BUFF::YEJI) >= fightState.mingzuo20ReLiveTimes * 10 + 10;
     }, riseByEmbers},
    {kAny, [](const charStatus&) {
         return shenBinCtrl::hasEquipShenBin(345) && flySince(fightState.lastShenBingFuHuo345Tick) >= std::trunc(shenBinCtrl::effect1(345));
     }, weapon345},
    {kAny, [](const charStatus&) { return shenBinCtrl::hasEquipShenBin(324) && fightState.shenBin324ReliveTimes < 1; }, weapon324},
    {kAny, [](const charStatus&) { return shenBinCtrl::hasEquipShenBin(331); }, weapon331},
};

Then tryAll(charStatus& hero, Fall by, float hpBefore) {
    for (const LastChance& chance : kLastChances)
        if ((chance.helps & by) && chance.ready(hero)) return chance.use(hero, by, hpBefore);
    return useCharm(hero, by) ? Then::Rise : Then::Lost;
}

// ---- Lost: every battle ends in a result window ------------------------------------------------------------------

void keepAlive(charStatus& hero) {
    hero.isDefeated = false;
    hero.HP = 1;
    hero.freshHPSlider();
}

// Unless the last boss has fallen meanwhile: then the hero has won.
void afterLyingDown(charStatus& hero, std::function<void(FightCtrl&)> action) {
    hero.after(kLyingDown, [&hero, action] {
        stand(hero);
        if (!game.fightCtrl) return;
        if (game.fightCtrl->isWon) keepAlive(hero);
        else action(*game.fightCtrl);
    });
}

// The herb valley is lost only to its boss; else the hero comes back where he last was safe.
void fallInValley(charStatus& hero) {
    const bool toBoss = HerbField::current->HasBoss();
    hero.buffManager->clearAll();
    afterLyingDown(hero, [&hero, toBoss](FightCtrl& fight) {
        if (toBoss && HerbField::current->HasBoss()) return fight.showCopyMapWin(false, fight.GetBossGoMaxHP());
        hero.isDefeated = false;
        hero.HP = hero.MaxHP;
        hero.object().setPosition(HerbField::current->savePos);
        HerbField::current->OnPlayerDeath();
        hero.showDamgeBox();
        hero.freshHPSlider();
    });
}

void lose(charStatus& hero) {
    hero.isDefeated = true;
    addPerDayDoData(game, DayCounter::Defeats, 1);
    if (game.isInfiModel) return afterLyingDown(hero, [](FightCtrl& fight) { fight.showInfiWin(false); });

    using namespace StageType;
    const int type = game.fightCtrl->curStage().type;
    if (type == Road || type == Tower || type == Herbs) hero.closeDamgeBox();  // elsewhere hits still meet him, and do nothing
    if (type == Road) return afterLyingDown(hero, [](FightCtrl& fight) { fight.showWin(false); });
    if (type == Tower) return afterLyingDown(hero, [](FightCtrl& fight) { fight.showEquipCopyWin(false); });
    if (type == Herbs && HerbField::current) return fallInValley(hero);
    if (type == Trial) return afterLyingDown(hero, [](FightCtrl& fight) { fight.showShiJianWin(false, fight.GetBossGoMaxHP()); });
    if (type == GuildBoss && GuildBonus::current)
        return afterLyingDown(hero, [](FightCtrl& fight) { fight.showCopyMapWin(false, GuildBonus::current->GetTotalDamage()); });
    // The room answers when the hero may return; if it can't be told, the fight is over for this player.
    if (game.fightCtrl->isNetWorkCopyMap() && CoopRoom::current && CoopRoom::current->sendHeroDie(hero.getMaxHp())) return;
    afterLyingDown(hero, [](FightCtrl& fight) { fight.showCopyMapWin(false, fight.GetBossGoMaxHP()); });
}

}  // namespace

void fall(charStatus& hero, Fall by, float hpBefore) {
    if (hero.isDefeated) return;
    FightCtrl& fight = *game.fightCtrl;
    if (fight.isWon || fight.benmingCopyScene) return keepAlive(hero);  // a defence ends only with its chest
    // Half of the wounds go that hero 18's other form brings. Lasting damage leaves them all; when that form burns him to death,
    // HeroTick.cpp halves them.
    if (by == ByHit) halveStacks(hero, BUFF::SHILINGZHISHANG);
    AudioManager::PlayUISound("heroDie");
    if (hero.characteAnimation) hero.characteAnimation->DieAnimation();
    if (fight.isZLDG()) {  // the room dungeon has its own rules: the opponent may spare the hero
        hero.isDefeated = true;
        hero.after(kLyingDown, [inDuel = bool(fight.fightNpcStatus)] { game.fightCtrl->onCharDieInZLDG(inDuel); });
        return;
    }
    const Then then = tryAll(hero, by, hpBefore);
    if (then == Then::Lost) lose(hero);
    if (then == Then::Stand || then == Then::Rise)
        hero.after(kLyingDown, [&hero, then] {
            if (hero.isDefeated) return;               // a blow that came meanwhile was the last
            stand(hero);
            hero.freshHPSlider();
            if (then == Then::Rise) rise(hero);
        });
    fight.saveRecoveing();                                // also when lost: the next start then shows the loss
}

void charStatus::onDie() { fall(*this, ByDrain); }

// ---- Back on its feet --------------------------------------------------------------------------------------------

void charStatus::ReLive(bool bNiTianGaiMing) {
    isDefeated = false;
    stand(*this);
    if (bNiTianGaiMing) {
        after(3, [this] {
            Log::debug("逆天改命3秒复活结束");
            showDamgeBox();
        });
    } else {
        showDamgeBox();
    }
    if (gift(Gift::StrongerRisen)) {
        gainForGood(*this, AttrType::attack, 20);
        gainForGood(*this, AttrType::defense, 10);
    } else if (gift(Gift::StrongerRisenOnce) && fightState.hero15ReliveAddAttrTimes <= 0) {
        gainForGood(*this, AttrType::MaxHP, 30);
        gainForGood(*this, AttrType::defense, 30);
        HP = float(getMaxHp());
        freshHPSlider();
        ++fightState.hero15ReliveAddAttrTimes;
    }
}

// ---- In co-op the room says when -----------------------------------------------------------------------------------

void charStatus::toNetWorkRelive(int rebotime, int maxHP) {
    if (reliveNumberUI) return;
    relivemaxHP = maxHP;
    reliveStartTime = float(rebotime);
    Object* badge = FactroyManager::CreactUIPrefab("netFuHuo", {}, false);
    if (!badge) return;
    reliveNumberUI = badge;
    badge->setLocalScale(1.5f);
    FollowBlood& follower = badge->need<FollowBlood>();
    const Object* top = object().findBelow("topPos");
    follower.Target = object();
    follower.topPosY = (top ? top->localPosition().y : 2) + 1;
    MeshText& number = badge->need<MeshText>();
    number.HAlignType = MeshText::Center;
    number.paint.tint = {0, 1, 0, 1};
    number.set(std::to_string(rebotime));
}

bool charStatus::waitsForRelive() {
    if (!reliveNumberUI) return false;
    reliveStartTime -= Time::delta();
    if (reliveStartTime > 0) {
        if (MeshText* number = reliveNumberUI->get<MeshText>()) number->set(std::to_string(toInt(reliveStartTime)));
        return true;
    }
    reliveNumberUI->destroy();
    reliveNumberUI = nullptr;
    HP = float(getMaxHp());
    ReLive(false);
    return true;
}

void charStatus::Vibrate() { Host::get().call("Vibrate"); }
