#pragma once
#include "config/Heroes.h"
#include "state/GameRuning.h"

// Which hero and which first treasure go into battle, what they cost, how the hero looks. Who changes something here saves the player.

int chosenHero();                                      // id of who fights next or fought last, perhaps only on trial

// ---- Prices
struct HeroPrice {
    enum Kind { Copper, Tiles, Locked, Never } kind = Copper;  // Locked: not sold, but has a button with a lock. Never: has none
    int amount = 0;                                    // 0: not sold
    std::string_view icon() const;                     // on the button: what he is paid with, or a lock
    std::string words() const;                         // on the button: the amount, or that he is put together from fragments
};
HeroPrice priceOf(const heroInfo& hero);
std::string whereToFind(const heroInfo& hero);         // of a hero who isn't sold: the places that the tip of his charm names

// Each returns what the player is told when he can't buy; empty: bought. What he owns already can't be bought again.
std::string buyHero(GameRuning& game, int id);
std::string buySkill(GameRuning& game, int id);        // a treasure

// While the player fights as a first form: an advanced one that he owns or can buy with his copper; those sold for copper win nearly
// every battle. Null: none.
const heroInfo* heroToChoose(const GameRuning& game);

// ---- Forms of one hero: 0 is the first one, the others are its advanced forms
bool isOpenMingZuo(int heroid);                        // has constellations
bool isFullMingZuo(const GameRuning& game, int heroid);  // has all points of them
int formsOf(const GameRuning& game, const heroInfo& hero);  // how many his screen offers, his own among them; 0: no choice
int formAt(const heroInfo& hero, int index);           // hero id

// ---- Looks. A skin is an item; its number is at the end of its `cangkuname`.
bool checkSkinItem(int heroid);                        // owns one
List<int> getSkinList(int heroid);                     // numbers of the skins owned
bool canChangeSkin(const GameRuning& game, int heroid);  // home shows the button for it
std::string changeSkin(GameRuning& game, int heroid);  // to the next one in a circle; returns why not, empty: done
std::string skinSuffix(const GameRuning& game, int heroid);  // "_2"; empty: the first look
std::string getHeroUIArmature(int heroid);             // template of the figure for screens, without a skin
// Both put a figure below the parent, in place of all that was there.
Object* makeHeroFigure(const GameRuning& game, int heroid, Object& parent, Vec2 place, float scale);
Object* makeFigure(const std::string& name, Object& parent, Vec2 place, float scale);  // null when there is no such template

std::string fullName(const heroInfo& hero);            // with " (专属)" behind the name of some heroes who aren't sold
std::string describe(const GameRuning& game, const skillConfig& skill);  // with the figures of the player's level in it

// ---- The treasures that a battle can begin with, by skill id. The natal sword worn may put a sect art in place of the first.
List<int> startingTreasures(const GameRuning& game);
constexpr int kFirstTreasure = 3;
