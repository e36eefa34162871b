/*
 * Describes the records of a match, its players, tickets and lobbies by tying field names to
 * members, and adds up trophies. The quoted names are the form the data has outside the program,
 * so a member can be renamed freely while its string must stay. MatchInfo holds the players and
 * layouts as nested records, which are described here as well.
 */
#include "game/features/match/api/MatchInfo.h"

#include "engine/types/TypeDescription.h"
#include "game/core/collections/Collections.h"
#include "game/features/match/api/MatchUserData.h"
#include "game/features/match/api/UserLobby.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/MatchBotConfig.h"
#include "game/online/models/RecordHelpers.h"

void MatchPlayerInfo::describe(TypeDescription<MatchPlayerInfo>& type) {
    using Record = MatchPlayerInfo;
    type.field("userId", &Record::userId)
        .field("botConfig", &Record::botConfig)
        .field("inventory", &Record::inventory)
        .field("trophies", &Record::trophies)
        .field("areTableBonusesUnlocked", &Record::areTableBonusesUnlocked)
        .field("isIntroMatch", &Record::isIntroMatch);
}

// The status travels as this text and not as a number, so the enumerators may be reordered but
// their strings may not change.
void describe(EnumDescription<MatchPlayerInfo::MatchStatus>& type) {
    using enum MatchPlayerInfo::MatchStatus;
    type.value("ACTIVE", ACTIVE)
        .value("ELIMINATED", ELIMINATED)
        .value("FORFEITED", FORFEITED)
        .value("DISCONNECTED", DISCONNECTED);
}

void MatchInfo::describe(TypeDescription<MatchInfo>& type) {
    // The order of two lists carries meaning: a player's place in players is his index, and the
    // first of gameLayouts is the default one. Neither may be sorted on the way.
    type.field("id", &MatchInfo::id)
        .field("players", &MatchInfo::players)
        .field("shotTimerDuration", &MatchInfo::shotTimerDuration)
        .field("maxAllowedShots", &MatchInfo::maxAllowedShots)
        .field("chatChannelId", &MatchInfo::chatChannelId)
        .field("isFriendMatch", &MatchInfo::isFriendMatch)
        .field("checkpointChallengeMatchId", &MatchInfo::checkpointChallengeMatchId)
        .field("hostPlayerId", &MatchInfo::hostPlayerId)
        .field("ftueMatch", &MatchInfo::ftueMatch)
        .field("zeroTrophiesToLose", &MatchInfo::zeroTrophiesToLose)
        .field("coinRewardMultiplier", &MatchInfo::coinRewardMultiplier)
        .field("gameLayouts", &MatchInfo::gameLayouts);
}

void MatchInfo::LayoutInfo::describe(TypeDescription<LayoutInfo>& type) {
    type.field("name", &LayoutInfo::name).field("layout", &LayoutInfo::layout);
}

// Adds the map's values, not its tour numbers: 30 trophies in tour 1 and 45 in tour 2 make 75.
int MatchPlayerInfo::getTotalTrophies() const { return sumOf(trophies, std::identity()); }
// A tour without an entry gives the default value, 0, and adds no entry to the map.
int MatchPlayerInfo::getTrophiesForTour(int tour) const { return getOrDefault(trophies, tour); }

void MatchTicket::describe(TypeDescription<MatchTicket>& type) {
    type.field("token", &MatchTicket::token)
        .field("matchId", &MatchTicket::matchId)
        .field("createTime", &MatchTicket::createTime);
}

void MatchUserData::describe(TypeDescription<MatchUserData>& type) {
    type.field("activeMatches", &MatchUserData::activeMatches);
}

void UserLobby::describe(TypeDescription<UserLobby>& type) {
    type.field("id", &UserLobby::id)
        .field("creatorUserId", &UserLobby::creatorUserId)
        .field("createTime", &UserLobby::createTime)
        .field("matchTokens", &UserLobby::matchTokens)
        .field("gameStates", &UserLobby::gameStates)
        .field("rejectedUserIds", &UserLobby::rejectedUserIds)
        .field("locked", &UserLobby::locked);
}

// A variant of UserLobby: where a lobby of the base kind is read, this name selects the friend
// match and its three further fields.
void FriendMatchLobby::describe(TypeDescription<FriendMatchLobby>& type) {
    type.variantOf<UserLobby>("FriendMatchLobby")
        .field("friendUserId", &FriendMatchLobby::friendUserId)
        .field("matchConfigId", &FriendMatchLobby::matchConfigId)
        .field("matchId", &FriendMatchLobby::matchId);
}
