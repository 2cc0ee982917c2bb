#pragma once
#include "engine/data/FieldList.h"
#include "online/web/Reply.h"

// What the calls of timed events answer. Every function gives none for a reply that can't be read.

// An event that is open now. The static functions take an event's id.
struct OpenEvent {
    enum Id : int { MayDayBoss = 1, DragonBoss, SeasonPass, BossTrial, NewYear, IllusionRealm, EndlessMap };
    int id = 0;
    int leftDays = 0;                                  // today included
    FIELDS(id, leftDays)

    // Days are numbers that count on from 1970 and change at midnight in China, as the server's do.
    static int dayOf(double utcMs);
    static int today();
    static int secondsLeftToday();
    static inline Dict<int, int> lastDay;              // by event: its last day; kept by home, also of events that are over
    static int daysLeft(int event) { return std::max(0, lastDay.get(event, 0) + 1 - today()); }  // today included
    static bool isOver(int event) { return lastDay.has(event) && daysLeft(event) == 0; }
    // Whether the event no longer takes a fight of that time (UTC ms). Once it is over, it still takes those of the day before.
    static bool isTooLateFor(int event, double foughtAt) { return isOver(event) && dayOf(foughtAt) < today() - 1; }
};
// Two May-Day bosses take turns by week: 1 or 2, from the days that are left. The server tells the week too, but can't always be reached.
inline int mayDayWeek(int daysLeft) { return 1 + (daysLeft + 6) / 7 % 2; }
List<OpenEvent> readOpenEvents(std::string_view text);  // those before the first bad entry

struct BuyCount {                      // how often the player has bought an offer of an event's shop
    int id = 0;                        // row of the shop's table
    int count = 0;
    FIELDS(id, count)
};
inline std::optional<List<BuyCount>> readBuyCounts(std::string_view text) { return reply::byKey<List<BuyCount>>(text); }

struct Purchase {
    enum class Result { Nothing, Bought, TooFewPoints, LimitReached };  // Nothing: the reply is no answer to a purchase
    Result result = Result::Nothing;
    std::optional<DateTime> endTime;   // only for a card that brings a disciple on trial: when she leaves
    bool operator==(const Purchase&) const = default;
};
Purchase readPurchase(std::string_view text);
// For deals (Deal.h): whether the reply is an answer to a purchase, or to payEssence.
inline bool isPurchaseAnswer(std::string_view text) { return readPurchase(text).result != Purchase::Result::Nothing; }
inline bool isEssenceAnswer(std::string_view text) { return text == "success" || text == "not_enough"; }

// Two numbers, "60|4". From getCopy: the player's essence, which dungeons cost, and a number of fruits (洗炼果) that is only shown.
// From get51BOSSINFO: the event's week, and the player's points.
inline std::optional<std::pair<int, int>> readPoints(std::string_view text) { return reply::two(text, '|'); }

// ---- Season pass

enum class PassCardOrder { Read = 1, AddExp = 2, Claim = 3 };  // the `type` of passCardOperator

struct PassCardState {
    int level = 0;                     // the last that was reached
    int leftExp = 0;                   // experience towards the next, of 100
    int todayExp = 0;                  // earned today
    int buyType = 0;                   // above 0: the player also gets the second reward of each level; the server tells all players so
    std::string gotRewards;            // "2,1,0": for each level how many of its two rewards were taken
    FIELDS(level, leftExp, todayExp, buyType, gotRewards)

    int takenOf(int level) const;                      // that number; level: from 1. Both are taken at once: only at 0 they wait
    int firstWaiting() const;                          // the first level that was reached and not claimed; 0: none
    bool waits() const { return firstWaiting() > 0; }
    bool isFull() const;                               // more experience brings nothing
    void note() const { rewardWaits = waits(), full = isFull(); }  // for home and other screens
    static inline bool rewardWaits = false, full = false;  // as last noted
    static constexpr char kLostFrom[] = "passLostFrom";    // preference: the day from which a waiting reward is lost; 0: none waits
};
std::optional<PassCardState> readPassCard(std::string_view text);
Answer readPassCardRewards(std::string_view text);

// ---- New-Year

enum class Year2026 { Read = 1, SignIn = 2, StageCleared = 3 };  // the `type` of year2026Operator

struct Year2026State {
    int total_sign_days = 0;
    int hastodaySign = 0;              // 1: has signed in today
    int fightstage = 0;                // highest challenge won, 1 to 5; 0: none
    int jifen1 = 0, jifen2 = 0;        // the event's two currencies, see NewYear2026Data
    List<BuyCount> buys;
    FIELDS(total_sign_days, hastodaySign, fightstage, jifen1, jifen2, buys)
};
struct Year2026SignIn {
    int success = 0;                   // 1: signed in; else today's was done already
    int total_sign_days = 0;
    FIELDS(success, total_sign_days)
};
inline std::optional<Year2026State> readYear2026(std::string_view text) { return reply::byKey<Year2026State>(text); }
inline std::optional<Year2026SignIn> readYear2026SignIn(std::string_view text) { return reply::byKey<Year2026SignIn>(text); }

// ---- Boss trial: three bosses, each on four levels. "pos" or position is the boss, from 1. Rankings are lists of rankData3.

enum class ShiJian { Read = 1, Fought = 2, Ranking = 3, BuyCounts = 4, Points = 5, Buy = 6 };  // the `type` of shiJianOperator

struct ShiJianRecord {
    int myRank = 0;                    // the player's place; below 1: none
    int posScore1 = 0, posScore2 = 0, posScore3 = 0;  // best score against each boss
    int posLevel1 = 0, posLevel2 = 0, posLevel3 = 0;  // hardest level open of each boss, from 1
    std::string FirstAwards;           // "11,22": first wins that were paid, each as 10 x position + level

    bool firstAwardTaken(int position, int level) const;
    FIELDS(myRank, posScore1, posScore2, posScore3, posLevel1, posLevel2, posLevel3, FirstAwards)
};
std::optional<ShiJianRecord> readShiJian(std::string_view text);  // none also for a player who has not fought
