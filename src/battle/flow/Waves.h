#pragma once
#include "core/FactroyManager.h"
#include "state/records/Shared.h"

// What waits to be spawned. Boosts are in percent.

struct wave {                          // stage waves that are due together
    int freshSecond = 0;               // on the battle clock
    List<std::string> listWave;        // ids of stage_wave
    double HPAtton = 0;
    int speedAtton = 0, hateAtton = 0;

    wave() = default;
    // From "ms:id&id" (without a time: at once), counted from a whole minute of the battle, or from a moment of its clock.
    wave(std::string_view spec, int minute, double HPAtton, int speedAtton, int hateAtton);
    template <std::floating_point Clock>
    wave(std::string_view spec, Clock flytimes, double HPAtton, int speedAtton, int hateAtton)
        : wave(spec, 0, HPAtton, speedAtton, hateAtton) { freshSecond += flytimes > 0 ? toInt(flytimes) : 0; }
};

struct Waveing {                       // a stage wave that is being spawned
    int waveid = 0;
    float lastFreshTick = 0;           // last spawn, on the battle clock
    int freshCount = 0;                // spawns done
    List<Ref<Object>> listMonster;     // a ring that stands
    Ref<Object> temp;                  // a group on its way
    bool loadMonstering = false;       // only kept in the saved battle
    double HPAtton = 0;
    int speedAtton = 0, hateAtton = 0;

    Waveing() = default;
    Waveing(int id, float lastFreshTick, double HPAtton, int speedAtton, int hateAtton)
        : waveid(id), lastFreshTick(lastFreshTick), HPAtton(HPAtton), speedAtton(speedAtton), hateAtton(hateAtton) {}
};

struct generateInfo {                  // an ordinary monster that is about to be made
    Shared<Waveing> wving;             // whose boosts it gets; none: no boosts
    int monsterId = 0;
    Vec2 pos;
    Ref<Object> targetUnit;            // whom it chases
};

struct fightResource {                 // what a battle has ready in its pools
    PoolTargetType pooltype = PoolTargetType::Empty;
    std::string strPreName;
    int num = 0;
};
