// The standings of one season of the player's club: in its own league, with the lines of promotion and relegation, or
// among all clubs.
#pragma once
#include <optional>

#include "game/features/guilds/screens/GuildScreenParts.h"

class TavGeneralScrollAdapter;
class Toggle;

struct GuildCutline {
    int position = 0;  // so many clubs stand above it
    int division = 0;  // to which it leads
};
// From the top, for a league in order of rank. `threshold` counts in the division below the best, which promotes by
// points.
std::vector<GuildCutline> guildCutlinesOf(const GuildLeague& league, int division, int threshold);

class GuildStandingsController : public GuildScreenStateController {
public:
    static void describe(TypeDescription<GuildStandingsController>& type);
    enum class GuildStandingsListType { STANDINGS, SEASON };

    Event<> onLoadingList, onNotLoadingList, onFailed;
    Event<bool> onNoData;

    Task<> setData(std::string guildLeagueSeasonId, bool withCutlines);
    Task<> setData(const GuildInfo& guildInfo, const std::string& guildLeagueSeasonId, bool withCutlines);
    void cleanup() override;  // the club's rank counts as seen from now on
    void retry() { updateList(selectedOption); }

protected:
    void onWake() override;

private:
    using Rows = std::vector<std::shared_ptr<class LazyGeneralItemModel>>;

    void updateList(GuildStandingsListType option);
    Task<> fillList();
    Task<> refresh();
    Task<Rows> currentRows(int request);
    int ownRow() const;  // -1: none
    void scrollToOwnRow();
    Task<Rows> cohortRows(int request);
    Task<Rows> seasonRows(int request);
    std::shared_ptr<struct GuildListItemData> newRow() const;

    Ref<TavGeneralScrollAdapter> adapter;
    Ref<Toggle> cohortToggle, listToggle;
    bool disableRankChange = true, showCutlines = false, isFilled = false;
    GuildInfo::GuildLeagueInstance guildLeagueInstance;
    GuildStandingsListType selectedOption{};
    std::optional<GuildLeague::LeaderboardEntry> localLeaderboardEntry;
};
