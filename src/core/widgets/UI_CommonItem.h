#pragma once
#include "core/pure/Goods.h"
#include "core/widgets/ItemTile.h"
#include "engine/data/FieldList.h"

// A square cell for goods, fish, rods, flags and the members of a set, with marks for chosen, finished and locked.
// A tap runs the callback with the cell's id; where an Init takes none, it opens the tip of what is shown. Template: UI_CommonItem.
class UI_CommonItem : public ItemTile {
public:
    using Callback = std::function<void(int itemid)>;
    struct Fish {                                      // what the cave knows of a kind of fish
        int item = 0;
        int catches = 0;                               // how many the player has caught
        int quality = 1;                               // 1 to 3: the rarer, the fewer catches raise the proficiency
    };
    static int proficiency(int quality, int catches);  // the player's with a kind of fish, 1 to 3; the same as cave::GetFishProficiency

    Ref<Image> img_itemIcon, img_quality;              // img_quality: the frame of a proficiency
    Ref<Text> text_itemNum;
    Ref<Object> bg_select, bg_finish, bg_lock;         // the marks
    FIELDS_AFTER(ItemTile, img_itemIcon, img_quality, text_itemNum, bg_select, bg_finish, bg_lock)
    int itemid = 0;                                    // what the callback gets: an item, or a fish, rod, flag or piece of equipment
    Callback onClickItemCallback;

    // ac: the callback. isComplete: shows the mark for finished.
    void InitFish(int fishId, const Fish& fish, Callback ac);
    void InitFishProficiency(int key, const Fish& fish, int requirementNum);  // of a task, in catches; key: 220000 + fish id, its item
    void InitRod(int rodId, int item, Callback ac);
    void InitBait(int baitId, int baitNum, Callback ac);
    void InitReward(int itemid, int num, bool isComplete);
    void InitRandomCountReward(const ItemRandomCountInfo& info);
    void InitEquip(int equipId, int quality, bool isComplete, bool lit);  // lit: false darkens a piece that the hero doesn't wear
    void InitFlag(int itemId, Callback ac);
    void InitShop(int itemId, int num);
    void ItemHighlight(int itemId) { bg_select->activate(itemId == itemid); }

    static void ShowItem(int itemid);                  // opens the item's tip, with how many the player or his cave has

    void made() override;

private:
    void show(int id, std::string_view icon, int frame, std::string count, Callback ac);  // without marks; frame: its quality, 0 none
    void showItem(int id, int item, std::string count, Callback ac);
    void showProficiency(int level);
};
