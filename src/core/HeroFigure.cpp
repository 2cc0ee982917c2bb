/*
 * Turns a hero's number into the names of his figure, his second form and his battle template, and
 * puts them on a Figure. A figure is dressed first; after that showHeroForm only swaps its name
 * between the two forms.
 */
#include "core/HeroFigure.h"
#include "engine/draw/Figure.h"
#include "engine/draw/figure/Cast.h"

static std::string secondForm(int heroid) { return heroFigure(heroid) + "_form2"; }

std::string heroFigure(int heroid) { return "hero" + std::to_string(heroid); }

bool hasSecondForm(int heroid) { return figures::Cast::all().lists(secondForm(heroid)); }

void dressAsHero(Figure& figure, int heroid, int dress) {
    figure.figure = heroFigure(heroid);
    // Dress 3 gives the skin named "3".
    figure.skin = dress ? std::to_string(dress) : "";
    figure.prepare(figure.figure);
    // The second form is prepared along with the first, ahead of a change in battle.
    if (hasSecondForm(heroid)) figure.prepare(secondForm(heroid));
}

void showHeroForm(Figure& figure, int heroid, bool second) {
    const std::string first = heroFigure(heroid), other = secondForm(heroid);
    if (figure.figure == first || figure.figure == other) figure.figure = second ? other : first;
}

std::string heroModelOf(int hero) {
    // Numbers that break the naming rule come first and need no entry in the list below. So 8788
    // gives Armature_hero8777, 6 gives Armature_hero6 by the list, and 5, which is in neither,
    // gives Armature_playerMan.
    switch (hero) {
        case 2: return "Armature_playeWoMenNew";
        case 3: return "Armature3";
        case 4: return "ArmatureNew4";
        case 7: return "Armature_hero5";
        case 131: return "Armature_hero13";
        case 8343: return "Armature8343";
        case 8788: case 8789: case 8790: case 8791: case 8792: return "Armature_hero8777";
        case 8991: return "Armature_hero8780";
    }
    // Heroes with a template named by their id: a new one of that kind is entered here. All others share one.
    static const List<int> own = {6,    8,    9,    10,   11,   13,   14,   15,   16,   17,   18,   19,   20,   8100, 8101, 8344, 8630, 8755,
                                  8766, 8777, 8778, 8779, 8780, 8781, 8782, 8783, 8784, 8785, 8985, 8986, 8988, 8989, 8990, 8992, 8993, 8994,
                                  8995, 8996, 8997};
    return own.contains(hero) ? "Armature_hero" + std::to_string(hero) : "Armature_playerMan";
}
