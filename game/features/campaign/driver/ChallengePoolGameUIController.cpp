/*
 * Fills the HUD of a challenge from its rules and from what the game manager reports. `init()`
 * must run once the manager exists: it ties the HUD to the table, raises the event for the fitting
 * layout and writes the texts that stay fixed. Afterwards the clock, the shots and the target
 * balls are pushed in through the `IChallengeGameUI` methods, while the driver shows or hides the
 * rewind offer.
 */
#include "game/features/campaign/driver/ChallengePoolGameUIController.h"

#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/campaign/screens/CampaignWords.h"
#include "game/table/rules/challenge/ChallengeGameManager.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/toolkit/components/TextHelpers.h"
#include "game/ui/widgets/CurrencyTexts.h"

using Hud = ChallengePoolGameUIController;

void ChallengePoolGameUIController::describe(TypeDescription<ChallengePoolGameUIController>& type) {
    // The fields marked as required are used below without a null check; the events are optional.
    type.name("ChallengePoolGameUIController")
        .base<SoloGameUIController>()
        .field("titleField", &Hud::titleField, required)
        .field("timeField", &Hud::timeField, required)
        .field("textValueSetter", &Hud::textValueSetter, required)
        .field("numShotsField", &Hud::numShotsField, required)
        .field("rewindPrice", &Hud::rewindPrice, required)
        .field("onHUDState_CHALLENGE", &Hud::onHUDState_CHALLENGE)
        .field("onHUDState_CHALLENGE_TIMED", &Hud::onHUDState_CHALLENGE_TIMED)
        .field("onHUDState_CHALLENGE_SCORED", &Hud::onHUDState_CHALLENGE_SCORED)
        .field("onHUDState_CHALLENGE_TIME_AND_SCORED", &Hud::onHUDState_CHALLENGE_TIME_AND_SCORED)
        .field("onShowRewind", &Hud::onShowRewind)
        .field("onHideRewind", &Hud::onHideRewind)
        .field("onTimeIsShort", &Hud::onTimeIsShort);
}

void ChallengePoolGameUIController::init(ChallengeGameManager& manager, const CampaignChallengeConfig& config) {
    bindToTable(*manager.poolEngineManager);
    manager.OnSetActiveBallsIds.add(*this, [this](const auto& player) {
        // A player without active ball ids clears the display, as an empty list is shown.
        showTargetBalls(player->GetActiveBallsIds().value_or(std::vector<int>()));
    });
    // The two limits are independent and give four layouts. A challenge with both raises the
    // time-and-scored event, one with neither the plain one.
    if (config.rules.isTimedEvent())
        (config.rules.hasShotLimit() ? onHUDState_CHALLENGE_TIME_AND_SCORED : onHUDState_CHALLENGE_TIMED).raise();
    else
        (config.rules.hasShotLimit() ? onHUDState_CHALLENGE_SCORED : onHUDState_CHALLENGE).raise();
    titleField->setText(challengeHeader(config));
    rewindPrice->setText(getCurrencyText({static_cast<float>(config.rewindCost), CurrencyType::Premium}));
    // Makes the exit button usable from the start, just as after a rewind.
    resetAfterRewind();
}

void ChallengePoolGameUIController::showUIForStartOfPlay() {
    onBeginTurn();
    showRewind(false);
}

void ChallengePoolGameUIController::disableExitButton() { parts().exitButton->setInteractable(false); }

void ChallengePoolGameUIController::resetAfterRewind() { parts().exitButton->setInteractable(true); }

void ChallengePoolGameUIController::setTimer(const ChallengeContext& context) {
    // The fraction is cut off, so 11.9 seconds left count as 11 and already fall within the
    // threshold.
    const int secondsLeft = static_cast<int>(context.timeRemaining());
    textValueSetter->setEnabled(secondsLeft <= tickingThreshold);
    // Raised on every update with true or false, so listeners also learn when a rewind or restart
    // has brought the time back above the threshold.
    onTimeIsShort.raise(secondsLeft <= tickingThreshold);
    // Both formatters share one signature, so the choice made earlier by the manager is applied
    // here at each update.
    const auto format =
        showsMinutes ? TimeUtilFormatter::timeRemainingFormatMMS : TimeUtilFormatter::timeRemainingFormatSS;
    timeField->setText(format(Duration::fromSeconds(secondsLeft), true));
}

void ChallengePoolGameUIController::setNumShots(const std::string& text) { numShotsField->setText(text); }
void ChallengePoolGameUIController::initBallReturn(const std::vector<int>& pocketedTargetBallIds) {
    fillBallReturn(pocketedTargetBallIds);
}

void ChallengePoolGameUIController::setOrderedTargetBalls(const std::vector<Ref<PoolBall>>& balls) {
    layOutPips(balls);
}
