// Shows where the shot would go while a player aims. Previews run one at a time, in the order in which they were asked
// for; hiding the lines cancels those that wait.
#pragma once
#include <deque>

#include "engine/async/Task.h"
#include "game/table/physics/simulation/FImpulse.h"
#include "game/table/shot/PreviewLineConfig.h"
#include "game/table/shot/PreviewLineInfo.h"

class NewCueStickController;
class PoolEngineManager;
class SimBasedPreviewLine;
struct CueBallProgressionItem;

class ShotPreview : public Owner {
public:
    ShotPreview(NewCueStickController& cueStickController, PoolEngineManager& poolEngineManager);

    PreviewLineConfig previewLineConfig;
    const PreviewLineInfo& previewLineInfo() const { return info; }
    PoolBall* targetPoolBall() const { return info.targetBall(); }
    BallListener* targetBallListener() const { return info.targetBallListener.get(); }
    Vec3 targetBallSavedDirection() const { return info.targetBallDirection; }
    Vec3 cueBallHitDirection() const { return info.cueBallHitDirection; }

    // What isn't given is taken from the cue as it stands. True when the lines were drawn. `zoomOutIfRequired` leaves
    // the close view when the line no longer hits its ball.
    Task<bool> queuePreviewShot(std::optional<Vec3> cueSliderForward = {}, std::optional<Vec3> shotPoint = {},
                                bool updateAimCameraIfApplicable = true, bool zoomOutIfRequired = false);
    Task<bool> hidePreviewLines(bool hide, bool drawPreviewLineIfNotHiding);
    void clearPreviewState();

    void applyLineParameters(bool applyLineLengthInstantly);
    void applyLineParameters(const CueBallProgressionItem& cueBall, bool applyLineLengthInstantly);
    void onPullingCueStick(float sliderValue);
    void onResettingUICueStick();
    bool isCuestickBeingRotated() const;
    void hideFromCamera(bool hide);
    void playNewLineAnimation();

private:
    struct Request {
        std::optional<Vec3> cueSliderForward, shotPoint;
        bool updateAimCameraIfApplicable = false, zoomOutIfRequired = false;
        float sliderValue = 0;
        CompletionSource<bool> end;
    };
    using RequestPtr = std::shared_ptr<const Request>;
    Task<> previewShot(RequestPtr request);
    Task<bool> preview(RequestPtr request);
    bool canDraw(const Request& request, const PartialPoolPhysicsSimulationData& result) const;
    FImpulse impulseOf(const Request& request) const;
    bool isAnyLineShown() const;
    SimBasedPreviewLine& line() const;

    const Ref<NewCueStickController> cueStickController;
    const Ref<PoolEngineManager> poolEngineManager;
    PreviewLineInfo info;
    RequestPtr current;
    std::deque<RequestPtr> queue;
    int cueBallOrderId = 0;
};
