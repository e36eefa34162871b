// What one event of a tournament shot changed in the score.
#pragma once
#include <utility>
#include <vector>

#include "engine/math/Vec.h"

// An amount with the bonus it was given for. Points of the event itself keep the type NONE.
struct TournamentPoints {
    enum class TournamentPointsUpdateType { NONE, CAROM, COMBO, KICK, BANK, STREAK };
    int value = 0;
    TournamentPointsUpdateType type = TournamentPointsUpdateType::NONE;
    bool operator==(const TournamentPoints&) const = default;
};

// Points of the event and bonuses are kept apart; addToScore books their sum.
class TournamentScoreUpdate {
public:
    enum class Reason {
        POCKETED_TARGET_BALL,
        TOOK_A_SHOT,
        SCRATCHED,
        HIT_EXPLODING_BALL,
        HIT_OBSTACLE_BALL,
        // The pocket wasn't valid when the ball fell, for instance because onEndShot closed it
        // after an earlier shot.
        POCKETED_TARGET_BALL_IN_DEAD_POCKET,
        CUE_BALL_HIT_OUT_OF_TABLE,
        NONE
    };

    TournamentScoreUpdate() = default;
    // Leaves the contact point unset; onBallHitBall fills it in itself.
    TournamentScoreUpdate(int points, Reason reason, bool streakUpdated = false,
                          std::vector<TournamentPoints> bonusPoints = {})
        : points{points}, reason(reason), streakUpdated(streakUpdated), bonusPoints(std::move(bonusPoints)) {}

    TournamentPoints points;
    Reason reason = Reason::NONE;
    // Can be true with 0 points, when a pot merely ended a run.
    bool streakUpdated = false;
    std::vector<TournamentPoints> bonusPoints;  // for special shots and for several balls in one
    Vec3 collisionContactPoint;                 // of contacts
};
