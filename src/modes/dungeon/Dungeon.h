#pragma once
#include "battle/flow/EnemyPointer.h"
#include "battle/flow/FightCtrl.h"
#include "battle/flow/ItemDrop.h"
#include "battle/hero/charStatus.h"
#include "battle/hud/FightTopUI.h"
#include "config/Modes.h"
#include "core/FactroyManager.h"
#include "core/Layers.h"
#include "core/SceneHelper.h"
#include "core/pure/Global.h"
#include "core/widgets/ScreenKit.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/object/Time.h"
#include "state/Saves.h"

// What the dungeons share (tower, rooms, herb valley and treasure's defence), and the headers that most of them need.
namespace dungeon {

inline FightCtrl& fight() { return *game.fightCtrl; }
inline FightTopUI& hud() { return *fight().topUI; }
inline charStatus& hero() { return *fight().chinfo; }
inline Vec2 heroPlace() { return fight().player->position(); }
inline bool isHero(const Touch& touch) { return touch.object().layer == On::feet; }  // also while nothing can hurt him

std::string realmName(int lv);
void forgetBattle();                   // the battle is over: it stops, and the next start doesn't go on with it
void leave();                          // back to the mountain
constexpr int kEssence = 50;           // what the server takes for a won layer of tower or defence; the defence's first is free
int essenceLeft();                     // for further layers; what the server has yet to take for won ones counts as spent

Ref<Object> showEffect(std::string_view name, Vec2 at, float seconds = 0);  // 0: it stays
ItemDrop& makeDrop(dropType type, Vec2 at, int id = 0, int quality = 1, int count = 1);  // id: of the item or the piece of equipment
void showFind(int item, const Object& over);                                // a light in the colour of the item's grade
// An item leaps out and can be picked up `untouchable` seconds after it has landed; then also showFind, if it `shines`.
void throwItem(ItemInfo item, Vec2 from, Vec2 to, float untouchable, bool shines);
void showGoods(Object& list, const List<ItemInfo>& goods);                  // adds a tile for each

}  // namespace dungeon
