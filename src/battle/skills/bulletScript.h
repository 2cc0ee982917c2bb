#pragma once
#include "battle/skills/BoltLine.h"
#include "engine/contact/Collider.h"

// A bullet whose behaviour is put together when it is shot. Each operation adds actions to its hooks; back in the pool
// it forgets them all.
//
//     bullet.curMoveAngle = 90;
//     bullet.moveSpeed = 0.15f;
//     bullet.fireAngle(20, false);
//     bullet.faceToMove(0);
//     bullet.executeActionOnStart();
//
// Its template may give it a Trail "Nail" below its first child, a BoltLine for links, and a child "particle_explore".
class bulletScript : public Component {
public:
    static constexpr int rank = Rank::Movers;
    using Action = std::function<void()>;

    float moveSpeed = 0;               // units a step; 0 or less: it stands
    float curMoveAngle = 0;            // heading, degrees
    int isLeft = 1;                    // side to which it turns; -1 is right
    float multDuration = 1;            // s that a bolt flickers
    float onceDuration = 0.05f;        // s from one shape of a bolt to the next
    bool haveLinkTarget = false;       // its link has found somebody
    List<Ref<Object>> sharedHPTargetList;              // bullets that share their life points
    List<Action> actionList_OnEnable, actionList_OnUpdate, actionList_OnTrigger, actionList_OnDestroy, actionList_OnParticleSystemStopped;

    void executeActionOnStart() { execute(actionList_OnEnable); }      // once, when all is set
    void executeActionOnUpdate() { execute(actionList_OnUpdate); }
    void executeActionOnTrigger() { execute(actionList_OnTrigger); }
    void executeActionOnDestroy() { execute(actionList_OnDestroy); }
    void executeActionOnParticleSystemStopped();

    // ---- Life and hits: bulletScript.cpp
    int SkillHp() const { return skillHp; }
    void setSkillHp(int points);                       // below 1 it goes off
    void getFinalDamage(int hurtValue);                // a group takes it in equal parts
    void joinHpShare(Object& gameObject);
    void collDamage(std::string tag, int damage);      // spent by touching something with that tag
    void destoryCallBack(Action action) { actionList_OnDestroy.add(std::move(action)); }
    void ExplosionOnDestroy(float radius, int damage, float delay);    // only seen
    Object* getClosestTarget(std::string_view Tag, float radius, const Object* researchCenter = nullptr,
                             const List<Ref<Object>>& blockedList = {}) const {
        return mathhelper::getClosestTarget(object(), Tag, radius, researchCenter, blockedList);
    }

    // ---- Way and look: bulletSteering.cpp
    void fireAngle(int rangeAngleRange, bool isOppositeDirect);        // starts askew
    void RandomTurning(int times, float turnStength, int interval, int intervelRandom);    // zigzags; real ms
    // Turns to an enemy near the hero, whatever the tag, ever more sharply, by so many degrees in all.
    void trackTarget(std::string_view tag, int MaxTurnAngle, float turnStength, int ManTurnAngleRandomDevAngle, float turnDouble, float delay,
                     float trackStrengthMultiAddSpeed);
    void closeTo(const Ref<Object>& targetOBJ);
    // Swings an object about a pivot, so many degrees a step, until the two directions agree.
    void rotateToTargetV3(const Ref<Object>& needRotateOBJ, const Ref<Object>& pivot, std::function<Vec2()> curpos, float rotateSpeed,
                          std::function<Vec2()> targetPos);
    void Boomerang(const Ref<Object>& emitter, float speed, float distanceDev, float endPointVerticalDeV);  // radians a second
    void rotateAroundLine(Vec3 rotationAxis, float rotationSpeed);     // degrees a second
    void moveToLine(Vec3 rotationAxis, float rotationSpeed);           // share of the way a second
    void faceToMove(float devAngle);
    void speedChange(float ChangeNumPerFrame);         // each step
    void fadeUp(float time);                           // unseen for so many seconds
    void TrailDelay(float nailActiveDelay);

    // ---- Chained lightning: bulletLink.cpp
    // A bolt to the target, or to any enemy in range, that then jumps maxLinkNum times (1: never), every jumpDelay ms to one that
    // it has not struck. onHate hears of each. It starts at once.
    using Struck = std::function<void(Object&)>;
    void lightingLink(const Ref<Object>& startOBJ, float researchRange, int jumpDelay, int maxLinkNum, const Ref<Object>& targetOBJ,
                      bool unableWhileNoTarget, Struck onHate = {});
    void StartLightning(const Ref<Object>& start, const Ref<Object>& end);
    void StopLightning();

    FIELDS(multDuration, onceDuration)
    void shown() override { executeActionOnStart(); }
    void step() override;
    void frame() override;
    void touched(const Touch& touch) override;
    void hidden() override;
    void destroyed() override;

private:
    static void execute(const List<Action>& actions);
    Trail* Nail() const;
    Task explode(float delay);
    Task flip(int times, int interval, int intervelRandom);
    void home(float strength, float growth);
    void chooseFarPoint(float endPointVerticalDeV);
    void lap(Vec2 from);
    bool linkFirst();
    bool reach(Object& target, Vec2 from);
    Task jump();
    Task TriggerMultLightning(Ref<Object> start, Ref<Object> end);
    void jitter();
    void clearBolt();

    int skillHp = 0;
    Ref<Object> collision;             // what it touched last
    Task coro_explosion;
    bool sparkling = false;            // its particles were playing

    Vec2 lastPos;                      // when it last faced its way
    float time = 0;                    // s of turning
    float turnAngleCount = 0;          // degrees turned
    Ref<Object> nearestObject;         // whom it hunts
    int maxTurnAngle = 0;
    float trackStrengthMulti = 0;

    float theta = 0;                   // of its lap, radians
    Vec2 endPos{5, 0}, startPOS;       // far and near end of the lap
    float randomDistanceDev = 0;       // how much farther, a share
    float ramdomParallelDistanceDev = 0;               // length of the lap by its width

    struct Link {
        Ref<Object> startOBJ, targetOBJ;
        float researchRange = 0;
        int jumpDelay = 0, maxLinkNum = 0;
        bool unableWhileNoTarget = true;
        Struck onHate;
    };
    Link link;
    Ref<Object> startPoint, endPoint;  // of the bolt; its children
    List<Ref<Object>> lightedOBJList;  // struck so far
    float testTimer = 0;               // s since the ends came home
    Task flicker;
};
