#pragma once
#include "config/Spirits.h"
#include "state/records/qiLingDB.h"
#include "state/records/zhuangbeiLV.h"
#include "state/service/Wallet.h"

// Weapon spirits (qiLing). What returns false has changed nothing; a price that can't be paid is told by a tip.
namespace spirits {

using Spirit = Shared<QILingData>;
enum QiLingQuality : int { REN = 1, Di, Tian };
enum class Trial : uint8_t { ShengLian, HuaXing };     // refining and transformation, both won in the tap game
constexpr int kIncense = 980, kTilesToRecruit = 100, kTrialLevel = 50, kLevelsABreakthrough = 10;

List<Spirit> all();                                    // in the order recruited
const qiLing& rowOf(const QILingData& spirit);
int getRealQuality(const QILingData& spirit);
int getMaxLv(const QILingData& spirit);                // of its quality
int getBreakMaxLv(const QILingData& spirit);           // reached by breakthroughs
std::string pictureOf(const QILingData& spirit);
std::string headOf(const QILingData& spirit);
std::string nameOf(const QILingData& spirit);          // that of its new form, once it is transformed
std::string qualityName(const QILingData& spirit);
std::string badgeOf(const QILingData& spirit);         // the picture behind the name of its quality
std::string worthOfQuality(int type);                  // the most that a spirit called at this quality brings, as it wakes and at kTrialLevel
std::string describe(const qiLingAttr& power, int maxlv);
std::string asItStands(const qiLingAttr& power);       // how much the player has now of what the power goes by, if that has a threshold

bool affords(const Cost& cost);                        // or a tip tells what is lacking
Spirit recruit();                                      // none: a tip has told why
bool breakthroughDue(const QILingData& spirit);
Cost getNeedCost(const QILingData& spirit);            // of the next level or breakthrough; free at its highest level
bool levelUp(QILingData& spirit);
bool breakThrough(QILingData& spirit);
int getTuPoStory(const QILingData& spirit);
List<const qiLingAttr*> powersToChoose(const QILingData& spirit);  // none before its first breakthrough, or once it has one
bool choosePower(QILingData& spirit, int power);
List<Shared<zhuangbeiLV>> freeRings();                 // the best first
bool resonate(QILingData& spirit, int ringOnlyId);

bool isOpen(const QILingData& spirit, Trial trial);    // there is something to win
Cost costOf(const QILingData& spirit, Trial trial);
double retryAt(const QILingData& spirit, Trial trial); // UTC milliseconds
bool mustWait(const QILingData& spirit, Trial trial);
int scoreOfTap(float age);                             // of a point that is so many seconds old
void lose(QILingData& spirit, Trial trial);
bool refine(QILingData& spirit);
bool transform(QILingData& spirit, const List<int>& story);  // story: the steps of its dialogue that were taken

}  // namespace spirits
