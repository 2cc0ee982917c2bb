#include "battle/flow/TileScene.h"
#include "battle/monster_skills/BossSkill.h"
#include "battle/skills/BulletMove.h"
#include "battle/skills/BulletSetting.h"

// ---- Blades and shots from above the colossus ----------------------------------------------------------------------------

constexpr Vec2 kAbove{0, 1};           // from the colossus to where its shots start
constexpr float kBladeTurn = 30;       // degrees a second

// An aimed shot, then a blade that circles the colossus.
class MonsterSkill3001 : public BossSkill {
    Task DeploySkill() override {
        constexpr float kFlies = 1.7f;
        const Hold hold = holdOwner();
        face(heroPlace());
        play("cast");
        giveBack(shoot("bullet_monster_3001_1", owner().position() + kAbove, toHero(), kNeverSpent), kFlies);
        co_await seconds(kFlies);
        animate("stand");
        // The blade lasts without kNeverSpent: hits end only bullets of rows that name a buttlePre, and row 3001 names none.
        attach(shoot("bullet_monster_3001_2", {}, {1, 0}), object(), kAbove);
        for (;; co_await seconds(Time::kStep)) {
            object().setPosition(owner().position());
            object().setAngle(object().angle() + kBladeTurn * Time::kStep);
        }
    }
};

// A blade falls on a bending path and spins where it stops.
class MonsterSkill30011 : public BossSkill {
    Task DeploySkill() override {
        face(heroPlace());
        const Ref<Object> fxparent = make("bullet_monster_3001_3", owner().position() + kAbove, -90);
        BulletMoveCanStop& mover = fxparent->need<BulletMoveCanStop>();
        mover.speed = 3.5f;            // it comes to rest within the view
        mover.howTimeToStop = 1.5f;
        mover.callback = [this](Object& carrier) { attach(shoot("bullet_monster_3001_2", {}, {1, 0}, kNeverSpent), carrier, {0, 0.3f}); };
        for (;; co_await seconds(Time::kStep)) fxparent->setAngle(fxparent->angle() + kBladeTurn * Time::kStep);
    }
};

// A large wheel of fire that stays where it was made.
class MonsterSkill3002 : public BossSkill {
    Task DeploySkill() override {
        face(heroPlace());
        shoot("bullet_monster_3002", owner().position() + kAbove, {1, 0}, kNeverSpent).setLocalScale(3);
        co_return;
    }
};

// Nine waves of shots from the four edges of the field. On a map without edges nothing comes.
class MonsterSkill3003 : public BossSkill {
    Task DeploySkill() override {
        for (int sendBoCi = 0; sendBoCi < 9; ++sendBoCi) {
            const TileScene& map = *game.fightCtrl->curtilescent;
            for (int i = 0; i < row().buttleNum && map.topleft && map.downright; ++i) createBullet(map.topleft->position(), map.downright->position());
            co_await seconds(1);
        }
    }
    void createBullet(Vec2 topleft, Vec2 downright) {
        const Vec2 from = FightCtrl::getMapBianYuanRandPos(topleft, downright);
        const Vec2 inwards = from.x < topleft.x ? Vec2{1, 0} : from.x > downright.x ? Vec2{-1, 0} : Vec2{0, from.y < downright.y ? 1.f : -1.f};
        shoot("bullet_monster_3003", from, inwards);
    }
};

// ---- With the hands ------------------------------------------------------------------------------------------------------

// A strike, then five shots: at the hero and ahead of him by turns.
class MonsterSkill3004 : public BossSkill {
    Task DeploySkill() override {
        constexpr float kStrikes = 1.4f, kHurts = 0.3f, kPauses[] = {0.3f, 0.4f, 0.4f, 0.4f, 0.8f}, kReach = 1.6f;
        const Hold hold = holdOwner();
        face(heroPlace());
        const Ref<Object> downFx = warn(owner().position(), kReach, kStrikes);
        co_await windUp("hand_s1", kStrikes);
        strike(downFx);
        blow(owner().position(), kReach, kHurts);
        for (int i = 0; i < 5; ++i) {
            co_await seconds(kPauses[i]);
            const bool leads = i % 2 == 1;
            const Vec2 aim = heroPlace() + heroWay() * (leads ? 3.f : 0.f) - owner().position();
            giveBack(shoot(leads ? "bullet_monster_3004_1" : "bullet_monster_3003", owner().position(), aim), 2.4f);
        }
        animate("hand_run");
        co_await seconds(5);           // then the colossus is free, should a freeze have made the cast longer than its row says
    }
};

// Six pillars in a line towards the hero's side.
class MonsterSkill3005 : public BossSkill {
    Task DeploySkill() override {
        constexpr float kStrikes = 1.8f, kApart = 1.5f, kRadius = 0.7f;
        const Hold hold = holdOwner();
        const Vec2 way{heroSide(), 0};
        face(heroPlace());
        const Ref<Object> lane = warnLane("monsterDangerLane", owner().position(), way, {6 * kApart + kRadius, 2 * kRadius}, kStrikes);
        co_await windUp("hand_s2", kStrikes);
        for (int iTimes = 1; iTimes <= 6; ++iTimes) {
            giveBack(onGround(shoot("bullet_monster_3005", owner().position() + way * (kApart * float(iTimes)), {1, 0}, kNeverSpent)), 8);
            co_await seconds(0.2f);
        }
        giveBack(lane);
        animate("hand_run");
        co_await untilEnded();
    }
};

// ---- With the legs -------------------------------------------------------------------------------------------------------

// Runs after the hero three times as fast, then stamps; the shock stuns.
class MonsterSkill3006 : public BossSkill {
public:
    float TraceTimes = 3;              // s that it runs
    float radius = 4;                  // of the shock; it reaches 0.85 times as far with skill 3006, and 0.75 with 30061
    FIELDS(TraceTimes, radius)

private:
    Task DeploySkill() override {
        constexpr float kStamps = 1.8f, kShock = 2;
        const Hold hold = holdOwner();
        unit().bLimitMove = false;
        animate("leg_run");
        for (const double ends = Time::now() + TraceTimes; Time::now() < ends; co_await seconds(Time::kStep)) hasten(3);

        hasten(1);
        unit().bLimitMove = true;
        const float reach = radius * (row().id == 3006 ? 0.85f : 0.75f);
        const Ref<Object> mark = warn(owner().position(), reach, kStamps);
        co_await windUp("leg_s1", kStamps);
        strike(mark);
        make(row().buttlePre)->setLocalScale(reach);
        afflicts(blow(owner().position(), reach, kShock), BUFF::JIYUN);
        co_await seconds(kShock);
        giveBack(object());            // ends the cast
    }
    void hasten(float times) const {   // initialSpeed stays as it is: a saved battle keeps that one
        if (!unit().isBinDong && !unit().isDead) unit().maxSpeed = times * unit().initialSpeed;
    }
    void ended() override { hasten(1); }
};

// Kicks something at the hero that hurts and slows. Its template makes it harmless at first.
class MonsterSkill3007 : public BossSkill {
    Task DeploySkill() override {
        constexpr float kKicks = 1.3f;
        const Hold hold = holdOwner();
        const Ref<Object> lane = warnLane("monsterDangerLane", owner().position() + kAbove - heroBody(), toHero(), {14, 2}, kKicks);
        turnToHero(lane);
        co_await windUp("leg_s2", kKicks);
        giveBack(lane);
        const Ref<Object> fx = shoot("bullet_monster_3007", owner().position() + kAbove, toHero(), kNeverSpent);
        afflicts(fx->need<simpleButtleControll>(), BUFF::BUFFREDUCESPEED, 3);
        co_await seconds(3.2f);
        giveBack(object());            // ends the cast
    }
};

static const Registered<MonsterSkill3006> stamp("MonsterSkill3006");
static const MonsterRoster roster{
    {.ids = {3001}, .script = script<MonsterSkill3001>},
    {.ids = {30011}, .script = script<MonsterSkill30011>},
    {.ids = {3002}, .script = script<MonsterSkill3002>},
    {.ids = {3003}, .script = script<MonsterSkill3003>},
    {.ids = {3004, 30041}, .script = script<MonsterSkill3004>},
    {.ids = {3005, 30051}, .script = script<MonsterSkill3005>},
    {.ids = {3006, 30061}, .script = script<MonsterSkill3006>},
    {.ids = {3007, 30071}, .script = script<MonsterSkill3007>},
};
