#pragma once
#include "config/Stages.h"
#include "core/pure/Goods.h"
#include "core/widgets/ItemTile.h"
#include "engine/data/FieldList.h"

// What the stage map tells about a stage.

// Goods of its chest, or goods that a win brings.
class UI_StageRewardItem : public ItemTile {
public:
    Ref<Image> ItemIcon;
    Ref<Text> itemCount, text_chance;
    Ref<Object> getTip, changeTip;                     // the stamp on what was taken; the badge with the chance
    ItemInfo info;

    void init(const ItemInfo& info, int chance, bool hasGet, bool isFirst);  // chance: percent; isFirst: of the chest, which shows none
    FIELDS_AFTER(ItemTile, ItemIcon, itemCount, text_chance, getTip, changeTip)
    void made() override;
};

// The treasure chest on a cleared stage. A tap tells `root`: "onGetStageAward" with the cell.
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

// The card of one stage.
class UI_StageInfoView : public Component {
public:
    Ref<Group> closeGroup;                             // the whole card: takes touches only while it is shown
    Ref<Image> img_stageBg;
    Ref<Text> text_stageName, text_stageNum, text_boss;
    Ref<Text> text_treasure, drops;                    // the treasure that clearing it opens; the title over what a win brings
    Ref<Object> firstRewardRoot, normalRewardRoot;     // tiles of the chest, and of what a win brings
    Ref<Object> monsters, boss;                        // where they are shown
    Ref<Text> tip_equip, tip_cailiao;                  // no more equipment today; the bag is nearly full
    Ref<Button> btnCloseInfo;

    void ShowStageInfo(const stage& info);
    void HideStageInfo() { ChangeFade(false); }
    void ChangeFade(bool isShow);                      // fades the card in or out; ignored while it fades
    void showMonsters();                               // and boss and landscape of the stage, once their templates are loaded
    FIELDS(closeGroup, img_stageBg, text_stageName, text_stageNum, text_boss, text_treasure, drops, firstRewardRoot, normalRewardRoot,
           monsters, boss, tip_equip, tip_cailiao, btnCloseInfo)
    void made() override;

private:
    using Rewards = List<std::pair<ItemInfo, int>>;    // with the chance in percent
    void SetRewardInfo(int stageid, List<Ref<UI_StageRewardItem>>& itemIcons, const Rewards& items, Object& root, bool isFirstReward);
    std::string wordsOfFullBag() const;                // when there is little room for one of `brings`

    int stageid = 0;                                   // shown; 0 = none yet
    Rewards brings;                                    // what a win there brings
    bool isInteracting = false;                        // the card fades
    List<Ref<UI_StageRewardItem>> firstIcons, normalIcons;
};
