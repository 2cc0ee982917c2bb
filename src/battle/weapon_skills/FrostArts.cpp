// Divine abilities of the frost sect: swords that circle, are flung and come back.
#include "battle/hero/ShenBinSkill.h"
#include "battle/skills/BulletParts.h"
#include "battle/weapon_skills/DivineArt.h"
#include "core/pure/Global.h"
#include "state/service/CaiLiaoCtrl.h"

namespace {

constexpr float kGreatRing = 4.8f;     // units from its middle

// 40201: a great ring about its caster. Every two seconds it is counted and sharpened again.
class ShenBin40201 : public FrostArt {
    Task DeploySkill() override {
        for (int number = -1;; co_await seconds(2)) {
            if (number != getBulletNum()) {
                number = getBulletNum();
                Helper::RemoveAllChildrenPool(object());
                for (const float angle : ring(number)) shoot(angle).moveAlong(kGreatRing);
            }
            sharpenAlike();
        }
    }

    // At most three; only a constellation and the room dungeon's sword cases add more.
    int getBulletNum() const { return std::min(bullets(kMoreFrostSwords), 3) + gift(Gift::MoreIceSwords) + swordCases(); }

    // All swords take the frost that was drawn for the first.
    void sharpenAlike() {
        const simpleButtleControll* first = nullptr;
        object().eachChild([&](Object& sword) {
            BulletSetting::setBullet(sword, row());
            simpleButtleControll& hit = hits(chilled(sword));
            if (first) lay(hit, first->buff, 0);
            else first = &hit;
        });
    }

    void step() override {
        constexpr int kKeepsake = 916; // item of the New Year: it turns the ring faster
        follow({0, 1});
        spin(object(), 50 * haste() * byArt(kFasterFrost) * (CaiLiaoCtrl::getCaiLiaoNum(kKeepsake) >= 1 ? 1.5f : 1));
    }
    void hidden() override { IShenBinSkill::lastQuaternion = object().angle(); }   // rings of weapons and of skill 8 go on there
};

// 40206: a small, fast ring.
class shenBin40206 : public FrostArt {
protected:
    void makeRing(std::string_view pale) {
        for (const float angle : ring(count() + countOf(art(kMoreFrostSwords)) + ShenTongCtrl::getShenBinAttonBulletNum(row()))) {
            Object& sword = chilled(shoot(angle, getButtlePre({}, pale)), false);
            sword.moveAlong(1.5f + byArt(kLargerFrost));
            feedsSwordQi(sword);
        }
    }

private:
    Task DeploySkill() override { makeRing("bullet_40206_alpha"); co_return; }
    void step() override { follow({0, 1}), spin(object(), 160 * haste()); }
    void hidden() override { IShenBinSkill::lastQuaternion = object().angle(); }
};

// 4020640: the ring of 40206 is thrown, whirls three times as fast where it hovers, and comes back.
class ShenBin4020640 : public shenBin40206 {
    float rotationSpeed = 0;           // degrees a second

    Task DeploySkill() override {
        const Targets near = Helper::findTargetCircle(hero().object(), 10);
        const Vec2 targetPos = near.empty() ? hero().object().position() + walking().unit() * 10 : near[0]->position();
        rotationSpeed = 160 * haste();
        makeRing("bullet_4020640_alpha");
        co_await seconds(0.1f);
        moveTo(object(), targetPos, 0.4f);
        co_await seconds(0.4f);
        rotationSpeed *= 3;
        co_await seconds(3);
        rotationSpeed /= 3;
        moveTo(object(), hero().object().position(), 0.5f);
        co_await seconds(0.5f);
        Helper::RemoveAllChildrenPool(object());
    }
    void step() override { spin(object(), rotationSpeed); }
};

// Flung swords turn to the middle of their ring after 0.6 s, then every 1.2 s.
void turnBackInTime(Component& skill) {
    skill.repeat("turn", 0.6f, 1.2f, [&ring = skill.object()] {
        ring.eachChild([&](Object& sword) { sword.setRight(ring.position() - sword.position()); });
    });
}
constexpr float kFlungSpin = 280;      // degrees a second

// 40203: swords flung all around, which come back through the middle.
class shenBing40203 : public FrostArt {
    Task DeploySkill() override {
        for (const float angle : ring(bullets(kMoreFrostSwords))) {
            Object& sword = chilled(shoot(angle));
            sword.moveAlong(0.1f);
            sword.need<BulletMove>().speed *= byArt(kFasterFrost);
        }
        turnBackInTime(*this);
        co_return;
    }
    void step() override { follow(), spin(object(), kFlungSpin); }
};

// 40204: swords that fly anywhere and burst on the first enemy.
class shenBing40204 : public FrostArt {
public:
    static void messages(auto&& on) { on("onTriggerEnemy", &shenBing40204::onTriggerEnemy); }

private:
    Task DeploySkill() override {
        if (enemiesWithin(6).empty()) co_return;
        for (int left = std::max(1, bullets(kMoreFrostSwords)); left > 0; --left)
            hang(bulletName(), object(), float(Global::RDInt(0, 360))).need<BulletMove>().speed = speed() * byArt(kFasterFrost);
    }

    void onTriggerEnemy(Ref<Object> sword) {           // it has touched one
        Object& burst = chilled(shoot(0, bulletName(1)));
        burst.setPosition(sword->position());
        giveBack(sword);
        giveBack(burst, 1.5f);
    }
};

// A carrier that flies one way, so many units a second, while its blades whirl about it. `blade` makes one, ready to hit.
void throwDisc(Object& disc, Vec2 direction, float speed, const List<float>& angles, auto&& blade) {
    disc.setRight(direction);
    disc.need<BulletMove>().speed = speed;
    rotateBullet& wheel = *disc.getBelow<rotateBullet>();
    wheel.speed = 800;                 // whatever the hero's bullet speed, which turns the fire orbs faster
    const float radius = (0.3f + 0.1f * float(std::max(0, angles.count() - 4))) * DivineArt::byArt(DivineArt::kLargerFrost);
    for (const float angle : angles) {
        Object& one = blade();
        one.moveTo(&wheel.object(), Object::Keep::Local);
        one.setLocalPosition(Vec2::towards(angle) * radius);
        one.setLocalAngle(angle);
    }
}

// 40205: a disc of blades.
class shenBin40205 : public FrostArt {
    Task DeploySkill() override {
        throwDisc(hang(bulletName(), object()), aimFrom(caster(), 6), speed(), ring(bullets(kMoreFrostSwords)),
                  [this]() -> Object& { return chilled(place({}, "bullet_40205_2"), false); });
        co_return;
    }
};

// 40901: after a wind-up, one shot after the other from about the hero, all one way.
class shenBin40901 : public FrostArt {
    Task DeploySkill() override {
        const Vec2 sendDir = aimFrom(object(), 8);
        int left = bullets(kMoreFrostSwords);
        co_await seconds(std::max(0.5f, float(row().buttleInterval) / 1000));
        for (; left > 0; --left) {
            Object& shot = chilled(shootTo(sendDir, attr(AttrType::ATTR_749921) >= 1 ? "bullet_40901_2" : bulletName()));
            shot.setPosition(caster().position() + Global::aside());
            co_await interval();
        }
    }
};

const Roster roster{
    {.ids = {40201}, .script = script<ShenBin40201>},  {.ids = {40203}, .script = script<shenBing40203>},
    {.ids = {40204}, .script = script<shenBing40204>}, {.ids = {40205}, .script = script<shenBin40205>},
    {.ids = {40206}, .script = script<shenBin40206>},  {.ids = {4020640}, .script = script<ShenBin4020640>},
    {.ids = {40901}, .script = script<shenBin40901>},
};

// ---- Twins -------------------------------------------------------------------------------------------------------

class ShenBin40201_NPC : public INpcSkill {
    Task DeploySkill() override {
        for (const float angle : ring(std::min(count(), 3) + DivineArt::swordCases())) shoot(angle).moveAlong(kGreatRing);
        co_return;
    }
    void step() override {
        if (!hasUnit()) return;
        follow({0, 1});
        DivineArt::spin(object(), 50 * (1 + float(hero().getBallisticSpeed() + hero().getSkillBallisticSpeed(row().id)) / 100));
    }
    void hidden() override { IShenBinSkill::lastQuaternion = object().angle(); }
};

class shenBing40203_NPC : public INpcSkill {
    Task DeploySkill() override {
        for (const float angle : ring(count())) shoot(angle).moveAlong(0.1f);
        turnBackInTime(*this);
        co_return;
    }
    void step() override {
        if (hasUnit()) follow(), DivineArt::spin(object(), kFlungSpin);
    }
};

class shenBin40205_NPC : public INpcSkill {
    Task DeploySkill() override {
        // A companion's flies as it would from the hero to his target.
        const Vec2 direction = isPet() ? DivineArt::aimFrom(hero().object(), 6) : hero().object().position() - owner().position();
        // The row's number is that of the blades; each bullet that the unit adds is one more disc.
        for (int discs = 1 + count() - row().buttleNum; discs > 0; --discs)
            throwDisc(make(), direction, float(row().buttleSpeed) / 100, ring(row().buttleNum),
                      [this]() -> Object& { return withTraits(place({}, "bullet_40205_2")); });
        co_return;
    }
};

const NpcRoster twins{
    {.ids = {10201}, .script = script<ShenBin40201_NPC>},
    {.ids = {10202}, .script = script<shenBing40203_NPC>},
    {.ids = {10203}, .script = script<shenBin40205_NPC>},
};

}  // namespace
