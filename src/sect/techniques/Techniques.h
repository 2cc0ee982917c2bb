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
    List<int> buffs;                                   // named in its description
    List<int> rivals;                                  // arts that can't be worn together with it
    List<int> needs;                                   // mind arts: unless one of these is worn, too, it does next to nothing
    List<int> serves;                                  // the divine abilities that a mind art strengthens; empty: all of its element

    Technique() = default;
    Technique(int kind, int id);

    bool learnt() const;
    bool worn() const;
    int level() const;                                 // 1 until it is trained
    int exp() const;
    int needExp() const;                               // 0 at the top
    int gathered() const;                              // exp, with what the training room has not credited yet
    bool ripe() const;                                 // has enough for the next level, which the training room gives
    std::string describe(bool nextLevel = false) const;  // with its values
    std::string company() const;                       // in words: the arts that it needs, and its rivals
    std::string cooldown() const;                      // none for what never pauses
    List<std::string> valuesByLevel() const;           // of a mind art, as far as training leads
    void learn() const;
};

namespace techniques {

constexpr int kMostShenTong = 4, kMostXinFa = 6, kMostTalismans = 2;

List<Technique> learntOf(int kind, int xi);            // worn ones first, then by quality; xi 0: all
std::string questionBefore(const Technique& art);      // what he has to agree to before it is taken off; mostly empty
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
std::string untilPerfect(const Technique& art);        // in words: how long until its top level; empty: it has that
void train(const Technique& art);                      // an empty one stops it
bool bankTraining();                                   // credits all whole seconds so far, at the speed of now; false: there are none
void creditTraining();                                 // the same, and then raises it by one level at most
std::optional<Technique> nextToTrain();                // when the room is empty or its art perfect: another that can rise, worn ones first
bool trainingWaits();                                  // its art can rise now, or the room could train another

}  // namespace techniques
