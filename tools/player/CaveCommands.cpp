/*
 * Lets a script set up the cave and ask about it. One part writes a saved cave in advance for a
 * player who has none; the commands and values work on the running cave through `model()`. The
 * initializer of `known` registers them while the program starts, so nothing has to call it.
 */
#include "cave/helper2.h"
#include "cave/map/Things.h"
#include "cave/map/script_npc.h"
#include "player/Player.h"
#include "player/Riches.h"
#include "state/Saves.h"

// Commands for the open cave, and its share of `rich`.

namespace {

using Words = List<std::string>;

// A cave that he has not entered yet, with every building unlocked, and the means for two of any one.
const Riches abode("cave", [] {
    // A cave that is already saved keeps its progress.
    if (FileDataStorageHelper::isExist(PlayerData::saveString)) return;
    PlayerData record = cave::newCave("1000:500");     // 500 research points
    for (const auto [id, row] : SD::BuiltDic) {
        cave::addToStore(record, row.NeedTechRank, 1);  // the item that unlocks it
        // Tops the store up to twice the need, instead of adding that for each row. With 20 of an
        // item in store, a row that needs 30 adds 40; a later one that needs 25 adds nothing.
        for (const auto [item, count] : row.MaterialDic) cave::addToStore(record, item, std::max(0, 2 * count - cave::stockOf(record, item)));
    }
    FileDataStorageHelper::SaveData(PlayerData::saveString, record);
});

std::string build(const Words& words) {
    BuildAttribute record;
    record.Id = Player::whole(words[0]);
    record.SignatureCode = helper2::GetSignatureCode();
    record.Pos = MyVector3{float(Player::number(words[1])), float(Player::number(words[2]))};
    record.MaxProgressNum = record._progressNum = 1;   // finished
    script_build::make(record).InitAction();
    return {};
}

// COUNT is a change, not a total: -5 takes five away, and fails when fewer are there.
std::string stock(const Words& words) {
    const int item = Player::whole(words[0]), count = Player::whole(words[1]);
    if (count >= 0) model().ResourceChange({{item, count}}, true);
    else if (!model().take({{item, -count}})) throw Failure("there are only " + std::to_string(model().stock(item)) + " of " + words[0]);
    return {};
}

// Takes a function, not a number, so that the count is made when a script asks.
void counts(const std::string& name, std::function<int64_t()> count) {
    Player::value(name, [count] { return std::to_string(count()); });
}

[[maybe_unused]] const bool known = [] {
    Player::add("build ROW X Y", 3, 3, build);
    Player::add("stock ITEM COUNT", 2, 2, stock);
    Player::add("hour HOUR", 1, 1, [](const Words& words) { return model().data.Time[cave::kHour] = Player::whole(words[0]), ""; });
    using std::ranges::count_if;
    counts("caveTask", [] { return model().data.curTaskId; });
    counts("caveRank", [] { return model().data.PlayerTechRank; });
    counts("caveWood", [] { return model().stock(1002); });
    counts("caveStone", [] { return model().stock(1012); });
    counts("caveFish", [] { return cave::GetAllFishNum(model().data); });
    counts("caveResidents", [] { return model().NpcTempList.count(); });
    counts("caveBuildings", [] { return count_if(model().BuildTempList, [](const auto& one) { return one->finished(); }); });
    counts("caveSite", [] { return model().SelectedMapId; });
    counts("caveHour", [] { return model().hour() % 24; });
    // 0 means that no building is being placed; that is asked first, since `isOverlap` needs one.
    counts("cavePlacing", [] { return !model().placing ? 0 : model().placing->isOverlap() ? 2 : 1; });  // 1: it can stand there, 2: not
    // Looks at the last building of the list alone, so there must be one.
    counts("caveStage", [] { return script_build::stageOf(model().BuildTempList.back()->FillAmount()); });
    counts("caveEaters", [] { return count_if(model().NpcTempList, [](const auto& one) { return one->isRest; }); });
    counts("caveSleepers", [] { return count_if(model().NpcTempList, [](const auto& one) { return one->isSleeping(); }); });
    return true;
}();

}  // namespace
