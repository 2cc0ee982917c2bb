// bench_crowd M B STEPS [effects|companions]: a crowd of M monsters and B bullets goes through the game's own units, pools,
// contacts and damage, under the battle screen and with its numbers, without drawing. An error in the log fails it.
// Prints "M B steps ms_per_step hits kills" of those steps, then what they allocated.
#include "battle/flow/FightCtrl.h"
#include "battle/companions/NpcStatus.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/charStatus.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/BulletSetting.h"
#include "battle/skills/simpleButtleControll.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Heroes.h"
#include "config/SD.h"
#include "config/Skills.h"
#include "config/Stages.h"
#include "core/GameManager.h"
#include "core/pure/Global.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/draw/Camera.h"
#include "engine/object/Loop.h"
#include "engine/object/Scene.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"
#include "engine/sound/Sound.h"
#include "Allocations.h"
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <new>

namespace {

constexpr const char* kTemplates =
    "crowdMonster tag=Enemy layer=Monster : Body : Collider radius=0.3 : monsterStatus\n"
    "crowdBullet : Body : Collider radius=0.1 : BulletMove : simpleButtleControll\n";
// With `effects`: the bullets have trails, impacts, marks and sounds, and all of them are in view.
constexpr const char* kEffects = "crowdSword like=crowdBullet : Effect body=skill/sword_jade grandeur=2\n";
constexpr float kRing = 12;                             // units from where the hero began to where monsters appear
constexpr float kCircle = 4, kWalk = 1.5f;              // radius of the hero's way, units; his speed, units a second
constexpr float kDegrees = 57.29578f;                   // of a radian
constexpr float kReach = 0.5f, kTouchEvery = 0.5f;      // how near monsters come; s between two touches
constexpr float kFlight = 1.5f;                         // of a bullet, s
constexpr int kHitsToFall = 30;                         // of a monster

class Throng {
public:
    Throng(int monsters, int bullets) : wanted(bullets) {
        open();
        beast = {.id = 900001, .monsterType = 1, .HP = 1, .hate = 1, .canmove = 1, .speed = 200, .monsterPre = "crowdMonster",
                 .curMonsterPre = "crowdMonster", .noBlock = 1};
        SD::monster_Dic[beast.id] = beast;
        strength = kHitsToFall * averageHit();
        for (int i = 0; i < monsters; ++i) {
            units.emplace_back();
            come(units.back());
            units.back().nextTouch = kTouchEvery * float(i) / float(monsters);
        }
    }

    void step() {
        time += Time::kStep;
        hero().HP = float(hero().getMaxHp());
        hero().object().setPosition(middle + Vec2::towards(time * kWalk / kCircle * kDegrees) * kCircle);
        for (Unit& unit : units) {
            if (!unit.body->object().active() || unit.body->HP <= 0) ++kills, come(unit);
            chase(unit);
        }
        shoot();
        Loop::frame(Time::kStep, false);
    }

    int hits() { return hero().hateNum; }                // landed by the hero so far
    int kills = 0;

    void showEffects() {
        Templates::addText(kEffects, "crowd");
        game.fightCtrl->cv->size = 30;                 // the camera sees all
        Audio::open("assets/sound", false);
        Loop::on(Phase::End, "sound", Audio::frame);
        game.yinxiaoSet = 1;
        shot = "crowdSword";
    }

    // A disciple with all five divine abilities, and a maid.
    void bringCompanions() {
        FightCtrl& fight = *game.fightCtrl;
        const Shared<npcInfo> disciple = npcInfo{.lv = 10, .hp = 1000};
        for (int art = 7001001; art <= 7005001; art += 1000) disciple->dicShenTong.set(art, 3);  // its level
        fight.curFightNpc = fight.freshFightNpc(disciple, middle);
        fight.init8766ShiNv();
    }

private:
    struct Unit {
        monsterStatus* body = nullptr;
        float nextTouch = 0;           // at that `time`
    };
    static charStatus& hero() { return *game.fightCtrl->chinfo; }

    void open() {
        Random::shared().reseed(1);                        // every run is the same battle
        openServices("assets", std::filesystem::temp_directory_path() / "bench_crowd");
        SD::load("assets/tables");
        Templates::addFolder("assets/templates/builtin");  // the battle loads the rest
        Templates::addText(kTemplates, "crowd");
        Loop::on(Phase::Contacts, "contacts", Contacts::pass);
        game.lv = 10;
        game.yinxiaoSet = game.shenyinSet = game.zhengdong = 0;
        game.curHero = SD::hero_Dic.at(1);
        game.curSkill = SD::skillInfo_Dic.at(3);
        game.selectStageID = 1;

        Scene::open("Main");
        for (int frames = 0; !game.fightCtrl || !game.fightCtrl->inited; ++frames) {
            if (frames == 1000) throw Failure("the battle does not begin");
            Loop::frame(Time::kStep, false);
        }
        FightCtrl& fight = *game.fightCtrl;                // nobody comes and nothing is cast but what is measured
        fight.listallWave.clear();
        fight.listWaveing.clear();
        fight.bBossWaveHaveFresh = true;
        fight.chSkillSys->clearSkill();
        fight.topUI->togAutoHeroSkill->set(false);
        middle = fight.player->position();
        row = {.id = 900002, .hate = 100, .buttleSpeed = 800, .buttleThroughNum = 3};
    }

    Object& take(const char* name, Vec2 at) { return *FactroyManager::CreactMonsterPrefab(name, at); }

    double averageHit() {              // damage that a bullet does, critical hits included
        monsterStatus& target = take("crowdMonster", {0, 100}).need<monsterStatus>();
        target.monsterConfig = &beast;
        constexpr int kTries = 400;
        target.HP = target.MAXHP = 1e15;
        const double before = target.HP;
        simpleButtleControll& bullet = Object::make("try").add<simpleButtleControll>();
        bullet.skillCfg = &row;
        for (int i = 0; i < kTries; ++i)
            HeroHit{.skill = &row}.deal(target, Global::byChance(bullet.getHeroCritical(target)));
        const double hit = (before - target.HP) / kTries;
        bullet.object().destroy();
        FactroyManager::Despawn(&target.object());
        return hit;
    }

    void come(Unit& unit) {            // as a new monster, on the ring
        if (unit.body) FactroyManager::Despawn(&unit.body->object());
        monsterStatus& next = take("crowdMonster", middle + Vec2::towards(Global::RDFloat(0, 360)) * kRing).need<monsterStatus>();
        next.monsterConfig = &beast;
        next.strMonsterPreName = "crowdMonster";
        next.HP = next.MAXHP = strength;
        next.hate = 1;
        next.initialSpeed = next.maxSpeed = 2;
        next.playerUnit = game.fightCtrl->player;
        next.setCanBack(false);
        unit.body = &next;
    }

    void chase(Unit& unit) {
        const Vec2 way = hero().object().position() - unit.body->object().position();
        const bool there = way.squared() <= kReach * kReach;
        unit.body->bLimitMove = there;
        if (!there || time < unit.nextTouch) return;
        unit.nextTouch = time + kTouchEvery;
        hero().onDamage(unit.body->hate, &unit.body->object());
    }

    void shoot() {                     // at first few at a time, so that the bullets don't all end at once
        const Vec2 at = hero().object().position();
        const int flying = GameObjectPool::instance->FindActiveCount(shot);
        const int most = time < kFlight ? int(float(wanted) * Time::kStep / kFlight) + 1 : wanted;
        for (int i = std::min(wanted - flying, most); i > 0; --i) {
            Object* bullet = FactroyManager::CreactSkillBullet(shot, at, Global::RDFloat(0, 360), true);
            BulletSetting::setBullet(*bullet, row);
            FactroyManager::Despawn(bullet, kFlight);
        }
    }

    const char* shot = "crowdBullet";  // template of the bullets
    monsterInfo beast;                 // row of all monsters
    skillConfig row;                   // of the skill whose bullets fly
    double strength = 1;               // hit points of a monster
    std::vector<Unit> units;
    int wanted;                        // bullets in the air
    float time = 0;                    // s of all steps
    Vec2 middle;                       // of the hero's way
};

}  // namespace

int main(int count, char** arguments) try {
    if (count != 4 && count != 5) return std::fputs("bench_crowd MONSTERS BULLETS STEPS [effects|companions]\n", stderr), 1;
    const int monsters = std::atoi(arguments[1]), bullets = std::atoi(arguments[2]), steps = std::atoi(arguments[3]);
    Throng crowd(monsters, bullets);
    if (count == 5 && arguments[4] == std::string_view("companions")) crowd.bringCompanions();
    else if (count == 5) crowd.showEffects();
    for (int i = 0; i < 1000; ++i) crowd.step();           // until they are around the hero and the pools are warm

    const int hits = crowd.hits(), kills = crowd.kills;
    const size_t allocated = allocations;
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < steps; ++i) crowd.step();
    const std::chrono::duration<double, std::milli> spent = std::chrono::steady_clock::now() - start;
    const size_t made = allocations - allocated;
    std::printf("%d %d %d %.3f %d %d\n", monsters, bullets, steps, spent.count() / steps, crowd.hits() - hits, crowd.kills - kills);
    std::printf("%zu allocations, %d numbers in the air\n", made, GameObjectPool::instance->FindActiveCount("FightNum"));
    return Log::errors() > 0;
} catch (const std::exception& error) {
    return std::fprintf(stderr, "%s\n", error.what()), 1;
}
