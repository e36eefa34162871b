#pragma once
#include <set>

#include "game/table/rules/RuzuDuzuGameLogicProcessor.h"
#include "game/table/rules/online/SyncH2HPoolPlayer.h"

class AightRuzuDuzuGameState;

// A player of eight-ball: solids or stripes, and in the end the black.
class AightRuzuDuzuPlayer : public SyncH2HPoolPlayer {
public:
    static void describe(TypeDescription<AightRuzuDuzuPlayer>& type);
    static std::shared_ptr<AightRuzuDuzuPlayer> mainPlayer();
    static std::shared_ptr<AightRuzuDuzuPlayer> otherPlayer();

    bool isBlack = false;                        // on the black: the group is cleared
    bool wasStripes = false, wasSolids = false;  // the group before the black
    std::set<int> activeBallIds;                 // still to pocket

    AightRuzuDuzuPlayer() = default;
    explicit AightRuzuDuzuPlayer(int playerId) : SyncH2HPoolPlayer(playerId) {}
    AightRuzuDuzuPlayer(const AightRuzuDuzuPlayer& other) = default;
    Ptr clone() const override;
    void copy(const RuzuDuzuPlayer& other, bool fullCopy) override;
    void OnDeactivate() override;

    bool isStripes() const { return hasStripes; }
    bool isSolids() const { return hasSolids; }
    void setIsStripes(bool isStripes);  // solids otherwise
    bool hasTypeAssigned() const { return hasSolids || hasStripes || isBlack; }
    int numBallsSunkInOwnGroup() const;
    bool hasSameBallType(int ballId) const;  // the ball is of the player's group, or the black when on it
    // A ball went down, whoever played it.
    void updateActiveBalls(int pocketedBallId);
    void setActiveBalls(const std::vector<int>& pocketedBallIds);  // by the group, without these
    void recount(const std::vector<int>& pocketedBallIds) override;

    using SyncH2HPoolPlayer::isHittingCorrectBall;
    bool isHittingCorrectBall(int ballId) const override;
    bool isHittingCorrectBall(const BallListener& ball) const override;
    bool shouldCallShot(const Rules& rules, const SyncH2HRuzuDuzuGameState& state) const override;
    // Whether the shot was legal and a ball of the player went where he called it; empty when he called none.
    std::optional<bool> verifyCalledShot(bool cueBallHasHitRightBall,
                                         const std::vector<PocketedBall>& pocketedDuringShot) const;
    bool canShowDontScratchChatMessage() const override;
    bool canPlayCrowdReactions() const override;

    std::optional<std::vector<int>> GetActiveBallsIds() const override;
    void SetActiveBalls(const std::vector<Ref<PoolBall>>&) override {}
    void onEndShot(GameState& state, bool myShot) override;
    void onRepositioningPocketedBall(int ballId) override;

private:
    void removeActiveBall(int ballId);
    void goForBlackIfNext();
    void recordShotStat(const std::vector<PocketedBall>& pocketedDuringShot);

    bool hasStripes = false, hasSolids = false;
};
