#pragma once
#include "config/Spirits.h"
#include "state/records/qiLingDB.h"
#include "state/records/zhuangbeiLV.h"
#include "state/service/Wallet.h"

// Weapon spirits (qiLing), and what is done with them. What returns false has changed nothing; when the player can't pay, a tip
// has told him. `lv` is a spirit's level, `maxlv` the cap that its breakthroughs have reached.
namespace spirits {

using Spirit = Shared<QILingData>;
enum QiLingQuality : int { REN = 1, Di, Tian };        // from the lowest to the best
enum class Trial : uint8_t { ShengLian, HuaXing };     // refining and transformation, both won in the tap game
constexpr int kIncense = 980;                          // item that recruits a spirit, as many as `qiLingRand` says, with so many endless tiles:
constexpr int kTilesToRecruit = 100;                   // the texts of QiLingDongFuUI name this, kTrialLevel and the wait of retryAt()
constexpr int kTrialLevel = 50;                        // the level from which a spirit may try both trials
constexpr int kLevelsABreakthrough = 10;               // so much higher is its cap after each

List<Spirit> all();                                    // in the order recruited
const qiLing& rowOf(const QILingData& spirit);
int getRealQuality(const QILingData& spirit);          // a QiLingQuality, raised by refining
int getMaxLv(const QILingData& spirit);                // the highest level at its quality
int getBreakMaxLv(const QILingData& spirit);           // the level at which the next breakthrough is due
std::string pictureOf(const QILingData& spirit);       // this, its head and its name are those of its new form, once it is transformed
std::string headOf(const QILingData& spirit);
std::string nameOf(const QILingData& spirit);
std::string qualityName(const QILingData& spirit);
std::string badgeOf(const QILingData& spirit);         // the picture behind the name of its quality
std::string worthOfQuality(int type);                  // words: the most that a spirit of this quality gives, at level 1 and at kTrialLevel
std::string describe(const qiLingAttr& power, int maxlv);  // its text, with the values that it has at this cap
std::string asItStands(const qiLingAttr& power);       // words: how much the player has now of what the power depends on; empty for most

bool affords(const Cost& cost);                        // false: a tip has told what is lacking
Spirit recruit();                                      // the new spirit; none: a tip has told why
bool breakthroughDue(const QILingData& spirit);        // it gains no level before that
Cost getNeedCost(const QILingData& spirit);            // of the next level or breakthrough; free at its highest level
bool levelUp(QILingData& spirit);
bool breakThrough(QILingData& spirit);
int getTuPoStory(const QILingData& spirit);            // first step of the dialogue after its last breakthrough
List<const qiLingAttr*> powersToChoose(const QILingData& spirit);  // none before its first breakthrough, or once it has one
bool choosePower(QILingData& spirit, int power);
List<Shared<zhuangbeiLV>> freeRings();                 // the best first
bool resonate(QILingData& spirit, int ringOnlyId);     // from now on it helps while this ring is worn

bool isOpen(const QILingData& spirit, Trial trial);    // it has the level, and can still win something
Cost costOf(const QILingData& spirit, Trial trial);    // paid when it is won
double retryAt(const QILingData& spirit, Trial trial); // UTC ms: ten minutes after the last loss
bool mustWait(const QILingData& spirit, Trial trial);
int scoreOfTap(float age);                             // 0 to 2, by the seconds that the tapped point has been there
void lose(QILingData& spirit, Trial trial);            // notes a lost game
bool refine(QILingData& spirit);                       // after a won game: pays, and raises its quality
bool transform(QILingData& spirit, const List<int>& story);  // the same for its new form; story: the steps taken in its dialogue

}  // namespace spirits
