#pragma once
#include "game/table/layouts/ChallengeMetaInfo.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"

// The state of a game of nine-ball.
class NineRuzuDuzuGameState : public SyncH2HRuzuDuzuGameState {
public:
    static void describe(TypeDescription<NineRuzuDuzuGameState>& type);

    std::set<int> remainingBalls{1, 2, 3, 4, 5, 6, 7, 8, 9};  // on the table
    std::vector<int> spottedBallIds;                          // return to the table before the next shot
    bool ballJumpedOutOfTable = false;
    bool nineBallInPocket = false;
    int firstHitBallId = -1;
    std::optional<ChallengeMetaInfo::SerializableData> layoutRules;  // which pockets count, on some tables
    int seed = 0;  // of the pockets' variation; both machines know it, so it doesn't travel

    NineRuzuDuzuGameState() = default;
    std::shared_ptr<GameState> clone() const override;
    void copy(const SyncH2HRuzuDuzuGameState& other) override;
    void adapt(const SyncH2HRuzuDuzuGameState& own, std::set<int> ballsInPockets) override;
    void goOn() override;
    void onStartTurn(RuzuDuzuPlayer& player) override;
    void resetState() override;

    int nextLegalBallToHit() const;  // 0 when none is left
    bool isNextLegalBallToHitFirst(int ballId) const;
    bool isOn9Ball() const;
    bool isPlayerHittingRightBallFirst(int hitBallId, const SyncH2HPoolPlayer& player) const override;
    bool hasToPlayACushionShot(const SyncH2HPoolPlayer& player) const override;
    void onCueballsFirstHit(int hitBallId) override { firstHitBallId = hitBallId; }
    void updatePocketedBalls(int ballId, int pocketId) override;
    void onEndShot(SyncH2HPoolPlayer& player, SyncH2HPoolPlayer& opponent, Vec3 cueballPosition) override;
    void onRepositioningPocketedBall(int ballId) override;

private:
    void spotBalls();
};
