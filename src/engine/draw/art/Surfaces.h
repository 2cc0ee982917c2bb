#pragma once
#include "engine/draw/art/Sheet.h"

// The surfaces that all screens are made of, painted on a sheet. x, y = upper left corner; of round things, stars and words
// the middle. `round` = radius of the corners. `quality`: 1 to 7.
namespace art {

struct Tint { std::string_view top, foot; };  // a colour that runs into another downwards
constexpr Tint kGoldRing{kGold2, kGold7}, kJadeTint{"#FFFFFF", kJade4};

std::string notched(float x, float y, float w, float h, float round);  // a rectangle with corners cut inward
void softShadow(Sheet& on, float x, float y, float w, float h, float round, float spread, float alpha);  // spread: how far it fades outwards
void paperPanel(Sheet& on, float x, float y, float w, float h, float round = 16);
void inkPanel(Sheet& on, float x, float y, float w, float h);
// Pointed at both ends, for headings; `line` is the colour of its inner outline.
void plate(Sheet& on, float x, float y, float w, float h, Tint tint = {kInk7, kInk9}, std::string_view line = kGold4);

// top, foot: of the face; edge: the side below it, and the rim of light words; light: a line along the top.
struct ButtonColours { std::string_view name, top, foot, edge, light; bool inkWords; };  // inkWords: dark ones, else white
constexpr ButtonColours kButtons[] = {{"jade", "#63CDB4", "#23796A", "#0F3F38", "#CFFFF1", false},
                                      {"gold", "#FFE9A8", "#E0A23A", "#8A5716", "#FFFBE2", true},
                                      {"paper", "#FFF9EA", "#DFCFA9", "#A08A5C", "#FFFFFF", true},
                                      {"red", "#F58A6C", "#BF3A30", "#6E1B1A", "#FFD9C8", false},
                                      {"grey", "#A9B2B0", "#76817F", "#4A5352", "#D5DCDA", false}};
const ButtonColours& buttonColours(std::string_view name);  // the first for an unknown name
void button(Sheet& on, float x, float y, float w, float h, const ButtonColours& colours, bool down = false);  // down: pressed
void buttonWord(Sheet& on, float x, float y, std::string_view word, const ButtonColours& colours, float size);

std::string qualityEdge(Sheet& on, int quality);  // a gradient for frames: the highest quality shows all colours
void tileGround(Sheet& on, float x, float y, float size, int quality);  // icon and frame lie on it
void tileFrame(Sheet& on, float x, float y, float size, int quality, std::string_view sign = {});  // none: the quality's own
void chosenRing(Sheet& on, float x, float y, float size);  // around the tile that is chosen
void rays(Sheet& on, float x, float y, float from, float to, int count, std::string_view colour, float alpha);  // from, to: radii
void medal(Sheet& on, float x, float y, float radius, std::string_view icon, Tint tint = kJadeTint, Tint ring = kGoldRing);  // tint: of the icon
void barFill(Sheet& on, float x, float y, float w, float h, Tint fill);
void redDot(Sheet& on, float x, float y, float radius);
void closeDisc(Sheet& on, float x, float y);
void arrowDisc(Sheet& on, float x, float y, bool left);
void star(Sheet& on, float x, float y, float radius, bool lit = true);
void stamp(Sheet& on, float x, float y, std::string_view word);        // turned a little, as if by hand

}  // namespace art
