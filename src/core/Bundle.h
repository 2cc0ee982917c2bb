#pragma once
#include <string>
#include <string_view>

class Pending;

// A set of templates that can be made while it is open: all files of the folder named like it. Copies stand for the same
// set; one that `open` did not make stands for none.
//
//     const Bundle bundle = Bundle::open(C::AB_MONSTER);
//     if (co_await bundle.loading()) game.monsterAB = bundle;
class Bundle {
public:
    static Bundle open(std::string_view path);     // loads in the background, from the next frame on
    Pending loading() const;                       // done: open. Cut short: there is no such bundle
    explicit operator bool() const;                // open
    // Forgets its templates and destroys what the pools hold of them, also what is in use. What was made outside the
    // pools belongs to its maker.
    void unload();

    static inline std::string assets = "assets";   // "assets/ui/prefad" is the folder templates/ui/prefad in there

private:
    int number = 0;                                // place in the list of openings, from 1; 0 = none
};
