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
    int isLeft = 1;                    // side to which it turns: 1 left, -1 right
    float multDuration = 1;            // s that a bolt flickers
    float onceDuration = 0.05f;        // s from one shape of a bolt to the next
    bool haveLinkTarget = false;       // its link has found somebody
    List<Ref<Object>> sharedHPTargetList;              // bullets that share their life points; kept in the pool
    // What it does when it is shown or told to start, in each step, at each touch, when it is destroyed, when its particles stop.
    List<Action> actionList_OnEnable, actionList_OnUpdate, actionList_OnTrigger, actionList_OnDestroy, actionList_OnParticleSystemStopped;

    void executeActionOnStart() { execute(actionList_OnEnable); }      // once, when all is set
    void executeActionOnUpdate() { execute(actionList_OnUpdate); }
    void executeActionOnTrigger() { execute(actionList_OnTrigger); }
    void executeActionOnDestroy() { execute(actionList_OnDestroy); }
    void executeActionOnParticleSystemStopped();

    // ---- Life and hits: bulletScript.cpp
    int SkillHp() const { return skillHp; }
    void setSkillHp(int points);                       // below 1 it is switched off
    void getFinalDamage(int hurtValue);                // takes points off it, or in equal parts off those of sharedHPTargetList
    void joinHpShare(Object& gameObject);              // adds a bullet to that list
    // Touching such a tag switches this off. A bulletScript with that tag also costs points, of all that share them.
    void collDamage(std::string tag, int damage);
    void destoryCallBack(Action action) { actionList_OnDestroy.add(std::move(action)); }
    void ExplosionOnDestroy(float radius, int damage, float delay);    // shows "particle_explore" after `delay` s; nobody is hurt
    Object* getClosestTarget(std::string_view Tag, float radius, const Object* researchCenter = nullptr,
                             const List<Ref<Object>>& blockedList = {}) const {
        return mathhelper::getClosestTarget(object(), Tag, radius, researchCenter, blockedList);
    }

    // ---- Way and look: bulletSteering.cpp
    void fireAngle(int rangeAngleRange, bool isOppositeDirect);        // starts up to so many degrees askew; true: also the other way round
    // Zigzags: changes the side so many times, each after `interval` ms of real time, give or take intervelRandom; the first time after
    // half of that.
    void RandomTurning(int times, float turnStength, int interval, int intervelRandom);
    // After `delay` s it turns to the enemy nearest to the hero, whatever the tag, until it has turned by MaxTurnAngle degrees, give or
    // take ManTurnAngleRandomDevAngle. How sharply goes by turnStength x turnDouble, and grows by the last number in each step.
    void trackTarget(std::string_view tag, int MaxTurnAngle, float turnStength, int ManTurnAngleRandomDevAngle, float turnDouble, float delay,
                     float trackStrengthMultiAddSpeed);
    void closeTo(const Ref<Object>& targetOBJ);        // always heads for it
    // Swings an object about a pivot, so many degrees a step, until the two directions agree.
    void rotateToTargetV3(const Ref<Object>& needRotateOBJ, const Ref<Object>& pivot, std::function<Vec2()> curpos, float rotateSpeed,
                          std::function<Vec2()> targetPos);
    // Flies laps between the emitter and a monster, at so many radians a second. The others say how far the end of a lap may lie beyond
    // the monster, and how far aside: shares of the distance.
    void Boomerang(const Ref<Object>& emitter, float speed, float distanceDev, float endPointVerticalDeV);
    void rotateAroundLine(Vec3 rotationAxis, float rotationSpeed);     // circles about that line through the origin, degrees a second
    void moveToLine(Vec3 rotationAxis, float rotationSpeed);           // nears that line, by so great a share of the way a second
    void faceToMove(float devAngle);                   // points where it flies, turned by so many degrees
    void speedChange(float ChangeNumPerFrame);         // adds it to moveSpeed in each step
    void fadeUp(float time);                           // unseen for so many seconds
    void TrailDelay(float nailActiveDelay);            // its trail begins after so many seconds

    // ---- Chained lightning: bulletLink.cpp
    // A bolt from startOBJ to the target, or to the nearest enemy within researchRange, that then jumps maxLinkNum times (1: never),
    // every jumpDelay ms to one that it has not struck. unableWhileNoTarget: it ends when there is none to jump to. onHate is called
    // with each whom it strikes. It starts at once.
    using Struck = std::function<void(Object&)>;
    void lightingLink(const Ref<Object>& startOBJ, float researchRange, int jumpDelay, int maxLinkNum, const Ref<Object>& targetOBJ,
                      bool unableWhileNoTarget, Struck onHate = {});
    void StartLightning(const Ref<Object>& start, const Ref<Object>& end);     // only the bolt that is seen
    void StopLightning();                              // ends the whole link

    FIELDS(multDuration, onceDuration)
    void shown() override { executeActionOnStart(); }
    void step() override;
    void frame() override;
    void touched(const Touch& touch) override;
    void hidden() override;
    void destroyed() override;

private:
    static void execute(const List<Action>& actions);
    Trail* Nail() const;               // null when its template has none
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

    Vec2 lastPos;                      // of faceToMove: where it was when it last turned
    float time = 0;                    // of RandomTurning: s since it began
    float turnAngleCount = 0;          // degrees turned, since the last change of side with RandomTurning
    Ref<Object> nearestObject;         // of trackTarget: whom it hunts
    int maxTurnAngle = 0;              // degrees that it may turn for that
    float trackStrengthMulti = 0;      // how much more sharply it turns by now

    // Of Boomerang
    float theta = 0;                   // how far round the lap it is, radians
    Vec2 endPos{5, 0}, startPOS;       // far and near end of the lap
    float randomDistanceDev = 0;       // how much farther than the monster endPos lies, a share
    float ramdomParallelDistanceDev = 0;               // length of the lap divided by its width

    struct Link {                      // the arguments of lightingLink
        Ref<Object> startOBJ, targetOBJ;
        float researchRange = 0;
        int jumpDelay = 0, maxLinkNum = 0;
        bool unableWhileNoTarget = true;
        Struck onHate;
    };
    Link link;
    Ref<Object> startPoint, endPoint;  // of the bolt; its children
    List<Ref<Object>> lightedOBJList;  // struck so far
    float testTimer = 0;               // s since both ends of the bolt were put back beside the bullet
    Task flicker;                      // of the bolt
};
