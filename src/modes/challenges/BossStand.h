#pragma once
#include "engine/data/FieldList.h"
#include "engine/draw/Figure.h"
#include "engine/ui/Controls.h"

// The boss of a stage on a screen, alive, over his name. Template: bossStand.
class BossStand : public Component {
public:
    Ref<Figure> look, tail;                            // only the dragon has a tail of its own
    Ref<Text> txtBoss;
    float tall = 340;                                  // canvas units, of a great boss; low and wide ones get less
    FIELDS(look, tail, txtBoss, tall)

    void show(int stage);
    void frame() override;

private:
    int awaited = 0;                                   // the stage whose boss is not loaded yet
};

const struct monsterInfo& bossOfStage(int stage);
void showPortrait(Image& image, int stage, std::string part = "whole");  // of its boss, or only the "face"; once the monsters are loaded
