#pragma once
#include "core/widgets/ItemTile.h"
#include "engine/data/FieldList.h"

// Cells of the result windows.

class zbRander : public ItemTile {                     // a piece of equipment that was found
public:
    Ref<Image> imgIcon, imgType, imgEquiped, imgStar;
    Ref<Text> txtLv;
    int id = 0, lv = 0;

    void init(int id, int quality);
    FIELDS_AFTER(ItemTile, imgIcon, imgType, imgEquiped, imgStar, txtLv)
    void made() override;
};

class newOpenRander : public Button {                  // a perk that will be offered from now on; a tap tells what it does
public:
    Ref<Image> icon, typeFlage;

    void Init(int type, int id);                       // type 1: perk
    FIELDS_AFTER(Button, icon, typeFlage)
};

// Cells of a list pop up one after the other, also while the game stands still.
void popUp(Object& cell, int place);
