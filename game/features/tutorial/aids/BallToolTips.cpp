#include "game/features/tutorial/aids/BallToolTips.h"

#include "engine/canvas/Text.h"
#include "engine/input/Input.h"
#include "engine/motion/Animator.h"
#include "engine/scene/RectTransform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/features/tutorial/aids/OwnShots.h"
#include "game/features/tutorial/aids/PlaceOverTable.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/User.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/RuzuDuzuGameManager.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"
#include "game/table/rules/nineball/NineRuzuDuzuGameState.h"
#include "game/table/rules/online/SyncH2HPoolPlayer.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/ShotPreview.h"

namespace {

using Player = std::shared_ptr<RuzuDuzuPlayer>;

// A number among the player's settings.
struct Counter {
    const char* key;

    std::int64_t operator*() const {
        const JsonValue* const value = currentClientSettings().keyValues.find(key);
        return value && value->as<std::int64_t>() ? *value->as<std::int64_t>() : 0;
    }
    void set(std::int64_t number) const { editableClientSettings().keyValues.set(key, JsonValue(number)); }
    void raise() const { set(**this + 1); }
};

constexpr const char* aimCompleteKey = "TapToAimToolTipUIWidget.IsCompleted";
constexpr Counter shotsTaken{"TapToAimToolTipUIWidget.ShotsTaken"};
constexpr Counter tapsAccomplished{"TapToAimToolTipUIWidget.TapsAccomplished"};
constexpr int reqShotsTaken = 30, reqTapsAccomplished = 3;

constexpr const char* zoomCompleteKey = "ZoomToolTipUIWidget.tool-tip-tapped-zoom-key";
constexpr Counter noZoomShots{"ZoomToolTipUIWidget.SHOTS_TAKEN_CONSECUTIVE_NO_ZOOM"};
constexpr Counter zoomedShots{"ZoomToolTipUIWidget.SHOTS_TAKEN_ZOOMED"};
constexpr Counter milestoneIndex{"ZoomToolTipUIWidget.MILESTONE_INDEX"};
constexpr std::array zoomRules{2, 15, 40};
constexpr int reqZoomedShots = 3;

PoolBall* lastBallToPot() {
    const RuzuDuzuGameManager& game = *RuzuDuzuGameManager::instance();
    std::vector<PoolBall*> left;
    const auto take = [&](PoolBall* ball) {
        if (ball && !ball->inPocket()) left.push_back(ball);
    };
    if (const auto fastBreak = SimultaneousH2HPoolPlayer::mainPlayer()) {
        for (const auto& ball : fastBreak->targetBalls()) take(ball.get());
    } else if (const auto nineBall = std::dynamic_pointer_cast<NineRuzuDuzuGameState>(game.currentGameState())) {
        for (const int id : nineBall->remainingBalls) take(game.poolEngineManager->getBallById(id));
    } else {
        for (const int id : RuzuDuzuPlayer::mainPlayer()->GetActiveBallsIds().value_or(std::vector<int>()))
            take(game.poolEngineManager->getBallById(id));
    }
    return left.size() == 1 ? left.front() : nullptr;
}

int gamesPlayed() {
    H2HUserData& tours = *currentUser()->h2hUserData;
    return tours.getTour(TourType::eightball).getTotalWinsAndLosses() +
           tours.getTour(TourType::fastbreak).getTotalWinsAndLosses();
}

bool isOwnTurnOpen() {
    const RuzuDuzuGameManager* const game = RuzuDuzuGameManager::instance();
    return game && game->isTimerRunning() && !game->poolEngineManager->isGameOver() &&
           RuzuDuzuPlayer::mainPlayer()->myTurn;
}

}  // namespace

// ---- the bubble ----

void ToolTipManager::describe(TypeDescription<ToolTipManager>& type) {
    type.name("ToolTipManager")
        .base<Component>()
        .field("pointerTip", &ToolTipManager::pointerTip, required)
        .field("bubble", &ToolTipManager::bubble, required)
        .field("textField", &ToolTipManager::textField, required);
}

bool ToolTipManager::showToolTipTowardsWorldObject(const Component& widget, const ToolTipParameters& parameters) {
    if (shownFor) return false;
    shownFor = &widget;
    target = parameters.worldPosition;
    textField->setText(parameters.message);
    bubble->setOn("on");
    return true;
}

void ToolTipManager::hideToolTip(const Component& widget) {
    if (shownFor.get() == &widget) hide();
}

void ToolTipManager::hide() {
    shownFor = {};
    bubble->setOff("on");
}

void ToolTipManager::onLate() {
    if (shownFor) isOwnTurnOpen() ? placeOverTable(*pointerTip, target) : hide();
}

// ---- tap to aim ----

void TapToAimToolTipUIWidget::describe(TypeDescription<TapToAimToolTipUIWidget>& type) {
    type.name("TapToAimToolTipUIWidget").base<Component>();
}

bool TapToAimToolTipUIWidget::isValid() const {
    return isHeadToHeadTable() && PoolFTUEManager::isTutorialFinished() && *tapsAccomplished < reqTapsAccomplished &&
           !currentClientSettings().keyValues.contains(aimCompleteKey);
}

void TapToAimToolTipUIWidget::begin(RuzuDuzuGameManager& game) {
    game.OnShotEnded.add(*this, [this](const Player& player) {
        if (!isValid() || !player->isLocalPlayer()) return;
        shotsTaken.raise();
        saveClientSettings();
    });
    game.physicsManager->OnBallClick.add(*this, [this](BallListener&) {
        hide();
        if (!isValid()) return;
        tapsAccomplished.raise();
        saveClientSettings();
    });
}

void TapToAimToolTipUIWidget::onOwnTurn() {
    const bool isDue = (gamesPlayed() == 1 && !firstMatchShown) || *shotsTaken >= reqShotsTaken;
    if (!isValid() || !isDue || !lastBallToPot()) return;
    constexpr float cameraSeconds = 1.15f;
    if (PoolCameraManager::instance()->currentCamMode() == CamMode::ThreeD)
        delayedCall(*this, cameraSeconds, [this] { show(); });
    else
        show();
}

void TapToAimToolTipUIWidget::show() {
    const PoolBall* const ball = RuzuDuzuGameManager::instance() ? lastBallToPot() : nullptr;
    if (ball && getComponent<ToolTipManager>()->showToolTipTowardsWorldObject(
                    *this, {localized("game-tool-tip.tap-to-aim-tip"), ball->position()}))
        firstMatchShown = isShowing = true;
}

void TapToAimToolTipUIWidget::onFrame() {
    TableAid::onFrame();
    if (!isShowing || !gameInput().mouseHeld(0)) return;
    complete();  // already now: he may leave the table before the bubble goes
    delayedCall(*this, 3, [this] { hide(); });
}

void TapToAimToolTipUIWidget::complete() {
    isShowing = false;
    editableClientSettings().keyValues.set(aimCompleteKey, JsonValue(true));
    saveClientSettings();
}

void TapToAimToolTipUIWidget::hide() { getComponent<ToolTipManager>()->hideToolTip(*this); }

// ---- tap to zoom ----

void ZoomToolTipUIWidget::describe(TypeDescription<ZoomToolTipUIWidget>& type) {
    type.name("ZoomToolTipUIWidget").base<Component>();
}

bool ZoomToolTipUIWidget::isValid() {
    return PoolFTUEManager::isTutorialFinished() && !currentClientSettings().tipsShown.contains(zoomCompleteKey);
}

void ZoomToolTipUIWidget::begin(RuzuDuzuGameManager& game) {
    PoolCameraManager& cameras = *PoolCameraManager::instance();
    cameras.onZoomIn.add(*this, [this] {
        isZoomedIn = true;
        hide();
    });
    cameras.onZoomOut.add(*this, [this] { isZoomedIn = false; });
    game.physicsManager->OnStartShot.add(*this, [this](const Player& player) {
        if (isValid() && player->isLocalPlayer()) countShot();
    });
}

void ZoomToolTipUIWidget::countShot() {
    if (status != Status::Pending) hide();
    hasShot = true;
    if (std::exchange(isZoomedIn, false)) {
        zoomedShots.raise();
        noZoomShots.set(0);
    } else {
        noZoomShots.raise();
    }
    const std::int64_t rules = std::ssize(zoomRules);
    if (*milestoneIndex >= 0 && *milestoneIndex < rules && *noZoomShots == zoomRules[*milestoneIndex])
        milestoneIndex.raise();
    if (*zoomedShots >= reqZoomedShots || *milestoneIndex >= rules)
        editableClientSettings().tipsShown.set(zoomCompleteKey, true);
    saveClientSettings();
}

void ZoomToolTipUIWidget::onOwnTurn() {
    if (isValid() && hasShot && !isZoomedIn && (deferred || std::ranges::count(zoomRules, *noZoomShots)))
        status = Status::Pending;
}

void ZoomToolTipUIWidget::onFrame() {
    TableAid::onFrame();
    if (status == Status::Pending) return showWhenAimed();
    if (status != Status::Showing || !gameInput().mouseHeld(0)) return;
    status = Status::Idle;
    hideTween = delayedCall(*this, 6, [this] { hide(); });
}

void ZoomToolTipUIWidget::showWhenAimed() {
    const auto player = std::dynamic_pointer_cast<SyncH2HPoolPlayer>(RuzuDuzuPlayer::mainPlayer());
    if (!isValid() || !player || !player->myTurn || !player->cueStickController) return;
    if (!player->cueStickController->canProcessBallClicks()) return;
    const ShotPreview& line = *player->cueStickController->shotPreviewer;
    if (!line.targetBallListener() || !player->isHittingCorrectBall(*line.targetBallListener())) return;
    deferred = !getComponent<ToolTipManager>()->showToolTipTowardsWorldObject(
        *this, {localized("game-tool-tip.tap-to-zoom-tip"), line.targetPoolBall()->position()});
    status = deferred ? Status::Idle : Status::Showing;
}

void ZoomToolTipUIWidget::hide() {
    status = Status::Idle;
    hideTween.kill();
    getComponent<ToolTipManager>()->hideToolTip(*this);
}

// ---- the plain one ----

void ToolTipController::describe(TypeDescription<ToolTipController>& type) {
    using C = ToolTipController;
    type.name("ToolTipController")
        .base<UIScreen>()
        .field("messageTextField", &C::messageTextField, required)
        .field("instructionTextField", &C::instructionTextField, required)
        .field("arrow", &C::arrow, required)
        .field("modal", &C::modal, required);
}

void ToolTipController::afterLoad() {
    const LoadData& data = loadData<LoadData>();
    messageTextField->setText(data.message);
    instructionTextField->setText(data.instruction);
    arrow->setAnchoredPosition(data.arrowTarget + data.arrowTargetOffset);
    modal->setAnchoredPosition(data.toolTipTarget + data.toolTipTargetOffset);
    modal->setSizeDelta(data.toolTipBoxSize);
    UIScreen::afterLoad();
}
