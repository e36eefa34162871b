/*
 * Fills the statistics panels of a profile. The shot, royale, solo and tournament panels copy
 * counts from a UserSummary into text fields through showCount. The cup panel chooses between the
 * player's own live entries and those of the summary, then raises onActive or onInActive to switch
 * its look. The club panel turns a GuildInfo into one page for each season, keeps the pages in
 * seasonSummaries and shows the one at currentIndex through its bars; turnPage moves among these
 * pages without needing the GuildInfo again.
 */
#include "game/features/profiles/screens/ProfileStats.h"

#include <cmath>
#include <numeric>
#include <ranges>

#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/core/text/NumberExtensions.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/cup/api/TemplatePaths.h"
#include "game/features/cup/widgets/CorvaneCupOverallItemContent.h"
#include "game/features/friends/api/SocialUserInfo.h"
#include "game/features/guilds/api/GuildInfo.h"
#include "game/features/profiles/screens/ProfileBadges.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/online/models/UserSummary.h"
#include "game/table/modes/GameModeManager.h"
#include "game/ui/framework/UIManager.h"

namespace {

void showCount(const Ref<Text>& field, std::int64_t count) { field->setText(localizedNumber(count)); }

}  // namespace

// levelsOf uses this to choose between the player's live campaign data and what a summary holds.
bool ProfilePanel::isOwn(const UserSummary& userSummary) { return userSummary.id == currentUser()->id; }

void GeneralShotStatsUIWidget::describe(TypeDescription<GeneralShotStatsUIWidget>& type) {
    using C = GeneralShotStatsUIWidget;
    type.name("GeneralShotStatsUIWidget")
        .base<Component>()
        .field("ballsPottedTextField", &C::ballsPottedTextField, required)
        .field("bankShotsTextField", &C::bankShotsTextField, required)
        .field("scratchesTextField", &C::scratchesTextField, required)
        .field("foulsTextField", &C::foulsTextField, required);
}

void GeneralShotStatsUIWidget::setData(const UserSummary& userSummary) {
    const GameplayStats& shots = userSummary.gameplayStats;
    showCount(ballsPottedTextField, shots.ballsPocketed);
    showCount(bankShotsTextField, shots.bankShots);
    showCount(scratchesTextField, shots.scratches);
    showCount(foulsTextField, shots.fouls);
}

void PoolRoyaleStatsUIWidget::describe(TypeDescription<PoolRoyaleStatsUIWidget>& type) {
    using C = PoolRoyaleStatsUIWidget;
    type.name("PoolRoyaleStatsUIWidget")
        .base<Component>()
        .field("finalRoundsTextField", &C::finalRoundsTextField, required)
        .field("winsTextField", &C::winsTextField, required)
        .field("challengeOneHighTextField", &C::challengeOneHighTextField, required)
        .field("challengeTwoTextField", &C::challengeTwoTextField, required)
        .field("challengeThreeTextField", &C::challengeThreeTextField, required);
}

void PoolRoyaleStatsUIWidget::setData(const UserSummary& userSummary) {
    // Works on a copy, because the list may hold fewer than three scores. Resizing fills up with
    // zeros and drops what lies beyond the third, so the indexes below are valid: a list with only
    // 40 shows 40, 0 and 0.
    std::vector<int> best = userSummary.battleChallengeHighScores;
    best.resize(3);
    showCount(finalRoundsTextField, userSummary.battleFinalRoundsReached);
    showCount(winsTextField, userSummary.battleWins);
    showCount(challengeOneHighTextField, best[0]);
    showCount(challengeTwoTextField, best[1]);
    showCount(challengeThreeTextField, best[2]);
}

void SoloStatsUIWidget::describe(TypeDescription<SoloStatsUIWidget>& type) {
    using C = SoloStatsUIWidget;
    type.name("SoloStatsUIWidget")
        .base<Component>()
        .field("starTotalTextField", &C::starTotalTextField, required)
        .field("threeStarFirstTryTextField", &C::threeStarFirstTryTextField, required)
        .field("levelsCompletedAllStarsTextField", &C::levelsCompletedAllStarsTextField, required);
}

void SoloStatsUIWidget::setData(const UserSummary& userSummary) {
    showCount(starTotalTextField, userSummary.soloTotalStarsEarned);
    showCount(threeStarFirstTryTextField, userSummary.solo3StarWinsFirstTry);
    // Counts the true values of the same map that the challenge badges are made from, so this
    // number agrees with the one in their label. Levels of true, false and true give 2.
    showCount(levelsCompletedAllStarsTextField,
              std::ranges::count(ChallengeBadgesUIWidget::levelsOf(userSummary) | std::views::values, true));
}

void TournamentStatsUIWidget::describe(TypeDescription<TournamentStatsUIWidget>& type) {
    using C = TournamentStatsUIWidget;
    type.name("TournamentStatsUIWidget")
        .base<Component>()
        .field("tournamentsEnteredTextField", &C::tournamentsEnteredTextField, required)
        .field("roundsCompletedTextField", &C::roundsCompletedTextField, required)
        .field("singleRoundTournamentsCompletedTextField", &C::singleRoundTournamentsCompletedTextField, required)
        .field("multiRoundTournamentsCompletedTextField", &C::multiRoundTournamentsCompletedTextField, required)
        .field("topTenFinishesTextField", &C::topTenFinishesTextField, required)
        .field("tournamentsWonTextField", &C::tournamentsWonTextField, required);
}

void TournamentStatsUIWidget::setData(const UserSummary& userSummary) {
    const UserSummary::TournamentStats& stats = userSummary.tournamentStats;
    showCount(tournamentsEnteredTextField, stats.tournamentsEntered);
    showCount(roundsCompletedTextField, stats.roundsCompleted);
    showCount(singleRoundTournamentsCompletedTextField, stats.singleRoundTournamentsCompleted);
    showCount(multiRoundTournamentsCompletedTextField, stats.multiRoundTournamentsCompleted);
    showCount(topTenFinishesTextField, stats.top10finishes);
    showCount(tournamentsWonTextField, stats.tournamentsWon);
}

// ---- the cup ----

void CorvaneCupStatsWidget::describe(TypeDescription<CorvaneCupStatsWidget>& type) {
    using C = CorvaneCupStatsWidget;
    type.name("CorvaneCupStatsWidget")
        .base<Component>()
        .field("corvaneCupOverallItemContent", &C::corvaneCupOverallItemContent, required)
        .field("corvaneCupInactiveLabel", &C::corvaneCupInactiveLabel, required)
        .field("onActive", &C::onActive)
        .field("onInActive", &C::onInActive);
}

void CorvaneCupStatsWidget::setData(const std::string& userId, const UserSummary& userSummary,
                                    const SocialUserInfo& socialUserInfo) {
    const bool isOwn = userId == currentUser()->id;
    // The player's own entries come from his user data, another's from the summary. Both are taken
    // as of the present time.
    const std::vector<CorvaneCupEntry> entries =
        isOwn ? currentUser()->corvaneCupUserData->combineActiveAndCompletedEntries(TimeUtil::now())
              : CorvaneCupEntry::filtered(userSummary.corvaneCupEntries, TimeUtil::now());
    // The unlock counts only for the player's own profile; another's entries are shown even if the
    // viewer hasn't unlocked the cup himself.
    if (entries.empty() || (isOwn && !isFeatureUnlocked(CueSchoolUnlock::CorvaneCup))) {
        // The name is escaped because it is put into a text that may carry markup, and a player's
        // name shouldn't be read as such.
        corvaneCupInactiveLabel->setText(
            localized(isOwn ? "corvaneCup.profile-cup-inactive" : "corvaneCup.profile-cup-inactive-user",
                      {{"user", Text::escape(socialUserInfo.name)}}));
        return onInActive.raise();
    }
    CorvaneCupOverallItemContent& content = *corvaneCupOverallItemContent;
    // The first entry exists here, since an empty list has already returned above.
    content.setData(entries.front());
    // While a game mode is running the buttons get no action from here, so this panel offers no
    // way out of a game to the cup screen.
    if (!GameModeManager::getCurrentGameMode()) {
        using enum CorvaneCupLoadData::View;
        // The id is captured by value: the press comes long after this call, when the reference
        // passed in may no longer be valid.
        content.setOverallButtonAction([userId] { goToCorvaneCup(userId, OVERALL); });
        content.setTournamentButtonAction([userId] { goToCorvaneCup(userId, TOURNAMENT); });
        content.setBattleButtonAction([userId] { goToCorvaneCup(userId, ROYALE); });
    }
    onActive.raise();
}

void CorvaneCupStatsWidget::goToCorvaneCup(const std::string& userId, CorvaneCupLoadData::View view) {
    UIManager& ui = *UIManager::instance();
    // The popups, the profile among them, are closed only when the screen has loaded, so they stay
    // in view until there is something to replace them.
    ui.loadViewIntoLayer(TemplatePaths::CorvaneCupScreen, LayerType::Screen, CorvaneCupLoadData{userId, view})
        .done(ui, [&ui] { return ui.getUILayer(LayerType::Popups)->unloadAndHideAllViews(); });
    // Posted as soon as loading has begun, without waiting for its result.
    postAnalytics(AnalyticsName::ENTER_MENU, {{AnalyticsKey::MENU, AnalyticsWord::CORVANE_CUP},
                                              {AnalyticsKey::LOCATION_OPENED, AnalyticsWord::PROFILE_MODAL}});
}

// ---- the club ----

void GuildSectionUIBarWidget::describe(TypeDescription<GuildSectionUIBarWidget>& type) {
    using C = GuildSectionUIBarWidget;
    type.name("GuildSectionUIBarWidget")
        .base<Component>()
        .field("points", &C::points, required)
        .field("onSetSlider", &C::onSetSlider)
        .field("onSetCCPoints", &C::onSetCCPoints);
}

void GuildSectionUIBarWidget::setData(std::int64_t earned, std::int64_t totalPoints) {
    // Up to four characters the number is written out, so 9999 stays whole; 10000 has five and is
    // shortened.
    points->setText(std::to_string(earned).size() < 5 ? localizedNumber(earned) : toBigRounded(earned, "N1"));
    // A total below 1 gives an empty bar instead of a division by zero. With 30 of 120 points the
    // share is 0.25.
    const float share = totalPoints < 1 ? 0 : static_cast<float>(earned) / static_cast<float>(totalPoints);
    // Halves go to the even number: 12.5% and 87.5% make 12% and 88%, together a hundred.
    onSetCCPoints.raise(formatNumber(std::nearbyint(share * 100) / 100, "P0"));
    // The slider gets the exact share; only the text above is rounded to whole percents.
    onSetSlider.raise(share);
}

void GuildSectionUIWidget::describe(TypeDescription<GuildSectionUIWidget>& type) {
    using C = GuildSectionUIWidget;
    type.name("GuildSectionUIWidget")
        .base<Component>()
        .field("bars", &C::bars)
        .field("sectionTitle", &C::sectionTitle, required)
        .field("onLoading", &C::onLoading)
        .field("onResult", &C::onResult)
        .field("onNoResult", &C::onNoResult)
        .operation("nextSectionPage", &C::nextSectionPage)
        .operation("previousSectionPage", &C::previousSectionPage);
}

void GuildSectionUIWidget::setData(const GuildInfo* guildInfo, const std::string& userId) {
    // Without a club or a player there is nothing to ask for, and the pages of an earlier call are
    // left as they are.
    if (!guildInfo || userId.empty()) return onNoResult.raise();
    std::vector<const GuildInfo::GuildLeagueInstance*> seasons;
    for (const auto& [id, season] : guildInfo->completedLeagues) seasons.push_back(&season);
    // The active season goes in last because the loop below runs backwards: it becomes the first
    // page, followed by the completed ones from the end of their list. The pointers lead into
    // guildInfo and are used only during this call.
    if (guildInfo->activeLeague) seasons.push_back(&*guildInfo->activeLeague);

    seasonSummaries.clear();
    for (const GuildInfo::GuildLeagueInstance* season : seasons | std::views::reverse) {
        using enum GuildInfo::GuildPointsCategory;
        GuildUserSeasonSummary& page =
            seasonSummaries.emplace_back(GuildUserSeasonSummary{season->localizedSeasonTitle(), {}});
        // The order of the categories decides which bar shows which: the first bar gets H2H, the
        // last of five gets MISC. A change here has to match the order of the bars in the
        // template.
        for (const auto category : {H2H, TOURNAMENT, BATTLE, SIDE_EVENT, MISC})
            page.points.push_back(season->getPointsForUser(userId, category));
    }
    // Keeps the page number across a refresh of the data instead of going back to the first page.
    setSectionPage(currentIndex);
}

void GuildSectionUIWidget::turnPage(int by) {
    const int count = static_cast<int>(seasonSummaries.size());
    // Adding the count keeps the remainder from going negative on a step back: from page 0 of 3, a
    // step of -1 gives (0 - 1 + 3) % 3 = 2, the last page. The test for an empty list also
    // prevents a remainder by zero.
    if (count > 0) setSectionPage(currentIndex = (currentIndex + by + count) % count);
}

void GuildSectionUIWidget::setSectionPage(int index) {
    // With no seasons at all, index 0 already ends here. ssize is signed, so the comparison with
    // an int is sound.
    if (index >= std::ssize(seasonSummaries)) return onNoResult.raise();
    onResult.raise();
    const GuildUserSeasonSummary& page = seasonSummaries[index];
    sectionTitle->setText(page.title);
    // The total is the player's own over all categories of the season, not the club's, so each bar
    // shows what part of his points came from its category. Points of 50, 30, 20, 0 and 0 fill the
    // bars to 50%, 30%, 20% and nothing.
    const std::int64_t total = std::reduce(page.points.begin(), page.points.end());
    // There may be fewer bars than categories but not more, as at throws past the fifth. The total
    // still includes a category that has no bar.
    for (std::size_t bar = 0; bar < bars.size(); ++bar) bars[bar]->setData(page.points.at(bar), total);
}
