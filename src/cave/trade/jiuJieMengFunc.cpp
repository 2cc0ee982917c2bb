/*
 * Lets one resident leave the realms for good and another take up the arts of someone who left, in
 * one panel with two tabs. A change of tab runs refresh(), which drops both choices and refills
 * both lists, so the buttons act on what was picked since then. The buttons only ask; once the
 * player confirms, the legacy functions make the change, and a success ends in another refresh.
 * The panel and the selection may change while a question is open, so the callbacks carry copies
 * of what was chosen and test their reference to the building before they use it.
 */
#include "cave/map/BuildingFunc.h"
#include "cave/map/script_npc.h"
#include "cave/screens/CavePanel.h"
#include "cave/trade/Legacies.h"
#include "config/Npc.h"
#include "engine/base/Text.h"
#include "sect/disciples/npcCtrl.h"
#include "sect/screens/DiscipleCells.h"
#include "sect/techniques/TechniqueCells.h"
#include "state/GameRuning.h"
#include "state/Player.h"

using std::to_string;

namespace {

using legacy::Arts;
constexpr int kFarewell = 31041130;                    // a dialogue

// Residents who may leave, or inherit. Who has a post must give it up first.
List<Ref<script_npc>> candidates(bool toLeave) {
    // The disciple record is tested before it is read, so a resident without one is passed over.
    // An owerBuildId below 1 means that she holds no post. The flag only picks the rule: the same
    // resident may be fit to leave and not to inherit, or the other way round.
    List<Ref<script_npc>> fit;
    for (const auto& resident : model().NpcTempList) {
        const Shared<npcInfo> npc = resident->disciple();
        if (npc && resident->npcAttribute->owerBuildId < 1 && (toLeave ? legacy::mayLeave(*npc) : legacy::mayInherit(*npc))) fit.add(resident);
    }
    return fit;
}

void showRow(Object& cell, const std::string& head, const std::string& name, const std::string& rank, const std::string& arts) {
    partOf<Image>(cell, "head").setPicture(head);
    partOf<Text>(cell, "text").set(name + " · " + rank);
    partOf<Text>(cell, "san").set(arts);
}

void showArtDetail(const npcShenTong& row, int level) {
    npcInfo bearer;                                    // values are worked out for who knows the art at that level
    bearer.dicShenTong.set(row.id, level);
    std::string words = row.desc;
    // Y takes effect 0, X effect 1 and Z effect 2, so the order of the marks in the list must
    // follow the order of the effects. F0 prints them without decimals.
    int index = 0;
    for (const char* mark : {"Y", "X", "Z"})           // they stand in the text for the art's values, in this order
        words = text::replaced(words, mark, text::format(getShenTongEffect(bearer, row.id, index++), "F0"));
    Object& panel = openCavePanel("legacyArtTips");
    panel.need<Window>().title = row.name;
    partOf<Image>(panel, "icon").setPicture(row.icon);
    partOf<Text>(panel, "words").set(words);
}

// Four slots for divine arts and six for mind arts.
void listArts(Object& group, const Arts& arts) {
    // Type 0 marks a divine art, any other type a mind art. The resize pads a short list with 0
    // and cuts a long one: three divine arts give three ids and one 0, and arts beyond the maximum
    // are not shown.
    for (const bool divine : {true, false}) {
        List<int> slots = arts.keys();
        std::erase_if(slots, [divine](int art) { return (SD::npcShenTong_Dic.at(art).type == 0) != divine; });
        slots.resize(divine ? legacy::kMostDivine : legacy::kMostMindArts);  // 0: empty
        fillList<ItemTile>(nodeBelow(group, divine ? "shentong" : "xinfa"), "legacyArt", slots, [&arts](ItemTile& tile, int art) {
            tile.quality = art ? frameOfGrade(arts.at(art)) : 0;
            tile.isArt = true;
            tile.pressable = art != 0;
            // An empty slot has no row in the table, so the tile must be done before the lookup
            // below.
            if (!art) return nodeBelow(tile.object(), "imgIcon").activate(false);
            const npcShenTong& row = SD::npcShenTong_Dic.at(art);
            // The level is copied because arts may be a temporary, as in showHero(), and is gone
            // by the time of the tap. The row stays in its table, so a reference is enough.
            tile.onTap([&row, level = arts.at(art)] { showArtDetail(row, level); });
            partOf<Image>(tile.object(), "imgIcon").setPicture(row.icon);
            partOf<Text>(tile.object(), "artName").set(row.name);
        });
    }
}

// The inheritance hall: a cultivator leaves the nine realms, and another takes up the arts that she left.
class jiuJieMengFunc : public BuildingFunc {
    // Null until a resident is tapped, and again after each refresh.
    Shared<npcInfo> curSelectDDCCNpc;                  // who leaves, or who inherits
    ddccInfo chosen;                                   // the legacy

    std::string StateInfoText() const override { return "飞离九界 大道传承"; }
    // The tab for who leaves; the other is for who inherits.
    bool leaving() const { return partOf<TabBar>(*openPanel, "tabs").chosen() == 1; }

    void FuncOpenEvent(Object& opened) override {
        partOf<TabBar>(opened, "tabs").onChosen([this](int) { refresh(); });
        partOf<Button>(opened, "btngo").onTap([this] { askToInherit(); });
        partOf<Button>(opened, "btnLeave").onTap([this] { askToLeave(); });
        refresh();
    }

    // Runs on opening, on a change of tab and after a success. The last may come when the panel
    // has been closed meanwhile, hence the first test.
    void refresh() {
        if (!openPanel) return;
        for (const char* node : {"btnLeave", "leaveNote"}) nodeBelow(*openPanel, node).activate(leaving());
        for (const char* node : {"btngo", "selectDDCC", "cc"}) nodeBelow(*openPanel, node).activate(!leaving());
        // Both choices are cleared before the lists are filled. Otherwise someone picked as heir
        // on one tab could be sent away on the other.
        showHero({}), showDDCCInfo({});
        // The list holds references, and a resident may be gone when her cell is drawn or tapped,
        // so each callback tests its reference first.
        partOf<ListView>(*openPanel, "selectNpc").fill(candidates(leaving()), [](Object& cell, const Ref<script_npc>& one) {
            if (const Shared<npcInfo> npc = one ? one->disciple() : Shared<npcInfo>{})
                showRow(cell, one->head(), npc->name, realmNameOf(*npc), "当前技能数：" + to_string(npc->dicShenTong.count()));
        }, [this](const Ref<script_npc>& one) { if (one) showHero(one->disciple()); });
        partOf<ListView>(*openPanel, "selectDDCC").fill(List<ddccInfo>(*game.NPCData.listAllDdcc), [](Object& cell, const ddccInfo& left) {
            showRow(cell, "img_npc_head_" + to_string(left.npchead), left.name, "飞升",
                    "神通数：" + to_string(getShentongCount(left.dicShenTong)) + " 心法数：" + to_string(getXinfaCount(left.dicShenTong)));
        }, [this](const ddccInfo& left) { showDDCCInfo(left); });
    }

    // Null clears the choice: the figure is hidden and the art slots are drawn empty.
    void showHero(const Shared<npcInfo>& npc) {
        curSelectDDCCNpc = npc;
        Figure& pic = partOf<Figure>(*openPanel, "pic");
        pic.object().activate(bool(npc));
        if (npc) dressAs(pic, *npc);
        listArts(nodeBelow(*openPanel, "own"), npc ? Arts(npc->dicShenTong) : Arts{});
    }

    // The legacy that would be taken up; an empty one: none is chosen.
    void showDDCCInfo(const ddccInfo& left) { chosen = left, listArts(nodeBelow(*openPanel, "cc"), left.dicShenTong); }

    void askToInherit() {
        if (!chosen.id) return showTips("暂时没有大道可以传承");
        if (!curSelectDDCCNpc) return showTips("请先选择一位修士");
        // The arts that she would have are compared with those she has now. If they are equal she
        // gains nothing, and the question warns that the legacy is spent all the same.
        const bool learns = legacy::withLegacy(*curSelectDDCCNpc, chosen) != legacy::Arts(curSelectDDCCNpc->dicShenTong);
        const std::string question = "确定让 " + curSelectDDCCNpc->name + " 承接这份大道吗？";
        // The heir and the legacy's id are fixed as the question is asked, so a later tap in the
        // lists does not change who gets what. Only the redraw needs the building. An empty
        // refusal means success.
        showConfimPanel(learns ? question : question + "\n她从中学不到新的东西，大道却会散去。", [self = Ref(this), heir = curSelectDDCCNpc, from = chosen.id] {
            const std::string refusal = legacy::inherit(*heir, from);
            showTips(refusal.empty() ? "传承成功" : refusal);
            if (self) self->refresh();
        });
    }

    void askToLeave() {
        if (!curSelectDDCCNpc) return showTips("请先选择一位修士");
        // Three steps: the question, the farewell dialogue, then the departure in the dialogue's
        // callback. The building is tested anew at each step, since time passes between them, and
        // the dialogue also needs the panel's parent. If leave() returns false, nothing is
        // redrawn.
        showConfimPanel(curSelectDDCCNpc->name + " 将永远离开九界，确定吗？", [self = Ref(this), npc = curSelectDDCCNpc] {
            if (!self || !self->openPanel) return;
            showJuQing(kFarewell, self->openPanel->parent(), [self, npc] { if (self && legacy::leave(npc)) self->refresh(); }, npc);
        });
    }
};

const Registered<jiuJieMengFunc> entry("jiuJieMengFunc");

}  // namespace
