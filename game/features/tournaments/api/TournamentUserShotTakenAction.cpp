/*
 * Describes the fields of what a player reports during a tournament match: a shot with its
 * outcome, or a change of aim or cue ball. Both actions are variants of UserMatchAction, each
 * under its own type name, and the parts nested in the shot action have descriptions of their own.
 */
#include "game/features/tournaments/api/TournamentUserShotTakenAction.h"

#include "engine/types/TypeDescription.h"
#include "game/table/rules/tournament/TournamentPoolPlayer.h"

void TournamentUserShotTakenAction::EndState::describe(TypeDescription<EndState>& type) {
    type.field("ballMechStates", &EndState::ballMechStates).field("player", &EndState::player);
}

void describe(EnumDescription<TournamentUserShotTakenAction::ShotResult>& type) {
    using enum TournamentUserShotTakenAction::ShotResult;
    // The results go by these strings, not by their numbers, so a new ShotResult needs a line here
    // as well.
    type.value("CONTINUE_TURN", CONTINUE_TURN).value("OBJECTIVE_COMPLETE", OBJECTIVE_COMPLETE);
}

void TournamentUserShotTakenAction::ShotData::describe(TypeDescription<ShotData>& type) {
    type.field("ballsMechStateBeforeShot", &ShotData::ballsMechStateBeforeShot).field("fImpulse", &ShotData::fImpulse);
}

void TournamentUserShotTakenAction::ShotScore::describe(TypeDescription<ShotScore>& type) {
    type.field("score", &ShotScore::score).field("tiebreaker", &ShotScore::tiebreaker);
}

void TournamentUserShotTakenAction::describe(TypeDescription<TournamentUserShotTakenAction>& type) {
    using Record = TournamentUserShotTakenAction;
    // base brings in what the direct parent describes, while variantOf names the wider family in
    // which this type is told apart by its name.
    type.base<UserShotTakenAction>()
        .variantOf<UserMatchAction>("TournamentUserShotTakenAction")
        .field("cueBallId", &Record::cueBallId)
        .field("result", &Record::result)
        .field("shotData", &Record::shotData)
        .field("shotScore", &Record::shotScore)
        .field("endState", &Record::endState)
        .field("shotSettleTime", &Record::shotSettleTime);
}

void TournamentAimOrCueBallUpdatedAction::describe(TypeDescription<TournamentAimOrCueBallUpdatedAction>& type) {
    type.base<UserShotAction>()
        .variantOf<UserMatchAction>("TournamentAimOrCueBallUpdatedAction")
        .field("cueBallId", &TournamentAimOrCueBallUpdatedAction::cueBallId);
}
