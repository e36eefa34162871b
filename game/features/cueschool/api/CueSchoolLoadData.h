// What the cue school's modals are opened with.
#pragma once
#include "game/features/cueschool/api/CueSchoolUnlock.h"

// What the modal is opened with that explains why a feature is locked.
struct CueSchoolFeatureLockedLoadData {
    CueSchoolUnlock feature{};
};
