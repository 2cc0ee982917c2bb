#include "config/Equipment.h"
#include "config/Heroes.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "core/pure/Packed.h"
#include "equipment/ZhuangBeiCtrl.h"
#include "player/Player.h"
#include "player/Riches.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/Sect.h"
#include "state/service/HeroChoice.h"
#include "state/service/Rewards.h"
#include <map>

// rich: a late player who owns some of everything in the tables, and can still raise all of it.

namespace {

std::map<std::string, std::function<void()>>& parts() {
    static std::map<std::string, std::function<void()>> parts;
    return parts;
}

void comeFar() {
    game.lv = 70;
    game.gas = SD::break_Dic.at(game.lv).exp;          // enough for one breakthrough
    game.curStageID = 71;
    myPlayerPrefs::SetInt("new9999", 1);               // the opening fight is behind him
    constexpr int kSect = 1, kPost = 3;
    game.zongMenData.zmid = kSect;
    setZhiwei(game, kSect, kPost);
    game.petData = petInfo::of(1);
    game.petData.index = 0;                            // owned, but none fights
    game.danyaoSys.cailiaoPackNum = 500;               // room for each alchemy material
}

// How many of it he gets.
int countOf(const Item& item) {
    using namespace ItemKind;
    switch (item.type) {
        case Hero: case Disciple: case FragmentChest: case ActivityPoints: case Pack: return 0;  // these are spent as they come
        case Title: case HeroSkin: return 1;
        case Weapon: case SwordFragment: return 3;
        case Stamina: return 500;
        case Stones: case EndlessTiles: return 1'000'000;
        case Copper: return 100'000'000;
        default: return item.JustOnlyGetOne ? 1 : 200;
    }
}

void ownItems() {
    for (const auto& [id, item] : SD::Item_Dic)
        if (const int count = countOf(item)) addItem(id, count, false);
    for (const auto& [id, recipe] : SD::make_Dic)
        if (!recipe.item.empty()) game.danyaoSys.danfangOpen[id] = 1;
}

void ownHeroes() {
    for (const auto& [id, hero] : SD::hero_Dic)
        if (!isHerounLock(game, id)) addUnLockHero(game, id);
    for (const int id : startingTreasures(game))
        if (!isSkillunLock(game, id)) addUnLockSkill(game, id);
}

// The first half of the stars is complete.
void ownStars() {
    int left = SD::gongfa_Dic.count() / 2;
    for (const auto& [id, star] : SD::gongfa_Dic)
        if (left-- > 0) game.dicGongFa[id] = Helper::getSplitArray(star.value).count();
}

// Three alike of each piece, all raised; the first of each free slot is worn.
void ownEquipment() {
    constexpr int kAlike = 3, kQuality = 4, kLevel = 10, kStars = 0;
    List<int> slotsFilled;
    for (const ZhuangBeiCtrl::Piece& worn : ZhuangBeiCtrl::wornPieces()) slotsFilled.add(ZhuangBeiCtrl::rowOf(*worn).Position);
    for (const auto& [id, row] : SD::zhuangbei_Dic) {
        for (int i = 0; i < kAlike; ++i) addZhuangBei(id, kQuality, kLevel, kStars);
        if (slotsFilled.contains(row.Position)) continue;
        slotsFilled.add(row.Position);
        (*game.dicZhuangBei[id].begin()).second->equiped = 1;
    }
}

std::string rich(const List<std::string>&) {
    Player::run(game.lv < 1 ? "new" : "home");
    comeFar();
    ownItems();
    ownHeroes();
    ownStars();
    ownEquipment();
    for (const auto& [name, give] : parts()) give();
    saveData();
    return Player::run("home");
}

[[maybe_unused]] const bool known = [] {
    Player::add("rich", 0, 0, rich);
    return true;
}();

}  // namespace

Riches::Riches(const std::string& name, std::function<void()> give) { parts()[name] = std::move(give); }
