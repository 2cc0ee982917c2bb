#pragma once
#include "config/Sect.h"
#include "state/Counters.h"
#include "state/Sect.h"

// Life in a sect. Each action checks everything, then changes and saves all of it at once.
// A text that comes back is the reason for a refusal, unless its function says otherwise; empty: it was done.
// "He" is the player. Points are the sect's contribution points, with which he pays there; zmid is a sect's id.
namespace sect {

constexpr int kSmiths = 6;                             // the sect that asks for a token. The other with rules of its own: kImmortals
constexpr int kTopPost = 5;                            // posts count from 0
int own();                                             // the player's sect; 0: none
int post();                                            // his post there
std::string postName(int post);

// ---- Joining and leaving. Points, reputation and post stay with each sect.
bool hasAscended();                                    // only then do the immortals take him
std::string whyNotJoin(int zmid);                      // doesn't ask for the smiths' token: their refusal is a talk
bool hasSmithsToken();                                 // without this item the smiths turn him away
std::string join(int zmid);
std::string leave();                                   // what a finished chore brought, in words; bounties are lost
int reputationAfterResigning();                        // what his posts had cost; reputation that he had not spent is lost
std::string resign();                                  // the same as leave(), but without a post and with that reputation
bool hasHigherPost();                                  // the immortals have none to strive for
bool canRise();                                        // he has the reputation for the next post
bool postWaits();                                      // there is one, and he has the reputation for it
std::string promote();                                 // by one post

// ---- Donations and salary
enum class Donation { Copper = DayCounter::CopperDonations, Advert = DayCounter::AdvertDonations };
constexpr int kDonationsADay = 5;                      // of each kind
constexpr int kDonatedCopper = 2000, kCopperInHand = 3000;  // who gives the first must hold the second
constexpr int worthOf(Donation kind) { return kind == Donation::Copper ? 100 : 200; }  // points, and as much reputation
int donationsLeft(Donation kind);                      // today
std::string whyNotDonate(Donation kind);
void donate(Donation kind);                            // once it is allowed, and the advert watched
inline const std::string kSalary = "1:3000,3:10";      // a day: copper and stamina
bool salaryWaits();                                    // today's
std::string drawSalary();

// ---- Bounties: five are held at any time
constexpr int MAX_SHENGWANG_IN_TASK = 500;             // reputation that a day's bounties bring at most
constexpr int kBountiesADay = 15;                      // that can be handed in
List<const zongmen_requst*> bounties();                // complete ones first; draws what is lacking
bool bountyWaits();                                    // one is complete
int bountyReputationToday();
int bountiesToday();                                   // handed in
std::string handIn(int taskid);                        // takes the reward of a complete one: points and reputation

// ---- Chores: one at a time, on the wall clock. Tabs count from 0.
inline int tabOf(const zongmen_assignment& chore) { return chore.type % 10; }
List<const zongmen_assignment*> choresOf(int tab);
const zongmen_assignment* nextLockedChore(int tab);    // the first whose materials are lacking, whatever its post
int postForMoreChores(int tab);                        // the next post that brings one; 0: none does
const zongmen_assignment* runningChore();
int choreSecondsLeft();
bool choreWaits();                                     // it is finished and not claimed
void dropUnknownChore();                               // one that the table no longer has
std::string startChore(int id);
std::string claimChore();                              // what it brought, in words; empty: nothing is due

// ---- Libraries
struct Offer {
    enum Kind { ShenTong = 1, XinFa = 2, Goods = 3 };  // divine ability, mind art, item
    int kind = 0;
    int id = 0;                                        // of the art or item
    int points = 0;                                    // price
    int post = 0;                                      // that it needs
};
constexpr int kWenDaoShelf = 100;                      // row of the offers that all sects share, in a hall of their own
List<Offer> libraryOffers(int zmid, int kind);         // what he can take first, what he has last
List<Offer> wenDaoOffers();                            // those of the shared row, in the same order, with all that he has
bool isOwned(const Offer& offer);
std::string takeOffer(int zmid, const Offer& offer);
bool isWorthTaking(const Offer& offer);                // an art that he can pay, and has a slot for; none while the guide leads
bool libraryHelps();                                   // it has an offer worth taking
bool wenDaoHelps();
inline bool helps(const List<Offer>& offers) { return std::ranges::any_of(offers, isWorthTaking); }

// As he enters the sect: turns white fragments of the natal treasure into experience for it and spirit stones, from level 51 and the
// first sword on. Gives how many there were.
int breakUpWhiteFragments();
constexpr int kStonesOfFragment = 10;                  // for each

}  // namespace sect
