/*
 * Runs the sect's mountain: a table of buildings says what a tap opens, what locks it and when its
 * red dot shows, and zmPanel applies that table to the nodes of the screen. While the guide runs,
 * a tap on any disciple leads to guidePanel, and claiming a reward there moves the guide on and
 * opens the buildings that waited for that step. Locks are laid anew whenever the mountain is
 * shown, after guide::begin. From frame to frame the panel only watches whether the player still
 * has a sect and whether the number of disciples has changed.
 */
#include "config/Heroes.h"
#include "core/SceneController.h"
#include "core/widgets/ScreenKit.h"
#include "engine/draw/Figure.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"
#include "sect/Guide.h"
#include "sect/SectRules.h"
#include "sect/disciples/npcCtrl.h"
#include "sect/screens/DiscipleCells.h"
#include "sect/screens/Libraries.h"
#include "sect/screens/zongmenLock1.h"
#include "sect/techniques/Techniques.h"
#include "state/Counters.h"
#include "state/service/Rankings.h"
#include "state/service/StageRules.h"

namespace guide = sect::guide;

namespace {

void drawSalary() {
    // An empty string means the salary was paid; only then are the goods shown.
    if (const std::string refusal = sect::drawSalary(); !refusal.empty()) return showTips(refusal);
    showGetItem(sect::kSalary);
}

// One row for each service. A new one needs a node of the name in button below the screen, or
// there is nothing to bind the tap to.
struct Building {
    std::string_view button;                           // its node on the screen
    // mountain is the panel itself, handed on for an entry that leaves for another map, as
    // btnMuZhuang does.
    void (*enter)(const Component& mountain);
    int guideStep = 0;                                 // of the guide; its reward opens the building. 0: doesn't wait for the guide
    int level = 0;                                     // the player's, from which it is open
    bool small = false;                                // has the smaller padlock
    bool earthly = false;                              // the immortals' sect has none
    bool (*wants)() = nullptr;                         // its red dot
};

// The taps and red dots set up in made keep pointers to these rows, so the table has to live as
// long as the program. The rows wait either for a step of the guide or for the player's level, not
// for both.
const Building kBuildings[] = {
    {.button = "btnJuanXian", .enter = [](auto&) { openScreen("juanZengPanel"); }, .guideStep = 1, .small = true, .earthly = true,
     .wants = [] { return sect::donationsLeft(sect::Donation::Copper) > 0; }},
    {.button = "btnCangJingGe", .enter = [](auto&) { showLibrary(sect::own()); }, .guideStep = 2,
     .wants = sect::libraryHelps},
    {.button = "btnGongFa", .enter = [](auto&) { openScreen("gongFaPanel"); }, .guideStep = 3, .small = true},
    {.button = "btnLianGongFang", .enter = [](auto&) { openScreen("lgfPanel"); }, .guideStep = guide::kOpensTraining, .wants = techniques::trainingWaits},
    {.button = "btnYiShiDaTing", .enter = [](auto&) { openScreen("zhiweiPanel"); }, .guideStep = 4, .wants = sect::postWaits},
    {.button = "btnTask", .enter = [](auto&) { openScreen("zongmenTaskPanel"); }, .guideStep = 5, .earthly = true, .wants = sect::bountyWaits},
    {.button = "btnNeiWu", .enter = [](auto&) { openScreen("neiWuPanel"); }, .guideStep = 5, .earthly = true, .wants = sect::choreWaits},
    {.button = "btnGongFeng", .enter = [](auto&) { drawSalary(); }, .guideStep = 5, .small = true, .earthly = true, .wants = sect::salaryWaits},
    {.button = "btnWenDaoGe", .enter = [](auto&) { openScreen("wendaoGePanel"); }, .guideStep = 5, .earthly = true, .wants = sect::wenDaoHelps},
    {.button = "btnMuZhuang", .enter = [](auto& mountain) { SceneController::enterCopyMap(kDummies, mountain); }, .guideStep = 5, .small = true},
    {.button = "btnJiuJie", .enter = [](auto&) { openScreen("jiuJiePane"); }, .level = 21, .wants = [] { return rankingWaits("jiuJiePane"); }},
    {.button = "btnFuFa", .enter = [](auto&) { loadFuFaAB([] { openScreen("fufaPanel"); }); }, .level = 21, .wants = techniques::talismanWaits},
    {.button = "btnLianQi", .enter = [](auto&) { openScreen("lianQiPanel"); }, .level = 41},
    {.button = "btnShenHuoLianQi", .enter = [](auto&) { openScreen("shenhuoPanel"); }, .level = 61},
};

// A building opens after its step, not at it: guideStep 2 is locked at steps 1 and 2 and open from
// 3. With guideStep 0 nothing is held back once the steps have begun at 1.
bool waitsForGuide(const Building& building) { return guide::runs() && guide::step() <= building.guideStep; }

// What the guide says at the present step, and its reward.
struct guidePanel : Component {
    Ref<Figure> npcImage;
    Ref<Text> txtNpcName, txtContent, txtTaskNeed, txtWhere;
    Ref<Object> listContent;
    Ref<Button> btnGetReward;
    FIELDS(npcImage, txtNpcName, txtContent, txtTaskNeed, txtWhere, listContent, btnGetReward)

    void init(const npcInfo& npc, const guide::Step& step, std::function<void()> claim) {
        dressAs(*npcImage, npc);
        txtNpcName->set(npc.name);
        txtContent->set(step.words);
        // A text taken at opening; it moves on when the guide is visited again.
        txtTaskNeed->set(step.progress);
        txtWhere->set(step.where);
        Helper::showItems(step.reward, *listContent);
        // The reward can be seen from the start but is taken only when the step is met.
        btnGetReward->pressable = step.met;
        // Closes before claiming, so the goods and the opened locks are seen on the mountain
        // behind.
        btnGetReward->onTap([this, claim] { object().activate(false), claim(); });
    }
};

// The sect's mountain: a building for each of its services, and the fellow disciples.
struct zmPanel : Component {
    Ref<Image> imgZongMenBack;
    Ref<ListView> listContentNpc;
    Ref<Button> btnClose, btnAllNpc;
    Ref<Text> txtPost, txtGuide;
    Ref<Image> guideBubble;
    Ref<Object> roster;                                // all fellow disciples on one sheet
    FIELDS(imgZongMenBack, listContentNpc, btnClose, btnAllNpc, txtPost, txtGuide, guideBubble, roster)
    static void messages(auto&& on) {
        on("selectNpc", &zmPanel::selectNpc);
        on("showAllNpc", &zmPanel::showAllNpc);
        on("callGuide", &zmPanel::callGuide);
    }
    // shownDisciples counts all of listNpc, not only this sect's members, since it is compared
    // with that whole count in frame.
    int shownSect = 0, shownDisciples = 0;
    std::string called;                                // what the guide says in her bubble after a tap on a lock
    double calledUntil = 0;                            // ... until then; Time::real()

    Object& nodeOf(const Building& building) const { return nodeBelow(object(), building.button); }

    void made() override {
        for (const Building& building : kBuildings) {
            nodeOf(building).need<Button>().onTap([this, &building] { building.enter(*this); });
            // Tested from left to right: a row without wants has no dot, and while a building
            // waits for the guide its service isn't asked.
            partOf<RedDot>(nodeOf(building), "Armature").visibleIf([&building] { return building.wants && !waitsForGuide(building) && building.wants(); });
        }
        btnClose->visibleIf([] { return guide::step() != 1; });  // no way out before the guide's welcome
        btnAllNpc->onTap([this] { showRoster(); });
        txtPost->shows([] { return sect::postName(sect::post()); });
        guideBubble->visibleIf(guide::runs);
        // Words called by a tap on a lock go first until their time is up; then the bubble falls
        // back to whether the present step is met.
        txtGuide->shows([this] { return Time::real() < calledUntil ? called : guide::current().met ? "快来找我呀！" : "有事找我哦"; });
    }

    void shown() override {
        shownSect = sect::own();
        // Without a sect there is nothing to fill, and frame closes the panel.
        if (shownSect < 1) return;
        sect::dropUnknownChore();
        sect::bounties();                              // draws them: one that is done already is marked before he opens the board
        object().need<Window>().title = SD::zongmen_dic.at(shownSect).name;
        imgZongMenBack->setPicture("img_zongmen_bg_" + std::to_string(shownSect));
        txtPost->object().parent()->activate(shownSect != kImmortals);
        // Set for each building, both on and off, because the same nodes serve the next sect, too.
        for (const Building& building : kBuildings) nodeOf(building).activate(!building.earthly || shownSect != kImmortals);
        // With 3 fragments broken up the tip names 3 and 3 times kStonesOfFragment; with none it
        // stays silent.
        if (const int count = sect::breakUpWhiteFragments())
            showTips("自动分解未锁定的白色本命残片：" + std::to_string(count) + "个，得灵石x" + std::to_string(count * sect::kStonesOfFragment));
        guide::begin();
        showAllNpc();
        freshLockByGuid();
    }

    // The sect's halls may send the player out of the sect, or bring a new disciple.
    void frame() override {
        // The list is refilled only when the count differs, not on each frame.
        if (sect::own() < 1) object().activate(false);
        else if (game.NPCData.listNpc.count() != shownDisciples) showAllNpc();
    }

    void showAllNpc() {
        shownDisciples = game.NPCData.listNpc.count();
        listDisciples(*listContentNpc, npcCtrl::membersOf(shownSect), object());
        // The label counts the rows just listed, so it must be set after them: with 12 disciples
        // in listNpc and 5 of this sect it says 5.
        btnAllNpc->label = "同门 " + std::to_string(listContentNpc->count()) + " 人";
    }

    // A tap on a building's lock: the guide tells how many of her steps are left until it opens.
    void callGuide(const Ref<Object>& lock) {
        // Relies on addLock placing the lock directly under its building's node. The message must
        // come from such a lock, as the result is used without a test for none.
        const Building* locked = std::ranges::find_if(kBuildings, [&](const Building& building) { return lock->parent() == &nodeOf(building); });
        constexpr float kTells = 3, kShakes = 0.4f;    // s
        // The present step counts, too, hence the + 1: guideStep 5 at step 3 leaves steps 3, 4 and
        // 5, so 3.
        called = "再随我办" + std::to_string(locked->guideStep - guide::step() + 1) + "件事就开";
        // Another tap starts the time anew.
        calledUntil = Time::real() + kTells;
        shakeScale(guideBubble->object(), kShakes, 0.2f);
    }

    void showRoster() {
        roster->activate(true);
        listDisciples(partOf<ListView>(*roster, "list"), npcCtrl::membersOf(shownSect), object());
    }

    void selectNpc(const Shared<npcInfo>& npc) {
        roster->activate(false);
        if (!guide::runs()) return showNpcInfo(npc, &object());
        // Only a tip: the guide's panel opens all the same, whoever was tapped.
        if (!guide::leads(*npc)) showTips("先办完" + guide::leader()->name + "交代的事，再去见其他同门");
        openScreen("guidePanel")->need<guidePanel>().init(*guide::leader(), guide::current(), [this] { claimStep(); });
    }

    void claimStep() {
        const std::optional<std::string> came = guide::claim();
        // Nothing was claimed, so the locks stay as they are.
        if (!came) return;
        showGetItem(*came);
        // Runs after the claim, as waitsForGuide reads the new step: going from 2 to 3 opens the
        // buildings with guideStep 2. The test of guideStep leaves the locks for level alone.
        for (const Building& building : kBuildings)
            if (zongmenLock1* lock = nodeOf(building).getBelow<zongmenLock1>(); lock && building.guideStep && !waitsForGuide(building)) lock->unLockStatus();
    }

    // Without a guide (step 0: the player had learnt a sect's art before there was one) no building is locked.
    void freshLockByGuid() {
        for (const Building& building : kBuildings) {
            // The level itself is enough: at 20 a building of level 21 is locked, at 21 it is
            // open. Level 0 locks nothing.
            const bool tooYoung = guide::step() > 0 && game.lv < building.level;
            zongmenLock1* old = nodeOf(building).getBelow<zongmenLock1>();
            // This runs each time the mountain is shown, so the former lock goes first, or a
            // second would be laid over it. One already unlocked is left to itself.
            if (old && !old->unlock_status) old->object().destroy();
            // A lock of the guide bears no text; callGuide tells how much is left. A lock for
            // level names the realm needed.
            if (waitsForGuide(building)) addLock(building, "");
            else if (tooYoung) addLock(building, "境界达到 " + SD::break_Dic.at(building.level).name + " 开放");
        }
    }

    void addLock(const Building& building, std::string tips) {
        // Goes directly under the building's node, where callGuide, claimStep and freshLockByGuid
        // look for it.
        addCell(building.small ? "zongmenLock2" : "zongmenLock1", nodeOf(building)).need<zongmenLock1>().setTips(std::move(tips));
    }
};

const Registered<guidePanel> guideEntry("guidePanel");
const Registered<zmPanel> mountainEntry("zmPanel");

}  // namespace
