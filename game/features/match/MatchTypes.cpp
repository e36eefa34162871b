#include "engine/types/TypeDescription.h"
#include "game/features/match/api/UserLobby.h"

void registerMatchTypes() { registerType<FriendMatchLobby>(); }
