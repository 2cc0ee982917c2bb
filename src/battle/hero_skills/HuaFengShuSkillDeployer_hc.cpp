#include "battle/companions/NpcStatus.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/ShieldData.h"
#include "battle/hero/charStatus.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/HeroHit.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleButtleControll.h"
#include "config/SD.h"
#include "core/FactroyManager.h"
#include "core/Layers.h"
#include "engine/object/Time.h"

// Winds that perks call up. What they lend the hero goes with them.
class EscapeWind : public Component {
public:
    void blow(const skillConfig& row, charStatus& by, float lifeTime) {
        skconfig = &row;
        hero = by;
        radius = 4 * (1 + float(by.getBallisticRange() + by.getSkillBallisticRange(row.id)) / 100);
        begin();
        FactroyManager::Despawn(&object(), lifeTime);
    }
    void hidden() override {
        if (hero) finish();
        hero = nullptr;
    }

protected:
    virtual void begin() = 0;
    virtual void finish() { hero->RemoveSkillAttrValue(skconfig->id, AttrType::beatback); }
    void follow() {
        if (hero) object().setPosition(hero->object().position());
    }

    const skillConfig* skconfig = nullptr;
    Ref<charStatus> hero;
    float radius = 4;                  // units
};

class SkillObject_EyeWind : public EscapeWind {    // draws the common monsters in
    void begin() override {
        hero->addSkillAttr(skconfig->id, AttrType::beatback, 50);
        repeat("PullEnemies", 0, Time::kStep, [this] { PullEnemies(); });
    }
    void PullEnemies() {
        const Vec2 centre = object().position();
        eachWithin(centre, radius, On::Monster, [centre](Object& enemy) {
            monsterStatus* monster = enemy.get<monsterStatus>();
            if (monster && monster->monsterConfig && monster->monsterConfig->monsterType == 1)
                monster->PullForceTween((centre - enemy.position()).unit() * 3, {}, 0.4f);
        });
    }
};
static const Registered<SkillObject_EyeWind> eyeWind("SkillObject_EyeWind");

class SkillObject_FollowWind : public EscapeWind { // hurts around the hero
    void begin() override {
        hero->addSkillAttr(skconfig->id, AttrType::beatback, 20);
        repeat("DamageToEnemies", 0, 1, [this] { DamageToEnemies(); });
    }
    void step() override { follow(); }
    void DamageToEnemies() {
        const double damage = double(int64_t(float(skconfig->hate) * 1.5f));
        eachWithin(object().position(), radius, On::Monster, [&](Object& enemy) {
            const bool critical = chance(hero->getCritical());
            if (monsterStatus* monster = enemy.get<monsterStatus>()) monster->OnDamage(damage, critical, skconfig);
            else if (NpcStatus* npc = enemy.get<NpcStatus>()) npc->OnDamage(damage, critical, skconfig);
        });
    }
};
static const Registered<SkillObject_FollowWind> followWind("SkillObject_FollowWind");

class SkillObject_WindRing : public EscapeWind {   // makes the hero and his bullets faster
    float baseSpeed = 0;

    void begin() override {
        hero->addAttr(AttrType::ammospeed, 50);
        baseSpeed = hero->baseSpeed;
        hero->baseSpeed = baseSpeed * (1.5f + float(hero->getSkillAddAttr(skconfig->id, AttrType::ATTR_NEWFABAO_ADDFLYSPEED)) / 100);
    }
    void step() override { follow(); }
    void finish() override {
        hero->reduceAttr(AttrType::ammospeed, 50);
        hero->baseSpeed = baseSpeed;
    }
};
static const Registered<SkillObject_WindRing> windRing("SkillObject_WindRing");

// Skills 1701 and 40685, riding the wind: nothing touches the hero, who is faster, until he lands with an explosion.
class HuaFengShuSkillDeployer_hc : public IPlayerSkill {
public:
    Ref<Object> jump, down, yingzi;    // taking off, landing, the shadow
    static void fields(auto& self, auto&& field) { field("jump", self.jump); field("down", self.down); field("yingzi", self.yingzi); }

private:
    enum Perk { EyeWind = 36064, FollowWind = 36065, WindRing = 36066 };

    Ref<charStatus> status;            // who flies
    float speed = 0;                   // his, on the ground
    float cameraDiistance = 7;         // before he took off

    Task DeploySkill() override {
        const int longer = hero().getSkillBallisticTime(row().id) + hero().getBallisticTime() / 4 + attribute(AttrType::ATTR_NEWFABAO_ADDFLYTIME);
        const float duration = float(row().ContinueTime) / 1000 * float(100 + longer) / 100;
        const int perk = level2();
        show(nullptr);
        if (perk == WindRing) {        // he stays on the ground
            callWind("SkillObject_WindRing", 5);
            co_return;
        }
        takeOff();
        if (perk == EyeWind) callWind("SkillObject_EyeWind", duration);
        if (perk == FollowWind) callWind("SkillObject_FollowWind", duration);
        co_await seconds(duration - 1);

        show(down.get());
        down->setPosition(hero().object().position());
        game.fightCtrl->setCameraDistance(cameraDiistance, 0.1f);
        co_await seconds(0.4f);
        explode(perk == EyeWind ? 2 : perk == FollowWind ? 1.5f : 1);
        land();
    }
    void step() override {
        if (yingzi->active()) yingzi->setPosition(hero().object().position());
    }
    void hidden() override {           // cut short
        if (status && game.fightCtrl) game.fightCtrl->setCameraDistance(cameraDiistance, 0.1f);
        land();
    }

    int attribute(AttrType type) const { return hero().getSkillAddAttr(row().id, type); }
    void show(const Object* phase) {
        for (const Ref<Object>& one : {jump, down, yingzi}) one->activate(one.get() == phase);
    }
    void callWind(std::string_view name, float lifeTime) {
        Object* made = FactroyManager::CreactSkillBullet(name, hero().object().position(), 0, true);
        if (EscapeWind* called = made ? made->get<EscapeWind>() : nullptr) called->blow(row(), hero(), lifeTime);
    }

    void takeOff() {
        land();
        status = hero();
        speed = status->baseSpeed;
        status->baseSpeed = speed * (1.5f + float(attribute(AttrType::ATTR_NEWFABAO_ADDFLYSPEED)) / 100);
        status->object().need<Collider>().enable(false);
        cameraDiistance = game.fightCtrl->getCVOrthographicSize();
        game.fightCtrl->setCameraDistance(cameraDiistance + 1.2f, 0.2f);
        show(yingzi.get());
        jump->activate(true);
    }
    void land() {
        if (!status) return;
        status->baseSpeed = speed;
        status->object().need<Collider>().enable(true);
        status = nullptr;
    }

    void explode(float extraDamage) {
        Object& burst = place(down->position(), "huafengshu_hc_2");
        simpleButtleControll& hit = hits(burst);
        hit.throughNumbber = 999999999;
        hit.hate = int64_t(extraDamage * float(hit.hate));
        if (row().id == 40685) {
            hit.buff = BUFF::JIYUN;
            hit.buffHate = toInt(SD::skillbuff_dic.at(BUFF::JIYUN).effectTime);
        }
        giveBack(burst, 3);
        if (const int share = attribute(AttrType::ATTR_NEWFABAO_ADDFLYENDADDHUDUN); share > 0)
            hero().AddShield(ShieldData(float(share) / 100 * float(hero().getMaxHp()), 3, AttrType::ATTR_NEWFABAO_ADDFLYENDADDHUDUN));
    }
};
static const Registered<HuaFengShuSkillDeployer_hc> wind("HuaFengShuSkillDeployer_hc");

static const Roster roster{{.ids = {1701, 40685}, .script = script<HuaFengShuSkillDeployer_hc>}};
