#pragma once
#include "engine/draw/Batch.h"

class Object;

// What words stand on decides their colours: a light panel (Paper), a dark one (Ink), one in between, or no panel.
enum class Ground : uint8_t { Scenery, Paper, Ink, Vivid };  // Vivid: jade and the like, where light words want a rim
Ground groundOf(const Picture& picture);               // Scenery: not a panel
Ground groundUnder(const Object& object);              // of the nearest panel behind it
bool isBackdrop(const Picture& picture);               // a panel or any large picture. Shown large, it keeps presses from what lies behind
bool isScenery(const Picture& picture);                // a wide backdrop that is no panel. It keeps its ratio: what the place can't hold is cut off

// Keeps the hue of a colour that comes with a text and changes its lightness until it can be read.
Colour legible(Colour colour, Ground ground);
bool isLegible(const TextStyle& style, Ground ground); // without a rim, which only smudges on paper and ink; elsewhere always
void setWordColour(TextStyle& style, Ground ground);   // for words without a colour of their own

// Told of words that are drawn in a colour or with a rim that does not suit their ground.
inline std::function<void(const std::string& words)> onUnsuitedWords;
