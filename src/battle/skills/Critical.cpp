#include "battle/companions/NpcStatus.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/FightState.h"
#include "battle/hero/Growth.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ModeBonuses.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/simpleAreButtleControll.h"
#include "battle/skills/simpleButtleControll.h"
#include "battle/skills/simpleSkillSystem.h"
#include "state/GameClock.h"

// The chance of a critical hit in percent, worked out for every hit; at 100 or more it is certain. Bullets and zones have their own.

constexpr int kCertain = 200;          // 100 would do, too

int simpleButtleControll::getSpecCritical(const skillConfig& skcfg) {
    return NatalBoard::current ? NatalBoard::current->getFuZhuFaBaoAttr(skcfg.id, AttrType::critical) : 0;
}

// For ten seconds after every tenth mark each hit of hero 3 is critical.
static bool markIsFresh() {
    return gift(Gift::TenthMark) && gameClock.flyTimes - double(fightState.lastGetZhiMing10NumberTick) < 10;
}

// What the treasure board and a talisman's runes add to this skill.
static int addedTo(const skillConfig* skill) {
    if (!skill) return 0;
    const Ref<simpleSkillSystem>& known = fightHero()->sksys;
    const bool talisman = known && known->isFuFaSkill(skill->id);
    return simpleButtleControll::getSpecCritical(*skill) + (talisman ? countOf(known->getFuFaSkill(skill->id)->getAttr(AttrType::critical)) : 0);
}

static int bulletCritical(const skillConfig* skill, const BuffManager& target) {
    const charStatus& hero = *fightHero();
    const BuffManager& buffs = *hero.buffManager;
    if (buffs.getBuffNum(BUFF::PILIZHINU) > 0) return kCertain;
    const XI xi = ShenTongCtrl::GetShenTongXi(skill);
    int percent = xi == XI::NONE ? hero.getCritical() : ShenTongCtrl::getShenTongCritical(skill);
    percent += addedTo(skill);
    // A fragment of the natal treasure: more for sword art 40104 against those who bleed, and then nothing below counts.
    const int bleeding = skill && skill->id == 40104 ? hero.getAddAttr(AttrType::ATTR_722101) : 0;
    if (bleeding > 0 && target.getBuffNum(BUFF::LIUXUE) >= 1) return percent + bleeding;
    percent += std::max(0, hero.getAddAttr(AttrType::ATTR_739928));    // a fragment of the natal treasure
    if (gift(Gift::NoSwordCriticals)) percent = xi == XI::JIAN ? 0 : percent + 30;
    if (gift(Gift::AllCriticals) || (xi == XI::LEI && gift(Gift::ThunderCriticals)) || markIsFresh())
        percent += 100;
    else if (gift(Gift::MoreByMinutes))
        percent += 10 * clamp(toInt(game.fightCtrl->flyTimes / 60), 0, 5);
    return percent + 5 * buffs.getBuffNum(BUFF::BINGYUZHENGYE) + 10 * buffs.getBuffNum(BUFF::YEJI);
}

int simpleButtleControll::getHeroCritical(const monsterStatus& monster) const { return bulletCritical(skillCfg, *monster.buffManager); }
int simpleButtleControll::getHeroCritical(const NpcStatus& npc) const { return bulletCritical(skillCfg, *npc.buffManager); }

int zoneCritical(const skillConfig* skill, int ofSwords) {
    const charStatus& hero = *fightHero();
    const BuffManager& buffs = *hero.buffManager;
    if (buffs.getBuffNum(BUFF::PILIZHINU) > 0) return kCertain;
    const XI xi = ShenTongCtrl::GetShenTongXi(skill);
    int percent = xi == XI::NONE ? hero.getCritical() : xi == XI::JIAN ? ofSwords : ShenTongCtrl::getShenTongCritical(skill);
    percent += addedTo(skill);
    percent += std::max(0, hero.getAddAttr(AttrType::ATTR_739928));    // a fragment of the natal treasure
    if (gift(Gift::NoSwordCriticals)) percent = xi == XI::JIAN ? 0 : percent + 30;
    else if ((xi == XI::LEI && gift(Gift::ThunderCriticals)) || gift(Gift::ZoneCriticals) || markIsFresh()) percent += 100;
    return percent + 10 * buffs.getBuffNum(BUFF::YEJI);
}

int simpleAreButtleControll::getHeroCritical() const { return zoneCritical(skillCfg, critical); }
