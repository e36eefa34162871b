/*
 * Implements fast break's small widgets, which do not depend on each other and are driven by the
 * HUD controller, by the engine's callbacks or by the results. The pip row keeps one pip per ball
 * id and resizes all of them as it grows. The distance widget reads its player each frame and also
 * writes the formatted distance back to him. The tooltip keeps its once-only rule in the saved
 * client settings, so it holds beyond the current match.
 */
#include "game/table/hud/fastbreak/FastBreakWidgets.h"

#include <algorithm>

#include "engine/canvas/EventSystem.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Rects.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/graphics/RenderTarget.h"
#include "engine/motion/Animator.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/table/cameras/CameraStudioController.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/hud/BallPips.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"

// ---- BallPipsUIWidget ----

void BallPipsUIWidget::describe(TypeDescription<BallPipsUIWidget>& type) {
    type.name("BallPipsUIWidget")
        .base<Component>()
        .field("ballPipControllerTemplate", &BallPipsUIWidget::ballPipControllerTemplate, required)
        .field("pipSize", &BallPipsUIWidget::pipSize)
        .field("longestRow", &BallPipsUIWidget::longestRow);
}

void BallPipsUIWidget::setData(const std::vector<Ref<PoolBall>>& targetPoolBalls) {
    // The map is emptied before the old pips are destroyed, so the new row starts from a count of
    // 0 and its sizes are worked out afresh. The balls passed in must not be null.
    for (const auto& [id, pip] : std::exchange(ballpips, {})) destroy(&pip->object());
    for (const Ref<PoolBall>& ball : targetPoolBalls) addBallPip(*ball);
}

void BallPipsUIWidget::addBallPip(const PoolBall& ball) {
    // The lookup inserts an empty entry for an unknown id, which is how a new ball is told from
    // one that already has a pip.
    Ref<BallPipController>& pip = ballpips[ball.id];
    if (!pip) {
        pip = instantiate(ballPipControllerTemplate, &object())->getComponent<BallPipController>();
        pip->setBallSprite(BallPipController::spriteOfBall(ball.id));
        // The new entry is already counted, so the divisor is at least 1. With the default values
        // 7 pips keep the full 46, as 340 / 7 is about 48.6, while 8 pips shrink to 42.5. All pips
        // are resized, not just the new one.
        const float size = std::min(pipSize, longestRow / static_cast<float>(ballpips.size()));
        for (const auto& [id, each] : ballpips) rectOf(*each).setSizeDelta({size, size});
    }
    // A ball that is already down still takes up its place in the row, but its pip is not shown.
    if (!ball.inPocket()) pip->ShowInstant();
}

void BallPipsUIWidget::removeBallPip(const PoolBall& ball) {
    // The entry stays in the map, so the row keeps its spacing and addBallPip can show the same
    // pip again. updateBallPips calls this every frame for a pocketed ball, so Hide must bear
    // repetition.
    if (const auto found = ballpips.find(ball.id); found != ballpips.end()) found->second->Hide();
}

// ---- BallDistanceFromTargetUIWidget ----

void BallDistanceFromTargetUIWidget::describe(TypeDescription<BallDistanceFromTargetUIWidget>& type) {
    type.name("BallDistanceFromTargetUIWidget")
        .base<Component>()
        .field("textField", &BallDistanceFromTargetUIWidget::textField, required);
}

std::string BallDistanceFromTargetUIWidget::inInches(float distance) {
    // Writes at most two decimals and drops trailing zeros: 0.5 units become 18", and 0.123 units
    // become 4.43".
    return formatText("{0:0.##}\"", distance * UNIT_TO_INCHES);
}

void BallDistanceFromTargetUIWidget::setData(std::shared_ptr<SimultaneousH2HPoolPlayer> player) { poolPlayer = player; }

void BallDistanceFromTargetUIWidget::onFrame() {
    const auto player = poolPlayer.lock();
    // The player is held weakly, so this widget does not keep him alive. Once he or his cue ball
    // is gone, the last text stays.
    if (!player || !player->cueball()) return;
    const auto& result = player->tieBreakShotResult;
    // Stored on the player as well as shown, and updated even when the text below reports a missed
    // bumper or no shot.
    player->finalTieBreakDistance = inInches(distance(player->cueball()->position(), player->tieBreakTargetPosition));
    using enum TieBreakShotResult::ShotType;
    // Without a result the distance runs along live, and a valid shot keeps showing it. The other
    // results replace it with a message.
    textField->setText(!result || result->type == VALID ? player->finalTieBreakDistance
                       : result->type == SHOT_NOT_TAKEN ? localized("fastbreak.tie-breaker-no-shot")
                                                        : localized("fastbreak.tie-breaker-missed-bumper"));
}

// ---- TieBreakerDistanceUIWidget ----

void TieBreakerDistanceUIWidget::describe(TypeDescription<TieBreakerDistanceUIWidget>& type) {
    type.name("TieBreakerDistanceUIWidget")
        .base<Component>()
        .field("tieDistanceLabel", &TieBreakerDistanceUIWidget::tieDistanceLabel, required)
        .field("tieDistance", &TieBreakerDistanceUIWidget::tieDistance, required);
}

void TieBreakerDistanceUIWidget::setMissedBumper() { show(localized("fastbreak.tie-breaker-missed-bumper"), false); }

void TieBreakerDistanceUIWidget::show(const std::string& text, bool isDistance) {
    object().setActive(true);
    // The label belongs to a measured distance, so it is hidden when the line carries a message.
    tieDistanceLabel->setActive(isDistance);
    tieDistance->setText(text);
}

// ---- FastPlayPenaltyFlyoutItem ----

void FastPlayPenaltyFlyoutItem::describe(TypeDescription<FastPlayPenaltyFlyoutItem>& type) {
    type.name("FastPlayPenaltyFlyoutItem")
        .base<Component>()
        .field("penaltyNumber", &FastPlayPenaltyFlyoutItem::penaltyNumber, required)
        .field("penaltyTypeTextField", &FastPlayPenaltyFlyoutItem::penaltyTypeTextField, required);
}

// Penalties add to the score, hence the plus sign: 2 is shown as +2.
void FastPlayPenaltyFlyoutItem::setPenaltyAmount(int amount) { penaltyNumber->setText(formatText("+{0}", amount)); }
void FastPlayPenaltyFlyoutItem::setPenaltyType(const std::string& penaltyText) {
    penaltyTypeTextField->setText(penaltyText);
}

// ---- OpponentsViewUIController ----

void OpponentsViewUIController::describe(TypeDescription<OpponentsViewUIController>& type) {
    type.name("OpponentsViewUIController").base<Component>();
}

void OpponentsViewUIController::onEnabled() {
    // The picture is fetched each time the view is switched on, not once at creation, so it is the
    // one the camera studio has at that moment.
    getComponent<RawImage>()->setTexture(PoolCameraManager::instance()->cameraStudio()->hiddenViewPicture());
}

void OpponentsViewUIController::onDrag(PointerEvent& event) {
    // A local position is relative to the parent, so the pointer is converted into the parent's
    // space. If the conversion fails, the picture stays where it is.
    if (const auto place = screenToLocal(*parentRectOf(object()), event.position, event.pressCamera.get()))
        transform().setLocalPosition(withZ(*place, 0));
}

// ---- ManualWatchModeToolTip ----

void ManualWatchModeToolTip::describe(TypeDescription<ManualWatchModeToolTip>& type) {
    type.name("ManualWatchModeToolTip").base<Component>().operation("dismiss", &ManualWatchModeToolTip::dismiss);
}

void ManualWatchModeToolTip::show() {
    constexpr float secondsShown = 5;
    // The reverse of FastBreakTips: this hint waits until the tutorial is finished, so the two do
    // not compete.
    if (!currentUser() || !PoolFTUEManager::isTutorialFinished()) return;
    if (std::ranges::count(currentClientSettings().shownToolTips, toolTipId)) return;
    getComponent<Animator>()->setBool("on", isShown = true);
    // After five seconds the hint counts as seen, even if the player did nothing. If he dismissed
    // it earlier, the id is already stored and this call does nothing.
    invokeAfter(secondsShown, [this] { setAsCompleted(); });
}

void ManualWatchModeToolTip::dismiss() {
    // Dismissing a hint that is not open must not use it up: the watch button calls this on every
    // press, perhaps before the hint was ever shown.
    if (isShown) setAsCompleted();
}

void ManualWatchModeToolTip::setAsCompleted() {
    // Keeps the id from being stored twice when both the timer and dismiss arrive here.
    if (std::ranges::count(currentClientSettings().shownToolTips, toolTipId)) return;
    getComponent<Animator>()->setBool("on", isShown = false);
    editableClientSettings().shownToolTips.emplace_back(toolTipId);
    saveClientSettings();
}
