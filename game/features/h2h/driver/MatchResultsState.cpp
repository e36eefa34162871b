/*
 * Shows the results screen while its state is current and takes it down when the state is left or
 * cancelled. The view loads asynchronously, so the exited flag and resultsView together settle
 * whether the exit or the end of loading came first. Leaving and rematch both finish the state
 * with the done event, and rematchMatchId tells them apart.
 */
#include "game/features/h2h/driver/MatchResultsState.h"

#include "engine/types/TypeDescription.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/ui/framework/UIManager.h"

void MatchResultsStateUI::describe(TypeDescription<MatchResultsStateUI>& type) {
    type.name("MatchResultsStateUI").base<BaseGameStateUI>();
}

void MatchResultsStateUI::onEnterState() {
    exited = false;
    const auto data = dynamic_cast<IMatchResults&>(*gameState).getLoadData();
    const ViewPromise load =
        UIManager::instance()->loadViewIntoLayer(TemplatePaths::MatchResultsScreen, LayerType::Screen, data);
    load.done();
    load.done(
        *this,
        [this](Ref<UIView> view) {
            resultsView = view;
            // The state may have been left while the view was loading; the late view is then
            // closed as soon as it arrives.
            if (exited) closeResults();
        },
        [this] {
            // If the screen cannot be loaded the state ends itself, or the player would be stuck
            // behind a screen that never comes.
            if (!exited) dynamic_cast<IMatchResults&>(*gameState).exit();
        });
}

void MatchResultsStateUI::onExitState() {
    exited = true;
    closeResults();
}

void MatchResultsStateUI::closeResults() {
    // The exchange empties the field first, so a second call, or one before the view has arrived,
    // does nothing.
    if (const Ref<UIView> view = std::exchange(resultsView, nullptr)) view->layer->unloadAndHideView(view.get()).done();
}

void MatchResultsState::load() {
    matchResultsStateUI =
        BaseGameStateUI::createFor<MatchResultsStateUI>(*this, TemplatePaths::GameStateMatchResultsStateUI);
}

void MatchResultsState::onEnterState(const Box& data) {
    GameModeState::onEnterState(data);
    if (matchSession) matchResultsStateUI->enterState(*this);
}

void MatchResultsState::onExitState() {
    if (matchSession) matchResultsStateUI->exitState();
    GameModeState::onExitState();
}

void MatchResultsState::onCancelState() {
    if (matchSession) matchResultsStateUI->exitState();
    GameModeState::onCancelState();
}

void MatchResultsState::exit() {
    // Cleared before the event is raised, so that whoever handles it does not find the id of an
    // earlier rematch.
    rematchMatchId.reset();
    raiseDoneEvent();
}

void MatchResultsState::rematch(const std::string& matchId) {
    rematchMatchId = matchId;
    raiseDoneEvent();
}
