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
    Arena(int stage, const std::function<Vec2(int monster)>& placeOf);  // without placeOf there are no monsters
    charStatus& hero() const;
    void forgetSkills();               // the hero casts nothing

    bool rests = false;                // the hero stays where he is
    void play(double seconds);
    void putBack();                    // monsters that were thrown back or pulled
    double healed = 0;                 // shares of its hit points that the hero has won back
    void watch();                      // the next three tell what has happened since this
    bool enemyWasReached() const;      // hurt, or got a buff
    bool somethingHappened() const;    // that, or the hero was healed, moved or strengthened
    enum State { Marked, Frozen, Moved, Shield, Speed, Untouchable };
    List<double> state() const;        // by State: how many monsters are so, then the hero's shield, speed and untouchability
    void playUntilSomethingHappens(double longest);  // throws when nothing does

    // Sends the monsters away and waits for what was made since forgetSkills to go back to its pool; throws when some
    // of it stays. One of a kind may stay on the hero.
    void expectNothingLeft();

private:
    void frame();
    std::map<std::string, int> inUse() const;

    List<Ref<Object>> monsters;
    List<Vec2> places;
    std::map<std::string, int> usedBefore;
    double damageBefore = 0;
    std::string valuesBefore;
    bool helped = false;
    int frames = 0;
};

void prepareMode(const stage& row);                    // tells the battle what the screen of its mode does
std::string valuesOf(const charStatus& hero);          // all that a perk or weapon may raise, to compare

// What a hero does to monsters and to himself in a while, by what `prepare` gives him alone; to compare by `differ`.
List<double> workIn(const std::function<void(Arena&)>& prepare);
bool differ(const List<double>& one, const List<double>& other);
