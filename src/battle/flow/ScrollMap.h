#pragma once
#include "engine/object/Object.h"
#include <optional>

struct sonMap {                        // a piece of an endless map
    int x = 0, y = 0;                  // its lower left corner, units
    int width = 0, height = 0;
    Ref<Object> mapPre;                // its object

    std::string getKey() const { return std::to_string(x) + "_" + std::to_string(y); }
    bool contains(Vec2 p) const { return p.x >= x && p.x <= x + width && p.y >= y && p.y <= y + height; }
};

// Lays copies of a map without bounds about the hero and takes far ones back. It sits beside the battle controller and
// is on only on such maps.
class ScrollMap : public Component {
public:
    Dict<std::string, sonMap> dicSonMap;  // pieces that lie there, by `getKey`
    std::optional<sonMap> curMap;      // where the hero is
    float lastCheck = 0, lastCheckRemoveMap = 0;  // s since the last look for pieces that are missing, and for far ones

    void setCurMap(const sonMap& startMap);
    void resetCurMap();
    void checkScrollMap();             // lays what is missing near the edges of the view
    static bool isInMap(const sonMap& map, Vec2 p) { return map.contains(p); }
    static bool isOutCamera(const sonMap& map, Vec2 low, Vec2 high);  // more than 3 units outside the view with these corners

    void step() override;

private:
    void createMap(int x, int y);      // with its lower left corner there, unless one lies there
    void removeFar();
};
