// A ball as the player sees it. Its collider is an object of its own, with a BallListener that knows the physics; both
// always lie at the same place.
#pragma once
#include <string>

#include "engine/async/Task.h"
#include "engine/scene/Component.h"
#include "engine/types/Described.h"
#include "game/online/models/GameLayout.h"
#include "game/table/physics/BallSounds.h"
#include "game/table/physics/BallState.h"
#include "game/table/physics/simulation/PoolBallPhysicsBody.h"

class BallIndicator;
class BallListener;
class ChallengeBall;
class PocketListener;
struct Quat;
struct Vec3;

class PoolBall : public Component {
public:
    static void describe(TypeDescription<PoolBall>& type);
    static constexpr const char* INIT_CUE_BALL_MESH = "cueball_1";

    int id = 0;  // 0 is the cue ball, 1 to 7 are solids, 8 is black, 9 to 15 are stripes
    float radius = 0;
    Ref<BallListener> listener;  // none until the table has made the ball's collider
    std::shared_ptr<AudioClip> ballHitBallClip, ballHitPocketClip, ballHitBoardClip;
    Ref<Object> look;  // holds all that is seen of the ball itself
    Ref<Object> basicTrailEffect, fireTrailEffect;
    Ref<BallIndicator> ballIndicator;

    bool isCueBall() const { return id == 0; }
    bool inPocket() const;
    int pocketId() const;
    PocketListener* getPocket() const;
    void setInPocketState(bool inPocket, int pocketId);
    bool jumpedOutOfTable() const;
    bool inSpace() const;  // where a ball counts as on the table
    BodyType type() const;
    void setType(BodyType type);
    bool isDeadBall() const { return type() == BodyType::Dead; }
    int hitShapeId() const;  // see BallListener
    void setHitShapeId(int id);

    // Where the collider is; the setters move both objects.
    Vec3 position() const;
    void setPosition(Vec3 position);
    Quat rotation() const;
    void setRotation(Quat rotation);
    FVector3 fPosition() const;
    FQuat fRotation() const;

    bool isCast() const;  // whether casts meet it
    void setIsCast(bool isCast);
    bool isHidden() const;          // an opponent's ball, shown as a ghost
    bool canPlayBallAudio() const;  // a ghost is heard only while its table is watched

    ChallengeBall* challengeBall() const;
    static bool isObstacleBall(const PoolBall* ball);
    static bool isTargetBall(const PoolBall* ball);
    static bool isNothingBall(const PoolBall* ball);

    void OnState(BallState state);
    void highlight(bool enable);

    void onAttachingListener();
    void updateRadius();
    void syncSceneTransform();  // the body takes the pose of the scene
    void syncBodyProperties();  // the scene takes the pose of the body
    // A pocketed ball is shown below the table.
    void setMechanicalData(const BallMechanicalData& data);
    BallMechanicalData getBallMechanicalData() const;
    // Also before the table has made its collider.
    GameLayout::MPoolBall getLayoutData() const;
    void setLayoutData(const GameLayout::LayOutData& layoutData);

    // Shows the mesh of an equipped cue ball, the plain one until it is loaded or when that fails.
    Promise<> updateMesh(const std::string& meshId);
    bool hasOwnMesh() const { return static_cast<bool>(mesh); }

private:
    float speed() const;
    BallSounds* sounds() const;  // null while nobody should hear this ball
    Task<> loadMesh(std::string meshId);

    std::string wantedMesh, shownMesh;
    Ref<Object> mesh;
};
