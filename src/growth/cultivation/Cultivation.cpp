#include "growth/cultivation/Cultivation.h"
#include "battle/hero/Growth.h"
#include "config/Skills.h"
#include "engine/object/Time.h"
#include "state/Counters.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/service/Accrual.h"
#include "state/service/Rewards.h"
#include "state/service/StageRules.h"
#include "state/service/Wallet.h"

std::string breakThrough() {
    if (game.lv >= kTopRealm) return "已经是最高境界";
    if (isClockBehind(game)) return "时间数据异常";      // only here: buying cultivation doesn't ask the clock
    if (!canBreak()) return "修为不足";
    game.gas -= curRealm().exp;
    ++game.lv;
    addTUPONum(game);
    saveData();
    return {};
}

std::string buyCultivation() {
    if (!Wallet::pay(Cost(Currency::Copper, kCultivationPrice))) return "铜钱不足";
    gain(game.gas, curRealm().money);
    saveData();
    return {};
}

std::string cultivationAdvertRefusal() {
    return getTodayDoNum(game, DayCounter::AdvertGas) >= kCultivationAdvertsADay ? "每日限制200次广告获得修为次数" : "";
}

std::string beginSoaringTrial() {
    constexpr int kFirstTrial = 401;                   // its stage, and its copy map
    if (!isHerounLock(game, game.curHero->id)) return "请先解锁当前角色";
    if (!isSkillunLock(game, game.curSkill->id)) return "请先解锁当前法宝";
    if (!canSoar()) return "飞升之期未至";
    beginBattle(game, kFirstTrial + game.danyaoSys.curSoarStep);
    game.curcopymapid = game.selectStageID;
    game.team.clear();                                 // no co-op battle
    return {};
}

void initCharInfo(HeroAttributes& chinfo) {
    const breakInfo& realm = curRealm();
    const heroInfo& hero = *game.curHero;
    chinfo.initAttrGraph();                            // also fills the attribute tables
    turnAttributes(chinfo);
    addPetGifts(chinfo);
    addConstellationValues(chinfo);
    addReach(chinfo);
    chinfo.coreAttGraph = summed(chinfo);
    chinfo.HPRecove = float(realm.HPRecover) / 10;     // the tables count recovery and speed in tenths
    chinfo.hate = float(hero.addAttack);
    chinfo.baseSpeed += float(hero.addSpeed) / 10;
    chinfo.MaxHP = chinfo.HP = float(chinfo.getMaxHp());
    chinfo.lastMoveTick = float(Time::now());          // unhurt and moving: no bonus for wounds or for standing still
}

// The hero's values are always worked out from game.lv, so it is raised for a moment.
RealmGain gainOfNextRealm() {
    if (game.lv >= kTopRealm) return {};
    const auto valuesNow = [] {
        HeroAttributes hero;
        initCharInfo(hero);
        return RealmGain{hero.getMaxHp(), hero.getHPRecove()};
    };
    const RealmGain now = valuesNow();
    const struct Ahead {
        Ahead() { ++game.lv; }
        ~Ahead() { --game.lv; }
    } ahead;
    const RealmGain next = valuesNow();
    return {next.hp - now.hp, next.recovery - now.recovery};
}

static const SaveRule<GameRuning> trials([](GameRuning& player) { bound(player.danyaoSys.curSoarStep, 0, kTrials); });
