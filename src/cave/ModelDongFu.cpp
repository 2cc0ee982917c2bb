/*
 * Runs the open cave: keeps its saved record and the things on its map in step, and answers for
 * its store, satiety and residents. LoadData() fills the record, and mapBuilt() then makes this
 * the running cave, without which nothing is saved. While a site is open its truth lies in the
 * live lists, which write() gathers into the record before that goes to the file. Goods change
 * through ResourceChange(), measured against a limit that mapChanged() derives from the buildings.
 * leaveSite() saves and clears the map, so that another site can be built.
 */
#include "cave/ModelDongFu.h"
#include "cave/helper2.h"
#include "cave/map/Things.h"
#include "cave/map/hotelFunc.h"
#include "cave/map/script_npc.h"
#include "cave/trade/Merchant.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "core/SceneController.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/Features.h"
#include "core/widgets/ItemTile.h"
#include "engine/base/Clock.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"
#include "state/Counters.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/Accrual.h"
#include "state/service/Rewards.h"

using cave::Goods;

static const Registered<ModelDongFu> entry("ModelDongFu");

// What other screens ask of the cave, or bring it.
[[maybe_unused]] static const bool answered = [] {
    // No value means that no cave is open, which callers can tell from a stock of 0.
    features.caveStock = [](int item) { return RunningCave::open ? std::optional(model().stock(item)) : std::nullopt; };
    // False means that nothing was added. The store's limit isn't checked here, and the save is
    // asked for outright because ResourceChange() may skip its own.
    features.addToCave = [](int item, int count) {
        if (!RunningCave::open) return false;
        model().ResourceChange({{item, count}}, true);
        model().SavePlayerData();
        return true;
    };
    return true;
}();

Object& makeOnMap(std::string_view name, Object& parent, Vec2 at) {
    Object* made = Templates::make(name);
    if (!made) throw Failure("there is no template " + std::string(name));
    Templates::wake(*made, &parent, at);
    return *made;
}

// ---- The record --------------------------------------------------------------------------------------------------------

void ModelDongFu::LoadData() {
    constexpr int kEnterTheCave = 12;                  // task of the season pass
    countPassTask(game, kEnterTheCave);
    std::optional<PlayerData> saved = FileDataStorageHelper::LoadData<PlayerData>(PlayerData::saveString);
    Log::debug(saved ? "洞府 加载了可用的存档" : "洞府 没有可用的存档，新建档");
    data = saved ? std::move(*saved) : cave::newCave(ItemStart);
    cave::prepareVisit(data);
    // The hours that are caught up can carry the clock past 23, so the loop below folds days until
    // the hour is within 0 to 23 again.
    cave::catchUp(data, Clock::utcNow(), OfflineRewardMulti);
    while (data.Time[cave::kHour] > 23) cave::foldOneDay(data.Time);
    // Taken from the game at each load, so a rank that rose outside the cave replaces the one in
    // the file.
    data.PlayerRank = game.lv;
    cave::countedUpToNow(data);
}

Shared<MapData> ModelDongFu::site() {
    for (const Shared<MapData>& one : data.MapDatas)
        if (one->Id == SelectedMapId) return one;
    return {};
}

// The map's lists must be filled by now, since write() replaces the site's record by what they
// hold. RunningCave::open is set first: SavePlayerData() does nothing without it.
void ModelDongFu::mapBuilt() {
    RunningCave::open = this;
    saveAlso([this] { write(); });
    openCave = &data;
    sortGoods();
    SavePlayerData();
}

// What was given before there was a cave lies in the bag. What nobody could carry over by hand comes along by itself. What an
// earlier version put into the store, though only the bag can use it, goes back there.
void ModelDongFu::sortGoods() {
    // The store's count is set to 0 as it is handed over, so the goods never count in both places.
    // The entry itself stays, with 0.
    for (const auto& held : data.ItemInStoreList)
        if (cave::livesInBag(held->Id) && held->Num > 0) addItem(held->Id, std::exchange(held->Num, 0), false);
    for (const int item : game.dicCaiLiao.keys()) {
        const int count = CaiLiaoCtrl::getCaiLiaoNum(item);
        const Item* row = SD::Item_Dic.find(item);
        // reduceCaiLiao() stands last because it already takes the goods: the store gains them
        // only if every other test passed and the bag really gave them up.
        if (row && row->type == ItemKind::CaveGoods && !row->entersStore() && count > 0 && CaiLiaoCtrl::reduceCaiLiao(item, count)) ResourceChange({{item, count}}, true);
    }
}

// The order matters: write() needs the things still standing, and hidden() ends saving before they
// are destroyed, so that no later save can record a half-cleared site.
void ModelDongFu::leaveSite() {
    write();
    hidden();
    for (const Ref<Object>& layer : {npcParent, itemParent, resourceParent, buildParent, mapParent}) layer->eachChild([](Object& thing) { thing.destroy(); });
    NpcTempList.clear(), BuildTempList.clear(), ResourceTempList.clear(), ItemDroppedTempList.clear();
    obstacles.clear(), ponds.clear(), TempStoreLimitDic.clear();
    EditMode = false;
    // Has to follow write(), which has just set this to where he stands.
    data.Player->Pos = MyVector3{};                    // where he enters the next site
}

// Does nothing on a second call, as after leaveSite(), or if another cave has opened meanwhile,
// whose registration must stay.
void ModelDongFu::hidden() {
    if (RunningCave::open != this) return;
    RunningCave::open = nullptr;
    saveAlso({});
    openCave = nullptr;
}

void ModelDongFu::SavePlayerData() {
    if (RunningCave::open == this) saveData();         // a frame that saves anything calls write()
}

// The records are shared with the things on the map, not copied: placed() brings the position in a
// thing's own record up to date and hands on that same record.
void ModelDongFu::write() {
    const auto placed = [](const Component& thing, auto record) {
        record->Pos = MyVector3{thing.object().position().x, thing.object().position().y};
        return record;
    };
    // Built from nothing at each save, so whatever has left the lists is gone from the record too.
    MapData live{.Id = SelectedMapId};
    for (const auto& pile : ItemDroppedTempList) live.ItemDroppedDataList.add(placed(*pile, pile->itemAttribute));
    for (const auto& node : ResourceTempList) live.ResourceDataList.add(placed(*node, node->resourceAttribute));
    for (const auto& building : BuildTempList) live.BuildDataList.add(placed(*building, building->buildAttribute));
    for (const auto& npc : NpcTempList) live.NpcDataList.add(placed(*npc, npc->npcAttribute));
    // A site that was never saved gets an empty entry first, as the next line writes through
    // site().
    if (!site()) data.MapDatas.add(MapData{.Id = SelectedMapId});
    *site() = std::move(live);
    placed(*Player, data.Player);
    // The cave is saved at least once in each of its hours. If more time has passed, the phone has slept: the scene is loaded anew, which
    // catches that time up.
    constexpr double kAbsence = 10 * 60 * 1000;        // ms
    // After an absence the time isn't marked as counted, though the record is still saved:
    // LoadData() then finds the gap and works it off.
    const bool hasSlept = Clock::utcNow() - data.SavedTime.utc() >= kAbsence;
    if (hasSlept) SceneController::GoToSceneByName("0");   // the cave's scene
    else cave::countedUpToNow(data);
    FileDataStorageHelper::SaveData(PlayerData::saveString, data);
}

// ---- The map -----------------------------------------------------------------------------------------------------------

script_npc* ModelDongFu::getInsideNpc(int onlyId) const {
    // Numbers below 1 stand for nobody, so they never match, not even a record that has such a
    // number itself.
    for (const auto& npc : NpcTempList)
        if (onlyId >= 1 && npc->npcAttribute->onlyId == onlyId) return npc.get();
    return nullptr;
}

script_build* ModelDongFu::GetBuildById(int SignatureCode) const {
    for (const auto& building : BuildTempList)
        if (SignatureCode >= 1 && building->buildAttribute->SignatureCode == SignatureCode) return building.get();
    return nullptr;
}

int ModelDongFu::getBuildNum(int row) const {
    return int(std::ranges::count_if(BuildTempList, [row](const auto& one) { return one->buildId == row && one->finished(); }));
}

// The building being placed is in the list already but isn't counted. An unknown row gives 0.
int ModelDongFu::getBuildHighLevelNum(int row) const {
    const BuiltDongFu* least = SD::BuiltDic.find(row);
    return int(std::ranges::count_if(BuildTempList, [&](const auto& one) {
        return least && one != placing && cave::standsFor(one->row(), *least);
    }));
}

// Everything is worked out afresh from the site's own obstacles, so calling it once too often does
// no harm. The building being placed doesn't block the ground, as it may still move. Residents and
// piles never do.
void ModelDongFu::mapChanged() {
    List<Rect> blocked = obstacles;
    StorelLimit = 0;
    for (const auto& node : ResourceTempList) blocked.add(node->ground());
    for (const auto& building : BuildTempList) {
        if (building != placing) blocked.add(building->ground());
        StorelLimit += cave::storeRoom(*building->buildAttribute);
    }
    // Stores elsewhere help only where there is one here: 200 here and 300 elsewhere make 500, but
    // 0 here stays 0.
    if (StorelLimit > 0) StorelLimit += cave::storeRoomElsewhere(data, SelectedMapId);
    grid.scan(blocked);
}

List<MapThing*> ModelDongFu::GetFunctionalObjList() const {
    List<MapThing*> things;
    for (const auto& building : BuildTempList) things.add(building.get());
    for (const auto& node : ResourceTempList) things.add(node.get());
    for (const auto& pile : ItemDroppedTempList) things.add(pile.get());
    return things;
}

// The old thing loses its highlight before the new one gets it, so one at most is lit. Null just
// clears it.
void ModelDongFu::setNearOBJ(Object* thing) {
    if (nearObj == thing) return;
    if (nearObj) nearObj->need<MapThing>().highlight(false);
    nearObj = thing;
    if (nearObj) nearObj->need<MapThing>().highlight(true);
}

// ---- The store ---------------------------------------------------------------------------------------------------------

int ModelDongFu::stock(int item) const { return cave::stockOf(data, item); }

Goods ModelDongFu::GetLackMat(const Goods& need) const { return cave::GetLackMat(data, need); }

// Each item is dealt with by itself: if one is short when taking, it is skipped and the others
// still go. Use take() where a price must be paid whole. storeChanged is raised once at the end,
// even if nothing changed.
void ModelDongFu::ResourceChange(const Goods& goods, bool isget, int multi, bool showtip) {
    for (const auto [item, each] : goods) {
        // Multiplied in 64 bits, so that the product can't overflow before it is narrowed.
        const int count = narrow<int>(int64_t(each) * multi);
        if (count < 1 || (!isget && stock(item) < count)) continue;
        cave::addToStore(data, item, isget ? count : -count);
        if (cave::livesInBag(item)) continue;
        // A running total of gains; taking goods doesn't lower it.
        if (isget) gain(data.gotItemRecodeDic[item], count);
        if (showtip) showTips((isget ? "获得了" : "消耗了") + itemRow(item).name + " * " + std::to_string(count));
    }
    // A gain within 3 s of the last saved one asks for no save. Callers that can't risk losing it
    // call SavePlayerData() themselves.
    if (isget && Time::real() - lastGainSaved > 3) lastGainSaved = Time::real(), SavePlayerData();
    storeChanged.raise();
}

// Checks everything before it takes anything: 3 of an item, twice, with 5 in store gives false and
// leaves all 5. An empty cost counts as paid.
bool ModelDongFu::take(const Goods& cost, int multi) {
    for (const auto [item, count] : cost)
        if (multi < 1 || stock(item) < int64_t(count) * multi) return false;
    ResourceChange(cost, false, multi);
    return true;
}

// With a limit of 100, 20 on their way and 70 in store, 10 are left. It can fall below 0, since
// ResourceChange() adds beyond the limit.
int ModelDongFu::storelimitLeft(int item) const {
    return cave::livesInBag(item) ? std::numeric_limits<int>::max() : StorelLimit - TempStoreLimitDic.get(item, 0) - stock(item);
}

bool ModelDongFu::isFull(int item) const {
    // Without this, a limit of 0 would make every item of the store look full.
    if (StorelLimit < 1) return false;
    using std::ranges::any_of;
    // With room for 5, a node that drops 8 at once already makes its item full.
    return storelimitLeft(item) < 1 || any_of(ItemDroppedTempList, [item](const auto& pile) { return pile->itemAttribute->Id == item && !pile->fits(); }) ||
           any_of(BuildTempList, [&](const auto& one) { return IsExceedStoreLimit(item, one->buildAttribute->dicItemCanGot.get(item, 0)); }) ||
           any_of(ResourceTempList, [&](const auto& node) { return node->row().Resource == item && IsExceedStoreLimit(item, node->row().OnceDropNum); });
}

std::string ModelDongFu::roomAdvice(const Goods& coming) const {
    if (StorelLimit < 1) return "此处还没有仓库，先建成洞府主殿";
    std::string full;
    for (const auto [item, count] : coming)
        if (IsExceedStoreLimit(item, count)) full += itemRow(item).name + std::to_string(stock(item)) + "/" + std::to_string(StorelLimit) + "，";
    const char* way = cave::hasStudyTreePoint(data, merchant::kSelling) ? "可卖给行商、转入乾坤袋" : "可转入乾坤袋、研究互市来卖";
    return full.empty() ? full : full + "存不下了：" + way + "，或增建仓库";
}

// An exact fit is allowed. For a recipe `num` is ignored, and a single product without room is
// enough: with room for 4, one that makes 5 is refused.
bool ModelDongFu::IsExceedStoreLimit(int item, int num, bool isFromResult) const {
    if (!isFromResult) return num > storelimitLeft(item);
    for (const auto [made, count] : SD::Item_Dic.at(item).ResultDic)
        if (count > storelimitLeft(made)) return true;
    return false;
}

List<int> ModelDongFu::getItemShipu() const {
    constexpr int kDish = 3;
    List<int> recipes;
    for (const auto& held : data.ItemInStoreList)
        if (stock(held->Id) > 0 && itemRow(held->Id).funcType == kDish && !itemRow(held->Id).result.empty()) recipes.add(held->Id);
    return recipes;
}

// The canteens of all sites: they share one satiety.
List<Shared<BuildAttribute>> ModelDongFu::canteens() const {
    // The open site is read from its live buildings and the others from the record. The open
    // site's own entry there is skipped, or its canteens would count twice.
    List<Shared<BuildAttribute>> all;
    const auto take = [&all](const Shared<BuildAttribute>& one) {
        if (one->BuildCompleted && (one->Id == cave::kLowCanteen || one->Id == cave::kHighCanteen)) all.add(one);
    };
    for (const auto& building : BuildTempList) take(building->buildAttribute);
    for (const auto& other : data.MapDatas)
        if (other->Id != SelectedMapId) std::ranges::for_each(other->BuildDataList, take);
    return all;
}

int ModelDongFu::getMaxNutritiveValue() const {
    int most = 0;                                      // the canteens' rows name the same figures, in words
    for (const auto& canteen : canteens()) most += canteen->Id == cave::kLowCanteen ? 1000 : 1200;
    return most;
}

int ModelDongFu::getLeftNutritiveValue() const {
    // With a maximum of 2200, 1500 reached and two dishes of 100 cooking, 500 are left. It falls
    // below 0 if a canteen is lost while satiety is high.
    int room = getMaxNutritiveValue() - data.nutritiveValue;
    for (const auto& job : canteens())                 // selected 1: it is cooking
        if (job->selected == 1 && job->ForgingID >= 1 && job->ForgingNum >= 1) room -= itemRow(job->ForgingID).funcNum * job->ForgingNum;
    return room;
}

// The upper bound is the maximum or the present value, whichever is more. At 1500 of 1000, adding
// 100 leaves 1500 and taking 200 gives 1300; it never goes below 0.
void ModelDongFu::addNutritiveValue(int amount) {
    data.nutritiveValue = clamp(narrow<int>(int64_t(data.nutritiveValue) + amount), 0, std::max(getMaxNutritiveValue(), data.nutritiveValue));
}

std::string ModelDongFu::satietyLine() const {
    const int most = getMaxNutritiveValue();           // none before the first canteen
    return "饱食度 " + std::to_string(data.nutritiveValue) + (most > 0 ? "/" + std::to_string(most) : "");
}

// ---- For the disciples' rules ------------------------------------------------------------------------------------------

List<int> ModelDongFu::buildingKinds() const {
    // One entry for each building, so a kind can occur several times, and unfinished ones are
    // included.
    List<int> kinds;
    for (const auto& building : BuildTempList) kinds.add(building->buildId);
    return kinds;
}

// Only those of the open site. The records are the live ones, so a change to them reaches the
// resident on the map.
List<Shared<NpcAttribute>> ModelDongFu::residents() const {
    List<Shared<NpcAttribute>> all;
    for (const auto& npc : NpcTempList) all.add(npc->npcAttribute);
    return all;
}

// One template serves all residents, whatever figure is asked for: script_npc::make() dresses each as her record says.
void ModelDongFu::moveIn(const Shared<NpcAttribute>& resident, const std::string&) {
    const Vec2 at = helper2::GetSpace(Player->object().position(), 3, 6);
    // Set before make(), which is given nothing but the record.
    resident->Pos = MyVector3{at.x, at.y};
    script_npc::make(resident).FindAvailableWork(false);
    SavePlayerData();
    residentsChanged();
}

// She gives up work, post and home while she still exists, and leaves the list before the save,
// which would otherwise record her again. An unknown number changes nothing.
void ModelDongFu::moveOut(int onlyId) {
    script_npc* npc = getInsideNpc(onlyId);
    if (!npc) return;
    npc->setWorkTarget(nullptr);
    npc->leavePost();
    npc->leaveHome();
    NpcTempList.remove(npc);
    npc->object().destroy();
    SavePlayerData();
    residentsChanged();
}

bool ModelDongFu::hasOwnRoom(int onlyId) const {
    const script_npc* npc = getInsideNpc(onlyId);
    return npc && npc->home() && npc->home()->isGuestRoom();
}

// The record's entries as they stand, including those that have run down to 0.
List<needCaiLiao> ModelDongFu::store() const {
    List<needCaiLiao> held;
    for (const auto& goods : data.ItemInStoreList) held.add({goods->Id, goods->Num});
    return held;
}

// Takes nothing if there are too few, and doesn't tell the caller. It saves by itself, because
// ResourceChange() does so only for gains.
void ModelDongFu::takeFromStore(int item, int count) {
    ResourceChange({{item, count}}, false);
    SavePlayerData();
}
