#include "battle/hero/ZhuangBeiBuffInfo.h"
#include "battle/flow/FightCtrl.h"
#include "battle/monsters/DamageDone.h"
#include "config/Skills.h"

template <class... Fields>
static void clear(Fields&... fields) {
    ((fields = Fields{}), ...);
}

// All but what the player chose for the damage list. The two windows that a timer of the hero closes are closed here
// too: a fight that was left within them would leave the next hero unhurt for ever.
void ZhuangBeiBuffInfo::reset() {
    clear(buff50overLay, buff51Start, buff54IsGot, buff57Start, lastBuff57Tick, buff59overLay, buff60Start, buff53OverLay,
          buff65OverLay, isBuff67Got, isBuff69Got, isBuff70Got, buff81Times, buff232Times, GotDamageHp22, zhuangBeiTotalLv);
    clear(buff61Times, buff63Times, buff80Times, buff247Times, buff255Times, shenBin324ReliveTimes, shenBin326ReliveTimes,
          lastShenBingFuHuo345Tick, hero15ReliveAddAttrTimes, mingzuo8785Times, mingzuo20ReLiveTimes, hero8630MianShangTimes,
          hero8755FuHuoTimes, lastHero18FuHuoTick, hero18FuHuoNumber);
    clear(bWudi, bNormalWuDi, lastStartWuDi, lastStartNormalWudi);
    clear(hero8630FristTimesYuZiJue, hero8755FristTimesYuZiJue, last8755HuiFuTick, lastYuHeroHuiFuTick, lastMingZuo33Tick,
          lastGetZhiMingTick, lastGetZhiMing10NumberTick, GetZhiMing10NumberRest, lastStartMingzuo35Tick, MingZuo35HPRecoveTimes,
          lastHero18StartbianShen, lastHero18BianShenTick, lastHero20BianShenTick, hero18CanJing, heroKillSelfTimes,
          Hero8778Ming4, costJianQiTotalNumber, HunMoBuffAddTimes, totalBuffType2AddTimes, hasUserHero20sKill, bPetMiNai100Bei);
    clear(youbeiwuhuanSkillId, b25MinHate100, b50MinHate100, XUErhba, obj40604FangHuZhao, skill40910KillNumber,
          skill40910KillNumberCD, lastMiaoShaTick, shenTongCDDian, startflyTimes40304, lastShenBing371Tick, shenBing371ReduceHP,
          shenBing371TotalReduceHP, playerBeenHateTimes, lastKuaiLeBaoBeiTick, lastAddShiLinZhiShangTick);
    clear(dicSkillHateRecode, dicBuffHateRecode, dicSkillCountRecode, dicShengTongSkillCountRecodePreMins, damageDone);
    // Never is long ago: what needs a pause between two uses is ready at once, also soon after the game was started.
    constexpr float kLongAgo = -3600;
    lastBuff57Tick = double(kLongAgo) * 1000;
    lastShenBingFuHuo345Tick = lastYuHeroHuiFuTick = lastMingZuo33Tick = kLongAgo;
}

// ---- Damage done -------------------------------------------------------------------------------------------------

static void addHate(Dict<int, hateRecode>& records, int id, double hate) {
    if (hateRecode* record = records.find(id)) record->AddHate(hate);
    else records.set(id, {hate, game.fightCtrl->flyTimes});
}

void ZhuangBeiBuffInfo::addBuffHateRecode(int buffid, double hate) { addHate(dicBuffHateRecode, buffid, hate); }

void ZhuangBeiBuffInfo::addSkillHateRecode(int skillid, double hate) {
    const skillConfig* cast = SD::skillInfo_Dic.find(skillid);
    const int id = cast && cast->ownhateID >= 1 ? cast->ownhateID : skillid;
    addHate(dicSkillHateRecode, id, hate);
    // A fused skill takes over what the skill it came from has done.
    const skillConfig* row = SD::skillInfo_Dic.find(id);
    const hateRecode* source = row && row->fromid > 0 ? dicSkillHateRecode.find(row->fromid) : nullptr;
    if (!source || row->fromid == id) return;
    dicSkillHateRecode.at(id).AddHate(source->hate);
    dicSkillHateRecode.remove(row->fromid);
}

// ---- Casts in a minute -------------------------------------------------------------------------------------------

void ZhuangBeiBuffInfo::addShengTongSkillCountRecodePerMins(int skillid) {
    const float now = game.fightCtrl->flyTimes;
    shengTongRecode& casts = dicShengTongSkillCountRecodePreMins[skillid];
    if (casts.count > 0 && now - casts.lastTick < 60) ++casts.count;
    else casts = {1, now};
}

int ZhuangBeiBuffInfo::getShengTongSkillCountPerMins(int skillid) {
    const shengTongRecode* casts = dicShengTongSkillCountRecodePreMins.find(skillid);
    return casts ? casts->count : 0;
}
