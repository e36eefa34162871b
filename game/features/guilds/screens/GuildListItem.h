// The rows of the lists of clubs: a club, and the line above which clubs go up or below which they go down.
#pragma once
#include <optional>

#include "game/features/guilds/screens/GuildScreenParts.h"
#include "game/ui/framework/lists/LazyRows.h"

class GuildPicController;

// It holds one of the first three.
struct GuildListItemData : LazyGeneralItemModel {
    GuildListItemData() : LazyGeneralItemModel("ui_clubs_leaderboard_item") {}

    std::shared_ptr<GuildSummary> guildSummary;
    std::optional<GuildLeague::LeaderboardEntry> leaderboardEntry;
    std::optional<GuildLeaderboardEntry> guildLeaderboardEntry;
    std::string guildLeagueId, guildLeagueSeasonId;
    bool disableRankChange = true;
};

class GuildListItem : public LazyGeneralItem {
public:
    static void describe(TypeDescription<GuildListItem>& type);

    Event<> onHighlightOn, onHighlightOff;  // it is the player's club, or isn't
    Event<> onRankChangedUp, onRankChangedDown, onNoRankChanged;

    void setData(LazyGeneralItemModel& model) override;

private:
    void showStanding(const std::string& id, std::optional<int> place, std::int64_t points);
    void showGuild(const GuildSummary* summary, const std::string& leagueSeasonId);  // none: placeholders
    void showRankChange(int change);

    Ref<Text> rank, name, memberCount, guildPoints, division, established, rankChangeLabel;
    Ref<GuildLocationLabel> location;
    Ref<GuildPicController> guildProfilePic;
    std::string guildId;  // of a club in a league; what else is shown of it is asked for
    NewestRequest newest;
};

struct GuildListCutlineItemData : LazyGeneralItemModel {
    enum class Way { promotion, demotion };
    GuildListCutlineItemData(Way way, int division);

    std::string title;
    int division;
};

class GuildListCutlineItem : public LazyGeneralItem {
public:
    static void describe(TypeDescription<GuildListCutlineItem>& type);
    void setData(LazyGeneralItemModel& model) override;

private:
    Ref<Text> title;
    Ref<Image> icon;
};
