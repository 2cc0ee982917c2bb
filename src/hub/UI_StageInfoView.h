#pragma once
#include "config/Stages.h"
#include "core/pure/Goods.h"
#include "core/widgets/ItemTile.h"
#include "engine/data/FieldList.h"

// What the stage map tells about a stage.

class UI_StageRewardItem : public ItemTile {
public:
    Ref<Image> ItemIcon;
    Ref<Text> itemCount, text_chance;
    Ref<Object> getTip, changeTip;                     // taken already; the badge with the chance
    ItemInfo info;

    void init(const ItemInfo& info, int chance, bool hasGet, bool isFirst);
    FIELDS_AFTER(ItemTile, ItemIcon, itemCount, text_chance, getTip, changeTip)
    void made() override;
};

// The treasure chest on a cleared stage. A tap tells the screen: "onGetStageAward" with the cell.
class stageAwardRander : public Component {
public:
    Ref<Button> btn;
    void Init(int stageId, Object& root);
    int getStageId() const { return stageid; }
    FIELDS(btn)

private:
    int stageid = 0;
    Ref<Object> myroot;
};

class UI_StageInfoView : public Component {
public:
    Ref<Group> closeGroup;
    Ref<Image> img_stageBg;
    Ref<Text> text_stageName, text_stageNum, text_boss, text_treasure, drops;
    Ref<Object> firstRewardRoot, normalRewardRoot, monsters, boss;
    Ref<Object> tip_equip, tip_cailiao;                // no more equipment today; the bag is nearly full
    Ref<Button> btnCloseInfo;

    void ShowStageInfo(const stage& info);
    void HideStageInfo() { ChangeFade(false); }
    void ChangeFade(bool isShow);                      // ignored while one is under way
    void showMonsters();                               // and the stage's landscape, once the templates are loaded
    FIELDS(closeGroup, img_stageBg, text_stageName, text_stageNum, text_boss, text_treasure, drops, firstRewardRoot, normalRewardRoot,
           monsters, boss, tip_equip, tip_cailiao, btnCloseInfo)
    void made() override;

private:
    using Rewards = List<std::pair<ItemInfo, int>>;    // with the chance in percent
    void SetRewardInfo(int stageid, List<Ref<UI_StageRewardItem>>& itemIcons, const Rewards& items, Object& root, bool isFirstReward);
    void warnOfFullBag(const Rewards& drops);

    int stageid = 0;                                   // shown; 0 = none yet
    bool isInteracting = false;                        // fades
    List<Ref<UI_StageRewardItem>> firstIcons, normalIcons;
};
