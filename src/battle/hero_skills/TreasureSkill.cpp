#include "battle/hero_skills/TreasureSkill.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/skills/BulletParts.h"
#include "battle/skills/BulletSetting.h"
#include "battle/skills/simpleSkillSystem.h"
#include "core/FactroyManager.h"
#include "engine/data/FieldList.h"

void burst(std::string_view bullet, Vec2 at, int skillid, float qi, int buff, int stacks) {
    simpleSkillSystem::baoZha(bullet, at, skillid, 2, qi, buff, stacks);
}

void tellTouches(Object& bullet, Object& skill) {
    checkTriggerEnemy2* relay = bullet.getBelow<checkTriggerEnemy2>();
    relay->skillBulletLayer = "Player";        // feels enemies
    relay->root = skill;
}

Object& TreasureSkill::mark(Vec2 at, std::string_view bullet) {
    Object* made = FactroyManager::CreactSkillBullet(bullet.empty() ? bulletName() : bullet, &object(), at, 0, true);
    if (!made) throw Failure("skill " + std::to_string(row().id) + " has no mark");
    return *made;
}

Object& TreasureSkill::tripwire(Vec2 at) {
    Object& made = mark(at);
    tellTouches(made, object());
    return made;
}

Object& TreasureSkill::fly(Vec2 from, float degrees, float seconds, std::string_view bullet) {
    Object& made = place(from, bullet);
    made.setAngle(degrees);
    giveBack(made, seconds);
    return made;
}

Task TreasureSkill::keepUp(Ref<Object> aura) {
    constexpr float kBetweenHits = 0.2f, kAtLeast = 0.1f;  // s
    for (;;) {
        co_await seconds(2);
        if (!aura.sameUse()) co_return;
        BulletSetting::setBullet(*aura, row());
        // The points that shorten cooldowns are percent for the pace of zones and volleys.
        const int percent = hero().getReduceCD() + hero().getSkillReduceCD(row().id);
        const float share = float(std::max(0, 100 - getFaBaoReduceCD())) / 100 * float(std::max(0, 100 - percent)) / 100;
        zoneOf(*aura).checktick = std::max(kAtLeast, share * kBetweenHits);
    }
}

int TreasureSkill::getFaBaoReduceCD() const {          // jue: three weapons that hasten treasures for a while
    return gift(Gift::FusedCooldown) + toInt(hero().getGongFaBuffAdd(AttrType::cooldown)) + shenBinCtrl::jue(207) +
           shenBinCtrl::jue(2072) + shenBinCtrl::jue(2071);
}

static Task land(Component&, Ref<Object> strike) {         // ends with the component
    strike->need<Collider>().enable(false);
    co_await seconds(0.4f);
    if (!strike.sameUse()) co_return;
    strike->need<Collider>().enable(true);
    co_await seconds(0.1f);
    if (strike.sameUse()) strike->need<Collider>().enable(false);
}

void strikeLate(Object& strike) { land(strike.need<simpleButtleControll>(), strike); }

// ---- For templates -----------------------------------------------------------------------------------------------

// A bullet or zone that no script sets up: it takes the values of a row by itself, anew every 2 s.
class ArmedBy : public Component {
public:
    int skill = 0;
    FIELDS(skill)
    void shown() override {
        repeat("arm", 0, 2, [this] { BulletSetting::setBullet(object(), SD::skillInfo_Dic.at(skill)); });
    }
};
static const Registered<ArmedBy> armed("ArmedBy");

// A bullet that is shot without aim turns to the enemy nearest to the hero as it leaves.
class AimsItself : public Component {
public:
    static constexpr int rank = Rank::Skills;          // before it moves
    void shown() override { leaving = true; }
    void step() override {
        if (!std::exchange(leaving, false) || object().angle() != 0) return;  // 0: without aim
        const Targets near = Helper::findTargetCircle(object(), 9, 1);
        if (!near.empty()) object().setRight(near[0]->position() + Vec2{0, 0.6f} - object().position());
    }

private:
    bool leaving = false;
};
static const Registered<AimsItself> aiming("AimsItself");
