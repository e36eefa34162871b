/*
 * Tracks a player's way from an open table through his group to the black, and judges his hits,
 * calls and pots by it. The flags say what he is on and activeBallIds what he still has to pocket.
 * When the last group ball goes, activeBallIds turns to the black at once, but isBlack follows
 * only in goForBlackIfNext(), at the end of the shot or in a recount. Until then, balls are still
 * matched against the old group.
 */
#include "game/table/rules/eightball/AightRuzuDuzuPlayer.h"

#include <algorithm>

#include "engine/types/TypeDescription.h"
#include "game/table/ai/ShotInfo.h"
#include "game/table/layouts/PoolUtils.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameLogic.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameState.h"

using Logic = RuzuDuzuGameLogic;

// The names with an underscore belong to the private members hasStripes and hasSolids, so the text
// and the C++ name differ on purpose of matching; keep the strings when renaming members.
void AightRuzuDuzuPlayer::describe(TypeDescription<AightRuzuDuzuPlayer>& type) {
    type.base<SyncH2HPoolPlayer>()
        .variantOf<RuzuDuzuPlayer>("AightRuzuDuzuPlayer")
        .field("_isStripes", &AightRuzuDuzuPlayer::hasStripes)
        .field("_isSolids", &AightRuzuDuzuPlayer::hasSolids)
        .field("isBlack", &AightRuzuDuzuPlayer::isBlack)
        .field("wasStripes", &AightRuzuDuzuPlayer::wasStripes)
        .field("wasSolids", &AightRuzuDuzuPlayer::wasSolids)
        .field("activeBallIds", &AightRuzuDuzuPlayer::activeBallIds);
}

// Null when the current player is not an eight-ball player.
std::shared_ptr<AightRuzuDuzuPlayer> AightRuzuDuzuPlayer::mainPlayer() {
    return std::dynamic_pointer_cast<AightRuzuDuzuPlayer>(RuzuDuzuPlayer::mainPlayer());
}
std::shared_ptr<AightRuzuDuzuPlayer> AightRuzuDuzuPlayer::otherPlayer() {
    return std::dynamic_pointer_cast<AightRuzuDuzuPlayer>(SyncH2HPoolPlayer::otherPlayer());
}

RuzuDuzuPlayer::Ptr AightRuzuDuzuPlayer::clone() const { return std::make_shared<AightRuzuDuzuPlayer>(*this); }
void AightRuzuDuzuPlayer::copy(const RuzuDuzuPlayer& other, bool fullCopy) {
    SyncH2HPoolPlayer::copy(other, fullCopy);
    const auto& player = dynamic_cast<const AightRuzuDuzuPlayer&>(other);
    isBlack = player.isBlack;
    hasStripes = player.hasStripes;
    hasSolids = player.hasSolids;
    wasStripes = player.wasStripes;
    wasSolids = player.wasSolids;
    activeBallIds = player.activeBallIds;
}
// Back to no group. The wasStripes and wasSolids flags and activeBallIds are not cleared here.
void AightRuzuDuzuPlayer::OnDeactivate() {
    SyncH2HPoolPlayer::OnDeactivate();
    isBlack = hasStripes = hasSolids = false;
}

// ---- solids, stripes, black ----

void AightRuzuDuzuPlayer::setIsStripes(bool isStripes) {
    // One of the two is true after this call, never both. The matching was-flag is only ever
    // raised here, so it outlasts the move to the black.
    hasStripes = isStripes;
    hasSolids = !isStripes;
    (isStripes ? wasStripes : wasSolids) = true;
}
bool AightRuzuDuzuPlayer::hasSameBallType(int ballId) const {
    return (hasSolids && Logic::isSolidsBall(ballId)) || (hasStripes && Logic::isStripesBall(ballId)) ||
           (isBlack && Logic::isBlackBall(ballId));
}

// Rebuilds the set from the full group instead of adjusting the old one, so it can be repeated
// with the same list. With no group the set is empty before the removals.
void AightRuzuDuzuPlayer::setActiveBalls(const std::vector<int>& pocketedBallIds) {
    activeBallIds = hasSolids    ? Logic::getSolidBallIds()
                    : hasStripes ? Logic::getStripeBallIds()
                    : isBlack    ? Logic::getBlackBallIds()
                                 : std::set<int>();
    for (const int ballId : pocketedBallIds) removeActiveBall(ballId);
}
void AightRuzuDuzuPlayer::recount(const std::vector<int>& pocketedBallIds) {
    if (!hasTypeAssigned()) return activeBallIds.clear();
    setActiveBalls(pocketedBallIds);
    goForBlackIfNext();
}
// Runs after the set has been updated: finding the black in it means that the group is cleared, so
// the group flags give way to isBlack.
void AightRuzuDuzuPlayer::goForBlackIfNext() {
    isBlack = isBlack || activeBallIds.contains(Logic::blackBallId);
    if (isBlack) hasStripes = hasSolids = false;
}
void AightRuzuDuzuPlayer::updateActiveBalls(int pocketedBallId) {
    if (hasSameBallType(pocketedBallId)) removeActiveBall(pocketedBallId);
}
void AightRuzuDuzuPlayer::removeActiveBall(int ballId) {
    activeBallIds.erase(ballId);
    // Clearing the group brings in the black: when the last solid is erased, the set becomes the
    // black alone. Erasing the black itself leaves the set empty, as nothing comes after it.
    if (activeBallIds.empty() && !Logic::isBlackBall(ballId)) activeBallIds = Logic::getBlackBallIds();
}
std::optional<std::vector<int>> AightRuzuDuzuPlayer::GetActiveBallsIds() const {
    if (activeBallIds.empty()) return {};
    return std::vector(activeBallIds.begin(), activeBallIds.end());
}
int AightRuzuDuzuPlayer::numBallsSunkInOwnGroup() const {
    if (!hasTypeAssigned()) return 0;
    // On a group of seven with three ids left this gives 4. On the black the set no longer holds
    // group balls, so the whole group counts.
    const int groupSize = AightRuzuDuzuGameLogic::totalNumBallsInAGroup;
    return isBlack ? groupSize : groupSize - static_cast<int>(activeBallIds.size());
}

void AightRuzuDuzuPlayer::onRepositioningPocketedBall(int ballId) {
    // Empty means that the black was the last ball to go; holding the black means that it was
    // already next. A player with group balls left keeps his group when the black returns.
    const bool isBlackNext = activeBallIds.empty() || activeBallIds.contains(Logic::blackBallId);
    if (!Logic::isBlackBall(ballId) || !hasTypeAssigned() || !isBlackNext) return;
    activeBallIds.insert(Logic::blackBallId);
    isBlack = true;
    hasSolids = hasStripes = false;
}

// ---- shots ----

bool AightRuzuDuzuPlayer::isHittingCorrectBall(int ballId) const {
    if (hasTypeAssigned()) return hasSameBallType(ballId);
    return AightRuzuDuzuGameLogic::gameState()->inBreak() || !Logic::isBlackBall(ballId);
}
bool AightRuzuDuzuPlayer::isHittingCorrectBall(const BallListener& ball) const {
    return isHittingCorrectBall(ball.poolBall->id);
}
// Even under callAllShots nothing is called on an open table, and call8Ball alone asks for a call
// only on the black.
bool AightRuzuDuzuPlayer::shouldCallShot(const Rules& rules, const SyncH2HRuzuDuzuGameState& /*state*/) const {
    return (rules.callAllShots && hasTypeAssigned()) || (rules.call8Ball && isBlack);
}
std::optional<bool> AightRuzuDuzuPlayer::verifyCalledShot(bool cueBallHasHitRightBall,
                                                          const std::vector<PocketedBall>& pocketedDuringShot) const {
    // No call is a third answer, distinct from a failed one. With pocket 2 called, an own ball in
    // pocket 2 after a right hit gives true, and one in pocket 4 alone gives false.
    if (!calledPocketId) return std::nullopt;
    return !isCueBall && cueBallHasHitRightBall && std::ranges::any_of(pocketedDuringShot, [&](PocketedBall pot) {
        return pot.pocketId == *calledPocketId && hasSameBallType(pot.ballId);
    });
}

void AightRuzuDuzuPlayer::onEndShot(GameState& state, bool myShot) {
    if (myShot) {
        // Must come before goForBlackIfNext(), which drops the group: the last solid would
        // otherwise no longer match and the shot would count as a miss. It also reads
        // suggestedShot before that is cleared.
        recordShotStat(dynamic_cast<AightRuzuDuzuGameState&>(state).pocketedBallIdsDuringShot);
        resetCallingShot();
        suggestedShot = nullptr;
    }
    // Done after the opponent's shots too, since he may have potted this player's last group ball.
    goForBlackIfNext();
}
void AightRuzuDuzuPlayer::recordShotStat(const std::vector<PocketedBall>& pocketedDuringShot) {
    // Without a group, any pocketed ball makes the shot a success.
    const bool pocketed = std::ranges::any_of(
        pocketedDuringShot, [&](PocketedBall pot) { return !hasTypeAssigned() || hasSameBallType(pot.ballId); });
    // try_emplace keeps the first record of a shot number; a second one is only logged.
    if (!shotSuccessInfo.try_emplace(shotNumber, ShotSuccess{suggestedShot, pocketed}).second) {
        PoolUtils::logToServer("************** Something may have gone wrong. Player seem to be playing the shot: " +
                               std::to_string(shotIndex()) + " again");
    }
}

bool AightRuzuDuzuPlayer::canShowDontScratchChatMessage() const { return isLocalPlayer() && isBlack; }
bool AightRuzuDuzuPlayer::canPlayCrowdReactions() const { return myTurn && isAtThisDevice(*this); }
