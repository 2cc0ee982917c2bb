#pragma once
#include "config/Story.h"

// Which stories the player has completed, and what follows from it. A story's id is that of a step, or one
// that an option names (insertStroyID).
// They are kept in the record DanYaoSystem.
namespace storyCtrl {

void insertStory(int storyId);                         // it is completed: lights the story points that it leads to, and saves
bool hasCompleteStory(int storyId);
void deleteStory(int storyId);                         // it is completed no more; this alone asks for no save
void deleteStroyIds(const story& row);                 // the same for all that the step's `deletestoryid` names
int gotoStoryId(int resourceId);                       // the story to which a place of the world map leads now; 0: none

// Options of a step, from 0.
bool canShowNpcNextId(const story& row, int index);    // the story that the option needs is completed
void insertStroyIdWhenSelectNpcNextId(const story& row, int index);  // completes the story that the chosen option names

}  // namespace storyCtrl
