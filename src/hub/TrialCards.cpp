#include "hub/TrialCards.h"
#include "online/web/MyWebRequest.h"
#include "online/web/Reply.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/records/PlayerData.h"
#include "state/service/CloudUpload.h"

void popInRealDongFu(const npcInfo& disciple) {
    std::optional<PlayerData> cave = FileDataStorageHelper::LoadData<PlayerData>(PlayerData::saveString);
    if (!cave || cave->MapDatas.empty()) return;
    const size_t left = std::erase_if(cave->MapDatas[0]->NpcDataList, [&](const Shared<NpcAttribute>& npc) { return npc->onlyId == disciple.id; });
    if (left) FileDataStorageHelper::SaveData(PlayerData::saveString, *cave);
}

static void dismiss(DateTime now) {
    List<Shared<npcInfo>>& disciples = game.NPCData.listNpcDongFu;
    const List<Shared<npcInfo>> all = disciples;
    for (const Shared<npcInfo>& one : all)
        if (one->isInspectCard && one->InspectCardEndTime.date <= now) {
            popInRealDongFu(*one);
            disciples.remove(one);
        }
    saveNpcData(true);
    autoSaveClound();
}

void TrialCards::end(Component& asker) {
    const auto& disciples = game.NPCData.listNpcDongFu;
    if (std::none_of(disciples.begin(), disciples.end(), [](const Shared<npcInfo>& one) { return one->isInspectCard; })) return;
    MyWebRequest::serverTime(asker, [](const std::string& reply) {
        if (const auto now = reply::date(reply)) dismiss(*now);
    });
}
