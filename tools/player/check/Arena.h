#pragma once
#include "engine/object/Object.h"
#include <map>

class charStatus;
struct stage;

// A battle in which to try one thing: no waves and no offers, a hero who can't fall, and monsters around it that
// can't either.
class Arena {
public:
    Arena();                           // enters it with the player as he is
    Arena(int stage, const std::function<Vec2(int monster)>& placeOf);  // for each of 36, from 0; without placeOf there are no monsters
    charStatus& hero() const;
    void forgetSkills();               // the hero casts nothing

    bool rests = false;                // the hero stays where he is
    void play(double seconds);
    void putBack();                    // monsters that were thrown back or pulled return to their places
    double healed = 0;                 // hit points that the hero has won back so far; 1 = all that it can have
    void watch();                      // the next three tell what has happened since this
    bool enemyWasReached() const;      // hurt, or got a buff
    bool somethingHappened() const;    // that, or the hero was healed, moved or strengthened
    enum State { Marked, Frozen, Moved, Shield, Speed, Untouchable };
    // By State: how many monsters have a buff, are frozen, were moved; then the hero's shield, speed, and 1 if nothing can touch it.
    List<double> state() const;
    void playUntilSomethingHappens(double longest);  // throws when nothing does

    // Sends the monsters away and waits for what was made since forgetSkills to go back to its pool; throws when some
    // of it stays. One of a kind may stay on the hero.
    void expectNothingLeft();

private:
    void frame();
    std::map<std::string, int> inUse() const;          // things that each pool has given out, by template

    List<Ref<Object>> monsters;
    List<Vec2> places;                                 // of each monster: where it was put
    std::map<std::string, int> usedBefore;             // inUse() at the first forgetSkills
    double damageBefore = 0;                           // done until watch() was called
    std::string valuesBefore;                          // of the hero, at that moment
    bool helped = false;                               // since then it was healed or moved
    int frames = 0;                                    // played so far
};

void prepareMode(const stage& row);                    // tells the battle what the screen of its mode does
std::string valuesOf(const charStatus& hero);          // all that a perk or weapon may raise, to compare

// What a hero does to monsters and to himself in 48 s, by what `prepare` gives him alone: sums of Arena::state over that time, then
// damage and healing.
List<double> workIn(const std::function<void(Arena&)>& prepare);
bool differ(const List<double>& one, const List<double>& other);  // by more than chance alone would bring
