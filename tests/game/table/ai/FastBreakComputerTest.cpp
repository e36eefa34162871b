// The computer as the second player of a fast break.
#include "engine/base/Random.h"
#include "game/online/models/BotLadder.h"
#include "tests/game/table/rules/fastbreak/FastBreakTable.h"

namespace {

class FastBreakComputer : public FastBreakTable {
protected:
    // The seed comes before the set-up, so that a game can be repeated. The bot's settings are a
    // copy of those in the ladder, so the minimum score set here changes no other player.
    void start(const GameLayout& layout, int maxShots, int minimumScore, std::uint64_t seed) {
        sharedRandom().seed(seed);
        setUp(layout, maxShots);
        bob()->botConfig = std::make_shared<MatchBotConfig>(BotLadder::load().botConfig(6));
        bob()->botConfig->minimumScore = minimumScore;
    }
    void letItShoot() {
        match().playNextShot(bob());
        waitForShot(bob());
    }
    // A tight triangle: one ball in front and two behind it, with about 0.072 between the centres
    // of neighbours.
    static GameLayout threeBalls() {
        GameLayout layout;
        layout.mPoolBalls = {ball(1, 0.4f, 0), ball(2, 0.462f, 0.036f), ball(3, 0.462f, -0.036f)};
        return layout;
    }
};

}  // namespace

TEST_F(FastBreakComputer, ClearsItsTableButHoldsBackForItsMinimumScore) {
    std::map<int, int> points;
    for (const int minimumScore : {0, 9}) {
        // The score is summed over three seeds, as a single game could go either way by luck. The
        // loop inside also stops at the first failure, or a computer that no longer shoots would
        // keep it going.
        for (std::uint64_t seed = 1; seed <= 3; ++seed) {
            start(threeBalls(), 25, minimumScore, seed);
            while (!bob()->hasTakenAllAllowedShots() && !HasFailure()) letItShoot();
            EXPECT_TRUE(bob()->sunkAllTargetBalls());
            points[minimumScore] += bob()->totalScore();
            tearDown();
        }
    }
    // 3 * 7 is an average of 7 points a game: less when nothing holds the computer back, more when
    // it needs 9.
    EXPECT_LT(points[0], 3 * 7);
    EXPECT_GT(points[9], 3 * 7);
}

TEST_F(FastBreakComputer, KeepsToThePocketsThatCount) {
    GameLayout layout = threeBalls();
    layout.mPoolBalls.push_back(ball(8, -0.2f, 0.4f, BallType::ObstacleBall));
    layout.challengeMetaInfo.emplace(ChallengeMetaInfo::SerializableData{});
    layout.challengeMetaInfo->usePocketRule = true;
    layout.challengeMetaInfo->validPocketIds = {2, 3};
    start(layout, 25, 0, 1);
    while (!bob()->hasTakenAllAllowedShots() && !HasFailure()) {
        letItShoot();
        // A suggested shot may have no pocket, and then there is nothing to check.
        if (const auto& pocket = bob()->suggestedShot->pocket) EXPECT_THAT(pocket->id, testing::AnyOf(2, 3));
    }
    EXPECT_TRUE(bob()->sunkAllTargetBalls());
}

TEST_F(FastBreakComputer, StopsTheBallOfATieBreakAsNearAsItsSettingsSay) {
    for (const auto& [nearest, furthest] : {std::pair(0.5f, 3.f), {10, 24}}) {
        GameLayout layout;
        layout.mPoolBalls = {ball(1, 0.5f, 0.2f)};
        setUp(layout, 1);
        // Both play the same shot from the same place, so that they are level and the tie break
        // can be laid out.
        for (const FastBreakPlayer& player : {ann(), bob()}) play(player, {-1, 0.035f, 0.3f}, 0.2f);
        match().updateGameState(nullptr, 0);
        match().setupTieBreakLayout();
        bob()->botConfig = std::make_shared<MatchBotConfig>();
        bob()->botConfig->distFromTarget = {nearest, furthest};
        letItShoot();
        // Positions are in yards, hence the 36: the nearest allowed half inch is about 0.014 on
        // the table.
        const float inches = distance(bob()->cueball()->position(), bob()->tieBreakTargetPosition) * 36;
        EXPECT_GE(inches, nearest);
        EXPECT_LE(inches, furthest);
        tearDown();
    }
}
