#pragma once
struct SDL_Window;

// A window is seen until it is minimised, or wholly behind others; of these not every system tells.
void watchCover(SDL_Window* window);
bool isSeen(SDL_Window* window);
