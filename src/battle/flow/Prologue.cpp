#include "battle/flow/FightCtrl.h"
#include "battle/flow/ScrollMap.h"
#include "battle/flow/TileScene.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hud/FightTopUI.h"
#include "config/Stages.h"
#include "core/FactroyManager.h"
#include "core/SceneController.h"
#include "engine/draw/Figure.h"
#include "engine/object/Tween.h"
#include "state/Counters.h"
#include "state/GameRuning.h"
#include "state/Saves.h"

namespace {

// Places in the cast: InitStartMonster adds each to it, in this order.
enum Actor { kMaiden, kElder, kDisciple1, kDisciple2, kDisciple3, kDisciple4, kFish, kTentacles };
enum Talk { kFishRoared = 9998013, kMaidenGone = 9998016 };  // rows of eventTable

// One pass of a motion; an actor that is missing is over at once.
Pending play(const Ref<Object>& actor, const char* motion) {
    Figure* figure = actor ? actor->getBelow<Figure>() : nullptr;
    return figure ? figure->play(motion, 1) : Pending();
}
void stand(const Ref<Object>& actor) {
    if (Figure* figure = actor ? actor->getBelow<Figure>() : nullptr) figure->play("stand");
}
void show(const Ref<Object>& actor, bool shown) {
    if (actor) actor->activate(shown);
}

Ref<Object> effect(const char* name, Vec2 at, float seconds) {  // 0 s: until it is given back
    Ref<Object> made = FactroyManager::CreactSkill(name, at, 0, true);
    if (seconds > 0) FactroyManager::Despawn(made, seconds);
    return made;
}

void goHome() {
    addPerDayDoData(game, DayCounter::BattleMinutes, toInt(game.fightCtrl->topUI->flytimes / 60));
    // Until now it named the stage before this one: the next start of the game would show this scene again.
    myPlayerPrefs::SetInt(kUntold, game.selectStageID);
    SceneController::leaveBattle();
}

}  // namespace

// The maiden seeks shelter with the elder, the great fish comes for her, and she flees.
Task FightCtrl::playPrologue() {
    const auto talk = [this](int event) {
        const Pending over = Pending::open();
        showGuideTalk1(event, [over] { over.finish(); });
        return over;
    };
    List<Ref<Object>>& cast = listStartMonster;
    cast.clear();
    const stage& row = SD::stage_Dic.at(game.selectStageID);
    scrollMap->enable(false);          // one piece of ground, its middle under the cast
    curtilescent->object().setPosition(Vec2{15, 4.5f} - Vec2{float(row.mapW), float(row.mapH)} / 2);
    InitStartMonster("monster_juqing", {11.02f, 3.9f}, false);
    InitStartMonster("monster_zhanglao", {16.9f, 3.9f}, true);
    InitStartMonster("monster_dizi", {17.72f, 5.1f}, true);
    InitStartMonster("monster_dizi", {17.6f, 2.6f}, true);
    InitStartMonster("monster_dizi", {18.3f, 4}, true);
    InitStartMonster("monster_dizi", {19.08f, 3.4f}, true);
    show(cast[kDisciple1], false);     // these two are never seen
    show(cast[kDisciple2], false);
    moveYTo(*player, 5, 1);
    co_await seconds(1.5f);

    if (row.startEvent <= 0) co_return goHome();
    co_await talk(row.startEvent);
    fixCamra();
    InitStartMonster("start_boss_datouyu", {vec1.x - 2, 5.5f}, false);     // at the right edge of the view
    InitStartMonster("start_boss_datouyu_chushou", {vec1.x - 2, 5.5f}, false);
    show(cast[kFish], false);
    show(cast[kTentacles], false);

    // The elder strikes the water.
    run(*this, [elder = cast[kElder]](Component&) -> Task {
        co_await play(elder, "attack_3");
        stand(elder);
    });
    CMShake();
    const Vec2 strike = cast[kElder] ? cast[kElder]->position() : Vec2{16.9f, 3.9f};
    effect("skill_use_st_common_1", strike, 3);
    effect("skill_use_st_huangheshu_1", strike + Vec2{1.5f, 1.5f}, 3);
    co_await seconds(1.2f);

    // The fish rises. The spray's template lays it 5.8 to the left of this place and 9.5 below.
    effect("DaTouYuTeleport_zlw", {vec1.x + 2, 14}, 3);
    show(cast[kFish], true);
    show(cast[kTentacles], true);
    play(cast[kTentacles], "start");
    for (const Actor turning : {kElder, kDisciple3, kDisciple4})
        if (cast[turning]) cast[turning]->need<CharacterArmatureAnimtion>().LookatRight();
    run(*this, [maiden = cast[kMaiden]](Component&) -> Task {
        co_await play(maiden, "start_story_backonestep");
        stand(maiden);
    });
    setCamaraDistanceTween(8, 2);
    co_await play(cast[kFish], "start");

    // The great fish roars.
    const Pending yell = play(cast[kFish], "yell");
    stand(cast[kTentacles]);
    stand(cast[kElder]);
    co_await seconds(1.2f);
    nuhouHitFix = effect("xuangui_nuhou_juqing", {21, 8.5f}, 0);
    SkillShakeScreen(3.1f);
    co_await yell;
    stand(cast[kFish]);
    FactroyManager::Despawn(nuhouHitFix);

    setCVFollow(cast[kMaiden], 0.5f);
    co_await talk(kFishRoared);
    // The maiden flees, and the fish dives after her.
    effect("DaTouYuTeleport_zlw", {vec1.x + 2, 14}, 3);
    show(cast[kFish], false);
    show(cast[kTentacles], false);
    co_await play(cast[kMaiden], "start_story_escape");
    show(cast[kMaiden], false);
    const Pending back = Pending::open();              // the view begins at the hero, not where she was
    setCVFollow(player, cast[kElder], 0.5f, [back] { back.finish(); });
    co_await back;
    co_await talk(kMaidenGone);
    goHome();
}
