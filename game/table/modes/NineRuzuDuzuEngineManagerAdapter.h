// The table of a game of 9-ball.
#pragma once
#include "game/table/modes/SyncH2HPoolEngineManagerAdapter.h"

// Fits the inherited match table to 9-ball by overriding the set-up of players, balls and game
// manager, the hooks at the end of a shot and the highlighting of balls. It adds a resting place
// for a returning 9 and private helpers for dead pockets.
class NineRuzuDuzuEngineManagerAdapter : public SyncH2HPoolEngineManagerAdapter {
public:
    static void describe(TypeDescription<NineRuzuDuzuEngineManagerAdapter>& type);

    Vec3 default9BallPosition;  // where a 9 that doesn't count goes back

    SyncH2HRuzuDuzuGameState* gameState() const override;
    void onEndShot(const Player& player) override;
    void turnOffPocketTextAnimation(const Player& player) override;

    // The 1, the 2 and the 9 keep their places.
    static void shuffleRack(GameLayout& layout, int seed);

protected:
    using SyncH2HPoolEngineManagerAdapter::setupBalls;
    void setupPlayers(const H2HUserInfo& mainPlayer, const H2HUserInfo& otherPlayer) override;
    // The using-declaration above keeps the base's other overloads of this name visible; this
    // override alone would hide them.
    std::shared_ptr<GameLayout> setupBalls(const H2HAdapterConfig& config) override;
    std::shared_ptr<RuzuDuzuGameManager> initGameManager(const H2HAdapterConfig& config) override;
    void updateGameState(const H2HAdapterConfig& config, const GameLayout* layout) override;
    void setupMiscEntities(const H2HAdapterConfig& config) override;
    void highlightBalls(const Player& player) override;
    void clearHighlightedBalls(const Player& player) override;

private:
    void highLightDeadPockets();
    bool hasDeadPockets() const;
    void highlight(int ballId);
};
