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
    float IntervalTime = 1;            // s
    float lastAdsorbTick = 0;          // s since the last pull
    FIELDS(radisLen, IntervalTime)
    void frame() override;
};

class alphaReduce : public Component {         // fades out
public:
    Ref<Drawable> meshRender;
    float ReduceSpeed = 2;             // a second
    float delayTime = 0.3f;            // s
    float curDelayTime = 0;
    FIELDS(meshRender, ReduceSpeed, delayTime)
    void shown() override;
    void frame() override;

private:
    float alpha = 0;                   // 6 at first: it is whole until that has come down to 1
};

class blockBom : public Component {            // a block on the field that the hero's bullets destroy
public:
    std::string strPrefadName;         // effect of its end
    FIELDS(strPrefadName)
    void touched(const Touch& touch) override;
};

struct triggerEnemy {                          // a relayed contact
    Ref<Object> playerBullet, target;
};

class checkTriggerEnemy : public Component {   // tells its parent "onTriggerEnemy" with itself
public:
    std::string skillBulletLayer = "Enemy";    // "Player": touches of enemies, "Enemy": of the hero
    FIELDS(skillBulletLayer)
    void touched(const Touch& touch) override;
};

class checkTriggerEnemy2 : public Component {  // tells `root` "onTriggerEnemy2" with a triggerEnemy
public:
    std::string skillBulletLayer = "Enemy";
    Ref<Object> root;
    FIELDS(skillBulletLayer, root)
    void touched(const Touch& touch) override;
};

class CloseBoxBullet : public Component {      // a collider that is on for 0.2 s each time
public:
    static constexpr int rank = Rank::Movers;
    Ref<Collider> box2D;
    float interValOpen = 1;            // s
    float lastOpenTick = 0;            // s since it was last on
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
    std::string fx_boomName;           // effect
    FIELDS(fx_boomName)
    void touched(const Touch& touch) override;
};
