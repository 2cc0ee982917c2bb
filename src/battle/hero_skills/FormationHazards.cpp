/*
 * Moves three hazards and settles what each does to the hero. The sector and the shard work from
 * step(), and both hurt him through OnDamagePerSecond, which takes a share of his full hit points.
 * The sign does no damage itself: its bobbing is left to a tween, and a touch is passed on to
 * whoever listens to its event.
 */
#include "battle/hero_skills/FormationHazards.h"
#include "battle/hero/charStatus.h"
#include "core/pure/Global.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"

static const Registered<SkillObject_Formation_Around> sector("SkillObject_Formation_Around");
static const Registered<SkillObject_Formation_FireIce> sign("SkillObject_Formation_FireIce");
static const Registered<SkillObject_Formation_Shard> shard("SkillObject_Formation_Shard");

bool SkillObject_Formation_Around::IsTargetInSector() const {
    if (!fightHero()) return false;
    // Measured from the sector's own direction, so half the width lies on either side: 90 degrees
    // reach from -45 to 45.
    const Vec2 way = fightHero()->object().position() - object().position();
    return way.length() <= 100 && std::abs(way.turned(-object().angle()).degrees()) <= angle / 2;
}

void SkillObject_Formation_Around::step() {
    object().setAngle(object().angle() + rotateSpeed * Time::kStep);
    if (!IsTargetInSector()) return;
    const float percent = float(fightHero()->getMaxHp()) / 100;
    float points = 0;
    // Whole points are dealt and the fraction is kept, or small steps would lose it. With 250 hit
    // points, 0.7 owed and 0.5 new make 1.2: 1 is dealt as 1.5 / 2.5 = 0.6 percent, and 0.2 stays
    // owed.
    owed = std::modf(owed + damage * percent * Time::kStep, &points);
    if (points > 0) fightHero()->OnDamagePerSecond((points + 0.5f) / percent);     // half a point more, as the hero rounds down
}

void SkillObject_Formation_FireIce::begin() {
    animator->setLocalPosition({});
    moveYTo(*animator, amplitude, frequency / 2).loops(-1);
}

void SkillObject_Formation_FireIce::touched(const Touch& touch) {
    if (!status || touch.object().layer != On::Player) return;
    // Raised before the end, since finish() drops the listeners.
    OnTouchPlayerEvent.raise(*this);
    FinishSkillEffect();
}

void SkillObject_Formation_Shard::SetupShard(int number, const Ref<Object>& end, std::function<void(int)> cb_destory) {
    index = number;
    target = end;
    onDestory = std::move(cb_destory);
}

Vec2 SkillObject_Formation_Shard::GetNextPoint() { return {Global::RDFloat(-16, 16), Global::RDFloat(-7, 7)}; }

void SkillObject_Formation_Shard::begin() {
    nextMovePoint = GetNextPoint();
    moveTween = speedUp(0);
}

Task SkillObject_Formation_Shard::speedUp(float pause) {
    co_await realSeconds(pause);       // whatever the game's speed
    for (float time = 0; time <= 2; time += Time::kStep) {
        // Quick at first: 3.75 units a second after one second, 5 after two.
        speed = 5 * eased(Ease::OutQuad, time / 2);
        co_await seconds(Time::kStep);
    }
}

void SkillObject_Formation_Shard::step() {
    SkillObject_Base::step();
    if (!status) return;
    const Vec2 way = nextMovePoint - object().position();
    // The last stretch is cut to what is left, so it can't overshoot.
    object().setPosition(object().position() + way.unit() * std::min(way.length(), speed * Time::kStep));
    if ((nextMovePoint - object().position()).length() < 0.5f) {
        nextMovePoint = GetNextPoint();
        moveTween = speedUp(2);
    }
    if (target && (target->position() - object().position()).length() < 4) OnDeathHandle();
}

void SkillObject_Formation_Shard::touched(const Touch& touch) {
    charStatus* hero = touch.object().get<charStatus>();
    if (!hero) return;
    hero->OnDamagePerSecond(10);       // percent of his hit points
    OnDeathHandle();
}

void SkillObject_Formation_Shard::OnDeathHandle() {
    // Only the change of speed stops here; the shard itself isn't ended.
    moveTween.stop();
    if (const auto told = onDestory) told(index);      // a copy: it may set the shard up anew
}
