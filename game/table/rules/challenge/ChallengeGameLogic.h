#pragma once
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/table/rules/challenge/CampaignChallengeGameState.h"
#include "game/table/rules/challenge/ChallengeGameLogicProcessor.h"

struct BallMechanicalData;

class CampaignPoolPlayer : public RuzuDuzuPlayer {
public:
    explicit CampaignPoolPlayer(int playerId) : RuzuDuzuPlayer(playerId) {}
    Ptr clone() const override { return Ptr(new CampaignPoolPlayer(*this)); }
    void OnDeactivate() override {}
    using RuzuDuzuPlayer::isHittingCorrectBall;
    bool isHittingCorrectBall(const BallListener& ball) const override;

private:
    CampaignPoolPlayer(const CampaignPoolPlayer&) = default;
};

// The rules of the campaign challenge on the table.
class ChallengeGameLogic : public RuzuDuzuGameLogic {
public:
    explicit ChallengeGameLogic(CampaignChallengeConfig::Rules rules) : challengeRules(std::move(rules)) {}
    static std::shared_ptr<CampaignChallengeGameState> gameState();  // made at its first use in a match
    const ChallengeGameLogicProcessor* gameLogicProcessor() const override { return &challengeGameLogicProcessor; }
    void Deactivate() override;

    const CampaignChallengeConfig::Rules challengeRules;
    const ChallengeGameLogicProcessor challengeGameLogicProcessor;
    std::vector<Ref<PoolBall>> orderedTargetBalls, orderedExplodingBalls;

    // Begins anew, or goes on with what was saved, and puts the balls as they lay then.
    void start(const std::vector<Ref<PoolBall>>& balls, const ChallengeContext* savedContext,
               const std::vector<BallMechanicalData>& savedBalls, bool containsGroupedBalls);
    PoolBall* getNextBallToAimAt() const;
};
