#pragma once
#include "core/widgets/ScreenKit.h"
#include "equipment/spirits/SpiritRules.h"

// A spirit's head on a tile of its quality. Template: qiLinRander.
struct qLingRander : Button {
    Ref<Image> tile, img;
    Ref<Text> txtLv;
    FIELDS_AFTER(Button, tile, img, txtLv)

    // Qualities 1 to 3 are shown in the colours that arts of qualities 2 to 4 have.
    static int colourOf(const QILingData& spirit) { return spirits::getRealQuality(spirit) + 1; }
    void init(const QILingData& spirit) {
        tile->setPicture("art_tile_" + std::to_string(colourOf(spirit)));
        img->setPicture(spirits::headOf(spirit));
        txtLv->set(std::to_string(spirit.lv) + "级");
    }
};
