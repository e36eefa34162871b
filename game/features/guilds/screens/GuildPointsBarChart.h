// The points of the player's club, or his own, against the best of its league: in all, and a bar for each way of
// earning them.
#pragma once
#include <optional>

#include "game/features/guilds/screens/GuildScreenParts.h"

class Dropdown;
class GuildPicController;
class ProfilePicController;
class TavSlider;

enum class GuildChallengePointsBarChartOption { CLUB, USER };

struct GuildPointsComparison {
    std::int64_t localPoints = 0, leaderPoints = 0;
    std::string localId, leaderId;  // of clubs, or of players; nobody leads without a point
    bool localLeads = false;
};
// Without a category, of all points.
GuildPointsComparison compareGuildPoints(GuildChallengePointsBarChartOption option,
                                         std::optional<GuildInfo::GuildPointsCategory> category,
                                         const GuildInfo::GuildLeagueInstance& season, const GuildLeague& league,
                                         const std::string& userId);

class GuildChallengePointsBarItem : public Component {
public:
    static void describe(TypeDescription<GuildChallengePointsBarItem>& type);

    Event<> onLeaderRow, onNonLeaderRow;

    void setData(GuildChallengePointsBarChartOption option, const GuildPointsComparison& points,
                 const std::string& seasonId);

private:
    Ref<TavSlider> slider;
    Ref<Text> localPoints, leaderPoints;
    Ref<ProfilePicController> userLogo, userLeaderLogo;
    Ref<GuildPicController> guildLogo, guildLeaderLogo;
};

class GuildChallengePointsBarChartWidget : public Component {
public:
    static void describe(TypeDescription<GuildChallengePointsBarChartWidget>& type);

    void setData(GuildInfo::GuildLeagueInstance season, std::shared_ptr<GuildLeague> league);
    void updateUI();

private:
    Ref<Dropdown> optionDropdown;
    Ref<Text> totalPointsTitle;
    Ref<GuildChallengePointsBarItem> totalPointsBarItem, h2hPointsBarItem, tournamentPointsBarItem, battlePointsBarItem,
        sideEventPointsBarItem, miscPointsBarItem;
    GuildInfo::GuildLeagueInstance guildLeagueInstance;
    std::shared_ptr<GuildLeague> guildLeague;
};
