#include "cave/fishing/FishingRules.h"
#include "cave/screens/CavePanel.h"
#include "config/Items.h"
#include "core/pure/Helper.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"

using std::to_string;

namespace {

int caught(const fishs& fish) { return cave::GetFishDataNum(model().data, fish.id); }
Colour shadeOf(const fishs& fish) { return caught(fish) > 0 ? Colour{1, 1, 1, 1} : Colour{0, 0, 0, 0.8f}; }

// The fish book: a page for each place. A fish that was never caught is a shadow.
struct UI_FishingGuide : Component {
    Ref<TabBar> tabs;
    Ref<ListView> list;
    Ref<DetailHead> head;
    Ref<Text> text_des, text_progress;
    FIELDS(tabs, list, head, text_des, text_progress)

    void made() override {
        List<std::string> names;
        for (const auto& [id, place] : SD::fishPoolDic) names.add(place.name);
        tabs->setNames(names);
        tabs->onChosen([this](int tab) { OnClickPage(tab + 1); });
        text_progress->set("已收录 " + to_string(model().data.fishGetDic.count()) + " / " + to_string(SD::fisheDic.count()));
    }
    void shown() override { tabs->choose(model().data.diaoyuPlaceId - 1); }

    void OnClickPage(int place) {
        list->rewind();
        list->fill<ItemTile>(cave::fishOf(SD::fishPoolDic.at(place)), [](ItemTile& cell, const fishs* fish) {
            cell.quality = caught(*fish) > 0 ? cave::GetFishProficiency(*fish, caught(*fish)) + 2 : 1;
            Image& icon = partOf<Image>(cell.object(), "icon");
            icon.setPicture(itemRow(fish->item).icon);
            icon.tint = shadeOf(*fish);
            partOf<Text>(cell.object(), "name").set(caught(*fish) > 0 ? fish->name : "???");
        }, [this](const fishs* fish) { UpdateFishInfo(*fish); });
    }

    void UpdateFishInfo(const fishs& fish) {
        const List<std::string> loves{"???", "素食", "肉食", "杂食", "特殊"}, timings{"全天", "白天", "夜间"}, qualities{"常见", "少见", "珍稀"};
        const auto known = [&](const std::string& words) { return caught(fish) > 0 ? words : "???"; };
        const Item& item = itemRow(fish.item);
        std::string places;
        for (const int place : Helper::getSplitArray(fish.place)) places += (places.empty() ? "" : "、") + SD::fishPoolDic.at(place).name;
        head->show(item.icon, item.colorlevel, known(fish.name), qualities[fish.quality - 1] + "　已钓得 " + to_string(caught(fish)));
        head->imgIcon->tint = shadeOf(fish);
        text_des->set(known(item.desc) + "\n\n食性：" + known(loves[fish.love]) + "\n时段：" + known(timings[fish.appearTime]) + "\n水域：" + known(places));
    }
};

// The fishing quests: those to claim first, the completed ones last.
struct UI_FishingGuideQuestReward : Component {
    Ref<ListView> list;
    FIELDS(list)

    static Claim stateOf(const fishQuest& quest) {
        return cave::HasCompleteFishQuest(model().data, quest.id) ? Claim::Claimed : cave::canClaim(model().data, quest) ? Claim::Ready : Claim::NotYet;
    }

    void shown() override { UpdateAllQuestRewardItem(); }

    void UpdateAllQuestRewardItem() {
        List<const fishQuest*> quests;
        for (const Claim state : {Claim::Ready, Claim::NotYet, Claim::Claimed})
            for (const auto& [id, quest] : SD::fishQuestDic)
                if (stateOf(quest) == state) quests.add(&quest);
        list->fill(quests, [this](Object& row, const fishQuest* quest) {
            partOf<Text>(row, "text_questName").set(quest->name + "　进度：" + to_string(cave::GetCompleteFishNumQuest(model().data, quest->id)) + "/" + to_string(quest->requirenum));
            partOf<Text>(row, "text_questDesc").set(quest->desc);
            fillList<itemRander>(nodeBelow(row, "root_QuestRequirement"), "itemRander", quest->requirement_dic.keys(), [quest](itemRander& tile, int key) {
                const fishs& fish = SD::fisheDic.at(key - cave::kFishKey);
                const int needed = quest->requirement_dic.at(key);
                tile.init(fish.item, needed);
                tile.txtNum->set(to_string(std::min(caught(fish), needed)) + "/" + to_string(needed));
            });
            Helper::showItems(quest->reward, nodeBelow(row, "root_QuestReward"));
            partOf<ClaimButton>(row, "btn_GetReward").claims([quest] { return stateOf(*quest); }, [this, quest] { OnClickGetReward(*quest); });
        });
    }

    void OnClickGetReward(const fishQuest& quest) {
        if (const std::string refusal = cave::CompleteFishGuideQuest(model().data, quest.id); !refusal.empty()) return showTips(refusal);
        for (const auto [item, count] : Helper::getMaterialDic(quest.reward)) addItem(item, count, false);
        model().SavePlayerData();
        saveData();
        showReveal({.tiles = tilesOf(quest.reward)});
        UpdateAllQuestRewardItem();
    }
};

const Registered<UI_FishingGuide> book("UI_FishingGuide");
const Registered<UI_FishingGuideQuestReward> quests("UI_FishingGuideQuestReward");

}  // namespace
