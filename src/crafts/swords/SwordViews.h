#pragma once
#include "core/widgets/ScreenKit.h"
#include "crafts/swords/SwordRules.h"

// What the screens of the natal sword share.

struct benMingSuiPianRander : ItemTile {               // the tile of a fragment
    Ref<Image> imgIcon, imglock, imgSelect;
    Ref<Text> txtLv;                                   // its level in a sword, else what it is called
    FIELDS_AFTER(ItemTile, imgIcon, imglock, imgSelect, txtLv)

    void Init(const swords::Fragment& bm);             // none: an empty place
};

struct SwordLine : Component {                         // an attribute behind the badge of its grade
    Ref<Image> badge;
    Ref<Text> txtGrade, txtLine, txtNone;
    FIELDS(badge, txtGrade, txtLine, txtNone)

    void show(const swords::Line& line, const std::string& whenNone = {});  // whenNone: words in place of an empty line
};

// Opens the loose fragments of a place to choose from; `chosen` runs with the one that the player takes.
void chooseFragment(int place, std::function<void(const swords::Fragment&)> chosen);
// Opens the sword's parts to be strengthened, smelted and replaced; `root` gets the message "fresh" when that screen closes.
void improveSword(const swords::Sword& sword, Object& root);
// Asks before something is destroyed, and tells what it gives back.
void askWithRefund(const std::string& question, const Refund& refund, std::function<void()> yes);
