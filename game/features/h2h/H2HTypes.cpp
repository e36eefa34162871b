/*
 * Registers the types of head-to-head play in one call: end states, actions, controls, match
 * events, messages, commands and the topic. A new concrete type needs a line here besides its own
 * description.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/h2h/api/EndState.h"
#include "game/features/h2h/api/H2HActions.h"
#include "game/features/h2h/api/H2HCommands.h"
#include "game/features/h2h/api/H2HMatchEvents.h"
#include "game/features/h2h/api/H2HTopicMessages.h"
#include "game/features/h2h/api/PlayerControls.h"
#include "game/features/h2h/service/H2HTopic.h"

void registerH2HTypes() {
    // The two concrete end states are listed, but not EndState, which is abstract and can't be
    // created.
    registerType<H2HEndState>();
    registerType<SimultaneousH2HEndState>();
    registerType<H2HUserStageReadyAction>();
    registerType<H2HUserStartAimAction>();
    registerType<H2HCallShotAction>();
    registerType<H2HCueBallPlacedAction>();
    registerType<H2HDebugSetStateAction>();
    registerType<H2HUserShotTakenAction>();
    // CueControlUpdates and CueBallUpdates are left out of the controls, since they only hold what
    // the concrete ones share.
    registerType<CueControl>();
    registerType<ForceCueControl>();
    registerType<MoveCueBallPosition>();
    registerType<SelectCueBallPosition>();
    registerType<CueBallChangedUpdates>();
    registerType<SpinModalData>();
    registerType<CamModeData>();
    registerType<H2HMatchStartedEvent>();
    registerType<H2HMatchCompleteEvent>();
    registerType<H2HStageStartedEvent>();
    registerType<H2HStageCompleteEvent>();
    registerType<H2HInputStartedEvent>();
    registerType<H2HInputTimerStartedEvent>();
    registerType<H2HInputCompleteEvent>();
    registerType<JoinH2HMatchRequest>();
    registerType<JoinH2HMatchResponse>();
    registerType<CancelH2HMatchRequest>();
    registerType<RejectH2HRematchMatchRequest>();
    registerType<H2HOpponentRematchStatusMessage>();
    registerType<InitiateFriendMatchCommand>();
    registerType<ClaimTableBonusRewardCommand>();
    // The topic is registered by a call of its own, after the messages.
    registerTopic<H2HTopic>();
}
