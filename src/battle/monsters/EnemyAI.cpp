/*
 * Steers a monster toward the hero and around what stands in its way. A repeating timer has the
 * detectors write their finds into the AIData that all parts share. At its own pace `frame` has
 * the solver pass two sets of eight weights through the behaviours and turn interest minus danger
 * into `moveDirection`. Seeking has to come before avoidance among the behaviours, because it sets
 * `Working`, which avoidance and the solver then read.
 */
#include "battle/monsters/EnemyAI.h"
#include "battle/flow/FightCtrl.h"
#include "battle/monsters/monsterStatus.h"
#include "core/Layers.h"
#include "engine/base/Text.h"
#include "engine/object/Time.h"

const Registered<AIData> aiData("AIData");
const Registered<ObstecleDetector> obstecleDetector("ObstecleDetector");
const Registered<TargetDetector> targetDetector("TargetDetector");
const Registered<SeekBehaviour> seekBehaviour("SeekBehaviour");
const Registered<ObstacleAvoidanceBehaviour> obstacleAvoidanceBehaviour("ObstacleAvoidanceBehaviour");
const Registered<ContextSolver> contextSolver("ContextSolver");
const Registered<EnemyAI> enemyAI("EnemyAI");

using EightDirections::eightDirections;

// Replaces whatever the constructor had set, so an empty text switches that kind of detection off.
// "Obstacle+Monster" sets two bits.
bool parseValue(std::string_view text, LayerMask& mask) {
    mask.bits = 0;
    if (text.empty()) return true;
    for (const std::string& name : text::split(text, '+')) mask.bits |= 1u << Contacts::layerNamed(name);
    return true;
}

ObstecleDetector::ObstecleDetector() : obstacleMask{On::Obstacle}, enemyMask{On::Monster} {}
TargetDetector::TargetDetector() : playerMask{On::Player}, obstecleMask{On::Obstacle, On::Player} {}

// ---- Detectors -----------------------------------------------------------------------------------------------------

// How many it found: at most kMost.
static int look(const Object& from, float radius, Layers layers, AIData::Found& found) {
    int count = 0;
    if (!layers.bits) return 0;
    // Keeps the first four in the order of the query. Places from `count` on may still hold finds
    // of an earlier look, so readers must stop at the count.
    for (Collider* collider : Contacts::inCircle(from.position(), radius, layers))
        if (count < AIData::kMost) found[size_t(count++)] = collider;
    return count;
}

void ObstecleDetector::Detect(AIData& data) {
    data.obstaclesCount = look(object(), detectorRadius, obstacleMask, data.obstacles);
    data.enemiesCount = look(object(), detectorRadius, enemyMask, data.enemies);
}

void TargetDetector::Detect(AIData& data) {
    // Cleared before each test: with no hero, or something closed in front of him, the list stays
    // empty and seeking falls back on the place it remembers.
    data.targets.clear();
    Object* player = game.fightCtrl ? game.fightCtrl->player.get() : nullptr;
    if (!player) return;
    const Collider* body = player->get<Collider>();    // the body is above the feet: a ray at those would pass below it
    const Vec2 from = object().position(), way = (body ? body->centre() : player->position()) - from;
    // One unit longer than the distance, so that the ray surely gets to the body instead of ending
    // at its edge.
    const List<RayHit>& hits = Contacts::ray(from, way.unit(), way.length() + 1, obstecleMask);
    if (!hits.empty() && playerMask.has(hits.front().collider->object().layer)) data.targets.add(*player);
}

// ---- Behaviours ----------------------------------------------------------------------------------------------------

void SeekBehaviour::GetSteering(Weights&, Weights& interest, AIData& data) {
    const Vec2 here = object().position();
    const auto distance = [&](const Ref<Object>& target) { return (target->position() - here).squared(); };
    if (reachedLastTarget) {
        data.currentTarget = nullptr;
        for (const Ref<Object>& target : data.targets)
            if (target && (!data.currentTarget || distance(target) < distance(data.currentTarget))) data.currentTarget = target;
        // `Working` stays as it was: true at first, so danger alone can still move the monster;
        // false after an arrival, so it goes on standing.
        if (!data.currentTarget) return;
        reachedLastTarget = false;
    }
    // The remembered place follows the target only while it is in sight; after that the monster
    // walks to the last one.
    if (data.currentTarget && data.targets.contains(data.currentTarget)) {
        data.Working = true;
        targetPosCached = data.currentTarget->position();
    }
    const Vec2 way = targetPosCached - here;
    if (way.length() < targetReachedThreshold) {
        data.Working = false;
        reachedLastTarget = true;
        data.currentTarget = nullptr;
        return;
    }
    constexpr float kMost = 0.9f;      // less than the danger of a thing close by, which is 1
    // With the target straight up, up gets 0.9, the two slanted ones beside it about 0.64, and
    // those pointing away stay at 0.
    for (size_t i = 0; i < interest.size(); ++i) interest[i] = std::max(interest[i], kMost * way.unit().dot(eightDirections[i]));
}

void ObstacleAvoidanceBehaviour::GetSteering(Weights& danger, Weights&, AIData& data) {
    if (!data.Working) return;
    const Vec2 here = object().position();
    // How dangerous each direction is because of one thing; `take` adds that to the weight it has. Of obstacles the worst counts. Another
    // monster's danger is added where it is greater than all before it.
    const auto weigh = [&](const Collider& thing, auto&& take) {
        data.obstaclePos = thing.closest(here);
        const Vec2 way = data.obstaclePos - here;
        // With the defaults, 0.6 units or less weigh 1, 1.3 units 0.35, and 2 units 0. Farther off
        // the weight would turn negative and put danger on the opposite side.
        const float length = way.length(), weight = length <= colliderRange ? 1 : (radius - length) / radius;
        for (size_t i = 0; i < danger.size(); ++i) take(danger[i], weight * way.unit().dot(eightDirections[i]));
    };
    // An obstacle counts only while its own place is within the radius, a monster as soon as any part of it is.
    for (int i = 0; i < data.obstaclesCount; ++i) {
        const Ref<Collider>& obstacle = data.obstacles[size_t(i)];
        if (!obstacle || (obstacle->object().position() - here).length() > radius) continue;
        weigh(*obstacle, [](float& danger, float value) { danger = std::max(danger, value); });
    }
    for (int i = 0; i < data.enemiesCount; ++i) {
        const Ref<Collider>& enemy = data.enemies[size_t(i)];
        // The monster's own collider can be among the finds, and at no distance it would count as
        // full danger.
        if (!enemy || data.owner == &enemy->object()) continue;
        // At a danger of 0.3, a value of 0.5 makes 0.8; a following 0.6 is not greater and changes
        // nothing. So the order of the finds matters.
        weigh(*enemy, [](float& danger, float value) { if (value > danger) danger += value; });
    }
}

// ---- The way -------------------------------------------------------------------------------------------------------

Vec2 ContextSolver::GetDirectionToMove(const List<Ref<SteeringBehaviour>>& behaviours, AIData& data) {
    Weights danger{}, interest{};
    for (const Ref<SteeringBehaviour>& behaviour : behaviours) behaviour->GetSteering(danger, interest, data);
    if (!data.Working) return {};
    Vec2 sum;
    // Danger above interest pushes the other way. For a target straight up with no danger, the
    // sideways parts cancel and the sum is 1.8 upward.
    for (size_t i = 0; i < interest.size(); ++i) sum += eightDirections[i] * (interest[i] - danger[i]);
    magnitude = sum.length();
    // Opposite weights may leave only a rounding remainder, which must not be blown up to a full
    // step.
    return resultDirection = magnitude > 1e-5f ? sum / magnitude : Vec2{};
}

void EnemyAI::made() {
    AIData = object().getOrAdd<::AIData>();
    movementSolver = object().getOrAdd<ContextSolver>();
    object().eachComponent([&](Component& part) {
        if (auto* detector = dynamic_cast<Detector*>(&part)) detectors.add(*detector);
        if (auto* behaviour = dynamic_cast<SteeringBehaviour*>(&part)) behaviours.add(*behaviour);
    });
    // Lets avoidance leave out the monster itself; without a monsterStatus above, `owner` stays
    // empty.
    if (const monsterStatus* monster = object().getAbove<monsterStatus>()) AIData->owner = monster->object();
}

void EnemyAI::shown() {
    moveDirection = {};
    repeat("PerformDetectors", 0, detectionDelay, [this] { PerformDetectors(); });
}
void EnemyAI::hidden() { cancel("PerformDetectors"); }

void EnemyAI::PerformDetectors() {
    for (const Ref<Detector>& detector : detectors) detector->Detect(*AIData);
}

void EnemyAI::frame() {
    // Between choices the last direction stays in force. At 0.1 s a frame, two frames fill the
    // default delay and the third chooses.
    if (detectionDelay > timer) {
        timer += Time::delta();
        return;
    }
    timer = 0;
    moveDirection = movementSolver->GetDirectionToMove(behaviours, *AIData);
}
