/*
 * Shows the written rules of a tournament, the prizes of each rank by division, and the scoring
 * lines of a single table. The screens follow one pattern: beginLoad starts the fetches or child
 * views and registers them as load dependencies, and afterLoad fills the widgets and attaches the
 * listeners. In the rules and prizes modal, a fetched config feeds the division tabs, and the
 * chosen division is passed on to the prize list. The tabbed variant hands one shared load data to
 * whichever sub-view is opened. For a table, the challenge config is turned into localized
 * bullets, sorted into general rules, shot points and penalties.
 */
#include "game/features/tournaments/screens/TournamentRules.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/scene/Template.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/features/analytics/api/GameAnalyticsUtils.h"
#include "game/features/tournaments/widgets/EventRanking.h"
#include "game/features/tournaments/widgets/TournamentRewardsList.h"
#include "game/ui/framework/lists/Tabs.h"
#include "game/ui/framework/views/UILayer.h"
#include "game/ui/framework/widgets/SmallWidgets.h"

using Item = TournamentRulesItemController;
using Modal = TournamentRulesRewardsModalController;
using Screen = TournamentRulesScreenController;
using namespace TournamentUIUtil;

// ---- prizes ----

void TournamentRewardsController::describe(TypeDescription<TournamentRewardsController>& type) {
    type.name("TournamentRewardsController")
        .base<Component>()
        .field("list", &TournamentRewardsController::list, required)
        .field("tooltipParent", &TournamentRewardsController::tooltipParent, required);
}

// Fills one row with what is common to the division, then lets forEachRank work from it and the
// reward preview, so every shared field has to be set before that call.
void TournamentRewardsController::show(const TournamentConfigItem& config, const Division& division) {
    TournamentRewardsListItemData row;
    row.selectedDivision = division.divisionType;
    row.maxParticipants = division.maxParticipants;
    row.guildPointsEnabled = config.guildPointsEnabled;
    row.guildPointsMultiplier = division.guildMultiplier();
    // A multiplier of 1 leaves points unchanged, so a configured bonus of 2 counts as 1 while the
    // guild bonus is off.
    row.guildBonusPointsMultiplier = config.guildBonusEnabled ? config.guildBonusMultiplier : 1;
    row.infoParent = tooltipParent;
    // Clears an open tooltip before the list gets new data, since it would otherwise describe a
    // row of the former division.
    TournamentRewardsListItem::clearTooltip();
    list->setData(row.forEachRank(division.rewardPreview));
}

// ---- rules and prizes ----

void TournamentRulesRewardsModalController::describe(TypeDescription<TournamentRulesRewardsModalController>& type) {
    // The two tab handlers are reached through these operation names and not by a direct call, so
    // a renamed string must be changed wherever it is used.
    type.name("TournamentRulesRewardsModalController")
        .base<UIScreen>()
        .field("looks", &Modal::looks, required)
        .field("header", &Modal::header, required)
        .field("divisionTabs", &Modal::divisionTabs, required)
        .field("rewardsView", &Modal::rewardsView, required)
        .field("rewardTabTitle", &Modal::rewardTabTitle, required)
        .field("tournamentRulesText", &Modal::tournamentRulesText, required)
        .operation("onRulesEnter", &Modal::onRulesEnter)
        .operation("onRewardsEnter", &Modal::onRewardsEnter);
}

// The prizes open on his own division.
void TournamentRulesRewardsModalController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // Without an entry the highest division he is eligible for is taken. This is settled before
    // fetchRewards starts, because that reads selectedDivision to pick the tab.
    const auto entry = tournamentService().getUserTournamentEntry(tournament().id);
    selectedDivision = entry ? entry->division : tournamentService().getMaxEligibleDivision();
    addLoadDependency(fetchRewards().toPromise());
    UIScreen::beginLoad(std::move(loadPromise), std::move(data), std::move(restoreState));
}

// Runs after the first fetch has finished, as that is a load dependency. The tab listener is
// therefore not yet attached when fetchRewards first fills the tabs.
void TournamentRulesRewardsModalController::afterLoad() {
    UIScreen::afterLoad();
    const TournamentConfigItem& config = *tournament().config;
    // The prizes count as final when several stages lead to them, or when they belong to a linked
    // tournament.
    const bool areFinal = config.isMultiStage() || !config.metadata.rewardTableTournamentId.empty();
    rewardTabTitle->setText(localized(areFinal ? "common.final-rewards" : "common.rewards"));
    tournamentRulesText->setText(config.localizedRules());
    header->setData(tournament().config).done();
    divisionTabs->onSelected.add(whileLoaded(), [this](DivisionType type) { selectDivision(type); });
    subscribe<TournamentScheduleUpdatedEvent>([this](const auto&) {
        // Fetches again only if a config was obtained before; a modal showing no rewards stays as
        // it is.
        if (updatedTournamentConfig) fetchRewards().forget();
    });
}

// A qualifier shows those of the tournament to which it leads. Without them the rules still show.
Task<> TournamentRulesRewardsModalController::fetchRewards() {
    const std::string& linkedId = tournament().config->metadata.rewardTableTournamentId;
    try {
        // On failure the exception is swallowed and updatedTournamentConfig keeps its former
        // value: null on the first load, which gives the "noRewards" look, or the earlier prizes
        // on a refresh.
        updatedTournamentConfig = co_await tournamentService().getTournamentRewardsAndUpdateConfigIfNeeded(
            linkedId.empty() ? tournament().id : linkedId);
    } catch (const Exception&) {
    }
    // The screen may have gone during the await, and its widgets must not be touched then.
    if (!isAlive()) co_return;
    const bool hasRewards = updatedTournamentConfig && !updatedTournamentConfig->divisions.empty();
    looks->show("noRewards", !hasRewards);
    if (!hasRewards) co_return;
    // A linked tournament or an updated config may lack the selected division. The first one is
    // taken instead, which also guarantees that selectDivision finds a match; this relies on the
    // check for empty divisions above.
    if (!divisionOf(*updatedTournamentConfig, selectedDivision))
        selectedDivision = updatedTournamentConfig->divisions.front()->divisionType;
    divisionTabs->show(updatedTournamentConfig->divisions, selectedDivision);
    // Called directly so that the prizes are drawn even while nothing listens to the tabs, as on
    // the first load.
    selectDivision(selectedDivision);
}

// Needs a fetched config that contains the given type, since both pointers are dereferenced
// unchecked. The choice is stored within the call, so a later refresh keeps it.
void TournamentRulesRewardsModalController::selectDivision(DivisionType type) {
    rewardsView->show(*updatedTournamentConfig, *divisionOf(*updatedTournamentConfig, selectedDivision = type));
}

// Reports the visit on each entry, then switches the look. Whether there are prizes at all is a
// separate look, set by fetchRewards.
void TournamentRulesRewardsModalController::showTab(bool isRewards) {
    postEnterMenu("TOURNAMENT_INFO", isRewards ? "REWARDS" : "RULES");
    looks->show("rewards", isRewards);
}

void RulesRewardsController::describe(TypeDescription<RulesRewardsController>& type) {
    using C = RulesRewardsController;
    type.name("RulesRewardsController")
        .base<UIScreen>()
        .field("tabs", &C::tabs, required)
        .field("subViews", &C::subViews, required)
        .field("rulesView", &C::rulesView, required)
        .field("rewardsView", &C::rewardsView, required);
}

void RulesRewardsController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // Set before the first tab loads, because the sub-views receive this same load data and can
    // find the screen through it.
    loadData<LoadData>().view = this;
    // The rules tab loads together with the screen. With allSettled, a failure of that view still
    // lets the screen open.
    addLoadDependency(allSettled<void>({handleTabSelected(0)}));
    UIScreen::beginLoad(std::move(loadPromise), std::move(data), std::move(restoreState));
}

void RulesRewardsController::afterLoad() {
    UIScreen::afterLoad();
    // Selected before the listener is attached, so that this does not load the rules view a second
    // time.
    tabs->setSelected(0);
    tabs->onTabSelected.add(whileLoaded(), [this](int index, UISelectableBase&) { handleTabSelected(index).done(); });
}

Promise<> RulesRewardsController::handleTabSelected(int index) {
    // Only two tabs have a view: 0 opens the rules and 1 the rewards. A higher index resolves at
    // once and leaves the layer as it was.
    if (index > 1) return Promise<>::resolved();
    return all(subViews->loadView((index == 0 ? rulesView : rewardsView).get(), loadData<LoadData>()));
}

// ---- the rules of a table ----

void TournamentRulesItemController::describe(TypeDescription<TournamentRulesItemController>& type) {
    type.name("TournamentRulesItemController")
        .base<Component>()
        .field("looks", &Item::looks, required)
        .field("scoreTypeDescriptionLabel", &Item::scoreTypeDescriptionLabel, required)
        .field("rulesContent", &Item::rulesContent, required)
        .field("shotPointsContent", &Item::shotPointsContent, required)
        .field("penaltyPointsContent", &Item::penaltyPointsContent, required)
        .field("bulletTemplate", &Item::bulletTemplate, required);
}

// Special shots bring points where points count, and break ties where shots do.
void TournamentRulesItemController::setData(const TournamentChallengeConfig& challenge) {
    // Null when the table is scored by shots; the pointer serves below both as the flag and as the
    // source of the penalty for a miss.
    const TournamentChallengePocketPointsConfig* const forPoints = challenge.pocketPointsConfig();
    looks->show("forPoints", forPoints);
    scoreTypeDescriptionLabel->setText(localized(forPoints ? "tournaments.rules-score-description-pocketPoints"
                                                           : "tournaments.rules-score-description-standard"));
    // Removes the bullets of an earlier call first, otherwise the lines of two tables would pile
    // up when the widget is reused.
    for (const Ref<Object>& content : {rulesContent, shotPointsContent, penaltyPointsContent})
        for (const auto* const line : content->getComponentsInChildren<BulletPointUIElement>(true))
            destroy(&line->object());
    if (!forPoints) addRulesBullet(*shotPointsContent, "rules-consecutive");
    if (challenge.tiebreakerPoints) addShotBullets(*shotPointsContent, *challenge.tiebreakerPoints);
    // Penalties are shown by their size, with the sign left to the wording: a configured -2 reads
    // as 2.
    addRulesBullet(*penaltyPointsContent, "rules-scratch", std::abs(challenge.pointsLostForScratch));
    if (forPoints)
        addRulesBullet(*penaltyPointsContent, "rules-missshot", std::abs(forPoints->lostPointsForMissedShot));
    for (const TournamentChallengeStyle style : challenge.styles) addStyle(challenge, style);
}

void TournamentRulesItemController::addShotBullets(Object& content, const TiebreakerPoints& points) const {
    addRulesBullet(content, "rules-two-ball", points.twoBallsSameShot);
    addRulesBullet(content, "rules-three-ball", points.threePlusBallsSameShot);
    addRulesBullet(content, "rules-kick", points.kickShot);
    addRulesBullet(content, "rules-bank", points.bankShot);
    addRulesBullet(content, "rules-combo", points.comboShot);
    addRulesBullet(content, "rules-carom", points.caromShot);
}

void TournamentRulesItemController::addStyle(const TournamentChallengeConfig& challenge,
                                             TournamentChallengeStyle style) const {
    using enum TournamentChallengeStyle;
    // Both styles share the dead pocket penalty and the "-v2" wording of their description.
    const bool closesPockets = style == deadPockets || style == eliminator;
    if (closesPockets)
        addRulesBullet(*penaltyPointsContent, "rules-deadpockets", std::abs(challenge.getDeadPocketPoints()));
    if (style == explodingBalls)
        addRulesBullet(*penaltyPointsContent, "rules-explodingballs", std::abs(challenge.getExplodingBallHitPoints()));
    // Blocker balls that cost nothing get no penalty line, though their description is still
    // added.
    if (style == blockerBalls && challenge.getObstacleBallHitPoints() != 0)
        addRulesBullet(*penaltyPointsContent, "rules-blockerballs", std::abs(challenge.getObstacleBallHitPoints()));
    // The key is built from the enum's name, so renaming a style or adding one calls for a
    // matching text. Eliminator, for example, gives "rules-game-description-eliminator-v2". The
    // dead pocket points are passed for every style.
    addRulesBullet(*rulesContent, "rules-game-description-" + enumName(style) + (closesPockets ? "-v2" : ""),
                   challenge.getDeadPocketPoints());
}

// The points are always handed to the text, as 0 when the caller gives none, so a line without a
// number simply has no use for the placeholder.
void TournamentRulesItemController::addRulesBullet(Object& content, const std::string& key, int points) const {
    instantiate(bulletTemplate, &content)
        ->getComponent<BulletPointUIElement>()
        ->SetText(localized("tournaments." + key, {{"points", std::to_string(points)}}));
}

void TournamentRulesScreenController::describe(TypeDescription<TournamentRulesScreenController>& type) {
    type.name("TournamentRulesScreenController")
        .base<UIScreen>()
        .field("header", &Screen::header, required)
        .field("tournamentRulesItemController", &Screen::tournamentRulesItemController, required)
        .operation("onContinueButtonClicked", &Screen::onContinueButtonClicked);
}

void TournamentRulesScreenController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    addLoadDependency(header->setData(loadData<TournamentRulesLoadData>().tournamentConfig));
    UIScreen::beginLoad(std::move(loadPromise), std::move(data), std::move(restoreState));
}

void TournamentRulesScreenController::afterLoad() {
    UIScreen::afterLoad();
    const auto& data = loadData<TournamentRulesLoadData>();
    const auto& challenges = data.divisionStageConfig->challengeInfo;
    // The index counts from zero and the label from one, both padded to two digits: index 0 of 5
    // tables shows as 01 and 05.
    header->setSubTitle(localized("tournaments.challenge-counter",
                                  {{"current", formatNumber(data.challengeIndex + 1, "D2")},
                                   {"total", formatNumber(data.divisionStageConfig->numChallenges(), "D2")}}));
    // An index past the listed challenges leaves the rules widget unfilled, while the counter
    // above is still shown.
    if (data.challengeIndex < std::ssize(challenges))
        tournamentRulesItemController->setData(*challenges[data.challengeIndex]);
}

void TournamentRulesScreenController::onContinueButtonClicked() {
    const auto& dismissAction = loadData<TournamentRulesLoadData>().dismissAction;
    // A supplied action replaces the dismissal, so closing the screen is then up to that action.
    dismissAction ? dismissAction() : dismiss();
}
