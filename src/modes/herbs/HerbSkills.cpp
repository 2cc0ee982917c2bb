#include "battle/hero/BuffManager.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/monster_skills/BossSkill.h"
#include "battle/monster_skills/monsterSkillSystem.h"
#include "battle/skills/BulletMove.h"
#include "battle/skills/MovePWX.h"
#include "modes/herbs/CollectCopyManager.h"

// The skills of the valley's monsters.

using dungeon::fight;
using dungeon::valley;

namespace {

class ValleySkill : public BossSkill {
protected:
    int number(std::string_view name) const {          // noted on the monster by its skills; 0 when none has
        const std::any value = unit().GetParam(name);
        return value.has_value() ? std::any_cast<int>(value) : 0;
    }
    void steady() const { unit().buffManager->addBuff(BUFF::MONSTER_BATI, 0, 0, {}, {}); }  // neither frozen nor moved, for 5 s
    Vec2 mouth() const { return owner().position() + Vec2{heroSide(), 2}; }

    static void callPoison(const PoisonWorkInfo& info) {
        if (HerbField::current) valley().poison.StartPoisonFromBoss(info);
    }

    // A shell flies over a curve onto its red mark.
    Task lob(Vec2 from, Vec2 to, float radius) {
        const Ref<Object> shell = make(row().buttlePre + "_1", from);
        const Ref<Object> mark = warn(to, radius, shell->need<MovePWX>().duration);
        co_await shell->need<MovePWX>().Curve(from, to);
        giveBack(shell);
        strike(mark);
        if (isHeroWithin(radius, to)) hurtHero(damage(), owner());
    }
};

// ---- The mushroom king ---------------------------------------------------------------------------------------------
// His skills note on him: "PartIndex", his phase from 1 to 3; "SwitchPoison", whether he may call the poison; "skill2", how often
// he has cast the cannon. By the first two mayStart() (StartGates.cpp) holds some of his skills back.

// The king burrows, heals a fifth, and leaves a pool of poison.
class monsterSkill_mushroom_restore : public ValleySkill {
    Task DeploySkill() override {
        constexpr float kPercent = 20, restoreHpSpeed = 4;     // of his hit points: in all, and a second
        const Hold hold = holdOwner();
        const Untouchable buried(unit());
        unit().SetParam("PartIndex", 2);
        burrow();                      // while he heals
        for (float left = kPercent; left > 0; left -= Time::kStep * restoreHpSpeed) {
            co_await seconds(Time::kStep);
            unit().HP += unit().MAXHP * Time::kStep * restoreHpSpeed / 100;      // also beyond MAXHP
            fight().freshBossHPSlider(hpShare(), unit().HP, unit().MAXHP, unit().buffManager.get(), false);  // false: not from the network
        }
        co_await play("out-to-ground");
        unit().SetParam("SwitchPoison", true);
    }
    Task burrow() {
        co_await play("burrow");
        animate("magic-underground");
        const Ref<Object> pool = makeLoose(row().buttlePre, owner().position());
        pool->need<Poison>().StartWeakPoison();
        unit().SetParam("weakPoison", pool);           // it goes when he falls
    }
};

// The great call, which begins his last phase.
class monsterSkill_mushroom_callPoison_Plus : public ValleySkill {
public:
    PoisonWorkInfo workInfo;
    FIELDS(workInfo)

private:
    Task DeploySkill() override {
        const Hold hold = holdOwner();
        unit().SetParam("PartIndex", 3);
        callPoison(workInfo);
        co_await play("powerful-magic-invincible");
        animate("stand");
        co_await untilEnded();         // held so long
    }
    void ended() override { unit().SetParam("SwitchPoison", true); }
};

class monsterSkill_mushroom_callPoison : public ValleySkill {
public:
    List<PoisonWorkInfo> workInfos;    // by phase
    FIELDS(workInfos)

private:
    Task DeploySkill() override {
        constexpr const char* kCalls[] = {"magic", "powerful-magic", "powerful-magic-invincible"};
        const int phase = std::clamp(number("PartIndex"), 1, 3) - 1;
        const Hold hold = holdOwner();
        unit().SetParam("SwitchPoison", false);
        callPoison(workInfos[phase]);
        co_await play(kCalls[phase]);
    }
};

// Spores, one after the other; in the last phase a second, wilder one with each.
class monsterSkill_mushroom_shoot : public ValleySkill {
    Task DeploySkill() override {
        constexpr float angel = 24, bigAngel = 100;            // degrees within which a spore strays
        const Hold hold = holdOwner();
        Log::debug("孢子射击");
        co_await windUp("bullet", 0.5f);
        for (int i = 0; i < row().buttleNum; ++i) {
            co_await seconds(interval());
            spore(mouth(), angel);
            if (number("PartIndex") > 2) spore(owner().position() + Vec2{0, 2}, bigAngel);
        }
        Log::debug("射击结束");
    }
    void spore(Vec2 from, float spread) {              // aimed as from over his middle, wherever it leaves him
        Object& shot = shoot(row().buttlePre, from, heroPlace() - owner().position() - Vec2{0, 2});
        shot.setAngle(shot.angle() + Global::RDFloat(-spread / 2, spread / 2));
    }
};

// Shells on the hero. In the first phase every third cast asks for the poison.
class monsterSkill_mushroom_cannon : public ValleySkill {
    Task DeploySkill() override {
        const int cast = number("skill2") + 1, phase = std::max(number("PartIndex"), 1);
        const Hold hold = holdOwner();
        unit().SetParam("skill2", cast);
        unit().SetParam("PartIndex", phase);
        if (phase == 1 && cast % 3 == 0) unit().SetParam("SwitchPoison", true);
        for (int shells = phase > 2 ? 3 : 1; shells > 0; --shells) {
            co_await windUp(phase > 2 ? "big-bomb" : "bomb", 0.6f);
            lob(mouth(), heroPlace(), 3);
        }
    }
};

// ---- Small ones ----------------------------------------------------------------------------------------------------

// A hop at the hero.
class monsterSkill_mushroom_bump : public ValleySkill {
    Task DeploySkill() override {
        constexpr float kSpeed = 8, kSeconds = 0.45f;
        const Hold hold = holdOwner();
        face(heroPlace());
        co_await seconds(0.4f);
        animate("bump");
        co_await rush(owner().position() + toHero() * (kSpeed * kSeconds), kSeconds, damage());
    }
};

// Four short dashes, unless it is led too far from its post.
class monsterSkill_cjd_s_bump : public ValleySkill {
    Task DeploySkill() override {
        constexpr float kLength = 2.9f, kSeconds = 0.1f;
        const Hold hold = holdOwner();
        steady();
        for (int castNum = 0; castNum < 4 && !unit().IsNeedBack(); ++castNum) {
            const Vec2 way = toHero();
            face(heroPlace());
            animate("s1_2");
            show("bullet_ziyuanben_danyao_monster_bullet_2_1_1", owner().position() + Vec2{0, 1}, 1).setRight(way);
            co_await rush(owner().position() + way * kLength, kSeconds, damage());
            co_await seconds(0.5f);
        }
    }
};

// A blade that gathers speed (40 % of the casts), a slam around itself (35 %), or both.
class monsterSkill_cjd_l_attack : public ValleySkill {
    Task DeploySkill() override {
        constexpr float kThrowAlone = 40, kSlamAlone = 75;     // up to which `roll` means that
        constexpr float kSlam = 6, kWarns = timeToLeave(kSlam);  // radius; s
        const float roll = Global::RDFloat(0, 100);
        const Hold hold = holdOwner();
        steady();
        face(heroPlace());
        unit().hate = damage();        // of its touch, and its blade carries it too
        if (roll <= kThrowAlone || roll > kSlamAlone) {
            co_await windUp("s1", 0.7f);
            throwBlade();
        }
        if (roll <= kThrowAlone) co_return;
        const Ref<Object> mark = warn(owner().position(), kSlam, kWarns);
        co_await windUp("s2", kWarns);
        strike(mark);
        show("bullet_ziyuanben_danyao_monster_bullet_1_2_1", owner().position(), 2);
        hitHeroWithin(kSlam);
    }
    void ended() override {
        unit().hate = unit().monsterConfig->hate;      // whatever it was before
    }
    void throwBlade() {
        Object& blade = shoot("bullet_ziyuanben_danyao_monster_bullet_1_1_1", owner().position() + Vec2{0, 0.6f}, toHero(), kNeverSpent);
        const Ref<BulletMove> mover = blade.need<BulletMove>();
        numberTo(blade, "speed", [mover] { return mover->speed; }, 20, 3, [mover](float now) { mover->speed = now; }).ease(Ease::InQuint);
        giveBack(blade, 3);
    }
};

// The tree demon's vine stretches ever faster, and grabs where it meets the hero or comes to its end. Its blow adds
// unit().hate, as bullets do.
class monsterSkill_shuyao_chanrao : public ValleySkill {
    Task DeploySkill() override {
        constexpr float maxStretch = 8, kGrasp = 0.9f;
        const Hold hold = holdOwner();
        const Vec2 from = owner().position(), way = toHero();
        const Ref<Object> vine = make(row().buttlePre, from);
        steady();
        animate("stand");
        vine->setRight(way);
        float reach = 0;
        for (float since = 0; reach < maxStretch && !isHeroWithin(kGrasp, from + way * reach); since += Time::kStep) {
            reach += float(row().buttleSpeed) / 100 * (1 + 4 * eased(Ease::InCubic, std::min(since / 2, 1.0f))) * Time::kStep;
            partOf<Sprite>(*vine, "stem").size.x = reach;
            nodeBelow(*vine, "hand").setLocalPosition({reach, 0});
            co_await seconds(Time::kStep);
        }
        if (isHeroWithin(kGrasp, from + way * reach)) hurtHero(unit().hate + row().hate, owner());
        show("tx_ziyuanben_danyao_shuyao_skill_1", from + way * reach, 2);
        giveBack(vine, 0.5f);
    }
};

// ---- The flower ----------------------------------------------------------------------------------------------------
// Its parameter "part" counts the repairs of its shell. It never walks, and only a repair holds it: its other casts may overlap.

// Seeds around the hero, each in another sixth of the circle; each bursts into a ring.
class monsterSkill_CrustaceanFlower_SeedCannon : public ValleySkill {
    Task DeploySkill() override {
        constexpr float radius = 6;
        for (int i = 0, seeds = Global::RDInt(3, 5); i < seeds; ++i) {
            sow(heroPlace() + Vec2::towards(Global::RDFloat(0, 60) + 60 * float(i)) * Global::RDFloat(radius / 2, radius));
            co_await seconds(0.2f);
        }
    }
    Task sow(Vec2 at) {
        co_await lob(owner().position() + Vec2{0, 4}, at, 2);
        show("tx_ziyuanben_danyao_boss_skill_2_2", at, 2);
        for (int i = 0; i < row().buttleNum; ++i) shoot(row().buttlePre + "_2", at, Vec2::towards(float(i * (360 / row().buttleNum))));
    }
};

// Needles that turn after the hero.
class monsterSkill_CrustaceanFlower_TrackingNeedle : public ValleySkill {
    Task DeploySkill() override {
        for (int i = 0; i < row().buttleNum; ++i) {
            steer(shoot(row().buttlePre, owner().position() + Vec2{0, 2}, toHero()));
            co_await seconds(0.5f);
        }
    }
    Task steer(Ref<Object> needle) {
        constexpr float kTurn = 70 * Time::kStep, lifeTime = 3.5f;
        for (float age = 0; age < lifeTime && needle.sameUse() && needle->active(); age += Time::kStep) {
            const Vec2 way = heroPlace() + Vec2{0, 0.6f} - needle->position();
            const float off = std::remainder(way.degrees() - needle->angle(), 360.0f);
            needle->setAngle(needle->angle() + std::clamp(off, -kTurn, kTurn));
            co_await seconds(Time::kStep);
        }
        giveBack(needle);
    }
};

// Vines break out of the ground around it; twice as many between its second and third repair.
class monsterSkill_CrustaceanFlower_RootVine : public ValleySkill {
    Task DeploySkill() override {
        constexpr int monsterId = 964;
        Log::debug("召唤根蔓");
        for (int vines = Global::RDInt(3, 5) * (number("part") == 2 ? 2 : 1); vines > 0; --vines)
            dungeon::callMonster(monsterId, owner().position() + anyWay() * Global::RDFloat(5, 9)).characteAnimation->PlayeAnimtion2("start", 1);
        co_return;
    }
};

// A roar, and a patch over the shell's open side. From the second repair on it casts twice as fast.
class monsterSkill_CrustaceanFlower_RepairGap : public ValleySkill {
    Task DeploySkill() override {
        const Hold hold = holdOwner();
        unit().SetParam("part", number("part") + 1);
        if (number("part") == 2) unit().skillSystem->CDTick = 100;
        show("tx_ziyuanben_danyao_boss_nuhou", owner().position(), 2);
        if (Object* shell = owner().find("shell")) {
            Object& patch = attach(*makeLoose(row().buttlePre, shell->position()), *shell);
            patch.setLocalAngle(0);
            patch.layer = On::Interact;
        }
        co_await play("bihe_nuhou");
    }
};

// A root vine lashes along a red lane. Its blow, too, adds unit().hate.
class monsterSkill_RootVineAttack : public ValleySkill {
    Task DeploySkill() override {
        constexpr Vec2 kLane{7, 1.4f};
        const Hold hold = holdOwner();
        const Vec2 from = owner().position(), way = toHero();
        const Ref<Object> mark = warnLane("boss_warn_Length7", from, way, kLane, 1);
        co_await windUp("attack", 1);
        giveBack(mark);
        show(row().buttlePre, from, 0.6f).setRight(way);
        if (isHeroInBox(from + way * (kLane.x / 2), kLane, way.degrees())) hurtHero(unit().hate + row().hate, owner());
    }
};

const Registered<monsterSkill_mushroom_callPoison> call("monsterSkill_mushroom_callPoison");
const Registered<monsterSkill_mushroom_callPoison_Plus> greatCall("monsterSkill_mushroom_callPoison_Plus");
const MonsterRoster roster{
    {.ids = {1060}, .script = script<monsterSkill_mushroom_restore>},
    {.ids = {1061}, .script = script<monsterSkill_mushroom_callPoison_Plus>},
    {.ids = {1062}, .script = script<monsterSkill_mushroom_shoot>},
    {.ids = {1063}, .script = script<monsterSkill_mushroom_cannon>},
    {.ids = {1064}, .script = script<monsterSkill_mushroom_callPoison>},
    {.ids = {1065}, .script = script<monsterSkill_mushroom_bump>},
    {.ids = {1066}, .script = script<monsterSkill_cjd_s_bump>},
    {.ids = {1067}, .script = script<monsterSkill_cjd_l_attack>},
    {.ids = {1068}, .script = script<monsterSkill_shuyao_chanrao>},
    {.ids = {1070}, .script = script<monsterSkill_CrustaceanFlower_SeedCannon>},
    {.ids = {1071}, .script = script<monsterSkill_CrustaceanFlower_TrackingNeedle>},
    {.ids = {1072}, .script = script<monsterSkill_CrustaceanFlower_RootVine>},
    {.ids = {1073}, .script = script<monsterSkill_CrustaceanFlower_RepairGap>},
    {.ids = {1074}, .script = script<monsterSkill_RootVineAttack>},
};

}  // namespace
