#pragma once
#include "engine/object/Object.h"

class CameraDrag;
class MapThing;

// Beside the player's agent: he walks where the map is tapped, and what is tapped or nearest becomes the near object.
class PlayerOnMap : public Component {
public:
    bool byPond = false;                               // where his last walk by a tap ended
    void started() override;

private:
    void tapped(Vec2 at);
    void uncover(const MapThing& thing);
    void ShowSurroundingEventButton();

    Ref<CameraDrag> camera;
    bool nearObjLock = false;                          // a tap chose the near object, and he is not there yet
    List<Ref<Object>> OBJInRangeList;
};
