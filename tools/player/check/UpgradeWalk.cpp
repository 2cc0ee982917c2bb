#include "battle/flow/FightCtrl.h"
#include "battle/hero/FightState.h"
#include "battle/hero/Growth.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/fufaCtrl.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monsters/Hit.h"
#include "battle/skills/HeroHit.h"
#include "battle/skills/fufaSkill.h"
#include "battle/skills/simpleButtleControll.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Amounts.h"
#include "config/Heroes.h"
#include "config/ItemKind.h"
#include "config/Npc.h"
#include "config/Pets.h"
#include "config/Sect.h"
#include "config/Skills.h"
#include "config/Spirits.h"
#include "config/Talisman.h"
#include "core/FactroyManager.h"
#include "core/pure/Packed.h"
#include "crafts/swords/SwordRules.h"
#include "crafts/talismans/TalismanRules.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "equipment/ZhuangBeiCtrl.h"
#include "equipment/spirits/SpiritRules.h"
#include "growth/cultivation/AttributeSheets.h"
#include "growth/cultivation/Cultivation.h"
#include "growth/cultivation/InnerView.h"
#include "growth/jiuxiu/Jiuxiu.h"
#include "growth/stars/Pets.h"
#include "growth/stars/Stars.h"
#include "player/check/Arena.h"
#include "player/check/Walk.h"
#include "sect/techniques/Techniques.h"
#include "state/Player.h"
#include "state/Progress.h"
#include "tables/Named.h"
#include "weapons/WeaponView.h"

// The walk over all that the player raises: each level that he pays for changes the battle by what its screen says.
// An id is KIND:ROW.

namespace {

// What a screen says of a value now, and what the battle makes of it in the same unit. Without words it is only checked that
// the battle's value doesn't fall.
struct Gain {
    std::string words;
    double inBattle = 0;
};
using Gains = List<Gain>;                              // all values of one thing, always in the same order
// Raises the thing by a step, as its button does; returns why not, "no reason" where the rule tells none.
using Raise = std::function<std::string()>;

// Of all numbers in a text, without those in its tags.
double sumOfNumbers(const std::string& words) {
    double sum = 0;
    for (size_t at = 0; at < words.size();) {
        if (words[at] == '<') at = std::min(words.find('>', at), words.size() - 1) + 1;
        else if (!std::isdigit(static_cast<unsigned char>(words[at]))) ++at;
        else {
            char* end = nullptr;
            sum += std::strtod(words.c_str() + at, &end);
            at = size_t(end - words.c_str());
        }
    }
    return sum;
}

// What is wrong with one step; empty: nothing.
std::string faultOf(const Gains& before, const Gains& after) {
    constexpr double kNothing = 0.0001, kWhole = 1, kShare = 0.5;  // rounding may take less than a point, or half of what is said
    bool promised = false;
    for (int i = 0; i < after.count(); ++i) {
        const double said = sumOfNumbers(after[i].words) - sumOfNumbers(before[i].words), got = after[i].inBattle - before[i].inBattle;
        if (after[i].words.empty() && got >= 0) continue;
        promised |= std::abs(said) > kNothing;
        if ((std::abs(said) > kNothing && got * said <= 0) || std::abs(got - said) >= std::max(kWhole, kShare * std::abs(said)))
            return "the screen says " + text::plain(float(said)) + ", the battle has " + text::plain(float(got));
    }
    return promised ? "" : "changes nothing";
}

// The hero as a beginner, whose values are small, and what the attribute sheet tells of him. With a natal sword he is as early as
// anybody can have one. Speed is left out: the sheet has whole tenths of it.
struct BeginnersSheet {
    std::array<double, 5> values{};
    std::string sheet;

    BeginnersSheet() {
        constexpr int kEarly = 3;                      // a realm
        const int realm = std::exchange(game.lv, game.benMingData.equipOnlyid ? swords::kComposeLevel : kEarly);
        HeroAttributes hero;
        initCharInfo(hero);
        values = {double(hero.getAttackAttonNew()), double(hero.getMaxHp()), double(hero.getDefense()), double(hero.getCritical()), double(hero.getPickRange())};
        for (const auto lines : {baseAttributes, addedAttributes, wholeAttributes})
            for (const AttributeLine& line : lines(hero)) sheet += line.value + " ";
        game.lv = realm;
    }
};

// Raises a thing so many steps. Throws unless each of them brings what the screen says, and a beginner's attribute sheet tells of
// it where it changes his values.
void climb(int steps, const std::function<Gains()>& gains, const Raise& raise) {
    List<std::string> faults;
    Gains before = gains();
    BeginnersSheet beginner;
    for (int step = 1; step <= steps; ++step) {
        if (const std::string refusal = raise(); !refusal.empty()) throw Failure("step " + std::to_string(step) + " is refused: " + refusal);
        const Gains after = gains();
        if (const std::string fault = faultOf(before, after); !fault.empty()) faults.add("step " + std::to_string(step) + " " + fault);
        const BeginnersSheet now;
        if (now.values != beginner.values && now.sheet == beginner.sheet) faults.add("step " + std::to_string(step) + " moves nothing on a beginner's attribute sheet");
        before = after, beginner = now;
    }
    if (!faults.empty()) throw Failure(std::to_string(faults.count()) + " of " + std::to_string(steps) + " steps: " + faults[0]);
}

// ---- A battle without enemies, which reads the player anew -----------------------------------------------------------------

void refillPurse() {
    constexpr int kPlenty = 1'000'000'000, kMany = 1'000'000;
    game.money = game.lingshi = kPlenty;
    for (auto [item, count] : game.dicCaiLiao) count = kMany;
}

// Takes away all that counts in a battle, so that only what the next thing's trial gives him does. All trials share one battle.
void undress() {
    if (!game.fightCtrl) Arena arena(1, {});
    game.curHero = SD::hero_Dic.at(1);
    game.addShenshi = 100'000;                         // divine sense enough for any weapon
    game.strShenBinEquip = weapons::kNoSlots;
    game.dicShenBin.clear();
    game.dicZhuangBei.clear();
    game.dicGongFa.clear();
    game.dicHeroMingZuo.clear();
    game.petData = {};
    game.benMingData = {.benmingExp = 1'000'000'000};
    game.danyaoSys.neiguanData = nullptr;
    game.danyaoSys.equipJiuxiu_dic.clear();
    game.danyaoSys.qiLingDBSV = nullptr;
    game.danyaoSys.equipFushiId = 0;
    for (Dict<int, int>* arts : {&game.zongMenData.dicXinFa, &game.zongMenData.dicEquipXinFa, &game.zongMenData.dicXinFaExp}) arts->clear();
    game.zongMenData.dicEquipNewFuFa.clear();
}

// The battle's hero, with all that the player owns and wears now.
charStatus& hero() {
    FightCtrl& fight = *game.fightCtrl;
    fight.listShenBingLv.clear();
    fight.dicShenBingAttr.clear();
    shenBinCtrl::getShenBingList(fight.listShenBingLv, fight.dicShenBingAttr);
    growHero(fight);
    return *fight.chinfo;
}

// Whether the code in that folder holds the word or number; the list of attributes doesn't count.
bool isNamed(const std::string& word, std::string_view folder = "battle/") {
    return std::any_of(sources().begin(), sources().end(), [&](const Source& file) {
        if (!file.path.starts_with(folder) || file.path.ends_with("/Attributes.h")) return false;
        for (int at = 0; at < file.count(); ++at)
            if (file.is(at, word)) return true;
        return false;
    });
}

// Some rule must ask for the attribute: by its number, or by its name in Attributes.h. Only a large number tells: a small one stands
// in some file anyhow.
void expectRuleFor(int attribute, std::string_view folder = "battle/") {
    const std::string number = std::to_string(attribute);
    if (isNamed(number, folder)) return;
    for (const Source& file : sources())
        for (int at = 2; file.path.ends_with("/Attributes.h") && at < file.count(); ++at)
            if (file.is(at, number) && file.is(at - 1, "=") && isNamed(file[at - 2].text, folder)) return;
    throw Failure("no rule asks for attribute " + number);
}

// The hero's value that an attribute raises, in the unit of the screens.
double valueOf(const charStatus& hero, int attribute) {
    const auto percentOf = [](double value, double whole) { return 100 * value / whole; };
    const breakInfo& realm = SD::break_Dic.at(game.lv);
    const AttrGraph& graph = hero.coreAttGraph;
    switch (attribute) {
        case AttrType::MaxHP: return percentOf(hero.getMaxHp(), realm.hp + game.curHero->addHp);
        case AttrType::baseHP: return hero.getMaxHp();
        case AttrType::HPheals: return percentOf(double(hero.getHPRecove()), double(hero.HPRecove));
        case AttrType::HPhealsVal: return double(hero.getHPRecove());
        case AttrType::attack: return percentOf(double(hero.getAttackAttonNew()), realm.damage);
        case AttrType::baseAttack: return double(hero.getAttackAttonNew());
        case AttrType::defense: return double(hero.getDefense());
        case AttrType::critical: return hero.getCritical();
        case AttrType::speed: return percentOf(double(hero.getSpeed()), double(hero.baseSpeed));
        case AttrType::getrange: return percentOf(double(hero.getPickRange()), double(hero.PickRange));
        case AttrType::ammonumber: return hero.getBallisticNum();
        case AttrType::ammopass: return hero.getBalllisticPass();
        case AttrType::ammospeed: return hero.getBallisticSpeed();
        case AttrType::ammorange: return hero.getBallisticRange();
        case AttrType::moneyrate: return hero.getMoneyRate();
        case AttrType::exprate: return hero.getExpRate();
        case AttrType::ATTR_3201: return double(graph.PlayerCriticalDamage);
        case AttrType::ATTR_2021: return double(graph.PlayerSwordElement);
        case AttrType::ATTR_2022: return double(graph.PlayerFireElement);
        case AttrType::ATTR_2023: return double(graph.PlayerWaterElement);
        case AttrType::ATTR_2024: return double(graph.PlayerWoodElement);
        case AttrType::ATTR_2025: return double(graph.PlayerThunderElement);
        default: {
            expectRuleFor(attribute);
            return double(float(hero.getAddAttr(attribute)) + hero.getGongFaBuffAdd(attribute) + fractionOf(hero, attribute));
        }
    }
}

// ---- Each kind: how it is owned and worn, and raised -------------------------------------------------------------------------

void raiseEquipment(int id) {
    constexpr int kQuality = 7;                        // the one that allows all levels
    const ZhuangBeiCtrl::Piece piece = zhuangbeiLV{.onlyid = 1, .id = id, .lv = 1, .quality = kQuality, .quality2 = 1};
    ZhuangBeiCtrl::addZhuangBei(piece);
    ZhuangBeiCtrl::equipZhuangBei(piece);
    const int attribute = raisesAttack(ZhuangBeiCtrl::rowOf(*piece)) ? AttrType::baseAttack : AttrType::baseHP;
    climb(ZhuangBeiCtrl::getLvLimite(id, kQuality) - 1, [&] { return Gains{{text::plain(ZhuangBeiCtrl::getZhuangBeiMainAttr(piece)), valueOf(hero(), attribute)}}; },
          [&] { return ZhuangBeiCtrl::upgradeZhuangBei(piece, false) ? "" : "no reason"; });
}

// The weapons of which some rule reads the value, and not just that they are worn.
const Named& weaponsWithValue() {
    static const Named all = [] {
        Named read = namedAt(sources(), {"effect1(", "weaponValue(", "jue(", "jueValue(", "dicJueDoing.find(", "getShenBinAttVal(", ".jue =", ".weapon ="});
        read.merge(namedAt(sources(), {"getEquipShenBinAtt("}, Callers::No));
        return read;
    }();
    return all;
}

// Special effects are also read through lists with one weapon for each element: there it is enough that the number stands.
bool isInList(const shenbing_skillInfo& row) {
    return row.type == weapons::JUE && isNamed(std::to_string(row.id));
}

// How long the hero waits for two blows of his main weapon, by the gauges of the battle. The second also counts what a blow gives back.
int secondsForTwoBlows() {
    constexpr int kLongest = 600;
    hero();
    FightTopUI& gauges = *game.fightCtrl->topUI;
    gauges.curShenBinPower = 0;
    gauges.btnShenBing->pressable = false;
    gauges.showShenBinSkill();
    int blows = 0, seconds = 0;
    for (; blows < 2 && seconds < kLongest; ++seconds) {
        gauges.flytimes += 1, gauges.curShenBinCD += 1;  // a second goes by
        Player::frame();
        if (gauges.btnShenBing->pressable) gauges.btnShenBing->tap(), ++blows;
    }
    return seconds;
}

// Whether it makes the main weapon come sooner: by its cooldown or its energy.
bool hastens(const shenbing_skillInfo& row) {
    // Attributes: cooldown; energy that it needs, begins with, gains faster, gains sooner, and gives back.
    return List<int>{9005, 9006, 9021, 9023, 9024, 9025}.contains(Helper::getSplitArray(row.upgradeEffect)[0]);
}

bool strengthensHits(const shenbing_skillInfo& row) {
    constexpr int kAllElements = 9026, kAll = 9027, kCriticalsOfElement = 9032, kOfQi = 9034, kOfElement = 9040;
    const int attribute = Helper::getSplitArray(row.upgradeEffect)[0];
    return (attribute >= AttrType::ATTR_2020 && attribute <= AttrType::ATTR_2025) ||
           List<int>{AttrType::ATTR_3201, kAllElements, kAll, kCriticalsOfElement, kOfQi, kOfElement}.contains(attribute);
}

// What critical hits take, together, while the special effects run: by a skill without an element, and by one of each.
double criticalHits() {
    constexpr int kWolf = 101;
    hero();
    shenBinCtrl::DeployJueSkills();
    Object* wolf = game.fightCtrl->freshMonsterOnPostion({}, kWolf, {}, game.fightCtrl->player.get());
    Random::shared().reseed(1);
    double sum = 0;
    for (const int id : {3, 40102, 40203, 40302, 40403, 40503, 40602}) {
        const skillConfig* skill = &SD::skillInfo_Dic.at(id);
        sum += damageOfSkill(wolf->need<monsterStatus>(), skill, 1, true, {}).value_or(0);
    }
    FactroyManager::Despawn(wolf);
    fightState.dicJueDoing.clear();
    return sum;
}

void raiseWeapon(int id) {
    using namespace weapons;
    constexpr int kPlain = 116, kWithEffect = 205;     // worn besides: a main weapon, and one with a special effect
    const auto wearNew = [](int weapon) {
        for (const auto& [item, row] : SD::Item_Dic) {
            if (row.type != ItemKind::Weapon || row.value != weapon) continue;
            game.dicShenBin[item].orginnum = 1000;     // fragments
            if (const std::string refusal = wear({.itemid = item}); !refusal.empty()) throw Failure(refusal);
            return game.dicShenBin[item].list[0];
        }
        throw Failure("there is no item of it");
    };
    const shenbing_skillInfo& row = SD::shenbing_skillInfo_Dic.at(id);
    if (row.type != MIAN) wearNew(kPlain);
    if (!shenBinCtrl::countsBeside(id, 0)) wearNew(kWithEffect);  // it works only beside one
    const Shared<shengbinLV> copy = wearNew(id);
    const List<int> attributes = Helper::getSplitArray(row.upgradeEffect);
    constexpr int kPower = 9001;                       // the attribute for the damage of the weapon's own blows
    // The hero's own values rise without a rule for the weapon, but not by those that always work.
    const auto isPlain = [&](int attribute) { return row.type != SHI && attribute <= AttrType::exprate; };
    if (attributes[0] != kPower && !isPlain(attributes[0]) && !isInList(row) && !weaponsWithValue().contains(std::to_string(id)))
        throw Failure("no rule reads its value");
    static const Named hundreds = namedAt(sources(), {"wholeHundreds(hit.weaponValue("});  // weapons of which only whole hundreds count
    const auto read = [&](int place) {
        hero();
        const shenbinAttr& values = *shenBinCtrl::getEquipShenBinAtt(id);
        const float value = place == 0 ? values.effect1 : values.effect2;
        if (hundreds.contains(std::to_string(id))) return std::trunc(double(value) / 100) * 100;
        return double(row.type == JUE ? std::trunc(value) : value);
    };
    int rises = 0, last = 1;                           // not each level changes a value: the window names the next that does
    for (int lv = 1; (lv = nextRise(row, lv)) > 0; ++rises) last = lv;
    if (last < kTopLevel) throw Failure("brings nothing above level " + std::to_string(last));
    const int before = hastens(row) ? secondsForTwoBlows() : 0;
    const double hits = strengthensHits(row) ? criticalHits() : 0;
    climb(rises, [&] {
        Gains gains;
        for (int place = 0; const WeaponValue& line : effectsOf(row, copy->lv)) {
            gains.add({line.now, shownAmount(attributes[place], read(place))});
            ++place;
        }
        return gains;
    }, [&] {
        for (const int next = nextRise(row, copy->lv); copy->lv < next;)
            if (const std::string refusal = raise(*copy); !refusal.empty()) return refusal;
        return std::string();
    });
    if (hastens(row) && secondsForTwoBlows() >= before) throw Failure("the main weapon comes no sooner at its top level");
    if (strengthensHits(row) && criticalHits() <= hits) throw Failure("no hit is harder at its top level");
}

void raiseStar(int id) {
    const gongfa& star = SD::gongfa_Dic.at(id);
    for (int need = star.need; need > 0; need = SD::gongfa_Dic.at(need).need) game.dicGongFa[need] = topLevelOf(SD::gongfa_Dic.at(need));
    for (const int each : SD::hero_Dic.keys()) game.dicHeroMingZuo[each] = 6;  // two stars grow by a percent for each two open points
    constexpr int kByBattleLevel = 15, kLate = 30;     // a star that works with each battle level; a late one of these
    const auto attackAt = [&](int battleLevel) {
        int sum = 0;
        for (int lv = 2; lv <= battleLevel; ++lv) sum += attackOfLevel(getGongFaValue(game, id), lv);
        return double(sum);
    };
    climb(topLevelOf(star), [&] {
        const int level = starLevel(id);
        const std::string words = level ? text::plain(starValueAt(star, level)) : "";
        if (id == kByBattleLevel) return Gains{{words, attackAt(2)}, {"", attackAt(kLate)}};
        if (star.type == AttrType::gongfa30 || star.type == AttrType::gongfa31)
            return Gains{{level ? std::to_string(getUnlockAllHeroMingZuoNumber(game) / 2) : "", valueOf(hero(), star.type == AttrType::gongfa30 ? AttrType::MaxHP : AttrType::attack)}};
        const bool hasCase = star.type != AttrType::cooldown && (star.type <= AttrType::exprate || star.type >= AttrType::baseHP);  // in valueOf
        return Gains{{words, hasCase ? valueOf(hero(), star.type) : double(hero().getGongFaBuffAdd(star.type))}};
    }, [&] { return learnStar(star); });
}

void raiseOnePet(int id) {
    game.petData = {.yutuLv = 1, .longLv = 1, .index = id, .dicPets = {{id, 1}}};
    climb(kTopPetLevel - 1, [&] { return Gains{{bonusOfPet(id), valueOf(hero(), AttrType::attack)}}; }, [&] { return raisePet(id); });
}

void raiseArt(int id) {
    static const Named asked = namedAt(sources(), {"getEquipXinFaAtton(", "getEquipXinFaAtton(game,", ".art ="});
    static const Named cut = namedAt(sources(), {"toInt(ShenTongCtrl::getEquipXinFaAtton(", "toInt(art("});
    if (!asked.contains(std::to_string(id))) throw Failure("no rule reads its value");
    const Technique art(Technique::XinFa, id);
    art.learn();
    if (const std::string refusal = techniques::toggle(art); !refusal.empty()) throw Failure(refusal);
    climb(Technique::kTopLevel - 1, [&] {
        const double value = double(ShenTongCtrl::getEquipXinFaAtton(id));
        return Gains{{art.valuesByLevel()[art.level() - 1], shownAmount(id, cut.contains(std::to_string(id)) ? std::trunc(value) : value)}};
    }, [&] {
        techniques::train(art);
        game.zongMenData.dicXinFaExp[id] = art.needExp();
        game.zongMenData.lastLianGongFangTick -= 2000;  // ms: less than a second brings nothing
        const int before = art.level();
        techniques::creditTraining();
        return std::string(art.level() > before ? "" : "no reason");
    });
}

// Five nodes of one kind, each with the least that a roll can give.
void raiseInner(int id) {
    const buffPool& row = SD::buffpool_Dic.at(id);
    startInnerView();
    neiGuanData& view = innerView();
    climb(5, [&] { return Gains{{text::plain(getAllAttr(view).get(row.attrType, 0)), valueOf(hero(), row.attrType)}}; }, [&] {
        view.exp = 1e9;
        if (const std::string refusal = raiseInnerView(); !refusal.empty()) return refusal;
        const int slot = (row.type - 1) * 2;           // the first of its branch
        view.listTempNode[slot] = {.type = row.type, .attrId = row.attrType, .num = double(row.num) * double(1 - row.random)};
        return chooseNode(slot);
    });
}

// A rune's values are read from the shots of a talisman that has the core rune of the fire birds besides. Chance decides over
// some of them: the mean counts.
void raiseRune(int id) {
    const fufa_fuwen& rune = SD::fufa_fuwen_Dic.at(id);
    constexpr int kBirds = 1201, kTries = 400;
    const skillConfig& skill = SD::skillInfo_Dic.at(SD::fufa_fuwen_Dic.at(kBirds).isSkill);
    oneFu talisman;
    for (const int placed : {kBirds, id}) talisman.dicFuWen.set(placed, fuwenPostion{.id = placed});
    Object* bullet = FactroyManager::CreactSkillBullet(skill.buttlePre, Vec2{}, 0, true);
    const auto average = [&](const std::function<double()>& value) {
        double sum = 0;
        for (int i = 0; i < kTries; ++i) sum += value();
        return sum / kTries;
    };
    const auto asShot = [&](int attribute) -> double {
        const fufaSkill made(talisman);
        simpleButtleControll& hits = bullet->need<simpleButtleControll>();
        const auto shot = [&](auto field) { return average([&] { return fufaCtrl::setBullet(*bullet, skill, made), double(hits.*field); }); };
        if (attribute == AttrType::ammonumber) return average([&] { return double(fufaCtrl::getBulletNum(skill, made)); });
        if (attribute == AttrType::ammopass) return shot(&simpleButtleControll::throughNumbber);
        if (attribute == AttrType::critical) return average([&] { return hero().sksys->fufaSkillDic.set(skill.id, made), double(zoneCritical(&skill, 0)); });
        return double(made.getAttr(attribute));
    };
    const List<int> attributes = fufaSkill(talisman).fufaAttrDic.keys();
    climb(rune.Maxlv - 1, [&] {
        Gains gains;
        const List<double> values = rune.values(getFuWenLv(game, id), false);
        for (int i = 0; i < values.count(); ++i)
            if (values[i] > 0) gains.add({text::plain(values[i]), asShot(attributes[i])});
        return gains;
    }, [&] { return talismans::upgradeRune(id) ? "" : "no reason"; });
    FactroyManager::Despawn(bullet);
}

// A stone's energy for each second, tried on a weak hero who stands still late in the battle, as some stones want him; and that for a
// wound or kill.
void raiseStone(int id) {
    const fufa_fushi& stone = SD::fufa_fushi_Dic.at(id);
    Player::run("talisman 1201");
    game.danyaoSys.equipFushiId = id;
    constexpr int kSeconds = 60;
    constexpr int kByWound = 104, kByKill = 105, kByLevel = 106, kEarly = 10, kLate = 100;    // battle levels
    const auto energy = [&](int level, const std::function<void(simpleSkillSystem&)>& act) {
        charStatus& weak = hero();
        simpleSkillSystem& skills = *weak.sksys;
        skills.removeAllSkills(), skills.clearSkill();
        skills.AttonFuFaSkill();
        skills.setBeenSkill(true);                     // no cast, which would cost energy
        weak.lv = level;
        const Shared<fufaSkill> talisman = skills.fufaSkillDic.at(skills.fufaSkillDic.keys()[0]);
        const int before = talisman->curFuNeng;
        act(skills);
        return double(talisman->curFuNeng - before);
    };
    climb(stone.GetEnergys.count() - 1, [&] {
        const int lv = talismans::stoneLevel(id);
        const double each = stone.GetEnergys[lv - 1], effect = stone.Effects[lv - 1];
        const bool atMoment = id == kByWound || id == kByKill;
        const auto tick = [](simpleSkillSystem& skills) {
            for (int i = 0; i < kSeconds; ++i) {
                skills.flyTimes += 1;
                skills.chInfo->HP = float(skills.chInfo->getMaxHp()) * 0.4f;
                skills.chInfo->lastMoveTick = -100;
                Player::frame();
            }
        };
        const auto eachSecond = [&](int level, double percent) {
            const double said = each * (100 + percent) / 100, got = energy(level, tick) / kSeconds;
            if (std::abs(got - said) > 0.1) throw Failure("the screen says " + text::plain(said) + " a second, the battle gives " + text::plain(got));
            return Gain{text::plain(said), got};
        };
        if (id == kByLevel) eachSecond(kEarly, kEarly);  // a percent for each battle level, up to its effect
        const double struck = energy(kLate, [](simpleSkillSystem& skills) { skills.checkFuShiOnDamage(), skills.checkFuShiOnKillMonster(); });
        return Gains{eachSecond(kLate, atMoment ? 0 : effect), {text::plain(atMoment ? effect : 0), struck}};
    }, [&] { return talismans::upgradeStone(id) ? "" : "no reason"; });
}

// A sword with this fragment alone. smelted: the fragment's extra attribute; 0: none.
swords::Fragment wearFragment(int row, int smelted) {
    const benmingfabao& kind = SD::benmingfabao.at(row);
    const swords::Fragment fragment = benMingSuiPian{.onlyid = 1, .initialId = row, .rongLianAttrId1 = smelted};
    game.benMingData.dicBenMingFeiJian.set(2, benMingFeiJian{.onlyid = 2, .dicSuiPian = {{kind.type, fragment}}});
    game.benMingData.equipOnlyid = 2;
    return fragment;
}

// ms that all divine abilities together wait from cast to cast.
double waits() {
    double sum = 0;
    for (const auto& [id, row] : SD::skillInfo_Dic)
        if (row.isshentong == 1) sum += 1000 * double(game.fightCtrl->chinfo->sksys->cooldownOf(row));
    return sum;
}

// An attempt may fail by chance: then he tries again. Its answer is 强化成功 or 强化失败; any other is a refusal.
void strengthen(const swords::Fragment& fragment, const std::function<Gain()>& gain) {
    climb(swords::kTopLevel - 1, [&] { return Gains{gain(), {"", -waits()}}; }, [&] {
        for (const int before = fragment->lv; fragment->lv == before; refillPurse())
            if (const std::string answer = swords::strengthen(fragment, {}); !answer.starts_with("强化")) return answer;
        return std::string();
    });
}

void raiseFragment(int id) {
    const swords::Fragment fragment = wearFragment(id, 0);
    const int attribute = SD::benmingfabao.at(id).upgradeEffect;
    strengthen(fragment, [&] { return Gain{swords::mainLine(fragment).words, shownAmount(attribute, valueOf(hero(), attribute))}; });
}

void raiseSmelted(int id) {
    constexpr int kCriticals = 712101;                 // a fragment whose own attribute is none of the smelted ones
    const swords::Fragment fragment = wearFragment(kCriticals, id);
    strengthen(fragment, [&] { return Gain{swords::smeltedLines(fragment)[0].words, valueOf(hero(), SD::benmingfabao_fushuxing.at(id).upgradeEffect)}; });
}

void raiseOneRelic(int id) {
    for (const int element : {1, kEveryElement}) {
        const Shared<jiuxiuData> relic = newJiuxiu(SD::jiuxiu_dic.at(id));
        relic->curEffectType = element;
        climb(relic->effectAllXiRange_Dic.count() - 1, [&] {
            double sum = 0;            // percent; the effects are thousandths
            for (const int threshold : relic->effectThreshold) sum += GetCurrentTriggerEffect(*relic, element, threshold) / 10.0;
            return Gains{{GetLevelEffectDetailedInfoDes(*relic, relic->curLv, element), sum}};
        }, [&] { return raiseRelic(*relic); });
    }
}

Shared<QILingData> wearSpirit(int id) {
    constexpr int kRing = 4001;
    const ZhuangBeiCtrl::Piece ring = zhuangbeiLV{.onlyid = 1, .id = kRing, .lv = 1, .quality = 1};
    ZhuangBeiCtrl::addZhuangBei(ring);
    ZhuangBeiCtrl::equipZhuangBei(ring);
    const Shared<QILingData> spirit = QILingData{.onlyId = 2, .id = id, .lv = 1};
    game.danyaoSys.qiLingDBSV.emplace().dicQiLing.set(2, spirit);
    spirits::resonate(*spirit, 1);
    return spirit;
}

void raiseSpirit(int id) {
    const Shared<QILingData> spirit = wearSpirit(id);
    const qiLing& row = SD::qiLingDic.at(id);
    constexpr int kHP = 2, kBoth = 3;
    climb(spirits::getMaxLv(*spirit) - 1, [&] {
        Gains gains{{text::plain(row.value(0, spirit->lv)), valueOf(hero(), row.basetype == kHP ? AttrType::baseHP : AttrType::baseAttack)}};
        if (row.basetype == kBoth) gains.add({text::plain(row.value(1, spirit->lv)), valueOf(hero(), AttrType::baseHP)});
        return gains;
    }, [&] {
        if (spirits::breakthroughDue(*spirit)) spirits::breakThrough(*spirit);
        return spirits::levelUp(*spirit) ? "" : "no reason";
    });
}

void raisePower(int id) {
    const qiLingAttr& power = SD::qiLingAttr_dic.at(id);
    const Shared<QILingData> spirit = wearSpirit(power.dicXianDing.keys()[0]);
    spirit->lv = 10, spirit->maxlv = 20, spirit->shenLianTimes = 2;  // broken through once, as a power needs, and fit to rise on
    if (!spirits::choosePower(*spirit, id)) throw Failure("can't be chosen");
    climb(6, [&] {
        const qiLingFightData& read = hero().qiLingFightData.value();
        return Gains{{spirits::describe(power, spirit->maxlv), double(read.X + read.Y + read.Z)}};
    }, [&] { return spirit->lv += 10, spirits::breakThrough(*spirit) ? "" : "no reason"; });
}

// ---- Constellations and traits: each is there for some rule, or raises a value -------------------------------------------------

void openConstellation(int id) {
    game.curHero = SD::hero_Dic.at(id);
    const std::string others = std::exchange(game.strOpenHero, "");  // whom he doesn't own has no point, not even the free one
    std::string idle, before = id == 1 ? "" : valuesOf(hero());      // everybody owns hero 1
    game.strOpenHero = others;
    if (!isHerounLock(game, id)) addUnLockHero(game, id);
    for (int level = 1; constellationPoint(level); ++level) {
        if (level > 1)
            if (const std::string refusal = openNextPoint(); !refusal.empty()) throw Failure("point " + std::to_string(level) + " is refused: " + refusal);
        const std::string now = valuesOf(hero());
        if (now == before && constellationPoint(level)->type) idle += " " + std::to_string(level);
        before = now;
    }
    if (!idle.empty()) throw Failure("these points do nothing:" + idle);
}

void takeTrait(int id) {
    const npc_buff& row = SD::npc_buff_dic.at(id);
    expectRuleFor(row.effect, "");                     // some work at home
    if (row.effectVal <= 0) throw Failure("gives nothing");
}

struct Upgrade {
    List<int> (*rows)();
    void (*tryRow)(int id);                            // throws what is wrong
};
const std::map<std::string, Upgrade> kKinds = {
    {"equipment", {[] { return SD::zhuangbei_Dic.keys(); }, raiseEquipment}},
    {"weapon", {[] { return SD::shenbing_skillInfo_Dic.keys(); }, raiseWeapon}},
    {"star", {[] { return SD::gongfa_Dic.keys(); }, raiseStar}},
    {"pet", {[] { return SD::pet_Dic.keys(); }, raiseOnePet}},
    {"art", {[] { return SD::zongmen_xinfa_dic.keys(); }, raiseArt}},
    {"innerView", {[] { return SD::buffpool_Dic.keys(); }, raiseInner}},
    {"constellation", {[] { return SD::hero_Dic.keys(); }, openConstellation}},
    {"trait", {[] { return SD::npc_buff_dic.keys(); }, takeTrait}},
    {"rune", {[] { List<int> ids = SD::fufa_fuwen_Dic.keys(); std::erase_if(ids, [](int id) { return SD::fufa_fuwen_Dic.at(id).Maxlv < 2; }); return ids; }, raiseRune}},
    {"stone", {[] { return SD::fufa_fushi_Dic.keys(); }, raiseStone}},
    {"fragment", {[] { List<int> ids = SD::benmingfabao.keys(); std::erase_if(ids, [](int id) { return SD::benmingfabao.at(id).type == swords::kExpOnly; }); return ids; }, raiseFragment}},
    {"smelted", {[] { return SD::benmingfabao_fushuxing.keys(); }, raiseSmelted}},
    {"relic", {[] { return SD::jiuxiu_dic.keys(); }, raiseOneRelic}},
    {"spirit", {[] { return SD::qiLingDic.keys(); }, raiseSpirit}},
    {"power", {[] { return SD::qiLingAttr_dic.keys(); }, raisePower}},
};

Ids allUpgrades() {
    Ids ids;
    for (const auto& [kind, upgrade] : kKinds)
        for (const int id : upgrade.rows()) ids.add(kind + ":" + std::to_string(id));
    return ids;
}

void tryUpgrade(const std::string& id) {
    const List<std::string> parts = text::split(id, ':');
    undress();
    refillPurse();
    kKinds.at(parts[0]).tryRow(number(parts[1]));
}

const Walks walks{{"upgrade", allUpgrades, tryUpgrade, {"rich"}}};

}  // namespace
