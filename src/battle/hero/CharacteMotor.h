#pragma once
#include "core/pure/Goods.h"
#include "engine/contact/Collider.h"
#include "engine/object/Task.h"

class CharacterArmatureAnimtion;
class charStatus;
class ItemDrop;

// Moves the hero and gathers what lies about.
class CharacteMotor : public Component {
public:
    Ref<CharacterArmatureAnimtion> chAnim;
    Ref<charStatus> chinfo;
    Ref<Body> thisRigidbody2d;
    Vec2 movDir{1, 0};                 // of the last move; zero when the stick was at rest
    Vec2 movDir2d;                     // the same
    Vec2 target;                       // the stick itself
    bool isMoveing = false;
    bool isMovtoRight = false;         // the hero looks to the right
    Vec2 moveTargetPos;                // what the others of a co-op battle were told
    float lastPickDropTick = 0;        // on the battle clock
    Dict<int, int> pickDropItems;      // unused

    void made() override;

    void Move(float x, float y);       // x is turned over: -1 is right
    void StopMove();
    void MovLokatDir(float x);
    void PlayeRunOrBackRun(bool = false);
    void standAnimation();
    void ShenTongSkillAnim();          // stands and strikes
    Dict<int, int>& getAllPickDropItems() { return pickDropItems; }

    void CheckDropItemRay2DForCircle();  // what is near enough
    void CheckDropItemFullScreen();    // all experience and orbs

private:
    enum class Pick { Near, All };
    Task fetch(Ref<ItemDrop> drop, Pick how);
    void take(ItemDrop& drop, Pick how);
    void hideStickHint();
    bool hintEnds = false;
};
