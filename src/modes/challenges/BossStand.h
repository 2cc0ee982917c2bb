#pragma once
#include "engine/data/FieldList.h"
#include "engine/draw/Figure.h"
#include "engine/ui/Controls.h"

// The boss of a stage on a screen, alive, over his name. Template: bossStand.
class BossStand : public Component {
public:
    Ref<Figure> look, tail;                            // only the dragon has a tail of its own
    Ref<Text> txtBoss;
    float tall = 340;                                  // canvas units: a great boss's height; smaller ones get less
    FIELDS(look, tail, txtBoss, tall)

    void show(int stage);                              // its id; the figure follows once the monsters are loaded
    void frame() override;

private:
    int awaited = 0;                                   // the stage whose boss is not loaded yet
};

const struct monsterInfo& bossOfStage(int stage);
// Its boss, or only the "face", as a picture once the monsters are loaded.
void showPortrait(Image& image, int stage, std::string part = "whole");
