/*
 * Tells who has a room in the cave and how many places are free, and moves residents in and out of
 * the saved cave. hasOwnRoom() and getRealDongFuNpcMaxZhaoMu2() can ask the open cave; the other
 * answers come from the saved one, which savedCave() loads and in which homeOf() picks the site
 * the disciples live on. Changes pass through changeResidents(), which loads the cave, alters it
 * and writes it back whole.
 */
#include "config/Cave.h"
#include "sect/disciples/Life.h"
#include "sect/disciples/RunningCave.h"
#include "sect/disciples/npcCtrl.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/records/PlayerData.h"

namespace {

using Residents = List<Shared<NpcAttribute>>;
constexpr int kCultivator = 1, kMortal = 2;            // kinds of residents; npcInfo has other numbers

constexpr int kGuestRoom = 2, kHouse = 7;              // buildings

// Free places for mortals, and in all. Cultivators take the guest rooms first; mortals can only live in the houses.
std::array<int, 2> freePlaces(const List<int>& buildings, const Residents& residents) {
    constexpr int kInAHouse = 4;                       // beds
    const auto living = [&](int kind) { return int(std::ranges::count(residents, kind, [](const auto& one) { return one->NpcType; })); };
    const int rooms = int(std::ranges::count(buildings, kGuestRoom)), beds = kInAHouse * int(std::ranges::count(buildings, kHouse));
    // Two guest rooms and a house make 6 places. With three cultivators and a mortal, 2 are left
    // in all. Three beds are free of mortals, but the third cultivator needs one, so mortals get 2
    // as well.
    const int inAll = rooms + beds - living(kCultivator) - living(kMortal);
    return {std::min(inAll, beds - living(kMortal)), inAll};
}

std::optional<PlayerData> savedCave() {
    std::optional<PlayerData> cave = FileDataStorageHelper::LoadData<PlayerData>(PlayerData::saveString);
    // A cave without sites counts as none, so homeOf() can rely on the first.
    return cave && !cave->MapDatas.empty() ? cave : std::nullopt;
}

// A cave has several sites. The disciples live on that of the last visit.
MapData& homeOf(const PlayerData& cave) {
    // If the last site isn't found, the first serves. The reference reaches into a shared site, so
    // what is changed through it is saved with `cave`.
    const auto last = std::ranges::find(cave.MapDatas, game.NPCData.SelectedMapId, [](const auto& site) { return site->Id; });
    return last != cave.MapDatas.end() ? **last : *cave.MapDatas[0];
}

bool hasOwnRoom(const MapData& site, int onlyId) {
    // Who isn't a resident of this site has no room. A bed in a house doesn't count: her sign must
    // match a guest room.
    const auto resident = std::ranges::find(site.NpcDataList, onlyId, [](const auto& one) { return one->onlyId; });
    return resident != site.NpcDataList.end() && std::ranges::any_of(site.BuildDataList, [&](const auto& building) {
        return building->Id == kGuestRoom && building->SignatureCode == (*resident)->HotelSignId;
    });
}

void changeResidents(const std::function<void(Residents&)>& change) {
    const std::optional<PlayerData> cave = savedCave();
    if (!cave) return;
    change(homeOf(*cave).NpcDataList);
    FileDataStorageHelper::SaveData(PlayerData::saveString, *cave);
}

}  // namespace

bool hasOwnRoom(const npcInfo& npc) {
    if (RunningCave::open) return RunningCave::open->hasOwnRoom(npc.id);
    const std::optional<PlayerData> cave = savedCave();
    return cave && hasOwnRoom(homeOf(*cave), npc.id);
}

void letResidentsPractise() {
    // Loaded once for all of them; the public hasOwnRoom() could load it again for each. Without a
    // saved cave nobody practises.
    const std::optional<PlayerData> cave = savedCave();
    for (const Shared<npcInfo>& npc : cave ? *game.NPCData.listNpcDongFu : List<Shared<npcInfo>>{})
        if (hasOwnRoom(homeOf(*cave), npc->id)) disciple::practise(*npc);
}

// A job's start and end save the cave, so the saved one tells of the open one, too.
std::string disciple::openJobs(const npcInfo& npc) {
    // Goes through all the sites, not just the one she lives on.
    std::string lines;
    if (const std::optional<PlayerData> cave = savedCave())
        for (const Shared<MapData>& site : cave->MapDatas)
            for (const Shared<BuildAttribute>& building : site->BuildDataList)
                if (building->npcOnlyid == npc.id && building->ForgingID != 0)
                    lines += "\n她在" + SD::BuiltDic.at(building->Id).Name + "的活还没收尾，不会因此作废";
    return lines;
}

// `timeLine` plans her day hour by hour: 1 a meal, 2 sleep.
Shared<NpcAttribute> residentOf(npcInfo& npc) {
    if (!isMortal(npc) && !(npc.listJingLi && npc.listNitianGaiMing)) npcCtrl::createNiTianGaiMing(npc);
    // Counted from 0, the plan's 24 entries let her sleep from 22 through 5 and eat at 6, 8, 14
    // and 20.
    return NpcAttribute{.onlyId = npc.id, .Rank = npc.lv, .Name = npc.name, .MoveSpeed = 100, .San = 120, .Abilitys = List<int>(8, 1),
                        .Pos = MyVector3{}, .NpcType = isMortal(npc) ? kMortal : kCultivator,
                        .timeLine = {2, 2, 2, 2, 2, 2, 1, 0, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0, 2, 2}, .sleepSan = 60, .eatSan = 60};
}

void npcCtrl::pushInRealDongFu(npcInfo& npc) {
    changeResidents([&](Residents& residents) { residents.add(residentOf(npc)); });
}

void npcCtrl::popInRealDongFu(const npcInfo& npc) {
    changeResidents([&](Residents& residents) { std::erase_if(residents, [&](const auto& one) { return one->onlyId == npc.id; }); });
}

int npcCtrl::getRealDongFuNpcMaxZhaoMu() {
    const std::optional<PlayerData> cave = savedCave();
    // whyNotInvite() takes this 0 for a full cave.
    if (!cave) return 0;
    List<int> buildings;
    for (const Shared<BuildAttribute>& building : homeOf(*cave).BuildDataList) buildings.add(building->Id);
    return freePlaces(buildings, homeOf(*cave).NpcDataList)[1];  // in all
}

std::array<int, 2> npcCtrl::getRealDongFuNpcMaxZhaoMu2() {
    const RunningCave* cave = RunningCave::open;
    return cave ? freePlaces(cave->buildingKinds(), cave->residents()) : std::array{0, 0};
}
