/*
 * Registers two of the cup's widget types, the button and the overall content.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/cup/widgets/CorvaneCupOverallItemContent.h"

void registerCupWidgetTypes() {
    registerType<CorvaneCupButton>();
    registerType<CorvaneCupOverallItemContent>();
}
