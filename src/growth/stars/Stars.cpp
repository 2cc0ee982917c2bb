/*
 * Holds the rules of two kinds of growth: the points of a hero's constellation, and the stars,
 * whose levels serve all heroes. Progress is one number for each hero or star, in dicHeroMingZuo
 * and dicGongFa, where a missing entry reads as 0. Prices and values are split from strings in the
 * config tables, and the level is the index into them, so callers must rule out a finished star or
 * constellation before they ask for a price. openNextPoint and learnStar share one order: refuse,
 * pay, raise the level, save. Other functions find out whether the hero wears what a point needs,
 * and where to get it.
 */
#include "growth/stars/Stars.h"
#include "battle/hero/Attributes.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/shenBinCtrl.h"
#include "config/C.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "config/Sect.h"
#include "core/pure/Packed.h"
#include "core/widgets/Remedies.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "growth/cultivation/Cultivation.h"
#include "state/Counters.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"

// ---- Constellations

int getMingZuoCailiaoId() { return game.curHero->id == 1 ? 81 : 8; }  // the first hero has a material of his own

// Returns early for a constellation already begun, as setting the level to 1 again would close its
// later points.
void beginConstellation() {
    if (constellationLevel() > 0) return;
    game.dicHeroMingZuo[game.curHero->id] = 1;
    saveData();
}

int constellationLevel(int hero) { return game.dicHeroMingZuo.get(hero, 0); }

// Row ids are the hero's id times ten plus the index: point 3 of hero 15 is row 153. An index of
// 10 would run into the numbers of the next hero.
const mingZuo* constellationPoint(int index, int hero) { return SD::mingZuo.find(hero * 10 + index); }

// The prices begin with that of the second point.
Cost nextPointPrice() { return text::split(game.curHero->upgrade, '|')[std::max(constellationLevel(), 1) - 1]; }

// The value of an art or a weapon is its id. No divine ability, mind art and weapon share one, so the kind needn't be asked.
static bool isItemWorn(const std::string& name) {
    for (const auto& [id, item] : SD::Item_Dic)
        if (item.name == name) return game.zongMenData.dicEquipShentong.has(item.value) || hasEquipXinfa(game, item.value) || shenBinCtrl::haveEquipShenBin(item.value);
    // Reached by a need that is neither a kind nor an item's name, so a misspelt word in the table
    // is reported instead of passing for something not worn.
    throw Failure("nothing that can be worn is called " + name);
}

static bool isWorn(const std::string& need) {
    constexpr int kMain = 1, kSpecial = 2;             // kinds of weapons
    // Built once, at the first call. The functions in it read the equipment each time they run, so
    // the answers stay current.
    static const std::map<std::string, std::function<bool()>> kKinds = [] {
        std::map<std::string, std::function<bool()>> kinds = {
            {"无", [] { return true; }},
            {"神通", [] { return !game.zongMenData.dicEquipShentong.empty(); }},
            {"符法", [] { return !game.zongMenData.dicEquipNewFuFa.empty(); }},
            {"主神兵", [] { return shenBinCtrl::haveShenBinType(kMain); }},
            {"绝技神兵", [] { return shenBinCtrl::haveShenBinType(kSpecial); }}};
        for (int element = XI::JIAN; element <= XI::LEI; ++element) {
            // element is captured by value, since the functions outlive the loop.
            kinds[C::elementName(element) + "神通"] = [element] { return ShenTongCtrl::casts(element); };
            kinds[C::elementName(element) + "心法"] = [element] { return ShenTongCtrl::getEquipXinFaNumber(element) > 0; };
        }
        return kinds;
    }();
    const auto kind = kKinds.find(need);
    return kind == kKinds.end() ? isItemWorn(need) : kind->second();
}

std::string lackedBy(const mingZuo& point) {
    // Commas separate alternatives: one worn item or kind is enough for the point to work.
    if (point.needs.empty() || std::ranges::any_of(text::split(point.needs, ','), isWorn)) return {};
    std::string names = point.needs;
    // The last comma goes first, while it can still be told from the others: "A,B,C" becomes
    // "A、B或C".
    if (const size_t last = names.rfind(','); last != names.npos) names.replace(last, 1, "或");
    return text::replaced(names, ",", "、");
}

// Whether a need names the item: by its name, or as "雷系神通".
static bool isMeant(const Item& item, const std::string& need) {
    const auto isArtOf = [&](const auto& arts, const char* kind) {
        const auto* art = arts.find(item.value);
        return art && !art->xi.empty() && need == C::elementName(Helper::wholeOf(art->xi)) + kind;
    };
    // The type is tested first, so that a value is looked up only among the arts of its own kind.
    if (item.type == ItemKind::DivineAbility && isArtOf(SD::zongmen_shentong_dic, "神通")) return true;
    return item.name == need || (item.type == ItemKind::MindArt && isArtOf(SD::zongmen_xinfa_dic, "心法"));
}

std::string sourceOfLacked(const mingZuo& point) {
    List<std::string> places;
    for (const std::string& need : text::split(point.needs, ','))
        for (const auto& [id, item] : SD::Item_Dic) {
            if (!isMeant(item, need)) continue;
            // One matching item in the player's hands ends the search: he has only to wear it, so
            // no place is named.
            if (Wallet::held(id) > 0) return {};
            for (const std::string& place : text::split(sourcesOf(item), ','))
                if (!places.contains(place)) places.add(place);
        }
    std::string sources;
    for (const std::string& place : places) Helper::append(sources, place);
    return whereToGet(sources);
}

// Level 0 counts as 1, because the first point is free. The point is looked up before the price,
// as there is no price after the last one.
bool canOpenPoint() { return constellationPoint(std::max(constellationLevel(), 1) + 1) && Wallet::canPay(nextPointPrice()); }

std::string openNextPoint() {
    // Raises level 0 to 1, so that the point sought and the price both belong to the one after the
    // free first.
    beginConstellation();
    if (!constellationPoint(constellationLevel() + 1)) return "命座已经圆满";
    const Cost price = nextPointPrice();
    const int material = getMingZuoCailiaoId();
    // Looks at the material before paying, so that the refusal can name it. Whatever pay still
    // refuses is put down to copper.
    for (const auto [item, count] : price.parts)
        if (item == material && Wallet::owned(item) < count) {
            const bool isFirstHero = game.curHero->id == 1;
            isFirstHero ? advise("点历练地图下方的宝箱") : lacks(item);
            return SD::Item_Dic.at(item).name + "不足" + (isFirstHero ? "，前往关卡通关奖励领取" : "，请前往坊室兑换");
        }
    if (!Wallet::pay(price)) return "铜钱不足";
    ++game.dicHeroMingZuo[game.curHero->id];
    saveData();
    return {};
}

// ---- Star gazing

int starLevel(int id) { return game.dicGongFa.get(id, 0); }
bool growsWithConstellations(const gongfa& star) { return star.type == AttrType::gongfa30 || star.type == AttrType::gongfa31; }
int topLevelOf(const gongfa& star) { return text::split(star.value, ',').count(); }
bool isCompleteActive(int gfid) { return starLevel(gfid) >= topLevelOf(SD::gongfa_Dic.at(gfid)); }
// Levels count from 1 and the list from 0. Level 0 has no value and mustn't be passed.
double starValueAt(const gongfa& star, int level) { return Helper::getSplitDoubleArray(star.value)[level - 1]; }
// The current level is the index of the next level's price: at level 0 the first entry, at level 3
// the fourth.
int starPrice(const gongfa& star) { return Helper::getSplitArray(star.cost)[starLevel(star.id)]; }

static bool canRise(const gongfa& star) { return !isCompleteActive(star.id) && (star.id < kFirstOfDragon || game.lv >= kDragonRealm); }
// need is the id of another star, which must be at its top level first; 0 or less asks for none.
static bool isReached(const gongfa& star) { return star.need <= 0 || isCompleteActive(star.need); }

const gongfa* nextStar() {
    const gongfa* cheapest = nullptr;
    // canRise comes before starPrice and keeps finished stars from being asked for a next price.
    // Of equal prices the first one met stays.
    for (const auto& [id, star] : SD::gongfa_Dic)
        if (canRise(star) && isReached(star) && (!cheapest || starPrice(star) < starPrice(*cheapest))) cheapest = &star;
    return cheapest;
}

double realmValue(int attribute) {
    if (attribute == AttrType::attack || attribute == AttrType::gongfa31 || attribute == AttrType::lingliLvUpgradeAttackAdd) return curRealm().damage;
    if (attribute != AttrType::MaxHP && attribute != AttrType::gongfa30) return 0;
    // Hit points are measured: the hero with 100 added to PlayerHP, less the hero as he is. So
    // whatever getMaxHP multiplies by is in the result.
    HeroAttributes hero;
    initCharInfo(hero);
    AttrGraph more = hero.coreAttGraph;                // some heroes double their hit points, a pet halves them
    more.PlayerHP += 100;
    return more.getMaxHP() - hero.coreAttGraph.getMaxHP();
}

std::string learnStar(const gongfa& star) {
    // Both tests come before starPrice, which needs a star that has a next level.
    if (!isReached(star)) return "请先完成上一个观星升级";
    if (isCompleteActive(star.id)) return "已经是最高级";
    if (!Wallet::pay(Cost(Currency::Copper, starPrice(star)))) return "铜钱不足";  // GuanXinPanel knows it by these words
    ++game.dicGongFa[star.id];
    saveData();
    return {};
}

int64_t resetStars() {
    int64_t refund = 0;
    for (const auto& [id, level] : game.dicGongFa) {
        const List<int> prices = Helper::getSplitArray(SD::gongfa_Dic.at(id).cost);
        // Adds up the prices of the levels reached: level 3 with prices 100, 200, 300 and 400
        // gives back 600.
        for (int i = 0; i < level; ++i) refund += prices[i];
    }
    Log::debug("allMoney:" + std::to_string(refund));
    gain(game.money, refund);
    // Only after the sum is made, since the levels are what it is reckoned from.
    game.dicGongFa.clear();
    saveData();
    return refund;
}

// The tick is kept in full: as a float it could slip over midnight.
static int freeResetsToday() { return isToday(myPlayerPrefs::GetDouble("lastResetTick")) ? myPlayerPrefs::GetInt("ntodayResetTimes") : 0; }

bool getIsFreeReset() { return freeResetsToday() < 1; }

void AddFreeReset() {
    // Must be read before the tick is written. With a count of 1 left from yesterday, a fresh tick
    // would make that count pass for today's.
    const int before = freeResetsToday();
    if (before == 0) myPlayerPrefs::SetDouble("lastResetTick", Clock::utcNow());
    myPlayerPrefs::SetInt("ntodayResetTimes", before + 1);
}
