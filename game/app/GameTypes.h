#pragma once

// Makes everything of the game known that templates and messages name, before the first application.
// The build writes it: it calls `register<X>Types` of every `<X>Types.cpp` below game/.
void registerGameTypes();
