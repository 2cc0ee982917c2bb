#pragma once
#include "config/Heroes.h"

// Recipes and furnaces. A recipe's id is that of its pill. A rule that answers with a text has refused and changed
// nothing; what it changes it saves.

// ---- Recipes
List<const make*> recipesOf(int type);                 // that can be brewed, by realm
bool isRecipeOpen(int recipe);
std::string recipeRealmRefusal(const make& recipe);
std::string unlockQuestion(const make& recipe);
std::string unlockRecipe(const make& recipe);

// ---- Furnaces 1 to 4
constexpr int kFurnaces = 4, kLargestBatch = 10;
std::string furnaceLock(int slot);                     // empty: open
struct Brew {
    const make* recipe = nullptr;                      // none: the furnace is idle
    int pills = 0;
    int seconds = 0, remaining = 0;                    // in all, and from now
    bool running() const { return recipe && remaining >= 0; }
    bool finished() const { return recipe && remaining < 0; }
};
Brew brewIn(int slot);
int largestBatch(const make& recipe);                  // that the materials allow
std::string startBatch(const make& recipe, int pills); // in the first free furnace
constexpr int kHaste = 600;                            // s that an advert saves
void hastenBatch(int slot);
int collectBatch(int slot);                            // how many pills came; none while it runs

// ---- An advert makes up what one pill lacks
inline bool canBeToppedUp(const make& recipe) { return recipe.type < 3; }
std::string topUpRefusal();
void topUpMaterials(const make& recipe);
