/*
 * Turns the cue's direction, strike point and power into an impulse, has the preview line simulate
 * it, and draws the result if the camera's view allows it. Requests enter through
 * queuePreviewShot; previewShot runs one and starts the next from the queue when it ends.
 * `current` marks the one that runs, and hiding the lines clears it, so a run that ends after that
 * leaves the queue alone. A changed cue ball or pull asks for a new preview only while a line is
 * shown.
 */
#include "game/table/shot/ShotPreview.h"

#include "engine/scene/Transform.h"
#include "game/online/models/CueBallProgressionItem.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/cameras/TargetBallCameraSequence.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/PreviewLinesController.h"
#include "game/table/shot/ShotSpinPower.h"
#include "game/table/shot/SimBasedPreviewLine.h"

namespace {

template<class View>
View* currentView() {
    const auto* const cameras = PoolCameraManager::instance();
    return cameras ? dynamic_cast<View*>(cameras->CurrentCameraSequence()) : nullptr;
}
const TargetBallCameraSequence* closeView() {
    const auto* const cameras = PoolCameraManager::instance();
    return cameras && cameras->isInTargetCam() ? currentView<TargetBallCameraSequence>() : nullptr;
}

}  // namespace

ShotPreview::ShotPreview(NewCueStickController& cueStickController, PoolEngineManager& poolEngineManager)
    : cueStickController(&cueStickController), poolEngineManager(&poolEngineManager) {}

SimBasedPreviewLine& ShotPreview::line() const {
    return cueStickController->previewLinesController->simBasedPreviewLine();
}
bool ShotPreview::isAnyLineShown() const { return line().isActive(); }

// ---- requests ----

Task<bool> ShotPreview::queuePreviewShot(std::optional<Vec3> cueSliderForward, std::optional<Vec3> shotPoint,
                                         bool updateAimCameraIfApplicable, bool zoomOutIfRequired) {
    // The slider's value is stored now, while a direction or point that wasn't given is read from
    // the cue only when the request runs. A request that waited thus follows the cue's later aim
    // but keeps the earlier slider value.
    const RequestPtr request(new Request{.cueSliderForward = cueSliderForward,
                                         .shotPoint = shotPoint,
                                         .updateAimCameraIfApplicable = updateAimCameraIfApplicable,
                                         .zoomOutIfRequired = zoomOutIfRequired,
                                         .sliderValue = cueStickController->getUISliderValue(),
                                         .end = {}});
    if (current)
        queue.push_back(request);
    else
        previewShot(request).forget();
    co_return co_await request->end.task();
}

// Failures are kept and handed to the requester instead of leaving this method, so the queue goes
// on after them. With A running and B and C waiting, the end of A starts B, and C stays in the
// queue until B ends.
Task<> ShotPreview::previewShot(RequestPtr request) {
    current = request;
    std::exception_ptr failure;
    bool isDrawn = false;
    try {
        isDrawn = co_await preview(request);
    } catch (...) {
        failure = std::current_exception();
    }
    if (failure)
        request->end.tryFail(failure);
    else
        request->end.trySet(isDrawn);
    if (current != request) co_return;  // the lines were hidden meanwhile
    current = nullptr;
    if (queue.empty()) co_return;
    const RequestPtr next = queue.front();
    queue.pop_front();
    previewShot(next).forget();
}

// The request that runs isn't cancelled here; it still completes, but finds that it is no longer
// `current`. The loop walks over a detached queue, so a request added meanwhile is neither
// cancelled nor able to upset the iteration.
void ShotPreview::clearPreviewState() {
    info = {};
    current = nullptr;
    for (const RequestPtr& request : std::exchange(queue, {})) request->end.tryCancel();
}

Task<bool> ShotPreview::preview(RequestPtr request) {
    if (!cueStickController || !cueStickController->cueball()) co_return true;
    const FImpulse impulse = impulseOf(*request);
    const auto result = co_await line().simulatePreviewLine(impulse, previewLineConfig);
    // The cue may have gone during the wait, so it is checked again before use.
    if (!cueStickController) co_return false;
    // No result comes for a repeat of the last simulated shot or for a run that was cancelled; the
    // drawn lines and `info` then stay as they are.
    const bool isDrawn = result && canDraw(*request, *result);
    if (isDrawn) {
        line().drawStandardLine(result);
        info = PreviewLineInfo(impulse.impulse.to<Vec3>(), *result);
    }
    if (cueStickController->isCurrentPlayer()) {
        auto* const view = isDrawn && request->updateAimCameraIfApplicable ? currentView<AimCameraSequence>() : nullptr;
        if (view) view->onChangingAimDirection();
        if (request->zoomOutIfRequired && closeView() && !closeView()->isValidTarget(info))
            PoolCameraManager::instance()->toggleAimView(Pivot::TargetBall);
    }
    co_return isDrawn;
}

FImpulse ShotPreview::impulseOf(const Request& request) const {
    const NewCueStickController& cue = *cueStickController;
    // The slider counts only while the cue is pulled and the curve line is displayed. Otherwise
    // the power comes from the cue's angle, such as 0.5 at 20 degrees and 0.95 at 45.
    const float power = previewLineConfig.displayCurveLine && cue.isBeingPulled()
                            ? request.sliderValue
                            : ShotSpinPower::getForceToApplyForPreviewLineSimulation(cue.cueAngle());
    return cue.getPlayerImpulse(request.cueSliderForward.value_or(cue.cueSlider->forward()),
                                request.shotPoint.value_or(cue.cueStickShotPoint()), power);
}

// In the close view of a ball only lines that still hit it are drawn, unless the request may leave the view.
bool ShotPreview::canDraw(const Request& request, const PartialPoolPhysicsSimulationData& result) const {
    // A given direction rules out a pull, so in the close view such a request must still hit the
    // ball or be allowed to leave the view.
    const bool isPull = previewLineConfig.displayCurveLine && !request.cueSliderForward &&
                        request.sliderValue > NewCueStickController::MIN_FORCE_TO_TAKE_SHOT;
    return request.zoomOutIfRequired || isPull || !closeView() || closeView()->isValidTarget(result);
}

Task<bool> ShotPreview::hidePreviewLines(bool hide, bool drawPreviewLineIfNotHiding) {
    if (!hide) {
        if (drawPreviewLineIfNotHiding) co_return co_await queuePreviewShot();
        co_return false;
    }
    // Cancels the simulation that runs, so its late result can't bring the lines back.
    line().hide();
    if (cueStickController->isCurrentPlayer())
        if (const auto* const view = currentView<AimCameraSequence>())
            view->onHidingAimLine(cueStickController->player.get());
    clearPreviewState();
    co_return false;
}

// ---- the player's cue ball ----

void ShotPreview::applyLineParameters(bool applyLineLengthInstantly) {
    const RuzuDuzuPlayer& player = *cueStickController->player;
    const auto cueBall = player.cueBallProgressionItem;
    if (!cueBall) return;
    applyLineParameters(*cueBall, applyLineLengthInstantly);
    // The colour waits for the player's own turn. Until then the stored id stays the old one, so
    // the first call in the turn still sees the difference.
    if (cueBall->metadata.orderId == cueBallOrderId || !player.myTurn) return;
    cueBallOrderId = cueBall->metadata.orderId;
    cueStickController->previewLinesController->setLineAnimationColor(cueBall->GetColor());
}

void ShotPreview::applyLineParameters(const CueBallProgressionItem& cueBall, bool applyLineLengthInstantly) {
    PreviewLinesController& lines = *cueStickController->previewLinesController;
    // The new config is in place before the preview below is asked for, which therefore uses it;
    // the old one is kept so that the animation gets both.
    const PreviewLineConfig before = std::exchange(
        previewLineConfig, PreviewLineConfig(cueBall, cueStickController->player->disableKickAndDynamicPreviewLine()));
    lines.setLineAnimationParameters(before, previewLineConfig);
    if (isAnyLineShown()) queuePreviewShot().forget();
    if (applyLineLengthInstantly)
        lines.applyNewLineInstantly();
    else
        lines.playNewLineAnimation();
}

void ShotPreview::playNewLineAnimation() { cueStickController->previewLinesController->playNewLineAnimation(); }

// ---- the power slider ----

void ShotPreview::onPullingCueStick(float sliderValue) {
    cueStickController->previewLinesController->setCueSliderValue(sliderValue);
    // Only with the curve line does the pull change the simulated power, so other lines need no
    // new preview.
    if (previewLineConfig.displayCurveLine && isAnyLineShown() && !isCuestickBeingRotated())
        queuePreviewShot().forget();
}

void ShotPreview::onResettingUICueStick() {
    if (previewLineConfig.displayCurveLine && isAnyLineShown()) queuePreviewShot({}, {}, true, true).forget();
}

bool ShotPreview::isCuestickBeingRotated() const { return cueStickController->getMouseState() != MouseState::Up; }

void ShotPreview::hideFromCamera(bool hide) {
    cueStickController->previewLinesController->setLayer(hide ? GameLayers::Hidden_Ball_Layer_Num
                                                              : GameLayers::Ball_Layer_Num);
}
