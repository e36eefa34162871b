#pragma once

// Makes the components and resources of all engine folders known by name. The application calls it.
// The build writes it: it calls `register<X>Types` of every `<X>Types.cpp` below engine/.
void registerEngineTypes();
