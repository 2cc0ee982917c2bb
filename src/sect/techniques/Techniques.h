#pragma once
#include "engine/base/Containers.h"
#include "state/records/oneFu.h"

struct playSaveEquipGongFa;

// A divine ability or mind art of the sects, and how far the player is with it. What changes something saves it.
struct Technique {
    enum Kind { ShenTong = 1, XinFa = 2 };             // divine ability, mind art
    static constexpr int kTopLevel = 8;

    int kind = 0, id = 0;
    std::string name, icon;
    int quality = 0, xi = 0;                           // xi: element; 100 adds divine sense
    List<int> buffs;                                   // that its description speaks of
    List<int> rivals;                                  // while one of them is worn, it can't be put on
    List<int> needs;                                   // a mind art that lies mostly idle unless one of these is worn
    List<int> serves;                                  // the divine abilities of which one is enough for a mind art to do something; empty: those of its element

    Technique() = default;
    Technique(int kind, int id);

    bool learnt() const;
    bool worn() const;
    int level() const;                                 // 1 until it is trained
    int exp() const;
    int needExp() const;                               // 0 at the top
    int gathered() const;                              // exp, and what the training room has yet to credit
    bool ripe() const;                                 // has gathered another level, which it takes in the training room
    std::string describe(bool nextLevel = false) const;  // with its values
    std::string company() const;                       // names the arts that it needs, and its rivals
    std::string cooldown() const;                      // none for what never pauses
    List<std::string> valuesByLevel() const;           // of a mind art, as far as training leads
    void learn() const;
};

namespace techniques {

constexpr int kMostShenTong = 4, kMostXinFa = 6, kMostTalismans = 2;

List<Technique> learntOf(int kind, int xi);            // worn ones first, then by quality; xi 0: all
std::string questionBefore(const Technique& art);      // what he has to agree to before that is taken off; mostly empty
std::string toggle(const Technique& art);              // puts it on or takes it off: what to tell, if anything
int nextToWear(int kind);                              // the best that he has learnt for a free slot; 0: none
int nextTalisman();                                    // an idle one for a free slot; 0: none
inline bool canWearMore() { return nextToWear(Technique::ShenTong) || nextToWear(Technique::XinFa) || nextTalisman(); }
bool talismanWaits();                                  // a slot is free, and he owns all that one more takes
bool hasRoom(int kind);                                // he has learnt fewer than he can wear
void dropLostTalisman();                               // one that is worn but gone, or without a core rune

// ---- Loadouts, from 1: copies of what is worn
playSaveEquipGongFa wornNow();
void storeLoadout(int number);
bool loadLoadout(int number);                          // false: there is none

// ---- The training room. Time counts while the game is closed, and is credited when asked.
std::optional<Technique> inTraining();
int trainingSpeed();                                   // experience a second
std::string untilPerfect(const Technique& art);        // how long it takes in that room, and that nothing gathers then; none for a perfect one
void train(const Technique& art);                      // an empty one stops it
bool bankTraining();                                   // whole seconds until now, at the speed of now; false: none to count
void creditTraining();                                 // the same, and one level at most
std::optional<Technique> nextToTrain();                // once the room is empty, or its art perfect: a worn one, if any can still rise
bool trainingWaits();                                  // a credit brings a level, or the room could train another

}  // namespace techniques
