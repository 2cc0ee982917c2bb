#include "online/login/panelCloud.h"
#include "config/Heroes.h"
#include "core/Settings.h"
#include "core/pure/DatetimeHelper.h"
#include "core/widgets/Dialogs.h"
#include "engine/base/Log.h"
#include "engine/object/Time.h"
#include "online/web/Account.h"
#include "online/web/Asking.h"
#include "online/web/Deal.h"
#include "online/web/MyWebRequest.h"
#include "state/Counters.h"
#include "state/GameRuning.h"
#include "state/Moments.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/records/PlayerData.h"
#include "state/service/CloudUpload.h"

const Registered<panelCloud> cloudScreen("panelCloud");

static std::string realmName(int lv) {
    const breakInfo* realm = SD::break_Dic.find(lv);
    return realm ? realm->name : "无存档";
}

// Two saves of one realm are told apart by when each was uploaded or last played.
static std::string datedName(int lv, double tick) { return realmName(lv) + "\n（" + DatetimeHelper::getUTCStringDayTime(tick) + "）"; }
static std::string localName() { return game.lv > 0 ? datedName(game.lv, game.lastCalTick) : realmName(game.lv); }

void addTodayCloundTimes() {
    const bool today = isToday(myPlayerPrefs::GetDouble("lastSaveCloudTick"));
    if (!today) myPlayerPrefs::SetDouble("lastSaveCloudTick", DatetimeHelper::GetUtcMilliseconds());
    myPlayerPrefs::SetInt("nTodayCloundNum", today ? myPlayerPrefs::GetInt("nTodayCloundNum") + 1 : 1);
}

void panelCloud::made() {
    for (Button* close : {btnClose.get(), btnCloseAll.get()}) close->onTap([this] { leave(); });
    btnCloseConfim->onTap([this] { confimPanel->activate(false); });
    btnOKConfimPanel->onTap([this] { confirm(); });
    btnDo->pressableIf([this] { return !busy; }).onTap([this] { transfer(); });
    btnUndo->onTap([this] { undo(); });
    btnDo->object().find("word")->need<Text>().shows([this]() -> std::string {
        if (busy) return "等候云端……";
        if (isDownLoad) return game.lv > 0 ? "是,下载并覆盖" : "下载";
        return yunCloudLv > 0 ? "是,上传并覆盖" : "上传";
    });
    txtTips->shows([this] { return busy && Time::real() > since + kBadLineAfter ? kStillWaits : tips; });
    btnOKConfimPanel->object().find("word")->need<Text>().shows([this] {
        return iconfimTimes == 0 ? std::string("确定") : "确定回档吗？（" + std::to_string(iconfimTimes) + "/10）";
    });
}

void panelCloud::shown() {
    confimPanel->activate(false);
    yunCloudLv = 0;
}
void panelCloud::hidden() {
    if (std::exchange(busy, false)) hideADLoading();
}

// What is under way ends with the screen: the server keeps a whole save or none, and nothing here has been replaced.
void panelCloud::leave() {
    if (busy) showTips(isDownLoad ? "已停止下载，本地存档没有改变" : "没有等到上传的结果，请稍后再来查看");
    object().activate(false);
}

void panelCloud::wait() {
    busy = true, since = Time::real();
    coverForAWhile();
}

void panelCloud::end(const char* tip, bool closes) {
    busy = false;
    hideADLoading();
    showTips(tip);
    if (closes) object().activate(false);
}

// ---- What is there ---------------------------------------------------------------------------------------------------------

void panelCloud::Init(bool isDowndLoad) {
    isDownLoad = isDowndLoad;
    txtTitle->set(isDownLoad ? "下载存档" : "上传存档");
    showSaves("正在查询……", false);
    TextUploadTips->activate(!isDownLoad);
    // The server's state lies beside the saves, under the name that the script `play` gives it.
    TextUploadTips->need<Text>().set(game.isInTapTap ? "换设备前请先上传，再在新设备上下载"  // there the account goes along
                                                     : "存档坏了，可在登录界面点“云存档”找回。\n换电脑时，请把下面的文件夹带走，\n连同它旁边名字以 xianxia-server 开头的文件：\n" + settings.folder);
    btnUndo->object().activate(isDownLoad && FileDataStorageHelper::isExist(cloudSaver::kBefore));
    wait();
    askForInfo();
}

void panelCloud::askForInfo() {
    askCloud(*this, [this](const CloudInfo& info, std::optional<bool> fromElsewhere) { isAnothers = fromElsewhere.value_or(false), showInfo(info); });
}

void panelCloud::showInfo(const CloudInfo& info) {
    busy = false;
    hideADLoading();
    if (info.state == CloudInfo::State::Unreachable) {  // the panel goes on asking until the line is back
        constexpr float kPause = 2;
        btnDo->pressable = false;
        showSaves(kNoServer, false);
        tips = "正在自动重连，请稍候";
        return after(kPause, [this] { askForInfo(); });
    }
    const bool there = info.state == CloudInfo::State::There;
    yunCloudLv = info.lv;
    yunSavedAt = info.savedAt;
    btnDo->pressable = there || !isDownLoad;
    showSaves(there ? datedName(info.lv, double(info.savedAt) * 1000) : "尚无", there && (game.lv > 0 || !isDownLoad));
}

void panelCloud::showSaves(const std::string& cloud, bool replaces) {
    const auto replaced = [replaces](const char* words) { return std::string(replaces ? words : ""); };
    tips = replaced(isDownLoad ? "下载后将覆盖本地存档" : isAnothers ? "云端存档来自另一台设备，上传后将被覆盖" : "上传后将覆盖云端存档");
    if (isDownLoad) {
        txt1->set("云存档信息：" + cloud);
        txt2->set("本地存档" + replaced("（下载后被覆盖）") + "：" + localName());
    } else {
        txt1->set("本地存档信息：" + realmName(game.lv));  // no date: it is being played
        txt2->set("云存档" + replaced("（上传后被覆盖）") + "：" + cloud);
    }
}

void panelCloud::transfer() {
    addTodayCloundTimes();
    if (isDownLoad) return download();
    if (yunCloudLv > farthestRealm(game)) return iconfimTimes = 0, confimPanel->activate(true);
    if (yunCloudLv == 0 || !saveHasLoss()) return upload();
    askAfterLoss();
}

void panelCloud::askAfterLoss() {
    showConfimPanel("云端的存档可能比本地的更完整，上传后将被覆盖，无法找回。仍要上传吗？", [panel = Ref<panelCloud>(this)] { panel->upload(); });
}

// A save that has come further is only given up after many a question.
void panelCloud::confirm() {
    constexpr int kQuestions = 10;                     // the words on btnOKConfimPanel name it, too
    confimPanel->activate(false);
    if (iconfimTimes >= kQuestions) return upload();
    ++iconfimTimes;
    confimPanel->activate(true);                       // it comes in again, so that each question is seen to be a new one
}

// ---- Up, and down ------------------------------------------------------------------------------------------------------------

void panelCloud::upload() {
    wait();
    uploadSave(*this, [this](Upload how) {
        const bool withCave = FileDataStorageHelper::isExist(PlayerData::saveString);
        switch (how) {
            case Upload::FoundLoss: return busy = false, hideADLoading(), askAfterLoss();
            case Upload::Done: return settleLoss(), end(withCave ? "数据上传到云端成功\n洞府数据上传到云端成功" : "数据上传到云端成功", true);
            default: return end(whyNotUploaded(how), false);
        }
    });
}

// Both copies must have come, whole and from one upload, before anything of the player's own is replaced.
void panelCloud::download() {
    static constexpr char kFailed[] = "数据从云端下载失败，稍后再重试";
    wait();
    MyWebRequest::DownCloud(*this, [this](const std::string& reply) {
        if (reply == "error" || reply::has(reply, "no_info_data")) return end(kFailed, false);
        std::optional<cloudSaver> saved;
        try {
            saved = cloudSaver::convertToCloudSave(reply);
        } catch (const Failure& failure) {
            Log::error(std::string("cloud save: ") + failure.what());
            return end(cloudRefused, false);
        }
        MyWebRequest::DownDongFuCloud(*this, [this, saved = *saved](const std::string& cave) {
            if (cave == "error") return end(kFailed, false);
            MyWebRequest::GetCloudVersion(*this, [this, saved, cave](const std::string& version) {
                const int64_t savedAt = readCloudVersion(version).savedAt;
                if (!savedAt) end(kFailed, false);
                else if (std::exchange(yunSavedAt, savedAt) == savedAt) restore(saved, cave);
                else download();                       // another device has sent its own meanwhile
            });
        });
    });
}

static void replaceSave(const cloudSaver& saved, std::optional<PlayerData> cave, bool takesBack = false) {
    saved.convertToGame(takesBack);
    if (!cave) return FileDataStorageHelper::DeleteSavedData(PlayerData::saveString);
    bringBackMoments(*cave);
    FileDataStorageHelper::SaveData(PlayerData::saveString, *cave);
}

void panelCloud::restore(cloudSaver saved, const std::string& cave) {
    static constexpr int kRabbitAward = 4, kRabbitLevel = 15;  // the stage whose chest brings the jade rabbit; its level
    std::optional<PlayerData> home;
    std::string misfits = saved.fitToTables();
    try {
        if (!reply::has(cave, "no_dongfu_data")) home = wholeFromJson<PlayerData>(cave, PlayerData::saveString);
        if (home && fitToRules(*home)) misfits += "“洞府”";
    } catch (const Failure& failure) {
        Log::error(std::string("cave of the cloud: ") + failure.what());
        return end(cloudRefused, false);
    }
    const auto replace = [panel = Ref<panelCloud>(this), savedAt = yunSavedAt, saved, home] {
        replaceSave(saved, home);
        AnyDeal::downloaded(saved.mark.value_or(""), saved.took.value_or(""));
        knowCloudCopy(savedAt);
        settleLoss();
        // The rabbit's level is set here, too. "yutuLv" is read only where the file with the pets is lost.
        if (saved.dicGetStageAward.has(kRabbitAward)) myPlayerPrefs::SetInt("yutuLv", kRabbitLevel);
        panel->end(home ? "数据从云端下载成功\n洞府数据从云端下载成功" : "数据从云端下载成功", true);
    };
    if (misfits.empty()) return replace();
    // An honest save may name a row that the tables have lost: refusing it outright would lock its owner out.
    busy = false;
    hideADLoading();
    showConfimPanel("云存档的" + misfits + "中有无效的内容。要修正后覆盖本地存档吗？取消则当前进度不变。", replace);
}

// The save that gives way is kept in its turn, so this can be undone, too.
void panelCloud::undo() {
    if (busy) return showTips("仍在等候云端的答复，请稍候");
    std::optional<cloudSaver> before = FileDataStorageHelper::LoadData<cloudSaver>(cloudSaver::kBefore);
    if (!before || before->lv < 1) return btnUndo->object().activate(false);  // damaged, of which the load has told him
    before->fitToTables();
    showConfimPanel("换回下载前的备份存档吗？当前存档会留作备份。\n备份存档：" + datedName(before->lv, before->lastCalTick), [panel = Ref<panelCloud>(this), before] {
        replaceSave(*before, FileDataStorageHelper::LoadData<PlayerData>(cloudSaver::kCaveBefore), true);
        panel->end("已换回下载前的存档", true);
    });
}
