/*
 * Shows trophies and results for one kind of tour. The trophy widget works by itself: on waking it
 * adds up the current user's trophies over the configured tours. The statistics widget waits until
 * a screen hands it a player's numbers through setData(). The free functions read the client
 * settings and the current user, so their answers can change between calls.
 */
#include "game/features/h2h/widgets/TourWidgets.h"

#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/types/EnumName.h"
#include "game/core/text/LocManager.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/User.h"

// There are two tabs for three types, so nine ball falls under eight ball.
TourType lastMatchedTourTab() {
    return lastMatchedTourType() == TourType::fastbreak ? TourType::fastbreak : TourType::eightball;
}

TourType lastMatchedTourType() {
    // Eight ball isn't looked up because it is the fallback, also for a setting that is absent or
    // unknown. Another type has to be added to this list to be recognised.
    for (const TourType type : {TourType::nineball, TourType::fastbreak})
        if (currentClientSettings().isKeyValuesEqual("MODE.LAST_MATCHED_TOUR_TYPE", enumName(type))) return type;
    return TourType::eightball;
}

// Needs a current user with head-to-head data. A tour without an entry counts as 0 trophies.
int ownTrophiesIn(const H2HConfigItem& tour) {
    const H2HUserData& own = *currentUser()->h2hUserData;
    const TourEntry* const entry = own.getTour(tour.tourType).entries.find(tour.tour);
    return entry ? entry->trophies : 0;
}

void TourTotalTrophiesUIWidget::describe(TypeDescription<TourTotalTrophiesUIWidget>& type) {
    // onWake() uses the text and the bar without testing them, hence required.
    type.name("TourTotalTrophiesUIWidget")
        .base<Component>()
        .field("tourType", &TourTotalTrophiesUIWidget::tourType)
        .field("textField", &TourTotalTrophiesUIWidget::textField, required)
        .field("progressBar", &TourTotalTrophiesUIWidget::progressBar, required);
}

// The sums are taken on waking; this class doesn't follow later changes. With 120 of 300 trophies
// in one tour and no entry in another of 500, it shows 120/800.
void TourTotalTrophiesUIWidget::onWake() {
    int current = 0, most = 0;
    for (const auto& [number, tour] : currentGameData()->h2hConfigs.at(tourType)) {
        current += ownTrophiesIn(*tour);
        most += tour->maxTrophies;
    }
    textField->setText(formatText("<sprite=6> {0:N0}<#80d4ff>/{1:N0}</color> <sprite=4>", current, most));
    // The range goes first, so that the value is set against it and not against an earlier one.
    progressBar->setMinValue(0);
    progressBar->setMaxValue(static_cast<float>(most));
    progressBar->setValue(static_cast<float>(current));
}

void TourStatsUIWidget::describe(TypeDescription<TourStatsUIWidget>& type) {
    using C = TourStatsUIWidget;
    type.name("TourStatsUIWidget")
        .base<Component>()
        .field("totalTrophiesTextField", &C::totalTrophiesTextField, required)
        .field("coinsWonTextField", &C::coinsWonTextField, required)
        .field("winsTextField", &C::winsTextField, required)
        .field("winsPercentageTextField", &C::winsPercentageTextField, required)
        .field("longestWinStreakTextField", &C::longestWinStreakTextField, required);
}

void TourStatsUIWidget::setData(const UserSummary::TourStats& stats) {
    // Without the cast 3 wins in 4 games would divide to 0 instead of 0.75, and without the test a
    // player with no games would cause a division by zero. The share stays a fraction, which the
    // P1 format writes as a percentage.
    const double shareWon = stats.h2hGamePlayed > 0 ? static_cast<double>(stats.h2hGamesWon) / stats.h2hGamePlayed : 0;
    totalTrophiesTextField->setText(localizedNumber(stats.totalTrophies()));
    coinsWonTextField->setText(localizedNumber(stats.coinsWon));
    winsTextField->setText(localizedNumber(stats.h2hGamesWon));
    winsPercentageTextField->setText(formatNumber(shareWon, "P1"));
    longestWinStreakTextField->setText(localizedNumber(stats.h2hLongestWinningStreak));
}
