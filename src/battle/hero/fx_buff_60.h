#pragma once
#include "battle/hero/HeroScripts.h"

// Markers in an arc over the hero, one for each stack.
class fx_buff_60 : public Component, public BuffPre {
public:
    List<Ref<Object>> fxList;  // markers
    float interval = 10;       // degrees between two
    float radius = 3;

    void fresh(int num) override;

    static void fields(auto& self, auto&& field) {
        field("fxList", self.fxList); field("interval", self.interval); field("radius", self.radius);
    }

private:
    int curNum = 0;            // shown
};
