#include "battle/skills/simpleAreButtleControll.h"
#include "battle/companions/NpcStatus.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/charStatus.h"
#include "battle/monsters/monsterStatus.h"
#include "core/Layers.h"
#include "core/effects/Effect.h"
#include "core/pure/Global.h"
#include "engine/object/Time.h"

static const Registered<simpleAreButtleControll> entry("simpleAreButtleControll");

void simpleAreButtleControll::made() { asMade = {skillBulletLayer, checktick, radiusLen, hate, reduceMoveSpeed, buff, buffHate}; }

void simpleAreButtleControll::shown() {
    shenBinSkillInfo = nullptr;        // also when it was only switched off and on again, as a bullet's
    if (use == object().useNumber()) return;
    use = object().useNumber();        // the last user's rows, owners and listeners are none of this one's
    skillBulletLayer = asMade.side;
    checktick = asMade.checktick;
    radiusLen = asMade.radiusLen > 0 ? asMade.radiusLen : baseRadiusLen;
    hate = asMade.hate;
    reduceMoveSpeed = asMade.reduceMoveSpeed;
    buff = asMade.buff;
    buffHate = asMade.buffHate;
    critical = 0;
    skillCfg = nullptr;
    npcSkillCfg = nullptr;
    monsterSta = nullptr;
    npcSta = nullptr;
    callback = nullptr;
    lastCallBackTick = callBackInterval = 0;
    skAtton = {};
}

void simpleAreButtleControll::step() {
    flyTimes += Time::delta();
    if (flyTimes - lastCheckTick < checktick - Time::kStep / 2) return;    // steps don't add up exactly
    if (skillCfg && skillCfg->id == 40502 && gift(Gift::SwordQiForBolts)) ++fightHero()->num8785times;  // it counts as a bolt
    doAttack();
    lastCheckTick = flyTimes;
}

void simpleAreButtleControll::doAttack() {
    if (circleCollider2D) CheckMonster(object().position(), radiusLen);
}

void simpleAreButtleControll::CheckMonster(Vec2, float radius) {
    if (!fightHero()) return;
    if (skillBulletLayer == "Player") strikeEnemies(radius);
    else if (skillBulletLayer == "Enemy") strikeHeroSide(radius);
}

// ---- The hero's zones --------------------------------------------------------------------------------------------

void simpleAreButtleControll::strikeEnemies(float radius) {
    eachWithin(object().position(), radius, On::Monster, [&](Object& enemy) {
        if (enemy.tag != "Enemy") return;
        if (monsterStatus* monster = enemy.get<monsterStatus>()) {
            if (monster->HP > 0) strike(*monster);
            afflict(*monster);
        } else if (NpcStatus* npc = enemy.get<NpcStatus>(); npc && npc->HP > 0) {
            strike(*npc);
            afflict(*npc);
        }
    });
}

template <class Unit>
void simpleAreButtleControll::strike(Unit& unit) {
    constexpr bool isMonster = std::is_same_v<Unit, monsterStatus>;
    charStatus& hero = *fightHero();
    Effect::hitUnit(object(), unit);
    tellListener();
    const auto deal = [&](skillAtton element, bool area) {
        const int draw = Global::RDInt(1, 100);
        HeroHit{hate, skillCfg, shenBinSkillInfo, npcSkillCfg, element, area}.deal(unit, draw <= getHeroCritical());
    };
    hero.addHateNumber();
    deal(isMonster ? skillAtton{} : skAtton, true);    // without skAtton on monsters
    const bool repeats = repeatsSome();
    if (repeats && (isWater(skillCfg) || isTalisman(skillCfg)) && Global::byChance(15)) {
        hero.addHateNumber();
        deal(skAtton, false);
    }
    if (!isMonster && !repeats) return;  // on an NPC the combo needs the same gift
    if (const int combo = hero.getLianJIRate(); combo > 0 && Global::byChance(combo)) {
        deal(skAtton, false);
        hero.addHateNumber();
    }
}

void simpleAreButtleControll::tellListener() {
    const auto now = float(Time::now());
    if (!callback || (callBackInterval > 0 && now - lastCallBackTick < callBackInterval)) return;
    if (callBackInterval > 0) lastCallBackTick = now;
    const auto running = callback;     // it may end this zone, and the next user's begins at once
    running();
}

static void freeze(monsterStatus& monster) { monster.setBinDong(0); }
static void freeze(NpcStatus& npc) { npc.setBinDong(); }

// The zone's buff, frost and slowing: also for a monster that was dead before, but not for such an NPC. Enough frost by
// 40201, or ten stacks of chill by anything, freeze. That takes three stacks of the frost; a bullet takes all that it needed.
template <class Unit>
void simpleAreButtleControll::afflict(Unit& unit) {
    BuffManager& buffs = *unit.buffManager;
    if (buff != BUFF::NONE) buffs.addBuff(buff, buffHate, 0, {}, {});
    if (skillCfg && skillCfg->id == 40201 && unit.HP > 0 && buffs.getBuffNum(BUFF::BINGSHUANG) >= skillCfg->getCastEffect()) {
        const int stays = fightHero()->getAddAttr(AttrType::ATTR_72201);
        if (!unit.isBinDong && (stays < 1 || !Global::byChance(stays))) buffs.removeBuff(BUFF::BINGSHUANG, 3);
        freeze(unit);
    }
    if (buffs.getBuffNum(BUFF::HANYI) >= 10) {
        buffs.removeBuff(BUFF::HANYI, 10);
        freeze(unit);
    }
    if (reduceMoveSpeed > 0) unit.maxSpeed *= 1 - float(reduceMoveSpeed) / 100;
}

// ---- Zones of enemies --------------------------------------------------------------------------------------------

// About the middle of its circle, as that is what its red mark covers.
void simpleAreButtleControll::strikeHeroSide(float radius) {
    eachWithin(circleCollider2D->centre(), radius, On::Player, [&](Object& one) {
        if (charStatus* hero = one.get<charStatus>()) {
            if (hero->HP > 0) hero->onDamage(hate, monsterSta ? &monsterSta->object() : npcSta ? &npcSta->object() : nullptr);
        } else if (NpcStatus* npc = one.get<NpcStatus>()) {    // this spares all of type PET, also summons that bullets hurt
            npc->OnDamage(double(hate), false, skillCfg, shenBinSkillInfo, npcSkillCfg, skAtton);
        }
    });
}
