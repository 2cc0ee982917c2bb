/*
 * Decides what a character's drawing shows: its animation, its facing, its outline and tint, and
 * how it dissolves at death. Stances, single attacks and death go through PlayeAnimtion2(), which
 * refuses them during a lock or after death, and lastAnimtionName is the record these choices rest
 * on. An attack hooks StandAnim() to the figure's loop event, which leads back to the stance.
 * Outlines share one deadline, colourEnds, which frame() watches. A character has a figure or else
 * a frame animator, and the animator answers to far fewer of the calls.
 */
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/FightState.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/charStatus.h"
#include "battle/monsters/monsterStatus.h"
#include "core/FactroyManager.h"
#include "core/HeroFigure.h"
#include "core/pure/Global.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/object/Time.h"
#include "state/GameClock.h"

const Registered<CharacterArmatureAnimtion> characterArmatureAnimtion("CharacterArmatureAnimtion");

void CharacterArmatureAnimtion::made() {
    armatureComponent = object().getBelow<Figure>();
    // The frame animator is sought only where there is no figure; the other methods likewise try
    // the figure first.
    if (!armatureComponent) frameAnim = object().getBelow<FrameAnimator>();
}

void CharacterArmatureAnimtion::shown() {
    if (frameAnim) frameAnim->enable(true);  // its last life may have ended frozen
}

void CharacterArmatureAnimtion::started() {  // the figure may have been put in since made()
    if (armatureComponent || frameAnim) return;
    armatureComponent = object().getBelow<Figure>();
    StandAnimation();
}

// The character's tasks end here: what they would have undone later is undone now.
void CharacterArmatureAnimtion::hidden() {
    // A lock left on would make PlayeAnimtion2() and the turning calls refuse the object's next
    // life.
    blockAnimtionName = bflash = false;
    colourEnds = 0;
    justResetColor();
}

// ---- Playing -------------------------------------------------------------------------------------------------------

static void missing(std::string_view name) { Log::once(Log::Level::Error, std::string(name) + "这个动画不存在"); }

// Once "die" is on record, requests through here are dropped, a second "die" included. A name that
// is already on record starts again only if it is no longer playing, so a finished attack can be
// repeated.
void CharacterArmatureAnimtion::PlayeAnimtion2(std::string_view name, int times) {
    if (blockAnimtionName || !armatureComponent || lastAnimtionName == "die" || lastAnimtionName == "die_stand") return;
    Figure& figure = *armatureComponent;
    // A changed pace belongs to the name it was set for; a request for another name goes back to
    // 1.
    if (lastSetAnimTimeScalName != name) figure.timeScale = 1;
    if (lastAnimtionName == name && figure.isPlaying(name)) return;
    figure.stop(lastAnimtionName);
    if (!figure.has(name)) return;
    figure.play(name, times);
    lastAnimtionName = name;
}

// Unlike PlayeAnimtion2(), this heeds neither the lock nor death, and it refuses the name on
// record even when that animation has ended.
void CharacterArmatureAnimtion::PlayeAnimtion3(std::string_view name, int times) {
    if (lastAnimtionName == name || !armatureComponent) return;
    armatureComponent->stop(lastAnimtionName);
    if (!has(name)) return missing(name);
    armatureComponent->play(name, times);
    lastAnimtionName = name;
}

void CharacterArmatureAnimtion::PlayeAnimtion(std::string_view name, int times) {
    // Noted before the tests below can return, so a stance asked for during an attack isn't lost:
    // "run" is refused while "attack" is on record, but playToTheEnd() takes it up afterwards.
    if (name == "stand" || name == "run") heroStatus = name;
    if (lastAnimtionName == name || lastAnimtionName == "attack" || lastAnimtionName == "run_attack" || !armatureComponent) return;
    armatureComponent->stop();
    if (heroStatus == "run" && name == "attack" && has("run_attack")) name = "run_attack", times = 1;
    if (!has(name)) return missing(name);
    lastAnimtionName = name;
    // A counted animation is followed by the stance; others are left running. The name is copied
    // because the task outlives this call, and the view might not.
    if (times > 0) playToTheEnd(std::string(name), times);
    else armatureComponent->play(name, times);
}

Task CharacterArmatureAnimtion::playToTheEnd(std::string name, int times) {
    if (!co_await armatureComponent->play(name, times) || heroStatus.empty()) co_return;
    // This also opens the way again: PlayeAnimtion() turns requests away as long as "attack" or
    // "run_attack" is on record.
    lastAnimtionName = heroStatus;
    armatureComponent->play(heroStatus);
}

void CharacterArmatureAnimtion::PlayeAnimtion2SetAnimTimeScal(std::string_view name, float timeScale) {
    // Has to be set before the call below, which would otherwise see another name and put the pace
    // back to 1.
    lastSetAnimTimeScalName = name;
    if (armatureComponent) armatureComponent->timeScale = timeScale;
    PlayeAnimtion2(name, 1);
}

// The count matters for run, attack and stand alone. Death and the last two attacks play once,
// whatever is passed.
void CharacterArmatureAnimtion::PlayeAnim(AnimiType kind, int times) {
    switch (kind) {
        case AnimiType::run: return PlayeAnimtion2("run", times);
        case AnimiType::attack: return PlayeAnimtion2("attack", times);
        case AnimiType::stand: return PlayeAnimtion2("stand", times);
        case AnimiType::dead: return PlayeAnimtion2("die", 1);
        case AnimiType::WUJI_ContinuousAttack: return ContinuousAttack();
        case AnimiType::EventAttack: return AttackAnimation();
        default: return;
    }
}

void CharacterArmatureAnimtion::StopAnim(std::string_view name) {
    if (!has(name)) return missing(name);
    armatureComponent->stop(name);
    lastAnimtionName = name;
}

void CharacterArmatureAnimtion::Stop() {
    if (armatureComponent) armatureComponent->stop();
    else if (frameAnim) frameAnim->Stop();
}

void CharacterArmatureAnimtion::Play() {
    if (armatureComponent) armatureComponent->play({});
    else if (frameAnim) frameAnim->Play();
}

bool CharacterArmatureAnimtion::IsPlaying(std::string_view name) const {
    return armatureComponent && armatureComponent->isPlaying(name);
}

// ---- Stances -------------------------------------------------------------------------------------------------------

struct CharacterArmatureAnimtion::Stance {
    const char *stand, *run, *yujian;  // none: the plain one
};

// What the hero's form, or what it suffers, makes of its stances.
const CharacterArmatureAnimtion::Stance* CharacterArmatureAnimtion::heroStance() const {
    static constexpr Stance kForm18{"stand_B", "run_B", "yujian_B"}, kForm19{"stand2", "run2", "yujian2"};
    static constexpr Stance kForm20{"standB", "runB", "yujianB"}, kPoisoned{"stand2", "run2", nullptr};
    static constexpr Stance kDeadly{"stand_mingzuo4", "run_mingzuo4", nullptr};
    if (!isPlayer) return nullptr;
    const int id = game.curHero ? game.curHero->id : 0;
    const charStatus* hero = game.fightCtrl ? game.fightCtrl->chinfo.get() : nullptr;
    if (hero) {
        if (id == 18 && hero->isHero18BianSheng) return &kForm18;
        if (id == 19 && hero->isHero19BianSheng) return &kForm19;
        if (id == 20 && hero->isHero20BianSheng) return &kForm20;
        if (hero->isInPoison()) return &kPoisoned;
    }
    // With the tick at 100, the stance holds while the clock reads less than 110.
    return gift(Gift::TenthMark) && gameClock.flyTimes - fightState.lastGetZhiMing10NumberTick < 10 ? &kDeadly : nullptr;
}

// Plays the first name the figure has and leaves the current animation alone if it has none of
// them.
void CharacterArmatureAnimtion::playStance(std::initializer_list<std::string_view> names) {
    for (const std::string_view name : names)
        if (has(name)) return PlayeAnimtion2(name, Figure::kStored);
}

void CharacterArmatureAnimtion::StandAnimation() {
    if (!armatureComponent) return;
    if (const Stance* form = heroStance()) return PlayeAnimtion2(form->stand, Figure::kStored);
    playStance({charInfo ? charInfo->getStandName() : "stand"});
}

void CharacterArmatureAnimtion::RunAnimation() {
    if (!armatureComponent) return;
    if (const Stance* form = heroStance()) return PlayeAnimtion2(form->run, Figure::kStored);
    playStance({charInfo ? charInfo->getRunName() : "run", "stand"});
}

void CharacterArmatureAnimtion::yujianAnimation() {
    // Poison and the mark have no flying stance of their own, so they fall through to the plain
    // names.
    if (const Stance* form = heroStance(); form && form->yujian) return PlayeAnimtion2(form->yujian, Figure::kStored);
    playStance({"yujian", "feijian"});
}

void CharacterArmatureAnimtion::BackRunAnimation() { playStance({"back", "stand"}); }

void CharacterArmatureAnimtion::DieAnimation() {
    // Everything is stopped here because PlayeAnimtion2() stops just the name on record, while an
    // attack on the run has two animations going.
    if (armatureComponent) armatureComponent->stop();
    PlayeAnimtion2("die", 1);
}

// ---- Attacks -------------------------------------------------------------------------------------------------------

void CharacterArmatureAnimtion::RandomAttack() {
    // One draw settles all three names, so they match: the suffix "2" gives attack2, back_attack2
    // and run_attack2. With no suffix nothing is drawn.
    const std::string& second = !twoAttackAnmiNameSuffix.empty() && Global::RDInt(0, 1) == 1 ? twoAttackAnmiNameSuffix : std::string();
    attackAnimName = "attack" + second;
    back_attack = "back_attack" + second;
    run_attack = "run_attack" + second;
}

void CharacterArmatureAnimtion::AttackAnimation() {
    RandomAttack();
    PlayeAnimtion2(attackAnimName, 1);
    AddDBEventListener();
}

void CharacterArmatureAnimtion::ContinuousAttack() {
    RandomAttack();
    if (!has(attackAnimName)) return missing("attack");
    // Played directly, so a new strike begins even if the same attack is still going; neither the
    // lock nor the name on record is consulted.
    armatureComponent->play(attackAnimName, 1);
    AddDBEventListener();
}

void CharacterArmatureAnimtion::BoneMaskRun_attack() {
    RandomAttack();
    attackOverRun();
}

void CharacterArmatureAnimtion::RunAttactAnimation(bool isSkillWUJILookat) {
    RandomAttack();
    // Looking right while moving left, or the reverse, means he walks backwards, which has an
    // attack of its own.
    if (isSkillWUJILookat && isRight != isMovtoRight) PlayeAnimtion3(back_attack, 1);
    else attackOverRun();
}

void CharacterArmatureAnimtion::attackOverRun() {
    if (!armatureComponent) return;
    armatureComponent->play("run", 1);
    armatureComponent->playOver(run_attack, 1, "upperbody", 1, 0.1f);
    lastAnimtionName = "RunAttactAnimation";  // two at once: whichever is asked for next starts anew
}

// ---- Back to the stance --------------------------------------------------------------------------------------------

// After an attack heroes stand, and who is rooted; everybody else runs on.
void CharacterArmatureAnimtion::StandAnim() {
    if (lastAnimtionName == "die") return;
    const monsterStatus* monster = object().get<monsterStatus>();
    // Without its config a monster doesn't count as rooted: at speed 0 it stands if it has one,
    // and otherwise runs if the figure can.
    const bool rooted = monster && monster->monsterConfig && monster->initialSpeed <= 0;
    PlayeAnimtion2(!isPlayer && !rooted && has("run") ? "run" : "stand", Figure::kStored);
}
void CharacterArmatureAnimtion::StandAnim_Bianshen() {
    if (lastAnimtionName == "die") return;
    PlayeAnimtion2(!isPlayer && has("run_X") ? "run_X" : "stand_X", Figure::kStored);
}

void CharacterArmatureAnimtion::AddDBEventListener() {
    // The name is the key for dropping the listener, so it must be spelt the same in
    // RemoveDBEventListener().
    if (armatureComponent) armatureComponent->loopComplete.listen(*this, "StandAnim", [this](const std::string&) { StandAnim(); });
}
void CharacterArmatureAnimtion::RemoveDBEventListener() {
    if (armatureComponent) armatureComponent->loopComplete.drop(*this, "StandAnim");
}
void CharacterArmatureAnimtion::AddDBEventListener_Bianshen() {
    if (armatureComponent) armatureComponent->loopComplete.listen(*this, "StandAnim_Bianshen", [this](const std::string&) { StandAnim_Bianshen(); });
}
void CharacterArmatureAnimtion::RemoveDBEventListener_Bianshen() {
    if (armatureComponent) armatureComponent->loopComplete.drop(*this, "StandAnim_Bianshen");
}
void CharacterArmatureAnimtion::addEventListener(Component& owner, std::string_view name, std::function<void(std::string)> listener) {
    // The return to the stance is taken off first, leaving what follows to the caller's listener.
    // The next AttackAnimation() puts it back.
    RemoveDBEventListener();
    if (armatureComponent) armatureComponent->complete.listen(owner, name, std::move(listener));
}

// ---- Facing --------------------------------------------------------------------------------------------------------

void CharacterArmatureAnimtion::LoaclAtRight() {
    if (blockAnimtionName) return;
    if (isPlayer) isMovtoRight = true;
    if (!isRight) LookatRight();
}
void CharacterArmatureAnimtion::LoaclAtLeft() {
    if (blockAnimtionName) return;
    if (isPlayer) isMovtoRight = false;
    if (isRight) LookatLeft();
}

// The drawings look right by themselves, so a flip means left.
void CharacterArmatureAnimtion::flip(bool left) {
    if (armatureComponent) armatureComponent->flipX = left;
    else if (frameAnim && frameAnim->spriteRenderer) frameAnim->spriteRenderer->flipX = left;
}
void CharacterArmatureAnimtion::LookatRight() {
    flip(false);
    isRight = true;
    // Raised after isRight has changed, so listeners read the new facing.
    isRightActionEvent.raise();
}
void CharacterArmatureAnimtion::LookatLeft() {
    flip(true);
    isRight = false;
    isLeftActionEvent.raise();
}

// ---- Looks ---------------------------------------------------------------------------------------------------------

void CharacterArmatureAnimtion::findRenderers() {
    // Gathered once and then kept: figures added below later aren't picked up. An empty result is
    // tried again at the next call.
    if (!MeshRenders_OutLineShader.empty()) return;
    if (armatureComponent) object().eachBelow<Figure>([&](Figure& figure) { MeshRenders_OutLineShader.add(figure); });
    else if (frameAnim && frameAnim->spriteRenderer) MeshRenders_OutLineShader.add(frameAnim->spriteRenderer);
}

template <class Change>
void CharacterArmatureAnimtion::eachRenderer(Change&& change) {
    for (const Ref<Drawable>& shown : MeshRenders_OutLineShader)
        if (shown) change(shown->paint);
}

void CharacterArmatureAnimtion::outline(Colour colour, float seconds) {
    findRenderers();
    eachRenderer([&](Paint& paint) { paint.outline = colour; });
    // The latest call sets the deadline for all: a flash one second into a freeze of three ends
    // the colour at 1.1 s.
    colourEnds = Time::now() + seconds;
}

void CharacterArmatureAnimtion::Flash() {
    // bflash holds until frame() ends the colour, and the tick keeps two starts at least 0.1 s
    // apart.
    if (bflash || Time::now() - lastFlashTick < 0.1) return;
    lastFlashTick = Time::now();
    outline({0.5f, 0.3f, 0.3f, 1}, 0.1f);
    bflash = true;
    if (isPlayer || !armatureComponent || !game.fightCtrl || !game.fightCtrl->player) return;  // the hero stays clear to see
    // The direction points away from the hero: with him at (0, 0) and this at (3, 4) it is (0.6,
    // 0.8).
    armatureComponent->strike((object().position() - game.fightCtrl->player->position()).unit());
}

void CharacterArmatureAnimtion::setBinDoing() {
    // Renewed once a second at most: after a call at 0 s, one at 0.5 s is ignored and one at 1 s
    // moves the end from 3 s to 4 s.
    if (Time::now() - lastSetBingDongTick < 1) return;
    lastSetBingDongTick = Time::now();
    outline({0.56f, 0.84f, 0.98f, 1}, 3);
}

// A hero's other form is another drawing; poison turns him green.
static void showState(Figure& figure, const charStatus& hero) {
    const int id = game.curHero->id;
    if (id == 11) showHeroForm(figure, id, !hero.hero11StatusIsA);
    if (id >= 18 && id <= 20) showHeroForm(figure, id, hero.isHero18BianSheng || hero.isHero19BianSheng || hero.isHero20BianSheng);
    // The tint is written anew each frame, so its alpha is carried over; otherwise
    // hideAnimtion(false) would be undone at once.
    figure.paint.tint = (hero.isInPoison() ? Colour::hex(0xA8E890) : kWhite).withAlpha(figure.paint.tint.a);
}

void CharacterArmatureAnimtion::frame() {
    if (isPlayer && armatureComponent && charInfo && game.curHero) showState(*armatureComponent, *charInfo);
    if (colourEnds == 0 || Time::now() < colourEnds) return;
    colourEnds = 0;
    bflash = false;
    justResetColor();
}

void CharacterArmatureAnimtion::justResetColor() {
    eachRenderer([](Paint& paint) { paint.outline.a = 0; });
}

void CharacterArmatureAnimtion::setAlpha(float a) {
    eachRenderer([](Paint& paint) { paint.outline = {0.8f, 0.8f, 0.8f, 1}; });
    currentAlpha = a;
}

// True shows and false hides, contrary to the name.
void CharacterArmatureAnimtion::hideAnimtion(bool bshow) {
    findRenderers();
    eachRenderer([&](Paint& paint) { paint.tint.a = bshow ? 1 : 0; });
}

// "slot:picture,..."; the slot "figure" is the whole drawing.
void CharacterArmatureAnimtion::changeSlot(std::string_view skin) {
    if (!armatureComponent) return;
    for (const std::string& entry : text::split(skin, ',')) {
        const List<std::string> sides = text::split(entry, ':');
        // An entry without a colon is passed over, and the rest still apply.
        if (sides.count() < 2) continue;
        if (sides[0] == "figure") armatureComponent->figure = sides[1];
        else armatureComponent->setSlot(sides[0], sides[1]);
    }
}

// ---- Its death -----------------------------------------------------------------------------------------------------

Task CharacterArmatureAnimtion::dissolve(float period, float step) {
    for (;;) {
        co_await seconds(period);
        // The sum is a member and carries on from where it stood, so resetXiaoRong() must come
        // before another use. At 1 the task ends without painting: steps of 0.03 show 0.99 last,
        // and the 34th ends it.
        if ((amount += step) >= 1) co_return;
        object().eachBelow<Figure>([&](Figure& figure) { figure.paint.dissolve = amount; });
    }
}

Task CharacterArmatureAnimtion::dieInSmoke(bool boss) {
    co_await seconds(0.5f);
    if (Object* smoke = FactroyManager::CreactSkill("common_die_1", object().position(), object().angle(), false)) {
        smoke->moveTo(&object());
        if (boss) smoke->setLocalScale(2);
        FactroyManager::Despawn(smoke, 2.5f);
    }
    // Not awaited, so the dissolving runs as a task of its own, with or without smoke. A boss
    // takes 34 steps of 0.05 s, about 1.7 s; others take about 2 s in coarser steps.
    if (boss) dissolve(0.05f, 0.03f);
    else dissolve(0.1f, 0.05f);
}

void CharacterArmatureAnimtion::startXiaoRong() { dieInSmoke(false); }
void CharacterArmatureAnimtion::startXiaoRong2() { dieInSmoke(true); }
void CharacterArmatureAnimtion::startXiaoRongXiaoGuai() {
    // An earlier dissolving still under way would add to the same amount and hasten this one.
    stopTasks();
    dissolve(0.02f, 0.2f);
}

void CharacterArmatureAnimtion::resetXiaoRong() {
    // Both the sum and the paint go back: the paint alone would jump to the old amount at the next
    // dissolving.
    amount = 0;
    findRenderers();
    eachRenderer([](Paint& paint) { paint.dissolve = 0; });
}

void CharacterArmatureAnimtion::setLockAnimtion(float seconds) {
    // Requests refused meanwhile aren't kept for later, and "die" through PlayeAnimtion2() is
    // refused too.
    blockAnimtionName = true;
    after(seconds, [this] { blockAnimtionName = false; });
}
