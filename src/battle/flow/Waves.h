#pragma once
#include "core/FactroyManager.h"
#include "state/records/Shared.h"

// What waits to be spawned. Boosts, in percent: HPAtton of hit points, speedAtton of speed, hateAtton of damage.

struct wave {                          // stage waves that are due together
    int freshSecond = 0;               // when they are due, s of the battle clock
    List<std::string> listWave;        // ids of stage_wave
    double HPAtton = 0;
    int speedAtton = 0, hateAtton = 0;

    wave() = default;
    // `spec` is "ms:id&id", or "id&id" for at once. The ms count from `minute` of the battle, a whole number...
    wave(std::string_view spec, int minute, double HPAtton, int speedAtton, int hateAtton);
    // ...or from `flytimes`, seconds of the battle clock. Take care: the type alone, int or float, tells the two apart.
    template <std::floating_point Clock>
    wave(std::string_view spec, Clock flytimes, double HPAtton, int speedAtton, int hateAtton)
        : wave(spec, 0, HPAtton, speedAtton, hateAtton) { freshSecond += flytimes > 0 ? toInt(flytimes) : 0; }
};

struct Waveing {                       // a stage wave that is being spawned
    int waveid = 0;
    float lastFreshTick = 0;           // last spawn, s of the battle clock
    int freshCount = 0;                // spawns done
    List<Ref<Object>> listMonster;     // members of a ring about the hero, or of a group
    Ref<Object> temp;                  // the object that carries a group across the field
    bool loadMonstering = false;       // unused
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
    std::string strPreName;            // template
    int num = 0;                       // copies
};
