#pragma once
#include "battle/hero/HeroScripts.h"
#include "engine/data/FieldList.h"
#include "engine/object/Task.h"

class NpcStatus;

// The maid of hero 2. A call of HuaXing, at most every 10 s, shows her true form for 3 s.
class shiNvCtrl : public Component, public Maid {
public:
    Ref<NpcStatus> npcSta;             // her unit; its model is the true form
    Ref<Object> mingzuo_2_1;           // her everyday figure
    Ref<Object> mingzuo_2_1_2;         // the light in which she changes

    void HuaXing() override;
    bool isHuaXing() const { return !mingzuo_2_1->active(); }  // changing or changed

    FIELDS(npcSta, mingzuo_2_1, mingzuo_2_1_2)
    void shown() override;

private:
    Task change();
    double lastHuaXingTick = 0;        // serverTime, ms
};
