#pragma once
#include "engine/data/FieldList.h"
#include "modes/dungeon/Dungeon.h"

class Figure;

// A good on a pedestal of the shop.
class zldgShopItem : public Component {
public:
    Ref<Sprite> thisRander;
    Ref<Object> price;
    FIELDS(thisRander, price)

    void Init(const zldg_shop& item);
    void touched(const Touch& touch) override;

private:
    const zldg_shop* curItem = nullptr;
};

// The shop's keeper: she bears being jostled twice.
class zldgMMNvLang : public Component {
public:
    Ref<Figure> figure;
    Ref<Object> words;
    FIELDS(figure, words)

    void Init();
    void touched(const Touch& touch) override;

private:
    Task answer();
    int num = 0;                       // touches so far
    double lastTrigger = -1;
};
