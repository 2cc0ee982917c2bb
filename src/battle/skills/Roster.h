#pragma once
#include "engine/object/Class.h"

class IPlayerSkill;

// Which script serves a skill of the hero's side. Every file of scripts ends with its lines:
//
//     static const Roster roster{
//         {.ids = {2}, .script = script<SkillCiShiZheng>},
//         {.ids = {16, 40907}, .script = script<SkillFeiBiao>},
//     };
//
// The script is added to the skill's object when the template has none; skills with different scripts have templates of
// their own. So the second script of an id is registered by name and carried by its template: see castFrom.
// How the schedulers place and end an id stands in Casts.cpp.
struct RosterLine {
    List<int> ids;
    ClassInfo& (*script)();
};
template <class Script>
ClassInfo& script() { return classOf<Script>(); }

class Roster {
public:
    Roster(std::initializer_list<RosterLine> lines);
    static List<int> ids();            // of all skills that have a script
};

bool hasScript(int skillid);                               // perks without one are not offered
// The script on a skill's object. Null, with an error in the log, when it has none.
IPlayerSkill* scriptOn(Object& skill, int skillid);
// Casts a skill outside the schedulers. Whoever does takes its object back, unless its script does. Null without one.
IPlayerSkill* castSkill(int skillid, Vec2 at, float degrees = 0);
// The same from a template that carries a script of its own for that row: a formation, or an art of the hero's button.
// Without a name it is the row's. What is missing is an error in the log.
IPlayerSkill* castFrom(std::string_view name, int skillid, Vec2 at);
void endCast(const Ref<Object>& skill);                    // of those two: tells its script and takes all back
