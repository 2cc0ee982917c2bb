#include "story/world/storyMoveCtrl.h"
#include "core/AudioManager.h"
#include "core/HeroFigure.h"
#include "core/SceneController.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/Lists.h"
#include "core/widgets/Talk.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"
#include "state/GameRuning.h"

namespace {
struct WorldScene : Component {        // the scene "story"
    void started() override {
        Time::setScale(1);
        loadStoryAB([self = Ref<WorldScene>(this)] {
            if (self) addCell("main_UI", self->object());
        });
        loadJuQingAB([] {});           // begun early: the talks of main_UI wait for it
    }
};
}
static const Registered<WorldScene> sceneEntry("WorldScene");
static const Registered<pointRander> pointEntry("pointRander");
static const Registered<storyMap> mapEntry("storyMap");
static const Registered<storyMoveCtrl> entry("storyMoveCtrl");

static constexpr int kTeller = 1;      // hero 陆青崖, whoever fights: he speaks in all that is told here

static TileMap::Cell placeOf(int resourceId) { return cellOf(SD::storyResource_Dic.at(resourceId).xy); }

void pointRander::show(int resourceId) {
    const storyResource& place = SD::storyResource_Dic.at(id = resourceId);
    object().rename(place.name);
    imgBk->setPicture(getPaiZiResourcePng(place));
    txtName->set(place.name);
}

void pointRander::showGanTanHao(int tasklevel) {
    ganTanHao->activate(tasklevel == 1);
    ganTanHao2->activate(tasklevel > 1);
}

void pointRander::shown() {
    marks->setLocalPosition({});
    moveYTo(*marks, 10, 0.7f).ease(Ease::InOutSine).loops(-1);
}

void storyMoveCtrl::started() {
    btnExit->onTap([] {
        game.selectStageID = SceneController::kNoBattle;
        SceneController::GoToSceneByName("Stage");
    });
    back->onTap([this] { openPanel("huisu"); });
    btnReward->onTap([this] { openPanel("storyRewardPanel"); });
    enterSonMap->visibleIf([this] { return curResourceId > 0; }).onTap([this] { openPanel("storySonMap").send("Init", curResourceId); });
    enterStory->visibleIf([this] { return curGotoStroyId > 0; }).onTap([this] { tell(curGotoStroyId, [] {}); });
    rewardDot->visibleIf([] {
        const auto due = [](const juqingreward* row) { return litPoints() >= row->value && !game.danyaoSys.juqingRewardGotDic.has(row->id); };
        return std::ranges::any_of(rowsOf(SD::juqingreward_Dic), due);
    });

    for (const std::string& road : stroyMap->roads) layRoad(road);
    for (const storyResource* place : rowsOf(SD::storyResource_Dic)) {
        if (place->mapid != stroyMap->mapId || place->xy.empty()) continue;
        Object& point = addCell("point", *points);
        point.setLocalPosition(tilemap.middleOf(cellOf(place->xy)));
        if (place->size > 0) point.setLocalScale(float(place->size));
        point.need<Button>().onTap([this, place] { checkMove(place->id); });
        listPoints.add(&point.need<pointRander>());
        listPoints.back()->id = place->id;
    }
    dressAsHero(*playerAnimation, kTeller);
    setPlayerPostion();
    loadJuQingAB([self = Ref<storyMoveCtrl>(this)] {
        if (const int due = storyAfterVictory(); self && due > 0) self->tell(due, victoryTold);
    });
}

void storyMoveCtrl::layRoad(const std::string& road) {
    constexpr float kStride = 20;      // units from one drawn step to the next
    const auto [from, to] = cellOf(road);              // reads "place-place" just as "x-y"
    tilemap.paint(placeOf(from), placeOf(to));
    Object& steps = addCell("storyTrail", *trails);
    const Vec2 start = tilemap.middleOf(placeOf(from)), way = tilemap.middleOf(placeOf(to)) - start;
    for (float gone = 2 * kStride; gone < way.length() - 2 * kStride; gone += kStride)
        addCell("storyStep", steps).setLocalPosition(start + way.unit() * gone);
    listTrails.add({from, to, &steps});
}

Object& storyMoveCtrl::openPanel(std::string_view name) {
    sonmap->eachChild([](Object& closed) { closed.destroy(); });
    Object& panel = addCell(name, *sonmap);
    panel.activate(true);
    return panel;
}

void storyMoveCtrl::setPlayerPostion() {
    const TileMap::Cell saved{game.huanjingdata.storyHeroX, game.huanjingdata.storyHeroY};
    heroAt = tilemap.middleOf(saved.x > 0 && saved.y > 0 && tilemap.hasTile(saved) ? saved : placeOf(listPoints[0]->id));
    pathList.clear();
    playerAnimation->play("stand");
    framesToFollow = 3;
    checkEvent();
}

void storyMoveCtrl::checkMove(int resourceId) {
    const TileMap::Cell start = tilemap.cellAt(heroAt), goal = placeOf(resourceId);
    const auto wayOver = [&](const TileMap& roads) {
        AStarManager search;
        search.InitAStarManeger(roads, stroyMap->mapWidth, stroyMap->mapHeight);
        return search.FindPath(start, goal);
    };
    TileMap known(kCell);              // roads that the story has shown; the hero takes others only where none of these leads there
    for (const Trail& trail : listTrails)
        if (trail.steps->active()) known.paint(placeOf(trail.from), placeOf(trail.to));
    auto path = wayOver(known);
    if (!path || path->empty()) path = wayOver(tilemap);
    if (!path) return;                 // none can begin or end there (see FindPath): the tap counts for nothing
    if (path->count() < 2) return stand();             // he is there or in the next cell already, or finds no way
    pathList = *path;
    playerAnimation->play("run");
    curGotoStroyId = curResourceId = 0;
}

void storyMoveCtrl::stand() {
    pathList.clear();
    playerAnimation->play("stand");
    keepHeroCell(tilemap.cellAt(heroAt));
    checkEvent();
}

void storyMoveCtrl::checkWalk() {
    constexpr float kMoveSpeed = 7.5f * kCell;         // units a second
    const Vec2 goal = tilemap.middleOf(pathList[0]), way = goal - heroAt;
    const float stride = kMoveSpeed * Time::delta();
    if (way.x != 0) player->setLocalScale({way.x < 0 ? -1.f : 1.f, 1});
    heroAt = way.length() <= stride ? goal : heroAt + way.unit() * stride;
    if (heroAt == goal) pathList.removeAt(0);
    if (!isMoving()) stand();
    framesToFollow = 1;
}

void storyMoveCtrl::frame() {
    if (isMoving()) checkWalk();
    if (framesToFollow > 0) --framesToFollow, follow();
}

void storyMoveCtrl::follow() {
    player->setLocalPosition(heroAt);
    const float seen = sizeOf(paper->object()).x, room = float(stroyMap->mapWidth) * kCell - seen;
    // Shares of the way that the scroll can go. With a walking hero it takes a second for the whole.
    const float wanted = std::clamp((heroAt.x - seen / 2) / room, 0.f, 1.f), step = isMoving() ? Time::delta() : 1;
    paper->setShare(paper->share() + std::clamp(wanted - paper->share(), -step, step));
}

// Places that aren't shown yet take part as well, and of several beside the hero the last one counts.
void storyMoveCtrl::checkEvent() {
    imgMainTask->activate(false);
    curGotoStroyId = curResourceId = 0;
    for (const Ref<pointRander>& point : listPoints) {
        const PendingStory pending = pendingWithin(point->id);
        point->show(point->id);
        point->showGanTanHao(pending.level);
        showMainTaskTitle(pending);
        if (!placeOf(point->id).touches(tilemap.cellAt(heroAt))) continue;
        curGotoStroyId = pendingAt(point->id).story;
        curResourceId = signpostsOf(point->id).empty() ? 0 : point->id;
    }
    checkFog();
    checkRoadPoint();
}

void storyMoveCtrl::showMainTaskTitle(const PendingStory& pending) {
    if (pending.level != 1) return;
    imgMainTask->activate(true);
    txtMainTask->set("主线 · " + pending.title);
}

void storyMoveCtrl::checkRoadPoint() {
    for (const Ref<pointRander>& point : listPoints) point->object().activate(isRevealed(point->id));
    for (const Trail& trail : listTrails) trail.steps->activate(isRevealed(trail.from) && isRevealed(trail.to));
}

// The fog changes at once when the hero has just been put somewhere (see framesToFollow), else slowly.
void storyMoveCtrl::checkFog() {
    for (const auto& [id, fog] : SD::mapFog_Dic) fadeTo(*stroyMap->fogs[id - 1], isFogShown(fog), framesToFollow > 1 ? 0 : 1.2f);
}

void storyMoveCtrl::tell(int story, std::function<void()> after) {
    showNpcEvent({}, story, &object(), [this, after] {
        if (!prepareFightOfTalk()) return checkEvent(), after();
        AudioManager::PlayUISound("pickItem");
        SceneController::GoToSceneByName("Main");
    });
    // A veil over the map takes the place of the backdrop that each talk begins with, the sect's hall.
    if (const Talk* talk = object().getBelow<Talk>(false)) partOf<Image>(talk->object(), "backImag").setPicture("scrim_3");
}
