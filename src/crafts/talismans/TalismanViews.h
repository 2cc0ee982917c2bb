#pragma once
#include "core/widgets/ScreenKit.h"
#include "crafts/talismans/TalismanRules.h"

// What the screens of talismans share.
namespace talismans {

void drawPaper(Object& layer, const oneFu& talisman);  // with its runes, in place of what the layer held
Object& showRuneCell(Object& cell, int rune);          // template fuwenRander; returns the rune's shape in it, which can be dragged
void showPaperCell(Object& cell, int paper);           // template fuzhiRander, with the talisman that the paper bears
void showStoneCell(Object& cell, int stone);           // template fushiRander
void showSkill(DetailHead& head, const oneFu& talisman);
void showValues(Object& parent, const List<Value>& values);  // a line each

// changed: runs after each upgrade, and after a stone was put on or taken off.
void openRuneCard(int rune, bool mayUpgrade, std::function<void()> changed = {});  // `changed` is needed with mayUpgrade
// tellsUpgrades: a notice says that one succeeded; only in the bag (fufaPackage).
void openStoneCard(int stone, bool tellsUpgrades, std::function<void()> changed);

}  // namespace talismans
