// A tournament as the server describes it: its stages are rows of challenges, scored in one of two styles.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "game/online/models/StreakPoints.h"

enum class TournamentChallengeStyle { standard, blockerBalls, deadPockets, mineFields, eliminator, explodingBalls };
void describe(EnumDescription<TournamentChallengeStyle>& type);

class TournamentChallengePocketPointsConfig;

struct TiebreakerPoints {
    static void describe(TypeDescription<TiebreakerPoints>& type);
    int targetBall = 0;
    int twoBallsSameShot = 0, threePlusBallsSameShot = 0;
    int kickShot = 0, bankShot = 0, comboShot = 0, caromShot = 0;
    int pointsForPocketingMultipleBalls(int numBallsPocketed) const;
};

// Positive points are good in one style and bad in the other, so ask the functions, not the fields.
class TournamentChallengeConfig {
public:
    static void describe(TypeDescription<TournamentChallengeConfig>& type);
    virtual ~TournamentChallengeConfig() = default;

    std::string layoutId;
    std::vector<TournamentChallengeStyle> styles;
    int pointsLostForScratch = 0, pointsLostForHittingCueballOutOfTable = 0, pointsLostForExplosion = 0;
    int pointsLostForSinkingInDeadPocket = 0, pointsLostForHittingObstacleBall = 0;
    int meterSpeed = 0;  // percent

    int index = 0;                                             // within the stage
    std::shared_ptr<const TiebreakerPoints> tiebreakerPoints;  // of the tournament

    bool hasStyle(TournamentChallengeStyle style) const;
    bool isStandardConfig() const { return !pocketPointsConfig(); }
    virtual const TournamentChallengePocketPointsConfig* pocketPointsConfig() const { return nullptr; }

    // What the event adds to the score.
    virtual int getScratchPoints() const { return penalty(pointsLostForScratch); }
    virtual int getPocketPoints(int pocketId, int streak) const = 0;
    int getDeadPocketPoints() const { return penalty(pointsLostForSinkingInDeadPocket); }
    int getObstacleBallHitPoints() const { return penalty(pointsLostForHittingObstacleBall); }
    int getExplodingBallHitPoints() const { return penalty(pointsLostForExplosion); }

protected:
    virtual int penalty(int points) const = 0;
};

// "Strokes": every shot is one, fouls add more, and the fewest win.
class TournamentChallengeStandardConfig : public TournamentChallengeConfig {
public:
    static void describe(TypeDescription<TournamentChallengeStandardConfig>& type);
    static constexpr int POINTS_FOR_TAKING_A_SHOT = 1;
    int getPocketPoints(int /*pocketId*/, int /*streak*/) const override { return 0; }

protected:
    int penalty(int points) const override { return points; }
};

// "Score": pots bring points, fouls cost some, and the most win.
class TournamentChallengePocketPointsConfig : public TournamentChallengeConfig, public StreakPoints {
public:
    static void describe(TypeDescription<TournamentChallengePocketPointsConfig>& type);
    int lostPointsForMissedShot = 0;
    const TournamentChallengePocketPointsConfig* pocketPointsConfig() const override { return this; }
    int getPocketPoints(int pocketId, int streak) const override { return pointsAt(pocketId, streak); }

protected:
    int penalty(int points) const override { return -points; }
};

struct TournamentConfigItem {
    static void describe(TypeDescription<TournamentConfigItem>& type);

    struct DivisionStageConfig {
        static void describe(TypeDescription<DivisionStageConfig>& type);
        int cutLine = 0;  // so many ranks go on
        std::vector<std::shared_ptr<TournamentChallengeConfig>> challengeInfo;
        int numChallenges() const { return static_cast<int>(challengeInfo.size()); }
    };
    struct DivisionConfig {
        static void describe(TypeDescription<DivisionConfig>& type);
        std::vector<std::shared_ptr<DivisionStageConfig>> stages;
    };

    std::vector<DivisionConfig> divisions;
    std::shared_ptr<TiebreakerPoints> tiebreakerPoints;

private:
    void afterRead();
};
