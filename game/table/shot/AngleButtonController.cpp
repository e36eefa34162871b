/*
 * Shows the cue's elevation on the gauge and turns vertical drags into a new one. Both ways end in
 * setLocalCueStickAngle, which stores the angle that the next drag starts from. showCue also loads
 * the picture of a cue it has not shown yet, without waiting for it.
 */
#include "game/table/shot/AngleButtonController.h"

#include <algorithm>

#include "engine/canvas/Image.h"
#include "engine/canvas/Text.h"
#include "engine/math/Numbers.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/table/render/loading/AssetSource.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/ui/widgets/PoolUIUtil.h"

namespace {
constexpr float steepest = NewCueStickController::MAX_VERTICAL_ANGLE;
}

void AngleButtonController::describe(TypeDescription<AngleButtonController>& type) {
    type.name("AngleButtonController")
        .base<ShotPanelButton>()
        .field("angleLimit", &AngleButtonController::angleLimit)
        .field("angleFields", &AngleButtonController::angleFields)
        .field("cues", &AngleButtonController::cues)
        .field("cueImage", &AngleButtonController::cueImage)
        .field("heightRect", &AngleButtonController::heightRect);
}

void AngleButtonController::showCue(const NewCueStickController& cue, bool) {
    // maxVerticalAngle is a share of the steepest angle: with 90 degrees as the steepest, 0.5 puts
    // the limit at 45.
    angleLimit->setLocalEulerAngles({0, 0, cue.maxVerticalAngle * steepest});
    setLocalCueStickAngle(cue.cueAngle());
    if (cueImage && !cue.cueId.empty() && cue.cueId != currentCueId) setCueImage(cue.cueId).forget();
}

// The id is taken by value because it is read again after the load.
Task<> AngleButtonController::setCueImage(std::string cueId) {
    currentCueId = cueId;
    const std::string path = assetSource().constructAssetPath(false, PoolUIUtil::getResourcePathForCue(cueId));
    const std::shared_ptr<Template> model = co_await assetSource().load(path);
    // Another cue may have been chosen during the load; its id then stands in currentCueId, and
    // this late picture is dropped.
    if (!isAlive() || !model || currentCueId != cueId) co_return;
    if (const auto* const picture = model->root().getComponentInChildren<Image>(true))
        cueImage->setSprite(picture->sprite());
}

void AngleButtonController::setLocalCueStickAngle(float degrees) {
    angle = std::clamp(degrees, 0.f, steepest);
    // Only the text is rounded. The stored angle keeps its fraction, so that small drags add up.
    for (const Ref<Text>& field : angleFields) field->setText(std::to_string(roundToInt(angle)) + "°");
    for (const Ref<Transform>& picture : cues) picture->setLocalEulerAngles({0, 0, angle});
}

void AngleButtonController::drag(Vec2 way, NewCueStickController& cue) {
    // On a gauge 300 high, a drag of 100 gives 30 of 90 degrees; the floor of 1 prevents a
    // division by zero.
    const float turn = way.y / std::max(heightRect->rect().height, 1.f) * steepest;
    setLocalCueStickAngle(std::clamp(angle + turn, 0.f, cue.maxVerticalAngle * steepest));
    cue.setCueAngle(angle, true);
}
