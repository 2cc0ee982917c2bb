/*
 * Runs the screen from which the player fishes: it sets the place, rod and bait in the saved data
 * and starts a cast with them. Most widgets hold callbacks that read this data anew instead of a
 * copy, so a choice made in another panel needs no message back. The rod and bait panel returns
 * its choice through the two OnClickSelect functions, which write and save it. A cast hides the
 * setup, hands over to the fishing panel and shows the setup again when that panel reports its
 * end.
 */
#include "cave/fishing/UI_SelectRod_Bait.h"
#include "cave/fishing/diaoYuPanel.h"
#include "config/Heroes.h"
#include "config/Items.h"
#include "core/HeroFigure.h"
#include "engine/base/Log.h"
#include "engine/draw/Figure.h"
#include "state/GameRuning.h"

using std::to_string;

namespace {

PlayerData& data() { return model().data; }
// Null when the saved id has no row in the rod table, which the callers take as no rod chosen.
const rods* chosenRod() { return SD::robDic.find(data().yuganRodId); }
// The saved id is tested with isBait first, so itemRow is asked only for an item that exists.
const Item* chosenBait() { return cave::isBait(data().yuerItemId) ? &itemRow(data().yuerItemId) : nullptr; }
// A bait can still be chosen after its last piece is used up, so the choice alone is not enough to
// cast.
bool hasBait() { return chosenBait() && model().stock(data().yuerItemId) > 0; }
const char* labelOfStart() {
    if (!chosenRod()) return "先选鱼竿";
    // Without usable bait the label tells two cases apart: no bait at all in the store, or some
    // there that could be chosen instead.
    return hasBait() ? "抛 竿" : cave::baitsIn(data()).empty() ? "鱼饵用尽" : "先选鱼饵";
}
std::string timing() { return model().isNight() ? "2" : "1"; }  // the end of pictures' names

UI_SelectRod_Bait& panel_rod_Bait() { return openCavePanel("UI_SelectRod_Bait").need<UI_SelectRod_Bait>(); }

void OnClickSelectRod(int rodId) {
    Log::debug("选择了鱼竿:" + to_string(rodId));
    // Relies on the panel to offer its button only for a rod that the player holds.
    data().yuganRodId = rodId;
    model().SavePlayerData();
}

void OnClickSelectBait(int baitId) {
    Log::debug("选择了鱼饵:" + to_string(baitId));
    data().yuerItemId = baitId;
    model().SavePlayerData();
}

void OnClickSelectPlace(int placeId) {
    // With 9 fish caught, place 2 needs 15 and so lacks 6. Zero or less means that the place is
    // open.
    const int conditionCount = cave::catchesToUnlock(placeId), lacking = conditionCount - cave::GetAllFishNum(data());
    if (lacking > 0) return showTips("累计钓鱼次数" + to_string(conditionCount) + "次即可解锁，还差" + to_string(lacking) + "次解锁");
    data().diaoyuPlaceId = placeId;
    model().SavePlayerData();
}

void showPlace(Button& cell, const fishPool* place) {
    partOf<Image>(cell.object(), "picture").setPicture("img_ui_dongfu_diaoyu_didian_pic_" + to_string(place->id));
    partOf<Text>(cell.object(), "name").set(place->name);
    partOf<Image>(cell.object(), "select").visibleIf([place] { return data().diaoyuPlaceId == place->id; });
    // The same comparison as in OnClickSelectPlace, so the lock is seen just where a tap would be
    // refused.
    partOf<Image>(cell.object(), "go_lock").visibleIf([place] { return cave::GetAllFishNum(data()) < cave::catchesToUnlock(place->id); });
    cell.onTap([place] { OnClickSelectPlace(place->id); });
}

// The bank: place, rod and bait are chosen here between the casts.
struct UI_SelectFishPlace : Component {
    Ref<Object> setup, places;                         // setup: all that is hidden during a cast
    Ref<Figure> angler;
    Ref<Image> backdrop, img_timing, img_selectRod, img_selectBait;
    Ref<Text> text_selectRod, text_selectBait, text_selectBaitNum;
    Ref<Button> btn_fishGuide, btn_guideReward, btn_fallingNet, btn_selectRod, btn_selectBait, btn_startFish;
    Ref<diaoYuPanel> fishPanel;
    FIELDS(setup, places, angler, backdrop, img_timing, img_selectRod, img_selectBait, text_selectRod, text_selectBait, text_selectBaitNum,
           btn_fishGuide, btn_guideReward, btn_fallingNet, btn_selectRod, btn_selectBait, btn_startFish, fishPanel)

    void made() override {
        constexpr int kHomePond = 4;                   // for a saved place that the table lacks; a new cave begins at place 1
        static constexpr const char* kEmptySlot = "img_ui_dongfu_diaoyu_item_1";
        // Must come before the callbacks and frame(), which look the place up with at() and build
        // picture names from its id.
        if (!SD::fishPoolDic.has(data().diaoyuPlaceId)) data().diaoyuPlaceId = kHomePond;
        // Without a current hero the figure keeps the look it has.
        if (game.curHero) dressAsHero(*angler, game.curHero->id, game.dicHeroSelectSkin.get(game.curHero->id, 0));
        // After the dressing, so that the hero's own weapon cannot come back.
        angler->setSlot("weapon", "");                 // his hand holds the rod
        // Place 3 at night gives the picture ending in bg_3_2.
        backdrop->shows([] { return "img_ui_dongfu_diaoyu_bg_" + to_string(data().diaoyuPlaceId) + "_" + timing(); });
        img_timing->shows([] { return "img_ui_dongfu_diaoyu_shiduan_" + timing(); });
        img_selectRod->shows([] { return chosenRod() ? itemRow(chosenRod()->itemid).dropIcon : kEmptySlot; });
        text_selectRod->shows([] { return chosenRod() ? chosenRod()->name : "选择鱼竿"; });
        img_selectBait->shows([] { return chosenBait() ? chosenBait()->dropIcon : kEmptySlot; });
        text_selectBait->shows([] { return chosenBait() ? chosenBait()->name : "选择鱼饵"; });
        text_selectBaitNum->shows([] { return chosenBait() ? to_string(model().stock(data().yuerItemId)) : ""; });
        btn_selectRod->onTap([] { panel_rod_Bait().ShowRod(data().yuganRodId, OnClickSelectRod); });
        btn_selectBait->onTap([] { panel_rod_Bait().ShowBait(data().yuerItemId, OnClickSelectBait); });
        btn_fallingNet->onTap([] { openCavePanel("UI_FallingNet"); });
        btn_fishGuide->onTap([] { openCavePanel("UI_FishingGuide"); });
        btn_guideReward->onTap([] { openCavePanel("UI_FishingGuideQuestReward"); });
        // The cast looks up rod and bait with at(), so it may start only when both are there.
        btn_startFish->pressableIf([] { return chosenRod() && hasBait(); }).onTap([this] { OnClickStartFish(); });
        // Marks the bait button when a cast lacks bait and another kind in the store would help.
        partOf<Control>(btn_selectBait->object(), "mark").visibleIf([] { return !hasBait() && !cave::baitsIn(data()).empty(); });
        partOf<Control>(btn_guideReward->object(), "mark").visibleIf([] {
            return std::ranges::any_of(rowsOf(SD::fishQuestDic), [](const fishQuest* quest) { return cave::canClaim(data(), *quest); });
        });
        // No closing while a fish is hooked: that would spare the bait of one that is about to escape.
        partOf<Button>(object(), "btnClose").visibleIf([this] { return !fishPanel->hooked(); });
        fillList<Button>(*places, "UI_SelectPlaceItem", rowsOf(SD::fishPoolDic), showPlace);
    }

    void frame() override {
        // Set in each frame, since day can turn to night while the screen is open.
        object().need<Window>().title = (model().isNight() ? "黑夜 " : "白天 ") + SD::fishPoolDic.at(data().diaoyuPlaceId).name;
        btn_startFish->label = labelOfStart();
    }

    void OnClickStartFish() {
        // Hidden before the cast begins, so that place, rod and bait stay as they are until the
        // callback brings the setup back.
        setup->activate(false);
        fishPanel->WaitTimeToFish([this] { setup->activate(true); });
    }
};

const Registered<UI_SelectFishPlace> entry("UI_SelectFishPlace");

}  // namespace
