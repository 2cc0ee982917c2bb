#pragma once
#include "core/effects/Dissolve.h"
#include "engine/data/FieldList.h"
#include "engine/object/Task.h"
#include "engine/ui/Controls.h"

// The scene "Loading", between any two others: gets the next one ready, then makes way for it.
class Loading_controller : public Component {
public:
    Ref<LoodingDissolve> screen;
    FIELDS(screen)
    void started() override;
    void frame() override;

private:
    Task enter();
};

// Turns the loading mark, also while the game stands still.
class LoadingADTips : public Component {
public:
    Ref<Image> imgLoading;
    FIELDS(imgLoading)
    void shown() override;
};
