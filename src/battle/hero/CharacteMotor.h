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
    Vec2 movDir{1, 0};                 // of the last move, 1 long; zero when the stick was at rest
    Vec2 movDir2d;                     // the same; unused
    Vec2 target;                       // how far the stick was tilted, and where
    bool isMoveing = false;
    bool isMovtoRight = false;         // the last move went to the right
    Vec2 moveTargetPos;                // where the hero will be a frame later, as a co-op room was told
    float lastPickDropTick = 0;        // when drops were last looked for, s on the battle clock
    Dict<int, int> pickDropItems;      // unused

    void made() override;

    void Move(float x, float y);       // by the stick; x is turned over: -1 is right, and 0 turns him left
    void StopMove();
    void MovLokatDir(float x);         // turns the hero, his wolf and his flying sword; x as above
    void PlayeRunOrBackRun();          // runs, or flies on the sword
    void standAnimation();
    void ShenTongSkillAnim();          // stands and strikes
    Dict<int, int>& getAllPickDropItems() { return pickDropItems; }

    void CheckDropItemRay2DForCircle();  // fetches what lies within the pick-up range
    void CheckDropItemFullScreen();    // fetches all experience and formation orbs, wherever they lie

private:
    enum class Pick { Near, All };     // which of the two fetches a drop
    Task fetch(Ref<ItemDrop> drop, Pick how);
    void take(ItemDrop& drop, Pick how);
    void hideStickHint();
    bool hintEnds = false;             // the hint about the stick goes in a moment
};
