/*
 * Opens a chest over the halted battle and hands its perks to the fight. show() takes the perks
 * kept in game.fightCtrl->offered, fills the first card, then starts the countdown and enter(),
 * which holds the time scale at 0. A watched advert reveals the other two cards through showAll().
 * take(), called by tap or countdown, passes on what the visible cards hold and lets time run
 * again.
 */
#include "battle/hud/BaoxiangUI.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hud/entrieRander.h"
#include "battle/hud/selectEntreisUI.h"
#include "core/AudioManager.h"
#include "core/FactroyManager.h"
#include "engine/object/Time.h"

static const Registered<BaoxiangUI> entry("BaoxiangUI");

void BaoxiangUI::made() {
    automatic.open();
    btnA->onTap([this] { take(); });
    btnB->onTap([this] { ShowAD({.type = ADType::baoxiang, .asker = object()}); });
}

void BaoxiangUI::makeCards() {
    for (Ref<entrieRander>* card : {&rand1, &rand2, &rand3}) {
        Object* made = FactroyManager::CreactUIPrefab("enterRander", {}, false);
        made->moveTo(listContent.get(), Object::Keep::Local);
        made->setLocalPosition({});
        made->setLocalScale(1);
        *card = made->need<entrieRander>();
        (*card)->btnOk->enable(false);                 // a chest leaves no choice
    }
}

void BaoxiangUI::show() {
    if (game.fightCtrl->selectUI) game.fightCtrl->selectUI->object().activate(false);
    if (!rand1) makeCards();
    OpenChoice& open = game.fightCtrl->offered;
    // An offer that already holds ids is shown as it is, so opening it again can't draw other
    // perks.
    if (open.chest.empty()) open.chest = idsOf(EntriesCtrl::getEntriesFromBaoXiang());
    listEntries = perksOf(open.chest);
    btnA->label = "收下";
    btnB->object().activate(true);
    rand1->Init(*listEntries[0]);
    for (const Ref<entrieRander>& card : {rand2, rand3}) card->object().activate(false);
    if (open.wholeChest) showAll();
    automatic.restart();
    stopTasks();
    Time::setScale(1);
    game.isFightStop = true;
    enter();
    game.fightCtrl->saveRecoveing();       // when the game ends meanwhile, the battle goes on with this chest
}

Task BaoxiangUI::enter() {
    constexpr float kSmall = 0.9f, kGrow = 0.4f;       // size at first; s
    rootimage->object().setLocalScale(kSmall);
    dTo = scaleTo(rootimage->object(), {1, 1}, kGrow).ease(Ease::OutExpo).realTime();  // a voucher may stop the time meanwhile
    if (!co_await dTo) co_return;
    for (;; co_await nextFrame()) {                    // a talk that has come over it lets the battle go on as it closes
        Time::setScale(0);
        game.isFightStop = true;
    }
}

// Without this, the loop in enter() would set the time scale back to 0 after take() had released
// it.
void BaoxiangUI::hidden() {
    stopTasks();
    dTo.stop();
}

void BaoxiangUI::ADEnd() {
    // The advert may end after the chest was taken; the offer must then stay untouched.
    if (!object().shown()) return;
    game.fightCtrl->offered.wholeChest = true;
    showAll();
    automatic.restart();
    Time::setScale(0);
    game.fightCtrl->saveRecoveing();
}

void BaoxiangUI::showAll() {
    // Reads perks 1 and 2 of listEntries, so the chest must hold three.
    for (int i = 1; i < 3; ++i) {
        entrieRander& card = *(i == 1 ? rand2 : rand3);
        card.object().activate(true);
        card.Init(*listEntries[i]);
    }
    btnA->label = "全部收下";
    btnB->object().activate(false);
}

void BaoxiangUI::take() {
    AudioManager::StopNormalAudioSource(2);
    AudioManager::playUISound("heroUpagrad", false, 2);
    // A hidden card yields null, so without the advert the fight receives the first perk alone.
    const auto perkOf = [](const Ref<entrieRander>& card) { return card->object().shown() ? card->getEntries() : nullptr; };
    if (game.fightCtrl && rand3) game.fightCtrl->selectEntrieBaoXiang(rand1->getEntries(), perkOf(rand2), perkOf(rand3));
    Time::setScale(1);
    object().activate(false);
    game.isFightStop = false;
}

void BaoxiangUI::frame() {
    if (automatic.isDue(1)) take();
}
