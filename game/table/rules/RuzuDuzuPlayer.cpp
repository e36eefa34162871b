/*
 * Holds the list of players with the turn and the winner, and passes a player's cue and aiming
 * actions to his cue stick controller. The list, the turn and its event sit in one shared record,
 * and a change of turn updates the number and every player's flag before listeners hear of it. A
 * player needs `setupEquipment` before the aiming methods, and `setupCue` before his cue's
 * strength can be asked for. `Deactivate` takes the players apart and empties the record for the
 * next match.
 */
#include "game/table/rules/RuzuDuzuPlayer.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/base/PerRun.h"
#include "engine/scene/Object.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/maths/EasingUtil.h"
#include "game/online/models/CueBallProgressionItem.h"
#include "game/online/models/CueProgressionItem.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/ShotPreview.h"

namespace {

struct Match {
    std::vector<RuzuDuzuPlayer::Ptr> players;
    // `currentPlayer` compares it with `playerId`, and `SetTurn` with the place in the list, so
    // the two numbers must agree for each player.
    int turnId = 0;
    Event<> onTurnChanged;
};
PerRun<Match> match;

// The first that fits in list order, or null.
RuzuDuzuPlayer::Ptr firstPlayer(auto condition) {
    const auto found = std::ranges::find_if(match->players, condition);
    return found == match->players.end() ? nullptr : *found;
}

}  // namespace

bool isAtThisDevice(const RuzuDuzuPlayer& player) { return player.isLocalPlayer() || RuzuDuzuGameLogic::inHotSeat(); }

void RuzuDuzuPlayer::describe(TypeDescription<RuzuDuzuPlayer>& type) {
    type.field("isWinner", &RuzuDuzuPlayer::isWinner).field("shotNumber", &RuzuDuzuPlayer::shotNumber);
}

// ---- the match ----

std::vector<RuzuDuzuPlayer::Ptr>& RuzuDuzuPlayer::players() { return match->players; }
int RuzuDuzuPlayer::turnId() { return match->turnId; }
Event<>& RuzuDuzuPlayer::OnTurnChanged() { return match->onTurnChanged; }

RuzuDuzuPlayer::Ptr RuzuDuzuPlayer::mainPlayer() { return players().empty() ? nullptr : players().front(); }
// Null when no player has the id of the turn, as between matches.
RuzuDuzuPlayer::Ptr RuzuDuzuPlayer::currentPlayer() {
    return firstPlayer([](const Ptr& player) { return player->playerId == turnId(); });
}
// Without players both sides are null and this is true.
bool RuzuDuzuPlayer::isLocalPlayersTurn() { return currentPlayer() == mainPlayer(); }

RuzuDuzuPlayer::Ptr RuzuDuzuPlayer::GetWinner() {
    return firstPlayer([](const Ptr& player) { return player->isWinner; });
}
// Sets and clears in one pass, so an earlier winner loses the flag. An id that nobody has leaves
// no winner, and `GetWinner` then gives null.
void RuzuDuzuPlayer::SetWinner(int playerId) {
    for (const Ptr& player : players()) player->isWinner = player->playerId == playerId;
}

void RuzuDuzuPlayer::SetTurn(int turnId) {
    match->turnId = turnId;
    for (int i = 0; i < static_cast<int>(players().size()); ++i) players()[i]->myTurn = i == turnId;
    // Raised last, so that listeners find the number and the flags in agreement. It is raised even
    // if the turn stays with the same player.
    match->onTurnChanged.raise();
}
void RuzuDuzuPlayer::ChangeTurn() {
    logInfo("ChangeTurn " + std::to_string(turnId()));
    // With two players, 0 is less than 1 and moves on to 1, and 1 isn't, so it returns to 0. The
    // cast matters for an empty list: the unsigned size minus 1 would wrap to a huge number, while
    // here it is -1 and the turn becomes 0.
    SetTurn(turnId() < static_cast<int>(players().size()) - 1 ? turnId() + 1 : 0);
}

void RuzuDuzuPlayer::Deactivate() {
    // Done first, so that listeners added in code hear nothing while the players are taken apart.
    match->onTurnChanged.removeCodeListeners();
    for (const Ptr& player : players()) {
        // `setupEquipment` took the cue out of its parent, so it doesn't go away with one and is
        // destroyed here.
        if (player->cueStickController) destroy(&player->cueStickController->object());
        player->OnDeactivate();
        player->isWinner = player->myTurn = false;
        player->balls.clear();
        // These know the player in turn, and would keep him for ever.
        player->timer.reset();
        player->calcQuery.reset();
        player->aimShot.reset();
        player->suggestedShot.reset();
        player->shotSuccessInfo.clear();
    }
    players().clear();
    // Set directly, without the event that `SetTurn` would raise.
    match->turnId = 0;
}

// ---- one player ----

RuzuDuzuPlayer::RuzuDuzuPlayer(const RuzuDuzuPlayer& other)
    : playerId(other.playerId),
      matchPlayerIndex(other.matchPlayerIndex),
      myTurn(other.myTurn),
      isWinner(other.isWinner),
      balls(other.balls),
      cueProgressionItem(other.cueProgressionItem),
      cueBallProgressionItem(other.cueBallProgressionItem),
      hasActiveBalls(other.hasActiveBalls) {}
// Takes over the winner's flag alone, whatever `fullCopy` says. Subclasses can override it to take
// more.
void RuzuDuzuPlayer::copy(const RuzuDuzuPlayer& other, bool /*fullCopy*/) { isWinner = other.isWinner; }

// Compares ids instead of pointers, since a clone is another object with the same id.
bool RuzuDuzuPlayer::isLocalPlayer() const {
    const Ptr main = mainPlayer();
    return main && main->playerId == playerId;
}

std::optional<std::vector<int>> RuzuDuzuPlayer::GetActiveBallsIds() const {
    // No value means that the balls aren't decided yet. An empty list means that they are, but
    // none was on the table when they were set.
    if (!hasActiveBalls) return {};
    std::vector<int> ids;
    for (const Ref<PoolBall>& ball : balls) ids.push_back(ball->id);
    return ids;
}
// Pocketed balls are filtered out at the time of the call, so one that drops later stays in the
// list until the next call. Don't pass the player's own `balls`: the list is emptied before the
// copying.
void RuzuDuzuPlayer::SetActiveBalls(const std::vector<Ref<PoolBall>>& newBalls) {
    hasActiveBalls = true;
    balls.clear();
    std::ranges::copy_if(newBalls, std::back_inserter(balls), [](const auto& ball) { return !ball->inPocket(); });
}
// Both balls of a combination must be right for the player, each judged by the overload for one
// ball.
bool RuzuDuzuPlayer::isHittingCorrectBall(const BallListener& targetBall, const BallListener& comboBall) const {
    return isHittingCorrectBall(targetBall) && isHittingCorrectBall(comboBall);
}
LayerMask RuzuDuzuPlayer::ballAndBoardLayerMask() const { return GameLayers::Ball_And_Board_Layer_Mask; }
LayerMask RuzuDuzuPlayer::ballsLayerMask() const { return GameLayers::Balls_Layer_Mask; }

// ---- cue and cue ball ----

void RuzuDuzuPlayer::setupEquipment(NewCueStickController& controller) {
    cueStickController = &controller;
    controller.object().setParent(nullptr);  // lives on when the table changes its parts
}
// Call `setupEquipment` first and pass a real item, as both are dereferenced at once.
void RuzuDuzuPlayer::setupCue(std::shared_ptr<CueProgressionItem> item) {
    cueProgressionItem = std::move(item);
    cueStickController->applyCueStickParameters(*cueProgressionItem);
}
void RuzuDuzuPlayer::setupCueBall(std::shared_ptr<CueBallProgressionItem> item, bool animate,
                                  bool playNewCueBallAnimation) {
    cueBallProgressionItem = std::move(item);
    applyCueBall(animate, playNewCueBallAnimation);
}
// Needs the cue stick controller for its preview. The line parameters receive the opposite of
// `animate`.
void RuzuDuzuPlayer::applyCueBall(bool animate, bool playNewCueBallAnimation) {
    ShotPreview& preview = *cueStickController->shotPreviewer;
    preview.applyLineParameters(!animate);
    if (playNewCueBallAnimation) preview.playNewLineAnimation();
    updateCueBallIfNecessary();
}
// Does nothing while either the ball or the item is absent, so the order in which the two arrive
// doesn't matter as long as this is called after both.
void RuzuDuzuPlayer::updateCueBallIfNecessary() {
    PoolBall* const ball = cueball();
    if (ball && cueBallProgressionItem) ball->updateMesh(cueBallProgressionItem->cueBallId).done();
}
// Null before `setupEquipment`, unlike the aiming methods below, which need the controller.
PoolBall* RuzuDuzuPlayer::cueball() const { return cueStickController ? cueStickController->cueball() : nullptr; }

float RuzuDuzuPlayer::getMaxCueBallAccel(bool inBreak) const {
    // Power counts in hundredths and is cut to the range from 0 to 1, so values above 100 add
    // nothing. A power of 50 gives 2.1 * 0.5 + 4.1 = 5.15, or about 6.39 in the break. At 0 both
    // give 4.1.
    const float power = std::clamp(static_cast<float>(cueProgressionItem->power) * 0.01f, 0.f, 1.f);
    return (inBreak ? 4.5799994f : 2.1f) * power + 4.1f;
}
float RuzuDuzuPlayer::getMaxCueBallAccel(float cueballMaxVel, float cueAngle) {
    // The angle is in degrees, and anything past 90 counts as 90. An angle of 45 gives 0.5.
    const float raised = std::clamp(cueAngle / 90, 0.f, 1.f);
    // The lower end of the range, for a cue at 90 degrees: a maximum of 6 falls to about 4.03.
    // Angles up to and including 30 approach it in a straight line, larger ones along the eased
    // curve.
    const float whenUpright = cueballMaxVel * 0.6714f;
    return cueAngle <= 30 ? EasingUtil::linear(cueballMaxVel, whenUpright, raised)
                          : EasingUtil::easeOutQuad(cueballMaxVel, whenUpright, raised);
}

// ---- aiming ----

bool RuzuDuzuPlayer::canControlCueStick() const { return cueStickController->canUserControl(); }
bool RuzuDuzuPlayer::isAnyCueStickAnimationInProgress() const {
    return cueStickController->anyCueAnimationInProgress();
}
float RuzuDuzuPlayer::cueAngle() const { return cueStickController->cueAngle(); }
void RuzuDuzuPlayer::updateAim(MouseState mouse) { cueStickController->updateAim(mouse); }
// Hands the task to the caller, who can wait for the aiming to finish.
Task<> RuzuDuzuPlayer::aimForTheShot(std::shared_ptr<ShotInfo> shot, bool playPreShotAnimation) {
    return cueStickController->aimForTheShot(std::move(shot), playPreShotAnimation);
}
// The task is let go here and in the other aiming calls that end in `forget`, so the caller can't
// wait for the movement or learn its outcome.
void RuzuDuzuPlayer::aimTowardsDir(Vec3 direction) { cueStickController->aimTowardsDir(direction).forget(); }
void RuzuDuzuPlayer::aimTowards(Vec3 direction) { cueStickController->aimTowards(direction, false).forget(); }
void RuzuDuzuPlayer::aimAtBall(PoolBall& ball) { cueStickController->aimAtBall(ball, true).forget(); }
void RuzuDuzuPlayer::refreshAim() { cueStickController->refreshShot(); }
void RuzuDuzuPlayer::setAimSensitivity(float scaleFactor) { cueStickController->setAimSensitivity(scaleFactor); }
void RuzuDuzuPlayer::hideAimLine(bool hide) { cueStickController->hideCueStick(hide, true).forget(); }
