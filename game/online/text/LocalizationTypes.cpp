/*
 * Registers the topic and the push message of the localization service.
 */
#include "engine/types/TypeDescription.h"
#include "game/online/text/LocalizationService.h"

void registerLocalizationTypes() {
    registerTopic<LocalizationTopic>();
    registerType<LocDataUpdatedMessage>();
}
