/*
 * Takes monsters, bosses and NPCs from the prefab pool and makes them ready to fight. Monsters and
 * bosses start in take, which wipes what the last use left behind; then come speed, hit points and
 * damage, then skills, and then the moving figure. NPC enemies have another component, so they go
 * from fromPool straight to their own setup. The order matters because the later helpers read
 * monsterConfig, which take sets. Wave monsters, monsters from a save and those called by NPC
 * skills differ in which bonuses apply and in what is counted.
 */
#include "battle/companions/NpcSkillSystem.h"
#include "battle/companions/NpcStatus.h"
#include "battle/flow/Danger.h"
#include "battle/flow/MonsterMaking.h"
#include "battle/flow/Places.h"
#include "battle/flow/TileScene.h"
#include "battle/flow/Waves.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/charStatus.h"
#include "battle/monster_skills/monsterSkillSystem.h"
#include "battle/skills/Permutation.h"
#include "core/Layers.h"
#include "core/pure/Global.h"
#include "engine/base/Log.h"
#include "state/service/StageRules.h"

// Puts units on the battle field.

// ---- What they share ---------------------------------------------------------------------------------------------

static Object* fromPool(FightCtrl& fight, std::string_view pre, Vec2 pos) {
    Object* made = FactroyManager::CreactMonsterPrefab(pre, pos, true);
    if (!made) {
        Log::error("怪物预制体找不到:" + std::string(pre));
        return nullptr;
    }
    made->moveTo(&fight.object());
    made->setPosition(pos);
    // A reused object may still have the scale of its last use, such as 0.3 for a dummy, so
    // callers that want another scale set it after this.
    made->setLocalScale(1);
    return made;
}

// Gives back null if the prefab is missing, so each caller checks first. Hit points and speed
// still have to be set by the caller, and the unit doesn't count as a kill unless the caller
// switches that on.
monsterStatus* MonsterMaking::take(FightCtrl& fight, const monsterInfo& row, std::string_view pre, Vec2 pos, Object* target) {
    Object* made = fromPool(fight, pre, pos);
    if (!made) return nullptr;
    monsterStatus& unit = made->need<monsterStatus>();
    unit.enable(true);
    unit.isNeedCalKillNumber = false;
    unit.strMonsterPreName = pre;
    unit.hate = row.hate;
    unit.playerUnit = target;
    unit.monsterConfig = &row;
    // The scheduler of a reused object may hold the skills of another monster. It stays off, and
    // skillSystem stays null, until giveSkills turns it on for the new row.
    unit.skillSystem = nullptr;
    if (monsterSkillSystem* skills = made->get<monsterSkillSystem>()) {
        skills->resetTime();
        skills->enable(false);
    }
    return &unit;
}

// A factor below 1 counts as 1, so an empty column can't wipe out the hit points: HP 1000 with
// HPadd 0 and HPadd2 3 gives 3000.
double MonsterMaking::hitPoints(const monsterInfo& row) {
    return double(toLong(row.HP)) * std::max(row.HPadd, 1) * std::max(row.HPadd2, 1);
}

// raisedHP and raisedDamage work out percents in single precision.
double MonsterMaking::raisedHP(double hitPoints, double percent) {
    // 1000 points with 50 percent become 1500. Zero or a negative percent leaves the value as it
    // is, so this never weakens a unit. Beyond 16777216 a float can't hold every whole number, so
    // very large raised values come out slightly rounded.
    return percent > 0 ? double(toLong(float(hitPoints) * (1 + float(percent) / 100))) : hitPoints;
}
// 20 damage with 50 percent becomes 30; below 1 percent nothing changes.
int MonsterMaking::raisedDamage(int damage, int percent) { return percent >= 1 ? toInt((1 + float(percent) / 100) * float(damage)) : damage; }

void MonsterMaking::setHP(monsterStatus& unit, double points) { unit.MAXHP = unit.HP = points; }
void MonsterMaking::setSpeed(monsterStatus& unit, float speed) { unit.maxSpeed = unit.initialSpeed = speed; }

// Needs monsterConfig, so it comes after take; a unit without a figure is left alone. With
// `returns` the figure's event listener is attached too, which wave monsters and bosses ask for
// and restored monsters don't.
void MonsterMaking::enliven(monsterStatus& unit, bool returns) {
    CharacterArmatureAnimtion* figure = unit.characteAnimation.get();
    if (!figure || !figure->armatureComponent) return;
    figure->armatureComponent->ticking = true;
    if (returns) figure->AddDBEventListener();
    figure->justResetColor();
    figure->lastAnimtionName = "stand";
    if (unit.monsterConfig->canmove == 1) figure->RunAnimation();
    else figure->StandAnimation();
}

// An ordinary monster without skills goes without a scheduler. `timeline`: also what its row casts at fixed seconds.
static void giveSkills(monsterStatus& unit, bool timeline) {
    const monsterInfo& row = *unit.monsterConfig;
    monsterSkillSystem* skills = unit.object().get<monsterSkillSystem>();
    // Leaves skillSystem null, so whoever uses it must check. Other monster types get a scheduler
    // even with empty skills, since their timeline may still hold something to cast.
    if (!skills || (row.skills.empty() && row.monsterType == 1)) return;
    skills->enable(true);
    skills->addSkills(row.skills);
    if (timeline && !row.skillAI.empty()) skills->addSkillAI(row.skillAI);
    unit.skillSystem = skills;
}

static void closeBox(monsterStatus& unit) {
    if (unit.monsterConfig->disableBox2D == 1 && unit.boxcollider2D) unit.boxcollider2D->enable(false);
}

// A boss may have dissolved in its last use.
static void wholeAgain(monsterStatus& unit) {
    if (unit.monsterConfig->monsterType == 3 && unit.characteAnimation) unit.characteAnimation->resetXiaoRong();
}

// ---- Monsters ----------------------------------------------------------------------------------------------------

using namespace MonsterMaking;

// Who plays the endless tower at double speed meets stronger monsters.
static bool endlessAtDouble(const FightCtrl& fight) { return game.isInfiModel && fight.isSpeedMode(); }

Object* FightCtrl::freshMonsterOnPostion(const Shared<Waveing>& wving, int monsterId, Vec2 pos, Object* targetUnit) {
    const monsterInfo& row = SD::monster_Dic.at(monsterId);
    monsterStatus* unit = take(*this, row, row.curMonsterPre, pos, targetUnit);
    // Leaves before the count of made monsters goes up, so a missing prefab doesn't add a monster
    // that nobody can kill.
    if (!unit) return nullptr;
    unit->isNeedCalKillNumber = true;

    // Without a wave, as for the monsters around a boss, the default values of an empty Waveing
    // are used.
    const Waveing none, &boost = wving ? *wving : none;
    // Row speeds are in hundredths: 300 with a wave bonus of 20 percent gives 3 * 1.2 = 3.6. A
    // negative bonus counts as 0.
    setSpeed(*unit, row.speed / 100 * (1 + float(std::max(boost.speedAtton, 0)) / 100));
    double hp = raisedHP(hitPoints(row), boost.HPAtton);
    int damage = raisedDamage(row.hate, boost.hateAtton);
    if (endlessAtDouble(*this)) {
        // This multiplies what the wave has raised already: 1000 points with 50 percent are 1500,
        // and then 2250. Damage of 20 goes to 30 and then to 60.
        hp = double(toLong(hp * 1.5));
        damage = toInt(2.0 * damage);
    }
    if (isZLDG()) {
        // On the map one factor serves both hit points and damage; elsewhere in the dungeon each
        // has its own.
        const bool map = isZLDG_ZLS();
        hp *= map ? Danger::onMap(curDamageVal) : Danger::hitPoints(curDamageVal);
        damage = toInt(damage * (map ? Danger::onMap(curDamageVal) : Danger::damage(curDamageVal)));
    }
    setHP(*unit, hp);
    unit->hate = damage;

    giveSkills(*unit, true);
    ++game.curBronMonsterNumber;
    wholeAgain(*unit);
    enliven(*unit, true);
    closeBox(*unit);
    // Comes last because it starts the repeating affixes, which should find hit points, damage and
    // skills in place.
    unit->InitializationComplete();
    return &unit->object();
}

Object* FightCtrl::freshMonsterOnPostion(const recoveMonster& saved) {
    const monsterInfo& row = SD::monster_Dic.at(saved.monsterId);
    // The saved template name is used, not curMonsterPre, because drawLooks draws the looks anew
    // with each load and the monster would come back with another body.
    monsterStatus* unit = take(*this, row, saved.strMonsterPreName, {saved.x, saved.y}, player.get());
    if (!unit) return nullptr;
    unit->isNeedCalKillNumber = true;  // it counts as made already, so its death must count too
    setSpeed(*unit, saved.maxSpeed);
    // Saved values already contain the bonuses of wave and speed mode, so nothing is raised again.
    // MAXHP and HP are set apart because the monster may have been wounded.
    unit->MAXHP = saved.MAXHP;
    unit->HP = saved.HP;
    unit->hate = saved.hate;
    giveSkills(*unit, false);          // a monster that is back has no timeline
    if (unit->skillSystem) unit->skillSystem->leaveJieDuanHpBehind();
    wholeAgain(*unit);
    enliven(*unit, false);
    closeBox(*unit);
    unit->InitializationComplete();
    return &unit->object();
}

// For skills of NPCs. At double speed its factors are those above.
Object* FightCtrl::freshMonsterOnPostion(int monsterId, Vec2 pos, Object* targetUnit) {
    const monsterInfo& row = SD::monster_Dic.at(monsterId);
    monsterStatus* unit = take(*this, row, row.curMonsterPre, pos, targetUnit);
    if (!unit) return nullptr;
    unit->isNeedCalKillNumber = true;
    const bool harder = endlessAtDouble(*this);
    setSpeed(*unit, row.speed / 100);
    // HPadd and HPadd2 don't count here: HP 1000 stays 1000, or becomes 1500 in the endless tower
    // at double speed.
    setHP(*unit, double(toLong(double(toLong(row.HP)) * (harder ? 1.5 : 1))));
    unit->hate = toInt(double(row.hate) * (harder ? 2 : 1));
    giveSkills(*unit, false);
    ++game.curBronMonsterNumber;
    wholeAgain(*unit);
    enliven(*unit, false);
    return &unit->object();
}

// ---- NPCs: enemies, and the disciple who fights at the hero's side ------------------------------------------------

Object* FightCtrl::freshNPCMonsterOnPostion(const Shared<Waveing>& wving, int NPCID, Vec2 pos, Object*) {
    const npc_monsterinfo& row = SD::npc_monsterinfo_Dic.at(NPCID);
    Object* made = fromPool(*this, row.npcPre, pos);
    if (!made) return nullptr;
    // Has to follow fromPool, which sets the scale to 1.
    made->setLocalScale(0.65f);        // as all NPCs
    // Tag and layer set the sides apart: the disciple made by freshFightNpc gets "fightNPC" and
    // On::Player instead.
    made->tag = "Enemy";
    made->layer = On::Monster;
    NpcStatus& unit = made->need<NpcStatus>();
    const Waveing none, &boost = wving ? *wving : none;
    unit.type = NPCTYPE::ENEMY;
    unit.jingjie = row.jingjie;
    unit.maxSpeed = unit.initialSpeed = float(row.speed) / 100 * (1 + float(std::max(boost.speedAtton, 0)) / 100);
    unit.strMonsterPreName = row.npcPre;
    // Only the percents of the wave apply to NPC enemies, not those of double speed or of the
    // dungeon.
    unit.MAXHP = unit.HP = raisedHP(double(row.maxHP()), boost.HPAtton);
    unit.hate = float(raisedDamage(row.hate, boost.hateAtton));
    // The target passed by the caller is ignored; these NPCs are given the hero.
    unit.playerUnit = player;
    unit.monsterConfig = &row;
    if (NpcSkillSystem* skills = made->get<NpcSkillSystem>(); skills && !row.skills.empty()) {
        skills->addSkills(row.skills);
        unit.sksys = skills;
    }
    ++game.curBronMonsterNumber;
    if (unit.characteAnimation && unit.characteAnimation->armatureComponent) unit.characteAnimation->armatureComponent->ticking = true;
    unit.InitializationComplete();
    return made;
}

Ref<NpcStatus> FightCtrl::freshFightNpc(const Shared<npcInfo>& npc, Vec2 pos) {
    const Ref<NpcStatus> unit = freshNpc(npc, pos.x, pos.y, 0, false, true);
    if (!unit) return unit;
    unit->setNpcInfo(npc);
    unit->object().tag = "fightNPC";
    unit->object().layer = On::Player;
    // The disciple's attributes go to the hero. initHero calls this after the attribute graph,
    // which builds added attributes anew and would drop them, and before it works out MaxHP. Each
    // call adds them again, so making the same disciple twice would count them twice.
    unit->attrAddDic.each([this](int attribute, int value) { chinfo->addAttr(attribute, value); });
    return unit;
}

// ---- Boss stages -------------------------------------------------------------------------------------------------

Vec2 FightCtrl::getMapBianYuanRandPos(Vec2 topleft, Vec2 downright) {
    // Picks one of the four edges and a point 5 units outside it. With corners (-10, 10) and (10,
    // -10) the left edge gives x = -15 and y from -8 to 8, the right one x = 15 and y from -7 to
    // 7. The margins keep points away from the corners; a map narrower than 4 units or lower than
    // 6 would turn a range round.
    constexpr float kBeyond = 5, kMargin = 2, kMarginRight = 3;  // units; the right edge has a margin of its own
    const auto across = [&] { return Global::RDFloat(topleft.x + kMargin, downright.x - kMargin); };
    switch (Global::RDInt(1, 4)) {
        case 1: return {topleft.x - kBeyond, Global::RDFloat(downright.y + kMargin, topleft.y - kMargin)};
        case 2: return {across(), downright.y - kBeyond};
        case 3: return {downright.x + kBeyond, Global::RDFloat(downright.y + kMarginRight, topleft.y - kMarginRight)};
        default: return {across(), topleft.y + kBeyond};
    }
}

// Monsters that an event has added to the fight.
static void surroundBoss(FightCtrl& fight, const stage& row) {
    // Taking the list out empties it, so the next battle doesn't get these monsters again.
    const List<int> ids = std::exchange(game.copymapAttonMonsters, {});
    for (const int id : ids) {
        const Vec2 place = FightCtrl::getMapBianYuanRandPos(fight.curtilescent->topleft->position(), fight.curtilescent->downright->position());
        Object* made = fight.freshMonsterOnPostion({}, id, place, fight.player.get());
        if (!made) continue;
        monsterStatus& unit = made->need<monsterStatus>();
        // They were made without a wave, so the percents of the stage are put on here, as the boss
        // gets them.
        setHP(unit, raisedHP(unit.HP, row.HPAtton));
        unit.hate = raisedDamage(unit.hate, row.hateAtton);
    }
}

// InitializationComplete isn't called here: it starts the affixes that act again and again. Of these bosses only those of trials have
// any, and get them later: setUpMode.
void FightCtrl::freshBossAndShowBossHP() {
    const stage& here = curStage();
    const monsterInfo& row = SD::monster_Dic.at(here.bossid);
    const Ref<Object>& point = curtilescent->bossPoint;
    // The scene's own boss point comes first; bossStart serves maps that have none.
    monsterStatus* boss = take(*this, row, row.curMonsterPre, point ? point->position() : bossStart(here), player.get());
    if (!boss) return;
    surroundBoss(*this, here);
    if (curtilescent->spawnPoint) player->setPosition(curtilescent->spawnPoint->position());

    bossGO = boss->object();
    curtilescent->object().send("SetBoss", Ref<monsterStatus>(boss));
    // The boss isn't added to curBronMonsterNumber, and take has left its kill flag off, so it
    // stays out of the tally on both sides.
    setHP(*boss, raisedHP(hitPoints(row), here.HPAtton));
    boss->hate = raisedDamage(row.hate, here.hateAtton);
    setSpeed(*boss, row.speed / 100);
    if (isNetWorkCopyMap()) netWorkBossMonsterStatus = boss;
    giveSkills(*boss, true);
    wholeAgain(*boss);
    enliven(*boss, true);

    if (here.id == 981 || here.id == 982) {            // there are no such stages so far
        boss->buffManager->addBuff(BUFF::MONSTER_REDUCEHATE, 0, 0, {}, {});
    } else if (here.id == kDummies) {
        // Three rings of 20 make 60 dummies around the boss.
        for (const float radius : {7.0f, 11.0f, 15.0f}) freshSmallMuZhuang(*bossGO, radius);
    }
}

// The dummies get no skills and no speed, are not counted, and their figures aren't started by
// enliven. The ring is laid around where the centre stands at the time of the call.
void FightCtrl::freshSmallMuZhuang(const Object& monsterCenter, float ra) {
    constexpr int kDummy = 98200001, kCount = 20;
    const monsterInfo& row = SD::monster_Dic.at(kDummy);
    for (const float angle : Permutation::BulletPermutation360Data(kCount, 360, false)) {
        monsterStatus* unit = take(*this, row, row.curMonsterPre, monsterCenter.position() + Vec2::towards(angle) * ra, player.get());
        // All dummies share one template, so if it is missing for one, trying the rest would only
        // repeat the error.
        if (!unit) return;
        unit->object().setLocalScale(0.3f);
        setHP(*unit, hitPoints(row));
        setSpeed(*unit, 0);
    }
}
