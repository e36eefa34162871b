// How the player's club is doing in one season, as two charts that fill each by itself.
#pragma once
#include "game/features/guilds/screens/GuildScreenParts.h"
#include "game/ui/framework/views/UIScreen.h"

class GuildChallengePointsBarChartWidget;
class GuildSeasonPointsGraphWidget;

class GuildDetailsModalController : public UIScreen {
public:
    static void describe(TypeDescription<GuildDetailsModalController>& type);
    struct LoadData {
        std::string guildLeagueSeasonId;
    };

    Event<> onLoadingGraph, onNotLoadingGraph, onGraphFailed;
    Event<> onLoadingBarChart, onNotLoadingBarChart, onBarChartFailed;

    void afterLoad() override;
    void loadGraph();
    void loadBarChart();

private:
    Task<> fillGraph(std::string seasonId);
    Task<> fillBarChart(std::string seasonId);

    Ref<GuildSeasonPointsGraphWidget> guildSeasonPointsGraphWidget;
    Ref<GuildChallengePointsBarChartWidget> guildChallengePointsBarChartWidget;
};
