#include "game/features/analytics/api/ShotAnalytics.h"

#include "game/features/analytics/api/UsageAnalytics.h"
#include "game/online/models/CueBallProgressionItem.h"
#include "game/table/physics/AimState.h"
#include "game/table/physics/ShotSimResults.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/ui/framework/widgets/FrameRate.h"
#include "game/table/layouts/PoolUtils.h"

namespace GameAnalyticsUtils {

// But for the cue ball and the black.
static int getPocketedBallCount(const std::vector<BallMechanicalData>& balls) {
    int count = 0;
    for (std::size_t place = 1; place < balls.size(); ++place) count += place != 8 && balls[place].isInPocket();
    return count;
}

static int getBallsSunkThisTurn(const ShotSimResults& results) {
    if (results.ballsStateBeforeShot.empty() || results.ballsStateAfterShot.empty()) return 0;
    return getPocketedBallCount(results.ballsStateAfterShot) - getPocketedBallCount(results.ballsStateBeforeShot);
}

static void addFrameRate(Parameters& data) {
    FPSManager* const meter = FPSManager::instance();
    if (!meter) return;
    const FPSManager::FPSData frames = meter->getFPSData(true);
    data.addDictionary({{"FPS_AVG", frames.averageFPS},
                        {"AVG_FRAMETIME_MS", frames.averageFrameTimeMilliseconds},
                        {"MAX_FRAMETIME_MS", frames.longestFrameMilliseconds},
                        {"NUM_HITCHES", frames.numHitches},
                        {"SHOTMETER_NUM_HITCHES", frames.numHitchesShotMeter},
                        {"LOCATION", "pre-shot"},
                        {"HITCH_THRESHOLD", frames.hitchThresholdMilliseconds}});
}

void addAim(Parameters& data, const ShotSimResults& results) {
    const AimState* const aim = results.preShotAimState.get();
    if (!aim) return;
    const Vec3 offCenter =
        PoolUtils::get2DShotPosition(results.fImpulse.shotPoint(), aim->cuePivotForward, aim->cueBallPosition);
    data.addDictionary({{"SPIN", length(offCenter)},
                        {"ANGLE", aim->cueVerticalAngle},
                        {"3D", aim->isIn3DCamMode()},
                        {"ZOOM", aim->isInZoomView()},
                        {"USED_3D", aim->camStatusWhileAiming.used3D},
                        {"USED_ZOOM", aim->camStatusWhileAiming.usedZoom},
                        {"POWER", static_cast<double>(length(results.fImpulse.impulse))},
                        {"TIME", aim->timeTakenByUserToPlayTheShot}});
}

void addGamePlayCueBall(const ShotSimResults* results, Parameters& data) {
    if (results && results->shotPlayer && results->shotPlayer->cueBallProgressionItem)
        data.addIfMissing("CUE_BALL", results->shotPlayer->cueBallProgressionItem->cueBallId);
}

const char* shotResultOf(bool isScratch, bool hasRightBallInPocket, bool blackBallInPocket) {
    return isScratch              ? "scratched_cue"
           : hasRightBallInPocket ? "sunk"
           : blackBallInPocket    ? "scratched_eightball"
                                  : "missed";
}

void sendAnalyticsEndOfShotData(const ShotSimResults* results, const std::function<void(Parameters&)>& fillForMode) {
    report("shot", [&](Parameters& data) {
        fillForMode(data);
        if (results) {
            addAim(data, *results);
            data.addIfMissing("SUNK", getBallsSunkThisTurn(*results));
        }
        addFrameRate(data);
        addUserTrophies(data);
    });
}

void sendAnalyticsTutorialEndOfShotData(const ShotSimResults& results) {
    sendAnalyticsEndOfShotData(&results, [&](Parameters& data) {
        addGamePlayCueBall(&results, data);
        fillAnalyticsTutorialCommonData(data, "done");
    });
}

}  // namespace GameAnalyticsUtils
