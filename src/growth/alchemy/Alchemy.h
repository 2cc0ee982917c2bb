#pragma once
#include "config/Heroes.h"

// Recipes and furnaces. A recipe's id is that of its pill. A rule that answers with a text has refused and changed
// nothing; what it changes it saves.

// ---- Recipes
List<const make*> recipesOf(int type);                 // type: the table's; those that can be brewed, lowest realm first
std::string realmNameOf(const make& recipe);           // such as 筑基; a row without a realm counts as the first
bool isRecipeOpen(int recipe);                         // unlocked
std::string recipeRealmRefusal(const make& recipe);    // empty: open. A daily pill's `lv` is here a level, not a realm
std::string unlockQuestion(const make& recipe);        // its price, and what the pill would do for the player now
std::string unlockRecipe(const make& recipe);

// ---- Furnaces: slots 1 to 4
constexpr int kFurnaces = 4, kLargestBatch = 10;
std::string furnaceLock(int slot);                     // what opens it; empty: it is open
struct Brew {                                          // what is in a furnace
    const make* recipe = nullptr;                      // null: the furnace is idle
    int pills = 0;
    int seconds = 0, remaining = 0;                    // for the whole batch; still to go, below 0 once it is done
    bool running() const { return recipe && remaining >= 0; }
    bool finished() const { return recipe && remaining < 0; }
};
Brew brewIn(int slot);
int largestBatch(const make& recipe);                  // pills that the materials allow, up to kLargestBatch
std::string startBatch(const make& recipe, int pills); // in the first free furnace
constexpr int kHaste = 600;                            // seconds that one advert saves
void hastenBatch(int slot);
int collectBatch(int slot);                            // puts the pills into the bag and returns how many; 0 while it runs

// ---- An advert gives the materials that are missing for one pill
inline bool canBeToppedUp(const make& recipe) { return recipe.type < 3; }  // only types 1 and 2 have such adverts
std::string topUpRefusal();                            // so many adverts a day; empty: there are some left
void topUpMaterials(const make& recipe);
