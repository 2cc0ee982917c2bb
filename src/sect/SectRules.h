#pragma once
#include "config/Sect.h"
#include "state/Counters.h"

// Life in a sect. Each action checks everything, then changes and saves all of it at once.
// A text that comes back is the reason for a refusal, unless it says otherwise; empty: it was done.
namespace sect {

constexpr int kSmiths = 6, kImmortals = 11;            // sects with rules of their own
constexpr int kTopPost = 5;
int own();                                             // the player's sect; 0 none
int post();                                            // there, from 0
std::string postName(int post);

// ---- Joining and leaving. Points, reputation and post stay with each sect.
bool hasAscended();
std::string whyNotJoin(int zmid);                      // the smiths' token aside
bool hasSmithsToken();
std::string join(int zmid);
std::string leave();                                   // what a finished chore brought, in words; bounties are lost
int reputationAfterResigning();                        // what the posts had cost, whatever is there unspent
std::string resign();                                  // leaves without a post, with that reputation
bool hasHigherPost();                                  // the immortals have none to strive for
bool canRise();                                        // to the next post
bool postWaits();
std::string promote();

// ---- Donations and salary
enum class Donation { Copper = DayCounter::CopperDonations, Advert = DayCounter::AdvertDonations };
constexpr int kDonationsADay = 5, kDonatedCopper = 2000, kCopperInHand = 3000;
constexpr int worthOf(Donation kind) { return kind == Donation::Copper ? 100 : 200; }  // points, and as much reputation
int donationsLeft(Donation kind);
std::string whyNotDonate(Donation kind);
void donate(Donation kind);                            // once it is allowed, and the advert watched
inline const std::string kSalary = "1:3000,3:10";
bool salaryWaits();
std::string drawSalary();

// ---- Bounties: five are held at any time
constexpr int MAX_SHENGWANG_IN_TASK = 500, kBountiesADay = 15;
List<const zongmen_requst*> bounties();                // complete ones first; draws what is lacking
bool bountyWaits();
int bountyReputationToday();
int bountiesToday();
std::string handIn(int taskid);

// ---- Chores: one at a time, on the wall clock. Tabs count from 0.
inline int tabOf(const zongmen_assignment& chore) { return chore.type % 10; }
List<const zongmen_assignment*> choresOf(int tab);
const zongmen_assignment* nextLockedChore(int tab);    // the first whose materials are lacking
int postForMoreChores(int tab);                        // the next post that brings one; 0: none does
const zongmen_assignment* runningChore();
int choreSecondsLeft();
bool choreWaits();
void dropUnknownChore();
std::string startChore(int id);
std::string claimChore();                              // what it brought, in words; empty: nothing is due

// ---- Libraries
struct Offer {
    enum Kind { ShenTong = 1, XinFa = 2, Goods = 3 };
    int kind = 0, id = 0, points = 0, post = 0;
};
constexpr int kWenDaoShelf = 100;                      // the row of offers that all sects share
List<Offer> libraryOffers(int zmid, int kind);         // what he can take first, what he has last
List<Offer> wenDaoOffers();
bool isOwned(const Offer& offer);
std::string takeOffer(int zmid, const Offer& offer);
bool isWorthTaking(const Offer& offer);                // an art that he can pay, and has a slot for
bool libraryHelps();                                   // it has an offer worth taking
bool wenDaoHelps();
inline bool helps(const List<Offer>& offers) { return std::ranges::any_of(offers, isWorthTaking); }

constexpr int kStonesOfFragment = 10;
int breakUpWhiteFragments();                           // of the natal treasure, from level 51 and the first sword on: how many

}  // namespace sect
