/*
 * Sums the hero's growth into one set of numbers for attack, hit points, elements and critical
 * hits. initGraph() first rebuilds the base values and attribute tables of HeroAttributes, then
 * summed() reads them; summed() alone changes nothing in the hero and relies on what an earlier
 * rebuild left there. Constant rows link gifts, weapons and attribute ids to the field they raise,
 * so another bonus that is simply added needs only a row. Percentages are added up, while
 * DingZhiMultiplier is a factor and gets multiplied.
 */
#include "battle/hero/AttrGraph.h"
#include "battle/hero/Growth.h"
#include "battle/hero/HeroAttributes.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/shenBinCtrl.h"
#include "state/Player.h"

// Fields that the list leaves out go back to their defaults. The last three are read from the old
// object before the assignment replaces it, and so survive.
void AttrGraph::clear() {
    *this = {.DingZhiMultiplier = 1, .DingZhiDoubleDamageMultiplier = 1, .DingZhiAllXiMultiplier = 1,
             .zhuangBeiAddHP = zhuangBeiAddHP, .zhuangBeiAddAttack = zhuangBeiAddAttack, .haseZhuangBei21 = haseZhuangBei21};
}

int AttrGraph::getPlayerAttack() const {
    const auto damage = float(SD::break_Dic.at(game.lv).damage);
    // The percentage raises only the realm's damage. Flat attack comes on top and counts as at
    // least 1: damage 200, PlayerAttack 50 and baseAttack 30 give 330.
    return toInt((PlayerAttack / 100 + 1) * damage + float(std::max(baseAttack, 1)));
}

int AttrGraph::getMaxHP() const {
    // The flat zhuangBeiAddHP stays outside the percentage: 100 flat, PlayerHP 25 and baseHP 800
    // give 1100. The steps below then work on the whole sum, the flat part included: doubled 2200,
    // halved for the pet 1100, and 770 with effect 21. Since doubling comes before the
    // whole-number halving, no odd point is lost when both apply.
    int hp = zhuangBeiAddHP + toInt((PlayerHP / 100 + 1) * float(baseHP));
    if (gift(Gift::DoubleHitPoints)) hp *= 2;
    if (isLongPet(game)) hp /= 2;
    return haseZhuangBei21 ? toInt(float(hp) * 0.7f) : hp;
}

// ---- What raises the graph, as rows ------------------------------------------------------------------------------

namespace {
using Of = float& (*)(AttrGraph&);
// The rows hold functions because a pointer to member can't name one element of an array, which
// chanceOf and criticalsOf need.
float& sword(AttrGraph& g) { return g.PlayerSwordElement; }
float& water(AttrGraph& g) { return g.PlayerWaterElement; }
float& fire(AttrGraph& g) { return g.PlayerFireElement; }
float& wood(AttrGraph& g) { return g.PlayerWoodElement; }
float& thunder(AttrGraph& g) { return g.PlayerThunderElement; }
float& qi(AttrGraph& g) { return g.PlayerQiElement; }
float& chance(AttrGraph& g) { return g.PlayerCriticalChance; }
// Nobody reads criticals, allElements and criticalsOf: critical hits have rules of their own (monsterDamageCritical.cpp).
float& criticals(AttrGraph& g) { return g.DingZhiDoubleDamageMultiplier; }
float& allElements(AttrGraph& g) { return g.DingZhiAllXiMultiplier; }
template <XI::Name xi> float& chanceOf(AttrGraph& g) { return g.PlayerCriticalChanceXI[xi]; }
template <XI::Name xi> float& criticalsOf(AttrGraph& g) { return g.PlayerCriticalDamageXI[xi]; }

struct ByGift {
    Gift gift;
    Of value;
};
// A gift may have several rows, and a field several gifts: AllCriticalChances raises six elements,
// and the sword's chance also gets SwordCriticalChance.
constexpr ByGift kGifts[] = {
    {Gift::SwordDamage, sword}, {Gift::WaterDamage, water}, {Gift::FireDamage, fire}, {Gift::TreasureDamage, qi}, {Gift::ThunderDamage, thunder},
    {Gift::ShownCriticalChance, chance}, {Gift::ShownCriticalDamage, criticals}, {Gift::ShownSwordCriticals, criticalsOf<XI::JIAN>},
    {Gift::SwordCriticalChance, chanceOf<XI::JIAN>},
    {Gift::AllCriticalChances, chanceOf<XI::JIAN>}, {Gift::AllCriticalChances, chanceOf<XI::SHUI>}, {Gift::AllCriticalChances, chanceOf<XI::MU>},
    {Gift::AllCriticalChances, chanceOf<XI::HUO>}, {Gift::AllCriticalChances, chanceOf<XI::LEI>}, {Gift::AllCriticalChances, chanceOf<XI::QI>},
};

struct ByWeapon {
    int weapon;
    Of value;  // rises by the weapon's first effect
};
// Only bonuses that are added stand here. Weapon 331 and the pair of 327 and 324 multiply, so
// addSpecials() handles them by themselves; 324 counts in both places.
constexpr ByWeapon kWeapons[] = {
    {320, criticals}, {324, criticals}, {326, criticals}, {335, criticals}, {336, criticals}, {329, criticals},
    {332, allElements}, {338, sword}, {371, criticals},
    {112, fire}, {316, thunder}, {317, water}, {318, wood}, {323, water}, {339, wood}, {342, thunder},
    {351, sword}, {352, sword}, {353, water}, {354, water}, {355, fire}, {356, fire}, {357, wood}, {358, wood},
    {359, thunder}, {360, thunder},
};

struct ByAttribute {
    int damage, chance;  // attributes of the element
    Of damageOf, chanceOf;
};
constexpr ByAttribute kElements[] = {
    {2021, 2041, sword, chanceOf<XI::JIAN>}, {2022, 2042, fire, chanceOf<XI::HUO>}, {2023, 2043, water, chanceOf<XI::SHUI>},
    {2024, 2044, wood, chanceOf<XI::MU>}, {2025, 2045, thunder, chanceOf<XI::LEI>}, {2020, 2040, qi, chanceOf<XI::QI>},
};

// A natal sword trades chance for damage: attribute of XI 1 to 5. Half of the price, 50, is taken here, the rest by
// ShenTongCtrl::getShenTongCritical.
constexpr int kTrades[] = {AttrType::ATTR_712101, AttrType::ATTR_712201, AttrType::ATTR_712301, AttrType::ATTR_712401,
                           AttrType::ATTR_712501};
}  // namespace

// ---- Building ----------------------------------------------------------------------------------------------------

static void rebuild(HeroAttributes& hero) {
    const breakInfo& realm = SD::break_Dic.at(game.lv);
    hero.Critical = 10;
    hero.baseSpeed = 3;
    hero.MaxHP = hero.HP = float(realm.hp);
    hero.Defense = float(realm.defense);

    // This has to come before the pet's addAttr() below, which adds to what is there: otherwise
    // each further rebuild would count the pet's levels once more.
    hero.clearAddAttr();
    hero.initZhuangBei();
    hero.initGongFaBuff();
    hero.initFeiJian();
    hero.initNeiGuan();
    smallShenBin::initShenBingData();
    // A percent for each level of the pet. It has two: addPetGifts gives the other.
    for (const int raised : {AttrType::MaxHP, AttrType::attack}) hero.addAttr(raised, getPetLv(game));
}

static void addSpecials(AttrGraph& g) {
    for (const ByWeapon& row : kWeapons)
        if (const shenbinAttr* weapon = smallShenBin::getEquipShenBinAtt(row.weapon)) row.value(g) += weapon->effect1;
    // Both weapons must be equipped for this. Factors multiply with each other: this 1.5 and a
    // DamageFactor of 2 make 3.
    if (smallShenBin::hasEquipShenBin(327) && smallShenBin::hasEquipShenBin(324)) g.DingZhiMultiplier *= 1.5f;
    if (const shenbinAttr* weapon = smallShenBin::getEquipShenBinAtt(331)) g.DingZhiMultiplier *= 1 + weapon->effect1 / 100;

    // A gift that reads 0 would wipe out all damage, so at least 1 counts. The rows of kGifts need
    // no such floor, as adding 0 changes nothing.
    g.DingZhiMultiplier *= float(std::max(gift(Gift::DamageFactor), 1));
    g.DingZhiDoubleDamageMultiplier *= float(std::max(gift(Gift::CriticalFactor), 1));
    for (const ByGift& row : kGifts) row.value(g) += float(gift(row.gift));
}

AttrGraph initGraph(HeroAttributes& hero) {
    rebuild(hero);
    return summed(hero);
}

AttrGraph summed(const HeroAttributes& hero) {
    // `flat` takes in equipment and added attributes only; `all` also has the gongfa buffs and the
    // share from fractionOf(), and serves the general percentages below.
    const auto flat = [&](AttrType id) { return hero.getZhuangBeiAttr(id) + hero.getAddAttr(id); };
    const auto all = [&](AttrType id) { return hero.getGongFaBuffAdd(id) + float(flat(id)) + fractionOf(hero, id); };

    AttrGraph g;
    g.baseAttack = game.curHero->addAttack + flat(AttrType::baseAttack) + hero.gongfaBuff.get(AttrType::baseAttack);
    g.baseHP = SD::break_Dic.at(game.lv).hp + game.curHero->addHp;
    g.baseDefense = toInt(hero.Defense);
    g.baseCritical = hero.Critical;
    // In tenths of a unit: a baseSpeed of 3 and an addSpeed of 5 make 35, which is 3.5 units a
    // second.
    g.baseSpeed = hero.baseSpeed * 10 + float(game.curHero->addSpeed);
    g.basePickRange = hero.PickRange;
    g.zhuangBeiAddAttack = hero.getZhuangBeiAttr(AttrType::baseAttack);
    g.zhuangBeiAddHP = flat(AttrType::baseHP);
    g.haseZhuangBei21 = hero.zhuangbeiBuff.has(21);

    g.PlayerHP = all(AttrType::MaxHP);
    g.PlayerAttack = all(AttrType::attack);
    g.PlayerCriticalChance = all(AttrType::critical);
    g.PlayerCriticalDamage = all(AttrType::ATTR_3201);
    g.PlayerDefense = all(AttrType::defense);
    g.PlayerSpeed = all(AttrType::speed);
    g.PickRang = all(AttrType::getrange);

    addSpecials(g);
    for (const ByAttribute& row : kElements) {  // the equipment's qi doesn't count
        // These add to what addSpecials() has already put into the same fields, so weapons, gifts
        // and attributes of an element pile up.
        row.damageOf(g) += float(row.damage == AttrType::ATTR_2020 ? hero.getAddAttr(row.damage) : flat(row.damage));
        row.chanceOf(g) += float(hero.getAddAttr(row.chance));
    }
    for (int xi = XI::JIAN; xi <= XI::LEI; ++xi)
        if (const int more = hero.getAddAttr(kTrades[xi - 1]); more > 0) {
            // The price is fixed, however large the gain: an attribute of 80 takes 50 from this
            // element's chance and adds 80 to its critical damage, and one of 0 changes neither.
            // Nothing here stops the chance from falling below 0.
            g.PlayerCriticalChanceXI[size_t(xi)] -= 50;
            g.PlayerCriticalDamageXI[size_t(xi)] += float(more);
        }
    g.PlayerSwordElement += ShenTongCtrl::getEquipXinFaAtton(41107);
    g.PlayerFireElement += ShenTongCtrl::getEquipXinFaAtton(41307);
    return g;
}
