/*
 * Turns a list of affix ids into a row of icons, each of which opens a window with the affix's
 * full description. Both the icon and the window are filled from the same bossBuff row.
 */
#include "modes/challenges/Affixes.h"
#include "config/Bosses.h"
#include "core/pure/Packed.h"
#include "core/pure/Texts.h"
#include "core/widgets/ScreenKit.h"
#include "engine/base/Text.h"

namespace {

struct bossBuffTips : Component {
    Ref<Image> cion;                                   // its icon
    Ref<Text> txtName, txtDesc;
    FIELDS(cion, txtName, txtDesc)

    void init(const bossBuff& affix) {
        std::string words = affix.disc;
        // The description holds the letters X, Y and Z as places for the values; each is swapped
        // for its number in red.
        for (const auto& [letter, value] : {std::pair{"X", affix.valueX}, {"Y", affix.valueY}, {"Z", affix.valueZ}})
            words = text::replaced(words, letter, Helper::getColorName(std::to_string(value), "#FF0000"));
        cion->setPicture(affix.icon);
        txtName->set(affix.name);
        txtDesc->set(words);
    }
};

struct bossBuffRander : Component {
    Ref<Image> icon;
    Ref<Text> txtName;
    Ref<Button> btn;
    FIELDS(icon, txtName, btn)

    void init(const bossBuff& affix) {
        icon->setPicture(affix.icon);
        txtName->set(affix.name);
        // The tap keeps a reference, not a copy, so the row must outlive the button; showBuffs()
        // passes rows of SD::bossBuffDic.
        btn->onTap([&affix] {
            if (Object* tips = openScreen("BossBuffTips")) tips->need<bossBuffTips>().init(affix);
        });
    }
};

const Registered<bossBuffTips> popUp("bossBuffTips");
const Registered<bossBuffRander> cell("bossBuffRander");

}  // namespace

void showBuffs(const std::string& buffs, Object& parent) {
    fillList<bossBuffRander>(parent, "bossBuffRander", Helper::getSplitArray(buffs), [](bossBuffRander& cell, int id) { cell.init(SD::bossBuffDic.at(id)); });
}
