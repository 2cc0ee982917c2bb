/*
 * Keeps the player's progress on disk, as enciphered record files plus a set of preferences, and
 * reads it back into `game`. openSaves() opens the folder; LoadGameData() or NewGameStart() then
 * fills `game` and marks it as loaded, and until then no record of it is written. The save
 * functions mostly set flags, and saveFrame() does the work, writing the records whose checksum
 * has changed. A record that cannot be read comes back from the copy of the last start, else from
 * whatever parts still fit, else blank. What went wrong gathers in lists that saveWarnings() turns
 * into texts for the player.
 */
#include "state/Saves.h"
#include "config/Items.h"
#include "config/SD.h"
#include "config/Talisman.h"
#include "core/pure/Global.h"
#include "engine/base/Log.h"
#include "engine/data/Cipher.h"
#include "engine/data/Preferences.h"
#include "engine/data/Store.h"
#include "state/Counters.h"
#include "state/GameClock.h"
#include "state/GameRuning.h"
#include "state/Moments.h"
#include "state/OnDisk.h"
#include "state/records/PlayerData.h"
#include <filesystem>
#include <variant>

namespace {

// ---- What is saved -------------------------------------------------------------------------------------------------

// A saved field of GameRuning stands in one of these lists: records in files of their own, all else in the preferences. Two do not:
// strOpenHero, which saveProfile() enciphers, and bCloseShouDongUpgrade, which its switch saves.

struct File {
    // Names the file, see pathOf(), and the mark in the preferences, see markOf(). Another key
    // would make the old file look as if it had never been saved.
    std::string key;
    const char* name;     // as the player knows it
    const char* missing;  // logged when there is no file
    // This one, `read` and `clear` work on the global `game`.
    std::string (*json)();
    void (*read)(std::string_view json);
    void (*clear)();
    // Takes the player as an argument, because the rules also run on a GameRuning that is not
    // `game`, see fitToTables().
    uint64_t (*checksum)(const GameRuning&);
    uint64_t written = 0;  // checksum of what the file holds; 0 not known
};

// The member is a template argument, not a parameter, so the lambdas capture nothing and can
// become the plain function pointers of File.
template <auto member>
File file(std::string key, const char* name, const char* missing) {
    using T = std::remove_reference_t<decltype(game.*member)>;
    // A text that yields no record gives a default one. `written` keeps its 0, so the first save
    // after the start writes the file.
    return {key, name, missing, [] { return toJson(game.*member); },
            [](std::string_view json) { game.*member = wholeFromJson<T>(json, "the file").value_or(T{}); },
            [] { game.*member = {}; },
            [](const GameRuning& player) { return checksumOf(player.*member); }};
}

// Has a name because unsavedRecords() must recognise this record too.
constexpr char kChapters[] = "chapterData";

// One entry here is enough for a record to be loaded, saved, checked by the rules, cleared by a
// new game and copied at each start. The unfinished battle is the exception: it is written only on
// request and has no copy.
List<File> files{
    file<&GameRuning::dicShenBin>("shenbinData", "神兵", "缓存中不存在shenbiu数具"),
    file<&GameRuning::dicHeroMingZuo>("HeroMingZuo", "命座", "缓存中不存在HeroMingZuo数据"),
    file<&GameRuning::dicGongFa>("gongfaData", "观星", "缓存中不存在gongfa数据"),
    file<&GameRuning::dicHcTujian>("hechengData", "合成图鉴", "缓存中不存在合成图鉴数据"),
    file<&GameRuning::dicHeroSelectSkin>("dicHeroSelectSkin", "皮肤", "缓存中不存在皮肤数据"),
    file<&GameRuning::dicZhuangBei>("zhuangbeiData", "装备", "缓存中不存在zhuangbei数据"),
    file<&GameRuning::dicGetStageAward>("stageAwardData", "关卡奖励", "缓存中不存在dicGetStageAward数据"),
    file<&GameRuning::dicCaiLiao>("CaiLiaoData", "材料", "缓存中不存在CaiLiao数据"),
    file<&GameRuning::dicPerDayDoData>("dicPerDayDoData", "每日计数", "缓存中不存在dicPerDayDoData数据"),
    file<&GameRuning::dicJuQingEvent>("dicJuQingEvent", "剧情", "缓存中不存在dicJuQingEvent数据"),
    file<&GameRuning::danyaoSys>(DanYaoSystem::saveString, "丹药与符法", "缓存中不存在DanYaoSystem数据"),
    file<&GameRuning::SmShopData>(smShopData::saveString, "坊市", "缓存中不存在SmShopData数据"),
    file<&GameRuning::zongMenData>(zongMenData::saveString, "宗门", "缓存中不存在zongMenData数据"),
    file<&GameRuning::benMingData>(benMingData::saveString, "本命法宝", "缓存中不存在benMingData数据"),
    file<&GameRuning::huanjingdata>(huanjingData::saveString, "活动", "缓存中不存在huanjingData数据"),
    file<&GameRuning::NPCData>(npcData::saveString, "弟子", "缓存中不存在npcData数据"),
    file<&GameRuning::petData>(petInfo::saveString, "灵兽", "缓存中不存在petData数据"),
    file<&GameRuning::dicChapterData>(kChapters, "章节", "缓存中不存在chapterData数据"),
    file<&GameRuning::recoveing>(recoveFightStage::saveString, "未完成的战斗", "缓存中不存在Recoveing数据"),
};

// A number among the preferences. Old saves and new games may differ: without its key `lv` loads
// as 0, but a new game starts it at 1; `tili` likewise loads as 0 and starts at 60.
struct Number {
    const char* key;
    std::variant<int GameRuning::*, int64_t GameRuning::*, double GameRuning::*> field;
    double absent = 0;  // without the key
    double fresh = 0;   // of a new game; a tick of 1 means never, as 0 does
};
// saveProfile() writes the whole table each time, and profileChecksum() covers it for the rules.
// The key is what stands on the disk, so a renamed one would load as `absent`.
const Number kNumbers[]{
    {"lv", &GameRuning::lv, 0, 1},
    {"gas", &GameRuning::gas},
    {"tili", &GameRuning::tili, 0, 60},
    {"lastCalTick", &GameRuning::lastCalTick},
    {"lastCalTiliTick", &GameRuning::lastCalTiliTick},
    {"lastShareTick", &GameRuning::lastShareTick, 0, 1},
    {"money", &GameRuning::money},
    {"infiWaPian", &GameRuning::infiWaPian},
    {"stageId", &GameRuning::curStageID, 1, 1},
    {"addShenshi", &GameRuning::addShenshi},
    {"lingshi", &GameRuning::lingshi},
    {"totalKill", &GameRuning::totalKill},
    {"todayKill", &GameRuning::todayKill},
    {"todayActivePoint", &GameRuning::todayActivePoint},
    {"todayActiveIndex", &GameRuning::todayActiveIndex},
    {"lasttodayTick", &GameRuning::lasttodayTick, 0, 1},
    {"choukaADFu1TodayNum", &GameRuning::choukaADFu1TodayNum},
    {"choukaADFu2TodayNum", &GameRuning::choukaADFu2TodayNum},
    {"lasttodayFu1Fu2Tick", &GameRuning::lasttodayFu1Fu2Tick, 1, 1},
    {"totalJINGKill", &GameRuning::totalJINGKill},
    {"todayJINGKill", &GameRuning::todayJINGKill},
    {"totalBOSSKill", &GameRuning::totalBOSSKill},
    {"todayBOSSKill", &GameRuning::todayBOSSKill},
    {"lastQianDaoTick", &GameRuning::lastQianDaoTick, 0, 1},
    {"lastQianDaoMonthTick", &GameRuning::lastQianDaoMonthTick, 0, 1},
    {"lastTaskTick", &GameRuning::lastTaskTick, 0, 1},
    {"totalTupo", &GameRuning::totalTupo},
    {"todayTupo", &GameRuning::todayTupo},
    {"lasttodayTupoTick", &GameRuning::lasttodayTupoTick},
    {"totalAD", &GameRuning::totalAD},
    {"todayAD", &GameRuning::todayAD},
    {"totalChouKa", &GameRuning::totalChouKa},
    {"todayChouKa", &GameRuning::todayChouKa},
    {"totalShengBinShengJI", &GameRuning::totalShengBinShengJI},
    {"todayShengBinShengJI", &GameRuning::todayShengBinShengJI},
    {"lasttodayADTick", &GameRuning::lasttodayADTick},
    {"lasttodayChouKaTick", &GameRuning::lasttodayChouKaTick},
    {"lasttodayShengBinShengJI", &GameRuning::lasttodayShengBinShengJI},
    {"totalTongGuan", &GameRuning::totalTongGuan},
    {"todayTongGuan", &GameRuning::todayTongGuan},
    {"lasttodayTongGuanTick", &GameRuning::lasttodayTongGuanTick},
    {"todayGetWaPianOnWuJing", &GameRuning::todayGetWaPianOnWuJing},
    {"lasttodayWuJingWaPianGetTick", &GameRuning::lasttodayWuJingWaPianGetTick},
    {"todayMaxInfiTime", &GameRuning::todayMaxInfiTime},
    {"lasttodayInfiTick", &GameRuning::lasttodayInfiTick, 0, 1},
    {"qiandaoNum", &GameRuning::qiandaoNum},
    {"qiandaoMonthNum", &GameRuning::qiandaoMonthNum},
    {"onlyID", &GameRuning::onlyID, 1, 1},
    {"lastFreeChoukaTick", &GameRuning::lastFreeChoukaTick},
    {"lastFreeChoukaMoneyTick", &GameRuning::lastFreeChoukaMoneyTick},
    {"zhengdong", &GameRuning::zhengdong},            // a new game switches this option and the next two off
    {"jieneng", &GameRuning::jieneng},
    {"closeHP", &GameRuning::closeHp},
};
// openSaves() loads these and saveFrame() writes them when a save is asked for, even before a
// player is loaded. They are outside kNumbers, so neither LoadGameData() nor the rules' checksum
// touches them.
const Number kOptions[]{  // known before the player enters, and kept by a new game
    {"shenyin", &GameRuning::shenyinSet, 1},
    {"yinxiao", &GameRuning::yinxiaoSet, 1},
    {"speedSelectEntries", &GameRuning::speedSelectEntries},
    {"skillBulletAlpha", &GameRuning::skillBulletAlpha},
};

// The same for texts: `absent` without the key, `fresh` in a new game. `openSkill` loads as empty
// from a save that lacks it, but a new game starts with "3".
struct Words {
    const char* key;
    std::string GameRuning::*field;
    const char* absent;
    const char* fresh;
};
const Words kWords[]{
    {"openSkill", &GameRuning::strOpenSkill, "", "3"},
    {"strTodayTaskList", &GameRuning::strTodayTaskList, "", ""},
    {"strTaskachievement", &GameRuning::strTaskachievement, "", ""},
    {"strShenBinEquip", &GameRuning::strShenBinEquip, "0,0,0,0,0,0", "0,0,0,0,0,0"},
};

// ---- State ---------------------------------------------------------------------------------------------------------

constexpr char kAccount[] = "UUID";
// unseal() tries this id second, so a text still enciphered under it can be opened.
constexpr char kOtherAccount[] = "UUID_other";  // what the id was before the last change
constexpr char kLoss[] = "recordLost";          // 1: see saveHasLoss
constexpr char kCopy[] = "-copy";               // ends the key of a record's copy; see copyRecords
constexpr char kAccountFile[] = "account";      // the id once more: without it neither records nor cloud could be opened
constexpr char kProfile[] = "角色";             // the preferences, as the player knows them

// All that lives from openSaves() to closeSaves(). The preferences are built on the store, so the
// store must be declared first: members are made in the order of their declaration.
struct Open {
    explicit Open(const std::string& folder) : store(folder), preferences(store) {}
    Store store;
    Preferences preferences;
    bool loaded = false;                        // until then the files know more than `game`
    bool asked = false, snapshotAsked = false;  // to save, in this frame
    bool failing = false;                       // as the player was told
    std::function<void()> also;                 // see saveAlso
};
// Empty while no folder is open. The public functions test it: setters then do nothing and getters
// give their default.
std::optional<Open> open;

constexpr double kNpcPause = 3;  // s of play between two writes of the disciples that can wait
// The time of gameClock.flyTimes at the last delayed write of the disciples.
double npcSaved = 0;
// The disciples have changed, but nobody has asked for an immediate write.
bool npcWaits = false;

// ---- What the player is told ---------------------------------------------------------------------------------------

List<std::string> warnings;
List<std::string> unreadable, gone, restored, misfits;  // records by name; many make one warning

// Repeated trouble with one record gives one line. After saveWarnings() has emptied a list, the
// same name can enter it again.
void addOnce(List<std::string>& list, std::string text) {
    if (!list.contains(text)) list.add(std::move(text));
}

// Three names are listed in full; of five, the first three are followed by “等5项”, which gives the
// total.
std::string listed(const List<std::string>& names) {
    constexpr int kMostNamed = 3;
    std::string text;
    for (int i = 0; i < std::min(names.count(), kMostNamed); ++i) text += "“" + names[i] + "”";
    return names.count() > kMostNamed ? text + "等" + std::to_string(names.count()) + "项" : text;
}

void tellFailure() {
    const bool failing = open->store.failing();
    // Stores the new state and compares it with the old, so only a change is told: a hundred
    // failing frames in a row give one warning, and the recovery gives another.
    if (std::exchange(open->failing, failing) == failing) return;
    addOnce(warnings, failing ? "存档写入失败，新的进度尚未保存。请检查存储空间和写入权限，游戏会自动重试。" : "存档已恢复写入，进度已保存。");
}

// ---- Cipher --------------------------------------------------------------------------------------------------------

constexpr char kMark[] = "aes_";                // before what is enciphered; a reader finds it anywhere. A text without it is plain

// The cipher takes 16, 24 or 32 bytes. An id that the game made itself has 36 characters, 32 without its dashes.
std::string keyOf(std::string_view account) {
    const auto fits = [](std::string_view key) { return key.size() == 16 || key.size() == 24 || key.size() == 32; };
    std::string key(account);
    // A fitting id is used as it stands, dashes included; they are taken out only when the length
    // does not fit.
    if (fits(key)) return key;
    std::erase(key, '-');
    // The hash is made of the id as given, not of the text without dashes. Any change here would
    // leave the files of such accounts unreadable.
    return key.size() == 32 ? key : cipher::sha256(account);
}

// Gives the mark followed by hex digits. Empty content stays empty, and unseal() passes it on as
// plain text.
std::string sealed(std::string_view content, std::string_view account) {
    if (content.empty()) return {};                    // once open, it could not be told from what is damaged
    return kMark + AESUtils::Encrypt(content, account);
}

// Hands the plain text to `read`, which throws when it makes no sense.
void unseal(std::string_view stored, const std::function<void(std::string_view)>& read) {
    const size_t mark = stored.find(kMark);
    if (mark == stored.npos) return read(stored);
    // What stood before the mark is joined to what follows it: "12aes_34" gives "1234". The 1 is
    // taken off because sizeof counts the closing zero of kMark.
    const std::string secret = std::string(stored.substr(0, mark)) + std::string(stored.substr(mark + sizeof kMark - 1));
    std::string reason = "it belongs to another account or is damaged";
    // The present id comes first, then the one before the last change.
    for (const std::string& account : {accountId(), myPlayerPrefs::GetString(kOtherAccount)}) {
        const std::string plain = AESUtils::Decrypt(secret, account);
        // sealed() never enciphers an empty text, so an empty result means that this id does not
        // open it.
        if (plain.empty()) continue;
        // A wrong id may by chance give bytes that look deciphered; `read` then throws and the
        // next id is tried. So `read` may be called twice, and must not rely on being the first
        // call.
        try {
            return read(plain);
        } catch (const Failure& failure) {
            reason = failure.what();
        }
    }
    throw Failure(reason);
}

// ---- Profile -------------------------------------------------------------------------------------------------------

void save(const Number& number) {
    std::visit([&](auto field) {
        const auto value = game.*field;
        // `value` is const, so the type to compare with is const int. Without the const each int
        // would take the other branch.
        if constexpr (std::is_same_v<decltype(value), const int>) myPlayerPrefs::SetInt(number.key, value);
        else myPlayerPrefs::SetDouble(number.key, double(value));  // exact up to 9e15
    }, number.field);
}

// Reads each kind as a double, then brings it to the type of the field.
void load(const Number& number) {
    const double value = myPlayerPrefs::GetDouble(number.key, number.absent);
    std::visit([&](auto field) {
        using T = std::remove_reference_t<decltype(game.*field)>;
        if constexpr (std::is_integral_v<T>) game.*field = toWhole<T>(value);
        else game.*field = value;
    }, number.field);
}

// Takes all values from `game` without looking for changes. The list of heroes is the one text
// here that is enciphered, under the present id.
void saveProfile() {
    for (const Number& number : kNumbers) save(number);
    for (const Words& words : kWords) myPlayerPrefs::SetString(words.key, game.*words.field);
    myPlayerPrefs::SetString("openHero", sealed(game.strOpenHero, accountId()));
}

void loadProfile() {
    game.bCloseShouDongUpgrade = myPlayerPrefs::GetInt("bCloseShouDongUpgrade") == 1;
    for (const Number& number : kNumbers) load(number);
    for (const Words& words : kWords) game.*words.field = myPlayerPrefs::GetString(words.key, words.absent);
    // Cleared first, so that a list that cannot be read leaves no heroes of the player loaded
    // before.
    game.strOpenHero.clear();
    const std::string heroes = myPlayerPrefs::GetString("openHero");
    try {
        unseal(heroes, [](std::string_view plain) {
            // Works as the test of the right id: "1,3,12" passes, while the gibberish of a wrong
            // one throws and makes unseal() try the other.
            if (plain.find_first_not_of("0123456789,") != plain.npos) throw Failure("no list of heroes");
            game.strOpenHero = plain;
        });
    } catch (const Failure& failure) {
        Log::error(std::string("openHero: ") + failure.what());
        // The next saveProfile() writes over `openHero`, so the unreadable text is kept under a
        // key of its own.
        myPlayerPrefs::SetString("openHero.bad", heroes);
        addOnce(unreadable, "已解锁英雄");
        myPlayerPrefs::SetInt(kLoss, 1);
    }
}

const char* nameOf(std::string key) {
    // The key of a copy gets the name of its record. Without the ending, find() gives npos and the
    // key stays whole.
    key = key.substr(0, key.find(kCopy));
    for (const File& file : files)
        if (file.key == key) return file.name;
    if (key.starts_with("beforeCloud")) return "下载前备份";
    static const Dict<std::string, const char*> others{  // files that hold no member of GameRuning: Owed.h, Snapshot.h, Deal.cpp, Cloud.h
        {kProfile, kProfile}, {PlayerData::saveString, "洞府"}, {"owedData", "战斗奖励"}, {"damageSoFar", "未结算的战果"}, {"dealData", "未结的领取与购买"}, {"missedDeals", "待补发的领取与购买"},
        {"dealsSinceUpload", "上传后的领取与购买"}};
    return others.get(key, "其他");
}

std::string pathOf(const std::string& key) { return key + ".txt"; }
std::string markOf(const std::string& key) { return "has." + key; }  // in the preferences, while there should be such a file

// The records that last, and that the cloud keeps too.
List<std::string> lastingRecords() {
    // The cave is not a member of GameRuning and so is added by hand. The unfinished battle is
    // left out: it gets no copy, and its loss does not count as a loss of progress.
    List<std::string> keys{PlayerData::saveString};
    for (const File& file : files)
        if (file.key != recoveFightStage::saveString) keys.add(file.key);
    return keys;
}

void noteLoss(const std::string& key, List<std::string>& told) {
    // Only a lasting record raises the flag that saveHasLoss() reads; the player is told of the
    // others too, by name.
    if (lastingRecords().contains(key)) myPlayerPrefs::SetInt(kLoss, 1);
    addOnce(told, nameOf(key));
}

// Each start copies the records that it could read: one that is found damaged at the next comes back from there.
void copyRecords() {
    // Copies the stored text as it is, still enciphered. A record without a file keeps its earlier
    // copy.
    for (const std::string& key : lastingRecords())
        if (const auto stored = open->store.get(pathOf(key))) open->store.put(pathOf(key + kCopy), *stored);
    open->preferences.keepStart();
}

bool readCopy(const std::string& key, const std::function<void(std::string_view json)>& read) {
    const std::optional<std::string> stored = open->store.get(pathOf(key + kCopy));
    // Without a copy the caller has to go on to its next resort.
    if (!stored) return false;
    try {
        unseal(*stored, read);
    } catch (const Failure& failure) {
        Log::error(key + kCopy + ": " + failure.what());
        return false;
    }
    // Put back only after the read has succeeded, so a damaged copy never takes the place of the
    // record.
    open->store.put(pathOf(key), *stored);
    // loadJson() took the mark away before it came here; without it, a later disappearance of the
    // file would go unnoticed.
    open->preferences.setInt(markOf(key), 1);
    noteLoss(key, restored);
    return true;
}

// An older game, or a fault of one, may have left a value of a wrong kind in an otherwise sound record.
bool salvage(std::string_view stored, const std::function<void(std::string_view json)>& read) {
    try {
        // Needs its name: a temporary would be gone before unseal() runs.
        const record::Salvage allThatFits;
        unseal(stored, read);
        return true;
    } catch (const Failure& failure) {
        Log::error(std::string("nothing of it can be used: ") + failure.what());
        return false;
    }
}

void touched(const std::string& key) {  // the file is no longer what saveFrame() wrote
    // With 0 the checksum counts as not known, so the next save writes the record again even if
    // `game` has not changed.
    for (File& file : files)
        if (file.key == key) file.written = 0;
}

void saveChangedRecords(bool withSnapshot) {
    for (File& file : files) {
        // A battle in progress would otherwise be written at each ordinary save; it waits for
        // saveRecoveing().
        if (file.key == recoveFightStage::saveString && !withSnapshot) continue;
        // Compares contents, so nobody has to report which record was changed: any request to save
        // finds them all.
        const uint64_t now = file.checksum(game);
        if (now == file.written) continue;
        FileDataStorageHelper::saveJson(file.key, file.json());
        // Must follow saveJson(), which calls touched() and so sets this to 0.
        file.written = now;
    }
}

void saveOpenRecord() {
    try {
        if (open->also) open->also();
    } catch (const Failure& failure) {               // the player must still be saved
        Log::once(Log::Level::Error, std::string("saveAlso: ") + failure.what());
    }
}

// ---- The check -----------------------------------------------------------------------------------------------------

uint64_t profileChecksum(const GameRuning& player) {
    // Serves only to compare two states within one run, before and after the rules.
    Checksum all;
    for (const Number& number : kNumbers) std::visit([&](auto field) { all.add(player.*field); }, number.field);
    for (const Words& words : kWords) all.add(player.*words.field);
    all.add(player.strOpenHero);
    return all.sum;
}

// Runs the rules, and gives the keys of the files that they changed; kProfile stands for the preferences.
List<std::string> misfitsOf(GameRuning& player) {
    // Compares the checksum of each record before and after all rules. This tells which records
    // were changed, but not by which rule.
    const auto checksums = [&] {
        Dict<std::string, uint64_t> all{{kProfile, profileChecksum(player)}};
        for (const File& file : files) all[file.key] = file.checksum(player);
        return all;
    };
    const Dict<std::string, uint64_t> before = checksums();
    // What a rule changed before it threw still shows in the second checksums.
    for (const auto rule : SaveRule<GameRuning>::all()) {
        try {
            rule(player);
        } catch (const Failure& failure) {           // the others must still run
            Log::error(std::string("a rule of the save failed: ") + failure.what());
        }
    }
    List<std::string> keys;
    for (const auto& [key, sum] : checksums())
        if (sum != before.at(key)) keys.add(key);
    return keys;
}

void fitLoadedPlayer() {
    for (const std::string& key : misfitsOf(game)) {
        // The file still holds what was loaded, since the rules have changed only memory. It must
        // be copied before the next save writes over it.
        if (key != kProfile) FileDataStorageHelper::keepMisfit(key);
        else open->preferences.copyAside(), addOnce(misfits, kProfile);
    }
}

}  // namespace

std::string fitToTables(GameRuning& player) {
    List<std::string> names;
    // Unlike fitLoadedPlayer() it keeps nothing aside and only names what was changed; the text is
    // empty when all fitted.
    for (const std::string& key : misfitsOf(player)) names.add(nameOf(key));
    return listed(names);
}

// ---- Opening and writing ----------------------------------------------------------------------------------------------

void openSaves(const std::string& folder) {
    // A folder still open is written out and let go first.
    closeSaves();
    open.emplace(folder);
    const Preferences::Found found = open->preferences.found();
    if (found == Preferences::Found::Mended) addOnce(warnings, "“角色”的存档有一份已损坏，已用备份恢复，进度没有丢失。");
    const std::string id = accountId(), spare = open->store.get(kAccountFile).value_or("");
    // The id is lost when the preferences have none but its own file does. If both are empty there
    // was no id yet, and nothing is told. If both are set and differ, the preferences win and the
    // file is brought up to date.
    const bool idLost = id.empty() && !spare.empty();
    // Set directly: SetString() would pass this key to changeAccountId(), which enciphers all
    // records anew.
    if (idLost) open->preferences.setText(kAccount, spare);
    else if (id != spare) open->store.put(kAccountFile, id);
    const bool older = found == Preferences::Found::Older;
    // Mended does not count here: nothing was lost, so the flag for the cloud stays as it is.
    if (idLost || older || found == Preferences::Found::Damaged) {
        addOnce(warnings, std::string("“角色”的存档已损坏或丢失，") + (older ? "已用上次启动时的备份恢复，可能缺少其后的进度。" : "进度可能有误。") +
                              "如有云存档，可在登录界面下载。");
        myPlayerPrefs::SetInt(kLoss, 1);
    }
    Global::accountId = accountId();
    for (const Number& option : kOptions) load(option);
}

bool closeSaves() {
    // Must come before the reset, which takes the store and any flags still set with it.
    const bool written = flushSaves();
    open.reset();
    // These checksums describe files of the folder just closed. Kept, they could make the next
    // folder miss a record whose content happens to be equal.
    for (File& file : files) file.written = 0;
    npcWaits = false;
    npcSaved = 0;
    return written;
}

void saveFrame() {
    if (!open) return;
    // Written at 10 s, disciples that wait are left alone at 12.5 s and written at 13.1 s.
    // saveNpcData(true) ends the waiting and sets `asked`, which the next line picks up.
    if (npcWaits && gameClock.flyTimes - npcSaved > kNpcPause) saveNpcData(true), npcSaved = gameClock.flyTimes;
    // The flags are cleared before the work starts, so a request made during it, as by the
    // function of saveAlso(), stands for the next frame.
    const bool asked = std::exchange(open->asked, false), snapshot = std::exchange(open->snapshotAsked, false);
    if (asked)
        for (const Number& option : kOptions) save(option);
    // Nothing of `game` is written before it is loaded, for a blank one would replace the files.
    // Any change in the preferences or the store also brings the player along, so that what goes
    // to disk together belongs together.
    if (open->loaded && (asked || snapshot || open->preferences.changed() || open->store.changed())) {
        saveOpenRecord();
        saveProfile();
        saveChangedRecords(snapshot);
        // saveChangedRecords() has just covered the disciples too.
        npcWaits = false;
    }
    // Runs in each frame, loaded or not: preferences such as the options must reach the disk even
    // on the login screen.
    open->preferences.frame();
    open->store.frame();
    tellFailure();
}

bool flushSaves() {
    if (!open) return true;
    // Turns the delayed write into a request, which saveFrame() then meets at once.
    if (npcWaits) saveNpcData(true);
    saveFrame();
    return open->store.flush();
}

// Belongs with isOnDisk(): keep the round of a change and ask later whether it is held. With no
// folder open there is nothing to wait for, so that answer is true.
uint64_t saveRound() { return open ? open->store.round() : 0; }
bool isOnDisk(uint64_t round) { return !open || open->store.holds(round); }

// Finds records that were changed while nobody asked for a save. The list is empty during a fight
// and while a save is already asked for, since a difference is then expected.
List<std::string> unsavedRecords() {
    List<std::string> keys;
    if (!open || !open->loaded || open->asked || game.fightCtrl) return keys;
    for (const File& file : files) {
        // These may differ rightly: the battle is written only on request, and disciples may be
        // waiting for their pause.
        const bool later = file.key == recoveFightStage::saveString || file.key == kChapters || (npcWaits && file.key == npcData::saveString);
        // With `written` at 0 there is nothing to compare with, so the record is not reported.
        if (!later && file.written && file.checksum(game) != file.written) keys.add(file.key);
    }
    return keys;
}

// Makes one text of each list and empties it, so a second call adds nothing new. The result is a
// reference to the list itself, so the caller can remove what it has shown.
List<std::string>& saveWarnings() {
    // The sentence on the cloud is added only while the loss flag stands; losing just the
    // unfinished battle does not raise it.
    const auto cloud = [] { return saveHasLoss() ? "云存档不会被自动覆盖，可在登录界面下载。" : ""; };
    if (!unreadable.empty())
        addOnce(warnings, listed(std::exchange(unreadable, {})) + "的存档已损坏，无法读取，将从空白记录继续。损坏的文件已另外保留。" + cloud());
    if (!restored.empty())
        addOnce(warnings, listed(std::exchange(restored, {})) + "的存档已损坏或丢失，已用上次启动时的备份恢复，可能缺少其后的进度。" + cloud());
    if (!gone.empty()) addOnce(warnings, listed(std::exchange(gone, {})) + "的存档文件已丢失，将从空白记录继续。" + cloud());
    if (!misfits.empty())
        addOnce(warnings, listed(std::exchange(misfits, {})) + "的存档中有无效的内容，已修正，其余进度不受影响。原文件已另外保留。");
    return warnings;
}

// The flag lies in the preferences and so outlasts a restart, until settleLoss() removes it.
bool saveHasLoss() { return myPlayerPrefs::GetInt(kLoss) == 1; }
void settleLoss() {
    if (open) open->preferences.remove(kLoss);
}

// There is room for one function: a later call replaces the earlier one, and closeSaves() drops
// it. Without an open folder the call has no effect.
void saveAlso(std::function<void()> save) {
    if (open) open->also = std::move(save);
}

// ---- The player ----------------------------------------------------------------------------------------------------

static void askToSave() {
    // Just a flag, so many calls within a frame cost one write.
    if (open) open->asked = true;
}

// This and the functions below differ in name only: each lets saveFrame() write whatever has
// changed, not just the record it is named after.
void saveData() { askToSave(); }
void saveAccrual() { askToSave(); }
void SaveDanYaoSystem() { askToSave(); }
void SaveZongMenData() { askToSave(); }
void saveHuanJingData() { askToSave(); }
void saveBenMingData() { askToSave(); }
void SaveZhuangBei() { askToSave(); }
void SaveCaiLiao() { askToSave(); }
void SaveSmShopData() { askToSave(); }
void savePetData() { askToSave(); }
void savePerDayDoData() { askToSave(); }
void saveJuQingEvent() { askToSave(); }
void saveChapterData() { askToSave(); }
void saveRecoveing() {
    if (open) open->snapshotAsked = true;
}

void saveNpcData(bool justSave) {
    // With false the disciples are only noted as waiting, and saveFrame() writes them after the
    // pause or along with another save.
    npcWaits = !justSave;
    if (justSave) askToSave();
}

int getOnlyId(GameRuning& game) {
    // The raised counter must reach the disk, or the next start would give out the same number
    // again.
    askToSave();
    return game.onlyID++;
}

// Talismans of the old kind become one rune each, in the bag.
static void changeOldTalismans(GameRuning& game) {
    zongMenData& sect = game.zongMenData;
    // Ends here when there are none, or when an earlier load has already changed them.
    if (sect.dicFuFa.empty()) return;
    sect.dicEquipFuFa.clear();
    for (auto [number, loadout] : sect.dicEquipGongFa) loadout.dicEquipFuFa.clear();
    for (auto [talisman, owned] : sect.dicFuFa) {
        // A rune with id 12 gives item 600012. If no rune matches, the number stays 600000, and
        // the talisman becomes an item only if the table has that row.
        int item = 600000;             // plus the id of a rune: that rune in the bag
        for (const auto& [id, rune] : SD::fufa_fuwen_Dic) {
            if (rune.isSkill != talisman) continue;        // the id of an old talisman was its skill's
            item += id;
            break;
        }
        // An item without a row is skipped, and one that may be owned just once is not added to a
        // bag that has it.
        const Item* row = SD::Item_Dic.find(item);
        if (row && !(row->JustOnlyGetOne && game.dicCaiLiao.has(item))) ++game.dicCaiLiao[item];
    }
    // Emptied last; otherwise each load would give the runes again.
    sect.dicFuFa.clear();
}

// A relic that is worn is one of those owned; in the file it stands in both places.
static void joinRelics(DanYaoSystem& record) {
    for (auto [kind, worn] : record.equipJiuxiu_dic) {
        // There is no id of the single relic, so kind, level and effect must agree.
        const auto same = [&](const Shared<jiuxiuData>& owned) {
            return owned->config.id == worn->config.id && owned->curLv == worn->curLv &&
                   owned->curEffectType == worn->curEffectType;
        };
        const Shared<jiuxiuData>* found = nullptr;
        // Among equal relics the one marked as worn wins. With A unmarked and B and C marked, A is
        // found first, B replaces it, and C no longer does.
        for (const Shared<jiuxiuData>& owned : record.equipJiuxiu_Inventory)
            if (same(owned) && (!found || (owned->isEquip && !(*found)->isEquip))) found = &owned;
        // With no equal one in the inventory, the worn relic stays as it was read.
        if (found) worn = *found;
        worn->isEquip = true;
    }
}

// Each step leaves alone what is already in the new form, so it can run at every load.
void migrate(GameRuning& game) {
    changeOldTalismans(game);
    joinRelics(game.danyaoSys);
    npcData& disciples = game.NPCData;
    // Gives an id to disciples that have none. With `onlyid` at 7, two of them get 8 and 9, and
    // the counter stays at 9. Both lists share it, so no number is given twice.
    const auto number = [&](const List<Shared<npcInfo>>& list) {
        for (const Shared<npcInfo>& npc : list)
            if (npc->id <= 0) npc->id = ++disciples.onlyid;
    };
    number(disciples.listNpcDongFu);
    number(disciples.listNpc);
    disciples.SelectedMapId = std::max(disciples.SelectedMapId, 1);
}

static void countLogin() { addPerDayDoData(game, DayCounter::Logins, 1); }

bool LoadGameData() {
    // The tables must be there first: migrate() looks up items and runes in them.
    if (!open || !SD::loadIsOk) return false;
    saveFrame();                                       // what was changed since the last frame is read back below
    open->loaded = false;                              // should anything go wrong, the files stay as they are
    loadProfile();
    bool pets = false;
    for (const File& file : files) {
        // Cleared before the read, so that a record without a usable file is blank and not that of
        // the player loaded before.
        file.clear();
        const bool there = FileDataStorageHelper::loadJson(file.key, file.read);
        if (!there) Log::debug(file.missing);
        if (file.key == petInfo::saveString) pets = there;
    }
    if (game.recoveing.stageid == 0) game.recoveing = {};  // the rest is of a battle that is over
    bringBackMoments(game);
    // Comes before migrate(), so that the conversion of an old save is not told to the player as
    // invalid content.
    fitLoadedPlayer();
    // The open deals and the cave too, so that their damage is told now, with the rest.
    FileDataStorageHelper::loadJson("dealData", [](std::string_view json) { JsonText::parse(json, "dealData"); });
    // The cave is no member of `game`, so it is written back here, and only if something was
    // brought back.
    if (auto cave = FileDataStorageHelper::LoadData<PlayerData>(PlayerData::saveString); cave && bringBackMoments(*cave))
        FileDataStorageHelper::SaveData(PlayerData::saveString, *cave);
    // Has to wait for the loads: before them, a damaged file would be copied over the good copy.
    copyRecords();
    resetDayAtLoad(game);
    migrate(game);
    // Past stage 10 a player has the first two pets, even if he never opened the chest that brings them.
    if (pets && game.petData.yutuLv == 0 && game.petData.longLv == 0 && game.curStageID > 10)
        game.petData.yutuLv = game.petData.longLv = game.petData.index = 1;
    // Without a file of pets they are made from a level kept in the preferences.
    if (!pets) game.petData = petInfo::of(myPlayerPrefs::GetInt("yutuLv"));
    // From here on saveFrame() may write. The two requests that follow bring the corrected and
    // migrated player to disk.
    open->loaded = true;
    saveData();
    saveRecoveing();
    countLogin();
    return true;
}

// Indexed by the number of the guide, so the order must be that of GuidedBy.
static constexpr const char* kLastDone[] = {"yinDaoDone", "sectGuideDone"};  // by guide: where its last task done is kept

// Once met, a task stays done even if its condition fails later. Task 5 met is stored as 5 and
// from then on gives true. Task 6, not yet met, gives false and leaves the 5; once met it replaces
// it, so only the last one is remembered.
bool staysDone(GuidedBy guide, int task, bool isMet) {
    const char* done = kLastDone[int(guide)];
    if (myPlayerPrefs::GetInt(done) == task) return true;
    if (isMet) myPlayerPrefs::SetInt(done, task);
    return isMet;
}

void forgetSave() {
    if (!open) return;
    // Otherwise a record found missing or damaged later would come back from the game that was
    // given up.
    for (const std::string& key : lastingRecords()) open->store.remove(pathOf(key + kCopy));
    open->preferences.forgetStart();
    for (const char* done : kLastDone) myPlayerPrefs::SetInt(done, 0);
    for (const char* note : {"selectStageID", "selectHeroid", "selectSkillid", kUntold, kUntakenGas}) myPlayerPrefs::SetInt(note, 0);
}

void NewGameStart() {
    Log::debug("newGameStart");
    // Lets saveFrame() write even if no load has succeeded: the new game is meant to replace the
    // files.
    if (open) open->loaded = true;
    forgetSave();
    for (const File& file : files) file.clear();
    // Sets all but kOptions, which belong to the device's player and not to one game.
    for (const Number& number : kNumbers)
        std::visit([&](auto field) { game.*field = std::decay_t<decltype(game.*field)>(number.fresh); }, number.field);
    for (const Words& words : kWords) game.*words.field = words.fresh;
    // Stands in none of the tables, so it is set by hand.
    game.strOpenHero = "1";
    // Must follow the loop, which has just set both to 0.
    game.lastCalTick = game.lastCalTiliTick = DatetimeHelper::GetUtcMilliseconds();
    myPlayerPrefs::SetDouble("registerTime", game.lastCalTick);  // saves hold it, though nothing here reads it
    myPlayerPrefs::SetInt("new9999", 0);               // the first battle is still to be fought
    saveData();
    saveRecoveing();
    countLogin();                                      // the login counted at the load went with the old records
}

// ---- Account -------------------------------------------------------------------------------------------------------

std::string accountId() { return myPlayerPrefs::GetString(kAccount); }

// Enciphers all records anew for the new id. accountId() must give the old one until the files
// have been read, so the id itself changes only after them.
void changeAccountId(const std::string& id) {
    const std::string old = accountId();
    if (!open || id == old) return;
    FileDataStorageHelper::DeleteSavedData("dealsSinceUpload");  // the new id's cloud copy has missed none of them
    flushSaves();                                      // so that the folder lists every file
    // The names are gathered first, because the loop below writes into the folder that is being
    // listed.
    List<std::string> keys;
    std::error_code error;
    // With an error code a folder that cannot be opened gives an empty listing, not an exception.
    for (const auto& entry : std::filesystem::directory_iterator(open->store.folder(), error)) {
        const std::string key = entry.path().stem().string();
        // Names with one of these are of files kept aside or unfinished, or none that the store takes.
        if (entry.path().extension() == ".txt" && key.find_first_of(".~\n") == key.npos && !key.ends_with(kCopy)) keys.add(key);
    }
    for (const std::string& key : keys) {
        std::string json;
        // parse() throws on what is no JSON, which makes unseal() try the other id. `json` is set
        // only after it has passed.
        const auto keep = [&](std::string_view plain) { JsonText::parse(plain, key), json = plain; };
        // saveJson() would not do here, for it seals with accountId(), still the old id. A record
        // that cannot be read is not written anew.
        if (FileDataStorageHelper::loadJson(key, keep))
            open->store.put(pathOf(key), json, [id](std::string content) { return sealed(content, id); });
    }
    std::string heroes;
    if (const std::string stored = myPlayerPrefs::GetString("openHero"); !stored.empty()) {
        try {
            unseal(stored, [&](std::string_view plain) { heroes = plain; });
            myPlayerPrefs::SetString("openHero", sealed(heroes, id));
        } catch (const Failure& failure) {
            Log::error(std::string("openHero: ") + failure.what());
        }
    }
    // Set directly: SetString() with this key would call this function again.
    open->preferences.setText(kAccount, id);
    // Lets unseal() still open anything left under the old id.
    open->preferences.setText(kOtherAccount, old);
    open->store.put(kAccountFile, id);
    // A first id replaces none, so there is no doubt about the cloud copy.
    if (!old.empty()) open->preferences.setInt(kLoss, 1);  // the new id's cloud copy may be another save
    open->preferences.frame();
    copyRecords();                                     // those of the start are the old id's, which opens no file any more
    Global::accountId = id;
    flushSaves();
}

// ---- Small values --------------------------------------------------------------------------------------------------

namespace myPlayerPrefs {
void SetInt(const std::string& key, int value) { if (open) open->preferences.setInt(key, value); }
void SetFloat(const std::string& key, float value) { if (open) open->preferences.setFloat(key, value); }
void SetDouble(const std::string& key, double value) { if (open) open->preferences.setDouble(key, value); }
void SetString(const std::string& key, std::string value) {
    // The id is the key to the records, so it cannot change alone.
    if (key == kAccount) return changeAccountId(value);
    if (open) open->preferences.setText(key, std::move(value));
}
int GetInt(const std::string& key, int otherwise) { return open ? open->preferences.getInt(key, otherwise) : otherwise; }
float GetFloat(const std::string& key, float otherwise) {
    return open ? open->preferences.getFloat(key, otherwise) : otherwise;
}
double GetDouble(const std::string& key, double otherwise) {
    return open ? open->preferences.getDouble(key, otherwise) : otherwise;
}
std::string GetString(const std::string& key, std::string otherwise) {
    return open ? open->preferences.getText(key, std::move(otherwise)) : otherwise;
}
}  // namespace myPlayerPrefs

// ---- Record files --------------------------------------------------------------------------------------------------

namespace AESUtils {
// Hex keeps the result plain text, at two characters for each byte. The key may be an id of any
// length, since keyOf() makes it fit.
std::string Encrypt(std::string_view content, std::string_view key) {
    return cipher::hex(cipher::aesEcb(content, keyOf(key)));
}
std::string Decrypt(std::string_view content, std::string_view key) {
    const std::string bytes = cipher::hexBack(content);
    // A failure becomes an empty text, by which unseal() knows to try the next id.
    try {
        return cipher::aesEcbBack(bytes, keyOf(key));
    } catch (const Failure&) {
        return {};
    }
}
std::string ConvertByteToHexString(std::string_view bytes) { return cipher::hex(bytes); }
std::string ConvertHexStringToBytes(std::string_view hexString) { return cipher::hexBack(hexString); }
}  // namespace AESUtils

namespace FileDataStorageHelper {

bool isExist(const std::string& key) { return open && open->store.has(pathOf(key)); }
bool isExistTheFile(const std::string& key) { return isExist(key); }
void DeleteSavedData(const std::string& key) {
    // If the record belongs to `game`, the next save writes it anew; to be rid of its content, the
    // member must be cleared too.
    touched(key);
    if (!open) return;
    open->store.remove(pathOf(key));
    // Without the mark, loadJson() takes the missing file for one never saved and not for a loss.
    open->preferences.remove(markOf(key));
}
// Gives the text as stored, usually enciphered; loadJson() is the way to the plain one.
std::optional<std::string> LoadData(const std::string& key) { return open ? open->store.get(pathOf(key)) : std::nullopt; }

bool saveJson(const std::string& key, std::string json) {
    if (!open) return false;
    touched(key);
    // The id is copied now, so the text is sealed for the account of this call, whenever the store
    // runs the function.
    const auto seal = [account = accountId()](std::string content) { return sealed(content, account); };
    open->store.put(pathOf(key), std::move(json), seal);
    open->preferences.setInt(markOf(key), 1);
    return true;
}

// True when `read` has accepted a text, be it from the file, its copy or what could be salvaged.
// False means the caller goes on with its blank record; a file that was never saved gives false
// without a warning.
bool loadJson(const std::string& key, const std::function<void(std::string_view json)>& read) {
    if (!isExist(key)) {
        Log::debug("Use default data: " + key);
        if (!open || !open->preferences.has(markOf(key))) return false;
        // The loss is told once: at the next start a record that is still missing counts as never
        // saved. readCopy() sets the mark again if it succeeds.
        open->preferences.remove(markOf(key));
        touched(key);
        if (readCopy(key, read)) return true;
        noteLoss(key, gone);
        return false;
    }
    try {
        const std::optional<std::string> stored = LoadData(key);
        if (!stored) throw Failure("the disk gives nothing");
        unseal(*stored, read);
        return true;
    } catch (const Failure& failure) {
        Log::error("读取配置错误, FilePath = " + open->store.folder() + pathOf(key) + ", " + failure.what());
        touched(key);
        // Fetched before the file is put aside, for salvage() below works on this text.
        const std::optional<std::string> stored = LoadData(key);
        open->store.keepAside(pathOf(key));
        open->preferences.remove(markOf(key));
        // The copy comes first: it is whole, if perhaps older. Salvage may drop values, and its
        // result is reported as corrected content, without raising the loss flag.
        if (readCopy(key, read)) return true;
        if (stored && salvage(*stored, read)) return addOnce(misfits, nameOf(key)), true;
        noteLoss(key, unreadable);
        return false;
    }
}

void keepMisfit(const std::string& key) {
    // Unlike a damaged file this one stays in place, since it could be read; the corrected record
    // replaces it at the next save.
    open->store.copyAside(pathOf(key));
    addOnce(misfits, nameOf(key));
}

}  // namespace FileDataStorageHelper
