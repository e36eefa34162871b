/*
 * Judges a simulated trial by replaying its records into a small listener that gathers two flags,
 * one for a pot and one for a foul, and reads the verdict from them when the whole shot has been
 * told.
 */
#include "game/table/rules/scoring/SoloTrialJudge.h"

#include <functional>

#include "game/table/rules/scoring/ShotEvents.h"

using BallType = ChallengeBall::BallType;

namespace {

struct Trialled : ShotEvents {
    std::function<bool(int)> isValidPocket;
    bool isPot = false, isFoul = false;

    void onBallHitBall(const PlayedBall& ball, const PlayedBall& hitBall, Vec3) override {
        // Either ball of the pair may be the one to avoid, and neither has to be the cue ball.
        for (const PlayedBall* const one : {&ball, &hitBall})
            isFoul |= one->isA(BallType::ExplodingBall) || one->isA(BallType::DeadBall);
    }
    void onBallHitRail(const PoolBallPhysicsBody&, int) override {}
    void onBallInPocket(const PlayedBall& ball, int pocketId) override {
        // A target ball in a valid pocket is a pot, in any other a foul. A ball that is neither
        // target nor cue ball changes nothing.
        const bool counts = ball.isTargetBall() && isValidPocket(pocketId);
        isPot |= counts;
        isFoul |= ball.body.isCueBall() || (ball.isTargetBall() && !counts);
    }
    void onBallJumpOutOfTable(const PoolBallPhysicsBody& ball) override { isFoul |= ball.isCueBall(); }
};

}  // namespace

SoloTrialJudge::Trial SoloTrialJudge::judgeTrial(const ShotInfo& /*shot*/, const ShotSimResults& results) const {
    Trialled trial;
    trial.isValidPocket = [&](int pocketId) { return isValidPocket(results, pocketId); };
    readShot(results, trial);
    // Tested first, so a pot does not save a shot that also fouled, whichever came earlier.
    if (trial.isFoul) return Trial::Foul;
    return trial.isPot ? Trial::Pot : Trial::Legal;
}
