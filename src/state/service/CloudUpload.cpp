#include "state/service/CloudUpload.h"
#include "config/Heroes.h"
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

// A copy that has come further, or that this save may not descend from, is the player's to give up. He is told once a run.
static void tellHeldBack(int lv) {
    static bool told = false;
    if (std::exchange(told, true)) return;
    const breakInfo* realm = SD::break_Dic.find(lv);
    saveWarnings().add("云端有此账号的另一份存档" + (realm ? "（" + realm->name + "）" : "") +
                       "，已暂停自动上传，以免将其覆盖。可在登录界面下载它，或在主界面上传当前存档。");
}

void autoSaveClound() {
    MyWebRequest::GetCloudVersion(MyWebRequest::instance(), [](const std::string& reply) {
        const CloudInfo cloud = readCloudVersion(reply);
        if (cloud.state == CloudInfo::State::Unreachable) return;
        if (cloud.state == CloudInfo::State::None) settleLoss();
        if (saveHasLoss() || cloud.lv > game.lv) return tellHeldBack(cloud.lv);
        upload();
    });
}

void postNpcDataToClound() { MyWebRequest::PostCloud_ZANG(MyWebRequest::instance(), npcData::saveString, toJson(game.NPCData)); }
