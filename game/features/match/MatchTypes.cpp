#include "engine/types/TypeDescription.h"
#include "game/features/match/api/MatchCommands.h"
#include "game/features/match/api/MatchEvent.h"
#include "game/features/match/api/MatchTopicMessages.h"
#include "game/features/match/api/UserLobby.h"
#include "game/features/match/api/UserMatchAction.h"

void registerMatchTypes() { registerType<FriendMatchLobby>(); }
