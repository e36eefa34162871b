/*
 * Registers three core types with the engine in a single call.
 */
#include "engine/types/TypeDescription.h"
#include "game/core/scene/DontDestroy.h"
#include "game/core/tasks/WaitUtil.h"

void registerCoreTypes() {
    registerType<DontDestroy>();
    registerType<WaitUtil>();
    registerType<H2HWaitUtil>();
}
