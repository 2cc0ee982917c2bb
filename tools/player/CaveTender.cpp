#include "cave/map/hotelFunc.h"
#include "cave/map/script_npc.h"
#include "cave/rules/GuideTask.h"
#include "cave/trade/Merchant.h"
#include "cave/works/WorkRules.h"
#include "config/Items.h"
#include "core/pure/ArrayHelper.h"
#include "core/widgets/ItemTile.h"
#include "engine/object/Time.h"
#include "player/CaveHands.h"
#include "player/Player.h"
#include "sect/disciples/npcCtrl.h"
#include "state/GameRuning.h"

// tend MINUTES: a visit to the cave by a player who follows its guide with what he has. He keeps the residents free for
// gathering and building while he is there, and starts the long jobs as he leaves.

using namespace hands;
using cave::Goods;
using std::to_string;

namespace {

using enum works::Kind;
constexpr int kHouse = 4, kLamp = 10, kMarket = 12, kBoard = 18;  // Type2 of other buildings: the mortals' homes, recruiting, bounties
constexpr int kWood = 1002, kStone = 1012, kMillet = 200001, kMilletSeed = 200011, kPlainFormula = 200101, kLastFormula = 200107;  // items
constexpr int kAll = 99;                               // as an amount: 99, or as much as the panel allows

// The finished buildings of these kinds, the highest grade first.
List<Ref<script_build>> finished(std::initializer_list<int> kinds) {
    List<Ref<script_build>> found = model().BuildTempList;
    std::erase_if(found, [&](const auto& one) { return !one->finished() || std::ranges::count(kinds, one->row().Type2) == 0; });
    ArrayHelper::OrderBy(found, [](const auto& one) { return -one->row().type3; });
    return found;
}

BuildAttribute& jobOf(const Ref<script_build>& building) { return *building->buildAttribute; }
bool isIdle(const Ref<script_build>& building) { return jobOf(building).ForgingID == 0; }
// Of the kind Field are the plain field, which is sown and watered by hand, and the farmland, which grows whole batches.
bool isFarmland(const Ref<script_build>& field) { return field->row().plantSpeed > 0; }
bool has(const Goods& goods) { return model().GetLackMat(goods).empty(); }  // the store does

int lying(int item) {                                  // in piles on the ground
    int count = 0;
    for (const auto& pile : model().ItemDroppedTempList) count += pile->itemAttribute->Id == item ? pile->itemAttribute->Num : 0;
    return count;
}

// ---- Guide, ranks, research and building ---------------------------------------------------------------------------------

void claimWhatIsDue() {
    while (cave::canHandIn() || cave::isTaskMet()) {
        tap("dongFuTaskTitle");
        if (!cave::isTaskMet()) tap("dongFuTaskPanel/btn");  // hands the goods in; the same button then claims the reward
        tap("dongFuTaskPanel/btn");
        closePanels();
    }
    while (cave::canRankUp()) {
        for (const char* button : {"techPanelButton", "techPanel/rankUp", "rankUp2"}) tap(button);
        closePanels();
    }
}

// research, build and pursueGoal do one step towards something, and return the goods that are lacking for it.

// Towards the first node that is open to research; only one that brings the item `gift`, unless that is 0.
Goods research(int gift) {
    for (const auto& [id, node] : SD::techTreeDic)
        if (const techTree* next = cave::researchFor(node); next && (gift == 0 || pairsOf(node.giveitem).has(gift))) {
            const Goods lack = model().GetLackMat(pairsOf(next->needTechPoint));
            if (lack.empty()) study(next->id);
            return lack;
        }
    return {};
}

Goods build(const BuiltDongFu& row) {
    Goods lack = model().GetLackMat(row.MaterialDic);
    if (lack.has(row.NeedItemToBuild) || model().stock(row.NeedTechRank) < 1) {
        // What unlocks the building comes with its first permit.
        for (const auto [item, count] : research(row.NeedItemToBuild)) lack.set(item, count);
    } else if (lack.empty()) {
        place(row);
    }
    return lack;
}

// Sells half of the wood or of the stone, whichever the store holds more of.
void sell() {
    const int item = model().stock(kWood) > model().stock(kStone) ? kWood : kStone;
    if (finished({Stall}).empty() || !open(*finished({Stall})[0])) return;
    tap("uiPre/tabs/tab2");
    if (tapRow("uiPre/list", itemRow(item).name, "btn")) chooseAmount(model().stock(item) / 2), tap("ButtonBuy");
    closePanels();
}

// Towards the guide's task: its buildings, its research, its goods. After the last task any research will do.
Goods pursueGoal() {
    const guide* task = cave::currentTask();
    for (const auto [row, count] : pairsOf(task ? task->BuildTask : ""))
        if (std::ranges::count(model().buildingKinds(), row) < count) return build(SD::BuiltDic.at(row));
    if (const techTree* next = cave::wantedResearch()) {
        const Goods points = model().GetLackMat(pairsOf(next->needTechPoint));
        if (points.empty()) study(next->id);
        return points;
    }
    const Goods lack = task ? model().GetLackMat(pairsOf(task->ItemTask)) : research(0);
    if (lack.has(cave::kShells)) return sell(), Goods{};
    return lack;
}

// ---- Gathering -----------------------------------------------------------------------------------------------------------

List<Ref<Object>> outOfReach;                          // what he has tapped for in vain on this visit

template <class Thing>
Thing* nearest(const List<Ref<Thing>>& things, auto fits) {
    Thing* found = nullptr;
    const auto far = [](const Thing& thing) { return (thing.object().position() - model().Player->object().position()).squared(); };
    for (const Ref<Thing>& thing : things)
        if (fits(*thing) && !outOfReach.contains(&thing->object()) && Basefunc::takesWorker(&thing->object(), *model().Player) &&
            (!found || far(*thing) < far(*found))) found = thing.get();
    return found;
}

// The player lends a hand where it is needed most, and calls the residents to what is lacking.
void lendAHand(const Goods& lack) {
    if (model().Player->WorkTarget()) return;
    MapThing* work = nearest(model().BuildTempList, [](const script_build&) { return true; });
    if (!work) work = nearest(model().ItemDroppedTempList, [&](const script_item& pile) { return lack.has(pile.itemAttribute->Id); });
    const auto isShort = [&](const script_resource& node) { return lack.get(node.row().Resource, 0) > lying(node.row().Resource); };
    if (!work) work = nearest(model().ResourceTempList, isShort);
    if (!work) return;
    if (const Ref<Object> thing = work->object(); !select(*work)) return void(outOfReach.add(thing));
    tapIfThere("interactivePanel/work");
    tapIfThere("interactivePanel/callNpc");
}

// ---- Residents -----------------------------------------------------------------------------------------------------------

bool isCultivator(const Ref<script_npc>& npc) { return npc->npcAttribute->NpcType == cave::kCultivator; }

void houseTheHomeless() {
    for (const Ref<script_npc>& npc : List(model().NpcTempList))
        for (const Ref<script_build>& home : isCultivator(npc) ? finished({GuestRoom}) : finished({kHouse})) {
            const hotelFunc& beds = home->object().need<hotelFunc>();
            if (npc->home() || beds.owners().count() >= beds.OwnerNumLimit || !open(*home)) continue;
            tap("Button_SelectNpc");
            tapRow("uiPre/list", npc->npcAttribute->Name);
            if (Object* confirm = shown("btnConfirm"); confirm && confirm->need<Button>().pressable) tap(*confirm);  // else a namesake was chosen, who has a home
            closePanels();
        }
}

void recruit() {
    constexpr int kMortalToken = 10, kCultivatorToken = 11;
    const auto [forMortals, inAll] = npcCtrl::getRealDongFuNpcMaxZhaoMu2();  // free places
    const char* button = model().stock(kCultivatorToken) > 0 && inAll > 0 ? "ButtonNpc"
                         : model().stock(kMortalToken) > 0 && forMortals > 0 ? "ButtonFanRen" : nullptr;
    if (!button || finished({kMarket}).empty() || !open(*finished({kMarket})[0])) return;
    for (const char* control : {button, "btnOK", "listContext/cell1/txtNpcName", "btnOK"}) tap(control);
    closePanels();
}

// The last bounty of the list is the one for research points.
void sendOnBounty() {
    const bool anybody = std::ranges::any_of(model().NpcTempList, [](const auto& npc) { return isCultivator(npc) && !npc->isAway(); });
    if (!anybody || finished({kBoard}).empty() || !open(*finished({kBoard})[0])) return;
    if (!model().data.OfferIdToday.empty()) {
        tapRow("uiPre/list", SD::OfferDic.at(model().data.OfferIdToday.back()).Name);
        for (int i = 1; tapIfThere("npcRoot/cell" + to_string(i)); ++i) {}  // the last one who is at home stays chosen
        tap("confirmBtn");
    }
    closePanels();
}

// ---- Jobs ----------------------------------------------------------------------------------------------------------------

bool isFree(const Ref<script_npc>& npc) { return npc->npcAttribute->owerBuildId == 0 && !npc->isAway(); }

// The most skilled of those without a post; null: nobody is free.
const script_npc* freeHand() {
    const script_npc* best = nullptr;
    for (const Ref<script_npc>& npc : model().NpcTempList)
        if (isFree(npc) && (!best || npc->npcAttribute->exp > best->npcAttribute->exp)) best = npc.get();
    return best;
}

// Opens an idle building's panel, and gives it a worker if it has none. False: it is at work, nobody is free, or it can't be opened.
bool staff(const Ref<script_build>& building) {
    const script_npc* hand = freeHand();
    if (!isIdle(building) || (!hand && jobOf(building).npcOnlyid == 0) || !open(*building)) return false;
    if (tapIfThere("renzhiRander/btnSelect")) tapRow("npcSelectPanel/list", hand->npcAttribute->Name, "buttonSet");
    return true;
}

// `way` is the button that opens the list of jobs, `offer` the item that names the job's row; without one the row stays that is chosen.
void startJob(const Ref<script_build>& building, int amount, int offer = 0, const char* way = "openSelectPanel") {
    if (!staff(building)) return;
    tapIfThere(way);
    if (offer) tapRow("uiPre/list", itemRow(offer).name);
    chooseAmount(amount);
    tap("confirmButton");
    closePanels();
}

// Sends goods out of the cave, into the player's bag, until the store has room for what is coming.
void makeRoom(const Goods& coming) {
    constexpr int kCarried = 40;                       // what the residents may bring in meanwhile
    for (const auto [item, count] : coming) {
        if (!model().IsExceedStoreLimit(item, count) || !open(*finished({Hall})[0])) continue;
        tapTile("uiPre/list", item);
        while (model().IsExceedStoreLimit(item, count + kCarried) && tapIfThere("btnPostToOutPackage")) {}
        tapIfThere("ItemInStoreTips/ButtonClose");     // open still when the thing can't leave the cave
        closePanels();
    }
}

// Takes what is ready, and gives the worker of an idle building back to the others.
void collect(const Ref<script_build>& building) {
    makeRoom(jobOf(building).dicItemCanGot);
    if (!open(*building)) return;
    for (const char* button : {"receive", "ButtonGot", "btn1"}) tapIfThere(button);  // of furnace and canteen, yards, fields
    if (isIdle(building)) tapIfThere("renzhiRander/btnDelete");
    closePanels();
}

void tendFields() {
    const guide* task = cave::currentTask();
    const bool wanted = task && pairsOf(task->ItemTask).get(kMillet, 0) > model().stock(kMillet) + lying(kMillet);
    for (const Ref<script_build>& field : finished({Field})) {
        if (isFarmland(field)) continue;
        if (jobOf(field).PlantPhase == works::kMature || (isIdle(field) && jobOf(field).npcOnlyid != 0)) collect(field);
        else if (wanted && model().stock(kMilletSeed) > 0) startJob(field, 1, kMilletSeed);
    }
}

// The formula of a pill that the guide asks for, or 0.
int formulaToBrew() {
    const guide* task = cave::currentTask();
    for (const int pill : pairsOf(task ? task->ItemTask : "").keys())
        for (int id = kPlainFormula; id <= kLastFormula; ++id)
            if (itemRow(id).ResultDic.has(pill)) return id;
    return 0;
}

bool canMakeAny(const List<int>& recipes) {
    return std::ranges::any_of(recipes, [](int id) { return model().stock(id) > 0 && has(itemRow(id).MaterialsRequiredDic); });
}

// What the store holds of a recipe's ingredients, as satiety.
int satietyIn(int recipe) {
    int portions = kAll;
    for (const auto [item, count] : itemRow(recipe).MaterialsRequiredDic) portions = std::min(portions, model().stock(item) / count);
    return portions * itemRow(recipe).funcNum;
}

void startCooking(int portions) {
    const List<int> recipes = model().getItemShipu();
    if (finished({Canteen}).empty() || !canMakeAny(recipes)) return;
    startJob(finished({Canteen})[0], portions, *std::ranges::max_element(recipes, {}, satietyIn));
}

// A seed of the crop that the guide, or its pill, lacks; 0: none is held.
int seedWanted() {
    const int formula = formulaToBrew();
    const guide* task = cave::currentTask();
    for (const int herb : model().GetLackMat(formula ? itemRow(formula).MaterialsRequiredDic : pairsOf(task ? task->ItemTask : "")).keys())
        for (const auto& [seed, sown] : SD::plantDic)
            if (pairsOf(sown.result).has(herb) && model().stock(seed) > 0) return seed;
    return 0;
}

// Sows what the guide lacks, else millet while the canteen needs it, else herbs. Of the millet some seeds are kept, and bred
// the next time: "type1" breeds seeds, "type2" grows the crop.
void startFarming(const Ref<script_build>& farmland) {
    constexpr int kEnoughMillet = 200, kFewSeeds = 24, kKept = 8;
    constexpr int kHerbs[] = {55001, 55002}, kHerbSeeds[] = {200012, 200013};
    const bool hungry = model().stock(kMillet) + lying(kMillet) < kEnoughMillet;
    const int rarerHerb = kHerbSeeds[model().stock(kHerbs[0]) > model().stock(kHerbs[1])], wanted = seedWanted();
    const int seed = wanted ? wanted : hungry ? kMilletSeed : rarerHerb, held = model().stock(seed);
    const bool millet = seed == kMilletSeed, breeds = millet && held < kFewSeeds;
    if (held > 0) startJob(farmland, breeds || !millet ? kAll : held - kKept, seed, breeds ? "type1" : "type2");
}

void startBrewing(int formula) {
    for (const Ref<script_build>& furnace : finished({Furnace}))
        if (canMakeAny({formula})) startJob(furnace, kAll, formula);
}

// Begins with what the guide asks for: that gets the most skilled hand.
void startLongJobs() {
    const int formula = formulaToBrew();
    if (formula) startBrewing(formula);
    for (const Ref<script_build>& yard : finished({LumberYard, Quarry})) {
        // An hour less than allowed: the next visit is to find it done, and begins half a day after this one began.
        const int hours = std::min(works::kMostHours - 1, model().getNutritiveValue() / cave::getNeedBaoShiDu2(yard->row().type3, 1));
        const bool cookIsLeft = std::ranges::count_if(model().NpcTempList, isFree) > 1;
        if (hours > 0 && cookIsLeft && jobOf(yard).dicItemCanGot.empty()) startJob(yard, hours);
    }
    if (model().getLeftNutritiveValue() > model().getMaxNutritiveValue() / 4) startCooking(kAll);
    for (const Ref<script_build>& field : finished({Field}))
        if (isFarmland(field)) startFarming(field);
    if (!formula) startBrewing(kPlainFormula);         // else it would use up the herbs for the other
}

void feedArraysAndLamp() {
    constexpr int kMostWicks = 3;
    for (const Ref<script_build>& array : finished({GatheringArray})) {
        if (!open(*array)) continue;
        tapIfThere("btnGetAllDanYao");
        if (isIdle(array) && game.infiWaPian > 0) tap("btnWaPian"), tap("pushWapian/push");
        closePanels();
    }
    for (const Ref<script_build>& lamp : finished({kLamp})) {
        if (!open(*lamp)) continue;
        tap("Button_SelectLight");
        for (int room = kMostWicks - model().data.listLights.count(); room > 0 && tapIfThere("wicks/cell1"); --room) {}
        closePanels();
    }
}

// ---- The visit -----------------------------------------------------------------------------------------------------------

void enter() {
    tap("btnDongFu");
    for (int waited = 0; !RunningCave::open || shown("loadingPage"); ++waited) {
        if (waited > 60) throw Failure("the cave does not open");
        pass(1);
        if (!tapIfThere("TalkPanel/listSelectBtns_1")) tapIfThere("TalkPanel/btnCloseAll");
    }
}

void tendUntil(double end) {                           // in Time::real
    constexpr double kGlance = 3, kRounds = 60;        // s between looks at the goal, and at the residents
    for (const Ref<script_build>& building : finished({LumberYard, Quarry, Furnace, Field, Canteen}))
        if (jobOf(building).npcOnlyid != 0 || !jobOf(building).dicItemCanGot.empty()) collect(building);
    if (cave::hasStudyTreePoint(model().data, merchant::kSelling) && (model().isFull(kWood) || model().isFull(kStone))) sell();
    const double farewell = 8. * finished({LumberYard, Quarry, Furnace, Field, Canteen, GatheringArray, kLamp}).count();  // s to leave
    for (double nextRound = 0; Time::real() < end - farewell; pass(kGlance)) {
        if (model().Player->CarriedItem) continue;     // the map takes no tap meanwhile
        claimWhatIsDue();
        const Goods lack = pursueGoal();
        tendFields();
        if (model().data.curTaskId == cave::kCookingTask) startCooking(1);
        for (const Ref<script_build>& canteen : finished({Canteen}))
            if (isIdle(canteen) && jobOf(canteen).npcOnlyid != 0) collect(canteen);
        if (Time::real() >= nextRound) nextRound = Time::real() + kRounds, recruit(), houseTheHomeless(), sendOnBounty();
        lendAHand(lack);
    }
    while (model().Player->CarriedItem) pass(1);
    startLongJobs();
    feedArraysAndLamp();
    claimWhatIsDue();
}

std::string storeLine() {                              // 1004 and 1005 are finer woods, 1014 and 1015 finer stones
    std::string names;
    for (const int item : {kWood, 1004, 1005, kStone, 1014, 1015, cave::kTechPoints, kMillet, cave::kShells})
        names += ", " + itemRow(item).name + " " + to_string(model().stock(item));
    return names;
}

std::string tend(const List<std::string>& words) {
    const double end = Time::real() + Player::number(words[0]) * 60;
    const bool fromHome = !RunningCave::open;
    if (fromHome) enter();
    outOfReach.clear();
    tendUntil(end);
    const PlayerData& cave = model().data;
    const std::string report = "cave: rank " + to_string(cave.PlayerTechRank) + ", task " + to_string(cave.curTaskId) + ", " +
                               to_string(cave.techTreeStudyDic.count()) + " nodes, " + to_string(model().BuildTempList.count()) + " buildings, " +
                               to_string(model().NpcTempList.count()) + " residents, satiety " + to_string(cave.nutritiveValue) + storeLine();
    if (fromHome) tap("exitButton"), Player::waitReal(3);
    return report;
}

[[maybe_unused]] const bool known = [] {
    Player::add("tend MINUTES", 1, 1, tend);
    return true;
}();

}  // namespace
