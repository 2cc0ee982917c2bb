#include "battle/monster_skills/BossSkill.h"
#include "battle/monster_skills/MonsterScripts.h"
#include "battle/skills/BulletSetting.h"
#include "battle/skills/MovePWX.h"
#include "battle/skills/Permutation.h"

// ---- A channel, a ring of shots, and a rage for the rest of the monster's life --------------------------------------------

class monsterSkill1001 : public BossSkill, public HitPointLock {
public:
    float X = 3;                       // s of the channel
    double xiShouHate = 0;             // damage that it has swallowed; no rule reads it
    FIELDS(X)

    bool isLockHP() const override { return channels; }
    bool addXiShouHate(double damage) override {
        if (channels) xiShouHate += damage;
        return channels;
    }

private:
    Task DeploySkill() override {
        constexpr float kUntilRage = 2, kShotsFly = 1.7f;      // s
        const Hold hold = holdOwner();
        channels = true;
        animate("s1_1");
        const Ref<Object> objLianTiao = hang("bullet_461001_1");
        wrap(*objLianTiao);
        co_await seconds(X);

        channels = false;
        giveBack(objLianTiao);
        co_await play("s1_2");
        animate("run");
        // A full ring, which also moves with the monster.
        for (const float angle : Permutation::BulletPermutation360Data(row().buttleNum, 360, false))
            giveBack(hangOn(shoot("bullet_461001_2", {1, 0}), Vec2::towards(angle)), kShotsFly);
        // The rage comes even if the cast is cut short before.
        game.fightCtrl->addDelayAction(kUntilRage, [monster = Ref(unit())] { enrage(monster); }, owner());
        co_await seconds(kUntilRage);
    }
    static void enrage(const Ref<monsterStatus>& monster) {
        if (!monster.sameUse() || !monster->running() || monster->isDead) return;
        monster->initialSpeed *= 1.5f;
        if (!monster->isBinDong) monster->maxSpeed = monster->initialSpeed;
        monster->hate = toInt(2.0 * monster->hate);
        show("bullet_461001_3", monster->object().position(), 1);
    }
    void ended() override { channels = false; }

    bool channels = false;
};

// ---- Bolts, and charges that leave fires behind --------------------------------------------------------------------------

class BoltCaster : public BossSkill {
public:
    float X = 0.5f;                    // s that it aims before a charge or a standing bolt
    FIELDS(X)

protected:
    Object& loose(std::string_view bullet, float lasts) {      // a bullet that outlives the cast; lasts: s
        Object& made = *makeLoose(bullet, owner().position());
        BulletSetting::setBullet(made, row(), unit(), kNeverSpent);
        giveBack(made, lasts);
        return made;
    }
    // Aims for `aims` s, then plays "s3", in which the bolt leaves; it flies for `flies` s. Until then its red lane follows the hero.
    Task bolt(float flies, float aims = 0) {
        constexpr float kLeaves = 0.5416667f;          // s into "s3"
        const Ref<Object> lane = layLane(aims + kLeaves);
        co_await seconds(aims);
        Wait over = playFor("s3", kLeaves);
        co_await seconds(kLeaves);
        giveBack(lane);
        Object& shot = loose("bullet_461003_2", flies);
        shot.setPosition(shot.position() + heroBody());
        shot.setRight(toHero());
        shot.moveAlong(1.2f);
        co_await over;
    }
    Ref<Object> layLane(float warns) {
        const Ref<Object> lane = hangOn(warnLane("bullet_461003_1", {}, {1, 0}, {12, 0.7f}, warns), toHero());
        turnToHero(lane);
        return lane;
    }
};

class monsterSkill1002 : public BoltCaster {
    Task DeploySkill() override {
        const Hold hold = holdOwner();
        rate50 = rate20 = false;
        chongCiTimes = 0;
        do {
            animate("s1_1");
            const Ref<Object> dirObj = layLane(X);
            co_await seconds(X);
            giveBack(dirObj);
            animate("s2_2");
            repeat("timer", 0.2f, 0.2f, [this] { listHuiCheng.add(onGround(loose("bullet_461002_1", 8))); });
            co_await dashAlongLane(heroPlace() + toHero() * 5.5f, 0, 1);
            cancel("timer");
            ++chongCiTimes;
            co_await bolt(2);
        } while (canContinueChongCi());
        walkOn();
        co_await untilEnded();
    }
    // The weaker the monster is, the more often it charges: with skill 1002 once more at 40 % of its hit points or less, with 1005 once
    // more below 50 % and again below 20 %.
    bool canContinueChongCi() {
        if (row().id == 1002) return hpShare() <= 0.4f && chongCiTimes < 2;
        return (hpShare() < 0.5f && !std::exchange(rate50, true)) || (hpShare() < 0.2f && !std::exchange(rate20, true));
    }
    void ended() override {
        cancel("timer");
        for (const Ref<Object>& fire : std::exchange(listHuiCheng, {})) giveBack(fire, 1);
    }

    int chongCiTimes = 0;              // charges done
    bool rate50 = false, rate20 = false;       // the extra charge below that percent of hit points is done
    List<Ref<Object>> listHuiCheng;    // the fires
};

class monsterSkill1003 : public BoltCaster {
    Task DeploySkill() override {
        const Hold hold = holdOwner();
        animate("stand");
        co_await bolt(3, X);
        walkOn();
        co_await untilEnded();
    }
};

// ---- Straight through the hero -------------------------------------------------------------------------------------------

class monsterSkill1007 : public BossSkill {
    Task DeploySkill() override {
        const Hold hold = holdOwner();
        face(heroPlace());
        animate("skill");
        constexpr float kWarns = 0.8f; // enough to step out, also from four units away
        co_await dashAlongLane(heroPlace() + toHero() * 8.5f, kWarns, 1);
    }
};

// A dash that hurts nobody: neither the monster's touch nor the frost that it carries, which only slows.
class MonsterSkill2002 : public BossSkill {
    Task DeploySkill() override {
        const Hold hold = holdOwner();
        face(heroPlace());
        simpleButtleControll& frost = hangOn(shoot(row().buttlePre, {}, {1, 0}, 10), {1, 0})->need<simpleButtleControll>();
        frost.hate = 0;
        onGround(frost.object());
        afflicts(frost, BUFF::BUFFREDUCESPEED);
        unit().dashHate = 0;
        co_await dashAlongLane(heroPlace() + toHero() * 5.5f, 0, 1.5f);
        ended();                       // the touch hurts again
        walkOn();
        co_await untilEnded();
    }
    void ended() override { unit().dashHate.reset(); }         // `hate` stays as it was, unlike after a rush
};

// ---- Runs the hero down, faster and faster, and throws him off -----------------------------------------------------------

class monsterSkill_changwei_chong : public BossSkill {
public:
    float minAttackRange = 1.5f;       // units from the hero at which it stops running
    float attackRadius = 3;            // of the throw
    FIELDS(minAttackRange, attackRadius)

private:
    Task DeploySkill() override {
        constexpr float kWarns = 1.1f;
        const Hold hold = holdOwner();
        const Ref<Object> arrow = warnLane("bullet_monster_1017_1", owner().position(), toHero(), {10, 1.5f}, kWarns);
        turnToHero(arrow);
        co_await playFor("chongzhuang_1", kWarns);
        giveBack(arrow);
        co_await runDown();

        const float warns = timeToLeave(attackRadius);
        const Ref<Object> mark = warn(row().buttlePre + "_1", owner().position(), attackRadius, warns);
        after(1, [this] { raiseRing(20); });   // only seen
        co_await playFor("tiaofei_1", warns);
        strike(mark);
        if (isHeroWithin(attackRadius, owner().position())) {
            hurtHero(damage(), owner());
            pushHero(dir * 4, Ease::OutCirc);
        }
        co_await play("tiaofei_2");
    }
    Task runDown() {
        // The last quarter of the skill's time is left for the throw.
        const float chongTime = float(row().ContinueTime) / 1000 * 0.75f;
        const Ref<Object> trail = hang("bullet_monster_1017_2", dir = toHero());
        animate("chongzhuang_2");
        float speed = unit().initialSpeed;
        for (float chongTimer = 0; chongTimer <= chongTime && (heroPlace() - owner().position()).length() > minAttackRange; chongTimer += Time::kStep) {
            speed += Time::kStep * float(row().buttleSpeed) / 100;     // here it is an acceleration
            face(heroPlace());
            trail->setRight(dir = toHero());
            owner().setPosition(owner().position() + dir * (speed * Time::kStep));
            co_await seconds(Time::kStep);
        }
        giveBack(trail);
    }
    void raiseRing(int segments) {
        for (int i = 0; i < segments; ++i) make(row().buttlePre + "_2", owner().position() + Vec2::towards(360.f * float(i) / float(segments)) * attackRadius);
    }

    Vec2 dir;                          // of the charge
};

// ---- Leaps in an arc to where the hero stood -----------------------------------------------------------------------------

class monsterSkill_huli_Jump : public BossSkill {
public:
    float radius = 2;
    FIELDS(radius)

private:
    Task DeploySkill() override {
        constexpr float kCrouches = 0.7f;
        const Hold hold = holdOwner();
        const Vec2 endPos = heroPlace();
        MovePWX& movePWX = object().need<MovePWX>();
        face(endPos);
        const Ref<Object> mark = warn(row().buttlePre + "_1", endPos, radius, kCrouches + movePWX.duration);
        co_await playFor("s1_1", kCrouches);
        movePWX.Curve(owner(), owner().position(), endPos);
        co_await playFor("s1_2", movePWX.duration);
        strike(mark);
        hitHeroWithin(radius, endPos);
        co_await play("s1_3");
    }
};

static const Registered<monsterSkill1001> channel("monsterSkill1001");
static const Registered<monsterSkill1002> charges("monsterSkill1002");
static const Registered<monsterSkill1003> standingBolt("monsterSkill1003");
static const Registered<monsterSkill_changwei_chong> runsDown("monsterSkill_changwei_chong");
static const Registered<monsterSkill_huli_Jump> leap("monsterSkill_huli_Jump");
static const MonsterRoster roster{
    {.ids = {1001, 1004}, .script = script<monsterSkill1001>},
    {.ids = {1002, 1005}, .script = script<monsterSkill1002>},
    {.ids = {1003, 1006}, .script = script<monsterSkill1003>},
    {.ids = {1007}, .script = script<monsterSkill1007>},
    {.ids = {1041}, .script = script<monsterSkill_changwei_chong>},
    {.ids = {1043}, .script = script<monsterSkill_huli_Jump>},
    {.ids = {2002}, .script = script<MonsterSkill2002>},
};
