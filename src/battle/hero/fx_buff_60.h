#pragma once
#include "battle/hero/HeroScripts.h"
#include "engine/data/FieldList.h"

// Markers in an arc over the hero, one for each stack: the lights of buff 60, and the sword marks of equipment.
class fx_buff_60 : public Component, public BuffPre {
public:
    List<Ref<Object>> fxList;  // markers, as many as can be shown
    float interval = 10;       // degrees between two
    float radius = 3;          // units

    void fresh(int num) override;
    FIELDS(fxList, interval, radius)

private:
    int curNum = 0;            // markers shown
};
