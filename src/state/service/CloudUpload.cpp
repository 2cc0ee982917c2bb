#include "state/service/CloudUpload.h"
#include "online/web/MyWebRequest.h"
#include "online/web/Reply.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/records/PlayerData.h"

void autoSaveClound() {
    MyWebRequest& asker = MyWebRequest::instance();
    MyWebRequest::PostCloud(asker, [&asker](const std::string& reply) {
        if (reply::has(reply, "success")) MyWebRequest::PostDongFuCloud(asker, FileDataStorageHelper::LoadData<PlayerData>(PlayerData::saveString));
    });
}

void postNpcDataToClound() { MyWebRequest::PostCloud_ZANG(MyWebRequest::instance(), npcData::saveString, toJson(game.NPCData)); }
