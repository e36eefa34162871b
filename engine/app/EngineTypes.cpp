#include "engine/app/EngineTypes.h"

#include "engine/scene/SceneTypes.h"

void registerEngineTypes() { registerSceneTypes(); }
