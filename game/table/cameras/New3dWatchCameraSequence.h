// Films a shot with fixed cameras around the table: it starts from the one that is most like the player's view, and
// goes to wider ones when balls that count leave the picture. The black ball's late way into a pocket has its own
// views.
#pragma once
#include <array>
#include <memory>
#include <vector>

#include "engine/async/Routine.h"
#include "engine/base/Event.h"
#include "engine/math/Plane.h"
#include "game/table/cameras/PoolCameraSequence.h"

class AightRuzuDuzuPlayer;
class BallListener;
class PocketListener;
class PoolBall;
struct ShotSimResults;
struct ShotSimulationCompleteEvent;

class New3dWatchCameraSequence : public PoolCameraSequence {
public:
    static void describe(TypeDescription<New3dWatchCameraSequence>& type);

    std::vector<Ref<VirtualCamera>> subCamerasClose, subCamerasFar;
    Ref<VirtualCamera> closeCamera;    // keeps the player's view where it serves
    Ref<VirtualCamera> scratchCamera;  // stays there too, and turns to one ball
    Ref<VirtualCamera> winCamera;
    Ref<Camera> dummyCamera;  // measures how far away the far ones have to be

    RigCamera* rigCamera() const override;
    void beforeEnter() override;
    void beforeExit() override;
    void setGameControllers(PoolEngineManager& engine) override;

    enum class BallViewStatus {
        InView = 0,
        OutOfFrameLeft = 1,
        OutOfFrameRight = 2,
        OutOfFrameBottom = 4,
        OutOfFrameTop = 8
    };
    BallViewStatus getPositionViewStatus(Vec3 position) const;
    Vec3 reflectPosition(Vec3 current, Vec3 projected) const;  // off the cushion on the way
    bool isGameWinningShot() const;

protected:
    void onWake() override;
    void onDestroy() override;

private:
    using Cameras = std::vector<Ref<VirtualCamera>>;
    void selectBestCamera(const Cameras& cameras, bool forceFromList);
    void show(VirtualCamera& camera);
    void setToCurrentView(VirtualCamera& camera) const;
    Routine monitorBallCoverage();
    void onSimulationFinished(const ShotSimulationCompleteEvent& event);
    void handleSimulationResults();
    bool handledEightBallInPocket();
    void switchToWinCam(const PocketListener& pocket, PoolBall& ball);
    Routine zoomInOnEightBall(Vec3 pocket, Ref<PoolBall> ball);
    Routine waitAndSwitchToReversePocketView(Ref<PocketListener> pocket, Ref<PoolBall> ball);
    void switchToScratchCam(PoolBall& target);
    Routine holdOnWinningShot();
    void determineMovedBalls();
    void determineCurrentMovingBalls();
    bool areAllBallsInView();
    Vec3 projectPosition(const PoolBall& ball) const;
    bool isInTableBounds(Vec3 position) const;
    bool cueBallNearMiss() const;
    bool isMyBall(const PoolBall& ball) const;
    AightRuzuDuzuPlayer* eightBallPlayer() const;
    bool isComingFromAnotherWatchCamera() const;
    void onBallEnterPocket(const BallListener& ball);
    void onBallHitBall(const BallListener& ball);
    void cleanUp();

    Ref<VirtualCamera> bestCam;
    bool isActive = false, cueBallInPocket = false, eightBallInPocket = false, firstCueBallContact = false;
    std::shared_ptr<const ShotSimResults> simResults;
    std::vector<std::size_t> movedBalls;
    std::array<Plane, 4> playableBounds;  // the cushions, facing the cloth
    EventToken pocketToken, hitToken;
};
