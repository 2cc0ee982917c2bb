/*
 * Holds the tables of disciples, lists them by name for loading, and unpacks the values of arts so
 * that value() can look them up by parameter and quality.
 */
#include "config/Npc.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "config/Table.h"

Dict<int, npc> SD::npc_dic;
Dict<int, npc_buff> SD::npc_buff_dic;
Dict<int, npc_buff_type> SD::npc_buff_type_dic;
Dict<int, npc_eventTable> SD::npc_eventTable_Dic;
Dict<int, npc_pifu> SD::npc_pifu_Dic;
Dict<int, npcShenTong> SD::npcShenTong_Dic;
Dict<int, NPCInspectCard> SD::NPCInspectCardDic;

List<Table> npcTables() {
    return {
        table("npc", SD::npc_dic),
        table("npc_buff", SD::npc_buff_dic),
        table("npc_buff_type", SD::npc_buff_type_dic),
        table("npc_eventTable", SD::npc_eventTable_Dic),
        table("npc_pifu", SD::npc_pifu_Dic),
        table("npcShenTong", SD::npcShenTong_Dic, &npcShenTong::Init),
        table("NPCInspectCard", SD::NPCInspectCardDic),
    };
}

void npcShenTong::Init() {
    dicEffect.clear();
    const auto parameters = text::split(effect, '|');
    // The place between the bars becomes the key, so the first parameter is 0.
    for (int i = 0; i < parameters.count(); ++i)
        dicEffect.set(i, parsed("effect", parameters[i], Helper::getSplitDoubleArray));
}

double npcShenTong::value(int parameter, int quality) const {
    const List<double>* values = dicEffect.find(parameter);
    // Quality 1 reads place 0. An unknown parameter or a quality below 1 gives 0, but a quality
    // must not exceed the number of values.
    return values && quality > 0 ? (*values)[quality - 1] : 0;
}
