/*
 * Drives the screen that follows an event and the one that follows a finished cup. Both read their
 * load data in afterLoad, pick one entry from the current user's cup data and fill labels and
 * standing items from it. The first screen sets its points to zero there and counts them up in
 * didShow, so the two steps must keep that order. The second compares the place with that in the
 * next entry of the list and takes its figures from the reward grant, if there is one.
 */
#include "game/features/cup/screens/CupResults.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/motion/Tween.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/cup/api/CupLoadData.h"
#include "game/features/cup/widgets/CorvaneCupOverallItemContent.h"
#include "game/features/cup/widgets/CorvaneCupUtils.h"
#include "game/online/Current.h"
#include "game/online/models/RewardGrant.h"
#include "game/online/models/User.h"

using namespace CorvaneCupUtils;
using enum CorvaneCupType;

// A type that is neither battle nor tournament gets the overall look. The words must match the
// names of the looks on the screen.
static const char* lookOf(CorvaneCupType type) {
    return type == BATTLE ? "battle" : type == TOURNAMENT ? "tournament" : "overall";
}

void CorvaneCupStandingItem::describe(TypeDescription<CorvaneCupStandingItem>& type) {
    type.name("CorvaneCupStandingItem")
        .base<Component>()
        .field("rankChange", &CorvaneCupStandingItem::rankChange, required);
}

// A positive change means places gained. The item's own object must carry a CorvaneCupButton,
// since it is used without a test.
void CorvaneCupStandingItem::setData(const CorvaneCupEntry& entry, int change) {
    getComponent<CorvaneCupButton>()->setData(entry);
    rankChange->setText(corvaneCupRankChangeFormatter(change));
}

// ---- after an event ----

// The running cup, or the last one as long as he has no points in it: an event that ended together with a cup has
// brought them to that one.
static CorvaneCupEntry cupOf(CorvaneCupType type) {
    // The first entry with points in this standing wins, so the search relies on the running cup
    // coming first in the combined list. With 0 points in the running cup and 40 in the one
    // before, the earlier cup is returned.
    const CorvaneCupUserData& all = *currentUser()->corvaneCupUserData;
    for (const CorvaneCupEntry& cup : all.combineActiveAndCompletedEntries(TimeUtil::now()))
        if (placeIn(cup, type).score > 0) return cup;
    // No cup has points in this standing. Without a running cup either, a default entry gives the
    // screen something to show.
    return all.activeEntry.value_or(CorvaneCupEntry());
}

void CorvaneCupStandingsController::describe(TypeDescription<CorvaneCupStandingsController>& type) {
    using C = CorvaneCupStandingsController;
    type.name("CorvaneCupStandingsController")
        .base<UIScreen>()
        .field("pointsValueLabel", &C::pointsValueLabel, required)
        .field("overallStandingItem", &C::overallStandingItem, required)
        .field("battleStandingItem", &C::battleStandingItem, required)
        .field("tournamentStandingItem", &C::tournamentStandingItem, required)
        .field("onPointsUpdate", &C::onPointsUpdate)
        .field("onPointsFinalUpdate", &C::onPointsFinalUpdate);
}

void CorvaneCupStandingsController::afterLoad() {
    UIScreen::afterLoad();
    const auto& [type, stats] = loadData<CorvaneCupStandingsLoadData>();
    const CorvaneCupEntry entry = cupOf(type);
    // Who had no place before comes from the last.
    const auto show = [&](CorvaneCupStandingItem& item, CorvaneCupType standing, std::optional<int> before) {
        // The cohort's size serves as the old rank of a newcomer: now 12th in a cohort of 50, he
        // is shown as having gained 38 places. Without a current place the change is 0.
        item.setData(entry, getRankChange(placeIn(entry, standing).rank, before.value_or(entry.cohortSize)));
    };
    getComponent<Looks>()->add(lookOf(type));
    show(*overallStandingItem, OVERALL, stats.prevRankCorvaneCup);
    // One of the two items gets data, chosen by the event's kind; the other is not filled.
    show(type == BATTLE ? *battleStandingItem : *tournamentStandingItem, type, stats.prevRankMode);
    // Matches the start value of pointsShown, so the label and the counter agree before the count
    // begins.
    pointsValueLabel->setText(corvaneCupPointsFormatter(0));
}

void CorvaneCupStandingsController::didShow() {
    UIScreen::didShow();
    animatePointsEarned();
}

// The tween passes fractions, and the cast cuts them to whole points: 3.2 and 3.9 both count as 3,
// and the second of them changes nothing.
void CorvaneCupStandingsController::animatePointsEarned() {
    const int earned = loadData<CorvaneCupStandingsLoadData>().corvaneCupStats.score;
    const auto count = [this, earned](float passing) {
        const auto points = static_cast<int>(passing);
        // Stores the new number and compares the old one in one step, so events and text follow
        // whole points and not frames. With nothing earned the number stays 0, and neither event
        // is raised.
        if (std::exchange(pointsShown, points) == points) return;
        (points == earned ? onPointsFinalUpdate : onPointsUpdate).raise();
        pointsValueLabel->setText(corvaneCupPointsFormatter(points));
    };
    tweenFrom(*this, 0.f, static_cast<float>(earned), 1, count, {.ease = Ease::Linear});
}

// ---- after a cup ----

void CorvaneCupEndingScreenController::describe(TypeDescription<CorvaneCupEndingScreenController>& type) {
    using C = CorvaneCupEndingScreenController;
    type.name("CorvaneCupEndingScreenController")
        .base<UIScreen>()
        .field("badgeImage", &C::badgeImage, required)
        .field("pointsValue", &C::pointsValue, required)
        .field("placementValue", &C::placementValue, required)
        .field("gamesPlayedValue", &C::gamesPlayedValue, required)
        .field("gamesWonValue", &C::gamesWonValue, required)
        .field("averageFinishValue", &C::averageFinishValue, required)
        .field("averagePointsValue", &C::averagePointsValue, required)
        .field("battleStandingItem", &C::battleStandingItem, required)
        .field("tournamentStandingItem", &C::tournamentStandingItem, required);
}

void CorvaneCupEndingScreenController::afterLoad() {
    UIScreen::afterLoad();
    const auto& [type, grant] = loadData<CorvaneCupEndingLoadData>();
    const std::vector<CorvaneCupEntry> cups =
        currentUser()->corvaneCupUserData->filteredCompletedEntries(TimeUtil::now());
    // The grant names the cup it belongs to. Without a grant the first finished cup is taken; an
    // id that is not in the list gives end().
    const auto shown =
        grant ? std::ranges::find(cups, grant->corvaneCupRewardDefn.corvaneCupId, &CorvaneCupEntry::corvaneCupId)
              : cups.begin();
    // An empty list or an unknown id leaves shown at the end, which must not be read, so a default
    // entry is used.
    const CorvaneCupEntry entry = shown != cups.end() ? *shown : CorvaneCupEntry();
    getComponent<Looks>()->add(lookOf(type));
    // The distance to the end counts the shown entry too, so more than 1 means that another
    // follows. Of three cups with the second shown it is 2, and shown[1] is the third; with the
    // last one shown it is 1, and the previous rank 0 yields no change.
    updateHeader(type, entry, cups.end() - shown > 1 ? placeIn(shown[1], type).rank : 0);
    showStats(grant.get());
    // The change of place stands in the header, so both items get 0.
    battleStandingItem->setData(entry, 0);
    tournamentStandingItem->setData(entry, 0);
}

void CorvaneCupEndingScreenController::updateHeader(CorvaneCupType type, const CorvaneCupEntry& entry,
                                                    int previousRank) {
    const auto [rank, score] = placeIn(entry, type);
    const std::string change = corvaneCupRankChangeFormatter(getRankChange(rank, previousRank));
    pointsValue->setText(corvaneCupPointsFormatter(score));
    // The space is added together with the change, so a place without one has no trailing blank.
    placementValue->setText(placementOrdinalFormatter(rank) + (change.empty() ? "" : " " + change));
    // Battle and tournament badges depend on the rank alone, the overall badge on the bracket too.
    badgeImage->setSprite(type == BATTLE       ? determineRoyaleBadgeSprite(rank)
                          : type == TOURNAMENT ? determineTournamentBadgeSprite(rank)
                                               : determineCorvaneCupBadgeSprite(rank, entry.bracket));
}

void CorvaneCupEndingScreenController::showStats(const CorvaneCupRewardGrant* grant) {
    // Generic, so that both kinds of figures fit. The number played has a different name in each
    // record and is therefore passed separately.
    const auto show = [this](int played, const auto& stats) {
        gamesPlayedValue->setText(localizedNumber(played));
        gamesWonValue->setText(localizedNumber(stats.firstPlaceFinishes));
        averageFinishValue->setText(formatText("{0:N2}", stats.avgFinishPosition));
        averagePointsValue->setText(formatText("{0:N2}", stats.avgScore));
    };
    // A dynamic_cast of null gives null, so a missing grant, like one of another kind, falls
    // through to the last branch and shows zeros.
    if (const auto* const battles = dynamic_cast<const CorvaneCupBattleRewardGrant*>(grant))
        show(battles->battleTrophyStats.totalBattles, battles->battleTrophyStats);
    else if (const auto* const tournaments = dynamic_cast<const CorvaneCupTournamentRewardGrant*>(grant))
        show(tournaments->tournamentTrophyStats.totalTournaments, tournaments->tournamentTrophyStats);
    else
        show(0, BattleTrophyStats());
}
