#pragma once
#include "engine/base/Containers.h"
#include "state/records/oneFu.h"

struct playSaveEquipGongFa;

// A divine ability or mind art of the sects, with what the player has reached in it. What changes something saves it.
struct Technique {
    enum Kind { ShenTong = 1, XinFa = 2 };             // divine ability, mind art
    static constexpr int kTopLevel = 8;                // of mastery, from 1

    int kind = 0, id = 0;                              // id: row of zongmen_shentong_dic or zongmen_xinfa_dic
    std::string name, icon;
    int quality = 0;                                   // grade, 1 to 4
    int xi = 0;                                        // element, 1 to 6; 100: a mind art for divine sense
    List<int> buffs;                                   // those that its description names
    List<int> rivals;                                  // arts that can't be worn together with it
    List<int> needs;                                   // mind arts: unless one of these is worn, too, it does next to nothing

    Technique() = default;
    Technique(int kind, int id);

    bool learnt() const;
    bool worn() const;
    int level() const;                                 // 1 until it is trained
    int exp() const;                                   // experience towards the next level
    int needExp() const;                               // what the next level takes; 0 on the top level
    int gathered() const;                              // exp(), and what the training room has not credited yet
    bool ripe() const;                                 // has enough for the next level, which the training room gives
    std::string describe(bool nextLevel = false) const;  // what it does, with the values of its level or the next one
    std::string company() const;                       // in words: the arts that it needs, and its rivals
    std::string cooldown() const;                      // in words; empty for a mind art and for what never pauses
    List<std::string> valuesByLevel() const;           // of a mind art, from level 1 to the top
    void learn() const;
};

namespace techniques {

constexpr int kMostShenTong = 4, kMostXinFa = 6, kMostTalismans = 2;  // worn at once

List<Technique> learntOf(int kind, int xi);            // worn ones first, then by quality; xi 0: of all elements
std::string questionBefore(const Technique& art);      // what he has to agree to before it is taken off; mostly empty
std::string toggle(const Technique& art);              // puts it on or takes it off: what to tell, if anything
int nextToWear(int kind);                              // the id of the best that he has learnt for a free slot; 0: none
int nextTalisman();                                    // onlyId of one that isn't worn, for a free slot; 0: none
inline bool canWearMore() { return nextToWear(Technique::ShenTong) || nextToWear(Technique::XinFa) || nextTalisman(); }
bool talismanWaits();                                  // a slot is free, and he has the materials to make one more
bool hasRoom(int kind);                                // he has learnt fewer than he can wear
void dropLostTalisman();                               // takes off one that no longer exists or has no core rune; at most one a call

// ---- Loadouts: stored copies of what is worn, numbered from 1
playSaveEquipGongFa wornNow();
void storeLoadout(int number);
bool loadLoadout(int number);                          // puts that one on; false: there is none

// ---- The training room. One art gains experience, also while the game is closed; bankTraining() credits what has gathered.
std::optional<Technique> inTraining();
int trainingSpeed();                                   // experience a second
std::string untilPerfect(const Technique& art);        // in words: how long until its top level; empty: it has that
void train(const Technique& art);                      // an empty one stops it
bool bankTraining();                                   // credits the seconds since the last time, at the present speed; false: there was nothing to credit
void creditTraining();                                 // the same, and then raises the art by one level if it has enough
std::optional<Technique> nextToTrain();                // when the room is empty or its art perfect: another that can rise, worn ones first
bool trainingWaits();                                  // its art can rise now, or the room could train another

}  // namespace techniques
