#pragma once
#include "engine/data/FieldList.h"
#include "modes/dungeon/Dungeon.h"

class Figure;

// A good on a pedestal of the shop.
class zldgShopItem : public Component {
public:
    Ref<Sprite> thisRander;            // its picture
    Ref<Object> price;                 // the text below
    FIELDS(thisRander, price)

    void Init(const zldg_shop& item);
    void touched(const Touch& touch) override;         // by the hero: asks whether to buy

private:
    const zldg_shop* curItem = nullptr;
};

// The shop's keeper. She has a word for the hero when he touches her; the third time she leaves.
class zldgMMNvLang : public Component {
public:
    Ref<Figure> figure;
    Ref<Object> words;
    FIELDS(figure, words)

    void Init();
    void touched(const Touch& touch) override;

private:
    Task answer();
    int num = 0;                       // the hero's touches
    double lastTrigger = -1;           // Time::now() of the last touch: for 0.5 s after it no other counts
};
