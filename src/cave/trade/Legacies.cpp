#include "cave/trade/Legacies.h"
#include "core/pure/Global.h"
#include "sect/disciples/RunningCave.h"
#include "sect/disciples/npcCtrl.h"
#include "state/GameRuning.h"
#include "state/Player.h"
#include "state/Saves.h"

namespace legacy {

// Innate arts, which come first, are seldom kept, and neither is the one after them; each later one that is lost makes the next
// likelier. Draws (0 to 99) hang on the account and the art's place alone, so loading an older save changes nothing.
static Arts artsLeftBy(const npcInfo& npc) {
    Arts kept;
    int place = 0, chance = 60;                        // from 1; the highest draw that keeps the next art, if it isn't innate
    for (const auto [art, level] : npc.dicShenTong) {
        const bool innate = ++place <= npc.createLV;
        const int seed = (innate ? 10 : 11) * place;
        const bool stays = Global::RDInt2(0, 100, seed) <= (innate ? 1 : chance);
        if (stays) kept.set(art, level);
        chance = innate ? 1 : stays ? 60 : chance + 20;
    }
    return kept;
}

bool mayInherit(const npcInfo& npc) { return !isMortal(npc) && npc.specType == 0 && !npc.isInspectCard; }

bool mayLeave(const npcInfo& npc) {
    constexpr int kLevelToLeave = 70, kOwnLevelToLeave = 184;  // the second is an attribute; 0: she has none of her own
    const int own = GetNpcAttrValue(npc, kOwnLevelToLeave);
    return mayInherit(npc) && npc.lv >= (own > 0 ? own : kLevelToLeave);
}

bool leave(const Shared<npcInfo>& npc) {
    if (!mayLeave(*npc) || !game.NPCData.listNpcDongFu.remove(npc)) return false;
    game.NPCData.listAllDdcc.add(ddccInfo{npc->id, npc->name, npc->npchead, npc->npcpic, artsLeftBy(*npc)});
    saveNpcData(true);
    if (RunningCave::open) RunningCave::open->moveOut(npc->id);
    return true;
}

Arts withLegacy(const npcInfo& heir, const ddccInfo& left) {
    Arts merged = heir.dicShenTong;
    for (const auto [art, level] : left.dicShenTong) merged.set(art, std::max(level, merged.get(art, 0)));
    return merged;
}

std::string inherit(npcInfo& heir, int leaver) {
    auto& legacies = game.NPCData.listAllDdcc;
    const auto left = std::ranges::find(legacies, leaver, &ddccInfo::id);
    if (left == legacies.end()) return "暂时没有大道可以传承";
    const Arts merged = withLegacy(heir, *left);
    if (getShentongCount(merged) > kMostDivine) return "传承后神通数超过4，无法传承";
    if (getXinfaCount(merged) > kMostMindArts) return "传承后心法数超出6，无法传承";
    heir.dicShenTong = merged;
    legacies.removeAt(int(left - legacies.begin()));
    saveNpcData(true);
    return {};
}

}  // namespace legacy
