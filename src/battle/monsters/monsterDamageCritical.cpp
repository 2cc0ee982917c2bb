/*
 * Works out how much harder a critical hit strikes, kills ordinary foes at once, and sets off the
 * counter-strike's burst. calDoubleDamage makes a Hit of its own, lets the rules of criticalHit
 * add percent to its `more`, and multiplies the damage by 1.5 plus that sum. mayKillAtOnce only
 * tells whether a kill is possible; HandleInstantKill makes the roll and keeps the time of the
 * last kill by chance in fightState. The monsterStatus methods pass their work on to Foe.
 */
#include "battle/companions/npcSkill7005001.h"
#include "battle/monsters/SharedRules.h"
#include "battle/skills/simpleButtleControll.h"
#include "core/FactroyManager.h"
#include "core/pure/Global.h"

// Hits that do more than their damage: critical ones, instant kills, and the counter-strike.

namespace {

// ---- What a critical hit adds: percent, beside the usual 50 ------------------------------------------------------------

template <int p>
void add(Hit& hit) { hit.more += p; }
// Hit::follow sets hit.rule before it calls `then`, so one function serves many rules, each with
// the number that it names.
void addAttribute(Hit& hit) { hit.more += float(hit.attr(hit.rule->attribute)); }
void addGift(Hit& hit) { hit.more += float(given(hit)); }
void addWeapon(Hit& hit) { hit.more += hit.weaponValue(hit.rule->weapon); }

void addJue(Hit& hit) { hit.more += hit.jueValue(hit.rule->jue); }

// These all add to `more`, so their order among themselves doesn't matter. Effect 23 grows as
// health falls: at a quarter it adds 200 - 2 * 25 = 150, at full health 0.
constexpr Rule kFirst[] = {
    {.xi = Of::Breath, .jue = 210, .then = addJue},
    {.xi = Of::Sword, .jue = 2101, .then = addJue},
    {.xi = Of::Fire, .jue = 2102, .then = addJue},
    {.xi = Of::Water, .jue = 2103, .then = addJue},
    {.xi = Of::Wood, .jue = 2104, .then = addJue},
    {.xi = Of::Thunder, .jue = 2105, .then = addJue},
    {.gift = Gift::SwordCriticalDamage, .xi = Of::Sword, .then = addGift},
    {.gift = Gift::SwordCriticalDamageOnNpcs, .xi = Of::Sword, .against = Against::Npcs, .then = addGift},
    {.gift = Gift::CriticalDamage, .then = addGift},
    {.gift = Gift::DragonCriticalDamage, .ids = {4050140, 40501}, .then = addGift},
    {.attribute = 3201, .then = addAttribute},
    {.xi = Of::Sword, .attribute = 712101, .then = addAttribute},
    {.xi = Of::Water, .attribute = 712201, .then = addAttribute},
    {.xi = Of::Fire, .attribute = 712301, .then = addAttribute},
    {.xi = Of::Wood, .attribute = 712401, .then = addAttribute},
    {.xi = Of::Thunder, .attribute = 712501, .then = addAttribute},
    {.gift = Gift::FlameCriticalDamage, .ids = {40304}, .then = addGift},
    {.gift = Gift::DeadlyMarks, .then = [](Hit& hit) { hit.more += float(hit.own(BUFF::ZHIMING)) * 0.03f; }},  // 0.03 percent each
    {.weapon = 320, .then = addWeapon},
    {.weapon = 324, .then = addWeapon},
    {.weapon = 326, .then = addWeapon},
    {.weapon = 371, .then = addWeapon},
    {.weapon = 335, .then = add<500>},
    {.weapon = 336, .then = add<500>},
    {.weapon = 329, .then = addWeapon},
    {.weapon = 331, .then = addWeapon},
    {.own = BUFF::LVXING, .then = [](Hit& hit) { hit.more += float(10 * hit.own(BUFF::LVXING)); }},
    {.effect = 23, .then = [](Hit& hit) { hit.more += float(200 - 2 * toInt(hit.health() * 100)); }},
    {.name = "talisman", .then = [](Hit& hit) {
        // A talisman's own 3201 comes on top of the hero's. When a buff strikes critically there
        // is no skill, and the rule adds nothing.
        const auto& skills = hit.hero.sksys;
        if (hit.skill && skills && skills->isFuFaSkill(hit.id)) hit.more += skills->getFuFaSkill(hit.id)->getAttr(AttrType::ATTR_3201);
    }},
    {.own = BUFF::NPC_LEIGUANG, .then = [](Hit& hit) {
        // This buff is on the hero, so its giver is looked up there and not on the foe.
        if (const npcInfo* npc = giver(hit.heroBuffs, BUFF::NPC_LEIGUANG)) hit.more += float(getShenTongEffect(*npc, 7101002, 1));
    }},
    {.own = BUFF::NPC_JIANZHENG, .then = [](Hit& hit) { if (hit.fight.curFightNpc) hit.more += float(npcSkill7005001::addCricleHate); }},
};

// A foe with this buff is spared what the rules above bring beyond 200 percent.
constexpr Rule kSpared[] = {{.on = BUFF::MONSTER_AVOID_BAOSHANG, .then = [](Hit& hit) { hit.more = std::min(hit.more, 200.0f); }}};

// Weapons 351 to 360 are five pairs: an odd one and the next. Both must be worn beside the main weapon.
bool hasPair(const Striker&) {
    // 351 goes with 352, 353 with 354, up to 359 with 360. One pair is enough for the rule to
    // count; its `then` adds 30 for each.
    for (int weapon = 351; weapon <= 359; weapon += 2)
        if (shenBinCtrl::getHasEquipedInBeiBao(weapon) && shenBinCtrl::getHasEquipedInBeiBao(weapon + 1)) return true;
    return false;
}

// The first attribute is only a switch: it adds one percent for each stack of burning on the foe,
// not its own value.
constexpr Rule kAlways[] = {           // also on those that are spared
    {.attribute = 739938, .then = [](Hit& hit) { hit.more += float(hit.on(BUFF::ZHUOSHAO)); }},
    {.attribute = 729939, .then = addAttribute},
    {.own = BUFF::WUQING, .then = [](Hit& hit) { hit.more += float(2 * hit.own(BUFF::WUQING)); }},
    {.own = BUFF::BAOSHANG, .then = [](Hit& hit) { hit.more += 1.5f * float(hit.own(BUFF::BAOSHANG)); }},
    {.attribute = 729952, .then = addAttribute},
    {.gift = Gift::RipeCriticals, .then = [](Hit& hit) {
        // The half is taken in whole numbers: a chance of 61 gives 161 / 2 = 80.
        const int chance = hit.xi == XI::NONE ? hit.hero.getCritical() : ShenTongCtrl::getShenTongCritical(hit.skill);
        hit.more += float((chance + 100) / 2);
    }},
    {.name = "equipment tower", .when = [](const Striker&) { return bool(TowerBonus::current); },
     .then = [](Hit& hit) { hit.more += float(TowerBonus::current->getCopyGiftFunctionParam(2).first); }},
    {.attribute = 729942, .then = addAttribute},
    {.name = "pet 17", .when = [](const Striker&) { return isDiaoYuShePet(game); }, .then = add<15>},
    {.name = "pairs of weapons", .when = hasPair, .against = Against::Monsters, .then = [](Hit& hit) {
        for (int weapon = 351; weapon <= 359; weapon += 2)
            if (shenBinCtrl::getHasEquipedInBeiBao(weapon) && shenBinCtrl::getHasEquipedInBeiBao(weapon + 1)) hit.more += 30;
    }},
    {.own = BUFF::HUNMO, .then = [](Hit& hit) { hit.more += float(10 * hit.own(BUFF::HUNMO)); }},
};

// The order matters, since kSpared caps the sum where it stands. With 350 from kFirst and 15 from
// kAlways a spared foe takes 1.5 + 2.15 = 3.65 times the damage, another 5.15 times.
constexpr Rules kChapters[] = {kFirst, kSpared, kAlways};

// Percent, by equipment. The first effect that is worn counts, not the best.
int killChance(const charStatus& hero) {
    // Effects 52 and 741 together give 3, not 10, since 741 is asked last.
    const AttrTable& effects = hero.zhuangbeiBuff;
    if (effects.has(52) || effects.has(80) || effects.has(208) || effects.has(216)) return 3;
    if (effects.has(248)) return effects.has(407) ? 8 : 5;
    return effects.has(74) ? 5 : effects.has(741) ? 10 : 0;
}
constexpr int kKillingSkill = 140104;  // it always kills

}  // namespace

// Hit::follow knows this book by its address and lets the breakdown hear its rules even inside
// another hit.
Book criticalHit(kChapters);

// With 60 in `more`, 1000 becomes 1000 * 2.1 = 2100. Only `more` is read from the hit, so a
// critical rule that changed the factor would do nothing to the result.
double Foe::calDoubleDamage(double damageVal, const skillConfig* skillcfg) const {
    Hit hit(*this, skillcfg, skillcfg ? skillcfg->id : 0, ShenTongCtrl::GetShenTongXi(skillcfg));
    hit.follow(criticalHit);
    return damageVal * double(1.5f + hit.more / 100);
}

bool mayKillAtOnce(const Striker& by) { return by.id == kKillingSkill || killChance(by.hero) > 0; }

// Takes all hit points of an ordinary foe. The hit goes on and finds the foe without any.
void Foe::HandleInstantKill(const skillConfig* skcfg) const {
    charStatus& chinfo = *game.fightCtrl->chinfo;
    constexpr float kPause = 0.48888f;     // s, for all foes together
    if (skcfg && skcfg->id == kKillingSkill) {
        // For this skill neither chance nor pause holds, and its kill starts no pause and brings
        // none of the extras below.
        HP = 0;
        return;
    }
    const auto now = float(Time::now());
    // The pause is asked first, so no roll is made during it. A failed roll doesn't start a new
    // pause.
    if (now - fightState.lastMiaoShaTick < kPause || !Global::byChance(killChance(chinfo))) return;
    fightState.lastMiaoShaTick = now;
    HP = 0;
    if (chinfo.zhuangbeiBuff.has(208)) addStacks(*chinfo.buffManager, BUFF::FIREZENGYI);
    if (chinfo.zhuangbeiBuff.has(216)) chinfo.RestorePercentHp(float(chinfo.getZhuangBeiAttr(216)));
    if (chinfo.zhuangbeiBuff.has(248)) setOff(*this, "SkillObject_ZhuqueZhihuo");
}

void Foe::DaJiZhengDang(int hate) const {
    Object* burst = FactroyManager::CreactSkillBullet("buff_daji5", object.position(), 0, true);
    if (!burst) return;
    if (simpleButtleControll* hits = burst->get<simpleButtleControll>()) {
        hits->skillCfg = &SD::skillInfo_Dic.at(50000);  // the counter-strike's own row
        hits->critical = 0;
        // Half in whole numbers: 101 gives 50.
        hits->hate = hate / 2;
    }
    FactroyManager::Despawn(burst, 0.6f);
}

// A Foe refers to the monster's own HP, so what it changes there outlasts this temporary one.
double monsterStatus::calDoubleDamage(double damage, const skillConfig* skillcfg) { return Foe(*this).calDoubleDamage(damage, skillcfg); }
// The charStatus passed in isn't read; Foe takes the hero from fightCtrl.
void monsterStatus::HandleInstantKill(charStatus&, const skillConfig* skcfg) { Foe(*this).HandleInstantKill(skcfg); }
void monsterStatus::DaJiZhengDang(int hate) { Foe(*this).DaJiZhengDang(hate); }
