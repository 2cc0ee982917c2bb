/*
 * Holds the extra skills of treasures and casts each when its time, kills or hits are reached.
 * castIf picks the skills of one trigger, and the test handed to it both decides and resets the
 * counter or clock. doSkill then goes one of three ways: an effect that ends by itself, a
 * formation that is counted while it stands, or a normal cast that a delayed action ends.
 */
#include "battle/hero/newFabaoSkill.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "battle/skills/SkillObject_Base.h"
#include "core/FactroyManager.h"
#include "core/Targets.h"
#include "state/GameClock.h"

static const Registered<newFabaoSkill> entry("newFabaoSkill");

fabaoExSkill::fabaoExSkill(int id, int type, float cd, int needKill, int needHate)
    : skillid(id), type(type), cd(cd), lastCd(gameClock.flyTimes), needKill(needKill), needHate(needHate) {}

// ---- When --------------------------------------------------------------------------------------------------------

template <class Ready>
void newFabaoSkill::castIf(fabaoExSkill::Trigger type, Ready&& ready) {
    for (int i = 0; i < lstFaBaSkill.count(); ++i)  // a cast may add one
        if (lstFaBaSkill[i].type == type && ready(lstFaBaSkill[i])) doSkill(lstFaBaSkill[i].skillid);
}

void newFabaoSkill::frame() {                          // not in steps: a cast may come a frame late
    if (game.isFightStop) return;                      // after the battle nobody would end the cast
    castIf(fabaoExSkill::ByTime, [now = gameClock.flyTimes](fabaoExSkill& skill) {
        // The clock restarts at the moment of the cast and doesn't catch up: with a cd of 10 s, a
        // cast at 10.02 puts the next after 20.02. The comma makes the assignment part of the
        // test, so it happens only when the time is up.
        return now - skill.lastCd > double(skill.cd) && (skill.lastCd = now, true);
    });
}
void newFabaoSkill::addKillMonster() {
    // Back to 0 before the cast begins, so kills made by the cast itself already count for the
    // next one.
    castIf(fabaoExSkill::ByKills, [](fabaoExSkill& skill) { return ++skill.kills >= skill.needKill && (skill.kills = 0, true); });
}
void newFabaoSkill::addHate() {
    castIf(fabaoExSkill::ByHits, [](fabaoExSkill& skill) { return ++skill.hates >= skill.needHate && (skill.hates = 0, true); });
}

// ---- What --------------------------------------------------------------------------------------------------------

namespace {
constexpr struct { int id; const char* marker; } kFormations[] = {  // the templates that show them
    {70102, "fabao_guiyihuan_hc2_3_1"}, {80103, "fabao_qiankunfu_hc2_3_1"}, {110104, "fabao_caifengjian_hc2_3_1"},
    {150104, "fabao_lingyuejian_hc2_3_1"},
};

struct Standing {  // effects that end by themselves
    int id;
    const char* effect;  // template
    int row;             // skill whose values it takes
};
constexpr Standing kStanding[] = {
    {31067, "SkillObject_YujianZhen", 1301}, {36067, "SkillObject_WildWind", 1701}, {37067, "SkillObject_XumiePlus", 2001},
};

Vec2 placeOf(int id, const Object& hero) {
    if (id == 30101) return {battleField.view.x + 2, battleField.view.centre().y};  // comes in from the left
    return hero.position() + Vec2{0, 0.9f};
}
}  // namespace

void newFabaoSkill::doSkill(int skillid) {
    for (const Standing& skill : kStanding) {
        if (skill.id != skillid) continue;
        // Only 37067 looks for a target, within 6 units; without one it stands at the hero's place
        // like the others.
        const Object* nearest = skillid == 37067 ? Helper::findTargetCircleJustOne(object(), 6) : nullptr;
        const Vec2 at = nearest ? nearest->position() : object().position();
        SkillObject_Base::make(skill.effect, at).castBy(SD::skillInfo_Dic.at(skill.row)).StartSkillEffect();
        return;
    }
    // ContinueTime is in milliseconds: 5000 gives 5 s. The standing effects have returned by now
    // and don't use it.
    const float seconds = float(SD::skillInfo_Dic.at(skillid).ContinueTime) / 1000;
    for (const auto& formation : kFormations) {
        if (formation.id != skillid) continue;
        // A number and not a flag: if the same formation is laid again before the first ends, the
        // count goes from 2 to 1 and getFaZhengIsDoing stays true.
        ++dicFaZheng[skillid];
        const Ref<Object> marker = FactroyManager::CreactSkillBullet(formation.marker, &object(), object().position(), 0, true);
        game.fightCtrl->addDelayAction(seconds, [treasures = Ref<newFabaoSkill>(this), marker, skillid] {
            // This component may be gone by then; the marker is taken away in either case.
            if (treasures) --treasures->dicFaZheng[skillid];
            FactroyManager::Despawn(marker);
        });
        return;
    }
    // A cast that yields no script leaves nothing to end. Otherwise a Ref to its object is kept
    // instead of the bare pointer, as the object may vanish before the time is over.
    if (const IPlayerSkill* script = castSkill(skillid, placeOf(skillid, object())))
        game.fightCtrl->addDelayAction(seconds, [skill = Ref<Object>(script->object())] { endCast(skill); });
}
