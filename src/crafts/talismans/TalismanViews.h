#pragma once
#include "core/widgets/ScreenKit.h"
#include "crafts/talismans/TalismanRules.h"

// What the screens of talismans share.
namespace talismans {

void drawPaper(Object& layer, const oneFu& talisman);  // with its runes, in place of what the layer held
Object& showRuneCell(Object& cell, int rune);          // template fuwenRander; gives the rune's shape in it
void showPaperCell(Object& cell, int paper);           // template fuzhiRander, with the talisman that the paper bears
void showStoneCell(Object& cell, int stone);           // template fushiRander
void showSkill(DetailHead& head, const oneFu& talisman);
void showValues(Object& parent, const List<Value>& values);

void openRuneCard(int rune, bool mayUpgrade, std::function<void()> changed = {});
void openStoneCard(int stone, bool tellsUpgrades, std::function<void()> changed);

}  // namespace talismans
