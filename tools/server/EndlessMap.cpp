#include "Calendar.h"
#include "Call.h"
#include "Seasons.h"
#include "config/Modes.h"
#include "core/pure/ArrayHelper.h"
#include "engine/data/FieldList.h"

// The endless map: the pass that its points fill, and the ranking of its endless waves.

namespace {

constexpr char kZls[] = "/ZLS/Api/api_zls.php";
constexpr int kLevelPoints = 500, kMostOfOneRun = 100'000, kRanked = 50;

struct Climber {
    int round = 0;                     // of the pass, which begins anew with each
    int points = 0, claimedLevel = 0;
    int waves = -1;                    // his record; below 0: none
    int64_t recordTime = 0;            // UTC seconds: of equal records the earlier is the better
    std::string name;
    FIELDS(round, points, claimedLevel, waves, recordTime, name)

    int level() const { return std::min(points / kLevelPoints, SD::zls_pass_reward.count()); }
};
Records<Climber> climbers("endlessMap");

// A player as his calls find him: in a new round with an empty pass. Only a call about the pass that changes him also saves it so:
// what he claimed on the last evening of a round may still be on its way.
Climber seen(const std::string& account) {
    Climber one = climbers.get(account);
    if (isAhead(one.round)) one.round = 1;             // as if long ago
    if (one.round && one.round < thisRound()) one.points = one.claimedLevel = 0;  // a pass without a round counts for this one
    one.round = std::max(one.round, thisRound());      // a late call leaves alone what he has begun since
    return one;
}
Climber& changed(const std::string& account) { return climbers.change(account) = seen(account); }

struct Reply {
    std::string status = "success", message, reward;
    int level = 0, currentLevelPoints = 0, claimedLevel = 0, toLevel = 0, currentWaves = 0, highestWaves = 0;
    bool isHighest = false;
    FIELDS(status, message, reward, level, currentLevelPoints, claimedLevel, toLevel, currentWaves, highestWaves, isHighest)
};

std::string passLevel(Call& call) {
    const Climber one = seen(call.id());
    return toJson(Reply{.level = one.level(), .currentLevelPoints = one.points - one.level() * kLevelPoints, .claimedLevel = one.claimedLevel});
}

// Points that come after their round count for the new one, where he can still claim something for them.
std::string addPoints(Call& call) {
    const int more = call.whole("points", 1, kMostOfOneRun);
    Climber& one = changed(call.id());
    const bool wasFull = one.level() == SD::zls_pass_reward.count();
    one.points = std::min(one.points + more, (SD::zls_pass_reward.count() + 1) * kLevelPoints);  // one level more: the last bar fills, too
    return toJson(Reply{.message = wasFull ? "本期积分已满，下期再来积攒" : "获得 " + std::to_string(more) + " 积分"});
}

std::string claimReward(Call& call) {
    Climber& one = changed(call.id());
    std::string goods;
    while (one.claimedLevel < one.level()) goods += (goods.empty() ? "" : ",") + SD::zls_pass_reward.at(++one.claimedLevel).item;
    if (goods.empty()) refuse(toJson(Reply{.status = "error", .message = "暂无可领取的奖励"}));
    return toJson(Reply{.message = "领取成功", .reward = knownGoods(goods), .toLevel = one.claimedLevel});
}

std::string uploadRecord(Call& call) {
    const int waves = call.whole("waves", 0, kMostOfOneRun);
    Climber& one = climbers.change(call.id());
    const bool best = waves > one.waves;
    one.name = publicName(call.text("name"), call.id());
    if (best) one.waves = waves, one.recordTime = now();
    const bool isPraised = best && waves > 0;
    return toJson(Reply{.message = "成绩已记录", .currentWaves = waves, .highestWaves = one.waves, .isHighest = isPraised});
}

struct Place {
    int Rank = 0, Waves = 0;
    std::string Name;
    FIELDS(Rank, Name, Waves)
};
struct Ranking {
    std::string Status = "success";
    List<Place> Rankings;
    int MyRank = 0;
    FIELDS(Status, Rankings, MyRank)
};

std::string ranking(Call& call) {
    List<const Climber*> best;
    for (const auto& [id, one] : climbers.all())
        if (one.waves >= 0) best.add(&one);
    ArrayHelper::OrderBy(best, [](const Climber* one) { return std::pair(-one->waves, one->recordTime); });
    Ranking board;
    board.MyRank = std::min(best.indexOf(climbers.find(call.id())), kRanked) + 1;  // 0: no record; kRanked + 1: not among the best
    for (int i = 0; i < std::min(best.count(), kRanked); ++i) board.Rankings.add({i + 1, best[i]->waves, best[i]->name});
    return toJson(board);
}

const Endpoints endpoints{
    {kZls, "get_pass_level", passLevel}, {kZls, "add_points", addPoints}, {kZls, "claim_reward", onItsDay<claimReward>},
    {kZls, "upload_record", uploadRecord}, {kZls, "get_ranking", ranking},
};

}  // namespace
