/*
 * Holds the rules of sect life: joining, posts, donations, salary, bounties, chores and the
 * libraries. The state lies in the global `game`, mostly in its zongMenData, and the functions
 * here read it afresh rather than keep copies. Actions that can be refused return the reason as
 * text for the player, and an empty string when they went through. Points and reputation are kept
 * per sect, so the order of steps matters wherever the sect or the post changes: what belongs to
 * the old one is settled first.
 */
#include "sect/SectRules.h"
#include "config/C.h"
#include "config/Equipment.h"
#include "config/Heroes.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "core/pure/Global.h"
#include "core/pure/Packed.h"
#include "core/widgets/Remedies.h"
#include "engine/base/Text.h"
#include "events/taskCtrl.h"
#include "sect/Guide.h"
#include "sect/techniques/Techniques.h"
#include "state/Counters.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/Sect.h"
#include "state/service/BenMingCtrl.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/service/Rewards.h"
#include "state/service/Wallet.h"

namespace sect {

int own() { return game.zongMenData.zmid; }
// Counts from 0, the lowest, up to kTopPost. The tables of post names and chores count from 1,
// hence the `post() + 1` wherever they are asked.
int post() { return getZhiWei(game, own()); }
std::string postName(int post) { return C::getZhiWei(post + 1); }  // there the lowest is 1

// For the refusal that follows: what still brings him more of these today.
static void adviseToEarn(const std::string& goods) {
    if (own() == kImmortals) return advise("玉虚宫只收鉴宝玉简");
    const bool donates = donationsLeft(Donation::Copper) + donationsLeft(Donation::Advert) > 0;
    const std::string serves = bountiesToday() < kBountiesADay ? "悬赏与内务" : "内务";
    // Bounties and chores are closed until the guide is done.
    if (guide::runs()) advise(donates ? "捐献可得" + goods : "今日已捐满，明日可再捐献");
    else advise((donates ? "捐献、" : "") + serves + "可得" + goods);
}

// ---- Joining and leaving -----------------------------------------------------------------------------------------------

bool hasAscended() { return game.danyaoSys.curSoarStep == 3 && game.lv > 70; }  // all three trials are won; the realm counts, too
bool hasSmithsToken() { return CaiLiaoCtrl::getCaiLiaoNum(32001) > 0; }

std::string whyNotJoin(int zmid) {
    // Stage 5 must be behind him: with curStageID at 5 he is still refused, at 6 he may join.
    if (game.curStageID <= 5) return "通关第5关解锁宗门";
    if (own() > 0) return "请先离开当前宗门";
    return zmid == kImmortals && !hasAscended() ? "飞升之后方可踏入仙界" : "";
}

// Sect and post change here alone: they set the speed of training, and what he has practised so far counts at the old one.
static void takePost(int zmid, int post) {
    techniques::bankTraining();
    game.zongMenData.zmid = zmid;
    // With zmid 0 no post is written, so the one held in the sect he leaves stays on record, and
    // join() reads it back with getZhiWei().
    if (zmid > 0) setZhiwei(game, zmid, post);
    SaveZongMenData();
}

std::string join(int zmid) {
    if (const std::string refusal = whyNotJoin(zmid); !refusal.empty()) return refusal;
    takePost(zmid, getZhiWei(game, zmid));
    return {};
}

static void endChore() {
    game.zongMenData.neiwuId = 0;
    game.zongMenData.lastStartTime = 0;
    SaveZongMenData();
}

std::string leave() {
    // Claimed first, while own() still names the sect that the points and reputation go to. A
    // chore that isn't finished brings nothing and is dropped by endChore().
    const std::string gains = claimChore();
    game.zongMenData.acceptTasks.clear();
    endChore();
    takePost(0, 0);
    return gains;
}

// Adds up what the posts up to his present one cost in promote(). At post 2 that is the price of
// step 1 plus that of step 2; at post 0 the sum is 0.
int reputationAfterResigning() {
    int spent = 0;
    for (int step = 1; step <= post(); ++step) spent += C::getNeedShengWang(step);
    return spent;
}

std::string resign() {
    // The sum depends on post(), so it must be taken before the post falls to 0. The post is then
    // stored as 0 while he is still a member, and if he joins again he starts at the bottom.
    setShenWanng(game, own(), reputationAfterResigning());
    takePost(own(), 0);
    return leave();
}

// The test for the top post comes first, so that no price is looked up for a post beyond it.
bool canRise() { return post() < kTopPost && getShenWanng(game, own()) >= C::getNeedShengWang(post() + 1); }
bool hasHigherPost() { return own() != kImmortals && post() < kTopPost; }
bool postWaits() { return hasHigherPost() && canRise(); }

std::string promote() {
    if (post() == kTopPost) return "已是最高职位";
    // The comma gives the hint first and then returns the refusal.
    if (!canRise()) return adviseToEarn("声望"), "帮派声望不足";
    // Paid before takePost(): afterwards post() + 1 would name the next price up.
    addShenWang(game, own(), -C::getNeedShengWang(post() + 1));
    takePost(own(), post() + 1);
    return {};
}

// ---- Donations and salary ----------------------------------------------------------------------------------------------

int donationsLeft(Donation kind) { return std::max(0, kDonationsADay - getTodayDoNum(game, int(kind))); }

std::string whyNotDonate(Donation kind) {
    if (kind == Donation::Copper && game.money < kCopperInHand) return "铜钱不足";
    return donationsLeft(kind) < 1 ? "每日凌晨重置捐献次数" : "";
}

// Callers ask whyNotDonate() first, since the day's limit isn't tested here. A copper donation
// that can't be paid ends before anything is counted; the other kind takes no copper. The same
// worth is added to both points and reputation.
void donate(Donation kind) {
    constexpr int kPassTask = 13;
    if (kind == Donation::Copper && !Wallet::pay({Currency::Copper, kDonatedCopper})) return;
    addPerDayDoData(game, int(kind), 1);
    addBangPoint(game, own(), worthOf(kind));
    addShenWang(game, own(), worthOf(kind));
    guide::countDonation();
    countPassTask(game, kPassTask);
    saveData();
}

bool salaryWaits() { return getTodayDoNum(game, DayCounter::Salaries) == 0; }

std::string drawSalary() {
    if (!salaryWaits()) return "今日俸禄已领取";
    // Counted before the goods are given, so salaryWaits() is already false while they arrive.
    addPerDayDoData(game, DayCounter::Salaries, 1);
    provideRewards(kSalary);
    return {};
}

// ---- Bounties ----------------------------------------------------------------------------------------------------------

static bool isComplete(int id) {
    const zongmen_requst* row = SD::zongmen_requst_dic.find(id);
    return row && taskCtrl::isZongMenTaskComplete(*row);
}

static bool canBeDone(int id) {        // at the top realm nobody breaks through any more
    constexpr int kBreakthroughs = 4;
    const zongmen_requst* row = SD::zongmen_requst_dic.find(id);
    // A breakthrough bounty needs a next realm in the table. One that is already complete stays,
    // so that he can still hand it in at the top.
    return row && (row->type != kBreakthroughs || SD::break_Dic.has(game.lv + 1) || isComplete(id));
}

static List<int> getRandTask(const List<int>& except) {
    List<int> others = SD::zongmen_requst_dic.keys();
    std::erase_if(others, [&](int id) { return except.contains(id) || !canBeDone(id); });
    return Global::Outoforder(others);
}

// Throws out what can't be done any more and fills up to kHeld. Those already held are passed as
// exceptions, so none is drawn twice. If too few others are left, he holds fewer than five.
static void drawBounties() {
    constexpr int kHeld = 5;
    List<int>& held = game.zongMenData.acceptTasks;
    std::erase_if(held, [](int id) { return !canBeDone(id); });
    if (held.count() >= kHeld) return;
    for (const int id : getRandTask(held))
        if (held.count() < kHeld) held.add(id);
    SaveZongMenData();
}

List<const zongmen_requst*> bounties() {
    resetDataWhenDayChange(game);                      // though isComplete() leaves out yesterday's counts anyway
    drawBounties();
    List<const zongmen_requst*> rows;
    // Two passes over the held ones put the complete ones in front and keep the order within both
    // groups. The rows point into the table and aren't copies.
    for (const bool complete : {true, false})
        for (const int id : game.zongMenData.acceptTasks)
            if (isComplete(id) == complete) rows.add(&SD::zongmen_requst_dic.at(id));
    return rows;
}

bool bountyWaits() { return std::ranges::any_of(game.zongMenData.acceptTasks, isComplete); }
int bountyReputationToday() { return getTodayDoNum(game, DayCounter::BountyReputation); }
int bountiesToday() { return getTodayDoNum(game, DayCounter::Bounties); }

std::string handIn(int taskid) {
    if (bountiesToday() >= kBountiesADay) return "每日可完成悬赏15次";  // kBountiesADay
    // The removal is part of the test: an id that he doesn't hold is refused, and one handed in
    // can't be handed in again. It also makes room for the draw that follows.
    if (!isComplete(taskid) || !game.zongMenData.acceptTasks.remove(taskid)) return "悬赏尚未完成";
    drawBounties();
    for (const ItemInfo& reward : Helper::AnalyzeReward(SD::zongmen_requst_dic.at(taskid).reward)) {
        const int kind = SD::Item_Dic.at(reward.itemId).type;
        if (kind == ItemKind::SectPoints) addBangPoint(game, own(), reward.itemCount);
        if (kind != ItemKind::Reputation) continue;
        // Reputation from bounties has a daily cap. If 4 are left below it and the row gives 10,
        // he gets 4 and 4 are counted; once the cap is reached he gets 0. Points have no such cap.
        const int allowed = std::clamp(MAX_SHENGWANG_IN_TASK - bountyReputationToday(), 0, reward.itemCount);
        addShenWang(game, own(), allowed);
        addPerDayDoData(game, DayCounter::BountyReputation, allowed);
    }
    addPerDayDoData(game, DayCounter::Bounties, 1);
    SaveZongMenData();
    return {};
}

// ---- Chores ------------------------------------------------------------------------------------------------------------

// The `position` of a chore is the post that it needs, and counts them from 1.
static bool isOn(const zongmen_assignment& chore, int tab) { return chore.zongmenid == own() && tabOf(chore) == tab; }
static bool isUnlocked(const zongmen_assignment& chore) { return chore.require.empty() || CaiLiaoCtrl::isEnough(chore.require); }

// A chore shows up when its materials are at hand and his post suffices: post 0 sees position 1,
// post 1 sees positions 1 and 2.
List<const zongmen_assignment*> choresOf(int tab) {
    List<const zongmen_assignment*> chores;
    for (const auto& [id, chore] : SD::zongmen_assignment_Dic)
        if (isOn(chore, tab) && isUnlocked(chore) && chore.position <= post() + 1) chores.add(&chore);
    return chores;
}

// The first chore of the tab, in the table's order, that lacks materials. The post isn't looked
// at. Null: nothing is locked that way.
const zongmen_assignment* nextLockedChore(int tab) {
    for (const auto& [id, chore] : SD::zongmen_assignment_Dic)
        if (isOn(chore, tab) && !isUnlocked(chore)) return &chore;
    return nullptr;
}

// Finds the nearest higher post that adds a chore to this tab: position 3 belongs to post 2.
// Materials aren't considered. 0 can stand for "none", because the search starts at 1 or above.
int postForMoreChores(int tab) {
    for (int higher = post() + 1; higher <= kTopPost; ++higher)
        for (const auto& [id, chore] : SD::zongmen_assignment_Dic)
            if (isOn(chore, tab) && chore.position == higher + 1) return higher;
    return 0;
}

const zongmen_assignment* runningChore() { return SD::zongmen_assignment_Dic.find(game.zongMenData.neiwuId); }

// The start is kept in milliseconds, the length in hours: a chore of 2 h is 7200 s, and after 7000
// s there are 200 left. It is 0 without a chore, too, which is why choreWaits() asks for
// runningChore() as well.
int choreSecondsLeft() {
    const zongmen_assignment* chore = runningChore();
    const int64_t passed = toLong((DatetimeHelper::GetUtcMilliseconds() - game.zongMenData.lastStartTime) / 1000);
    return chore ? std::max(0, narrow<int>(chore->time * 3600 - passed)) : 0;
}

bool choreWaits() { return runningChore() && choreSecondsLeft() < 1; }

// Clears an id that has no row in the table. claimChore() couldn't end such a chore, since
// choreWaits() is false for it.
void dropUnknownChore() {
    if (game.zongMenData.neiwuId > 0 && !runningChore()) endChore();
}

std::string startChore(int id) {                       // only choresOf() asks for the materials
    if (runningChore()) return "内务任务执行中";
    if (post() + 1 < SD::zongmen_assignment_Dic.at(id).position) return "宗门职位过低";
    game.zongMenData.neiwuId = id;
    game.zongMenData.lastStartTime = DatetimeHelper::GetUtcMilliseconds();
    SaveZongMenData();
    return {};
}

// Empty if no chore is finished. Otherwise it gives the rewards and returns them as words, such as
// "声望 +5贡献 +10". Other goods are told by what addFound() returns, not by the row.
std::string claimChore() {
    if (!choreWaits()) return {};
    std::string words;
    // On purpose the words for several rewards follow each other with nothing between them.
    const auto tell = [&words](const std::string& what, int count) { words += what + std::to_string(count); };
    for (const ItemInfo& reward : Helper::AnalyzeReward(runningChore()->reward)) {
        const int kind = SD::Item_Dic.at(reward.itemId).type;
        if (kind == ItemKind::Reputation) addShenWang(game, own(), reward.itemCount), tell("声望 +", reward.itemCount);
        else if (kind == ItemKind::SectPoints) addBangPoint(game, own(), reward.itemCount), tell("贡献 +", reward.itemCount);
        else for (const auto& [item, count] : addFound({reward})) tell(SD::Item_Dic.at(item).name + " x", count);
    }
    // Comes after the rewards, since it clears the id by which runningChore() finds them.
    endChore();
    saveData();
    return words;
}

// ---- Libraries ---------------------------------------------------------------------------------------------------------

// An item of which nobody can hold a second one, and he holds it.
static bool isHeldOnce(const Offer& offer) {
    return offer.kind == Offer::Goods && SD::Item_Dic.at(offer.id).JustOnlyGetOne == 1 && CaiLiaoCtrl::getCaiLiaoNum(offer.id) > 0;
}

bool isOwned(const Offer& offer) {
    // An art is owned once it is learnt. Goods are owned if a second one is barred and he has one,
    // or if they teach a talisman art that he knows.
    if (offer.kind != Offer::Goods) return Technique(offer.kind, offer.id).learnt();
    const Item& item = SD::Item_Dic.at(offer.id);
    return isHeldOnce(offer) || (item.type == ItemKind::TalismanArt && game.zongMenData.dicFuFa.has(item.value));
}

// In the table's order. An entry is "kind:id:points:post"; one of an unknown kind is left out.
static List<Offer> shelf(int row) {
    List<Offer> offers;
    if (const zongmen_cangjingge* listed = SD::zongmen_cangjingge_dic.find(row))
        for (const std::string& entry : text::split(listed->item, ',')) {
            // Turns "2:45:300:1" into 2, 45, 300, 1. An entry must have all four numbers, as they
            // are read without a test.
            const List<int> numbers = Helper::getSplitArray(text::replaced(entry, ":", ","));
            if (numbers[0] >= Offer::ShenTong && numbers[0] <= Offer::Goods) offers.add({numbers[0], numbers[1], numbers[2], numbers[3]});
        }
    return offers;
}

// First the arts that his post allows, then goods, then the other arts, last those that he has; of each the simple and cheap ones first.
static List<Offer> sorted(List<Offer> offers, int zmid) {
    const auto rank = [=](const Offer& offer) {
        if (offer.kind == Offer::Goods) return 10000;
        // Wide gaps keep the groups apart. At quality 3 an art that his post allows ranks 97000,
        // goods 10000, an art above his post -3000 and one he has -10003000.
        const int standing = isOwned(offer) ? -10000000 : getZhiWei(game, zmid) >= offer.post ? 100000 : 0;
        return standing - 1000 * Technique(offer.kind, offer.id).quality;
    };
    // Sorts downwards, so points and ids are negated to put the cheaper and then the lower id
    // first.
    std::ranges::sort(offers, std::greater(), [&](const Offer& offer) { return std::tuple(rank(offer), -offer.points, -offer.id); });
    return offers;
}

List<Offer> libraryOffers(int zmid, int kind) {
    List<Offer> offers = shelf(zmid);
    // Goods that he can't hold twice vanish once he has one, whereas learnt arts stay and sink to
    // the end. wenDaoOffers() leaves both in.
    std::erase_if(offers, [=](const Offer& offer) { return offer.kind != kind || isHeldOnce(offer); });
    return sorted(std::move(offers), zmid);
}

List<Offer> wenDaoOffers() { return sorted(shelf(kWenDaoShelf), own()); }

static constexpr const char* kLacksPoints = "宗门贡献不足";

// The first reason wins: with too few points he is told so even if he has the art already.
// takeOffer() compares the answer with kLacksPoints to decide on the hint.
static std::string whyNotTake(int zmid, const Offer& offer) {
    if (getZhiWei(game, zmid) < offer.post) return "职位未达到";
    if (getBangPoint(game, zmid) < offer.points) return kLacksPoints;
    return isOwned(offer) ? "已参悟" : "";
}

bool isWorthTaking(const Offer& offer) {
    return own() > 0 && !guide::runs() && offer.kind != Offer::Goods && techniques::hasRoom(offer.kind) && whyNotTake(own(), offer).empty();
}

bool libraryHelps() { return helps(shelf(own())); }
bool wenDaoHelps() { return helps(shelf(kWenDaoShelf)); }

std::string takeOffer(int zmid, const Offer& offer) {
    // All tests come before the price is taken, so a refusal costs nothing.
    if (const std::string refusal = whyNotTake(zmid, offer); !refusal.empty()) {
        if (refusal == kLacksPoints) adviseToEarn("贡献");
        return refusal;
    }
    addBangPoint(game, zmid, -offer.points);
    if (offer.kind == Offer::Goods) addItem(offer.id, 1, true);
    else Technique(offer.kind, offer.id).learn();
    SaveZongMenData();
    return {};
}

int breakUpWhiteFragments() {
    constexpr int kExperienceOnly = 6;                 // place of the fragments that only bring experience: they stay
    // Realm 51 is the first at which anything is broken up, and he must have a sword by then.
    if (game.lv <= 50 || game.benMingData.dicBenMingFeiJian.empty()) return 0;  // the first sword may be made of white ones
    int count = 0, exp = 0;
    for (auto [place, fragments] : game.benMingData.dicAllSuiPian)
        for (const int onlyid : fragments.keys()) {
            const benmingfabao& row = SD::benmingfabao.at(fragments.at(onlyid)->initialId);
            // Kept are the whole kExperienceOnly place, whatever isn't of quality 1, and what the
            // player has locked.
            if (place == kExperienceOnly || row.quality != 1 || fragments.at(onlyid)->islock) continue;
            fragments.remove(onlyid);
            ++count;
            exp += row.exp;
        }
    if (count == 0) return 0;
    gain(game.lingshi, kStonesOfFragment * count);
    BenMingCtrl::addBenMingExp(exp);
    saveData();
    return count;
}

}  // namespace sect
