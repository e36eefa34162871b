/*
 * Loads two charts for the season named in the load data, each with its own loading, done and
 * failed events, so that one can fail while the other shows. afterLoad starts both; loadGraph and
 * loadBarChart are also registered as operations, so either can be run again by itself. The fill
 * methods do the waiting and hand the results to the widgets.
 */
#include "game/features/guilds/screens/GuildDetailsModalController.h"

#include "engine/types/TypeDescription.h"
#include "game/features/guilds/screens/GuildPointsBarChart.h"
#include "game/features/guilds/screens/GuildPointsGraph.h"

using namespace GuildUtils;

void GuildDetailsModalController::describe(TypeDescription<GuildDetailsModalController>& type) {
    using C = GuildDetailsModalController;
    type.name("GuildDetailsModalController")
        .base<UIScreen>()
        .field("guildSeasonPointsGraphWidget", &C::guildSeasonPointsGraphWidget, required)
        .field("guildChallengePointsBarChartWidget", &C::guildChallengePointsBarChartWidget, required)
        .field("onLoadingGraph", &C::onLoadingGraph)
        .field("onNotLoadingGraph", &C::onNotLoadingGraph)
        .field("onGraphFailed", &C::onGraphFailed)
        .field("onLoadingBarChart", &C::onLoadingBarChart)
        .field("onNotLoadingBarChart", &C::onNotLoadingBarChart)
        .field("onBarChartFailed", &C::onBarChartFailed)
        .operation("loadGraph", &C::loadGraph)
        .operation("loadBarChart", &C::loadBarChart);
}

void GuildDetailsModalController::afterLoad() {
    UIScreen::afterLoad();
    loadGraph();
    loadBarChart();
}

void GuildDetailsModalController::loadGraph() {
    onLoadingGraph.raise();
    fillGraph(loadData<LoadData>().guildLeagueSeasonId)
        .toPromise()
        .done(whileLoaded(), [this] { onNotLoadingGraph.raise(); }, [this] { onGraphFailed.raise(); });
}

void GuildDetailsModalController::loadBarChart() {
    onLoadingBarChart.raise();
    fillBarChart(loadData<LoadData>().guildLeagueSeasonId)
        .toPromise()
        .done(whileLoaded(), [this] { onNotLoadingBarChart.raise(); }, [this] { onBarChartFailed.raise(); });
}

// seasonId is taken by value because the coroutine still needs it after its caller has gone on.
Task<> GuildDetailsModalController::fillGraph(std::string seasonId) {
    const auto info = getActiveGuildInfo();
    const auto season = guildService().getGuildLeagueSeason(seasonId);
    const auto averages = guildService().getLeagueScoreSnapshots(seasonId);
    co_await all(info, season, averages);
    // The modal may be gone by the time all three answers are in, and its widget with it.
    if (isAlive())
        guildSeasonPointsGraphWidget->setData(
            {season.value(), seasonOf(*info.value(), seasonId), info.value(), averages.value()});
}

Task<> GuildDetailsModalController::fillBarChart(std::string seasonId) {
    const GuildServiceApi::Info info = co_await getActiveGuildInfo();
    if (!isAlive()) co_return;
    // The league's id comes from the club's entry for the season, so this request has to follow
    // the first one.
    const GuildInfo::GuildLeagueInstance season = seasonOf(*info, seasonId);
    const std::shared_ptr<GuildLeague> league = co_await guildService().getGuildLeague(season.guildLeagueId);
    // Throwing sends a missing league down the same path as a failed request, to onBarChartFailed.
    if (!league) throw Exception("The server has sent no league");
    if (isAlive()) guildChallengePointsBarChartWidget->setData(season, league);
}
