// The driver of a match in turns.
#pragma once
#include <optional>

#include "engine/async/Promise.h"
#include "game/table/driver/IH2HDriver.h"
#include "game/table/driver/ITimerSubscriber.h"

class IWaiter;
class SyncH2HPoolEngineManagerAdapter;
class SyncH2HPoolPlayer;
// A scoped enum has a known size from its declaration alone, so CamMode can be passed by value
// without its header.
enum class CamMode;
struct FVector3;
struct SpinModalData;

// Both bases are virtual, so a driver that reaches them by several paths still holds one of each
// and implements onEndTime once.
class ITavrixSyncH2HDriver : public virtual IH2HDriver, public virtual ITimerSubscriber {
public:
    virtual void onRepositioningPocketedBall(int id) = 0;
    virtual void exitPostShotState() = 0;

    // The player chooses a pocket; ends when he has.
    virtual Promise<> callShot() = 0;
    // An empty pocketId stands for no pocket, so no number has to be reserved for that.
    virtual void onSelectingPocket(std::optional<int> pocketId, bool sendInfoToServer) = 0;
    virtual bool isRequiredToCallShot(const SyncH2HPoolPlayer& player) = 0;

    // Ball in hand: taken up, moved, let go.
    virtual void selectCueBallPosition(const FVector3& ballPosition) = 0;
    virtual void moveCueBall(const FVector3& ballPosition) = 0;
    virtual void setCueBallPosition(const FVector3& ballPosition) = 0;
    // Carries no position, unlike the three calls before it.
    virtual void onStoppingBallDrag() = 0;

    virtual void sendSpinModalInfo(const SpinModalData& spinModalData) = 0;
    virtual void sendCamModeInfo(CamMode camMode, bool toggleAimView) = 0;
    virtual void openOpponentsSpinModal(const SpinModalData& spinModalData) = 0;

    virtual SyncH2HPoolEngineManagerAdapter* poolEngineManager() = 0;
    virtual bool isLocalPlayersTurn() = 0;
    virtual bool isOpponentCallingShot() = 0;
    virtual IWaiter* waiter() = 0;
};
