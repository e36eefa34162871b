// Asking for the entries of a board, whatever its rows hold.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/types/JsonValue.h"
#include "game/features/leaderboards/api/LeaderboardEntry.h"
#include "game/online/net/ClientCommand.h"

using RawLeaderboardEntry = LeaderboardEntry<RawJson>;

// Wraps the player's own entry; an empty `entry` means that he has no row on the board.
struct LeaderboardEntryRecord {
    static void describe(TypeDescription<LeaderboardEntryRecord>& type);
    std::optional<RawLeaderboardEntry> entry;
    // Kept unparsed, where LeaderboardEntriesResult has an int.
    RawJson totalEntries;  // a text or a number
};
struct GetUserLeaderboardEntryParams {
    static void describe(TypeDescription<GetUserLeaderboardEntryParams>& type);
    std::string leaderboardId;
};
struct GetUserLeaderboardEntryResult {
    static void describe(TypeDescription<GetUserLeaderboardEntryResult>& type);
    std::string leaderboardId;
    // May be missing as a whole, so a reader has to check this and then the `entry` inside it, as
    // getUserLeaderboardEntry does.
    std::optional<LeaderboardEntryRecord> record;
};
struct GetUserLeaderboardEntryCommand
    : ClientCommand<GetUserLeaderboardEntryParams, GetUserLeaderboardEntryResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

// One answer for three commands. The rows stay raw here, and GameLeaderboardServiceApi converts
// them to the type that the board's definition names.
struct LeaderboardEntriesResult {
    static void describe(TypeDescription<LeaderboardEntriesResult>& type);
    std::string leaderboardId;
    std::vector<RawLeaderboardEntry> entries;
    int totalEntries = 0;
};

struct GetLeaderboardEntriesRangeParams {
    static void describe(TypeDescription<GetLeaderboardEntriesRangeParams>& type);
    std::string leaderboardId;
    // Ranks count from 1, so the zeros are no usable range and both ends have to be set. The top
    // ten are asked for with 1 and 10.
    int minRank = 0;
    int maxRank = 0;
};
struct GetLeaderboardEntriesRangeCommand
    : ClientCommand<GetLeaderboardEntriesRangeParams, LeaderboardEntriesResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

// Asks for the rows around the player by distance, so his rank needn't be known beforehand.
struct GetLocalLeaderboardEntriesParams {
    static void describe(TypeDescription<GetLocalLeaderboardEntriesParams>& type);
    std::string leaderboardId;
    // The board of trophies sets 50 here and 50 below.
    int numEntriesAbove = 0;
    int numEntriesBelow = 0;
};
struct GetLocalLeaderboardEntriesCommand
    : ClientCommand<GetLocalLeaderboardEntriesParams, LeaderboardEntriesResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct GetFriendsLeaderboardEntriesParams {
    static void describe(TypeDescription<GetFriendsLeaderboardEntriesParams>& type);
    std::string leaderboardId;
    // As a set, it names each friend once.
    OrderedSet<std::string> uids;
};
struct GetFriendsLeaderboardEntriesCommand
    : ClientCommand<GetFriendsLeaderboardEntriesParams, LeaderboardEntriesResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};
