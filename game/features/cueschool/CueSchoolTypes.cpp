/*
 * Registers the cue school's command, modals, screen and widgets with the type system through one
 * function. The list is kept by hand: a new class of this kind needs its own line in it.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/cueschool/api/SkipCueSchoolItemCommand.h"
#include "game/features/cueschool/screens/CueSchoolModals.h"
#include "game/features/cueschool/screens/CueSchoolScreenController.h"
#include "game/features/cueschool/widgets/CueSchoolWidgets.h"

void registerCueSchoolTypes() {
    registerType<SkipCueSchoolItemCommand>();
    registerType<CueSchoolBadgeController>();
    registerType<CueSchoolFeatureLockedModalController>();
    registerType<CueSchoolFeatureUnlockedModalController>();
    registerType<CueSchoolMatchProgress>();
    registerType<CueSchoolMissionItem>();
    registerType<CueSchoolScreenController>();
    registerType<CueSchoolWidgetController>();
}
