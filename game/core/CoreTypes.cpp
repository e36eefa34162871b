#include "game/core/CoreTypes.h"

#include "engine/base/TypeDescription.h"
#include "game/core/scene/DontDestroy.h"
#include "game/core/tasks/WaitUtil.h"

void DontDestroy::describe(TypeDescription<DontDestroy>& type) { type.name("DontDestroy").base<Component>(); }
void WaitUtil::describe(TypeDescription<WaitUtil>& type) { type.name("WaitUtil").base<Component>(); }
void H2HWaitUtil::describe(TypeDescription<H2HWaitUtil>& type) { type.name("H2HWaitUtil").base<WaitUtil>(); }

void registerCoreTypes() { registerTypes<DontDestroy, WaitUtil, H2HWaitUtil>(); }
