#include "battle/hero/AttrGraph.h"
#include "battle/hero/Growth.h"
#include "battle/hero/HeroAttributes.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/shenBinCtrl.h"
#include "state/Player.h"

void AttrGraph::clear() {
    *this = {.DingZhiMultiplier = 1, .DingZhiDoubleDamageMultiplier = 1, .DingZhiAllXiMultiplier = 1,
             .zhuangBeiAddHP = zhuangBeiAddHP, .zhuangBeiAddAttack = zhuangBeiAddAttack, .haseZhuangBei21 = haseZhuangBei21};
}

float AttrGraph::exactPlayerAttack() const {
    const auto damage = float(SD::break_Dic.at(game.lv).damage);
    return (PlayerAttack / 100 + 1) * damage + float(std::max(baseAttack, 1));
}

int AttrGraph::getPlayerAttack() const { return toInt(exactPlayerAttack()); }

int AttrGraph::getMaxHP() const {
    int hp = zhuangBeiAddHP + toInt((PlayerHP / 100 + 1) * float(baseHP));
    if (reachesAny({{8755, 3}, {8991, 3}})) hp *= 2;
    if (isLongPet(game)) hp /= 2;
    return haseZhuangBei21 ? toInt(float(hp) * 0.7f) : hp;
}

// ---- What raises the graph, as rows ------------------------------------------------------------------------------

namespace {
using Of = float& (*)(AttrGraph&);
float& sword(AttrGraph& g) { return g.PlayerSwordElement; }
float& water(AttrGraph& g) { return g.PlayerWaterElement; }
float& fire(AttrGraph& g) { return g.PlayerFireElement; }
float& wood(AttrGraph& g) { return g.PlayerWoodElement; }
float& thunder(AttrGraph& g) { return g.PlayerThunderElement; }
float& qi(AttrGraph& g) { return g.PlayerQiElement; }
float& chance(AttrGraph& g) { return g.PlayerCriticalChance; }
float& criticals(AttrGraph& g) { return g.DingZhiDoubleDamageMultiplier; }
float& allElements(AttrGraph& g) { return g.DingZhiAllXiMultiplier; }
template <XI::Name xi> float& chanceOf(AttrGraph& g) { return g.PlayerCriticalChanceXI[xi]; }
template <XI::Name xi> float& criticalsOf(AttrGraph& g) { return g.PlayerCriticalDamageXI[xi]; }

struct ByConstellation {
    int hero, level;
    Of value;
    float more;
};
constexpr ByConstellation kConstellations[] = {
    {2, 3, sword, 10}, {2, 4, chanceOf<XI::JIAN>, 15}, {2, 5, criticalsOf<XI::JIAN>, 30},
    {8, 3, water, 20}, {4, 3, water, 20}, {6, 3, fire, 10}, {9, 3, qi, 20}, {14, 3, thunder, 20},
    {13, 3, sword, 50}, {13, 4, chanceOf<XI::JIAN>, 20}, {13, 5, criticalsOf<XI::JIAN>, 50},
    {16, 2, chance, 20}, {16, 5, criticalsOf<XI::JIAN>, 30},

    {8630, 1, chance, 100}, {8101, 5, chance, 100},
    {8766, 3, chance, 100}, {8766, 3, criticals, 200},
    {8778, 3, chanceOf<XI::JIAN>, 100}, {8778, 3, chanceOf<XI::SHUI>, 100}, {8778, 3, chanceOf<XI::MU>, 100},
    {8778, 3, chanceOf<XI::HUO>, 100}, {8778, 3, chanceOf<XI::LEI>, 100}, {8778, 3, chanceOf<XI::QI>, 100},
    {8779, 2, chance, 100}, {8779, 2, criticals, 200}, {8991, 2, chance, 100}, {8991, 2, criticals, 200},
    {8993, 2, chance, 100}, {8993, 2, criticals, 500},
    {8780, 2, chance, 100}, {8780, 2, criticals, 200}, {8781, 2, chance, 100}, {8781, 2, criticals, 200},
    {8782, 2, chance, 100}, {8782, 2, criticals, 200}, {8783, 2, chance, 100}, {8783, 2, criticals, 200},
    {8784, 2, chance, 100}, {8784, 2, criticals, 200}, {8989, 7, chance, 100}, {8989, 7, criticals, 500},
};

struct ByWeapon {
    int weapon;
    Of value;  // rises by the weapon's first effect
};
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

// A natal sword trades chance for damage: attribute of XI 1 to 5.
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

    hero.clearAddAttr();
    hero.initZhuangBei();
    hero.initGongFaBuff();
    hero.initFeiJian();
    hero.initNeiGuan();
    smallShenBin::initShenBingData();
    for (const int raised : {AttrType::MaxHP, AttrType::attack}) hero.addAttr(raised, getPetLv(game));
}

static void addSpecials(AttrGraph& g) {
    for (const ByWeapon& row : kWeapons)
        if (const shenbinAttr* weapon = smallShenBin::getEquipShenBinAtt(row.weapon)) row.value(g) += weapon->effect1;
    if (smallShenBin::hasEquipShenBin(327) && smallShenBin::hasEquipShenBin(324)) g.DingZhiMultiplier *= 1.5f;
    if (const shenbinAttr* weapon = smallShenBin::getEquipShenBinAtt(331)) g.DingZhiMultiplier *= 1 + weapon->effect1 / 100;

    if (getMingZuoLv(8100) >= 2) {
        g.DingZhiMultiplier *= 2;
        g.DingZhiDoubleDamageMultiplier *= 3;
    }
    if (getMingZuoLv(8778) >= 4) g.DingZhiMultiplier *= 3;
    for (const ByConstellation& row : kConstellations)
        if (getMingZuoLv(row.hero) >= row.level) row.value(g) += row.more;
}

AttrGraph initGraph(HeroAttributes& hero) {
    rebuild(hero);
    const auto flat = [&](AttrType id) { return hero.getZhuangBeiAttr(id) + hero.getAddAttr(id); };
    const auto all = [&](AttrType id) { return hero.getGongFaBuffAdd(id) + float(flat(id)) + fractionOf(hero, id); };

    AttrGraph g;
    g.clear();
    g.baseAttack = game.curHero->addAttack + flat(AttrType::baseAttack) + hero.gongfaBuff.get(AttrType::baseAttack);
    g.baseHP = SD::break_Dic.at(game.lv).hp + game.curHero->addHp;
    g.baseDefense = toInt(hero.Defense);
    g.baseCritical = hero.Critical;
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
    for (const ByAttribute& row : kElements) {
        row.damageOf(g) += float(row.damage == AttrType::ATTR_2020 ? hero.getAddAttr(row.damage) : flat(row.damage));
        row.chanceOf(g) += float(hero.getAddAttr(row.chance));
    }
    for (int xi = XI::JIAN; xi <= XI::LEI; ++xi)
        if (const int more = hero.getAddAttr(kTrades[xi - 1]); more > 0) {
            g.PlayerCriticalChanceXI[size_t(xi)] -= 50;
            g.PlayerCriticalDamageXI[size_t(xi)] += float(more);
        }
    g.PlayerSwordElement += ShenTongCtrl::getEquipXinFaAtton(41107);
    g.PlayerFireElement += ShenTongCtrl::getEquipXinFaAtton(41307);
    return g;
}
