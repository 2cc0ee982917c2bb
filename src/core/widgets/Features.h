#pragma once
#include "engine/base/Log.h"
#include "engine/object/Object.h"
#include <functional>
#include <optional>

// A call from shared code up into a feature. One that nobody has set logs an error and answers with nothing.
template <class Signature>
class Hook;
template <class Result, class... Arguments>
class Hook<Result(Arguments...)> {
public:
    explicit Hook(const char* name) : name(name) {}
    void operator=(std::function<Result(Arguments...)> answer) { call = std::move(answer); }

    Result operator()(Arguments... arguments) const {
        if (call) return call(std::forward<Arguments>(arguments)...);
        Log::once(Log::Level::Error, std::string("there is no hook ") + name);
        return Result();
    }

private:
    const char* name;
    std::function<Result(Arguments...)> call;
};

// What the shared widgets ask of the features that are built on them. Each feature sets its own part once, when the
// program starts:
//
//     [[maybe_unused]] static const bool answered = (features.ShowBuffTips = [](int buff) {...}, true);
struct Features {
    using Action = std::function<void()>;

    // ---- Cave abode: while its view is open it shows tips and questions its own way.
    std::function<bool()> inCave = [] { return false; };           // no Hook: without a cave the answer is no
    Hook<void(const std::string& tips)> caveTip{"caveTip"};
    Hook<void(const std::string& question, Action yes)> caveQuestion{"caveQuestion"};
    Hook<Object*()> caveCanvas{"caveCanvas"};
    Hook<std::optional<int>(int itemid)> caveStock{"caveStock"};  // none: not loaded

    // ---- The bag. Costs and rewards are "item:count,item:count".
    Hook<bool(const std::string& cost)> isEnough{"isEnough"};
    Hook<bool(const std::string& cost)> reduceCaiLiao{"reduceCaiLiao"};  // pays; false: the player can't, and nothing was taken
    Hook<std::string(const std::string& rewards)> provideRewards{"provideRewards"};  // grants and saves; tells what came

    // ---- What a granted item may concern
    Hook<void(int hero)> heroUnlocked{"heroUnlocked"};  // by a gift: he is announced, and the home screen shows him
    Hook<void()> newDisciple{"newDisciple"};  // one joins the player's sect
    Hook<bool(int itemid, int num)> addToCave{"addToCave"};  // false: the cave is not open, only its file is there

    // ---- Battle; only asked during one
    Hook<void()> battleLeft{"battleLeft"};  // just before its scene is left
    Hook<std::string()> adviceAfterLoss{"adviceAfterLoss"};  // where the hero becomes stronger
    struct Hero { float HP, maxHP; };
    Hook<Hero()> hero{"hero"};
    Hook<void(float HP)> setHeroHP{"setHeroHP"};  // and its bar
    Hook<int()> extraHaogan{"extraHaogan"};  // what the hero's attributes add to favour won in the room dungeon
    Hook<void(int storyId, int option)> talkEnded{"talkEnded"};  // the last answer: the step it led to, and its place from 0
    Hook<void(int buff)> ShowBuffTips{"ShowBuffTips"};
    Hook<void()> storyFightLeft{"storyFightLeft"};  // its chapter of the story board begins anew
};
inline Features features;
