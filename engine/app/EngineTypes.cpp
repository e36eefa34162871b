#include "engine/app/EngineTypes.h"

#include "engine/canvas/Interface.h"
#include "engine/graphics/Graphics.h"
#include "engine/scene/SceneTypes.h"

void registerEngineTypes() {
    registerSceneTypes();
    registerGraphicsTypes();
    registerCanvasTypes();
}
