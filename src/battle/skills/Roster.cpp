/*
 * Keeps the table from skill ids to scripts, and casts and ends skills outside the schedulers.
 * Static Roster objects fill the table as they are constructed; a cast then makes the skill's
 * object, finds or adds its script and deploys it with the row.
 */
#include "battle/skills/Roster.h"
#include "battle/skills/IPlayerSkill.h"
#include "core/FactroyManager.h"
#include "core/SceneHelper.h"
#include "engine/base/Log.h"

// A static inside the function is made at first use. Rosters in other files are constructed in no
// fixed order, so the table must exist for whichever comes first.
static Dict<int, ClassInfo& (*)()>& scripts() {
    static Dict<int, ClassInfo& (*)()> byId;
    return byId;
}

Roster::Roster(std::initializer_list<RosterLine> lines) {
    for (const RosterLine& line : lines) {
        line.script();                                 // from now on its messages are known
        for (const int id : line.ids) {
            if (hasScript(id)) Log::error("skill " + std::to_string(id) + " stands in the roster twice");
            scripts().set(id, line.script);
        }
    }
}

List<int> Roster::ids() { return scripts().keys(); }

bool hasScript(int skillid) { return scripts().has(skillid); }

IPlayerSkill* scriptOn(Object& skill, int skillid) {
    // A script already on the object wins, whatever the id: it came with the template, or was
    // added here in an earlier use.
    if (IPlayerSkill* own = skill.get<IPlayerSkill>()) return own;
    if (const auto* script = scripts().find(skillid)) return static_cast<IPlayerSkill*>(&skill.add((*script)()));
    Log::once(Log::Level::Error, "there is no script for skill " + std::to_string(skillid));
    return nullptr;
}

IPlayerSkill* castSkill(int skillid, Vec2 at, float degrees) {
    const skillConfig& row = SD::skillInfo_Dic.at(skillid);
    Object* skill = FactroyManager::CreactSkill(row.skillPre, at, degrees, true);
    if (!skill) return nullptr;
    IPlayerSkill* script = scriptOn(*skill, skillid);
    if (script) script->DeploySkill(row);
    else FactroyManager::Despawn(skill);
    return script;
}

IPlayerSkill* castFrom(std::string_view name, int skillid, Vec2 at) {
    const skillConfig* row = SD::skillInfo_Dic.find(skillid);
    if (!row) return Log::once(Log::Level::Error, "there is no skillInfo row " + std::to_string(skillid)), nullptr;
    if (name.empty()) return castSkill(skillid, at);
    Object* skill = FactroyManager::CreactSkill(name, at, 0, true);
    IPlayerSkill* script = skill ? &skill->need<IPlayerSkill>() : nullptr;
    if (script) script->DeploySkill(*row);
    return script;
}

void endCast(const Ref<Object>& skill) {
    // An object that has since gone back to its pool may serve another cast, which must not be
    // ended.
    if (!skill.sameUse()) return;
    if (IPlayerSkill* script = skill->get<IPlayerSkill>()) script->endSkill();
    Helper::clearSkillButtle(*skill);
    FactroyManager::Despawn(skill);
}
