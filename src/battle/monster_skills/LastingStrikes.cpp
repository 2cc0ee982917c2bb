#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/monster_skills/BossSkill.h"
#include "battle/monster_skills/monsterSkillSystem.h"

// ---- A turret: it stays one between its casts while the hero is near -----------------------------------------------------

class monsterSkill_30_Fire : public BossSkill {
    // Units: a turret whose hero is farther stands up instead of shooting. After a shot it stays one if he is within 1.5 times that.
    static constexpr float minAttackRange = 12;
    static constexpr float trackTime = 1.5f;           // s that the beam aims

    Task DeploySkill() override {
        const bool turret = unit().bLimitMove;         // it is one since an earlier cast
        bool stays = false;                            // a turret after this cast
        {
            const Hold hold = holdOwner();
            if (!turret) co_await play("s1_1");
            if (!turret || distance() <= minAttackRange) {
                beam();
                co_await playFor("s1_2", trackTime);
                stays = distance() < minAttackRange * 1.5f;
            }
            if (!stays) co_await play("s1_3");
        }
        if (!stays) co_return;
        unit().bLimitMove = true;
        unit().characteAnimation->RemoveDBEventListener();     // it would make the turret stand up
        animate("s1_stand");
    }
    float distance() const { return (heroPlace() - owner().position()).length(); }

    // The beam follows the hero to the last moment: only its reach can be left.
    Task beam() {
        const Ref<Object> bullet = make(row().buttlePre), flash = bullet->find("flash");
        const Vec2 size = bullet->need<Collider>().size();
        const Ref<Object> reach = warn(owner().position(), size.x + size.y / 2, trackTime);
        flash->activate(false);
        Task aiming = turnToHero(bullet);
        co_await seconds(trackTime);
        aiming.stop();
        giveBack(reach);
        flash->activate(true);
        const Rect bounds = bullet->need<Collider>().bounds();  // upright, also about a slanting beam: that points at the hero anyway
        if (isHeroInBox(bounds.centre(), {bounds.width, bounds.height})) hurtHero(row().hate, owner());
        giveBack(bullet, 1);
    }
};

// ---- Ghost tablets -------------------------------------------------------------------------------------------------------

// A tablet falls where the hero stood, and hurts who stays there.
class GuiPaiSkill1 : public BossSkill {
public:
    float readyTime = 1;               // s until the tablet begins to fall
    float radius = 1.8f;               // of the marked ground
    FIELDS(readyTime, radius)

private:
    Task DeploySkill() override {
        constexpr float kFalls = 0.35f;
        const Vec2 spot = object().position();
        play("s1");
        const Ref<Object> dirRander = warn(spot, radius, readyTime + kFalls);
        co_await seconds(readyTime);
        make("bullet_monster_4_1", spot);
        co_await seconds(kFalls);
        giveBack(dirRander);
        onGround(shoot(row().buttlePre, spot, {1, 0}));
    }
};

// A tablet sweeps beside its owner, and turns after the hero every two seconds. The owner stands but isn't held: its other skills go on.
class GuiPaiSkill2 : public BossSkill {
    Task DeploySkill() override {
        unit().maxSpeed = 0;           // not bLimitMove: another skill that ends would clear that
        animate("s1");
        turn();
        after(0.46f, [this] { attach(shoot(row().buttlePre, {}, {1, 0}, kNeverSpent), object()).setLocalAngle(0); });
        const monsterSkillSystem& sksys = owner().need<monsterSkillSystem>();
        for (;; co_await seconds(Time::kStep))
            object().setPosition((unit().characteAnimation->isRight ? sksys.rightSkillPosObj : sksys.leftSkillPosObj)->position());
    }
    Task turn() {
        // One turn after the other, until ended() stops them.
        while (co_await turnTo(object(), (heroPlace() - object().position()).degrees(), 2).pending()) {}
    }
    void ended() override {
        stopTweens(object());
        if (!unit().isBinDong && !unit().isDead) unit().maxSpeed = unit().initialSpeed;  // a frozen one gets it back as it thaws
    }
};

// ---- Lava about the monster ----------------------------------------------------------------------------------------------

class MonsterSkillYongYanShu : public BossSkill {
    Task DeploySkill() override {
        const Hold hold = holdOwner();
        const Ref<Object> fx = make(row().buttlePre, object().position());
        const Collider& circollider = fx->need<Collider>();
        const float warns = timeToLeave(circollider.radius());
        const Ref<Object> mark = warn(owner().position(), circollider.radius(), warns);
        co_await playFor("s2_1", warns);
        strike(mark);
        // The lava lies higher than the monster stands: only who is within reach of both is hurt.
        if (circollider.bounds().contains(heroPlace())) hitHeroWithin(circollider.radius());
        co_await play("s2_2");
    }
};

// ---- A fissure that cracks twice, and throws stones to both sides --------------------------------------------------------

class monsterSkill_xingtian_DiLie : public BossSkill {
    Task DeploySkill() override {
        constexpr float kWarns = 1.6f;
        const Hold hold = holdOwner();
        face(heroPlace());
        const Ref<Object> bullet = make(row().buttlePre, owner().position() + toHero(), toHero().degrees());
        const Rect bounds = bullet->need<Collider>().bounds();  // all of this is hurt, not the crack alone
        const Vec2 side{heroSide(), 0};
        const Ref<Object> mark = warnLane(row().buttlePre + "_4", bounds.centre() - side * (bounds.width / 2), side, {bounds.width, bounds.height}, kWarns);
        co_await playFor("s1_1", kWarns);
        crack(*bullet, "_1", bounds);
        co_await play("s1_2");
        crack(*bullet, "_2", bounds);
        giveBack(mark);
        FireBullet(*bullet, bounds.width);
        co_await play("s1_3");
    }
    void crack(const Object& holder, const char* piece, const Rect& bounds) {
        make(row().buttlePre + piece, holder.position(), holder.angle());
        if (isHeroInBox(bounds.centre(), {bounds.width, bounds.height})) hurtHero(row().hate, owner());
    }
    void FireBullet(const Object& holder, float length) {
        const int pairs = row().buttleNum / 2;
        for (const float side : {90.f, -90.f})
            for (int i = 0; i < pairs; ++i)
                shoot(row().buttlePre + "_3", holder.position() + holder.right() * (length * float(i) / float(std::max(pairs - 1, 1))), Vec2::towards(holder.angle() + side));
    }
};

static const Registered<GuiPaiSkill1> tablet("GuiPaiSkill1");
static const MonsterRoster roster{
    {.ids = {4}, .script = script<GuiPaiSkill1>, .place = CastPlace::AtHero, .whileHeld = true},
    {.ids = {5}, .script = script<GuiPaiSkill2>, .whileHeld = true},
    {.ids = {9}, .script = script<MonsterSkillYongYanShu>, .place = CastPlace::Above, .whileHeld = true},
    {.ids = {1040}, .script = script<monsterSkill_xingtian_DiLie>},
    {.ids = {1045}, .script = script<monsterSkill_30_Fire>},
};
