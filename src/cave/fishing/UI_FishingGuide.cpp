/*
 * Fills two screens from the fishing tables and the player's catches: a book of fish by place, and
 * a list of quests with their rewards. In the book a chosen tab fills the grid, a tapped cell
 * fills the details, and the number caught decides how much of a fish is told. In the quest screen
 * stateOf drives the order of the list, the marks on its rows and the claim button. Claiming goes
 * through claimQuest, then the data is saved and the list is built again, since the states have
 * changed.
 */
#include "cave/fishing/FishingRules.h"
#include "cave/screens/CavePanel.h"
#include "config/Items.h"
#include "core/pure/Packed.h"
#include "core/widgets/UI_CommonItem.h"
#include "engine/object/Tween.h"

using std::to_string;

namespace {

int caught(const fishs& fish) { return cave::GetFishDataNum(model().data, fish.id); }
UI_CommonItem::Fish knownOf(const fishs& fish) { return {fish.item, caught(fish), fish.quality}; }
// love is used as an index and must lie between 0 and 4; 0 reads like a fish not yet caught.
std::string GetFishLove(int love) { return List<std::string>{"???", "素食", "肉食", "杂食", "特殊"}[love]; }
// appearTime must be 0, 1 or 2: all day, by day, by night.
std::string GetTiming(int appearTime) { return List<std::string>{"全天", "白天", "夜间"}[appearTime]; }

// The fish book: a page for each place. A fish that was never caught is a shadow.
struct UI_FishingGuide : Component {
    Ref<TabBar> tabs;
    Ref<Object> fishItemRoot, placeRoot;
    Ref<Image> img_water, img_fish, img_fishQuality;
    Ref<Text> text_fishName, text_quality, text_getNum, text_des, text_love, text_timing, text_progress;
    FIELDS(tabs, fishItemRoot, placeRoot, img_water, img_fish, img_fishQuality, text_fishName, text_quality, text_getNum, text_des, text_love,
           text_timing, text_progress)

    void made() override {
        List<std::string> names;
        for (const auto& [id, place] : SD::fishPoolDic) names.add(place.name);
        tabs->setNames(names);
        tabs->onChosen([this](int tab) { OnClickPage(tab + 1); });  // the places' ids run from 1 without a gap
        text_progress->set("已收录 " + to_string(model().data.fishGetDic.count()) + " / " + to_string(SD::fisheDic.count()));
    }
    // Opens the book at the place where the player fishes: place 1 is tab 0. The page itself is
    // filled by the handler that made() has set.
    void shown() override { tabs->choose(model().data.diaoyuPlaceId - 1); }
    // Sways the picture by up to 4 degrees to each side, once in about 3 seconds.
    void frame() override { img_fish->object().setLocalAngle(4 * float(std::sin(Time::real() * 2))); }

    void OnClickPage(int mapId) {
        const List<const fishs*> all = cave::fishOf(SD::fishPoolDic.at(mapId));
        img_water->setPicture("img_ui_dongfu_diaoyu_bg_" + to_string(mapId) + "_1");
        // Grows by 0.03 s with each cell, so the cells pop up one after another: the first after
        // 0.03 s, the tenth after 0.3 s.
        float delay = 0;
        fillList<UI_CommonItem>(*fishItemRoot, "UI_CommonItem", all, [&](UI_CommonItem& cell, const fishs* fish) {
            cell.InitFish(fish->id, knownOf(*fish), [this](int fishId) { OnClickFishItem(fishId); });
            // Starts at nothing, for the tween below to grow the cell to its full size in 0.2 s.
            cell.object().setLocalScale(0);
            scaleTo(cell.object(), {1, 1}, 0.2f).delay(delay += 0.03f);
        });
        // Shows the first fish at once, so the details never belong to the page before. This needs
        // at least one fish at each place.
        OnClickFishItem(all.front()->id);
    }

    void OnClickFishItem(int fishId) {
        // Each cell gets the chosen id, not only the tapped one, so that the earlier highlight can
        // go out.
        fishItemRoot->eachChild([fishId](Object& cell) { cell.need<UI_CommonItem>().ItemHighlight(fishId); });
        UpdateFishInfo(SD::fisheDic.at(fishId));
    }

    void UpdateFishInfo(const fishs& fish) {
        const bool seen = caught(fish) > 0;
        // Hides the words about a fish until one was caught. Quality and the number caught are
        // shown either way.
        const auto known = [seen](const std::string& words) { return seen ? words : "???"; };
        img_fish->setPicture(itemRow(fish.item).icon);
        // Black as a tint leaves only the outline of the picture.
        img_fish->tint = seen ? kWhite : Colour{0, 0, 0, 1};
        img_fishQuality->setPicture("img_ui_dongfu_diaoyu_value_" + to_string(fish.quality));
        // Qualities run from 1 to 3, the list from 0.
        text_quality->set(List<std::string>{"常见", "少见", "珍稀"}[fish.quality - 1]);
        text_fishName->set(known(fish.name));
        text_des->set(known(itemRow(fish.item).desc));
        text_getNum->set("已钓得：" + to_string(caught(fish)));
        text_love->set("食性：" + known(GetFishLove(fish.love)));
        text_timing->set("时段：" + known(GetTiming(fish.appearTime)));
        // An uncaught fish gets an empty list, so that its places are not given away and none
        // remain from the fish shown before.
        fillList(*placeRoot, "UI_FishingPlaceItem", seen ? Helper::getSplitArray(fish.place) : List<int>{}, [](Object& cell, int mapId) {
            partOf<Image>(cell, "img_place").setPicture("img_ui_dongfu_diaoyu_didian_pic_" + to_string(mapId));
            partOf<Text>(cell, "text_placeName").set(SD::fishPoolDic.at(mapId).name);
        });
    }
};

// The fishing quests: those to claim first, the completed ones last.
struct UI_FishingGuideQuestReward : Component {
    Ref<ListView> list;
    Ref<Object> root_QuestRequirement, root_QuestReward;
    Ref<Text> text_questName, text_questDesc, text_questProgress;
    Ref<ClaimButton> btn_GetReward;
    FIELDS(list, root_QuestRequirement, root_QuestReward, text_questName, text_questDesc, text_questProgress, btn_GetReward)

    static Claim stateOf(const fishQuest& quest) {
        // Claimed is asked first because canClaim is false both for a claimed quest and for one
        // that is not yet fulfilled.
        return cave::HasCompleteFishQuest(model().data, quest.id) ? Claim::Claimed : cave::canClaim(model().data, quest) ? Claim::Ready : Claim::NotYet;
    }

    void shown() override { UpdateAllQuestRewardItem(); }

    void UpdateAllQuestRewardItem() {
        List<const fishQuest*> quests;
        // One pass over the table for each state puts the quests in groups and keeps the table's
        // order within a group.
        for (const Claim state : {Claim::Ready, Claim::NotYet, Claim::Claimed})
            for (const auto& [id, quest] : SD::fishQuestDic)
                if (stateOf(quest) == state) quests.add(&quest);
        list->rewind();
        list->fill(quests, [](Object& row, const fishQuest* quest) {
            partOf<Text>(row, "text_name").set(quest->name);
            nodeBelow(row, "go_canComplete").activate(stateOf(*quest) == Claim::Ready);
            nodeBelow(row, "go_hasComplete").activate(stateOf(*quest) == Claim::Claimed);
        }, [this](const fishQuest* quest) { UpdateQuestInfo(*quest); });
    }

    void UpdateQuestInfo(const fishQuest& quest) {
        text_questName->set(quest.name);
        text_questDesc->set(quest.desc);
        text_questProgress->set("进度：" + to_string(cave::GetCompleteFishNumQuest(model().data, quest.id)) + "/" + to_string(quest.requirenum));
        fillList<UI_CommonItem>(*root_QuestRequirement, "UI_CommonItem", quest.requirement_dic.keys(), [&](UI_CommonItem& cell, int key) {
            // The keys of the requirements are fish ids shifted by kFishKey, so it is taken off
            // before the lookup.
            const fishs& fish = SD::fisheDic.at(key - cave::kFishKey);
            const int needed = quest.requirement_dic.at(key);
            cell.InitFishProficiency(key, knownOf(fish), needed);
            // Fish beyond the need are not shown: 7 caught where 5 are needed reads 5/5.
            cell.text_itemNum->set(to_string(std::min(caught(fish), needed)) + "/" + to_string(needed));
        });
        SetRewardItem(quest.reward, stateOf(quest) == Claim::Claimed);
        // Both callbacks keep a reference to the quest. It is a row of the quest table, so it
        // outlives this call.
        btn_GetReward->claims([&quest] { return stateOf(quest); }, [this, &quest] { OnClickGetReward(quest); });
    }

    void SetRewardItem(const std::string& rewards, bool hasComplete) {
        const auto [pieces, items] = Helper::AnalyzeRewardToItemOrEquip(rewards);
        fillList<UI_CommonItem>(*root_QuestReward, "UI_CommonItem", pieces, [&](UI_CommonItem& cell, const getZhuangBeiInfo& piece) {
            cell.InitEquip(piece.id, piece.quality, hasComplete, true);
        });
        // Items are added behind the pieces of equipment, under the same root.
        for (const ItemInfo& item : items) addCell("UI_CommonItem", *root_QuestReward).need<UI_CommonItem>().InitReward(item.itemId, item.itemCount, hasComplete);
    }

    void OnClickGetReward(const fishQuest& quest) {
        // On a refusal nothing is saved or revealed; the player only gets the reason.
        if (const std::string refusal = cave::claimQuest(model().data, quest); !refusal.empty()) return showTips(refusal);
        model().SavePlayerData();
        Reveal reveal;
        // claimQuest returns no list of what it gave, so the reward text is parsed again, with the
        // same function, to build the tiles.
        const auto [pieces, items] = Helper::AnalyzeRewardToItemOrEquip(quest.reward);
        for (const getZhuangBeiInfo& piece : pieces) reveal.tiles.add(tileOfEquipment(piece.id, piece.quality));
        for (const ItemInfo& item : items) reveal.tiles.add(tileOfItem(item.itemId, item.itemCount));
        showReveal(std::move(reveal));
        // Moves the claimed quest to the end of the list and renews its marks.
        UpdateAllQuestRewardItem();
    }
};

const Registered<UI_FishingGuide> book("UI_FishingGuide");
const Registered<UI_FishingGuideQuestReward> quests("UI_FishingGuideQuestReward");

}  // namespace
