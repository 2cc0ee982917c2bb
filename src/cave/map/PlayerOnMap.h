#pragma once
#include "engine/object/Object.h"

class CameraDrag;
class MapThing;

// Beside the player's agent: he walks where the map is tapped, and what is tapped or nearest becomes the near object.
class PlayerOnMap : public Component {
public:
    bool byPond = false;                               // where his last walk by a tap ended
    void started() override;
    void frame() override;

private:
    void tapped(Vec2 at);
    void uncover(Vec2 at);                             // the view goes where that place, and who stands there, is seen
    void ShowSurroundingEventButton();

    Ref<CameraDrag> camera;
    Vec2 seenAt;                                       // in the last frame
    bool nearObjLock = false;                          // a tap chose the near object, and he is not there yet
    List<Ref<Object>> OBJInRangeList;
};
