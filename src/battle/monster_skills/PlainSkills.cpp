#include "battle/flow/FightCtrl.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/charStatus.h"
#include "battle/hero_skills/SkillBaGua.h"
#include "battle/monster_skills/MonsterSkill.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/Permutation.h"
#include "core/pure/Packed.h"
#include "engine/data/FieldList.h"
#include "engine/object/Time.h"

// What common monsters do. None of these holds its owner.

// One shot at the hero.
class SkillMonsterPuTong1 : public MonsterSkill {
    Task DeploySkill() override {
        shoot(row().buttlePre, object().right());
        co_return;
    }
};

// Shots all around, or five degrees apart towards the hero.
class ShotRing : public MonsterSkill {
    Task DeploySkill() override {
        const bool ahead = row().id == 3;
        Permutation::BulletPermutation360Instan_Monster(unit(), row(), object(), row().buttleNum, ahead ? float(row().buttleNum * 5) : 360, false);
        co_return;
    }
};

// Volleys that always go the same ways, half a second apart: who knows them stands between.
class JiaoDuan2Skill : public MonsterSkill {
public:
    std::string listDir;                               // degrees
    FIELDS(listDir)

private:
    Task DeploySkill() override {
        const List<int> ways = Helper::getSplitArray(listDir);
        for (int sendbuttleNum = 0; sendbuttleNum < row().buttleNum; ++sendbuttleNum) {
            co_await seconds(0.5f);
            for (const int way : ways) shoot(row().buttlePre, object().position(), Vec2::towards(float(way)), kNeverSpent).moveAlong(1);
        }
    }
};

// Shots that circle the monster.
class SkillMonster12 : public MonsterSkill {
    Task DeploySkill() override {
        constexpr float kRadius = 3, kTurn = 80;       // degrees a second
        for (const float angle : Permutation::BulletPermutation360Data(row().buttleNum, 360, false)) {  // a full ring
            Object& shot = shoot(row().buttlePre, object().position(), Vec2::towards(object().angle() + angle), kNeverSpent);
            shot.moveTo(&object());
            shot.moveAlong(kRadius);
        }
        for (;; co_await nextFrame()) {
            object().setPosition(owner().position() + Vec2{0, 1});
            object().setAngle(object().angle() + kTurn * Time::delta());
        }
    }
    void ended() override { SkillBaGua::lastQuaternion = object().angle(); }  // the hero's next ring begins there
};

// Rushes after the hero, a little slower than he runs.
class SkillMonster13 : public MonsterSkill {
    Task DeploySkill() override {
        for (;; co_await nextFrame()) {
            if (unit().isBinDong) continue;
            const float stride = hero().getSpeed() * 0.8f * Time::delta();
            const Vec2 way = heroPlace() - owner().position();
            owner().setPosition(way.length() <= stride ? heroPlace() : owner().position() + way.unit() * stride);
            object().setPosition(owner().position());
            if (!unit().characteAnimation) continue;
            animate("s2");             // each frame: as nothing holds it, other rules may animate it, too
            unit().characteAnimation->RemoveDBEventListener();
        }
    }
    void ended() override {
        if (unit().isDead || !unit().characteAnimation) return;
        animate("run");
        unit().characteAnimation->AddDBEventListener();
    }
};

static const Registered<JiaoDuan2Skill> volleys("JiaoDuan2Skill");
static const MonsterRoster roster{
    {.ids = {2}, .script = script<ShotRing>, .whileHeld = true},
    {.ids = {3}, .script = script<ShotRing>, .aim = Aim::Hero, .whileHeld = true},
    {.ids = {12}, .script = script<SkillMonster12>, .whileHeld = true},
    {.ids = {13}, .script = script<SkillMonster13>, .whileHeld = true},
    {.ids = {27}, .script = script<JiaoDuan2Skill>},
    {.ids = {14, 15, 26, 3008}, .script = script<SkillMonsterPuTong1>, .aim = Aim::Hero, .aimLift = 0.6f, .whileHeld = true},
};
