#pragma once
#include "engine/base/Basics.h"
#include <functional>
struct SDL_Window;

constexpr uint32_t kBackground = 0x0D181D;  // the colour behind all that is drawn: 0xRRGGBB

// What the window's system alone can tell or do. Where it isn't X11, only what every system has works.

void watchCover(SDL_Window* window);   // from now on isSeen() knows when other windows cover it wholly
bool isSeen(SDL_Window* window);       // neither minimised nor covered

// The size of the window in pixels. Asks the display: the window's events tell of a change later, and wrongly where there is
// no window manager.
Vec2 pixelsOf(SDL_Window* window);

// Whether the last picture stays in place while the window's size changes; else kBackground fills the window.
void keepPicture(SDL_Window* window, bool keep);

// The display may go before the game, as at a logout. Then `last` runs, and the program ends at once: nothing can be closed
// any more, and showing a picture would never return.
void whenDisplayGoes(std::function<void()> last);
void endWithDisplay(SDL_Window* window);  // does so if the display has gone
