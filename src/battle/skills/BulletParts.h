#pragma once
#include "core/SceneHelper.h"
#include "engine/contact/Collider.h"
#include "engine/data/FieldList.h"
#include "engine/draw/Drawable.h"
#include "engine/object/Time.h"

// Small behaviours that templates of bullets, effects and things on the field carry.

class AdsorbEnemy : public Component {         // pulls monsters together, but no boss
public:
    float radisLen = 4;                // units
    float IntervalTime = 1;            // s between two pulls
    float lastAdsorbTick = 0;          // s since the last one
    FIELDS(radisLen, IntervalTime)
    void frame() override;
};

class alphaReduce : public Component {         // fades out
public:
    Ref<Drawable> meshRender;          // what fades
    float ReduceSpeed = 2;             // how much of `alpha` goes in a second
    float delayTime = 0.3f;            // s before it begins
    float curDelayTime = 0;            // s since it was shown
    FIELDS(meshRender, ReduceSpeed, delayTime)
    void shown() override;
    void frame() override;

private:
    float alpha = 0;                   // begins at 6; it is seen whole as long as this is above 1
};

class blockBom : public Component {            // a block on the field that the hero's bullets destroy
public:
    std::string strPrefadName;         // template of the effect at its end
    FIELDS(strPrefadName)
    void touched(const Touch& touch) override;
};

struct triggerEnemy {                          // what checkTriggerEnemy2 sends: the bullet, and whom it has touched
    Ref<Object> playerBullet, target;
};

class checkTriggerEnemy : public Component {   // on a bullet: at a touch its parent gets the message "onTriggerEnemy" with the bullet
public:
    std::string skillBulletLayer = "Enemy";    // whose bullet it is: only touches of the other side count
    FIELDS(skillBulletLayer)
    void touched(const Touch& touch) override;
};

class checkTriggerEnemy2 : public Component {  // the same, but `root` gets "onTriggerEnemy2" with a triggerEnemy
public:
    std::string skillBulletLayer = "Enemy";    // as above
    Ref<Object> root;
    FIELDS(skillBulletLayer, root)
    void touched(const Touch& touch) override;
};

class CloseBoxBullet : public Component {      // a collider that is on for 0.2 s each time
public:
    static constexpr int rank = Rank::Movers;
    Ref<Collider> box2D;
    float interValOpen = 1;            // s from one time to the next
    float lastOpenTick = 0;            // s since it was last switched on
    FIELDS(box2D, interValOpen)
    void step() override;
};
class CloseTuYuanBoxBullet : public CloseBoxBullet {};  // the same with a capsule

class rotateBullet : public Component {
public:
    static constexpr int rank = Rank::Movers;
    int speed = 10;                    // degrees a second
    FIELDS(speed)
    void step() override { object().setLocalAngle(object().localAngle() + Time::kStep * float(speed)); }
};

class Boom : public Component {                // blows up when a bullet touches it
public:
    std::string fx_boomName;           // template of the blast
    FIELDS(fx_boomName)
    void touched(const Touch& touch) override;
};
