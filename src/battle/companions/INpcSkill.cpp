/*
 * Gives the scripts of NPC skills their common tools and keeps the table that leads from a skill
 * id to its script. A cast enters through the public DeploySkill, which notes the row and the unit
 * and then starts the script's own one; the helpers read their numbers from these two. Bullets are
 * made in place(), hung below the skill's object by make(), and get speed and damage from plain()
 * or withTraits(). The roster at the end is filled while the program starts, by the static
 * NpcRoster objects of the script files.
 */
#include "battle/companions/INpcSkill.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/charStatus.h"
#include "battle/skills/BulletSetting.h"
#include "battle/skills/Permutation.h"
#include "battle/skills/simpleButtleControll.h"
#include "core/FactroyManager.h"
#include "engine/base/Log.h"
#include "engine/object/Time.h"

// Both fields must be set before the script starts, as row(), unit() and nearly all helpers read
// them. Only the row's address is kept, so the row has to outlive the cast.
void INpcSkill::DeploySkill(const npcSkill& skconfig, NpcStatus& npc) {
    ownRow = &skconfig;
    npcstatus = npc;
    DeploySkill();
}

charStatus& INpcSkill::hero() { return *game.fightCtrl->chinfo; }
// A row with 3 bullets and an ammonumber of 2 gives 5; a unit without thisNpc gets the row's 3.
int INpcSkill::count() const { return row().buttleNum + (unit().thisNpc ? unit().getAddAttr(AttrType::ammonumber) : 0); }
// The row counts in milliseconds: 250 becomes 0.25 s. A 0 becomes one step, so a loop that waits
// between bullets still lets time pass.
Wait INpcSkill::interval() const { return seconds(std::max(float(row().buttleInterval) / 1000, Time::kStep)); }

// ---- Bullets -------------------------------------------------------------------------------------------------------

std::string_view INpcSkill::bulletName(int place) const {
    const std::string_view names = row().buttlePre;
    // For "a|b", place 0 gives a and place 1 gives b. Without a '|' find returns npos, and npos +
    // 1 wraps round to 0, so both places give the whole name.
    return place == 0 ? names.substr(0, names.find('|')) : names.substr(names.find('|') + 1);
}

Object& INpcSkill::place(Vec2 at, std::string_view bullet) const {
    Object* made = FactroyManager::CreactSkillBullet(bullet.empty() ? bulletName() : bullet, at, 0, isPet());
    if (!made) throw Failure("skill " + std::to_string(row().id) + " of an NPC has no bullet");
    made->setLocalScale(1);
    return *made;
}

Object& INpcSkill::make(float degrees, std::string_view bullet) {
    Object& made = place({}, bullet);
    // The bullet is made at the origin and hung up first; the local position and angle set
    // afterwards then count from the skill's object.
    made.moveTo(&object(), Object::Keep::Local);
    made.setLocalPosition({});
    made.setLocalAngle(degrees);
    return made;
}

Object& INpcSkill::plain(Object& bullet) const { return BulletSetting::setBullet(bullet, unit(), row()), bullet; }
Object& INpcSkill::withTraits(Object& bullet) const { return BulletSetting::setBulletNPC(bullet, unit(), row()), bullet; }

Object& INpcSkill::shootTo(Vec2 direction, std::string_view bullet) {
    Object& shot = shoot(0, bullet);
    // The heading is set last and replaces the 0 degrees that shoot() gave the bullet.
    shot.setRight(direction);
    return shot;
}

simpleButtleControll& INpcSkill::hits(Object& bullet) { return bullet.need<simpleButtleControll>(); }
List<float> INpcSkill::ring(int number) { return Permutation::BulletPermutation360Data(number, 360, false); }
List<float> INpcSkill::fan(int number, float width) { return Permutation::BulletPermutation360Data(number, width, true); }

void INpcSkill::giveBack(const Ref<Object>& thing, float seconds) {
    if (seconds > 0) FactroyManager::Despawn(thing, seconds);
    else FactroyManager::Despawn(thing);
}

// ---- Aims ----------------------------------------------------------------------------------------------------------

Targets INpcSkill::foesWithin(float radius) const {
    if (isPet()) return Helper::findTargetCircle(object(), radius);
    Targets him;
    him.add(hero().object());
    return him;
}

Vec2 INpcSkill::aim(float radius) const {
    const Targets near = foesWithin(radius);
    // The vector is not cut to length 1: from (2, 1) to a foe at (5, 1) it is (3, 0). An enemy's
    // list holds the hero, so the walking direction serves companions alone.
    return near.empty() ? game.fightCtrl->getPlayerMoveDir() : near[0]->position() - object().position();
}

// ---- The unit ------------------------------------------------------------------------------------------------------

void INpcSkill::face(Vec2 place) const { unit().face(place); }
Wait INpcSkill::play(std::string_view animation) const { return seconds(unit().play(animation, 1)); }
void INpcSkill::animate(std::string_view animation) const { unit().play(animation, 0); }

// ---- The roster ----------------------------------------------------------------------------------------------------

static Dict<int, NpcRosterLine>& linesById() {
    // A static inside a function is built at its first use. The rosters of other source files can
    // thus register in whatever order the files are initialised.
    static Dict<int, NpcRosterLine> byId;
    return byId;
}

NpcRoster::NpcRoster(std::initializer_list<NpcRosterLine> lines) {
    for (const NpcRosterLine& line : lines) {
        if (line.script) line.script();                // makes the class known, so that Object::send finds its messages
        for (const int id : line.ids) {
            // A duplicate is only reported; the loop goes on and sets the line for that id all the
            // same.
            if (find(id)) Log::error("skill " + std::to_string(id) + " of NPCs stands in the roster twice");
            linesById().set(id, line);
        }
    }
}

const NpcRosterLine* NpcRoster::find(int skillid) { return linesById().find(skillid); }
List<int> NpcRoster::ids() { return linesById().keys(); }
