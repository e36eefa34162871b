/*
 * Registers the engine's types by name, one call for each group; the build writes this list, so an
 * edit by hand does not last.
 */
#include "engine/app/EngineTypes.h"

#include "engine/audio/AudioTypes.h"
#include "engine/canvas/Interface.h"
#include "engine/graphics/Graphics.h"
#include "engine/motion/MotionTypes.h"
#include "engine/queries/QueryTypes.h"
#include "engine/rig/RigTypes.h"
#include "engine/scene/SceneTypes.h"

void registerEngineTypes() {
    registerSceneTypes();
    registerMotionTypes();
    registerQueryTypes();
    registerRigTypes();
    registerGraphicsTypes();
    registerCanvasTypes();
    registerAudioTypes();
}
