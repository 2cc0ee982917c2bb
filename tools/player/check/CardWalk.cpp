#include "battle/flow/FightCtrl.h"
#include "battle/flow/ItemDrop.h"
#include "battle/hero/Attributes.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/CharacteMotor.h"
#include "battle/hero/FightState.h"
#include "battle/hero/ModeBonuses.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Bosses.h"
#include "config/Guild.h"
#include "config/Modes.h"
#include "config/Skills.h"
#include "config/Stages.h"
#include "core/GameObjectPool.h"
#include "core/pure/DatetimeHelper.h"
#include "core/pure/Packed.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/object/Time.h"
#include "guild/GuildCopyManager.h"
#include "modes/challenges/GrowingBosses.h"
#include "modes/challenges/IllusionRules.h"
#include "modes/defence/benmingCopyManager.h"
#include "player/OpenBattle.h"
#include "player/check/Arena.h"
#include "player/check/ProjectFile.h"
#include "player/check/Walk.h"
#include "state/EventRecord.h"
#include "state/Saves.h"
#include <filesystem>
#include <fstream>
#include <sstream>

// The walk over the cards that a mode shows before its battle or in it: affixes of bosses, talents of the tower, formations
// of the guild and so on. The same battle is played with one and without it, with the same blows and the same chance. A
// card that leaves each figure of it as it was, whatever the chance, is not at work.

namespace {

FightCtrl& fight() { return *game.fightCtrl; }
charStatus& hero() { return *fight().chinfo; }
Vec2 nearHero() { return fight().player->position() + Vec2{4, 0}; }  // too far for a monster to touch him within a second

void eachEnemy(const std::function<void(monsterStatus&)>& visit) {
    for (const Ref<Object>& one : List<Ref<Object>>(fight().findScreenRangMonter(1000)))
        if (monsterStatus* unit = one->get<monsterStatus>(); unit && unit->HP > 0) visit(*unit);
}

// How one battle is played.
struct Terms {
    std::string name;                                  // two battles of one name are the same, and played once
    int stage = 0;
    std::function<void()> chosen = [] {};              // what the mode's screen would do before the battle
    std::function<void()> begun = [] {};               // runs as the battle has begun
    int seconds = 17;
    std::function<std::string()> played;               // when set, plays the battle in place of a Course, and returns its figures
};

// A battle told in figures. The hero only stands there; small monsters come and fall all the time, and the boss, or an
// elite before him, takes a blow of each kind every second. Elites fall after a while, so that their boss comes.
class Course {
public:
    Course(const Terms& terms, int luck) : luck(luck) {
        figures.precision(17);
        begin(terms);
        for (second = 0; second < terms.seconds; ++second) {
            pass();
            tellUnits();
            if (monsterStatus* foe = chief()) strike(*foe);
            slaySmall();
        }
        tell(lost, game.curFightExp);
        for (const Object* thing : GameObjectPool::instance->FindActiveObject("itemDrop")) tell(int(thing->need<ItemDrop>().thistype), int(thing->need<ItemDrop>().thiszbQuality));
    }
    std::string told() const { return figures.str(); }

private:
    std::ostringstream figures;
    const int luck;                    // another one, another course of chance
    int second = 0;
    float lost = 0;                    // hit points that monsters took from the hero, less those that he won back

    void tell(auto... numbers) { ((figures << numbers << ' '), ...); }

    void begin(const Terms& terms) {
        prepareMode(SD::stage_Dic.at(terms.stage));
        terms.chosen();
        Random::shared().reseed(1);
        Player::run("fight " + std::to_string(terms.stage));
        do Player::waitReal(0.1); while (endTalk() || takeCard());
        terms.begun();
        fight().bCanSelectEntries = false;
        hero().addAttr(AttrType::addMaxHP, 1'000'000);
        hero().addAttr(AttrType::attack, 1'000);
        const List<int> skills = hero().sksys->getSkillList();
        tell(skills.count());
        for (const int skill : skills) hero().sksys->removeSkill(skill);
        const monsterStatus* first = chief();
        if (const int boss = fight().curStage().bossid; boss && !(first && first->isBoss())) call(boss);
    }
    static void call(int monster) { fight().freshMonsterOnPostion({}, monster, nearHero(), fight().player.get()); }

    // The boss, or else an elite; null: neither is there.
    static monsterStatus* chief() {
        monsterStatus* found = nullptr;
        eachEnemy([&](monsterStatus& unit) { if (unit.isBoss() || (unit.isJingYing() && !found)) found = &unit; });
        return found;
    }

    // One second, with new small monsters. The hero begins it at half his hit points, so that healing shows, too.
    void pass() {
        constexpr int kSmall = 101, kCrowd = 8, kFrames = 50;  // row of the monster; how many come
        for (int i = 0; i < kCrowd; ++i) call(kSmall);
        const float half = hero().HP = float(hero().getMaxHp()) / 2;
        Random::shared().reseed(100 * luck + second);
        for (int frame = 0; frame < kFrames; ++frame) Player::frame();
        lost += half - hero().HP;
    }

    void tellUnits() {
        figures << '\n' << valuesOf(hero());
        tell(std::round(fight().flyTimes), shenBinCtrl::getMianContinueMiao());
        if (const auto* hunt = dynamic_cast<const GuildCopyManager*>(GuildBonus::current.get())) tell(hunt->GetTotalDamage(), hunt->GetAttackRatio());
        std::multiset<std::tuple<double, int, float, bool, int>> units;  // sorted, for their order in the list is chance
        eachEnemy([&](const monsterStatus& unit) { units.emplace(unit.MAXHP, unit.hate, unit.maxSpeed, unit.isBinDong, unit.buffManager->getAllDebuffLayerCount()); });
        for (const auto& unit : units) std::apply([this](auto... numbers) { tell(numbers...); }, unit);
    }

    // Tells what each kind of blow takes from the chief: an ability of each element, plain and critical, and two lasting harms.
    void strike(monsterStatus& foe) {
        constexpr double kPlenty = 1e12;               // hit points
        constexpr int kFrozenAt = 5;                   // s
        int chance = 0;
        const auto blow = [&](const std::function<void()>& act) {
            const double before = foe.HP;
            Random::shared().reseed(++chance);
            act();
            tell(before - foe.HP, foe.huDunHP);
        };
        tell(foe.HP);                                  // what the last second has left
        foe.HP = kPlenty;
        if (second == kFrozenAt) foe.setBinDong(0);
        for (const int art : {40102, 40203, 40302, 40403, 40503, 40602})
            for (const bool strong : {false, true})    // true: a critical blow on an area
                blow([&] { foe.OnDamage(1, strong, &SD::skillInfo_Dic.at(art), nullptr, nullptr, {}, strong); });
        for (const int buff : {BUFF::ZHUOSHAO, BUFF::LIUXUE}) blow([&] { foe.OnDamageBuff(buff, 1); });
        foe.buffManager->addBuff(BUFF::ZHUOSHAO, 1, 0, {}, {});  // for an affix that takes buffs off
        foe.object().setPosition(nearHero());
    }

    void slaySmall() {
        constexpr int kElitesFallAt = 6;               // s
        Random::shared().reseed(100 * luck + second);  // what they leave is chance
        eachEnemy([this](monsterStatus& unit) {
            if (!unit.isBoss() && (!unit.isJingYing() || second == kElitesFallAt)) unit.ReduceHP(nullptr, unit.HP, false);
        });
        fight().chMotor->CheckDropItemFullScreen();    // draws in what they left
    }
};

// ---- The cards -------------------------------------------------------------------------------------------------------------

using Words = List<std::string>;       // an id of the walk, split at its colons: KIND, ROW, and for affixes which of the row's
using Card = std::pair<Terms, Terms>;  // the battles with the card and without it

// A list "1,2,3" without one of its entries.
std::string without(const std::string& list, const std::string& one) {
    std::string rest;
    for (const std::string& each : text::split(list, ','))
        if (each != one) Helper::append(rest, each);
    return rest;
}

// An affix of a boss trial.
Card trial(const Words& words) {
    const eventStage& row = SD::eventStageDic.at(number(words[1]));
    const auto with = [&row](const std::string& affixes) {
        return Terms{"trial " + std::to_string(row.id) + " " + affixes, row.stage, [affixes] { game.bossBuffs = affixes; }};
    };
    return {with(row.buffs), with(without(row.buffs, words[2]))};
}
Ids trials() {
    Ids ids;
    for (const auto& [id, row] : SD::eventStageDic)
        for (const std::string& affix : text::split(row.buffs, ',')) ids.add(std::to_string(id) + ":" + affix);
    return ids;
}

// The affixes that each map's template names.
std::map<std::string, std::string> affixesOfMaps() {
    constexpr std::string_view kAffixes = "BossAffixes buffs=";
    std::map<std::string, std::string> affixes;
    for (const auto& file : std::filesystem::directory_iterator(projectFile("assets/templates/fightmap"))) {
        std::ifstream lines(file.path());
        for (std::string line; std::getline(lines, line);)
            if (const size_t at = line.find(kAffixes); at != line.npos)
                affixes[line.substr(0, line.find(' '))] = text::split(line.substr(at + kAffixes.size()), ' ')[0];
    }
    return affixes;
}
Ids maps() {
    Ids ids;
    const std::map<std::string, std::string> affixes = affixesOfMaps();
    for (const auto& [id, row] : SD::stage_Dic)
        if (const auto named = affixes.find(row.mapPre); named != affixes.end())
            for (const std::string& affix : text::split(named->second, ',')) ids.add(std::to_string(id) + ":" + affix);
    return ids;
}
// An affix that the map gives its boss.
Card map(const Words& words) {
    const int stage = number(words[1]), type = SD::bossBuffDic.at(number(words[2])).type;
    return {{"map " + words[1], stage}, {"map " + words[1] + " without " + words[2], stage, [] {}, [type] { fight().bossBuffDic.remove(type); }}};
}

// A talent of the equipment tower: a battle with all talents, and one without those of the same function.
Card talent(const Words& words) {
    constexpr int kTower = 30325, kSeconds = 34;       // traps come every 30 s
    const auto without = [](int function) {
        return Terms{"tower without " + std::to_string(function), kTower, [function] {
            game.danyaoSys.equipCopyGiftDic.clear();
            for (const auto& [id, row] : SD::equipCopyGift_Dic)
                if (row.function != function) game.danyaoSys.equipCopyGiftDic[id] = 1;
            game.zongMenData.dicEquipShentong[40102] = 1;  // any ability: a talent teaches one of those worn
            SaveDanYaoSystem();
        }, [] {}, kSeconds};
    };
    constexpr int kNone = 0;
    return {without(kNone), without(SD::equipCopyGift_Dic.at(number(words[1])).function)};
}

// A formation of the guild, in its hunt; id 0: none.
Card formation(const Words& words) {
    constexpr int kHunt = 501;
    const auto with = [](int id) {
        return Terms{"hunt " + std::to_string(id), kHunt, [id] {
            game.fightData = FightData{.fateId = 1, .initLevel = 1, .fightTime = 300, .attackFormationIds = {id}};
        }};
    };
    return {with(number(words[1])), with(0)};
}

// day: 1 to 9, of a month.
void setDay(int day) { Player::run("date 2026-03-0" + std::to_string(day) + "T10:00:00"); }

// The affix that the boss of the nine realms has on a day: a battle on that day, and one without affix. That is fought on another day,
// and on none of thunder, which falls whatever marks the boss bears.
Card realm(const Words& words) {
    constexpr int kRealms = 2000;
    const auto on = [&](int day, std::function<void()> begun) {
        return Terms{"realms " + words[1] + " " + std::to_string(day), kRealms, [day] { setDay(day); }, std::move(begun)};
    };
    const int day = number(words[1]);
    setDay(day);
    const BOSSBUFF affix = jiuJieShuYao::getbuffOnweekDay();
    int other = 1;
    const auto isUnfit = [affix](BOSSBUFF today) { return today == affix || today == BOSSBUFF::ERLEI; };
    while (setDay(other), isUnfit(jiuJieShuYao::getbuffOnweekDay())) ++other;
    return {on(day, [] {}), on(other, [] { eachEnemy([](monsterStatus& unit) { unit.dicBossBuff = 0; }); })};
}

// Help in the illusion realm: "body", which the hero borrows against a lesser boss, or the copy map of a lesser boss, who weakens
// the lord once he was beaten that day.
Card illusion(const Words& words) {
    const bool borrows = words[1] == "body";
    const int lesser = borrows ? kFirstLesser : number(words[1]);
    const auto with = [=](bool helped) {
        const auto beat = [=] { game.huanjingdata.dicKillBoss2 = {{lesser, helped && !borrows ? DatetimeHelper::GetUtcMilliseconds() : 0}}; };
        beat();                        // lordCopy goes by it
        return Terms{"illusion " + words[1] + (helped ? " with" : " without"), SD::copymap_Dic.at(borrows ? lesser : lordCopy(0)).stage, [=] {
            beat();
            if (borrows) game.copymapAttonHeroBuff = helped ? getCurJingJieHuanJingBuffId() : 0;
            else game.copymapAttonMonsters = lordEscorts();
        }};
    };
    return {with(true), with(false)};
}
Ids illusions() {
    Ids ids{"body"};
    for (int i = 0; i < kLesserBosses; ++i) ids.add(std::to_string(kFirstLesser + i));
    return ids;
}

// A card of the treasure's defence, by the damage that three arts do to a crowd. Cards of one attribute differ only in their
// amounts, and share a battle. Null: no card.
Card defence(const Words& words) {
    const auto with = [](const fbfapai* card) {
        return Terms{"defence " + std::to_string(card ? card->upgradeEffect : 0), 0, [] {}, [] {}, 0, [card] {
            constexpr int kDefence = 30326, kRow = 9, kFrames = 1000;  // stage; monsters in a row
            game.fightSceneId = 1;     // the first layer
            Arena arena(kDefence, [](int i) { return Vec2{18 + 1.5f * float(i % kRow), 15.8f + 1.3f * float(i / kRow)}; });
            arena.rests = true;
            for (const auto& [cell, art] : {std::pair{"cell1", "40104"}, {"cell2", "40206"}, {"cell3", "40304"}}) {
                Player::run(std::string("stand ") + cell);
                arena.play(0.1);
                Player::run(std::string("recruit ") + art);
            }
            if (card) fight().benmingCopyScene->takeCard({.id = card->id, .amount = double(card->effect)});
            for (int frame = 0; frame < kFrames; ++frame) arena.play(Time::kStep / 2);  // one frame each: their number mustn't hang on rounding
            return text::plain(fightState.damageDone);
        }};
    };
    return {with(&SD::fbfapai_dic.at(number(words[1]))), with(nullptr)};
}

struct Kind {
    Ids (*all)();                      // the ids after "KIND:"
    Card (*card)(const Words& words);
};
const std::map<std::string, Kind> kKinds = {
    {"trial", {trials, trial}},
    {"map", {maps, map}},
    {"talent", {[] { return idsOf(SD::equipCopyGift_Dic.keys()); }, talent}},
    {"formation", {[] { return idsOf(SD::guildFormationShop_dic.keys()); }, formation}},
    {"realm", {[] { return Ids{"1", "2", "3", "4", "5", "6", "7"}; }, realm}},  // days: the affix goes by the day of the week
    {"illusion", {illusions, illusion}},
    {"defence", {[] { return idsOf(SD::fbfapai_dic.keys()); }, defence}},
};

// The figures of a battle, played once. A stage that is met for the first time is played once more before, for nothing: it waits
// for its pictures, which shifts its course.
const std::string& told(const Terms& terms, int luck) {
    static std::set<int> met;
    static std::map<std::string, std::string> courses;
    const auto play = [&] { return terms.played ? terms.played() : Course(terms, luck).told(); };
    if (met.insert(terms.stage).second) play();
    std::string& course = courses[terms.name + " " + std::to_string(luck)];
    if (course.empty()) course = play();
    return course;
}

void tryCard(const std::string& id) {
    if (game.dicShenBin.empty()) Player::run("weapon 117");  // any main weapon: one formation lengthens its work
    const Words words = text::split(id, ':');
    const auto [with, without] = kKinds.at(words[0]).card(words);
    constexpr int kTries = 12;                         // some work by chance, such as for one elite in twenty
    for (int luck = 0; luck < kTries; ++luck)
        if (told(with, luck) != told(without, luck)) return;
    throw Failure("is not at work");
}

Ids allCards() {
    Ids ids;
    for (const auto& [kind, how] : kKinds)
        for (const std::string& id : how.all()) ids.add(kind + ":" + id);
    return ids;
}

const Walks walks{{"card", allCards, tryCard}};

}  // namespace
