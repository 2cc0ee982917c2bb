#include "battle/skills/simpleButtleControll.h"
#include "battle/companions/NpcStatus.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/HeroSteps.h"
#include "battle/hero/MingZuo.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "core/FactroyManager.h"
#include "core/effects/Effect.h"
#include "core/pure/Global.h"
#include "engine/object/Time.h"
#include "state/Player.h"

static const Registered<simpleButtleControll> entry("simpleButtleControll");

// ---- One shot after the other ------------------------------------------------------------------------------------

void simpleButtleControll::made() { asMade = {skillBulletLayer, hitName, throughNumbber, hate}; }

void simpleButtleControll::shown() {
    if (use != object().useNumber()) beginAnew();
    clear();                           // again: a hit whose listener put the bullet back is counted after that
}

void simpleButtleControll::hidden() { clear(); }

// What the last user of a pooled bullet left would otherwise work on: splitting, healing, foreign rows.
void simpleButtleControll::beginAnew() {
    use = object().useNumber();
    skillBulletLayer = asMade.side;
    hitName = asMade.hitName;
    throughNumbber = asMade.through;
    hate = asMade.hate;
    critical = addbuffLay = addbuffLay1 = randBuffTimes = 0;
    monsterSta = nullptr;
    npcSta = nullptr;
    skillCfg = nullptr;
    monsterSkillCfg = nullptr;
    npcSkillCfg = nullptr;
    callback = nullptr;
    callback2 = nullptr;
    throughEndAC = nullptr;
}

void simpleButtleControll::clear() {
    windowReflexNeedRand = true;
    skAtton = {};
    isJustBinDong = isReflex = isWindowReflex = isHero7SKill = false;
    haveThroughNumber = 0;
    hero8Skill = nullptr;
    shenbin40202 = nullptr;
    shenBinSkillInfo = nullptr;
    buffFromFightNpc.reset();
    listBuffRand.clear();
    listBuffToAdd.clear();
    lastCallBackTick = callBackInterval = 0;
    buff = buff1 = BUFF::NONE;
    buffHate = buffHate1 = 0;
}

void simpleButtleControll::setJustBinDong(float _attonJustBingDongTimes) {
    isJustBinDong = true;
    attonJustBingDongTimes = _attonJustBingDongTimes;
}

// ---- Whom it touches ---------------------------------------------------------------------------------------------

void simpleButtleControll::touched(const Touch& touch) {
    Object& other = touch.object();
    if (!fightHero()) return;
    if (skillBulletLayer == "Enemy") {
        if (other.name() == "Player") hitHero(other);
        else if (other.tag == "zhaoHuanNpc" || other.tag == "fightNPC") hitSummon(other);
    } else if (skillBulletLayer == "Player" && other.tag == "Enemy") {
        const Vec2 from = other.position();
        if (hitEnemy(other) && isReflex) bounce(object().position() - from);
    }
}

bool simpleButtleControll::hitEnemy(Object& enemy) {
    monsterStatus* monster = enemy.get<monsterStatus>();
    if (!monster) {
        NpcStatus* npc = enemy.get<NpcStatus>();
        return !npc || strike(*npc);
    }
    if (isJustBinDong) {
        if (monster->HP <= 0) return true;
        Effect::hitUnit(object(), *monster);
        monster->setBinDong(attonJustBingDongTimes);
        giveBuffs(*monster);           // those that perks have put on this bullet
        return true;
    }
    if (!hitName.empty()) FactroyManager::Despawn(FactroyManager::CreactSkillBullet(hitName, enemy.position(), 0, true), 2);
    return strike(*monster);
}

void simpleButtleControll::dealNpcBeenDamage(NpcStatus& npc) { strike(npc); }

// ---- Monsters and NPC enemies: much the same, under rules that differ here and there -----------------------------

static void freeze(monsterStatus& monster) { monster.setBinDong(0); }
static void freeze(NpcStatus& npc) { npc.setBinDong(); }
template <class Unit> constexpr bool isMonster = std::is_same_v<Unit, monsterStatus>;

template <class Unit>
bool simpleButtleControll::strike(Unit& unit) {
    if (unit.HP > 0) {
        charStatus& hero = *fightHero();
        Effect::hitUnit(object(), unit);
        if (hero8Skill) hero8Skill->changeRot();
        if (shenbin40202) shenbin40202->changeRot();
        const skillAtton element = unit.isBinDong && skillCfg ? onFrozen(unit) : skAtton;
        const auto deal = [&] {
            const int draw = Global::RDInt(1, 100);
            HeroHit{hate, skillCfg, shenBinSkillInfo, npcSkillCfg, element}.deal(unit, draw <= getHeroCritical(unit));
        };
        const auto again = [&] { deal(), hero.addHateNumber(); };
        const bool bringsMist = buff == BUFF::NPC_BINGWU;      // a river freezes those in its mist: it lies before the hit
        if (bringsMist) giveBuffs(unit);
        hero.addHateNumber();
        deal();
        if (repeatsSome()) {
            const bool water = isWater(skillCfg);
            const bool surely = water && !isMonster<Unit>;
            if (surely || ((water || isTalisman(skillCfg)) && Global::byChance(15))) again();
        }
        if (const int combo = hero.getLianJIRate(); combo > 0 && Global::byChance(combo)) again();
        if (isHero7SKill && unit.HP <= 0) gainForGood(hero, AttrType::HERO7_SKILL_ADDRATE, 1);
        if (!bringsMist) giveBuffs(unit);
        if (skillCfg && skillCfg->id == 40201 && unit.HP > 0) burstFrost(unit);
    }
    return tellListeners() && counted();       // also for one that was dead before
}

// ---- Frozen ones: what the hit gains, and what breaks the ice ----------------------------------------------------

static void breakIce(auto& unit, const charStatus& hero) {
    const int holds = hero.getAddAttr(AttrType::ATTR_72202);
    if (holds < 1 || !Global::byChance(holds)) unit.setunBinDong();
}

static void addUnlessOver(BuffManager& unit, int buff, int stacks) {
    if (unit.getBuffNum(buff) <= stacks) unit.addBuff(buff, 0, 0, {}, {});
}

// Shards fly from the hero through the frozen one.
static void shootShards(const charStatus& hero, Vec2 towards) {
    const Vec2 from = hero.object().position();
    if (IPlayerSkill* shards = castSkill(42901, from, (towards - from).degrees()))
        FactroyManager::Despawn(&shards->object(), float(SD::skillInfo_Dic.at(42901).ContinueTime / 1000));  // whole seconds
}

// Percent that bursting ice hurts more.
static float shattering(const charStatus& hero) { return float(std::max(0, hero.getAddAttr(AttrType::ATTR_722201))); }

// What it sets for a monster stays on the bullet until that is armed anew, also for hits on others.
template <class Unit>
skillAtton simpleButtleControll::onFrozen(Unit& unit) {
    charStatus& hero = *fightHero();
    if (shenbin40202) {
        // Its row names a factor, that of 40207 below a percentage.
        const float times = float(skillCfg->getCastEffect()) * (1 + shattering(hero) / 100);
        bool breaks = !gift(Gift::SparesIce);
        if constexpr (isMonster<Unit>) {
            setSkAtton(XI::SHUI, hero.isHero19BianSheng ? 100000 : times * 100);   // percent: a thousandfold in his other form
            if (gift(Gift::IceGathers)) addUnlessOver(*hero.buffManager, BUFF::QUANXIATTON, 99);
            if (gift(Gift::IceWeakens) && hero.isHero19BianSheng) addUnlessOver(*unit.buffManager, BUFF::SHUIXIYISHANG, 6);
            if (gift(Gift::FullMoon)) addUnlessOver(*hero.buffManager, BUFF::BAOSHANG, 499);
            breaks = breaks && !gift(Gift::IceGathers);
        }
        if (breaks) breakIce(unit, hero);
        if (gift(Gift::Shards)) shootShards(hero, unit.object().position());
        if (!isMonster<Unit>) return {XI::BUFF, (times - 1) * 100};
    } else if (isMonster<Unit> && skillCfg->id == 40207) {
        setSkAtton(XI::SHUI, float(skillCfg->getCastEffect()));
        if (!gift(Gift::SparesIce)) breakIce(unit, hero);
    }
    return skAtton;
}

// Enough frost on an enemy freezes it and hits it once more. One that is frozen already keeps its frost.
template <class Unit>
void simpleButtleControll::burstFrost(Unit& unit) {
    const int needed = skillCfg->getCastEffect();
    if (unit.buffManager->getBuffNum(BUFF::BINGSHUANG) < needed) return;
    if (!unit.isBinDong) {
        const int stays = fightHero()->getAddAttr(AttrType::ATTR_72201);
        if (stays < 1 || !Global::byChance(stays)) unit.buffManager->removeBuff(BUFF::BINGSHUANG, needed);
    }
    freeze(unit);
    HeroHit{hate, skillCfg, shenBinSkillInfo, npcSkillCfg, {XI::BUFF, shattering(*fightHero())}}.deal(unit, false);
}

// ---- Buffs -------------------------------------------------------------------------------------------------------

// A burning soul catches one more enemy near the hero.
static void spreadBurningSoul(const Shared<npcInfo>& owner) {
    if (!owner || !Global::byChance(toInt(getShenTongEffect(*owner, 7104001, 1)))) return;
    for (const Ref<Object>& target : Helper::findTargetCircle(fightHero()->object(), 7)) {
        BuffManager* buffs = target->get<BuffManager>();
        if (buffs && buffs->getBuffNum(BUFF::NPC_ZHUOHUN) == 0) return buffs->addBuff(BUFF::NPC_ZHUOHUN, 0, 0, owner, {});
    }
}

template <class Unit>
void simpleButtleControll::giveBuffs(Unit& unit) {
    BuffManager& buffs = *unit.buffManager;
    const auto give = [&](int id, int64_t value, int stacks) {
        if (id == BUFF::NONE) return;
        if (stacks < 1 && id == BUFF::BINGDONG) freeze(unit);  // a number of stacks only lays the buff
        buffs.addBuff(id, value, 0, buffFromFightNpc, {}, std::max(1, stacks));
    };
    give(buff, buffHate, addbuffLay);
    if (isMonster<Unit> && buff == BUFF::NPC_ZHUOHUN && addbuffLay < 1) spreadBurningSoul(buffFromFightNpc);
    give(buff1, buffHate1, addbuffLay1);
    giveListed(buffs);
}

void simpleButtleControll::giveListed(BuffManager& buffs) {
    for (const int id : listBuffToAdd) {
        if (id == BUFF::JIANQI) fightHero()->buffManager->addBuff(id, 0, 0, {}, {});
        else buffs.addBuff(id, 0, 0, buffFromFightNpc, {});
    }
    for (int i = 0; i < randBuffTimes && !listBuffRand.empty(); ++i)
        buffs.addBuff(listBuffRand[Global::RDInt(0, listBuffRand.count() - 1)], 0, 0, {}, {});
}

// ---- After a hit -------------------------------------------------------------------------------------------------

// A listener may end this bullet, and the next shot may be made of it at once: so it is taken out while it runs.
template <class Listener, class... Told>
void simpleButtleControll::tell(Listener& listener, Told&... told) {
    if (!listener) return;
    const uint32_t now = use;
    Listener running = std::exchange(listener, nullptr);
    running(told...);
    if (use == now && !listener) listener = std::move(running);
}

bool simpleButtleControll::tellListeners() {
    const uint32_t now = use;
    const auto time = float(Time::now());
    if (callBackInterval <= 0 || time - lastCallBackTick >= callBackInterval) {
        if (callBackInterval > 0) lastCallBackTick = time;
        tell(callback);
    }
    if (use == now) tell(callback2, *this);
    return use == now;                                 // else it flies for somebody else by now
}

bool simpleButtleControll::counted() {
    if (++haveThroughNumber < throughNumbber) return true;
    const bool justSpent = haveThroughNumber == std::max(1, throughNumbber);
    if (skillCfg) FactroyManager::Despawn(&object());  // those of weapons, monsters and NPCs fly on
    if (justSpent) tell(throughEndAC);
    return false;
}

// ---- The hero's side ---------------------------------------------------------------------------------------------

static Object* attacker(const Ref<monsterStatus>& monster, const Ref<NpcStatus>& npc) {
    return monster ? &monster->object() : npc ? &npc->object() : nullptr;
}

void simpleButtleControll::hitHero(Object& player) {
    if (charStatus* hero = player.get<charStatus>()) {
        Effect::hit(object(), player.position() + Vec2{0, 1});
        hero->onDamage(hate, attacker(monsterSta, npcSta));
        BuffManager& buffs = *hero->buffManager;
        if (buff != BUFF::NONE) buffs.addBuff(buff, buffHate, 0, {}, {}, std::max(1, addbuffLay));
        if (buff1 != BUFF::NONE) buffs.addBuff(buff1, buffHate1, 0, {}, {}, std::max(1, addbuffLay1));
        giveListed(buffs);
    }
    spendOnHeroSide();
}

void simpleButtleControll::hitSummon(Object& summon) {
    if (NpcStatus* npc = summon.get<NpcStatus>()) npc->onZhaoHuanDamage(hate);
    spendOnHeroSide();
}

// Only a bullet that its monster's row names ends here when it is spent: whatever else strikes is taken back by its script.
void simpleButtleControll::spendOnHeroSide() {
    ++haveThroughNumber;
    if (monsterSkillCfg && !monsterSkillCfg->buttlePre.empty() && haveThroughNumber >= throughNumbber) FactroyManager::Despawn(&object());
}

// ---- Bouncing ----------------------------------------------------------------------------------------------------

static float mirrored(float degrees, Vec2 across) {
    const float length = across.length();
    const Vec2 normal = length > 1e-5f ? across / length : Vec2{};
    const Vec2 heading = Vec2::towards(degrees);
    return (heading - normal * (2 * heading.dot(normal))).degrees();
}

void simpleButtleControll::bounce(Vec2 across) { object().setAngle(mirrored(object().angle(), across)); }

void simpleButtleControll::setIsWindowReflex(bool needRand) {
    isWindowReflex = true;
    windowReflexNeedRand = needRand;
    cancel("edges");                   // some are set up again in flight
    repeat("edges", 0, Time::kStep, [this] { windowReflexUpdate(); });
}

void simpleButtleControll::windowReflexUpdate() {
    flyTimes += Time::kStep;
    if (!isWindowReflex || flyTimes - lastCheckReflexTickl <= 0.1f) return;
    lastCheckReflexTickl = flyTimes;
    const Vec2 at = object().position(), low = battleField.view.low(), high = battleField.view.high();
    if (at.x > low.x && at.x < high.x && at.y > low.y && at.y < high.y) return;
    const Vec2 edge{clamp(at.x, low.x, high.x), clamp(at.y, low.y, high.y)};
    constexpr float kDegrees = 57.29578f;
    object().setAngle(mirrored(object().angle(), at - edge) + (windowReflexNeedRand ? Global::RDFloat(-0.05f, 0.05f) * kDegrees : 0));
    object().setPosition(edge);
}
