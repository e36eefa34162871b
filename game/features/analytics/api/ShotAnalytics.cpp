/*
 * Describes a finished shot in one SHOT event. sendAnalyticsEndOfShotData lets the mode fill in
 * its own parameters first, then adds the aim, the balls sunk, the frame rate and the trophies;
 * the tutorial variant only supplies the mode's part. What was sunk comes from comparing the balls
 * before and after the shot.
 */
#include "game/features/analytics/api/ShotAnalytics.h"

#include "game/features/analytics/api/UsageAnalytics.h"
#include "game/online/models/CueBallProgressionItem.h"
#include "game/table/layouts/PoolUtils.h"
#include "game/table/physics/AimState.h"
#include "game/table/physics/ShotSimResults.h"
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/table/rules/challenge/CampaignChallengeGameState.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameState.h"
#include "game/ui/framework/widgets/FrameRate.h"

namespace GameAnalyticsUtils {

// Elsewhere the 8 is a ball like any other.
static bool hasBlackBall(const GameState* game) {
    // A null game fails both casts and so has no black ball.
    return dynamic_cast<const AightRuzuDuzuGameState*>(game) || dynamic_cast<const CampaignChallengeGameState*>(game);
}

// But for the cue ball and the black.
static int getPocketedBallCount(const std::vector<BallMechanicalData>& balls, bool hasBlackBall) {
    using Logic = RuzuDuzuGameLogic;
    return static_cast<int>(std::ranges::count_if(balls, [&](const BallMechanicalData& ball) {
        return ball.isInPocket() && !Logic::isCueBall(ball.id) && !(hasBlackBall && Logic::isBlackBall(ball.id));
    }));
}

static int getBallsSunkThisTurn(const ShotSimResults& results) {
    // A difference needs both snapshots; without one of them the count is 0.
    if (results.ballsStateBeforeShot.empty() || results.ballsStateAfterShot.empty()) return 0;
    const bool hasBlack = hasBlackBall(results.gameState.get());
    // With 5 balls down before and 7 after, 2 were sunk. The cue ball and, in games that have one,
    // the black are left out on both sides.
    return getPocketedBallCount(results.ballsStateAfterShot, hasBlack) -
           getPocketedBallCount(results.ballsStateBeforeShot, hasBlack);
}

static void addFrameRate(Parameters& data) {
    FPSManager* const meter = FPSManager::instance();
    // Without a meter the event goes out without these fields.
    if (!meter) return;
    const FPSManager::FPSData frames = meter->getFPSData(true);
    data.addDictionary({{Key::FPS_AVG, frames.averageFPS},
                        {Key::AVG_FRAMETIME_MS, frames.averageFrameTimeMilliseconds},
                        {Key::MAX_FRAMETIME_MS, frames.longestFrameMilliseconds},
                        {Key::NUM_HITCHES, frames.numHitches},
                        {Key::SHOTMETER_NUM_HITCHES, frames.numHitchesShotMeter},
                        {Key::LOCATION, "pre-shot"},
                        {Key::HITCH_THRESHOLD, frames.hitchThresholdMilliseconds}});
}

void addAim(Parameters& data, const ShotSimResults& results) {
    const AimState* const aim = results.preShotAimState.get();
    // No aim state leaves out all of these fields, even the power, which comes from the impulse.
    if (!aim) return;
    const Vec3 offCenter =
        PoolUtils::get2DShotPosition(results.fImpulse.shotPoint(), aim->cuePivotForward, aim->cueBallPosition);
    // SPIN and POWER are lengths, so they tell how far off the centre and how hard, but not in
    // which direction.
    data.addDictionary({{Key::SPIN, length(offCenter)},
                        {Key::ANGLE, aim->cueVerticalAngle},
                        {Key::THREE_D, aim->isIn3DCamMode()},
                        {Key::ZOOM, aim->isInZoomView()},
                        {Key::USED_THREE_D, aim->camStatusWhileAiming.used3D},
                        {Key::USED_ZOOM, aim->camStatusWhileAiming.usedZoom},
                        {Key::POWER, static_cast<double>(length(results.fImpulse.impulse))},
                        {Key::TIME, aim->timeTakenByUserToPlayTheShot}});
}

void addGamePlayCueBall(const ShotSimResults* results, Parameters& data) {
    if (results && results->shotPlayer && results->shotPlayer->cueBallProgressionItem)
        data.addIfMissing(Key::CUE_BALL, results->shotPlayer->cueBallProgressionItem->cueBallId);
}

// Earlier cases win: a scratch with the right ball down gives "scratched_cue", and the right ball
// together with the black gives "sunk".
const char* shotResultOf(bool isScratch, bool hasRightBallInPocket, bool blackBallInPocket) {
    return isScratch              ? "scratched_cue"
           : hasRightBallInPocket ? "sunk"
           : blackBallInPocket    ? "scratched_eightball"
                                  : "missed";
}

void sendAnalyticsEndOfShotData(const ShotSimResults* results, const std::function<void(Parameters&)>& fillForMode) {
    report(Name::SHOT, [&](Parameters& data) {
        fillForMode(data);
        // `results` may be null; then the aim and SUNK are missing, but the event still goes out.
        if (results) {
            addAim(data, *results);
            data.addIfMissing(Key::SUNK, getBallsSunkThisTurn(*results));
        }
        addFrameRate(data);
        addUserTrophies(data);
    });
}

void sendAnalyticsTutorialEndOfShotData(const ShotSimResults& results) {
    // The builder runs before this call returns, so the references it holds stay valid.
    sendAnalyticsEndOfShotData(&results, [&](Parameters& data) {
        addGamePlayCueBall(&results, data);
        fillAnalyticsTutorialCommonData(data, ResultStringValues::DONE);
    });
}

}  // namespace GameAnalyticsUtils
