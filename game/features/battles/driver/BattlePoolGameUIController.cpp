#include "game/features/battles/driver/BattlePoolGameUIController.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/table/hud/EventMeters.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/ui/toolkit/AnimationAudioPlayer.h"

using Hud = BattlePoolGameUIController;

namespace {
constexpr float pointsChangeSeconds = 0.7f;
constexpr int urgentSeconds = 15;
}  // namespace

void BattlePoolGameUIController::describe(TypeDescription<BattlePoolGameUIController>& type) {
    type.name("BattlePoolGameUIController")
        .base<SoloGameUIController>()
        .field("looks", &Hud::looks, required)
        .field("placementMeter", &Hud::placementMeter, required)
        .field("roundField", &Hud::roundField, required)
        .field("timeField", &Hud::timeField, required)
        .field("pointsField", &Hud::pointsField, required)
        .field("pointsDiffField", &Hud::pointsDiffField, required)
        .field("pointsLabel", &Hud::pointsLabel, required)
        .field("streakBar", &Hud::streakBar, required)
        .field("timerExpired", &Hud::timerExpired, required)
        .field("onPointsChanging", &Hud::onPointsChanging)
        .field("onPointsChanged", &Hud::onPointsChanged)
        .field("onCountdown", &Hud::onCountdown);
}

void BattlePoolGameUIController::startStage(const std::string& round, const std::string& division) {
    roundField->setText(round + " · " + division);
    looks->remove("urgent");
    layOutPips({});
    hideCueSlider();
}

void BattlePoolGameUIController::showActiveBalls() {
    showTargetBalls(RuzuDuzuPlayer::mainPlayer()->GetActiveBallsIds().value_or(std::vector<int>()));
}

void BattlePoolGameUIController::showSecondsLeft(int seconds) {
    if (std::exchange(secondsShown, seconds) == seconds || seconds > urgentSeconds || seconds <= 0) return;
    looks->add("urgent");
    onCountdown.raise();
}

void BattlePoolGameUIController::showTimesUp() {
    timerExpired->playClip();
    hide();
}

void BattlePoolGameUIController::setStreakVisible(bool isVisible) { looks->show("streak", isVisible); }
void BattlePoolGameUIController::setBeastModeStreak(int streak) { streakBar->setBeastModeStreak(streak); }
void BattlePoolGameUIController::setStreak(int streak, bool instant) { streakBar->setStreak(streak, instant); }
void BattlePoolGameUIController::setPointsLabel(const std::string& text) { pointsLabel->setText(text); }
void BattlePoolGameUIController::setTimerField(const std::string& text) { timeField->setText(text); }

// A change that comes during another one replaces it.
void BattlePoolGameUIController::setPointsValue(int points, bool instant) {
    const int change = points - std::exchange(targetPointsValue, points);
    if (!instant && change == 0) return;
    pointsChange.kill();
    if (instant) return updatePointsValue();
    pointsDiffField->setText((change > 0 ? "+" : "") + std::to_string(change));
    looks->show("loss", change < 0);
    onPointsChanging.raise();
    pointsChange = delayedCall(*this, pointsChangeSeconds, [this] {
        updatePointsValue();
        onPointsChanged.raise();
    });
}

void BattlePoolGameUIController::updatePointsValue() {
    pointsField->setText(localizedNumber(targetPointsValue));
    pointsDiffField->setText("");
}
