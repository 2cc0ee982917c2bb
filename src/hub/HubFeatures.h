#pragma once
#include "state/GameRuning.h"
#include <functional>
#include <span>

class Component;
class heroUI;

// Some buttons ask that the player owns the chosen treasure and hero. The gate is the one that is asked for first. Only Treasure
// also shakes the button that buys what is missing.
enum class Gate : uint8_t { None, Treasure, Hero };

// A button of the home screen, by the name of its node: when it is there, and what a tap does.
struct Feature {
    std::string_view button;
    std::string_view screen;                           // a tap opens this screen,
    void (*act)(heroUI&) = nullptr;                    // or does this, when it is set
    bool (*there)(const GameRuning&) = nullptr;        // whether the button is shown; none: always
    int event = 0;                                     // id of the event (OpenEvent) during which alone it is shown; 0: at any time
    Gate gate = Gate::None;
    // Until this stage is cleared, a tap is only answered with `refusal`, also where `there` hides the button as long.
    int cleared = 0;
    std::string_view refusal;
    std::string_view sound;                            // of a tap that isn't refused
    bool soundFirst = false;                           // of a refused one, too
    std::string_view use;                              // what it is for: the player is told when a battle has opened it
};
std::span<const Feature> hubFeatures();
bool isThere(const Feature& feature);                  // home shows its button

// A red dot on such a button: something waits behind it, to be had or to be done.
struct HomeMark {
    std::string_view button;
    std::function<bool()> waits;                       // any mark of a button is enough; asked now and then
    // Asks the server for what `waits` goes by, each time that home is shown and the server answers. None: nothing to ask.
    std::function<void(Component& home)> ask = {};

    const Feature& feature() const;
};
struct HomeMarks {                                     // adds its marks to homeMarks(); other folders have such a constant, too
    HomeMarks(std::initializer_list<HomeMark> marks);
};
std::span<const HomeMark> homeMarks();
bool isMarked(std::string_view button);                // the button is shown, with a red dot

// Why a tap on the button is refused just now; empty: it isn't. If a hero or a treasure is missing, `missing` gets the name of
// the button that buys it.
std::string refusalOf(const Feature& feature, const GameRuning& game, std::string_view* missing = nullptr);
