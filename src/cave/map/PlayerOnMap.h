#pragma once
#include "engine/object/Object.h"

class CameraDrag;
class MapThing;

// Beside the player's script_npc: he walks where the map is tapped. What is tapped, or else nearest to him, becomes the near
// object (ModelDongFu::NearOBJ).
class PlayerOnMap : public Component {
public:
    bool byPond = false;                               // his last walk to a tapped place ended at a pond: he can fish
    void started() override;
    void frame() override;

private:
    void tapped(Vec2 at);
    void uncover(Vec2 at);                             // moves the view until a figure at that place would be seen
    void ShowSurroundingEventButton();                 // makes the nearest thing the near object

    Ref<CameraDrag> camera;
    Vec2 seenAt;                                       // his place in the last frame
    bool nearObjLock = false;                          // a tap chose the near object, which stays so until a walk to a tapped place ends
    List<Ref<Object>> OBJInRangeList;                  // what is within his reach
};
