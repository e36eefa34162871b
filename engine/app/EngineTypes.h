#pragma once

// Makes the components and resources of all engine folders known by name. The application calls it.
void registerEngineTypes();
