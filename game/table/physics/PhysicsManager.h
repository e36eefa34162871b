// The physics of the table for the rest of the game: it sets up tables and balls, runs shots, and tells what the balls
// do.
#pragma once
#include "engine/base/Event.h"
#include "engine/math/Bounds.h"
#include "engine/math/Plane.h"
#include "game/table/physics/PhysicsSimulationManager.h"

class BoxCollider;
class RailHighlighter;
class Template;

class PhysicsManager : public PhysicsSimulationManager {
public:
    static void describe(TypeDescription<PhysicsManager>& type);
    static constexpr float MAX_RAYCAST_DISTANCE = 3, DEFAULT_TABLE_LENGTH = 2.56f;
    static constexpr std::array<int, 6> allPocketIds{0, 1, 2, 3, 4, 5};
    static constexpr std::array<Vec3, 4> railFaces{Vec3{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
    static constexpr Vec3 TableCenter{};
    static constexpr Plane tablePlane{};

    using Player = std::shared_ptr<RuzuDuzuPlayer>;

    Event<BallListener&, Vec3, Vec3, Vec3> OnBallMove, OnBallStartMove;  // position, velocity, spin
    Event<BallListener&> OnBallStopMove;
    Event<const Player&> OnStartShot, OnEndShot;
    Event<BallListener&, BallListener&, Vec3> OnBallHitBall;  // at this point; once for each contact
    Event<BallListener&> OnBallHitBoard;
    Event<BallListener&, int> OnBallHitRail;  // the rail's id; after OnBallHitBoard
    Event<BallListener&, PocketListener&> OnBallHitPocket;
    Event<BallListener&> onBallJumpOutOfTable;
    Event<BallListener&> OnBallClick, onBallStopDrag;
    // The table waits so many seconds.
    Event<IMiscForce&, const Player&, float, SimConfig&> beforeApplyingExternalForce;

    void init(int tableSize);

    // Makes the colliders of these balls; earlier ones should be cleared before.
    void initializeBallColliders(const std::vector<Ref<PoolBall>>& poolBalls, bool allowInputDragging);
    BallListener& createBallListener(PoolBall& poolBall, bool allowInputDragging, bool useHiddenLayer);
    void addBallCollider(PoolBall& poolBall, bool allowInputDragging);
    void removeBallCollider(BallListener& listener);
    void clearAllColliders();
    std::vector<Ref<RailHighlighter>> initRailHighLights(const RailHighlighter& railHighlighter);

    // Ends when the worker is ready, normally long before the playback. Without an outcome it fails, and the playback
    // ends too.
    Task<std::shared_ptr<const ShotSimResults>> startShotSimulation(std::shared_ptr<SimConfig> simConfig);
    // False when there is nothing to play.
    bool playShotSimulation(const std::shared_ptr<SimConfig>& simConfig);
    bool anyShotInProgress() const { return !liveShots().empty(); }
    bool shotInProgress(const RuzuDuzuPlayer* player) const;
    bool shotInProgress(const PoolBall& ball) const;

    std::vector<BallMechanicalData> getCurrentMechanicalStateOfBalls() const;

    static float ballMass();
    static float cueBallMass();
    float ballMaxVelocity() const { return _ballMaxVelocity; }
    float ballMaxAngularVelocity() const { return _ballMaxAngularVelocity; }
    Transform& breakSpace() const;
    Bounds breakBounds() const;
    Transform& clothSpace() const;  // the box in which balls may be placed
    BoxCollider& tableCollider() const;
    Bounds clothBounds() const;
    Bounds tableOuterBounds() const;
    Bounds ballInsideTableValidationBounds() const;

protected:
    void onShotStarted(SimConfig& simConfig) override;
    void onShotEnded(SimConfig& simConfig) override;
    void beforeExternalForce(IMiscForce& force, SimConfig& simConfig) override;

private:
    void saveReplayData(const SimConfig& simConfig, const std::vector<BallMechanicalData>& states) const;

    std::shared_ptr<Template> ballColliderTemplate;
    Ref<Transform> railHighlightContainer;
    Ref<Transform> table7FtBreakSpace, table8FtBreakSpace, table9FtBreakSpace;
    float _ballMaxVelocity = 5, _ballMaxAngularVelocity = 0;
    Ref<Object> collidersContainer;
};
