#pragma once
#include "core/widgets/ScreenKit.h"

// The list of rods or of baits, with the details of the one that is marked.
class UI_SelectRod_Bait : public Component {
public:
    using Choose = std::function<void(int id)>;

    Ref<ListView> list;
    Ref<Object> panel_detail, numbers;                 // numbers: the three of a rod, below
    Ref<DetailHead> head;
    Ref<Text> text_desc;
    Ref<BeforeAfter> go_pull, go_durability, go_recover;
    Ref<Button> btn_select;
    FIELDS(list, panel_detail, numbers, head, text_desc, go_pull, go_durability, go_recover, btn_select)

    // marked: the id that is chosen at first. selectAc gets the player's choice, and the panel closes.
    void ShowRod(int marked, Choose selectAc);
    void ShowBait(int marked, Choose selectAc);

private:
    void offer(const char* title, const List<int>& ids, int marked, Choose selectAc);
    void UpdateRodDetailInfo(int rodsId);
    void UpdateBaitDetailInfo(int baitId);

    int currentItemId = 0;                             // the rod's id, or the bait's item
};
