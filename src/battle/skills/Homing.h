#pragma once
#include "engine/data/FieldList.h"
#include "engine/draw/Drawable.h"
#include "engine/object/Task.h"

// Bullets that turn towards something as they fly: the nearer it is, the sharper. One whose target has gone back to its
// pool flies on to where that was.

class Homing : public Component {
public:
    static constexpr int rank = Rank::Movers;
    Ref<Object> target;
    float moveSpeed = 0;               // units a second
    Vec2 destination;                  // where it flies: the body of its target, where that was last seen

protected:
    void lookAtTarget();               // renews the destination
    bool flyTo(float bend);            // a step further; true when it has arrived. It turns by the share bend / distance of the way round.
};

// Flies straight until it has flown for half a second since it was made, so only the first time; and when its target is destroyed.
// Ends where it arrives.
class TraceBulletControll : public Homing {
public:
    float circleAngle = 0;             // drawn by init, but unused
    bool bInit = false;                // flying
    std::string buttlePre;             // its template
    float flytime = 0;                 // s that it has flown, in all its shots
    bool homing = false;               // after the straight start

    // Flies at one of these speeds. Angles and stopRand change nothing.
    void init(int minSpeed, int maxSpeed, int minAngle, int maxAngle, int stopRand, const Ref<Object>& _target, std::string_view pre);
    void clear() { bInit = false; }
    void step() override;
};

// Sword of weapon 109: glows up where it arrives, and stays. It stops when its target is destroyed: then the next enemy that it
// touches sends it home.
class trace109 : public Homing {
public:
    std::function<void()> callback;    // it has arrived
    bool binit = false;                // flying
    Ref<Drawable> bulletSprite;        // what glows

    void init(const Ref<Object>& _target, std::function<void()> getAction);
    FIELDS(bulletSprite)
    void step() override;
};

class traceStone : public Homing {     // a monster's stone: to where the target was
public:
    std::function<void()> callback;    // it has arrived
    bool binit = false;                // flying

    void init(const Ref<Object>& _target, std::function<void()> getAction);
    void step() override;
};

class trace108 : public Component {    // swords of weapon 108: wander about
public:
    static constexpr int rank = Rank::Movers;
    Ref<Object> centerTarget;          // unused
    float moveSpeed = 15;              // units a second
    float lerp = 20;                   // how sharply it turns: see step
    int turnTorward = 0;               // turns so far; after an odd one the drawn angle is mirrored, which changes no odds
    float randomTurnAngle = 0;         // degrees that it turns away from its heading

    void init(const Ref<Object>& centerTG);
    void turnAngleControl(int turntorward = 0);    // draws the next angle; the argument changes nothing
    void step() override;

private:
    Task wander();
    Task wandering;
};
