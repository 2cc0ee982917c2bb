/*
 * Answers questions about the disciples by scanning two lists: listNpc for those outside the cave
 * and listNpcDongFu for its residents. Two helpers do the scanning: firstOf stops at the first
 * match, outsideCave collects the matches of listNpc in a new list. That list can be shuffled or
 * cut without touching the roster, but it shares the disciples themselves with it.
 */
#include "config/Npc.h"
#include "core/pure/Picks.h"
#include "sect/disciples/npcCtrl.h"
#include "state/GameRuning.h"
#include "state/Saves.h"

namespace {

using Disciples = List<Shared<npcInfo>>;

Shared<npcInfo> firstOf(const Disciples& all, int npcInfo::*field, int value) {
    for (const Shared<npcInfo>& one : all)
        if (*one.*field == value) return one;
    return {};
}

Disciples outsideCave(auto&& test) {
    Disciples found;
    for (const Shared<npcInfo>& one : game.NPCData.listNpc)
        if (test(*one)) found.add(one);
    return found;
}

}  // namespace

int getShentongCount(const Dict<int, int>& arts) {
    constexpr int kDivine = 0;                         // type of an art
    int count = 0;
    for (const auto& [id, quality] : arts) count += SD::npcShenTong_Dic.at(id).type == kDivine;
    return count;
}

int getXinfaCount(const Dict<int, int>& arts) { return arts.count() - getShentongCount(arts); }

namespace npcCtrl {

// Who has just reached a threshold is still on the level before it: 60 is level 2, 61 level 3. Only the last one counts at once.
int workLevel(int exp) {
    // Needed for exactly 81420: lower_bound would find index 9 there and leave her at level 9.
    if (exp >= npcExps.back()) return int(npcExps.size());
    // The index of the first threshold not below exp is the level: 500 gives index 3, so level 3.
    // At 0 the index is 0, which max lifts to 1.
    return std::max(1, int(std::ranges::lower_bound(npcExps, exp) - npcExps.begin()));
}

int getOnlyId() { return ++game.NPCData.onlyid; }

Shared<npcInfo> getNpc(int onlyId) { return firstOf(game.NPCData.listNpc, &npcInfo::id, onlyId); }
Shared<npcInfo> getDongFuNpcInfo(int onlyid) { return firstOf(game.NPCData.listNpcDongFu, &npcInfo::id, onlyid); }

Shared<npcInfo> getSpecNpc(int specId) {
    const Shared<npcInfo> roaming = firstOf(game.NPCData.listNpc, &npcInfo::specType, specId);
    return roaming ? roaming : firstOf(game.NPCData.listNpcDongFu, &npcInfo::specType, specId);
}

int getNormalNPCNum() { return outsideCave([](const npcInfo& npc) { return !isSpecial(npc); }).count(); }
int getisFriendCount() { return outsideCave(isFriend).count(); }

Disciples getRandNpcList(int maxNum) {
    Disciples some = outsideCave([](const npcInfo& npc) { return !isSpecial(npc) && !npc.isFight; });
    Helper::Shuffle(some);
    // Cut after the shuffle, so that chance decides who stays. A negative maxNum gives an empty
    // list, a large one the whole list.
    some.resize(std::clamp(maxNum, 0, some.count()));
    return some;
}

Shared<npcInfo> getEnemyNpcFeiSheng() {
    const Disciples enemies = outsideCave([](const npcInfo& npc) { return !isMortal(npc) && npc.lv >= kTopLevel && npc.haogan < 0; });
    // min needs at least one element, so the empty case is settled first.
    if (enemies.empty()) return createNpc(kTopLevel, -1000);
    // The lowest favour wins: -300 comes before -50.
    return std::ranges::min(enemies, {}, [](const Shared<npcInfo>& one) { return one->haogan; });
}

void removeNpc(const Shared<npcInfo>& npc) {
    game.NPCData.listNpc.remove(npc);
    saveNpcData(true);
}

Disciples membersOf(int zmid) { return outsideCave([=](const npcInfo& npc) { return npc.zongmen == zmid && !isSpecial(npc); }); }
Disciples roamers() { return outsideCave([](const npcInfo& npc) { return npc.zongmen < 1 && isSpecial(npc); }); }

}  // namespace npcCtrl
