/*
 * Builds a strip of tour cards and, when a tour has opened since the stored visit, plays its
 * opening. initialize must run first: it counts the open tours, compares them with the number kept
 * in the client settings, makes the cards and chooses the first page. showTours then scrolls to
 * the new tour, and scrollToFinished opens it and stores the new number. Tours are numbered from 1
 * and pages from 0, so tour n sits at index n - 1. The eight-ball controller adds the lock state
 * of its tab.
 */
#include "game/features/h2h/screens/tours/TourController.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Snappers.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/features/h2h/screens/tours/EnterTourAction.h"
#include "game/features/h2h/screens/tours/TourCard.h"
#include "game/online/Current.h"
#include "game/online/accounts/OwnFlags.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/User.h"

static bool isTourOpen(const std::shared_ptr<H2HConfigItem>& tour) {
    return !service<H2HServiceApi>().isTourEntryLocked(*currentUser(), *tour);
}

// Gives no type name here; the two derived controllers add theirs.
void TourController::describe(TypeDescription<TourController>& type) {
    type.base<Component>()
        .field("tourCardTemplate", &TourController::tourCardTemplate, required)
        .field("pageDotTemplate", &TourController::pageDotTemplate, required)
        .field("scrollRect", &TourController::scrollRect, required)
        .field("horizontalSnap", &TourController::horizontalSnap, required);
}

void TourController::initialize(const TourSelectLoadData& loadData) {
    const bool isFriend = loadData.friendUserId.has_value();
    const Tours tours = toursOnOffer(isFriend);
    // Must be set before celebratedSoFar, which can fall back on it, and before addCard, which
    // compares with it.
    realHighestTourUnlocked = countOpen(tours);
    // With 3 stored and 4 open, tour 4 is celebrated. celebratedSoFar stands on the left and so
    // runs for a friend's selection too, which means that such a visit can also store the first
    // number.
    doUnlockCelebration = realHighestTourUnlocked > celebratedSoFar() && !isFriend;
    for (const auto& tour : tours) addCard(tour, loadData.friendUserId);
    // Without cards the upper bound of the clamp below would be -1, under its lower bound, which
    // std::clamp does not allow.
    if (cards.empty()) return;

    const bool isAskedFor = loadData.config && loadData.config->tourType == tourType;
    // A celebration starts one tour before the new one, so that there is a way to scroll; next
    // comes the tour asked for, then the highest open one. If tour 4 is new, firstTour is 3 and
    // the page 2. The clamp catches 0 when nothing is open, and tours beyond the strip.
    const int firstTour = doUnlockCelebration ? realHighestTourUnlocked - 1
                          : isAskedFor        ? loadData.config->tour
                                              : realHighestTourUnlocked;
    firstPage = std::clamp(firstTour - 1, 0, static_cast<int>(cards.size()) - 1);
    horizontalSnap->onPageChanged.add(*this, [this](int page) { showPage(page); });
    horizontalSnap->jumpToPage(firstPage);
    showPage(firstPage);
}

// Stops at the first missing number, and for a friend at the first tour without friend challenges,
// even if later ones allow them. This keeps the list free of gaps, on which the step from tour
// number to index relies.
TourController::Tours TourController::toursOnOffer(bool isFriend) const {
    Tours tours;
    const auto catalogue = currentGameData();
    const auto* const configs = catalogue->h2hConfigs.find(tourType);
    for (int number = 1; configs && configs->contains(number); ++number) {
        if (isFriend && !configs->at(number)->friendChallengeEnabled) break;
        tours.push_back(configs->at(number));
    }
    return tours;
}

// Counts the open tours at the start, not all of them: open, open, locked, open gives 2.
int TourController::countOpen(const Tours& tours) {
    return static_cast<int>(std::ranges::find_if_not(tours, isTourOpen) - tours.begin());
}

// The first visit celebrates nothing.
int TourController::celebratedSoFar() {
    if (!editableClientSettings().keyValues.contains(highestUnlockTourKey))
        storeCelebrated(countOpen(toursOnOffer(false)));
    const auto* const stored = editableClientSettings().keyValues.at(highestUnlockTourKey).as<std::int64_t>();
    // A stored value that is no integer counts as up to date, and nothing is celebrated.
    return stored ? static_cast<int>(*stored) : realHighestTourUnlocked;
}

void TourController::storeCelebrated(int tour) {
    editableClientSettings().keyValues[highestUnlockTourKey] = JsonValue(std::int64_t{tour});
    saveClientSettings();
}

void TourController::addCard(const std::shared_ptr<H2HConfigItem>& tour,
                             const std::optional<std::string>& friendUserId) {
    // The new tour is really open already; its card is only shown closed until scrollToFinished.
    const bool opensLater = doUnlockCelebration && tour->tour == realHighestTourUnlocked;
    Object& card = *instantiate(tourCardTemplate, &scrollRect->content->object());
    card.getComponent<EnterTourAction>()->setData(tour, friendUserId);
    card.getComponent<TourCardFlip>()->config = tour;
    cards.emplace_back(card.getComponent<TourCardCommonFront>());
    cards.back()->setData(tour, isTourOpen(tour) && !opensLater, friendUserId.has_value());
    instantiate(pageDotTemplate, &horizontalSnap->pagination->object());
}

void TourController::showPage(int page) {
    // On page 2 the cards get the distances 2, 1, 0, 1, 2 and so on.
    for (int index = 0; const auto& card : cards) card->setDistance(std::abs(index++ - page));
}

void TourController::showTours() {
    // Later calls do nothing, as isScrollingToNewTour is not reset.
    if (!doUnlockCelebration || std::exchange(isScrollingToNewTour, true)) return;
    // Kept in a member because it has to outlast this call, until scrollToFinished releases it.
    celebrationLock = InputLock(*this, TOUR_SCREEN_LOCK, LockVisual::none);
    horizontalSnap->goToPage(realHighestTourUnlocked - 1);
    delayedCall(*this, 0.7f, [this] { scrollToFinished(); });
}

void TourController::scrollToFinished() {
    cards[realHighestTourUnlocked - 1]->unlock();
    doUnlockCelebration = false;
    celebrationLock.release();
    // Stored only now, so a player who leaves before the card has opened sees the celebration at
    // his next visit.
    storeCelebrated(realHighestTourUnlocked);
}

void TourController::setScrollActivity(bool enable) { scrollRect->setEnabled(enable); }

TavButton* TourController::getTourOneEnterButton() const {
    return cards.empty() ? nullptr : cards.front()->GetEnterButtonTavButton();
}

void FastBreakTourController::describe(TypeDescription<FastBreakTourController>& type) {
    type.name("FastBreakTourController").base<TourController>();
}

void EightBallTourController::describe(TypeDescription<EightBallTourController>& type) {
    using C = EightBallTourController;
    type.name("EightBallTourController")
        .base<TourController>()
        .field("tab", &C::tab, required)
        .field("eightBallNewBadge", &C::eightBallNewBadge, required)
        .field("trophyUnlockRequirementTextField", &C::trophyUnlockRequirementTextField, required)
        .field("unlock8ball", &C::unlock8ball);
}

void EightBallTourController::initialize(const TourSelectLoadData& loadData) {
    TourController::initialize(loadData);
    const int trophiesNeeded = currentGameData()->lockModeConfig.eightballTrophyCount;
    // The flag is raised only if the mode needs trophies and the user has it unlocked. isLocked
    // reads the flags afterwards, so the tab opens on this same visit.
    const bool isNew = trophiesNeeded > 0 && currentUser()->h2hUserData->eightballModeUnlocked &&
                       raiseOwnFlag(EIGHT_BALL_MODE_UNLOCKED);
    const bool isLocked = trophiesNeeded > 0 && !editableClientSettings().flags.contains(EIGHT_BALL_MODE_UNLOCKED);
    trophyUnlockRequirementTextField->setText(isLocked ? formatText("{0} <sprite=4>", trophiesNeeded) : "");
    tab->show("locked", isLocked);
    eightBallNewBadge->setActive(isNew);
    // Comes last, when tab and badge already show the new state.
    if (isNew) unlock8ball.raise();
}
