/*
 * Turns the tilt of the stick into the hero's velocity, facing and animation, and tells a co-op
 * room where he goes. Move() carries him along and StopMove() ends it; both leave the choice
 * between the ground and the flying sword to small helpers. made() has to run first, as it finds
 * the animation, status and body that the rest relies on.
 */
#include "battle/hero/CharacteMotor.h"
#include "battle/flow/Lessons.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/CoopRoom.h"
#include "battle/hero/charStatus.h"
#include "battle/hud/FightTopUI.h"
#include "engine/object/Time.h"

static const Registered<CharacteMotor> entry("CharacteMotor");

void CharacteMotor::made() {
    chAnim = object().get<CharacterArmatureAnimtion>();
    chinfo = object().get<charStatus>();
    thisRigidbody2d = object().get<Body>();
}

// ---- Moving ------------------------------------------------------------------------------------------------------

static CoopRoom* room() { return CoopRoom::current && game.fightCtrl->isNetWorkCopyMap() ? CoopRoom::current : nullptr; }

void CharacteMotor::Move(float x, float y) {
    if (chinfo->HP <= 0) {
        thisRigidbody2d->velocity = {};  // a fallen hero doesn't slide on
        return;
    }
    isMoveing = true;
    chinfo->lastMoveTick = float(Time::now());
    MovLokatDir(x);
    // Only x is turned over: a stick at (-1, 0) gives the target (1, 0), to the right. unit() then
    // drops the strength of the tilt, so half a tilt moves him as fast as a full one.
    target = {-x, y};
    movDir = movDir2d = target.unit();
    thisRigidbody2d->velocity = movDir * chinfo->getSpeed();
    if (CoopRoom* others = room()) {
        moveTargetPos = object().position() + thisRigidbody2d->velocity * Time::delta();
        others->sendWalk_netSync(moveTargetPos, x);
    }
    if (!chAnim->ISRunAttaackPlaying()) PlayeRunOrBackRun();
    hideStickHint();
}

void CharacteMotor::StopMove() {
    isMoveing = false;
    thisRigidbody2d->velocity = {};
    standAnimation();
    if (CoopRoom* others = room()) others->sendWalk_netSync(CoopRoom::kStopped, 0);
}

// A newcomer's first fight explains the stick until it is used.
void CharacteMotor::hideStickHint() {
    const Ref<FightTopUI>& hud = game.fightCtrl->topUI;
    // hintEnds stays set while the timer runs, so that further moves within that second don't
    // start another.
    if (hintEnds || !hud || !hud->gameObjYaoGan || !hud->gameObjYaoGan->active()) return;
    if (!tellsHowToPlay(*game.fightCtrl)) return;
    hintEnds = true;
    after(1, [this, hint = hud->gameObjYaoGan] {
        hintEnds = false;
        if (hint) hint->activate(false);
    });
}

void CharacteMotor::MovLokatDir(float x) {
    const bool right = x < 0;
    chAnim->isMovtoRight = isMovtoRight = right;
    if (right) chAnim->LoaclAtRight();
    else chAnim->LoaclAtLeft();
    if (game.fightCtrl->isyujian()) {
        if (right) game.fightCtrl->yujianRight();
        else game.fightCtrl->yujianLeft();
    }
    if (!chinfo->animi40901) return;
    const bool drawnTheOtherWay = chinfo->getAddAttr(AttrType::ATTR_749921) <= 0;  // the first of the wolf's two looks
    // When the attribute is 0 or less the two calls swap: a move to the right then uses
    // LoaclAtLeft(). Above 0 they match the hero's.
    if (right != drawnTheOtherWay) chinfo->animi40901->LoaclAtRight();
    else chinfo->animi40901->LoaclAtLeft();
}

void CharacteMotor::PlayeRunOrBackRun() {
    if (game.fightCtrl->isyujian()) chAnim->yujianAnimation();
    else chAnim->RunAnimation();
}

void CharacteMotor::standAnimation() {
    if (game.fightCtrl->isyujian()) chAnim->yujianAnimation();
    else chAnim->StandAnimation();
}

void CharacteMotor::ShenTongSkillAnim() {
    // Stopping comes first because it asks for the stance; the other way round the stance would
    // replace the strike at once.
    StopMove();
    chAnim->PlayeAnim(AnimiType::EventAttack, -1);
}
