#pragma once
#include "engine/contact/Collider.h"
#include "engine/data/FieldList.h"
#include <array>

class FightCtrl;

// How a monster finds its way around things: detectors look for the hero and for what stands around, behaviours turn
// that into interest in and danger from each of eight directions, the solver adds them up. All of it stands on one
// child of the monster, and works in the order of the template.

namespace EightDirections {
constexpr float k = 0.70710677f;
constexpr std::array<Vec2, 8> eightDirections{{{0, 1}, {k, k}, {1, 0}, {k, -k}, {0, -1}, {-k, -k}, {-1, 0}, {-k, k}}};
}  // namespace EightDirections

using Weights = std::array<float, 8>;      // one for each direction

// Layers as a template writes them: "Obstacle+Monster"; empty: none.
struct LayerMask : Layers {
    LayerMask(std::initializer_list<Layer> layers) : Layers(Layers::of(layers)) {}
    friend bool parseValue(std::string_view text, LayerMask& mask);
};

// What the detectors found.
class AIData : public Component {
public:
    static constexpr int kMost = 4;
    using Found = std::array<Ref<Collider>, kMost>;

    List<Ref<Object>> targets;
    Found obstacles, enemies;              // things in the way, and other monsters
    int obstaclesCount = 0, enemiesCount = 0;
    Ref<Object> currentTarget;
    Vec2 obstaclePos;                      // the last point to keep away from
    Ref<Object> owner;                     // the monster
    bool Working = true;                   // it goes somewhere

    int GetTargetCount() const { return targets.count(); }
};

class Detector : public Component {
public:
    virtual void Detect(AIData& aIData) = 0;
};

class ObstecleDetector : public Detector {
public:
    float detectorRadius = 2;
    LayerMask obstacleMask, enemyMask;

    ObstecleDetector();
    FIELDS(detectorRadius, obstacleMask, enemyMask)
    void Detect(AIData& aIData) override;
};

// The hero counts while nothing closed stands between.
class TargetDetector : public Detector {
public:
    LayerMask playerMask, obstecleMask;

    TargetDetector();
    FIELDS(playerMask, obstecleMask)
    void Detect(AIData& aIData) override;
};

class SteeringBehaviour : public Component {
public:
    virtual void GetSteering(Weights& danger, Weights& interest, AIData& aiData) = 0;
};

// Goes for the nearest target; when that is out of sight, for the place where it was last seen.
class SeekBehaviour : public SteeringBehaviour {
public:
    float targetReachedThreshold = 0.5f;
    bool reachedLastTarget = true;
    Vec2 targetPosCached;
    FIELDS(targetReachedThreshold)
    void shown() override { reachedLastTarget = true; }
    void GetSteering(Weights& danger, Weights& interest, AIData& aiData) override;
};

class ObstacleAvoidanceBehaviour : public SteeringBehaviour {
public:
    float colliderRange = 0.6f, radius = 2;  // units: full danger within the first, less and less up to the second
    FIELDS(colliderRange, radius)
    void GetSteering(Weights& danger, Weights& interest, AIData& aiData) override;
};

class ContextSolver : public Component {
public:
    Vec2 resultDirection;
    float magnitude = 0;                   // how sure it was
    bool isPerpendicular = false;          // unused

    Vec2 GetDirectionToMove(const List<Ref<SteeringBehaviour>>& behaviours, AIData& aIData);
};

class EnemyAI : public Component {
public:
    List<Ref<SteeringBehaviour>> behaviours;
    List<Ref<Detector>> detectors;
    Ref<ContextSolver> movementSolver;
    Vec2 moveDirection;
    Ref<::AIData> AIData;
    float detectionDelay = 0.2f, timer = 0;  // s

    Vec2 MoveDirection() const { return moveDirection; }

    FIELDS(detectionDelay)
    void made() override;
    void shown() override;
    void frame() override;
    void hidden() override;

private:
    void PerformDetectors();
};
