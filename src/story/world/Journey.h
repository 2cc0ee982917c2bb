#pragma once
#include "config/Story.h"
#include "engine/path/TileMap.h"

// The rules of the story's world map. A resourceId names a place (a row of storyResource): on the world map, or on the small map
// that such a place opens.

TileMap::Cell cellOf(const std::string& xy);           // of a text "x-y"
void keepHeroCell(TileMap::Cell cell);                 // saves where the hero stands

// ---- Places
struct PendingStory {                  // the story that a place leads to now
    int story = 0;                     // 0: none
    int level = 0;                     // 1 main task, 2 side task
    std::string title;                 // of the task
};
PendingStory pendingAt(int resourceId);
PendingStory pendingWithin(int resourceId);            // that of the place, else the first on its small map
List<int> signpostsOf(int resourceId);                 // the places on its small map; empty: it opens none
std::string getPaiZiResourcePng(const storyResource& place);  // its picture, which may change with the story
bool isRevealed(int resourceId);                       // by a completed story, the first place from the start; else the map hides it
bool isFogShown(const mapFog& fog);
constexpr int kWorldMapFight = 888888899;              // copy map of all fights that begin here; its result leads back
bool prepareFightOfTalk();                             // true: the talk that has just ended leads into a battle, which is made ready

// ---- Victories. After some of them a talk follows on the way back to the map. If the game was closed before, it is still due,
// and the map tells it as it opens.
bool noteVictory(int stageId);                         // true: the first over that foe. The caller saves
int storyAfterVictory();                               // the first step of the talk that is due; 0: none
void victoryTold();                                    // nothing is due any more

// ---- Going back. The story's tree has a node for each row of StoryPoint; some stories light one for good when they are completed.
bool hasFinsh(int storyPoint);                         // the node is lit
int litPoints();                                       // how many are; the first node counts from the first completed story on
void rewindTo(const StoryPoint& node);                 // stories and hero are again as they were there; lit nodes stay lit
void clearStories();                                   // all begins anew, and only the first node stays lit

// ---- Presents for lit nodes: the rows of juqingreward
inline const std::string kPainterLetter = "8889081";   // the item in the present that also brings the painter, a hero
enum class StoryClaim {
    TooEarly,                          // refused: too few nodes are lit
    Taken,                             // refused: he has it already
    Goods,
    Hero,                              // goods, and the painter joins him
    TilesForHero                       // goods, and tiles, as he has the painter already
};
StoryClaim claimStoryReward(int id, std::string& came);  // `came` gets the goods of the row as they came, "item:count,..."
