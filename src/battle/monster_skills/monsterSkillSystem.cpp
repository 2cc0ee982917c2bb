#include "battle/monster_skills/monsterSkillSystem.h"
#include "battle/companions/NpcStatus.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/CoopRoom.h"
#include "battle/monster_skills/MonsterFuHuoSkill.h"
#include "battle/monster_skills/MonsterSkill.h"
#include "battle/monsters/monsterStatus.h"
#include "config/Skills.h"
#include "config/Stages.h"
#include "core/FactroyManager.h"
#include "core/SceneHelper.h"
#include "core/pure/Packed.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/object/Time.h"
#include "state/Player.h"

static const Registered<monsterSkillSystem> entry("monsterSkillSystem");

void monsterSkillSystem::made() { thisMonsterStatus = object().get<monsterStatus>(); }

// ---- The table of skills. One that is added again keeps its record ---------------------------------------------------

// The first cooldown counts from the beginning of the monster's life, not from now.
void monsterSkillSystem::addSkills(const List<int>& ids) {
    for (const int id : ids) dicSkills[id].id = id;
    lastCheck = flyTimes;              // none starts within the next second
}

void monsterSkillSystem::addSkills(std::string_view ids) {
    if (ids.empty()) return;
    strskills = ids;
    addSkills(Helper::getSplitArray(ids));
}

void monsterSkillSystem::addSkillAI(std::string_view skillAI) {
    for (const std::string& piece : text::split(skillAI, ',')) {
        const List<std::string> parts = text::split(piece, ':');
        std::string& skills = AITickList[Helper::wholeOf(parts[0])];
        skills += (skills.empty() ? "" : "&") + parts[1];
    }
    lastCheck = flyTimes;
}

void monsterSkillSystem::resetTime() {
    removeAllSkill();
    dicSkills.clear();
    AITickList.clear();
    listSkillJieDuanHPCompleted.clear();
    CDTick = 1;
    flyTimes = lastCheck = 0;
    holder = 0;
}

// ---- Asking --------------------------------------------------------------------------------------------------------

Ref<Object> monsterSkillSystem::getRuningSkill(int skillId) const {
    const skillDo* skill = dicSkills.find(skillId);
    return skill && skill->isRuning ? skill->skillGameObject : nullptr;
}

bool monsterSkillSystem::isKillRuning(int skillId) const {
    const skillDo* skill = dicSkills.find(skillId);
    return skill && skill->isRuning;
}

bool monsterSkillSystem::isEnterCD(int skillId) const {
    const skillDo* skill = dicSkills.find(skillId);
    return skill && !skill->isRuning && flyTimes - skill->lastCD >= float(SD::monsterSkill_Dic.at(skillId).CD) / 1000;
}

static bool revives(int skillId) {
    const monsterSkill* row = SD::monsterSkill_Dic.find(skillId);
    return row && row->fuhuo > 0;
}

MonsterFuHuoSkill* monsterSkillSystem::getFuHuoSkill() const {
    for (const auto& [id, skill] : dicSkills)
        if (skill.isRuning && revives(id)) return skill.skillPre ? skill.skillPre->get<MonsterFuHuoSkill>() : nullptr;
    return nullptr;
}

bool monsterSkillSystem::getHasFuHuoSkill() const {
    for (const auto& [id, skill] : dicSkills)
        if (revives(id)) return true;
    return false;
}

bool monsterSkillSystem::hasCompletedJieDuanHp(const monsterSkill& sk, int index) const {
    return listSkillJieDuanHPCompleted.get(sk.id, 0) >= index + 1;
}

// ---- Once a second -------------------------------------------------------------------------------------------------

// The system's clock stands still too: a running skill has as long to go after a freeze as before it.
bool monsterSkillSystem::standsStill() const {
    const monsterStatus& unit = *thisMonsterStatus;
    return !game.fightCtrl || !game.skillAB || !game.bulletAB || unit.isDead || unit.isBinDong || unit.buffManager->getBuffNum(BUFF::CHENGMO) > 0;
}

void monsterSkillSystem::step() {
    if (standsStill()) return;
    flyTimes += Time::delta();
    if (flyTimes - lastCheck < 1) return;
    lastCheck = flyTimes;
    takeDueSkills();
    for (auto&& [id, skill] : dicSkills)
        if (const monsterSkill* row = SD::monsterSkill_Dic.find(id)) attend(skill, *row);
}

// One entry of the timeline at a time; others that are due wait for the next second.
void monsterSkillSystem::takeDueSkills() {
    for (const auto& [second, skills] : AITickList) {
        if (float(second) > flyTimes) continue;
        for (const std::string& piece : text::split(skills, '&')) {
            const int id = Helper::wholeOf(piece);
            dicSkills[id].id = id;
        }
        AITickList.remove(second);
        return;
    }
}

void monsterSkillSystem::attend(skillDo& skill, const monsterSkill& row) {
    const float since = flyTimes - skill.lastCD;       // the cast began: its length and the cooldown both count from there
    if (skill.isRuning) {
        if (since >= float(row.ContinueTime) / 1000 * timeFactor()) end(skill);
        return;
    }
    const Vec2 apart = game.fightCtrl->player->position() - object().position();
    if (since < cooldown(row) || apart.squared() > float(row.attackRange) * float(row.attackRange) || strikesUnseen()) return;
    if (row.isJieDuanHp() && !canFitJieDuanHp(row)) return;
    // The tree demon's skills: in co-op the room's owner aims them, and all devices cast them by sendNetWorkSkill.
    if ((row.id == 10 || row.id == 11 || row.id == 879000) && game.fightCtrl->isNetWorkCopyMap())
        return CoopRoom::current->pickBossSkill(row.id == 11 ? 11 : 10);
    start(skill, row);
}

// Elites and bosses that walk come into view first. Small ones may lie in wait, and a partner has a view of his own.
bool monsterSkillSystem::strikesUnseen() const {
    const monsterInfo& row = *thisMonsterStatus->monsterConfig;
    return row.monsterType > 1 && row.canmove == 1 && !game.fightCtrl->isNetWorkCopyMap() && !Helper::isInScreen(object().position());
}

// The ice mist of a disciple on the hero's side makes the cooldown longer.
float monsterSkillSystem::cooldown(const monsterSkill& row) const {
    const float seconds = float(row.CD) / 1000 * timeFactor();
    const buff* mist = thisMonsterStatus->buffManager->getBuff(BUFF::NPC_BINGWU);
    return mist && mist->npc ? seconds * (1 + float(getShenTongEffect(*mist->npc, 7102002, 0)) / 100) : seconds;
}

// Each threshold of hit points lets the skill start once; the row lists them from the highest down. A yes uses one up, even when
// mayStart then refuses.
bool monsterSkillSystem::canFitJieDuanHp(const monsterSkill& sk) {
    const monsterStatus& unit = *thisMonsterStatus;
    if (unit.beenSkillControll) return false;
    if (!sk.isJieDuanHp()) return true;
    for (int i = 0; i < sk.JieDuanHPs.count(); ++i) {
        if (hasCompletedJieDuanHp(sk, i) || float(unit.HP) / float(unit.MAXHP) > float(Helper::wholeOf(sk.JieDuanHPs[i])) / 100) continue;
        ++listSkillJieDuanHPCompleted[sk.id];
        return true;
    }
    return false;
}

void monsterSkillSystem::leaveJieDuanHpBehind() {
    const double percent = 100 * thisMonsterStatus->HP / thisMonsterStatus->MAXHP;
    for (const auto& [id, skill] : dicSkills)
        if (const monsterSkill* row = SD::monsterSkill_Dic.find(id))
            listSkillJieDuanHPCompleted.set(id, toInt(std::ranges::count_if(row->JieDuanHPs, [&](const std::string& phase) { return percent < Helper::wholeOf(phase); })));
}

// ---- Casting -------------------------------------------------------------------------------------------------------

static Vec2 placeOf(CastPlace place, const Object& owner) {
    switch (place) {
        case CastPlace::Above: return owner.position() + Vec2{0, 1.5f};
        case CastPlace::AtHero: return game.fightCtrl->player->position();
        default: return owner.position();
    }
}

void monsterSkillSystem::start(skillDo& skill, const monsterSkill& row) {
    static const MonsterRosterLine unknown;
    const MonsterRosterLine* known = MonsterRoster::find(row.id);
    const MonsterRosterLine& line = known ? *known : unknown;
    if (!mayStart(row.id, *thisMonsterStatus) || (thisMonsterStatus->beenSkillControll && !line.whileHeld) || row.skillPre.empty()) return;

    Object* made = FactroyManager::CreactSkill(row.skillPre, placeOf(line.place, object()), 0, false);  // not the hero's
    if (!made) return;
    if (line.place == CastPlace::OnOwner) made->moveTo(&object());
    if (line.aim == Aim::Hero) made->setRight(game.fightCtrl->player->position() + Vec2{0, line.aimLift} - object().position());
    skill.skillPre = skill.skillGameObject = made;
    skill.lastCD = flyTimes;
    skill.isRuning = true;

    IMonsterSkill* script = made->get<IMonsterSkill>();
    if (!script && line.script) script = dynamic_cast<IMonsterSkill*>(&made->add(line.script()));
    if (script) script->DeploySkill(row, object());
    else Log::once(Log::Level::Error, "怪物技能尚未实现" + std::to_string(row.id));
}

// The cast's object may serve another monster by now: then there is nothing left to end.
void monsterSkillSystem::end(skillDo& skill) {
    skill.isRuning = false;
    const Ref<Object> cast = skill.skillGameObject;
    if (!cast.sameUse()) return;
    Helper::clearSkillButtle(*cast);
    if (IMonsterSkill* script = cast->get<IMonsterSkill>()) script->endSkill();
    FactroyManager::Despawn(cast);
}

void monsterSkillSystem::removeAllSkill() {
    for (auto&& [id, skill] : dicSkills)
        if (skill.isRuning) end(skill);
}

void monsterSkillSystem::silence() {
    for (auto&& [id, skill] : dicSkills)
        if (skill.isRuning && !revives(id)) end(skill);
}

void monsterSkillSystem::hidden() {
    if (GameObjectPool::instance) removeAllSkill();  // else the game is closing
}

void monsterSkillSystem::StopCurSkill() {
    for (auto&& [id, skill] : dicSkills) {
        if (!skill.isRuning) continue;
        Log::debug("暂停当前的技能" + std::to_string(id));
        return end(skill);
    }
}

bool monsterSkillSystem::cast(int skillId) {
    const monsterSkill& row = SD::monsterSkill_Dic.at(skillId);
    skillDo& skill = dicSkills[skillId];
    skill.id = skillId;
    if (skill.isRuning) end(skill);
    start(skill, row);
    return skill.isRuning;
}

// Casts only what the monster has: the message comes from another machine. Skill 879000 travels under the number 10.
void monsterSkillSystem::sendNetWorkSkill(int skillId, std::string_view targetUID, Vec2) {
    Log::debug("来自网络BOSS技能: skillId= " + std::to_string(skillId));
    const int held = skillId == 10 && !dicSkills.has(10) ? 879000 : skillId;
    if ((skillId != 10 && skillId != 11) || !dicSkills.has(held) || !SD::monsterSkill_Dic.has(held))
        return Log::error("网络BOSS技能尚未实现：skillId=" + std::to_string(skillId));
    const teamHero* target = game.team.getMember(std::string(targetUID));
    if (cast(held) && skillId == 10 && target) dicSkills.at(held).skillGameObject->send("aimAt", target->gameHero);
}

// ---- Held by a script ----------------------------------------------------------------------------------------------

int monsterSkillSystem::hold() {
    monsterStatus& unit = *thisMonsterStatus;
    unit.beenSkillControll = unit.bLimitMove = true;
    if (unit.characteAnimation) {      // else it would stand at the end of each animation
        unit.characteAnimation->RemoveDBEventListener();
        unit.characteAnimation->RemoveDBEventListener_Bianshen();
    }
    return holder = ++holds;
}

void monsterSkillSystem::letGo(int number) {
    if (number != holder) return;
    holder = 0;
    monsterStatus& unit = *thisMonsterStatus;
    unit.beenSkillControll = unit.bLimitMove = false;
    if (unit.isDead || !unit.characteAnimation) return;
    if (unit.buffStacks(BUFF::HUSHEN) > 0) {           // transformed
        unit.characteAnimation->AddDBEventListener_Bianshen();
        return unit.characteAnimation->StandAnim_Bianshen();
    }
    unit.characteAnimation->AddDBEventListener();
    unit.characteAnimation->StandAnim();
}
