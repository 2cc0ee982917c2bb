#include "config/Daily.h"
#include "config/Heroes.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "config/Skills.h"
#include "config/Stages.h"
#include "core/Settings.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "equipment/Draws.h"
#include "events/OfflineRewards.h"
#include "growth/cultivation/Cultivation.h"
#include "hub/HubFeatures.h"
#include "modes/challenges/BeastRules.h"
#include "player/Player.h"
#include "player/check/ProjectFile.h"
#include "player/check/Ways.h"
#include "sect/SectRules.h"
#include "state/GameRuning.h"
#include "state/service/StageRules.h"
#include "tables/Named.h"
#include <map>

// earnings: tells what pays best for the time that it takes. All figures come from the tables, the shops' prices and the game's own
// limits; goods that no shop sells for copper or stones count nothing. With "clean" it is a failure when something pays too much.

namespace {

constexpr int kCopper = 1, kStones = 2;  // items
constexpr int kStoneWorth = 60;        // copper for one spirit stone: see docs/balance.md
constexpr double kBattle = 180;        // s
constexpr int kMostWins = 10;          // an earning that pays more than so many battles in the time of one pays too much

// Adverts that may pay more. Their daily limits suit real adverts of half a minute; those of this program take three seconds.
const List<std::string> kMayPayMore = {"探索十次", "上品装备"};

// ---- Worth, in copper ----------------------------------------------------------------------------------------------------

class Prices {
public:
    Prices() : ways(allWays()) {       // of these only the trades of one kind of thing for another count
        std::erase_if(ways, [](const Way& way) { return way.needs.count() != 1 || way.gives.count() != 1 || way.needs[0].count < 1; });
        for (const Way& offer : ways)
            if (const int coin = offer.needs[0].id; (coin == kCopper || coin == kStones) && offer.gives[0].kind == "item") {
                const double price = double(offer.needs[0].count) * (coin == kStones ? kStoneWorth : 1) / offer.gives[0].count;
                const auto [known, isNew] = cheapest.emplace(offer.gives[0].id, price);
                if (!isNew) known->second = std::min(known->second, price);
            }
    }

    double of(int item) const {        // 0: no shop sells it
        if (item == kCopper) return 1;
        if (item == kStones) return kStoneWorth;
        const Item* row = SD::Item_Dic.find(item);
        const shenbing_skillInfo* weapon = row && row->type == ItemKind::Weapon ? SD::shenbing_skillInfo_Dic.find(row->value) : nullptr;
        if (weapon) return double(weapon->sell) * kStoneWorth;  // what it is sold for
        const auto found = cheapest.find(item);
        return found == cheapest.end() ? 0 : found->second;
    }
    double of(const std::string& goods) const {        // "item:count,item:count"
        double sum = 0;
        for (const ItemInfo& one : goods.empty() ? List<ItemInfo>() : Helper::AnalyzeReward(goods)) sum += of(one.itemId) * one.itemCount;
        return sum;
    }
    double ofCoin(int coin) const {                    // an event's or a guild's: by the best that one of them buys
        double best = 0;
        for (const Way& offer : ways)
            if (offer.needs[0].id == coin) best = std::max(best, of(offer.gives[0].id) * offer.gives[0].count / offer.needs[0].count);
        return best;
    }
    // Of equipment. The lowest quality, 1, costs a talisman, and three pieces make one of the next.
    double ofPiece(int quality) const { return of(Draws::talismanOf(Draws::Forge::Green)) * std::pow(3, quality - 1); }

private:
    List<Way> ways;
    std::map<int, double> cheapest;    // price in copper, by item
};

double worthOfWin(const Prices& prices, int id) {      // of that stage
    // A quarter of the copper is theirs. The material in dropItems counts a third too much with it, a whole win up to 5 %.
    constexpr double kOfMonsters = 4. / 3;
    const stage& row = SD::stage_Dic.at(id);
    double sum = prices.of(row.dropItems) * kOfMonsters;
    for (const std::string& drop : text::split(row.randDropItems, ',')) {
        const List<int> n = Helper::getSplitArray(text::replaced(drop, ":", ","));       // item, count, percent
        sum += prices.of(n[0]) * n[1] * n[2] / 100;
    }
    for (const std::string& pieces : text::split(row.zhuangbei, ',')) {
        const List<int> n = Helper::getSplitArray(text::replaced(pieces, ":", ","));     // quality, least, most
        sum += prices.ofPiece(n[0]) * (n[1] + n[2]) / 2;
    }
    return sum;
}

// ---- The point on the road --------------------------------------------------------------------------------------------------

// The stage that a player has come to when home first shows that button.
int opensAt(std::string_view button) {
    const auto feature = std::ranges::find(hubFeatures(), button, &Feature::button);
    if (feature == std::ranges::end(hubFeatures())) throw Failure("home has no button " + std::string(button));
    GameRuning player;
    for (player.curStageID = 1; player.curStageID < kLastStage && feature->there && !feature->there(player);) ++player.curStageID;
    return player.curStageID;
}

// The first stage whose boss has so many hit points: by then the player can deal that damage.
int withBossOf(double hitPoints) {
    for (int id = 1; id < kLastStage; ++id)
        if (const stage& row = SD::stage_Dic.at(id); SD::monster_Dic.at(row.bossid).HP * (1 + row.HPAtton / 100.) >= hitPoints) return id;
    return kLastStage;
}

// ---- What can be done again and again ---------------------------------------------------------------------------------------

struct Earning {
    std::string what;
    int stage = 1;                     // that the player has come to when it can first be had
    double wins = 0;                   // what it brings in the time of one battle, counted in wins of that stage
};

class Ledger {
public:
    List<Earning> best;                // of each name

    // seconds: that it takes once; aDay: how often it can be had in a day; worth: in copper, each time.
    void add(const std::string& what, int stage, double seconds, int aDay, double worth) {
        const double wins = worth * std::min(double(aDay), kBattle / seconds) / worthOfWin(prices, stage);
        const auto same = std::ranges::find(best, what, &Earning::what);
        if (same == best.end()) best.add({what, stage, wins});
        else if (same->wins < wins) *same = {what, stage, wins};
    }

    void adverts() {
        const double advert = settings.host.advertSeconds + 0.5;
        double drawn = 0, weights = 0;
        for (const auto& [item, row] : SD::chouka_Dic) drawn += prices.of(item) * row.rate, weights += row.rate;
        add("探索十次", opensAt("btnChouKa"), advert, Draws::kTenExploresADay, 10 * drawn / weights);
        add("寻常装备", opensAt("btnRewards"), advert, Draws::kAdvertForgesADay, prices.ofPiece(1));
        add("上品装备", opensAt("btnRewards"), advert, Draws::kAdvertForgesADay, prices.ofPiece(2));
        add("奖励铜钱", opensAt("btnRewards"), advert, 1, rewardPanel::kCopper);         // the next one comes only after hours
        // Cultivation has no price. Twelve hours of it come with a day of six battles: so two hours count as a win.
        constexpr double kMinutesOfWin = 120;
        for (const auto& [level, realm] : SD::break_Dic)
            add("广告修炼", 1, advert, kCultivationAdvertsADay, worthOfWin(prices, 1) * realm.AD / realm.CultivationSpeed / kMinutesOfWin);
    }

    void presents() {
        constexpr double kTaps = 5;                    // s
        for (const auto& [day, row] : SD::qiandao_Dic) add("签到", 1, kTaps, 1, prices.of(row.reward));
        for (const auto& [day, row] : SD::qiandao_month) add("签到", 1, kTaps, 1, prices.of(row.reward));
        for (const auto& [id, row] : SD::requst_Dic)
            if (row.loop == 0) add("任务", opensAt("btnTask"), kTaps, 1, prices.of(row.reward));
        for (const auto& [id, row] : SD::activePointReward_dic) add("活跃奖励", opensAt("btnTask"), kTaps, 1, prices.of(row.Reward));
        add("俸禄", opensAt("btnZongMeng"), kTaps, 1, prices.of(sect::kSalary));

        constexpr int kMerit = 10113;                  // item; how many a sign-in brings stands in the server's code
        const Source guild = Source::read(projectFile("tools/server"), "Guild.cpp");
        const int at = findTokens(guild, Source({}, "kSignInMerit ="))[0];
        add("仙盟签到", opensAt("btn_guild"), kTaps, 1, Helper::wholeOf(guild[at + 2].text) * prices.ofCoin(kMerit));
    }

    // Rankings count as won: who plays alone is always first.
    void fights() {
        constexpr double kGivenUp = 10, kBeast = 20;   // s: a fight that is given up at once, and one against a beast
        constexpr int kBeasts = 19;                    // rows
        add("无尽塔榜首", opensAt("btnNewCopy"), kGivenUp, 1, prices.of(SD::paihangbang_Dic.at(1).reward));
        for (int id = 1; id <= kBeasts; ++id) {
            const bossfuben_reward& row = SD::bossfuben_reward_Dic.at(id);
            // stage_6 begins with the least damage that earns reward_6.
            const int stage = std::max(opensAt("btnOpenCopy"), withBossOf(Helper::wholeOf(text::split(row.stage_6, ',')[0])));
            add("妖兽挑战", stage, kBeast, kPaidFights, prices.of(row.reward_6));
            add("妖兽榜首", stage, kBeast, 1, prices.of(text::split(row.listreward, '_')[0]));
        }
    }

private:
    Prices prices;
};

std::string earnings(const List<std::string>& words) {
    constexpr int kTold = 10;          // lines
    if (game.lv < 1) Player::run("new");
    if (!words.empty() && words[0] != "clean") throw Failure("usage: earnings [clean]");
    Ledger ledger;
    ledger.adverts();
    ledger.presents();
    ledger.fights();
    std::ranges::sort(ledger.best, std::greater(), &Earning::wins);
    std::string told;
    for (const Earning& one : ledger.best)
        if (words.empty() ? &one - &ledger.best[0] < kTold : one.wins > kMostWins && !kMayPayMore.contains(one.what))
            told += (told.empty() ? "" : "\n") + one.what + ", stage " + std::to_string(one.stage) + ": " + text::format(one.wins, "0.0") + " wins";
    if (!words.empty() && !told.empty()) throw Failure("these pay more than ten times the road:\n" + told);
    return told;
}

[[maybe_unused]] const bool known = (Player::add("earnings [clean]", 0, 1, earnings), true);

}  // namespace
