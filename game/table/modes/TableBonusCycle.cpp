// The part of H2HPoolEngineManagerAdapter that lights the table's bonuses at the start of each turn.
#include "engine/scene/Template.h"
#include "game/online/assets/AssetManager.h"
#include "game/table/driver/IH2HDriver.h"
#include "game/table/effects/PocketTextController.h"
#include "game/table/effects/TargetRingController.h"
#include "game/table/modes/H2HPoolEngineManagerAdapter.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/online/H2HPoolPlayer.h"
#include "game/ui/framework/TemplatePaths.h"

using Adapter = H2HPoolEngineManagerAdapter;

namespace {

// A last turn of 0 counts as not lit yet, so the bonus may start at once. Otherwise the driver's
// frequency must have passed: with 3 and a bonus last lit in turn 4, turn 6 is too early and turn
// 7 will do.
bool canReActivateBonus(const TableBonusesManager::BonusState& state, TableBonusType type, int level, int turn) {
    const int last = state.lastTurn(type);
    return last == 0 || last > turn ||  // as another machine may say
           turn - last >= Adapter::tavGameModeDriver<IH2HDriver>()->getTableBonusProgressionItemFrequency(type, level);
}

}  // namespace

// ---- setting up ----

Task<> H2HPoolEngineManagerAdapter::configureTableBonuses(TableBonusConfig config) {
    // Each player has his own switch, so a bonus can be off for one and on for the other even
    // where they share a state.
    for (const Player& player : RuzuDuzuPlayer::players())
        dynamic_cast<H2HPoolPlayer&>(*player).configureTableBonuses(
            player->isLocalPlayer() ? config.disabledForLocalPlayer : config.disabledForOpponent);
    // A missing level skips the bonus altogether: no ring is loaded and no pocket text is made.
    if (config.feltTableBonusLevel) co_await configureFeltBonuses(*config.feltTableBonusLevel);
    if (config.pocketTableBonusLevel) configurePocketBonuses(*config.pocketTableBonusLevel);
}

Task<> H2HPoolEngineManagerAdapter::configureFeltBonuses(int level) {
    feltBonusController = co_await createFeltBonusController(level, cueBall());
}

Task<TargetRingController*> H2HPoolEngineManagerAdapter::createFeltBonusController(int level,
                                                                                   Ref<PoolBall> ballToTrack) {
    const auto looks = co_await AssetManager::instance()->loadAssetAsync<Template>(TemplatePaths::FeltBonus);
    // The table may have been destroyed while the ring was loading, so this comes before object()
    // is touched.
    if (!isAlive()) throw CancelledException();
    if (!looks) throw Exception("The ring of the felt bonus is missing");
    auto* const ring = instantiate(looks->root(), &object())->getComponent<TargetRingController>();
    ring->setBallsToTrack(ballToTrack.get());
    ring->setLevel(level);
    co_return ring;
}

void H2HPoolEngineManagerAdapter::configurePocketBonuses(int level) {
    for (const Ref<PocketTextController>& text : initializePocketTexts()) text->initializePocketPoints(level);
}

// ---- each turn ----

bool H2HPoolEngineManagerAdapter::hasTableBonuses(const Player& player) {
    const BonusState* const state = getBonusState(*player);
    // Needs a state, an enabled one, and a player whose bonuses are not switched off.
    return state && state->isEnabled && !dynamic_cast<H2HPoolPlayer&>(*player).disableTableBonuses();
}

// Prepares the bonuses for the player's turn. A bonus that is still active stays as it was; one
// that is not may be lit anew if its waiting time is over.
void H2HPoolEngineManagerAdapter::resetTableBonuses(const Player& player) {
    BonusState* const state = getBonusState(*player);
    if (!state) return;
    state->invalidActionOccurred = false;
    const int turn = getTurnNumberForTableBonuses(*player);
    resetFeltBonuses(player, *state, turn);
    resetPocketBonuses(player, *state, turn);
    // The bumper bonus has no waiting time and is active again in each turn in which it is
    // offered.
    if (hasTableBonuses(player) && state->bumperTableBonusLevel) state->bumperTableBonusActive = true;
}

void H2HPoolEngineManagerAdapter::resetFeltBonuses(const Player& player, BonusState& state, int turn) {
    const bool isOffered = hasTableBonuses(player) && state.feltTableBonusLevel;
    // Turned off silently before a new position is sought, so the ring can't remain at its old
    // place if none is found.
    if (!isOffered || !state.feltTableBonusActive) turnOffFeltBonus(player, false);
    if (!isOffered) return;
    if (!state.feltTableBonusActive &&
        canReActivateBonus(state, TableBonusType::felt, *state.feltTableBonusLevel, turn)) {
        const std::optional<Vec3> position = tryGetFeltBonusPosition(player);
        // Nothing in the state has changed yet, so the next turn simply tries again.
        if (!position) return;
        state.feltBonusPos = *position;
        state.feltTableBonusActive = true;
        // Recorded only when the bonus is newly lit. If it stays active over several turns, the
        // waiting time still counts from the first.
        state.lastTurnBonusEnabled[TableBonusType::felt] = turn;
    }
    TargetRingController* const ring = getFeltBonusController(*player);
    if (!ring || !state.feltTableBonusActive) return;
    // Also reached for a bonus left active from an earlier turn, which shows again at its stored
    // position.
    ring->setPosition(state.feltBonusPos);
    ring->animateOn(true);
    ring->reset();
    // The ring may have followed the other player's cue ball until now.
    ring->setBallsToTrack(player->cueball());
}

void H2HPoolEngineManagerAdapter::resetPocketBonuses(const Player& player, BonusState& state, int turn) {
    const bool isOffered = hasTableBonuses(player) && state.pocketTableBonusLevel;
    turnOffPocketTextAnimation(player);  // a table that was put back may have lit other pockets
    if (!isOffered) return;
    if (!state.pocketTableBonusActive &&
        canReActivateBonus(state, TableBonusType::pocket, *state.pocketTableBonusLevel, turn)) {
        state.pocketTableBonusActive = true;
        // This turn also decides which pockets light up, so it must be set before the texts are
        // turned on.
        state.lastTurnBonusEnabled[TableBonusType::pocket] = turn;
    }
    turnOnSelectPocketTextAnimations(player, state, true);
}

std::optional<Vec3> H2HPoolEngineManagerAdapter::tryGetFeltBonusPosition(const Player& player) {
    // Only the cue ball's x matters for where the ring goes.
    return TableBonusesManager::getFeltBonusPosition(player->cueball()->position().x);
}

std::vector<int> H2HPoolEngineManagerAdapter::getPocketTextPattern(const BonusState& state) const {
    if (!state.pocketTableBonusActive || pocketTexts.empty()) return {};
    // Uses the turn in which the bonus was lit, not the present one. A bonus lit in turn 4 and
    // still active in turn 6 therefore keeps its pockets.
    return TableBonusesManager::getEnabledPocketIds(state.lastTurn(TableBonusType::pocket));
}

void H2HPoolEngineManagerAdapter::turnOnSelectPocketTextAnimations(const Player&, const BonusState& state,
                                                                   bool playSFX) {
    // exchange hands the sound to the first pocket only: with three pockets and playSFX true, they
    // get true, false, false.
    for (const int pocket : getPocketTextPattern(state))
        pocketTexts.at(static_cast<std::size_t>(pocket))->animateOn(std::exchange(playSFX, false));
}

void H2HPoolEngineManagerAdapter::turnOffFeltBonus(const Player& player, bool triggerSFX) {
    TargetRingController* const ring = getFeltBonusController(*player);
    // A ring that is already off is left alone, so its sound and animation don't run twice.
    if (!ring || !ring->isTargetOn()) return;
    ring->triggerBallsStoppedSFX(triggerSFX);
    ring->animateOff(false);
}
