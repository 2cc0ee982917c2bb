/*
 * Flies straight on and, within half a unit of the anchor ahead, turns towards the next in the
 * list, until its time is over and each step calls the callback instead.
 */
#include "battle/skills/FeiSuoMove.h"
#include "engine/base/Log.h"
#include "engine/object/Time.h"

static const Registered<FeiSuoMove> entry("FeiSuoMove");

void FeiSuoMove::step() {
    flytimes += Time::delta();
    if (flytimes < howTimeToStop) {
        object().moveAlong(Time::delta() * speed);
        turnAtAnchor();
    } else if (const auto told = callback) {           // a copy: it may give the shuttle back, which clears it
        told(object());
    }
}

void FeiSuoMove::turnAtAnchor() {
    // The skill is tested first: it owns the list, and the plain pointer alone can't tell whether
    // the list still exists.
    if (!sb40603 || !listAllSuoZi || !checkHitObj || (checkHitObj->position() - object().position()).length() > 0.5f) return;
    const auto reached = std::find(listAllSuoZi->begin(), listAllSuoZi->end(), checkHitObj);
    if (reached == listAllSuoZi->end()) return;
    checkHitObj = reached + 1 == listAllSuoZi->end() ? listAllSuoZi->front() : reached[1];
    // The old anchor is read from the list, as checkHitObj already names the next one.
    if (checkHitObj) object().setRight(checkHitObj->position() - (*reached)->position());
    Log::debug("飞到下一个位置");
}

void FeiSuoMove::hidden() {
    callback = nullptr;
    flytimes = speed = 0;
    howTimeToStop = 2;
}
