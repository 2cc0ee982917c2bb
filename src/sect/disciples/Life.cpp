/*
 * Takes a disciple through her time with the player: rolls what she starts with, holds talks,
 * raises her level, trades her fate changes and moves her in and out of the cave. Practice fills
 * `gas`, breakThrough() spends it, and a new realm goes through enterRealm(), which leaves the
 * drawing to rolls. Talks come in pairs, nextTalk() to choose and finishTalk() to book the result;
 * a fate change runs from buyCandidates() over candidatesOf() to settleFate(). Moving in or out
 * changes the open cave if there is one, else the saved one.
 */
#include "sect/disciples/Life.h"
#include "battle/hero/Attributes.h"
#include "config/Items.h"
#include "config/Npc.h"
#include "config/Skills.h"
#include "core/pure/Global.h"
#include "engine/base/Clock.h"
#include "sect/disciples/Rolls.h"
#include "sect/disciples/RunningCave.h"
#include "sect/disciples/npcCtrl.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/records/PlayerData.h"
#include "state/service/Rewards.h"
#include "state/service/Wallet.h"

using namespace npcCtrl;

namespace disciple {

// ---- Being looked at ---------------------------------------------------------------------------------------------------

static void drawRootAndArts(npcInfo& npc) {
    // Element plus ten times the tier, so 23 is element 3 of tier 2. It can't come out as 0, so 0
    // can mean that no root was drawn yet.
    npc.rootId = rolls::drawRoot();
    npc.dicShenTong.clear();                           // only a damaged save holds arts without a root
    saveNpcData(true);
    if (isSpecial(npc)) return;
    for (int attempt = 0; attempt < realmOf(npc.lv); ++attempt)
        if (rolls::hasInsight(npc)) rolls::learnAnyArt(npc, npc.rootId, rolls::freely);
    // Comes last because it looks at what the chances above brought: past level 40 she gets a
    // divine ability only if she still has none.
    rolls::learnWhatIsDue(npc, npc.rootId, npc.lv, false);
}

void meet(npcInfo& npc) {
    if (npc.rootId == 0) drawRootAndArts(npc);
    if (isMortal(npc)) return;
    // If just one list is missing, the experiences she has are kept, but her fate changes are all
    // drawn anew.
    if (!npc.listJingLi || !npc.listNitianGaiMing) createNiTianGaiMing(npc);
    if (npc.npc_eventId < 1) createMingYun(npc);
}

void dropSurplusTrait(npcInfo& npc) {
    if (!npc.listNitianGaiMing || npc.listNitianGaiMing->count() <= std::max(0, realmOf(npc.lv) - 1)) return;
    npc.listNitianGaiMing->pop_back();
    saveNpcData(true);
}

List<int> artsOf(const npcInfo& npc, bool divine) {
    List<int> arts;
    if (isSpecial(npc)) return divine ? *npc.listSkill : arts;
    for (const auto& [id, quality] : npc.dicShenTong)
        if ((SD::npcShenTong_Dic.at(id).type == 0) == divine) arts.add(id);
    return arts;
}

std::string howToLearn(const npcInfo& npc, bool divine) {
    const int held = artsOf(npc, divine).count();
    if (held >= (divine ? kAbilitySlots : kMindArtSlots)) return "";
    if (isSpecial(npc)) return divine && fateOf(npc).story ? "应她之邀，或有领悟" : "";
    const std::string fruit = divine && held == 0 ? "在洞府喂食悟道果可得一门" : "";
    if (npc.lv >= kTopLevel) return fruit;
    return "突破大境界时或有领悟" + (fruit.empty() ? "" : "；" + fruit);
}

void dropSurplusArts(npcInfo& npc) {
    if (isSpecial(npc)) return;
    for (const auto& [divine, slots] : {std::pair(true, kAbilitySlots), {false, kMindArtSlots}}) {
        // A list of its own, so removing from `dicShenTong` doesn't disturb the loop. Of five
        // divine abilities only the one at index 4 goes.
        const List<int> arts = artsOf(npc, divine);
        for (int i = slots; i < arts.count(); ++i) npc.dicShenTong.remove(arts[i]), saveNpcData(true);
    }
}

// The number of her favour's badge. It has bounds of its own: isFriend() begins lower.
int getHaoGanIndex(const npcInfo& npc) { return npc.haogan <= -100 ? 3 : npc.haogan >= 100 ? 2 : 1; }

Dict<int, int> traitSums(const npcInfo& npc) {
    Dict<int, int> sums;
    for (const std::optional<List<int>>& traits : {npc.listJingLi, npc.listNitianGaiMing})
        for (const int id : traits.value_or(List<int>())) sums[SD::npc_buff_dic.at(id).effect] += SD::npc_buff_dic.at(id).effectVal;
    return sums;
}

int64_t hitPoints(const npcInfo& npc) {
    return toLong((float(traitSums(npc).get(AttrType::MaxHP, 0)) / 100 + 1) * float(SD::npc_dic.at(npc.lv).friendhp));
}

// ---- Talks -------------------------------------------------------------------------------------------------------------

// What 渡倪 says, by her favour; 0: nothing.
static int specialStory(int favour, bool firstToday) {
    // The order counts, as each test takes what those above it left: 1799 is still in the first
    // band, 1800 in the second.
    if (favour == 0) return 200011001;
    if (favour < 0) return 0;
    if (favour < 1800) return firstToday ? 200011007 : 0;
    if (favour < 7000) return firstToday ? 200012016 : 200012025;
    if (favour < 20000) return 200013016;
    return firstToday ? 200014026 : 0;
}

Talk nextTalk(npcInfo& npc) {
    constexpr int kFirstChat = 31010000, kLastChat = kFirstChat + 8;
    // Comes before the daily limit, so a story of her fate can be had even after three talks.
    if (const int story = getYinYaoStoryId(npc)) return {Talk::Kind::Fate, story};
    // Used as the number of talks already held today, whatever its name says: 0 makes this the
    // first.
    const int held = getLeftTalkTimes(npc);
    if (held >= kTalksADay) return {.refusal = "每日只能与" + npc.name + "交谈三次"};  // kTalksADay
    if (!isSpecial(npc)) return {Talk::Kind::Chat, Global::RDInt(kFirstChat, kLastChat)};
    const int story = specialStory(npc.haogan, held == 0);
    return story ? Talk{Talk::Kind::Special, story} : Talk{.refusal = "渡倪没有理会你的召唤......"};
}

// Three stories of 渡倪's fate teach her a skill, some in place of an earlier one.
static std::string learnFromFate(npcInfo& npc, int story, int choice) {
    constexpr int kAny = -2;
    struct Lesson { int story, choice, skill; List<int> replaces; };
    static const Lesson kLessons[] = {{.story = 200012001, .choice = kAny, .skill = 10701},
                                      {.story = 200013001, .choice = kAny, .skill = 10704, .replaces = {10703, 10704, 10705}},
                                      {.story = 200014001, .choice = 0, .skill = 10702, .replaces = {10703, 10704}},
                                      {.story = 200014001, .choice = 1, .skill = 10705, .replaces = {10703, 10704}}};
    for (const Lesson& lesson : kLessons) {
        if (lesson.story != story || (lesson.choice != kAny && lesson.choice != choice)) continue;
        // At most one old skill goes, the first in her list that the lesson names. It has to go
        // before the add: 10704 is among those it replaces, and could otherwise be erased itself.
        if (const auto old = std::ranges::find_first_of(npc.listSkill, lesson.replaces); old != npc.listSkill.end()) npc.listSkill.erase(old);
        npc.listSkill.add(lesson.skill);
        saveNpcData(true);
        return "获得技能 " + SD::npcSkill_Dic.at(lesson.skill).name;
    }
    return {};
}

std::string finishTalk(npcInfo& npc, const Talk& talk, int choice) {
    // A story of her fate uses up no talk of the day. Don't pass a refused talk: it would be
    // counted below like a chat.
    if (talk.kind == Talk::Kind::Fate) return learnFromFate(npc, talk.story, choice);
    addTalkTimes(npc);
    if (talk.kind != Talk::Kind::Special) return {};
    gain(npc.haogan, 50);
    return npc.name + " 对你的好感度 +50";
}

// ---- Growing -----------------------------------------------------------------------------------------------------------

int64_t needOf(const npcInfo& npc) { return SD::npc_dic.at(std::max(npc.lv, 1)).exp; }

std::optional<float> cultivationSpeed(const npcInfo& npc) {
    if (!hasOwnRoom(npc)) return {};
    const Dict<int, int> sums = traitSums(npc);
    auto speed = float(SD::npc_dic.at(npc.lv).CultivationSpeed);
    // No trait has the first of these so far; practise() goes by the second alone.
    for (const int attribute : {AttrType::ATTR_115, AttrType::ATTR_117}) speed *= 1 + float(sums.get(attribute, 0)) / 100;
    return speed;
}

void practise(npcInfo& npc) {
    if (!npc.lastCalTime.isSet()) return npc.lastCalTime = LocalTime::now(), saveNpcData(true);
    const int minutes = toInt((Clock::utcNow() - npc.lastCalTime.utc()) / 60000);
    // Also holds when the clock was set back: nothing is credited, and `lastCalTime` stays until
    // real time has passed it.
    if (minutes < 1) return;
    const auto* level = SD::npc_dic.find(npc.lv);
    if (!level) return Log::once(Log::Level::Error, "NPC配置未找到等级: " + std::to_string(npc.lv));
    const int percent = std::max(GetNpcAttrValue(npc, AttrType::ATTR_117), 0);
    npc.gas = std::max<int64_t>(npc.gas, 0);           // only a damaged save holds less
    // A minute's gain is cut to a whole number before it is multiplied: 15 with 10 percent gives
    // 16, so an hour brings 960, not 990.
    gain(npc.gas, minutes * (int64_t(level->CultivationSpeed) * (100 + percent) / 100));
    // Moves on by the credited minutes, not to now, so the rest counts next time: after 150
    // seconds two minutes are paid and 30 seconds remain.
    npc.lastCalTime.date.ms += int64_t(minutes) * 60'000;
    saveNpcData(true);
}

// A new realm brings a fate change and perhaps an art. diceFor(n) gives the dice for who has n of them so far.
static void enterRealm(npcInfo& npc, int lv, const std::function<rolls::Dice(int held)>& diceFor) {
    npc.lv = lv;
    if (isSpecial(npc)) return rolls::addOpenSlot(npc, rolls::specialTrait());
    rolls::addOpenSlot(npc, rolls::drawTrait(npc, diceFor(npc.listNitianGaiMing ? npc.listNitianGaiMing->count() : 0)));
    // Root 23 with a roll of 95 becomes 53: still element 3, and artsFor() caps the tier at 3.
    // `rootId` itself stays as it was.
    const int root = npc.rootId + 10 * rolls::rootTier(Global::RDInt(1, 100));  // for this draw her tier is raised by luck
    if (rolls::hasInsight(npc)) rolls::learnAnyArt(npc, root, diceFor(npc.dicShenTong.count()));
    rolls::learnWhatIsDue(npc, root, lv, true);
}

bool canBreakThrough(const npcInfo& npc) { return !isMortal(npc) && !npc.isInspectCard && npc.lv < kTopLevel && npc.gas >= needOf(npc); }
bool risesInCave(const npcInfo& npc) { return npc.haogan >= kFavourForDetails && canBreakThrough(npc) && getDongFuNpcInfo(npc.id); }

bool someoneRises() {
    return std::ranges::any_of(*game.NPCData.listNpcDongFu, [](const Shared<npcInfo>& npc) { return risesInCave(*npc); });
}

std::string breakThrough(npcInfo& npc) {
    if (npc.lv >= kTopLevel) return "已达最高境界";
    if (npc.gas < needOf(npc)) return "修为不足，无法突破";
    // Must come before the level rises, because needOf() reads `lv`. What is left over counts
    // towards the next level.
    npc.gas -= needOf(npc);
    // True on the step from 10 to 11, from 20 to 21 and so on. For id 7 with two fate changes, the
    // trait's seed is 2070, and each retry adds 1.
    if (++npc.lv % 10 == 1) enterRealm(npc, npc.lv, [&](int held) { return rolls::seeded(10 * npc.id + 1000 * held, 1); });
    saveNpcData(true);
    return {};
}

// Unlike those of breakThrough(), the draws of this rise don't hang on the disciple's id.
void TupoLevel(npcInfo& npc, int maxLv) {
    enterRealm(npc, maxLv, [](int held) { return rolls::seeded(held, 10); });
    saveNpcData(true);
}

std::string forget(npcInfo& npc, int art) {
    // Asking twice costs nothing: once the art is gone, this returns as if done, before the
    // payment.
    if (isSpecial(npc) ? !npc.listSkill.contains(art) : !hasXinFa(npc, art)) return {};  // forgotten already
    if (!Wallet::pay({kForgetItem, 1})) return "材料不足";
    isSpecial(npc) ? npc.listSkill.remove(art) : npc.dicShenTong.remove(art);
    saveNpcData(true);
    return {};
}

// ---- Changing a fate ---------------------------------------------------------------------------------------------------

List<int> candidatesOf(const npcInfo& npc, int slot) {
    List<int> candidates = npc.dicCanSelectNitianGaiMing.get(slot, {});
    keepIf(candidates, [&](int id) { return !HasNpcBuff(npc, id); });  // a later realm may have brought it
    // The min() keeps resize() from lengthening a short list. That would fill it with zeros, and 0
    // is what settleFate() is given to keep the old trait.
    candidates.resize(std::min(candidates.count(), kCandidates));      // older saves can hold a fourth
    return candidates;
}

std::string buyCandidates(npcInfo& npc, int slot) {
    // A trial draw, whose trait is thrown away: 0 comes back only when there is none she lacks,
    // and then nothing may be paid.
    if (!rolls::drawTrait(npc, rolls::seeded(0, 1))) return "已经没有别的命数可改";
    if (!Wallet::pay({kFateItem, kFatePrice})) return SD::Item_Dic.at(kFateItem).name + "不足";
    List<int>& candidates = npc.dicCanSelectNitianGaiMing[slot];
    candidates.clear();
    // Each purchase for a slot moves the seed on by 100: id 7 starts at 170 the first time and at
    // 270 the second.
    const int seed = 100 * addRandTimesNiLiuYuYong(npc, slot) + 10 * npc.id;
    int draws = 0;                                     // count on from one candidate to the next
    // The attempt number is ignored in favour of `draws`. It starts at 0 for each candidate, so
    // all three would be rolled from the same seeds and come out alike.
    do candidates.add(rolls::drawTrait(npc, [&](int total, int) { return Global::RDInt2(0, total, seed + draws++); }));
    while (candidates.count() < kCandidates);
    return {};
}

void settleFate(npcInfo& npc, int slot, int chosen) {
    // An id that isn't waiting, 0 among them, changes nothing. The candidates go either way.
    if (candidatesOf(npc, slot).contains(chosen)) npc.listNitianGaiMing.value()[slot] = chosen;
    npc.dicCanSelectNitianGaiMing[slot].clear();
    saveNpcData(true);
}

// ---- At the hero's side ------------------------------------------------------------------------------------------------

int favourToFight(const npcInfo& npc) { return toInt((1 - float(GetNpcAttrValue(npc, AttrType::ATTR_133)) / 100) * 20000); }

bool toggleFight(npcInfo& npc) {
    const bool joins = !npc.isFight;
    // Only joining needs favour: 20000, or 15000 with an ATTR_133 of 25. Stepping back is never
    // refused.
    if (joins && npc.haogan < favourToFight(npc)) return false;
    for (const auto* all : {&game.NPCData.listNpc, &*game.NPCData.listNpcDongFu})
        for (const Shared<npcInfo>& one : *all) one->isFight = false;
    npc.isFight = joins;
    saveNpcData(true);
    return true;
}

// ---- The cave ----------------------------------------------------------------------------------------------------------

static void settleInOpenCave(npcInfo& npc) {
    RunningCave::open->moveIn(residentOf(npc), "npcAppear" + std::to_string(isSSRNpc(npc) ? npc.npcpic : 1));
}

std::string whyNotInvite(const npcInfo& npc) {
    if (npc.isInDongFu) return "已经在洞府了";
    // Both calls give the places in all, not those for mortals. A closed cave that was never saved
    // has 0 and so reads as full.
    const int places = RunningCave::open ? getRealDongFuNpcMaxZhaoMu2()[1] : getRealDongFuNpcMaxZhaoMu();
    return places < 1 ? "当前修士已达上限" : "";
}

std::string moveIn(const Shared<npcInfo>& npc) {
    if (const std::string refusal = whyNotInvite(*npc); !refusal.empty()) return refusal;
    npc->isInDongFu = true;
    game.NPCData.listNpcDongFu.add(npc);
    removeNpc(npc);
    RunningCave::open ? settleInOpenCave(*npc) : pushInRealDongFu(*npc);
    return {};
}

void sendAway(const Shared<npcInfo>& npc) {
    // Doubles as the check: a second call no longer finds her and does nothing.
    if (!game.NPCData.listNpcDongFu.remove(npc)) return;
    npc->isInDongFu = false;
    if (!npc->isQingChuanDiZi) game.NPCData.listNpc.add(npc);
    saveNpcData(true);
    RunningCave::open ? RunningCave::open->moveOut(npc->id) : popInRealDongFu(*npc);
}

bool recruit(const Shared<npcInfo>& candidate, bool advanced) {
    if (game.NPCData.listNpcDongFu.contains(candidate)) return false;
    game.NPCData.listNpcDongFu.add(candidate);
    keepIf(game.NPCData.candidates, [&](int, const List<Shared<npcInfo>>& waiting) { return !waiting.contains(candidate); });
    saveNpcData(true);
    if (!RunningCave::open) return true;               // the cave gives her a place when it is entered
    if (!advanced) ++game.NPCData.zhaoMuTimes;         // though calling the candidates has counted, too
    settleInOpenCave(*candidate);
    return true;
}

}  // namespace disciple
