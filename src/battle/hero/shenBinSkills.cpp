#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/FightState.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ModeBonuses.h"
#include "battle/hero/ShenBinSkill.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/newFabaoSkill.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/monsters/monsterStatus.h"
#include "core/FactroyManager.h"
#include "core/Layers.h"
#include "core/SceneHelper.h"
#include "core/Targets.h"
#include "core/pure/Global.h"
#include "engine/base/Log.h"
#include "engine/object/Time.h"

// What divine weapons do in a battle.

namespace shenBinCtrl {

// ---- Worn in this fight ------------------------------------------------------------------------------------------

const shenbinAttr* getEquipShenBinAtt(int sbid) {
    return game.fightCtrl ? game.fightCtrl->dicShenBingAttr.find(sbid) : smallShenBin::getEquipShenBinAtt(sbid);
}
bool hasEquipShenBin(int sbid) { return getEquipShenBinAtt(sbid) != nullptr; }
float effect1(int sbid) {
    const shenbinAttr* weapon = getEquipShenBinAtt(sbid);
    return weapon ? weapon->effect1 : 0;
}
int jue(int id) {
    const jueShenBinDoing* running = fightState.dicJueDoing.find(id);
    return running ? toInt(running->attr.effect1) : 0;
}

Shared<shengbinLV> getEquipShenBinLv(int sbid) {
    for (const Shared<shengbinLV>& copy : game.fightCtrl->listShenBingLv)
        if (getShenBinInfo(*copy).id == sbid) return copy;
    return {};
}
const shenbing_skillInfo& getEquipedMianSkillInfo() { return getShenBinInfo(*game.fightCtrl->listShenBingLv[0]); }

template <class Visit>
static void eachJue(Visit&& visit) {  // the first one worn counts as the main weapon, whatever its type
    const List<Shared<shengbinLV>>& worn = game.fightCtrl->listShenBingLv;
    for (int i = 1; i < worn.count(); ++i)
        if (const shenbing_skillInfo& row = getShenBinInfo(*worn[i]); row.type == 2) visit(row);
}
int getEquipJueNumber() {
    int count = 0;
    eachJue([&](const shenbing_skillInfo&) { ++count; });
    return count;
}

// ---- Time, energy, damage ----------------------------------------------------------------------------------------

constexpr int kGuiYiHuan = 70102;  // treasure formation that makes weapons last half as long again
static bool formationRuns() {
    const Ref<newFabaoSkill>& treasures = game.fightCtrl->chinfo->fabaoExSys;
    return treasures && treasures->getFaZhengIsDoing(kGuiYiHuan);
}

float getMianContinueMiao() {
    auto seconds = float(getEquipedMianSkillInfo().ContinueTime / 1000);
    if (hasEquipShenBin(304)) seconds *= 1 + effect1(304) / 100;
    if (formationRuns()) seconds *= 1.5f;
    if (GuildBonus::current) seconds *= GuildBonus::current->GetShenbingExtraTime();
    return seconds;
}

static bool isAlwaysReady() {          // needs no energy, only 10 s from one use to the next
    const int readyWeapon = gift(Gift::ReadyWeapon);   // a weapon id
    return (readyWeapon && hasEquipShenBin(readyWeapon)) || hasEquipShenBin(322);
}

bool countsBeside(int weapon, int jues) {
    if (weapon == 309) return gift(Gift::LoneTassel) || jues == 0;
    return weapon != 310 || jues == 1;
}

// Cooldown points shorten the wait for the cooldown and for the energy alike: a weapon needs both, and the energy mostly comes last.
static float shareOfWait() {
    const int jues = getEquipJueNumber();
    float less = 0;
    for (const int weapon : {308, 309, 310, 311, 116, 117, 118})  // all whose rows give such points, attribute 9005
        if (countsBeside(weapon, jues)) less += effect1(weapon);
    less += float(gift(Gift::WeaponCooldown));
    return 1 - less / (less + 200);
}

float getMaxCD() {
    if (isAlwaysReady() || hasEquipShenBin(122)) return 10;
    if (hasEquipShenBin(348)) return 20;
    const float seconds = std::max(0.0f, shareOfWait() * float(getEquipedMianSkillInfo().cd)) / 1000;
    return hasEquipShenBin(341) ? std::min(seconds, 25.0f) : seconds;
}

float getMaxPower() {
    if (isAlwaysReady() || hasEquipShenBin(341)) return 0;
    if (hasEquipShenBin(122)) return 10;               // next to POWERNEED that is nothing
    const float less = float(gift(Gift::WeaponEnergy)) + effect1(312);
    return (100 - less) * POWERNEED / 100 * shareOfWait();
}

float getShenBinHate(const shenbing_skillInfo& row, const Shared<shengbinLV>&) {
    float more = effect1(row.id);
    for (const int weapon : {313, 322, 341}) more += effect1(weapon);  // those that strengthen the main weapon, not themselves
    float damage = (1 + more / 100) * float(row.getHate()) * (1 + float(game.fightCtrl->chinfo->getAttackAtton()) / 100);
    if (hasEquipShenBin(308)) damage *= 0.5f;
    if (hasEquipShenBin(314)) damage *= 0.1f;
    return float(toInt(damage));
}

// ---- Skills ------------------------------------------------------------------------------------------------------

namespace {

float share(const charStatus& hero, float percent) { return percent / 100 * float(hero.getMaxHp()); }

void showOnHero(const std::string& bullet, float seconds) {
    Object* effect = FactroyManager::CreactSkillBullet(bullet, &game.fightCtrl->chinfo->object(), {}, 0, true);
    if (!effect) return;
    effect->setLocalPosition({});
    FactroyManager::Despawn(effect, seconds);
}

// Marks the way of a leap, from where the hero stood to where he is.
void showWay(const std::string& bullet, Vec2 from) {
    const Vec2 way = game.fightCtrl->chinfo->object().position() - from;
    for (const float part : {0.0f, 0.5f, 1.0f})
        if (Object* mark = FactroyManager::CreactSkillBullet(bullet, from + way * part, 0, true)) FactroyManager::Despawn(mark, 0.7f);
}

// Moves the hero at once; an air wall on the way stops it. The spikes that a boss raises lie on the same layer without the tag: he
// leaps over them.
void leap(Vec2 direction, Vec2 target) {
    if (game.fightCtrl->chinfo->isDefeated) return;    // in co-op the weapon strikes on while he lies there
    Object& hero = game.fightCtrl->chinfo->object();
    const Vec2 from = hero.need<Collider>().centre();  // walls hold him there: at a map's lower edge his feet stand in one
    for (const RayHit& hit : Contacts::ray(from, direction, (target - hero.position()).length(), Layers::of({On::kongqiqiang}))) {
        if (hit.collider->object().tag != "kongqiqiang") continue;
        Log::debug("碰到空气墙");
        target = hero.position() + hit.point - from;
        break;
    }
    hero.setPosition(target);
}

void dash() {
    const Vec2 direction = game.fightCtrl->getPlayerMoveDir();
    leap(direction, game.fightCtrl->chinfo->object().position() + direction * 7);
}

void blink() {
    const auto offset = [] { return Global::RDInt(1, 2) == 1 ? Global::RDFloat(-7, -5) : Global::RDFloat(5, 7); };
    const float x = offset(), y = offset();
    leap(Vec2{x, y}.unit(), game.fightCtrl->chinfo->object().position() + Vec2{x, y});
}

// A weapon whose skill object carries a script. It is cast as its row says, but for what `set` changes.
struct Scripted {
    int id;
    const char* script;
    bool above = false;  // circles above the hero, from where the last one stopped
    void (*set)(ShenBinCast& cast, const shengbinLV& copy) = nullptr;
};
void turnBySecondEffect(ShenBinCast& cast, const shengbinLV&) {
    cast.buttleSpeed = toInt(getEquipShenBinAtt(cast.row.id)->effect2);
}

constexpr Scripted kScripts[] = {
    {101, "SkillBaGuaShenBin", true, turnBySecondEffect},
    {102, "SkillShanDianShenBin"},
    {103, "LongJuanFengSkillDeployer"},
    {104, "SkillYongYanShuShenBin"},
    {105, "SkillFeiDaoShenBin", false, [](ShenBinCast& c, const auto&) { c.buttleNum = 1, c.buttleSpeed = 12000; }},
    {106, "SkillBaGuaShenBin2", true, turnBySecondEffect},
    {107, "SkillBaGuaShenBin107", true, [](ShenBinCast& c, const shengbinLV& copy) {
        c.buttleSpeed = getShenBinAttVal(copy, AttrType::ammospeed);
        c.hate = getShenBinAttVal(copy, AttrType::attack);
        c.buttleInterval = 500;
    }},
    {108, "SkillShenBin108"},
    {110, "shenBing110"},
    {111, "shenBing111", false, [](ShenBinCast& c, const auto&) { c.attrval = toInt(effect1(111)); }},
    {112, "shenBing112"},
    {113, "shenBing113"},
    {114, "ShenBin8001"},
    {115, "shenBing115", false, [](ShenBinCast& c, const auto&) { c.hate = 0; }},
    {119, "shenBing119", false, [](ShenBinCast& c, const auto&) { c.hate = 0; }},
    {123, "shenBing123"},
};

// Makes a weapon's skill object and lets its script begin.
Object* begin(const char* script, const ShenBinCast& cast, Vec2 at, float angle) {
    Object* skill = FactroyManager::CreactSkill(cast.row.skillPre, at, angle, true);
    if (!skill) return nullptr;
    if (!skill->get<IShenBinSkill>())  // one from the pool has it already
        if (ClassInfo* info = ClassInfo::named(script)) skill->add(*info);
    if (IShenBinSkill* weapon = skill->get<IShenBinSkill>()) weapon->DeploySkill(cast);
    else Log::once(Log::Level::Error, std::string("there is no class ") + script);
    return skill;
}

// A cast as its row says; swords don't turn and the own effect is 0 until `set` gives them.
ShenBinCast castOf(const shenbing_skillInfo& row) {
    return {row, toInt(getShenBinHate(row)), row.buttleNum, 0, row.buttleInterval, 0};
}

void deployMain(Deployed& deployed) {
    const shengbinLV& copy = *game.fightCtrl->listShenBingLv[0];
    const shenbing_skillInfo& row = getShenBinInfo(copy);
    if (row.type != 1) return;
    charStatus& hero = *game.fightCtrl->chinfo;
    const Vec2 at = hero.object().position();
    for (const Scripted& weapon : kScripts) {
        if (weapon.id != row.id) continue;
        ShenBinCast cast = castOf(row);
        if (weapon.set) weapon.set(cast, copy);
        Object* skill = weapon.above ? begin(weapon.script, cast, at + Vec2{0, 3}, IShenBinSkill::lastQuaternion)
                                     : begin(weapon.script, cast, at, 0);
        if (skill) deployed.set(row.id, skill);
    }
    switch (row.id) {
        case 116: dash(); return showWay(row.buttlePre, at);
        case 117: return showOnHero(row.buttlePre, getMianContinueMiao());
        case 118: blink(); return showWay(row.buttlePre, at);
        case 119: hero.MianShangBuffNum = toInt(effect1(119)); return;
        case 120: hero.MianShangBuffNum = toInt(effect1(120)); return showOnHero(row.buttlePre, 2);
        case 121: hero.MianShangBuffNum = toInt(effect1(121)); return showOnHero(row.buttlePre, 10);
        case 122:
        case 348: hero.heal(std::trunc(share(hero, effect1(122) + effect1(348)))); return showOnHero(row.buttlePre, 1.5f);
    }
}

// Mind art 41604: elites, bosses and NPCs around are weakened.
void weakenStrongOnes() {
    for (const Ref<Object>& target : Helper::findTargetCircle(*game.fightCtrl->player, 15, 200)) {
        const monsterStatus* monster = target->get<monsterStatus>();
        if (monster && monster->monsterConfig->monsterType != 2 && monster->monsterConfig->monsterType != 3) continue;  // 2 elite, 3 boss
        if (BuffManager* buffs = target->get<BuffManager>()) buffs->addBuff(BUFF::MIANSHENG, 0, 0, {}, {});
    }
}

}  // namespace

Deployed DeploySkills() {
    Object& hero = game.fightCtrl->chinfo->object();
    fightState.shenBinGuangHuang = FactroyManager::CreactSkill("shenBinGuangHuan", hero.position(), 0, true);
    Deployed deployed;
    deployMain(deployed);
    DeployJueSkills();
    if (ShenTongCtrl::hasEquipXinfa(41604)) weakenStrongOnes();
    return deployed;
}

void unDeploySkills(std::optional<Deployed>& deployed, bool byHand) {
    if (!deployed) return;
    for (const auto& [id, skill] : *deployed) {
        if (!skill.sameUse()) continue;
        Helper::clearSkillButtle(*skill);
        if (IShenBinSkill* weapon = skill->get<IShenBinSkill>()) weapon->endSkill(byHand);
        FactroyManager::Despawn(skill);
    }
    deployed->clear();
    FactroyManager::Despawn(fightState.shenBinGuangHuang);
}

// ---- Special effects ---------------------------------------------------------------------------------------------

static float moreSeconds(const shenbing_skillInfo& row) {  // of the first three only one counts
    auto more = float(gift(Gift::WeaponSeconds));
    if (!more) more = hasEquipShenBin(211) ? 10 : float(gift(Gift::PlainWeaponSeconds));
    if (hasEquipShenBin(341)) more += 5;
    more += effect1(343);
    if (hasEquipShenBin(212)) more += 10;
    if (hasEquipShenBin(2092)) more += 5;
    if (formationRuns()) more += float(row.ContinueTime) / 1000 * 0.5f;
    return more;
}

// Special effects whose rows name a plain attribute raise it while the main weapon's skill is on. Those that rules ask for
// by their id name none, so nothing counts twice.
static void raiseAttributes(charStatus& hero) {
    Dict<int, int> buff, fuzhu;            // fuzhu: rules ask for those weapons by their id, as they always count
    getAttr(buff, fuzhu);
    hero.shenBinBuff.clear();
    for (const auto& [attribute, value] : buff) hero.shenBinBuff.set(attribute, value);
}

void DeployJueSkills() {
    fightState.dicJueDoing.clear();
    const auto now = float(Time::now());
    eachJue([&](const shenbing_skillInfo& row) {
        fightState.dicJueDoing.set(row.id, {*getEquipShenBinAtt(row.id), now + float(row.ContinueTime) / 1000 + moreSeconds(row)});
    });
    charStatus& hero = *game.fightCtrl->chinfo;
    raiseAttributes(hero);
    for (const int id : {201, 350})
        if (const jueShenBinDoing* healing = fightState.dicJueDoing.find(id)) {
            hero.heal(share(hero, healing->attr.effect1));
            hero.freshHPSlider();
            Helper::showAddHpFx(hero.object());
        }
}

void checkJueEnd() {
    for (const auto& [id, running] : fightState.dicJueDoing)
        if (running.endTick <= float(Time::now())) {
            fightState.dicJueDoing.remove(id);
            return;
        }
}

void DeployJianMo() {
    const ShenBinCast cast = castOf(SD::shenbing_skillInfo_Dic.at(109));
    begin("SkillShenBin109", cast, game.fightCtrl->chinfo->object().position(), IShenBinSkill::lastQuaternion);
}

}  // namespace shenBinCtrl
