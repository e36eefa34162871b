/*
 * Describes the events of a tournament's play as a tree. Each one names its direct base, through
 * which the inherited fields come, and adds its own; those that can arrive as such also register a
 * variant name under the root, `MatchEvent`. The classes in between register none and serve to
 * share fields.
 */
#include "game/features/tournaments/api/TournamentMatchEvents.h"

#include "engine/types/TypeDescription.h"

// The names are written out, so reordering the enumerators does not change them; a new one needs
// its own `value` here.
void describe(EnumDescription<FinalMatchStatus>& type) {
    using enum FinalMatchStatus;
    type.value("COMPLETE", COMPLETE).value("TIME_EXPIRED", TIME_EXPIRED).value("USER_CANCELLED", USER_CANCELLED);
}

void TournamentPreviousShot::describe(TypeDescription<TournamentPreviousShot>& type) {
    type.field("shotIndex", &TournamentPreviousShot::shotIndex)
        .field("score", &TournamentPreviousShot::score)
        .field("ballsPocketed", &TournamentPreviousShot::ballsPocketed);
}

void TournamentMatchEvent::describe(TypeDescription<TournamentMatchEvent>& type) { type.base<MatchEvent>(); }

// The variant is registered with `MatchEvent` and not with the direct base, so one lookup from the
// root can find the concrete type.
void TournamentMatchStartedEvent::describe(TypeDescription<TournamentMatchStartedEvent>& type) {
    type.base<TournamentMatchEvent>()
        .variantOf<MatchEvent>("TournamentMatchStartedEvent")
        .field("scorecard", &TournamentMatchStartedEvent::scorecard);
}

void TournamentMatchCompleteEvent::describe(TypeDescription<TournamentMatchCompleteEvent>& type) {
    type.base<TournamentMatchEvent>()
        .variantOf<MatchEvent>("TournamentMatchCompleteEvent")
        .field("lbEntry", &TournamentMatchCompleteEvent::lbEntry)
        .field("finalStatus", &TournamentMatchCompleteEvent::finalStatus);
}

// Describes `challengeIndex` once for the four concrete challenge events below it; listing it
// again in them would repeat the field.
void TournamentChallengeEvent::describe(TypeDescription<TournamentChallengeEvent>& type) {
    type.base<TournamentMatchEvent>().field("challengeIndex", &TournamentChallengeEvent::challengeIndex);
}

// The end state and the earlier shots are described beside the layout, since a challenge may be
// taken up again halfway.
void TournamentChallengeStartedEvent::describe(TypeDescription<TournamentChallengeStartedEvent>& type) {
    type.base<TournamentChallengeEvent>()
        .variantOf<MatchEvent>("TournamentChallengeStartedEvent")
        .field("endState", &TournamentChallengeStartedEvent::endState)
        .field("layout", &TournamentChallengeStartedEvent::layout)
        .field("prevShots", &TournamentChallengeStartedEvent::prevShots);
}

void TournamentChallengeCompleteEvent::describe(TypeDescription<TournamentChallengeCompleteEvent>& type) {
    type.base<TournamentChallengeEvent>()
        .variantOf<MatchEvent>("TournamentChallengeCompleteEvent")
        .field("lbEntry", &TournamentChallengeCompleteEvent::lbEntry)
        .field("score", &TournamentChallengeCompleteEvent::score);
}

void TournamentChallengePlayerShotEvent::describe(TypeDescription<TournamentChallengePlayerShotEvent>& type) {
    type.base<TournamentChallengeEvent>().field("shotIndex", &TournamentChallengePlayerShotEvent::shotIndex);
}

// Its fields come from three levels: `challengeIndex` from the challenge event, `shotIndex` from
// the shot event, and `shotReceived` from here.
void TournamentChallengeInputStartedEvent::describe(TypeDescription<TournamentChallengeInputStartedEvent>& type) {
    type.base<TournamentChallengePlayerShotEvent>()
        .variantOf<MatchEvent>("TournamentChallengeInputStartedEvent")
        .field("shotReceived", &TournamentChallengeInputStartedEvent::shotReceived);
}

// The flag is `receivedShot` here but `shotReceived` in the event above. The two names are
// separate fields, so neither can be used for the other.
void TournamentChallengeInputCompleteEvent::describe(TypeDescription<TournamentChallengeInputCompleteEvent>& type) {
    type.base<TournamentChallengePlayerShotEvent>()
        .variantOf<MatchEvent>("TournamentChallengeInputCompleteEvent")
        .field("receivedShot", &TournamentChallengeInputCompleteEvent::receivedShot);
}
