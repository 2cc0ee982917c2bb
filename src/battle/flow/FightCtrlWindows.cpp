/*
 * Ends a battle with a result window, runs talks and hints over it, and moves its camera. The
 * functions that show a result go through `open`, which records the outcome on the controller
 * before it shows a window. The camera functions share `cv`, the camera, and `followCM`, a point
 * that the camera follows while it glides from one object to another. Glides and fades run on
 * after the call has returned, so what must come after them is passed as a callback or awaited.
 */
#include "battle/companions/NpcStatus.h"
#include "battle/flow/CameraNoise.h"
#include "battle/flow/FightCtrl.h"
#include "battle/flow/HeroLight.h"
#include "battle/flow/ResultWindow.h"
#include "battle/hud/BaoxiangUI.h"
#include "battle/hud/FightTopUI.h"
#include "battle/hud/selectEntreisUI.h"
#include "config/C.h"
#include "core/widgets/Dialogs.h"
#include "engine/draw/Camera.h"

// Result windows, talks over the battle, and its camera.

// ---- Results -------------------------------------------------------------------------------------------------------

static void open(const Ref<Object>& window, const FightResult& result) {
    if (game.fightCtrl->topUI) game.fightCtrl->topUI->freshUI();  // for the last time: with a result it stands still
    game.fightCtrl->result = result.isWin ? "won" : "lost";
    // The outcome is recorded by now, so a battle without this window still counts as won or lost.
    if (!window) return;
    window->activate(true);
    window->need<ResultWindow>().open(result);
}

// Each of the functions that show a result stops the battle, or its window does.
void FightCtrl::showWin(bool isWin) {
    // Holds its own copies of the window's reference and the flag, since a talk may call it after
    // this function has returned.
    const auto tell = [window = winUI, isWin] { open(window, {.isWin = isWin}); };
    if (isWin && curStage().successEvent > 0) showGuideTalk1(curStage().successEvent, tell);
    else tell();
}

void FightCtrl::showCopyMapWin(bool isWin, double bossMaxHP) {
    game.isFightStop = true;
    open(copyMapWinUI, {.isWin = isWin, .bossMaxHP = bossMaxHP});
}

void FightCtrl::showShiJianWin(bool isWin, double bossMaxHP) {
    game.isFightStop = true;
    open(shiJianWinUI, {.isWin = isWin, .bossMaxHP = bossMaxHP});
}

void FightCtrl::showInfiWin(bool isWin) {
    game.isFightStop = true;
    open(InfiWinUI, {.isWin = isWin});
}

void FightCtrl::showEquipCopyWin(bool isWin) { open(equipCopyUI, {.isWin = isWin}); }

void FightCtrl::showBenMingCopyWin(bool isWin, const std::string& rewards, const std::string& randRewards) {
    open(benMingCopyWinUI, {.isWin = isWin, .rewards = rewards, .randRewards = randRewards});
}

// ---- Over the battle -----------------------------------------------------------------------------------------------

void FightCtrl::showwinArmature() {
    if (!benmingCopyScene) topUI->showWinArmature();   // the treasure's defence goes on after its bosses
}
void FightCtrl::showSkill40904Armature() { topUI->showSkill40904StartArmature(); }
void FightCtrl::showHero8090Armature() {
    after(1, [this] { topUI->showSkill8989StartArmature(); });
}

void FightCtrl::showGuideTalk1(int eventid, std::function<void()> ac) {
    // Both windows are hidden for the talk, and this function doesn't bring them back.
    if (selectUI) selectUI->object().activate(false);
    if (baoXiangUI) baoXiangUI->object().activate(false);
    showJuQing(eventid, topUI->object().parent(), std::move(ac));
}

void FightCtrl::showGuide4() {
    constexpr float kSeconds = 4;
    const Ref<Object> guide = topUI->gameObjInfo;
    guide->activate(true);
    // Leaves "guide4" as the one active child, whatever hint was on before.
    guide->eachChild([](Object& hint) { hint.activate(hint.name() == "guide4"); });
    after(kSeconds, [guide] { guide->activate(false); });
}

// ---- Camera: a battle in a test may have none ---------------------------------------------------------------------------

float FightCtrl::getCVOrthographicSize() const { return cv ? cv->size : C::DefCameraDistance; }

void FightCtrl::setCameraConfiner(const Collider& polygon) {
    if (isNoRangeMap) return;
    List<Vec2> corners;
    // The offset is added before the conversion, so it goes through the object's transform
    // together with the corner.
    for (const Vec2 corner : polygon.points()) corners.add(polygon.object().toWorld(corner + polygon.offset));
    cv->setBounds(corners);
}

void FightCtrl::fixCamra() {
    if (!cv) return;
    // These are snapshots: when the camera moves or changes its size, they stay as they are until
    // the next call.
    vec = cv->toWorld({0, 0});
    vec1 = cv->toWorld({1, 1});
    battleField.view = cv->view();
}

// The camera follows a point on its way from one thing to another, then that one.
void FightCtrl::setCVFollow(const Ref<Object>& from, const Ref<Object>& target, float seconds, std::function<void()> ac) {
    // The point is placed before the camera gets it as target; otherwise the camera would head for
    // wherever the last glide left it.
    followCM->setPosition(from->position());
    cv->target = followCM;
    // The target's position is read once, at the start. If the target moves meanwhile, the camera
    // catches up with it when it becomes the target itself.
    moveTo(*followCM, target->position(), seconds).then([camera = cv, target, ac] {
        camera->target = target;
        if (ac) ac();
    });
}
void FightCtrl::setCVFollow(const Ref<Object>& to, float seconds, std::function<void()> ac) { setCVFollow(player, to, seconds, std::move(ac)); }

Task FightCtrl::showFall(Ref<Object> boss) {
    constexpr float kGlide = 0.5f, kDissolves = 0.6f;
    const Ref<Object> before = benmingCopyScene && cv ? cv->target : player;
    if (cv) {                              // between boss and hero, but so near to the boss that it stays in view
        // `way` is half the way from boss to hero, `room` a quarter of the view. In a view of 20
        // by 10 with the hero 16 to the right, way.x is 8 and gets clamped to 5, so the boss is 5
        // from the middle and still 5 inside the edge.
        const Vec2 way = (player->position() - boss->position()) / 2, room = Vec2{cv->view().width, cv->view().height} / 4;
        followCM->setPosition(player->position());
        cv->target = followCM;
        moveTo(*followCM, boss->position() + Vec2{clamp(way.x, -room.x, room.x), clamp(way.y, -room.y, room.y)}, kGlide);
    }
    // Waits 1.1 s with or without a camera, so whoever awaits this sees the same timing.
    co_await seconds(kGlide + kDissolves);
    if (cv && before) setCVFollow(followCM, before, kGlide);  // gone when the fight has just been left
}

void FightCtrl::setCVFollowLight(float radius, float seconds, bool stays) {
    constexpr float kNight = 0.8f;         // how dark it is outside the light
    const Ref<HeroLight> light = followCM->get<HeroLight>();
    light->enable(true);
    light->falloffIntensity = kNight;
    // The darkness is set at once; just the radius glides, from its present value. With `stays`
    // false the light is switched off at the end, and the darkness goes with it.
    numberTo(*followCM, "light", [light] { return light->radius; }, radius, seconds, [light](float now) { light->radius = now; })
        .then([light, stays] { light->enable(stays); });
}

// Ends with the first size at or past the distance: from 7 to 9 in steps of 0.75 it stops at 9.25,
// after 0.15 s. `step` must be positive, or the loop would move away from its end.
Task FightCtrl::setCameraDistance(float distance, float step) {
    constexpr float kPause = 0.05f;        // s between two steps
    if (!cv) co_return;
    const bool away = distance > cv->size;
    do {
        co_await seconds(kPause);
        cv->size += away ? step : -step;
    } while (away ? cv->size < distance : cv->size > distance);
}

// Writes the same size as `setCameraDistance`, so the two would pull against each other if they
// ran together.
void FightCtrl::setCamaraDistanceTween(float distance, float seconds, Ease ease) {
    if (cv) numberTo(cv->object(), "distance", [camera = cv] { return camera->size; }, distance, seconds, [camera = cv](float now) { camera->size = now; }).ease(ease);
}

void FightCtrl::SkillShakeScreen(float seconds) {
    if (cameraConfiner) cameraConfiner->need<CameraNoise>().SkillNoiseShake(seconds);
}
void FightCtrl::CMShake() {
    if (cameraConfiner) cameraConfiner->need<CameraNoise>().NoiseShake();
}
