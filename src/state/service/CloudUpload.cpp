#include "state/service/CloudUpload.h"
#include "online/web/Account.h"
#include "online/web/MyWebRequest.h"
#include "online/web/Reply.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/records/PlayerData.h"

static void upload() {
    MyWebRequest& asker = MyWebRequest::instance();
    MyWebRequest::PostCloud(asker, [&asker](const std::string& reply) {
        if (!reply::succeeded(reply)) return;
        const std::optional<PlayerData> cave = FileDataStorageHelper::LoadData<PlayerData>(PlayerData::saveString);
        if (!saveHasLoss()) MyWebRequest::PostDongFuCloud(asker, cave);  // reading the cave may have found one
    });
}

void autoSaveClound() {
    if (!saveHasLoss()) return upload();
    MyWebRequest::GetCloudVersion(MyWebRequest::instance(), [](const std::string& reply) {
        if (readCloudVersion(reply).state != CloudInfo::State::None) return;
        settleLoss();
        upload();
    });
}

void postNpcDataToClound() { MyWebRequest::PostCloud_ZANG(MyWebRequest::instance(), npcData::saveString, toJson(game.NPCData)); }
