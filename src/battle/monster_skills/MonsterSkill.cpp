#include "battle/monster_skills/MonsterSkill.h"
#include "battle/monster_skills/MonsterSkillSpecInfo.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/charStatus.h"
#include "battle/monster_skills/DangerMark.h"
#include "battle/monster_skills/monsterSkillSystem.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/BulletSetting.h"
#include "battle/skills/HeroHit.h"
#include "config/Stages.h"
#include "core/FactroyManager.h"
#include "engine/base/Log.h"
#include "core/Layers.h"

// ---- The roster ----------------------------------------------------------------------------------------------------

static Dict<int, MonsterRosterLine>& lines() {
    static Dict<int, MonsterRosterLine> byId;
    return byId;
}

MonsterRoster::MonsterRoster(std::initializer_list<MonsterRosterLine> added) {
    for (const MonsterRosterLine& line : added) {
        if (line.script) line.script();                // from now on its messages are known
        for (const int id : line.ids) {
            if (find(id)) Log::error("monster skill " + std::to_string(id) + " stands in the roster twice");
            lines().set(id, line);
        }
    }
}

List<int> MonsterRoster::ids() { return lines().keys(); }

const MonsterRosterLine* MonsterRoster::find(int skillid) { return lines().find(skillid); }

// ---- Holding -------------------------------------------------------------------------------------------------------

Hold::Hold(monsterSkillSystem& skills) : skills(skills), number(skills.hold()) {}
Hold::~Hold() {
    if (skills) skills->letGo(number);
}

// ---- A cast --------------------------------------------------------------------------------------------------------

void MonsterSkill::DeploySkill(const monsterSkill& skconfig, Object& owner) {
    ownRow = &skconfig;
    ownUnit = owner.need<monsterStatus>();
    casting = true;
    DeploySkill();
}

void MonsterSkill::endSkill() {
    if (!std::exchange(casting, false)) return;
    ended();
    stopTasks();
    const List<Ref<Object>> made = std::exchange(things, {});
    for (const Ref<Object>& thing : made) FactroyManager::Despawn(thing);
}

monsterStatus& MonsterSkill::unit() const { return *ownUnit; }
Object& MonsterSkill::owner() const { return ownUnit->object(); }
charStatus& MonsterSkill::hero() { return *game.fightCtrl->chinfo; }
Vec2 MonsterSkill::heroPlace() { return game.fightCtrl->player->position(); }
Vec2 MonsterSkill::targetPlace() const { return unit().playerUnit ? unit().playerUnit->position() : heroPlace(); }
int MonsterSkill::damage() const { return row().hate + unit().monsterConfig->hate; }

// ---- The owner -----------------------------------------------------------------------------------------------------

Hold MonsterSkill::holdOwner() const { return Hold(owner().need<monsterSkillSystem>()); }

static Figure* figureOf(const monsterStatus& unit) {
    return unit.characteAnimation ? unit.characteAnimation->armatureComponent.get() : nullptr;
}

Wait MonsterSkill::play(std::string_view animation) const {
    Figure* figure = figureOf(unit());
    if (!figure || !figure->has(animation)) return seconds(length(animation));
    unit().characteAnimation->lastAnimtionName = animation;
    return operator co_await(figure->play(animation, 1));
}

void MonsterSkill::animate(std::string_view animation) const {
    if (unit().characteAnimation) unit().characteAnimation->PlayeAnimtion2(animation, Figure::kStored);
}

float MonsterSkill::length(std::string_view animation) const {
    constexpr float kWithoutFigure = 0.8f;
    const Figure* figure = figureOf(unit());
    return figure && figure->has(animation) ? figure->length(animation) : kWithoutFigure;
}

void MonsterSkill::face(Vec2 place) const {
    CharacterArmatureAnimtion* figure = unit().characteAnimation.get();
    if (!figure) return;
    if (owner().position().x > place.x) figure->LoaclAtLeft();
    else figure->LoaclAtRight();
}

// ---- What it makes -------------------------------------------------------------------------------------------------

Ref<Object> MonsterSkill::make(std::string_view thing, Vec2 at, float degrees) {
    const Ref<Object> made = FactroyManager::CreactSkillBullet(thing, at, degrees, false);
    if (!made) throw Failure("skill " + std::to_string(row().id) + " has no " + std::string(thing));
    things.add(made);
    return made;
}

Ref<Object> MonsterSkill::warn(std::string_view mark, Vec2 at, float radius, float seconds) {
    const Ref<Object> made = make(mark, at);
    if (DangerMark* danger = made->get<DangerMark>()) danger->fill(radius, seconds);
    return made;
}

void MonsterSkill::strike(const Ref<Object>& mark) {
    if (!mark.sameUse()) return;
    if (DangerMark* danger = mark->get<DangerMark>()) danger->strike();
    giveBack(mark, 0.4f);
}

Object& MonsterSkill::shoot(std::string_view bullet, Vec2 from, Vec2 direction, int through) {
    Object& shot = *make(bullet, from);
    shot.setRight(direction);
    BulletSetting::setBullet(shot, row(), unit(), through);
    return shot;
}

void MonsterSkill::giveBack(const Ref<Object>& thing, float seconds) {
    if (seconds > 0) FactroyManager::Despawn(thing, seconds);
    else FactroyManager::Despawn(thing);
}

void MonsterSkill::hitHeroWithin(float radius, Vec2 centre) const { hitHeroAround(centre, radius, damage(), owner()); }

void hitHeroAround(Vec2 centre, float radius, int damage, const Ref<Object>& from) {
    eachWithin(centre, radius, On::Player, [&](Object& one) {
        if (one.name() == "Player" && game.fightCtrl) game.fightCtrl->chinfo->onDamage(damage, from.sameUse() ? from.get() : nullptr);
    });
}

static const Registered<MonsterSkillSpecInfo> partsEntry("MonsterSkillSpecInfo");
