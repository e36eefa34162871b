#pragma once
#include <map>

#include "game/table/rules/GameState.h"
#include "game/table/rules/challenge/ChallengeContext.h"

enum class ChallengeOverReason {
    notOver,
    won1Star,
    won2Star,
    won3Star,
    lostDueToScratch,
    lostDueToFoul,
    lostDueToWrongOrder,
    lostDueToWrongPocket,
    lostDueToTimeExceeded,
    lostDueToNoShotsRemaining,
    lostDueToFailedMinimumRequirements
};
constexpr bool isWon(ChallengeOverReason reason) {
    return ChallengeOverReason::won1Star <= reason && reason <= ChallengeOverReason::won3Star;
}
constexpr ChallengeOverReason wonWith(int stars) { return static_cast<ChallengeOverReason>(stars); }
constexpr int starsOf(ChallengeOverReason reason) { return isWon(reason) ? static_cast<int>(reason) : 0; }

// The state of a campaign challenge. The flags and the reason are those of the current shot.
class CampaignChallengeGameState : public GameState {
public:
    bool hasRightBallInPocket = false;
    bool blackBallInPocket = false;
    bool cueBallHasHitSomeBall = false;
    ChallengeContext challengeContext;
    std::map<int, std::vector<int>> targetBallsShotOrderMap;  // ids of the target balls, by their order

    std::shared_ptr<GameState> clone() const override;
    void resetState() override;

    ChallengeOverReason challengeOverReason() const { return reason; }
    bool isOver() const { return reason != ChallengeOverReason::notOver; }
    // The first reason counts.
    void end(ChallengeOverReason why);

private:
    ChallengeOverReason reason = ChallengeOverReason::notOver;
};
