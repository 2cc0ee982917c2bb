#include "growth/stars/Stars.h"
#include "battle/hero/Attributes.h"
#include "config/Items.h"
#include "core/pure/Packed.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "state/Counters.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"

// ---- Constellations

int getMingZuoCailiaoId() { return game.curHero->id == 1 ? 81 : 8; }

void beginConstellation() {
    if (constellationLevel() > 0) return;
    game.dicHeroMingZuo[game.curHero->id] = 1;
    saveData();
}

int constellationLevel() { return game.dicHeroMingZuo.get(game.curHero->id, 0); }

const mingZuo* constellationPoint(int index) {
    constexpr int kHeroOfSeven = 13;                   // never shows an eighth
    return game.curHero->id == kHeroOfSeven && index > 7 ? nullptr : SD::mingZuo.find(game.curHero->id * 10 + index);
}

Cost nextPointPrice() { return text::split(game.curHero->upgrade, '|')[constellationLevel() - 1]; }

bool canOpenNextPoint() {
    const int level = std::max(constellationLevel(), 1);                       // the first point is free
    return constellationPoint(level + 1) && Wallet::canPay(text::split(game.curHero->upgrade, '|')[level - 1]);
}

std::string openNextPoint() {
    beginConstellation();
    if (!constellationPoint(constellationLevel() + 1)) return "命座已经圆满";
    const Cost price = nextPointPrice();
    const int material = getMingZuoCailiaoId();
    for (const auto [item, count] : price.parts)
        if (item == material && Wallet::owned(item) < count)
            return SD::Item_Dic.at(item).name + "不足" + (game.curHero->id == 1 ? "，前往关卡通关奖励领取" : "，请前往坊室兑换");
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
double starValueAt(const gongfa& star, int level) { return Helper::getSplitDoubleArray(star.value)[level - 1]; }
int starPrice(const gongfa& star) { return Helper::getSplitArray(star.cost)[starLevel(star.id)]; }

static const gongfa* cheapest(bool (*wanted)(const gongfa&)) {
    const gongfa* next = nullptr;
    for (const auto& [id, star] : SD::gongfa_Dic) {
        const bool open = !isCompleteActive(id) && (star.need == 0 || isCompleteActive(star.need)) && (id < kFirstOfDragon || game.lv >= kDragonRealm);
        if (open && wanted(star) && (!next || starPrice(star) < starPrice(*next))) next = &star;
    }
    return next;
}

const gongfa* nextStar() {
    return cheapest([](const gongfa&) { return true; });
}

// What strengthens comes first; then, as who may rest longer reaches the next realm sooner, that star.
const gongfa* nextStarForBattle() {
    static constexpr int kLast = 13, kFlatAttack = 1000002, kLongerRest = 23;  // types; others gather, or help to choose
    for (const auto wanted : {+[](const gongfa& star) { return star.type <= kLast || star.type == kFlatAttack; },
                              +[](const gongfa& star) { return star.type == kLongerRest; }})
        if (const gongfa* next = cheapest(wanted); next && starPrice(*next) <= game.money) return next;
    return nullptr;
}

std::string learnStar(const gongfa& star) {
    if (star.need > 0 && !isCompleteActive(star.need)) return "请先完成上一个观星升级";
    if (isCompleteActive(star.id)) return "已经是最高级";
    if (!Wallet::pay(Cost(Currency::Copper, starPrice(star)))) return "铜钱不足";
    ++game.dicGongFa[star.id];
    saveData();
    return {};
}

int64_t resetStars() {
    int64_t refund = 0;
    for (const auto& [id, level] : game.dicGongFa) {
        const List<int> prices = Helper::getSplitArray(SD::gongfa_Dic.at(id).cost);
        for (int i = 0; i < level; ++i) refund += prices[i];
    }
    Log::debug("allMoney:" + std::to_string(refund));
    gain(game.money, refund);
    game.dicGongFa.clear();
    saveData();
    return refund;
}

// The tick is kept in full: as a float it could slip over midnight.
static int freeResetsToday() { return isToday(myPlayerPrefs::GetDouble("lastResetTick")) ? myPlayerPrefs::GetInt("ntodayResetTimes") : 0; }

bool getIsFreeReset() { return freeResetsToday() < 1; }

void AddFreeReset() {
    const int before = freeResetsToday();
    if (before == 0) myPlayerPrefs::SetDouble("lastResetTick", Clock::utcNow());
    myPlayerPrefs::SetInt("ntodayResetTimes", before + 1);
}
