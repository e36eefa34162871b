// The contexts of one calculation.
#include <algorithm>

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Transform.h"
#include "game/table/ai/CalcQuery.h"
#include "game/table/ai/search/AICalcContext.h"
#include "game/table/ai/search/TableGeometry.h"
#include "game/table/ai/search/TrialResults.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/ShotPreview.h"

using namespace TableGeometry;
using AIRules = MatchBotConfig::AIRulesConfig;

namespace {

float chance(int percent) { return static_cast<float>(percent) * 0.01f; }

float comboMakeChance(const ShotInfo& shot, const AIRules::ComboConfig& weights, float comboLineLength) {
    const float line = clamp01(comboLineLength / AIRules::ComboConfig::MAX_COMBO_LINE_LENGTH_TO_CONSIDER);
    // The way to the pocket that the preview line doesn't cover. It turns negative when the line
    // reaches past the pocket, hence the max below.
    const float unseenWay = length(flatten(shot.pocket->target() - shot.targetBall->position())) - comboLineLength;
    const float nearness = clamp01(1 - std::max(unseenWay, 0.f) / PhysicsManager::DEFAULT_TABLE_LENGTH);
    // 1 for a full hit, falling to 0 at 90 degrees and staying there beyond.
    const float fullness =
        clamp01(dot(towards(shot.aimPoint(), shot.objectBall->position()), shot.comboTargetBallHitDirection));
    // The weights are percentages of the three shares: 0.5, 0.8 and 1 with weights 30, 30 and 40
    // give 0.15 + 0.24 + 0.4 = 0.79.
    return line * chance(weights.comboLineWeight) + nearness * chance(weights.netDistanceWeight) +
           fullness * chance(weights.directionWeight);
}

Bounds boundsOf(const Transform& space, float shareLeftOut) {
    // Extents are half sizes, hence the 0.5. A share of 0.1 leaves 0.45 of the scale on either
    // side of the centre.
    return {space.position(), space.localScale() * (0.5f * (1 - shareLeftOut))};
}

}  // namespace

// ---- the player's side ----

ShotContext::ShotContext(std::shared_ptr<CalcQuery> query, const MatchBotConfig& botConfig, Balls balls)
    : calcQuery(std::move(query)),
      player(calcQuery->player),
      aiRules(botConfig.aiRulesConfig),
      minimumScore(botConfig.minimumScore),
      poolBalls(std::move(balls)),
      originalCueballPosition(cueball().position()),
      canScratch(aiRules.canScratch()),
      canLandOnMine(!dynamic_cast<SimultaneousH2HPoolPlayer*>(player.get()) || aiRules.canLandOnMine()),
      randomFloat01(sharedRandom().range(0.f, 1.f)),
      allowTimerToExpire(randomFloat01 < chance(aiRules.timerExpirationProbability)) {}

// The cue ball is known only by its place at the head of the list. The constructor already calls
// this, so an empty table fails there.
PoolBall& ShotContext::cueball() const {
    if (poolBalls.empty()) throw Exception("No shot can be calculated on a table without a cue ball");
    return *poolBalls.front();
}
PoolEngineManager& ShotContext::poolEngineManager() const { return *player->cueStickController->poolEngineManager; }
PhysicsManager& ShotContext::physicsManager() const { return *poolEngineManager().physicsManager; }
CancellationToken ShotContext::cancellationToken() const { return calcQuery->getCancellationToken(); }

void ShotContext::throwIfCancelled() const {
    // A cue ball that is gone counts as a cancellation, so a calculation that calls this between
    // its steps ends instead of reading a null ball.
    if (cancellationToken().isCancelled() || !poolBalls.front()) throw CancelledException();
}

void ShotContext::setWildShot(PocketedShotPtr pocketedShot) {
    // A straight, combination or carom shot is kept only if nothing is held yet. Any other kind
    // replaces what is there, so the latest of those stays.
    if (!wildShot || !pocketedShot->shotInfo->isStraightOrComboOrCaromShot()) wildShot = std::move(pocketedShot);
}

float ShotContext::radomDelayWhenExploringShots() const {
    // Half a second to one second, or 1.5 to 3 if the timer may expire.
    return sharedRandom().range(0.5f, 1.f) * (allowTimerToExpire ? 3 : 1);
}

const AIRules::KickShotConfig& ShotContext::kickShotConfig() const {
    return playCushionShot ? aiRules.cushionRuleKickShotConfig : aiRules.kickShotConfig;
}
const std::vector<int>& ShotContext::bankShotMissPcts() const {
    return playCushionShot ? aiRules.cushionRuleBankShotMissPcts : aiRules.bankShotMissPcts;
}

bool ShotContext::misses(const std::vector<int>& missPcts, std::size_t difficulty) const {
    // randomFloat01 is drawn once for each context, so the same question gets the same answer
    // throughout a calculation. At 0.3 a rate of 40 misses and one of 20 doesn't. A difficulty
    // beyond the end of the table misses at up to 0.5.
    return missKickOrBankShotsIgnoringConfig ||
           randomFloat01 <= (difficulty < missPcts.size() ? chance(missPcts[difficulty]) : 0.5f);
}

bool ShotContext::missShot(KickShotDifficulty difficulty, float distanceSqr) const {
    // The distance comes in squared, so the threshold is squared as well. A ball at exactly the
    // threshold counts as within it.
    const float threshold = AIRules::kickShotTargetBallDistanceThreshold();
    return misses(distanceSqr > threshold * threshold ? kickShotConfig().missPctsWhenOverDistanceThreshold
                                                      : kickShotConfig().missPctsWhenWithInDistanceThreshold,
                  static_cast<std::size_t>(difficulty));
}

bool ShotContext::missShot(BankShotDifficulty difficulty) const {
    return misses(bankShotMissPcts(), static_cast<std::size_t>(difficulty));
}

bool ShotContext::missComboShot(const ShotInfo& shot) const {
    // A shot that is no combination, or lacks one of its balls, can't be weighed and counts as
    // missed.
    if (!shot.isComboShot() || !shot.objectBall || !shot.targetBall) return true;
    if (!aiRules.comboConfig) logAssertion("ComboConfig is not set");
    // Without a configuration the failure is logged and the default weights are used, so the
    // calculation goes on.
    const AIRules::ComboConfig weights = aiRules.comboConfig.value_or(AIRules::ComboConfig{});
    const PreviewLineConfig& lines = player->cueStickController->shotPreviewer->previewLineConfig;
    const bool areConnected =
        squaredLength(shot.objectBall->position() - shot.objectBallAimPoint) <= lines.targetLineLengthSqr();
    // For connected balls this is a first chance only. With a miss rate of 50, a draw of 0.6 makes
    // the shot here, while 0.4 goes on to the weighing below and is still made if the make chance
    // is 0.79.
    if (areConnected && randomFloat01 > chance(weights.missPctWhenBallsAreConnected)) return false;
    return randomFloat01 > comboMakeChance(shot, weights, lines.comboLineLength);
}

bool ShotContext::canExplore(const std::vector<int>& missPcts) const {
    return std::ranges::any_of(missPcts, [&](int percent) { return static_cast<float>(percent) < randomFloat01; });
}

bool ShotContext::exploreAllPossibleKickBankAndShots() const {
    return !missKickOrBankShotsIgnoringConfig &&
           (canExplore(kickShotConfig().missPctsWhenWithInDistanceThreshold) ||
            canExplore(kickShotConfig().missPctsWhenOverDistanceThreshold) || canExplore(bankShotMissPcts()));
}

// ---- the tie-break ----

TargetRange TargetRange::clampRange(const Bounds& tableBounds) const {
    constexpr Vec3 along = TieBreakShotContext::tieBreakShotDirection;
    const float fromMiddle = dot(actualTargetPosition - tableBounds.center, along);
    // The distance from the target to the further end of the table. With extents of 1.2 and a
    // target 0.3 from the middle it is 1.5, so a wanted range of 0.5 to 2 becomes 0.5 to 1.5.
    const float room = tableBounds.extents.x + std::abs(fromMiddle);
    const float nearest = std::clamp(minDist, 0.f, room), furthest = std::clamp(maxDist, 0.f, room);
    // Away from the nearer end, where the whole clamped range fits. A target exactly in the middle
    // goes along the shot direction.
    const Vec3 toFurtherEnd = fromMiddle <= 0 ? along : -along;
    return {nearest, furthest, actualTargetPosition,
            actualTargetPosition + toFurtherEnd * sharedRandom().range(nearest, furthest)};
}

TieBreakShotContext::TieBreakShotContext(const Transform& moveSpace, std::shared_ptr<CalcQuery> query,
                                         const MatchBotConfig& botConfig, Balls balls)
    : ShotContext(std::move(query), botConfig, std::move(balls)) {
    const Vec3 target = dynamic_cast<const SimultaneousH2HPoolPlayer&>(*player).tieBreakTargetPosition;
    // The last value only fills the field: clampRange() doesn't read it and draws a position of
    // its own.
    const TargetRange wanted{botConfig.distFromTarget.minYds(), botConfig.distFromTarget.maxYds(), target, target};
    targetPositionRange = wanted.clampRange(boundsOf(moveSpace, cueball().radius));
}

// ---- the table's side ----

AICalcContext::AICalcContext(ShotContextPtr context, CannotTargetBall cannotTargetBall)
    : shotContext(std::move(context)),
      cannotTarget(std::move(cannotTargetBall)),
      allPockets(shotContext->physicsManager().pocketListeners),
      targets(allPockets),
      initialCueBallPosition(cuePoolBall().position()),
      moveSpace(&shotContext->physicsManager().clothSpace()) {
    // The true lets in balls that only a combination can pot. The list is made once, so a ball
    // pocketed later stays in it.
    for (const Ref<PoolBall>& ball : poolBalls())
        if (!ball->isCueBall() && !ball->inPocket() && !cannotTarget(*ball, false, true))
            targetPoolBalls.push_back(ball);
}

ShotPtr AICalcContext::makeShot(Vec3 aimPoint, ShotType shotType) const {
    return std::make_shared<ShotInfo>(player(), initialCueBallPosition, aimPoint, shotType);
}

bool AICalcContext::canUse(const PocketedShotPtr& pocketedShot) const {
    // A hook that is set decides alone and must deal with a null shot itself. Without one, null
    // and wild shots are refused.
    return canUsePocketedShot ? canUsePocketedShot(pocketedShot) : pocketedShot && !pocketedShot->isAWildShot();
}

float AICalcContext::getMaxRayCastDistToRail() const {
    // The extra tenth lets a ray reach past the rail. The list must hold at least four pockets, or
    // at() throws std::out_of_range.
    return 1.1f * distance(allPockets.at(0)->pocketCenter(), allPockets.at(3)->pocketCenter());
}

Bounds AICalcContext::moveSpaceBounds() const { return boundsOf(*moveSpace, 4 * cuePoolBall().radius); }
