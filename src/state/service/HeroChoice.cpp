/*
 * Settles who fights and with which treasures, sells heroes and treasures, and makes the figure of
 * a hero in the look chosen. The hero selected is an id in the preferences, while ownership, money
 * and looks are in the game state; the rest is read from the config tables. An advanced form names
 * its first form in `under`, which lists its advanced ones in `sons`, and the functions for forms
 * go both ways along this link. changeSkin() stores a skin number by hero, none for the first
 * look, and the figures are made from it.
 */
#include "state/service/HeroChoice.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "config/Skills.h"
#include "core/HeroFigure.h"
#include "core/pure/Packed.h"
#include "core/pure/Texts.h"
#include "core/widgets/ItemTips.h"
#include "engine/base/Text.h"
#include "engine/data/FieldList.h"
#include "engine/draw/Figure.h"
#include "engine/object/Templates.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/service/BenMingCtrl.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/service/Wallet.h"

namespace {

bool isOneOf(int id, std::initializer_list<int> ids) { return std::find(ids.begin(), ids.end(), id) != ids.end(); }
// Their second look is no item: they have it from the start, or earn it (canChangeSkin).
bool hasTwoLooks(int heroid) { return isOneOf(heroid, {1, 8, 14}); }

// "pifu_3_2" is hero 3 in skin 2.
int skinNumber(const Item& skin) { return toInt(text::number(skin.cangkuname.substr(skin.cangkuname.rfind('_') + 1)).value_or(0)); }

// The entry of a level in "a,b,c", or its last one.
std::string entryAt(const std::string& values, int lv) {
    if (values.empty()) return {};
    const List<std::string> all = text::split(values, ',');
    // Levels count from 1: of "10,20,30" level 2 gives "20" and level 9 gives "30". A level below
    // 1 gives the first entry.
    return all[clamp(lv - 1, 0, all.count() - 1)];
}

}  // namespace

int chosenHero() {
    constexpr int kFirstHero = 1;
    const int id = myPlayerPrefs::GetInt("selectHeroid");
    // An id without a row falls back to hero 1, so heroToChoose() can look up the result with
    // at().
    return SD::hero_Dic.has(id) ? id : kFirstHero;
}

// ---- Prices ----------------------------------------------------------------------------------------------------------

std::string_view HeroPrice::icon() const { return kind == Tiles ? "img_item_icon_6" : amount > 0 ? "img_item_icon_1" : "lock"; }
// The kind matters only without an amount: a locked hero has no words, while Copper and Never both
// read as made from fragments.
std::string HeroPrice::words() const { return amount > 0 ? std::to_string(amount) : kind == Locked ? "" : "碎片合成"; }

// A new hero needs no id here: without a price in his row he isn't sold.
HeroPrice priceOf(const heroInfo& hero) {
    // The order counts: a price in tiles wins over the fixed ids and over copper. A hero who gets
    // to the last line with needMoney 0 becomes Copper with amount 0, which is not sold.
    if (hero.needMoney2 > 0) return {HeroPrice::Tiles, hero.needMoney2};
    if (hero.id == 6) return {HeroPrice::Locked};
    if (isOneOf(hero.id, {10, 11, 13, 15, 17, 18, 19, 20})) return {HeroPrice::Never};
    return {HeroPrice::Copper, hero.needMoney};
}

std::string whereToFind(const heroInfo& hero) {
    if (priceOf(hero).amount > 0) return {};
    // His charm is the item of type Hero whose `value` is his id; the first such row supplies the
    // text.
    for (const auto& [id, item] : SD::Item_Dic)
        if (item.type == ItemKind::Hero && item.value == hero.id) return text::replaced(item.desc2, ",", "、");
    return {};
}

std::string buyHero(GameRuning& game, int id) {
    if (isHerounLock(game, id)) return "已经拥有该角色";
    const HeroPrice price = priceOf(SD::hero_Dic.at(id));
    const bool tiles = price.kind == HeroPrice::Tiles;
    if (!tiles && (price.kind != HeroPrice::Copper || price.amount <= 0)) return "铜钱不足";  // also of one who isn't sold
    // Paying comes after the tests, so nothing is taken for a hero who is owned or not sold, and
    // before the unlock, so a refusal leaves him locked.
    if (!Wallet::pay({tiles ? Currency::EndlessTiles : Currency::Copper, price.amount})) return tiles ? "无尽瓦片不足" : "铜钱不足";
    addUnLockHero(game, id);
    return {};
}

std::string buySkill(GameRuning& game, int id) {
    if (isSkillunLock(game, id)) return "已经拥有该法宝";
    if (!Wallet::pay({Currency::Copper, SD::skillInfo_Dic.at(id).money})) return "铜钱不足";
    addUnLockSkill(game, id);
    return {};
}

const heroInfo* heroToChoose(const GameRuning& game) {
    const int chosen = chosenHero();                   // he may be locked, and only tried
    // He fights as an advanced form of his own already, so there is none to propose.
    if (SD::hero_Dic.at(chosen).under > 0 && isHerounLock(game, chosen)) return nullptr;
    for (const auto& [id, hero] : SD::hero_Dic) {
        // Without the test for a price above 0, a form that has no copper price would pass as
        // affordable with any purse.
        const bool canBuy = hero.needMoney > 0 && hero.needMoney <= game.money;
        if (hero.under > 0 && (canBuy || isHerounLock(game, id))) return &hero;
    }
    return nullptr;
}

// ---- Forms -----------------------------------------------------------------------------------------------------------

bool isOpenMingZuo(int heroid) { return SD::mingZuo.has(heroid * 10 + 1); }

bool isFullMingZuo(const GameRuning& game, int heroid) {  // the first point is free, so `upgrade` has no price for it
    // An `upgrade` of "a|b|c" has three prices, so four points make the hero full.
    return game.dicHeroMingZuo.get(heroid, 0) >= text::split(SD::hero_Dic.at(heroid).upgrade, '|').count() + 1;
}

int formsOf(const GameRuning& game, const heroInfo& hero) {
    // Seen from an advanced form the whole family counts: if its first form has two sons, the
    // result is 3, whatever the player owns of them.
    if (hero.under > 0) return 1 + SD::hero_Dic.at(hero.under).sons.count();
    const bool ownsOne = std::ranges::any_of(hero.sons, [&game](int son) { return isHerounLock(game, son); });  // sold without the first form
    // The first form offers a choice once a son is owned or its own points are full. Otherwise 0,
    // not 1, says that there is nothing to choose.
    return ownsOne || (!hero.sons.empty() && isFullMingZuo(game, hero.id)) ? 1 + hero.sons.count() : 0;
}

int formAt(const heroInfo& hero, int index) {
    const heroInfo& first = hero.under > 0 ? SD::hero_Dic.at(hero.under) : hero;
    // Index 1 is sons[0], since 0 stands for the first form. The index may be at most the number
    // of sons.
    return index > 0 ? first.sons[index - 1] : first.id;
}

// ---- Looks -----------------------------------------------------------------------------------------------------------

bool checkSkinItem(int heroid) {
    return CaiLiaoCtrl::getCaiLiaoNum(ItemKind::HeroSkin, heroid) > 0;
}

List<int> getSkinList(int heroid) {
    List<int> numbers;
    // The order of this list is the order in which changeSkin() goes round.
    for (const Item* skin : CaiLiaoCtrl::getPiFuList(heroid)) numbers.add(skinNumber(*skin));
    return numbers;
}

bool canChangeSkin(const GameRuning& game, int heroid) {
    // The limit for hero 1 is the same as in changeSkin(), stage 6 or later, and the two must
    // change together. The heroes named here are those of hasTwoLooks().
    return checkSkinItem(heroid) || (heroid == 1 && game.curStageID > 5) || heroid == 8 || (heroid == 14 && getMingZuoLv(game, heroid) > 1);
}

std::string changeSkin(GameRuning& game, int heroid) {
    if (heroid == 1 && game.curStageID < 6) return "请通关第5关关卡";  // home hides the button until then
    const int* chosen = game.dicHeroSelectSkin.find(heroid);
    const List<int> skins = hasTwoLooks(heroid) ? List<int>{2} : getSkinList(heroid);
    // With skins {2, 5}: no entry gives next 0 and so skin 2; 2 gives next 1 and so skin 5; 5
    // gives next 2, past the end, so the entry is removed and the first look is back. With no
    // skins at all the entry is removed, too.
    const int next = chosen ? std::max(0, skins.indexOf(*chosen)) + 1 : 0;  // one that he has no more counts as the first
    if (next < skins.count()) game.dicHeroSelectSkin.set(heroid, skins[next]);
    else game.dicHeroSelectSkin.remove(heroid);
    return {};
}

std::string skinSuffix(const GameRuning& game, int heroid) {
    const int* chosen = game.dicHeroSelectSkin.find(heroid);
    // The ending must match the template names: hero 3 in skin 2 makes makeHeroFigure() look for
    // "UI_Armature3_2".
    return chosen ? "_" + std::to_string(*chosen) : "";
}

std::string getHeroUIArmature(int heroid) { return (heroid == 4 ? "UI_ArmatureNew" : "UI_Armature") + std::to_string(heroid); }

Object* makeFigure(const std::string& name, Object& parent, Vec2 place, float scale) {
    // The old children are destroyed before the template is looked up, so the old figure goes even
    // when null is returned.
    parent.eachChild([](Object& old) { old.destroy(); });
    Object* made = Templates::make(name);
    if (!made) return nullptr;
    made->setLocalScale(scale);
    made->moveTo(&parent, Object::Keep::Local);
    made->setLocalPosition(place);
    return made;
}

Object* makeHeroFigure(const GameRuning& game, int heroid, Object& parent, Vec2 place, float scale) {
    const std::string name = getHeroUIArmature(heroid), suffix = skinSuffix(game, heroid);
    // Only a template for this very skin will do. One that shows the hero without it is not tried,
    // as it would show the wrong look; the shared figure is dressed instead.
    if (Templates::has(name + suffix)) return makeFigure(name + suffix, parent, place, scale);
    Object* made = makeFigure("UI_Armature", parent, place, scale);  // serves all who have none of their own
    if (!made) return nullptr;
    // The shared template must have a Figure below it. Skin 0 stands for the first look here.
    dressAsHero(*made->getBelow<Figure>(), heroid, game.dicHeroSelectSkin.get(heroid, 0));
    return made;
}

// The hero of the moment, for any screen.
struct ChosenHero : Component {
    float scale = 88;
    FIELDS(scale)

    void shown() override { makeHeroFigure(game, game.curHero->id, object(), {}, scale); }
};
static const Registered<ChosenHero> chosenEntry("ChosenHero");

// ---- Words. The tips of skins and materials ask for them: see needsOfItems -----------------------------------------------

static std::string lackOfWearer(const Item& skin) {
    const heroInfo* hero = SD::hero_Dic.find(skin.value);
    // A skin's `value` is the id of its wearer. Empty means that nothing is lacking, also when no
    // hero has that id.
    return hero && !isHerounLock(game, hero->id) ? "须先拥有" + hero->name : "";
}
// The comma runs the emplace and then yields true; the constant exists so that this happens during
// static initialization.
[[maybe_unused]] static const bool skinsTold = (needsOfItems.emplace(ItemKind::HeroSkin, lackOfWearer), true);

static bool opensConstellations(const heroInfo& hero, const Item& material) {
    // Prices of the points stand between '|', and each can ask for several items. One mention in
    // any of them is enough.
    return std::ranges::any_of(text::split(hero.upgrade, '|'), [&material](const std::string& point) {
        return std::ranges::any_of(Cost(point).parts, [&material](const Cost::Part& part) { return part.item == material.id; });
    });
}
// The first hero, whom everybody has, takes a material of his own: that of the others may find no taker yet.
static std::string lackOfTaker(const Item& material) {
    // Tells a material that heroes use, none of them owned, from one that no hero uses. Only the
    // former gets the hint.
    bool isTaken = false;
    for (const auto& [id, hero] : SD::hero_Dic) {
        if (!opensConstellations(hero, material)) continue;
        if (isHerounLock(game, id)) return {};
        isTaken = true;
    }
    return isTaken ? "须先拥有其他角色" : "";
}
[[maybe_unused]] static const bool materialsTold = (needsOfItems.emplace(ItemKind::Material, lackOfTaker), true);

std::string fullName(const heroInfo& hero) {
    std::string name = hero.name;
    // These are the ids that priceOf() marks as Never, less 15, so a new one there has to be
    // considered here as well.
    if (isOneOf(hero.id, {10, 11, 13, 17, 18, 19, 20})) name += " (专属)";  // not 15
    if (hero.under >= 1) name += " (进阶专属)";
    return name;
}

std::string describe(const GameRuning& game, const skillConfig& skill) {
    if (skill.isshentong != 1) return skill.desc;
    // An art that he hasn't learned is described at level 1.
    const int lv = game.zongMenData.dicShentong.get(skill.id, 1);
    const std::string share = entryAt(skill.hate_effect, lv), more = entryAt(skill.function_effect, lv);
    // The entry is a percentage of `hate`: 250 with "100,120,150" at level 3 gives 250 * 150 / 100
    // = 375. Without entries it is 100 percent.
    const std::string damage = Helper::figure(float(skill.hate) * (share.empty() ? 100 : float(Helper::wholeOf(share))) / 100);
    // The damage goes first and the level's other figures follow after a comma, as in "375,20".
    return Helper::GetEffectDescription(skill.desc, more.empty() ? damage : damage + "," + more);
}

// ---- Treasures -------------------------------------------------------------------------------------------------------

List<int> startingTreasures(const GameRuning& game) {
    struct Exchange {
        std::initializer_list<int> swordEffects;       // `upgradeEffect` of its fragments; one of these is enough
        int shentong;                                  // the sect art he must know; 0: none
        int treasure;
    };
    static const Exchange kExchanges[] = {             // the first that fits
        {{739927, 739903, 739912}, 40501, 40501}, {{749904}, 40202, 40202}, {{739914}, 40402, 40402}, {{739915}, 40501, 40501}, {{739916}, 40101, 40101},
        {{749921}, 40901, 40901}, {{719910}, 0, 40201}, {{739928}, 40501, 40502}, {{749930}, 40104, 40104}, {{7499491}, 4050140, 4050140},
        {{7499391}, 40501, 40501}, {{749801}, 40101, 40101}, {{749954}, 4010140, 4010140}, {{749802}, 40201, 40201}, {{749803}, 40302, 40302},
        {{749804}, 40402, 40402}, {{749805}, 40501, 40501},
    };
    // Only the first place can be exchanged; the other four stay as they are.
    List<int> treasures{kFirstTreasure, 8, 7, 10, 16};
    for (const Exchange& exchange : kExchanges) {
        const bool sword = std::any_of(exchange.swordEffects.begin(), exchange.swordEffects.end(), BenMingCtrl::checkFeiJianMainAttr);
        // A row whose art is missing is passed over, and later rows still get their chance. With
        // `shentong` 0 the sword alone decides, as for 719910, which puts 40201 in the first
        // place.
        if (!sword || (exchange.shentong && !game.zongMenData.dicShentong.has(exchange.shentong))) continue;
        treasures[0] = exchange.treasure;
        break;
    }
    return treasures;
}
