/*
 * Counts the day's presents and talks, names favour and character, and picks a disciple's fate and
 * its next story. createMingYun() and createMingYunZhaoHuan() share chooseFate() and differ only
 * in their dice. storiesOf() then reads the fate's stories in order, and fateOf() places
 * completedStroyId among them to find the next one and the favour that it needs. The daily counts
 * are reached through today(), which resets them on access.
 */
#include "config/Modes.h"
#include "config/Npc.h"
#include "core/pure/Global.h"
#include "core/pure/Packed.h"
#include "sect/disciples/Rolls.h"
#include "sect/disciples/npcCtrl.h"
#include "state/Counters.h"
#include "state/GameRuning.h"
#include "state/Saves.h"

namespace {

// Today's count: `count`, set to 0 when it is first asked for on a new day. tick: when that last happened, UTC ms.
int& today(int& count, double& tick) {
    if (!isToday(tick)) {
        count = 0;
        tick = DatetimeHelper::GetUtcMilliseconds();
        // Saves only the reset. Whoever raises the count through the reference has to save again.
        saveNpcData(true);
    }
    return count;
}

// Of her fate, in their order.
List<int> storiesOf(const npcInfo& npc) {
    const npc_eventTable* fate = isMortal(npc) ? nullptr : SD::npc_eventTable_Dic.find(npc.npc_eventId);
    return fate ? Helper::getSplitArray(fate->startStoryid) : List<int>();
}

// pick(n): one of n, from 0.
void chooseFate(npcInfo& npc, const std::function<int(int)>& pick) {
    constexpr int kUnique = 1, kNeverDrawn = 2;        // types of fates. Who lives in the cave doesn't count for a unique one
    if (isMortal(npc)) return;
    List<int> fates = Helper::getSplitArray(SD::npc_dic.at(npc.lv).npcevent);
    std::erase_if(fates, [](int id) {
        const int type = SD::npc_eventTable_Dic.at(id).type;
        return type == kNeverDrawn || (type == kUnique && npcCtrl::haveMingYun(id));
    });
    // With nothing left to draw she keeps the fate she had, and pick() isn't asked to choose from
    // none.
    if (fates.empty()) return;
    npc.npc_eventId = fates[pick(fates.count())];
    npc.completedStroyId = 0;
    saveNpcData(true);
}

}  // namespace

namespace npcCtrl {

// disciple::kNoGiftsLeft names kGiftsADay in words.
int getLeftZengSongTimes() { return kGiftsADay - today(game.NPCData.zengSongTimes, game.NPCData.lastZengSongTick); }

void addZengSongTimes() {
    ++today(game.NPCData.zengSongTimes, game.NPCData.lastZengSongTick);
    saveNpcData(true);
}

// Gives how many talks were counted today, so it rises with addTalkTimes(); no limit is applied
// here.
int getLeftTalkTimes(npcInfo& npc) { return today(npc.talkTimes, npc.lastTalkTick); }

void addTalkTimes(npcInfo& npc) {
    ++today(npc.talkTimes, npc.lastTalkTick);
    saveNpcData(true);
}

std::string getLoveName(int haogan) {
    struct Band { int upTo; const char* name; };       // favour up to this, included. Far outside there is no name
    // The first bound that isn't exceeded wins, so they must ascend: 599 still gives 陌生, 600
    // already 合眼缘.
    constexpr Band kBands[] = {{-1000000001, ""}, {-200, "仇视"}, {-100, "厌恶"}, {599, "陌生"}, {1800, "合眼缘"}, {7000, "有好感"},
                               {20000, "志同道合"}, {60000, "心意相同"}, {6000000, "天作之合"}};
    for (const Band& band : kBands)
        if (haogan <= band.upTo) return band.name;
    return {};
}

std::string getXingGeName(int xingge) { return Dict<int, std::string>{{1, "慎行"}, {2, "风云"}, {3, "智道"}}.get(xingge, ""); }

void createMingYun(npcInfo& npc) {
    chooseFate(npc, [](int count) { return Global::RDInt(0, count - 1); });
}

void createMingYunZhaoHuan(npcInfo& npc, int attonRand) {
    // RDInt2 leaves out its upper end, hence count and not count - 1. The same attonRand can pick
    // another fate once a unique one is taken, as that shortens the list.
    chooseFate(npc, [=](int count) { return Global::RDInt2(0, count, rolls::seedFor(attonRand, "fate")); });
}

bool haveMingYun(int eventId) {
    return std::ranges::any_of(game.NPCData.listNpc, [=](const Shared<npcInfo>& one) { return one->npc_eventId == eventId; });
}

bool isNpcEventStroy(const npcInfo& npc, int storyId) { return storiesOf(npc).contains(storyId); }

FateStep fateOf(const npcInfo& npc) {
    constexpr std::array kFavours{1, 1800, 7000, 20000};  // that the stories need
    const List<int> stories = storiesOf(npc);
    // With the first of three stories completed, done is 1 and steps 3: the second story is next,
    // at favour 1800. Stories beyond the fourth have no favour here and don't count as steps.
    const int done = stories.indexOf(npc.completedStroyId) + 1, steps = std::min<int>(stories.count(), kFavours.size());
    if (done >= steps) return {.done = steps, .steps = steps};
    return {.done = done, .steps = steps, .story = stories[done], .favour = kFavours[done]};
}

int getYinYaoStoryId(const npcInfo& npc) {
    const FateStep next = fateOf(npc);
    return npc.haogan >= next.favour ? next.story : 0;
}

bool canGoYinYao(npcInfo& npc) {
    // Drops a completed story that isn't of her present fate, so this question can change npc.
    if (!isNpcEventStroy(npc, npc.completedStroyId)) npc.completedStroyId = 0;
    return getYinYaoStoryId(npc) > 0;
}

int getEventinZLDG(const npcInfo& npc, const Meetings& listEvents) {
    // The first match in the order of listEvents wins; both ends of the favour range belong to it.
    for (const int id : listEvents) {
        const zldg_event& row = SD::zldg_event_dic.at(id);
        if (row.haogan1 <= npc.haogan && npc.haogan <= row.haogan2 && row.xingge == npc.xingge) return id;
    }
    return 0;
}

}  // namespace npcCtrl
