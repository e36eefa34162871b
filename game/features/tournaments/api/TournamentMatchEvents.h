// What the server tells of a tournament's play: a row of challenges, each a row of shots.
#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "game/features/match/api/MatchEvent.h"
#include "game/features/tournaments/api/TournamentMatchLeaderboardEntry.h"
#include "game/features/tournaments/api/TournamentScorecard.h"
#include "game/features/tournaments/api/TournamentUserShotTakenAction.h"
#include "game/online/models/GameLayout.h"

// COMPLETE comes first and so has the value 0, which makes it what `FinalMatchStatus{}` gives. An
// event whose status was never set therefore reads as complete.
enum class FinalMatchStatus { COMPLETE, TIME_EXPIRED, USER_CANCELLED };
void describe(EnumDescription<FinalMatchStatus>& type);

// One shot of a challenge taken up again, with its own score and count of balls.
struct TournamentPreviousShot {
    static void describe(TypeDescription<TournamentPreviousShot>& type);
    int shotIndex = 0;
    int score = 0;
    int ballsPocketed = 0;
};

// Adds no fields; it gives the tournament's events a common type below `MatchEvent`.
struct TournamentMatchEvent : MatchEvent {
    static void describe(TypeDescription<TournamentMatchEvent>& type);
};

struct TournamentMatchStartedEvent : TournamentMatchEvent {
    static void describe(TypeDescription<TournamentMatchStartedEvent>& type);
    std::shared_ptr<TournamentScorecard> scorecard;  // may list fewer challenges than the stage has
};

struct TournamentMatchCompleteEvent : TournamentMatchEvent {
    static void describe(TypeDescription<TournamentMatchCompleteEvent>& type);
    // May be empty even though the match is over, so check it before reading the score.
    std::optional<TournamentMatchLeaderboardEntry> lbEntry;
    FinalMatchStatus finalStatus{};
};

// The index picks the challenge's config through `TournamentMatchSession::getChallengeConfig`,
// whose `at` throws when it is out of range.
struct TournamentChallengeEvent : TournamentMatchEvent {
    static void describe(TypeDescription<TournamentChallengeEvent>& type);
    int challengeIndex = 0;
};

// With shots already taken, the challenge goes on from `endState`.
struct TournamentChallengeStartedEvent : TournamentChallengeEvent {
    static void describe(TypeDescription<TournamentChallengeStartedEvent>& type);
    Encoded<TournamentUserShotTakenAction::EndState> endState;
    GameLayout layout{};
    std::vector<TournamentPreviousShot> prevShots;
};

struct TournamentChallengeCompleteEvent : TournamentChallengeEvent {
    static void describe(TypeDescription<TournamentChallengeCompleteEvent>& type);
    std::optional<TournamentChallengeMatchLeaderboardEntry> lbEntry;
    TournamentScorecard::ChallengeScore score{};
};

// A shot is known by both indexes together, since `shotIndex` alone does not say which challenge
// it belongs to.
struct TournamentChallengePlayerShotEvent : TournamentChallengeEvent {
    static void describe(TypeDescription<TournamentChallengePlayerShotEvent>& type);
    int shotIndex = 0;
};

// `TournamentPlayerEvents` takes the current shot and challenge from this event; before the first
// one it answers shot 0 and challenge -1.
struct TournamentChallengeInputStartedEvent : TournamentChallengePlayerShotEvent {
    static void describe(TypeDescription<TournamentChallengeInputStartedEvent>& type);
    bool shotReceived = false;
};

struct TournamentChallengeInputCompleteEvent : TournamentChallengePlayerShotEvent {
    static void describe(TypeDescription<TournamentChallengeInputCompleteEvent>& type);
    // Tells whether a shot came in, so the end of the input does not by itself mean that one was
    // taken.
    bool receivedShot = false;
};
