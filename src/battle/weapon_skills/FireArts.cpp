// Divine abilities of the fire sect, except its dragons (Dragons.cpp).
#include "battle/hud/FightTopUI.h"
#include "battle/skills/BulletParts.h"
#include "battle/weapon_skills/DivineArt.h"

namespace {

Vec2 towards(const Object* target, const Object& from) { return target ? target->position() - from.position() : DivineArt::walking(); }

// A carrier that flies straight, so many units a second, while two orbs whirl about it. `orb` makes one, ready to hit.
void throwOrbs(Object& carrier, Vec2 direction, float speed, auto&& orb) {
    carrier.setRight(direction);
    carrier.need<BulletMove>().speed = speed;
    rotateBullet& wheel = *carrier.getBelow<rotateBullet>();
    wheel.speed = toInt(800 * (1 + float(fightHero()->getBallisticSpeed()) / 100));
    for (const float angle : {90.f, -90.f}) {
        Object& one = orb();
        one.moveTo(&wheel.object(), Object::Keep::Local);
        one.setLocalPosition(Vec2::towards(angle) * 1.5f);
        one.setLocalAngle(angle + 90);
    }
}

// 40301: a pair of orbs at each enemy near.
class shenBin40301 : public FireArt {
    Task DeploySkill() override {
        eachAim(enemiesWithin(6), bullets(kMoreFlames), [this](const Object* target) {
            throwOrbs(hang(bulletName(), object()), towards(target, object()), speed(),
                      [this]() -> Object& { return alight(place({}, "bullet_40301_2")); });
        });
        co_return;
    }
};

// 40303: a burning shot at each enemy near.
class shenBin40303 : public FireArt {
    Task DeploySkill() override {
        eachAim(enemiesWithin(6), bullets(kMoreFlames), [this](const Object* target) { alight(shootTo(towards(target, object()))); });
        co_return;
    }
};

// 40304: a fan of flames that points where the hero walks. Every two seconds it is filled up and lit again.
class shenBin40304 : public FireArt {
    virtual bool isRing() const { return hero().zhuangbeiBuff.has(AttrType::E_Penyan_Around); }
    virtual void heat(simpleButtleControll&) const {}  // damage that grows with time; that of 40304 stands in monsterDamageSkill.cpp

    Task DeploySkill() override {
        for (;; co_await seconds(2)) {
            if (const int number = bullets(kMoreFlames); std::max(1, number) != object().childCount()) {
                Helper::RemoveAllChildrenPool(object());
                for (const float angle : isRing() ? ring(number) : fan(number, float(number * 10))) shoot(angle).moveAlong(0.2f);
            }
            object().eachChild([this](Object& flame) { light(flame); });
        }
    }

    void light(Object& flame) const {
        BulletSetting::setBullet(flame, row());
        simpleButtleControll& hit = hits(alight(flame));
        if (gift(Gift::FlamesFreeze)) layToo(hit, BUFF::BINGSHUANG, 5);
        heat(hit);
        if (isRing()) enlarge(flame, 1.5f);
    }

    void step() override { follow({0, 1}), object().setRight(walking()); }
};

// 4030440: never a ring, and its heat grows from the start of the battle.
class ShenBin4030440 : public shenBin40304 {
    bool isRing() const override { return false; }
    void heat(simpleButtleControll& hit) const override {
        constexpr float kMost = 600;   // s
        const float elapsed = game.fightCtrl->topUI ? std::min(game.fightCtrl->topUI->flytimes, kMost) : 0;
        if (attr(AttrType::ATTR_722303) > 0 && elapsed >= 1) strengthen(hit, 1 + elapsed * exactly(hero(), AttrType::ATTR_722303) / 100);
    }
};

Vec2 facing() { return {game.fightCtrl->getPlayerIsRight() ? 1.f : -1.f, 0}; }

// 40305: a blade of flame in the ground, about which fire bursts.
class shenBin40305 : public FireArt {
    Task DeploySkill() override {
        const Vec2 blade = bladePoint();
        hang("bullet_40305_2", object()).setPosition(blade);
        int left = bullets(kMoreFlames);
        co_await seconds(0.5f);
        for (; left > 0; --left) {
            // One look in every second case.
            static constexpr const char* kBursts[] = {"bullet_40305_1", "bullet_40305_4", "bullet_40305_3", "bullet_40305_4"};
            Object& burst = alight(shoot(0, kBursts[Global::RDInt(0, 3)]));
            burst.setPosition(blade + Vec2{Global::RDFloat(-1, 1.5f), Global::RDFloat(-1, 1)});
            giveBack(burst, 3);
            co_await interval();
        }
    }

    Vec2 bladePoint() const {          // ahead, on the board straight up; or at an enemy, with the equipment for that
        if (!onBoard() && hero().zhuangbeiBuff.has(AttrType::E_Yandao_TrackNearestEnemy))
            if (const Object* enemy = Helper::findTargetCircleJustOne(object(), 10)) return enemy->position();
        return object().position() + (onBoard() ? walking() : facing()) * 4.68f;
    }
};

// Another form of 40305: a line of blades ahead, each of which bursts half a second later. No row casts it, but a template names it.
class shenBin40305_1 : public FireArt {
    Task DeploySkill() override {
        const Vec2 sendDir = facing();
        for (int i = 0, number = bullets(kMoreFlames); i < number; ++i) {
            createFirst(object().position() + sendDir * (3 + 1.1f * float(i + 1)));
            co_await seconds(0.03f);
        }
    }

    Task createFirst(Vec2 at) {        // a blade, and its burst
        Object& marker = hang("bullet_40305_2", object());
        marker.setPosition(at);
        giveBack(marker, 0.7f);
        co_await seconds(0.5f);
        Object& burst = alight(shoot(0, "bullet_40305_1"), false);
        burst.setPosition(at);
        giveBack(burst, 0.3f);
    }
};
const Registered<shenBin40305_1> lineEntry("shenBin40305_1");

const Roster roster{
    {.ids = {40301}, .script = script<shenBin40301>}, {.ids = {40303}, .script = script<shenBin40303>},
    {.ids = {40304}, .script = script<shenBin40304>}, {.ids = {4030440}, .script = script<ShenBin4030440>},
    {.ids = {40305}, .script = script<shenBin40305>},
};

// ---- Twins -------------------------------------------------------------------------------------------------------

class shenBin40301_NPC : public INpcSkill {
    Task DeploySkill() override {
        DivineArt::eachAim(foesWithin(6), count(), [this](const Object* target) {
            throwOrbs(make(), towards(target, object()), float(row().buttleSpeed) / 100,
                      [this]() -> Object& { return withTraits(place({}, "bullet_40301_2")); });
        });
        co_return;
    }
};

class shenBin40303_NPC : public INpcSkill {
    Task DeploySkill() override {
        DivineArt::eachAim(foesWithin(6), count(), [this](const Object* target) { shootTo(towards(target, object())); });
        co_return;
    }
};

const NpcRoster twins{{.ids = {10301}, .script = script<shenBin40301_NPC>}, {.ids = {10303}, .script = script<shenBin40303_NPC>}};

}  // namespace
