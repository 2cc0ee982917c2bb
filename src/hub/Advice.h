#pragma once
#include "engine/base/Containers.h"
#include <cstdint>
#include <string>

// What makes the player stronger at once. A way names the controls that lead there, each as "SCREEN CONTROL": the last
// that is in reach comes next (core/widgets/InReach.h).
enum class Wish : uint8_t { Any, Realm, Victory };     // each is also helped by what serves those before it

struct Advice {
    bool (*holds)();                   // he can do it just now
    Wish from;
    std::string_view words, first, way;  // in the window of a lost battle; what the hand says of it
    bool isGift = false;               // waits at home for nothing; `words` names it
    std::string_view button() const;   // that the words name, in its quotation marks
};
const Advice* bestAdvice(Wish wish);   // null: nothing that he could do at home
bool canGrowAtOnce();                  // else a loss sends him back some stages, to earn
bool isAdvised(std::string_view button);  // of the home screen: after a loss it leads to such help, and is marked
List<std::string> allAdvice();         // after a loss, in words; its window tells the first two

constexpr std::string_view kRoad = "HeroPanel btnAttack,selectStagePanel btnAttack";
constexpr std::string_view kLongRoad = "HeroPanel btnInfi,ConfimPanel btnOK";
constexpr std::string_view kCultivation = "HeroPanel btnBreak,breakPanel btnA";
constexpr std::string_view kRealmPills = "HeroPanel btnBreak,breakPanel btnDanYaoBeiBao,danyaoPanel helps";
