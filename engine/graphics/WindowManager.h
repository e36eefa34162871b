// Its own file, since the names of X11 are also ours.
#pragma once

struct SDL_Window;

// Whether something on this desktop places windows, and can spread one over the whole screen.
bool hasWindowManager(SDL_Window* window);
