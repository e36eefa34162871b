// What the player has scored in each challenge of a stage.
#pragma once
#include <vector>

#include "engine/types/Described.h"

struct TournamentScorecard {
    static void describe(TypeDescription<TournamentScorecard>& type);

    struct ChallengeScore {
        static void describe(TypeDescription<ChallengeScore>& type);
        int score = 0, tiebreaker = 0;
        bool challengeCompleted = false;
    };
    struct PlayerScorecard {
        static void describe(TypeDescription<PlayerScorecard>& type);
        std::vector<ChallengeScore> challengeScores;
    };

    PlayerScorecard playerScorecard;

    // The first one that isn't completed, else -1.
    int getCurrentChallengeIndex() const;
    // They count the completed challenges.
    int getCurrentScore() const { return sumOfCompleted(&ChallengeScore::score); }
    int getCurrentTiebreakerScore() const { return sumOfCompleted(&ChallengeScore::tiebreaker); }
    // For a challenge that it doesn't list: 0, or false.
    int getChallengeScore(int index) const { return challengeAt(index).score; }
    int getChallengeTiebreakerScore(int index) const { return challengeAt(index).tiebreaker; }
    bool isPlayComplete(int index) const { return challengeAt(index).challengeCompleted; }

private:
    ChallengeScore challengeAt(int index) const;
    int sumOfCompleted(int ChallengeScore::* amount) const;
};
