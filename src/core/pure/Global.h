#pragma once
#include "engine/base/Basics.h"
#include "engine/base/Containers.h"
#include "engine/base/Random.h"

// Random draws. The seeded ones give the same account the same result for the same attonId, a number that the caller makes
// from counters of the save: so trying again changes nothing.
namespace Global {

inline std::string accountId;                       // set at login

int RDInt(int min, int max);                        // both ends; max unless min is below it
float RDFloat(float min, float max);                // both ends
int RDInt2(int min, int max, int attonId);          // seeded, without max
float RDFloat2(float min, float max, int attonId);  // seeded, in steps of 0.01, without max
int getRandomSeedByUserGuid();                      // the account's own, always the same
int GetRandomSeedbyGuid();                          // another one each time
int RDOne(std::string_view str);                    // one number of a "," list
int RDInt(std::string_view str);                    // from "least:greatest"
bool ProbabilityCompter(int probability);           // percent; one less below 50 and one more from there on. byChance() is exact
inline bool byChance(int percent) { return RDInt(1, 100) <= percent; }
inline float anyAngle() { return float(RDInt(0, 360)); }  // degrees
inline Vec2 aside() { return Vec2{float(RDInt(1, 100)), float(RDInt(1, 100))} / 100; }  // from a thrower to his knives: up and right

template <class T>
List<T>& Outoforder(List<T>& bag) {                 // shuffles, though not quite evenly; Helper::Shuffle does
    for (int i = 0; i < bag.count(); ++i) std::swap(bag[i], bag[RDInt(0, bag.count() - 1)]);
    return bag;
}

std::string GetMinuteTime(float time);              // of seconds: "09:59"; an hour and more "59:59"

}  // namespace Global
