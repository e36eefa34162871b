/*
 * Ties the members of the leaderboard requests and answers to their field names. Each describe
 * lists one struct, and the quoted names stand apart from the C++ ones, so renaming a member
 * leaves its field name as it was. A member that isn't listed here is not part of its struct's
 * description.
 */
#include "game/features/leaderboards/api/LeaderboardCommands.h"

#include "engine/types/TypeDescription.h"

void LeaderboardEntryRecord::describe(TypeDescription<LeaderboardEntryRecord>& type) {
    type.field("entry", &LeaderboardEntryRecord::entry).field("totalEntries", &LeaderboardEntryRecord::totalEntries);
}

// The board's id is the whole request; it doesn't say whose entry is wanted.
void GetUserLeaderboardEntryParams::describe(TypeDescription<GetUserLeaderboardEntryParams>& type) {
    type.field("leaderboardId", &GetUserLeaderboardEntryParams::leaderboardId);
}

void GetUserLeaderboardEntryResult::describe(TypeDescription<GetUserLeaderboardEntryResult>& type) {
    type.field("leaderboardId", &GetUserLeaderboardEntryResult::leaderboardId)
        .field("record", &GetUserLeaderboardEntryResult::record);
}

// Describes the answer shared by the range, local and friends commands, so a change here touches
// all three.
void LeaderboardEntriesResult::describe(TypeDescription<LeaderboardEntriesResult>& type) {
    type.field("leaderboardId", &LeaderboardEntriesResult::leaderboardId)
        .field("entries", &LeaderboardEntriesResult::entries)
        .field("totalEntries", &LeaderboardEntriesResult::totalEntries);
}

void GetLeaderboardEntriesRangeParams::describe(TypeDescription<GetLeaderboardEntriesRangeParams>& type) {
    type.field("leaderboardId", &GetLeaderboardEntriesRangeParams::leaderboardId)
        .field("minRank", &GetLeaderboardEntriesRangeParams::minRank)
        .field("maxRank", &GetLeaderboardEntriesRangeParams::maxRank);
}

void GetLocalLeaderboardEntriesParams::describe(TypeDescription<GetLocalLeaderboardEntriesParams>& type) {
    type.field("leaderboardId", &GetLocalLeaderboardEntriesParams::leaderboardId)
        .field("numEntriesAbove", &GetLocalLeaderboardEntriesParams::numEntriesAbove)
        .field("numEntriesBelow", &GetLocalLeaderboardEntriesParams::numEntriesBelow);
}

// The friends are named one by one in the request, instead of by a range of ranks.
void GetFriendsLeaderboardEntriesParams::describe(TypeDescription<GetFriendsLeaderboardEntriesParams>& type) {
    type.field("leaderboardId", &GetFriendsLeaderboardEntriesParams::leaderboardId)
        .field("uids", &GetFriendsLeaderboardEntriesParams::uids);
}
