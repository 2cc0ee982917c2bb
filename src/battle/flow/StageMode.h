#pragma once
#include "engine/object/Object.h"

// What a battle map brings along to run a battle of its own kind: tower, treasure's defence, herb valley, guild boss,
// boss in phases. It starts with the fight.
class StageMode : public Component {
public:
    virtual void Init(int fightSceneId) = 0;           // starts it; takes `game.fightSceneId`: a floor, a layer or a row of fightSceneData
};
