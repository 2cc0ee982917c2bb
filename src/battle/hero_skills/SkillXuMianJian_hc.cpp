#include "battle/companions/NpcStatus.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/HeroScripts.h"
#include "battle/hero/charStatus.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/BulletSetting.h"
#include "battle/skills/Homing.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Permutation.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleButtleControll.h"
#include "core/FactroyManager.h"
#include "core/Layers.h"
#include "core/SceneHelper.h"
#include "core/pure/Global.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"

// A vortex that draws the common monsters in, then closes.
class SkillObject_Xumie : public Component, public StandingEffect {
public:
    float lifeTime = 3;                // s
    float attackRadius = 5;            // units
    float attackScale = 0;             // percent more

    void StartSkillEffect() override {
        cancelAll();
        repeat("PullEnemies", 0, Time::kStep, [this] { PullEnemies(); });
        FactroyManager::Despawn(&object(), lifeTime);
    }

private:
    void PullEnemies() {
        const Vec2 centre = object().position();
        eachWithin(centre, attackRadius * (1 + attackScale / 100), On::Monster, [centre](Object& enemy) {
            monsterStatus* monster = enemy.get<monsterStatus>();
            if (!monster || !monster->monsterConfig || monster->monsterConfig->monsterType != 1) return;
            monster->PullForceTween((centre - enemy.position()).unit() * 5, {}, 0.4f);
        });
    }
};
static const Registered<SkillObject_Xumie> vortex("SkillObject_Xumie");

// The void itself: it grows, bursts, and throws out three rings of swords.
class SkillObject_XumiePlus : public Component, public StandingEffect {
public:
    void StartSkillEffect() override { collapse(); }

private:
    static constexpr float kRadius = 5;        // units
    static const skillConfig& row() { return SD::skillInfo_Dic.at(2001); }
    static charStatus& hero() { return *game.fightCtrl->chinfo; }

    Task collapse() {
        const float wider = 1 + float(hero().getBallisticRange() + hero().getSkillBallisticRange(row().id)) / 100;
        Object* body = object().find("animator");
        if (body) body->activate(true);
        object().setLocalScale(1);
        scaleTo(object(), {2 * wider, 2 * wider}, 5);
        co_await seconds(2.5f);
        FactroyManager::Despawn(FactroyManager::CreactSkillBullet("fabao_xumiejian_hc2_3_1_1", object().position(), 0, true), 4.5f);
        co_await seconds(2.5f);
        if (body) body->activate(false);
        Explore(kRadius * wider);
        for (int volley = 0; volley < 3; ++volley) {
            CreateBullet(volley);
            co_await seconds(0.4f);
        }
        co_await seconds(0.8f);
        FactroyManager::Despawn(&object());
    }

    void Explore(float radius) {
        const double damage = 2.0 * row().hate;
        eachWithin(object().position(), radius, On::Monster, [damage](Object& enemy) {
            const bool critical = hero().getCritical() >= Global::RDInt(0, 100);
            if (monsterStatus* monster = enemy.get<monsterStatus>()) monster->OnDamage(damage, critical, &row());
            else if (NpcStatus* npc = enemy.get<NpcStatus>()) npc->OnDamage(damage, critical, &row());
        });
    }

    void CreateBullet(int num) {
        const Object* target = Helper::findTargetCircleJustOne(object(), kRadius);
        const Vec2 aim = target ? target->position() - hero().object().position() : game.fightCtrl->getPlayerMoveDir2D();
        for (const float ring : Permutation::BulletPermutation360Data(12, 360, false)) {
            const float angle = aim.degrees() + ring + (num % 2 == 0 ? 15 : 0);
            Object* sword = FactroyManager::CreactSkillBullet("SkillObject_XumiePlus_Bullet", object().position() + Vec2::towards(angle) * kRadius, angle, true);
            if (!sword) return;
            FactroyManager::Despawn(sword, 2);
            BulletSetting::setBullet(*sword, row());
            simpleButtleControll& hits = sword->need<simpleButtleControll>();
            hits.setSkAtton(XI::NONE, 150);
            hits.buff = BUFF::LIUXUE;
            hits.addbuffLay = 10;
        }
    }
};
static const Registered<SkillObject_XumiePlus> collapse("SkillObject_XumiePlus");

// Skill 2001, void swords: wave upon wave leaves the hero crosswise and turns to the enemies around.
class SkillXuMianJian_hc : public IPlayerSkill {
    enum Perk { Vortex = 37064, Numbing = 37065, FarReaching = 37066 };
    int perk = 0;

    Task DeploySkill() override {
        perk = level2();
        if (perk == FarReaching) hero().addSkillAttr(row().id, AttrType::ammorange, 100);  // more with each cast
        for (;;) {
            if (perk == Vortex) CreateSkillObject();
            else sendWave();
            co_await seconds(perk == Vortex ? 10 : 0.8f);
        }
    }

    void sendWave() {
        Helper::clearSkillButtle(object());
        const Targets near = Helper::findTargetCircle(caster(), 6);
        if (near.empty()) return;
        for (int i = 0; i < row().buttleNum; ++i)
            createTraceButtle(near[i < near.count() ? i : Global::RDInt(0, near.count() - 1)], float(i % 4 * 90));
    }

    void createTraceButtle(const Ref<Object>& target, float angle) {
        Object& sword = shoot(angle);
        sword.setPosition(caster().position());
        simpleButtleControll& hit = hits(sword);
        hit.throughNumbber = 1;
        hit.setSkAtton(XI::QI, perk == FarReaching ? float(hero().getBalllisticPass() * 50 + 200) : perk == Numbing ? 200 : 0);
        if (perk == Numbing) {
            hit.buff = chance(15) ? BUFF::MABI : BUFF::NONE;
            hit.addbuffLay = 1;
        }
        if (TraceBulletControll* hunt = sword.get<TraceBulletControll>()) hunt->init(20, 20, 0, 0, 0, target, bulletName());
    }

    void CreateSkillObject() {
        const Object* nearest = Helper::findTargetCircleJustOne(caster(), 6);
        Object* made = FactroyManager::CreactSkillBullet("SkillObject_Xumie", (nearest ? *nearest : caster()).position(), 0, true);
        SkillObject_Xumie* pull = made ? made->get<SkillObject_Xumie>() : nullptr;
        if (!pull) return;
        pull->attackScale = float(hero().getBallisticRange() + hero().getSkillBallisticRange(row().id));
        pull->StartSkillEffect();
    }
};

static const Roster roster{{.ids = {2001}, .script = script<SkillXuMianJian_hc>}};
