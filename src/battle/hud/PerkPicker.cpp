#include "battle/hud/PerkPicker.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/Growth.h"
#include "battle/hero/HeroSteps.h"
#include "battle/hud/BattleCells.h"
#include "battle/hud/entrieRander.h"
#include "core/AudioManager.h"
#include "core/FactroyManager.h"
#include "core/GameObjectPool.h"
#include "core/SceneHelper.h"
#include "core/effects/Elements.h"
#include "core/effects/Sparks.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/Lists.h"
#include "engine/base/Log.h"
#include "engine/draw/Camera.h"
#include "engine/object/Time.h"
#include "state/Player.h"
#include "state/Saves.h"

constexpr int kAttackStar = 15, kResetStar = 17;  // ids of stars

// ---- Choosing by itself ----------------------------------------------------------------------------------------------

void AutoChoice::open() {
    btnAuto->onTap([this] {
        game.bAutoSelectEntrie = !game.bAutoSelectEntrie;
        restart();
    });
}

void AutoChoice::restart() {
    left = 3;
    lastAutoTime = Time::real();
    show();
}

void AutoChoice::show() const {
    btnAuto->surface = game.bAutoSelectEntrie ? "jade" : "paper";
    txtAuToTime->set(game.bAutoSelectEntrie ? std::to_string(std::max(left, 0)) : "");
}

bool AutoChoice::isDue(double period) {
    show();                            // each battle begins with the option off, but a guild's opens its first choice before that
    if (!game.bAutoSelectEntrie || Time::real() - lastAutoTime < period) return false;
    // Who reads, or sees an advert, is not hurried.
    for (const char* cover : {"Canvas/FaBaoTips", "Canvas/TalkPanel", "Canvas/ADLoadingTips"})
        if (const Object* panel = Object::findInScene(cover); panel && panel->active()) return false;
    lastAutoTime = Time::real();
    return --left < 0;
}

// ---- Offers ------------------------------------------------------------------------------------------------------------

bool canLevelUp() { return game.fightCtrl && game.curFightExp >= game.fightCtrl->chinfo->getNeedExpToUpFightLv(); }

Offer newOffer(const List<int>& without) {
    Offer offer = EntriesCtrl::getEntries5Number(without);
    if (!without.empty()) {                // its last two cards may be some of them: others take their place
        offer.resize(3);
        List<int> all = without;
        for (const entries* perk : offer) all.add(perk->id);
        for (const entries* perk : EntriesCtrl::getEntries(all)) offer.add(perk);
    }
    offer.resize(std::min(offer.count(), game.fightCtrl->chinfo->getRefreshEntriesNumber()));
    return offer;
}

void PerkPicker::deal(const Offer& offer) {
    constexpr float kLargest = 1.22f, kRoom = 4.8f;  // scale of the cards; how many fit side by side unscaled
    listContent->setLocalScale(std::min(kLargest, kRoom / float(std::max(offer.count(), 1))));
    dealtAt = Time::real();
    Helper::RemoveAllChildrenPool(*listContent);
    for (const entries* perk : offer)
        if (Object* card = Helper::addPrefabitem("enterRander", *listContent)) card->need<entrieRander>().Init(*perk);
    InitGet();
}

void PerkPicker::InitGet() { showChosenPerks(*listFaBao, *listEquip); }

void showChosenPerks(Object& skills, Object& attributes) {
    const auto fill = [](Object& list, const List<int>& ids) {
        Helper::RemoveAllChildrenPool(list);
        for (const int id : ids)
            if (Object* cell = Helper::addPrefabitem("equipEntriesIcon", list)) cell->need<equipIconRander>().init(id);
    };
    fill(skills, game.fightCtrl->chinfo->getFaBaoList());
    fill(attributes, game.fightCtrl->chinfo->getEquipList());
}

// ---- In and out --------------------------------------------------------------------------------------------------------

void PerkPicker::open(std::string_view sound) {
    killdoT();
    game.isFightStop = true;
    AudioManager::PlayUISound(sound);
    enter();
}

Task PerkPicker::enter() {
    constexpr float kSmall = 0.9f, kFaded = 0.1f;      // scale and alpha at first
    constexpr float kGrow = 0.4f, kFade = 0.2f, kMoment = 0.1f, kUnused = 120;  // s
    Object& frame = rootimage->object();
    frame.setLocalScale(kSmall);
    frame.getOrAdd<Group>().alpha = kFaded;
    fadeTo(frame, 1, kFade);
    doT = scaleTo(frame, {1, 1}, kGrow).ease(Ease::OutExpo);
    if (!co_await doT) co_return;
    co_await seconds(kMoment);
    GameObjectPool::instance->clearMosterPoolwhenUselow(kUnused);  // frees the monsters of earlier waves
    stay();
}

void PerkPicker::killdoT() {
    stopTasks();
    if (rootimage) stopTweens(rootimage->object(), true);
    doT = {};
}

void PerkPicker::stay() {
    Time::setScale(0);
    game.isFightStop = true;
}

void PerkPicker::leave() {
    object().activate(false);
    Time::setScale(1);
    if (game.fightCtrl) game.fightCtrl->freshUI();
}

void PerkPicker::hidden() {
    killdoT();
    game.isFightStop = false;
}

// ---- A choice ----------------------------------------------------------------------------------------------------------

constexpr float kParting = 0.25f;          // s; nothing waits for it

// A card leaves the list for a holder of its own, so that the list may be dealt anew or closed.
static Object& takeOut(Object& card, Object& screen) {
    Object& holder = addCell("partingCard", screen);
    holder.setPosition(card.position());
    card.moveTo(&holder);
    return holder;
}
static void putAway(const Ref<Object>& holder, const Ref<Object>& card) {
    if (card) FactroyManager::Despawn(*card);
    if (holder) holder->destroy();
}

// The card flies to the hero and goes up in a ring of light.
static void flyToHero(Object& card, Object& screen, const Ref<Object>& hero) {
    constexpr float kSmall = 0.12f;
    const Canvas& canvas = screen.need<Canvas>();
    const Vec2 to = screen.toWorld(canvas.fromScreen(Camera::main()->toScreen(hero->position() + Vec2{0, 1})));
    Object& flight = takeOut(card, screen);
    moveTo(flight, to, kParting).ease(Ease::InQuad).realTime();
    fadeTo(flight, 0.4f, kParting).ease(Ease::InCubic).realTime();
    scaleTo(flight, {kSmall, kSmall}, kParting).ease(Ease::InQuad).realTime().then([flight = Ref(flight), card = Ref(card), hero] {
        putAway(flight, card);
        if (!hero) return;
        for (const float wide : {5.f, 8.f})
            Sparks::add(Sparks::Impacts, {.picture = effectShapes().shock, .at = hero->position(), .life = 0.35f, .from = 1, .to = wide,
                                          .lies = true, .tint = Colour::hex(0xFFE08A)});
    });
}

static void stepBack(Object& card, Object& screen) {
    constexpr float kFarther = 0.86f;
    Object& holder = takeOut(card, screen);
    fadeTo(holder, 0, kParting).realTime();
    scaleTo(holder, {kFarther, kFarther}, kParting).realTime().then([holder = Ref(holder), card = Ref(card)] { putAway(holder, card); });
}

void PerkPicker::part(const entries& chosen) const {
    const Ref<Object> hero = game.fightCtrl ? game.fightCtrl->player : Ref<Object>();
    Object* screen = Object::findInScene("Canvas");
    if (!hero || !screen || !Camera::main()) return;
    Object* card = nullptr;
    listContent->eachChild([&](Object& one) {
        if (!card && one.need<entrieRander>().getEntries() == &chosen) card = &one;
        else stepBack(one, *screen);
    });
    if (card) flyToHero(*card, *screen, hero);
}

void PerkPicker::apply(const entries& perk, bool gift) {
    constexpr float kSafe = 3;             // s
    part(perk);
    ++curSelectTimes;
    resettimes = 0;
    killdoT();
    if (!game.fightCtrl) return;
    FightCtrl& fight = *game.fightCtrl;
    fight.offered.cards.clear();
    fight.setWuDi(kSafe);
    if (perk.entriesType != 0) {           // breaks a treasure's limit, and costs no experience
        Log::debug("增加新法宝");
        fight.chinfo->addPoSkillFabaoEntries(perk.id);
    } else if (gift) {
        fight.chinfo->addEntrie(perk.id);
    } else {
        fight.selectEntrie(perk.id);
    }
    gainAttack();
    if (!gift) fight.saveRecoveing();      // a choice is made once
}

void PerkPicker::gainAttack() {
    charStatus& hero = *game.fightCtrl->chinfo;
    if (const int gain = attackOfLevel(getGongFaValue(game, kAttackStar), hero.lv)) gainForGood(hero, AttrType::attack, gain);
}

// ---- Other cards -------------------------------------------------------------------------------------------------------

// When the game ends during the choice, the battle goes on with it: same cards, and redraws stay used. The gift of star 16 comes
// before the first monster, when there is nothing to go on with: the battle then begins anew, with these cards and redraws.
void PerkPicker::offer(const Offer& cards) {
    deal(cards);
    FightCtrl& fight = *game.fightCtrl;
    fight.offered.cards = idsOf(cards);
    if (canLevelUp()) return fight.saveRecoveing();
    game.recoveing.freeRedraws = fight.freeResetSelectEntriesTimes;
    game.recoveing.offered = fight.offered;
    saveRecoveing();
}

bool PerkPicker::goOn() {
    const List<int>& waiting = game.fightCtrl->offered.cards;
    if (!waiting.empty()) deal(perksOf(waiting));
    return !waiting.empty();
}

void PerkPicker::showReset(bool allowed) { btnRestButton->object().activate(allowed && resettimes < getGongFaValue(game, kResetStar)); }

void PerkPicker::reset() {
    ++resettimes;
    offer(newOffer());
    showReset(true);
}

static int freeRefreshes() { return game.fightCtrl->chinfo->getCanRefressEntriesTimes() - game.fightCtrl->freeResetSelectEntriesTimes; }

void PerkPicker::showRefreshPrice(const Ref<Button>& button) {
    const int free = freeRefreshes();
    button->label = free > 0 ? "换一批 免费" + std::to_string(free) + "次" : "看广告换一批";
}

void PerkPicker::refresh(const Ref<Button>& button, ADType advert) {
    constexpr double kSeen = 0.3;          // s in which a second tap does nothing: nobody has read the new cards yet
    if (Time::real() - dealtAt < kSeen) return;
    if (!EntriesCtrl::hasOthers(game.fightCtrl->offered.cards)) return showTips("已无别的词条可换");
    if (freeRefreshes() <= 0) return ShowAD({.type = advert, .asker = object()});
    ++game.fightCtrl->freeResetSelectEntriesTimes;
    offer(newOffer());
    showRefreshPrice(button);
}
