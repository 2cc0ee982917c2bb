#pragma once
#include "core/widgets/ItemTile.h"
#include "engine/data/FieldList.h"

// Cells of the result windows.

class zbRander : public ItemTile {                     // a piece of equipment that was found
public:
    Ref<Image> imgIcon;
    Ref<Image> imgType, imgEquiped, imgStar;           // hidden, as is the level
    Ref<Text> txtLv;
    int id = 0, lv = 0;                                // lv: unused

    void init(int id, int quality);
    FIELDS_AFTER(ItemTile, imgIcon, imgType, imgEquiped, imgStar, txtLv)
    void made() override;
};

class newOpenRander : public Button {                  // a perk that will be offered from now on; a tap tells what it does
public:
    Ref<Image> icon, typeFlage;                        // typeFlage: a ribbon that says what kind of thing is new

    void Init(int type, int id);                       // type 1: perk; there is no other yet
    FIELDS_AFTER(Button, icon, typeFlage)
};

// Cells of a list pop up one after the other, also while the game stands still. A higher place comes later.
void popUp(Object& cell, int place);
