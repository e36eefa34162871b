// Translates the window system's events into raw input.
#pragma once
#include "engine/input/Input.h"

union SDL_Event;

// Events that aren't input are left alone.
void feedSdlEvent(Input& input, const SDL_Event& event);
