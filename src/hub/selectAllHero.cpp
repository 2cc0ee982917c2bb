/*
 * Fills a list with heroes and shows the details of the one tapped. What is looked at lives in
 * game.curHero, which selectHero() sets and the conditions of the buttons read. Buying ends in
 * selectHero() again, while choose() stores the hero and closes the list. Whichever way it closes,
 * hidden() settles who stays current.
 */
#include "hub/selectAllHero.h"
#include "config/Heroes.h"
#include "core/AudioManager.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/Lists.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/service/HeroChoice.h"

const Registered<selectAllHero> allHeroes("selectAllHero");

void selectAllHero::made() {
    fillWith<heroIconRander>(*listHeroContent, heroesToChoose(true), "heroCard");  // with the advanced forms
    btnbuyHero->onTap([this] { buy(); }).pressableIf([] { return !game.curHero || priceOf(*game.curHero).amount > 0; });
    // isHerounLock is true for a hero who is already the player's, so this button and
    // btnSelectHero never show together.
    btnbuyHero->visibleIf([] { return game.curHero && !isHerounLock(game, game.curHero->id) && priceOf(*game.curHero).kind != HeroPrice::Never; });
    btnSelectHero->onTap([this] { choose(); }).visibleIf([] { return game.curHero && isHerounLock(game, game.curHero->id); });
    btnCloseAll->onTap([this] { object().activate(false); });
    // Red dots lead to an advanced form that he could fight as.
    const auto isMarked = [] { return game.curHero && heroToChoose(game) && heroToChoose(game)->id == game.curHero->id; };
    // Both buttons get the dot, since which of them is visible depends on whether he owns the
    // marked hero.
    for (const Button* button : {&*btnbuyHero, &*btnSelectHero}) partOf<RedDot>(button->object(), "stronger").visibleIf(isMarked);
}

void selectAllHero::shown() {
    // Some may be bought since.
    listHeroContent->eachChild([](Object& cell) { cell.need<heroIconRander>().init(cell.need<heroIconRander>().id); });
    selectHero(game.curHero ? game.curHero->id : chosenHero());
    after(0.1f, [this] {                               // once the list has been laid out
        // Null when no hero is marked; then the list scrolls to the current one, whom selectHero()
        // has just set.
        const heroInfo* marked = heroToChoose(game);
        bringIntoSight<heroIconRander>(*listHeroContent, marked ? marked->id : game.curHero->id);
    });
}

void selectAllHero::selectHero(int id) {
    const heroInfo& hero = SD::hero_Dic.at(id);
    game.curHero = hero;
    const HeroPrice price = priceOf(hero);
    curHeroPic->setPicture(hero.pic + skinSuffix(game, hero.id));
    HeroName->set(fullName(hero));
    HeroDesc->set(hero.desc2);
    txtSkillDesc->set(hero.desc);
    HeroHPAdd->set("气血值   +" + std::to_string(hero.addHp));
    HeroAttackAdd->set("伤   害   +" + std::to_string(hero.addAttack));
    HeroSpeedAdd->set("速   度   +" + std::to_string(hero.addSpeed));
    // Empty for an owned hero, which also drops the label before it.
    const std::string places = isHerounLock(game, id) ? "" : whereToFind(hero);
    txtSource->set(places.empty() ? places : "来   源   " + places);
    btnbuyHero->object().find("icon")->need<Image>().setPicture(price.icon());
    btnbuyHero->object().find("price")->need<Text>().set(price.words());
    markChosen<heroIconRander>(*listHeroContent, id);
}

void selectAllHero::buy() {
    AudioManager::PlayUISound("pickItem");
    askForHero(*game.curHero, [self = Ref<selectAllHero>(this)](int id) {
        // The unlocking plays first; selecting him again afterwards refreshes the texts that
        // depend on owning him.
        heroIconRander* cell = cellOf<heroIconRander>(*self->listHeroContent, id);
        if (cell) cell->showUnlockAnimi([self, id] { self->selectHero(id); });
    });
}

void selectAllHero::choose() {
    myPlayerPrefs::SetInt("selectHeroid", game.curHero->id);
    object().activate(false);
}

// The home screen shows who is current now, so that it never sells the one who was only looked at.
void selectAllHero::hidden() {
    const int chosen = chosenHero();
    // With hero 1 chosen, closing on an owned hero 3 keeps 3 and tells so below; closing on an
    // unowned 5 returns to 1 without a tip. This must come before the return below, as it is
    // needed without a root too.
    if (!game.curHero || !isHerounLock(game, game.curHero->id)) game.curHero = SD::hero_Dic.at(chosen);
    if (!root || !root->shown()) return;
    root->send("showHero", game.curHero->id);
    if (game.curHero->id != chosen) showTips("此番由" + game.curHero->name + "出战");
}
