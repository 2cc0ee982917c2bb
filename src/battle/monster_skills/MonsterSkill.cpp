/*
 * Runs the casts of monster skills and gives their scripts the means to act on the battle. Static
 * rosters fill one table from skill id to script line. A cast notes its row and its monster, then
 * starts the script's coroutine, which plays animations, waits and makes things. What make() or
 * keep() has recorded goes back to its pool when the cast ends, after ended() and the stop of the
 * tasks. The free functions at the end find, hurt and push the hero through game.fightCtrl, which
 * must exist for them, save for hurtHero().
 */
#include "battle/monster_skills/MonsterSkill.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/CharacteMotor.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/CharacterInput.h"
#include "battle/hero/charStatus.h"
#include "battle/monster_skills/DangerMark.h"
#include "battle/monster_skills/monsterSkillSystem.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/BulletSetting.h"
#include "battle/skills/simpleButtleControll.h"
#include "config/Stages.h"
#include "core/FactroyManager.h"
#include "core/Layers.h"
#include "engine/base/Log.h"
#include "engine/object/Time.h"

// ---- The roster ----------------------------------------------------------------------------------------------------

static Dict<int, MonsterRosterLine>& lines() {
    // Created on first use: the rosters are static objects of several source files, whose order of
    // construction isn't fixed, so a plain global might not exist yet.
    static Dict<int, MonsterRosterLine> byId;
    return byId;
}

MonsterRoster::MonsterRoster(std::initializer_list<MonsterRosterLine> added) {
    for (const MonsterRosterLine& line : added) {
        if (line.script) line.script();                // from now on its messages are known
        for (const int id : line.ids) {
            // A duplicate is reported, not refused: its line is set all the same.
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

Untouchable::Untouchable(monsterStatus& unit) : unit(unit) { unit.CloseBox2D(); }
Untouchable::~Untouchable() {
    // A dead monster stays closed, and an object that has been put to another use meanwhile isn't
    // touched.
    if (unit.sameUse() && !unit->isDead) unit->OpenBox2D();
}

// ---- A cast --------------------------------------------------------------------------------------------------------

void MonsterSkill::DeploySkill(const monsterSkill& skconfig, Object& owner) {
    // Row and monster come first because the script reads them through row() and unit(). Only a
    // pointer to the row is kept, so the row must outlive the cast. casting is set before the
    // script starts, so that an end from within it counts.
    ownRow = &skconfig;
    ownUnit = owner.need<monsterStatus>();
    casting = true;
    DeploySkill();
}

void MonsterSkill::endSkill() {
    // The flag is cleared before anything else, so a call that comes back here from ended() or
    // from a despawn returns at once.
    if (!std::exchange(casting, false)) return;
    ended();
    stopTasks();
    // The list is emptied before the loop, so nothing that a despawn sets off can change the list
    // being walked.
    const List<Ref<Object>> made = std::exchange(things, {});
    for (const Ref<Object>& thing : made) FactroyManager::Despawn(thing);
}

monsterStatus& MonsterSkill::unit() const { return *ownUnit; }
Object& MonsterSkill::owner() const { return ownUnit->object(); }
charStatus& MonsterSkill::hero() { return *game.fightCtrl->chinfo; }
Vec2 MonsterSkill::heroPlace() { return game.fightCtrl->player->position(); }
Vec2 MonsterSkill::heroWay() { return game.fightCtrl->chMotor->isMoveing ? game.fightCtrl->getPlayerMoveDir() : Vec2{}; }
Vec2 MonsterSkill::targetPlace() const { return unit().playerUnit ? unit().playerUnit->position() : heroPlace(); }
Vec2 MonsterSkill::toHero() const { return (heroPlace() - owner().position()).unit(); }
int MonsterSkill::damage() const { return row().hate + unit().monsterConfig->hate; }

// ---- The owner -----------------------------------------------------------------------------------------------------

Hold MonsterSkill::holdOwner() const { return Hold(owner().need<monsterSkillSystem>()); }

void MonsterSkill::walkOn() const {
    unit().bLimitMove = false;
    face(heroPlace());
    if (unit().characteAnimation) unit().characteAnimation->StandAnim();
}

static Figure* figureOf(const monsterStatus& unit) {
    return unit.characteAnimation ? unit.characteAnimation->armatureComponent.get() : nullptr;
}

Wait MonsterSkill::play(std::string_view animation) const {
    Figure* figure = figureOf(unit());
    // Without the figure or the animation, length() gives 0.8 s, so the script keeps a usable
    // timing instead of rushing on.
    if (!figure || !figure->has(animation)) return seconds(length(animation));
    unit().characteAnimation->lastAnimtionName = animation;  // what the next one stops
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

Wait MonsterSkill::playFor(std::string_view animation, float least) const {
    // The wait that play() returns is dropped; a timer takes its place. With an animation of 0.8 s
    // and a least of 2, it waits 2 s.
    play(animation);
    return seconds(std::max(least, length(animation)));
}

// Returns at the blow, while the rest of the animation still plays. An animation of 1 s with 2 s
// until the blow: 1.5 s of "ready", then 0.5 s of swing. With only 0.3 s left, "ready" gets no
// time and the blow comes before the middle. The name is a string of its own, since a view could
// dangle across the waits.
Task MonsterSkill::windUp(std::string animation, float untilBlow) {
    const float swing = std::min(length(animation) / 2, untilBlow);
    play("ready");
    co_await seconds(untilBlow - swing);
    play(animation);
    co_await seconds(swing);
}

Task MonsterSkill::dash(Vec2 to, float lasts, Ease ease) {
    const Vec2 from = owner().position();
    // At least one step, so that a dash of no length in time still arrives and nothing is divided
    // by zero.
    const int steps = std::max(toInt(std::round(lasts / Time::kStep)), 1);
    for (int i = 1; i <= steps; ++i) {
        co_await seconds(Time::kStep);
        // Reckoned from the start each time, not added up: rounding doesn't gather, but any other
        // move of the owner during the dash is overwritten.
        owner().setPosition(from + (to - from) * eased(ease, float(i) / float(steps)));
    }
}

Task MonsterSkill::turnToHero(Ref<Object> pointer) {
    // Checked anew after each wait, since the pointer may have gone back to its pool and serve
    // something else by then.
    for (; pointer.sameUse() && pointer->active(); co_await seconds(Time::kStep)) {
        pointer->setRight(toHero());
        face(heroPlace());
    }
}

void MonsterSkill::shake(float seconds) { game.fightCtrl->SkillShakeScreen(seconds); }

// ---- What it makes -------------------------------------------------------------------------------------------------

Ref<Object> MonsterSkill::makeLoose(std::string_view thing, Vec2 at) {
    const Ref<Object> made = FactroyManager::CreactSkillBullet(thing, at, 0, false);  // not the hero's
    // Throws instead of returning null, so callers may use the result unchecked.
    if (!made) throw Failure("there is no template " + std::string(thing));
    return made;
}

Ref<Object> MonsterSkill::make(std::string_view thing, Vec2 at, float degrees) {
    const Ref<Object> made = makeLoose(thing, at);
    made->setAngle(degrees);
    things.add(made);
    return made;
}

Object& MonsterSkill::show(std::string_view effect, Vec2 at, float seconds, float scale) {
    const Ref<Object> made = makeLoose(effect, at);
    made->setLocalScale(scale);
    // Not recorded among the cast's things, so the effect may outlast the cast. With 0 seconds it
    // goes back at once, so the reference is of use only with a longer time.
    giveBack(made, seconds);
    return *made;
}

Object& MonsterSkill::attach(Object& thing, Object& parent, Vec2 offset) {
    // The parent comes first, as the offset is meant in its frame.
    thing.moveTo(&parent);
    thing.setLocalPosition(offset);
    return thing;
}

Ref<Object> MonsterSkill::hangOn(const Ref<Object>& thing, Vec2 direction) const {
    attach(*thing, owner()).setRight(direction);
    return thing;
}

void MonsterSkill::wrap(Object& bubble) const {
    // For a top at 2 units, the bubble's middle lies at 1 and its scale is 3, half as much again
    // as the height. It must already hang on the owner, since the position is local.
    const float height = unit().topPos->localPosition().y;
    bubble.setLocalPosition({0, height / 2});
    bubble.setLocalScale(height * 1.5f);
}

Ref<Object> MonsterSkill::warnLane(std::string_view mark, Vec2 from, Vec2 direction, Vec2 size, float seconds) {
    const Ref<Object> made = make(mark, from);
    made->setRight(direction);
    made->need<DangerMark>().fillLane(size, seconds);
    return made;
}

static simpleButtleControll& standing(Object& zone, Vec2 scale, float seconds) {
    zone.setLocalScale(scale);
    MonsterSkill::giveBack(zone, seconds);
    return zone.need<simpleButtleControll>();
}
simpleButtleControll& MonsterSkill::blow(Vec2 at, float radius, float seconds) {
    // The radius serves as the scale. The place is given on the ground, hence the lift to the
    // height of the body.
    return standing(shoot("monsterBlow", at + heroBody(), {1, 0}, kNeverSpent), {radius, radius}, seconds);
}
simpleButtleControll& MonsterSkill::blowLane(Vec2 from, Vec2 direction, Vec2 size, float seconds) {
    return standing(shoot("monsterBlowLane", from + heroBody(), direction, kNeverSpent), size, seconds);
}

Ref<Object> MonsterSkill::warn(std::string_view mark, Vec2 at, float radius, float seconds) {
    const Ref<Object> made = make(mark, at);
    // A template without a DangerMark is allowed here and simply shows; warnLane() insists on one.
    if (DangerMark* danger = made->get<DangerMark>()) danger->fill(radius, seconds);
    return made;
}

void MonsterSkill::strike(const Ref<Object>& mark) {
    if (!mark.sameUse()) return;
    if (DangerMark* danger = mark->get<DangerMark>()) danger->strike();
    // The mark stays 0.4 s longer to show the blow, unless the cast ends sooner and takes it back.
    giveBack(mark, 0.4f);
}

Object& MonsterSkill::shoot(std::string_view bullet, Vec2 from, Vec2 direction, int through) {
    // Made by make(), so shots still in flight go back when the cast ends.
    Object& shot = *make(bullet, from);
    shot.setRight(direction);
    BulletSetting::setBullet(shot, row(), unit(), through);
    return shot;
}

Object& MonsterSkill::onGround(Object& zone, Vec2 middle) {
    // The lift is turned into the zone's own frame, so turn and scale the zone before this call.
    // If the body is 1 unit above the feet and the zone is turned by 90 degrees, the lift becomes
    // (1, 0) at scale 1. The offset is set, not added to, so a reused zone doesn't climb.
    zone.need<Collider>().offset = middle + zone.toLocal(zone.position() + heroBody());
    return zone;
}

void MonsterSkill::giveBack(const Ref<Object>& thing, float seconds) {
    if (seconds > 0) FactroyManager::Despawn(thing, seconds);
    else FactroyManager::Despawn(thing);
}

void MonsterSkill::hitHeroWithin(float radius, Vec2 centre) const { hitHeroAround(centre, radius, damage(), owner()); }

Vec2 heroBody() { return game.fightCtrl->player->need<Collider>().centre() - game.fightCtrl->player->position(); }

void hitHeroAround(Vec2 centre, float radius, int damage, const Ref<Object>& from) {
    if (isHeroWithin(radius, centre)) hurtHero(damage, from);
}

static bool isHeroAmong(const List<Collider*>& found) {
    // Goes by the object's name as well as the layer, so renaming the hero's object would make
    // each area test miss him.
    return std::ranges::any_of(found, [](const Collider* one) { return one->object().name() == "Player"; });
}
bool isHeroWithin(float radius, Vec2 centre) { return isHeroAmong(Contacts::inCircle(centre + heroBody(), radius, Layers::of({On::Player}))); }
bool isHeroInBox(Vec2 centre, Vec2 size, float degrees) {
    return isHeroAmong(Contacts::inBox(centre + heroBody(), size, degrees, Layers::of({On::Player})));
}

bool isHeroInSector(Vec2 from, Vec2 direction, float radius, float degrees) {
    const Vec2 way = game.fightCtrl->player->position() - from;
    // Compares cosines without an angle function or a division. For 90 degrees, least is cos 45,
    // about 0.71: a hero 30 degrees off (0.87) is inside, one 60 degrees off (0.5) is not. For 360
    // it is -1, and only the radius counts.
    const float lengths = way.length() * direction.length(), least = Vec2::towards(degrees / 2).x;
    // At the very tip there is no direction to compare, so he counts as inside; the small
    // tolerance keeps rounding from losing him on the edge.
    return way.length() <= radius && (lengths <= 1e-7f || way.dot(direction) >= least * lengths - 1e-4f);
}

void hurtHero(int64_t damage, const Ref<Object>& from) {
    // The damage lands even if the attacker is gone; it then has no source.
    if (game.fightCtrl && game.fightCtrl->chinfo->isTouchable()) game.fightCtrl->chinfo->onDamage(damage, from.sameUse() ? from.get() : nullptr);
}

// A task of the hero's, so that it comes to its end whatever becomes of the monster.
void pushHero(Vec2 by, Ease ease) {
    run(game.fightCtrl->player->need<CharacterInput>(), [by, ease](Component& stick) -> Task {
        constexpr int kSteps = 25;
        Object& hero = stick.object();
        for (int i = 0; i < kSteps; ++i) {
            // Repeated on each step, so control stays off even if something else returns it
            // meanwhile.
            hero.need<CharacterInput>().isAllowControl = false;
            hero.need<Body>().velocity = {};           // a runner doesn't slide on
            // Adds only this step's share, so other moves of the hero are kept, unlike in dash().
            // A linear push of 5 units gives 0.2 per step, 25 times.
            hero.setPosition(hero.position() + by * (eased(ease, float(i + 1) / kSteps) - eased(ease, float(i) / kSteps)));
            co_await seconds(Time::kStep);
        }
        hero.need<CharacterInput>().isAllowControl = true;
    });
}
