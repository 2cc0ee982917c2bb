#include "config/Npc.h"
#include "core/pure/Helper.h"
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
    for (int i = 0; i < parameters.count(); ++i)
        dicEffect.set(i, parsed("effect", parameters[i], Helper::getSplitDoubleArray));
}

double npcShenTong::value(int parameter, int quality) const {
    const List<double>* values = dicEffect.find(parameter);
    return values && quality > 0 ? (*values)[quality - 1] : 0;
}

int drawTrait(const List<int>& except) {
    List<int> ids, weights;
    for (const auto& [id, trait] : SD::npc_buff_dic)
        if (trait.type == 1) {
            ids.add(id);
            weights.add(trait.rate);
        }
    const int drawn = Helper::pickByWeight(weights, [&](int i) { return !except.contains(ids[i]); });
    return drawn < 0 ? 0 : ids[drawn];
}

// Roots above 19 can bring quality 2, those from 30 on quality 3; a root that suits the art adds weight.
DrawnArt drawArt(int type, int rootId, const Dict<int, int>& held) {
    List<DrawnArt> arts;
    List<int> weights;
    for (const auto& [id, art] : SD::npcShenTong_Dic) {
        if (art.type != type || art.dingzhi == 1) continue;
        const List<int> rates = Helper::getSplitArray(art.rate);
        const int best = rootId >= 30 ? 3 : rootId > 19 ? 2 : 1;
        for (int quality = 1; quality <= best; ++quality) {
            arts.add({id, quality});
            weights.add(rates[3 - quality] + (art.series == rootId % 10 ? 15 : 0));
        }
    }
    const int drawn = Helper::pickByWeight(weights, [&](int i) { return !held.has(arts[i].id); });
    return drawn < 0 ? DrawnArt{} : arts[drawn];
}
