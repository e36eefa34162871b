// The table of a tournament: pockets that count no more are red, and traps lie on the cloth.
#pragma once
#include "game/features/tournaments/api/TournamentUserShotTakenAction.h"
#include "game/online/models/TournamentConfigItem.h"
#include "game/table/modes/AdapterUtils.h"
#include "game/table/modes/SoloPoolEngineManagerAdapter.h"

class TournamentGameManager;
class TournamentPoolPlayer;
struct NoStopForce;

struct TournamentAdapterConfig : AdapterConfig {
    using AdapterConfig::AdapterConfig;
    std::shared_ptr<const TournamentConfigItem::DivisionStageConfig> divisionStageConfig;
};

class TournamentPoolEngineManagerAdapter : public SoloPoolEngineManagerAdapter {
public:
    static void describe(TypeDescription<TournamentPoolEngineManagerAdapter>& type);

    TournamentGameManager& tournamentGameManager() const;
    Task<std::shared_ptr<RuzuDuzuGameManager>> setupGame(std::shared_ptr<const AdapterConfig> config) override;
    using SoloPoolEngineManagerAdapter::setupBalls;
    Object* setupBalls(const std::shared_ptr<GameLayout>& gameLayout, bool allowInputDragging, bool animate) override;
    TargetRingController* initTargetRing(const GameLayout::MTargetRing& mRing, Transform* parent) override;
    void calculatePlayerShot(const Player& player) override { aimForPlayer(player); }
    void onStartingNextShotTimer(const Player& player, bool changeCameraIfRequired) override;

    void validatePockets(const TournamentPoolPlayer& player);
    void disableAllPocketRings();
    // Puts back the traps that were left, and the balls that the others had brought.
    void resumeInProgressChallenge(const TournamentUserShotTakenAction::EndState& endState);

private:
    void resetTraps(const std::vector<NoStopForce>& traps, Transform& container);
    void highLightDeadPockets(const std::vector<int>& validPocketIds);
};
