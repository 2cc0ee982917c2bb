#pragma once
#include "engine/object/Object.h"

class CharacterArmatureAnimtion;
class NpcStatus;

// Keeps a companion near the hero: it walks to one of the points that go along with the hero, stands there for 3 s, and
// walks to another. Skills that move the companion switch this off.
class NpcFollow : public Component {
public:
    static constexpr int rank = Rank::Units;
    Vec2 lastTarget;                   // its place at the last call of OnTargetReached

    void OnTargetReached();            // notes the companion's place and lets it stand; no rule calls it
    void made() override;
    void shown() override { isAtDestination = false; }
    void step() override;

private:
    void walk(Vec2 way);
    void play(bool running);           // false: standing

    Ref<CharacterArmatureAnimtion> chAnmi;
    Ref<NpcStatus> npcstatus;
    Ref<Object> targetTransfrom;       // the point that it walks to or stands at
    bool isAtDestination = false;
    double lastStandTick = 0;          // engine time of the last arrival
};
