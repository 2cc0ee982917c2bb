#include "battle/hero/shenBinCtrl.h"
#include "config/Heroes.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "engine/base/Text.h"
#include "hub/heroUI.h"
#include "player/Player.h"
#include "state/Player.h"
#include "state/Saves.h"

// Commands for who goes into the next battle, and with what.

namespace {

// In a battle nobody changes hero or weapon.
void leaveBattle() {
    if (game.lv < 1) throw Failure("there is no player; begin with `new`");
    if (game.fightCtrl) Player::run("home");
}

int constellation(const heroInfo& hero, const std::string& word) {
    const int full = text::split(hero.upgrade, '|').count() + 1;  // `upgrade` has the price of each level after the first
    const int wanted = word == "full" ? full : Player::whole(word);
    if (wanted < 1 || wanted > full) throw Failure(hero.name + " has constellations 1 to " + std::to_string(full));
    return wanted;
}

std::string hero(const List<std::string>& words) {
    const heroInfo* hero = SD::hero_Dic.find(Player::whole(words[0]));
    if (!hero) throw Failure("there is no hero " + words[0]);
    leaveBattle();
    if (words.count() > 1) game.dicHeroMingZuo[hero->id] = constellation(*hero, words[1]);
    for (const int form : {hero->under, hero->id})     // an advanced form needs the first one
        if (form > 0 && !isHerounLock(game, form)) addUnLockHero(game, form);
    game.curHero = *hero;
    myPlayerPrefs::SetInt("selectHeroid", hero->id);
    saveData();
    if (heroUI* hub = heroUI::current()) {
        hub->freshUI();
        hub->selectHero(hero->id);
    }
    Player::frame();
    return {};
}

int itemOfWeapon(const std::string& word) {
    const int weapon = Player::whole(word);
    for (const auto& [id, item] : SD::Item_Dic)
        if (item.type == ItemKind::Weapon && item.value == weapon) return id;
    throw Failure("there is no weapon " + word);
}

std::string weapon(const List<std::string>& words) {
    const int item = itemOfWeapon(words[0]), slot = words.count() > 1 ? Player::whole(words[1]) : 1;
    if (slot < 1 || slot > text::split(game.strShenBinEquip, ',').count()) throw Failure("there is no such slot");
    leaveBattle();
    // What is in that slot, and another copy of the weapon, are taken off first.
    for (const Shared<shengbinLV>& worn : {shenBinCtrl::getEquipedShenBing(slot), shenBinCtrl::getEquipSameShenBin(item)})
        if (worn && worn->index > 0) shenBinCtrl::unEquip(worn->onlyid, std::exchange(worn->index, 0));
    const int onlyid = getOnlyId(game);
    game.dicShenBin[item].list.add(shengbinLV{.onlyid = onlyid, .itemid = item, .lv = 1, .start = 1, .index = slot});
    shenBinCtrl::equip(onlyid, slot);
    saveData();
    Player::frame();
    return {};
}

[[maybe_unused]] const bool known = [] {
    Player::add("hero ID [CONSTELLATION|full]", 1, 2, hero);
    Player::add("weapon ID [SLOT]", 1, 2, weapon);
    return true;
}();

}  // namespace
