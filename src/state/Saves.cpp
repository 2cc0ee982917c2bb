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
#include "state/records/Checksum.h"
#include <filesystem>
#include <variant>

namespace {

// ---- What is saved -------------------------------------------------------------------------------------------------

struct File {
    std::string key;
    const char* name;     // as the player knows it
    const char* missing;  // logged
    std::string (*json)();
    void (*read)(std::string_view json);
    void (*clear)();
    uint64_t (*checksum)();
    bool changed = false;
    uint64_t written = 0;  // checksum of what the file holds; 0 not known
};

template <auto member>
File file(std::string key, const char* name, const char* missing) {
    using T = std::remove_reference_t<decltype(game.*member)>;
    return {key, name, missing, [] { return toJson(game.*member); },
            [](std::string_view json) { game.*member = wholeFromJson<T>(json, "the file").value_or(T{}); },
            [] { game.*member = {}; },
            [] { Checksum all; all.add(game.*member); return all.sum; }};
}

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
    file<&GameRuning::SmShopData>(smShopData::saveString, "神秘商店", "缓存中不存在SmShopData数据"),
    file<&GameRuning::zongMenData>(zongMenData::saveString, "宗门", "缓存中不存在zongMenData数据"),
    file<&GameRuning::benMingData>(benMingData::saveString, "本命法宝", "缓存中不存在benMingData数据"),
    file<&GameRuning::huanjingdata>(huanjingData::saveString, "活动", "缓存中不存在huanjingData数据"),
    file<&GameRuning::NPCData>(npcData::saveString, "弟子", "缓存中不存在npcData数据"),
    file<&GameRuning::petData>(petInfo::saveString, "灵宠", "缓存中不存在petData数据"),
    file<&GameRuning::dicChapterData>("chapterData", "章节", "缓存中不存在chapterData数据"),
    file<&GameRuning::recoveing>(recoveFightStage::saveString, "未完成的战斗", "缓存中不存在Recoveing数据"),
};

struct Number {
    const char* key;
    std::variant<int GameRuning::*, int64_t GameRuning::*, double GameRuning::*> field;
    double absent = 0;  // without the key
    double fresh = 0;   // of a new game
};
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
    {"zhengdong", &GameRuning::zhengdong},
    {"jieneng", &GameRuning::jieneng},
    {"closeHP", &GameRuning::closeHp},
};
const Number kOptions[]{  // known before the player enters, and kept by a new game
    {"shenyin", &GameRuning::shenyinSet, 1},
    {"yinxiao", &GameRuning::yinxiaoSet, 1},
    {"speedSelectEntries", &GameRuning::speedSelectEntries},
    {"skillBulletAlpha", &GameRuning::skillBulletAlpha},
};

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

constexpr char kPreferences[] = "preferences.json", kCopy[] = "preferences.copy.json";
constexpr char kAccount[] = "UUID";
constexpr char kOtherAccount[] = "UUID_other";  // what the id was, or was about to become, at the last change

struct Open {
    explicit Open(const std::string& folder) : store(folder) {}
    Store store;
    std::optional<Preferences> preferences;

    // With the account id the key to all other files would be lost, so the preferences lie on the disk twice.
    void writeTwice() {
        preferences->frame();
        if (const auto text = store.get(kPreferences)) store.put(kCopy, *text);
    }
};
std::optional<Open> open;
List<std::string> warnings;
bool loaded = false;  // until then the files know more than `game`
bool profileChanged = false;

constexpr double kNpcPause = 3;  // s of play between two writes of the disciples that can wait
double npcSaved = 0;
bool npcWaits = false;

void warn(std::string text) {
    if (!warnings.contains(text)) warnings.add(std::move(text));
}

// ---- Cipher --------------------------------------------------------------------------------------------------------

constexpr char kMark[] = "aes_";

// The cipher takes 16, 24 or 32 bytes. An id that the game made itself has 36 characters, 32 without its dashes.
std::string keyOf(std::string_view account) {
    const auto fits = [](std::string_view key) { return key.size() == 16 || key.size() == 24 || key.size() == 32; };
    std::string key(account);
    if (fits(key)) return key;
    std::erase(key, '-');
    return key.size() == 32 ? key : cipher::sha256(account);
}

std::string sealed(std::string_view content, std::string_view account) {
    if (content.empty()) return {};                    // once open, it could not be told from what is damaged
    return kMark + AESUtils::Encrypt(content, account);
}

// Hands the plain text to `read`, which throws when it makes no sense.
void unseal(std::string_view stored, const std::function<void(std::string_view)>& read) {
    const size_t mark = stored.find(kMark);
    if (mark == stored.npos) return read(stored);
    const std::string secret = std::string(stored.substr(0, mark)) + std::string(stored.substr(mark + sizeof kMark - 1));
    std::string reason = "it belongs to another account or is damaged";
    for (const std::string& account : {accountId(), myPlayerPrefs::GetString(kOtherAccount)}) {
        const std::string plain = AESUtils::Decrypt(secret, account);
        if (plain.empty()) continue;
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
        if constexpr (std::is_same_v<decltype(value), const int>) myPlayerPrefs::SetInt(number.key, value);
        else myPlayerPrefs::SetDouble(number.key, double(value));  // exact up to 9e15
    }, number.field);
}

void load(const Number& number) {
    const double value = myPlayerPrefs::GetDouble(number.key, number.absent);
    std::visit([&](auto field) {
        using T = std::remove_reference_t<decltype(game.*field)>;
        if constexpr (std::is_integral_v<T>) game.*field = toWhole<T>(value);
        else game.*field = value;
    }, number.field);
}

void saveProfile() {
    for (const Number& number : kNumbers) save(number);
    for (const Words& words : kWords) myPlayerPrefs::SetString(words.key, game.*words.field);
    myPlayerPrefs::SetString("openHero", sealed(game.strOpenHero, accountId()));
}

void loadProfile() {
    game.bCloseShouDongUpgrade = myPlayerPrefs::GetInt("bCloseShouDongUpgrade") == 1;
    for (const Number& number : kNumbers) load(number);
    for (const Words& words : kWords) game.*words.field = myPlayerPrefs::GetString(words.key, words.absent);
    game.strOpenHero.clear();
    const std::string heroes = myPlayerPrefs::GetString("openHero");
    try {
        unseal(heroes, [](std::string_view plain) {
            if (plain.find_first_not_of("0123456789,") != plain.npos) throw Failure("no list of heroes");
            game.strOpenHero = plain;
        });
    } catch (const Failure& failure) {
        Log::error(std::string("openHero: ") + failure.what());
        myPlayerPrefs::SetString("openHero.bad", heroes);
        warn("“已解锁英雄”的记录已损坏，无法读取。损坏的记录已另外保留。");
    }
}

const char* nameOf(const std::string& key) {
    for (const File& file : files)
        if (file.key == key) return file.name;
    return key == "PlayerData" ? "洞府" : key.c_str();
}

void changed(const std::string& key) {
    for (File& file : files)
        if (file.key == key) file.changed = loaded;
}

std::string pathOf(const std::string& key) { return key + ".txt"; }

void touched(const std::string& key) {  // the file is no longer what saveFrame() wrote
    for (File& file : files)
        if (file.key == key) file.written = 0;
}

}  // namespace

// ---- Opening and writing ----------------------------------------------------------------------------------------------

void openSaves(const std::string& folder) {
    closeSaves();
    open.emplace(folder);
    open->preferences.emplace(open->store, kPreferences);
    if (const auto copy = open->store.get(kCopy); copy && !open->preferences->has(kAccount)) {
        Log::warn("the preferences are taken from their copy");
        open->store.put(kPreferences, *copy);
        open->preferences.emplace(open->store, kPreferences);
    }
    open->writeTwice();
    Global::accountId = accountId();
    for (const Number& option : kOptions) load(option);
}

void closeSaves() {
    if (!open) return;
    flushSaves();
    open.reset();
    for (File& file : files) file.changed = false, file.written = 0;
    loaded = profileChanged = npcWaits = false;
    npcSaved = 0;
}

void saveFrame() {
    if (!open) return;
    if (npcWaits && gameClock.flyTimes - npcSaved > kNpcPause) saveNpcData(true), npcSaved = gameClock.flyTimes;
    if (std::exchange(profileChanged, false)) {
        saveProfile();
        open->writeTwice();
    }
    for (File& file : files) {
        if (!std::exchange(file.changed, false)) continue;
        const uint64_t now = file.checksum();
        if (now == file.written) continue;
        FileDataStorageHelper::saveJson(file.key, file.json());
        file.written = now;
    }
    open->preferences->frame();
    open->store.frame();
}

bool flushSaves() {
    if (!open) return true;
    if (npcWaits) saveNpcData(true);
    saveFrame();
    return open->store.flush();
}

List<std::string>& saveWarnings() { return warnings; }

// ---- The player ----------------------------------------------------------------------------------------------------

void saveData() {
    for (const Number& option : kOptions) save(option);
    profileChanged = loaded;
    for (File& file : files) file.changed |= loaded && file.key != recoveFightStage::saveString;
}
void saveAccrual() { profileChanged |= loaded; }
void SaveDanYaoSystem() { changed(DanYaoSystem::saveString); }
void SaveZongMenData() { changed(zongMenData::saveString); }
void saveHuanJingData() { changed(huanjingData::saveString); }
void saveBenMingData() { changed(benMingData::saveString); }
void SaveZhuangBei() { changed("zhuangbeiData"); }
void SaveCaiLiao() { changed("CaiLiaoData"); }
void SaveSmShopData() { changed(smShopData::saveString); }
void savePetData() { changed(petInfo::saveString); }
void savePerDayDoData() { changed("dicPerDayDoData"); }
void saveJuQingEvent() { changed("dicJuQingEvent"); }
void saveChapterData() { changed("chapterData"); }
void saveRecoveing() { changed(recoveFightStage::saveString); }

void saveNpcData(bool justSave) {
    npcWaits = !justSave;
    if (justSave) changed(npcData::saveString);
}

int getOnlyId(GameRuning& game) {
    profileChanged = loaded;
    return game.onlyID++;
}

// Talismans of the old kind become one rune each, in the bag.
static void changeOldTalismans(GameRuning& game) {
    zongMenData& sect = game.zongMenData;
    if (sect.dicFuFa.empty()) return;
    sect.dicEquipFuFa.clear();
    for (auto [number, loadout] : sect.dicEquipGongFa) loadout.dicEquipFuFa.clear();
    for (auto [talisman, owned] : sect.dicFuFa) {
        int item = 600000;
        for (const auto& [id, rune] : SD::fufa_fuwen_Dic) {
            if (rune.isSkill != talisman) continue;
            item += id;
            break;
        }
        const Item* row = SD::Item_Dic.find(item);
        if (row && !(row->JustOnlyGetOne && game.dicCaiLiao.has(item))) ++game.dicCaiLiao[item];
    }
    sect.dicFuFa.clear();
}

// A relic that is worn is one of those owned; in the file it stands in both places.
static void joinRelics(DanYaoSystem& record) {
    for (auto [kind, worn] : record.equipJiuxiu_dic) {
        const auto same = [&](const Shared<jiuxiuData>& owned) {
            return owned->config.id == worn->config.id && owned->curLv == worn->curLv &&
                   owned->curEffectType == worn->curEffectType;
        };
        const Shared<jiuxiuData>* found = nullptr;
        for (const Shared<jiuxiuData>& owned : record.equipJiuxiu_Inventory)
            if (same(owned) && (!found || (owned->isEquip && !(*found)->isEquip))) found = &owned;
        if (found) worn = *found;
        worn->isEquip = true;
    }
}

void migrate(GameRuning& game) {
    changeOldTalismans(game);
    joinRelics(game.danyaoSys);
    npcData& disciples = game.NPCData;
    const auto number = [&](const List<Shared<npcInfo>>& list) {
        for (const Shared<npcInfo>& npc : list)
            if (npc->id <= 0) npc->id = ++disciples.onlyid;
    };
    number(disciples.listNpcDongFu);
    number(disciples.listNpc);
    disciples.SelectedMapId = std::max(disciples.SelectedMapId, 1);
}

bool LoadGameData() {
    if (!open || !SD::loadIsOk) return false;
    saveFrame();
    loaded = true;
    loadProfile();
    bool pets = false;
    for (const File& file : files) {
        file.clear();
        const bool there = FileDataStorageHelper::loadJson(file.key, file.read);
        if (!there) Log::debug(file.missing);
        if (file.key == petInfo::saveString) pets = there;
    }
    if (game.recoveing.stageid == 0) game.recoveing = {};
    resetDayAtLoad(game);
    migrate(game);
    if (pets && game.petData.yutuLv == 0 && game.petData.longLv == 0 && game.curStageID > 10)
        game.petData.yutuLv = game.petData.longLv = game.petData.index = 1;
    if (!pets) game.petData = petInfo::of(myPlayerPrefs::GetInt("yutuLv"));
    saveData();
    addPerDayDoData(game, 10, 1);
    return true;
}

void NewGameStart() {
    Log::debug("newGameStart");
    loaded = open.has_value();
    for (const File& file : files) file.clear();
    for (const Number& number : kNumbers)
        std::visit([&](auto field) { game.*field = std::decay_t<decltype(game.*field)>(number.fresh); }, number.field);
    for (const Words& words : kWords) game.*words.field = words.fresh;
    game.strOpenHero = "1";
    game.lastCalTick = game.lastCalTiliTick = DatetimeHelper::GetUtcMilliseconds();
    myPlayerPrefs::SetDouble("registerTime", game.lastCalTick);
    myPlayerPrefs::SetInt("new9999", 0);
    myPlayerPrefs::SetInt("selectStageID", 0);
    saveData();
    saveRecoveing();
}

// ---- Account -------------------------------------------------------------------------------------------------------

std::string accountId() { return myPlayerPrefs::GetString(kAccount); }

void changeAccountId(const std::string& id) {
    const std::string old = accountId();
    if (!open || id == old) return;
    // Both ids are on the disk before the first file goes over, so that a kill in between leaves all of them readable.
    myPlayerPrefs::SetString(kOtherAccount, id);
    flushSaves();
    List<std::string> keys;
    for (const auto& entry : std::filesystem::directory_iterator(open->store.folder()))
        if (entry.path().extension() == ".txt") keys.add(entry.path().stem().string());
    for (const std::string& key : keys) {
        std::string json;
        const auto keep = [&](std::string_view plain) { JsonText::parse(plain, key), json = plain; };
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
    open->preferences->setText(kAccount, id);
    open->preferences->setText(kOtherAccount, old);
    open->writeTwice();
    Global::accountId = id;
    flushSaves();
}

// ---- Small values --------------------------------------------------------------------------------------------------

namespace myPlayerPrefs {
void SetInt(const std::string& key, int value) { if (open) open->preferences->setInt(key, value); }
void SetFloat(const std::string& key, float value) { if (open) open->preferences->setFloat(key, value); }
void SetDouble(const std::string& key, double value) { if (open) open->preferences->setDouble(key, value); }
void SetString(const std::string& key, std::string value) {
    if (key == kAccount) return changeAccountId(value);
    if (open) open->preferences->setText(key, std::move(value));
}
int GetInt(const std::string& key, int otherwise) { return open ? open->preferences->getInt(key, otherwise) : otherwise; }
float GetFloat(const std::string& key, float otherwise) {
    return open ? open->preferences->getFloat(key, otherwise) : otherwise;
}
double GetDouble(const std::string& key, double otherwise) {
    return open ? open->preferences->getDouble(key, otherwise) : otherwise;
}
std::string GetString(const std::string& key, std::string otherwise) {
    return open ? open->preferences->getText(key, std::move(otherwise)) : otherwise;
}
}  // namespace myPlayerPrefs

// ---- Record files --------------------------------------------------------------------------------------------------

namespace AESUtils {
std::string Encrypt(std::string_view content, std::string_view key) {
    return cipher::hex(cipher::aesEcb(content, keyOf(key)));
}
std::string Decrypt(std::string_view content, std::string_view key) {
    const std::string bytes = cipher::hexBack(content);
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
    touched(key);
    if (open) open->store.remove(pathOf(key));
}
std::optional<std::string> LoadData(const std::string& key) { return open ? open->store.get(pathOf(key)) : std::nullopt; }

bool saveJson(const std::string& key, std::string json) {
    if (!open) return false;
    touched(key);
    const auto seal = [account = accountId()](std::string content) { return sealed(content, account); };
    open->store.put(pathOf(key), std::move(json), seal);
    return true;
}

bool loadJson(const std::string& key, const std::function<void(std::string_view json)>& read) {
    if (!isExist(key)) {
        Log::debug("Use default data: " + key);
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
        open->store.keepAside(pathOf(key));
        warn(std::string("“") + nameOf(key) + "”的存档已损坏，无法读取，将从空白记录继续。损坏的文件已另外保留。");
        return false;
    }
}

}  // namespace FileDataStorageHelper
