/*
 * Runs the stage map: pages of ten stages along a road, with chests, page rewards and buttons for
 * battles, story chapters and other modes. turnTo sets the page looked at (mapIndex) and its first
 * stage (startStageId), then repaints. curLookStageID is the chosen stage and may lie on another
 * page, while game.curStageID is the furthest stage the player may fight. made() builds the
 * buttons and binds rules that read these values whenever asked; shown() picks stage and page at
 * each opening. StageRoad turns a page's position string into spots, spreads them over its own
 * size and moves its children there.
 */
#include "hub/selcetStageUI.h"
#include "battle/flow/FightCtrl.h"
#include "battle/flow/Landscape.h"
#include "config/C.h"
#include "core/AudioManager.h"
#include "core/SceneController.h"
#include "core/SceneHelper.h"
#include "core/pure/Packed.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/Remedies.h"
#include "core/widgets/Reveal.h"
#include "core/widgets/Screens.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/object/Templates.h"
#include "engine/object/Tween.h"
#include "growth/cultivation/Cultivation.h"
#include "growth/stars/Pets.h"
#include "hub/GuideHand.h"
#include "hub/InnerDoors.h"
#include "state/Counters.h"
#include "state/Saves.h"
#include "state/Snapshot.h"
#include "state/service/Rankings.h"
#include "state/service/Rewards.h"
#include "state/service/StageRules.h"
#include "story/board/Model.h"

const Registered<StageRoad> stageRoad("StageRoad");
const Registered<selcetStageUI> stageMap("selcetStageUI");

// Where the ten stages of each page stand: "x:y", x from -572 to 493, y from -241 to 251. Pages 3, 6 and 7 are alike.
static constexpr std::string_view strMapPointPostion[] = {
    "-568:-178,-504:-61,-382:5,-232:-31,-111:-111,233:-137,88:53,-25:176,115:251,371:227",
    "-102:-241,-282:-160,-453:-44,-416:140,-198:162,-44:84,70:-23,305:-33,423:20,493:119",
    "-545:-89,-403:-148,-278:-179,-152:-193,15:-186,203:-110,93:-14,-94:67,57:178,270:219",
    "-572:228,-434:190,-331:82,-250:-82,-152:-188,35:-218,190:-74,11:57,-94:204,248:237",
    "-541:-133,-483:0,-384:80,-253:-59,-152:-158,28:-193,108:-29,116:110,174:227,364:239",
    "-545:-89,-403:-148,-278:-179,-152:-193,15:-186,203:-110,93:-14,-94:67,57:178,270:219",
    "-545:-89,-403:-148,-278:-179,-152:-193,15:-186,203:-110,93:-14,-94:67,57:178,270:219",
    "-102:-241,-286:-162,-456:-42,-414:141,-210:167,-35:78,102:-38,274:-35,424:15,486:119",
};
// showStage() indexes this table with mapIndex - 1, so each page needs its own string.
static_assert(std::size(strMapPointPostion) == kPages);

// ---- The road ----------------------------------------------------------------------------------------------------------

void StageRoad::show(std::string_view positions) {
    given.clear();
    // Forgetting the size makes lay() spread again for the new page, even though the road itself
    // is as large as before.
    spreadFor = {};
    for (const std::string& pair : text::split(positions, ',')) {
        const List<std::string> xy = text::split(pair, ':');
        given.add({float(Helper::numberOf(xy[0])), float(Helper::numberOf(xy[1]))});
    }
}

// Moves two stages apart, the shorter way, when their landmarks, chests or names would meet.
static void part(Vec2& a, Vec2& b, bool sideways) {
    // How far the two boxes of size kStage overlap on each axis. Being clear on one axis is
    // enough, so a value of zero or less on either ends the work.
    const Vec2 apart = b - a, lacking{StageRoad::kStage.x - std::abs(apart.x), StageRoad::kStage.y - std::abs(apart.y)};
    if (lacking.x <= 0 || lacking.y <= 0) return;
    // The push runs along the axis with the smaller overlap, unless sideways is asked for.
    // copysign points it from a to b, and still gives a direction when both share the same
    // coordinate.
    const Vec2 push = sideways || lacking.x < lacking.y ? Vec2{std::copysign(lacking.x, apart.x), 0} : Vec2{0, std::copysign(lacking.y, apart.y)};
    // With 10 lacking, each moves 5.5, which leaves them 1 unit further apart than needed, so that
    // rounding doesn't leave a sliver of overlap.
    constexpr float kEach = 0.55f;                     // of what is lacking: a little more than half
    a -= push * kEach;
    b += push * kEach;
}

// The map is as large as the screen lets it be.
void StageRoad::spread(Vec2 size) {
    // Taken from the extremes of the table: 493 + 572 = 1065 and 251 + 241 = 492, with the middle
    // at (493 - 572) / 2 = -39.5 and (251 - 241) / 2 = 5. A place at x -572 thus lands exactly on
    // the left edge, at -size.x / 2.
    constexpr Vec2 kMap{1065, 492}, kMiddle{-39.5f, 5};  // of the places given
    constexpr int kRounds = 60;
    spreadFor = size;
    spots.clear();
    for (const Vec2 one : given) spots.add((one - kMiddle) * Vec2{size.x / kMap.x, size.y / kMap.y});
    // Parting one pair can push a stage into a third, and the clamp can undo a push, hence many
    // rounds. Rounds 0 to 30 take the shorter way, 31 to 59 go sideways. The count is fixed, so
    // this ends even if the stages can't all fit.
    for (int round = 0; round < kRounds; ++round)
        for (int i = 0; i < spots.count(); ++i) {
            for (int k = i + 1; k < spots.count(); ++k) part(spots[i], spots[k], round > kRounds / 2);  // in the end sideways: a column may be too high
            // Clamped after its own pairs are done. Later turns of the same round move just higher
            // indices, so each round ends with every spot inside the area.
            spots[i] = {clamp(spots[i].x, -size.x / 2, size.x / 2), clamp(spots[i].y, -size.y / 2, size.y / 2)};
        }
}

void StageRoad::lay() {
    // Spreading compares all pairs over many rounds, so it is done again just when the size
    // differs from the one last spread for.
    if (const Vec2 size = sizeOf(object()); size != spreadFor) spread(size);
    // The lower of both counts, so neither missing children nor missing spots are indexed.
    for (int i = 0; i < std::min(spots.count(), object().childCount()); ++i) {
        Object& stage = *object().child(i);
        Area& area = areaOf(stage);
        // A stage already in place is left alone, which spares it areaChanged.
        if (area.position == spots[i]) continue;
        area.position = spots[i];
        stage.areaChanged();
    }
}

// A Catmull-Rom curve through the spots: t = 0 gives spot i and t = 1 gives spot i + 1, while the
// neighbours on either side shape the bend. At both ends the outermost spot stands in for the
// missing neighbour. There must be at least one spot.
Vec2 StageRoad::along(int i, float t) const {
    const auto spot = [this](int index) { return spots[std::clamp(index, 0, spots.count() - 1)]; };
    const Vec2 a = spot(i - 1), b = spot(i), c = spot(i + 1), d = spot(i + 2);
    return (b * 2.f + (c - a) * t + (a * 2.f - b * 5.f + c * 4.f - d) * (t * t) + (b * 3.f - a - c * 3.f + d) * (t * t * t)) * 0.5f;
}

// Two points for each stage, its own spot and one half way to the next, in world coordinates.
List<Vec2> StageRoad::course() const {
    List<Vec2> places;
    for (int i = 0; i < spots.count(); ++i)
        for (const float t : {0.f, 0.5f}) places.add(object().toWorld(along(i, t)));
    return places;
}

// Steps: gold where he has been.
void StageRoad::drawOn(Batch& batch, const Affine& at, Vec2, const Paint& inherited) {
    constexpr float kApart = 19, kFoot = 12;           // canvas units
    static const Picture step("circle");
    const Colour ink{0.05f, 0.09f, 0.11f, 0.75f}, gold{0.98f, 0.85f, 0.55f, 1}, pale{0.8f, 0.88f, 0.86f, 0.8f};
    for (int i = 0; i + 1 < spots.count(); ++i) {
        // Parts of about kApart units, and no step on the stages themselves. A distance of 100
        // gives 5 parts and so 4 steps; the minimum of 2 parts leaves at least one step between
        // close stages.
        const int steps = std::max(2, int((spots[i + 1] - spots[i]).length() / kApart));
        for (int k = 1; k < steps; ++k) {
            const Vec2 place = along(i, float(k) / float(steps));
            const Affine here = at * Affine{1, 0, 0, 1, place.x, place.y};
            Paint paint;
            paint.tint = ink;
            // The dark, larger disc is drawn first and stays visible as a rim around the coloured
            // one.
            batch.picture(step, here, {kFoot + 5, kFoot + 2}, {0.5f, 0.5f}, paint.under(inherited));
            // With reached at 3, the stretches from the first to the second and from the second to
            // the third stage are gold, and the one after is pale.
            paint.tint = i + 1 < reached ? gold : pale;
            batch.picture(step, here, {kFoot, kFoot - 3}, {0.5f, 0.5f}, paint.under(inherited));
        }
    }
}

// ---- Opening -----------------------------------------------------------------------------------------------------------

int selcetStageUI::getMapNum() const { return kPages; }

// Words for who has cleared all stages: none is marked.
static std::string beyondTheRoad() {
    const stage& last = SD::stage_Dic.at(kLastStage);
    // Three cases: all trials are done, the trials can be begun now, or the realm for them is
    // still to be reached and is named.
    const std::string next = game.danyaoSys.curSoarStep == kTrials ? "你已飞升，仙界的道法在玉虚宫"
                             : canSoar() ? "下一程是飞升试炼，从山门的“突破”前往"
                                         : "下一程是飞升试炼，修到" + SD::break_Dic.at(kSoaringRealm).name + "开放";
    return std::to_string(kLastStage) + "关已尽数通过\n" + next + "\n出战重走“" + last.stageName + "”，也可另点一关";
}

// False once all stages are cleared, and also while the stage to be fought next is already the
// chosen one. The "next" marks depend on it.
bool selcetStageUI::roadGoesOn() const { return game.curStageID <= kLastStage && curLookStageID != game.curStageID; }

void selcetStageUI::made() {
    makeRoad();
    makeDoors();
    txtTili->shows([] { return "体力 " + std::to_string(game.tili) + "/20"; });
    button("btnClose").onTap([this] { object().activate(false); });
    button("btnAttack").onTap([this] { startBattle(); });  // the chosen stage, whatever page is looked at
    button("btnGet").onTap([this] { showPresents(); });
    button("closeAwardPanel").onTap([this] {
        rewardPanel->activate(false);
        // Presents may have been claimed in the panel, so the line about them on the map is
        // written anew.
        showStageReward(mapIndex);
    });
}

// The stages of the page, the notes over them, and the way to the other pages.
void selcetStageUI::makeRoad() {
    // The same ten buttons serve all pages. Their callbacks keep the index i and read startStageId
    // when they run: the fourth button means stage 24 on page 3, where startStageId is 21.
    for (int i = 0; i < kPageStages; ++i) {
        Object* stage = Templates::make("stagePoint");
        stage->rename("stage" + std::to_string(i + 1));
        stage->moveTo(&road->object(), Object::Keep::Local);
        // Stages beyond game.curStageID can't be pressed; startBattle counts on this when it
        // treats a refusal as lack of stamina.
        stage->need<Button>().onTap([this, i] { selectStage(startStageId + i); }).pressableIf([this, i] { return startStageId + i <= game.curStageID; });
        stage->find("next")->need<RedDot>().visibleIf([this, i] { return startStageId + i == game.curStageID && roadGoesOn(); });
        listButtons.add(Ref<Object>(stage));
    }
    Object& elsewhere = *object().findBelow("elsewhere");
    // Capped as in startBattle: with all stages cleared the choice may lie past the last one, and
    // the battle then goes to kLastStage.
    elsewhere.need<Image>().visibleIf([this] { return mapIndex != pageOf(std::min(curLookStageID, kLastStage)); });
    elsewhere.find("words")->need<Text>().shows([this] {
        const stage& row = SD::stage_Dic.at(std::min(curLookStageID, kLastStage));
        return "出战仍去“" + row.stageName + "”第" + row.name + "关";
    });
    Object& end = *object().findBelow("end");
    end.need<Image>().visibleIf([this] { return curLookStageID > kLastStage; });
    end.find("words")->need<Text>().shows(beyondTheRoad);
    button("btnLeft").onTap([this] { reduceMapIndex(); }).visibleIf([this] { return mapIndex > 1; });
    button("btnRight").onTap([this] { addMapIndex(); }).visibleIf([this] { return mapIndex < getMapNum(); });
    // On page 1 the left button asks for pages 1 to 0, so the loop looks at none.
    const auto waitsOn = [](int first, int last) {      // pages with something to claim, or a story to begin
        for (int page = first; page <= last; ++page)
            if (presentsWait(game, page)) return true;
        return storyWaits(first, last);
    };
    dot("btnLeft", "mark").visibleIf([this, waitsOn] { return waitsOn(1, mapIndex - 1); });
    dot("btnRight", "mark").visibleIf([this, waitsOn] { return waitsOn(mapIndex + 1, getMapNum()); });
    // Points towards the page of the stage to be fought next, when the player looks at a later
    // one; the right button does the same from an earlier one.
    dot("btnLeft", "next").visibleIf([this] { return roadGoesOn() && pageOf(game.curStageID) < mapIndex; });
    dot("btnRight", "next").visibleIf([this] { return roadGoesOn() && pageOf(game.curStageID) > mapIndex; });
}

// What opens from the map beside the stages.
void selcetStageUI::makeDoors() {
    // The door is looked up once, when the button is made, but whether it is open is asked each
    // time. The name must belong to an inner door, as the pointer is used without a test.
    const auto opened = [](const char* name) { return [door = innerDoor(name)] { return door->isOpen(); }; };
    button("btnChapter1").onTap([this] { startChapter(1); }).visibleIf([this] { return mapIndex == 1; });
    button("btnChapter2").onTap([this] { startChapter(2); }).visibleIf([this] { return mapIndex == 2; });
    button("btnStory").onTap([this] { SceneController::visit("story", *this); }).visibleIf(opened("btnStory"));
    for (const char* story : {"btnChapter1", "btnChapter2", "btnStory"}) dot(story, "mark").visibleIf([door = innerDoor(story)] { return door->waits(); });
    button("btnWuJin").onTap([this] { openMode("infiPanel"); });
    dot("btnWuJin", "mark").visibleIf([] { return rankingWaits("infiPanel"); });
    button("btnZhenLinDiGong").onTap([this] {
        constexpr int kRealm = 21;                     // at which InnerDoors.cpp has the player told of the palace
        if (game.lv < kRealm) return advise("突破到金丹，真灵地宫便开"), showTips("修士，金丹期方可进入真灵副本");
        openMode("panelZhengLingDiGong");
    }).visibleIf(opened("btnZhenLinDiGong"));
    // The pets' button hints at the pets in a chest of this page, until the player takes them.
    button("btnPet").onTap([this] { openMode("PetPanel_UI"); }).visibleIf([this] { return mapIndex == 1 && !game.dicGetStageAward.has(kPetStage); });
    button("btnLianDan").onTap([this] { openMode("lianDanPanel"); });
    button("btnMuZhuang").onTap([this] { SceneController::enterCopyMap(kDummies, *this); });
    button("btnConnect").onTap([this] { object().find("connectPanel")->activate(true); }).visibleIf([] { return game.openLianJi == 1; });
}

void selcetStageUI::shown() {
    rootimage->setLocalScale(0.9f);
    scaleTo(*rootimage, {1, 1}, 0.3f).ease(Ease::OutExpo);
    rootimage->need<Group>().alpha = 0.1f;
    fadeTo(*rootimage, 1, 0.2f);
    fit();
    rewardPanel->activate(false);

    const GuideHand* guide = GuideHand::current();
    // A stage the guide wants goes before the one fought last; 0 means that it wants none.
    const int wanted = guide ? guide->wantedStage() : 0, last = wanted ? wanted : myPlayerPrefs::GetInt("selectStageID");
    // Never beyond what is open: a wanted stage 25 with game.curStageID at 18 gives 18. Without a
    // remembered stage the furthest one is chosen.
    curLookStageID = last >= 1 ? std::min(last, game.curStageID) : game.curStageID;
    turnTo(pageOf(curLookStageID));
    loadLooks();
    // Has to follow turnTo, because the marker is put on one of the buttons of the page then
    // shown.
    if (curLookStageID <= kLastStage) showStage(SD::stage_Dic.at(curLookStageID));
    else infoView->HideStageInfo();                    // all cleared: none is marked
}

// The first battle needs them too; until they are there the map shows no monsters and no places.
Task selcetStageUI::loadLooks() {
    // A loaded bundle is kept in game, so later openings don't load it again. One that failed
    // stays empty and is tried again the next time the map opens.
    for (const auto& [path, kept] : {std::pair{C::AB_FIGHTMAP, &game.fightMapAB}, {C::AB_MONSTER, &game.monsterAB}}) {
        if (*kept) continue;
        const Bundle bundle = Bundle::open(path);
        if (co_await bundle.loading()) *kept = bundle;
    }
    // The page was first painted while bundles could still be missing, so its places and monsters
    // are shown once more. mapIndex is read now, so a page turned during the loading is the one
    // that gets them.
    showPlace();
    infoView->showMonsters();
}

// On a screen less wide than 2:1 the right edge is smaller. The road takes the room between the edges.
void selcetStageUI::fit() {
    constexpr float kModes = 176, kFoot = 140, kSide = 548, kTop = 184;  // around the road
    const float share = isPadUI() ? 0.88f : 1;
    // The flag lets the first call through even if the scale already matches, since the road has
    // not been stretched yet. After that just a changed share leads to new work.
    if (side->localScale().x == share && fitted) return;
    fitted = true;
    logScreenSize();
    side->setLocalScale(share);
    fight->setLocalScale(share);
    // The right margin shrinks with the side panel: at 0.88 it is 548 * 0.88 = 482.24, and the
    // road gains the difference.
    areaOf(road->object()).stretch(kModes, kFoot, kSide * share, kTop);
    road->object().areaChanged();
}

// ---- The page ------------------------------------------------------------------------------------------------------------

void selcetStageUI::turnTo(int page) {
    mapIndex = page;
    // Stages are numbered on across pages: page 1 starts at 1, page 3 at 21. The repaint below
    // relies on both fields being set.
    startStageId = (mapIndex - 1) * kPageStages + 1;
    showStage();
}

void selcetStageUI::showStage() {
    constexpr Colour kDusk{0.5f, 0.58f, 0.62f, 1}, kDay{1, 1, 1, 1};
    Log::debug("当前地图第一关:" + std::to_string(startStageId) + "当前地图编号:" + std::to_string(mapIndex) + "当前选中关卡：" + std::to_string(curLookStageID));
    showStageReward(mapIndex);
    backPic->setPicture("img_stage_map_" + std::to_string(mapIndex));
    showPlace();
    road->show(strMapPointPostion[mapIndex - 1]);
    // Counted from this page's first stage: game.curStageID 13 gives 3 on page 2, and -7 on page
    // 3, where the whole road stays pale. On a page left behind it exceeds the ten stages and all
    // of it is gold.
    road->reached = game.curStageID - startStageId + 1;
    const std::string& title = SD::stage_Dic.at(startStageId).stageName;
    txtStage->set(title.find("天元山") == title.npos ? title : title + "（合体期）");  // no page bears that name today

    // Off until the loop meets the chosen stage, which may be on another page; then no stage here
    // is marked.
    vx->activate(false);
    for (int i = 0; i < kPageStages; ++i) {
        Object& point = *listButtons[i];
        const int id = startStageId + i;
        // The last stage of a page is its lord's: it wears a skull instead of a number.
        const bool open = id <= game.curStageID, lord = i + 1 == kPageStages;
        const std::string ground = id < game.curStageID ? "sword" : open ? "fire" : "ash";  // cleared, to be fought, locked
        point.find("face")->need<Image>().setPicture("badge:" + ground + (lord ? ":daemon-skull" : ":"));
        point.find("landmark")->need<Image>().tint = open ? kDay : kDusk;
        point.find("light")->activate(id == game.curStageID);
        point.find("num")->need<Text>().set(lord ? "" : std::to_string(i + 1));
        point.find("num")->need<Text>().style.colour = open ? Colour::parse("#FBE6AE") : Colour::parse("#9FB5B5");
        point.find("name")->need<Text>().set(SD::stage_Dic.at(id).stageName);
        Object& chest = *point.find("stageAward");
        chest.need<stageAwardRander>().Init(id, object());
        chest.activate(hasChest(game, id));
        // What follows is for the chosen stage alone, so anything meant for all ten has to stand
        // above this line.
        if (id != curLookStageID) continue;
        vx->moveTo(&point, Object::Keep::Local);
        vx->setLocalPosition({});
        vx->activate(true);
    }
    // Unlike the marks bound in makeDoors, these locks are set just when the page is painted.
    for (const char* name : {"btnChapter1", "btnChapter2"}) object().findBelow(name)->findBelow("lock")->activate(!innerDoor(name)->isOpen());
}

// The page's region, and at each stage the landmark of its battle.
void selcetStageUI::showPlace() {
    // Without the map bundle there is nothing to show yet; loadLooks calls this again after trying
    // to load it.
    if (!game.fightMapAB) return;
    land->show("page_" + std::to_string(mapIndex));
    for (int i = 0; i < kPageStages; ++i) {
        Image& landmark = listButtons[i]->find("landmark")->need<Image>();
        landmark.picture = LandscapeView::landmarkOf(SD::stage_Dic.at(startStageId + i).mapPre);
    }
}

// No tree stands on the road, whatever the screen's shape.
void selcetStageUI::lateFrame() {
    constexpr float kClear = 84;                       // canvas units
    constexpr Vec2 kTall{0, 40};                       // what stands below the road reaches up to it
    if (!land->landscape()) return;
    // Taken anew each time, so the clearing follows the road after a turn of the page or a change
    // of size.
    List<Vec2> places = road->course();
    // The road's points are taken where they lie once the map is open: until then the map still grows.
    for (Vec2& place : places) place = object().toWorld(rootimage->toLocal(place) - kTall);
    land->landscape()->clearAround(places, kClear);
}

// Changes the choice for this map alone; it is remembered under "selectStageID" when the battle
// starts.
void selcetStageUI::selectStage(int stage) {
    curLookStageID = stage;
    showStage(SD::stage_Dic.at(stage));
}

void selcetStageUI::showStage(const stage& row) {
    infoView->ShowStageInfo(row);
    // Serves as an index into the buttons of the page on screen, so the row must belong to that
    // page. That holds for both callers: shown() turns to the page first, and selectStage comes
    // from the page's own buttons.
    const int place = Helper::wholeOf(row.name);       // a stage's name is its number on the page
    vx->moveTo(listButtons[place - 1].get(), Object::Keep::Local);
    vx->setLocalPosition({});
    vx->activate(true);
}

// ---- Battles -------------------------------------------------------------------------------------------------------------

void selcetStageUI::getStamina() {
    if (Object* panel = openScreen("getTiLiPanel", this)) panel->send("ShowType", 1);  // 2 would offer copper
}

void selcetStageUI::startBattle() {
    constexpr int kPassTask = 6;                       // of the season pass: battles on the road
    // When all stages are cleared the choice may be one past the end; the last stage is then
    // fought again.
    curLookStageID = std::min(curLookStageID, kLastStage);
    if (enterStage(game, curLookStageID) != Entry::Ok) return getStamina();  // a locked stage can't be chosen
    game.listLog.clear();
    addLog("开始进入战场");
    beginBattle(game, curLookStageID);
    noteEntry();
    game.team.clear();
    // Saved once the battle is begun and the team emptied, and before the scene changes.
    saveData();
    // shown() reads this to choose the same stage when the map next opens.
    myPlayerPrefs::SetInt("selectStageID", game.selectStageID);
    Log::debug("体力扣除保存成功, 进入关卡：" + std::to_string(game.selectStageID));
    countPassTask(game, kPassTask);
    object().activate(false);
    SceneController::GoToSceneByName("Main");          // not enterBattle: from the road he comes back to home itself, not to this map
}

void selcetStageUI::startChapter(int chapter) {
    constexpr int kMost = 30;                          // visits a day; the first chapter has no such limit
    constexpr std::string_view kScene = "1";           // the story board
    AudioManager::PlayUISound("OpenUI");
    // The refusals come first and the payment last, so a visit turned down by the limit or the
    // door costs no stamina. With 29 visits counted one more is let in, with 30 none.
    if (chapter == 2 && getTodayDoNum(game, DayCounter::MountainVisits) >= kMost) return showTips("南山旧日每日仅可进入30次");
    const InnerDoor& door = *innerDoor(chapter == 1 ? "btnChapter1" : "btnChapter2");
    if (!door.isOpen()) return showTips("请先通关第" + std::to_string(door.cleared) + "关");
    if (!payStamina(game)) return getStamina();
    addLog("开始进入chapter" + std::to_string(chapter));
    // Both chapters are counted, though the test above limits just the second.
    addPerDayDoData(game, chapter == 1 ? DayCounter::VillageVisits : DayCounter::MountainVisits, 1);
    // Set before the visit, so that the chapter is known when the story scene opens.
    Model::mapId = chapter;
    beginBattle(game, curLookStageID);                 // as for any battle, one that was broken off is forgotten
    saveData();
    showTips("准备进入剧情场景0");
    SceneController::visit(kScene, *this);
    object().activate(false);
}

void selcetStageUI::openMode(std::string_view screen) {
    // The sound is played just when a screen really opened.
    if (openScreen(screen, this)) AudioManager::PlayUISound("OpenUI");
}

// ---- Presents ------------------------------------------------------------------------------------------------------------

void selcetStageUI::onGetStageAward(const Ref<Object>& cell) {
    const int id = cell->need<stageAwardRander>().getStageId();
    // Noted before the chest pays, so that the comparison below finds the pets it brought.
    const List<int> before = ownedPets();
    // Taking the chest comes before paying: if it is refused, nothing is handed out.
    if (!takeChest(game, id)) return;                  // no chest holds herbs: the bag never refuses any of it
    const std::string came = provideRewards(SD::stage_Dic.at(id).reward);
    cell->activate(false);
    showGetItem(came);
    Reveal arrival{.title = "灵兽来投", .caption = "可在山门的“灵兽”中令其随行"};
    for (const int pet : ownedPets())
        if (!before.contains(pet)) arrival.tiles.add({getPetIcon(pet), 0, getPetName(pet)});
    if (!arrival.tiles.empty()) showReveal(arrival);
    // The info beside the map may be showing this very stage, so it is drawn again now that the
    // chest is gone.
    if (id == curLookStageID) infoView->ShowStageInfo(SD::stage_Dic.at(id));
}

void selcetStageUI::showStageReward(int mapid) {
    // Three states, with "all claimed" going before "claimable". Just when neither holds is the
    // number of stages still to go written, so 3 left reads "3关后".
    const bool due = canGetStageReward(game, mapid), all = allGotStageReward(game, mapid);
    const int left = nextStageAward(game, mapid);
    stageReward->findBelow("status")->need<Text>().set(all ? "关卡通关奖励已领完" : due ? "关卡通关奖励可领取" : "关卡通关奖励");
    stageReward->findBelow("num")->need<Text>().set(all || due ? "" : std::to_string(left) + "关后");
    stageReward->findBelow("red")->activate(due);
}

void selcetStageUI::showPresents() {
    rewardPanel->activate(true);
    // The list is built anew at each opening, for the page then looked at.
    rewardContent->eachChild([](Object& old) { old.destroy(); });
    // The callbacks below keep this pointer, so the rows must live as long as the cells do.
    for (const StageReward* row : presentsOf(mapIndex)) {
        Object* cell = Templates::make("stageRewardRander");
        const std::string stage = std::to_string(row->stage);
        // game.curStageID is the stage still to be fought, so one less is the number cleared: at
        // 13 the text says 12.
        cell->findBelow("desc")->need<Text>().set("通过第" + stage + "关（" + std::to_string(game.curStageID - 1) + "/" + stage + "）");
        Helper::showItems(row->reward, *cell->findBelow("Content"));
        // The three marks ask the state by themselves: not due, due and unclaimed, or claimed.
        // After a claim the button gives way to "got" without the list being rebuilt.
        cell->findBelow("got")->need<Image>().visibleIf([row] { return hasGotStageReward(game, row->stage); });
        cell->findBelow("noComplete")->need<Text>().visibleIf([row] { return !isDue(game, *row); });
        Button& get = cell->findBelow("get")->need<Button>();
        get.visibleIf([row] { return isDue(game, *row) && !hasGotStageReward(game, row->stage); });
        get.onTap([row] {
            // Room is made sure of first, and onGet decides inside the callback, so a second tap
            // that it refuses pays nothing. The save comes after the rewards are in.
            whenRoomFor(Helper::AnalyzeReward(row->reward), [row] {
                if (!onGet(game, row->id)) return;
                provideRewards(row->reward);
                saveHuanJingData();
                showTips("领取成功");
            });
        });
        cell->moveTo(rewardContent.get(), Object::Keep::Local);
    }
}
