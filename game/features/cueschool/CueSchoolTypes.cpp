#include "engine/types/TypeDescription.h"
#include "game/features/cueschool/api/SkipCueSchoolItemCommand.h"

void registerCueSchoolTypes() { registerType<SkipCueSchoolItemCommand>(); }
