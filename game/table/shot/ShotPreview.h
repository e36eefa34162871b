// Shows where the shot would go while a player aims. Previews run one at a time, in the order in which they were asked
// for; hiding the lines cancels those that wait.
#pragma once
#include <deque>

#include "engine/async/Task.h"
#include "game/table/shot/PreviewLineConfig.h"
#include "game/table/shot/PreviewLineInfo.h"

class NewCueStickController;
class PoolEngineManager;
class PreviewLinesController;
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
        CompletionSource<bool> end;
        std::optional<Vec3> cueSliderForward, shotPoint;
        bool updateAimCameraIfApplicable = false;
        float sliderValue = 0;
        bool zoomOutIfRequired = false;
    };
    Task<> previewShot(Request request);
    Task<bool> preview(Request request);
    Task<bool> draw(Request request);
    bool isCurrentPlayer() const;
    SimBasedPreviewLine& line() const;

    const Ref<NewCueStickController> cueStickController;
    const Ref<PreviewLinesController> previewLinesController;
    const Ref<PoolEngineManager> poolEngineManager;
    PreviewLineInfo info;
    std::optional<CompletionSource<bool>> current;
    std::deque<Request> queue;
    int cueBallOrderId = 0;
};
