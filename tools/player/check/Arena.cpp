/*
 * Sets up a battle in which one thing can be tried and measured, then drives it frame by frame.
 * Playing goes through a single frame step, which holds the hero at half his hit points and notes
 * healing and leaps. Questions about what happened compare the present with a baseline that
 * watch() takes, and the check for leftovers compares pool counts with those of the first
 * forgetSkills(). So forgetSkills() has to come before the thing under trial, and watch() right
 * before what is to be observed. The functions at the end turn such a battle into numbers that can
 * be compared.
 */
#include "player/check/Arena.h"
#include "battle/flow/FightCtrl.h"
#include "battle/flow/TileScene.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/CharacterInput.h"
#include "battle/hero/FightState.h"
#include "battle/hero/charStatus.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/simpleSkillSystem.h"
#include "core/FactroyManager.h"
#include "engine/base/Random.h"
#include "engine/object/Time.h"
#include "player/Player.h"

static FightCtrl& fight() { return *game.fightCtrl; }

constexpr int kMonsters = 36;

// Neighbours stand 10 degrees apart and the distances repeat every four: monster 5 stands at 50
// degrees, 3.5 units away.
static Vec2 aroundHero(int i) {
    constexpr float kDistances[] = {2, 3.5f, 5, 6.5f}; // units
    return fight().player->position() + Vec2::towards(360.0f * float(i) / kMonsters) * kDistances[i % 4];
}

Arena::Arena() : Arena(1, aroundHero) {}

Arena::Arena(int stage, const std::function<Vec2(int)>& placeOf) {
    constexpr int kMonster = 101;                      // a plain one
    Player::run("fight " + std::to_string(stage));
    // It follows the start of the battle, so that chance drawn while entering does not shift what
    // comes after.
    Random::shared().reseed(1);                        // the same, whatever was tried before
    fight().listallWave.clear();
    fight().listWaveing.clear();
    fight().bBossWaveHaveFresh = true;
    fight().bCanSelectEntries = false;
    hero().bNewUserGuided = true;                      // no rescue comes in between
    hero().hateNum = 1000;                             // some arts are paid with hits landed
    for (int i = 0; placeOf && i < kMonsters; ++i) {
        Object* monster = fight().freshMonsterOnPostion({}, kMonster, placeOf(i), fight().benmingCopyScene ? fight().curtilescent->getRandomTarget() : fight().player.get());
        if (!monster) throw Failure("no monster comes into the arena");
        monsterStatus& unit = monster->need<monsterStatus>();
        unit.MAXHP = unit.HP = 1e12;
        unit.hate = 1;                                 // damage
        // Monsters 0, 9, 18 and 27 keep their speed; with aroundHero they start on four sides, at
        // 2, 3.5, 5 and 6.5 units. The zero in initialSpeed also tells putBack() whom to return.
        if (i % 9 != 0) unit.maxSpeed = unit.initialSpeed = 0;  // few come to the hero
        monsters.add(monster), places.add(monster->position());
    }
    fight().findScreenRangMonter(0);                   // renews the list of targets, for a skill that is cast before the next frame
    // Comes last, so that the setup itself does not count as something that happened.
    watch();
}

charStatus& Arena::hero() const { return *fight().chinfo; }

void Arena::forgetSkills() {
    for (const int skill : hero().sksys->getSkillList()) hero().sksys->removeSkill(skill);
    // A later call keeps the first counts, so what was made in between still shows as left behind.
    if (usedBefore.empty()) usedBefore = inUse();
}

// ---- Playing -----------------------------------------------------------------------------------------------------------

// The hero walks to and fro and rests, at half its hit points.
void Arena::frame() {
    constexpr int kLeg = 25;                           // frames
    constexpr float kHealed = 0.02f, kLeap = 1;        // more than regeneration, as a share of all hit points; more than a step, units
    // Four legs of 25 frames: rest, right, rest, left; then again from frame 100.
    const int leg = frames++ / kLeg % 4;
    CharacterInput& input = fight().player->need<CharacterInput>();
    if (leg % 2 && !rests) input.JoystickMove({leg == 1 ? 1.0f : -1.0f, 0});
    else input.JoystickMoveEnd();

    const float full = float(hero().getMaxHp());
    const Vec2 from = fight().player->position();
    // Set anew before each frame, so healing has room to show and losses do not add up. A frame
    // that ends at 53% adds 0.03 to healed and sets helped; one at 51% adds 0.01 but passes for
    // regeneration.
    hero().HP = full / 2;
    Player::frame();
    healed += double(std::max(0.f, hero().HP / full - 0.5f));
    helped |= hero().HP > full * (0.5f + kHealed) || (fight().player->position() - from).length() > kLeap;
}

void Arena::play(double seconds) {
    for (const double end = Time::real() + seconds; Time::real() < end;) frame();
}

void Arena::putBack() {
    for (int i = 0; i < monsters.count(); ++i)
        if (monsters[i]->need<monsterStatus>().initialSpeed == 0) monsters[i]->setPosition(places[i]);
}

void Arena::watch() {
    damageBefore = fightState.damageDone;
    valuesBefore = valuesOf(hero());
    helped = false;
}

bool Arena::enemyWasReached() const {
    const auto marked = [](const Ref<Object>& monster) {
        return monster.sameUse() && (monster->need<BuffManager>().getAllDebuffLayerCount() > 0 || monster->need<monsterStatus>().isBinDong);
    };
    return fightState.damageDone > damageBefore || std::any_of(monsters.begin(), monsters.end(), marked);
}

bool Arena::somethingHappened() const { return helped || enemyWasReached() || valuesOf(hero()) != valuesBefore; }

// The order of the result must match the enum State, by which workIn() picks an entry.
List<double> Arena::state() const {
    double marked = 0, frozen = 0, moved = 0;
    for (int i = 0; i < monsters.count(); ++i) {
        if (!monsters[i].sameUse()) continue;
        marked += monsters[i]->need<BuffManager>().getAllDebuffLayerCount() > 0;
        frozen += monsters[i]->need<monsterStatus>().isBinDong;
        moved += (monsters[i]->position() - places[i]).length() > 1;
    }
    return {marked, frozen, moved, double(hero().GetPlayerShield()), double(hero().baseSpeed), double(!hero().object().need<Collider>().enabled())};
}

// Looks before it plays and again after each slice of 0.2 s, before the time is checked, so an
// effect in the last slice still counts.
void Arena::playUntilSomethingHappens(double longest) {
    for (const double end = Time::real() + longest; !somethingHappened(); play(0.2))
        if (Time::real() > end) throw Failure("does nothing");
}

// ---- What stays --------------------------------------------------------------------------------------------------------

std::map<std::string, int> Arena::inUse() const {
    std::map<std::string, int> counts;
    const GameObjectPool& pool = *GameObjectPool::instance;
    GameObjectPool::instance->eachPool([&](const std::string& name, int) {
        const List<Object*> things = pool.FindActiveObject(name);
        // A single thing that hangs on the hero counts as none; two of a kind count as two.
        counts[name] = things.count() == 1 && things[0]->parent() == &hero().object() ? 0 : things.count();
    });
    return counts;
}

// Things to pick up may lie until he comes, and a buff's icon shows as long as the buff.
void Arena::expectNothingLeft() {
    constexpr double kLongest = 35;                    // s; formations stand for 30
    for (const Ref<Object>& monster : std::exchange(monsters, {})) FactroyManager::Despawn(monster);
    // A pool that is new since forgetSkills() counts from zero, as the lookup in usedBefore adds
    // it. With 3 before and 5 now, 2 are reported; fewer than before is no matter. The first look
    // comes before any playing.
    for (const double end = Time::real() + kLongest;; play(0.5)) {
        std::string left;
        for (const auto& [name, count] : inUse())
            if (count > usedBefore[name] && name != "itemDrop" && name != "buffRander") left += " " + std::to_string(count - usedBefore[name]) + " " + name;
        if (left.empty()) return;
        if (Time::real() > end) throw Failure("leaves behind" + left);
    }
}

std::string valuesOf(const charStatus& hero) {
    std::string values;
    // Writes each number with a space after it, so that neighbouring values can't run together.
    const auto add = [&](auto... numbers) { ((values += std::to_string(numbers) + " "), ...); };
    hero.attrAddDic.each(add);
    for (const auto& [skill, table] : hero.skillAttrAddDic) table.each([&](int attribute, int value) { add(skill, attribute, value); });
    add(hero.getMaxHp(), hero.getHPRecove(), hero.getPickRange(), hero.getCritical(), hero.getAttackAtton(), hero.getDefense(), hero.getSpeed());
    add(hero.getMoneyRate(), hero.getExpRate(), hero.getBallisticNum(), hero.getBalllisticPass(), hero.getBallisticSpeed(), hero.getBallisticRange());
    add(hero.getBallisticTime(), hero.shields.count(), hero.MianShangBuffNum, hero.buffManager->getAllDebuffLayerCount());
    // Swords that the hero does not have count as 0, which keeps the text in step between heroes.
    for (const SkillRef<GuardSwords>* swords : {&hero.xf41904, &hero.shentong110, &hero.shentong4010140}) add(*swords ? (*swords)->nCurJianNumber : 0);
    add(game.getMoneyCount, game.getYaoDanCount);
    return values;
}

List<double> workIn(const std::function<void(Arena&)>& prepare) {
    constexpr int kLooks = 96;                         // one each half second
    Arena arena;
    arena.forgetSkills();
    game.fightCtrl->topUI->togAutoHeroSkill->set(false);
    prepare(arena);
    // The state before any play is the first of 97 samples that are summed; a monster frozen for 2
    // s adds about 4 to Frozen.
    List<double> work = arena.state();
    for (int look = 0; look < kLooks; ++look) {
        arena.play(0.5);
        const List<double> now = arena.state();
        // Only after the state was read, or the shifts would be gone before they count. Each look
        // thus measures the shifts of its own half second for the monsters that stand still.
        arena.putBack();
        for (int i = 0; i < now.count(); ++i) work[i] += now[i];
    }
    if (fightState.damageDone > 0) work[Arena::Moved] = 0;  // blows throw them about by chance
    work.add(fightState.damageDone), work.add(arena.healed);
    return work;
}

// The margin is a share of the larger value: 100 and 104 pass as equal (4 against 5.2), 100 and
// 106 differ (6 against 5.3). Zero differs from anything positive. The second list must be at
// least as long as the first.
bool differ(const List<double>& one, const List<double>& other) {
    constexpr double kChance = 0.05;                   // share by which two runs of the same differ
    for (int i = 0; i < one.count(); ++i)
        if (std::abs(one[i] - other[i]) > kChance * std::max(one[i], other[i])) return true;
    return false;
}
