/*
 * Decides whether a shot has won one of the table's lit extras, and works out which pockets are
 * lit and where the ring may lie. A pot is checked for the pocket prize and then for the cushion
 * prize, while the ring waits for the end of the shot. Every check works on a BonusState, shared
 * by both players in turns and held by each player in fast break, and a win ends in claim. The
 * state needs a reset between shots, as its invalid flag blocks all earning until then. Lit
 * pockets follow from a stored turn number, so no list of them is kept.
 */
#include "game/table/rules/bonuses/TableBonusesManager.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "engine/math/Bounds.h"
#include "engine/types/TypeDescription.h"
#include "game/table/effects/TargetRingController.h"
#include "game/table/modes/H2HPoolEngineManagerAdapter.h"
#include "game/table/modes/Relayed.h"
#include "game/table/physics/NoStopForce.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/rules/RuzuDuzuGameManager.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"
#include "game/table/rules/online/SyncH2HPoolPlayer.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameLogic.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"

using BonusState = TableBonusesManager::BonusState;

void BonusState::describe(TypeDescription<BonusState>& type) {
    type.field("lastTurnBonusEnabled", &BonusState::lastTurnBonusEnabled)
        .field("feltTableBonusActive", &BonusState::feltTableBonusActive)
        .field("pocketTableBonusActive", &BonusState::pocketTableBonusActive)
        .field("bumperTableBonusActive", &BonusState::bumperTableBonusActive)
        .field("isEnabled", &BonusState::isEnabled)
        .field("invalidActionOccurred", &BonusState::invalidActionOccurred)
        .field("feltBonusPos", &BonusState::feltBonusPos)
        .field("numberClaimedBonuses", &BonusState::numberClaimedBonuses)
        .field("turnNumber", &BonusState::turnNumber)
        .field("bonusesEarned", &BonusState::bonusesEarned)
        .field("feltTableBonusLevel", &BonusState::feltTableBonusLevel)
        .field("pocketTableBonusLevel", &BonusState::pocketTableBonusLevel)
        .field("bumperTableBonusLevel", &BonusState::bumperTableBonusLevel);
}

// The result is never below 0, even if a negative turn was stored, because threeOf casts it to an
// unsigned number before taking the remainder.
int BonusState::lastTurn(TableBonusType type) const {
    const int* const turn = lastTurnBonusEnabled.find(type);
    return turn ? std::max(*turn, 0) : 0;
}

// An empty config clears all three levels, which is how disableBonuses uses it. The two disabled
// flags of the config are not read here.
void BonusState::setBonusesLevel(const TableBonusConfig& config) {
    feltTableBonusLevel = config.feltTableBonusLevel;
    pocketTableBonusLevel = config.pocketTableBonusLevel;
    bumperTableBonusLevel = config.bumperTableBonusLevel;
}

// Lights, levels and the count of claims outlast the shot; only what belongs to a single shot is
// dropped.
void BonusState::reset() {
    bonusesEarned.clear();
    invalidActionOccurred = false;
    unHandledPocketedBallInfo.clear();
}

void BonusState::takeLights(const BonusState& reported) {
    turnNumber = reported.turnNumber;
    lastTurnBonusEnabled = reported.lastTurnBonusEnabled;
    pocketTableBonusActive = reported.pocketTableBonusActive;
    bumperTableBonusActive = reported.bumperTableBonusActive;
    feltBonusPos = reported.feltBonusPos;
    // Needs feltBonusPos from the line above. A ring reported as active but lying off the table
    // stays dark.
    feltTableBonusActive = reported.feltTableBonusActive && Relayed::isOverTable(FVector3::from(feltBonusPos));
}

// Lights reported later through takeLights cannot revive the extras, since isEnabled stays false
// and the levels stay empty.
void BonusState::disableBonuses() {
    feltTableBonusActive = pocketTableBonusActive = bumperTableBonusActive = isEnabled = false;
    setBonusesLevel({});
}

// ---- earning ----

namespace {

// invalidActionOccurred makes one bad pot spoil the rest of the shot: callers ask here before they
// write the flag, so a later good pot cannot clear it.
bool canEarn(const BonusState& state, const H2HPoolPlayer& player) {
    return state.isEnabled && !state.invalidActionOccurred && !player.disableTableBonuses();
}

// The level comes by value because the last claim empties the levels in the state. With 9 claims
// so far this one is the last: the count becomes 10, everything is switched off, and the entry is
// marked as last.
void claim(BonusState& state, TableBonusType type, int level, PocketedBall pot) {
    const bool isLast = state.numberClaimedBonuses >= BonusState::MaxClaimedBonusesAllowedPerMatch - 1;
    state.numberClaimedBonuses = isLast ? BonusState::MaxClaimedBonusesAllowedPerMatch : state.numberClaimedBonuses + 1;
    if (isLast) state.disableBonuses();
    state.bonusesEarned.push_back({type, level, pot.ballId, pot.pocketId, isLast, nullptr});
}

void processPocketTableBonus(BonusState& state, PocketedBall pot, const std::vector<int>& litPockets, int turn) {
    if (!state.pocketTableBonusActive || !state.pocketTableBonusLevel) return;
    if (!std::ranges::count(litPockets, pot.pocketId)) return;
    state.pocketTableBonusActive = false;
    // Storing the turn also picks the next set of lit pockets. The caller worked out litPockets
    // from the old turn, so this pot is still judged by the set that was lit when it fell.
    state.lastTurnBonusEnabled[TableBonusType::pocket] = turn;
    claim(state, TableBonusType::pocket, *state.pocketTableBonusLevel, pot);
}

// The pot must be a bank or a kick shot by the recorded collisions. No turn is stored, as this
// prize has no changing place. If the pocket prize just before was the last claim allowed, the
// light is already out and nothing more is paid.
void processBumperTableBonus(BonusState& state, PocketedBall pot, BallCollisionEventRecorder& recorder) {
    if (!state.bumperTableBonusActive || !state.bumperTableBonusLevel) return;
    const auto events = recorder.getFilteredEvents();
    if (!RuzuDuzuGameLogicProcessor::isBankShot(events, pot.ballId, pot.pocketId) &&
        !RuzuDuzuGameLogicProcessor::isKickShot(events, pot.ballId, pot.pocketId))
        return;
    state.bumperTableBonusActive = false;
    claim(state, TableBonusType::bumper, *state.bumperTableBonusLevel, pot);
}

// A null ring earns nothing. The level is that of the table, whichever ring index was hit, and
// since no pot is involved the claim carries pocket -1.
void processFeltTableBonus(BonusState& state, Vec3 cueBall, const TargetRingController* ring, int turn) {
    if (!state.feltTableBonusActive || !state.feltTableBonusLevel || !ring || !ring->getRingIndex(cueBall)) return;
    state.feltTableBonusActive = false;
    state.lastTurnBonusEnabled[TableBonusType::felt] = turn;
    claim(state, TableBonusType::felt, *state.feltTableBonusLevel, {0, -1});
}

}  // namespace

void TableBonusesManager::onBallInPocket(int pocketedBallId, int pocketId, const SyncH2HPoolPlayer& shotPlayer,
                                         const SyncH2HPoolPlayer& otherPlayer, SyncH2HRuzuDuzuGameState& gameState) {
    BonusState& state = gameState.bonusState;
    if (!canEarn(state, shotPlayer)) return;
    state.invalidActionOccurred = gameState.cueBallInHand;
    if (gameState.cueBallInHand || !SyncH2HRuzuDuzuGameLogic::isFoul(pocketedBallId, shotPlayer, &gameState)) return;
    // The turn is the sum of both players' shots because they share one state: after 5 and 4 shots
    // it is 9.
    processPocketTableBonus(state, {pocketedBallId, pocketId},
                            getEnabledPocketIds(state.lastTurn(TableBonusType::pocket)),
                            shotPlayer.shotNumber + otherPlayer.shotNumber);
    processBumperTableBonus(state, {pocketedBallId, pocketId}, *gameState.ballCollisionEventRecorder());
}

void TableBonusesManager::onEndShot(BonusState& bonusState, bool fouled, Vec3 cueBallEndingPosition,
                                    const TargetRingController* feltBonus, const SyncH2HPoolPlayer& shotPlayer,
                                    const SyncH2HPoolPlayer& otherPlayer) {
    if (fouled || !canEarn(bonusState, shotPlayer)) return;
    processFeltTableBonus(bonusState, cueBallEndingPosition, feltBonus, shotPlayer.shotNumber + otherPlayer.shotNumber);
}

void TableBonusesManager::onBallInPocket(const SimultaneousH2HPenalty* penalty, SimultaneousH2HPoolPlayer& shotPlayer,
                                         int pocketedBallId, int pocketId) {
    BonusState& state = shotPlayer.bonusState;
    // Without a penalty record the pot is ignored and the invalid flag stays as it was.
    if (!penalty || shotPlayer.inTieBreak || !canEarn(state, shotPlayer)) return;
    state.invalidActionOccurred = penalty->penaltyPoints > 0;
    if (state.invalidActionOccurred) return;
    // The turn counts this player's shots alone, since the state is his own, and the lit pockets
    // may be limited by his game rules.
    processPocketTableBonus(state, {pocketedBallId, pocketId},
                            getEnabledPocketIds(shotPlayer, state.lastTurn(TableBonusType::pocket)),
                            shotPlayer.shotNumber);
    processBumperTableBonus(state, {pocketedBallId, pocketId}, *shotPlayer.ballCollisionEventRecorder);
}

void TableBonusesManager::onEndShot(SimultaneousH2HPoolPlayer& shotPlayer, Vec3 cueBallEndingPosition) {
    if (shotPlayer.inTieBreak || !canEarn(shotPlayer.bonusState, shotPlayer)) return;
    // With no result for the last shot there is no foul to find, so the ring can still be won.
    const SimultaneousH2HShotProgress* const shot = shotPlayer.lastShotResult();
    if (shot && std::ranges::any_of(shot->penalties, &SimultaneousH2HPenalty::isConsideredAFoul)) return;
    processFeltTableBonus(shotPlayer.bonusState, cueBallEndingPosition, feltBonusOf(shotPlayer), shotPlayer.shotNumber);
}

// Looks the ring up through the running match and gives null if there is no match or its engine
// manager is of another kind. processFeltTableBonus accepts that null.
const TargetRingController* TableBonusesManager::feltBonusOf(const RuzuDuzuPlayer& player) {
    const RuzuDuzuGameManager* const match = RuzuDuzuGameManager::instance();
    const auto* const table =
        match ? dynamic_cast<H2HPoolEngineManagerAdapter*>(match->poolEngineManager.get()) : nullptr;
    return table ? table->getFeltBonusController(player) : nullptr;
}

// ---- which pockets are lit ----

namespace {

// The turns go through all sets of three, in the order of a dictionary.
std::vector<int> threeOf(const std::vector<int>& pockets, int turn) {
    // With fewer than four pockets there is nothing to choose, so all of them are lit. Six pockets
    // give 6 * 5 * 4 / 6 = 20 sets; turn 27 skips 7 of them and lights those at positions 0, 3 and
    // 4.
    const std::size_t count = pockets.size();
    if (count < 4) return pockets;
    std::size_t toSkip = static_cast<std::size_t>(turn) % (count * (count - 1) * (count - 2) / 6);
    for (std::size_t a = 0; a < count; ++a)
        for (std::size_t b = a + 1; b < count; ++b)
            for (std::size_t c = b + 1; c < count; ++c)
                if (toSkip-- == 0) return {pockets[a], pockets[b], pockets[c]};
    return {};
}

}  // namespace

std::vector<int> TableBonusesManager::getEnabledPocketIds(int lastTurnEnabled) {
    return threeOf({PhysicsManager::allPocketIds.begin(), PhysicsManager::allPocketIds.end()}, lastTurnEnabled);
}

// Falls back to all pockets of the table unless the player's rules both use the pocket rule and
// list valid pockets.
std::vector<int> TableBonusesManager::getEnabledPocketIds(const SimultaneousH2HPoolPlayer& player,
                                                          int lastTurnEnabled) {
    const auto& rules = player.gameRules;
    if (!rules || !rules->usePocketRule || !rules->validPocketIds) return getEnabledPocketIds(lastTurnEnabled);
    return threeOf(*rules->validPocketIds, lastTurnEnabled);
}

// ---- where the ring lies ----

Vec3 TableBonusesManager::getFeltBonusPosition(float cueballXPos) {
    // Both limits belong to the lower side: -0.2 gives 0.65 and 0.2 gives -0.65, while 0.5 gives
    // the middle.
    return {cueballXPos <= -0.2f ? 0.65f : cueballXPos <= 0.2f ? -0.65f : 0, 0, 0};
}

namespace {

// A band across the cloth in which nothing lies.
struct FreeBand {
    Vec3 start, along, across;
};

// Projects the rings onto one edge and looks for gaps between neighbours, counting the corner and
// the edge's end as stops. rings must not be empty, as the first one's radius sets the margin for
// all.
void addFreeBands(std::vector<FreeBand>& bands, const std::vector<NoStopForce>& rings, Vec3 corner, Vec3 edge,
                  Vec3 across) {
    const Vec3 direction = normalize(edge);
    const float diameter = 2 * rings.front().radius;
    std::vector<float> stops;
    for (const NoStopForce& ring : rings) stops.push_back(dot(ring.pointOfOrigin - corner, direction));
    stops.push_back(length(edge));
    std::ranges::sort(stops);
    float from = 0;
    for (const float to : stops) {
        // One diameter is kept free at each end of the gap. With radius 0.1 and stops at 0.5 and
        // 1.2, the gap of 0.7 exceeds 0.4 and leaves a band from 0.7 to 1.0.
        if (to - from >= 2 * diameter)
            bands.push_back({corner + direction * (from + diameter), direction * (to - from - 2 * diameter), across});
        from = to;
    }
}

}  // namespace

std::optional<Vec3> TableBonusesManager::tryGetFeltBonusPosition(const Bounds& clothBounds,
                                                                 std::vector<NoStopForce> traps, Vec3 cueballPos,
                                                                 int seed) {
    if (traps.empty() || traps.size() > 3) return {};
    // The cue ball counts as one more trap of the same size. traps is a copy, so the caller's list
    // does not grow.
    traps.push_back({cueballPos, traps.front().radius});
    const Vec3 corner{clothBounds.min().x, 0, clothBounds.min().z};
    const Vec3 bottom{2 * clothBounds.extents.x, 0, 0}, left{0, 0, 2 * clothBounds.extents.z};
    std::vector<FreeBand> bands;
    // The order of these two calls is part of the result, because the random index below picks
    // from the joined list.
    addFreeBands(bands, traps, corner, bottom, left);
    addFreeBands(bands, traps, corner, left, bottom);
    if (bands.empty()) return {};
    SubtractiveRandom random(seed);
    const FreeBand& band = bands[static_cast<std::size_t>(random.next(static_cast<int>(bands.size())))];
    // The draws stand in separate statements to fix their order: band, place along, place across.
    // Joined in one expression, the last two could be evaluated either way round and machines
    // could disagree.
    const Vec3 onEdge = band.start + band.along * static_cast<float>(random.nextDouble());
    return onEdge + band.across * static_cast<float>(random.nextDouble());
}
