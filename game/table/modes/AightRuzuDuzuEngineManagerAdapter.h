// The table of a game of 8-ball.
#pragma once
#include "game/table/modes/SyncH2HPoolEngineManagerAdapter.h"

class AightRuzuDuzuEngineManagerAdapter : public SyncH2HPoolEngineManagerAdapter {
public:
    static void describe(TypeDescription<AightRuzuDuzuEngineManagerAdapter>& type);
    static constexpr int FRONT_BALL_ID = 1;  // at the tip of the rack

    std::shared_ptr<Template> ballsLayoutTemplate;  // the rack

    SyncH2HRuzuDuzuGameState* gameState() const override;
    using SyncH2HPoolEngineManagerAdapter::setupBalls;
    Object* setupBalls(Object& ballsLayout, bool allowInputDragging, bool animate) override;

    // A solid and a stripe lie in the far corners; the black and the front ball keep their places.
    static void shuffleRack(const std::vector<Ref<PoolBall>>& poolBalls, int randNum);

protected:
    void setupPlayers(const H2HUserInfo& mainPlayer, const H2HUserInfo& otherPlayer) override;
    std::shared_ptr<GameLayout> setupBalls(const H2HAdapterConfig& config) override;
    std::shared_ptr<RuzuDuzuGameManager> initGameManager(const H2HAdapterConfig& config) override;
    void highlightBalls(const Player& player) override;
    void clearHighlightedBalls(const Player& player) override;
    bool shouldAlterAICalculatedShot(const RuzuDuzuPlayer& player) const override;
    bool shouldRestoreAnyBall() const override;

private:
    void highlightBalls(const Player& player, bool highlight);
};
