// Simulates shots on workers: those that are played, a computer player's trials, and previews.
#pragma once
#include "game/table/physics/PartialPoolPhysicsSimulationData.h"
#include "game/table/physics/PhysicsSimUpdateProcessor.h"
#include "game/table/physics/ShotSimResults.h"

class TemplateParser;
struct PoolTableTemplates;

class PhysicsSimulationManager : public PhysicsSimUpdateProcessor {
public:
    std::shared_ptr<PoolTableTemplates> poolTableTemplates;
    Ref<TemplateParser> templateParser;
    std::vector<Ref<BallListener>> ballsListener;

    int tableSize() const { return feet; }
    const PoolTablePhysicsBody& poolTablePhysicsBody() const { return *tableBody; }

    // A trial shot: nothing on the table moves. `cancelled` tells that there is no outcome.
    struct Trial {
        std::shared_ptr<const ShotSimResults> results;
        bool cancelled;
    };
    // The cue ball may start from another place. Without a player it is the shot of the one whose turn it is.
    Task<Trial> simulate(std::vector<Ref<PoolBall>> poolBalls, FImpulse fImpulse, Vec3 cueballPosition,
                         std::shared_ptr<RuzuDuzuPlayer> shotPlayer, bool ignoreMines, CancellationToken token);
    // None when it was cancelled.
    Task<std::shared_ptr<PartialPoolPhysicsSimulationData>> getPreviewSimResult(
        PartialPoolPhysicsSimulationParameters parameters);

    BallMechanicalData getMechanicalData(const PoolBallPhysicsBody& body) const;
    std::vector<BallMechanicalData> syncAndGetBallsMechanicalState(const std::vector<Ref<PoolBall>>& balls) const;

protected:
    void setUpTable(int tableSize);
    // None when it was cancelled. The first ball is struck.
    Task<std::optional<SimProgressList>> simulate(FImpulse fImpulse, BallBodies balls, MiscForces forces,
                                                  std::shared_ptr<SimProgressSink> updates, CancellationToken token);
    std::vector<BallMechanicalData> getFinalMechanicalState(const SimProgressList& reports) const;

private:
    PoolPhysicsSimulatorParameters parametersOf(const FImpulse& fImpulse, BallBodies balls, MiscForces forces,
                                                const CancellationToken& token) const;

    int feet = 8;
    std::shared_ptr<const PoolTablePhysicsBody> tableBody;
};
