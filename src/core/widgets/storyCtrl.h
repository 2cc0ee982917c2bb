#pragma once
#include "config/Story.h"

// Which stories the player has seen, and what follows from it. Kept in the record DanYaoSystem.
namespace storyCtrl {

void insertStory(int storyId);                         // complete; lights the story points that it ends, and saves
bool hasCompleteStory(int storyId);
void deleteStory(int storyId);                         // these two don't save
void deleteStroyIds(const story& row);
int gotoStoryId(int resourceId);                       // where a place of the world map leads; 0 nowhere
bool canShowNpcNextId(const story& row, int index);    // the option may be offered
void insertStroyIdWhenSelectNpcNextId(const story& row, int index);

}  // namespace storyCtrl
