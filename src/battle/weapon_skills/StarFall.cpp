// Divine ability 40903: a stream of stars on curved ways.
#include "battle/skills/bulletScript.h"
#include "battle/weapon_skills/DivineArt.h"

namespace {

// A star flies a Bezier curve to its target, then straight on.
class bullet_XingLuo : public Component {
public:
    static constexpr int rank = Rank::Movers;

    void Init(Ref<Object> chased, Vec2 end, float unitsASecond) {
        target = chased;
        speed = unitsASecond;
        startPos = object().position();
        endPos = end;
        midPos = GetRandomMidPos();
        speedPercent = speed / std::max(0.01f, (endPos - startPos).length());
        percent = 0;
        object().setLocalScale(0);
        scaleTo(object(), {1, 1}, 0.3f).ease(Ease::InCirc);
        FactroyManager::Despawn(object(), 2);
    }

    void step() override {
        // The end goes with the target, but not with one that jumps away.
        if (target && (target->position() - endPos).length() < 0.5f) endPos = target->position();
        const float reach = speed * Time::delta();
        if (percent >= 1) return object().moveAlong(reach);
        percent += speedPercent * Time::delta();
        const Vec2 way = GetBezierPoint(std::min(1.f, percent)) - object().position();
        object().setPosition(object().position() + (way.length() > reach ? way.unit() * reach : way));
        object().setRight(object().right() + (way - object().right()) * 0.8f);
    }

private:
    Vec2 GetRandomMidPos() const {
        const Vec2 way = endPos - startPos;
        const float along = Global::RDFloat(0.1f, 0.5f);
        return startPos + way * along + Vec2{way.y, -way.x} * (0.3f * Global::RDFloat(-4, 4));
    }
    Vec2 GetBezierPoint(float t) const { return startPos * ((1 - t) * (1 - t)) + midPos * (2 * (1 - t) * t) + endPos * (t * t); }

    Ref<Object> target;
    Vec2 startPos, midPos, endPos;     // of the curve; midPos bends it
    float speed = 0;                   // units a second
    float speedPercent = 0;            // share of the curve that it flies in a second
    float percent = 0;                 // share that it has flown; from 1 on it flies straight
};
const Registered<bullet_XingLuo> starEntry("bullet_XingLuo");

class StarArt : public DivineArt {
protected:
    float FireTime() const {           // s between two volleys; the points that shorten cooldowns are percent here
        return (100 - std::min(90.f, ShenTongCtrl::getShenTongCDReduceAtton(row().id) + float(hero().getReduceCD()))) / 100 * 0.06f;
    }
    void afflict(simpleButtleControll& hit) const {    // the buffs that it lays
        lay(hit, BUFF::LIUXUE, 0);
        frostsFirst(hit);
        mayBleed(hit, AttrType::ATTR_72102);
    }
};

class skill_XingLuo : public StarArt {
public:
    float trackRadius = 10;            // units about its caster in which it finds a target
    FIELDS(trackRadius)

private:
    Ref<Object> target;

    Task DeploySkill() override {
        findTarget();
        repeat("find", 2, 2, [this] { findTarget(); });
        for (const float pause = FireTime() + Time::kStep;;) {
            co_await seconds(pause);
            for (int i = 0; i < row().buttleNum; ++i) CreateBullet();
        }
    }

    void findTarget() {
        const Targets near = Helper::findTargetCircle(caster(), trackRadius);
        target = near.empty() ? nullptr : near[0];
    }

    void CreateBullet() {
        Object& star = place(caster().position() + Vec2{0, 1}, getButtlePre("bullet_40903_red"));
        afflict(hits(star));
        star.need<bullet_XingLuo>().Init(target, target ? target->position() : caster().position() + walking() * 10, speed() * haste() * byArt(kFasterSwords));
    }
};
const Registered<skill_XingLuo> streamEntry("skill_XingLuo");
const Roster roster{{.ids = {40903}, .script = script<skill_XingLuo>}};

// Another form of 40903, whose stars steer towards enemies. No row casts it, but a template names it.
class shenBing40903 : public StarArt {
    Task DeploySkill() override {
        Ref<Object> nearestEneny;
        for (;; co_await seconds(std::max(Time::kStep, FireTime()))) {
            if (const Targets near = enemiesWithin(100); !nearestEneny.sameUse() && !near.empty()) nearestEneny = near[0];
            DeploySkillBullet(nearestEneny.sameUse() ? nearestEneny->position() - hero().object().position() : walking());
        }
    }

    void DeploySkillBullet(Vec2 direction) {
        Object& star = shootTo(direction, "bullet_40903_2");
        star.setPosition(hero().object().position() + direction.unit() * 1.5f);
        afflict(hits(star));
        giveBack(star, 1);
        bulletScript& flight = star.need<bulletScript>();
        flight.curMoveAngle = star.angle();
        flight.moveSpeed = 0.01f;
        flight.fireAngle(130, false);
        flight.trackTarget("Enemy", 180, 20, 5, Global::RDFloat(0.2f, 2), 0.2f, 0.8f);
        flight.fadeUp(0.2f);
        flight.TrailDelay(0.22f);
        flight.faceToMove(0);
        flight.speedChange(0.04f);
        flight.executeActionOnStart();
    }
};
const Registered<shenBing40903> huntingEntry("shenBing40903");

}  // namespace
