#pragma once
#include "engine/data/FieldList.h"
#include "engine/draw/Figure.h"
#include "engine/ui/Controls.h"
#include "story/world/AStarManager.h"
#include "story/world/Journey.h"

// A place of the world map, or a signpost of a sub-map.
struct pointRander : Component {
    int id = 0;
    Ref<Image> imgBk;
    Ref<Text> txtName;
    Ref<Object> ganTanHao, ganTanHao2, marks;          // marks of a main and a side task
    FIELDS(imgBk, txtName, ganTanHao, ganTanHao2, marks)

    void show(int resourceId);
    void showGanTanHao(int tasklevel);                 // 0: no mark
    void shown() override;
};

// What the map's template says of it.
struct storyMap : Component {
    int mapId = 1, mapWidth = 0, mapHeight = 0;        // cells
    List<std::string> roads;                           // each "place-place"
    List<Ref<Object>> fogs;                            // in the order of mapFog's ids
    FIELDS(mapId, mapWidth, mapHeight, roads, fogs)
};

// The world map: a tap on a place walks the hero there, and its story can begin.
class storyMoveCtrl : public Component {
public:
    static constexpr float kCell = 40;
    Ref<storyMap> stroyMap;
    Ref<Scroll> paper;
    Ref<Object> trails, points, player, sonmap, imgMainTask;
    Ref<Figure> playerAnimation;
    Ref<Text> txtMainTask;
    Ref<Button> btnExit, back, btnReward, enterStory, enterSonMap;
    Ref<RedDot> rewardDot;
    FIELDS(stroyMap, paper, trails, points, player, sonmap, imgMainTask, playerAnimation, txtMainTask, btnExit, back, btnReward,
           enterStory, enterSonMap, rewardDot)

    void checkEvent();                                 // after anything that may change the stories
    void setPlayerPostion();                           // to the saved cell
    void tell(int story, std::function<void()> after);  // `after` runs unless the story leads into a battle
    bool isMoving() const { return !pathList.empty(); }

    void started() override;
    void frame() override;

private:
    struct Trail { int from, to; Ref<Object> steps; };
    void layRoad(const std::string& road);
    void checkMove(int resourceId);                    // a tap on that place
    void checkWalk();
    void showMainTaskTitle(const PendingStory& pending);
    void checkFog();
    void checkRoadPoint();
    void stand();
    void follow();
    Object& openPanel(std::string_view name);

    TileMap tilemap{kCell};
    List<Ref<pointRander>> listPoints;
    List<Trail> listTrails;
    List<TileMap::Cell> pathList;                      // cells still to walk
    Vec2 heroAt;
    int curGotoStroyId = 0, curResourceId = 0;         // what enterStory and enterSonMap open
    int framesToFollow = 0;                            // the scroll knows its room only once it is laid out
};
