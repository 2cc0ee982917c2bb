#pragma once
#include "engine/contact/Collider.h"
#include "engine/data/FieldList.h"
#include <optional>

// Every battle map has one: where it ends, where hero, boss and monsters stand.
class TileScene : public Component {
public:
    Ref<Object> tilemap;               // the ground
    Ref<Collider> polygonCollider;     // outline of the field; holds the camera
    Ref<Object> downright, topleft;    // corners; without them the outline's box counts
    Ref<Object> spawnPoint;            // the hero's, on boss maps
    Ref<Object> bossPoint;             // where a boss comes; without one the stage's row tells
    float DefCameraDistance = 0;       // half the height that the camera shows, units; 0: as usual
    float playerLight = 0;             // how dark it is outside the hero's light, up to 1; 0: as usual
    std::string music;                 // its track, where the mode brings none
    float CheckTime = 0.3f;            // s between two looks at the spawn areas
    float CheckTimer = 0;              // s since the last one
    std::optional<Rect> mapBounds;     // none: it goes on for ever
    List<Ref<Object>> listResource;    // things that monsters' skills use
    List<Ref<Object>> ListAnimation;   // unused
    // Areas where monsters come. They are on while just off screen: _X half a screen's width from its middle, _Y half its height.
    List<Ref<Object>> listSpawn_X, listSpawn_Y;
    List<Ref<Object>> listSpawnPoint;  // of the herb valley: told "Init" as the map is set up
    List<Rect> spawn_x, spawn_y;       // boxes of listSpawn_X and listSpawn_Y

    bool isHeroTopFreshMonster = false;  // without an area monsters come from above the hero,
    bool isLeftBoxFreshMonster = false;  // or from the line between two markers
    Ref<Object> leftFreshMonsterBOX1, leftFreshMonsterBOX2;  // these two
    bool isSpecTarget = false;         // monsters go for listRandomTargets instead of the hero
    List<Ref<Object>> listRandomTargets;
    Ref<Object> bossTarget;            // what bosses go for; none: as other monsters
    Ref<Object> bossTarget2;           // the same in the treasure's defence, once its wall is broken
    Ref<Object> Light;                 // over the whole map
    std::string desc = "这个地图用在哪里?";  // a note on where the map is used; nothing reads it

    void Init();
    Vec2 GetActiveSpawnPos() const;                // zero when no area is on
    Vec2 GetMoveDirSpawnPos(Vec2 moveDir) const;   // on the side the hero goes to; zero when there is none
    Object* getRandomTarget() const;               // whom a monster goes for; the hero unless isSpecTarget
    void CloseGloabLight(bool close);              // puts `Light` out, or on again

    // made() binds the other references to the nodes of their names.
    FIELDS(DefCameraDistance, playerLight, music, CheckTime, listResource, listSpawn_X, listSpawn_Y, listSpawnPoint, isHeroTopFreshMonster,
           isLeftBoxFreshMonster, isSpecTarget, listRandomTargets, desc)
    void made() override;
    void step() override;

private:
    void CheckSpawn();
};
