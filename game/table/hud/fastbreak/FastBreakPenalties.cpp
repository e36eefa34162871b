// The part of SimultaneousH2HPoolGameUIController that keeps the score cards, and lets the local player's penalties
// fly up from where they happened.
#include <algorithm>

#include "engine/canvas/Rects.h"
#include "engine/graphics/Camera.h"
#include "game/core/text/LocManager.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/hud/PlayerHudElementController.h"
#include "game/table/hud/ScoreCard.h"
#include "game/table/hud/fastbreak/FastBreakWidgets.h"
#include "game/table/hud/fastbreak/SimultaneousH2HPoolGameUIController.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"
#include "game/ui/toolkit/tweens/SpawnedObjects.h"

using Type = SimultaneousH2HPenalty::Type;

namespace {

constexpr float screenMargin = 0.18f;  // in which no text starts, as a share of the screen

// Null for what costs nothing.
const char* nameKeyOf(Type type) {
    // The result also decides whether a penalty is handled at all: onAddingPenalty stops on null,
    // before it touches the cards or spawns a text. A new type that costs points therefore needs a
    // case here.
    switch (type) {
        case Type::TakeShot:
            return "gameplay.fastbreak-shot-penalty";
        case Type::NoShot:
            return "gameplay.fastbreak-no-shot-penalty";
        case Type::HitPenaltyBall:
            return "gameplay.fastbreak-penalty-penalty";
        case Type::ScratchedBall:
            return "gameplay.fastbreak-scratched-penalty";
        case Type::IllegalPocket:
            return "gameplay.fastbreak-illegal-penalty";
        case Type::InvalidBallSunk:
            return "gameplay.fastbreak-invalid-penalty";
        default:
            return nullptr;
    }
}

void fillCard(SimultaneousScoreCardWidget& card, const SimultaneousH2HPoolPlayer& player, int otherScore) {
    // Shots are numbered from 1 and pips from 0, hence number - 1: the result of shot 1 goes to
    // pip 0. Shots not yet played leave their pip as it is.
    for (const auto& [number, shot] : player.resultPerShot) {
        if (!shot.isPlayed()) continue;
        card.setPipScoreImmediately(shot.totalPenaltyThisShot, number - 1);
        card.updatePipShape(shot.targetBallSunkCount, shot.totalPenaltyThisShot, number - 1, false);
    }
    card.updateScore(player.totalScore());
    // Points are penalties, so the lower total leads. The comparison is strict: at 4 to 4 neither
    // card is marked as winning.
    card.toggleWinning(player.totalScore() < otherScore);
    // In the tie-break the card still gets its scores and winning mark, but neither the shot limit
    // mark nor the lock.
    if (player.inTieBreak) return;
    if (player.reachedMaxShotLimit()) card.setReachedMaxShot();
    if (player.isFinished) card.triggerLock();
}

}  // namespace

// Each card needs the other player's total for its winning mark, so both are refilled even if one
// score changed. Both players must exist, as they are dereferenced unchecked.
void SimultaneousH2HPoolGameUIController::updateScoreCards() {
    const FastBreakPlayer &main = *FastBreakPlayer::mainPlayer(), &other = *FastBreakPlayer::otherPlayer();
    fillCard(*playersScoreCard, main, other.totalScore());
    fillCard(*opponentsScoreCard, other, main.totalScore());
}

void SimultaneousH2HPoolGameUIController::onAddingPenalty(const SimultaneousH2HPenalty& penalty,
                                                          const SimultaneousH2HShotProgress& progress) {
    const char* const nameKey = nameKeyOf(penalty.type);
    const auto player = progress.player();
    if (!nameKey || player->inTieBreak) return;
    updateScoreCards();
    if (player->isLocalPlayer())
        spawnPenaltyFlyoutText(placeOf(penalty), penalty.penaltyPoints, localized(nameKey), progress.shotIndex);
    // A shot that was not taken is closed from here, with the same steps that onEndShot uses for a
    // played one.
    if (penalty.type == Type::NoShot) endOfPlayersShot(*player);
}

void SimultaneousH2HPoolGameUIController::endOfPlayersShot(const FastBreakPlayer& player) {
    // The plate stays lit as long as the player has shots left, since nobody waits for the other's
    // turn here.
    plateOf(player).setTurn(!player.hasTakenAllAllowedShots());
    if (player.inTieBreak) return;
    updateScoreCards();
    const auto main = FastBreakPlayer::mainPlayer();
    // Only the local player's last shot can lead into watching. The flag keeps a second call from
    // entering the mode again.
    if (player.isLocalPlayer() && !main->isInWatchMode) evaluateEnterWatchMode();
    // This also runs after the opponent's shots, so a local player who finished first leaves the
    // watch mode once the opponent finishes too.
    if (main->isFinished && FastBreakPlayer::otherPlayer()->isFinished) endWatchMode();
}

// The middle of the table for what has no place.
Vec3 SimultaneousH2HPoolGameUIController::placeOf(const SimultaneousH2HPenalty& penalty) const {
    // A pocket takes precedence over a recorded position. Without a pocket id, -1 is looked up,
    // and a null pocket falls back to the position and then to the origin.
    const PocketListener* const pocket = poolEngineManager->getPocket(penalty.pocketId.value_or(-1));
    return pocket ? pocket->pocketCenter() : penalty.position.value_or(Vec3());
}

void SimultaneousH2HPoolGameUIController::spawnPenaltyFlyoutText(Vec3 worldPosition, int points,
                                                                 const std::string& penaltyText, int shotIndex) {
    UISpawnedObjectDestination* const pip = playersScoreCard->getFlyoutTextDestinationForShot(shotIndex);
    const Camera* const camera = PoolCameraManager::instance()->gameCamera();
    if (!pip || !camera) return;
    const Vec3 seen = camera->worldToViewport(worldPosition);
    // A point behind the camera has no usable place on the screen, so the text starts at the
    // middle of the lower edge instead. The clamp below then lifts it into the margin.
    const Vec2 share = seen.z > 0 ? xy(seen) : Vec2{0.5f, 0};  // behind the camera
    const Vec2 size = parentRectOf(flyoutSpawner->object())->rect().size();
    // Turns a share of the screen, 0 to 1, into an offset from the middle. A share of 0.5 gives 0,
    // and 0 is clamped to 0.18 and gives -0.32, which on a parent 1000 high is 320 below the
    // middle.
    const auto fromMiddle = [](float along) { return std::clamp(along, screenMargin, 1 - screenMargin) - 0.5f; };
    flyoutSpawner->transform().setLocalPosition({fromMiddle(share.x) * size.x, fromMiddle(share.y) * size.y, 0});
    flyoutSpawner->setDestination(pip);
    // Points and text are captured by copy, so the callback does not depend on this call's
    // arguments still being there when a clone arrives.
    flyoutSpawner->OnSpawnClones([points, penaltyText](Object& clone) {
        auto& item = *clone.getComponent<FastPlayPenaltyFlyoutItem>();
        item.setPenaltyAmount(points);
        item.setPenaltyType(penaltyText);
    });
}
