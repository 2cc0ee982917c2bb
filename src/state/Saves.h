#pragma once
#include "state/SaveRules.h"
#include "state/records/Whole.h"
#include <functional>

struct GameRuning;

// Saving. Change everything first, then say once that it shall be saved: calling often costs nothing. A frame that writes
// anything, be it one small value, writes all of the player that has changed, and its files count all or none; so an
// action done within one frame is never found half done. Before openSaves() all of this does nothing and reads defaults;
// before the player is loaded only small values and the options are written.

void openSaves(const std::string& folder);  // throws Store::InUse while another copy of the game has the folder
bool closeSaves();   // waits until all is on the disk; false when a write failed
void saveFrame();    // once a frame, at its end
bool flushSaves();   // waits until all is on the disk; false when a write failed
List<std::string>& saveWarnings();  // what the player must be told, e.g. that a file could not be read; who tells takes it out

// The cloud may hold the last sound copy of something that was found damaged or gone, or another save of an account that
// was changed to. That lasts until the player has chosen between the two.
bool saveHasLoss();
void settleLoss();

// For a record outside `game` that is changed in memory, as the open cave's: `save` runs in every frame that writes, and
// calls SaveData. Give none when the record is closed.
void saveAlso(std::function<void()> save);

// ---- The player: the global `game` --------------------------------------------------------------------------------

bool LoadGameData();   // false when the tables are not there yet: then nothing was read. lv 0 = there is no save
void NewGameStart();
void forgetSave();     // another takes its place: its copies for repairs go, and the small values that are true of it alone
void saveData();       // everything but the battle snapshot
void SaveDanYaoSystem();  // this and those below, but for saveRecoveing, do the same: any of them will do
void SaveZongMenData();
void saveHuanJingData();
void saveBenMingData();
void SaveZhuangBei();
void SaveCaiLiao();
void SaveSmShopData();
void savePetData();
void savePerDayDoData();
void saveJuQingEvent();
void saveChapterData();
void saveRecoveing();             // battle snapshot
void saveAccrual();               // what time brings
void saveNpcData(bool justSave);  // true: now; false: it can wait, and is written at most once in 3 s of play

int getOnlyId(GameRuning& game);  // a new onlyid for a thing owned; see GameRuning::onlyID

// Old talismans become runes, disciples without an id get one, worn relics are those owned. After a load and a restore.
void migrate(GameRuning& game);
// Runs the rules of state/SaveRules.h. Gives the records that had to be changed as the player knows them; empty: all fits.
std::string fitToTables(GameRuning& player);

// ---- Account ------------------------------------------------------------------------------------------------------

std::string accountId();                      // empty before the first login screen
void changeAccountId(const std::string& id);  // all files go over to the new id; SetString("UUID", id) does the same

// ---- Small values under text keys; a key holds one value -----------------------------------------------------------

namespace myPlayerPrefs {
void SetInt(const std::string& key, int value);
int GetInt(const std::string& key, int otherwise = 0);
void SetString(const std::string& key, std::string value);
std::string GetString(const std::string& key, std::string otherwise = {});
void SetFloat(const std::string& key, float value);
float GetFloat(const std::string& key, float otherwise = 0);
void SetDouble(const std::string& key, double value);            // for ticks and large numbers
double GetDouble(const std::string& key, double otherwise = 0);  // reads the other kinds of number too
}  // namespace myPlayerPrefs

// The stage that the last win led to, until home has told what that opened; 0: all is told. A game that ended before tells it
// at the next start.
constexpr char kUntold[] = "untoldStage";

// The cultivation that time away has brought, until the player takes it.
constexpr char kUntakenGas[] = "lastofflineGas";

// Whether the goal of a guide's current task is met, or was once: the player may undo it before he claims the reward. `isMet`: it is
// met right now. Tasks count from 1.
enum class GuidedBy { Road, Sect };
bool staysDone(GuidedBy guide, int task, bool isMet);

// ---- Record files: "<key>.txt", enciphered for the account ----------------------------------------------------------

namespace AESUtils {
std::string Encrypt(std::string_view content, std::string_view key);  // lower-case hex
std::string Decrypt(std::string_view content, std::string_view key);  // empty when the key does not fit; no hex throws
std::string ConvertByteToHexString(std::string_view bytes);
std::string ConvertHexStringToBytes(std::string_view hexString);
}  // namespace AESUtils

namespace FileDataStorageHelper {
bool isExist(const std::string& key);
bool isExistTheFile(const std::string& key);  // the same
void DeleteSavedData(const std::string& key);
std::optional<std::string> LoadData(const std::string& key);  // as it is stored

bool saveJson(const std::string& key, std::string json);  // with this frame; false before openSaves()
// Hands the file's JSON to `read`, which throws when it makes no sense; true when it was read. A file that can't be read is kept under
// another name, and its copy is tried. The player is told of it, and of a file that is gone.
bool loadJson(const std::string& key, const std::function<void(std::string_view json)>& read);

void keepMisfit(const std::string& key);   // a copy of the file is kept under another name, and the player is told

template <class T>
bool SaveData(const std::string& key, const T& source) { return saveJson(key, toJson(source)); }
template <class T>
std::optional<T> LoadData(const std::string& key) {
    std::optional<T> data;
    bool fitted = false;  // a rule changed it, or what could not be read was left out
    loadJson(key, [&](std::string_view json) {
        std::optional<T> read = wholeFromJson<T>(json, key);
        fitted = read && (fitToRules(*read) || record::Salvage::on());
        data = std::move(read);
    });
    if (fitted) keepMisfit(key), SaveData(key, *data);
    return data;
}
}  // namespace FileDataStorageHelper
