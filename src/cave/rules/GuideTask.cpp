/*
 * Keeps the guide's current task, judges whether it is met, pays it out, and puts the player's
 * next step into words. The state lies in the model's save data: curTaskId picks the row of the
 * guide table, and nTaskStatus is set once a task without buildings is reported. handIn and
 * reportTask set that flag, isTaskMet reads it, and claimTask pays, clears it and goes on to the
 * next id. nextStep asks wantedResearch first, then looks for buildings and goods, and the helpers
 * for these search running jobs, permits and tables. The cave's rank is judged here too, by a
 * stricter count of buildings.
 */
#include "cave/rules/GuideTask.h"
#include "cave/map/hotelFunc.h"
#include "cave/map/script_npc.h"
#include "cave/trade/Merchant.h"
#include "cave/works/JobFunc.h"
#include "config/Items.h"
#include "core/pure/DatetimeHelper.h"
#include "core/pure/Packed.h"
#include "core/widgets/ItemTile.h"
#include "core/widgets/Lists.h"
#include "core/widgets/Remedies.h"

namespace cave {

// The counting method is passed in, so that tasks and ranks can share the walk over the pairs. An
// empty text asks for nothing and gives true, so a caller to whom that matters has to test for it
// first.
static bool allStand(const std::string& buildings, int (ModelDongFu::*count)(int) const) {
    for (const auto [row, needed] : pairsOf(buildings))
        if ((model().*count)(row) < needed) return false;
    return true;
}

const guide* currentTask() { return SD::guideDic.find(model().data.curTaskId); }

bool isTaskMet() {
    const guide* task = currentTask();
    if (!task || model().placing) return false;        // a building in hand could still be put back
    // For buildings the answer is counted anew at each call and nTaskStatus plays no part. For
    // other tasks the flag alone decides, so goods that are spent after the report don't undo it.
    return task->BuildTask.empty() ? model().data.nTaskStatus != 0 : allStand(task->BuildTask, &ModelDongFu::getBuildHighLevelNum);
}

std::string taskProgress() {
    const guide* task = currentTask();
    if (!task) return {};
    const bool builds = !task->BuildTask.empty(), met = isTaskMet();
    int done = 0, wanted = 0;
    for (const auto [id, count] : pairsOf(builds ? task->BuildTask : task->ItemTask)) {
        // Each kind counts up to what is asked, so a surplus of one can't hide the lack of
        // another: with 10 and 5 asked and 30 and 2 held, it is 10 + 2, shown as 12/15.
        done += std::min(count, builds ? model().getBuildHighLevelNum(id) : model().stock(id));
        wanted += count;
    }
    // A task that is met by an action lists neither buildings nor goods, and so reads 0/1 and then
    // 1/1.
    wanted = std::max(wanted, 1);
    // Once met, the full number is shown even if the stock has fallen since.
    return std::to_string(met ? wanted : done) + "/" + std::to_string(wanted);
}

// Goes down the prerequisites depth first and returns the deepest one still to be studied. If C
// needs B and B needs A, C leads to A at first, to B after A, and to itself after both. The
// recursion ends only if the table has no circle of prerequisites.
const techTree* researchFor(const techTree& node) {
    if (node.isUnlock == 1 || node.ZanBuKaiFang == 1 || hasStudyTreePoint(model().data, node.id)) return nullptr;
    for (const int need : node.preTechid.empty() ? List<int>{} : Helper::getSplitArray(node.preTechid))
        if (const techTree* first = researchFor(SD::techTreeDic.at(need))) return first;
    return &node;
}

// Permits of the buildings and formulas of the pills that the task asks for.
static List<int> papersLacking(const guide& task) {
    List<int> papers;
    // Buildings that stand and permits in the store are added up: with 3 asked, 1 standing and 1
    // permit, 2 < 3 and the permit is lacking; with 2 permits it is not.
    for (const auto [row, count] : pairsOf(task.BuildTask))
        if (const int permit = SD::BuiltDic.at(row).NeedItemToBuild; model().getBuildHighLevelNum(row) + model().stock(permit) < count) papers.add(permit);
    for (const int made : pairsOf(task.ItemTask).keys())
        for (const auto& [id, formula] : SD::Item_Dic)
            if (formula.ResultDic.has(made) && model().stock(id) < 1) papers.add(id);
    return papers;
}

// The research that the player can pay for just now.
static const techTree* nextResearch() {
    // researchFor gives back the node itself only when it is open, not yet studied, and nothing
    // before it is left to study.
    for (const auto& [id, node] : SD::techTreeDic)
        if (researchFor(node) == &node && model().stock(kTechPoints) >= priceOf(node)) return &node;
    return nullptr;
}

const techTree* wantedResearch() {
    const guide* task = currentTask();
    if (!task) return nextResearch();
    if (isTaskMet()) return nullptr;
    if (pairsOf(task->ItemTask).has(kShells)) return researchFor(SD::techTreeDic.at(merchant::kSelling));  // sales bring the most shells
    // A node that is studied or closed gives null, and the search goes on to the next one that
    // gives the paper.
    for (const int paper : papersLacking(*task))
        for (const auto& [id, node] : SD::techTreeDic)
            if (pairsOf(node.giveitem).has(paper))
                if (const techTree* next = researchFor(node)) return next;
    return nullptr;
}

static bool bears(const plant& crop, int item) { return works::yieldOf(crop, works::Planting).has(item); }

// Fields are judged by the plant table, other buildings by what they yield by themselves
// (speedDic) or by the results of the formulas they allow.
static bool makes(const BuiltDongFu& building, int item) {
    if (building.Type2 == works::Field) return std::ranges::any_of(rowsOf(SD::plantDic), [item](const plant* crop) { return bears(*crop, item); });
    return building.speedDic.has(item) || std::ranges::any_of(building.allowDic.keys(), [item](int id) {
        const Item* formula = SD::Item_Dic.find(id);
        return formula && formula->ResultDic.has(item);
    });
}

// Joins up to three parts with "；": what leftInBag tells, the nodes, and the buildings. The result
// is empty if there are none.
std::string sourcesOf(int item, const BuiltDongFu* wanted) {
    std::string nodes, yards;
    const auto add = [](std::string& places, const std::string& name) { places += (places.empty() ? "" : "、") + name; };
    for (const auto& [id, node] : SD::ResourceDic)
        if (node.Resource == item) add(nodes, node.Name);
    // `wanted` is compared by address, so it must point at the row in SD::BuiltDic and not at a
    // copy.
    for (const auto& [id, yard] : SD::BuiltDic)
        if (&yard != wanted && makes(yard, item)) add(yards, yard.Name);
    if (!nodes.empty()) nodes = "点选" + nodes + "，可召集居民来采";
    std::string all = leftInBag(itemRow(item));
    for (const std::string& way : {nodes, yards.empty() ? "" : (nodes.empty() ? "产自" : "也产自") + yards})
        if (!way.empty()) all += (all.empty() ? "" : "；") + way;
    return all;
}

static std::optional<NextStep> stepToCollect(int item) {
    for (const auto& building : model().BuildTempList)
        if (const auto* workshop = building->object().get<JobFunc>(); workshop && workshop->finished() && workshop->waiting().has(item))
            return NextStep{building->row().Name + "可收取", building->row().Name + "里的" + itemRow(item).name + "已可收取。"};
    return {};
}

// The order matters: first the permit, then goods that wait to be collected, then what is lacking.
// If no permit is held and wayToPermit knows no way, the step goes on to the materials.
static NextStep stepTowards(const BuiltDongFu& row) {
    const std::string permit = model().stock(row.NeedItemToBuild) < 1 ? wayToPermit(row) : "";
    if (!permit.empty()) return {permit, "还缺" + itemRow(row.NeedItemToBuild).name + "：" + permit + "。图纸在拆除时归还。"};
    const Goods lacking = script_build::materialsLacking(row);
    for (const int item : lacking.keys())
        if (const auto ready = stepToCollect(item)) return *ready;
    if (lacking.empty()) return {"可以动工了", "材料已备齐，点右下角的“建造”动工。"};
    std::string all;
    for (const int item : lacking.keys())
        all += (all.empty() ? "缺" : "、") + itemRow(item).name + " " + std::to_string(model().stock(item)) + "/" + std::to_string(row.MaterialDic.at(item));
    // The brief is cut at the first "、", so it names one material while the words list them all.
    // With a single one, find gives npos and substr keeps the whole text.
    return {all.substr(0, all.find("、")), "还" + all + "。" + sourcesOf(lacking.keys()[0], &row) + "。"};
}

std::string wayToPermit(const BuiltDongFu& row) {
    if (script_build::isRising(row)) return "正在施工，尚未落成";
    // Names the node that gives the permit itself, even if others have to be studied before it.
    for (const auto& [id, node] : SD::techTreeDic)
        if (!hasStudyTreePoint(model().data, id) && pairsOf(node.giveitem).has(row.NeedItemToBuild)) return "研究“" + node.name + "”可再建";
    if (row.Id == kHall || row.Id == kBoard) return "每处洞天只立一座";
    if (merchant::sells(row.NeedItemToBuild)) return "商铺的行商有售" + itemRow(row.NeedItemToBuild).name;
    const auto isOne = [&row](const auto& building) { return building->Id == row.Id; };
    // The open site is left out, as the answer is about a building that stands elsewhere.
    const auto hasOne = [&](const auto& site) { return site->Id != model().SelectedMapId && std::ranges::any_of(site->BuildDataList, isOne); };
    return std::ranges::any_of(model().data.MapDatas, hasOne) ? "图纸用在另一处洞天" : "";
}

// Goods are gathered, grown or made. Where a building is at it already, its progress is told, else the sources.
static NextStep stepTowards(int item) {
    if (const auto ready = stepToCollect(item)) return *ready;
    for (const auto& building : model().BuildTempList) {
        const BuildAttribute& job = *building->buildAttribute;
        if (const plant* crop = SD::plantDic.find(job.ForgingID); crop && bears(*crop, item)) {
            const std::string state = building->object().need<BuildingFunc>().StateInfoText();
            return {state, building->row().Name + "：" + state + "。"};
        }
        // ForgingID can also be the id of a crop, so it is read as a formula only where the
        // building's allowDic has it.
        const Item* formula = building->row().allowDic.has(job.ForgingID) ? SD::Item_Dic.find(job.ForgingID) : nullptr;
        if (!formula || !formula->ResultDic.has(item)) continue;
        // With 600 to do and 450 seconds done, 150 are left; at 0 or less the goods count as
        // ready.
        const int left = toInt(job.MaxProgressNum) - building->object().need<BuildingFunc>().secondsOfJob();
        const std::string time = "还需 " + DatetimeHelper::timeLeft(left);
        return left < 1 ? NextStep{"已炼成，可收取", "已炼成，打开" + building->row().Name + "收取。"} : NextStep{time, building->row().Name + "正在炼制，" + time + "。"};
    }
    const std::string sources = sourcesOf(item);
    return {"", sources.empty() ? "" : itemRow(item).name + "：" + sources + "。"};
}

// A resident without a home never sleeps, and so hardly works: the guide sends the player to a house with a free bed.
static NextStep stepToHome() {
    for (const Ref<script_npc>& npc : model().NpcTempList) {
        if (npc->home()) continue;
        for (const auto& building : model().BuildTempList)
            if (hotelFunc* house = building->object().get<hotelFunc>(); house && building->finished() && house->hasBedFor(*npc))
                return {npc->npcAttribute->Name + "没有住处", "", house};
    }
    return {};
}

// What is at hand once the guide has ended.
static NextStep stepAtLeisure() {
    // An empty step has no place, which is how the lack of a homeless resident or of a free bed
    // shows here.
    if (NextStep home = stepToHome(); home.place) return home;
    if (const techTree* node = wantedResearch()) return {"可研究" + node->name, ""};
    for (const auto& building : model().BuildTempList)
        if (building->row().Type2 == works::Stall && building->finished()) return {merchant::whatWaits().words, "", building->object().need<BuildingFunc>()};
    return {};
}

NextStep nextStep() {
    const guide* task = currentTask();
    if (model().placing || isTaskMet()) return {};     // what is being placed is paid for already
    if (!task) return stepAtLeisure();
    // Research goes first, as it brings the permit or formula without which the later steps can't
    // be finished. With 30 points of 50 the brief tells the points; from 50 on it names the node.
    if (const techTree* node = wantedResearch()) {
        const int held = model().stock(kTechPoints), price = priceOf(*node);
        const std::string points = "科技点 " + std::to_string(held) + "/" + std::to_string(price);
        return {held < price ? points : "研究" + node->name, "先在“科技”中研究“" + node->name + "”，" + points + "。"};
    }
    for (const auto [row, count] : pairsOf(task->BuildTask))
        if (model().getBuildHighLevelNum(row) < count) return stepTowards(SD::BuiltDic.at(row));
    // Returns in its first round: the loop merely takes the first key, and is passed over when
    // nothing lacks.
    for (const int item : model().GetLackMat(pairsOf(task->ItemTask)).keys()) return stepTowards(item);
    return {};
}

bool canHandIn() {
    const guide* task = currentTask();
    // nTaskStatus is not looked at, so this stays true after the report while the goods are still
    // there.
    return task && task->BuildTask.empty() && !task->ItemTask.empty() && model().GetLackMat(pairsOf(task->ItemTask)).empty();
}

bool handIn() {
    if (!canHandIn()) return false;
    reportTask(model().data.curTaskId);
    return true;
}

void reportTask(int task) {
    // Reports for a task that is not the current one are dropped, so a caller needn't know how far
    // the guide has come.
    if (model().data.curTaskId != task) return;
    model().data.nTaskStatus = 1;
    model().SavePlayerData();
}

bool claimTask() {
    if (!isTaskMet()) return false;
    // The reward has to be read before curTaskId goes up, as currentTask looks the row up by it.
    // The flag is cleared with it, or the next task without buildings would count as met at once.
    model().ResourceChange(pairsOf(currentTask()->giveitem), true);
    model().data.nTaskStatus = 0;
    ++model().data.curTaskId;
    model().SavePlayerData();
    return true;
}

// The buildings that the next rank asks for in BuildTask must be finished and of just that row. For a guide's task, a building that
// is still being built will do, and so will a higher grade.
bool canRankUp() {
    // At the highest rank there is no next row, and the answer is false.
    const TechDongFu* next = SD::TechDic.find(model().data.PlayerTechRank + 1);
    return next && allStand(next->BuildTask, &ModelDongFu::getBuildNum);
}

bool rankUp() {
    if (!canRankUp()) return false;
    // The rank goes up before the pictures are shown anew, so that one chosen by rank gets the new
    // value.
    ++model().data.PlayerTechRank;
    model().CurTechRankBuildRecord.clear();
    for (const Ref<script_build>& building : model().BuildTempList) building->showPicture();
    model().SavePlayerData();
    return true;
}

// The higher limit is tested first, as rank 12 would pass the test for 5 as well.
std::string hallPicture(int rank) { return rank >= 10 ? "img_dongfu_build_1_3" : rank >= 5 ? "img_dongfu_build_1_2" : "img_dongfu_build_1"; }

}  // namespace cave
