/*
 * Connects a running tournament game with the tournament service in both directions. Match and
 * shot events from the service are filtered by match id and queued. In return, each simulated shot
 * is scored, packed with the state of the table and sent off, and a refusal comes back to this
 * driver. Subscriptions and replies are bound to whileRunning(), as their callbacks use this
 * object.
 */
#include "game/features/tournaments/driver/TournamentEventsProcessor.h"

#include "engine/types/TypeDescription.h"
#include "game/features/tournaments/service/TournamentAnalytics.h"
#include "game/features/tournaments/widgets/TournamentUIUtil.h"
#include "game/table/modes/TournamentPoolEngineManagerAdapter.h"
#include "game/table/physics/ShotSimResults.h"
#include "game/table/rules/tournament/TournamentGameManager.h"

using TournamentUIUtil::tournamentService;

void TournamentEventsProcessor::describe(TypeDescription<TournamentEventsProcessor>& type) {
    type.name("TournamentEventsProcessor").base<SoloGameModeDriver>();
}

TournamentGameManager& TournamentEventsProcessor::tournamentGameManager() const {
    return tournamentPoolEngineManager->tournamentGameManager();
}

void TournamentEventsProcessor::subscribeToEvents() {
    EventHub& hub = *EventHub::instance();
    hub.subscribe<TournamentMatchSessionUpdatedEvent>(whileRunning(),
                                                      [this](const auto& news) { queue(news.matchEvent); });
    hub.subscribe<TournamentShotEvent>(whileRunning(), [this](const auto& news) { queue(news.shotEvent); });
}

// After a restart the service follows another play than this one.
void TournamentEventsProcessor::queue(std::shared_ptr<TournamentMatchEvent> event) {
    const auto present = tournamentService().getCurrentMatchSession();
    // The event must belong both to this driver's match and to the one that the service follows
    // now. If the service has moved on from match A to B, a late event of A is dropped even though
    // this driver still holds A.
    if (!event || event->matchId != matchSession->matchInfo->id || event->matchId != present->matchInfo->id) return;
    matchSession = present;
    queuedEvents.push_back(std::move(event));
}

void TournamentEventsProcessor::cleanup() {
    SoloGameModeDriver::cleanup();
    // Events left in the queue are dropped, so that none carries over into a later run.
    queuedEvents.clear();
}

void TournamentEventsProcessor::onShotSimResultsEvent(const std::shared_ptr<const ShotSimResults>& results) {
    const TournamentSimResults outcome =
        TournamentGameLogicProcessor().processSimResults(*results, *tournamentPoolEngineManager);
    // The shot must come from a TournamentPoolPlayer, since its stats supply the score.
    const auto player = std::dynamic_pointer_cast<TournamentPoolPlayer>(results->shotPlayer);
    const TournamentShotStats& stats = *player->currentShotStats;
    TournamentUserShotTakenAction::EndState endState{results->ballsStateAfterShot, player};
    // New target balls go after those already on the table, the order that EndState keeps: with 10
    // balls left and 2 new ones, the new ones get indexes 10 and 11.
    std::ranges::copy(outcome.newTargetBallsData, std::back_inserter(endState.ballMechStates));
    const auto shot = tournamentService().getShotTakenAction(
        equippedCueBallId(), outcome.shotResult, {results->fImpulse, results->ballsStateBeforeShot},
        {stats.score, stats.tieBreakerScore}, endState, static_cast<double>(results->shotResults.back()->timeElapsed),
        stats.getShotTakenActionShotStats());
    TournamentAnalytics::sendShot(*results, *matchSession, *shot, *player);
    // An answer of false and a failed send are treated alike, as a refused shot; when the shot is
    // taken, nothing more happens here.
    const auto judge = [this](bool isTaken) {
        if (!isTaken) onShotRefused();
    };
    tournamentService().sendShotTakenAction(shot).done(whileRunning(), judge,
                                                       [judge](std::exception_ptr) { judge(false); });
}
