/*
 * Runs the gifts of the constellation during a battle: effects by time, sword qi, auras, and the
 * special rules of single heroes. Each function first asks for its gift and then for a timer, so a
 * timer is touched only for a hero who has the gift. Two kinds of timer are in use: isPast()
 * compares with a stored moment, while passes() and reaches() add up the steps in which they are
 * asked. The functions that return Step::End stop the rest of the caller's step, mostly because
 * the hero has no hit points left.
 */
#include "battle/hero/HeroTick.h"
#include "battle/companions/NpcStatus.h"
#include "battle/flow/FightCtrl.h"
#include "battle/flow/ItemDrop.h"
#include "battle/hero/FightState.h"
#include "battle/hero/Growth.h"
#include "battle/hero/HeroSteps.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/skills/BulletSetting.h"
#include "battle/skills/simpleButtleControll.h"
#include "config/Skills.h"
#include "core/FactroyManager.h"
#include "core/SceneHelper.h"
#include "core/Targets.h"
#include "core/pure/Global.h"
#include "engine/object/Tween.h"

// Gifts share the hero's timers (last8630_1Tick, last8630_5Tick, lastHero10Exp): no hero may have two that use the same one.

// True when more seconds of the game clock than that have gone since `last`, which then becomes now.
static bool isPast(float& last, double seconds) {
    // While the time isn't up, `last` stays untouched, so this can be asked in each step. Once it
    // answers true the wait begins anew, so a second question in the same step gets false.
    if (flySince(last) <= seconds) return false;
    last = float(gameClock.flyTimes);
    return true;
}

// Takes hit points from the hero itself. False: there were none.
static bool bleed(charStatus& hero, float points) {
    // Checks only that there was something to take. The payment may bring him to 0 or below, and
    // the callers must look at that and call onDie() themselves.
    if (hero.HP <= 0) return false;
    hero.HP -= points;
    hero.freshHPSlider();
    return true;
}

// ---- Other forms and marks ---------------------------------------------------------------------------------------

static void strikeAround(charStatus& hero) {  // hero 20
    // Set before the effect is made, so a missing template also waits 20 seconds instead of being
    // tried in each step.
    fightState.lastHero20BianShenTick = float(gameClock.flyTimes);
    Object* strike = hangOn(hero, "skill_hero_20_1");
    if (!strike) return;
    BulletSetting::setBullet(*strike, SD::skillInfo_Dic.at(140104));
    // hangOn() has put it at his feet in scale 1; these lines raise and enlarge it.
    strike->setLocalPosition({0, 0.8f});
    strike->setLocalScale(3);
    FactroyManager::Despawn(strike, 2.2f);
}

static Step burnInOtherForm(charStatus& hero) {  // hero 18
    // Leaves before the time is noted, so the burning goes on at once when he comes out of the
    // quiet room.
    if (isAtRest(hero)) return Step::GoOn;
    // With 5000 hit points at most, each second costs 50.
    if (!bleed(hero, float(hero.getMaxHp()) / 100)) return Step::End;
    fightState.lastHero18BianShenTick = float(gameClock.flyTimes);
    if (hero.HP > 0) return Step::GoOn;
    // Halved before onDie(), so that whatever his fall sets off already meets the smaller number
    // of stacks.
    halveStacks(hero, BUFF::SHILINGZHISHANG);
    hero.onDie();
    return Step::GoOn;
}

static Step gainMark(charStatus& hero) {  // hero 3, while an enemy is near: every tenth brings a stronger form
    if (hero.HP <= 0) return Step::End;
    // Noted before the search, so a second without enemies is used up as well and the circle isn't
    // searched in each step.
    fightState.lastGetZhiMingTick = float(gameClock.flyTimes);
    if (Helper::findTargetCircle(hero.object(), 5.5f, 1).empty()) return Step::GoOn;
    addStacks(*hero.buffManager, BUFF::ZHIMING);
    // Without the gift the counter doesn't move. With it, nine marks only count up, and the tenth
    // goes on below and starts the count again.
    if (!gift(Gift::TenthMark) || ++fightState.GetZhiMing10NumberRest < 10) return Step::GoOn;
    fightState.GetZhiMing10NumberRest = 0;
    fightState.lastGetZhiMing10NumberTick = float(gameClock.flyTimes);
    showOn(hero, "bullet_40911_3", 9.9f);
    return Step::GoOn;
}

Step actInOtherForm(charStatus& hero) {
    // At most one of the three acts in a step. Another that is due keeps its old time and gets its
    // turn in a later step.
    if (gift(Gift::NightBlade) && !hero.isHero20BianSheng && flySince(fightState.lastHero20BianShenTick) >= 20) strikeAround(hero);
    else if (hero.isHero18BianSheng && flySince(fightState.lastHero18BianShenTick) >= 1) return burnInOtherForm(hero);
    else if (gift(Gift::Marks) && flySince(fightState.lastGetZhiMingTick) >= 1) return gainMark(hero);
    return Step::GoOn;
}

// Ten seconds in which hits heal hero 3.
Step watchHitPoints(charStatus& hero) {
    // With 1000 hit points at most it starts at 300 or fewer, and not again within ten seconds of
    // the last start. Being above that share doesn't end a stand that has begun.
    if (gift(Gift::LastStand) && flySince(fightState.lastStartMingzuo35Tick) > 10 && hero.HP / float(hero.getMaxHp()) <= 0.3f) {
        fightState.lastStartMingzuo35Tick = float(gameClock.flyTimes);
        fightState.MingZuo35HPRecoveTimes = 0;
    }
    return Step::GoOn;
}

// ---- Sword qi that comes by itself -------------------------------------------------------------------------------

void gainSwordQiForBolts(charStatus& hero) {
    if (!gift(Gift::SwordQiForBolts)) return;
    // 95 bolts give 3 stacks and leave 5 for the next time. Below 30 the division gives 0, which
    // addStacks ignores.
    addStacks(*hero.buffManager, BUFF::JIANQI, hero.num8785times / 30);
    hero.num8785times %= 30;
}

namespace {

void gainSwordQi(charStatus& hero) {
    BuffManager& buffs = *hero.buffManager;
    // The gift's number is the count of stacks and must be asked first: passes() adds the step's
    // time whenever it is called, so a timer may be asked just once in a step.
    if (const int stacks = gift(Gift::SwordQiEachMinute); stacks && passes(hero.last8630_1Tick, 60)) addStacks(buffs, BUFF::JIANQI, stacks);
    if (gift(Gift::SwordQiDoubles) && passes(hero.last8630_5Tick, 300)) doubleStacks(hero, BUFF::JIANQI);
    // Here the gift's number is how many times it may happen. When the counter has reached it, the
    // timer is no longer asked.
    if (gift(Gift::SwordQiDoublesEachMinute) > fightState.Hero8778Ming4 && passes(hero.last8630_5Tick, 60)) {  // so often in a fight
        ++fightState.Hero8778Ming4;
        doubleStacks(hero, BUFF::JIANQI);
    }
    // With 30 stacks and room for 100 it adds 70. With none at that moment nothing is filled, and
    // the next 300 seconds have already begun.
    if (gift(Gift::SwordQiFills) && passes(hero.last8630_5Tick, 300))
        if (const int has = hero.buffs(BUFF::JIANQI)) addStacks(buffs, BUFF::JIANQI, buffs.getMaxCanLayCountJianQiBuffForBoss() - has);
}

// ---- Single heroes -----------------------------------------------------------------------------------------------

Step callScripture(charStatus& hero) {  // hero 18: up to three, each in place of the one before
    if (!passes(hero.last8630_5Tick, 300)) return Step::GoOn;
    // The timer has started anew by now, so after the third scripture this End comes once in 300
    // seconds and not in each step.
    if (fightState.hero18CanJing >= 3) return Step::End;
    ++fightState.hero18CanJing;
    showScripture(hero);
    return Step::GoOn;
}

Step payInBlood(charStatus& hero) {  // hero 8995
    // Being at rest is asked first, so the minute stands still in a quiet room instead of running
    // out there.
    if (isAtRest(hero) || !passes(hero.last8630_5Tick, 60)) return Step::GoOn;
    // With 1000 hit points at most it costs 500: from 400 he falls to -100 and dies. The 20 stacks
    // below come either way.
    if (!bleed(hero, float(hero.getMaxHp()) * 0.5f)) return Step::End;
    if (hero.HP <= 0) hero.onDie();
    addStacks(*hero.buffManager, BUFF::DAO8995HERO, 20);
    return Step::GoOn;
}

void wardOffAndGatherThunder(charStatus& hero) {  // hero 8992
    if (isPast(hero.last8630_5Tick, 10)) {
        hero.heal(float(hero.getMaxHp()) * 0.8f);
        // Set and not added, so wards left over from the last ten seconds don't pile up.
        hero.MianShangBuffNum = 3;                     // hits that do nothing; after the last nothing hurts him for 2 s
        fightState.bWudi = false;
    }
    if (!gift(Gift::GathersLightning)) return;
    if (isPast(hero.last8630_1Tick, 1)) addStacks(*hero.buffManager, BUFF::SHANDIAN, 10);
    // At 10 stacks a second, 100 are there after ten seconds if none are lost. The second
    // condition keeps this from adding another XUNLEI while one is there.
    if (hero.buffs(BUFF::SHANDIAN) >= 100 && hero.buffs(BUFF::XUNLEI) < 1) addStacks(*hero.buffManager, BUFF::XUNLEI);
}

void flowWithWater(charStatus& hero) {  // hero 19
    if (hero.isHero19BianSheng && isPast(hero.last8630_1Tick, 1)) {
        // 41207 is the fallback when 41203 isn't worn; it isn't checked itself.
        const int art = ShenTongCtrl::hasEquipXinfa(41203) ? 41203 : 41207;
        const float longer = ShenTongCtrl::getEquipXinFaAtton(art);
        // Calls addBuff directly because the art's value has to go along, where addStacks passes
        // 0.
        hero.buffManager->addBuff(BUFF::ZHILIAO, 0, longer, {}, {}, 20);
    }
    // The timer is asked before the stacks, so it also starts anew at 30. A stack lost after that
    // comes back at the next half minute, not at once.
    if (isPast(hero.last8630_5Tick, 30) && hero.buffs(BUFF::SHUIXIATTON) < 30) addStacks(*hero.buffManager, BUFF::SHUIXIATTON);
}

void letOrbFall(charStatus& hero) {  // hero 13
    if (!reaches(hero.lastDropHZLHTick, 10)) return;
    const Vec2 low = game.fightCtrl->getCamraVec(1), high = game.fightCtrl->getCamraVec(2);
    const int orb = Global::RDInt(1, 4), top = toInt(high.y) - 2;
    // Keeps two units away from both sides of the view.
    const auto x = float(Global::RDInt(toInt(low.x) + 2, toInt(high.x) - 2));
    // With the upper edge at 8, top is 6, and a draw of 5 lets the orb land at 1.
    const Vec2 ground{x, float(top - Global::RDInt(2, 10))};
    const Ref<Object> falling = FactroyManager::CreactSkillBullet("mingzuo_13_2_" + std::to_string(orb) + "_1", {x, float(top)}, 0, true);
    if (!falling) return;
    // The falling orb is held by a Ref because it may be gone before the second is over. The place
    // is captured on its own, so the drop doesn't need the orb to know where to appear.
    moveTo(*falling, ground, 1).then([falling, orb, ground] {
        FactroyManager::Despawn(falling);
        if (Object* drop = FactroyManager::CreactUIPrefab("itemDrop", ground))
            drop->need<ItemDrop>().Init(dropType::hzlh, orb, ZhuangBeiQuality::Huang, 1);
    });
}

}  // namespace

// ---- Hero 7: cover, symbols, poison ------------------------------------------------------------------------------

static const List<Object*>& summonsOf(const charStatus& hero) { return Helper::getZhwNpcsInMyCircle(hero.object(), kHeroMiddle, 5.2f, ""); }

static void renewCover(charStatus& hero) {  // as strong as all summons together
    // Taken away directly and not through endCover(), so an old cover doesn't burst when a new one
    // replaces it.
    FactroyManager::Despawn(hero.Hero7FangHuZhaoGameObject);
    hero.Hero7FangHuZhaoGameObject = hangOn(hero, "mingzuo_7_2_1");
    // Added up in a double, so many strong summons can't overflow an int on the way.
    double strength = 0;
    for (const Object* summon : summonsOf(hero)) strength += toInt(summon->need<NpcStatus>().HP);
    hero.Hero7FangHuZhaoHp = hero.Hero7GotHp = toInt(strength);
    // Six seconds are fewer than the seven between two covers, so the call is due before the next
    // cover comes. The hero may be gone by then, or the cover already broken, and it must not
    // burst twice.
    game.fightCtrl->addDelayAction(6, [owner = Ref(hero)] {
        if (owner && owner->Hero7FangHuZhaoGameObject) endCover(*owner);
    });
}

static void changeSymbol(charStatus& hero) {
    const auto now = float(Time::now());
    if (hero.nMuXiZhaoHuanNum >= 20 && now - hero.lastHero7ZhaoHuanTick >= 10) {
        // Takes 20 off instead of emptying the count: 45 summonings leave 25, enough for the next
        // symbol when its ten seconds are over.
        hero.nMuXiZhaoHuanNum -= 20;
        hero.lastHero7ZhaoHuanTick = now;
        hero.curHero7SiXiangType = Global::RDInt(1, 4);
        hero.hero7SiXiangGameObject = hangOn(hero, "mingzuo_7_6_" + std::to_string(hero.curHero7SiXiangType));
    } else if (now - hero.lastHero7ZhaoHuanTick >= 3) {    // s that a symbol lasts
        FactroyManager::Despawn(hero.hero7SiXiangGameObject);
        // Type 0 fits neither branch of checkSiXiangType(), so the symbol stops working together
        // with its picture.
        hero.curHero7SiXiangType = 0;
    }
    hero.checkSiXiangType();
}

void charStatus::checkSiXiangType() {
    enum { Healing = 1, Burning = 3 };  // 1 works only under his cover. The others count where arts of wood hit (2) and summons are hit (4)
    const auto now = float(Time::now());
    // changeSymbol() calls this in each step, and this line lets through one call a second.
    if (now - lastSixiangDoingTick < 1) return;
    lastSixiangDoingTick = now;
    if (curHero7SiXiangType == Burning) {
        const List<Object*> monsters = Helper::getMonsterInMyCircle(object(), kHeroMiddle, 5.2f);
        for (const Object* monster : monsters)
            if (BuffManager* buffs = monster->get<BuffManager>()) addStacks(*buffs, BUFF::ZHUOSHAO);
    } else if (curHero7SiXiangType == Healing && Hero7FangHuZhaoGameObject) {
        for (const Object* summon : summonsOf(*this)) {
            NpcStatus& unit = summon->need<NpcStatus>();
            // 950 of 1000 would become 1010 with 6 percent more, so it is cut to 1000.
            unit.HP = std::min(unit.MAXHP, unit.HP + std::trunc(unit.MAXHP * 0.06));
        }
        heal(float(getMaxHp()) * 0.06f);
    }
}

void charStatus::walkDuZhaoZe() {
    // Laid at his position and not hung on him as hangOn() would do.
    Object* cloud = FactroyManager::CreactSkillBullet("buff_zhangqi_41402", object().position(), 0, true);
    if (!cloud) return;
    const skillbuff& row = SD::skillbuff_dic.at(BUFF::ZHANGQI);
    if (simpleButtleControll* hits = cloud->get<simpleButtleControll>()) {
        hits->hate = game.fightCtrl->attonHateByFightLv(row.getHate());
        hits->buff = BUFF::ZHONGDU;
        // The stacks come from art 41402 if he wears it, else from 41405.
        hits->addbuffLay = countOf(ShenTongCtrl::getEquipXinFaAtton(ShenTongCtrl::hasEquipXinfa(41402) ? 41402 : 41405));
        const int luck = getAddAttr(AttrType::ATTR_72401);
        if (luck > 0 && Global::byChance(luck)) ++hits->addbuffLay;
    }
    FactroyManager::Despawn(cloud, float(row.effectTime));
}

// ---- In the order of the step ------------------------------------------------------------------------------------

Step giveForTime(charStatus& hero) {
    // Asks for the buff each time, so it is given once and again only if it was lost.
    if (gift(Gift::EternalDay) && hero.buffs(BUFF::BUFF2021) < 1 && game.fightCtrl->flyTimes >= 600)
        addStacks(*hero.buffManager, BUFF::BUFF2021);
    return Step::GoOn;
}

Step actByConstellation(charStatus& hero) {
    // The first two gifts end the function here, and whatever other gifts the hero has are not
    // asked.
    if (gift(Gift::Scripture)) return callScripture(hero);
    if (gift(Gift::BloodPrice)) return payInBlood(hero);
    if (const int stacks = gift(Gift::SwordQiEachHalfMinute); stacks && passes(hero.last8630_5Tick, 30))
        addStacks(*hero.buffManager, BUFF::JIANQI, gainsDoubleSwordQi() ? 2 * stacks : stacks);
    // isPast() goes by the time since the game was started, and passes() by that of the battle: so these first come at once.
    const int stacks = gift(Gift::MuchSwordQiEachMinute);
    // Kept in a variable because two lines below need the answer, and asking isPast() again would
    // give false.
    const bool minute = stacks && isPast(hero.last8630_5Tick, 60);
    if (minute) addStacks(*hero.buffManager, BUFF::JIANQI, stacks);
    // A hero with both gifts of sword qi doubles it only right after the gain of a minute.
    if (gift(Gift::SwordQiRedoubles) && (!stacks || minute) && isPast(hero.last8630_1Tick, 300)) doubleStacks(hero, BUFF::JIANQI);
    if (gift(Gift::HealsAndWardsOff)) wardOffAndGatherThunder(hero);
    if (gift(Gift::FlowsWithWater)) flowWithWater(hero);
    return Step::GoOn;
}

Step actByConstellation2(charStatus& hero) {
    gainSwordQi(hero);
    if (gift(Gift::FormationOrbs)) letOrbFall(hero);
    if (gift(Gift::WoodenCover) && reaches(hero.lastHero7WanMuZheTianTick, 7)) renewCover(hero);
    if (gift(Gift::FourSymbols)) changeSymbol(hero);
    // The drops are pulled in every thirty seconds even when LVXING has reached its 60 stacks.
    if (gift(Gift::Traveller) && reaches(hero.lastHero10Exp, 30)) {
        pullAllDrops(hero);
        if (hero.buffs(BUFF::LVXING) < 60) addStacks(*hero.buffManager, BUFF::LVXING);
    }
    // Uses the same timer as the gift above, so one hero must not have both, or it would run at
    // double speed.
    if (gift(Gift::HeadWind) && reaches(hero.lastHero10Exp, 15)) {
        hero.heal(float(hero.getMaxHp()) * 0.02f);
        hero.freshHPSlider();
        Helper::showAddHpFx(hero.object());
        addStacks(*hero.buffManager, BUFF::NIFENGXING);
    }
    return Step::GoOn;
}

// Has no timer of its own for the auras, poison and sword qi, so how often it is called decides
// how fast the stacks grow.
void actEachSecond(charStatus& hero) {
    struct Aura {
        Gift stacks;
        int buff;
        float radius;
    };
    static constexpr Aura kAuras[] = {
        {Gift::FrostAura, BUFF::BINGSHUANG, 5.2f}, {Gift::FireAura, BUFF::ZHUOSHAO, 5.2f}, {Gift::BloodAura, BUFF::XIE, 5.4f}};
    for (const Aura& aura : kAuras) {
        // The gift's number is the stacks for each target and call; 0 means no such aura.
        const int stacks = gift(aura.stacks);
        if (!stacks) continue;
        // Each target is checked at its turn, since a Ref may have become empty and not everything
        // found carries buffs.
        for (const Ref<Object>& target : Helper::findTargetCircle(hero.object(), aura.radius))
            if (BuffManager* buffs = target ? target->get<BuffManager>() : nullptr) addStacks(*buffs, aura.buff, stacks);
    }
    if (gift(Gift::PoisonedSteps)) hero.walkDuZhaoZe();
    if (gift(Gift::SwordQiWhenWeak) && hero.HP / float(hero.getMaxHp()) < 0.2f) addStacks(*hero.buffManager, BUFF::JIANQI);
}
