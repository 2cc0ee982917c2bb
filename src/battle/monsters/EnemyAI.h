#pragma once
#include "engine/contact/Collider.h"
#include "engine/data/FieldList.h"
#include <array>

// How a monster finds its way around things: detectors look for the hero and for what stands around, behaviours turn
// that into interest in and danger from each of eight directions, the solver adds them up. All of it stands on one
// child of the monster, and works in the order in which its template names the parts.

namespace EightDirections {                // clockwise, from up
constexpr float k = 0.70710677f;           // half of the square root of 2: the slanted ones are as long as the others
constexpr std::array<Vec2, 8> eightDirections{{{0, 1}, {k, k}, {1, 0}, {k, -k}, {0, -1}, {-k, -k}, {-1, 0}, {-k, k}}};
}  // namespace EightDirections

using Weights = std::array<float, 8>;      // one for each direction: up to 1, and more where dangers add up

// Layers of colliders as a template writes them: "Obstacle+Monster"; empty: none.
struct LayerMask : Layers {
    LayerMask(std::initializer_list<Layer> layers) : Layers(Layers::of(layers)) {}
    friend bool parseValue(std::string_view text, LayerMask& mask);
};

// What the detectors found.
class AIData : public Component {
public:
    static constexpr int kMost = 4;        // of each kind; what is more is left out
    using Found = std::array<Ref<Collider>, kMost>;

    List<Ref<Object>> targets;             // the hero while he is in sight, else nobody
    Found obstacles, enemies;              // things in the way, and other monsters
    int obstaclesCount = 0, enemiesCount = 0;
    Ref<Object> currentTarget;             // whom it goes for, also while he is out of sight
    Vec2 obstaclePos;                      // the last point to keep away from; no rule reads it
    Ref<Object> owner;                     // the monster
    bool Working = true;                   // false: it has arrived and stands

    int GetTargetCount() const { return targets.count(); }
};

class Detector : public Component {
public:
    virtual void Detect(AIData& aIData) = 0;   // writes what it finds there
};

class ObstecleDetector : public Detector {
public:
    float detectorRadius = 2;              // units
    LayerMask obstacleMask, enemyMask;     // what counts as obstacle, and as another monster

    ObstecleDetector();
    FIELDS(detectorRadius, obstacleMask, enemyMask)
    void Detect(AIData& aIData) override;
};

// Finds the hero while nothing closed stands between.
class TargetDetector : public Detector {
public:
    LayerMask playerMask;                  // the hero's own
    LayerMask obstecleMask;                // what stops the look: his, too, for the first thing that it meets must be he

    TargetDetector();
    FIELDS(playerMask, obstecleMask)
    void Detect(AIData& aIData) override;
};

class SteeringBehaviour : public Component {
public:
    virtual void GetSteering(Weights& danger, Weights& interest, AIData& aiData) = 0;  // raises some of the weights
};

// Goes for the nearest target; when that is out of sight, for the place where it was last seen.
class SeekBehaviour : public SteeringBehaviour {
public:
    float targetReachedThreshold = 0.5f;   // units: so close it has arrived
    bool reachedLastTarget = true;         // it may choose a new target
    Vec2 targetPosCached;                  // where the target was last seen
    FIELDS(targetReachedThreshold)
    void shown() override { reachedLastTarget = true; }
    void GetSteering(Weights& danger, Weights& interest, AIData& aiData) override;
};

class ObstacleAvoidanceBehaviour : public SteeringBehaviour {
public:
    float colliderRange = 0.6f, radius = 2;  // units: full danger within the first, none at the second; detectorRadius may not be larger
    FIELDS(colliderRange, radius)
    void GetSteering(Weights& danger, Weights& interest, AIData& aiData) override;
};

class ContextSolver : public Component {
public:
    Vec2 resultDirection;                  // of length 1; 0: all sides weigh the same
    float magnitude = 0;                   // length of the weighted sum that it was made from
    bool isPerpendicular = false;          // unused

    Vec2 GetDirectionToMove(const List<Ref<SteeringBehaviour>>& behaviours, AIData& aIData);
};

class EnemyAI : public Component {
public:
    List<Ref<SteeringBehaviour>> behaviours;
    List<Ref<Detector>> detectors;
    Ref<ContextSolver> movementSolver;
    Vec2 moveDirection;                    // of length 1, or 0: it stands
    Ref<::AIData> AIData;
    float detectionDelay = 0.2f;           // s from one look around to the next, and from one choice of direction to the next
    float timer = 0;                       // s since the last choice

    Vec2 MoveDirection() const { return moveDirection; }

    FIELDS(detectionDelay)
    void made() override;
    void shown() override;
    void frame() override;
    void hidden() override;

private:
    void PerformDetectors();
};
