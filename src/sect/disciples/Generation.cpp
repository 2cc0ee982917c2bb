#include "config/Npc.h"
#include "core/pure/Packed.h"
#include "core/pure/Picks.h"
#include "core/widgets/Features.h"
#include "engine/base/Text.h"
#include "sect/disciples/Rolls.h"
#include "sect/disciples/RunningCave.h"
#include "sect/disciples/npcCtrl.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/records/PlayerData.h"

using namespace npcCtrl;

namespace {

constexpr int kRareCard = 2;           // type of the cards whose disciples are recruited in the cave
constexpr int kBestRoot = 30;          // third tier; the element, 1 to 5, is added. A card's sect also tells the element

const npc& rowOf(const npcInfo& one) { return SD::npc_dic.at(std::max(one.lv, 1)); }

// Somebody without a name, a look or arts.
npcInfo blank(int lv) {
    const double now = DatetimeHelper::GetUtcMilliseconds();
    // Nothing reads the two ticks here, but saves hold them, and 0 for the first of a mortal.
    npcInfo one{.id = getOnlyId(), .lv = lv, .xingbie = 2, .pihao = 1, .lastCalGasTick = now, .lastCalTick = now};
    one.hp = rowOf(one).hp;
    one.xingge = Global::RDOne(rowOf(one).xingge);
    return one;
}

// index: place from 0 in her level's lists of looks.
void wearLook(npcInfo& one, int index) {
    const npc& row = rowOf(one);
    one.npchead = Helper::getSplitArray(row.npchead)[index];
    one.npcpic = Helper::getSplitArray(row.npcpic)[index];
    one.npcPre = text::split(row.npcPre, ',')[index];
}

bool isTaken(const std::string& name) {
    const auto among = [&](const List<Shared<npcInfo>>& people) {
        return std::ranges::any_of(people, [&](const Shared<npcInfo>& one) { return one->name == name; });
    };
    for (const auto& [kind, waiting] : game.NPCData.candidates)
        if (among(waiting)) return true;
    return among(game.NPCData.listNpc) || among(game.NPCData.listNpcDongFu);
}

// A name that no disciple, resident or candidate has. There are few names, so it gives up after a while.
std::string nameApart(const std::string& family, const std::function<std::string(int attempt)>& given) {
    constexpr int kAttempts = 50;
    std::string name = family + given(0);
    for (int attempt = 1; attempt < kAttempts && isTaken(name); ++attempt) name = family + given(attempt);
    return name;
}

// Somebody with a name, a look and a sect.
npcInfo stranger(int lv) {
    npcInfo one = blank(lv);
    const npc& row = rowOf(one);
    wearLook(one, Global::RDInt(0, Helper::getSplitArray(row.npchead).count() - 1));
    one.name = nameApart(Helper::randOneString(row.name1), [&](int) { return Helper::randOneString(row.name2); });
    one.zongmen = Global::RDOne(row.zongmen);
    return one;
}

// A stranger with one to three battle skills: for fights as a foe or a passing helper. The hero's companion uses her arts instead.
npcInfo cultivator(int lv) {
    npcInfo one = stranger(std::clamp(lv, 1, kTopLevel));
    for (int draw = 0; draw < 3; ++draw)
        if (const int skill = allSkills[Global::RDInt(0, allSkills.size() - 1)]; !one.listSkill.contains(skill)) one.listSkill.add(skill);
    return one;
}

// One chance of an art for each realm, that of rolls::hasInsight(): she has no traits yet that would make it likelier.
// diceFor(what, pass) gives the dice for "insight", whether there is one, and for "art", which.
void learnFirstArts(npcInfo& one, const std::function<rolls::Dice(std::string_view what, int pass)>& diceFor) {
    for (int pass = 0; pass < realmOf(one.lv); ++pass)
        if (diceFor("insight", pass)(100, 0) <= 15) rolls::learnAnyArt(one, one.rootId, diceFor("art", pass));
    rolls::learnWhatIsDue(one, one.rootId, one.lv, false);  // by chance for a candidate, too: none has come with such a level so far
}

// Adds her to the roster and saves it.
Shared<npcInfo> keep(npcInfo one) {
    const Shared<npcInfo> kept = std::move(one);
    (kept->isInDongFu ? *game.NPCData.listNpcDongFu : game.NPCData.listNpc).add(kept);
    saveNpcData(true);
    return kept;
}

// A disciple who comes as a gift joins the player's sect: in another he would never meet her.
[[maybe_unused]] const bool answered = (features.newDisciple = [] {
    const Shared<npcInfo> one = createNpc(1, 0);
    if (game.zongMenData.zmid > 0) one->zongmen = game.zongMenData.zmid;
}, true);

}  // namespace

Shared<npcInfo> npcCtrl::createNpc(int lv, int haogan) {
    constexpr int kMostFriends = 5;
    npcInfo one = cultivator(Global::RDInt(lv - 5, lv + 5));
    one.haogan = getisFriendCount() > kMostFriends ? -100 : haogan != 0 ? haogan : Global::RDInt(-50, 50);
    one.rootId = Global::RDInt(1, 5);
    one.rootId += 10 * std::min(rolls::rootTier(Global::RDInt(1, 100)), 2);  // never the third tier, which a candidate can have
    learnFirstArts(one, [](std::string_view, int) { return rolls::freely; });
    one.createLV = one.dicShenTong.count();            // 0 for all others: their first arts count as learnt
    return keep(std::move(one));
}

Shared<npcInfo> npcCtrl::createZhaoHuanNpc(int lv, int attonRand) {
    const auto seed = [=](std::string_view what) { return rolls::seedFor(attonRand, what); };
    npcInfo one = cultivator(Global::RDInt2(lv - 5, lv + 5, seed("level")));
    const npc& row = rowOf(one);
    one.name = nameApart(Helper::randOneString2(row.name1, seed("family")),
                         [&](int attempt) { return Helper::randOneString2(row.name2, seed("name") + 7 * attempt); });
    one.zongmen = Helper::wholeOf(Helper::randOneString2(row.zongmen, seed("sect")));
    one.xingge = Helper::wholeOf(Helper::randOneString2(row.xingge, seed("character")));
    one.haogan = 600;
    one.isQingChuanDiZi = one.isInDongFu = true;
    // On purpose without the fifth element: RDInt2 leaves out its upper end.
    one.rootId = Global::RDInt2(1, 5, seed("element")) + 10 * rolls::rootTier(Global::RDInt2(1, 100, seed("tier")));
    learnFirstArts(one, [&](std::string_view what, int pass) { return rolls::seeded(seed(what) + 10 * pass, 7); });
    return one;
}

Shared<npcInfo> npcCtrl::createSSRNpc(const NPCInspectCard& card) {
    npcInfo one = blank(1);
    one.name = card.name;
    one.npchead = one.npcpic = card.npcpic;
    one.npcPre = "hero_npc_female_" + std::to_string(card.npcpic);
    one.rootId = kBestRoot + (card.zongmen < 1 ? Global::RDInt(1, 5) : card.zongmen);
    one.listJingLi = Helper::getSplitArray(card.buff1);
    one.listNitianGaiMing.emplace();                   // she has none; without a list they would be drawn
    one.npc_eventId = card.npcevent;
    one.isInDongFu = true;
    return keep(std::move(one));
}

Shared<npcInfo> npcCtrl::createNpcInspectCard(const NPCInspectCard& card, std::optional<LocalTime> endTime) {
    npcInfo one = blank(kTopLevel);
    one.name = card.name;
    wearLook(one, card.npcpic - 1);
    one.zongmen = card.zongmen;
    one.rootId = kBestRoot + card.zongmen;
    one.haogan = 20000;
    for (const int art : Helper::getSplitArray(card.shentong)) one.dicShenTong[art] = 3;  // quality
    one.listJingLi = Helper::getSplitArray(card.buff1);
    one.listNitianGaiMing = Helper::getSplitArray(card.buff2);
    one.isQingChuanDiZi = one.isInDongFu = true;
    one.isInspectCard = endTime.has_value();
    one.InspectCardEndTime = endTime.value_or(LocalTime{});
    const Shared<npcInfo> kept = keep(std::move(one));
    pushInRealDongFu(*kept);
    return kept;
}

void npcCtrl::createSpecNpc(int lv, int specType) {
    npcInfo one = blank(lv);
    one.specType = specType;
    one.name = "渡倪";
    one.npchead = one.npcpic = 8000;
    one.npcPre = "hero_npc_female_duni";
    one.listSkill = {10703};
    one.listJingLi = {100101, 100102, 100103};
    one.npc_eventId = 5;
    keep(std::move(one));
}

Shared<npcInfo> npcCtrl::createFanRen() {
    npcInfo one = stranger(0);
    one.NpcType = 1;
    one.npcPre.clear();
    one.lastCalGasTick = 0;
    one.haogan = 1;
    one.isQingChuanDiZi = one.isInDongFu = true;
    return one;
}

bool npcCtrl::isSSRNpc(const npcInfo& npc) {
    for (const auto& [id, card] : SD::NPCInspectCardDic)
        if (card.type == kRareCard && card.npcpic == npc.npcpic) return true;
    return false;
}

bool npcCtrl::hasOwneSSRNpc(const NPCInspectCard& card) {
    return RunningCave::open && std::ranges::any_of(RunningCave::open->residents(), [&](const Shared<NpcAttribute>& resident) {
        const Shared<npcInfo> one = getDongFuNpcInfo(resident->onlyId);
        return one && one->npcpic == card.npcpic;
    });
}
