#pragma once
#include "engine/data/FieldList.h"
#include "engine/draw/Figure.h"
#include "engine/ui/Controls.h"
#include "story/world/AStarManager.h"
#include "story/world/Journey.h"

// A place of the world map, or of the small map that one opens.
struct pointRander : Component {
    int id = 0;                                        // its row of storyResource
    Ref<Image> imgBk;
    Ref<Text> txtName;
    Ref<Object> ganTanHao, ganTanHao2, marks;          // the mark of a main task, that of a side task, and what moves both up and down
    FIELDS(imgBk, txtName, ganTanHao, ganTanHao2, marks)

    void show(int resourceId);
    void showGanTanHao(int tasklevel);                 // PendingStory::level
    void shown() override;
};

// The ground of the map, with what its template says of it.
struct storyMap : Component {
    int mapId = 1, mapWidth = 0, mapHeight = 0;        // cells
    List<std::string> roads;                           // the ids of the two places that each joins: "1-2"
    List<Ref<Object>> fogs;                            // in the order of mapFog's ids
    FIELDS(mapId, mapWidth, mapHeight, roads, fogs)
};

// The world map: a tap on a place walks the hero there, and its story can begin.
class storyMoveCtrl : public Component {
public:
    static constexpr float kCell = 40;                 // side of a cell, in units
    Ref<storyMap> stroyMap;
    Ref<Scroll> paper;                                 // shows a part of stroyMap
    Ref<Object> trails, points;                        // hold the roads' steps and the places
    Ref<Object> player, sonmap, imgMainTask;           // sonmap holds the panel that is open over the map
    Ref<Figure> playerAnimation;
    Ref<Text> txtMainTask;
    Ref<Button> btnExit, back, btnReward, enterStory, enterSonMap;     // back: in the story, not to another screen
    Ref<RedDot> rewardDot;
    FIELDS(stroyMap, paper, trails, points, player, sonmap, imgMainTask, playerAnimation, txtMainTask, btnExit, back, btnReward,
           enterStory, enterSonMap, rewardDot)

    void checkEvent();                                 // shows places, tasks, roads and fog anew: after anything that may change them
    void setPlayerPostion();                           // puts the hero on the saved cell
    void tell(int story, std::function<void()> after);  // `after` runs at the end of the talk, unless that leads into a battle
    bool isMoving() const { return !pathList.empty(); }

    void started() override;
    void frame() override;

private:
    struct Trail { int from, to; Ref<Object> steps; };  // a road between two places, and how it is drawn
    void layRoad(const std::string& road);
    void checkMove(int resourceId);                    // a tap on that place: the hero sets out for it
    void checkWalk();                                  // a frame of his walk
    void showMainTaskTitle(const PendingStory& pending);
    void checkFog();
    void checkRoadPoint();
    void stand();
    void follow();                                     // draws the hero where he is, and moves the scroll after him
    Object& openPanel(std::string_view name);          // in place of the one that is open

    TileMap tilemap{kCell};                            // all roads are painted on it, also those that aren't shown yet
    List<Ref<pointRander>> listPoints;
    List<Trail> listTrails;
    List<TileMap::Cell> pathList;                      // cells still to walk
    Vec2 heroAt;                                       // on the map, in units
    int curGotoStroyId = 0, curResourceId = 0;         // what enterStory and enterSonMap open where he stands; 0: nothing
    // Frames that still call follow(): more than one after he was put somewhere, as the scroll must be laid out first.
    int framesToFollow = 0;
};
