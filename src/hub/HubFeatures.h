#pragma once
#include "state/GameRuning.h"
#include <functional>
#include <span>

class Component;
class heroUI;

// Some buttons ask that the player owns the chosen treasure and hero. The gate is the one that is asked for first.
enum class Gate : uint8_t { None, Treasure, Hero };

// A button of the home screen, by the name of its node.
struct Feature {
    std::string_view button;
    std::string_view screen;                           // opens it,
    void (*act)(heroUI&) = nullptr;                    // or does this
    bool (*there)(const GameRuning&) = nullptr;        // the button is shown; none: always
    int event = 0;                                     // shown once the server has announced this event
    Gate gate = Gate::None;
    int cleared = 0;                                   // the stage to clear first, and what is said until then
    std::string_view refusal;
    std::string_view sound;                            // heard once nothing is in the way
    bool soundFirst = false;                           // heard even if something is
    std::string_view use;                              // what it is for: told as a battle opens it
};
std::span<const Feature> hubFeatures();
bool isThere(const Feature& feature);                  // home shows its button

// A red dot on such a button: something is to be had behind it for nothing. Features that home knows nothing of add theirs.
struct HomeMark {
    std::string_view button;
    std::function<bool()> waits;                       // any mark of a button is enough; asked now and then
    std::function<void(Component& home)> ask = {};     // whenever home is shown and the server answers; none: nothing to ask

    const Feature& feature() const;
};
struct HomeMarks {
    HomeMarks(std::initializer_list<HomeMark> marks);
};
std::span<const HomeMark> homeMarks();
bool isMarked(std::string_view button);                // it is there, and has a red dot

// Why it can't be opened just now; empty: it can. `missing` gets the button that buys what is missing.
std::string refusalOf(const Feature& feature, const GameRuning& game, std::string_view* missing = nullptr);
