/*
 * Registers the two layout components and `GameLayout` by their descriptions.
 */
#include "engine/types/TypeDescription.h"
#include "game/online/models/GameLayout.h"

void registerLayoutTypes() {
    registerType<ChallengeBall>();
    registerType<ChallengeMetaInfo>();
    registerType<GameLayout>();
}
