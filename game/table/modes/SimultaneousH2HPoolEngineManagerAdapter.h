// The table of a fast break. It holds the balls twice: those of the opponent lie on hidden layers until the tie-break,
// in which both players see each other.
#pragma once
#include <array>

#include "game/table/driver/PlayerStateObserver.h"
#include "game/table/modes/AdapterUtils.h"
#include "game/table/modes/H2HPoolEngineManagerAdapter.h"

class SimultaneousH2HGameManager;
class SimultaneousH2HGameState;
class SimultaneousH2HPoolPlayer;
struct FImpulse;
struct FVector3;

class SimultaneousH2HPoolEngineManagerAdapter : public H2HPoolEngineManagerAdapter {
public:
    static void describe(TypeDescription<SimultaneousH2HPoolEngineManagerAdapter>& type);

    static constexpr float PERIODIC_NETWORK_TRANSFER_INTERVAL = 0.3f;  // seconds

    std::vector<Ref<PoolBall>> opponentsBalls;  // the cue ball first
    SimultaneousH2HGameManager& gameManager() const;

    Task<std::shared_ptr<RuzuDuzuGameManager>> setupGame(std::shared_ptr<const AdapterConfig> config) override;
    void onInstantiatingCueball(PoolBall*) override {}
    TargetRingController* initTargetRing(const GameLayout::MTargetRing& mRing, Transform* parent) override;
    PoolBall* updateBallsAndTrapsOfPlayer(const GameLayout::MPoolBall& mBall, ITrapPlayer& player,
                                          const IMiscForce* externalForce) override;
    Transform* getPlayerBallsContainer(const Player& player) override;
    Promise<> playDeadBallExplosionEffect(Vec3 position, const Player& player) override;

    // Racks his balls anew, with all traps of that layout.
    void resetPlayersLayout(SimultaneousH2HPoolPlayer& player, const std::shared_ptr<GameLayout>& layout);
    void syncBallMechStatesFromNetwork(const std::vector<BallMechanicalData>& states, const Player& player) override;

    void startGame() override;
    void onStartingNextShotTimer(const Player& player, bool changeCameraIfRequired) override;
    void onEndShot(const Player& player) override;
    void onEndTime(const std::shared_ptr<GameTimer>& timer, const Player& player) override;
    // The server has changed the player.
    void onForcingPlayerUpdate(const SimultaneousH2HPoolPlayer& player);
    void watchOpponentsPlay();

    // The layout of the player here, and that of the opponent.
    std::pair<GameLayout, GameLayout> getPlayersTieBreakLayout() const;
    void setupTieBreakLayout();
    // Each machine has its own player in the same lane, and the other's lies as in a mirror. So does all that he does.
    template<class Vector>
    static Vector acrossTable(Vector v) {
        v.z = -v.z;
        return v;
    }
    // A strike that was recorded with the cue ball there, for the player's cue ball on this table.
    static FImpulse getAdjustedTieBreakImpulse(FImpulse strike, const FVector3& recordedCueBall,
                                               const RuzuDuzuPlayer& player);

    TargetRingController* getFeltBonusController(const RuzuDuzuPlayer& player) const override;
    void turnOffPocketTextAnimation(const Player& player) override;

    // The view stays above the tie-break.
    Promise<> setRelaventCamSequenceIfIn3DMode() override;
    Promise<> setRelavengCamSequenceIfIn2DMode() override;
    Promise<> setRelaventCamViewIfInHybridMode() override;
    void changeCameraOnStartShot(const Player& player) override;
    void changeCameraOnReleasingCueStick(const Player& player) override;

protected:
    void onFrame() override;
    BonusState* getBonusState(RuzuDuzuPlayer& player) override;
    Task<> configureFeltBonuses(int level) override;
    void configurePocketBonuses(int level) override;
    std::optional<Vec3> tryGetFeltBonusPosition(const Player& player) override;
    void turnOnSelectPocketTextAnimations(const Player& player, const BonusState& state, bool playSFX) override;
    void onCalculatingShot(const std::shared_ptr<ShotInfo>& shot, const Player& player,
                           bool allowTimerToExpire) override;

private:
    SimultaneousH2HGameState& gameState() const;
    void setupGameManager(const std::shared_ptr<GameLayout>& layout);
    void setupPlayers(const H2HAdapterConfig& config, const GameLayout& layout);
    void setupBallsForOpponent(const std::shared_ptr<GameLayout>& layout, bool hide);
    void addOpponentsListener(PoolBall& ball, bool hide);
    void refreshOpponentsBalls();
    void reactivateOpponentsBalls();
    void initPlayersPocketEntities();
    void disablePlayerEntities(const Player& player);
    void highLightValidPockets(const SimultaneousH2HPoolPlayer& player);

    std::int32_t seed = 0;
    Ref<Object> opponentsBallsContainer;
    std::array<Ref<TargetRingController>, 2> feltBonusControllers;  // by player
    std::optional<PlayerStateObserver> playerStateObserver;         // against a person
};
