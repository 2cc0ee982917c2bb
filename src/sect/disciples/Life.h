#pragma once
#include "state/records/npcData.h"
#include "state/service/CaiLiaoCtrl.h"

// What the player does with a disciple. Each action checks everything, then changes and saves all of it at once.
// A text that comes back is the reason for a refusal; empty: it was done. "She" is the disciple, "he" the player. Arts are divine
// abilities and mind arts. Traits are her experiences and fate changes, rows of npc_buff.
namespace disciple {

// Favour: to see her details, to ask her into the cave, and for her to say yes.
constexpr int kFavourForDetails = 600, kFavourToInvite = 1800, kFavourToMoveIn = 7000;
constexpr int kAbilitySlots = 4, kMindArtSlots = 8;
constexpr int kForgetItem = 958;                       // one is paid to forget an art
constexpr int kFateItem = 33001, kFatePrice = 10;      // so many of the item buy new candidates for a fate change
constexpr int kCandidates = 3;
inline const std::string kNoGiftsLeft = "每日可以向NPC赠送4次";

// ---- Being looked at
void meet(npcInfo& npc);                               // draws what she still lacks: root, arts, traits, fate; a mortal gets a root alone
void dropSurplusTrait(npcInfo& npc);                   // the last fate change, if she has more than her realm allows; one a call
void dropSurplusArts(npcInfo& npc);                    // those without a slot
std::string howToLearn(const npcInfo& npc, bool divine);  // how she may get one more art; empty: she cannot
List<int> artsOf(const npcInfo& npc, bool divine);     // the special disciple's divine abilities are battle skills
int getHaoGanIndex(const npcInfo& npc);                // 1 indifferent, 2 friendly, 3 hostile
int64_t hitPoints(const npcInfo& npc);                 // as the hero's companion
Dict<int, int> traitSums(const npcInfo& npc);          // by attribute: the sum of what her traits add. Their second effects don't count

// ---- Talks
struct Talk {
    enum class Kind { Refused, Fate, Special, Chat } kind = Kind::Refused;  // Special: with the special disciple
    int story = 0;                                     // the dialogue; of a chat: its event (eventTable)
    std::string refusal;
};
Talk nextTalk(npcInfo& npc);                           // changes nothing yet
// Once he heard it to its end: what to tell him. choice: his last, from 0; -1: none. That a story of her fate was played is noted by
// the dialogue itself.
std::string finishTalk(npcInfo& npc, const Talk& talk, int choice);

// ---- Gifts, pills and fruit
struct Gift {                                          // what came of a gift
    std::string refusal;
    int favour = 0;                                    // gained; below 0: lost
    int story = 0;                                     // her thanks: a conversation of the special disciple, else an event
};
List<needCaiLiao> giftsFor(const npcInfo& npc, bool pills);  // from the bag, what suits her best first; else than pills: presents
// How a gift suits her. Presents are always right. Of pills only those of her own realm please her: Right, or Idle if they work on the
// hero alone. Weak ones are of a lower realm. Useless ones are of a higher one, and are wasted.
enum class Fit : uint8_t { Right, Idle, Weak, Useless };
Fit fitOf(const npcInfo& npc, int gift);
Gift give(npcInfo& npc, int item);

constexpr int kSkillFruit = 922;                       // teaches a divine ability to a disciple who has none
List<needCaiLiao> foodFor(const npcInfo& npc);         // from the store of the open cave, else from the bag
bool leavesFoodInBag(const npcInfo& npc);              // the bag holds food for her that the open cave, which feeds from its store, can't give
bool suits(const npcInfo& npc, int item);              // her realm allows it
int mostAtOnce(const needCaiLiao& food);               // how many of them she can be fed in one go
std::string feed(npcInfo& npc, int item, int count);
bool eatSkillGuo922(npcInfo& npc);                     // what kSkillFruit does; false: she has a divine ability already
void TupoLevel(npcInfo& npc, int maxLv);               // lifts her into the realm that begins there

// ---- Growing
int64_t needOf(const npcInfo& npc);                    // cultivation for the next level
std::optional<float> cultivationSpeed(const npcInfo& npc);  // cultivation a minute; none without a room of her own in the cave
void practise(npcInfo& npc);                           // in her own room: credits the whole minutes of the real clock since the last time
bool canBreakThrough(const npcInfo& npc);
bool risesInCave(const npcInfo& npc);                  // she lives there, can break through, and lets him see to it
bool someoneRises();                                   // one of them
std::string breakThrough(npcInfo& npc);                // by one level; mortals and those on trial are for canBreakThrough() to hold back
std::string forget(npcInfo& npc, int art);             // for kForgetItem

// ---- Replacing a fate change. Candidates are bought, and stay until one is taken or the old trait is kept. Slots count from 0.
std::string buyCandidates(npcInfo& npc, int slot);     // in place of those that wait; two can be the same
List<int> candidatesOf(const npcInfo& npc, int slot);  // those that wait for the choice
void settleFate(npcInfo& npc, int slot, int chosen);   // a candidate's trait; 0 keeps the old one

// ---- At the hero's side
int favourToFight(const npcInfo& npc);                 // that she must have for him
bool toggleFight(npcInfo& npc);                        // false: she refuses. Whoever fought before steps back

// ---- The cave
std::string whyNotInvite(const npcInfo& npc);          // doesn't look at her favour
std::string moveIn(const Shared<npcInfo>& npc);
void sendAway(const Shared<npcInfo>& npc);             // a personal disciple is gone for good
std::string openJobs(const npcInfo& npc);              // a line of text for each building where she would leave work unfinished
// Takes a candidate into the cave; the others who came with her leave. False: she was taken before. advanced: of the high recruitment.
bool recruit(const Shared<npcInfo>& candidate, bool advanced);

}  // namespace disciple
