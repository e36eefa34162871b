/*
 * Describes the events of a battle match to the type system. The descriptions are layered like the
 * classes: MatchEvent, then BattleMatchEvent, then BattleStageEvent with its stageIndex, then the
 * single events with what they add. The concrete ones are entered as variants of MatchEvent, so a
 * list of match events can hold them side by side. The quoted names are separate from the C++
 * names, and renaming a class or member doesn't change them.
 */
#include "game/features/battles/api/BattleMatchEvents.h"

#include "engine/types/TypeDescription.h"

// It adds no field and no variant name; it only passes the base on to the events below.
void BattleMatchEvent::describe(TypeDescription<BattleMatchEvent>& type) { type.base<MatchEvent>(); }

void BattleMatchStartedEvent::describe(TypeDescription<BattleMatchStartedEvent>& type) {
    type.base<BattleMatchEvent>()
        .variantOf<MatchEvent>("BattleMatchStartedEvent")
        .field("completedStageLeaderboards", &BattleMatchStartedEvent::completedStageLeaderboards);
}

// The match as a whole ends here, so there is no stageIndex, and cancelled tells a battle called
// off from one played out.
void BattleMatchCompleteEvent::describe(TypeDescription<BattleMatchCompleteEvent>& type) {
    type.base<BattleMatchEvent>()
        .variantOf<MatchEvent>("BattleMatchCompleteEvent")
        .field("cancelled", &BattleMatchCompleteEvent::cancelled);
}

// The name is "StageEvent" and not that of the class, unlike its neighbours. Keep it so when
// tidying up, as data written under that name depends on it. The class is both an event of its own
// and the base of the stage events that follow.
void BattleStageEvent::describe(TypeDescription<BattleStageEvent>& type) {
    type.base<BattleMatchEvent>()
        .variantOf<MatchEvent>("StageEvent")
        .field("stageIndex", &BattleStageEvent::stageIndex);
}

void BattleStageStartedEvent::describe(TypeDescription<BattleStageStartedEvent>& type) {
    type.base<BattleStageEvent>()
        .variantOf<MatchEvent>("BattleStageStartedEvent")
        .field("inputReadyTime", &BattleStageStartedEvent::inputReadyTime)
        .field("userLeaderboardRow", &BattleStageStartedEvent::userLeaderboardRow)
        .field("leaderboard", &BattleStageStartedEvent::leaderboard)
        .field("userClientState", &BattleStageStartedEvent::userClientState);
}

void BattleStageInputStartedEvent::describe(TypeDescription<BattleStageInputStartedEvent>& type) {
    type.base<BattleStageEvent>()
        .variantOf<MatchEvent>("BattleStageInputStartedEvent")
        .field("inputStartTime", &BattleStageInputStartedEvent::inputStartTime)
        .field("inputEndTime", &BattleStageInputStartedEvent::inputEndTime);
}

void BattleStageResultsEvent::describe(TypeDescription<BattleStageResultsEvent>& type) {
    type.base<BattleStageEvent>()
        .variantOf<MatchEvent>("BattleStageResultsEvent")
        .field("stageLeaderboard", &BattleStageResultsEvent::stageLeaderboard);
}

// Nothing is added to the base, as the stageIndex and the time of the event say it all.
void BattleStageCompleteEvent::describe(TypeDescription<BattleStageCompleteEvent>& type) {
    type.base<BattleStageEvent>().variantOf<MatchEvent>("BattleStageCompleteEvent");
}

// Carries the player's own rank and points without a board, where the leaderboard event below
// carries the whole board.
void BattleStageRankingUpdatedEvent::describe(TypeDescription<BattleStageRankingUpdatedEvent>& type) {
    type.base<BattleStageEvent>()
        .variantOf<MatchEvent>("BattleStageRankingUpdatedEvent")
        .field("rank", &BattleStageRankingUpdatedEvent::rank)
        .field("points", &BattleStageRankingUpdatedEvent::points);
}

void BattleStageLeaderboardUpdatedEvent::describe(TypeDescription<BattleStageLeaderboardUpdatedEvent>& type) {
    type.base<BattleStageEvent>()
        .variantOf<MatchEvent>("BattleStageLeaderboardUpdatedEvent")
        .field("leaderboard", &BattleStageLeaderboardUpdatedEvent::leaderboard);
}
