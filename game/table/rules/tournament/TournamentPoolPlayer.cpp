/*
 * Turns the physical events of a shot into score changes and into a run of pots. onStartShot
 * creates the statistics of the shot, and the handlers for contacts, rails, pockets and the end of
 * the shot write into them without a check, so it has to come first. Contacts and rail hits are
 * logged as they happen, because the log later decides what kind of pot a ball made. Points pass
 * through addToScore, which books them before the update is handed back. The run is counted even
 * with no challenge set, while scoring needs one.
 */
#include "game/table/rules/tournament/TournamentPoolPlayer.h"

#include <algorithm>

#include "engine/types/TypeDescription.h"
#include "game/table/layouts/PoolUtils.h"
#include "game/table/physics/AimState.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/RuzuDuzuGameLogicProcessor.h"
#include "game/table/rules/scoring/BallRoles.h"
#include "game/table/rules/scoring/ShotEvents.h"
#include "game/table/rules/scoring/Traps.h"

using BallType = ChallengeBall::BallType;
using PointsType = TournamentPoints::TournamentPointsUpdateType;
using Reason = TournamentScoreUpdate::Reason;
using Recorder = BallCollisionEventRecorder;

void TournamentPoolPlayer::describe(TypeDescription<TournamentPoolPlayer>& type) {
    type.base<RuzuDuzuPlayer>()
        .variantOf<RuzuDuzuPlayer>("TournamentPoolPlayer")
        .field("score", &TournamentPoolPlayer::score)
        .field("streak", &TournamentPoolPlayer::streak)
        .field("bestStreak", &TournamentPoolPlayer::bestStreak)
        .field("gameRules", &TournamentPoolPlayer::gameRules)
        .field("traps", &TournamentPoolPlayer::traps);
}

// krellShot gets its value in onEndShot, so the result is complete after that call.
UserShotTakenAction::ShotStats TournamentShotStats::getShotTakenActionShotStats() const {
    UserShotTakenAction::ShotStats stats = potStats();
    stats.ballsPocketed = ballsPocketed;
    stats.isKrellShot = krellShot;
    stats.scratched = scratched;
    return stats;
}

// ---- the player and his table ----

RuzuDuzuPlayer::Ptr TournamentPoolPlayer::clone() const {
    // The copy constructor is private, where std::make_shared could not reach it. The copy starts
    // outside a shot, so onStartShot has to run on it before other shot events.
    auto* const result = new TournamentPoolPlayer(*this);
    result->currentShotStats.reset();
    result->shotNumber = shotNumber;
    return Ptr(result);
}
// Takes over the progress but leaves the challenge config, the ball lists and the statistics of
// the current shot as they are here. A player of another type changes nothing, and fullCopy makes
// no difference.
void TournamentPoolPlayer::copy(const RuzuDuzuPlayer& other, bool /*fullCopy*/) {
    const auto* const player = dynamic_cast<const TournamentPoolPlayer*>(&other);
    if (!player) return;
    score = player->score;
    streak = player->streak;
    bestStreak = player->bestStreak;
    gameRules = player->gameRules;
    traps = player->traps;
    shotNumber = player->shotNumber;
}

// There is no order in which balls must be hit: one that isn't dead will do. A listener with no
// ball behind it gives false.
bool TournamentPoolPlayer::isHittingCorrectBall(const BallListener& ball) const {
    return ball.poolBall && !ball.poolBall->isDeadBall();
}
void TournamentPoolPlayer::removeTrapAt(std::optional<Vec3> position) {
    if (position) ::removeTrapAt(traps, *position);
}
// For newTraps, nullopt keeps the present traps while an empty list removes them. ballsToPocket is
// rebuilt in the order of balls and keeps nothing of an earlier set.
void TournamentPoolPlayer::updateBallSet(const std::vector<Ref<PoolBall>>& balls,
                                         const std::optional<std::vector<NoStopForce>>& newTraps) {
    ballsOnTable = balls;
    ballsToPocket.clear();
    std::ranges::copy_if(balls, std::back_inserter(ballsToPocket),
                         [](const Ref<PoolBall>& ball) { return PoolBall::isTargetBall(ball.get()); });
    if (newTraps) traps = *newTraps;
    SetActiveBalls(ballsToPocket);
}

void TournamentPoolPlayer::reset(std::shared_ptr<const TournamentChallengeConfig> config,
                                 const std::vector<Ref<PoolBall>>& balls, const GameLayout& layout) {
    score = streak = bestStreak = 0;
    currentShotStats.reset();
    currentChallengeConfig = std::move(config);
    // A copy for this player, since onEndShot takes pockets out of it; the next reset brings them
    // back from the layout.
    gameRules = layout.challengeMetaInfo;
    std::vector<NoStopForce> layoutTraps;
    for (const GameLayout::MTargetRing& ring : layout.mTargetRings) layoutTraps.push_back(PoolUtils::getRingTrap(ring));
    updateBallSet(balls, layoutTraps);
}
// The balls and the challenge config must already be in place, because restoreBalls works on
// ballsOnTable and copy brings no config. Without a saved player, score and run stay as they are.
void TournamentPoolPlayer::resumeChallenge(const std::vector<BallMechanicalData>& savedBalls,
                                           const TournamentPoolPlayer* saved) {
    restoreBalls(ballsOnTable, savedBalls);
    SetActiveBalls(ballsToPocket);
    if (saved) copy(*saved, true);
}

// ---- the score ----

// True when it changed. A foul or a miss ends a run, and the first pot after misses begins a new one.
bool TournamentPoolPlayer::updateStreak(int change) {
    const int before = streak;
    // A run of 4 with change -1 becomes 0, not 3, and -2 with change 1 becomes 1, not -1. So the
    // shot that ends a run isn't yet counted as a miss in a row.
    if (before > 0 && change < 0) {
        streak = 0;
    } else if (before < 0 && change > 0) {
        streak = 1;
    } else {
        // In a challenge for points, misses count below 0 down to -beastModeStreak: if that is 3,
        // another miss at -3 leaves -3 and the result is false. Otherwise the run stops at 0.
        const int lowest = isForPoints() ? -currentChallengeConfig->pocketPointsConfig()->beastModeStreak : 0;
        streak = std::max(before + change, lowest);
    }
    bestStreak = std::max(bestStreak, streak);
    return streak != before;
}

// Needs a shot in progress, as the total also goes into its statistics. With 10 points and bonuses
// of 5 and 3, both scores rise by 18. The update comes back unchanged, so its parts can still be
// told apart.
TournamentPoolPlayer::Update TournamentPoolPlayer::addToScore(TournamentScoreUpdate update) {
    int total = update.points.value;
    for (const TournamentPoints& bonus : update.bonusPoints) total += bonus.value;
    score += total;
    currentShotStats->score += total;
    return update;
}

TournamentPoolPlayer::Update TournamentPoolPlayer::onStartShot(const AimState* preShotAimState) {
    currentShotStats.emplace();
    bonusPoints.clear();
    if (preShotAimState) {
        currentShotStats->english = preShotAimState->isUsingEnglish();
        currentShotStats->forceApplied = preShotAimState->forceApplied;
    }
    // In a challenge for strokes the shot is booked right here, whatever happens next. One for
    // points is settled in the later handlers.
    if (!currentChallengeConfig || isForPoints()) return {};
    return addToScore({TournamentChallengeStandardConfig::POINTS_FOR_TAKING_A_SHOT, Reason::TOOK_A_SHOT});
}

TournamentPoolPlayer::Update TournamentPoolPlayer::onBallHitBall(const PlayedBall& ball, const PlayedBall& hitBall,
                                                                 Vec3 contactPoint) {
    currentShotStats->ballCollisionEventRecorder.addEvent<Recorder::BallHitBallEvent>(ball.body, hitBall.body);
    // The contact is already in the log at this point, even if no points follow. A pair that isn't
    // new ends here.
    if (!currentChallengeConfig || !currentShotStats->touches.isNew(ball, hitBall)) return {};
    const auto isEither = [&](BallType type) { return ball.isA(type) || hitBall.isA(type); };
    TournamentScoreUpdate update;
    update.collisionContactPoint = contactPoint;
    // Tested first, so a contact between an exploding ball and an obstacle ball scores as the
    // exploding one.
    if (isEither(BallType::ExplodingBall)) {
        update.points.value = currentChallengeConfig->getExplodingBallHitPoints();
        update.reason = Reason::HIT_EXPLODING_BALL;
    } else if (isEither(BallType::ObstacleBall)) {
        update.points.value = currentChallengeConfig->getObstacleBallHitPoints();
        update.reason = Reason::HIT_OBSTACLE_BALL;
    } else {
        return {};
    }
    return addToScore(update);
}

// A rail hit brings no points by itself; it is kept for judging a later pot.
void TournamentPoolPlayer::onBallHitRail(const PoolBallPhysicsBody& ball, int railId) {
    currentShotStats->ballCollisionEventRecorder.addEvent<Recorder::BallHitRailEvent>(ball, railId);
}

TournamentPoolPlayer::Update TournamentPoolPlayer::onBallInPocket(const PlayedBall& ball, int pocketId) {
    // Must come before getBonusPoints, which reads the ballsPocketed that countPot may just have
    // raised.
    const PocketCongratulateType kind = countPot(ball, pocketId);
    const int streakBefore = streak;  // a ball's worth doesn't count itself
    const bool isScratch = ball.body.isCueBall(), isValid = isValidPocket(pocketId);
    const bool endsRun = isScratch || !isValid || currentShotStats->cueballJumpedOutOfTable;
    // isTargetBall becomes 1 or 0 here: a target ball extends the run, another ball leaves it
    // alone. Once the cue ball has left the table, a pot in the same shot no longer extends it.
    const bool isStreakUpdated = updateStreak(endsRun ? -1 : ball.isTargetBall());
    if (!currentChallengeConfig) return {};
    const TournamentChallengeConfig& config = *currentChallengeConfig;
    if (isScratch) return addToScore({config.getScratchPoints(), Reason::SCRATCHED, isStreakUpdated});

    // The member keeps the bonuses of this pot even where the local copy is cleared below.
    std::vector<TournamentPoints> bonus = bonusPoints = getBonusPoints(kind, streakBefore);
    for (const TournamentPoints& points : bonus) currentShotStats->tieBreakerScore += points.value;
    if (!isForPoints()) {
        // With 3 balls already in the run, this adds 6 to the bonuses counted above.
        currentShotStats->tieBreakerScore += 2 * std::max(streakBefore, 0);
        bonus.clear();  // there it only breaks ties
    }
    if (ball.isTargetBall() && isValid)
        return addToScore({config.getPocketPoints(pocketId, streakBefore), Reason::POCKETED_TARGET_BALL,
                           isStreakUpdated, std::move(bonus)});
    if (ball.isTargetBall())
        return addToScore({config.getDeadPocketPoints(), Reason::POCKETED_TARGET_BALL_IN_DEAD_POCKET, isStreakUpdated});
    // A ball that isn't a target can end a run by falling into a pocket that isn't valid. That is
    // worth 0 points but is still reported.
    return isStreakUpdated ? Update({0, Reason::NONE, true}) : std::nullopt;
}

PocketCongratulateType TournamentPoolPlayer::countPot(const PlayedBall& ball, int pocketId) {
    TournamentShotStats& shot = *currentShotStats;
    Recorder& log = shot.ballCollisionEventRecorder;
    // The pot has to be in the log before kindOfPot reads it.
    log.addEvent<Recorder::BallHitPocketEvent>(ball.body, pocketId);
    const auto kind = RuzuDuzuGameLogicProcessor::kindOfPot(log.getFilteredEvents(), {ball.id(), pocketId});
    shot.add(kind);
    if (ball.body.isCueBall()) {
        shot.scratched = true;
    } else if (!ball.role || ball.isTargetBall()) {
        // The cue ball doesn't get here, so a scratch closes no pocket in onEndShot. Two balls in
        // one pocket leave a single id.
        ++shot.ballsPocketed;
        if (std::ranges::find(shot.pocketIds, pocketId) == shot.pocketIds.end()) shot.pocketIds.push_back(pocketId);
    }
    return kind;
}

std::vector<TournamentPoints> TournamentPoolPlayer::getBonusPoints(PocketCongratulateType kindOfPot,
                                                                   int streakBefore) const {
    if (!currentChallengeConfig->tiebreakerPoints) return {};
    const TiebreakerPoints& worth = *currentChallengeConfig->tiebreakerPoints;
    // A pot that starts a run brings its bonus once; with 3 balls before it and a comboShot of 5,
    // it brings 15.
    const int times = std::max(streakBefore, 1);
    std::vector<TournamentPoints> bonus;
    switch (kindOfPot) {
        case PocketCongratulateType::COMBO:
            bonus.push_back({worth.comboShot * times, PointsType::COMBO});
            break;
        case PocketCongratulateType::CAROM:
            bonus.push_back({worth.caromShot * times, PointsType::CAROM});
            break;
        case PocketCongratulateType::KICK:
            bonus.push_back({worth.kickShot * times, PointsType::KICK});
            break;
        case PocketCongratulateType::BANK:
            bonus.push_back({worth.bankShot * times, PointsType::BANK});
            break;
        case PocketCongratulateType::NONE:
            break;
    }
    // Comes on top of the bonus for the kind of pot and isn't multiplied by the run.
    const int forSeveral = worth.pointsForPocketingMultipleBalls(currentShotStats->ballsPocketed);
    if (forSeveral > 0) bonus.push_back({forSeveral, PointsType::STREAK});
    return bonus;
}

TournamentPoolPlayer::Update TournamentPoolPlayer::onBallJumpOutOfTable(const PoolBallPhysicsBody& ball) {
    if (!ball.isCueBall()) return {};
    currentShotStats->cueballJumpedOutOfTable = true;
    const bool isStreakUpdated = updateStreak(-1);
    if (!currentChallengeConfig) return {};
    // In a challenge for points the jump itself books 0; onEndShot looks at it again.
    const int strokes = isForPoints() ? 0 : currentChallengeConfig->pointsLostForHittingCueballOutOfTable;
    return addToScore({strokes, Reason::CUE_BALL_HIT_OUT_OF_TABLE, isForPoints() && isStreakUpdated});
}

TournamentPoolPlayer::Update TournamentPoolPlayer::onEndShot() {
    TournamentShotStats& shot = *currentShotStats;
    // A foul has already lowered the run in its own handler, so it must not count a second time as
    // a miss.
    const bool isMiss = !shot.scratched && !shot.ballsPocketed && !shot.cueballJumpedOutOfTable;
    const bool isStreakUpdated = updateStreak(isMiss ? -1 : 0);
    shot.krellShot = shot.forceApplied > ShotStats::MIN_FORCE_TO_BE_CONSIDERED_A_KRELL_SHOT &&
                     !shot.ballCollisionEventRecorder.collisionEvents.empty();
    // A pocket stays open until the end of the shot in which it took a ball.
    if (gameRules && gameRules->invalidatePocketOnSinkingBall) gameRules->excludeValidPocketIds(shot.pocketIds);
    if (!isForPoints()) return {};
    // updateStreak has already run, so the streak used here includes a miss in this very shot.
    const bool costsPoints = streak < 0 && (!shot.ballsPocketed || shot.cueballJumpedOutOfTable);
    const int lost = costsPoints ? currentChallengeConfig->pocketPointsConfig()->lostPointsForMissedShot * streak : 0;
    return addToScore({-lost, Reason::TOOK_A_SHOT, isStreakUpdated});
}
