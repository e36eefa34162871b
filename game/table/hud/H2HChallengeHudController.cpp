// The widget, and the HUD's side of it: which entry the match counts for, and how its points get there.
#include "game/table/hud/H2HChallengeHudController.h"

#include "engine/base/PerRun.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/motion/TransformTweens.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventHub.h"
#include "game/core/text/LocManager.h"
#include "game/features/h2h/api/H2HEvents.h"
#include "game/features/h2h/api/H2HMatchSession.h"
#include "game/features/h2hchallenge/api/H2HChallenge.h"
#include "game/features/h2hchallenge/api/H2HChallengeServiceApi.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/table/hud/CommonPoolGameUIController.h"
#include "game/table/rules/online/H2HGameManager.h"
#include "game/ui/widgets/UIUtil.h"

namespace {

using Hud = CommonPoolGameUIController;
using Widget = H2HChallengeHudController;

// Set by show and cleared by hide. The HUD's session handler is filtered by it, so that it runs
// just while no widget is up.
PerRun<Ref<Widget>> shownWidget;

// Both ends of the period are inclusive. An entry without a config, a start or an end does not run
// at any time.
bool runsAt(const Hud::ChallengeEntry& entry, Instant time) {
    const auto& challenge = entry.config;
    return challenge && challenge->startTime && challenge->endTime && *challenge->startTime <= time &&
           time <= *challenge->endTime;
}

// Starts at 1 and adds one for each threshold reached: 0.25 stays at level 1, 0.6 passes 0.3 and
// 0.5 and gives level 3, and 1 gives level 5.
int levelAt(float shareOfMultipliers) {
    int level = 1;
    for (const float step : {0.3f, 0.5f, 0.8f, 1.f}) level += shareOfMultipliers >= step;
    return level;
}

}  // namespace

void H2HChallengeHudController::describe(TypeDescription<H2HChallengeHudController>& type) {
    type.name("H2HChallengeHudController")
        .base<Component>()
        .field("h2hChallengePointsSpawnDelay", &Widget::h2hChallengePointsSpawnDelay)
        .field("originRect", &Widget::originRect, required)
        .field("points", &Widget::points, required)
        .field("multiplier", &Widget::multiplier, required)
        .field("flyingPoints", &Widget::flyingPoints, required)
        .field("onShow", &Widget::onShow)
        .field("onHide", &Widget::onHide)
        .field("onShowScore", &Widget::onShowScore)
        .field("onHideScore", &Widget::onHideScore)
        .field("onMultiplierBump", &Widget::onMultiplierBump)
        .field("onLevel1", &Widget::onLevel1)
        .field("onLevel2", &Widget::onLevel2)
        .field("onLevel3", &Widget::onLevel3)
        .field("onLevel4", &Widget::onLevel4)
        .field("onLevel5", &Widget::onLevel5);
}

bool H2HChallengeHudController::isHudShowing() { return static_cast<bool>(*shownWidget); }

void H2HChallengeHudController::show() {
    *shownWidget = this;
    onShow.raise();
}

void H2HChallengeHudController::hide() {
    *shownWidget = nullptr;
    onHide.raise();
}

// A level outside 1 to 5 raises nothing.
void H2HChallengeHudController::setLevel(int level) {
    Event<>* const events[] = {&onLevel1, &onLevel2, &onLevel3, &onLevel4, &onLevel5};
    if (level >= 1 && level <= std::ssize(events)) events[level - 1]->raise();
}

void H2HChallengeHudController::setMultiplier(float value) { multiplier->setText(formatText("{0}x", value)); }

// The count in progress is stopped first, or its next step would write over the new value.
// pointsAdding is left alone, so points still in flight are added on top of the new total.
void H2HChallengeHudController::setPoints(int value) {
    counting.kill();
    totalPoints = value;
    points->setText(UIUtil::amountText(value));
}

// The fraction is cut off, not rounded: 12.9 flies in as 12.
void H2HChallengeHudController::addPoints(float earned) {
    delayedCall(*this, h2hChallengePointsSpawnDelay, [this, whole = static_cast<int>(earned)] { flyIn(whole); });
}

// The points are booked in pointsAdding at take-off and reach the total after landing. Until then
// the pending amount keeps the score from being hidden.
void H2HChallengeHudController::flyIn(int earned) {
    showScore();
    pointsAdding += earned;
    const Ref<Object> flyer = instantiate(*flyingPoints, flyingPoints->parent());
    flyer->getComponentInChildren<Text>(true)->setText("+" + localizedNumber(earned));
    flyer->setActive(true);
    flyer->transform().setPosition(originRect->position());
    const auto arrive = [this, flyer] {
        destroy(flyer.get());
        updateTotalPoints();
    };
    // The copy flies to where the switched-off template stands, so moving the template moves the
    // target.
    tweenPosition(flyer->transform(), flyingPoints->transform().position(), 0.7f,
                  {.delay = 0.1f, .ease = Ease::InBack, .onComplete = arrive});
}

// Counts everything pending, including points still in flight. If 20 are being counted onto 100
// when 30 more land, totalPoints is still 100 and pointsAdding is 50, so the new count runs from
// 100 to 150.
void H2HChallengeHudController::updateTotalPoints() {
    counting.kill();
    const int added = pointsAdding;
    const auto finish = [this, added] {
        totalPoints += added;
        // Subtracts the amount counted instead of setting zero, because more points may have taken
        // off during the count.
        pointsAdding -= added;
        // Waits a second and looks again, so that points which took off meanwhile keep the score
        // on screen.
        delayedCall(*this, 1, [this] {
            if (pointsAdding <= 0) onHideScore.raise();
        });
    };
    counting = tweenFrom(*this, totalPoints, totalPoints + added, 1,
                         [this](int shown) { points->setText(UIUtil::amountText(shown)); }, {.onComplete = finish});
}

// ---- the HUD's side ----

const CommonPoolGameUIController::ChallengeEntry* CommonPoolGameUIController::getH2HChallengeUserData(
    const H2HChallengeUserData& data, Instant timestamp) {
    // Completed entries are searched before the active one. The result points into data and is
    // valid no longer than the entry it was found in.
    for (const auto& [id, entry] : data.completedEntries)
        if (runsAt(entry, timestamp)) return &entry;
    return data.activeEntry && runsAt(*data.activeEntry, timestamp) ? &*data.activeEntry : nullptr;
}

const CommonPoolGameUIController::ChallengeEntry* CommonPoolGameUIController::getCurrentH2HChallengeEntry(
    const H2HChallengeUserData& data) const {
    // The start of the match decides, not the present time: a match begun before the challenge
    // ended still counts for it.
    const auto start = matchSession ? matchSession->getLastH2HMatchEvent<H2HMatchStartedEvent>() : nullptr;
    return start ? getH2HChallengeUserData(data, start->timestamp) : nullptr;
}

void CommonPoolGameUIController::followH2HChallenge() {
    if (!h2hChallengeHudController || !matchSession) return;
    // Clears earlier hub subscriptions, so that a repeated call does not handle these events
    // twice.
    EventHub::instance()->unsubscribe(*this);
    EventHub::instance()->subscribe<UserH2HChallengeDataUpdatedEvent>(*this, [this](const auto& event) {
        if (event.H2HChallenge) showH2HChallenge(*event.H2HChallenge);
    });
    // A new match tells its start only when both tables are loaded.
    EventHub::instance()->subscribe<H2HMatchSessionUpdatedEvent>(
        *this, [this](const auto&) { showH2HChallenge(*currentUser()->h2hChallenges); },
        [](const auto&) { return !Widget::isHudShowing(); });
    if (auto* const game = dynamic_cast<H2HGameManager*>(&*RuzuDuzuGameManager::instance()))
        game->OnH2HChallengePointsEarnedAction.add(*this, [this](float points) { onUpdateH2HChallengePoints(points); });
}

void CommonPoolGameUIController::showH2HChallenge(const H2HChallengeUserData& data) {
    const ChallengeEntry* const entry = getCurrentH2HChallengeEntry(data);
    if (!entry) return;
    Widget& widget = *h2hChallengeHudController;
    // Finished challenges, friend matches and matches with a checkpoint challenge id show no
    // widget.
    if (entry->allStagesCompleted() || matchSession->isFriendMatch() ||
        !matchSession->checkpointChallengeMatchId().empty())
        return widget.hide();
    widget.setMultiplier(entry->multiplier().value_or(1));
    widget.show();
    // The index counts from zero: index 1 of 4 multipliers is 2 / 4 = 0.5, which is level 3. An
    // empty list would mean dividing by zero.
    if (const H2HChallengeCohort* const cohort = entry->cohort(); cohort && !cohort->pointMultipliers.empty())
        widget.setLevel(levelAt(static_cast<float>(entry->multiplierIndex + 1) /
                                static_cast<float>(cohort->pointMultipliers.size())));
}

void CommonPoolGameUIController::onUpdateH2HChallengePoints(float pointsEarned) {
    if (!h2hChallengeHudController || !matchSession) return;
    const ChallengeEntry* const entry = getCurrentH2HChallengeEntry(*currentUser()->h2hChallenges);
    if (!entry || entry->allStagesCompleted()) return;
    // The first report for another challenge starts the points at zero. This comes before the test
    // for earned points, so a report of zero resets them too.
    if (std::exchange(previousH2HChallengeIdOnBallSunk, entry->h2hChallengeId) != entry->h2hChallengeId)
        h2hChallengeHudController->setPoints(0);
    if (pointsEarned <= 0) return;
    // The multiplier is read now and captured as a plain flag, since the entry may have been
    // replaced when the delayed call runs.
    delayedCall(*this, 0.1f, [this, pointsEarned, isMultiplied = entry->multiplier().value_or(1) > 1] {
        if (isMultiplied) h2hChallengeHudController->showMultiplierBump();
        h2hChallengeHudController->addPoints(pointsEarned);
    });
}
