#pragma once
#include "core/widgets/ScreenKit.h"

// The list of rods or of baits, with the details of the one that is marked.
class UI_SelectRod_Bait : public Component {
public:
    using Choose = std::function<void(int id)>;

    Ref<ListView> list;
    Ref<Object> panel_detail, numbers;
    Ref<DetailHead> head;
    Ref<Text> text_desc;
    Ref<BeforeAfter> go_pull, go_durability, go_recover;
    Ref<Button> btn_select;
    FIELDS(list, panel_detail, numbers, head, text_desc, go_pull, go_durability, go_recover, btn_select)

    void ShowRod(int defaultIndex, Choose selectAc);   // the id that is marked first; the panel closes on a choice
    void ShowBait(int defaultIndex, Choose selectAc);

private:
    void offer(const char* title, const List<int>& ids, int marked, Choose selectAc);
    void UpdateRodDetailInfo(int rodsId);
    void UpdateBaitDetailInfo(int baitId);

    int currentItemId = 0;
};
