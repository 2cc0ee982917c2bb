#include "cave/helper2.h"
#include "cave/map/BuildingFunc.h"
#include "cave/map/PlayerOnMap.h"
#include "cave/map/Things.h"
#include "cave/map/script_npc.h"
#include "cave/rules/GuideTask.h"
#include "cave/screens/CavePanel.h"
#include "config/Items.h"
#include "core/SceneController.h"
#include "core/pure/ArrayHelper.h"
#include "engine/draw/Camera.h"
#include "engine/ui/CameraDrag.h"
#include "sect/disciples/Life.h"
#include "state/GameRuning.h"
#include <utility>

// What lies over the cave's map: its buttons, the build menu, the near object and the guide task.

using std::to_string;

namespace {

// After the guide's last task.
void showFreedom() {
    showReveal({.title = "洞天初成", .picture = cave::hallPicture(model().data.PlayerTechRank),
                .caption = "指引到此圆满，往后由你随心经营：\n招贤纳士，唤醒器灵，钻研科技，\n把余下的货物卖给行商，再去另一处洞天安家。"});
}

// Leads to the guide's task, and once there is none, to what its plate tells instead.
void followGuide() {
    if (cave::currentTask()) return void(openCavePanel("dongFuTaskPanel"));
    const cave::NextStep next = cave::nextStep();
    if (next.brief.empty()) return;
    if (next.place) next.place->OpenPanelEvent();
    else openCavePanel("treePanelPrefab");
}

// The HUD: clock, stock, satiety, the guide's task, and the buttons that open panels.
struct EditerSystem : Component {
    Ref<Button> editModeButton, TreePanelButton, npcPanelButton, techPanelButton, buildWorkButton, fishSelectPlaceButton;
    Ref<Button> diaoyuPaoGan, exitButton, btnHelp, help, dongFuTaskTitle, siteMapButton;  // diaoyuPaoGan: to fish here; help: on satiety
    Ref<Text> text_year, txt;                          // the hour; satiety
    Ref<Text> txtDay, taskName, taskNeed, taskProgress, txtRank, txtWood, txtStone, txtPoints;
    Ref<Image> Image_sun;
    Ref<Object> Image_hour;                            // the clock's hand
    Ref<RedDot> taskMark, rankMark, risesMark;         // risesMark: a resident can break through
    FIELDS(editModeButton, TreePanelButton, npcPanelButton, techPanelButton, buildWorkButton, fishSelectPlaceButton, diaoyuPaoGan, exitButton,
           btnHelp, help, dongFuTaskTitle, text_year, txt, taskName, taskNeed, txtRank, txtWood, txtStone, txtPoints, Image_sun, Image_hour, taskMark,
           rankMark, risesMark, siteMapButton, txtDay, taskProgress)

    void made() override {
        opens(*TreePanelButton, "treePanelPrefab");
        opens(*npcPanelButton, "npcStatusPanelPrefab");
        opens(*techPanelButton, "techPanel");
        opens(*buildWorkButton, "UI_BuildWork");
        opens(*fishSelectPlaceButton, "UI_SelectFishPlace");
        opens(*siteMapButton, "mainMapPrefab");
        opens(*btnHelp, "imgHelpPanel");
        dongFuTaskTitle->onTap(followGuide);
        editModeButton->onTap([] {
            if (model().placing) showTips("请先确认当前建筑放置状态");
            else openCavePanel("editModePanel");
        });
        diaoyuPaoGan->onTap([this] { goFishing(); }).visibleIf([] { return model().Player->object().need<PlayerOnMap>().byPond; });
        help->onTap([] { OnClickTip(kSatietyHelp); });
        exitButton->onTap(leave);
        showState();
    }

    void showState() {
        constexpr int kWood = 1002, kStone = 1012;
        showStock(*txtWood, kWood);
        showStock(*txtStone, kStone);
        txtPoints->shows([] { return to_string(model().stock(cave::kTechPoints)); });
        text_year->shows([] { return to_string(model().hour() % 24) + ":00"; });
        txtDay->shows([] { return to_string(model().data.Time[1]) + "月" + to_string(model().data.Time[2]) + "日"; });
        Image_sun->shows([] {                          // by the light on the map; the rules of the night (isNight) begin later
            const bool sunIsUp = model().hour() >= 6 && model().hour() <= 18;
            return sunIsUp ? "img_ui_dongfu_diaoyu_shiduan_1" : "img_ui_dongfu_diaoyu_shiduan_2";
        });
        txtRank->shows([] { return helper2::NumberToChinese(model().data.PlayerTechRank) + "级洞府"; });
        txt->shows([] { return model().satietyLine(); });
        taskName->shows([] { return cave::currentTask() ? cave::currentTask()->desc : "随心经营"; });
    }

    void shown() override {
        repeat("marks", 0, 0.5f, [this] {
            taskMark->object().activate(cave::isTaskMet() || cave::canHandIn());
            taskProgress->set(cave::taskProgress());
            const std::string need = cave::nextStep().brief;
            taskNeed->set(need);
            taskNeed->object().parent()->activate(!need.empty());
            dongFuTaskTitle->object().activate(cave::currentTask() || !need.empty());
            rankMark->object().activate(cave::canRankUp());
            risesMark->object().activate(disciple::someoneRises());
            Image_hour->setLocalAngle(float(model().hour() % 24) * -15);
        });
    }

    // Gifts may lift a stock above the stack limit, so the limit is a mark and not a second number.
    static void showStock(Text& number, int item) {
        number.shows([item] { return to_string(model().stock(item)); });
        partOf<Image>(*number.object().parent(), "full").visibleIf([item] { return model().isFull(item); });
    }

    static void opens(Button& button, const char* panel) {
        button.onTap([panel] { openCavePanel(panel); });
    }

    // Opens the bank, where the rod is cast, and says what is lacking for that.
    void goFishing() {
        const PlayerData& data = model().data;
        fishSelectPlaceButton->tap();
        if (data.yuganRodId < 1) showTips("请先选择鱼竿");
        else if (data.yuerItemId < 1 || model().stock(data.yuerItemId) < 1) showTips("请先选择鱼饵");
    }

    static void leave() {
        model().SavePlayerData();
        game.selectStageID = SceneController::kNoBattle;
        SceneController::GoToSceneByName("Stage");
    }
};

// The two buttons under a building that is being placed; they stay on the screen.
struct PlacementButtons : Control {
    Ref<Button> set, cancel;
    Ref<Control> pair;
    FIELDS(set, cancel, pair)

    void made() override {
        pair->visibleIf([] { return bool(model().placing); });
        set->onTap([] { if (model().placing) model().placing->SelectPos(); });
        cancel->onTap([] { if (model().placing) model().placing->destroyBuilder(); });
    }
    void poll() override {
        if (!model().placing) return;
        model().placing->showCover();
        const Vec2 room = sizeOf(object()) / 2 - Vec2{150, 150};  // how far from the screen's middle the pair may go
        const Vec2 at = helper2::WorldToUI(model().placing->door(), object()) - Vec2{0, 50};
        pair->object().setLocalPosition({clamp(at.x, -room.x, room.x), clamp(at.y, -room.y, room.y)});
    }
};

// The near object: its name and state, what can be done with it, and who works there.
struct viewInsideMap : Control {
    Ref<Object> interactivePanel;
    Ref<Button> openPanel, chaichu, callNpc, work;     // chaichu: pull down; work: the player lends a hand
    Ref<Text> stateInfo, advice, nearestBuildName;
    Ref<Image> nearPicture;
    FIELDS(interactivePanel, openPanel, chaichu, callNpc, work, stateInfo, advice, nearestBuildName, nearPicture)
    bool showing = false;                              // the panel is there, or fades in

    static Object* near() { return model().EditMode ? nullptr : model().NearOBJ(); }
    static Basefunc* offered() { return Basefunc::GetAvailableFunc(near(), *model().Player); }

    void made() override {
        openPanel->visibleIf([] { return offered() && offered()->CooperRequire(*model().Player) == Basefunc::OpensPanel; });
        openPanel->onTap([] { if (offered()) offered()->OpenPanelEvent(); });
        work->visibleIf([] { return Basefunc::takesWorker(near(), *model().Player) && model().Player->WorkTarget() != near(); });
        work->onTap([] { if (Basefunc::takesWorker(near(), *model().Player)) model().Player->setWorkTarget(near()); });
        // A building can be pulled down only while it offers the player anything: not a site at which somebody builds already.
        chaichu->visibleIf([] { return offered() && near()->get<script_build>(); });
        chaichu->onTap([] { if (offered()) near()->need<script_build>().OnClickChaichu(); });
        callNpc->visibleIf([] { return near() && CanCall(*near()); }).onTap([] { if (near()) CallAllNpcHere(*near(), true); });
    }

    // From the thing's first function that says anything: what a building is comes before what it will do.
    static std::string lineOf(Object& thing, std::string (Basefunc::*words)() const) {
        std::string line;
        thing.eachComponent([&](Component& part) {
            if (const auto* func = dynamic_cast<Basefunc*>(&part); func && line.empty()) line = (func->*words)();
        });
        return line;
    }

    void poll() override {
        if (std::exchange(showing, near()) != bool(near())) helper2::FadingSet(*interactivePanel, showing, 0.3f);
        if (showing) RefreshInteractivePanel(*near());
    }

    void RefreshInteractivePanel(Object& thing) {
        nearestBuildName->set(thing.need<MapThing>().title());
        nearPicture->picture = partOf<Sprite>(thing, "pic").picture;
        const std::string state = lineOf(thing, &Basefunc::StateInfoText), help = lineOf(thing, &Basefunc::adviceText);
        const auto* building = thing.get<script_build>();
        stateInfo->set(state.empty() && building ? building->row().FuncDesc : state);
        advice->set(help);
        const bool offers = openPanel->object().active() || work->object().active() || callNpc->object().active();
        setSize(*interactivePanel, {530, help.empty() || !offers ? 160.f : 214.f});
    }
};

// The heads of the disciples who work at the near object; a tap on one sends her away, unless a bounty has called her.
struct cooperNpcUI : Control {
    List<Ref<script_npc>> cooperNpcIconExistedList;

    void poll() override {
        const Basefunc* busy = Basefunc::workingFuncOf(viewInsideMap::near());
        const List<Ref<script_npc>> workers = busy ? busy->PartnerList : List<Ref<script_npc>>{};
        if (workers != cooperNpcIconExistedList) RefreshCooperNpcIcon(workers);
    }
    void RefreshCooperNpcIcon(const List<Ref<script_npc>>& workers) {
        fillList<Image>(object(), "cooperNpcIcon", cooperNpcIconExistedList = workers, [](Image& icon, const Ref<script_npc>& npc) {
            partOf<Image>(icon.object(), "head").setPicture(npc->head());
            partOf<Button>(icon.object(), "removeCooper").onTap([npc] { if (npc) npc->WalkRest(); }).visibleIf([npc] { return npc && !npc->isAway(); });
        });
    }
};

// The build menu: what the guide asks for first, what can be built, then what lacks materials, then what is at its limit.
struct editModePanel : Component {
    Ref<TabBar> tabs;
    Ref<ListView> list;
    FIELDS(tabs, list)
    enum Standing { Buildable, Lacking, AtLimit };
    List<const BuiltDongFu*> listed;

    // How many may stand: those that do, and one for each permit in the store.
    static int limitOf(const BuiltDongFu& row) { return model().getBuildNum(row.Id) + model().stock(row.NeedItemToBuild); }
    static Standing standingOf(const BuiltDongFu* row) {
        if (!model().isBuildNumUnlimit && model().stock(row->NeedItemToBuild) < 1) return AtLimit;
        return model().BuildNoNeedMat || script_build::materialsLacking(*row).empty() ? Buildable : Lacking;
    }

    // Where the first thing that it lacks, a material or the permit, is to be had; empty: it can be built.
    static std::string wayTo(const BuiltDongFu& row) {
        const cave::Goods lacking = script_build::materialsLacking(row);
        if (standingOf(&row) != AtLimit) return lacking.empty() ? "" : cave::sourcesOf(lacking.keys()[0], &row);
        const std::string way = cave::wayToPermit(row);
        return way.empty() ? row.Name + "已全部建成" : way;
    }

    void shown() override {
        model().EditMode = true;
        tabs->onChosen([this](int) { list->rewind(), InitBuildButton(true); });
        model().storeChanged.listen(*this, "menu", [this] { InitBuildButton(false); });
        tabs->choose(wanted() ? wanted()->Type1 - 1 : tabs->chosen());
    }
    void hidden() override {
        if (ModelDongFu::instance) model().EditMode = bool(model().placing);
    }
    // What the guide asks for; null: nothing to build.
    static const BuiltDongFu* wanted() {
        const guide* task = cave::currentTask();
        for (const auto [row, count] : pairsOf(task ? task->BuildTask : ""))
            if (model().getBuildHighLevelNum(row) < count) return &SD::BuiltDic.at(row);
        return nullptr;
    }

    // always: fills the list also when its rows and their order are the same. Its cells follow the store by themselves.
    void InitBuildButton(bool always) {
        List<const BuiltDongFu*> rows = rowsOf(SD::BuiltDic);
        std::erase_if(rows, [this](const BuiltDongFu* row) {
            const bool unlocked = model().stock(row->NeedTechRank) > 0 || model().UnlockAllBuild;  // by an item, whatever the rank
            return row->Type1 != tabs->chosen() + 1 || !unlocked;
        });
        ArrayHelper::OrderBy(rows, [first = wanted()](const BuiltDongFu* row) { return row == first ? -1 : int(standingOf(row)); });
        if (always || rows != listed) list->fill(listed = rows, [this](Object& cell, const BuiltDongFu* row) { showEntry(cell, *row); });
    }

    void showEntry(Object& cell, const BuiltDongFu& row) {
        partOf<Text>(cell, "name").set(row.Name);
        partOf<Image>(cell, "icon").setPicture(row.IconImage);
        partOf<Text>(cell, "desc").shows([&row] {
            const std::string way = standingOf(&row) == AtLimit ? cave::wayToPermit(row) : "";
            return way.empty() ? row.FuncDesc : way;
        });
        partOf<Text>(cell, "limit").shows([&row] { return "(" + to_string(model().getBuildNum(row.Id)) + "/" + to_string(limitOf(row)) + ")"; });
        // Despite its name this tells of the limit; the materials that lack are red in the list below.
        partOf<Text>(cell, "lowMaterial").visibleIf([&row] { return standingOf(&row) == AtLimit; });
        partOf<Text>(cell, "lowMaterial").shows([&row] {
            if (script_build::isRising(row)) return "施工中";
            return limitOf(row) == 0 ? "缺少图纸" : "已达上限";
        });
        fillList(nodeBelow(cell, "requireMats"), "matInfoPrefab", row.MaterialDic, [](Object& line, const auto& need) {
            partOf<Image>(line, "matIcon").setPicture(itemRow(need.first).dropIcon);
            partOf<Text>(line, "matName").set(itemRow(need.first).name);
            partOf<Text>(line, "matNum").shows([item = need.first, count = need.second] {
                const std::string words = to_string(model().stock(item)) + "/" + to_string(count);
                return model().stock(item) < count ? "<color=#C8362E>" + words + "</color>" : words;
            });
        });
        cell.need<Button>().onTap([this, &row] {
            const std::string refusal = script_build::startPlacing(row, Camera::main()->view().centre());
            if (refusal.empty()) {
                model().placing->moveToFreeGround();
                Camera::main()->object().need<CameraDrag>().glideTo(model().placing->object().position());
                return object().destroy();
            }
            showTips(refusal);
            if (const std::string way = wayTo(row); !way.empty()) showTips(way);
        });
    }
};

// The guide's task. One that still asks for goods shows them with its rewards beside; else the rewards take their place.
struct dongFuTaskPanel : Component {
    Ref<Text> desc, detailDesc, next, what, later;     // next: what to do now; what, later: headings of goods and rewards
    Ref<Object> goods, rewards;
    Ref<Button> btn;
    Ref<Image> goal;
    FIELDS(desc, detailDesc, next, what, later, goods, rewards, btn, goal)

    static std::string pictureOf(const guide& task) {
        if (!task.BuildTask.empty()) return SD::BuiltDic.at(pairsOf(task.BuildTask).keys()[0]).IconImage;
        if (!task.ItemTask.empty()) return itemRow(pairsOf(task.ItemTask).keys()[0]).icon;
        return SD::BuiltDic.at(task.Id == cave::kCookingTask ? cave::kLowCanteen : cave::kBoard).IconImage;
    }

    static void tellWhatLacks(const guide& task) {
        showTips("提交的资源不足");
        for (const int item : model().GetLackMat(pairsOf(task.ItemTask)).keys())
            if (std::ranges::any_of(model().ItemDroppedTempList, [item](const auto& pile) { return pile->itemAttribute->Id == item; }))
                showTips("地上的" + itemRow(item).name + "搬进仓库才作数");
    }

    void shown() override {
        const guide& task = *cave::currentTask();
        const bool asksGoods = task.BuildTask.empty() && !task.ItemTask.empty() && model().data.nTaskStatus == 0;  // 1: handed in
        desc->set("任务目标：" + task.desc);
        helper2::DisplayText(*detailDesc, task.detailDesc, 0.02f);
        next->set(cave::nextStep().words);
        goal->setPicture(pictureOf(task));
        what->set(asksGoods ? "提交资源" : "目标奖励");
        Helper::showItems(asksGoods ? task.ItemTask : task.giveitem, *goods);
        later->object().activate(asksGoods);
        rewards->activate(asksGoods);
        if (asksGoods) Helper::showItems(task.giveitem, *rewards);
        const char* todo = !task.BuildTask.empty() ? "请先完成建造目标" : task.Id == cave::kCookingTask ? "请先完成烹饪" : "请先完成悬赏任务";
        btn->label = asksGoods ? "提交任务目标资源" : cave::isTaskMet() ? "领取奖励" : todo;
        btn->surface = asksGoods && !cave::canHandIn() ? "paper" : "gold";
        btn->pressable = asksGoods || cave::isTaskMet();
        btn->onTap([this, asksGoods, &task] {
            if (asksGoods) return cave::handIn() ? shown() : tellWhatLacks(task);
            if (cave::claimTask()) showTips("任务完成，奖励已放入仓库");
            if (!cave::currentTask()) showFreedom();
            object().destroy();
        });
    }
};

const Registered<EditerSystem> hudEntry("EditerSystem");
const Registered<PlacementButtons> placementEntry("PlacementButtons");
const Registered<viewInsideMap> nearEntry("viewInsideMap");
const Registered<cooperNpcUI> workersEntry("cooperNpcUI");
const Registered<editModePanel> menuEntry("editModePanel");
const Registered<dongFuTaskPanel> taskEntry("dongFuTaskPanel");

}  // namespace
