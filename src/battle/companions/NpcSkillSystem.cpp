/*
 * Holds the skills of one NPC and runs their casts. Its clock is flyTimes, which step() advances
 * only while the fight runs and the unit is neither frozen nor dead, so durations and cooldowns
 * pause with it. About every 0.2 s a pass adds skills from the timeline, ends casts whose time is
 * up and starts those that are ready. Both duration and cooldown count from lastCD, the start of
 * the last cast. A cast with a script owns an object from the pool until end() gives it back.
 */
#include "battle/companions/NpcSkillSystem.h"
#include "battle/companions/Fates.h"
#include "battle/companions/INpcSkill.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/BUFF.h"
#include "battle/hero/charStatus.h"
#include "battle/monster_skills/MonsterFuHuoSkill.h"
#include "config/Npc.h"
#include "core/FactroyManager.h"
#include "core/SceneHelper.h"
#include "core/pure/Packed.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/object/Time.h"
#include "state/Player.h"

const Registered<NpcSkillSystem> npcSkillSystem("NpcSkillSystem");

void NpcSkillSystem::made() { thisNpcStatus = object().get<NpcStatus>(); }

// ---- Its skills ----------------------------------------------------------------------------------------------------

void NpcSkillSystem::addSkills(std::string_view skills) { addSkills(Helper::getSplitArray(skills)); }
void NpcSkillSystem::addSkills(const List<int>& skills) {
    for (const int id : skills) addSkill(id);
}

// Ids without a row are kept out here, because the passes look rows up with at() and don't check
// again. An id that is already present keeps its entry, with its running cast and its cooldown.
void NpcSkillSystem::addSkill(int skillid) {
    if (!SD::npcSkill_Dic.has(skillid)) return Log::once(Log::Level::Error, "there is no npcSkill row " + std::to_string(skillid));
    if (!hasSkill(skillid)) dicSkills.set(skillid, skillDo(skillid, 1, 0, {}));
}

// "5:101&102,20:103" stores "101&102" under second 5 and "103" under second 20; takeTimeline
// splits the ids later. An entry without exactly two parts, or a second that occurs twice, throws.
void NpcSkillSystem::addSkillAI(std::string_view timeline) {
    for (const std::string& entry : text::split(timeline, ',')) {
        const List<std::string> parts = text::split(entry, ':');
        const int second = Helper::wholeOf(parts[0]);
        if (parts.count() != 2 || AITickList.has(second)) throw Failure("timeline of an NPC: \"" + entry + "\"");
        AITickList.set(second, parts[1]);
    }
}

// Casts are cut short here, so their scripts get no endSkill. The death of the unit leads here,
// even from within a cast: whoever holds a reference into dicSkills must not use it after that.
void NpcSkillSystem::removeAllSkills() {
    for (auto&& [id, skill] : dicSkills)
        if (skill.isRuning) end(skill, false);
    dicSkills.clear();
}

bool NpcSkillSystem::isKillRuning(int skillid) const { return hasSkill(skillid) && dicSkills.at(skillid).isRuning; }
Ref<Object> NpcSkillSystem::getRuningSkill(int skillid) const { return isKillRuning(skillid) ? dicSkills.at(skillid).skillPre : nullptr; }

// Measures against the plain CD of the row, 5000 being 5 s, without the attributes that cooldown()
// takes into account.
bool NpcSkillSystem::isEnterCD(int skillid) const {
    const skillDo* skill = dicSkills.find(skillid);
    return skill && !skill->isRuning && flyTimes - skill->lastCD >= float(SD::npcSkill_Dic.at(skillid).CD) / 1000;
}

MonsterFuHuoSkill* NpcSkillSystem::getFuHuoSkill() const {
    // The first running skill with an object and a fuhuo above 0 decides; the result is null if
    // that object has no MonsterFuHuoSkill.
    for (const auto& [id, skill] : dicSkills)
        if (skill.isRuning && skill.skillPre && SD::npcSkill_Dic.at(id).fuhuo > 0) return skill.skillPre->get<MonsterFuHuoSkill>();
    return nullptr;
}

// ---- Times ---------------------------------------------------------------------------------------------------------

float NpcSkillSystem::duration(const npcSkill& row) const {
    constexpr int kOldRoots = 7103001;         // a mind art: its second value (index 1) are seconds more for all skills of the disciple
    const NpcStatus& unit = *thisNpcStatus;
    // The percentage comes before the added seconds: a ContinueTime of 4000, an ammotime of 25 and
    // 2 s from the mind art give 4 * 1.25 + 2 = 7 s. The hero's ATTR_181 is added for units
    // without thisNpc too.
    float seconds = float(row.ContinueTime) / 1000;
    if (unit.thisNpc) {
        seconds *= 1 + float(unit.getAddAttr(AttrType::ammotime)) / 100;
        seconds += float(toInt(getShenTongEffect(*unit.thisNpc, kOldRoots, 1)));
    }
    return seconds + float(game.fightCtrl->chinfo->getAddAttr(AttrType::ATTR_181));
}

// Percent by which a disciple's fate or mind art shortens the wait for one of its divine abilities.
static float ownHaste(const npcInfo& npc, int skill) {
    switch (skill) {
        case 7001001: return float(threeFates(npc, 7));
        case 7002001: return float(getShenTongEffect(npc, 7102003, 1));
        case 7005001: return float(threeFates(npc, 106));
        default: return 0;
    }
}

float NpcSkillSystem::cooldown(const npcSkill& row) const {
    struct ByTrait { int skill, attribute; };  // attribute: a number of AttrType
    constexpr ByTrait kPercentLess[] = {{7001001, 167}, {7005001, 171}};
    constexpr ByTrait kSecondsMore[] = {{7005001, 132}, {7001001, 177}, {7004001, 178}, {7002001, 179}, {7003001, 180}};
    constexpr int kGathering = 777777;         // a pet fetches the drops: no attribute changes how often
    const NpcStatus& unit = *thisNpcStatus;
    const charStatus& hero = *game.fightCtrl->chinfo;
    // Negative attributes count as 0, so none of the terms that use this can work the other way
    // round.
    const auto above0 = [](int value) { return float(std::max(value, 0)); };

    const npcShenTong* art = SD::npcShenTong_Dic.find(row.id);
    // The cd of a npcShenTong row is in seconds, the CD of a skill row in milliseconds.
    float seconds = art ? float(art->cd) : float(row.CD) / 1000;
    if (unit.thisNpc) seconds *= (1 - float(unit.getAddAttr(AttrType::cooldown)) / 100) * (1 - ownHaste(*unit.thisNpc, row.id) / 100);
    if (row.id == kGathering) return std::max(seconds, 1.f);

    seconds *= 1 - above0(unit.getAddAttr(AttrType::ATTR_129)) / 100;
    for (const auto& [skill, attribute] : kPercentLess)
        if (skill == row.id) seconds *= 1 - above0(unit.attrAddDic.get(attribute)) / 100;
    for (const auto& [skill, attribute] : kSecondsMore)
        if (skill == row.id) seconds += above0(unit.attrAddDic.get(attribute));
    // The order matters, as the hero's percentage applies to what is left after the subtraction.
    // 20 s with a cooldown of 10 and an ATTR_129 of 20 are 20 * 0.9 * 0.8 = 14.4; an ATTR_182 of 2
    // leaves 12.4, and an ATTR_183 of 50 makes it 18.6. The result is at least 1 s.
    seconds -= above0(hero.getAddAttr(AttrType::ATTR_182));
    return std::max(seconds * (1 + above0(hero.getAddAttr(AttrType::ATTR_183)) / 100), 1.f);
}

// ---- A pass --------------------------------------------------------------------------------------------------------

void NpcSkillSystem::step() {
    constexpr float kBetweenPasses = 0.2f - Time::kStep / 2;   // ten steps, however the sum is rounded
    const FightCtrl* fight = game.fightCtrl.get();
    if (!fight || !fight->inited || game.isFightStop || thisNpcStatus->isBinDong || thisNpcStatus->HP <= 0) return;
    // The clock moves on here in each step that gets this far, also when no pass follows.
    if ((flyTimes += Time::kStep) - lastCheck < kBetweenPasses) return;
    lastCheck = flyTimes;
    takeTimeline();
    endDue();                          // before new casts: the skill that holds the unit may come after one that waits for its end
    castReady();
}

// One second's skills a pass.
void NpcSkillSystem::takeTimeline() {
    for (const auto& [second, ids] : AITickList) {
        if (float(second) > flyTimes) continue;
        for (const std::string& id : text::split(ids, '&')) addSkill(Helper::wholeOf(id));
        AITickList.remove(int(second));
        // Further seconds that are due wait for the next pass. Leaving at once also keeps the loop
        // from going on over a dictionary that has just changed.
        return;
    }
}

// Half a step of tolerance, since flyTimes is a sum of rounded steps: with steps of 0.02 s, 3 s
// count as over from 2.99.
static bool isOver(float passed, float seconds) { return passed >= seconds - Time::kStep / 2; }

void NpcSkillSystem::endDue() {
    justEnded.clear();
    for (auto&& [id, skill] : dicSkills) {
        if (!skill.isRuning || !isOver(flyTimes - skill.lastCD, duration(SD::npcSkill_Dic.at(id)))) continue;
        end(skill, true);
        // castReady passes over these ids, so a skill whose cooldown is no longer than its
        // duration still pauses for one pass.
        justEnded.add(id);
    }
}

bool NpcSkillSystem::mayStart(const npcSkill& row) const {
    const NpcStatus& unit = *thisNpcStatus;
    if (!unit.isEnemy()) return true;
    const float apart = (game.fightCtrl->player->position() - object().position()).length();
    // A range of 0 or less means any distance. An enemy out of range keeps its elapsed cooldown
    // and casts in the first pass that finds the hero near enough.
    return (row.attackRange <= 0 || apart <= float(row.attackRange)) && !unit.beenSkillControll && !unit.buffStacks(BUFF::XUANYUN);
}

void NpcSkillSystem::castReady() {
    for (auto&& [id, skill] : dicSkills) {
        const npcSkill& row = SD::npcSkill_Dic.at(id);
        if (skill.isRuning || justEnded.contains(id) || !isOver(flyTimes - skill.lastCD, cooldown(row)) || !mayStart(row)) continue;
        const NpcRosterLine* line = NpcRoster::find(id);
        const WhileHeld held = line && thisNpcStatus->beenSkillControll ? line->held : WhileHeld::Casts;
        if (held == WhileHeld::Stops) return;
        if (held == WhileHeld::Casts) cast(id);
        if (thisNpcStatus->HP <= 0) return;            // the cast killed it: its skills are gone
    }
}

// ---- One cast ------------------------------------------------------------------------------------------------------

bool NpcSkillSystem::cast(int skillid) {
    const NpcRosterLine* line = NpcRoster::find(skillid);
    skillDo* skill = dicSkills.find(skillid);
    if (!line || !skill) return false;
    // A cast that still runs is ended properly first, before its object is replaced in the record.
    if (skill->isRuning) end(*skill, true);
    const npcSkill& row = SD::npcSkill_Dic.at(skillid);
    NpcStatus& unit = *thisNpcStatus;
    skill->lastCD = flyTimes;
    skill->isRuning = true;
    // An act leaves no object, yet the skill counts as running until its duration is over. From
    // here on `skill` must not be read again: the act may kill the unit, which clears dicSkills.
    if (line->act) return line->act(unit), true;

    Object* made = FactroyManager::CreactSkill(row.skillPre, object().position() + Vec2{0, line->lift}, 0, unit.isPet());
    // Noted before the script starts, so that end() can take the object back even if the cast
    // kills its own unit.
    skill->skillPre = skill->skillGameObject = made;
    if (!made) return false;           // it counts as running all the same: the next try comes after the cooldown
    INpcSkill* script = made->get<INpcSkill>();
    if (!script) script = static_cast<INpcSkill*>(&made->add(line->script()));
    unit.gesture();
    script->DeploySkill(row, unit);
    return true;
}

// Its script may have given the object back early: then it may serve another cast by now, and is left alone.
void NpcSkillSystem::end(skillDo& skill, bool inTime) {
    // The record is emptied before anything else runs, so a second end() for the same cast finds
    // no object to give back.
    const Ref<Object> made = std::exchange(skill.skillPre, nullptr);
    skill.skillGameObject = nullptr;
    skill.isRuning = false;
    if (!made.sameUse() || !made->active()) return;
    // The bullets go before endSkill runs, so this clearing does not touch what endSkill makes.
    Helper::clearSkillButtle(*made);
    if (inTime) guarded(*made, "endSkill", [&] { made->need<INpcSkill>().endSkill(); });
    FactroyManager::Despawn(made);
}
