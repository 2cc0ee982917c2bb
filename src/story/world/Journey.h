#pragma once
#include "config/Story.h"
#include "engine/path/TileMap.h"

// The rules of the story's world map.

TileMap::Cell cellOf(const std::string& xy);           // "x-y"
void keepHeroCell(TileMap::Cell cell);                 // saves

struct PendingStory {
    int story = 0;                     // 0: none
    int level = 0;                     // 1 main task, 2 side task
    std::string title;
};
PendingStory pendingAt(int resourceId);
PendingStory pendingWithin(int resourceId);            // its own, else the first of its sub-map
List<int> signpostsOf(int resourceId);
std::string getPaiZiResourcePng(const storyResource& place);
bool isRevealed(int resourceId);
bool isFogShown(const mapFog& fog);
bool prepareFightOfTalk();                             // true: the talk that has just ended leads into a battle

// ---- Victories. The talk after one goes on with the story; the map tells it when the game has ended before.
bool noteVictory(int stageId);                         // true: the first over that foe
int storyAfterVictory();                               // the talk that is due; 0: none
void victoryTold();

// ---- Going back
bool hasFinsh(int storyPoint);                         // the node is lit
int litPoints();
void rewindTo(const StoryPoint& node);
void clearStories();

// ---- Presents for lit nodes
enum class StoryClaim { TooEarly, Taken, Goods, Hero, TilesForHero };
StoryClaim claimStoryReward(int id, std::string& came);  // `came`: the goods
