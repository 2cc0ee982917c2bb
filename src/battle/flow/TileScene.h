#pragma once
#include "engine/contact/Collider.h"
#include "engine/data/FieldList.h"
#include <optional>

// Every battle map has one: where it ends, where hero, boss and monsters stand.
class TileScene : public Component {
public:
    Ref<Object> tilemap;
    Ref<Collider> polygonCollider;     // outline of the field; holds the camera
    Ref<Object> downright, topleft;    // corners; without them the outline's box counts
    Ref<Object> spawnPoint;            // the hero's, on boss maps
    Ref<Object> bossPoint;
    float DefCameraDistance = 0;       // size of the camera; 0: as usual
    float playerLight = 0;             // falloff of the hero's light; 0: as usual
    std::string music;                 // its track, where the mode brings none
    float CheckTime = 0.3f, CheckTimer = 0;  // s between looks at the spawn areas
    std::optional<Rect> mapBounds;     // none: it goes on for ever
    List<Ref<Object>> listResource;    // things that monsters' skills use
    List<Ref<Object>> ListAnimation;   // unused
    List<Ref<Object>> listSpawn_X, listSpawn_Y;  // areas beside, and above and below the view: on while just off screen
    List<Ref<Object>> listSpawnPoint;  // of the herb dungeon
    List<Rect> spawn_x, spawn_y;       // the areas' boxes

    bool isHeroTopFreshMonster = false;  // without an area monsters come from above the hero,
    bool isLeftBoxFreshMonster = false;  // or from the line between two markers
    Ref<Object> leftFreshMonsterBOX1, leftFreshMonsterBOX2;
    bool isSpecTarget = false;         // monsters go for listRandomTargets instead of the hero
    List<Ref<Object>> listRandomTargets;
    Ref<Object> bossTarget, bossTarget2;
    Ref<Object> Light;                 // over the whole map
    std::string desc = "这个地图用在哪里?";  // a note

    void Init();
    Vec2 GetActiveSpawnPos() const;                // zero when no area is on
    Vec2 GetMoveDirSpawnPos(Vec2 moveDir) const;   // on the side the hero goes to; zero when there is none
    Object* getRandomTarget() const;
    void CloseGloabLight(bool close);

    // made() binds the other references to the nodes of their names.
    FIELDS(DefCameraDistance, playerLight, music, CheckTime, listResource, listSpawn_X, listSpawn_Y, listSpawnPoint, isHeroTopFreshMonster,
           isLeftBoxFreshMonster, isSpecTarget, listRandomTargets, desc)
    void made() override;
    void step() override;

private:
    void CheckSpawn();
};
