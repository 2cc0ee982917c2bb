#include "cave/map/BuildingFunc.h"
#include "cave/map/script_npc.h"
#include "cave/screens/CavePanel.h"
#include "config/Npc.h"
#include "core/pure/Global.h"
#include "engine/base/Text.h"
#include "growth/techniques/TechniqueCells.h"
#include "sect/disciples/npcCtrl.h"
#include "sect/screens/DiscipleCells.h"
#include "state/GameRuning.h"
#include "state/Player.h"
#include "state/Saves.h"

using std::to_string;

namespace {

constexpr int kLevelToLeave = 70, kLeavesEarlier = 184, kFarewell = 31041130, kMostDivine = 4, kMostMindArts = 6;
using Arts = Dict<int, int>;                           // levels by art

List<Ref<script_npc>> candidates(bool toLeave) {
    List<Ref<script_npc>> fit;
    for (const auto& resident : model().NpcTempList) {
        const Shared<npcInfo> npc = resident->disciple();
        if (!npc || resident->npcAttribute->owerBuildId >= 1 || isMortal(*npc) || npc->specType != 0 || npc->isInspectCard) continue;
        const int own = GetNpcAttrValue(*npc, kLeavesEarlier);
        if (!toLeave || npc->lv >= (own > 0 ? own : kLevelToLeave)) fit.add(resident);
    }
    return fit;
}

// Innate arts are seldom kept; each later one that is lost makes the next likelier.
Arts artsLeftBy(const npcInfo& npc) {
    Arts kept;
    int place = 0, threshold = 60;
    for (const auto [art, level] : npc.dicShenTong) {
        const bool innate = ++place <= npc.createLV;
        const bool stays = Global::RDInt2(0, 100, (innate ? 10 : 11) * place) <= (innate ? 1 : threshold);
        if (stays) kept.set(art, level);
        threshold = innate ? 1 : stays ? 60 : threshold + 20;
    }
    return kept;
}

void leave(const Shared<npcInfo>& npc) {
    if (!game.NPCData.listNpcDongFu.remove(npc)) return;
    game.NPCData.listAllDdcc.add(ddccInfo{npc->id, npc->name, npc->npchead, npc->npcpic, artsLeftBy(*npc)});
    saveNpcData(true);
    model().moveOut(npc->id);
}

// What to tell the player.
std::string inherit(npcInfo& heir, int leaver) {
    auto& legacies = game.NPCData.listAllDdcc;
    const auto legacy = std::ranges::find(legacies, leaver, &ddccInfo::id);
    if (legacy == legacies.end()) return "暂时没有大道可以传承";
    Arts merged = heir.dicShenTong;
    for (const auto [art, level] : legacy->dicShenTong) merged.set(art, std::max(level, merged.get(art, 0)));
    if (getShentongCount(merged) > kMostDivine) return "传承后神通数超过4，无法传承";
    if (getXinfaCount(merged) > kMostMindArts) return "传承后心法数超出6，无法传承";
    heir.dicShenTong = merged;
    legacies.removeAt(int(legacy - legacies.begin()));
    saveNpcData(true);
    return "传承成功";
}

void showArts(Object& cell, const std::string& name, const std::string& rank, const std::string& head, const Arts& arts) {
    partOf<Image>(cell, "head").setPicture(head);
    partOf<Text>(cell, "text").set(name + " · " + rank);
    partOf<Text>(cell, "san").set("神通数：" + to_string(getShentongCount(arts)) + " 心法数：" + to_string(getXinfaCount(arts)));
}

void showArtDetail(const npcShenTong& row, int level) {
    npcInfo bearer;
    bearer.dicShenTong.set(row.id, level);
    std::string words = row.desc;
    int index = 0;
    for (const char* mark : {"Y", "X", "Z"}) words = text::replaced(words, mark, text::format(getShenTongEffect(bearer, row.id, index++), "F0"));
    Object& panel = openCavePanel("legacyArtTips");
    panel.need<Window>().title = row.name;
    partOf<Image>(panel, "icon").setPicture(row.icon);
    partOf<Text>(panel, "words").set(words);
}

void listArts(Object& parent, const Arts& arts) {
    fillList<ItemTile>(parent, "legacyArt", arts.keys(), [&arts](ItemTile& tile, int art) {
        const npcShenTong& row = SD::npcShenTong_Dic.at(art);
        const int level = arts.get(art, 1);
        tile.quality = frameOfGrade(level);
        tile.onTap([&row, level] { showArtDetail(row, level); });
        partOf<Image>(tile.object(), "imgIcon").setPicture(row.icon);
        partOf<Text>(tile.object(), "artName").set(row.name);
    });
}

// The inheritance hall: a cultivator leaves the nine realms, and another takes up the arts that she left.
class jiuJieMengFunc : public BuildingFunc {
    Shared<npcInfo> chosen;
    int legacy = 0;                                    // id of the one who left it

    std::string StateInfoText() const override { return "飞离九界 大道传承"; }
    bool leaving() const { return partOf<TabBar>(*openPanel, "tabs").chosen() == 1; }

    void FuncOpenEvent(Object& opened) override {
        partOf<TabBar>(opened, "tabs").onChosen([this](int) { refresh(); });
        partOf<Button>(opened, "btngo").onTap([this] { askToInherit(); });
        partOf<Button>(opened, "btnLeave").onTap([this] { askToLeave(); });
        refresh();
    }

    void refresh() {
        if (!openPanel) return;
        chosen = {}, legacy = 0;
        for (const char* node : {"btnLeave", "leaveNote"}) nodeBelow(*openPanel, node).activate(leaving());
        for (const char* node : {"btngo", "selectDDCC", "cc"}) nodeBelow(*openPanel, node).activate(!leaving());
        for (const char* node : {"own", "cc"}) listArts(nodeBelow(*openPanel, node), {});
        partOf<ListView>(*openPanel, "selectNpc").fill(candidates(leaving()), [](Object& cell, const Ref<script_npc>& npc) {
            if (npc) showArts(cell, npc->disciple()->name, realmNameOf(*npc->disciple()), npc->head(), npc->disciple()->dicShenTong);
        }, [this](const Ref<script_npc>& npc) {
            if (npc) chosen = npc->disciple(), listArts(nodeBelow(*openPanel, "own"), chosen->dicShenTong);
        });
        if (leaving()) return;
        partOf<ListView>(*openPanel, "selectDDCC").fill(List<ddccInfo>(*game.NPCData.listAllDdcc), [](Object& cell, const ddccInfo& left) {
            showArts(cell, left.name, "飞升", "img_dongfu_emoji_juling", left.dicShenTong);
        }, [this](const ddccInfo& left) { legacy = left.id, listArts(nodeBelow(*openPanel, "cc"), left.dicShenTong); });
    }

    void askToInherit() {
        if (!legacy) return showTips("暂时没有大道可以传承");
        if (!chosen) return showTips("请先选择一位修士");
        showConfimPanel("确定让 " + chosen->name + " 承接这份大道吗？", [self = Ref(this), heir = chosen, leaver = legacy] {
            if (self) showTips(inherit(*heir, leaver)), self->refresh();
        });
    }

    void askToLeave() {
        if (!chosen) return showTips("请先选择一位修士");
        showConfimPanel(chosen->name + " 将永远离开九界，确定吗？", [self = Ref(this), npc = chosen] {
            if (self && self->openPanel) showJuQing(kFarewell, self->openPanel->parent(), [self, npc] { if (self) leave(npc), self->refresh(); }, npc);
        });
    }
};

const Registered<jiuJieMengFunc> entry("jiuJieMengFunc");

}  // namespace
