#pragma once
#include "config/Heroes.h"
#include "state/GameRuning.h"

// Which hero and which first treasure go into battle, what they cost, how the hero looks. Nothing here saves.

int chosenHero();                                      // for the next battle, or who fought last: perhaps a hero whom the player only tried

// ---- Prices. Some heroes are only found, some belong to no shop yet.
struct HeroPrice {
    enum Kind { Copper, Tiles, Locked, Never } kind = Copper;
    int amount = 0;
    std::string_view icon() const;                     // of what he is paid with
    std::string words() const;         // on its button: the amount, or where else the hero comes from
};
HeroPrice priceOf(const heroInfo& hero);
std::string whereToFind(const heroInfo& hero);         // of a hero who isn't sold: the places that the tip of his charm names

// What the player is told when he can't buy; empty: bought. What he owns already can't be bought again.
std::string buyHero(GameRuning& game, int id);
std::string buySkill(GameRuning& game, int id);

// While the player fights as a first form: an advanced one that he owns or can buy with his copper. Null: none.
const heroInfo* heroToChoose(const GameRuning& game);

// ---- Forms of one hero: 0 is the first one, the others are its advanced forms
bool isOpenMingZuo(int heroid);                        // has constellations
bool isFullMingZuo(const GameRuning& game, int heroid);
int formsOf(const GameRuning& game, const heroInfo& hero);  // that can be chosen while this hero is; 0: none but itself
int formAt(const heroInfo& hero, int index);           // hero id

// ---- Looks. A skin is an item; its number is at the end of its `cangkuname`.
bool checkSkinItem(int heroid);                        // owns one
List<int> getSkinList(int heroid);
bool canChangeSkin(const GameRuning& game, int heroid);
std::string changeSkin(GameRuning& game, int heroid);  // to the next one, at last the first look; a word when he may not
std::string skinSuffix(const GameRuning& game, int heroid);  // "_2"; empty: the first look
std::string getHeroUIArmature(int heroid);             // template of the figure for screens, without a skin
// Both figures take the place of all that stood below the parent. The home screen gives them a scale of 95.
Object* makeHeroFigure(const GameRuning& game, int heroid, Object& parent, Vec2 place, float scale);
Object* makeFigure(const std::string& name, Object& parent, Vec2 place, float scale);  // null when there is no such template

std::string fullName(const heroInfo& hero);            // with what marks heroes that can't be bought
std::string describe(const GameRuning& game, const skillConfig& skill);  // with the numbers of the level that he has

// ---- The treasures that a battle can begin with. A natal sword may put a sect art in place of the first.
List<int> startingTreasures(const GameRuning& game);
constexpr int kFirstTreasure = 3;
