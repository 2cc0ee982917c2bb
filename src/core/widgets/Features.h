#pragma once
#include "engine/object/Object.h"
#include <functional>
#include <optional>

// What the shared widgets ask of the features that are built on them. Each feature sets its own part once, when the
// program starts:
//
//     [[maybe_unused]] static const bool answered = (features.boughtNewYear = [](int row) {...}, true);
struct Features {
    using Action = std::function<void()>;

    // ---- Cave abode: while its view is open it shows tips and questions its own way.
    std::function<bool()> inCave = [] { return false; };
    std::function<void(const std::string& tips)> caveTip;
    std::function<void(const std::string& question, Action yes)> caveQuestion;
    std::function<Object*()> caveCanvas;
    std::function<std::optional<int>(int itemid)> caveStock = [](int) { return std::nullopt; };  // none: not loaded

    // ---- The bag. Costs and rewards are "item:count,item:count".
    std::function<bool(const std::string& cost)> isEnough;
    std::function<bool(const std::string& cost)> reduceCaiLiao;
    std::function<void(const std::string& rewards)> provideRewards;  // grants and saves

    // ---- What a granted item may concern
    Action heroUnlocked;                               // the home screen shows it
    Action newDisciple;
    std::function<bool(int itemid, int num)> addToCave;  // false: the cave is not open, only its file is there

    // ---- Event shops: how often a row was bought
    std::function<int(int row)> boughtMayDay, boughtNewYear, boughtBossTrial;

    // ---- Battle; only asked during one
    struct Hero { float HP, maxHP; };
    std::function<Hero()> hero;
    std::function<void(float HP)> setHeroHP;           // and its bar
    std::function<int()> extraHaogan = [] { return 0; };  // what the hero's attributes add to favour won in the room dungeon
    std::function<void(int storyId, int option)> talkEnded = [](int, int) {};
    std::function<void(int buff)> ShowBuffTips;
    Action storyFightLeft = [] {};                     // its chapter of the story board begins anew
};
inline Features features;
