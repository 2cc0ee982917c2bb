#pragma once
#include "engine/base/Basics.h"
#include <functional>
struct SDL_Window;

// A window is seen until it is minimised, or wholly behind others; of these not every system tells.
void watchCover(SDL_Window* window);
bool isSeen(SDL_Window* window);

// By what the display says: the window's events tell of a change later, and wrongly where nothing manages windows.
Vec2 pixelsOf(SDL_Window* window);

// Whether the last picture stays in place while the window's size changes, or makes room for ink.
void keepPicture(SDL_Window* window, bool keep);

// Before the size jumps: the first stretched picture takes the driver long.
void readyToStretch();

// The display may go before the game, as at a logout. Then this runs, and the program ends at once: nothing can be closed
// any more, and a picture would be waited for without end.
void whenDisplayGoes(std::function<void()> last);
void endWithDisplay(SDL_Window* window);
