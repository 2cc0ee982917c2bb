#include "state/SaveRules.h"
#include "config/Equipment.h"
#include "config/Heroes.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "config/Npc.h"
#include "config/Sect.h"
#include "config/Skills.h"
#include "config/Spirits.h"
#include "config/Stages.h"
#include "config/Talisman.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "state/GameRuning.h"

// What the home screen and every battle rely on. Each feature has rules for the rest of its own (grep SaveRule).

bool canBeGranted(int item, int count) {
    using namespace ItemKind;
    constexpr int kMostPieces = 999, kSwordExperience = 760001;  // the latter is of a fragment's kind, but only a number
    const Item* row = SD::Item_Dic.find(item);
    if (!row || count < 1) return false;
    const bool byPiece = List<int>{Disciple, SwordFragment, FragmentChest, Pack}.contains(row->type) && item != kSwordExperience;
    return !byPiece || count <= kMostPieces;
}

namespace {

// Tables hold a value for each level, joined by ",".
int levelsOf(const std::string& values) { return text::split(values, ',').count(); }

// ---- Profile ---------------------------------------------------------------------------------------------------------

// Ids joined by ",": one that does not fit is left out, or `instead` takes its place.
void keepIds(std::string& joined, const std::function<bool(int)>& fits, const char* instead = nullptr) {
    List<std::string> kept;
    bool changed = false;
    for (const std::string& entry : text::split(joined, ',')) {
        if (entry.empty()) continue;
        const std::optional<int64_t> id = text::whole(entry);
        const bool good = id && *id == int(*id) && fits(int(*id));
        changed |= !good;
        if (good || instead) kept.add(good ? entry : instead);
    }
    if (!changed) return;
    joined.clear();
    for (const std::string& entry : kept) Helper::append(joined, entry);
}

bool anyId(int) { return true; }

bool hasPlayed(const GameRuning& game) {
    return game.curStageID > 1 || game.money > 0 || !game.dicCaiLiao.empty() || !game.dicZhuangBei.empty() || !game.dicShenBin.empty() ||
           !game.dicGongFa.empty() || !game.dicGetStageAward.empty() || !game.strOpenSkill.empty();
}

void profile(GameRuning& game) {
    constexpr double kLatestTick = 1e14;               // ms: the year 5138
    // Level 0 would begin a new game over all that is there.
    if (game.lv != 0 || hasPlayed(game)) bound(game.lv, 1, SD::break_Dic.count());
    int lastStage = 0;
    while (SD::stage_Dic.has(lastStage + 1)) ++lastStage;
    bound(game.curStageID, 1, lastStage + 1);          // one more than there are: all are won
    bound(game.gas, 0);
    for (int* count : {&game.money, &game.lingshi, &game.tili, &game.infiWaPian, &game.qiandaoNum, &game.qiandaoMonthNum}) bound(*count, 0);
    for (double* tick : {&game.lastCalTick, &game.lastCalTiliTick})
        if (!(*tick >= 0 && *tick < kLatestTick)) *tick = DatetimeHelper::GetUtcMilliseconds();
    keepIds(game.strOpenHero, hasRowIn(SD::hero_Dic));
    keepIds(game.strOpenSkill, hasRowIn(SD::skillInfo_Dic));
    keepIds(game.strTodayTaskList, anyId);
    keepIds(game.strTaskachievement, anyId);
}

// After a loss the counters may be older than what they have numbered: two things of one number would be one.
void numbers(GameRuning& game) {
    static constexpr int kHighest = 2'000'000'000;
    // The highest numbers in use. Talismans share the counter of the disciples, which lies in the same file as those and so is never older.
    int things = 0, people = 0;
    const auto note = [](int& highest, int id) { highest = std::max(highest, std::min(id, kHighest)); };
    for (const auto& [id, pieces] : game.dicZhuangBei)
        for (const auto& [number, piece] : pieces) note(things, number);
    for (const auto& [item, owned] : game.dicShenBin)
        for (const Shared<shengbinLV>& copy : owned.list) note(things, copy->onlyid);
    for (const auto& [place, fragments] : game.benMingData.dicAllSuiPian)
        for (const auto& [number, fragment] : fragments) note(things, number);
    for (const auto& [number, sword] : game.benMingData.dicBenMingFeiJian) {
        note(things, number);
        for (const auto& [place, fragment] : sword->dicSuiPian) note(things, fragment->onlyid);
    }
    if (game.danyaoSys.qiLingDBSV)
        for (const auto& [number, spirit] : game.danyaoSys.qiLingDBSV->dicQiLing) note(things, number);
    for (const Shared<oneFu>& talisman : game.danyaoSys.lstFuFa) note(people, talisman->onlyId);
    bound(game.onlyID, things + 1);
    bound(game.NPCData.onlyid, people);
}

// ---- Growth ----------------------------------------------------------------------------------------------------------

void stars(GameRuning& game) {
    keepIf(game.dicGongFa, [](int id, int& lv) { return bound(lv, 1, levelsOf(SD::gongfa_Dic.at(id).value)); });
}

void constellations(GameRuning& game) {
    constexpr int kMostPoints = 10;                    // more than any hero has; each level lights one
    keepIf(game.dicHeroMingZuo, [](int hero, int& lv) { return SD::hero_Dic.has(hero) && bound(lv, 0, kMostPoints); });
}

void bag(GameRuning& game) {
    keepIf(game.dicCaiLiao, [](int item, int count) { return SD::Item_Dic.has(item) && count >= 0; });
}

void weapons(GameRuning& game) {
    constexpr int kLeastSlots = 6;
    keepIf(game.dicShenBin, [](int item, shengbin& owned) {
        const shenbing_skillInfo& row = SD::shenbing_skillInfo_Dic.at(SD::Item_Dic.at(item).value);
        keepIf(owned.list, [&](auto& copy) { return copy->itemid == item && bound(copy->lv, 1, levelsOf(row.effect1)); });
        return bound(owned.orginnum, 0);
    });
    keepIds(game.strShenBinEquip, anyId, "0");
    while (!game.strShenBinEquip.empty() && Helper::getSplitArray(game.strShenBinEquip).count() < kLeastSlots) game.strShenBinEquip += ",0";
    // Slots and weapons may come from copies of different age: a weapon in no slot would go on costing divine sense.
    const List<int> slots = game.strShenBinEquip.empty() ? List<int>{} : Helper::getSplitArray(game.strShenBinEquip);
    for (auto [item, owned] : game.dicShenBin)
        for (const Shared<shengbinLV>& copy : owned.list) copy->index = slots.indexOf(copy->onlyid) + 1;
}

void equipment(GameRuning& game) {
    keepIf(game.dicZhuangBei, [](int id, auto& pieces) {
        const zhuangbei& row = SD::zhuangbei_Dic.at(id);
        const List<int> caps = Helper::getSplitArray(row.lvLimit);
        keepIf(pieces, [&](int, auto& piece) {
            return piece->id == id && bound(piece->lv, 0, caps[caps.count() - 1]) && bound(piece->quality, 1, levelsOf(row.upgradeQualityAttr) + 1);  // quality 1 has no entry
        });
        return true;
    });
}

void spirits(GameRuning& game) {
    constexpr int kHighest = 1000;                     // beyond any cap of the tables
    if (!game.danyaoSys.qiLingDBSV) return;
    keepIf(game.danyaoSys.qiLingDBSV->dicQiLing, [](int, auto& spirit) {
        if (spirit->selectSpecAttrId > 0) SD::qiLingAttr_dic.at(spirit->selectSpecAttrId).valuesAt(spirit->maxlv);  // throws when there are none
        return SD::qiLingDic.has(spirit->id) && bound(spirit->lv, 0, kHighest);
    });
}

void relics(GameRuning& game) {                        // worn ones, which every hit reads; for those owned: growth/jiuxiu
    keepIf(game.danyaoSys.equipJiuxiu_dic, [](int, auto& relic) {
        const auto& values = relic->curEffectType == kEveryElement ? relic->effectAllXiRange_Dic : relic->effectXiRange_Dic;
        return relic->curEffectType == 0 || values.at(relic->curLv - 1).count() <= relic->effectThreshold.count();
    });
}

void talismans(GameRuning& game) {
    for (const Shared<oneFu>& talisman : game.danyaoSys.lstFuFa) keepIf(talisman->dicFuWen, hasRowIn(SD::fufa_fuwen_Dic));
    for (auto* levels : {&game.danyaoSys.fuwenLv, &game.danyaoSys.fushiLv}) keepIf(*levels, [](int, int& lv) { return bound(lv, 1); });
}

void natalSwords(GameRuning& game) {
    constexpr int kShapePlace = 4;                     // the fragment that gives the sword its shape
    const auto fragmentFits = [](int, auto& fragment) {
        return bound(fragment->lv, 1, levelsOf(SD::benmingfabao.at(fragment->initialId).effect));
    };
    benMingData& owned = game.benMingData;
    for (auto [place, fragments] : owned.dicAllSuiPian) keepIf(fragments, fragmentFits);
    keepIf(owned.dicBenMingFeiJian, [&](int, auto& sword) {
        auto& parts = sword->dicSuiPian;
        keepIf(parts, fragmentFits);
        const bool whole = std::ranges::all_of(List<int>{1, 2, 3, 4, 5}, [&](int place) { return parts.has(place); });
        if (whole && SD::benmingfabao_appear.has(parts.at(kShapePlace)->swordappear)) return true;
        for (const auto& [place, part] : parts) owned.dicAllSuiPian[SD::benmingfabao.at(part->initialId).type].set(part->onlyid, part);
        return false;                                  // what is left of it can be used for another
    });
    if (owned.equipOnlyid > 0 && !owned.dicBenMingFeiJian.has(owned.equipOnlyid)) owned.equipOnlyid = 0;
}

// ---- Sect and disciples ----------------------------------------------------------------------------------------------

void sect(GameRuning& game) {
    zongMenData& sect = game.zongMenData;
    if (sect.zmid != 0 && !SD::zongmen_dic.has(sect.zmid)) sect.zmid = 0;
    keepIf(sect.dicXinFa, [](int id, int& lv) { return bound(lv, 1, SD::zongmen_xinfa_dic.at(id).upgrades.count()); });
    keepIf(sect.dicShentong, [](int id, int& lv) {
        const skillConfig* skill = SD::skillInfo_Dic.find(id);
        if (!skill) return SD::zongmen_shentong_dic.has(id);
        for (const List<int>* values : {&skill->hate_effect_arr, &skill->function_effect_arr})
            if (!values->empty()) bound(lv, 1, values->count());
        return true;
    });
    keepIf(sect.dicEquipXinFa, hasRowIn(sect.dicXinFa));
    keepIf(sect.dicEquipShentong, hasRowIn(sect.dicShentong));
}

void disciples(GameRuning& game) {
    constexpr int kBestQuality = 3;
    const auto fits = [](auto& npc) {
        for (std::optional<List<int>>* traits : {&npc->listJingLi, &npc->listNitianGaiMing})
            if (*traits) keepIf(**traits, hasRowIn(SD::npc_buff_dic));
        keepIf(npc->dicShenTong, [](int id, int& quality) { return SD::npcShenTong_Dic.has(id) && bound(quality, 0, kBestQuality); });
        return bound(npc->lv, npc->isFight ? 1 : 0, SD::npc_dic.count());  // 0: a mortal, and none of those fights
    };
    keepIf(game.NPCData.listNpc, fits);
    keepIf(game.NPCData.listNpcDongFu, fits);
    keepIf(game.NPCData.candidates, [&](int, List<Shared<npcInfo>>& waiting) { return keepIf(waiting, fits), !waiting.empty(); });
}

using Rule = SaveRule<GameRuning>;
const Rule kRules[]{Rule(profile), Rule(numbers), Rule(stars), Rule(constellations), Rule(bag), Rule(weapons), Rule(equipment),
                    Rule(spirits), Rule(relics), Rule(talismans), Rule(natalSwords), Rule(sect), Rule(disciples)};

}  // namespace
