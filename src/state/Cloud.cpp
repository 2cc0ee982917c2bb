#include "state/Cloud.h"
#include "config/Heroes.h"
#include "engine/base/Log.h"
#include "state/Moments.h"
#include "state/Saves.h"
#include "state/Snapshot.h"
#include "state/records/PlayerData.h"
#include "state/service/Owed.h"

// Calls `pair` with each member and the player's own of that name and kind; what an older copy lacks is left out.
static void eachPair(auto& saver, auto& game, auto pair) {
    pair(saver.openHero, game.strOpenHero);
    pair(saver.openSkill, game.strOpenSkill);
    pair(saver.stageId, game.curStageID);
    cloudSaver::fields(saver, [&](std::string_view name, auto& kept) {
        GameRuning::fields(game, [&](std::string_view same, auto& own) {
            using Own = const std::remove_reference_t<decltype(own)>*;
            if (name != same || name == "bSharedOnStage3") return;  // that one stays 0 in every copy
            if constexpr (std::is_convertible_v<decltype(&kept), Own>) pair(kept, own);
            else if constexpr (requires { { &*kept } -> std::convertible_to<Own>; }) if (kept) pair(*kept, own);
        });
    });
}

void cloudSaver::preparData() {
    eachPair(*this, game, [](auto& kept, const auto& own) { kept = own; });
    petData = game.petData;
    dicChapterData = game.dicChapterData;
    totalTupo = game.totalTupo;
    yutuLv = myPlayerPrefs::GetInt("yutuLv");
    lastEnterTick = myPlayerPrefs::GetDouble("lastEnterTick_copymap1");
    todayFightTimes = myPlayerPrefs::GetInt("todayFightTimes_copymap1");
    nTodayCloundNum = myPlayerPrefs::GetInt("nTodayCloundNum");
    lastSaveCloudTick = myPlayerPrefs::GetDouble("lastSaveCloudTick", 1);  // 1: never
    mark = myPlayerPrefs::GetString(kMark);
    took = myPlayerPrefs::GetString(kTook);
}

std::string cloudSaver::fitToTables() {
    GameRuning player;
    const auto trade = [&] {
        // The cast: some maps of the copy are written as null while they are empty, the player's are not.
        eachPair(*this, player, [](auto& kept, auto& own) { std::swap(own, static_cast<std::remove_reference_t<decltype(own)>&>(kept)); });
    };
    trade();
    const std::string misfits = ::fitToTables(player);
    trade();
    return misfits;
}

// ---- What was replaced --------------------------------------------------------------------------------------------------

// The last replaced saves, in files of their own: the newest is kBefore. A second download by mistake must not cost the player his save.
constexpr int kMostReplaced = 3;

// place: 0 is the newest.
static std::string fileOf(const char* key, int place) { return place == 0 ? key : key + std::to_string(place + 1); }

static std::string textIn(const std::string& key) {    // "": there is no such file
    std::string text;
    if (FileDataStorageHelper::isExist(key)) FileDataStorageHelper::loadJson(key, [&](std::string_view json) { text = json; });
    return text;
}
static void put(const std::string& key, std::string text) {
    if (text.empty()) FileDataStorageHelper::DeleteSavedData(key);
    else FileDataStorageHelper::saveJson(key, std::move(text));
}

static void moveReplaced(int from, int to) {
    for (const char* key : {cloudSaver::kBefore, cloudSaver::kCaveBefore, cloudSaver::kMissedBefore}) put(fileOf(key, to), textIn(fileOf(key, from)));
}

List<std::string> cloudSaver::missing() {
    List<std::string> files{kMissedByCloud};           // also before the first upload: another device may have sent one
    for (int place = 0; place < kMostReplaced; ++place)
        if (FileDataStorageHelper::isExist(fileOf(kBefore, place))) files.add(fileOf(kMissedBefore, place));
    return files;
}

// Keeps the present save, with the list of what it has missed. takesBack (see convertToGame()): the next one brings its own list;
// that of a download is made afterwards (AnyDeal::downloaded).
static void keepReplaced(bool takesBack) {
    using namespace FileDataStorageHelper;
    const std::string missed = textIn(cloudSaver::kMissed);
    put(cloudSaver::kMissed, takesBack ? textIn(cloudSaver::kMissedBefore) : "");
    if (game.lv < 1) return;                           // there is no save
    int place = 0;                                     // of the present save among the kept ones
    if (takesBack)                                     // the newest comes back: this one waits behind all others
        for (; place + 1 < kMostReplaced && isExist(fileOf(cloudSaver::kBefore, place + 1)); ++place) moveReplaced(place + 1, place);
    else
        for (int older = kMostReplaced - 1; older > 0; --older) moveReplaced(older - 1, older);
    cloudSaver now;
    now.preparData();
    now.gas += toLong(myPlayerPrefs::GetDouble(kUntakenGas));  // cultivation that waits to be taken: forgetSave() drops it
    SaveData(fileOf(cloudSaver::kBefore, place), now);
    SaveData(fileOf(cloudSaver::kCaveBefore, place), LoadData<PlayerData>(PlayerData::saveString));
    put(fileOf(cloudSaver::kMissedBefore, place), missed);
}

// ---- Into the player's place ----------------------------------------------------------------------------------------------

void cloudSaver::convertToGame(bool takesBack) const {
    keepReplaced(takesBack);
    owe({});                                           // what is owed belongs to the save that goes, and so does its battle
    game.recoveing = {};
    saveRecoveing();
    FileDataStorageHelper::DeleteSavedData(BattleSoFar::saveString);
    forgetSave();

    const int nextId = std::max(game.onlyID, onlyID);
    eachPair(*this, game, [](const auto& kept, auto& own) { own = kept; });
    game.onlyID = nextId;
    if (!petData) Log::debug("缓存中不存在petInfo数据"), game.petData = petInfo::of(yutuLv);
    myPlayerPrefs::SetInt("yutuLv", yutuLv);
    myPlayerPrefs::SetDouble("lastEnterTick_copymap1", lastEnterTick);
    myPlayerPrefs::SetInt("todayFightTimes_copymap1", todayFightTimes);
    myPlayerPrefs::SetInt("nTodayCloundNum", nTodayCloundNum);
    myPlayerPrefs::SetDouble("lastSaveCloudTick", lastSaveCloudTick);
    // A download took this very copy; a save that comes back had taken another one before.
    myPlayerPrefs::SetString(kTook, (takesBack ? took : mark).value_or(""));
    bringBackMoments(game);
    migrate(game);
    saveData();
}

std::string cloudSaver::convertToJson(const cloudSaver& saver) { return toJson(saver); }

cloudSaver cloudSaver::convertToCloudSave(std::string_view strdata) {
    const JsonText text = JsonText::parse(strdata, "cloud");
    cloudSaver saver;
    fields(saver, [&](const char* name, auto& member) {
        using Member = std::remove_reference_t<decltype(member)>;
        const JsonNode node = text.root().find(name);
        const bool mayLack = record::IsOptional<Member>::value, mayBeNull = mayLack || std::is_same_v<Member, std::string>;
        if (node ? node.isNull() && !mayBeNull : !mayLack) throw Failure(std::string("cloud: there is no ") + name);
        try {
            if (node) record::read(node, member);
            checkWhole(member);
        } catch (const Failure&) { record::failedAt(name); }
    });
    if (saver.lv < 1 || !SD::break_Dic.has(saver.lv)) throw Failure("cloud: there is no level " + std::to_string(saver.lv));
    return saver;
}
