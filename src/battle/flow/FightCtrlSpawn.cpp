#include "battle/flow/MonsterMaking.h"
#include "battle/flow/Places.h"
#include "battle/flow/TileScene.h"
#include "battle/flow/Waves.h"
#include "battle/hero/CharacteMotor.h"
#include "battle/hud/FightTopUI.h"
#include "battle/skills/Permutation.h"
#include "config/C.h"
#include "config/StageType.h"
#include "core/pure/Packed.h"
#include "core/pure/Picks.h"
#include "engine/base/Log.h"
#include "engine/object/Guard.h"
#include "state/GameRuning.h"
#include "state/service/StageRules.h"

// Turns waves into monsters, by the pattern of their rows.

namespace {

enum class Turn {
    Next,                              // the wave goes on
    Over,                              // it is done and leaves the list; the waves after it wait for the next pass
    Stop                               // the same, and the monsters that this pass has queued wait, too
};

using MonsterMaking::raisedDamage;
using MonsterMaking::raisedHP;

// Column `enemy` by places from 0: what each pattern keeps there says stage_wave.
const monsterInfo& rowOf(const stage_wave& wave) { return SD::monster_Dic.at(Helper::wholeOf(wave.enemyArr[0])); }
int numberOf(const stage_wave& wave, int place) { return Helper::wholeOf(wave.enemyArr[place]); }

// ---- One by one --------------------------------------------------------------------------------------------------

// At the left or right edge, where the hero is going: a boss is in view as he is announced.
Vec2 atTheEdge(const FightCtrl& fight) {
    const float ahead = fight.chMotor->isMoveing ? fight.chMotor->movDir.x : 0;
    const bool right = ahead == 0 ? Global::byChance(50) : ahead > 0;
    return {(right ? fight.vec1 : fight.vec).x, fight.player->position().y + Global::RDFloat(-3, 3)};
}

Vec2 besideTheView(const FightCtrl& fight, bool boss) {
    const TileScene& map = *fight.curtilescent;
    if (const Vec2 place = map.GetActiveSpawnPos(); place != Vec2{}) return place;
    const Vec2 hero = fight.player->position();
    if (map.isHeroTopFreshMonster) return {hero.x + Global::RDFloat(-6, 6), hero.y + 13};
    if (map.isLeftBoxFreshMonster) {
        const Vec2 top = map.leftFreshMonsterBOX1->position();
        return top + (map.leftFreshMonsterBOX2->position() - top) * Global::RDFloat(0, 1);
    }
    return boss ? atTheEdge(fight) : Helper::RandomCircle(hero, float(Global::RDInt(18, 19)));  // just out of sight
}

// A boss for whom neither map nor stage has a place comes to the hero, as all others do.
Vec2 placeFor(const FightCtrl& fight, const monsterInfo& row) {
    const bool boss = row.monsterType == 3;
    if (boss) {
        if (const Ref<Object>& point = fight.curtilescent->bossPoint) return point->position();
        if (const std::string& place = fight.curStage().BOSSXY; !place.empty()) return placeOf(place, {});
    }
    return besideTheView(fight, boss);
}

Object* targetFor(const FightCtrl& fight, const monsterInfo& row) {
    const TileScene& map = *fight.curtilescent;
    if (row.monsterType == 3 && map.bossTarget) return map.bossTarget.get();
    return map.isSpecTarget ? map.getRandomTarget() : fight.player.get();
}

void announce(FightCtrl& fight, const monsterInfo& row) {
    if (game.isInfiModel || row.monsterType != 3 || row.id != fight.curStage().bossid) return;
    Log::debug("BOSS 刷新了！！！！");
    if (row.disableBossHP != 1 && fight.topUI) fight.topUI->showBossSlider();
}

Turn oneByOne(FightCtrl& fight, const Shared<Waveing>& wave, const stage_wave& way, bool& bossCame) {
    if (wave->freshCount >= numberOf(way, 1)) return Turn::Over;
    if (fight.flyTimes - wave->lastFreshTick < float(way.interval) / 1000) return Turn::Next;
    wave->lastFreshTick = fight.flyTimes;
    ++wave->freshCount;

    const monsterInfo& row = rowOf(way);
    const bool ordinary = row.monsterType == 1;
    const int living = game.curBronMonsterNumber - game.curKillNumber;
    if (ordinary && living >= fight.getMaxMonsterNumOn()) return Turn::Next;  // left out for good
    announce(fight, row);
    const Vec2 place = placeFor(fight, row);
    Object* target = targetFor(fight, row);
    if (ordinary) {
        fight.listGenerateList.add(generateInfo{wave, row.id, place, target});
        ++fight.freshNumOnThisFrame;
        return Turn::Next;
    }
    Object* made = fight.freshMonsterOnPostion(wave, row.id, place, target);
    if (!made || row.monsterType != 3) return Turn::Next;
    fight.curtilescent->object().send("SetBoss", Ref<monsterStatus>(made->need<monsterStatus>()));
    bossCame = true;
    return Turn::Next;
}

// ---- Rings and groups: they stay together and move only as a whole -----------------------------------------------

// A group's members come with its template, not by `take`. The row's multipliers don't count.
void fitIn(monsterStatus& unit, const FightCtrl& fight, const Waveing& wave, const monsterInfo& row) {
    unit.strMonsterPreName = row.curMonsterPre;
    MonsterMaking::setHP(unit, raisedHP(double(toLong(row.HP)), wave.HPAtton));
    unit.hate = raisedDamage(row.hate, wave.hateAtton);
    unit.playerUnit = fight.player;
    unit.monsterConfig = &row;
    unit.setCanBack(false);
}

void standAround(FightCtrl& fight, Waveing& wave, const stage_wave& way) {
    constexpr int kMost = 40;
    constexpr float kRadius = 10, kScale = 1.3f;
    const monsterInfo& row = rowOf(way);
    const Vec2 hero = fight.player->position();
    for (const float angle : Permutation::BulletPermutation360Data(std::min(numberOf(way, 1), kMost), 360, false)) {
        monsterStatus* unit = MonsterMaking::take(fight, row, row.curMonsterPre, hero + Vec2::towards(angle) * kRadius, fight.player.get());
        if (!unit) continue;
        unit->object().setLocalScale(kScale);
        fitIn(*unit, fight, wave, row);
        MonsterMaking::setSpeed(*unit, 0);
        MonsterMaking::enliven(*unit, false);
        wave.listMonster.add(unit->object());
    }
}

Turn ring(FightCtrl& fight, const Shared<Waveing>& wave, const stage_wave& way) {
    const float since = fight.flyTimes - wave->lastFreshTick;
    if (!wave->listMonster.empty()) {
        if (since < float(numberOf(way, 2))) return Turn::Next;
        for (const Ref<Object>& member : wave->listMonster) FactroyManager::Despawn(member);  // but for the fallen: others may use them
        wave->listMonster.clear();
        wave->lastFreshTick = fight.flyTimes;
        return Turn::Next;
    }
    if (since < float(numberOf(way, 3))) return Turn::Next;
    wave->lastFreshTick = fight.flyTimes;
    if (wave->freshCount >= numberOf(way, 4)) return Turn::Over;
    standAround(fight, *wave, way);
    ++wave->freshCount;
    return Turn::Next;
}

// Where a group begins and ends, by its direction: four ways past the hero, two across the view.
struct Way { Vec2 from, to; };
Way wayOf(int direction, Vec2 hero, Vec2 low, Vec2 high) {
    constexpr float kFar = 20, kBeyond = 5;
    const auto aside = float(Global::RDInt(-8, 8));
    switch (direction) {
        case 1: return {hero + Vec2{aside, -kFar}, hero + Vec2{0, kFar}};
        case 2: return {hero + Vec2{aside, kFar}, hero - Vec2{0, kFar}};
        case 3: return {hero + Vec2{-kFar, aside}, hero + Vec2{kFar, 0}};
        case 4: return {hero + Vec2{kFar, aside}, hero - Vec2{kFar, 0}};
        case 5: return {low - Vec2{kBeyond, kBeyond}, high + Vec2{kBeyond, kBeyond}};
        default: return {{high.x + kBeyond, low.y - kBeyond}, {low.x - kBeyond, high.y + kBeyond}};
    }
}

Turn group(FightCtrl& fight, const Shared<Waveing>& wave, const stage_wave& way) {
    if (wave->freshCount >= 1) return wave->temp ? Turn::Next : Turn::Stop;  // over once the group has arrived
    wave->lastFreshTick = fight.flyTimes;
    ++wave->freshCount;
    Object* all = FactroyManager::CreactObject(PoolTargetType::Skill, way.enemyArr[1]);
    if (!all) return Turn::Next;
    wave->temp = all;

    const int direction = numberOf(way, 3);
    Vec2 to;                           // without a direction the scene's origin
    if (direction >= 1 && direction <= 6) {
        const Way past = wayOf(direction, fight.player->position(), fight.vec, fight.vec1);
        all->moveTo(&fight.object());
        all->setPosition(past.from);
        to = past.to;
    }
    all->eachChild([&](Object& member) {
        fitIn(member.need<monsterStatus>(), fight, *wave, rowOf(way));
        wave->listMonster.add(member);
    });
    // The members were made with their group, so they go with it; also the fallen ones, which went to the pool's root.
    moveTo(*all, to, float(numberOf(way, 2))).then([wave, kept = Ref<Object>(all)] {
        for (const Ref<Object>& member : wave->listMonster)
            if (member) member->destroy();
        if (kept) kept->destroy();
        wave->listMonster.clear();
        wave->temp = nullptr;
    });
    return Turn::Next;
}

// ---- A square along the edges of the view ------------------------------------------------------------------------

Turn square(FightCtrl& fight, const Shared<Waveing>& wave, const stage_wave& way) {
    if (wave->freshCount > 0) return Turn::Stop;
    ++wave->freshCount;
    const int id = Helper::wholeOf(way.enemy), before = game.curBronMonsterNumber;
    const float left = fight.vec.x + 2, right = fight.vec1.x - 2, bottom = fight.vec.y - 1, top = fight.vec1.y + 1;
    const auto put = [&](float x, float y) { fight.freshMonsterOnPostion(wave, id, {x, y}, fight.player.get()); };
    for (int i = 0; i < toInt((right - left) * 0.5f); ++i) {
        put(left + 2 * float(i), bottom);
        put(left + 2 * float(i), top);
    }
    for (int i = 0; i < toInt((top - bottom) * 0.5f); ++i) {
        put(left, bottom + 2 * float(i));
        put(right, bottom + 2 * float(i));
    }
    Log::debug("方形围绕的怪物数:" + std::to_string(game.curBronMonsterNumber - before));
    return Turn::Stop;
}

// NPC enemies, one in each pass until all are there.
Turn disciples(FightCtrl& fight, const Shared<Waveing>& wave, const stage_wave& way) {
    const Vec2 place = Helper::RandomCircle(fight.player->position(), float(Global::RDInt(12, 14)));
    ++wave->freshCount;
    fight.freshNPCMonsterOnPostion(wave, numberOf(way, 0), place, fight.player.get());
    return wave->freshCount < numberOf(way, 1) ? Turn::Next : Turn::Stop;
}

Turn serve(FightCtrl& fight, const Shared<Waveing>& wave, bool& bossCame) {
    const stage_wave& way = SD::stage_wave_Dic.at(wave->waveid);
    switch (std::max(way.spec, 0)) {
        case 0: return oneByOne(fight, wave, way, bossCame);
        case 1: return ring(fight, wave, way);
        case 2: return group(fight, wave, way);
        case 3: return square(fight, wave, way);
        case 4: return disciples(fight, wave, way);
        default: return Turn::Next;    // never ends
    }
}

// At most one a pass: waves that are due together come one after the other.
void startDueWave(FightCtrl& fight) {
    for (const Shared<wave>& next : fight.listallWave) {
        if (float(next->freshSecond) > fight.flyTimes) continue;
        const Shared<wave> due = next;
        fight.listallWave.remove(due);
        for (const std::string& id : due->listWave)
            fight.listWaveing.add(Waveing(Helper::wholeOf(id), fight.flyTimes, due->HPAtton, due->speedAtton, due->hateAtton));
        return;
    }
}

void startBossWave(FightCtrl& fight) {
    const stage& here = fight.curStage();
    if (game.isInfiModel || here.type == StageType::Rooms || here.bosswave < 1 || fight.bBossWaveHaveFresh || fight.flyTimes < float(here.bosstime) / 1000) return;
    Log::debug("***刷新BOSS波次***");
    fight.listWaveing.add(Waveing(here.bosswave, fight.flyTimes, here.HPAtton, here.speedAtton, here.hateAtton));
    fight.bBossWaveHaveFresh = true;
}

}  // namespace

// The first stages have fewer monsters at once than others, and double speed lowers the number on all but three.
int FightCtrl::getMaxMonsterNumOn() const {
    const int id = curStage().id;
    if (id == 2 || id == 3 || id == kFirstBattle) return 250;
    if (isSpeedMode()) return 150;     // also on stage 1
    return id == 1 ? 250 : C::maxNumberMonsterOn;
}

void FightCtrl::FreshMonster() {
    if (!game.monsterAB || isDecided()) return;
    startDueWave(*this);
    startBossWave(*this);

    Turn turn = Turn::Next;
    bool bossCame = false;
    for (int i = 0; i < listWaveing.count() && turn == Turn::Next; ++i) {
        const Shared<Waveing> running = listWaveing[i];
        guarded(object(), "FreshMonster", [&] { turn = serve(*this, running, bossCame); });  // a bad row stops only its own wave
        if (turn != Turn::Next) listWaveing.remove(running);
    }
    if (bossCame) {                    // a fight that is broken off from now on goes on with him
        lastRecoveingTick = flyTimes;
        saveRecoveing();
    }
    if (turn == Turn::Stop) return;
    if (freshNumOnThisFrame > 0 && !bruning) GenerateMonster();
    freshNumOnThisFrame = 0;
}

// The last one queued comes first: four at once, then five at the end of each frame.
Task FightCtrl::GenerateMonster() {
    struct Running {                   // also when the task is stopped
        Ref<FightCtrl> fight;
        ~Running() { if (fight) fight->bruning = false; }
    } const running{this};
    bruning = true;
    int made = 0;
    for (int i = listGenerateList.count() - 1; i >= 0; --i) {
        const bool waited = made > 3;
        if (waited) co_await endOfFrame();
        made = waited ? 0 : made + 1;
        const Shared<generateInfo> next = listGenerateList[i];
        listGenerateList.removeAt(i);
        freshMonsterOnPostion(next->wving, next->monsterId, next->pos, next->targetUnit.get());
    }
}
