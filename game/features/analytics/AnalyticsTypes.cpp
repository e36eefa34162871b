/*
 * Registers the type PostAnalyticCommand when registerAnalyticsTypes is called.
 */
#include "game/features/analytics/service/AnalyticsService.h"

void registerAnalyticsTypes() { registerType<PostAnalyticCommand>(); }
