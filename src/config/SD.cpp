/*
 * Brings the tables of all config groups into one fixed order and fills them from JSON texts. A
 * load runs in passes: read every table, fill in figures, derive fields, then add the steps of
 * QLstory_dic to the story. Each pass starts when the one before is through, and loadIsOk turns
 * true only at the very end. The folder form of load merely supplies the texts to the other.
 */
#include "config/SD.h"
#include "config/Figures.h"
#include "config/Story.h"
#include "config/Table.h"
#include "engine/base/Text.h"
#include <fstream>
#include <sstream>

std::string valueText(double value) { return text::plain(value); }

// All tables, in the order in which they are read: one that can't be read keeps those after it from being read. A new one goes last.
static const char* const kOrder =
    "skillInfo fightlvup entries item monsterInfo stage stage_wave break hero monsterSkill copymap chouka requst "
    "shenbing_skillInfo qiandao bossfuben_reward gongfa stage_infi playername paihangbang npcSkill npc_monsterinfo "
    "zhuangbei make shop zongmen zongmen_requst zongmen_cangjingge zongmen_xinfa zongmen_shentong zongmen_neiwu "
    "skillbuff skillbuff_monster story eventTable shenbing_type zongmen_fufa mingZuo qiandao_month benmingfabao "
    "benmingfabao_appear benmingfabao_fushuxing benmingfabao_canpianbaoxiang benmingfabao_xiaohui zldg_stage "
    "zldg_reward zldg_shop npc zldg_event npc_buff npc_buff_type npc_eventTable zongmen_assignment HuoDong_shop "
    "npc_pifu fufa_randreward fufa_fushi fufa_fuwen fufa_fuzhi storyResource storySonMap huisu juqingreward mapFog "
    "mapRoadPoint paiZiResrource yindao npcShenTong progressReward progressType fightSceneData bigNode buffPool "
    "upGradeExp StageReward equipCopy equipCopyGift wuyi_shop shijian_shop boss51RankAward fbshentong fbxinfa fbqita "
    "fbfapai bmCopy collectCopyData fushuxing jiuxiu identifyGailv identifyShop chipTable activePointReward libao "
    "catchPond dfjulingzhen benming_ronglian NPCInspectCard PassCard PasscardRequest bossBuff eventStage qiLing "
    "qiLingRand QLstory QiLingAttr QLSkin taozhuang fabaoEntries fabaoEntriesindex guildFormationShop guildLog "
    "guildExp guildQuest newFabaoAttrSync qiandao2026 year2026_shop year2026RankAward zlsMap zls_stage zls_reward "
    "zls_shop zls_pass_reward JsonResource JsonBuilt techTree JsonTech JsonOffer merChant guide fishs rods fishPool "
    "plant merchantAssignments npcwork fishingQuest refusal place pet instead";

// The list is put together at the first call and kept for the rest of the run, so callers may hold
// on to the reference.
const List<Table>& allTables() {
    static const List<Table> tables = [] {
        Dict<std::string, Table> byName;
        // Tables are gathered by name first, since kOrder cuts across the groups: of the perks,
        // fightlvup comes second and newFabaoAttrSync far down.
        for (auto group : {bossesTables, caveTables, dailyTables, equipmentTables, guildTables, heroesTables, itemsTables,
                           modesTables, npcTables, perksTables, sectTables, skillsTables, spiritsTables, stagesTables,
                           storyTables, talismanTables})
            for (Table& table : group()) byName.set(table.name, table);
        List<Table> ordered;
        // Only names in kOrder get in: a table that a group lists but kOrder lacks is neither read
        // nor derived.
        for (const std::string& name : text::split(kOrder, ' ')) ordered.add(byName.at(name));
        return ordered;
    }();
    return tables;
}

namespace SD {

bool loadIsOk = false;
List<std::string> tx_quality_name;

void load(const std::function<std::string(const std::string&)>& textOf) {
    // Cleared first, so a throw below leaves it false, even after an earlier load that went well.
    loadIsOk = false;
    for (const Table& table : allTables()) table.read(textOf(table.name));
    fillInFigures();
    // A loop of its own, so that derive finds the columns of every table filled, whatever their
    // order.
    for (const Table& table : allTables()) table.derive();
    // Talks look for their steps in story_dic alone, so the steps of QLstory_dic are added there.
    for (const auto& [id, step] : QLstory_dic) {
        // An id in both tables would let one step replace the other. Steps that came before the
        // clash are already added when this throws.
        if (story_dic.has(id)) throw Failure("QLstory " + std::to_string(id) + ": story has this id too");
        story_dic.set(id, step);
    }
    loadIsOk = true;
}

void load(const std::string& folder) {
    load([&](const std::string& table) {
        // With folder "data", table "item" is read from data/item.json.
        const std::string path = folder + "/" + table + ".json";
        std::ifstream file(path, std::ios::binary);
        if (!file) throw Failure("there is no " + path);
        std::ostringstream text;
        text << file.rdbuf();
        return std::move(text).str();
    });
}

void InitConfig() {
    for (const char* colour : {"white", "green", "blue", "purple", "orange", "red"})
        tx_quality_name.add(std::string("tx_fight_item_") + colour);
}

}  // namespace SD
