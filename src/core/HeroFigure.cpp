#include "core/HeroFigure.h"
#include "engine/draw/Figure.h"
#include "engine/draw/figure/Cast.h"

static std::string secondForm(int heroid) { return heroFigure(heroid) + "_form2"; }

std::string heroFigure(int heroid) { return "hero" + std::to_string(heroid); }

bool hasSecondForm(int heroid) { return figures::Cast::all().lists(secondForm(heroid)); }

void dressAsHero(Figure& figure, int heroid, int dress) {
    figure.figure = heroFigure(heroid);
    figure.skin = dress ? std::to_string(dress) : "";
    figure.prepare(figure.figure);
    if (hasSecondForm(heroid)) figure.prepare(secondForm(heroid));
}

void showHeroForm(Figure& figure, int heroid, bool second) {
    const std::string first = heroFigure(heroid), other = secondForm(heroid);
    if (figure.figure == first || figure.figure == other) figure.figure = second ? other : first;
}
