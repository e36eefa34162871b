/*
 * Ties the tournament's challenge settings to their JSON names and answers small scoring questions
 * about them. The two scoring styles are registered as variants of a common challenge base, which
 * describes the fields they share. After a tournament has been read, its afterRead walks down
 * through divisions and stages to give the challenges what their own JSON doesn't carry: their
 * position and the tournament's tiebreaker points.
 */
#include "game/online/models/TournamentConfigItem.h"

#include <algorithm>

#include "engine/types/TypeDescription.h"

void describe(EnumDescription<TournamentChallengeStyle>& type) {
    using enum TournamentChallengeStyle;
    type.value("standard", standard)
        .value("blockerBalls", blockerBalls)
        .value("deadPockets", deadPockets)
        .value("mineFields", mineFields)
        .value("eliminator", eliminator)
        .value("explodingBalls", explodingBalls);
}

void TiebreakerPoints::describe(TypeDescription<TiebreakerPoints>& type) {
    type.field("targetBall", &TiebreakerPoints::targetBall)
        .field("twoBallsSameShot", &TiebreakerPoints::twoBallsSameShot)
        .field("threePlusBallsSameShot", &TiebreakerPoints::threePlusBallsSameShot)
        .field("kickShot", &TiebreakerPoints::kickShot)
        .field("bankShot", &TiebreakerPoints::bankShot)
        .field("comboShot", &TiebreakerPoints::comboShot)
        .field("caromShot", &TiebreakerPoints::caromShot);
}

void TournamentChallengeConfig::describe(TypeDescription<TournamentChallengeConfig>& type) {
    using Config = TournamentChallengeConfig;
    type.field("layoutId", &Config::layoutId)
        .field("styles", &Config::styles)
        .field("pointsLostForScratch", &Config::pointsLostForScratch)
        .field("pointsLostForHittingCueballOutOfTable", &Config::pointsLostForHittingCueballOutOfTable)
        .field("pointsLostForExplosion", &Config::pointsLostForExplosion)
        .field("meterSpeed", &Config::meterSpeed)
        .field("pointsLostForSinkingInDeadPocket", &Config::pointsLostForSinkingInDeadPocket)
        .field("pointsLostForHittingObstacleBall", &Config::pointsLostForHittingObstacleBall);
}
void TournamentChallengeStandardConfig::describe(TypeDescription<TournamentChallengeStandardConfig>& type) {
    type.variantOf<TournamentChallengeConfig>("TournamentChallengeStandardConfig");
}
void TournamentChallengePocketPointsConfig::describe(TypeDescription<TournamentChallengePocketPointsConfig>& type) {
    using Config = TournamentChallengePocketPointsConfig;
    type.variantOf<TournamentChallengeConfig>("TournamentChallengePocketPointsConfig")
        .field("lostPointsForMissedShot", &Config::lostPointsForMissedShot);
    // These fields belong to the second base, StreakPoints, whose template registers them directly
    // on this type, so they stand beside the challenge's other fields.
    StreakPoints::describeFields(type);
}

void TournamentConfigItem::describe(TypeDescription<TournamentConfigItem>& type) {
    // afterRead needs both fields to be in place, since it hands tiebreakerPoints to the
    // challenges found under divisions.
    type.field("divisions", &TournamentConfigItem::divisions)
        .field("tiebreakerPoints", &TournamentConfigItem::tiebreakerPoints)
        .afterRead(&TournamentConfigItem::afterRead);
}
void TournamentConfigItem::DivisionStageConfig::describe(TypeDescription<DivisionStageConfig>& type) {
    type.field("cutLine", &DivisionStageConfig::cutLine).field("challengeInfo", &DivisionStageConfig::challengeInfo);
}
void TournamentConfigItem::DivisionConfig::describe(TypeDescription<DivisionConfig>& type) {
    type.field("stages", &DivisionConfig::stages);
}

void TournamentConfigItem::afterRead() {
    for (const DivisionConfig& division : divisions) {
        for (const auto& stage : division.stages) {
            // Counting restarts with each stage, so an index is unique within its stage only.
            int index = 0;
            for (const auto& challenge : stage->challengeInfo) {
                challenge->index = index++;
                // The challenges share one object instead of holding copies. If the tournament has
                // no tiebreaker points, this pointer is null in them too.
                challenge->tiebreakerPoints = tiebreakerPoints;
            }
        }
    }
}

int TiebreakerPoints::pointsForPocketingMultipleBalls(int numBallsPocketed) const {
    // The first two balls add nothing here: with threePlusBallsSameShot at 10, three balls bring
    // 10 and five bring 30. twoBallsSameShot counts for exactly two balls and isn't added to
    // larger pots.
    if (numBallsPocketed > 2) return (numBallsPocketed - 2) * threePlusBallsSameShot;
    return numBallsPocketed == 2 ? twoBallsSameShot : 0;
}

bool TournamentChallengeConfig::hasStyle(TournamentChallengeStyle style) const {
    return std::ranges::find(styles, style) != styles.end();
}
