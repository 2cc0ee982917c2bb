/*
 * Runs the small parts that templates carry. Some keep a clock in frame() or step() and act once
 * it has run long enough; others wait in touched() for a contact. A contact either ends the
 * object, leaving an effect that is given back after a delay, or goes on as a message to a parent
 * or root, which decides what it means.
 */
#include "battle/skills/BulletParts.h"
#include "battle/flow/ItemDrop.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/HeroHit.h"
#include "battle/skills/simpleButtleControll.h"
#include "config/Stages.h"
#include "core/AudioManager.h"
#include "core/FactroyManager.h"
#include "core/Layers.h"
#include "core/Targets.h"
#include "core/pure/Global.h"
#include "engine/object/Tween.h"
#include "state/GameRuning.h"

static const Registered<AdsorbEnemy> pull("AdsorbEnemy");
static const Registered<alphaReduce> fade("alphaReduce");
static const Registered<blockBom> block("blockBom");
static const Registered<checkTriggerEnemy> relay("checkTriggerEnemy");
static const Registered<checkTriggerEnemy2> relay2("checkTriggerEnemy2");
static const Registered<CloseBoxBullet> pulse("CloseBoxBullet");
static const Registered<CloseTuYuanBoxBullet> pulse2("CloseTuYuanBoxBullet");
static const Registered<rotateBullet> spin("rotateBullet");
static const Registered<Boom> boom("Boom");

void AdsorbEnemy::frame() {            // by frames, not steps
    lastAdsorbTick += Time::delta();
    if (lastAdsorbTick < IntervalTime) return;
    // Back to zero, not down by IntervalTime: a long frame makes one pull and what is left over is
    // lost.
    lastAdsorbTick = 0;
    for (const Ref<Object>& target : Helper::findTargetCircle(object(), radisLen)) {
        const monsterStatus* monster = target->get<monsterStatus>();
        if (!monster || monster->HP <= 0 || !monster->monsterConfig || monster->isBoss()) continue;
        // Tenths of a unit, up to about one on each axis, so that the pulled ones don't all land
        // on one spot. Without the cast the division would drop the tenths.
        const Vec2 askew{float(Global::RDInt(-10, 10)) / 10, float(Global::RDInt(-10, 10)) / 10};
        moveTo(*target, object().position() + askew, 0.5f).ease(Ease::OutSine);
    }
}

void alphaReduce::shown() {
    // At the default speed of 2 it takes (6 - 1) / 2 = 2.5 s after the delay until the fading
    // shows, and another 0.5 s until nothing is seen.
    alpha = 6;
    curDelayTime = 0;
    // One from the pool may still be faded from its last use.
    if (meshRender) meshRender->setAlpha(1);
}

void alphaReduce::frame() {
    curDelayTime += Time::delta();
    if (curDelayTime < delayTime || alpha <= 0.01f) return;
    alpha -= Time::delta() * ReduceSpeed;
    if (meshRender) meshRender->setAlpha(clamp(alpha, 0.f, 1.f));
}

// ---- Things that blow up -----------------------------------------------------------------------------------------

static void drop(dropType type, Vec2 at) {
    if (Object* item = FactroyManager::CreactUIPrefab("itemDrop", at)) item->need<ItemDrop>().Init(type);
}

void blockBom::touched(const Touch& touch) {
    if (touch.object().layer != On::PlayerSkill) return;
    const Vec2 at = object().position();
    AudioManager::playUISound("bom1", false, 1);
    FactroyManager::Despawn(FactroyManager::CreactSkill(strPrefadName, at, 0, true), 0.5f);
    object().activate(false);
    // The second draw comes only after the first has failed, so a block leaves one item at most.
    if (Global::byChance(9)) drop(dropType::yao, at);
    else if (Global::byChance(game.curStageID < 5 ? 29 : 10)) drop(dropType::get1exp, at);
}

void Boom::touched(const Touch& touch) {
    // The part decides, not side or layer: a bullet of either side that gets here sets it off.
    if (!touch.object().get<simpleButtleControll>()) return;
    FactroyManager::Despawn(FactroyManager::CreactSkill(fx_boomName, object().position(), 0, false), 2);
    object().activate(false);
}

// ---- Relays ------------------------------------------------------------------------------------------------------

static bool concerns(const std::string& side, const Object& other) {
    // Any other text in `side` matches nobody, and the relay then stays silent.
    return (side == "Player" && other.tag == "Enemy") || (side == "Enemy" && other.tag == "Player");
}

void checkTriggerEnemy::touched(const Touch& touch) {
    if (object().parent() && concerns(skillBulletLayer, touch.object())) object().parent()->send("onTriggerEnemy", Ref<Object>(object()));
}

void checkTriggerEnemy2::touched(const Touch& touch) {
    if (root && concerns(skillBulletLayer, touch.object())) root->send("onTriggerEnemy2", triggerEnemy{object(), touch.object()});
}

// ---- Pulses ------------------------------------------------------------------------------------------------------

// A new bullet also strikes at once, as its collider begins switched on. One from the pool goes on where its last use ended.
void CloseBoxBullet::step() {
    lastOpenTick += Time::delta();
    // Without this half step of slack a sum just under the interval would wait a whole step more.
    if (lastOpenTick < interValOpen - Time::kStep / 2) return;     // steps don't add up exactly
    lastOpenTick = 0;
    if (!box2D) return;
    box2D->enable(true);
    // Holds its own Ref, as the collider may be gone 0.2 s later.
    after(0.2f, [box = box2D] {
        if (box) box->enable(false);
    });
}
