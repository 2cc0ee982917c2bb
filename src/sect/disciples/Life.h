#pragma once
#include "state/records/npcData.h"
#include "state/service/CaiLiaoCtrl.h"

// What the player does with a disciple. Each action checks everything, then changes and saves all of it at once.
// A text that comes back is the reason for a refusal; empty: it was done.
namespace disciple {

constexpr int kFavourForDetails = 600, kFavourToInvite = 1800, kFavourToMoveIn = 7000;
constexpr int kAbilitySlots = 4, kMindArtSlots = 8;
constexpr int kForgetItem = 958, kFateItem = 33001, kFatePrice = 10, kCandidates = 3;
inline const std::string kNoGiftsLeft = "每日可以向NPC赠送4次";

// ---- Being looked at
void meet(npcInfo& npc);                               // draws what she still lacks: root, arts, traits, fate
void dropSurplusTrait(npcInfo& npc);                   // one fate change beyond what her realm allows
void dropSurplusArts(npcInfo& npc);                    // those without a slot
std::string howToLearn(const npcInfo& npc, bool divine);  // how she may get one more art; empty: she cannot
List<int> artsOf(const npcInfo& npc, bool divine);     // the special disciple's divine abilities are battle skills
int getHaoGanIndex(const npcInfo& npc);                // 1 indifferent, 2 friendly, 3 hostile
int64_t hitPoints(const npcInfo& npc);                 // as a companion
Dict<int, int> traitSums(const npcInfo& npc);          // by attribute: the first effect of each trait

// ---- Talks
struct Talk {
    enum class Kind { Refused, Fate, Special, Chat } kind = Kind::Refused;
    int story = 0;                                     // of a chat: its event
    std::string refusal;
};
Talk nextTalk(npcInfo& npc);
std::string finishTalk(npcInfo& npc, const Talk& talk, int choice);  // once it was heard to its end: what to tell

// ---- Gifts, pills and fruit
struct Gift {
    std::string refusal;
    int favour = 0;
    int story = 0;                                     // her thanks: a conversation of the special disciple, else an event
};
List<needCaiLiao> giftsFor(const npcInfo& npc, bool pills);
// Only the pills of her own realm please her, also those that work on the hero alone; those of a higher one are wasted.
enum class Fit : uint8_t { Right, Idle, Weak, Useless };
Fit fitOf(const npcInfo& npc, int gift);
Gift give(npcInfo& npc, int item);

constexpr int kSkillFruit = 922;
List<needCaiLiao> foodFor(const npcInfo& npc);         // from the store of the open cave, else from the bag
bool leavesFoodInBag(const npcInfo& npc);             // the open cave feeds from its store alone
bool suits(const npcInfo& npc, int item);              // her realm allows it
int mostAtOnce(const needCaiLiao& food);
std::string feed(npcInfo& npc, int item, int count);
bool eatSkillGuo922(npcInfo& npc);                     // false: she has a divine ability already
void TupoLevel(npcInfo& npc, int maxLv);               // lifts her into the realm that begins there

// ---- Growing
int64_t needOf(const npcInfo& npc);                    // cultivation for the next level
std::optional<float> cultivationSpeed(const npcInfo& npc);  // a minute; none without a room of her own in the cave
void practise(npcInfo& npc);                           // in her own room: credits the whole minutes of the real clock since the last time
bool canBreakThrough(const npcInfo& npc);
bool risesInCave(const npcInfo& npc);                  // she lives there, can break through, and lets him see to it
bool someoneRises();
std::string breakThrough(npcInfo& npc);                // by one level
std::string forget(npcInfo& npc, int art);

// ---- Changing a fate: candidates are bought, and stay until one is taken or the old trait is kept
std::string buyCandidates(npcInfo& npc, int slot);     // in place of those that wait
List<int> candidatesOf(const npcInfo& npc, int slot);  // those that wait for the choice
void settleFate(npcInfo& npc, int slot, int chosen);   // a candidate's trait; 0 keeps the old one

// ---- At the hero's side
int favourToFight(const npcInfo& npc);
bool toggleFight(npcInfo& npc);                        // false: she refuses. Whoever fought before steps back

// ---- The cave
std::string whyNotInvite(const npcInfo& npc);          // her favour aside
std::string moveIn(const Shared<npcInfo>& npc);
void sendAway(const Shared<npcInfo>& npc);             // a personal disciple is gone for good
std::string openJobs(const npcInfo& npc);              // a line for each building where she leaves one
bool recruit(const Shared<npcInfo>& candidate, bool advanced);  // those who came with her leave. False: she was taken before

}  // namespace disciple
