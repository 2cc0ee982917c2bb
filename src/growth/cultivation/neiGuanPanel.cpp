/*
 * Draws the inner view's screen: the branches of nodes on a body, the progress towards the next
 * level, the choice of a new node, and the dialogs that take nodes back. The components keep no
 * copy of the progress but read it through innerView() when they draw. The rules that change it
 * answer with a text, which is empty when they have done their work and otherwise goes to the
 * player as a tip. After a change neiGuanPanel::refresh() picks the panel to show and fills it.
 * Parts lower in the tree reach the screen by messages sent upwards.
 */
#include "config/Amounts.h"
#include "config/Heroes.h"
#include "config/Items.h"
#include "config/Skills.h"
#include "core/AudioManager.h"
#include "core/pure/Texts.h"
#include "core/widgets/Remedies.h"
#include "core/widgets/ScreenKit.h"
#include "engine/base/Text.h"
#include "engine/object/Tween.h"
#include "growth/cultivation/InnerView.h"
#include "state/service/Wallet.h"

using std::to_string;

namespace {

constexpr int kMilestone = 5;                          // every fifth node is a big one

// Every number but 1 and 3 falls through to the last name, so branch 2 needs no test of its own.
std::string branchName(int type) { return type == 1 ? "性脉" : type == 3 ? "命脉" : "道脉"; }
std::string nodePicture(int type) { return "place_inner_node_" + to_string(type); }

// "灭伤害" in an attribute's name is shown as "攻击力". No name in the game's own table holds it.
std::string asAttack(std::string words) { return text::replaced(std::move(words), "灭伤害", "攻击力"); }

// The replacement runs over the finished line, so the row in the table keeps its own wording.
std::string showNodeText(const nodeAttr& node) {
    const shenbing_type& row = SD::shenbing_type_dic.at(node.attrId);
    return asAttack(row.name + "    " + row.jiajian + Helper::figure(shownAmount(row.id, node.num)) + row.danwei);
}

// One branch, drawn on the body. A tap on a milestone sends "showBigNode" upwards, with the branch times 1000 plus the node's
// place from 1: its row in SD::bigNode_Dic.
struct neiGuanRander : Component {
    int curType = 0;                                   // the branch
    List<Vec2> sockets;                                // where its nodes are
    // Both must hold their values before made() runs, because the cells are built there from them.
    FIELDS(curType, sockets)
    List<Ref<Object>> listPoints;                      // the lights of the nodes

    void made() override {
        // Nodes are numbered from 1 in the order of the sockets, as listPoints grows by one in
        // each round. With kMilestone at 5, nodes 5, 10 and 15 get the milestone cell and those
        // between them the plain one.
        for (const Vec2 socket : sockets) {
            const int count = listPoints.count() + 1;
            Object& point = addCell(count % kMilestone ? "neiGuanPoint" : "neiGuanMilestone", object());
            point.rename("point" + to_string(count));
            point.setLocalPosition(socket);
            partOf<Image>(point, "light").setPicture(nodePicture(curType));
            // The list holds the light and not the whole point, so switching a node off in light()
            // leaves its socket, and a milestone's button, in place.
            listPoints.add(&nodeBelow(point, "light"));
            // Only a cell that carries a Button can be tapped. Node 15 of branch 2 sends 2 * 1000
            // + 15 = 2015; the receiver splits it again with / and %, which works as long as a
            // branch has fewer than 1000 nodes.
            if (Button* milestone = point.get<Button>()) milestone->onTap([this, count] { object().sendUp("showBigNode", curType * 1000 + count); });
        }
    }

    // Lights these nodes, from 1, and no others.
    void light(int first, int last) {
        // A range from 1 to 0 matches nothing, so a branch without nodes goes dark. light(0, 0)
        // does the same, since no node has the number 0.
        for (int count = 1; count <= listPoints.count(); ++count) listPoints[count - 1]->activate(count >= first && count <= last);
    }
    void showLight() { light(1, getNodeCountByType(innerView(), curType)); }
    // Each branch in the dialog is given the same id. For 2015 the one with curType 2 lights node
    // 15 alone, and the others go dark.
    void justShowBigNode(int nodeId) { nodeId / 1000 == curType ? light(nodeId % 1000, nodeId % 1000) : light(0, 0); }
};

// ---- Taking nodes back

struct ResetPart : Component {
    // Asks first. What it did, the inner view hears as "OnChangeData".
    void reset(Reset way, int type = 0) {
        const bool back = way == Reset::LastNode;
        // The player answers later, and by then this dialog may be gone, so the function holds a
        // Ref and tests it before use.
        showConfimPanel(back ? "您即将进行归真回退操作，你确认需要回退吗？" : "您即将进行归真重置操作，你确认需要重置吗？", [self = Ref<ResetPart>(this), way, type, back] {
            if (!self) return;
            // A refusal leaves the dialog open for another try. Only success closes it and tells
            // the screen to draw itself again.
            if (const std::string refusal = resetInnerView(way, type); !refusal.empty()) return showTips(refusal);
            showTips(back ? "回退成功" : "重置成功");
            self->object().activate(false);
            self->object().sendUp("OnChangeData");
        });
    }
};

// Asks which branch to reset, or to take the last node from.
struct UI_NeiguanResetSelect : ResetPart {
    List<Ref<Object>> randers;                         // one for each branch
    FIELDS(randers)

    void Init(Reset way) {
        object().activate(true);
        // Types count from 1 and the list from 0, so `randers` must follow the order of the types.
        // The name, the count and the button come from `type`, but the lights come from the
        // curType of the neiGuanRander in the cell; the two have to agree.
        for (int type = 1; type <= kBranches; ++type) {
            Object& cell = *randers[type - 1];
            cell.getBelow<neiGuanRander>()->showLight();
            partOf<Text>(cell, "txtName").set(branchName(type) + "  " + to_string(getNodeCountByType(innerView(), type)) + "/" + to_string(kBranchNodes));
            // The handler and the label both depend on `way`, so they are set at each opening and
            // not once in made().
            partOf<Button>(cell, "btn_operation").onTap([this, way, type] { reset(way, type); }).label = way == Reset::Branch ? "重置" : "回退";
        }
    }
};

// Asks which way to take nodes back. Each uses up an item of its own, whose id the `Reset` is.
struct UI_NeiguanResetPanel : ResetPart {
    Ref<Object> randers;
    // `select` is not in this list: neiGuanPanel::made() fills it, and use() must not run before
    // that.
    FIELDS(randers)
    Ref<UI_NeiguanResetSelect> select;

    void shown() override {
        fillList(*randers, "UI_NeiguanResetRander", List<Reset>{Reset::All, Reset::Branch, Reset::LastNode}, [this](Object& cell, Reset way) {
            const Item& item = itemRow(int(way));
            partOf<itemRander>(cell, "tile").init(item.id, narrow<int>(Wallet::owned(item.id)));
            partOf<Text>(cell, "txtName").set(item.name);
            partOf<Text>(cell, "txtDesc").set(item.desc);
            partOf<Button>(cell, "btn_reset").onTap([this, way] { use(way); });
        });
    }

    void use(Reset way) {
        // Only a check: nothing is taken here. resetInnerView() decides for itself after the
        // player has confirmed, and reset() shows its refusal.
        if (Wallet::owned(int(way)) < 1) return lacks(int(way)), showTips("材料不足");
        // Resetting everything needs no branch, so the question comes at once and `type` stays 0.
        // The other two ways close this dialog and go on in the selection, which calls its own
        // reset() with a type.
        if (way == Reset::All) return reset(way);
        object().activate(false);
        select->Init(way);
    }
};

// ---- The inner view's screen

struct neiGuanPanel : Component {
    Ref<Object> panel_Start, panel_tree, panel_select, panel_bigNode, panel_allAttr, imgHelper, tools;
    List<Ref<neiGuanRander>> lstNeiGuanRander;
    Ref<Object> branches, choices;
    Ref<Text> txtLevel, txtCurJinDu, txtExp, txtRate, bigNodeAdd;
    Ref<Slider> sliderExp;
    Ref<Button> btncloseStart, btnTuPo, btnAllAttr, btnhelp, btn_reset;
    Ref<CostButton> btnAddSpeed;
    Ref<ListView> listContent;
    Ref<UI_NeiguanResetPanel> resetPanel;
    Ref<UI_NeiguanResetSelect> resetSelect;
    FIELDS(panel_Start, panel_tree, panel_select, panel_bigNode, panel_allAttr, imgHelper, tools, lstNeiGuanRander, branches, choices, txtLevel,
           txtCurJinDu, txtExp, txtRate, bigNodeAdd, sliderExp, btncloseStart, btnTuPo, btnAllAttr, btnhelp, btn_reset, btnAddSpeed, listContent,
           resetPanel, resetSelect)
    static void messages(auto&& on) {
        on("showBigNode", &neiGuanPanel::showBigNode);
        on("OnChangeData", &neiGuanPanel::refresh);
    }

    // The start is tested first, so hasNextLevel() is asked only about a view that has begun.
    static bool isGrowing() { return isInnerViewStarted() && hasNextLevel(innerView()); }
    // A choice is open while listTempNode holds candidates. Until it is settled, the buttons for
    // the next level and for speeding up stay hidden.
    static bool isChoosing() { return isGrowing() && !isMax(innerView()) && !innerView().listTempNode.empty(); }

    void made() override {
        resetPanel->select = resetSelect;
        btncloseStart->visibleIf([] { return !isInnerViewStarted(); }).onTap([this] { startInnerView(), refresh(); });
        btnTuPo->visibleIf([] { return isGrowing() && !isChoosing() && progressOf(innerView()) >= 100; }).onTap([this] { refreshOrTell(raiseInnerView()); });
        btnAddSpeed->costs([] { return Cost(Currency::EndlessTiles, speedUpPrice()); }).onTap([this] { askSpeedUp(); });
        // The counterpart of btnTuPo: at 99 this button may show, at 100 only the other one can,
        // so the two exclude each other.
        btnAddSpeed->visibleIf([] { return isGrowing() && !isChoosing() && progressOf(innerView()) < 100 && canSpeedUp(); });
        btnAllAttr->onTap([this] { showAllAttr(); });
        btnhelp->onTap([this] { imgHelper->activate(true); });
        // An open choice has to be settled first, so the reset dialog stays shut until then.
        btn_reset->onTap([this] { isChoosing() ? showTips("请先选择一项属性") : resetPanel->object().activate(true); });
    }

    void shown() override { refresh(); }

    void refreshOrTell(const std::string& refusal) { refusal.empty() ? refresh() : showTips(refusal); }

    void refresh() {
        // `choosing` is taken once and used to the end, so the panel that is opened and the one
        // that is filled are the same.
        const bool started = isInnerViewStarted(), choosing = isChoosing();
        panel_Start->activate(!started);
        panel_tree->activate(started && !choosing);
        panel_select->activate(choosing);
        tools->activate(started);
        // All that follows reads innerView(), which has nothing to show before the start.
        if (!started) return;
        if (hasNextLevel(innerView())) CalExp(innerView());  // what the time since has brought
        for (const Ref<neiGuanRander>& branch : lstNeiGuanRander) branch->showLight();
        // Comes after CalExp(), or the slider and the numbers would lag behind by the time that it
        // has just added.
        showProgress(innerView());
        if (choosing) showCanSelect(innerView());
    }

    void showProgress(const neiGuanData& view) {
        txtLevel->set("归真 " + to_string(getLevel(view)) + " 重");
        txtCurJinDu->set(to_string(progressOf(view)));
        // Turns percent into a share, 45 into 0.45. The cast comes before the division, so that a
        // whole number isn't cut down to 0.
        sliderExp->set(float(progressOf(view)) / 100);
        // The cost is asked for only while there is a next level.
        txtExp->set(hasNextLevel(view) ? to_string(toLong(view.exp)) + "/" + to_string(nextLevelCost(view)) : "已经满级");
        txtRate->set("每小时 +" + to_string(toLong(getSpeedoneHour(view))));
        fillList(*branches, "neiGuanBranchLine", List<int>{1, 2, 3}, [&](Object& line, int type) {
            partOf<Image>(line, "imgType").setPicture(nodePicture(type));
            partOf<Text>(line, "txtName").set(branchName(type));
            partOf<Text>(line, "txtCount").set(to_string(getNodeCountByType(view, type)) + "/" + to_string(kBranchNodes));
            partOf<Text>(line, "txtSpeed").set("x " + Helper::figure(branchFactor(view, type)));
        });
    }

    void showCanSelect(const neiGuanData& view) {
        // Slots 0 to 5 are read from listTempNode, so whatever fills that list must put six nodes
        // in.
        fillList<Button>(*choices, "neiGuanChoice", List<int>{0, 1, 2, 3, 4, 5}, [&](Button& choice, int slot) {
            const int type = branchOfChoice(slot);
            partOf<Image>(choice.object(), "imgType").setPicture(nodePicture(type));
            partOf<Text>(choice.object(), "txtName").set(branchName(type));
            partOf<Text>(choice.object(), "txt").set(showNodeText(view.listTempNode[slot]));
            // A full branch can take no more nodes, so its choices are hidden. The other choices
            // keep their slot numbers, which chooseNode() needs.
            choice.onTap([this, slot] { choose(slot); }).object().activate(getNodeCountByType(view, type) < kBranchNodes);
        });
    }

    void choose(int slot) {
        if (const std::string refusal = chooseNode(slot); !refusal.empty()) return showTips(refusal);
        // Drawing comes first: the new node's light is off until showLight() has run, and the
        // animation below would not be seen.
        refresh();
        const int type = branchOfChoice(slot);
        // The new node is the last one lit in its branch, so the count after the choice gives its
        // place: with 7 nodes now, it is index 6. The branch follows from the slot alone, so it
        // doesn't matter what became of the candidates.
        Object& lit = *lstNeiGuanRander[type - 1]->listPoints[getNodeCountByType(innerView(), type) - 1];
        lit.setLocalScale(5);
        scaleTo(lit, {1, 1}, 0.6f);
        AudioManager::PlayUISound("heroUpagrad");
    }

    void askSpeedUp() {
        // The rule that does the work also words the refusal, so the reasons aren't repeated here.
        // This counts on speedUpInnerView() refusing wherever one of these two tests fails; if it
        // grew more lenient, it would act without the question below.
        if (!canSpeedUp() || !Wallet::canPay({Currency::EndlessTiles, speedUpPrice()})) return showTips(speedUpInnerView());  // its refusal
        showConfimPanel("确定花费" + to_string(speedUpPrice()) + "瓦片，提升12小时归真经验吗？", [self = Ref<neiGuanPanel>(this)] {
            // Time has passed since the question, so the rule decides anew, and a refusal is shown
            // instead of a change.
            if (self) self->refreshOrTell(speedUpInnerView());
        });
    }

    void showBigNode(int nodeId) {
        panel_bigNode->activate(true);
        // The title needs the two halves of the id, while bigNode_Dic takes it whole.
        panel_bigNode->need<Window>().title = branchName(nodeId / 1000) + " 第" + to_string(nodeId % 1000) + "窍";
        panel_bigNode->eachBelow<neiGuanRander>([nodeId](neiGuanRander& branch) { branch.justShowBigNode(nodeId); });
        bigNodeAdd->set("修炼速度倍率 x" + text::plain(SD::bigNode_Dic.at(nodeId).num));
    }

    void showAllAttr() {
        List<std::string> lines;
        for (const auto& [attribute, sum] : getAllAttr(innerView())) {
            const shenbing_type& row = SD::shenbing_type_dic.at(attribute);
            // One line for each attribute with its sum. The plus is written here, whereas
            // showNodeText() takes jiajian from the row.
            lines.add(asAttack(row.name + "  +" + Helper::figure(shownAmount(attribute, sum)) + row.danwei));
        }
        panel_allAttr->activate(true);
        listContent->fill(lines, [](Object& cell, const std::string& line) { partOf<Text>(cell, "txt").set(line); });
    }
};

// These objects do their work while they are built, when the program starts; nothing else refers
// to them.
const Registered<neiGuanRander> branchEntry("neiGuanRander");
const Registered<UI_NeiguanResetSelect> selectEntry("UI_NeiguanResetSelect");
const Registered<UI_NeiguanResetPanel> resetEntry("UI_NeiguanResetPanel");
const Registered<neiGuanPanel> entry("neiGuanPanel");

}  // namespace
