/*
 * Helpers for the dungeon modes: they end a visit, reckon the essence left for further layers, and
 * put effects, drops and reward tiles into the scene. throwItem() joins several of them: it makes
 * a drop, lets it fly and lights it up on landing.
 */
#include "modes/dungeon/Dungeon.h"
#include "battle/flow/ParabolaCtrl.h"
#include "config/Heroes.h"
#include "config/Items.h"
#include "core/SceneController.h"
#include "online/web/Deal.h"
#include "online/web/MyWebRequest.h"
#include "state/Snapshot.h"
#include "state/service/Owed.h"

namespace dungeon {

std::string realmName(int lv) { return SD::break_Dic.at(lv).name; }

void forgetBattle() {
    game.isFightStop = true;
    forgetSnapshot();
}

void leave() {
    // The empty record replaces what a result window left for the next start to tell, since the
    // player has now seen it.
    owe({});
    SceneController::leaveBattle();
}

int essenceLeft() {
    // With 120 points and one payment unanswered, 70 are left; with 40 points it would be -10,
    // which counts as 0.
    return std::max(0, game.danyaoSys.curJiTuiDian - kEssence * AnyDeal::unanswered(MyWebRequest::payEssence()));
}

Ref<Object> showEffect(std::string_view name, Vec2 at, float seconds) {
    const Ref<Object> made = FactroyManager::CreactSkillBullet(name, at, 0, false);
    if (seconds > 0) FactroyManager::Despawn(made, seconds);
    return made;
}

ItemDrop& makeDrop(dropType type, Vec2 at, int id, int quality, int count) {
    Object* made = FactroyManager::CreactUIPrefab("itemDrop", at);
    if (!made) throw Failure("there is no template itemDrop");
    ItemDrop& drop = made->need<ItemDrop>();
    drop.Init(type, id, ZhuangBeiQuality(quality), count);
    return drop;
}

void showFind(int item, const Object& over) {
    constexpr int kBestLight = 5;
    // Pictures exist for grades 1 to 5 here, so grade 7 gets light 5 and grade 0 gets light 1.
    showEffect("tx_zldg_findanything_" + std::to_string(std::clamp(SD::Item_Dic.at(item).colorlevel, 1, kBestLight)), over.position(), 1);
}

void throwItem(ItemInfo item, Vec2 from, Vec2 to, float untouchable, bool shines) {
    const Ref<ItemDrop> drop = makeDrop(dropType::item, from, item.itemId, 0, item.itemCount);
    // Without its collider the drop can't be picked up in flight. It is enabled again only after
    // landing and the further wait.
    drop->box2D->enable(false);
    // The thrown item is in the air for a third of a second.
    ParabolaCtrl::Jump(drop->object(), from, to, false, 3, 2, 0.5f, [=] {
        if (shines) showFind(item.itemId, drop->object());
        drop->after(untouchable, [drop] { drop->box2D->enable(true); });
    });
}

void showGoods(Object& list, const List<ItemInfo>& goods) {
    for (const ItemInfo& item : goods) addCell("itemRander", list).need<itemRander>().init(item.itemId, item.itemCount);
}

}  // namespace dungeon
