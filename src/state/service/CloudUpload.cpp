#include "state/service/CloudUpload.h"
#include "online/web/MyWebRequest.h"
#include "online/web/Reply.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/records/PlayerData.h"

void autoSaveClound() {
    MyWebRequest& asker = MyWebRequest::instance();
    MyWebRequest::PostCloud(asker, [&asker](const std::string& reply) {
        if (!reply::succeeded(reply)) return;
        const std::optional<PlayerData> cave = FileDataStorageHelper::LoadData<PlayerData>(PlayerData::saveString);
        // Of a cave that was lost to damage the server may hold the last sound copy.
        if (cave || !FileDataStorageHelper::wasDamaged(PlayerData::saveString)) MyWebRequest::PostDongFuCloud(asker, cave);
    });
}

void postNpcDataToClound() { MyWebRequest::PostCloud_ZANG(MyWebRequest::instance(), npcData::saveString, toJson(game.NPCData)); }
