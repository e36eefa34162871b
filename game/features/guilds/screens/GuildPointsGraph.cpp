/*
 * Sums the points a club earned in each time window into a running series, does the same with its
 * league's averages, and draws both as lines on one common scale. setData stores the data and the
 * present time, fills the dropdown and the time labels, and ends in updateUI, which is also
 * exposed as an operation. updateUI gets both series from guildPointsSeriesOf and hands them to
 * two LineChart objects, which keep them until buildMesh turns them into triangles. The marker and
 * the overlay are placed with the same view size as the lines, so they stay in step with them.
 */
#include "game/features/guilds/screens/GuildPointsGraph.h"

#include "engine/canvas/Dropdown.h"
#include "engine/canvas/Text.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/ui/widgets/GuildPicController.h"

namespace {

using Category = GuildInfo::GuildPointsCategory;

// The order is that of the dropdown: updateUI uses the chosen option's index to look up the
// category here, and setData adds the options in the same order. The first entry has no category
// and stands for all points.
constexpr std::pair<const char*, std::optional<Category>> graphOptions[] = {{"overall", std::nullopt},
                                                                            {"h2h", Category::H2H},
                                                                            {"tournament", Category::TOURNAMENT},
                                                                            {"battle", Category::BATTLE},
                                                                            {"sideevent", Category::SIDE_EVENT},
                                                                            {"misc", Category::MISC}};
// Factor by which the value at the upper edge exceeds the highest final sum: with 100 points the
// edge stands for 120, so the line ends at 5/6 of the height.
constexpr float headroom = 1.2f;

// A strip with the same number of corners at each point, joined to those of the point before.
void addRung(UiMesh& mesh, std::initializer_list<std::pair<Vec2, Color>> corners, bool isFirst) {
    const auto at = static_cast<std::uint32_t>(mesh.vertices.size()),
               count = static_cast<std::uint32_t>(corners.size());
    for (const auto& [position, color] : corners) {
        UiVertex& vertex = mesh.vertices.emplace_back();
        vertex.position = withZ(position, 0);
        vertex.color = toColor32(color);
        vertex.uv[2].x = uiKind::plain;
    }
    // Joins each pair of neighbouring corners to the pair `count` vertices earlier, so the
    // previous rung must be the last thing added to the mesh. With four corners and `at` = 4, i
    // runs over 4, 5 and 6, and the first quad is 0, 1, 5 and 5, 4, 0. A first rung joins nothing,
    // which keeps the line apart from the area drawn before it.
    for (std::uint32_t i = at; !isFirst && i + 1 < at + count; ++i)
        mesh.triangles.insert(mesh.triangles.end(), {i - count, i - count + 1, i + 1, i + 1, i, i - count});
}

float lastOf(const std::vector<float>& sums) { return sums.empty() ? 0 : sums.back(); }

std::int64_t pointsIn(const GuildInfo::GuildLeagueInstance::TimeSeriesScoreData& window,
                      std::optional<Category> category) {
    std::int64_t sum = 0;
    // Without a category each kind is compared with itself, so all points count.
    for (const auto& [userId, earned] : window.userScores)
        for (const auto& [kind, points] : earned)
            if (kind == category.value_or(kind)) sum += points;
    return sum;
}

int averageIn(const LeagueScoreSnapshot& window, std::optional<Category> category) {
    // A category that has no entry in this window counts as an average of 0.
    const auto* const stats = category ? window.eventPoints.find(*category) : &window.overallPoints;
    return stats ? stats->getAverage() : 0;
}

std::pair<const char*, int> unitAndCountOf(Duration length) {
    // Whole units only: 28 days give 4 weeks, 10 days give 10 days, and half an hour still gives 1
    // hour, so there is at least one label.
    if (length.days() >= 14) return {"guilds.week", length.days() / 7};
    if (length.days() >= 1) return {"guilds.day", length.days()};
    return {"guilds.hour", std::max(length.hours(), 1)};
}

}  // namespace

// ---- the line ----

void LineChart::describe(TypeDescription<LineChart>& type) {
    type.name("LineChart")
        .base<Graphic>()
        .field("thickness", &LineChart::thickness)
        .field("areaAlpha", &LineChart::areaAlpha);
}

void LineChart::setSeries(std::vector<float> values, Vec2 viewSize) {
    series = std::move(values);
    view = viewSize;
    markDirty();
}

void LineChart::buildMesh(UiMesh& mesh) {
    std::vector<Vec2> points;
    // The number of points so far is the index of the next, so value i lands at i / view.x of the
    // width. Both parts of the view must be above zero.
    for (const float value : series)
        points.push_back(rect().pointAt({static_cast<float>(points.size()) / view.x, value / view.y}));
    // A single point has no direction, and addLine would divide by a length of zero.
    if (points.size() < 2) return;
    // The area goes into the mesh first, so that the line lies over it.
    if (areaAlpha > 0) addArea(mesh, points);
    addLine(mesh, points);
}

void LineChart::addArea(UiMesh& mesh, const std::vector<Vec2>& points) const {
    const Color color = shownColor();
    for (const Vec2& point : points) {
        // The shade at a point grows with its height, so equal heights are equally dark along the
        // whole line: with areaAlpha 0.4, a point halfway up gets 0.2, and the bottom edge 0.
        const float share = (point.y - rect().y) / rect().height;
        addRung(mesh, {{{point.x, rect().y}, color.withAlpha(0)}, {point, color.withAlpha(areaAlpha * share)}},
                &point == &points.front());
    }
}

// Its edges fade over a pixel.
void LineChart::addLine(UiMesh& mesh, const std::vector<Vec2>& points) const {
    const Color color = shownColor(), clear = color.withAlpha(0);
    // Half the full-coloured width, then the faded rim. Dividing by pixelsPerUnit keeps the rim
    // equally wide on screen at any scale: thickness 6 at 2 pixels per unit gives 3 and 3.6.
    const float inner = thickness / 2, outer = inner + 1.2f / pixelsPerUnit();
    for (std::size_t i = 0; i < points.size(); ++i) {
        // The direction runs from the point before to the point after, which splits the angle at a
        // bend; the two ends use their only neighbour. Turned by a right angle and brought to
        // length 1, it gives the way across the line.
        const Vec2 way = points[std::min(i + 1, points.size() - 1)] - points[i == 0 ? 0 : i - 1];
        const Vec2 side = Vec2{-way.y, way.x} / std::hypot(way.x, way.y), at = points[i];
        addRung(mesh,
                {{at - side * outer, clear},
                 {at - side * inner, color},
                 {at + side * inner, color},
                 {at + side * outer, clear}},
                i == 0);
    }
}

// ---- the graph ----

GuildPointsSeries guildPointsSeriesOf(const GuildInfo::GuildLeagueInstance& season,
                                      std::vector<LeagueScoreSnapshot> averages, std::optional<Category> category,
                                      Instant now) {
    // A copy is sorted, since the season is const and running sums need the windows in order of
    // time.
    auto windows = season.leagueScores;
    std::ranges::stable_sort(windows, {}, &GuildInfo::GuildLeagueInstance::TimeSeriesScoreData::startTime);
    std::ranges::stable_sort(averages, {}, &LeagueScoreSnapshot::windowStart);
    GuildPointsSeries series;
    for (const auto& window : windows)
        if (window.startTime <= now)
            series.days.push_back(lastOf(series.days) + static_cast<float>(pointsIn(window, category)));
    for (const LeagueScoreSnapshot& window : averages)
        if (window.windowStart <= now)
            series.average.push_back(lastOf(series.average) + static_cast<float>(averageIn(window, category)));
    // Windows still to come count for the width though they add no values, so in a running season
    // the lines stop short of the right edge. With 7 windows of which 3 have begun, the width
    // holds 6 steps and the last value lies at 2/6.
    const auto slots = static_cast<float>(std::max(windows.size(), averages.size()));
    // The lower limits of 1 keep buildMesh from dividing by zero when there is only one window, or
    // no points yet.
    series.viewSize = {std::max(slots - 1, 1.f),
                       std::max({lastOf(series.days), lastOf(series.average), 1.f}) * headroom};
    return series;
}

void GuildSeasonPointsGraphWidget::describe(TypeDescription<GuildSeasonPointsGraphWidget>& type) {
    using C = GuildSeasonPointsGraphWidget;
    type.name("GuildSeasonPointsGraphWidget")
        .base<Component>()
        .field("leagueDivisionGraphOptions", &C::leagueDivisionGraphOptions, required)
        .field("daysGraph", &C::daysGraph, required)
        .field("averageGraph", &C::averageGraph, required)
        .field("graphTimes", &C::graphTimes, required)
        .field("daysTotal", &C::daysTotal, required)
        .field("averageTotal", &C::averageTotal, required)
        .field("overlay", &C::overlay, required)
        .field("marker", &C::marker, required)
        .field("guildPic", &C::guildPic, required)
        .operation("updateUI", &C::updateUI);
}

void GuildSeasonPointsGraphWidget::setData(LoadData loadData) {
    data = std::move(loadData);
    now = TimeUtil::now();
    leagueDivisionGraphOptions->clearOptions();
    for (const auto& [name, category] : graphOptions)
        leagueDivisionGraphOptions->addOption(localized("guilds.season-division-graph-" + std::string(name)));
    // Sets the choice silently; updateUI is called below once the labels are in place.
    leagueDivisionGraphOptions->setValueWithoutNotify(0);
    showTimeLabels();
    updateUI();
    guildPic->setImageUrl(data->guildInfo->logo).done();
}

void GuildSeasonPointsGraphWidget::showTimeLabels() {
    const auto [unit, count] =
        unitAndCountOf(data->guildLeagueSeason->leagueEnd - data->guildLeagueSeason->leagueStart);
    // Copies are kept for the next call and only hidden when fewer are needed: after 10 days, a
    // season of 4 weeks leaves 6 labels inactive. The list must hold its first label, as the
    // copies are made from it.
    while (std::ssize(graphTimes) < count)
        graphTimes.emplace_back(instantiate(*graphTimes.front(), graphTimes.front()->object().parent()));
    for (int number = 1; const Ref<Text>& label : graphTimes) {
        label->object().setActive(number <= count);
        // The number goes up only here, after the comparison above has used it.
        label->setText(localized(unit) + " " + std::to_string(number++));
    }
}

void GuildSeasonPointsGraphWidget::updateUI() {
    // As an operation this can be called before setData has supplied anything to draw.
    if (!data) return;
    const GuildPointsSeries series = guildPointsSeriesOf(data->guildLeagueInstance, data->leagueAvgScores,
                                                         graphOptions[leagueDivisionGraphOptions->value()].second, now);
    daysGraph->setSeries(series.days, series.viewSize);
    averageGraph->setSeries(series.average, series.viewSize);
    daysTotal->setText(localizedNumber(static_cast<std::int64_t>(lastOf(series.days))));
    averageTotal->setText(localizedNumber(static_cast<std::int64_t>(lastOf(series.average))));

    // The index of the last window that has begun, held at 0 when there is none.
    const float lastSlot = std::max(static_cast<float>(series.days.size()) - 1, 0.f);
    const Vec2 present{lastSlot / series.viewSize.x, lastOf(series.days) / series.viewSize.y};
    // Equal anchors pin the marker to one point, the end of the club's line.
    marker->setAnchorMin(present);
    marker->setAnchorMax(present);
    // Only the lower left anchor moves, so the overlay starts where the club's line ends.
    overlay->setAnchorMin({present.x, 0});
}
