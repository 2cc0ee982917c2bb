#include "modes/challenges/RankedScreen.h"
#include "config/Daily.h"
#include "config/Items.h"
#include "config/Stages.h"
#include "core/pure/DatetimeHelper.h"
#include "core/pure/Packed.h"
#include "core/pure/Texts.h"
#include "engine/ui/Area.h"
#include "hub/HubFeatures.h"
#include "online/web/Events.h"
#include "online/web/Ranks.h"
#include "state/Counters.h"
#include "state/Saves.h"
#include "state/service/Accrual.h"
#include "state/service/Rankings.h"
#include "state/service/Rewards.h"

namespace {

// A line of a list by time or by damage.
struct RankLine {
    std::string openid, name, infiseconds, hate;
    int rownum = 0, chenghao = 0;                      // place; title worn
    FIELDS(openid, name, infiseconds, hate, rownum, chenghao)
    const std::string& score() const { return hate.empty() ? infiseconds : hate; }  // a list has one of the two: seconds, or damage
};

struct Award {
    std::string goods;
    bool isPoints = false;
    std::string board;
    FIELDS(goods, isPoints, board)
};
const Deal<Award> awardClaimed("rankAward", isAwardAnswer, [](const Award& award, const std::string& reply) {
    if (!isAwardGranted(reply)) return showTips("奖励不能重复领取");
    forgetPay(award.board);                            // also when its page is closed by now
    if (!award.isPoints) provideRewards(award.goods);
    showTips("奖励领取成功");
});

// A score on its way to its ranking. It goes by itself once the line is back, also after the next start.
struct Upload {
    std::string board;
    double since = 0;                                  // of `recordSince`
    bool onLastDay = false;                            // of an event, whose last day pays on the first day of its next period
    FIELDS(board, since, onLastDay)
};
const Deal<Upload> scoreUploaded("scoreUploaded", isScoreAnswer, [](const Upload& upload, const std::string& reply) {
    if (!isScoreAccepted(reply)) return showTips(whyScoreRefused(reply));
    if (recordSince(upload.board) == upload.since) noteRecord(upload.board, false);
    notePlace(upload.board, upload.since, upload.onLastDay);
});

bool isLastDay(const std::string& screen) {
    const auto feature = std::ranges::find(hubFeatures(), screen, &Feature::screen);
    return feature != hubFeatures().end() && OpenEvent::daysLeft(feature->event) == 1;
}

void askLastDay(Component& home, const char* ranking, const WebCall<>& yesterday) {
    if (!rankedOnLastDay(ranking)) return;
    yesterday(home, [ranking](const std::string& reply) { noteLastDayPays(ranking, readYesterdayPlaces(reply).has_value()); });
}

// The rankings that pay, by the button of home that leads to them. The beasts have a mark of their own.
const HomeMarks marks{
    {"btn51Boss", [] { return rankingWaits("wuyiBoss"); },
     [](Component& home) { askLastDay(home, "wuyiBoss", MyWebRequest::Boss51GetYesterDayMyRank); }},
    {"btn2026NewYear", [] { return rankingWaits("newYear2026Panel"); },
     [](Component& home) { askLastDay(home, "newYear2026Panel", MyWebRequest::year2026GetYesterDayMyRank); }},
    {"btnAttack", [] { return rankingWaits("infiPanel"); }},  // the tower's door is on the stage map
    {"btnZongMeng", [] { return rankingWaits("jiuJiePane"); }},
};

}  // namespace

// Whether hero and treasure are the player's own; else a tip says so. It is asked here again: home's buttons ask it, too.
static bool mayFight() {
    const std::string refusal = refusalOf({.gate = Gate::Hero}, game);
    if (!refusal.empty()) showTips(refusal);
    return refusal.empty();
}

void RankedScreen::made() {
    btnAttack->onTap([this] { if (mayFight()) fight(); });
    btnRule->onTap([this] { rulePanel->activate(true); });
    btnPost->onTap([this] { beginUpload(); });
    partOf<RedDot>(btnPost->object(), "due").visibleIf([this] { return recordWaits(board()) && listPays() && whyNoUpload().empty(); });
    txtToday->shows([this] { return today + (tomorrow.empty() ? "" : "\n" + tomorrow); });
    btnRand->onTap([this] { inputNickname->set(Helper::RandPlayerName()); });
    btnConfigNickName->onTap([this] { upload(); });
    btnGetYesterDayAwards->onTap([this] { claim(); });
}

void RankedScreen::shown() {
    resetDataWhenDayChange(game);
    pending.forget();
    rulePanel->activate(false);
    createNickNamePanel->activate(false);
    shownOn = DatetimeHelper::GetUtcMilliseconds();
}

void RankedScreen::frame() {
    if (isToday(shownOn)) return;
    List<std::pair<Ref<TabBar>, int>> pages;
    object().eachBelow<TabBar>([&](TabBar& bar) { pages.add({&bar, bar.chosen()}); }, false);
    shown();
    for (const auto& [bar, page] : pages)
        if (bar->chosen() != page) bar->choose(page);
}

// "照此名次，限明日领镇魔旗×60"
std::string RankedScreen::promise(int place) const {
    const std::string goods = awardOf({.all = place});
    if (goods.empty()) return {};
    const ItemInfo award = Helper::AnalyzeReward(goods).front();
    return "照此名次，限" + std::string(isLastDay(object().name()) ? "下期首日" : "明日") + "领" + itemRow(award.itemId).name + "×" + std::to_string(award.itemCount);
}

std::string RankedScreen::placeText(int place, int named) { return place >= 1 && place <= named ? "第" + std::to_string(place) + "名" : "100+"; }
std::string RankedScreen::scoreText(const std::string& score) const { return Helper::getFromFenAndMiao(toInt(text::number(score).value_or(0))); }

// ---- The list

void RankedScreen::freshRank() {
    ranks->fill(List<RankLine>(), [](Object&, const RankLine&) {});
    myRankRander->init("", mayBeListed() ? kUnknown : "", "", 0);
    listed(false);
    tomorrow.clear();
    askRanking(*this, *ranks, [this](WebAction heard) { askRanks(std::move(heard)); },
               [this, asked = ++ranksAsked](const std::string& reply) { if (asked == ranksAsked) showRanks(reply, asked); });
}

void RankedScreen::showRanks(const std::string& reply, int asked) {
    constexpr int kMostRows = 50;
    auto lines = reply::mapped<List<RankLine>>(reply);
    if (!lines) return showTips(kBadReply);
    const auto own = std::ranges::find(*lines, rankMark(MyWebRequest::GetOpenId()), &RankLine::openid);
    const bool isListed = own != lines->end();
    listed(isListed);
    if (isListed) {
        tomorrow = promise(own->rownum);
        compare(own->score());
        myRankRander->init(std::to_string(own->rownum), own->name, scoreText(own->score()), own->chenghao);
    } else if (mayBeListed()) {
        myRankRander->init("", "未上传数据", "", 0);
        askMine([this, asked](const std::string& text) {
            const auto mine = reply::mapped<List<RankLine>>(text);
            if (asked != ranksAsked || !mine) return;
            if (mine->empty()) return noteRecord(board(), whyNoUpload().empty());
            compare(mine->front().score());
            myRankRander->init("10+", MyWebRequest::nickname(), scoreText(mine->front().score()), 0);  // below the list
        });
    }
    if (lines->count() > kMostRows) lines->resize(kMostRows);
    ranks->fill<rankRander>(*lines, [this](rankRander& row, const RankLine& line) {
        row.init(std::to_string(line.rownum), Helper::formatRankName(line.name), scoreText(line.score()), line.chenghao);
    });
}

void RankedScreen::compare(const std::string& listed) { noteRecord(board(), whyNoUpload().empty() && beats(Helper::numberOf(listed))); }

// ---- The upload

void RankedScreen::beginUpload() {
    resetDataWhenDayChange(game);
    if (const std::string reason = whyNoUpload(); !reason.empty()) return showTips(reason);
    if (isClockBehind(game)) return showTips("时间数据异常");
    const std::string name = MyWebRequest::nickname();
    inputNickname->set(name.empty() ? Helper::RandPlayerName() : name);
    createNickNamePanel->activate(true);
}

void RankedScreen::upload() {
    constexpr int kLongestName = 28;
    const std::string name = inputNickname->text;
    if (name.empty()) return showTips("请输入昵称");
    if (text::length(name) > kLongestName) return showTips("昵称长度不能超过28");
    myPlayerPrefs::SetString("nickname", name);
    createNickNamePanel->activate(false);
    if (const std::string reason = whyNoUpload(); !reason.empty()) return showTips(reason);  // midnight has passed
    noteRecord(board(), true);
    const Upload upload{board(), recordSince(board()), isLastDay(object().name())};
    // A call of its own: a score can be on its way for long, and holds back nothing else.
    scoreUploaded.ask(score(name), upload, PendingCall().until(*this, [this](const std::string& reply) {
        if (isScoreAccepted(reply)) showTips("数据上传成功");
        if (running()) freshRank();
    }));
}

// ---- Yesterday

// The ranking begins lower while yesterday's place stands above it.
void RankedScreen::showYesterday(bool there) {
    yesterRankAwardPanel->activate(there);
    ranks->object().area->stretch(12, there ? 224 : 122, 12, 56);
    ranks->object().areaChanged();
}

void RankedScreen::freshYesterday() {
    hideYesterday();
    askUntilHeard(*this, "yesterday", [this](WebAction heard) { askYesterday(std::move(heard)); }, [this, asked = yesterdayAsked](const std::string& reply) {
        const auto both = reply::has(reply, "_") ? readYesterdayPlaces(reply) : std::nullopt;  // "3_1", or one place alone
        const auto one = both ? both->first : reply.empty() ? std::nullopt : readYesterdayPlace(reply);
        const bool ofLastPeriod = rankedOnLastDay(board());
        if (asked != yesterdayAsked) return;
        if (!one && ofLastPeriod) showTips("上期末日的名次奖励已过期");
        if (!one) return forgetPay(board());
        yesterday = {*one, both ? both->second : 0};
        yesterdayShown = DatetimeHelper::GetUtcMilliseconds();
        txtYesterDayMyRank->set(text::replaced(yesterdayText(yesterday), "昨日", ofLastPeriod ? "上期末日" : "昨日"));
        showYesterday(true);
        const std::string goods = awardOf(yesterday);
        for (Object* part : {rewardContent.get(), &btnGetYesterDayAwards->object()}) part->activate(!goods.empty());
        if (goods.empty()) return forgetPay(board());
        Helper::showItems(goods, *rewardContent);
    });
}

// What a claim pays is fixed at the tap, whatever is chosen by the time of the reply. Points are kept by the server.
void RankedScreen::claim() {
    if (pending.refuses()) return;
    if (!isToday(yesterdayShown)) return showTips("已过零点，这份奖励已过期"), freshYesterday();
    awardClaimed.ask(askAward(), {awardOf(yesterday), awardIsPoints(), board()}, pending.until(*this, [this](const std::string& reply) {
        if (isAwardGranted(reply)) hideYesterday(), awarded();
    }, [this] { freshYesterday(); }));
}

// ---- The fight

int stageOfCopy(int copy) { return SD::copymap_Dic.at(copy).stage; }
const std::string& bossNameOfCopy(int copy) { return bossOfStage(stageOfCopy(copy)).name; }
