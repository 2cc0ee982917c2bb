#pragma once
#include "engine/object/Object.h"

class CharacterArmatureAnimtion;
class NpcStatus;

// Keeps a companion near the hero: it walks to one of the points around the hero, stands there for a while, and picks
// another. Skills that move it switch this off.
class NpcFollow : public Component {
public:
    static constexpr int rank = Rank::Units;
    Vec2 lastTarget;                   // where it was at the last call of OnTargetReached

    void OnTargetReached();
    void made() override;
    void shown() override { isAtDestination = false; }
    void step() override;

private:
    void walk(Vec2 way);
    void play(bool running);
    Ref<CharacterArmatureAnimtion> chAnmi;
    Ref<NpcStatus> npcstatus;
    Ref<Object> targetTransfrom;       // the point that it walks to
    bool isAtDestination = false;
    double lastChangePos = 0, lastStandTick = 0;  // engine time of the last arrival
};
