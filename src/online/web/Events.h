#pragma once
#include "engine/data/FieldList.h"
#include "online/web/Reply.h"

// What the calls of timed events answer. Every function gives none for a reply that can't be read.

// By id: 1 May-Day boss, 2 dragon boss, 3 season pass, 4 boss trial, 5 New-Year, 6 illusion realm, 7 endless map.
struct OpenEvent {
    int id = 0, leftDays = 0;
    static int dayOf(double utcMs);                    // the server's days are China's
    static int today();
    static int secondsLeftToday();
    static inline Dict<int, int> lastDay;              // of each event that is open or has been, as far as home knows
    static int daysLeft(int event) { return std::max(0, lastDay.get(event, 0) + 1 - today()); }  // today included
    static bool isOver(int event) { return lastDay.has(event) && daysLeft(event) == 0; }
    // A deed reaches an event that is over on the next day at the latest.
    static bool isLostTo(int event, double doneAt) { return isOver(event) && dayOf(doneAt) < today() - 1; }
    FIELDS(id, leftDays)
};
// The week of the May-Day boss. It goes by the days that are left, which the game also knows without the server.
inline int mayDayWeek(int daysLeft) { return 1 + (daysLeft + 6) / 7 % 2; }
List<OpenEvent> readOpenEvents(std::string_view text);  // those before the first bad entry

struct BuyCount {                      // purchases of a shop row
    int id = 0, count = 0;
    FIELDS(id, count)
};
inline std::optional<List<BuyCount>> readBuyCounts(std::string_view text) { return reply::byKey<List<BuyCount>>(text); }

struct Purchase {
    enum class Result { Nothing, Bought, TooFewPoints, LimitReached };
    Result result = Result::Nothing;
    std::optional<DateTime> endTime;   // of a disciple's trial card
    bool operator==(const Purchase&) const = default;
};
Purchase readPurchase(std::string_view text);
inline bool isWordOnPurchase(std::string_view text) { return readPurchase(text).result != Purchase::Result::Nothing; }
inline bool isWordOnEssence(std::string_view text) { return text == "success" || text == "not_enough"; }  // payEssence: what a copy costs

// Copies: the player's points, and fruits for washing. May-Day boss: the event's week, and the player's points.
inline std::optional<std::pair<int, int>> readPoints(std::string_view text) { return reply::two(text, '|'); }

// ---- Season pass: passCardOperator

enum class PassCardOrder { Read = 1, AddExp = 2, Claim = 3 };

struct PassCardState {
    int level = 0, leftExp = 0;        // experience within the level, of 100
    int todayExp = 0;
    int buyType = 0;                   // 1: the higher tier
    std::string gotRewards;            // by level: 0 none, 1 the first, 2 both taken
    int firstWaiting() const;          // the first level that he has reached and not claimed; 0: none
    bool waits() const { return firstWaiting() > 0; }
    bool isFull() const;                               // more experience brings nothing
    void note() const { rewardWaits = waits(), full = isFull(); }
    static inline bool rewardWaits = false, full = false;  // as last heard
    static constexpr char kLostFrom[] = "passLostFrom";    // preference: the day from which a waiting reward is lost; 0: none waits
    FIELDS(level, leftExp, todayExp, buyType, gotRewards)
};
std::optional<PassCardState> readPassCard(std::string_view text);
Answer readPassCardRewards(std::string_view text);

// ---- New-Year: year2026Operator

enum class Year2026 { Read = 1, SignIn = 2, StageCleared = 3 };

struct Year2026State {
    int total_sign_days = 0, hastodaySign = 0;
    int fightstage = 0;                // highest challenge cleared
    int jifen1 = 0, jifen2 = 0;        // the event's two currencies
    List<BuyCount> buys;
    FIELDS(total_sign_days, hastodaySign, fightstage, jifen1, jifen2, buys)
};
struct Year2026SignIn {
    int success = 0, total_sign_days = 0;
    FIELDS(success, total_sign_days)
};
inline std::optional<Year2026State> readYear2026(std::string_view text) { return reply::byKey<Year2026State>(text); }
inline std::optional<Year2026SignIn> readYear2026SignIn(std::string_view text) { return reply::byKey<Year2026SignIn>(text); }

// ---- Boss trial: shiJianOperator. Rankings are lists of rankData3.

enum class ShiJian { Read = 1, Fought = 2, Ranking = 3, BuyCounts = 4, Points = 5, Buy = 6 };

struct ShiJianRecord {
    int myRank = 0;
    int posScore1 = 0, posScore2 = 0, posScore3 = 0;  // best score by position
    int posLevel1 = 0, posLevel2 = 0, posLevel3 = 0;  // hardest level open
    std::string FirstAwards;           // taken: level + 10 x position of each

    bool firstAwardTaken(int position, int level) const;
    FIELDS(myRank, posScore1, posScore2, posScore3, posLevel1, posLevel2, posLevel3, FirstAwards)
};
std::optional<ShiJianRecord> readShiJian(std::string_view text);  // none also for a player without one
