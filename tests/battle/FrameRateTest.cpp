/*
 * Checks that frame rate and game speed change neither how often a skill is cast nor how many
 * bullets it makes. One fight is set up, then fire runs twice for each skill that has a script: at
 * 60 frames a second and speed 1, and at 30 frames and speed 2. Both runs last 200 steps and must
 * return the same pair, so fire first resets skills, bullets, cooldowns, counters and the random
 * seed.
 */
#include "support/BattleFixture.h"
#include "battle/hero/ZhuangBeiBuffInfo.h"
#include "battle/hud/FightTopUI.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Skills.h"
#include "core/GameObjectPool.h"
#include "engine/base/Random.h"
#include "engine/object/Loop.h"
#include "engine/object/Time.h"
#include <set>

namespace {

// Notes in every step which uses of a bullet's template it has seen.
struct BulletCounter : Component {
    Ref<Object> aim;
    std::string bullet;
    // A pooled object serves again for later bullets, so the pointer alone would count it once.
    // With the use number each use is an entry of its own, however many steps it is seen in.
    std::set<std::pair<const Object*, uint32_t>> seen;
    uint64_t lastStep = 0;

    void step() override {
        stopTweens(*aim);                                  // nothing moves the target
        aim->setPosition(game.fightCtrl->player->position() + Vec2{3, 0});
        for (const Object* one : GameObjectPool::instance->FindActiveObject(bullet)) seen.emplace(one, one->useNumber());
        // One frame can run several steps, more of them at 30 frames and speed 2. Scale zero stops
        // the time there, so that neither run goes on past its 200 steps.
        if (Time::steps() == lastStep) Time::setScale(0);
    }
};

class FrameRate : public BattleFixture {
protected:
    Ref<Object> aim;

    // Casts and bullets of four seconds.
    std::pair<int64_t, size_t> fire(const skillConfig& row, int perSecond, float speed) {
        simpleSkillSystem& skills = *hero().sksys;
        for (const int known : skills.getSkillList()) skills.removeSkill(known);
        GameObjectPool::instance->Clear(PoolTargetType::skillBullet);
        skills.skillCD.clear();
        skills.flyTimes = 0;
        fightState.dicSkillCountRecode.clear();
        ::Random::shared().reseed(1);
        BulletCounter& counter = Object::make("counter").add<BulletCounter>();
        counter.aim = aim;
        counter.bullet = row.buttlePre.substr(0, row.buttlePre.find('|'));
        counter.lastStep = Time::steps() + 200;
        hero().hateNum = 100;          // pays for one thunder wave
        skills.AddSkill(row.id);
        Time::setScale(speed);
        while (Time::steps() < counter.lastStep) Loop::frame(1.0 / perSecond, false);
        const size_t bullets = counter.seen.size();
        counter.object().destroy();
        return {fightState.dicSkillCountRecode.get(row.id, 0), bullets};
    }
};

TEST_F(FrameRate, ChangesNoSkillsCastsOrBullets) {
    begin();
    fight().bBossWaveHaveFresh = true;
    fight().topUI->enable(false);                          // the battle's screen sets the time scale to its own speed
    hero().addAttr(AttrType::ammonumber, 12);
    hero().HP = hero().MaxHP = 1e9f;
    monsterStatus& monster = spawn(101, hero().object().position());
    monster.HP = monster.MAXHP = 1e15;
    aim = monster.object();
    pass(1);
    size_t all = 0;
    for (const auto& [id, row] : SD::skillInfo_Dic) {
        if (!hasScript(id)) continue;
        const auto usual = fire(row, 60, 1);
        all += usual.second;
        EXPECT_EQ(fire(row, 30, 2), usual) << "skill " << id;
    }
    // Two runs without bullets would also be equal; this makes sure that there was something to
    // compare.
    EXPECT_GT(all, 1000);
}

}  // namespace
