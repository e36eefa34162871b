/*
 * Compares the player's club, or the player himself, with the leader of the league and draws the
 * result as bars, one for the total and one per category. The widget keeps the season and the
 * league, and updateUI works out all the bars again for the option chosen in the dropdown.
 * compareGuildPoints does the sums without touching any widget, and the bar item only displays its
 * result. An empty leaderId is the sign between the two that nobody leads.
 */
#include "game/features/guilds/screens/GuildPointsBarChart.h"

#include "engine/canvas/Dropdown.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/ui/toolkit/bars/TavSlider.h"
#include "game/ui/widgets/GuildPicController.h"
#include "game/ui/widgets/ProfilePicController.h"

using Category = GuildInfo::GuildPointsCategory;
using Option = GuildChallengePointsBarChartOption;

namespace {

// The bar's full length when there is no leader to measure against: 30 points then fill 30 of 100.
constexpr float lengthWithoutLeader = 100;

// Without a category the leader is the club with the highest total in the leaderboard. With A at
// 40 and B at 70, club A gets 40 against 70, led by B. At a tie max_element takes the first entry,
// so a club listed later with the same points doesn't lead.
GuildPointsComparison compareClubs(std::optional<Category> category, const GuildInfo::GuildLeagueInstance& season,
                                   const GuildLeague& league) {
    std::optional<GuildLeague::CategoryEntry> leader;
    if (category) {
        leader = league.getCategoryLeader(*category);
    } else if (!league.leaderboard.empty()) {
        const auto& best =
            *std::ranges::max_element(league.leaderboard, {}, &GuildLeague::LeaderboardEntry::guildPoints);
        leader = {best.guildId, best.guildPoints};
    }
    GuildPointsComparison points{season.getTotalGuildPoints(category), 0, season.guildId, "", false};
    // A leader with no points is no leader. The result then keeps its empty leaderId, even if the
    // league named somebody.
    if (!leader || leader->points <= 0) return points;
    return {points.localPoints, leader->points, season.guildId, leader->guildId, leader->guildId == season.guildId};
}

// What he has earned for another club of the league doesn't make him lead for this one.
GuildPointsComparison comparePlayers(std::optional<Category> category, const GuildInfo::GuildLeagueInstance& season,
                                     const GuildLeague& league, const std::string& userId) {
    const auto leader = category ? league.getUserCategoryLeader(*category) : league.getUserWithMostPoints();
    // His points come from this club's season, while the leader comes from the whole league.
    const std::int64_t own =
        category ? season.getPointsForUser(userId, *category) : season.getGuildPointsForUser(userId);
    if (!leader || leader->guildPoints <= 0) return {own, 0, userId, "", false};
    // In a category the club has to match too. If he leads with 50 points earned for club X and
    // the season is club Y's, leads is false although leaderId is his own id. The total is
    // compared by player alone.
    const bool leads = leader->userId == userId && (!category || leader->guildId == season.guildId);
    return {own, leader->guildPoints, userId, leader->userId, leads};
}

// One of the two, or neither for an empty id.
void showPicture(Option option, const std::string& id, GuildPicController& crest, ProfilePicController& avatar,
                 const std::string& seasonId) {
    // Both pictures are switched on each call, since the bar may have shown the other option
    // before. An empty id hides both, and nothing is loaded.
    crest.object().setActive(!id.empty() && option == Option::CLUB);
    avatar.object().setActive(!id.empty() && option == Option::USER);
    if (id.empty()) return;
    // The crest gets the season before its image is asked for; for a player it is set too but his
    // avatar doesn't use it.
    crest.setGuildLeagueSeasonId(seasonId);
    (option == Option::CLUB ? crest.setImageWithGuildId(id) : avatar.setUserAndImage(id)).done();
}

}  // namespace

// For a club userId plays no part; the club is the one in season. Without a category the totals
// are compared.
GuildPointsComparison compareGuildPoints(Option option, std::optional<Category> category,
                                         const GuildInfo::GuildLeagueInstance& season, const GuildLeague& league,
                                         const std::string& userId) {
    return option == Option::CLUB ? compareClubs(category, season, league)
                                  : comparePlayers(category, season, league, userId);
}

void GuildChallengePointsBarItem::describe(TypeDescription<GuildChallengePointsBarItem>& type) {
    using C = GuildChallengePointsBarItem;
    type.name("GuildChallengePointsBarItem")
        .base<Component>()
        .field("slider", &C::slider, required)
        .field("localPoints", &C::localPoints, required)
        .field("leaderPoints", &C::leaderPoints, required)
        .field("userLogo", &C::userLogo, required)
        .field("userLeaderLogo", &C::userLeaderLogo, required)
        .field("guildLogo", &C::guildLogo, required)
        .field("guildLeaderLogo", &C::guildLeaderLogo, required)
        .field("onLeaderRow", &C::onLeaderRow)
        .field("onNonLeaderRow", &C::onNonLeaderRow);
}

// May be called again on the same bar, so it sets every part, including those that an earlier
// result has hidden.
void GuildChallengePointsBarItem::setData(Option option, const GuildPointsComparison& points,
                                          const std::string& seasonId) {
    const bool hasLeader = !points.leaderId.empty();
    (points.localLeads ? onLeaderRow : onNonLeaderRow).raise();
    localPoints->setText(localizedNumber(points.localPoints));
    leaderPoints->setText(hasLeader ? localizedNumber(points.leaderPoints) : "-");
    // When the local side leads, its picture appears only at the leader's place, not twice.
    showPicture(option, points.localLeads ? "" : points.localId, *guildLogo, *userLogo, seasonId);
    showPicture(option, points.leaderId, *guildLeaderLogo, *userLeaderLogo, seasonId);
    // Each call lets the bar grow from zero. The leader's points are the full length, so 30
    // against 120 fills a quarter. The labels show the whole numbers; only the bar goes through
    // float, which is exact for integers up to 16,777,216.
    slider->SetValue(0);
    slider->setMaxValue(hasLeader ? static_cast<float>(points.leaderPoints) : lengthWithoutLeader);
    slider->SetSliderTargetValue(static_cast<float>(points.localPoints));
    slider->TweenValue();
}

void GuildChallengePointsBarChartWidget::describe(TypeDescription<GuildChallengePointsBarChartWidget>& type) {
    using C = GuildChallengePointsBarChartWidget;
    type.name("GuildChallengePointsBarChartWidget")
        .base<Component>()
        .field("optionDropdown", &C::optionDropdown, required)
        .field("totalPointsTitle", &C::totalPointsTitle, required)
        .field("totalPointsBarItem", &C::totalPointsBarItem, required)
        .field("h2hPointsBarItem", &C::h2hPointsBarItem, required)
        .field("tournamentPointsBarItem", &C::tournamentPointsBarItem, required)
        .field("battlePointsBarItem", &C::battlePointsBarItem, required)
        .field("sideEventPointsBarItem", &C::sideEventPointsBarItem, required)
        .field("miscPointsBarItem", &C::miscPointsBarItem, required)
        .operation("updateUI", &C::updateUI);
}

// Keeps both, because updateUI needs them again whenever the option changes.
void GuildChallengePointsBarChartWidget::setData(GuildInfo::GuildLeagueInstance season,
                                                 std::shared_ptr<GuildLeague> league) {
    guildLeagueInstance = std::move(season);
    guildLeague = std::move(league);
    // updateUI casts the chosen index straight to the option type, so the order here, club then
    // player, has to match the values of its enumerators.
    optionDropdown->setOptions(
        {localized("guilds.point-bar-category-club"), localized("guilds.point-bar-category-user")});
    updateUI();
}

void GuildChallengePointsBarChartWidget::updateUI() {
    // updateUI is also registered as an operation and can run before setData has brought a league;
    // the bars then stay as they are.
    if (!guildLeague) return;
    const auto option = static_cast<Option>(optionDropdown->value());
    totalPointsTitle->setText(localized(option == Option::CLUB ? "guilds.point-bar-total-points-club-title"
                                                               : "guilds.point-bar-total-points-user-title"));
    // Takes every bar through the same comparison, so all of them show the same option. A null
    // category stands for the total.
    const auto fill = [&](GuildChallengePointsBarItem& bar, std::optional<Category> category) {
        bar.setData(option, compareGuildPoints(option, category, guildLeagueInstance, *guildLeague, currentUser()->id),
                    guildLeagueInstance.guildLeagueSeasonId);
    };
    fill(*totalPointsBarItem, std::nullopt);
    fill(*h2hPointsBarItem, Category::H2H);
    fill(*tournamentPointsBarItem, Category::TOURNAMENT);
    fill(*battlePointsBarItem, Category::BATTLE);
    fill(*sideEventPointsBarItem, Category::SIDE_EVENT);
    fill(*miscPointsBarItem, Category::MISC);
}
