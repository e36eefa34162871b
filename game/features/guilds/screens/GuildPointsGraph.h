// The points of the player's club over a season, summed up, against the average of its league.
#pragma once
#include <optional>
#include <vector>

#include "engine/canvas/Graphic.h"
#include "game/features/guilds/api/GuildServiceApi.h"

class Dropdown;
class GuildPicController;
class Text;

// A line through values at even steps from the left edge, perhaps with the area below it shaded.
class LineChart : public Graphic {
public:
    LineChart() { raycastTarget = false; }
    static void describe(TypeDescription<LineChart>& type);

    // `viewSize` is the number of steps that its width holds, and the value at its upper edge.
    void setSeries(std::vector<float> values, Vec2 viewSize);
    void buildMesh(UiMesh& mesh) override;

private:
    void addArea(UiMesh& mesh, const std::vector<Vec2>& points) const;
    void addLine(UiMesh& mesh, const std::vector<Vec2>& points) const;

    float thickness = 6, areaAlpha = 0;
    std::vector<float> series;
    Vec2 view{1, 1};
};

struct GuildPointsSeries {
    std::vector<float> days, average;  // running sums, for each window of time that has begun
    Vec2 viewSize;
};
// Without a category, of all points.
GuildPointsSeries guildPointsSeriesOf(const GuildInfo::GuildLeagueInstance& season,
                                      std::vector<LeagueScoreSnapshot> averages,
                                      std::optional<GuildInfo::GuildPointsCategory> category, Instant now);

class GuildSeasonPointsGraphWidget : public Component {
public:
    static void describe(TypeDescription<GuildSeasonPointsGraphWidget>& type);
    struct LoadData {
        GuildServiceApi::Season guildLeagueSeason;
        GuildInfo::GuildLeagueInstance guildLeagueInstance;
        GuildServiceApi::Info guildInfo;
        std::vector<LeagueScoreSnapshot> leagueAvgScores;
    };

    void setData(LoadData loadData);
    void updateUI();

private:
    void showTimeLabels();

    Ref<Dropdown> leagueDivisionGraphOptions;
    Ref<LineChart> daysGraph, averageGraph;
    std::vector<Ref<Text>> graphTimes;  // the first is copied as often as needed
    Ref<Text> daysTotal, averageTotal;
    Ref<RectTransform> overlay, marker;
    Ref<GuildPicController> guildPic;
    std::optional<LoadData> data;
    Instant now;
};
