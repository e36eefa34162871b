// The server's leaderboards, with the rows of whichever definition is given. Nothing is cached, and entries keep the
// server's order. A row that can't be read fails the whole request.
#pragma once
#include "engine/async/Promise.h"
#include "engine/types/Json.h"
#include "game/features/leaderboards/api/LeaderboardCommands.h"
#include "game/features/leaderboards/api/LeaderboardDefinition.h"

class GameLeaderboardServiceApi {
public:
    template<class T>
    using Entries = std::vector<LeaderboardEntry<T>>;
    virtual ~GameLeaderboardServiceApi() = default;

    // None when the player isn't on the board.
    template<class T>
    Promise<std::optional<LeaderboardEntry<T>>> getUserLeaderboardEntry(const LeaderboardDefinition<T>& board) {
        return fetchOwn({board.id}).then(asOwner(), [](const GetUserLeaderboardEntryResult& answer) {
            return answer.record && answer.record->entry ? std::optional(convert<T>(*answer.record->entry))
                                                         : std::nullopt;
        });
    }
    template<class T>
    Promise<Entries<T>> getTopLeaderboardEntries(const LeaderboardDefinition<T>& board) {
        return getLeaderboardEntriesRange(board, 1, board.numTopEntries);
    }
    template<class T>
    Promise<Entries<T>> getLeaderboardEntriesRange(const LeaderboardDefinition<T>& board, int minRank, int maxRank) {
        return converted<T>(fetchRange({board.id, minRank, maxRank}));
    }
    // Around the player.
    template<class T>
    Promise<Entries<T>> getLocalLeaderboardEntries(const LeaderboardDefinition<T>& board) {
        return converted<T>(fetchLocal({board.id, board.numEntriesAbove, board.numEntriesBelow}));
    }
    // `channel` is the place that asks, "h2h" or "main_menu". Empty where the remote configuration has switched it off.
    template<class T>
    Promise<Entries<T>> getFriendsLeaderboardEntries(const LeaderboardDefinition<T>& board,
                                                     const std::string& channel) {
        return converted<T>(fetchFriends(board.id, channel));
    }

    // Where he stood before he gained so much. Throws when he isn't in the list.
    virtual int calculatePreviousFriendsIndex(Entries<TrophyRowData> friendsLeaderboard, const std::string& userId,
                                              int trophies, int wins, int losses) const = 0;

private:
    virtual const Owner& asOwner() const = 0;
    virtual Promise<GetUserLeaderboardEntryResult> fetchOwn(GetUserLeaderboardEntryParams params) = 0;
    virtual Promise<LeaderboardEntriesResult> fetchRange(GetLeaderboardEntriesRangeParams params) = 0;
    virtual Promise<LeaderboardEntriesResult> fetchLocal(GetLocalLeaderboardEntriesParams params) = 0;
    virtual Promise<LeaderboardEntriesResult> fetchFriends(const std::string& leaderboardId,
                                                           const std::string& channel) = 0;

    template<class T>
    static LeaderboardEntry<T> convert(const RawLeaderboardEntry& entry) {
        return {entry.rank, entry.userId, fromJson<T>(entry.rowData.text)};
    }
    template<class T>
    Promise<Entries<T>> converted(const Promise<LeaderboardEntriesResult>& request) {
        return request.then(asOwner(), [](const LeaderboardEntriesResult& answer) {
            Entries<T> entries;
            for (const RawLeaderboardEntry& entry : answer.entries) entries.push_back(convert<T>(entry));
            return entries;
        });
    }
};
