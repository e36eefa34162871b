/*
 * Runs the parts of a two-player match that don't depend on the game played: ending it, by forfeit
 * or otherwise, and showing what a pot brings. At the start of the local player's shot the
 * challenge entry is stored, and pots are then valued by that stored entry. A pot that earns shows
 * its points, adds to the running total and raises the event; otherwise a special pot gets praise.
 */
#include "game/table/rules/online/H2HGameManager.h"

#include <algorithm>

#include "engine/motion/Tween.h"
#include "game/core/text/LocManager.h"
#include "game/features/h2hchallenge/api/H2HChallenge.h"
#include "game/features/h2hchallenge/api/H2HChallengeUserData.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/effects/GenericTextEffect.h"
#include "game/table/hud/H2HChallengeHudController.h"
#include "game/table/modes/H2HPoolEngineManagerAdapter.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/rules/GameState.h"
#include "game/table/shot/ShotController.h"

namespace {

// None unless this match counts for it.
std::optional<H2HChallengeUserData::Entry> entryOfMatch() {
    // Needs a user, a visible challenge display and an active entry that has a config and stages
    // left; if one is missing, pots earn nothing.
    const auto user = currentUser();
    if (!user || !H2HChallengeHudController::isHudShowing()) return std::nullopt;
    const auto& entry = user->h2hChallenges->activeEntry;
    return entry && entry->config && !entry->allStagesCompleted() ? entry : std::nullopt;
}

// NONE means a straight pot, which has a value of its own in points although it gets no praise.
std::pair<const char*, int> textAndPointsOf(PocketCongratulateType kind,
                                            const H2HChallenge::H2HChallengePoints& worth) {
    switch (kind) {
        case PocketCongratulateType::COMBO:
            return {"h2hChallenge.pot-combo", worth.comboShot};
        case PocketCongratulateType::CAROM:
            return {"h2hChallenge.pot-carom", worth.caromShot};
        case PocketCongratulateType::KICK:
            return {"h2hChallenge.pot-kick", worth.kickShot};
        case PocketCongratulateType::BANK:
            return {"h2hChallenge.pot-bank", worth.bankShot};
        case PocketCongratulateType::NONE:
            break;
    }
    return {"h2hChallenge.pot-straight", worth.straightShot};
}

}  // namespace

ShotController* H2HGameManager::getShotController() const { return poolEngineManager->shotController.get(); }

void H2HGameManager::OnStartShot(const Player& player) {
    RuzuDuzuGameManager::OnStartShot(player);
    // Renewed, even to none, with each shot of the local player, so points shown later in the shot
    // don't depend on changes to the live entry.
    if (player->isLocalPlayer()) countingEntry = entryOfMatch();
}

void H2HGameManager::stopGame() {
    RuzuDuzuGameManager::stopGame();
    // This is the manager's own flag, not the state's field of the same name. Once it is set,
    // completion isn't announced again until goOn clears it.
    if (!gameIsComplete) CallOnGameComplete();
}
void H2HGameManager::forfeit(const Player& winner) {
    getShotController()->stopShot();
    // The state is marked complete and the winner set before stopGame, since its listeners and the
    // audio may read them. If winner is none of the players, nobody is marked as having won.
    currentGameState()->gameIsComplete = true;
    for (const Player& player : RuzuDuzuPlayer::players()) player->isWinner = player == winner;
    stopGame();
    playMatchEndAudio();
    PoolEngineManager::tavrixDriver()->gameIsOver();
}

void H2HGameManager::playMatchEndAudio() const {
    const bool isWon = std::ranges::any_of(
        RuzuDuzuPlayer::players(), [](const Player& player) { return player->isWinner && isAtThisDevice(*player); });
    // Other kinds of table play no sound here.
    if (const auto* const table = dynamic_cast<const H2HPoolEngineManagerAdapter*>(poolEngineManager.get()))
        table->playMatchEndAudio(isWon);
}

void H2HGameManager::goOn() {
    gameIsComplete = false;
    currentGameState()->goOn();
}

void H2HGameManager::playPocketText(const PocketListener& pocket, PocketCongratulateType kind, bool earnsPoints) {
    if (countingEntry && earnsPoints) {
        const auto [key, points] = textAndPointsOf(kind, countingEntry->config->h2hChallengePoints);
        // When the points come to nothing after the multiplier, the pot falls through to the
        // ordinary praise.
        if (h2hChallengePocketText(pocket, key, points, 0)) return;
    }
    if (kind != PocketCongratulateType::NONE) poolEngineManager->playPocketCongratulation(pocket, kind, 0.5f);
}

void H2HGameManager::playEightBallText(const PocketListener& pocket) {
    // The delay lets the points of the pot itself, shown with a delay of 0, come first.
    if (countingEntry)
        h2hChallengePocketText(pocket, "h2hChallenge.pot-8ball",
                               countingEntry->config->h2hChallengePoints.eightBallSunk, 0.5f);
}

// False when it earns nothing.
bool H2HGameManager::h2hChallengePocketText(const PocketListener& pocket, const char* key, int points, float delay) {
    // Callers must have checked that countingEntry is set. A missing multiplier is taken as 0.
    const float multiplier = countingEntry->multiplier().value_or(0);
    const int multiplied = H2HChallenge::multiplied(points, multiplier);
    if (multiplied <= 0) return false;
    // Both sums grow, while the multiplier is just the latest one. With 10 plain and 20 multiplied
    // so far, a pot of 5 that comes to 10 makes 15 and 30.
    earned = {earned.plain + points, earned.multiplied + multiplied, multiplier};
    const std::string text = localized(key, {{"points", localizedNumber(multiplied)}});
    // The text is captured by value because it outlives this call; the pocket is held by reference
    // and must still exist when the delay is over.
    delayedCall(*poolEngineManager, delay, [engine = poolEngineManager, &pocket, text] {
        engine->playPocketTextEffect(pocket, text, GenericTextEffectAnim::DEFAULT).done();
    });
    // Raised at once, without waiting for the delayed text.
    OnH2HChallengePointsEarnedAction.raise(static_cast<float>(multiplied));
    return true;
}
