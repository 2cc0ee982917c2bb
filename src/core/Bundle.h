#pragma once
#include <string>
#include <string_view>

class Pending;

// A set of templates that is known while it is open: all files of the folder named like it. Copies are handles of the
// same set; as made it is none.
//
//     const Bundle bundle = Bundle::open(C::AB_MONSTER);
//     if (co_await bundle.loading()) game.monsterAB = bundle;
class Bundle {
public:
    static Bundle open(std::string_view path);     // in the background; it never ends inside this call
    Pending loading() const;                       // done: open. Cut short: there is no such bundle
    explicit operator bool() const;                // open
    // Forgets its templates and destroys what the pools hold of them, also what is in use. What was made outside the
    // pools belongs to its maker.
    void unload();

    static inline std::string assets = "assets";   // "assets/ui/prefad" is the folder templates/ui/prefad in there

private:
    int number = 0;                                // of the opening; 0 = none
};
