#include "state/service/CloudUpload.h"
#include "config/Heroes.h"
#include "engine/data/Cipher.h"
#include "online/web/Deal.h"
#include "online/web/MyWebRequest.h"
#include "online/web/Reply.h"
#include "state/Cloud.h"
#include "state/GameRuning.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/records/PlayerData.h"

// Upload time of the cloud copy that this device sent or downloaded last. 0: unknown, as while an upload has no answer.
constexpr char kKnownCopy[] = "cloudCopy";
static double knownCopy() { return myPlayerPrefs::GetDouble(kKnownCopy); }
void knowCloudCopy(int64_t savedAt) { myPlayerPrefs::SetDouble(kKnownCopy, double(savedAt)); }

static void learnOwnCopy(const std::string& mark) {
    MyWebRequest::GetCloudVersion(MyWebRequest::instance(), [mark](const std::string& reply) {
        const bool isLast = myPlayerPrefs::GetString(cloudSaver::kMark) == mark;  // else the next one may be there already
        if (isLast) knowCloudCopy(readCloudVersion(reply).savedAt);
    });
}

void uploadSave(Component& asker, std::function<void(Upload)> done) {
    const bool knewOfLoss = saveHasLoss();
    const std::optional<PlayerData> cave = FileDataStorageHelper::LoadData<PlayerData>(PlayerData::saveString);  // may find its file damaged
    if (saveHasLoss() && !knewOfLoss) return done(Upload::FoundLoss);
    const std::string mark = cipher::guid();
    AnyDeal::markUpload(mark);
    knowCloudCopy(0);
    MyWebRequest::PostCloud(asker, mark, [&asker, cave, mark, done = std::move(done)](const std::string& playerReply) {
        if (!reply::succeeded(playerReply)) return done(playerReply.empty() ? Upload::Unheard : Upload::Refused);
        MyWebRequest::PostDongFuCloud(asker, cave, mark, [mark, done](const std::string& caveReply) {
            if (reply::succeeded(caveReply)) AnyDeal::uploaded(mark), learnOwnCopy(mark);
            done(reply::succeeded(caveReply) ? Upload::Done : caveReply.empty() ? Upload::Unheard : Upload::CaveRefused);
        });
    });
}

const char* whyNotUploaded(Upload how) {
    switch (how) {
        case Upload::Refused: return "数据上传云端失败，请更新至最新版本";
        case Upload::CaveRefused: return "洞府数据上传云端失败，请更新至最新版本";
        case Upload::FoundLoss:        // an upload by hand asks the player instead
        case Upload::HeldBack: return "云端有另一份存档，没有自动上传";
        default: return "网络不畅，没有等到云端的答复，请稍后再上传";
    }
}

// Only the player himself may overwrite a cloud copy that has come further, that another device sent, or that may hold what was lost
// here. He is told once of each copy.
static void tellHeldBack(const CloudInfo& cloud) {
    constexpr char kTold[] = "toldOfCloudSave";        // when it was uploaded
    const auto savedAt = double(cloud.savedAt);
    if (myPlayerPrefs::GetDouble(kTold) == savedAt) return;
    myPlayerPrefs::SetDouble(kTold, savedAt);
    const breakInfo* realm = SD::break_Dic.find(cloud.lv);
    const std::string name = realm ? "（" + realm->name + "）" : "";
    saveWarnings().add(game.lv < 1 ? "此账号在云端有存档" + name + "。点击登录界面右上角的“云存档”即可下载，继续修行。"
                                   : "云端有此账号的另一份存档" + name + "，已暂停自动上传，以免将其覆盖。可在登录界面下载它，或在主界面上传当前存档。");
}

static bool isAnothersCopy(const std::string& copy) {
    try {
        const std::string mark = cloudSaver::convertToCloudSave(copy).mark.value_or("");  // older ones have none
        return !mark.empty() && !AnyDeal::knowsCopy(mark);
    } catch (const Failure&) {
        return false;                                  // nothing that one could go on with
    }
}

void askCloud(Component& asker, std::function<void(const CloudInfo&, std::optional<bool>)> then) {
    MyWebRequest::GetCloudVersion(asker, [&asker, known = knownCopy(), then = std::move(then)](const std::string& reply) {
        const CloudInfo cloud = readCloudVersion(reply);
        const bool sentMeanwhile = known != knownCopy();           // then the reply may be older than this device's own copy
        if (cloud.state != CloudInfo::State::There || sentMeanwhile) return then(cloud, false);
        if (known != 0 || myPlayerPrefs::GetString(cloudSaver::kMark).empty()) return then(cloud, known != 0 && double(cloud.savedAt) != known);
        // After an upload without an answer that one may be there, the copy before it, or another device's: only the copy itself tells.
        MyWebRequest::DownCloud(asker, [cloud, then](const std::string& copy) {
            then(cloud, copy == "error" ? std::nullopt : std::optional(isAnothersCopy(copy)));
        });
    });
}

void autoSaveClound(std::function<void(Upload)> done) {
    askCloud(MyWebRequest::instance(), [done = std::move(done)](const CloudInfo& cloud, std::optional<bool> isAnothers) {
        if (cloud.state == CloudInfo::State::Unreachable || !isAnothers) return done(Upload::Unheard);
        if (cloud.state == CloudInfo::State::None) settleLoss();  // the cloud has nothing to protect
        if (saveHasLoss() || *isAnothers || cloud.lv > farthestRealm(game)) return tellHeldBack(cloud), done(Upload::HeldBack);
        if (game.lv > 0) uploadSave(MyWebRequest::instance(), done);  // the login screen may ask too early; `done` then hears nothing
    });
}

void postNpcDataToClound() { MyWebRequest::PostCloud_ZANG(MyWebRequest::instance(), npcData::saveString, toJson(game.NPCData)); }
