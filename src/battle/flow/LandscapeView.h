#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Canvas.h"

class Landscape;

// A window on a battle map, with its weather. The maps' bundle must be open.
class LandscapeView : public Control {
public:
    float zoom = 28;                   // canvas units of a world unit; more where the map would not fill the window
    bool onLandmark = false;           // shows the landmark instead of the middle

    void show(const std::string& map);                         // name of the map's template; nothing for a map without a Landscape
    Landscape* landscape() const { return look.get(); }        // null when nothing is shown
    static Picture landmarkOf(const std::string& map);
    FIELDS(zoom, onLandmark)
    void lay() override;
    bool clips() const override { return true; }

private:
    Ref<Landscape> look;
};
