/*
 * Fills the panels that open over the world map and passes the player's choices on to the rules of
 * the story. Each panel reads the saved state when it is filled and fills itself again after a
 * change, so what it shows is a snapshot until then. Talks and moves of the hero go through the
 * storyMoveCtrl above the panel in the object tree, found by mapOf. The tree's panel changes the
 * saved story first and then has the map place the hero from it.
 */
#include "core/widgets/ScreenKit.h"
#include "engine/base/Text.h"
#include "state/GameRuning.h"
#include "story/world/storyMoveCtrl.h"

// What opens over the world map: a sub-map, the presents, and the way back in the story.

namespace {

// Works for objects below the map alone, which is where openPanel hangs its panels.
storyMoveCtrl& mapOf(const Component& panel) { return panel.object().needAbove<storyMoveCtrl>(); }

struct storySonMapPanel : Component {
    Ref<Object> listContent;
    Ref<Image> imgSonMapBk;
    Ref<Text> txtDesc;
    FIELDS(listContent, imgSonMapBk, txtDesc)
    static void messages(auto&& message) { message("Init", &storySonMapPanel::Init); }

    // Runs when the panel opens and again after a talk told from it, because that talk may change
    // the picture and what the signposts have to tell.
    void Init(int resourceId) {
        const storyResource& place = SD::storyResource_Dic.at(resourceId);
        object().need<Window>().title = place.name;
        imgSonMapBk->setPicture(getPaiZiResourcePng(place));
        txtDesc->set(place.desc);
        fillList<pointRander>(*listContent, "storyPaiRander", signpostsOf(resourceId), [&](pointRander& sign, int id) {
            const PendingStory pending = pendingAt(id);
            sign.show(id);
            sign.showGanTanHao(pending.level);
            // The story is copied as the list is filled. A finished talk calls Init again, which
            // gives the buttons their new stories.
            sign.object().need<Button>().onTap([this, resourceId, story = pending.story] {
                if (story < 1) return showTips("此处眼下无事");
                mapOf(*this).tell(story, [this, resourceId] { Init(resourceId); });
            });
        });
    }
};

struct storyRewardUI : Component {
    Ref<Object> listContent;
    FIELDS(listContent)

    void started() override { fresh(); }
    void fresh() {
        fillList(*listContent, "storyRewardRander", rowsOf(SD::juqingreward_Dic), [this](Object& cell, const juqingreward* row) {
            const bool got = game.danyaoSys.juqingRewardGotDic.has(row->id);
            partOf<Text>(cell, "txtDesc").set(row->desc);
            // The count stops at the goal: with 7 nodes lit and 5 wanted it shows 5/5.
            partOf<Text>(cell, "txtCount").set("（" + std::to_string(std::min(litPoints(), row->value)) + "/" + std::to_string(row->value) + "）");
            Helper::showItems(row->reward, nodeBelow(cell, "goods"));
            nodeBelow(cell, "got").activate(got);
            Button& btnGet = partOf<Button>(cell, "btnGet").onTap([this, row] { claim(*row); });
            btnGet.object().activate(!got);
            // The colour is a hint and doesn't lock the button. A tap on a grey one still reaches
            // claim, which answers with the TooEarly tip.
            btnGet.surface = litPoints() >= row->value ? "gold" : "grey";
        });
    }
    // TooEarly returns at once, as nothing has changed. The other results go on to fresh, so the
    // row shows as taken.
    void claim(const juqingreward& row) {
        std::string came;
        switch (claimStoryReward(row.id, came)) {
            case StoryClaim::TooEarly: return showTips("完成剧情数量不足");
            case StoryClaim::Taken: break;
            case StoryClaim::Goods: showGetItem(came), showTips("奖励领取成功"); break;
            case StoryClaim::Hero:                     // shown is not his letter, but the charm that he brings
                showReveal({.title = "新的同行者", .quality = 5, .picture = "img_hero_big_8", .caption = "白砚秋",
                            .tiles = tilesOf(text::replaced(came, kPainterLetter, "8889082"))});
                break;
            case StoryClaim::TilesForHero:             // item 6, and how many: as claimStoryReward gives them
                // The letter is replaced together with its count, so "8889081:1" becomes "6:40".
                // The text is copied into the callback, because `came` is gone by the time the
                // message is answered.
                showMessage("白砚秋早已与你同行，改赠无尽瓦片40片", [goods = text::replaced(came, kPainterLetter + ":1", "6:40")] { showGetItem(goods); });
                break;
        }
        fresh();
    }
};

struct huisuNode : Component {         // a node of the story's tree
    int id = 0;
    List<Ref<Object>> lines;
    // Runs parallel to `lines`: fresh reads NextNode[i] for every line i, so it needs at least as
    // many entries.
    List<int> NextNode;                // where each line leads
    FIELDS(id, lines, NextNode)
};

struct UI_huisu : Component {          // the story's tree, and the way back to one of its nodes
    Ref<Object> tree, huiSuPanel, bk1, bk2;            // huiSuPanel tells of the chosen node; bk1: one may go back to it, bk2: one may not
    Ref<Text> txtHuiSuDesc, txtNodeName;
    Ref<Button> btnClear, btnHuiSu;
    FIELDS(tree, huiSuPanel, bk1, bk2, txtHuiSuDesc, txtNodeName, btnClear, btnHuiSu)
    const StoryPoint* curNodeCfg = nullptr;            // the chosen node

    void started() override {
        btnClear->onTap([this] { showConfimPanel("所有故事从头读起，点亮的回忆也随之熄灭，\n游记里还没领取的奖励须重新读到。\n确定要清除全部剧情进度吗？", [this] { clear(); }); });
        // Both callbacks read curNodeCfg, which is null until select has run, so a node must have
        // been chosen before this button can be tapped.
        btnHuiSu->onTap([this] {
            huiSuPanel->activate(false);               // the question takes its place
            showConfimPanel("确定要回溯剧情到当前节点吗？\n— " + curNodeCfg->storyPoint + " —", [this] { rewind(); });
        });
        fresh();
    }
    void fresh() {
        tree->eachBelow<huisuNode>([this](huisuNode& node) {
            const StoryPoint& row = SD::storyPoint_Dic.at(node.id);
            node.object().activate(hasFinsh(node.id));
            // A line needs both of its ends lit, else it would lead to a node that is hidden.
            for (int i = 0; i < node.lines.count(); ++i) node.lines[i]->activate(hasFinsh(node.id) && hasFinsh(node.NextNode[i]));
            partOf<Text>(node.object(), "txtName").set(row.storyPoint);
            partOf<Image>(node.object(), "picture").setPicture(SD::storyResource_Dic.at(row.gotoresource).png);
            partOf<Button>(node.object(), "btn").onTap([this, &row] { select(row); });
        });
    }
    // Keeps a pointer into the config table, not a copy, so the row has to outlive the panel.
    void select(const StoryPoint& row) {
        curNodeCfg = &row;
        huiSuPanel->activate(true);
        txtNodeName->set(row.storyPoint);
        txtHuiSuDesc->set(row.des);
        bk1->activate(row.canGoBack == 1);
        bk2->activate(row.canGoBack == 0);
    }
    void clear() {
        clearStories();
        changed("清理成功");
    }
    // rewindTo must come first: it saves the hero's new cell, and changed then has the map read
    // that cell.
    void rewind() {
        rewindTo(*curNodeCfg);
        changed("回溯成功");
        object().need<Window>().close();               // the hero stands elsewhere now, and the player wants to see where
    }
    // The tree is drawn anew because clear puts out all nodes but the first.
    void changed(const std::string& tip) {
        mapOf(*this).setPlayerPostion();
        showTips(tip);
        huiSuPanel->activate(false);
        fresh();
    }
};

const Registered<storySonMapPanel> sonMapEntry("storySonMapPanel");
const Registered<storyRewardUI> rewardEntry("storyRewardUI");
const Registered<huisuNode> nodeEntry("huisuNode");
const Registered<UI_huisu> rewindEntry("UI_huisu");

}  // namespace
