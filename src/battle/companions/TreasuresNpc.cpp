#include "battle/companions/INpcSkill.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/CharacteMotor.h"
#include "battle/hero/charStatus.h"
#include "battle/hero_skills/SheBulletControll.h"
#include "battle/hero_skills/SkillBaGua.h"
#include "battle/hero_skills/shiNvCtrl.h"
#include "battle/monster_skills/MonsterFuHuoSkill.h"
#include "battle/skills/BulletMove.h"
#include "battle/skills/BulletParts.h"
#include "battle/skills/BulletSetting.h"
#include "battle/skills/Homing.h"
#include "battle/skills/Permutation.h"
#include "battle/skills/simpleButtleControll.h"
#include "core/FactroyManager.h"
#include "core/pure/Global.h"

// The hero's treasures as NPCs use them.

// Flying knives, one after the other, all the same way. Of the treasures without traits they alone grow with the battle level.
class SkillFeiDaoNpc : public INpcSkill {
    Task DeploySkill() override {
        const shiNvCtrl* maid = owner().get<shiNvCtrl>();
        const int knives = maid && maid->isHuaXing() ? 5 : row().buttleNum;    // isHuaXing: she has transformed
        const Vec2 sendDir = aim(float(row().attackRange) + 0.3f);     // also at who has just stepped out of reach
        for (int i = 0; i < knives; ++i) {
            co_await interval();
            Object& knife = plain(make());
            knife.setPosition(owner().position() + Global::aside());
            knife.setRight(sendDir);
            hits(knife).hate = game.fightCtrl->attonHateByFightLv(hits(knife).hate);
        }
    }
};

// Homing knives: one for each foe near, the rest for any of them.
class SkillFeiDao2Npc : public INpcSkill {
    Task DeploySkill() override {
        const Targets near = foesWithin(5);
        for (int i = 0; i < row().buttleNum && !near.empty(); ++i) {
            const Ref<Object>& target = near[i < near.count() ? i : Global::RDInt(0, near.count() - 1)];
            Object& knife = plain(make(float(Global::RDInt(30, 60))));
            hits(knife).throughNumbber = 1;
            // 14 to 15 units a second; the three numbers after that have no effect.
            if (auto* homing = knife.get<TraceBulletControll>()) homing->init(14, 15, 0, 90, 0, target, bulletName());
        }
        co_return;
    }
};

// Seekers that burst at the first foe they touch. Half a second after the first burst all is over.
class SkillYanBaoShuNpc : public INpcSkill {
public:
    static void messages(auto&& on) { on("onTriggerEnemy", &SkillYanBaoShuNpc::onTriggerEnemy); }

private:
    Task DeploySkill() override {
        for (int i = 0; i < row().buttleNum; ++i) {
            Object& seeker = make(Global::anyAngle());
            seeker.need<checkTriggerEnemy>().skillBulletLayer = isPet() ? "Player" : "Enemy";
            seeker.need<BulletMove>().speed = 5;
            BulletSetting::showSide(seeker, unit());
        }
        co_return;
    }

    void onTriggerEnemy(const Ref<Object>& seeker) {
        const Vec2 at = seeker->position();
        giveBack(seeker);
        plain(make(0, bulletName(1))).setPosition(at);
        after(0.5f, [this] { clearAll(), giveBack(object()); });
    }
    void clearAll() { Helper::clearSkillButtle(object()); }
};

// Rings that fly out and, after 0.6 s, back to where their thrower stood.
class SkillLiangYiHuanNpc : public INpcSkill {
    Task DeploySkill() override {
        const Vec2 OldPostion = owner().position();
        const Targets near = foesWithin(6);
        for (int i = 0; i < row().buttleNum; ++i)
            plain(make(i < near.count() ? (near[i]->position() - object().position()).degrees() : Global::anyAngle()));
        co_await seconds(0.6f);
        object().eachChild([&](Object& ring) { ring.setRight(OldPostion - ring.position()); });
    }
};

// A ring of trigrams that turns about the unit's middle.
class SkillBaGua_NPC : public INpcSkill {
    Task DeploySkill() override {
        for (const float angle : ring(count())) shoot(angle).moveAlong(2);
        co_return;
    }
    void step() override {
        constexpr float kTurn = 160;       // degrees a second
        follow({0, 1});
        object().setAngle(object().angle() + kTurn * Time::kStep);
    }
    void hidden() override { SkillBaGua::lastQuaternion = object().angle(); }  // the hero's next ring begins there
};

// The same ring without a disciple's traits. No skill casts it yet; a spare template names it.
class SkillBaGuaNpc : public SkillBaGua_NPC {
    Task DeploySkill() override {
        for (const float angle : ring(row().buttleNum)) plain(make(angle)).moveAlong(2);
        co_return;
    }
};
static const Registered<SkillBaGuaNpc> plainRing("SkillBaGuaNpc");

// The ground melts under the unit. It burns whoever stands there then, and cools down.
class SkillYongYanShuNpc : public INpcSkill {
    Task DeploySkill() override {
        strikeBetween(plain(make()), 0, 0.3f);
        co_return;
    }
};

// Fans of winding swords, again and again.
class SkillZhuXianJianNpc : public SwordFormation<INpcSkill> {
    void sendFan() override {
        for (const float angle : fan(row().buttleNum, 60))
            if (auto* winding = plain(make(angle)).get<SheBulletControll>()) winding->init(angle, target);
    }
};
static const Registered<SkillZhuXianJianNpc> swordFan("SkillZhuXianJianNpc");  // for its template, which sets the target

// Volleys to the four corners. That of disciples goes by their traits.
template <bool ofDisciples>
class FourCorners : public INpcSkill {
    Task DeploySkill() override {
        for (int volleys = ofDisciples ? count() : row().buttleNum; volleys > 0; --volleys) {
            co_await seconds(0.1f);
            for (const float angle : {45.f, 135.f, 225.f, 315.f}) (ofDisciples ? shoot(angle) : plain(make(angle))).moveAlong(1);
        }
    }
};
using SkillSiLiKouNpc = FourCorners<false>;
using SkillSiLiKou_NPC = FourCorners<true>;

// A fan of bullets, so many degrees for each. It points anywhere; if aimed, that of an enemy points at the hero.
template <int degreesEach, bool aimed>
class BulletFan : public INpcSkill {
    Task DeploySkill() override {
        object().setAngle(Global::anyAngle());
        if (aimed && unit().isEnemy()) object().setRight(hero().object().position() - owner().position());
        Permutation::BulletPermutation360InstanNPC(unit(), row(), object(), row().buttleNum, float(degreesEach * row().buttleNum), true, isPet());
        co_return;
    }
};

// A pet calls in all that lies about.
class GatherDrops : public INpcSkill {
    Task DeploySkill() override {
        giveBack(FactroyManager::CreactSkillBullet("tx_fight_getexp", &owner(), owner().position(), 0, true), 1);
        game.fightCtrl->chMotor->CheckDropItemFullScreen();
        co_return;
    }
};

// Spare lives, as long as the cast lasts.
class SpareLives : public INpcSkill {
    Task DeploySkill() override {
        object().getOrAdd<MonsterFuHuoSkill>().DeploySkill(row().id, float(row().fuhuo));
        co_return;
    }
};

static const NpcRoster roster{
    {.ids = {1, 2, 3, 4, 53, 57, 551}, .script = script<SkillFeiDaoNpc>, .held = WhileHeld::Skips},
    {.ids = {5, 6, 7, 8}, .script = script<SkillYanBaoShuNpc>},
    {.ids = {9, 10, 11, 12}, .script = script<SkillLiangYiHuanNpc>},
    {.ids = {13, 14, 15, 16, 55, 59, 10403}, .script = script<SkillBaGua_NPC>},
    {.ids = {17, 18, 19, 20, 42, 54}, .script = script<BulletFan<5, true>>, .held = WhileHeld::Skips},
    {.ids = {41}, .script = script<BulletFan<5, false>>},
    {.ids = {56}, .script = script<BulletFan<10, false>>, .held = WhileHeld::Skips},
    {.ids = {21, 22, 23, 24, 60}, .script = script<SkillYongYanShuNpc>},
    {.ids = {25, 26, 27, 28}, .script = script<SkillZhuXianJianNpc>},
    {.ids = {29, 30, 31, 32}, .script = script<SkillSiLiKouNpc>},
    {.ids = {10402}, .script = script<SkillSiLiKou_NPC>},
    {.ids = {33, 34, 35, 36}, .script = script<SkillFeiDao2Npc>},
    {.ids = {52}, .script = script<SpareLives>, .lift = 1},
    {.ids = {777777, 777778}, .script = script<GatherDrops>},      // the second: no pet has it yet
};
