#pragma once
#include <string>

class Figure;

// How a hero looks stands in assets/art/cast/heroes.txt and nowhere else.
std::string heroFigure(int heroid);    // name of his figure there
std::string heroModelOf(int hero);     // the template that carries his figure in a battle
void dressAsHero(Figure& figure, int heroid, int dress = 0);  // dress: the number of a skin; 0 = his usual one

// Some heroes have a second form, which they take on in battle. showHeroForm leaves a figure alone that shows another hero.
bool hasSecondForm(int heroid);
void showHeroForm(Figure& figure, int heroid, bool second);
